import type { Box3 } from 'three';

/** Edge of a cell on the ground plane, m. */
const GRID = 8;
/** What covers more cells than this is returned by every query instead of standing in each cell. */
const GRID_MAX_CELLS = 400;

export interface SurfaceGrid<T> {
  /** Things in the grid do not move: take them out and add them again instead. */
  gridAdd(item: T, bounds: Box3): void;
  gridRemove(item: T): void;
  /** Appends everything whose cells touch the rectangle, each once, in no particular order. */
  gridQuery(x0: number, z0: number, x1: number, z1: number, list: T[]): T[];
}

interface Entry<T> {
  item: T;
  /** Cells it stands in; none for big things. */
  cells: number[] | undefined;
  /** The last query that returned it. */
  stamp: number;
}

export function createSurfaceGrid<T>(): SurfaceGrid<T> {
  const entries = new Map<T, Entry<T>>();
  const cells = new Map<number, Set<Entry<T>>>();
  const big = new Set<Entry<T>>();
  let stamp = 0;

  function gridRemove(item: T) {
    const entry = entries.get(item);
    if (!entry) return;
    entries.delete(item);
    big.delete(entry);
    for (const key of entry.cells ?? []) {
      const cell = cells.get(key);
      cell?.delete(entry);
      if (cell?.size === 0) cells.delete(key);
    }
  }

  return {
    gridAdd(item, { min, max }) {
      gridRemove(item);
      if (!Number.isFinite(min.x + min.z + max.x + max.z)) return;
      const [x0, z0, x1, z1] = [cellOf(min.x), cellOf(min.z), cellOf(max.x), cellOf(max.z)];
      const entry: Entry<T> = { item, cells: undefined, stamp: 0 };
      entries.set(item, entry);
      if ((x1 - x0 + 1) * (z1 - z0 + 1) > GRID_MAX_CELLS) {
        big.add(entry);
        return;
      }
      entry.cells = [];
      for (let x = x0; x <= x1; x++) {
        for (let z = z0; z <= z1; z++) {
          const key = cellKey(x, z);
          const cell = cells.get(key);
          if (cell) cell.add(entry);
          else cells.set(key, new Set([entry]));
          entry.cells.push(key);
        }
      }
    },
    gridRemove,
    gridQuery(x0, z0, x1, z1, list) {
      stamp++;
      for (const entry of big) list.push(entry.item);
      for (let x = cellOf(x0); x <= cellOf(x1); x++) {
        for (let z = cellOf(z0); z <= cellOf(z1); z++) {
          const cell = cells.get(cellKey(x, z));
          if (!cell) continue;
          for (const entry of cell) {
            if (entry.stamp === stamp) continue;
            entry.stamp = stamp;
            list.push(entry.item);
          }
        }
      }
      return list;
    },
  };
}

const cellOf = (metres: number) => Math.floor(metres / GRID);
const cellKey = (x: number, z: number) => x * 2 ** 24 + z;
