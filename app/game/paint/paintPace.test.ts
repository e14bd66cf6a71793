import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { LARGE_STROKES } from './sampleWall';
import { PaintSurface } from './wall/PaintSurface';

/** As measured: pixels that a canvas covers and operations that it works off in a millisecond. */
const PIXELS_PER_MS = 420_000;
const OPERATIONS_PER_MS = 200;

/** Milliseconds that have passed, and those of work that canvases have put off. */
let clock = 0;
let putOff = 0;

/** A canvas that only tells how long it would take: like the browser's, it draws when its pixels are asked for. */
class SlowCanvas {
  width: number;
  height: number;
  constructor(width: number, height: number) {
    this.width = width;
    this.height = height;
  }

  getContext() {
    let scale = 1;
    let path = 0;
    const draw = (pixels: number) => {
      putOff += Math.min(pixels, this.width * this.height) / PIXELS_PER_MS + 1 / OPERATIONS_PER_MS;
    };
    const ignore = () => {};
    return {
      ...{ beginPath: ignore, closePath: ignore, moveTo: ignore, lineTo: ignore, ellipse: ignore },
      arc: () => {
        path += 1;
      },
      setTransform: (a: number, b: number, c: number, d: number) => {
        scale = Math.abs(a * d - b * c);
      },
      drawImage: (_: unknown, _x: number, _y: number, width: number, height: number) =>
        draw(width * height * scale),
      fillRect: (_x: number, _y: number, width: number, height: number) => draw(width * height),
      fill() {
        putOff += path / OPERATIONS_PER_MS / 2;
        path = 0;
        draw(100_000);
      },
      stroke: () => draw(500_000),
      createRadialGradient: () => ({ addColorStop: ignore }),
      getImageData() {
        clock += putOff;
        putOff = 0;
      },
    };
  }
}

beforeEach(() => {
  clock = 1000;
  putOff = 0;
  vi.stubGlobal('OffscreenCanvas', SlowCanvas);
  vi.spyOn(performance, 'now').mockImplementation(() => clock);
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test.each(LARGE_STROKES)('no stroke that arrives holds a frame: $name', ({ stroke }) => {
  const walls = [1, 2, 3, 4].map((id) => new PaintSurface({ id, widthM: 8, heightM: 8 }));
  walls[0].link([{ surface: walls[1], ox: -2048, oy: 0 }]);
  for (const wall of walls) wall.addStrokes([{ ...stroke }, { ...stroke }]);
  const times: number[] = [];
  for (let frame = 0; frame < 80; frame++) {
    const start = clock;
    PaintSurface.updateActive(4);
    // What is still put off comes when the texture is uploaded.
    times.push(clock + putOff - start);
    clock += putOff + 10;
    putOff = 0;
  }
  for (const wall of walls) wall.reset();
  expect(Math.max(...times)).toBeLessThan(12);
  expect(times.reduce((sum, time) => sum + time) / times.length).toBeLessThan(5);
});
