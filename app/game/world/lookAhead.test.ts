import { expect, test } from 'vitest';
import { createLookAhead } from './lookAhead';

/** The offset after two seconds at a steady speed along x. */
function after2s(speed: number, then: (x: number) => number = (x) => x): number {
  const lookAhead = createLookAhead();
  for (let i = 0; i < 120; i++) lookAhead((i * speed) / 60, 0, 1000 + (i * 1000) / 60);
  return lookAhead(then(2 * speed), 0, 3000).x;
}

test.each([
  ['a sprint', 10, 40],
  ['a motorbike', 30, 96],
  ['a stroll', 0.7, 0],
  ['westwards', -10, -40],
])('%s', (_, speed, ahead) => {
  expect(after2s(speed)).toBeCloseTo(ahead, 0);
});

test('a teleport forgets the speed', () => {
  expect(after2s(10, (x) => x + 30)).toBe(0);
});
