import { expect, test } from 'vitest';
import { readTypes } from '../../items/inventoryModel';
import type { Message } from '../../wire';
import { FIRST_STATE, fillOf, fits, freeSpot, gridOf, stackOf, withInventory, withVault } from './stashModel';

const types = readTypes([
  { code: 'wide', w: 2 },
  { code: 'can', spray: 'can', w: 1, canMl: 400 },
  { code: 'tall', h: 2 },
  { code: 'cap', spray: 'cap' },
  { code: 'canister', tank: 5 },
]);
const item = (id: number, code: string, col = 1, row = 1, more = {}) => ({ id, code, col, row, ...more });
const vault = (fields: object): Message => ({ t: 'vault', a: 'state', ...fields });
const inv = (fields: object): Message => ({ t: 'inv', ...fields });

test('a room ends after 8 columns and 63 rows, the backpack after its own rows', () => {
  const state = withInventory(withVault(FIRST_STATE, vault({})), inv({ rows: 6 }));
  const has = (side: 'shelf' | 'backpack', key: string, col: number, row: number) =>
    fits(gridOf(state, side, types), { ...state.shelf[0], id: 1, key }, { col, row }, false);
  expect([has('shelf', 'wide', 6, 62), has('shelf', 'wide', 7, 62), has('shelf', 'wide', 0, 63)]).toEqual([
    true,
    false,
    false,
  ]);
  expect([has('backpack', 'tall', 0, 4), has('backpack', 'tall', 0, 5)]).toEqual([true, false]);
});

test('a stack is not in its own way, but the one of the same id on the other side is', () => {
  const state = withInventory(
    withVault(FIRST_STATE, vault({ items: [item(7, 'wide', 3, 2)] })),
    inv({ items: [item(7, 'wide', 1, 1)] }),
  );
  const grid = gridOf(state, 'shelf', types);
  const place = { col: 3, row: 1 };
  const [own, other] = [state.shelf[0], state.backpack[0]];
  expect([fits(grid, own, place, true), fits(grid, other, place, false)]).toEqual([true, false]);
});

test('what is split off goes into the room of its stack, not the one on screen', () => {
  const items = [item(1, 'wide', 1, 1, { tab: 2, qty: 9 }), item(2, 'cap', 3, 1, { tab: 2 })];
  const state = withVault(FIRST_STATE, vault({ tabs: 2, items }));
  expect(freeSpot(state, stackOf(state, { side: 'shelf', id: 1 })!, types)).toEqual({ col: 3, row: 0 });
});

test('a vault that makes little sense is still one', () => {
  const rich = withVault(
    { ...FIRST_STATE, room: 3 },
    vault({ tabs: 3, maxTabs: 2, slots: 4, prices: [0, 'x'] }),
  );
  expect(rich).toMatchObject({ room: 3, tabs: 3, maxTabs: 3, shelfRows: 1, prices: [0, 0], shelf: [] });
  const endless = withVault(rich, vault({ tabs: 1e9, maxTabs: 1e9, slots: 1e12 }));
  expect(endless).toMatchObject({ tabs: 100, maxTabs: 100, shelfRows: 1000 });
  const poor = withVault(rich, vault({ tabs: 0, items: 5 }));
  expect(poor).toMatchObject({ room: 1, tabs: 1, maxTabs: 3, shelfRows: 63, prices: [0, 0] });
});

test.each([
  [0, 12],
  [100, 60],
  [7, 7],
  [undefined, 5],
])('a backpack of %s rows counts %i', (rows, expected) => {
  expect(withInventory({ ...FIRST_STATE, backpackRows: 5 }, inv({ rows })).backpackRows).toBe(expected);
});

test('what is worn stays out of it, and only what a message names changes', () => {
  const items = [item(1, 'can', 1, 1, { slot: 'weapon1' }), { ...item(2, ''), key: 'can', hp: 40 }];
  const before = { ...FIRST_STATE, weight: 3, carry: 20, cash: 9 };
  const state = withInventory(before, inv({ items, money: 12.7 }));
  expect(state.backpack.map(({ id, key, hp }) => [id, key, hp])).toEqual([[2, 'can', 40]]);
  expect(state).toMatchObject({ weight: 3, carry: 20, cash: 12 });
});

test.each([
  ['can', 3, '<1%', '#ff5470'],
  ['can', 0, '0%', '#ff5470'],
  ['can', 100, '25%', '#ffb020'],
  ['can', 900, '100%', '#c6ff3d'],
  ['canister', 2.5, '50%', '#c6ff3d'],
  ['cap', 900, undefined, undefined],
  ['can', null, undefined, undefined],
])('%s with %s left is %s full', (code, fuel, text, color) => {
  const { shelf } = withVault(FIRST_STATE, vault({ items: [item(1, code, 1, 1, { fuel })] }));
  const fill = fillOf(shelf[0], types.typeOf(code));
  expect([fill?.text, fill?.color]).toEqual([text, color]);
});
