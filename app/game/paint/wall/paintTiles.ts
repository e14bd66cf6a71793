import { clamp } from '../../sim/math';
import type { Bounds } from '../paintBounds';

/** Edge of a tile, px. */
export const TILE = 128;

/** Top left corner of a square piece of a canvas, px. */
interface Tile {
  x: number;
  y: number;
}

/** Where the tile begins that holds a pixel, or the one nearest to it. */
const tileAt = (pixel: number, size: number) => Math.floor(clamp(pixel, 0, size - 1) / TILE) * TILE;

/** The tiles of a canvas that some bounds touch, each with its key. */
export function* tilesIn(
  { x0, y0, x1, y1 }: Readonly<Bounds>,
  { W, H }: { W: number; H: number },
): Generator<[number, Tile]> {
  if (x0 >= W || y0 >= H || x1 <= 0 || y1 <= 0) return;
  const [left, right, bottom] = [tileAt(x0, W), tileAt(x1, W), tileAt(y1, H)];
  for (let y = tileAt(y0, H); y <= bottom; y += TILE) {
    for (let x = left; x <= right; x += TILE) yield [y * W + x, { x, y }];
  }
}
