import { expect, test } from 'vitest';
import { fitLogoToPart, nearestHostFor, spinLogoAboutAxis } from './logoPlacement';
import type { Part, Point } from './types';

const can: Part = { s: 'cyl', sx: 0.066, sy: 0.066, sz: 0.147 };
const plate: Part = { s: 'box', sx: 0.2, sy: 0.1, sz: 0.05 };

test.each<[string, Part, Point | undefined, Partial<Part>]>([
  ['front of a box', plate, undefined, { x: 0, y: 0, z: 0.0254, rx: 0, ry: 0, rz: 0, sx: 0.08, sz: 0.001 }],
  ['side of a box', plate, [1, 0, 0], { x: 0.1004, z: 0, ry: 90, sx: 0.04, sy: 0.04 }],
  ['a ball', { s: 'sph', sx: 0.1, sy: 0.1, sz: 0.1 }, undefined, { z: 0, ry: 0, sx: 0.05, lr: 0.0504 }],
  ['a lying cylinder', can, undefined, { rx: 0, ry: 90, rz: 90 }],
  ['one on its thin end', { ...can, rx: 90, tp: 0.5 }, undefined, { rx: 0, ry: 0, rz: 0, lt: 0.1095 }],
  ['a standing one', { ...can, rx: -90 }, undefined, { rx: 0, ry: 0, rz: 0, lr: 0.03259, sx: 0.06518 }],
  [
    'a cup',
    { s: 'cyl', sx: 0.06, sy: 0.06, sz: 0.1, tp: 0.5, rx: -90 },
    undefined,
    { lr: 0.02235, lt: -0.14633, sx: 0.0447 },
  ],
])('a logo lies on %s', (_, host, facing, expected) => {
  expect(fitLogoToPart(host, facing)).toMatchObject(expected);
});

test('a logo finds the part it touches, never another logo', () => {
  const logo: Part = { lg: '*', x: 0.05, ry: 90 };
  const parts = [logo, { ...plate, sx: 4, sy: 4, sz: 4 }, plate, { ...logo, lg: 'ZORAR' }];
  expect(nearestHostFor(parts, 0)).toMatchObject({ index: 2 });
  expect(nearestHostFor(parts, 0)!.facing[0]).toBeCloseTo(1);
  expect(nearestHostFor([logo, parts[3]], 0)).toBeNull();
  expect(fitLogoToPart(logo)).toBeNull();
  expect(spinLogoAboutAxis({}, -30)).toEqual({ rx: 0, ry: -30, rz: 0 });
});
