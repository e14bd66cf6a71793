/*
 * Checks the height field against numbers worked out by hand from the shape formulas. Rows pass
 * through `loadTerrain` into a new terrain, so message reading, limits and filing are exercised
 * together with the heights. No terrain is shared between tests, as pieces and the remembered cell
 * are state of the instance.
 */
import { describe, expect, test } from 'vitest';
import { createTerrain, loadTerrain, type TerrainRow } from './terrain';

function terrainOf(...rows: TerrainRow[]) {
  const terrain = createTerrain();
  loadTerrain(terrain, { list: rows });
  return terrain;
}

test('without pieces the ground is flat', () => {
  const terrain = createTerrain();
  expect([terrain.raw(5, 5), terrain.height(5.5, 5), terrain.any(-1e3, -1e3, 1e3, 1e3)]).toEqual([
    0,
    0,
    false,
  ]);
  // The nines stand for a reused buffer: `grid` has to zero it even where no cell holds terrain.
  expect(terrain.grid(0, 0, 2, [9, 9, 9, 9])).toEqual([0, 0, 0, 0]);
});

describe('heights', () => {
  const hill: TerrainRow = [1, 'ter_hill', 0, 0, 0, 1, 4];
  const pit: TerrainRow = [2, 'ter_pit', 0, 0, 0, 1, 0];
  const ramp: TerrainRow = [3, 'ter_ramp', 0, 0, 0, 1, 5];
  // A hill of R 10 has half axes of 11.5 and 8.5 m, so 5.75 m along x is d = 0.5 and gives 4 * 0.5
  // = 2. The pit's height 0 means the default 2, yet -2 comes out as -1, since `heightIn` never
  // goes below `OFF_RAMP`.
  test.each<[string, TerrainRow[], number, number, number]>([
    ['a hill at its top', [hill], 0, 0, 4],
    ['a hill halfway along its long axis', [hill], 5.75, 0, 2],
    ['a hill at its border', [hill], 0, 8.5, 0],
    ['two hills add up', [hill, [9, 'ter_hill', 0, 0, 0, 1, 2]], 0, 0, 6],
    ['a pit is cut at one metre', [pit], 0, 0, -1],
    ['a ramp rises to its far end', [ramp], 3, 0, 3.75],
    ['a ramp lies over the hill where it is higher', [hill, ramp], 5.9, 0, (5 * 11.9) / 12],
    ['beside the ramp the hill counts', [hill, ramp], 0, 4.25, 2],
    ['a cliff is flat on top', [[4, 'ter_cliff', 0, 0, Math.PI / 2, 1, 6]], 4.9, 7.9, 6],
    ['a mountain at its top', [[5, 'ter_mountain', 0, 0, 0, 1, 10]], 0, 0, 10],
  ])('%s', (_, rows, x, z, height) => {
    expect(terrainOf(...rows).raw(x, z)).toBeCloseTo(height);
  });
});

test('the ground mesh runs straight between whole metres, over the diagonal', () => {
  const terrain = terrainOf([1, 'ter_hill', 3, 3, 0.4, 1, 8], [2, 'ter_ramp', -30, 30, 1, 1, 5]);
  expect(terrain.height(2, 5)).toBe(terrain.raw(2, 5));
  // On the diagonal the weight of corner (0, 0) is zero; beyond it, as in the next case, (1, 1)
  // takes its place.
  expect(terrain.height(0.5, 0.5)).toBeCloseTo((terrain.raw(1, 0) + terrain.raw(0, 1)) / 2);
  expect(terrain.height(0.75, 0.5)).toBeCloseTo(
    0.5 * terrain.raw(1, 0) + 0.25 * terrain.raw(0, 1) + 0.25 * terrain.raw(1, 1),
  );
  // From (-35, -20), 70 m span several cells on both axes, negative ones included, so a wrong
  // offset at a cell border would show.
  const size = 70;
  const raster = terrain.grid(-35, -20, size, new Float64Array(size * size));
  for (let i = 0; i < raster.length; i += 37) {
    expect(raster[i]).toBe(terrain.raw(-35 + (i % size), -20 + Math.floor(i / size)));
  }
});

// Zero and text fall back to the default, 13 is clamped to 12, 2.25 is rounded to tenths, and a
// kind without a definition gives 0.
test.each([
  ['ter_hill', 0, 2.5],
  ['ter_hill', 'x', 2.5],
  ['ter_hill', 13, 12],
  ['ter_hill', 2.25, 2.3],
  ['crate', 3, 0],
])('valid height of %s %s', (kind, height, valid) => {
  expect(createTerrain().fixH(kind, height)).toBe(valid);
});

test('a piece off every map or of absurd size is left out', () => {
  const places = [1e308, -1e308, 1e6] as const;
  const rows = places.map((x, id): TerrainRow => [id, 'ter_hill', x, 0, 0, 1, 4]);
  const sizes = [31, 1e12].map((scale, i): TerrainRow => [9 + i, 'ter_hill', 0, 0, 0, scale, 4]);
  expect(terrainOf(...rows, ...sizes).count()).toBe(0);
  // `add` is called directly here, so its own bound on reach must refuse the piece: 5000 * 1.15 =
  // 5750 m.
  const sea = createTerrain(new Map([['ter_sea', { name: 'Meer', R: 5000, h: 1, min: 1, max: 1 }]]));
  expect(sea.add({ id: 1, kind: 'ter_sea', x: 0, z: 0, rot: 0, scale: 1, hgt: 1 })).toBeUndefined();
});

test('a piece replaces the one with its id, and goes without a trace', () => {
  const terrain = terrainOf(
    [1, 'ter_hill', 0, 0, 0, 1, 4],
    [1, 'ter_hill', 200, 0, 0, 1, 4],
    [2, 'crate', 0, 0, 0, 1, 1],
  );
  expect([terrain.count(), terrain.raw(0, 0), terrain.touches(0, 0)]).toEqual([1, 0, false]);
  // The hill reaches 11.5 m: (203, 2) is about 3.6 m from its centre, (212, 0) is 12 m away.
  expect(terrain.pick(203, 2)).toBe(terrain.get(1));
  expect(terrain.pick(212, 0)).toBeUndefined();
  expect(terrain.remove(1)?.id).toBe(1);
  expect([terrain.raw(200, 0), terrain.remove(1)]).toEqual([0, undefined]);
});

test('kinds of the server replace the built-in ones; a new one is shaped like a pit', () => {
  const terrain = createTerrain();
  // A null definition is skipped, so the built-in hill stays.
  const defs = { ter_bowl: { name: 'Bowl', R: 10, h: 0.5, min: 0.1, max: 1 }, ter_hill: null };
  loadTerrain(terrain, { defs, list: [[1, 'ter_bowl', 0, 0, 0, 1, 0.5], 'nonsense'] });
  expect(terrain.raw(0, 0)).toBe(-0.5);
  expect(terrain.isKind('ter_hill')).toBe(true);
});
