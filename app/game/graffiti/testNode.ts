import { type BufferGeometry, Group, type Material, Mesh, MeshBasicMaterial, Object3D } from 'three';
import type { ObjectNode } from '../world/types';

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
  const node = new Object3D();
  node.position.set(place.x ?? 0, place.y ?? 0, place.z ?? 0);
  node.rotation.y = place.turn ?? 0;
  node.updateMatrixWorld();
  const model = { key: 'test', entry: undefined, root, floors: [], roofs: [] };
  Object.defineProperty(node, 'shown', { get: () => node.visible });
  return Object.assign(node, { model, reshaped: new Map(), tilt() {} }) as unknown as ObjectNode;
}
