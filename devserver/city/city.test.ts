import { expect, test } from 'vitest';
import { stepCommand } from '../../app/game/sim/move';
import { mulberry32 } from '../../app/game/sim/random';
import { command, standing } from '../../app/game/sim/testWorld';
import type { MoveState, PlacedObject } from '../../app/game/sim/types';
import { solidWorld, walk } from '../colliders/testWalk';
import { house } from './houses';
import { cityObjects } from './index';
import { createArea } from './site';

const objects = cityObjects();
const city = solidWorld(objects);

/** Open doorways: their middle, and how far before and behind them somebody stands, in the model's frame. */
const DOORWAYS: Record<string, [x: number, outside: number, inside: number]> = {
  ...{ wall_brick_door: [0, 1.3, -1], wall_plaster_door: [0, 1.3, -1], wall_int_door: [0, 0.8, -0.8] },
  ...{ wall_plaster_shopdoor: [1.1, 1.3, -1.2], pb_seg3_door: [0, 1.5, -1.2], pb_seg5_door: [0, 1.5, -1.2] },
  ...{ gs_shop: [0, 5, 1], bk_building: [0, 8, 2], bk_building_s: [0, 6, 1], hall_20x12: [0, 9, 2] },
  ...{ cabin: [0, 5, 0], barn: [0, 7, 1], warehouse: [0, 7, 1], garage: [0, 5, 0] },
};

/** A point of an object's frame in the world. */
function pointOf({ x, z, r = 0, ln = 1 }: PlacedObject, dx: number, dz: number): [number, number] {
  const [cos, sin] = [Math.cos(r), Math.sin(r)];
  return [x + dx * ln * cos + dz * sin, z - dx * ln * sin + dz * cos];
}

test('every door on the ground lets people in and out, whatever stands behind it', () => {
  const doors = objects.filter(({ k, y }) => DOORWAYS[k] && !y);
  const shut = doors.filter((door) => {
    const [x, outside, inside] = DOORWAYS[door.k];
    const [from, to] = [pointOf(door, x, outside), pointOf(door, x, inside)];
    const missed = ([px, pz]: [number, number], at: MoveState) => Math.hypot(at.x - px, at.z - pz) > 0.4;
    return missed(to, walk(city, from, to)) || missed(from, walk(city, to, from));
  });
  expect(doors.length).toBeGreaterThan(200);
  expect(shut).toEqual([]);
});

test('every stair on the ground leads to the floor above', () => {
  const stairs = objects.filter(({ k, y }) => k === 'stairs_narrow' && !y);
  const up = stairs.map((stair) => walk(city, pointOf(stair, -2.4, 0), pointOf(stair, 1.8, 0)).y);
  expect(stairs.length).toBeGreaterThan(40);
  expect(Math.min(...up)).toBeGreaterThan(3);
});

test('whoever comes to rest can jump, in every storey', () => {
  const random = mulberry32(1);
  const stuck: MoveState[] = [];
  let upstairs = 0;
  for (const stair of objects.filter(({ k }) => k === 'stairs_narrow')) {
    const [x, z] = pointOf(stair, -2.4, 0);
    const p = standing({ x, z, y: stair.y });
    for (let leg = 0; leg < 20; leg++) {
      const aim = random() * 2 * Math.PI;
      const jump = random() < 0.3;
      for (let i = 0; i < 40; i++) stepCommand(city, p, command({ dz: -1, aim, jump }));
      for (let i = 0; i < 90; i++) stepCommand(city, p, command());
      if (p.y > 3) upstairs++;
      const rest = { ...p };
      stepCommand(city, p, command({ jump: true }));
      if (p.vy <= 0) stuck.push(rest);
    }
  }
  expect(upstairs).toBeGreaterThan(100);
  expect(stuck).toEqual([]);
});

test('a house of three storeys can be climbed to the top', () => {
  const parts: PlacedObject[] = [];
  house(createArea(parts, 1), { width: 12, storeys: 3, wall: 'brick' });
  const world = solidWorld(parts);
  const first: [number, number][] = [
    [0, 8],
    [0, 0],
    [-3, -1.5],
    [-3, -3.1],
    [3, -3.1],
  ];
  expect(walk(world, ...first).y).toBeCloseTo(3.1, 1);
  const top = walk(world, ...first, [3, -1], [-0.55, -1], [-0.55, 3.4], [1, 3.4], [1, -1]);
  expect(top.y).toBeGreaterThan(6);
  expect(walk(world, [-4, 8], [-4, 2]).z).toBeGreaterThan(4);
});

test('the vault of the bank is open', () => {
  const bank = objects.find(({ k }) => k === 'bk_building')!;
  const inside = pointOf(bank, 0, -2.5);
  const { x, z } = walk(city, pointOf(bank, 0, 9), inside);
  expect(Math.hypot(x - inside[0], z - inside[1])).toBeLessThan(0.4);
});

test('every object has an id and a place of its own, and there is a place to start', () => {
  expect(new Set(objects.map(({ id }) => id)).size).toBe(objects.length);
  const places = objects.map(({ k, x, z, y, r }) => [k, x, z, y, r].join());
  expect(places.filter((place, i) => places.indexOf(place) !== i)).toEqual([]);
  expect(objects.filter(({ k }) => k === 'spawn_pt')).not.toHaveLength(0);
});
