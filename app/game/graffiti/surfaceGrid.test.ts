import { Box3, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { createSurfaceGrid } from './surfaceGrid';

const box = (x0: number, z0: number, x1: number, z1: number) =>
  new Box3(new Vector3(x0, 0, z0), new Vector3(x1, 2, z1));

test('a thing across two cells is found from both, and once', () => {
  const grid = createSurfaceGrid<string>();
  grid.gridAdd('door', box(-0.5, 1, 0.5, 2));
  expect(grid.gridQuery(-7, 0, -6, 1, [])).toEqual(['door']);
  expect(grid.gridQuery(6, 0, 7, 1, [])).toEqual(['door']);
  expect(grid.gridQuery(-7, 0, 7, 7, [])).toEqual(['door']);
  expect(grid.gridQuery(9, 0, 12, 1, [])).toEqual([]);
  expect(grid.gridQuery(0, -8, 1, -1, [])).toEqual([]);
  grid.gridRemove('door');
  expect(grid.gridQuery(-7, 0, 7, 7, [])).toEqual([]);
});

test('only what covers more than 400 cells is found everywhere', () => {
  const grid = createSurfaceGrid<string>();
  grid.gridAdd('hall', box(1, 1, 20 * 8 - 1, 20 * 8 - 1));
  grid.gridAdd('sea', box(1, 1, 21 * 8 - 1, 20 * 8 - 1));
  expect(grid.gridQuery(-900, -900, -899, -899, [])).toEqual(['sea']);
  expect(grid.gridQuery(50, 50, 51, 51, [])).toEqual(['sea', 'hall']);
});
