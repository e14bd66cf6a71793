/*
 * Exercises createPartMeshes on plain three.js objects, with no renderer and one red material as
 * the whole palette. The first test follows the identity of meshes through repeated calls of show,
 * the second follows their materials through the phantom and light switches.
 */
import { type Mesh, MeshStandardMaterial } from 'three';
import { expect, test } from 'vitest';
import type { Part } from '../../../models/types';
import { createPartMeshes } from './partMeshes';

const acc = new MeshStandardMaterial({ color: '#ff0000' });
const parts: Part[] = Array.from({ length: 600 }, (_, x) => ({ s: 'box', c: 'acc', x }));
const materials = ({ children }: { children: unknown[] }) => children.map((mesh) => (mesh as Mesh).material);

test('of 600 parts only the changed one gets a new mesh, and mesh i stays part i', () => {
  const meshes = createPartMeshes({ acc });
  meshes.show(parts, '');
  const before = [...meshes.group.children];
  expect(meshes.show(parts, '')).toBe(false);
  // The copied array still holds the other 599 part objects, and show compares those by identity,
  // not by their fields.
  meshes.show(parts.with(300, { ...parts[300], x: 9000 }), '');
  const changed = meshes.group.children.flatMap((mesh, index) => (mesh === before[index] ? [] : [index]));
  expect(changed).toEqual([300]);
  expect(meshes.group.children[300].position.x).toBe(9000);
});

test('seen through and back, every part has its own material again; lights glow by themselves', () => {
  const meshes = createPartMeshes({ acc });
  meshes.show([parts[0], { c: '#00ff00', g: 'nl' }], '');
  const [plain] = materials(meshes.group);
  meshes.setPhantom(true);
  expect(materials(meshes.group)[0]).toMatchObject({ transparent: true, opacity: 0.22, depthWrite: false });
  meshes.setPhantom(false);
  expect(materials(meshes.group)[0]).toBe(plain);
  expect(meshes.light(true, false)).toBe(true);
  // Here blink alone differs from the call before, and neither part is a 'bl' lamp, so no mesh is
  // dressed again.
  expect(meshes.light(true, true)).toBe(false);
  const lamp = materials(meshes.group)[1] as MeshStandardMaterial;
  expect([lamp.emissiveIntensity, lamp.emissive.getHexString()]).toEqual([1.6, '00ff00']);
});
