import {
  BoxGeometry,
  Euler,
  Matrix4,
  MeshBasicMaterial,
  PerspectiveCamera,
  PlaneGeometry,
  Vector3,
} from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SURFACES } from '../paint/graffitiWorldData';
import { createPicking } from './picking';
import { createSurfaces, type Surfaces } from './surfaces';
import { testNode } from './testNode';

const endStroke = vi.fn();
let surfaces: Surfaces;
beforeEach(() => {
  const nothing = () => {};
  surfaces = createSurfaces({ endStroke, isAwaited: () => false, added: nothing, removed: nothing });
});
afterEach(() => SURFACES.clear());

const panel = () => new BoxGeometry(2, 2, 0.1);
const FRONT = 4;
const sidOf = (oid: number, mi = FRONT) => oid * 2048 + mi;
const around = (x = 0, z = 0) => surfaces.near([x - 3, z - 3, x + 3, z + 3], []);

/** What happens right before the first paint lands. */
const use = (...sids: number[]) => sids.forEach((sid) => void surfaces.get(sid)?.surface.onUse?.());

function links(sid: number) {
  return surfaces.get(sid)?.surface.neighbors.map(({ surface, ox, oy }) => [surface.id, ox + 0, oy + 0]);
}

test('panels side by side share their mist, until one is taken away', () => {
  const right = testNode([panel()], { x: 2 });
  surfaces.registerNode(testNode([panel()]), 1, { relief: false });
  surfaces.registerNode(right, 2, { relief: false });
  use(sidOf(1), sidOf(2));
  expect(links(sidOf(2))).toEqual([[sidOf(1), 512, 0]]);
  expect(links(sidOf(1))).toEqual([[sidOf(2), -512, 0]]);
  surfaces.unregisterNode(right);
  expect(endStroke).toHaveBeenLastCalledWith(2);
  expect(links(sidOf(1))).toEqual([]);
  expect(surfaces.get(sidOf(2))).toBeUndefined();
});

test.each([0, -3, 2_097_151, 12.5, Number.NaN])('an object with the id %s takes no paint', (id) => {
  surfaces.registerNode(testNode([panel()]), id, { relief: false });
  expect(around()).toEqual([]);
});

test('what is hidden neither takes paint nor stands in the way', () => {
  const node = testNode([panel()]);
  surfaces.registerNode(node, 1, { relief: false });
  const shown = around();
  expect(shown.map(({ userData }) => userData.entry?.sid)).toContain(sidOf(1));
  expect(SURFACES.has(sidOf(1))).toBe(true);
  node.visible = false;
  expect(around()).toEqual([]);
  expect(SURFACES.has(sidOf(1))).toBe(false);
  node.visible = true;
  expect(around()).toHaveLength(shown.length);
  expect(SURFACES.has(sidOf(1))).toBe(true);
});

test('an object that is seated anew keeps its surfaces and their links', () => {
  const node = testNode([panel()]);
  surfaces.registerNode(node, 1, { relief: false });
  surfaces.registerNode(testNode([panel()], { x: 2, y: 0.5 }), 2, { relief: false });
  use(sidOf(1));
  const before = surfaces.get(sidOf(1))?.surface;
  expect(links(sidOf(1))).toEqual([[sidOf(2), -512, 128]]);
  node.position.y = 0.5;
  node.updateMatrixWorld();
  surfaces.moveNode(node);
  around();
  const after = surfaces.get(sidOf(1));
  expect(after?.surface).toBe(before);
  expect(after?.face.worldCenter.y).toBe(0.5);
  expect(SURFACES.get(sidOf(1))?.y0).toBe(-0.5);
  expect(links(sidOf(1))).toEqual([[sidOf(2), -512, 0]]);
});

test('a handle is painted through its door and keeps its numbers', () => {
  const door = () => [new BoxGeometry(1, 2, 0.1), new BoxGeometry(0.1, 0.2, 0.04).translate(0, 0, 0.07)];
  surfaces.registerNode(testNode(door()), 1, { relief: false });
  surfaces.registerNode(testNode(door(), { x: 50 }), 2, { relief: true });
  const faces = (oid: number) => [...surfaces.ofObject(oid)].map(({ ref }) => ref.mi);
  expect(faces(1)).toEqual([0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11]);
  // Left are the door's own sides and the back of the handle.
  expect(faces(2)).toEqual([0, 1, 2, 3, 4, 5, 11]);
  const targets = around(50).filter(({ userData }) => userData.entry?.sid === sidOf(2));
  expect(targets.map(({ userData }) => userData.graffitiRelief)).toEqual([
    false,
    true,
    true,
    true,
    true,
    true,
  ]);
});

function look(from: [number, number, number], reach?: number) {
  const camera = new PerspectiveCamera();
  camera.position.set(...from);
  camera.lookAt(from[0], from[1], -100);
  camera.updateMatrixWorld();
  return createPicking(surfaces).pick(camera, { x: 0, y: 0 }, reach);
}

test('picking finds the face, its point and nothing behind other things', () => {
  surfaces.registerNode(testNode([panel()], { z: -20 }), 1, { relief: false });
  expect(look([0.5, 0.5, 0])).toMatchObject({
    oid: 1,
    mi: FRONT,
    sid: sidOf(1),
    u: 0.75,
    v: 0.75,
    w: 2,
    h: 2,
    vs: 1,
  });
  expect(look([0.5, 0.5, 0], 19)).toBeUndefined();
  const ground = new PlaneGeometry(1, 1).rotateX(-Math.PI / 2);
  const standing = testNode([ground], { z: -10 });
  standing.rotation.x = Math.PI / 2;
  standing.updateMatrixWorld();
  surfaces.registerNode(standing, 2, { relief: false });
  expect(look([0, 0, 0])).toBeUndefined();
  expect(look([0.9, 0.9, 0])?.oid).toBe(1);
});

test('on a face that stands on its head, v is still measured upwards', () => {
  const wall = new BoxGeometry(2, 2, 0.1);
  const node = testNode([wall]);
  node.matrixAutoUpdate = false;
  node.matrix.multiply(new Matrix4().makeRotationZ(Math.PI));
  node.updateMatrixWorld(true);
  surfaces.registerNode(node, 1, { relief: false });
  expect(look([0, 0.9, 3])).toMatchObject({ vs: -1, v: expect.closeTo(0.95) });
});

test('on the slope of a stretched object a point keeps its share of both edges', () => {
  const slope = new PlaneGeometry(2, 2).rotateX(-0.8).rotateY(0.6);
  const node = testNode([slope]);
  node.scale.x = 3;
  node.updateMatrixWorld();
  surfaces.registerNode(node, 1, { relief: false });
  const aim = new Vector3(0.5, 0.25)
    .applyEuler(new Euler(-0.8, 0.6, 0, 'YXZ'))
    .applyMatrix4(node.matrixWorld);
  expect(look([aim.x, aim.y, aim.z + 3])).toMatchObject({
    u: expect.closeTo(0.75, 2),
    v: expect.closeTo(0.625, 2),
  });
});

test('only panes are seen through', () => {
  const glass = new MeshBasicMaterial({ transparent: true, opacity: 0.4 });
  surfaces.registerNode(testNode([[new BoxGeometry(1, 1, 0.03), glass], panel()]), 1, { relief: false });
  const layers = (mi: number) => {
    use(sidOf(1, mi));
    return surfaces.get(sidOf(1, mi))?.layer?.children.map(({ renderOrder }) => renderOrder);
  };
  expect(layers(FRONT)).toEqual([2, 1]);
  expect(layers(FRONT + 6)).toEqual([2]);
});

test('paint that arrives for a wall also reaches what loads beside it later', () => {
  surfaces.registerNode(testNode([panel()]), 1, { relief: false });
  use(sidOf(1));
  expect(links(sidOf(1))).toEqual([]);
  surfaces.registerNode(testNode([panel()], { x: 2 }), 2, { relief: false });
  expect(links(sidOf(1))).toEqual([[sidOf(2), -512, 0]]);
});
