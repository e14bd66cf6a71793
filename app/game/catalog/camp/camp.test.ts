/*
 * Checks two kinds of camp models by building them and reading the positions of their meshes,
 * without rendering. Moving parts or changing spacing in those models can therefore fail a test.
 */
import { Group, type Mesh } from 'three';
import { expect, test } from 'vitest';
import { CATALOG_CAMP } from './catalog';
import { C, LV } from './frame';

function pieces(kind: string): Mesh[] {
  const g = new Group();
  // An unknown key builds nothing and yields an empty list, so the expectations fail instead of
  // this line throwing.
  CATALOG_CAMP.find((entry) => entry.k === kind)?.build(g);
  return g.children as Mesh[];
}

test('the sandbag position has layers of 11, 10, 11 and 10 bags', () => {
  const bags = pieces('camp_sandpost').filter(({ material }) => material === C.sand);
  const layers = [0, 1, 2, 3].map(
    (l) => bags.filter(({ position }) => Math.abs(position.y - 0.14 - 0.28 * l) < 0.01).length,
  );
  expect(layers).toEqual([11, 10, 11, 10]);
});

test.each([
  ['shelf_ammo', 0.4, ['.#####', '####.#', '#.####', '#####.']],
  ['shelf_cans', 0.25, ['.#######.', '#.#######', '##.######', '###.#####']],
])('%s shows its gaps from the lowest board up', (kind, step, boards) => {
  const goods = pieces(kind).filter(
    ({ material, position }) => material !== C.steel && material !== C.steelD && position.y > 0,
  );
  // Column i is expected at x = -1 + step * i, and goods count for a board when their centre is
  // less than 0.4 above it.
  const filled = LV.map((y) =>
    [...boards[0]]
      .map((_, i) =>
        goods.some(
          ({ position }) =>
            Math.abs(position.x + 1 - step * i) < 0.01 && position.y > y && position.y < y + 0.4,
        )
          ? '#'
          : '.',
      )
      .join(''),
  );
  expect(filled).toEqual(boards);
});
