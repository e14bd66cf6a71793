import { describe, expect, test } from 'vitest';
import { CATALOG_BY_KIND } from '../../app/game/catalog/registry';
import { colAdd } from '../../app/game/sim/collision';
import { stepCommand } from '../../app/game/sim/move';
import type { MoveInput, MoveState, PlacedObject, SimWorld } from '../../app/game/sim/types';
import { createSimWorld } from '../../app/game/sim/world';
import { createTerrain } from '../../app/game/world/terrain';
import { measureColliders } from '../colliders';
import { BODY, MAP, MOVE } from '../values';
import { house } from './houses';
import { cityObjects } from './index';
import { createArea } from './site';

const still: MoveInput = {
  ...{
    dx: 0,
    dz: 0,
    sx: 0,
    aim: 0,
    rel: false,
    sprint: false,
    jump: false,
    crouch: false,
    rope: false,
    rd: 0,
  },
};
const kinds = measureColliders(CATALOG_BY_KIND.values());

function worldOf(objects: readonly PlacedObject[]): SimWorld {
  const world = createSimWorld(createTerrain(), () => 1);
  Object.assign(world, { MAP_HALF: MAP, MV: MOVE, COL: { ...BODY, kinds } });
  for (const o of objects) colAdd(world, o);
  return world;
}

/** Walks from point to point; stops where something is in the way. */
function walk(world: SimWorld, ...way: [number, number][]): MoveState {
  const [[x, z], ...rest] = way;
  const player: MoveState = { x, z, y: 0, vy: 0, st: 100, tired: false, cr: false, mq: null, vh: null };
  for (const [tx, tz] of rest) {
    for (let i = 0; i < 300; i++) {
      const [dx, dz] = [tx - player.x, tz - player.z];
      const distance = Math.hypot(dx, dz);
      if (distance < 0.1) break;
      stepCommand(world, player, { ...still, dx: dx / distance, dz: dz / distance });
    }
  }
  return player;
}

describe('a house', () => {
  const objects: PlacedObject[] = [];
  house(createArea(objects, 1), { width: 12, storeys: 2, wall: 'brick' });
  const world = worldOf(objects);

  test('its door lets people in, its walls and windows do not', () => {
    expect(walk(world, [0, 8], [0, 2]).z).toBeCloseTo(2, 0);
    expect(walk(world, [-4, 8], [-4, 2]).z).toBeGreaterThan(4);
    expect(walk(world, [9, 2], [3, 2]).x).toBeGreaterThan(6);
  });

  test('its stairs lead to the floor above', () => {
    const up = walk(world, [0, 8], [0, 0], [-3, -1], [-3, -3.1], [3, -3.1], [3, 0]);
    expect(up.x).toBeCloseTo(3, 0);
    expect(up.y).toBeGreaterThan(3);
  });
});

test.each([
  ['bk_building', 0, 4],
  ['hall_20x12', 0, 4],
  ['warehouse', 0, 4],
  ['pb_block_5', 0, 4],
  ['gs_shop', 0, 3],
  ['cabin', 0, 2],
  ['wall_plaster_shopdoor', 1.1, -1],
])('%s has its front door at x = %s and a wall beside it', (k, x, side) => {
  const world = worldOf([{ id: 1, k, x: 0, z: 0 }]);
  expect(walk(world, [x, 14], [x, -1]).z).toBeLessThan(0.1);
  expect(walk(world, [side, 14], [side, -1]).z).toBeGreaterThan(0.1);
});

test('every object has an id and a place of its own, and there is a place to start', () => {
  const objects = cityObjects();
  expect(new Set(objects.map(({ id }) => id)).size).toBe(objects.length);
  const places = objects.map(({ k, x, z, y, r }) => [k, x, z, y, r].join());
  expect(places.filter((place, i) => places.indexOf(place) !== i)).toEqual([]);
  expect(objects.filter(({ k }) => k === 'spawn_pt')).not.toHaveLength(0);
});
