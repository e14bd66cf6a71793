import { expect, test } from 'vitest';
import type { ItemType } from '../../items/itemTypes';
import { EVERYTHING, lineName, readCatalogue, stillWanted, type Wanted } from './catalogue';

const can = (code: string, name: string, more: Partial<ItemType> = {}): ItemType => ({
  ...{ code, name, cat: 'Cans', spray: 'can', maker: 'RUZEV', canMl: 400, canBar: 7, buy: 12 },
  ...more,
});

/** The shelf as the codes of its cards. */
const codes = (list: ItemType[], wanted: Partial<Wanted> = {}) =>
  readCatalogue(list)
    .cards({ ...EVERYTHING, ...wanted })
    .map(({ code }) => code);

test.each<[string, string[], string, string[]]>([
  [
    'a colour in the middle',
    ['RUZEV Can Red 400', 'RUZEV Can Sky Blue 400'],
    'RUZEV Can 400',
    ['Red', 'Sky Blue'],
  ],
  ['equal names', ['Paint', 'Paint'], 'Paint', ['Paint', 'Paint']],
  ['nothing in common', ['Red', 'Blue sky'], 'Red', ['Red', 'Blue sky']],
  ['one name inside the other', ['Gloss', 'Gloss Gloss'], 'Gloss', ['Gloss', 'Gloss']],
  ['a can alone', ['RUZEV Can Red 400'], 'RUZEV Can Red 400', ['RUZEV Can Red 400']],
])('names a line of %s', (_, names, line, labels) => {
  const { wares } = readCatalogue(names.map((name, i) => can(`c${i}`, name)));
  expect(lineName(wares[0])).toBe(line);
  expect(wares.map(({ label }) => label)).toEqual(labels);
});

test('one card for all colours of a can, with the figures of the whole line', () => {
  const list = [
    can('red', 'Can Red', { buy: 15, rarity: 'rare' }),
    can('blue', 'Can Blue', { rarity: 'common' }),
    can('blue_U', 'Can Blue Ultra'),
    can('bucket', 'Bucket Blue', { spray: undefined, roller: 'bucket' }),
    can('ink', 'Ink Blue', { spray: undefined, roller: 'ink' }),
    can('gone', 'Can Green', { buy: 0 }),
  ];
  expect(codes(list)).toEqual(['bucket', 'blue', 'blue_U', 'ink']);
  const [card] = readCatalogue(list).cards({ ...EVERYTHING, rarity: 'rare' });
  expect([card.code, card.line.wares.length, card.line.lowest, card.line.mixed]).toEqual([
    'red',
    2,
    12,
    true,
  ]);
  expect(readCatalogue(list).wareOf('gone')).toBeUndefined();
});

const SHELF: ItemType[] = [
  { code: 'cap', name: 'Fat Cap', cat: 'Caps', buy: 9, maker: 'Zirir & Ovover' },
  { code: 'bag', name: 'Bag', cat: 'Bags', buy: 50 },
  { code: 'can', name: 'Can', cat: 'Cans', buy: 10, spray: 'can', canMl: 400 },
  { code: 'bucket', name: 'Bucket', cat: 'Paint', buy: 30, roller: 'bucket', canMl: 400 },
  { code: 'odd', buy: 10, shopRow: 1 },
  { code: 'first', name: 'Zebra', cat: 'Zoo', buy: 300, shopRow: 1, shopCol: 2 },
];

test.each<[string, Partial<Wanted>, string[]]>([
  ['fixed places, then by category and name', {}, ['first', 'bag', 'can', 'cap', 'odd', 'bucket']],
  ['the dearest', { sort: 'desc' }, ['first', 'bag', 'bucket', 'can', 'odd', 'cap']],
  ['$ 10 to 49', { band: 'p2', sort: 'asc' }, ['can', 'odd', 'bucket']],
  ['400 ml of anything', { volume: 400 }, ['can', 'bucket']],
  ["a maker's short name", { search: ' bm ' }, ['cap']],
  ['blanks', { search: '  ', cat: 'Caps' }, ['cap']],
])('shows %s', (_, wanted, expected) => {
  expect(codes(SHELF, wanted)).toEqual(expected);
});

test('choices that left the shelves are forgotten, the search stays', () => {
  const wanted: Wanted = { ...EVERYTHING, cat: 'Caps', maker: 'Zirir & Ovover', volume: 400, search: 'x' };
  const kept = stillWanted(wanted, readCatalogue(SHELF.slice(2)));
  expect(kept).toEqual({ ...EVERYTHING, volume: 400, search: 'x' });
});

test('beside a marker lie all markers, beside a bag all bags', () => {
  const list = [
    { code: 'b', name: 'B', cat: 'Pens', roller: 'marker', buy: 1 },
    { code: 'a', name: 'A', cat: 'Mops', roller: 'marker', buy: 1 },
    { code: 'cloth', name: 'Cloth', cat: 'Pens', buy: 1 },
  ];
  const { related, wareOf } = readCatalogue(list);
  const beside = (code: string) => related(wareOf(code)!).map((ware) => ware.code);
  expect([beside('b'), beside('cloth')]).toEqual([
    ['a', 'b'],
    ['b', 'cloth'],
  ]);
});
