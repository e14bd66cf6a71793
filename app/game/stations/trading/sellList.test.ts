import { expect, test } from 'vitest';
import { readStacks } from '../../items/inventoryModel';
import type { ItemType } from '../../items/itemTypes';
import { readGoods } from '../goods';
import { createReceipt } from './receipt';
import { categoriesOf, isInUse, sellListOf, shownOf, unitPrice } from './sellList';

const goodOf = (row: Partial<ItemType>) => readGoods([{ code: 'x', sell: 1, ...row }]).get('x')!;
const stackOf = (fuel: number | null) => readStacks([{ id: 1, code: 'x', fuel }])[0];

test.each([
  [20, 900, 13],
  [20, 0, 2],
  [3, 0, 1],
  [20, 360, 8],
  [20, null, 20],
])('a cap of $%i with %s s left brings $%i', (sell, fuel, price) => {
  expect(unitPrice(goodOf({ spray: 'cap', sell }), stackOf(fuel))).toBe(price);
});

test.each<[string, Partial<ItemType>, number | null, boolean]>([
  ['a worn cap', { spray: 'cap' }, 360, false],
  ['a good cap', { spray: 'cap' }, 361, true],
  ['an empty can', { spray: 'can', canMl: 400 }, 20, false],
  ['a can with a rest', { spray: 'can', canMl: 400 }, 21, true],
  ['a full can', { spray: 'can', canMl: 400 }, null, true],
  ['a can of unknown size', { spray: 'can' }, 0, true],
  ['an empty marker', { roller: 'marker' }, 0, true],
  ['a can from the scrap heap', { spray: 'can', canMl: 400, cat: 'Metal Scraps' }, null, false],
  ['a watch called trash', { name: 'TRASHY watch', slot: 'device' }, null, false],
  ['a box of cans', { boxOf: 'can' }, null, true],
  ['a bandage', { heal: 5 }, null, true],
  ['a rope', {}, null, false],
])('%s', (_, row, fuel, inUse) => {
  expect(isInUse(goodOf(row), stackOf(fuel))).toBe(inUse);
});

const GOODS = readGoods([
  { code: 'wire', name: 'Wire', cat: 'Junk', sell: 6 },
  { code: 'watch', name: 'Watch', cat: 'Junk', sell: 25, rarity: 'epic' },
  { code: 'rope', name: 'Rope', cat: 'Tools', sell: 50 },
  { code: 'crown', name: 'Crown', cat: 'Gold', sell: 900, rarity: 'legendary' },
  { code: 'bag', name: 'Bag', cat: 'Bags', sell: 20, slot: 'backpack' },
  { code: 'motif', name: 'Sticker' },
]);
const OWNED = readStacks([
  { id: 1, code: 'wire', qty: 8 },
  { id: 2, code: 'watch' },
  { id: 3, code: 'rope', qty: 2 },
  { id: 4, code: 'crown' },
  { id: 5, code: 'bag' },
  { id: 6, code: 'bag', slot: 'backpack' },
  { id: 7, code: 'motif' },
]);

test('junk heads the categories, then worth; rare things count only when they may go', () => {
  const { offers, hidden, refused } = sellListOf(OWNED, GOODS, true);
  expect([hidden, refused]).toEqual([1, 1]);
  const rail = (keepRare: boolean) =>
    categoriesOf(offers, keepRare).map(({ cat, pieces, worth }) => `${cat} ${pieces} $${worth}`);
  expect(rail(true)).toEqual(['null 12 $148', 'Junk 9 $48', 'Tools 2 $100', 'Gold 1 $0']);
  expect(rail(false)).toEqual(['null 12 $1073', 'Junk 9 $73', 'Gold 1 $900', 'Tools 2 $100']);
  const shown = (order: 'price' | 'qty', search = '') =>
    shownOf(offers, { cat: null, search, order }).map(({ type }) => type.code);
  expect(shown('qty')).toEqual(['wire', 'rope', 'crown', 'watch']);
  expect(shown('price', ' JUNK ')).toEqual(['watch', 'wire']);
});

test('bulk loading fills up to the limit and says what it did', () => {
  const receipt = createReceipt();
  const { offers } = sellListOf(OWNED, GOODS, true);
  receipt.set(OWNED[0], 3);
  expect(receipt.load(offers, 'Everything', true)).toEqual({
    text: 'Everything: 2 stacks on the receipt.',
    ok: true,
  });
  expect(receipt.qtyOf('1')).toBe(8);
  expect(receipt.load(offers, 'Junk', true).text).toBe(
    'Nothing to add. Epic and legendary items are kept out.',
  );
  const many = readStacks(Array.from({ length: 70 }, (_, i) => ({ id: 100 + i, code: 'wire' })));
  expect(receipt.load(sellListOf(many, GOODS, true).offers, 'Junk', true)).toEqual({
    text: 'The receipt is full (60 lines). Cash out first.',
    ok: false,
  });
  expect(receipt.rows(GOODS).map(({ id }) => id)).toEqual([1, 3, ...many.slice(0, 58).map(({ id }) => id)]);
});

test('lines follow the backpack', () => {
  const receipt = createReceipt();
  for (const stack of OWNED.slice(0, 4)) receipt.set(stack, stack.qty);
  receipt.follow(
    readStacks([
      { id: 1, code: 'wire', qty: 5 },
      { id: 2, code: 'watch', slot: 'device' },
      { id: 4, code: 'crown' },
    ]),
  );
  expect(receipt.rows(GOODS).map(({ id, qty, total }) => [id, qty, total])).toEqual([
    [1, 5, 30],
    [4, 1, 900],
  ]);
});
