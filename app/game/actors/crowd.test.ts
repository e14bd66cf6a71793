/*
 * Checks the batch behind `createCrowd` without a GPU: capacity across successive crowds, and
 * which instances show and where. Joint matrices and visibility reach the batch only in its
 * `onBeforeRender`, so `draw` calls that hook by hand and has to run before a result is read.
 */
import { type BatchedMesh, Object3D, PerspectiveCamera, Scene, type WebGLRenderer } from 'three';
import { expect, test } from 'vitest';
import type { Part } from '../models/types';
import { createCrowd } from './crowd';

/**
 * Each `i` gives another width, so no two balls can share a geometry.
 */
const ball = (i: number): Part => ({ s: 'sph', c: '#808080', sx: 1 + i / 100, sy: 1, sz: 1 });

/** The moment the renderer draws the crowd. */
function draw(crowd: ReturnType<typeof createCrowd>): BatchedMesh {
  const mesh = crowd.mesh as BatchedMesh;
  const { geometry, material } = mesh;
  mesh.onBeforeRender(
    {} as WebGLRenderer,
    new Scene(),
    new PerspectiveCamera(),
    geometry,
    material as never,
    undefined as never,
  );
  return mesh;
}

test('a crowd of ever new shapes grows, then leaves its room to the next one', () => {
  const crowd = createCrowd();
  const rounds = Array.from({ length: 4 }, (_, round) => {
    const members = Array.from({ length: 300 }, (_, i) => {
      const root = new Object3D();
      const member = crowd.join(root);
      member.layer(root).fill([ball(round * 300 + i)]);
      return member;
    });
    const mesh = draw(crowd);
    expect(mesh.instanceCount).toBe(300);
    for (const member of members) member.remove();
    return mesh.geometry.attributes.position.count;
  });
  expect(crowd.mesh).toHaveProperty('instanceCount', 0);
  // The position count is the room reserved, not the part in use. Removed members leave their
  // shapes stored until space runs short; then `makeRoom` deletes the unused ones, so later rounds
  // fit without growing.
  expect(rounds[3]).toBe(rounds[1]);
});

test('shapes stand where their joints are, and are hidden with layer, role or root', () => {
  const crowd = createCrowd();
  const root = new Object3D();
  const joint = new Object3D();
  joint.position.x = 7;
  root.add(joint);
  // No renderer updates the world matrices here, and the crowd copies `matrixWorld` as it finds
  // it.
  root.updateMatrixWorld();
  const layer = crowd.join(root).layer(joint);
  layer.fill([ball(0), { ...ball(1), k: 'helmet' }]);
  const shown = () => {
    const mesh = draw(crowd);
    // The ids are those of the instances, given in the order of the parts; the helmet's role makes
    // it a piece of its own.
    return [0, 1].map((id) => mesh.getVisibleAt(id));
  };
  expect(shown()).toEqual([true, true]);
  expect(draw(crowd).getMatrixAt(0, joint.matrix.clone()).elements[12]).toBe(7);
  layer.hideRole('helmet', true);
  expect(shown()).toEqual([true, false]);
  layer.visible = false;
  expect(shown()).toEqual([false, false]);
  layer.visible = true;
  layer.hideRole('helmet', false);
  root.visible = false;
  expect(shown()).toEqual([false, false]);
});
