import { expect, test } from 'vitest';
import { linkOffset, type SurfaceFrame } from './paintLink';

const panel = (change: Partial<SurfaceFrame> = {}): SurfaceFrame => ({
  ...{ c: [0, 0, 0], n: [0, 0, 1], u: [1, 0, 0], v: [0, 1, 0], w: 2, h: 2, ppm: 256, pw: 512, ph: 512 },
  ...change,
});

test.each<[string, Partial<SurfaceFrame>, { ox: number; oy: number } | null]>([
  ['beside it', { c: [2, 0, 0] }, { ox: -512, oy: 0 }],
  ['above it', { c: [0, 2, 0] }, { ox: 0, oy: 512 }],
  ['beside it, 0.3 m away', { c: [2.3, 0, 0] }, { ox: -589, oy: 0 }],
  ['beside it, 0.4 m away', { c: [2.4, 0, 0] }, null],
  ['0.015 m in front', { c: [2, 0, 0.015] }, { ox: -512, oy: 0 }],
  ['0.03 m in front', { c: [2, 0, 0.03] }, null],
  ['back to back', { c: [2, 0, 0], n: [0, 0, -1], u: [-1, 0, 0] }, null],
  ['upside down', { c: [2, 0, 0], u: [-1, 0, 0], v: [0, -1, 0] }, null],
  ['a strip with a stretched texture', { c: [0, 1.1, 0], h: 0.2, ph: 64 }, null],
  ['of another resolution', { c: [2, 0, 0], ppm: 170, pw: 340, ph: 340 }, null],
])('a panel %s', (_, change, offset) => {
  expect(linkOffset(panel(), panel(change), 96)).toEqual(offset);
});
