import { expect, test } from 'vitest';
import { convexHull } from './lineTools';
import { recordContext } from './recordContext';
import { MARKER_CAP, ROLLER_CAP, type Stroke, strokeSeed } from './StrokeCodec';
import { drawStrokePoint } from './sprayRender';
import { createRng } from './strokeShape';

const [W, H, PPM] = [1024, 1024, 256];

function commands(points: [u: number, v: number][], change: Partial<Stroke>): string[][] {
  const pts = points.flatMap(([u, v]) => [Math.round(u * 16383), Math.round(v * 16383), 20]);
  const stroke: Stroke = {
    ...{ cap: 3, r: 1, g: 2, b: 3, size: 90, flow: 255, dense: true, n: points.length, pts, tilt: null },
    ...change,
  };
  const context = recordContext();
  const rng = createRng(strokeSeed(stroke), 1);
  for (let i = 0; i < stroke.n; i++) drawStrokePoint(context, W, H, PPM, () => ({}), stroke, i, rng);
  return context.calls.map((call) => call.split(' '));
}

test('the hull leaves out what lies inside or on a side', () => {
  const points = [
    [0, 0],
    [4, 0],
    [2, 0],
    [4, 4],
    [2, 2],
    [0, 4],
    [0, 0],
  ].map(([x, y]) => ({ x, y }));
  expect(convexHull(points).map(({ x, y }) => [x, y])).toEqual([
    [0, 0],
    [4, 0],
    [4, 4],
    [0, 4],
  ]);
});

test('a marker line is as wide as its tip, fully covering, and never thinner than a pixel or so', () => {
  const marker = { cap: MARKER_CAP, flow: 3, dense: false };
  const wide = commands(
    [
      [0.2, 0.5],
      [0.4, 0.5],
    ],
    { ...marker, size: 10 },
  );
  expect(wide.find(([name]) => name === 'stroke')).toEqual(['stroke', '1', 'rgb(1,2,3)', '5.12', 'round']);
  const dot = commands([[0.2, 0.5]], { ...marker, size: 1 });
  expect(dot.find(([name]) => name === 'arc')?.[3]).toBe('0.8');
});

/** Coverage that one pass leaves on a place: the stamps over it, one upon the other. */
function coverageOfPass(from: [number, number], to: [number, number], flow: number): number {
  const stamps = commands([from, to], { cap: ROLLER_CAP, flow }).filter(([name]) => name === 'fillRect');
  const bands = stamps.filter((_, index) => index % 3 === 0).slice(1);
  const [halfBand, travel] = [0.0175 * PPM, Math.hypot(to[0] - from[0], to[1] - from[1]) * W];
  const perBand = (2 * halfBand * bands.length) / travel;
  return 1 - (1 - Number(bands[0][5])) ** perBand;
}

test('a roller lays its coverage once per pass, and a quarter of it, by its shape, when dragged', () => {
  expect(coverageOfPass([0.5, 0.2], [0.5, 0.8], 128)).toBeCloseTo(0.32 * (256 / 255), 2);
  expect(coverageOfPass([0.5, 0.2], [0.5, 0.8], 255)).toBeCloseTo(0.64, 2);
  const dragged = 1 - (1 - 0.64) ** (0.25 * (0.0175 / 0.09));
  expect(coverageOfPass([0.2, 0.5], [0.8, 0.5], 255)).toBeCloseTo(dragged, 2);
});

test('a roller that stands still lays one stamp', () => {
  const stamps = commands(
    [
      [0.5, 0.5],
      [0.5, 0.5],
      [0.5, 0.5],
    ],
    { cap: ROLLER_CAP },
  );
  expect(stamps).toHaveLength(3);
});

test('a nib leaves out what its last point painted, so joins show no stripe', () => {
  const fills = commands(
    [
      [0.4, 0.5],
      [0.5, 0.5],
    ],
    { cap: 3, size: 8 },
  ).filter(([name]) => name === 'fill');
  expect(fills.map(([, rule, alpha]) => [rule, Number(alpha)])).toEqual([
    ['nonzero', expect.closeTo(0.9775)],
    ['evenodd', expect.closeTo(0.9775)],
  ]);
});
