import { Matrix4, Mesh, MeshBasicMaterial, PlaneGeometry } from 'three';
import { expect, test } from 'vitest';
import { type WallRecord, WallTable } from '../graffitiWorldData';
import { limitMove } from './wallDistance';

/** 4 m wide and 3 m high, at z = 0, facing +z. */
const FRONT: WallRecord = {
  ...{ x: 0, z: 0, y0: 0, nx: 0, nz: 1, tx: 1, tz: 0, widthM: 4, heightM: 3, vSign: 1 },
};
/** Meets it at its left end, facing +x. */
const SIDE: WallRecord = { ...FRONT, x: -2, z: 2, nx: 1, nz: 0, tx: 0, tz: -1 };
const HEAD = 1.6;

function walk(walls: WallRecord[], x: number, z: number, dx: number, dz: number, minDist = 1) {
  const table = new WallTable();
  walls.forEach((wall, id) => {
    table.set(id, wall);
  });
  return limitMove(table, [], x, HEAD, z, dx, dz, 0.1, minDist);
}

test.each<[string, ReturnType<typeof walk>, [number, number] | null]>([
  ['far from the wall', walk([FRONT], 0, 1.2, 0, -1), null],
  ['straight at it', walk([FRONT], 0, 1.05, 0, -1), [0, 0]],
  ['at an angle', walk([FRONT], 0, 1.05, 1, -1), [1, 0]],
  ['away from it', walk([FRONT], 0, 1.05, 0, 1), null],
  ['behind it', walk([FRONT], 0, -0.5, 0, 1), null],
  ['past its end', walk([FRONT], 2.1, 0.5, 0, -1), null],
  ['over a kerb', walk([{ ...FRONT, heightM: 0.3 }], 0, 1.05, 0, -1), null],
  ['into a corner', walk([FRONT, SIDE], -1, 1, -1, -1), [0, 0]],
  ['with the distance switched off', walk([FRONT], 0, 0.1, 0, -1, 0), null],
])('walking %s', (_, way, expected) => {
  expect(way).toEqual(expected?.map((part) => expect.closeTo(part)) ?? null);
});

test('a door that no wall record knows is found by its geometry, from either side', () => {
  const door = new Mesh(new PlaneGeometry(1, 2), new MeshBasicMaterial({ side: 2 }));
  door.position.y = 1;
  door.updateMatrixWorld();
  const at = (z: number, dx: number) =>
    limitMove(new WallTable(), [door], 0, HEAD, z, dx, -Math.sign(z), 0.1, 0.8);
  expect(at(0.85, 0)).toEqual([0, 0]);
  expect(at(-0.85, 0)).toEqual([0, 0]);
  expect(at(0.85, 0.2)).toEqual([1, 0].map((part) => expect.closeTo(part)));
  expect(at(1.5, 0)).toBeNull();
});

test('along a slanting wall of a stretched object one walks beside it, not into it', () => {
  const wall = new Mesh(new PlaneGeometry(1, 4), new MeshBasicMaterial({ side: 2 }));
  // At 45 degrees, until the object was made four times as long: 1 m deep on 4 m.
  wall.matrixWorld.makeScale(4, 1, 1).multiply(new Matrix4().makeRotationY(Math.PI / 4));
  const way = limitMove(new WallTable(), [wall], 0, HEAD, 0.85, 0, -1, 0.1, 0.8);
  expect(way?.[0]).toBeCloseTo(4 * -way![1]);
});

test('the grid finds every wall within reach, once, and forgets those that are gone', () => {
  const table = new WallTable();
  const long = { ...FRONT, x: 30, widthM: 60 };
  table.set(1, long);
  table.set(2, { ...FRONT, x: 500 });
  for (const x of [0, 15, 31, 59.9]) expect(table.near(x, 1, 2, [])).toEqual([long]);
  table.set(1, { ...FRONT, x: 200 });
  expect(table.near(31, 1, 2, [])).toEqual([]);
  table.delete(1);
  expect([table.near(200, 1, 2, []), table.size]).toEqual([[], 1]);
});
