/*
 * Checks how bodies are placed and filed in the grid, how they push a player's circle out, and
 * which of them carry or block at a given height. Most cases build a small world, move one player
 * through `pushShape`, `pushOut` or `stepUp`, and compare the position with one worked out by
 * hand.
 */
import { describe, expect, test } from 'vitest';
import { cellAt, colAdd, colBlockedAt, colRemove, floorAt, pushShape } from './collision';
import { pushOut, stepUp } from './contact';
import { standing, testWorld } from './testWorld';

const PR = 0.35;

test('a turned and scaled box is placed and filed where it reaches', () => {
  // The offset of 1 doubles to 2 and the quarter turn points it along -z, hence 20 - 2 = 18. A
  // length of 0 counts as 1.
  const world = testWorld({
    kinds: { 7: [{ b: [1, 0, 0.5, 0.25], h: 1 }] },
    objects: [['7', 10, 20, { r: Math.PI / 2, s: 2, ln: 0 }]],
  });
  const [shape] = world.colOf.get(1)!.shapes;
  expect(shape).toMatchObject({ hw: 1, hd: 0.5, h: 2, lo: 0 });
  expect(shape.x).toBeCloseTo(10);
  expect(shape.z).toBeCloseTo(18);
  // The reach is 2 + 1.12 m, plus the 3 m margin: about 3.9 to 16.1 in x and 13.9 to 26.1 in z,
  // which touches cells 0 and 1 on both axes.
  for (const [x, z] of [
    [1, 1],
    [17, 17],
    [1, 17],
  ]) {
    expect(cellAt(world, x, z)).toHaveLength(1);
  }
  expect(cellAt(world, 33, 17)).toBeUndefined();
  colRemove(world, 1);
  // Removing twice must be harmless.
  colRemove(world, 1);
  expect(world.colCells.size).toBe(0);
  colAdd(world, { id: 2, k: 7 as unknown as string, x: 0, z: 0 });
  // A name that plain objects inherit must not pass for a kind.
  colAdd(world, { id: 3, k: 'constructor', x: 0, z: 0 });
  expect([...world.colOf.keys()]).toEqual([2]);
});

test('a body that claims to cover the world fills no more cells than a map has', () => {
  const world = testWorld({ kinds: { sea: [{ b: [0, 0, 1e9, 1e9], h: 1 }] }, objects: [['sea', 0, 0]] });
  // The reach is cut to 2000 m; with the margin that makes 252 cells a side, 63,504 in all.
  expect(world.colCells.size).toBeLessThan(70_000);
  expect(cellAt(world, 1900, -1900)).toHaveLength(1);
});

describe('pushes', () => {
  const kinds = { box: [{ b: [0, 0, 1, 0.2], h: 2 }], post: [{ c: [0, 0, 0.5], h: 2 }] };
  test.each([
    ['a quarter-turned box stops at its thin side', 'box', Math.PI / 2, [0.3, 0], [0.2 + PR, 0]],
    ['a centre on a circle goes along +x', 'post', 0, [0, 0], [0.5 + PR, 0]],
    ['a centre inside a box leaves by the nearer side', 'box', 0, [0.9, 0], [1 + PR, 0]],
    ['a corner pushes diagonally', 'box', 0, [1.1, 0.3], [1 + PR / Math.SQRT2, 0.2 + PR / Math.SQRT2]],
    ['outside nothing happens', 'post', 0, [0, 0.9], [0, 0.9]],
  ])('%s', (_, kind, r, [x, z], [toX, toZ]) => {
    const world = testWorld({ kinds, objects: [[kind, 0, 0, { r }]] });
    const p = { x, z };
    // The return value has to tell whether the position changed.
    expect(pushShape(world, p, world.colOf.get(1)!.shapes[0])).toBe(x !== toX || z !== toZ);
    expect(p.x).toBeCloseTo(toX);
    expect(p.z).toBeCloseTo(toZ);
  });

  test('at equal distances a centre leaves a box through its local z side', () => {
    const world = testWorld({ kinds: { cube: [{ b: [0, 0, 1, 1], h: 2 }] }, objects: [['cube', 0, 0]] });
    // Both sides are 0.5 m away, and the tie goes to z.
    const p = standing({ x: 0.5, z: 0.5 });
    pushOut(world, p);
    expect(p).toMatchObject({ x: 0.5, z: 1 + PR });
  });
});

test.each([
  ['a step within tolerance stays under the feet', 0.05, 0, 0.05],
  ['a step of 0.4 m is stepped onto', 0.4, 0.4, 0.4],
  ['two steps at once are taken in a run', 0.5, 0.5, 0.5],
  ['more puts the player before the stair', 0.7, 0, 0],
])('%s', (_, h, y, floor) => {
  const world = testWorld({
    kinds: { stair: [{ b: [0, 0, 0.5, 1], h, st: true }] },
    objects: [['stair', 0, 0]],
  });
  const p = standing({ x: -0.2 });
  stepUp(world, p);
  pushOut(world, p);
  expect(p.y).toBe(y);
  expect(floorAt(world, p)).toBe(floor);
  // The edge lies at -0.5, so a stair that is too high leaves the centre 1 cm before it, not a
  // whole radius.
  expect(p.x).toBe(h > 0.6 ? -0.51 : -0.2);
});

test('storeys: floors above the head and bodies below the feet do not block', () => {
  const world = testWorld({
    kinds: { slab: [{ b: [0, 0, 2, 2], h: 0.3 }], wall: [{ b: [0, 0, 2, 0.1], h: 2.5 }] },
    objects: [
      ['slab', 0, 0, { y: 2.4 }],
      ['wall', 0, 0],
    ],
  });
  expect(colBlockedAt(world, 0, 1, 0)).toBe(false);
  // From 1.5 m up, the head would reach the slab, whose underside is at 2.4.
  expect(colBlockedAt(world, 0, 1, 1.5)).toBe(true);
  expect(colBlockedAt(world, 0, 0, 0)).toBe(true);
  // The feet are on the slab's top at 2.4 + 0.3, above the wall's 2.5.
  expect(colBlockedAt(world, 0, 0, 2.7)).toBe(false);
  expect(floorAt(world, standing({ y: 2.7 }))).toBeCloseTo(2.7);
});

test.each([
  ['the cabin of a parked helicopter', 'heli', undefined, 1, 0.85 + PR],
  ['its narrow tail', 'heli', undefined, -3, 0.3 + PR],
  ['a parked scooter', 'scooter', undefined, 0.5, 0.3 + PR],
  ['a ridden one does not block', 'heli', 5, 1, 0.2],
])('%s', (_, k, d, z, x) => {
  const world = testWorld();
  // The scooter has no boxes of its own and takes the bike's, 0.3 m to each side; a set `d` takes
  // the vehicle out of the check.
  world.vehData = [{ id: 1, k, x: 0, z: 0, yaw: 0, d }];
  const p = standing({ x: 0.2, z });
  pushOut(world, p);
  expect(p.x).toBeCloseTo(x);
});
