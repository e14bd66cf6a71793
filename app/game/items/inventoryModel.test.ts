import { expect, test } from 'vitest';
import { fmtKg } from '../ui/format';
import type { Stack } from './backpackGrid';
import {
  equippedAll,
  equippedIn,
  FIRST_STATE,
  matches,
  patched,
  readInventory,
  readPlayer,
  readTypes,
  SLOTS,
  withLevels,
} from './inventoryModel';
import { normType } from './itemTypes';
import { canFill, capText, paintCss, rollerFill, weightOf } from './itemValues';
import { readRack } from './sprayRack';

const types = readTypes([{ code: 'bag', name: 'Bag', slot: 'backpack' }]);
const read = (message: object, rack = readRack([])) => readInventory({ t: 'inv', ...message }, types, rack);

test.each([
  [undefined, 12],
  [0, 12],
  ['many', 12],
  [20, 12],
  [3.7, 3],
  [-4, 1],
])('%s rows: %s are open', (rows, open) => {
  expect(read({ rows }).unlockedRows).toBe(open);
});

test('an inventory replaces the stacks, keeps the rack and the selection as far as they are there', () => {
  const items = [
    { id: 7, code: 'can', col: 3, row: 2, fuel: 0 },
    { id: 8, code: 'can', qty: 0, fuel: null, slot: '' },
    { id: 9, code: 'bag', slot: 'backpack' },
  ];
  const patch = read(
    { items, weight: { cur: 3, max: 20 }, money: '12', maxHp: 99.6 },
    readRack(['7', 9, 10]),
  );
  expect(patch).toMatchObject({
    items: [
      { id: 7, key: 'can', col: 2, row: 1, qty: 1, ml: 0, slot: null },
      { id: 8, col: 0, row: 0, qty: 1, slot: null },
      { id: 9 },
    ],
    bagName: 'Bag',
    player: { cash: 12 },
    stats: { weight: 3, carry: 20, hp: 100 },
  });
  expect(patch.items?.[1]).not.toHaveProperty('ml');
  const state = patched({ ...FIRST_STATE, sel: '7' }, patch);
  expect(state.rack.slice(0, 3)).toEqual(['7', null, null]);
  expect(state.sel).toBe('7');
  expect(patched(state, { items: [] }).sel).toBeNull();
});

test('levels are taken over, but a new cap stays new', () => {
  const { typeOf } = readTypes([{ code: 'cap', spray: 'cap' }]);
  const items = [1, 2, 3, 4].map((id) => ({ id, key: id < 3 ? 'cap' : 'can' }) as Stack);
  const levels = new Map([1800, 1799, 380, Number.NaN].map((ml, i) => [i + 1, ml]));
  const taken = withLevels(items, levels, { typeOf, caps: [] });
  expect(taken.map(({ ml }) => ml)).toEqual([undefined, 1799, 380, undefined]);
});

test('stickers take turns, ordered by id as text', () => {
  const items = [9, 10, 11].map((id) => ({ id, slot: 'stickers' }) as Stack);
  const slot = SLOTS.find(({ multi }) => multi)!;
  expect(equippedAll({ items }, 'stickers').map(({ id }) => id)).toEqual([10, 11, 9]);
  expect([-1, 0, 4].map((turn) => equippedIn({ items }, slot, turn)?.id)).toEqual([9, 10, 11]);
  expect(equippedIn({ items: [] }, slot, 2)).toBeUndefined();
});

test.each([
  [{ money: 5 }, { cash: 5 }],
  [{ money: 'x' }, { cash: 0 }],
  [{ rank: { label: 'Admin' } }, { role: 'Admin' }],
  [{ rank: null }, { role: '' }],
  [{ name: '' }, {}],
])('header data %j', (data, player) => {
  expect(readPlayer(data)).toEqual(player);
});

test.each([
  [undefined, '100%'],
  [1800, '100%'],
  [1799.1, '100%'],
  [1440, '80%'],
  [378, '21%'],
  [360, 'Worn 20%'],
  [270, 'Worn 15%'],
  [1, 'Worn 1%'],
  [0, 'Clogged'],
])('a cap with %s s left reads %s', (ml, text) => {
  expect(capText({ ml })).toBe(text);
});

test('levels, colours and weights', () => {
  const can = normType({ code: 'can', spray: 'can' });
  const marker = normType({ code: 'marker', roller: 'marker', weight: 0.3 });
  expect([canFill({}, can), canFill({ ml: 100 }, can), rollerFill({}, marker)]).toEqual([1, 0.25, 0]);
  expect([paintCss({ paint: 'D41c5c:1.4' }), paintCss({ paint: 'stk:12' })]).toEqual(['#D41c5c', null]);
  const stack = { qty: 2 } as Stack;
  expect([weightOf(stack, can), weightOf(stack, marker)]).toEqual([0.9, 0.6]);
  expect([fmtKg(0.45), fmtKg(15)]).toEqual(['450 g', '15.0 kg']);
});

test('a filter looks at kind and slot, the search at name and code', () => {
  const bar = normType({ code: 'bar_2', name: 'Telescope', roller: 'bar' });
  const marker = normType({ code: 'marker', roller: 'marker', slot: 'grenade' });
  expect([matches(bar, 'bar_2', 'misc', ' BAR'), matches(bar, 'bar_2', 'misc', 'tele')]).toEqual([
    true,
    true,
  ]);
  expect([matches(marker, 'marker', 'misc', ''), matches(marker, 'marker', 'gear', '')]).toEqual([
    false,
    true,
  ]);
});
