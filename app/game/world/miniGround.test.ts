import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { CatalogEntry } from '../catalog/types';
import { installNodeCanvas } from '../paint/nodeCanvas';
import { createMapIndex, type MapIndex } from './mapIndex';
import { createMapPainter } from './mapPaint';
import { createMapStyles } from './mapStyle';
import { createMiniGround } from './miniGround';

const catalog = new Map<string, CatalogEntry>();
const styles = createMapStyles({
  catalog,
  bodiesOf: () => [{ b: [0, 0, 2, 1], h: 1 }],
  terrainKinds: new Map(),
});
const { paintInPieces } = createMapPainter(styles);

let index: MapIndex;
/** Objects painted since it was set to 0. */
let painted: number;

beforeAll(installNodeCanvas);
beforeEach(() => {
  index = createMapIndex(catalog);
  for (let id = 1; id <= 3000; id++)
    index.mapAdd({ id, k: 'crate', x: ((id * 37) % 301) - 150, z: ((id * 53) % 101) - 50, r: id });
  // Each look at the clock takes its time: so many objects fit into one drawing, whatever the machine.
  let now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 0.15));
});
afterEach(() => vi.restoreAllMocks());

function openMap() {
  const ground = createMiniGround({
    index,
    *paintInPieces(...of) {
      for (const piece of paintInPieces(...of)) {
        painted++;
        yield piece;
      }
    },
    relief: { drawRelief() {} },
    isTerrain: () => false,
    worldHalf: () => 160,
  });
  const g = new OffscreenCanvas(200, 104).getContext('2d')!;
  return (x: number, half = 60) => {
    painted = 0;
    ground.draw(g, x, 0, half, 200, 104, 1);
    return g.getImageData(0, 0, 200, 104).data;
  };
}
/** What a map shows that has painted nothing before. */
const afresh = (x: number, half?: number) => openMap()(x, half);
/** Edges may be a little softer on one picture than on the other. */
const isSame = (a: Uint8ClampedArray, b: Uint8ClampedArray) =>
  a.every((part, i) => Math.abs(part - b[i]) < 64);

test.each([100, 60, 30])(
  'on the way, %i m to each side, nothing is missing and no drawing has much to do',
  (half) => {
    const draw = openMap();
    draw(-60, half);
    for (let step = 1; step < 250; step++) {
      const x = -60 + step * 0.43;
      const picture = draw(x, half);
      expect(painted).toBeLessThanOrEqual(600);
      if (step % 8 === 0) expect([x, isSame(picture, afresh(x, half))]).toEqual([x, true]);
    }
  },
);

test('after a jump, and faster than it can be painted, the map is whole at once', () => {
  const draw = openMap();
  for (const x of [0, 100, 101, 110, 120, 130, 60, 0, -16, 5])
    expect([x, isSame(draw(x), afresh(x))]).toEqual([x, true]);
});

test('a new object comes into the picture by and by; all others stay in it', () => {
  const draw = openMap();
  const before = draw(0);
  index.mapAdd({ id: 9000, k: 'crate', x: 3, z: 3, s: 5 });
  const after = afresh(0);
  const seen = Array.from({ length: 60 }, () => draw(0));
  const at = seen.findIndex((picture) => !isSame(picture, before));
  expect(at).toBeGreaterThan(1);
  expect(seen.slice(at).every((picture) => isSame(picture, after))).toBe(true);
});
