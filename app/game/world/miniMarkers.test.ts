import { createCanvas } from '@napi-rs/canvas';
import { expect, test } from 'vitest';
import type { PlayerSnap } from '../core/snapshots';
import type { VehicleRow } from '../sim/types';
import type { Surface2D } from './mapPaint';
import {
  type CreatureSwitches,
  drawMiniPeople,
  drawMyVehicles,
  type MiniView,
  OWN_VEHICLE,
} from './miniMarkers';

const ALL: CreatureSwitches = {
  pedFriendly: true,
  pedHostile: true,
  police: true,
  humanHostile: true,
  humanFriendly: true,
  animal: true,
  range: true,
};

/** The player stands at (100, 0), and a metre is a pixel. */
function draw(paint: (view: MiniView) => void) {
  const context = createCanvas(200, 200).getContext('2d');
  const g = context as unknown as Surface2D;
  paint({ g, px: 100, pz: 0, half: 100, c: 100, S: 200, top: 48, bottom: 152, k: 1 });
  return (x: number, y: number) => [...context.getImageData(x, y, 1, 1).data];
}
const NOTHING = [0, 0, 0, 0];
const AMBER = [255, 176, 32, 255];

test.each([
  ['in sight', 120, 10, [120, 110], true],
  ['far to the north it waits at the upper edge', 100, -900, [100, 57], true],
  ['beyond a corner', 900, 900, [191, 143], true],
  ["somebody else's is not kept in sight", 100, -900, [100, 57], false],
])('a parked vehicle: %s', (_, x, z, [X, Y], isOwn) => {
  const row: VehicleRow = { id: 1, k: 'bike', x, z, yaw: 0 };
  const pixel = draw((view) => drawMyVehicles(view, [row], OWN_VEHICLE, isOwn));
  expect(pixel(X, Y)).toEqual(isOwn ? AMBER : NOTHING);
});

test.each<[string, Partial<PlayerSnap>, boolean, boolean]>([
  ['a hostile passer-by with what he sees', { npc: true, cls: 'ped', sg: 30 }, true, true],
  ['one who sees nothing', { npc: true, cls: 'ped', sg: 0 }, true, false],
  ['a friendly one', { npc: true, cls: 'ped', fr: true, sg: 30 }, true, false],
  ['a policeman', { npc: true, cls: 'cop', sg: 30 }, true, false],
  ['another player is never shown', { cls: 'ped', sg: 30 }, false, false],
])('%s', (_, more, hasMarker, hasSight) => {
  // Looks to the east.
  const row: PlayerSnap = { id: -1, x: 100, z: 0, aim: Math.PI / 2, ...more };
  const pixel = draw((view) => drawMiniPeople(view, [row], () => row, ALL));
  const seen = [pixel(100, 100), pixel(120, 100), pixel(80, 100)].map(([, , , alpha]) => alpha > 0);
  expect(seen).toEqual([hasMarker, hasSight, false]);
});
