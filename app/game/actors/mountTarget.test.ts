/*
 * Runs the search for a vehicle to mount over small hand-made worlds. The player stands at the
 * origin on flat ground, so a row's `x` is its distance and the pilot's height is that of the
 * helicopter.
 */
import { Group } from 'three';
import { expect, test } from 'vitest';
import type { VehicleRow } from '../sim/types';
import { createMountSearch } from './mountTarget';

const ME = 1;
const PILOT = 2;

function find(rows: Partial<VehicleRow>[], { pilotY = 0, reach = 3.2 } = {}) {
  const pilot = new Group();
  pilot.position.y = pilotY;
  // A row's id is its index, so the expected numbers below are places in the list.
  const search = createMountSearch({
    sim: {
      vehData: rows.map((row, id) => ({ id, k: 'bike', x: 0, z: 0, yaw: 0, ...row })),
      VEH: { bike: { mountR: 3.2 }, heli: { mountR: reach } } as never,
      terrain: { height: () => 0, count: () => 0 },
    },
    figures: new Map([[PILOT, { group: pilot }]]),
    ownId: () => ME,
  });
  return search({ x: 0, z: 0 })?.id ?? null;
}

// Both kinds reach 3.2 m less the margin of 0.4, hence 2.8 m: 2.81 is too far. Of two equally near
// vehicles the first wins.
test.each<[string, Partial<VehicleRow>[], { pilotY?: number; reach?: number }, number | null]>([
  ['the nearest', [{ x: 2 }, { x: 1 }, { x: 1 }], {}, 1],
  ['nothing out of reach', [{ x: 2.81 }], {}, null],
  ['no kind farther off than the motorbike', [{ k: 'heli', x: 2.9 }], { reach: 9 }, null],
  [
    'the own bike behind a nearer one of a stranger',
    [
      { x: 1, o: 7 },
      { x: 2, o: ME },
    ],
    {},
    1,
  ],
  ['a bike that its owner shares', [{ o: 7, ok: true }], {}, 0],
  ['a broken one, to say so', [{ h: 0 }], {}, 0],
  ['no second seat on a motorbike', [{ d: PILOT }], {}, null],
  ['the second seat of a helicopter', [{ k: 'heli', d: PILOT }], {}, 0],
  ['no helicopter in the air', [{ k: 'heli', d: PILOT }], { pilotY: 1 }, null],
  ['no full helicopter', [{ k: 'heli', d: PILOT, ps: 3 }], {}, null],
])('%s', (_, rows, options, found) => {
  expect(find(rows, options)).toBe(found);
});
