import { expect, test } from 'vitest';
import { spotOf } from './deliveryJob';
import { viewOf } from './deliveryMap';

test.each([
  ['near', 50, 0, [150, 100]],
  ['far to the east', 500, 0, [192, 100]],
  ['far to the north', 0, -500, [100, 56]],
  ['far to the southwest', -400, 400, [56, 144]],
])('the minimap shows an address %s', (_, x, z, expected) => {
  const view = { px: 20, pz: 30, c: 100, S: 200, k: 1, top: 48, bottom: 152 };
  expect(spotOf(view, { x: 20 + x, z: 30 + z }).map(Math.round)).toEqual(expected);
});

test.each([
  ['all at one place', 0, 0, 90, 10],
  ['west to east', 400, 0, 600, 50],
  ['north to south', 0, 400, 200, 10],
])('the way is shown with room around it: %s', (_, x, z, across, step) => {
  // Wide and high enough that only one side of the view limits it.
  const view = viewOf(600, 6000, [
    { x: 7, z: 9 },
    { x: 7 + x, z: 9 + z },
  ]);
  expect([600 / view.k, view.step]).toEqual([expect.closeTo(across), step]);
  expect([view.x0 + 300 / view.k, view.z0 + 3000 / view.k]).toEqual([7 + x / 2, 9 + z / 2]);
});
