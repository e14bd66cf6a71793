import { expect, test } from 'vitest';
import { terrainChunkGeo } from './groundMesh';
import { createTerrain } from './terrain';

test('the drawn ground is the ground everything stands on, also in the middle of its triangles', () => {
  const terrain = createTerrain();
  terrain.add({ id: 1, kind: 'ter_mountain', x: 20, z: 12, rot: 0.4, scale: 1, hgt: 12 });
  terrain.add({ id: 2, kind: 'ter_ramp', x: 4, z: 20, rot: 1, scale: 1, hgt: 5 });
  const { index, attributes } = terrainChunkGeo(terrain.raw, 0, 0);
  for (let i = 0; i < index!.count; i += 3) {
    const corners = [0, 1, 2].map((k) => index!.getX(i + k));
    const middle = (axis: number) =>
      corners.reduce((sum, at) => sum + attributes.position.getComponent(at, axis), 0) / 3;
    expect(middle(1)).toBeCloseTo(terrain.height(middle(0), middle(2)), 4);
  }
});

test('neighbouring chunks share the points and slopes of their edge', () => {
  const terrain = createTerrain();
  terrain.add({ id: 1, kind: 'ter_hill', x: 32, z: 16, rot: 0, scale: 1, hgt: 6 });
  const west = terrainChunkGeo(terrain.raw, 0, 0).attributes;
  const east = terrainChunkGeo(terrain.raw, 32, 0).attributes;
  for (let j = 0; j <= 32; j++) {
    for (const name of ['position', 'normal', 'color'] as const) {
      expect(west[name].getY(j * 33 + 32)).toBe(east[name].getY(j * 33));
    }
  }
});
