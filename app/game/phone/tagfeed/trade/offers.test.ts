import { expect, test } from 'vitest';
import type { Stack } from '../../../items/backpackGrid';
import {
  bannerText,
  details,
  forSale,
  MAX_LINES,
  NO_SALE,
  payloadOf,
  type SaleForm,
  saleHint,
  summaryOf,
  type TradeOffer,
} from './offers';

const FEES = { buyer: 0.03, seller: 0.03 };
const items = Array.from({ length: MAX_LINES + 1 }, (_, id) => ({
  id,
  code: `can_${id}`,
  name: `Can ${id}`,
  qty: 3,
}));
const choose = (...lines: [id: number, qty: number, price?: string][]) =>
  new Map(lines.map(([id, qty, price = '']) => [id, { qty, price }]));

test.each<[Partial<SaleForm>, unknown]>([
  [{ on: false }, null],
  [{}, { err: 'Select at least one item to sell' }],
  [{ chosen: choose([99, 1]), price: '50' }, { err: 'An item is no longer in your backpack' }],
  [{ chosen: choose([1, 1]), price: '9' }, { err: 'Pack price must be $10 - $5,000,000' }],
  [{ mode: 'single', chosen: choose([1, 1, '5']) }, { err: 'Can 1: price must be $10 - $5,000,000' }],
  [
    { chosen: choose([2, 0], [1, 9]), price: '999999999' },
    {
      spec: {
        mode: 'pack',
        price: 5_000_000,
        items: [
          { id: 2, qty: 1, price: 0 },
          { id: 1, qty: 3, price: 0 },
        ],
      },
    },
  ],
])('the form %o gives %o', (form, payload) => {
  expect(payloadOf({ ...NO_SALE, on: true, ...form }, items)).toEqual(payload);
});

test('the seller reads what both will pay and get', () => {
  const hint = (price: string) => saleHint({ ...NO_SALE, price }, FEES);
  expect(['1000', '10', '9'].map(hint)).toEqual([
    'Buyer pays $1,030 (incl. fee) · you receive $970',
    'Buyer pays $11 (incl. fee) · you receive $9',
    'Set a pack price (min $10)',
  ]);
});

test('a banner tells what is left', () => {
  const line = (id: number, price: number, sold = 0) => ({
    id,
    code: 'can',
    name: 'Can',
    qty: 1,
    price,
    sold,
  });
  const offer: TradeOffer = {
    id: 1,
    st: 'open',
    mine: false,
    exp: 0,
    mode: 'single',
    items: [line(1, 250), line(2, 90, 1), line(3, 400)],
  };
  expect(bannerText(summaryOf(offer))).toBe('For sale · from $250 · 2 items');
  expect(bannerText(summaryOf({ ...offer, items: [line(1, 250)] }))).toBe('For sale · from $250 · 1 item');
  expect(bannerText(summaryOf({ ...offer, items: [line(1, 250, 1)] }))).toBe('Offer closed');
});

test('stacks of one type are told apart', () => {
  const types = [
    { code: 'cap', spray: 'cap' },
    { code: 'can', spray: 'can', canMl: 400 },
    { code: 'marker', roller: 'marker', rollerMl: 20 },
    { code: 'canister', tank: 5 },
    { code: 'sticker' },
  ];
  const stack = (key: string, own: Partial<Stack> = {}): Stack => ({
    ...{ id: 0, key, col: 0, row: 0, qty: 1, slot: null, paint: null, label: null, lock: 0 },
    ...own,
  });
  const stacks = [
    stack('cap', { ml: 270 }),
    stack('cap', { ml: 0 }),
    stack('can', { ml: 100 }),
    stack('can', { ml: 400 }),
    stack('can'),
    stack('marker', { ml: 5 }),
    stack('canister', { ml: 3 }),
    stack('sticker', { paint: 'stk:7', label: 'Crown' }),
    stack('cash'),
    stack('can', { slot: 'can1' }),
  ];
  const items = forSale(stacks, new Map(types.map((type) => [type.code, type])));
  expect(items.map((item) => details(item))).toEqual([
    '×1 · Worn 15%',
    '×1 · Clogged',
    '×1 · 25%',
    '×1',
    '×1',
    '×1 · 25%',
    '×1 · 60%',
    '×1 · Crown',
  ]);
  expect(items.at(-1)?.mid).toBe(7);
});
