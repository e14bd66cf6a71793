import { expect, test } from 'vitest';
import type { ItemType } from '../../items/itemTypes';
import { cartRows, createCart, sumsOf } from './cart';
import { readCatalogue } from './catalogue';
import { linePrice, percentOf, readDiscounts, USUAL_DISCOUNTS } from './prices';

test.each([
  [7, 10, 67],
  [12, 4, 48],
  [12, 5, 58],
  [1, 49, 45],
  [1, 50, 45],
  [3, 1000, 2700],
  // 100 × 0.93 is a little less than 93 in binary.
  [4, 25, 93],
])('$ %i × %i cost $ %i', (unit, qty, total) => {
  expect(linePrice(unit, qty, USUAL_DISCOUNTS)).toBe(total);
});

test('discounts come sorted and without nonsense; of two for one quantity the later counts', () => {
  const sent = [[50, 10], [1, 5], [3, 0], [10, 100], null, [5, 1], [5, 3]];
  const discounts = readDiscounts(sent);
  expect(discounts).toEqual([
    [5, 1],
    [5, 3],
    [50, 10],
  ]);
  expect([4, 5, 60].map((qty) => percentOf(discounts, qty))).toEqual([0, 3, 10]);
  expect(readDiscounts(undefined)).toEqual([]);
});

test('a cart keeps its limits', () => {
  const cart = createCart();
  for (let i = 0; i < 60; i++) expect(cart.change(`c${i}`, 995)).toBe('changed');
  expect(cart.change('one more', 1)).toBe('full');
  expect([cart.change('c0', 10), cart.pieces.get('c0')]).toEqual(['changed', 1000]);
  expect(cart.change('c0', 1)).toBe('same');
  expect(cart.change('missing', -1)).toBe('same');
  cart.change('c1', -2000);
  expect(cart.change('one more', 1)).toBe('changed');
});

test('a line off sale is neither counted nor lost', () => {
  const cart = createCart();
  cart.change('a', 10);
  cart.change('b', 2);
  const a = { code: 'a', buy: 7, weight: 0.5 };
  const sums = (list: ItemType[]) => sumsOf(cartRows(cart.pieces, readCatalogue(list), USUAL_DISCOUNTS));
  expect(sums([a])).toEqual({ pieces: 10, total: 67, saved: 3, weight: 5 });
  const can = { code: 'b', buy: 1, spray: 'can', canMl: 400, weight: 0.1 };
  expect(sums([a, can])).toMatchObject({ pieces: 12, weight: 6 });
});
