import { describe, expect, test } from 'vitest';
import { stepCommand } from './move';
import { command, standing, testWorld, VEHICLES } from './testWorld';
import type { MoveInput, MoveState, SimWorld, VehicleState } from './types';
import { vehSlow } from './vehicle';

function riding(
  kind: string,
  vehicle: Partial<VehicleState> = {},
  change: Partial<MoveState> = {},
): MoveState {
  return standing({ vh: { kind, v: 0, yaw: 0, ...vehicle }, ...change });
}

function run(world: SimWorld, p: MoveState, input: Partial<MoveInput>, steps = 1): VehicleState {
  for (let i = 0; i < steps; i++) stepCommand(world, p, command(input));
  return p.vh!;
}

function garage(): SimWorld {
  const kinds = { house: [{ b: [0, 0, 3, 3], h: 8 }] };
  const world = testWorld({ kinds, objects: [['house', 0, 40]] });
  world.VEH = structuredClone(VEHICLES);
  return world;
}

describe('built-in bike', () => {
  const world = testWorld();
  test.each<[string, Partial<VehicleState>, Partial<MoveInput>, Partial<VehicleState>]>([
    ['full throttle from a standstill', {}, { dz: -1 }, { v: 0.2 }],
    ['no turning at a standstill', {}, { dx: 1 }, { yaw: 0 }],
    ['throttle against the motion brakes', { v: -3 }, { dz: -1 }, { v: -2.6 }],
    ['an empty tank does not accelerate', { v: 5, fuel: 0 }, { dz: -1 }, { v: 5 - 4 / 60 }],
    ['but brakes', { v: 5, fuel: 0 }, { dz: 1 }, { v: 4.6 }],
    ['and does not reverse', { fuel: 0 }, { dz: 1 }, { v: 0 }],
  ])('%s', (_, vehicle, input, expected) => {
    const h = run(world, riding('bike', vehicle), input);
    for (const [field, value] of Object.entries(expected)) {
      expect(h[field as 'v']).toBeCloseTo(value as number, 10);
    }
  });
});

test.each([
  [100, 1],
  [20, 1],
  [10, 0.725],
  [0, 0.45],
  [-5, 0.45],
  [null, 1],
])('with %s of 100 hit points the speed factor is %s', (hp, factor) => {
  const entry = { ...VEHICLES.bike, hp: 100, slowAt: 0.2, slowMin: 0.45 };
  expect(vehSlow({ kind: 'bike', v: 0, yaw: 0, hp }, entry)).toBeCloseTo(factor);
});

test.each(['bike', 'heli'])('a wreck (%s) that may not move stands still and keeps its place', (kind) => {
  const world = garage();
  world.VEH![kind].slowMin = 0;
  const p = riding(kind, { hp: 0, v: 8, sl: 1 }, { y: 0 });
  run(world, p, { dz: -1, dx: 1, jump: kind === 'heli' }, 120);
  expect([p.vh!.v, Number.isFinite(p.x), Number.isFinite(p.vh!.yaw)]).toEqual([0, true, true]);
  expect(run(world, p, { dz: 1, dx: 1 }, 20).v).toBeCloseTo(0, 10);
});

test('steering turns right, and left in reverse; the handbrake lets the rear slide', () => {
  const world = garage();
  expect(run(world, riding('bike', { v: 8 }), { dx: 1 }, 10).yaw).toBeLessThan(-0.1);
  expect(run(world, riding('bike', { v: -4 }), { dx: 1 }, 10).yaw).toBeGreaterThan(0.1);
  const gripping = run(world, riding('bike', { v: 14 }), { dx: 1, dz: -1 }, 20);
  const sliding = run(world, riding('bike', { v: 14 }), { dx: 1, dz: -1, jump: true }, 20);
  expect(Math.abs(sliding.sl!)).toBeGreaterThan(2 * Math.abs(gripping.sl!));
});

test('rain lengthens the way to speed and lets the bike drift', () => {
  const world = garage();
  const dry = run(world, riding('bike', { sl: 2 }), { dz: -1 });
  world.wxGripNow = () => 0.5;
  const wet = run(world, riding('bike', { sl: 2 }), { dz: -1 });
  expect(wet.v / dry.v).toBeCloseTo(0.75);
  expect(Math.log(wet.sl! / 2) / Math.log(dry.sl! / 2)).toBeCloseTo(0.5);
});

test('walls stop a fast bike, the map edge holds it, and driving burns fuel', () => {
  const world = garage();
  const p = riding('bike', { v: 24, fuel: 5 }, { z: 20 });
  run(world, p, { dz: -1 }, 120);
  expect(p.z).toBeLessThan(37 - 0.3);
  expect(p.vh!.v).toBeLessThan(3);
  expect(p.vh!.fuel).toBeLessThan(5);
  const away = riding('bike', { v: 24, yaw: Math.PI / 2 }, { x: 290 });
  run(world, away, { dz: -1 }, 120);
  expect(away.x).toBe(300);
});

describe('helicopter', () => {
  test('lifts off before it flies, and stops at its ceiling', () => {
    const world = garage();
    world.VEH!.heli.air = 1;
    const p = riding('heli', { fuel: 50 });
    expect(run(world, p, { dz: -1, sx: 1, dx: 1 }, 60)).toMatchObject({ v: 0, sl: 0, fuel: 50 });
    expect(p.vh!.yaw).not.toBe(0);
    run(world, p, { jump: true }, 60 * 60);
    expect([p.y, p.vh!.cv]).toEqual([VEHICLES.heli.ceil, 0]);
    expect(p.vh!.fuel).toBeLessThan(50);
  });

  test.each([
    ['below its clearance height a wall stops it', 1, false],
    ['above it flies over', 20, true],
  ])('%s', (_, y, passes) => {
    const world = garage();
    const p = riding('heli', { v: 20 }, { y, z: 10 });
    run(world, p, { dz: -1 }, 240);
    expect(p.z > 50).toBe(passes);
  });

  test('sinks with an empty tank and rests on the roof below', () => {
    const world = garage();
    const p = riding('heli', { fuel: 0 }, { y: 12, z: 40 });
    run(world, p, { jump: true, dz: -1 }, 600);
    expect(p).toMatchObject({ y: 8, z: 40, vy: 0 });
    expect(p.vh!.cv).toBe(0);
  });
});

test('a passenger is not stepped', () => {
  const p = riding('heli', { pass: true, dr: 4 }, { y: 9 });
  const before = structuredClone(p);
  run(garage(), p, { dz: -1, jump: true }, 10);
  expect(p).toEqual(before);
});
