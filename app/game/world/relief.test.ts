/*
 * Checks the colour of one pixel from nine given heights, then how long a built image is kept: it
 * is reused until the view moves too far or the terrain is declared outdated. That test wraps a
 * real terrain and counts its grid calls, since building an image over hills makes one.
 */
import { beforeAll, expect, test } from 'vitest';
import { installNodeCanvas } from '../paint/nodeCanvas';
import { createRelief, shadeRelief } from './relief';
import { createTerrain } from './terrain';

beforeAll(installNodeCanvas);

/** The pixel over the middle of heights given row by row, north first. */
function shade(...heights: number[]): number[] {
  const out = new Uint8ClampedArray(4);
  shadeRelief(heights, 1, out);
  return [...out];
}

test.each([
  ['flat ground is transparent', [0, 0, 0], [0, 0, 0, 0]],
  ['every summit has one colour', [20, 20, 20], [226, 222, 205, 191]],
  ['a pit is dark', [-1, -1, -1], [8, 10, 14, 128]],
  ['a contour line where a step of 2 m begins', [1.9, 1.9, 2.1], [40, 32, 20, 204]],
  ['the rim of a pit has one', [-0.1, -0.1, 0], [40, 32, 20, 204]],
])('%s', (_, [west, middle, east], [red, green, blue, alpha]) => {
  // North and south equal the middle, so only west and east decide. At zero opacity the colour
  // does not matter and is not compared.
  const pixel = shade(0, middle, 0, west, middle, east, 0, middle, 0);
  expect(pixel.slice(alpha ? 0 : 3)).toEqual(alpha ? [red, green, blue, alpha] : [0]);
});

test('slopes toward the north-west are lit, those away from it dark', () => {
  // A slope of 1 mixes in 22 % of white here and of black below: red is about 159 against 103.
  const lit = shade(0, 0.5, 0, 0.5, 1, 1.5, 0, 1.5, 0);
  const dark = shade(0, 1.5, 0, 1.5, 1, 0.5, 0, 0.5, 0);
  expect(lit[0]).toBeGreaterThan(dark[0] + 50);
});

test('it is worked out again only after a long way or a change of the terrain', () => {
  const terrain = createTerrain();
  terrain.add({ id: 1, kind: 'ter_hill', x: 0, z: 0, rot: 0, scale: 1, hgt: 4 });
  let built = 0;
  const relief = createRelief({
    any: terrain.any,
    grid(x0, z0, size, out) {
      built++;
      return terrain.grid(x0, z0, size, out);
    },
  });
  const g = new OffscreenCanvas(20, 20).getContext('2d')!;
  const draw = (x: number) => {
    g.clearRect(0, 0, 20, 20);
    relief.drawRelief(g, x, 0, 100, 10, 10, 1);
    return built;
  };
  // The image reaches 130 m and 100 m are needed, so 30 m is still covered. 31 m builds anew
  // around 31, and 5 is only 26 m from there.
  expect([draw(0), draw(30), draw(31), draw(5)]).toEqual([1, 1, 2, 2]);
  expect(g.getImageData(5, 10, 1, 1).data[3]).toBeGreaterThan(0);
  terrain.remove(1);
  // Without this call the kept image would still show the hill.
  relief.outdate();
  draw(5);
  expect(g.getImageData(5, 10, 1, 1).data[3]).toBe(0);
});
