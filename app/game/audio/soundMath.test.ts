import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { CATALOG, soundFiles } from './catalog';
import { crossfadeLoop, distanceGain, loopSection, seekInLoop, stereoPan } from './soundMath';

test.each([
  [4, 1],
  [8, 4 / 8.8],
  [48, 4 / 56.8],
  [54, 4 / 64 / 2],
  [60, 0],
  [70, 0],
])('at %f m the gain is %f', (distance, gain) => {
  expect(distanceGain(distance, 4, 60)).toBeCloseTo(gain, 10);
});

test.each([
  ['right at the near distance', 6, 0, 0, 0.54],
  ['far to the right', 1e6, 0, 0, 0.9],
  ['right beside', 0.01, 0, 0, 0.181],
  ['ahead', 0, -20, 0, 0],
  ['straight above', 0, 0, 0, 0],
  ['ahead of a listener who looked right', 0, -6, Math.PI / 2, 0.54],
])('a source %s is heard in its place', (_, dx, dz, yaw, pan) => {
  expect(stereoPan(dx, dz, yaw, 6)).toBeCloseTo(pan, 3);
});

test.each([
  ['a crossfade', [1, 5, 1], { start: 100, end: 600, fade: 100 }],
  ['one longer than half the section', [0, 4, 9], { start: 0, end: 400, fade: 200 }],
  ['too short a section', [0, 0.03, 1], { start: 0, end: 3, fade: 0 }],
  ['a start behind the end', [20, 0, 0], { start: 998, end: 1000, fade: 0 }],
] as const)('the loop of %s', (_, [start, length, crossfade], section) => {
  expect(loopSection(1000, 100, start, length, crossfade)).toEqual(section);
});

test('a crossfaded loop runs on without a jump', () => {
  const ramp = Float32Array.from({ length: 1000 }, (_, i) => i);
  const loop = crossfadeLoop(ramp, { start: 100, end: 900, fade: 200 });
  expect(loop).toHaveLength(600);
  expect(loop[599]).toBe(699);
  expect(Math.abs(loop[0] - 700)).toBeLessThan(1);
  expect(loop[200]).toBe(300);
});

test.each([
  [-2, 8],
  [20, 9.99],
  [-20, 0],
  [3, 3],
])('on a loop of 10 s, seek %f starts at %f', (seek, start) => {
  expect(seekInLoop(10, seek)).toBe(start);
});

test('every file of the built-in catalog is shipped', () => {
  const files = [...CATALOG.values()].flatMap(soundFiles);
  expect(files.filter((file) => !existsSync(join(import.meta.dirname, '../public', file)))).toEqual([]);
});
