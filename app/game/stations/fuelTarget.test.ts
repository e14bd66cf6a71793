import { expect, test } from 'vitest';
import type { PlacedObject } from '../sim/types';
import { createFuelSearch } from './fuelTarget';

type Placed = [string, number, number, Partial<PlacedObject>?];

/** Number of the pump that serves a player at (0, 0). */
function pumpFor(...placed: Placed[]): number | undefined {
  const objects = placed.map(([k, x, z, more], id) => ({ id, k, x, z, ...more }));
  const find = createFuelSearch((_, visit) => {
    for (const o of objects) visit({ o });
  });
  return find({ x: 0, z: 0 })?.id;
}

const quarter = { r: Math.PI / 2 };

test.each<[string, number | undefined, Placed[]]>([
  [
    'on the edge of the zone',
    1,
    [
      ['fuel_zone', 3, 2.5],
      ['gas_pump', 3, 5],
    ],
  ],
  [
    'just outside',
    undefined,
    [
      ['fuel_zone', 3.01, 0],
      ['gas_pump', 3, 5],
    ],
  ],
  [
    'outside a zone that is turned',
    undefined,
    [
      ['fuel_zone', 2.8, 0, quarter],
      ['gas_pump', 3, 5],
    ],
  ],
  [
    'in a larger one',
    1,
    [
      ['fuel_zone', 2.8, 0, { ...quarter, s: 1.2 }],
      ['gas_pump', 3, 5],
    ],
  ],
  [
    'without a pump near the zone',
    undefined,
    [
      ['fuel_zone', 2, 0],
      ['gas_pump', -8.1, 0],
      ['gs_pump_wreck', 0, 0],
    ],
  ],
  [
    'with a pump exactly 10 m off',
    1,
    [
      ['fuel_zone', 2, 0],
      ['gas_pump', -8, 0],
    ],
  ],
  [
    'in two zones: the first counts, and its middle',
    2,
    [
      ['gas_pump', -3, 0],
      ['fuel_zone', 2, 0],
      ['gas_pump', 4, 0],
      ['fuel_zone', -2, 0],
    ],
  ],
  [
    'between two pumps just as near',
    2,
    [
      ['fuel_zone', 0, 0],
      ['gas_pump', 2, 0],
      ['gas_pump', -2, 0],
    ],
  ],
  [
    'with a helicopter',
    1,
    [
      ['fuel_zone_heli', 4.9, -4.9],
      ['gas_pump', 4, 0],
    ],
  ],
])('the pump for somebody %s', (_, expected, placed) => {
  expect(pumpFor(...placed)).toBe(expected);
});
