import { Group, Matrix4, Object3D, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { PlacedNode } from './objectNode';
import type { Chunk, KindModel } from './types';

test('what is attached to an object leans with it in the wind', () => {
  const chunk = { group: new Group(), visible: true } as unknown as Chunk;
  const drawn = new Matrix4();
  const node = new PlacedNode({} as KindModel, chunk, (matrix) => drawn.copy(matrix));
  node.position.set(10, 2, -5);
  node.rotation.y = 1;
  node.scale.setScalar(1.5);
  node.updateMatrix();
  const sticker = new Object3D();
  sticker.position.set(0.3, 2, 0.5);
  node.add(sticker);
  node.tilt(0.02, -0.1);
  chunk.group.updateMatrixWorld();
  const onObject = sticker.position.clone().applyMatrix4(drawn);
  expect(sticker.getWorldPosition(new Vector3()).distanceTo(onObject)).toBeLessThan(1e-9);
  expect(onObject.distanceTo(sticker.position.clone().applyMatrix4(node.matrix))).toBeGreaterThan(0.2);
});
