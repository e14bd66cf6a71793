/*
 * Checks the slope of an aimed line over flat ground and over the near edge of a block.
 */
import { expect, test } from 'vitest';
import { testWorld } from '../sim/testWorld';
import { aimSlope, aimSurfH } from './aim';

const kinds = { block: [{ b: [0, 0, 2, 2], h: 1.5 }] };
const sim = testWorld({ kinds, objects: [['block', 0, 10]] });

test('over flat ground the line falls from the hand to the ground', () => {
  // The hand is 0.9 m up, and the line has 10 - 0.8 = 9.2 m to fall.
  expect(aimSlope(testWorld(), 0, 0, 0, 10, 10)).toBeCloseTo(-0.9 / 9.2, 9);
});

test('the line to something on a block clears its edge', () => {
  expect(aimSurfH(sim, 0, 10)).toBe(1.5);
  const slope = aimSlope(sim, 0, 0, 0, 10, 10);
  // The block's near edge lies at z = 10 - 2 = 8.
  const heightAtEdge = 0.9 + slope * (8 - 0.8);
  expect(heightAtEdge).toBeGreaterThan(1.5);
  expect(slope).toBeLessThan(1);
});
