import { expect, test } from 'vitest';
import type { ItemType } from '../../items/itemTypes';
import { changedLook, everySlot, fixedCount, GEAR_SLOTS, itemsOf, skinsOf } from './gear';
import { readSquads } from './reading';

const TYPES: ItemType[] = [
  { code: 'vest_heavy', slot: 'armor', armor: 0.4 },
  { code: 'vest_light', slot: 'armor', armor: 0.1 },
  { code: 'hoodie', slot: 'armor' },
  { code: 'rifle', slot: 'weapon2', weapon: 'ak' },
  { code: 'pistol', slot: ' weapon , x', weapon: 'p9' },
  { code: 'NVG_1', slot: 'device' },
  { code: 'phone_1', slot: 'device' },
  { code: 'skin_rust', skin: 'vest_light, ak' },
  { code: 'skin_gold', skin: 'p9' },
];
const types = new Map(TYPES.map((type) => [type.code, type]));
const slotOf = (key: string) => GEAR_SLOTS.find((slot) => slot.key === key)!;

test('each slot takes what fits, the weakest first', () => {
  const codes = GEAR_SLOTS.map((slot) => [slot.key, itemsOf(slot, TYPES).map(({ code }) => code)]);
  expect(Object.fromEntries(codes)).toEqual({
    helmet: [],
    nvg: ['NVG_1'],
    armor: ['vest_light', 'vest_heavy'],
    backpack: [],
    weapon: ['pistol', 'rifle'],
    secondary: ['pistol'],
  });
});

test.each([
  ['armor', '', ['skin_rust']],
  ['armor', 'vest_heavy', []],
  ['armor', 'none', []],
  ['weapon', 'pistol', ['skin_gold']],
  ['weapon', '', ['skin_rust', 'skin_gold']],
  ['nvg', '', []],
])('skins for slot %s holding "%s"', (slot, value, codes) => {
  expect(skinsOf(slotOf(slot), value, types).map(({ code }) => code)).toEqual(codes);
});

test('an edit changes its slots alone, and everything can be given back to chance', () => {
  const [{ members }] = readSquads([
    { id: 1, members: [{ gear: { armor: 'vest_light', helmet: 'none' }, skins: { armor: 'skin_rust' } }] },
  ]);
  const edited = changedLook(members[0], { gear: { armor: 'vest_heavy' }, skins: { armor: '' } });
  expect(edited).toMatchObject({ gear: { armor: 'vest_heavy', helmet: 'none' }, skins: {} });
  expect(fixedCount(edited)).toBe(2);
  const random = changedLook(edited, { gear: everySlot(), skins: everySlot(), name: '' });
  expect(random).toMatchObject({ gear: {}, skins: {}, name: '' });
});
