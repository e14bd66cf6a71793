import { beforeEach, expect, test, vi } from 'vitest';
import { DEFAULT_ITEMS } from '../paint/itemDefs';
import { applyItems } from '../paint/paintGear';
import type { Message } from '../wire';
import { createGear, type Gear, type GearTool } from './gear';

const TYPES = [
  { code: 'red', name: 'Red', spray: 'can', color: '#dc2626', canMl: 400 },
  { code: 'blue', name: 'Blue', spray: 'can', color: '#2850dc', canMl: 600 },
  { code: 'thin', name: 'Thin Cap', spray: 'cap', capSize: 3 },
  { code: 'fat', name: 'Fat Cap', spray: 'cap', capSize: 20 },
  { code: 'roller', name: 'Roller', roller: 'roller', rollerMl: 250, rollerSec: 120, toolCode: '' },
  { code: 'marker', name: 'Marker', roller: 'marker', rollerMl: 15, rollerSec: 150 },
  { code: 'bar1', name: 'Bar', roller: 'bar', barLen: 1 },
  { code: 'bar2', name: 'Long Bar', roller: 'bar', barLen: 2 },
];

let gear: Gear;
let sent: Message[];
const endStroke = vi.fn();
const tool = {
  endStroke,
  setMode: vi.fn(),
  setColor: vi.fn(),
  toggleRollerOrientation: () => {
    tool.rollerVertical = !tool.rollerVertical;
  },
} as unknown as GearTool & { rollerVertical: boolean };

beforeEach(() => {
  applyItems(DEFAULT_ITEMS);
  sent = [];
  tool.rollerVertical = false;
  gear = createGear({ tool, send: (message) => sent.push(message) > 0, changed() {} });
});

function goOnline(...items: Record<string, unknown>[]) {
  gear.setCatalog(TYPES);
  gear.setInventory(items);
}

test('without a server the ten colours and four caps are free and nothing is sent', () => {
  expect(gear.state.cans.map(({ key }) => key)).toEqual([0, 1, 2, 3, 4, 5, 6, 7, 8, 9]);
  expect(gear.held()).toMatchObject({ kind: 'can', item: 'can:red', code: 'can', color: '#dc2626' });
  expect(tool).toMatchObject({ colorIndex: 2, capIndex: 1 });
  gear.setCatalog([{ code: 'bar1', roller: 'bar', barLen: 1 }]);
  gear.state.cans[2].ml = 10;
  gear.selectKey(9);
  gear.selectKey(9);
  gear.flushMl(1e6, 0);
  expect(gear.held().kind).toBeUndefined();
  expect(sent).toEqual([]);
});

test.each<[string, unknown, [number, number][]]>([
  [
    'no rack: the first ten, by colour and id',
    undefined,
    [
      [4, 0],
      [7, 1],
      [2, 2],
    ],
  ],
  [
    'a rack puts each can to its key',
    [null, 2, null, '7'],
    [
      [2, 1],
      [7, 3],
    ],
  ],
  ['an empty rack leaves no can', Array(10).fill(null), []],
  ['a can that is gone leaves its place empty', [99, 4], [[4, 1]]],
])('%s', (_, rack, places) => {
  goOnline({ id: 7, code: 'red' }, { id: 2, code: 'blue' }, { id: 4, code: 'red' });
  gear.setRack(rack);
  expect(gear.state.cans.map(({ id, key }) => [id, key])).toEqual(places);
});

test.each([
  ['a working cap before a clogged one', 0, 900, 2],
  ['the most worn of two that work', 900, 100, 2],
  ['the first of two alike', 900, 900, 1],
  ['a used cap before a new one', null, 100, 2],
])('%s is used', (_, first, second, used) => {
  goOnline({ id: 1, code: 'fat', fuel: first }, { id: 2, code: 'fat', fuel: second });
  expect(gear.state.caps).toMatchObject([{ id: used }]);
});

test('the medium cap stays chosen when the catalogue comes before the first inventory', () => {
  goOnline({ id: 1, code: 'thin' }, { id: 2, code: 'fat' });
  expect(tool.capIndex).toBe(1);
  gear.selectCap(0);
  gear.setInventory([]);
  gear.setInventory([
    { id: 2, code: 'fat' },
    { id: 1, code: 'thin' },
  ]);
  expect(tool.capIndex).toBe(0);
});

test.each([
  ['paint used since the last report stays used', 300, 350, 300],
  ['the server knows of more use', 300, 250, 250],
  ['an agreed level can rise again', undefined, 390, 390],
])('%s', (_, local, fromServer, expected) => {
  goOnline({ id: 1, code: 'red', fuel: 320 });
  if (local) gear.state.cans[0].ml = local;
  gear.setInventory([{ id: 1, code: 'red', fuel: fromServer }]);
  expect(gear.levels().get(1)).toBe(expected);
});

test('an empty item is full as a can, new as a cap and dry as a roller or marker', () => {
  goOnline(
    { id: 1, code: 'blue' },
    { id: 2, code: 'thin', fuel: null },
    { id: 3, code: 'roller', slot: 'weapon1' },
    { id: 4, code: 'marker', slot: 'marker3', paint: '00ff00:1' },
    { id: 5, code: 'marker', slot: 'grenade' },
    { id: 6, code: 'marker', slot: null },
  );
  expect([...gear.levels()]).toEqual([
    [1, 600],
    [3, 0],
    [5, 0],
    [4, 0],
    [2, 1800],
  ]);
  gear.toggleMode('marker');
  expect(gear.held()).toMatchObject({ kind: 'marker', item: 'marker', color: '#eef1f3', empty: true });
  gear.toggleMode('roller');
  expect(gear.held()).toMatchObject({ kind: 'roller', code: '', color: '#bbbbbb' });
});

test('every change of the tool in hand is told once', () => {
  goOnline(
    { id: 1, code: 'red', lock: true },
    { id: 2, code: 'blue' },
    { id: 3, code: 'roller', slot: 'weapon1' },
    { id: 10, code: 'sticker_a', slot: 'stickers' },
    { id: 9, code: 'sticker_b', slot: 'stickers' },
    { id: 11, code: 'sticker_sheet', slot: 'stickers' },
  );
  const told = () => sent.splice(0).map(({ id }) => id);
  expect(told()).toEqual([0, 1]);
  gear.setInventory([...sent, { id: 1, code: 'red' }, { id: 3, code: 'roller', slot: 'weapon1' }]);
  expect(told()).toEqual([]);
  gear.toggleMode('roller');
  gear.toggleHands();
  gear.toggleHands();
  expect(told()).toEqual([3, 0, 1]);
  gear.setCatalog(TYPES);
  expect(told()).toEqual([1]);
});

test('stickers follow each other by the text of their ids', () => {
  goOnline({ id: 9, code: 'sticker', slot: 'stickers' }, { id: 10, code: 'sticker', slot: 'stickers' });
  expect(gear.state.stickers.map(({ id }) => id)).toEqual([10, 9]);
  gear.toggleMode('sticker');
  gear.setInventory([]);
  expect(gear.state.stickerMode).toBe(false);
});

test('levels are reported one at a time: paint first, caps last, a clogged cap at once', () => {
  goOnline(
    { id: 1, code: 'red' },
    { id: 2, code: 'marker', slot: 'grenade', fuel: 5 },
    { id: 3, code: 'thin' },
  );
  sent.length = 0;
  gear.state.caps[0].ml = 1700.06;
  gear.state.markers[0].ml = 4;
  gear.state.cans[0].ml = 399.123;
  for (const now of [1000, 1200, 1300, 1600, 1900]) gear.flushMl(now, 300);
  expect(sent).toEqual([
    { t: 'spray', id: 1, ml: 399.12 },
    { t: 'spray', id: 2, ml: 4 },
    { t: 'cap', id: 3, ml: 1700.1 },
  ]);
  gear.state.cans[0].ml = 1;
  gear.state.caps[0].ml = 0;
  gear.onCapDead(gear.state.caps[0], 2000);
  expect(sent.at(-1)).toEqual({ t: 'cap', id: 3, ml: 0 });
});

test('an inventory message ends a marker stroke only when the ink or the marker is another', () => {
  const marker = { id: 1, code: 'marker', slot: 'grenade', fuel: 9, paint: 'ff0000:1' };
  goOnline(marker);
  gear.toggleMode('marker');
  endStroke.mockClear();
  gear.setInventory([{ ...marker, fuel: 8 }]);
  expect(endStroke).not.toHaveBeenCalled();
  gear.setInventory([{ ...marker, paint: 'ff0000:1.4' }]);
  expect(endStroke).toHaveBeenCalled();
});

test('the telescope bar moves in its limits and holds the roller across', () => {
  const roller = { id: 1, code: 'roller', slot: 'weapon1', fuel: 100 };
  goOnline(roller, { id: 2, code: 'bar2' }, { id: 3, code: 'bar1' });
  gear.toggleMode('roller');
  gear.turnRoller();
  expect(tool.rollerVertical).toBe(true);
  for (let i = 0; i < 9; i++) gear.extendBar(0.25);
  expect(gear.state.barExt).toBe(2);
  expect(tool.rollerVertical).toBe(false);
  gear.turnRoller();
  expect(tool.rollerVertical).toBe(false);
  gear.setInventory([roller, { id: 3, code: 'bar1' }]);
  expect(tool.barExt).toBe(1);
  gear.setInventory([roller]);
  expect(tool.barExt).toBe(0);
});
