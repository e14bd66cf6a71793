import { beforeEach, expect, test } from 'vitest';
import type { Answer, Ask } from '../ui/question';
import type { Stack } from './backpackGrid';
import { createActions } from './inventoryActions';
import { FIRST_STATE, type InventoryState, readTypes } from './inventoryModel';
import { readRack } from './sprayRack';

const types = readTypes([
  { code: 'can', name: 'Can', spray: 'can', max: 9 },
  { code: 'ink', roller: 'ink' },
  { code: 'marker', roller: 'marker', slot: 'grenade' },
  { code: 'hat', slot: 'helmet' },
  { code: 'sticker', slot: 'stickers' },
  { code: 'box', boxOf: 'can', boxQty: 6 },
  { code: 'bucket', roller: 'bucket' },
  { code: 'drink', heal: 5 },
  { code: 'junk' },
]);

let state: InventoryState;
let log: unknown[];
/** What the player answers to each question, and what happens meanwhile. */
let answers: ((asked: Ask) => Answer)[];
const noted =
  (name: string) =>
  (...values: unknown[]) =>
    void log.push([name, ...values]);

const actions = createActions({
  wishes: {
    onEquip: noted('equip'),
    onUnequip: noted('unequip'),
    onDelete: noted('delete'),
    onUse: noted('use'),
    onSplit: noted('split'),
    onRackSet: ({ index, id }) => log.push(['rack', index, id]),
  },
  state: () => state,
  types: () => types,
  setRackState: (rack) => {
    state = { ...state, rack };
  },
  ask: async (asked) => answers.shift()?.(asked),
  toast: noted('toast'),
});

function own(...items: Partial<Stack>[]): Stack[] {
  const stacks = items.map((item, i) => ({
    ...{ id: i + 1, key: 'can', col: i % 8, row: 0, qty: 1, slot: null, paint: null, label: null },
    ...{ lock: 0 as const, ...item },
  }));
  state = { ...FIRST_STATE, items: stacks, unlockedRows: 2 };
  return stacks;
}

beforeEach(() => {
  log = [];
  answers = [];
});

test.each<[string, Partial<Stack>, string[]]>([
  ['a can', { qty: 2 }, ['*Add to rack', 'Split', 'Drop', 'Delete']],
  ['a box', { key: 'box' }, ['*Open', 'Drop', 'Delete']],
  ['a bucket', { key: 'bucket' }, ['*Load roller', 'Drop', 'Delete']],
  ['a drink', { key: 'drink' }, ['*Use', 'Drop', 'Delete']],
  ['a sticker', { key: 'sticker' }, ['*Stick on wall', 'Equip', 'Drop', 'Delete']],
  ['a hat', { key: 'hat' }, ['*Equip', 'Drop', 'Delete']],
  ['a worn hat', { key: 'hat', slot: 'helmet', qty: 2 }, ['Unequip', 'Drop', 'Delete']],
  ['ink without markers', { key: 'ink' }, ['*Fill marker', 'Drop', 'Delete']],
])('what can be done with %s', (_, item, labels) => {
  const [stack] = own(item);
  const shown = actions.actionsFor(stack, false).map(({ label, primary }) => (primary ? '*' : '') + label);
  expect(shown).toEqual(labels);
});

test('ink asks which of several markers it goes into', () => {
  const [ink] = own({ key: 'ink' }, { key: 'marker', slot: 'grenade' }, { key: 'marker', slot: 'marker3' });
  const fill = actions.actionsFor(ink, true);
  expect(fill.map(({ label, primary }) => [label, primary])).toEqual([
    ['Fill marker 1', true],
    ['Fill marker 3', false],
  ]);
  fill[1].run();
  expect(log).toEqual([['use', 1, 3]]);
});

test('a quick equip takes the first free slot, else the first', () => {
  const [marker] = own({ key: 'marker' }, { key: 'marker', slot: 'grenade' });
  actions.quickEquip(marker);
  const [late] = own(
    { key: 'marker' },
    ...['grenade', 'marker2', 'marker3'].map((slot) => ({ key: 'marker', slot })),
  );
  actions.quickEquip(late);
  actions.quickEquip(own({ key: 'junk' })[0]);
  expect(log).toEqual([
    ['equip', 1, 'marker2'],
    ['equip', 1, 'grenade'],
    ['toast', 'This item cannot be equipped'],
  ]);
});

test('deleting asks again when the stack has changed under the question', async () => {
  const [cans] = own({ qty: 2 });
  const asked: string[] = [];
  const yes = ({ text }: Ask) => asked.push(text) > 0;
  answers = [
    (question) => {
      state = { ...state, items: [{ ...cans, qty: 5 }] };
      return yes(question) || undefined;
    },
    (question) => yes(question) || undefined,
  ];
  await actions.doDelete(cans);
  expect(asked).toEqual(['2× Can will be destroyed permanently.', '5× Can will be destroyed permanently.']);
  expect(log).toEqual([['delete', 1]]);

  answers = [
    () => {
      state = { ...state, items: [] };
      return true;
    },
  ];
  await actions.doDelete(cans);
  expect(log).toHaveLength(1);
});

test('a split offers half and needs a free place', async () => {
  const [cans] = own({ qty: 7 });
  answers = [({ number }) => number?.start, () => 6];
  await actions.doSplit(cans);
  own({ qty: 7 }, ...Array(7).fill({}));
  await actions.doSplit(cans);
  expect(log).toEqual([
    ['split', 1, 3, 2, 1],
    ['toast', 'No space in backpack'],
  ]);
});

test('the rack: places trade, a can goes where there is room, and comes off where it lies', () => {
  const cans = own(...Array(11).fill({}));
  state = { ...state, rack: readRack([1, 2, 99, 4, 5, 6, 7, 8, 9, 10]) };
  actions.toRackAuto(cans[2]);
  actions.toRackAuto(cans[10]);
  actions.swapRack(0, 1);
  actions.setRack(cans[0], 1);
  expect(log).toEqual([
    ['rack', 2, 3],
    ['toast', 'Spray rack is full'],
    ['rack', 1, 1],
    ['rack', 0, 2],
    ['rack', 1, null],
  ]);
  expect(state.rack.slice(0, 4)).toEqual([2, null, 3, 4]);
});
