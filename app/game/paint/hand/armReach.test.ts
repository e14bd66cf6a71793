import { expect, test } from 'vitest';
import { type HandOffset, moveHand, returnHand } from './armReach';

/** At 1 m from the wall with 1 mm per pixel. */
const move = (hand: HandOffset, mx: number, my: number) => moveHand(hand, mx, my, 0.001, 1)!;

test('near the centre the hand takes the whole movement', () => {
  const hand = { x: 0, y: 0 };
  expect(move(hand, 30, -40)).toEqual([0, 0]);
  expect(hand).toEqual({ x: 0.03, y: 0.04 });
});

test('near its limit the camera takes most of an outward movement and none of an inward one', () => {
  const outward = { x: 0.25, y: 0 };
  const [rest] = move(outward, 10, 0);
  expect(rest).toBeCloseTo(8.9, 1);
  expect(outward.x).toBeCloseTo(0.25 + 0.0011, 4);
  expect(move({ x: 0.25, y: 0 }, -10, 0)).toEqual([0, 0]);
});

test('the hand stops at its limit, and nothing of the movement is lost', () => {
  const hand = { x: 0, y: 0 };
  const rest = move(hand, 0, 350);
  expect(hand.y).toBeCloseTo(-0.3);
  expect(rest[1]).toBeCloseTo(50);
});

test('the hand returns to the centre and stays there', () => {
  const hand = { x: 0.3, y: 0 };
  returnHand(hand, 0.1);
  expect(hand.x).toBeCloseTo(0.3 * Math.exp(-1.4));
  for (let frame = 0; frame < 30; frame++) returnHand(hand, 0.02);
  expect(hand).toEqual({ x: 0, y: 0 });
});
