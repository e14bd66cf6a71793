import { expect, test } from 'vitest';
import type { TerrainRow } from '../world/terrain';
import { stepCommand } from './move';
import { mulberry32 } from './random';
import { command, standing, testWorld, VEHICLES } from './testWorld';
import type { MoveInput, SimWorld } from './types';

const STEPS = 2 * 60 * 60;

/** Houses, fences, crates and stairs on hilly ground, wet from rain. */
function quarter(): SimWorld {
  const kinds = {
    house: [{ b: [0, 0, 3, 2], h: 4 }],
    fence: [{ b: [0, 0, 3, 0.1], h: 0.9 }],
    crate: [{ b: [0, 0, 1, 1], h: 1.2 }],
    stair: [0.3, 0.6, 0.9].map((h, i) => ({ b: [i * 0.5, 0, 0.25, 1], h, st: true })),
  };
  const objects = Array.from({ length: 400 }, (_, i): [string, number, number, { r: number }] => [
    Object.keys(kinds)[i % 4],
    ((i * 37) % 200) - 100,
    ((i * 73) % 199) - 99,
    { r: i },
  ]);
  const hills = ['ter_hill', 'ter_cliff', 'ter_ramp', 'ter_pit', 'ter_mountain'];
  const terrain = Array.from(
    { length: 25 },
    (_, i): TerrainRow => [
      i + 1,
      hills[(i * 3) % 5],
      ((i % 5) - 2) * 30,
      (Math.floor(i / 5) - 2) * 30,
      i,
      1,
      8,
    ],
  );
  const world = testWorld({ kinds, objects, terrain });
  world.VEH = structuredClone(VEHICLES);
  world.wxGripNow = () => 0.7;
  Object.assign(world, { ropeHave: true, ropeCount: 1 });
  return world;
}

/**
 * The game server moves players by these steps too, in a program of its own. Red means: it puts everybody back who
 * moves as the game predicts now, and driving jerks. Mend the steps then; new places belong here only together with a
 * game server that steps the same way.
 */
test.each([
  ['on foot', null, [9.98, -5.031, 0.415]],
  ['by motorbike', 'bike', [14.824, -5.86, 0.008]],
  ['by helicopter', 'heli', [-151.922, -61.389, 22.005]],
])('the mean place of two minutes %s', (_, kind, place) => {
  const world = quarter();
  const p = standing({ vh: kind === null ? null : { kind, v: 0, yaw: 0, fuel: 100, hp: 15 } });
  const random = mulberry32(7);
  const held = (share: number) => random() < share;
  const axis = () => Math.round(random() * 3 - 1.5);
  let keys: Partial<MoveInput> = {};
  const mean = [0, 0, 0];
  for (let i = 0; i < STEPS; i++) {
    if (i % 30 === 0) {
      keys = { dx: axis(), dz: held(0.7) ? -1 : 1, sx: axis(), aim: random() * 6 - 3, rd: 0.6 };
      Object.assign(keys, { sprint: held(0.5), jump: held(0.3), crouch: held(0.2), rope: held(0.1) });
    }
    stepCommand(world, p, command(keys));
    [p.x, p.z, p.y].forEach((value, axis) => {
      mean[axis] += value / STEPS;
    });
  }
  // Sines differ in their last digit from one engine to the next.
  expect(mean.map((value) => Math.round(value * 1000) / 1000)).toEqual(place);
});
