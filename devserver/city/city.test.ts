import { describe, expect, test } from 'vitest';
import type { PlacedObject } from '../../app/game/sim/types';
import { solidWorld, walk } from '../colliders/testWalk';
import { house } from './houses';
import { cityObjects } from './index';
import { createArea } from './site';

describe('a house', () => {
  const objects: PlacedObject[] = [];
  house(createArea(objects, 1), { width: 12, storeys: 2, wall: 'brick' });
  const world = solidWorld(objects);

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

test('every object has an id and a place of its own, and there is a place to start', () => {
  const objects = cityObjects();
  expect(new Set(objects.map(({ id }) => id)).size).toBe(objects.length);
  const places = objects.map(({ k, x, z, y, r }) => [k, x, z, y, r].join());
  expect(places.filter((place, i) => places.indexOf(place) !== i)).toEqual([]);
  expect(objects.filter(({ k }) => k === 'spawn_pt')).not.toHaveLength(0);
});
