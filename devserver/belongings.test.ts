/*
 * Plays with the start items of an account and looks at the result as a client would, by reading
 * the told fields with the client's own reader. One test makes thousands of random changes and
 * checks after each turn that the layout still holds; the other checks how a can in use parts from
 * its stack.
 */
import { expect, test } from 'vitest';
import type { Stack } from '../app/game/items/backpackGrid';
import { readInventory, readTypes, SLOTS } from '../app/game/items/inventoryModel';
import { mulberry32 } from '../app/game/sim/random';
import { createBelongings } from './belongings';
import { ITEM_TYPES } from './itemTypes';
import { START_ITEMS } from './startItems';

const types = readTypes(ITEM_TYPES);

function start() {
  let lastId = 0;
  const own = createBelongings(() => ++lastId);
  for (const { code, qty = 1, slot = null, ml } of START_ITEMS)
    own.add(code, qty, ml === undefined ? { slot } : { slot, ml });
  /** What a client makes of it. */
  const seen = () =>
    readInventory({ t: 'inv', ...own.told() }, types, []) as { items: Stack[]; unlockedRows: number };
  return { own, seen };
}

test('whatever is wished for, nothing is lost, doubled or laid over something else', () => {
  const { own, seen } = start();
  // The fixed seed gives the same run each time, so a failure can be repeated.
  const random = mulberry32(7);
  const upTo = (count: number) => Math.floor(random() * count);
  const counts = () => {
    const sums = new Map<string, number>();
    for (const { key, qty } of seen().items) sums.set(key, (sums.get(key) ?? 0) + qty);
    return [...sums].sort();
  };
  const before = counts();
  let done = 0;
  for (let turn = 0; turn < 3000; turn++) {
    const { items } = seen();
    const { id } = items[upTo(items.length)];
    const other = items[upTo(items.length)];
    // Column 8 and the lowest rows can lie outside the backpack on purpose: such wishes have to be
    // refused.
    const place = { col: upTo(9), row: upTo(13) };
    const wishes = [
      () => own.move(id, place),
      () => own.move(id, { col: other.col, row: other.row }, other.id),
      () => own.split(id, upTo(4), place),
      () => own.equip(id, SLOTS[upTo(SLOTS.length)].id),
      () => own.unequip(id, place),
    ];
    if (wishes[upTo(wishes.length)]()) done++;
    const now = seen();
    // Lists the cells that a stack covers: 2 by 2 at column 3, row 1 gives "3 1", "4 1", "3 2" and
    // "4 2". A cell that two stacks share makes the set below smaller than the list.
    const cells = now.items.flatMap(({ key, col, row, slot }) => {
      const { w, h } = types.typeOf(key);
      expect(slot || (col + w <= 8 && row + h <= now.unlockedRows)).toBeTruthy();
      return slot
        ? []
        : Array.from({ length: w * h }, (_, i) => `${col + (i % w)} ${row + Math.floor(i / w)}`);
    });
    expect(new Set(cells).size).toBe(cells.length);
    const worn = now.items.flatMap(({ slot }) => (slot && slot !== 'stickers' ? [slot] : []));
    expect(new Set(worn).size).toBe(worn.length);
  }
  expect(counts()).toEqual(before);
  // If nearly all wishes were refused, the checks above would hold without proving anything.
  expect(done).toBeGreaterThan(200);
});

// Three cans become one with the old id and a stack of two with a new id, which setLevel puts at
// the end of the list.
test('the can in use leaves its stack and keeps its id', () => {
  const { own, seen } = start();
  const stack = seen().items.find(({ key }) => key === 'can_black')!;
  own.setLevel(Number(stack.id), 350);
  const cans = seen().items.filter(({ key }) => key === 'can_black');
  expect(cans.map(({ id, qty, ml }) => [id === stack.id, qty, ml])).toEqual([
    [true, 1, 350],
    [false, 2, undefined],
  ]);
});
