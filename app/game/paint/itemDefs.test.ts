import { expect, test } from 'vitest';
import {
  capSellPrice,
  DEFAULT_ITEMS,
  drainPerSec,
  flowByte,
  itemsFromTypes,
  markerFlowByte,
  normalizeItems,
  packPaint,
  parsePaint,
  reachFactor,
  rollerFlowByte,
} from './itemDefs';

const RGB = [1, 2, 3];
const item = (kind: string, data: unknown, more = {}) => ({ key: 'k', kind, data, ...more });

test.each([
  ['a can without a volume', item('can', { rgb: RGB }), { volumeMl: 400, pressureBar: 7, flowMlPerS: 0.8 }],
  ['a can with an empty volume', item('can', { rgb: RGB, volumeMl: null }), { volumeMl: 10 }],
  [
    'numbers as text',
    item('can', { rgb: RGB, volumeMl: '250.6', density: 'x' }),
    { volumeMl: 251, density: 1 },
  ],
  [
    'a roller that is too large',
    item('roller', { capacityMl: 5000, seconds: 2 }),
    { capacityMl: 2000, seconds: 5 },
  ],
  ['a short bar', item('bar', { lengthM: 0.1 }), { lengthM: 0.25 }],
  ['a bar between two steps', item('bar', { lengthM: 3.333 }), { lengthM: 3.33 }],
  ['a marker', item('marker', { capacityMl: 15.55, seconds: 9 }), { capacityMl: 15.6, widthCm: 0.6 }],
  ['an empty tool code', item('can', { rgb: RGB, toolCode: '' }), { toolCode: '' }],
])('%s is filled in', (_, given, data) => {
  expect(normalizeItems([given]).items[0].data).toMatchObject(data);
});

test.each([
  ['a colour beyond a byte', item('can', { rgb: [255, 0, 256] })],
  ['half a millimetre', item('cap', { size: 8.5 })],
  ['no size', item('cap', { size: 0 })],
  ['a size as text', item('cap', { size: '8' })],
  ['an empty roller', item('roller', { capacityMl: null, seconds: 9 })],
  ['an unknown kind', item('sticker', {})],
  ['a kind that every object has', item('constructor', {})],
  ['a long key', item('misc', {}, { key: 'k'.repeat(33) })],
  ['no item', null],
])('left out: %s', (_, given) => {
  expect(normalizeItems([given]).items).toEqual([]);
});

test('the order of a list decides the indices, and the first item with a key counts', () => {
  const caps = Array.from({ length: 70 }, (_, i) => ({
    key: `cap${i}`,
    kind: 'cap',
    sort: 70 - i,
    data: { size: 5 },
  }));
  const twice = [item('misc', { a: 1 }), item('misc', { a: 2 })];
  const tables = normalizeItems([...caps, ...twice]);
  expect(tables.caps).toHaveLength(64);
  expect(tables.caps[0].key).toBe('cap69');
  expect(tables.caps.map((cap) => cap.index).filter((_, slot) => [4, 5, 63].includes(slot))).toEqual([
    4, 8, 66,
  ]);
  expect(tables.capByIndex[66]).toBe(tables.caps[63]);
  expect(tables.items.filter(({ kind }) => kind === 'misc')).toMatchObject([{ data: { a: 1 } }]);
});

test('the default gear is ten cans and four caps, the calligraphy cap where its profile is', () => {
  const { cans, caps } = normalizeItems(DEFAULT_ITEMS);
  expect(cans.map(({ data }) => data.label)).toEqual([
    'Black',
    'White',
    'Red',
    'Orange',
    'Yellow',
    'Green',
    'Cyan',
    'Blue',
    'Purple',
    'Pink',
  ]);
  expect(caps[3]).toMatchObject({ key: 'cap:zorar_calli', index: 3, data: { size: 8, flowMult: 1.4 } });
});

test('gear in the item catalogue keeps its place there', () => {
  const items = itemsFromTypes([
    { code: 'bread', name: 'Bread' },
    { code: 'can1', name: 'Red', spray: 'can', roller: 'roller', color: 'red', toolCode: '' },
    null,
    { code: 'pen', name: 'Pen', roller: 'marker', rollerMl: 10, rollerSec: 60, rollerWidth: 1 },
    { code: 'ink', name: 'Ink', roller: 'ink', color: '#FF8000', canMl: 50 },
  ]);
  expect(items).toMatchObject([
    { key: 'can1', kind: 'can', sort: 1, data: { rgb: [128, 128, 128], toolCode: '' } },
    { key: 'pen', kind: 'marker', sort: 3, data: { capacityMl: 10, toolCode: 'marker' } },
    { key: 'ink', kind: 'ink', sort: 4, data: { rgb: [255, 128, 0] } },
  ]);
});

test('pressure, flow and use of paint', () => {
  const flows = [
    [1, 7],
    [1, 3.5],
    [2, 7],
    [2, 14],
    [1, 0],
  ];
  expect(flows.map(([density, bar]) => flowByte({ density }, bar))).toEqual([128, 64, 255, 255, 0]);
  expect([3.5, 0, 9].map(reachFactor)).toEqual([0.8, 0.6, 1]);
  expect([1, 0.1, 0].map((left) => rollerFlowByte(1.2, left))).toEqual([153, 103, 69]);
  expect([1, 0].map((left) => markerFlowByte(1.4, left))).toEqual([179, 107]);
  expect(400 / drainPerSec({ flowMlPerS: 0.8 }, 2.2, 7)).toBeCloseTo(227, 0);
});

test.each([
  [100, undefined, 100],
  [100, 1800, 100],
  [100, 900, 63],
  [100, 1, 25],
  [100, 0, 10],
  [40, 360, 16],
  [3, 0, 1],
])('a cap of %i with %s s left sells for %i', (sell, fuel, price) => {
  expect(capSellPrice(sell, fuel)).toBe(price);
});

test('paint strings', () => {
  expect([1.4, 1, 0.125].map((density) => packPaint([255, 0, 16], density))).toEqual([
    'ff0010:1.4',
    'ff0010:1',
    'ff0010:0.13',
  ]);
  const densities = ['FF0010:1.4', 'ff0010:0', 'ff0010:1.2.3', 'ff0010:5', 'ff0010:0.05'].map(parsePaint);
  expect(densities.map((paint) => paint?.density)).toEqual([1.4, 1, 1, 2, 0.1]);
  expect(densities[0]?.rgb).toEqual([255, 0, 16]);
  expect(['ff0010', 'ff0010:', 'stk:12', null].map(parsePaint)).toEqual([null, null, null, null]);
});
