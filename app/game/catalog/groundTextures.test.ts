import { createCanvas } from '@napi-rs/canvas';
import { expect, test } from 'vitest';
import { _flWrap, _pvRng, type Ctx, type Steps } from './canvasTexture';
import { paintSetts, settWidths } from './floorPainters';
import { type FloorPainter, floorMat, paintPaving, paveMat } from './groundTextures';
import { paintPlanks } from './woodPainters';

test('materials are made once per size, key and layer', () => {
  expect(paveMat(8.001, 8)).toBe(paveMat(8, 8));
  expect(paveMat(8, 8, 3)).not.toBe(paveMat(8, 8));
  const paint: FloorPainter = function* () {};
  const floor = floorMat('test', paint, { rough: 0.4, snowK: 0.2 });
  expect(floorMat('test', paint)).toBe(floor);
  expect(floorMat('test', paint, { layer: 3 })).not.toBe(floor);
  expect([floor.roughness, floor.userData.snowK]).toEqual([0.4, 0.2]);
});

test('what crosses the right edge is drawn again at the left', () => {
  const at = (x0: number) => {
    const drawn: number[] = [];
    _flWrap(512, x0, 64, (x) => drawn.push(x));
    return drawn;
  };
  expect([at(480), at(0), at(448)]).toEqual([[480, -32], [0], [448]]);
});

test('cobbles fill their row and none is narrower than 30 pixels', () => {
  const draw = _pvRng(1);
  for (let i = 0; i < 500; i++) {
    const widths = settWidths(draw);
    expect(widths.reduce((sum, width) => sum + width)).toBe(512);
    expect(Math.min(...widths)).toBeGreaterThanOrEqual(30);
    expect(Math.max(...widths)).toBeLessThanOrEqual(74);
  }
});

/** Mean step of brightness from column `x` to the next one, over the middle of every row of stones. */
function seam(paint: (ctx: Ctx) => Steps, x: number): number {
  const ctx = createCanvas(512, 512).getContext('2d') as unknown as Ctx;
  for (const _ of paint(ctx));
  const { data } = ctx.getImageData(0, 0, 512, 512);
  const mean = (column: number, y0: number) => {
    let sum = 0;
    for (let y = y0; y < y0 + 8; y++) sum += data[(y * 512 + (column % 512)) * 4];
    return sum / 8;
  };
  let steps = 0;
  for (let row = 0; row < 16; row++) steps += Math.abs(mean(x, row * 32 + 12) - mean(x + 1, row * 32 + 12));
  return steps / 16;
}

test.each<[string, (ctx: Ctx) => Steps, number]>([
  // Even rows of slabs have a joint at the edge, two pixels on each side.
  ['paving', paintPaving, 3],
  ['planks', (ctx) => paintPlanks([142, 100, 58], 20)(ctx, 512, _pvRng(3)), 3],
  ['cobbles', (ctx) => paintSetts(ctx, 512, _pvRng(3)), 16],
])('%s continue across the edge', (_, paint, most) => {
  expect(seam(paint, 511)).toBeLessThan(most);
});
