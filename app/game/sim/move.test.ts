import { describe, expect, test } from 'vitest';
import { stepCommand } from './move';
import { command, standing, testWorld } from './testWorld';
import type { MoveInput, MoveState, SimWorld } from './types';

const FORWARD = { dz: -1 };

function run(world: SimWorld, p: MoveState, input: Partial<MoveInput>, steps = 60): MoveState {
  for (let i = 0; i < steps; i++) stepCommand(world, p, command(input));
  return p;
}

describe('pace, in metres a second', () => {
  test.each([
    ['walking', FORWARD, 4],
    ['diagonally no faster', { dx: 1, dz: -1 }, 4],
    ['half an input, half the speed', { dz: -0.5 }, 2],
    ['sprinting', { ...FORWARD, sprint: true }, 6.8],
    ['crouched, not sprinting', { ...FORWARD, sprint: true, crouch: true }, 2],
    ['backwards, not sprinting', { dz: 1, sprint: true }, 2.8],
  ])('%s', (_, input, speed) => {
    const p = run(testWorld(), standing(), input);
    expect(Math.hypot(p.x, p.z)).toBeCloseTo(speed);
  });
});

test('forward goes along the aim, right to the right of it', () => {
  const aim = 0.5;
  const ahead = run(testWorld(), standing(), { ...FORWARD, aim });
  expect(ahead.x).toBeCloseTo(4 * Math.sin(aim));
  const right = run(testWorld(), standing(), { dx: 1, aim });
  expect(right.z).toBeCloseTo(4 * Math.sin(aim));
});

test('out of breath: no sprint until rested, but a jump still works', () => {
  const world = testWorld();
  const p = run(world, standing({ st: 0.2 }), { ...FORWARD, sprint: true }, 2);
  expect(p.tired).toBe(true);
  run(world, p, { ...FORWARD, sprint: true }, 60);
  expect(p.st).toBeGreaterThan(10);
  expect(p.tired).toBe(true);
  run(world, p, { jump: true }, 1);
  expect(p.vy).toBeGreaterThan(4);
  run(world, p, {}, 120);
  expect(p.tired).toBe(false);
});

test('holding jump jumps again after the landing; crouching waits for it', () => {
  const world = testWorld();
  const p = run(world, standing(), { jump: true }, 1);
  let landings = 0;
  for (let i = 0; i < 100; i++) {
    run(world, p, { jump: true, crouch: false }, 1);
    if (p.y === 0) landings++;
  }
  expect(landings).toBe(2);
  run(world, p, { jump: true }, 5);
  while (p.y > 0) {
    run(world, p, { crouch: true }, 1);
    expect(p.cr).toBe(false);
  }
  expect(run(world, p, { crouch: true }, 1).cr).toBe(true);
});

test('the hideout has walls and no jumping', () => {
  const p = run(testWorld(), standing({ x: 513, z: 5 }), { dx: 1, jump: true }, 60);
  expect(p).toMatchObject({ x: 512.3, y: 0, st: 100 });
});

describe('slopes', () => {
  const world = testWorld({ terrain: [[1, 'ter_cliff', 0, 0, 0, 1, 10]] });

  test('a cliff is not climbed, but slid along', () => {
    const p = run(world, standing({ x: 0, z: 10.5 }), { dz: 1, dx: 1 }, 60);
    expect(p.z).toBeGreaterThan(8.5);
    expect(p.x).toBeLessThan(-1);
  });

  test('walking off it falls from its height', () => {
    const p = standing({ z: 4 });
    let highest = 0;
    for (let i = 0; i < 60; i++) {
      run(world, p, FORWARD, 1);
      highest = Math.max(highest, p.y);
    }
    expect(highest).toBeGreaterThan(1);
    expect(run(world, p, {}, 120).y).toBe(0);
  });
});

test('stairs are walked up and down without leaving the floor', () => {
  const steps = [0.3, 0.6, 0.9].map((h, i) => ({ b: [i * 0.5, 0, 0.25, 1], h, st: true }));
  const world = testWorld({ kinds: { stair: steps }, objects: [['stair', 0, 0]] });
  const p = standing({ x: -1 });
  const heights = new Set<number>();
  for (let i = 0; i < 80; i++) {
    run(world, p, { dx: i < 33 ? -1 : 1 }, 1);
    heights.add(p.y);
  }
  expect([...heights]).toEqual([0, 0.3, 0.6, 0.9]);
  expect(p.y).toBe(0);
});
