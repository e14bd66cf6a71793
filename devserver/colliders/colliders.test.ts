/*
 * Puts one object at the origin of a flat world, sends a player at it through `stepCommand`, and
 * judges the measured bodies by where he ends up. Most cases use `walk`, which gives up after a
 * fixed number of commands, so a blocked player shows as one who is short of his target. Jumps and
 * the vault issue their commands directly.
 */
import { describe, expect, test } from 'vitest';
import { stepCommand } from '../../app/game/sim/move';
import { command, standing } from '../../app/game/sim/testWorld';
import { solidWorld, walk } from './testWalk';

const alone = (k: string) => solidWorld([{ id: 1, k, x: 0, z: 0 }]);

test.each([
  ['bk_building', 0, 4],
  ['bk_building_s', 0, 3],
  ['bk_vault_door_open', 0, 2],
  ['hall_20x12', 0, 4],
  ['warehouse', 0, 4],
  ['pb_block_5', 0, 4],
  ['pb_seg5_door', 0, 1.8],
  ['gs_shop', 0, 3],
  ['cabin', 0, 2],
  ['wall_brick_door', 0, 1.7],
  ['wall_plaster_shopdoor', 1.1, -1],
])('%s has its front door at x = %s and a wall beside it', (k, x, side) => {
  const world = alone(k);
  // The target lies at z = -1, behind the front: who ends below 0.1 has come through the door, who
  // ends above it was held by the wall.
  expect(walk(world, [x, 14], [x, -1]).z).toBeLessThan(0.1);
  expect(walk(world, [side, 14], [side, -1]).z).toBeGreaterThan(0.1);
});

test.each([
  ...['ground_steppe', 'railtrack', 'park_perp_hedge', 'verge_hedge', 'hedge_8', 'in_vase'],
  ...['in_clock', 'spawn_pt'],
])('%s is in nobody’s way', (k) => {
  expect(alone(k).colOf.size).toBe(0);
});

test.each([
  ['stairs', [-4, 0], [1.6, 0], 2],
  ['stairs_narrow', [-4, 0], [1.4, 0], 2.6],
  ['cty_skate_rampe', [0, 4], [0, -0.7], 1.2],
  ['eu_uni', [0, 12], [0, 7], 0.51],
  ['tr_stop', [-4, 3], [0, 3], 0.25],
] as const)('%s is walked up', (k, from, to, height) => {
  expect(walk(alone(k), [...from], [...to]).y).toBeCloseTo(height, 1);
});

test.each([
  ['stairs', [0.6, 2], [0.6, 0]],
  ['stairs_narrow', [0.6, 2], [0.6, 0]],
  ['cty_skate_rampe', [3, -0.6], [0, -0.6]],
] as const)('who walks against the side of %s stays there', (k, from, to) => {
  // A walker to (0.6, 0) from z = 2 must stay over 0.8 m away. One axis difference plus the height
  // has to be nearly 0, so he was neither pushed aside nor lifted onto a step.
  const { x, z, y } = walk(alone(k), [...from], [...to]);
  expect(Math.hypot(x - to[0], z - to[1])).toBeGreaterThan(0.8);
  expect(Math.min(Math.abs(x - to[0]), Math.abs(z - to[1])) + y).toBeLessThan(0.01);
});

test.each([
  ['stairs', { x: -2.2 }, Math.PI / 2],
  ['stairs_narrow', { x: -2.4 }, Math.PI / 2],
  ['cty_skate_rampe', { z: 1.5 }, Math.PI],
] as const)('who jumps up %s and lets go comes down on it', (k, at, aim) => {
  const world = alone(k);
  // Twenty lengths of run, with the jump held from the sixth command on, let go at different
  // points of the flight.
  for (let steps = 10; steps < 30; steps++) {
    const p = standing(at);
    for (let i = 0; i < steps; i++)
      stepCommand(world, p, command({ aim, dz: -1, sprint: true, jump: i > 4 }));
    // Sixty idle commands let him land and settle before his place is noted.
    for (let i = 0; i < 60; i++) stepCommand(world, p, command());
    const { x, z } = p;
    stepCommand(world, p, command({ aim, dz: -1 }));
    // Somebody stuck inside the stair would be pushed out at the next command, much farther than
    // one step.
    expect(Math.hypot(p.x - x, p.z - z)).toBeLessThan(0.4);
  }
});

describe('what leans is solid only where it is low', () => {
  const world = alone('gs_canopy_ruin');

  test('people pass under the high side of the fallen roof', () => {
    expect(walk(world, [-3, 8], [-3, -8]).z).toBeCloseTo(-8, 0);
  });

  test('and not under the low one', () => {
    expect(walk(world, [4, 8], [4, -8]).z).toBeGreaterThan(3);
  });
});

test('a garden fence is vaulted', () => {
  const p = standing({ x: 1, z: 0.8 });
  stepCommand(alone('fence'), p, command({ aim: Math.PI, dz: -1, jump: true }));
  expect(p.mq).toMatchObject({ v: 1, dur: 0.5 });
});

test('a street tree keeps its trunk, its sidewalk lets people pass', () => {
  const world = alone('sw_tree');
  expect(walk(world, [-3.4, 6], [-3.4, -6]).z).toBeGreaterThan(0);
  expect(walk(world, [1, 6], [1, -6]).z).toBeCloseTo(-6, 0);
});
