import { expect, test } from 'vitest';
import type { ItemType } from '../../items/itemTypes';
import { readCatalogue } from './catalogue';
import { contentLine, statsOf } from './wareText';

const ware = (row: Partial<ItemType>) => readCatalogue([{ code: 'x', buy: 12, ...row }]).wares[0];

test.each<[Partial<ItemType>, string]>([
  [{ spray: 'can', canMl: 400 }, 'Content 0.4 L ($ 30.00 / 1 L)'],
  [{ roller: 'ink', canMl: 1000, buy: 1234.5 }, 'Content 1 L ($ 1,234.50 / 1 L)'],
  [{ spray: 'cap', weight: 0.005 }, 'Weight 5 g'],
  [{ weight: 1 }, 'Weight 1.0 kg'],
  [{}, 'Weight 100 g'],
])('%j reads "%s"', (row, text) => {
  expect(contentLine(ware(row), row.buy ?? 12)).toBe(text);
});

test.each<[Partial<ItemType>, string[]]>([
  [
    { roller: 'marker', rollerWidth: 1.1, rollerMl: 20, rollerSec: 180, max: 3 },
    [
      'Weight 100 g',
      'Marker 11 mm tip · 20 ml · 180 s of writing · empty, fill it with ink',
      'Stack up to 3',
    ],
  ],
  [{ spray: 'can', canMl: 400, canBar: 7, weight: 0.08 }, ['Weight 480 g', 'Can 400 ml · 7 bar']],
  [
    { roller: 'bar', barLen: 2, h: 4 },
    ['Weight 100 g', 'Size 1×4', 'Telescope bar +2.0 m extra reach · 3.5 m max with roller'],
  ],
  [{ roller: 'bar' }, ['Weight 100 g', 'Telescope bar +0.0 m extra reach · 1.5 m max with roller']],
  [
    { armor: 0.05, hpBonus: 5, ammoDmg: -3, carry: 15, slots: 64, repair: 0.5 },
    [
      'Weight 100 g',
      'Armor 5 %',
      'Health +5 HP',
      'Ammo -3 dmg',
      'Carry +15 kg',
      'Space +64 cells',
      'Repair 50 %',
    ],
  ],
])('lists the values of %j', (row, stats) => {
  expect(statsOf(ware(row)).map((stat) => stat.join(' '))).toEqual(stats);
});
