/*
 * Checks that rightOf and stereoPan agree on which side is right, for a listener away from the
 * origin.
 */
import { expect, test } from 'vitest';
import { stereoPan } from '../../audio/soundMath';
import { rightOf } from './listening';

test.each([0, 1.5, Math.PI, 5])('a test sound from the right is heard there at yaw %s', (yaw) => {
  const { x, z } = rightOf({ x: 3, y: 0, z: -4, yaw }, 20);
  // At 20 m this is about 0.734, whatever the yaw.
  expect(stereoPan(x - 3, z + 4, yaw, 6)).toBeCloseTo(0.9 * (0.2 + (0.8 * 20) / 26));
});
