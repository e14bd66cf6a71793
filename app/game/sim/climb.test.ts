/*
 * Checks which obstacles can be climbed or vaulted, how long that takes and where the player ends.
 * Full runs go through `stepCommand` until `mq` is empty again; the finer refusals ask
 * `mantleFind` directly, without moving anyone.
 */
import { describe, expect, test } from 'vitest';
import { mantleFind } from './climb';
import { colAdd } from './collision';
import { stepCommand } from './move';
import { command, standing, testWorld } from './testWorld';
import type { Mantle, MoveState, SimWorld } from './types';

/**
 * Expected end points add this as the player's radius, so it has to match the one in the test
 * world.
 */
const PR = 0.35;
const kinds = {
  crate: [{ b: [0, 0, 1, 1], h: 1.2 }],
  tall: [{ b: [0, 0, 1, 1], h: 2.4 }],
  fence: [{ b: [0, 0, 2, 0.1], h: 0.9 }],
  wall: [{ b: [0, 0, 2, 0.1], h: 1.5 }],
  high: [{ b: [0, 0, 2, 0.1], h: 2.2 }],
};

/** Jumps against what stands 1 m ahead along +z, and runs until it is over. */
function jumpAt(world: SimWorld, p: MoveState): { climb: Mantle | null; steps: number } {
  stepCommand(world, p, command({ dz: -1, jump: true }));
  // Copied, because the following steps advance the same record in place.
  const climb = p.mq ? ({ ...p.mq } as Mantle) : null;
  let steps = 1;
  // The bound makes a climb that never ends fail the test instead of hanging it.
  while (p.mq && steps < 300) {
    stepCommand(world, p, command({ dz: 0 }));
    steps++;
  }
  return { climb, steps };
}

test.each([
  ['a wide crate: up, past its edge', 'crate', 1.58, { v: 0, top: 1, h: 1.2 }, 1.06, 0.6 + PR + 0.25, 1.2],
  ['a fence: vaulted', 'fence', 0.7, { v: 1, h: 0.9 }, 0.5, 0.85 + PR + 0.08, 0],
  ['a wall: climbed over', 'wall', 0.7, { v: 0, h: 1.5 }, 1.15, 0.85 + PR + 0.08, 0],
])('%s', (_, kind, z, kindOf, seconds, endZ, endY) => {
  const world = testWorld({ kinds, objects: [[kind, 0, z]] });
  const p = standing();
  const { climb, steps } = jumpAt(world, p);
  expect(climb).toMatchObject(kindOf);
  expect(steps / 60).toBeCloseTo(seconds, 1);
  expect(p.z).toBeCloseTo(endZ, 1);
  expect([p.x, p.y, p.vy]).toEqual([0, endY, 0]);
  expect(p.st).toBeGreaterThan(85);
});

describe('no climb', () => {
  test.each<[string, string, Partial<MoveState>]>([
    ['onto what is too high', 'high', {}],
    ['without the strength for it', 'wall', { st: 12 }],
    ['crouched', 'wall', { cr: true }],
    ['out of reach', 'wall', { z: -1 }],
  ])('%s', (_, kind, state) => {
    const world = testWorld({ kinds, objects: [[kind, 0, 0.7]] });
    const p = standing(state);
    stepCommand(world, p, command({ dz: -1, jump: true, crouch: p.cr }));
    expect(p.mq).toBeNull();
    // Where no climb starts, a standing player still makes a plain jump.
    expect(p.vy > 0).toBe(!p.cr);
  });

  test('of a kind that denies it, or with no room behind', () => {
    const free = testWorld({ kinds, objects: [['wall', 0, 0.7]] });
    expect(mantleFind(free, standing(), 0, 1)).not.toBeNull();
    // Landing must stay 1 m inside the map, so at most at 1 here, but it would be at about 1.28.
    free.MAP_HALF = 2;
    expect(mantleFind(free, standing(), 0, 1)).toBeNull();
    const blocked = testWorld({
      kinds,
      objects: [
        ['wall', 0, 0.7],
        ['high', 0, 1.4],
      ],
    });
    expect(mantleFind(blocked, standing(), 0, 1)).toBeNull();
    const denied = testWorld({ kinds });
    // Has to come before `colAdd`, which stores in the shape whether it can be climbed.
    denied.CLIMB_DENY = new Set(['wall']);
    colAdd(denied, { id: 1, k: 'wall', x: 0, z: 0.7 });
    expect(mantleFind(denied, standing(), 0, 1)).toBeNull();
  });
});

// Height counts from the feet: 2.4 m is only 1.2 m above the crate. The rail is low enough too,
// but going over something requires a start from the ground.
test('from a crate onto a higher one, but over nothing', () => {
  const objects: [string, number, number][] = [
    ['crate', 0, 0],
    ['tall', 0, 2.1],
  ];
  const world = testWorld({ kinds, objects });
  const onCrate = standing({ y: 1.2, z: 0.5 });
  expect(mantleFind(world, onCrate, 0, 1)).toMatchObject({ top: 1, h: 2.4, y0: 1.2 });
  const fence = testWorld({
    kinds: { ...kinds, rail: [{ b: [0, 0, 2, 0.1], h: 2 }] },
    objects: [
      ['crate', 0, 0],
      ['rail', 0, 1.2],
    ],
  });
  expect(mantleFind(fence, onCrate, 0, 1)).toBeNull();
});
