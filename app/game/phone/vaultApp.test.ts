/*
 * Pins how ages in seconds shorten, rounded down: 200,000 s gives 2d.
 */
import { expect, test } from 'vitest';
import { ageText } from './vaultApp';

test('the age of a movement', () => {
  expect([59, 60, 3599, 3600, 86_399, 200_000].map(ageText)).toEqual(['now', '1m', '59m', '1h', '23h', '2d']);
});
