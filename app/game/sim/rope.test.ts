import { describe, expect, test } from 'vitest';
import { stepCommand } from './move';
import { setRopeFromInv } from './rope';
import { command, standing, testWorld } from './testWorld';
import type { MoveInput, MoveState, RopeHang, SimWorld } from './types';

/** A single piece may come without its count. */
const GEAR = [
  { code: 'harness', slot: 'harness' },
  { code: 'climb_rope', slot: null },
];

function yard(h: number): SimWorld {
  const kinds = { house: [{ b: [0, 0, 3, 3], h }] };
  const objects: [string, number, number][] = [
    ['house', 0, 4],
    ['house', 6, 4],
  ];
  const world = testWorld({ kinds, objects });
  setRopeFromInv(world, GEAR);
  return world;
}

function run(world: SimWorld, p: MoveState, input: Partial<MoveInput>, steps = 1): MoveState {
  for (let i = 0; i < steps; i++) stepCommand(world, p, command(input));
  return p;
}

describe('roping up', () => {
  test.each([
    ['a wall of 2.1 m offers nothing', 2.1, {}, false],
    ['one of 2.2 m does', 2.2, {}, true],
    ['not crouched', 4, { crouch: true }, false],
  ])('%s', (_, h, input, hangs) => {
    expect(run(yard(h), standing(), { rope: true, ...input }).mq?.rp === 1).toBe(hangs);
  });

  test('hangs square to the wall at the wished distance', () => {
    const p = run(yard(4), standing(), { rope: true, rd: 0.8, aim: 0.5 });
    const hang = p.mq as RopeHang;
    expect(p.z).toBeCloseTo(0.2);
    expect([hang.dx, hang.dz, hang.H, hang.hz]).toEqual([
      expect.closeTo(0),
      expect.closeTo(1),
      4,
      expect.closeTo(1),
    ]);
  });

  test.each([
    ['without a harness', [GEAR[1]]],
    ['without a rope in the backpack', [GEAR[0], { ...GEAR[1], slot: 'hand' }]],
    ['with no inventory at all', null],
  ])('not %s', (_, items) => {
    const world = yard(4);
    setRopeFromInv(world, items);
    expect(run(world, standing(), { rope: true }).mq).toBeNull();
  });
});

test('up the wall, sideways over a joint, onto the roof, and down again over the edge', () => {
  const world = yard(4);
  const p = run(world, standing({ x: 2 }), { rope: true });
  run(world, p, { dz: -1 }, 60);
  expect(p.y).toBeCloseTo(2.4);
  run(world, p, { dx: -1 }, 120);
  expect(p.x).toBeCloseTo(2 + 2.8);
  run(world, p, { dz: -1 }, 60);
  expect([p.y, p.mq?.rp]).toEqual([4, 1]);
  run(world, p, { jump: true });
  expect(p).toMatchObject({ y: 4, mq: null });
  expect(p.z).toBeCloseTo(1.45);

  run(world, p, { rope: true, aim: Math.PI });
  const hang = p.mq as RopeHang;
  expect([p.z, hang.dz, hang.H]).toEqual([expect.closeTo(0.55), expect.closeTo(1), 4]);
  run(world, p, { dz: 1 }, 10);
  run(world, p, { dz: 1, jump: true }, 30);
  expect([p.y, p.mq?.rp]).toEqual([expect.closeTo(2.4), 1]);
  run(world, p, { dz: 1 }, 70);
  run(world, p, { jump: true });
  expect(p).toMatchObject({ y: 0, mq: null });
});

test('sideways ends where the wall does', () => {
  const world = yard(4);
  const p = run(world, standing({ x: -2 }), { rope: true });
  run(world, p, { dx: 1 }, 300);
  expect(p.x).toBeGreaterThan(-3.6);
  expect(p.x).toBeLessThan(-2.9);
});
