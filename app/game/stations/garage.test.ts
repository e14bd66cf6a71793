import { expect, test } from 'vitest';
import { buttonsOf, conditionOf, isOffered, readVehicle } from './garage';

const away = { id: 4, hp: 100, max: 100, cost: 0, stow: true, wait: 45, fee: 60, dist: 80 };

/** Buttons as "text → what is sent"; a dash: it can't be pressed. */
function offered(row: Record<string, unknown>, money = 100, passed = 0): string[] {
  return buttonsOf(readVehicle({ ...away, ...row }), money, passed).map(({ text, main, wish }) => {
    const sent = wish ? `${wish.a}${wish.rush ? ' at once' : ''}` : '-';
    return `${main ? '*' : ''}${text} → ${sent}`;
  });
}

test.each<[string, string[], string[]]>([
  [
    'away and whole',
    offered({}),
    [
      '*In Garage stellen · 0:45 → spawn',
      'Als Item einlagern · 0:45 → store',
      'Sofort holen (60 $) → store at once',
    ],
  ],
  [
    'away, damaged, without money or a place to store it',
    offered({ hp: 40, stow: false }, 59),
    ['In Garage stellen · 0:45 → spawn', 'Als Item einlagern · 0:45 → -', 'Sofort holen (60 $) → -'],
  ],
  [
    'here and damaged',
    offered({ here: true, hp: 40, cost: 120 }),
    ['*Reparieren (120 $) → -', 'Als Item einlagern → store'],
  ],
  [
    'ridden in the workshop',
    offered({ here: true, mounted: true, hp: 40, cost: 90 }),
    ['*Reparieren (90 $) → repair'],
  ],
  ['ridden elsewhere', offered({ mounted: true, hp: 40 }), []],
  [
    'a job half a second in',
    offered({ job: { mode: 'fetch', left: 75 } }, 100, 0.5),
    ['*Garage: noch 1:15 → -', 'Sofort (60 $) → spawn at once'],
  ],
  [
    'the same job when it is done',
    offered({ job: { mode: 'fetch', left: 75 } }, 100, 75),
    ['*Abholen (Garage) → collect', 'Sofort (60 $) → -'],
  ],
  [
    'storing',
    offered({ job: { mode: 'store', left: 9 } }),
    ['*Item: noch 0:09 → -', 'Sofort (60 $) → store at once'],
  ],
])('the workshop offers what can be done: %s', (_, buttons, expected) => {
  expect(buttons).toEqual(expected);
});

test.each([
  [{ hp: 24, max: 100 }, 0.24, '#ff6b6b', 'Zustand 24 %'],
  [{ hp: 59, max: 100 }, 0.59, '#ffc857', 'Zustand 59 %'],
  [{ hp: 100, max: 100, here: true }, 1, '#3ddc84', 'Zustand 100 % · keine Reparatur nötig'],
  [{ hp: 5, max: 0 }, 1, '#3ddc84', 'Zustand 100 %'],
  [{ hp: 0, max: 100 }, 0, '#ff6b6b', 'Kaputt'],
])('condition of %j', (row, share, color, text) => {
  expect(conditionOf(readVehicle({ ...away, ...row }))).toEqual({ share, color, text });
});

test.each([
  ['an answer to an earlier question leaves it', {}, true],
  ['its job has begun', { job: { mode: 'spawn', left: 45 } }, false],
  ['the vehicle is here', { here: true }, false],
])('a vehicle is sent for: %s', (_, row, expected) => {
  expect(isOffered([readVehicle({ ...away, ...row })], { id: away.id, a: 'spawn' }, 100)).toBe(expected);
});
