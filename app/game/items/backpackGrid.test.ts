/*
 * Pins down where a dragged stack may land in the backpack grid, how free places are searched, and
 * how the spray rack keeps its entries. Stacks are plain records built by stack, and grid joins
 * them with the item types and the number of unlocked rows.
 */
import { expect, test } from 'vitest';
import { COLS, findFree, findFreeType, type Grid, type Plan, plan, type Stack } from './backpackGrid';
import { readTypes } from './inventoryModel';
import { pruneRack, readRack, withEntry } from './sprayRack';

/**
 * A type without w and h still gets a size: the cases below rely on a dot filling one cell and a
 * can reaching over more than one row.
 */
const { typeOf } = readTypes([
  { code: 'dot' },
  { code: 'can', spray: 'can', max: 5 },
  { code: 'lone', spray: 'can' },
  { code: 'block', w: 2, h: 2, max: 1 },
  { code: 'cap', spray: 'cap', max: 5 },
  { code: 'marker', roller: 'marker', max: 5 },
  { code: 'sticker', max: 9 },
]);

/**
 * rest is spread last, so a case can override any default. ml is left out unless given, and a can
 * without it counts as full.
 */
function stack(id: number, key: string, col: number, row: number, rest: Partial<Stack> = {}): Stack {
  return { id, key, col, row, qty: 1, slot: null, paint: null, label: null, lock: 0, ...rest };
}

const grid = (items: Stack[], unlockedRows = 4): Grid => ({ items, unlockedRows, typeOf });

// The first stack is the one dragged. A can with 399.99 ml still merges with a full one, while
// 399.98 ml makes it a used can and leads to a swap. In the swap onto itself, the dragged block
// would cover rows 1 and 2 and the other would move to rows 0 and 1, so they would overlap in row
// 1.
test.each<[string, Stack[], [number, number], Plan['kind']]>([
  ['a free place', [stack(1, 'dot', 0, 0)], [5, 2], 'move'],
  ['one step onto its own cells', [stack(1, 'block', 0, 0)], [1, 0], 'move'],
  ['a can reaching into a locked row', [stack(1, 'can', 0, 0)], [0, 3], 'refused'],
  ['beyond the last column', [stack(1, 'block', 0, 0)], [7, 0], 'refused'],
  ['a like full can', [stack(1, 'can', 0, 0), stack(2, 'can', 2, 0, { ml: 399.99 })], [2, 1], 'merge'],
  ['a can that was used', [stack(1, 'can', 0, 0), stack(2, 'can', 2, 0, { ml: 399.98 })], [2, 0], 'swap'],
  ['cans that do not stack', [stack(1, 'lone', 0, 0), stack(2, 'lone', 2, 0)], [2, 0], 'swap'],
  ['a full stack', [stack(1, 'can', 0, 0), stack(2, 'can', 2, 0, { qty: 5 })], [2, 0], 'swap'],
  ['a worn cap', [stack(1, 'cap', 0, 0), stack(2, 'cap', 2, 0, { ml: 1800 })], [2, 0], 'swap'],
  ['a filled marker', [stack(1, 'marker', 0, 0), stack(2, 'marker', 2, 0, { ml: 3 })], [2, 0], 'swap'],
  [
    'another motif',
    [stack(1, 'sticker', 0, 0, { paint: 'stk:1' }), stack(2, 'sticker', 2, 0, { paint: 'stk:2' })],
    [2, 0],
    'swap',
  ],
  ['a dot for a can, with room', [stack(1, 'dot', 0, 0), stack(2, 'can', 2, 0)], [2, 1], 'swap'],
  [
    'a dot for a can, without room',
    [stack(1, 'dot', 0, 0), stack(2, 'can', 2, 0), stack(3, 'dot', 0, 1)],
    [2, 0],
    'refused',
  ],
  ['two stacks', [stack(1, 'can', 0, 0), stack(2, 'can', 2, 0), stack(3, 'dot', 2, 2)], [2, 1], 'refused'],
  ['a swap onto itself', [stack(1, 'block', 0, 0), stack(2, 'block', 1, 2)], [0, 1], 'refused'],
  [
    'out of a slot onto an item',
    [stack(1, 'dot', 0, 0, { slot: 'x' }), stack(2, 'can', 0, 0)],
    [0, 0],
    'refused',
  ],
])('dropped on %s', (_, items, [col, row], kind) => {
  expect(plan(grid(items), items[0], { col, row }).kind).toBe(kind);
});

test('free places are found row by row, in the only orientation there is', () => {
  // Dots fill columns 0 to 6 of the single unlocked row. The cell left in column 7 takes another
  // dot, but a can needs a second row.
  const full = Array.from({ length: COLS - 1 }, (_, col) => stack(col + 1, 'dot', col, 0));
  expect(findFreeType(grid(full, 1), typeOf('dot'))).toEqual({ col: 7, row: 0 });
  expect(findFreeType(grid(full, 1), typeOf('can'))).toBeNull();
  const wide = stack(9, 'block', 0, 0);
  // The search for a stack ignores the cells it covers itself, so the block finds its own place.
  // The search for a type counts them and moves on to column 2.
  expect(findFree(grid([wide], 2), wide)).toEqual({ col: 0, row: 0 });
  expect(findFreeType(grid([wide], 2), typeOf('block'))).toEqual({ col: 2, row: 0 });
});

test('the rack has ten places, no can on two of them, and nothing that left the backpack', () => {
  // Twelve entries go in: the object becomes null and the list is cut to ten.
  const rack = readRack([1, '2', { id: 3 }, ...Array(9).fill(null)]);
  expect(rack).toEqual([1, '2', ...Array(8).fill(null)]);
  // Number 2 and text '2' mean the same item, so placing it at index 5 empties index 1. The rack
  // passed in stays as it was, which the pruning below relies on.
  expect(withEntry(rack, 5, 2).slice(0, 6)).toEqual([1, null, null, null, null, 2]);
  // Item 1 sits in a slot and so loses its rack place, while item 2 lies in the grid and keeps its
  // entry as text.
  const items = [stack(1, 'can', 0, 0, { slot: 'weapon1' }), stack(2, 'can', 0, 0)];
  expect(pruneRack(rack, items)).toEqual([null, '2', ...Array(8).fill(null)]);
});
