/*
 * Walks, climbs, jumps and flies through the finished city to prove that nobody gets stuck in it
 * or is pushed through its walls. The objects are generated once and turned into one solid world,
 * which nearly all tests share; the house of three storeys gets a world of its own. Movement runs
 * step by step through the game's own stepCommand, which changes the state it is given, so tests
 * copy a state they still need. Most tests collect the cases that fail and expect an empty list,
 * so that a failure shows where it happened.
 */
import { describe, expect, test } from 'vitest';
import { CATALOG_BY_KIND } from '../../app/game/catalog/registry';
import { npcWalled } from '../../app/game/items/lineOfSight';
import { colBlockedAt, floorUnder } from '../../app/game/sim/collision';
import { stepCommand } from '../../app/game/sim/move';
import { mulberry32 } from '../../app/game/sim/random';
import { command, standing } from '../../app/game/sim/testWorld';
import type { MoveState, PlacedObject, VehicleState } from '../../app/game/sim/types';
import { isFurniture } from '../colliders/rules';
import { solidWorld, walk } from '../colliders/testWalk';
import { VEHICLES } from '../vehicleValues';
import { house } from './houses';
import { cityObjects } from './index';
import { createArea } from './site';

const objects = cityObjects();
const city = solidWorld(objects);
// The helicopter and rope tests move through this same world, so it is given vehicle values and a
// rope.
Object.assign(city, { VEH: VEHICLES, ropeHave: true, ropeCount: 1 });

/** Open doorways: their middle, and how far before and behind them somebody stands, in the model's frame. */
const DOORWAYS: Record<string, [x: number, outside: number, inside: number]> = {
  ...{ wall_brick_door: [0, 1.3, -1], wall_plaster_door: [0, 1.3, -1], wall_int_door: [0, 0.8, -0.8] },
  ...{ wall_plaster_shopdoor: [1.1, 1.3, -1.2], pb_seg3_door: [0, 1.5, -1.2], pb_seg5_door: [0, 1.5, -1.2] },
  ...{ gs_shop: [0, 5, 1], bk_building: [0, 8, 2], bk_building_s: [0, 6, 1], hall_20x12: [0, 9, 2] },
  ...{ cabin: [0, 5, 0], barn: [0, 7, 1], warehouse: [0, 7, 1], garage: [0, 5, 0] },
};

/** A point of an object's frame in the world. */
function pointOf({ x, z, r = 0, ln = 1 }: PlacedObject, dx: number, dz: number): [number, number] {
  // Only dx is stretched by ln, as pieces grow along their width. With r = π / 2 a point 1.3 m in
  // front of a door lies at x + 1.3.
  const [cos, sin] = [Math.cos(r), Math.sin(r)];
  return [x + dx * ln * cos + dz * sin, z - dx * ln * sin + dz * cos];
}

test('every door lets people in and out, whatever stands behind it', () => {
  // Doorways in outer walls are tried on the ground only, inner doors in every storey.
  const doors = objects.filter(({ k, y }) => DOORWAYS[k] && (!y || k === 'wall_int_door'));
  const shut = doors.filter((door) => {
    const [x, outside, inside] = DOORWAYS[door.k];
    const [from, to] = [pointOf(door, x, outside), pointOf(door, x, inside)];
    const missed = ([px, pz]: [number, number], at: MoveState) => Math.hypot(at.x - px, at.z - pz) > 0.4;
    // Upstairs the walk starts 0.1 m above the door's own height; on the ground the value stays as
    // it is.
    const y = door.y && door.y + 0.1;
    return missed(to, walk(city, [...from, y], to)) || missed(from, walk(city, [...to, y], from));
  });
  // An empty list of doors would pass the next check, so the number is checked too.
  expect(doors.length).toBeGreaterThan(300);
  expect(shut).toEqual([]);
});

test('every stair on the ground leads to the floor above', () => {
  const stairs = objects.filter(({ k, y }) => k === 'stairs_narrow' && !y);
  const up = stairs.map((stair) => walk(city, pointOf(stair, -2.4, 0), pointOf(stair, 1.8, 0)).y);
  // The minimum of an empty list is Infinity and would pass below; this count rules that out.
  expect(stairs.length).toBeGreaterThan(40);
  expect(Math.min(...up)).toBeGreaterThan(3);
});

/** Whether somebody at rest gets away from where he is, in any direction. */
function getsAway(at: MoveState): boolean {
  return Array.from({ length: 16 }, (_, i) => (i / 16) * 2 * Math.PI).some((aim) => {
    // Each direction starts from a fresh copy, so one try can't help the next. The first 31 steps
    // are plain walking, the other 29 also jump.
    const p = { ...at, st: 100 };
    for (let i = 0; i < 60; i++) stepCommand(city, p, command({ dz: -1, aim, jump: i > 30 }));
    return Math.hypot(p.x - at.x, p.z - at.z) > 0.8;
  });
}

test('whoever comes to rest can jump and walk on, in every storey', () => {
  // A fixed seed makes each run take the same walks, so a failure can be repeated.
  const random = mulberry32(1);
  const caught: MoveState[] = [];
  let upstairs = 0;
  for (const stair of objects.filter(({ k }) => k === 'stairs_narrow')) {
    const [x, z] = pointOf(stair, -2.4, 0);
    const p = standing({ x, z, y: stair.y });
    // Each leg goes on from where the last one ended: 40 steps in a random direction, then 90
    // without input to come to rest.
    for (let leg = 0; leg < 20; leg++) {
      const aim = random() * 2 * Math.PI;
      const jump = random() < 0.3;
      for (let i = 0; i < 40; i++) stepCommand(city, p, command({ dz: -1, aim, jump }));
      for (let i = 0; i < 90; i++) stepCommand(city, p, command());
      if (p.y > 3) upstairs++;
      // Copied before the jump, since the next step changes p and getsAway has to start from the
      // place of rest.
      const rest = { ...p };
      stepCommand(city, p, command({ jump: true }));
      if (p.vy <= 0 || !getsAway(rest)) caught.push(rest);
    }
  }
  // Proves that the random walks do get to upper storeys and don't test the street alone.
  expect(upstairs).toBeGreaterThan(100);
  expect(caught).toEqual([]);
});

/** Whether somebody who runs and jumps for 0.75 s is pushed through a wall. */
function jumpsThroughWall(start: MoveState, aim: number): boolean {
  const p = { ...start };
  return Array.from({ length: 45 }).some(() => {
    const before = { ...p };
    stepCommand(city, p, command({ dz: -1, aim, jump: true, sprint: true }));
    // At 60 steps a second, 0.45 m in one step would be 27 m/s, far more than running: such a leap
    // is a push out of a body. It counts only if a wall lies between the two places.
    return Math.hypot(p.x - before.x, p.z - before.z) > 0.45 && npcWalled(city, before, p.x, p.z, 0);
  });
}

test('nobody upstairs jumps over furniture, to be pushed through the wall behind it', () => {
  const starts = objects
    .filter(({ k, y = 0 }) => y > 3 && !k.startsWith('wall_') && isFurniture(CATALOG_BY_KIND.get(k)!))
    .flatMap((piece) =>
      [-0.6, 0, 0.6].map((aside) => {
        const [x, z] = pointOf(piece, aside, 1.6);
        // Looks for the floor from just above the foot of the piece. Starts that find it lower
        // than the piece, or are blocked, are dropped below.
        return { piece, p: standing({ x, z, y: floorUnder(city, x, z, piece.y! + 0.1) }) };
      }),
    )
    .filter(({ piece, p }) => p.y > piece.y! - 0.1 && !colBlockedAt(city, p.x, p.z, p.y));
  expect(starts.length).toBeGreaterThan(1000);
  expect(
    starts.filter(({ piece, p }) => jumpsThroughWall(p, Math.atan2(piece.x - p.x, piece.z - p.z))),
  ).toEqual([]);
});

test('nobody jumps from a stair under the ceiling beside it, to be pushed through a wall', () => {
  const steps = objects
    .filter(({ k }) => k === 'stairs_narrow')
    .flatMap((stair) =>
      [-1.35, -1.05, -0.75].map((along) => {
        const [x, z] = pointOf(stair, along, 0);
        // Searching from 1 m above the foot of the stair finds the step at this point instead of
        // the floor beneath it.
        return standing({ x, z, y: floorUnder(city, x, z, (stair.y ?? 0) + 1) });
      }),
    );
  const ways = Array.from({ length: 16 }, (_, i) => (i / 16) * 2 * Math.PI);
  expect(steps.filter((p) => ways.some((aim) => jumpsThroughWall(p, aim)))).toEqual([]);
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
  // Starts again from the street and goes on to the second stair, so both flights are climbed in
  // one walk.
  const top = walk(world, ...first, [3, -1], [-0.55, -1], [-0.55, 3.4], [1, 3.4], [1, -1]);
  expect(top.y).toBeGreaterThan(6);
  // Beside the door the front wall has to hold: the same way in at x = -4 must end before z = 4.
  expect(walk(world, [-4, 8], [-4, 2]).z).toBeGreaterThan(4);
});

describe.each([
  ...['roof_gc_8x8', 'roof_gc_8x8_s', 'roof_gc_12x8', 'roof_gc_12x8_s'],
  ...['roof_flat', 'roof_flat_12x8', 'pb_roof_4x12', 'pb_roof_end'],
])('%s', (kind) => {
  // The viaduct is made of the same pieces, but longer ones.
  const roofs = objects.filter(({ k, y = 0, ln = 1, s }) => k === kind && y > 2 && ln < 4 && !s).slice(0, 10);
  // Half the width and half the depth: shares of them stay on the roof, and hd + 0.9 is a point in
  // front of its edge.
  const [, , hw, hd] = CATALOG_BY_KIND.get(kind)!.foot!;

  test('carries a helicopter, wherever it lands', () => {
    const landed = roofs.flatMap((roof) =>
      [-0.8, -0.3, 0.2, 0.7].map((share, i) => {
        const [x, z] = pointOf(roof, share * hw, share * hd);
        const vh: VehicleState = { kind: 'heli', v: 0, yaw: 0 };
        // Slightly different heights make the helicopters meet the roof at different points of a
        // step.
        const p = standing({ x, z, y: roof.y! + 4 + i * 0.03, vh });
        for (let t = 0; t < 180; t++) stepCommand(city, p, command({ crouch: true }));
        return p.y - roof.y!;
      }),
    );
    expect(Math.min(...landed)).toBeGreaterThan(0.1);
  });

  test('is climbed onto by rope, from the street and from its own edge', () => {
    const failed: MoveState[] = [];
    let hangs = 0;
    for (const roof of roofs) {
      for (const aside of [-0.8, -0.3, 0.4, 0.7]) {
        const [x, z] = pointOf(roof, aside * hw, hd + 0.9);
        const aim = (roof.r ?? 0) + Math.PI;
        const p = standing({ x, z });
        stepCommand(city, p, command({ aim, rope: true }));
        // Where the rope finds no hold from the street, the place is skipped and doesn't count as
        // a failure.
        if (!p.mq) continue;
        hangs++;
        // From storey to storey the rope finds its hold a little aside.
        for (let i = 0; i < 1200 && p.mq; i++) {
          const atRoof = p.y >= roof.y! - 0.01;
          // Climbs until 0.01 m below the roof, then jumps off. On the way, 9 of every 200 steps
          // also go sideways.
          stepCommand(city, p, command({ aim, dz: -1, dx: !atRoof && i % 200 > 190 ? 1 : 0, jump: atRoof }));
        }
        const up = p.y;
        // Turned round on the roof, the rope now has to take hold at its edge. 20 steps one way,
        // 40 back and a jump must end at exactly the height reached before.
        stepCommand(city, p, command({ aim: aim + Math.PI, rope: true }));
        const isOver = p.mq !== null;
        for (let i = 0; i < 60; i++) stepCommand(city, p, command({ dz: i < 20 ? 1 : -1 }));
        stepCommand(city, p, command({ jump: true }));
        if (up < roof.y! || !isOver || p.mq || p.y !== up) failed.push(p);
      }
    }
    // Fails if no roof of this kind was found or no rope held, as the list of failures would then
    // be empty for want of tries.
    expect(hangs).toBeGreaterThan(0);
    expect(failed).toEqual([]);
  });
});

test.each([
  ['bk_building', 4.5],
  ['bk_building_s', 3.85],
  ['warehouse', 4.8],
  ['garage', 3],
])('the flat roof of %s carries a helicopter, and whoever gets off finds down', (kind, height) => {
  const house = objects.find(({ k }) => k === kind)!;
  for (const [dx, dz] of [
    [0, 0],
    [2, 1.5],
    [-2, -1.5],
  ]) {
    const [x, z] = pointOf(house, dx, dz);
    const p = standing({ x, z, y: height + 3, vh: { kind: 'heli', v: 0, yaw: 0 } });
    for (let t = 0; t < 180; t++) stepCommand(city, p, command({ crouch: true }));
    expect(p.y).toBeCloseTo(height, 1);
    p.vh = null;
    // Four seconds of walking straight on must lead over the edge and down to the street.
    for (let t = 0; t < 240; t++) stepCommand(city, p, command({ dz: -1 }));
    expect(p.y).toBeLessThan(0.5);
  }
});

test('no body stands so high that a helicopter flies through it', () => {
  const heights = [...city.colOf.values()].flatMap(({ shapes }) => shapes.map(({ h }) => h));
  // Takes the tallest shape in the whole city, so a single model that is too high fails here.
  expect(Math.max(...heights)).toBeLessThan(VEHICLES.heli.clear!);
});

test('the vault of the bank is open', () => {
  const bank = objects.find(({ k }) => k === 'bk_building')!;
  const inside = pointOf(bank, 0, -2.5);
  // The way leads through the hall and the vault door at -1.5 to a point 1 m behind it.
  const { x, z } = walk(city, pointOf(bank, 0, 9), inside);
  expect(Math.hypot(x - inside[0], z - inside[1])).toBeLessThan(0.4);
});

test('every object has an id and a place of its own, and there is a place to start', () => {
  expect(new Set(objects.map(({ id }) => id)).size).toBe(objects.length);
  // Kind and turn belong to the key: different pieces may share a point, but the same piece may
  // not lie there twice in the same way.
  const places = objects.map(({ k, x, z, y, r }) => [k, x, z, y, r].join());
  expect(places.filter((place, i) => places.indexOf(place) !== i)).toEqual([]);
  expect(objects.filter(({ k }) => k === 'spawn_pt')).not.toHaveLength(0);
});
