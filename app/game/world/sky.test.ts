/*
 * Samples the cloud time at 10,000 moments spread over eleven days and compares its speed from
 * frame to frame.
 */
import { expect, test } from 'vitest';
import { cloudTime } from './sky';

test('clouds drift on for days, by as little in each frame as in the first', () => {
  const frame = 1 / 60;
  const steps = Array.from({ length: 10_000 }, (_, i) => {
    // Near 970,000 s single precision has steps of 1/16 s, longer than a frame, so unreduced
    // seconds would stall and jump.
    const [before, after] = [i * 97, i * 97 + frame].map((time) => Math.fround(cloudTime(time)));
    return Math.abs(after - before) / frame;
  });
  expect(Math.min(...steps)).toBeGreaterThan(0.9);
  expect(Math.max(...steps)).toBeLessThan(1.1);
});
