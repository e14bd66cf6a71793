/*
 * Checks the camouflage patterns on three levels: the drawing calls `drawCamo` makes, the pixels
 * they leave on a real canvas, and the tiles and texture coordinates that reach a mesh. Most
 * pattern tests need no canvas, since a recording brush turns the calls into text that can be
 * counted and compared.
 */
import { createCanvas } from '@napi-rs/canvas';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { partMesh } from './build';
import { type CamoBrush, camoMat, camoRng, drawCamo } from './camo';
import type { Camo, Part } from './types';

// `camoMat` gives no tile without a 2D surface, and the test environment's `document` is replaced
// by one whose elements are canvases.
beforeAll(() => vi.stubGlobal('document', { createElement: () => createCanvas(1, 1) }));
afterAll(() => vi.unstubAllGlobals());

/** What is drawn, as lines of text. */
function drawn(camo: Camo, T = Math.max(0.4, 24 * (camo.z || 0.03))): string[] {
  const log: string[] = [];
  // Each copy of a polygon logs one "path" line and then a line per corner; `closePath` and `fill`
  // log nothing, so counting "path" lines counts polygons.
  const brush = {
    fillStyle: '',
    fillRect: (...at: number[]) => log.push(`rect ${brush.fillStyle} ${at}`),
    beginPath: () => log.push(`path ${brush.fillStyle}`),
    moveTo: (x: number, y: number) => log.push(`${x},${y}`),
    lineTo: (x: number, y: number) => log.push(`${x},${y}`),
    closePath() {},
    fill() {},
  };
  drawCamo(brush as unknown as CamoBrush, camo, 256, T);
  return log;
}

const C = ['#000000', '#111111', '#222222', '#333333'];
const kindsOf = (log: string[], start: string) => log.filter((line) => line.startsWith(start)).length;

test('every client draws the same numbers', () => {
  expect(camoRng(1)()).toBeCloseTo(0.002735721180215478, 15);
  // Seed 0 counts as missing and falls back to 1.
  expect(drawn({ p: 'tiger', c: C, s: 0 })).toEqual(drawn({ p: 'tiger', c: C, s: 1 }));
  expect(drawn({ p: 'tiger', c: C, s: 2 })).not.toEqual(drawn({ p: 'tiger', c: C, s: 1 }));
});

test('sizes and densities', () => {
  // 190 blobs of each colour, some of them again on the opposite side.
  const blobs = kindsOf(drawn({ p: 'blob', c: C, z: 0.02 }), 'path');
  expect(blobs).toBeGreaterThanOrEqual(570);
  expect(blobs).toBeLessThan(700);
  // 0.5 / 0.1 gives 5 cells, made even to 6; half of the 36 squares are painted, after one
  // rectangle for the ground.
  expect(drawn({ p: 'checker', c: C, z: 0.1 }, 0.5)).toHaveLength(1 + 18);
  const stripes = drawn({ c: C }).slice(1);
  expect(stripes).toHaveLength(12);
  expect(stripes.slice(0, 4).map((line) => line.split(' ')[1])).toEqual([C[1], C[2], C[3], C[1]]);
});

test('a pattern is seamless: what leaves on one side comes in on the other', () => {
  const canvas = createCanvas(256, 256);
  const brush = canvas.getContext('2d');
  const colors = ['#ffffff', '#000000'];
  drawCamo(brush as unknown as CamoBrush, { p: 'blob', c: colors, z: 0.1, d: 0.6 }, 256, 2.4);
  const { data } = brush.getImageData(0, 0, 256, 256);
  const at = (x: number, y: number) => data[(y * 256 + x) * 4];
  const rows = Array.from({ length: 256 }, (_, y) => y);
  // Columns 255 and 0 become neighbours when the tile repeats. Their hard changes are compared
  // with those of an inner pair, as blob edges cause some anywhere.
  const jumps = (a: number, b: number) => rows.filter((y) => Math.abs(at(a, y) - at(b, y)) > 200).length;
  // Without both dark and light in column 0 the comparison below would prove nothing.
  expect(rows.some((y) => at(0, y) < 50) && rows.some((y) => at(0, y) > 200)).toBe(true);
  expect(jumps(255, 0)).toBeLessThan(jumps(100, 101) + 40);
});

test('the least recently used of 160 patterns goes', () => {
  const record = (s: number): Camo => ({ p: 'stripes', c: C, s });
  const tiles = Array.from({ length: 160 }, (_, i) => camoMat(record(i + 1)));
  // This hit moves pattern 1 to the end of the order, so pattern 2 is the oldest when number 1000
  // needs room.
  expect(camoMat(record(1))).toBe(tiles[0]);
  camoMat(record(1000));
  expect(camoMat(record(1))).toBe(tiles[0]);
  expect(camoMat(record(2))).not.toBe(tiles[1]);
});

test('spots keep their size in metres on every box; one colour is no pattern', () => {
  const cm: Camo = { p: 'dots', c: C, z: 0.05 };
  const span = (part: Part) => {
    const { uv } = partMesh({ cm, ...part }).geometry.attributes;
    const values = Array.from({ length: uv.count }, (_, i) => uv.getX(i));
    return Math.max(...values) - Math.min(...values);
  };
  const size = { sy: 1, sz: 1 };
  expect(span({ sx: 3, ...size }) / span({ sx: 1, ...size })).toBeCloseTo(3);
  // A camouflaged mesh has its size in the geometry and scale 1; 0.1 shows that the plain, scaled
  // solid was used.
  expect(partMesh({ cm: { c: ['#ffffff'] } }).scale.x).toBe(0.1);
});
