/*
 * Builds a PlacedNode from bare geometries and a hand-made model, for tests that need a wall to
 * register. The chunk is a stub holding just a group and a visible flag, cast to its type.
 */
import { type BufferGeometry, Group, type Material, Mesh, MeshBasicMaterial } from 'three';
import { PlacedNode } from '../world/objectNode';
import type { Chunk, ObjectNode } from '../world/types';

/**
 * Shared by the shapes that come without a material of their own.
 */
const stone = new MeshBasicMaterial();

/** A placed object for tests: its meshes stand in the order given. */
export function testNode(
  shapes: readonly (BufferGeometry | [BufferGeometry, Material])[],
  place: { x?: number; y?: number; z?: number; turn?: number } = {},
): ObjectNode {
  const root = new Group();
  for (const shape of shapes) {
    const [geometry, material] = Array.isArray(shape) ? shape : [shape, stone];
    root.add(new Mesh(geometry, material));
  }
  root.updateMatrixWorld(true);
  const model = { key: 'test', entry: undefined, root, floors: [], roofs: [], reach: 0 };
  const chunk = { group: new Group(), visible: true } as unknown as Chunk;
  const node = new PlacedNode(model, chunk, () => {});
  // With this on, updateMatrixWorld below composes the local matrix from position and rotation.
  // With it off, the placement would not reach the world matrix.
  node.matrixAutoUpdate = true;
  node.position.set(place.x ?? 0, place.y ?? 0, place.z ?? 0);
  node.rotation.y = place.turn ?? 0;
  node.updateMatrixWorld();
  return node;
}
