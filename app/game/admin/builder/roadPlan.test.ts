import { expect, test } from 'vitest';
import {
  type Cell,
  type GridObject,
  RN_FAM,
  type RoadFamily,
  type RoadOptions,
  rnDiff,
  rnKey,
  rnPath,
  rnPlan,
  rnRoadTile,
  rnScan,
  rnWalkTile,
} from './roadPlan';

const PLAIN: RoadOptions = { walk: false, corner: 'sw_corner_r2', trees: false };
const degrees = ({ kind, rot }: { kind: string; rot: number }) =>
  `${kind} ${Math.round((rot * 180) / Math.PI)}`;

test('each mask has its road tile', () => {
  const tiles = Array.from({ length: 16 }, (_, mask) => degrees(rnRoadTile(mask, RN_FAM.mark)));
  expect(tiles.map((tile) => tile.replace('road_', ''))).toEqual([
    ...['road 0', 'end 180', 'end 90', 'curve 180', 'end 0', 'road 0', 'curve 90', 't 0'],
    ...['end 270', 'curve 270', 'road 90', 't 90', 'curve 0', 't 180', 't 270', 'cross 0'],
  ]);
  expect([1, 2, 4, 8].map((mask) => degrees(rnRoadTile(mask, RN_FAM.path)))).toEqual([
    ...['walk_straight 0', 'walk_straight 90', 'walk_straight 0', 'walk_straight 90'],
  ]);
});

test('each mask has its sidewalk, with trees on every second cell', () => {
  const tile = (mask: number, trees = false, i = 0) => degrees(rnWalkTile(mask, { ...PLAIN, trees }, i, 0));
  expect([8, 4, 2, 1].map((mask) => tile(mask))).toEqual([
    ...['sw_street 0', 'sw_street 90', 'sw_street 180', 'sw_street 270'],
  ]);
  expect([9, 12, 6, 3].map((mask) => tile(mask))).toEqual([
    ...['sw_corner_r2 0', 'sw_corner_r2 90', 'sw_corner_r2 180', 'sw_corner_r2 270'],
  ]);
  expect([10, 5, 7, 15].map((mask) => tile(mask))).toEqual([
    ...['sw_median 0', 'sw_median 90', 'sw_plain 0', 'sw_plain 0'],
  ]);
  expect([tile(8, true), tile(8, true, 1), tile(5, true)]).toEqual([
    ...['sw_tree 0', 'sw_street 0', 'sw_median_tree 90'],
  ]);
});

test('lanes join roads, paths only paths; sidewalks come by themselves beside wide roads alone', () => {
  const roads = new Map<string, RoadFamily>([
    [rnKey(0, 0), 'mark'],
    [rnKey(1, 0), 'lane'],
    [rnKey(0, 1), 'path'],
  ]);
  const { road, walk } = rnPlan(roads, [rnKey(2, 0)], { ...PLAIN, walk: true });
  expect([...road.values()].map(degrees)).toEqual(['road_end 90', 'lane_hammer 270', 'walk_straight 0']);
  expect([...walk].map(([key, tile]) => `${key} ${degrees(tile)}`)).toEqual([
    ...['2,0 sw_plain 0', '0,-1 sw_street 90', '-1,0 sw_street 180'],
  ]);
});

test('a stroke runs along its longer side, or round a corner', () => {
  const far: Cell = [5, 2];
  const row = [0, 1, 2, 3, 4, 5].map((i) => [i, 0]);
  expect(rnPath([0, 0], far, false)).toEqual(row);
  expect(rnPath([0, 0], far, true)).toEqual([...row, [5, 1], [5, 2]]);
  expect(rnPath([0, 0], [2, 2], false)).toEqual([0, 1, 2].map((i) => [i, 0]));
  expect(rnPath([3, 3], [3, 1], false)).toEqual([3, 2, 1].map((j) => [3, j]));
  expect(rnPath([1, 1], [1, 1], true)).toEqual([[1, 1]]);
});

/** Lays strokes one after the other, as the server would. */
function lay(objects: GridObject[], cells: readonly Cell[], family: RoadFamily | undefined, options = PLAIN) {
  const scan = rnScan(objects);
  const roads = new Map(scan.roads);
  const changed = cells.map((cell) => rnKey(...cell));
  for (const key of changed) {
    if (family) roads.set(key, family);
    else roads.delete(key);
  }
  const { del, add } = rnDiff(scan, roads, scan.walks, options, changed, 100);
  const left = objects.filter(({ id }) => !del.includes(id));
  const first = Math.max(0, ...objects.map(({ id }) => id)) + 1;
  return {
    del,
    world: [...left, ...add.map(({ kind: k, rot: r, ...at }, i) => ({ ...at, id: first + i, k, r }))],
  };
}

test('only what a stroke touches is laid anew', () => {
  const street = lay([], rnPath([0, 0], [4, 0], false), 'mark').world;
  expect(street.map(({ k }) => k)).toEqual(['road_end', 'road', 'road', 'road', 'road_end']);
  const { del, world } = lay(street, rnPath([2, 0], [2, 2], false), 'mark');
  expect(del).toEqual([3]);
  expect(world.find(({ x, z }) => x === 16 && z === 0)).toMatchObject({ k: 'road_t', r: 4.712 });
});

test('what is off the grid, turned a hair or beyond the edge', () => {
  const at = (id: number, change: Partial<GridObject>) => ({ id, k: 'road', x: 0, z: 0, ...change });
  const others = [at(1, { x: 0.1 }), at(2, { s: 1.02 }), at(3, { ln: 2 }), at(4, { k: 'house' })];
  expect(rnScan(others).have.size).toBe(0);
  expect(lay([at(1, { r: 0.015 }), at(2, {})], [[0, 0]], 'mark')).toMatchObject({
    del: [2],
    world: [{ id: 1 }],
  });
  expect(lay([], [[13, 0]], 'mark').world).toEqual([]);
});
