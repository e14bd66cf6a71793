/*
 * Lays out a page for comparing paint by eye, with one canvas per cap and one column per distance
 * or size. Every cell gets the same four strokes, whose points are turned from metres within the
 * cell into steps of the whole row. Each stroke is drawn point by point and then finished before
 * the next one begins, so later strokes lie on top.
 */
import { MARKER_CAP, quantize, ROLLER_CAP, STOCK_CAP, type Stroke, strokeSeed } from './StrokeCodec';
import { drawStrokeEnd, drawStrokePoint, makeSpriteCache } from './sprayRender';
import { createRng, surfaceLayout } from './strokeShape';

interface Row {
  cap: number;
  /** Millimetres; one for all columns, or one each. */
  sizes: number[];
  /** Centimetres to the wall. */
  distances: number[];
}

/**
 * The last distance is beyond the 160 cm up to which points load a drip spot, so the held can
 * leaves no drip there.
 */
const FAR = [5, 15, 30, 60, 120, 220];
const ROWS: Row[] = [
  { cap: 0, sizes: [3], distances: FAR },
  { cap: 1, sizes: [8], distances: FAR },
  { cap: 2, sizes: [20], distances: FAR },
  { cap: STOCK_CAP, sizes: [6], distances: FAR },
  { cap: 3, sizes: [8], distances: FAR },
  { cap: MARKER_CAP, sizes: [1, 2, 5, 8, 12, 15], distances: [10, 10, 10, 10, 10, 10] },
  // The last three are held vertically.
  { cap: ROLLER_CAP, sizes: [20, 60, 90, 20, 60, 90], distances: [60, 60, 60, 60, 60, 60] },
];
const CELL_M = 1.25;
const HEIGHT_M = 0.75;

/**
 * All caps, markers and rollers at several distances: a curve, a zigzag of few points, a slanting spot and a
 * can held still. `npx tsx tools/sheet.ts app/game/paint/contactSheet.ts sheet.png 1920 1400`
 */
export default async function showContactSheet(): Promise<void> {
  document.body.style.background = '#b9b2a6';
  for (const row of ROWS) document.body.append(drawRow(row));
}

function drawRow({ cap, sizes, distances }: Row): HTMLCanvasElement {
  // The number of distances sets the number of columns: six make 6 × 1.25 = 7.5 m.
  const widthM = CELL_M * distances.length;
  const { W, H, pxPerM } = surfaceLayout(widthM, HEIGHT_M);
  const canvas = document.createElement('canvas');
  canvas.width = W;
  canvas.height = H;
  canvas.style.display = 'block';
  const context = canvas.getContext('2d')!;
  const getSprite = makeSpriteCache((width, height) => new OffscreenCanvas(width, height));
  distances.forEach((distance, column) => {
    const paint = (points: number[][], [r, g, b]: number[], direction = [127, 127]) => {
      const directed = cap === ROLLER_CAP ? column > 2 : cap !== MARKER_CAP;
      // Column 2 with x = 0.1 is 2.6 m of 7.5, which gives step 5679.
      const place = ([x, y]: number[]) => [
        quantize((column * CELL_M + x) / widthM),
        quantize(y / HEIGHT_M),
        distance,
      ];
      const stroke: Stroke = {
        ...{ cap, r, g, b, size: sizes[column % sizes.length], flow: 200, dense: true, n: points.length },
        pts: points.flatMap(place),
        tilt: directed ? points.flatMap(() => direction) : null,
      };
      // One generator runs through all points, so they must be drawn in order. The stroke object
      // must stay the same as well, since drips are remembered by its identity.
      const rng = createRng(strokeSeed(stroke), 1);
      for (let i = 0; i < stroke.n; i++) drawStrokePoint(context, W, H, pxPerM, getSprite, stroke, i, rng);
      drawStrokeEnd(context, W, H, pxPerM, stroke);
    };
    const curve = Array.from({ length: 30 }, (_, i) => [0.1 + i * 0.02, 0.55 + Math.sin(i / 4) * 0.1]);
    const zigzag = [0, 1, 2, 3, 4].map((i) => [0.1 + i * 0.15, i % 2 ? 0.32 : 0.15]);
    const held = Array.from({ length: 40 }, () => [0.85, 0.6]);
    paint(curve, [200, 30, 40]);
    paint(zigzag, [245, 214, 30]);
    paint(held, [30, 60, 180]);
    paint([[1.05, 0.3]], [20, 20, 20], [217, 180]);
  });
  return canvas;
}
