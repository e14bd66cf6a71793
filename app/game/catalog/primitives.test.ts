import { Box3, Group, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { OX, oArc, oPlane, texBox } from './primitives';

test.each([
  ['an opaque tile overlaps its neighbours', 8, 8, OX.grass, 8.06, 8.06],
  ['water would be tinted twice', 8, 8, OX.waterS, 8, 8],
  ['a line along the tile', 0.12, 8, OX.lineW, 0.12, 8.06],
  ['other sides keep their length', 7.99, 8.06, OX.grass, 7.99, 8.06],
])('%s', (_, w, d, material, width, depth) => {
  const size = new Box3().setFromObject(oPlane(new Group(), w, d, material, 0, 0, 0)).getSize(new Vector3());
  expect([size.x, size.z]).toEqual([expect.closeTo(width), expect.closeTo(depth)]);
});

test('a quarter arc around the tile corner runs from the south edge to the west edge', () => {
  const road = new Box3().setFromObject(oArc(new Group(), 1, 7, 0, Math.PI / 2, OX.asphalt, -4, 0.03, 4));
  expect(road.min.toArray()).toEqual([expect.closeTo(-4), expect.closeTo(0.03), expect.closeTo(-3)]);
  expect(road.max.toArray()).toEqual([expect.closeTo(3), expect.closeTo(0.03), expect.closeTo(4)]);
});

test('texture coordinates follow the place in the model, so neighbours continue each other', () => {
  const corners = (x: number) => {
    const slab = texBox(new Group(), 2, 0.1, 2, OX.stone, x, 0.05, 0, (face, X, _, Z) =>
      face === 'y' ? [X / 2, Z / 2] : [0, 0],
    );
    const { normal, uv } = slab.geometry.attributes;
    return Array.from({ length: uv.count }, (_, i) => i)
      .filter((i) => normal.getY(i) > 0.5)
      .map((i) => uv.getX(i));
  };
  expect(Math.max(...corners(0))).toBe(0.5);
  expect(Math.min(...corners(2))).toBe(0.5);
});
