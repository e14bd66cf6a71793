import { expect, test } from 'vitest';
import { CENTRED, isTooLarge, movedCrop, zoomedCrop } from './pictures';

test('a photo is encoded anew only above the limit', () => {
  const ofLength = (length: number) => 'data:image/jpeg;base64,'.padEnd(length, 'A');
  expect([409_600, 409_601].map((length) => isTooLarge(ofLength(length)))).toEqual([false, true]);
});

test('zooming keeps the middle, and the photo follows the pointer inside its frame', () => {
  const size = { w: 1400, h: 1050 };
  expect(zoomedCrop(CENTRED, size, 3)).toEqual({ zoom: 3, cx: 0.5, cy: 0.5 });
  expect(movedCrop(CENTRED, { w: 800, h: 800 }, 50, -50)).toEqual(CENTRED);
  const moved = movedCrop(CENTRED, size, -13.2, 0);
  expect(moved.cx).toBeCloseTo(0.5 + 105 / 350);
  expect(moved.cy).toBe(0.5);
});
