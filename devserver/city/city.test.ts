import { beforeAll, describe, expect, test } from 'vitest';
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

describe('a house', () => {
  let world: SimWorld;
  beforeAll(() => {
    world = createSimWorld(createTerrain(), () => 1);
    Object.assign(world, {
      MAP_HALF: MAP,
      MV: MOVE,
      COL: { ...BODY, kinds: measureColliders(CATALOG_BY_KIND.values()) },
    });
    const objects: PlacedObject[] = [];
    house(createArea(objects, 1), { width: 12, storeys: 2, wall: 'brick' });
    for (const o of objects) colAdd(world, o);
  });

  /** Walks from point to point; stops where something is in the way. */
  function walk(...way: [number, number][]): MoveState {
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

  test('its door lets people in, its walls and windows do not', () => {
    expect(walk([0, 8], [0, 2]).z).toBeCloseTo(2, 0);
    expect(walk([-4, 8], [-4, 2]).z).toBeGreaterThan(4);
    expect(walk([9, 2], [3, 2]).x).toBeGreaterThan(6);
  });

  test('its stairs lead to the floor above', () => {
    const up = walk([0, 8], [0, 0], [-3, -1], [-3, -3.1], [3, -3.1], [3, 0]);
    expect(up.x).toBeCloseTo(3, 0);
    expect(up.y).toBeGreaterThan(3);
  });
});

test('every object has an id and a place of its own, and there is a place to start', () => {
  const objects = cityObjects();
  expect(new Set(objects.map(({ id }) => id)).size).toBe(objects.length);
  const places = objects.map(({ k, x, z, y, r }) => [k, x, z, y, r].join());
  expect(places.filter((place, i) => places.indexOf(place) !== i)).toEqual([]);
  expect(objects.filter(({ k }) => k === 'spawn_pt')).not.toHaveLength(0);
});
