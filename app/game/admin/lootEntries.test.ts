import { expect, test } from 'vitest';
import { firstStep } from './lootEntries';

test.each([
  [100, 0.5],
  [33.33, 0.33],
  [0.51, 0.01],
  [0.3, 0.01],
  [0, 0.01],
])('from %d %% a field steps by halves', (value, least) => {
  expect(firstStep(value, 0.01, 0.5)).toBe(least);
});
