import { expect, test } from 'vitest';
import { createLootTypes, isStickerKey, normType, readItemTypes } from './itemTypes';

test.each([
  ['a can without a size', { spray: 'can' }, { w: 1, h: 2, stack: 1, icon: 'can', color: '#8a96a8' }],
  ['a can with a width alone', { spray: 'can', w: 2 }, { w: 2, h: 1 }],
  ['a can that says it is empty', { spray: 'can', canMl: 0 }, { data: { volumeMl: 400 } }],
  ['an ordinary thing', {}, { kind: 'misc', stack: 20, icon: 'box', rarity: 'common', usable: false }],
  ['worn gear', { slot: 'marker2,grenade', max: 1 }, { icon: 'marker', stack: 1 }],
  ['a colour that is only a word', { color: 'tomato' }, { color: 'tomato', data: { rgb: null } }],
  ['a colour in capitals', { color: '#FF8000' }, { data: { rgb: [255, 128, 0] } }],
  ['a bucket', { roller: 'bucket' }, { usable: true }],
  ['a bucket that cannot be used', { roller: 'bucket', usable: false }, { usable: false }],
  ['a fuel canister', { tank: 5 }, { usable: true }],
  ['a vehicle with a tank', { tank: 5, vehicle: 'bike' }, { usable: false }],
  ['a rarity nobody knows', { rarity: 'constructor' }, { rarity: 'common' }],
])('%s', (_, row, form) => {
  expect(normType({ code: 'x', ...row })).toMatchObject(form);
});

test.each([
  ['sticker', true],
  ['My_STICKER_2', true],
  ['sticker_paper', false],
  ['StickerSheet', false],
  ['paint', false],
])('%s is a single sticker: %s', (code, single) => {
  expect(isStickerKey(code)).toBe(single);
});

test('what a row of the catalogue holds is of its type, or missing', () => {
  const row = { code: 7, name: '', vehicle: 0, buy: '12', weight: '0.4', canMl: 'full', usable: 1 };
  expect(readItemTypes([row])).toEqual([{ code: '7', buy: 12, weight: 0.4, usable: true }]);
});

test('the later of two rows with one code counts, rows without a code do not', () => {
  const types = createLootTypes();
  const list = [{ code: 'a', name: 'old' }, { name: 'nameless' }, null, { code: 'a', name: 'new' }];
  types.setLootTypes(readItemTypes(list));
  expect([...types.lootTypesAll]).toEqual([['a', { code: 'a', name: 'new' }]]);
});
