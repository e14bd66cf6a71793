import { Box3, Group, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { neonText } from './neon';

test.each([
  ['OPEN', 43, 2.7],
  ['SHOP', 41, 2.7],
  ['REPAIR', 59, 3.9],
  ['CRAFTING', 80, 5.1],
  ['PIZZA', 42, 3.3],
  ['PIZZERIA', 68, 5.1],
])('%s lights %i bars on a board of %f m', (word, bars, width) => {
  const sign = new Group();
  neonText(word, 'nPink', false)(sign);
  const [board, ...lit] = sign.children;
  expect(lit.length).toBe(bars);
  expect(new Box3().setFromObject(board).getSize(new Vector3()).x).toBeCloseTo(width);
});
