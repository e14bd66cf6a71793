import { createCanvas } from '@napi-rs/canvas';
import { afterEach, expect, test } from 'vitest';
import { mulberry32 } from '../sim/random';
import { CAP_PROFILES, setCapProfile, setCapProfiles } from './capProfiles';
import { sprayFootprint } from './footprints';
import { pointBounds } from './paintBounds';
import type { PaintContext } from './paintContext';
import { recordContext } from './recordContext';
import {
  decodeStrokeStandalone,
  encodeStrokeStandalone,
  MARKER_CAP,
  type Stroke,
  strokeSeed,
} from './StrokeCodec';
import { SAMPLE_WALL, sampleStrokes } from './sampleWall';
import { drawStrokeEnd, drawStrokePoint, makeSpriteCache } from './sprayRender';
import { createRng, hashNoise, surfaceLayout, tiltGeom } from './strokeShape';

const layout = surfaceLayout(SAMPLE_WALL.widthM, SAMPLE_WALL.heightM);
const getSprite = makeSpriteCache(createCanvas);
const stockProfile = CAP_PROFILES[5];
const nibProfile = CAP_PROFILES[3];
afterEach(() => setCapProfiles({ 3: nibProfile, 5: stockProfile }));

function draw(
  context: PaintContext,
  stroke: Stroke,
  upTo = stroke.n,
  rng = createRng(strokeSeed(stroke), 1),
) {
  const { W, H, pxPerM } = layout;
  for (let i = 0; i < upTo; i++) drawStrokePoint(context, W, H, pxPerM, getSprite, stroke, i, rng);
  drawStrokeEnd(context, W, H, pxPerM, stroke);
}

test.each([
  ['a usual wall', 3, 2.5, 256, 768, 640],
  ['a long wall', 12, 3, 2048 / 12, 2048, 512],
  ['a thin strip', 10, 0.2, 204.8, 2048, 64],
  ['a narrow post', 0.1, 1, 256, 64, 256],
])('texture of %s', (_, widthM, heightM, pxPerM, W, H) => {
  expect(surfaceLayout(widthM, heightM)).toEqual({ pxPerM, W, H });
});

test('random numbers are the ones that stored paint was made with', () => {
  const first = (rng: () => number) => [rng(), rng(), rng()];
  expect(first(mulberry32(0))).toEqual([0.26642920868471265, 0.0003297457005828619, 0.2232720274478197]);
  expect(first(createRng(1578297407, 777))).toEqual([
    0.7794368802569807, 0.9484829248394817, 0.1664877338334918,
  ]);
  // Doubles round here; exact products would start elsewhere.
  expect(first(createRng(4294967295, 777))).toEqual(first(mulberry32(1672003584)));
  expect([0, 1, 2, 3].map((k) => hashNoise(1578297407, k))).toEqual([
    0.14210246177390218, -0.7239500060677528, -0.02744614379480481, 0.55916533106938,
  ]);
});

test('a stroke drawn while it grows gives the commands of its replay from bytes', () => {
  for (const stroke of sampleStrokes(60, 7)) {
    const live = recordContext();
    const replay = recordContext();
    const growing = { ...stroke, n: 0, pts: [] as number[], tilt: stroke.tilt && ([] as number[]) };
    let rng: (() => number) | undefined;
    for (let i = 0; i < stroke.n; i++) {
      growing.pts.push(...Array.from(stroke.pts).slice(i * 3, i * 3 + 3));
      growing.tilt?.push(...Array.from(stroke.tilt!).slice(i * 2, i * 2 + 2));
      growing.n++;
      rng ??= createRng(strokeSeed(growing), 1);
      drawStrokePoint(live, layout.W, layout.H, layout.pxPerM, getSprite, growing, i, rng);
    }
    drawStrokeEnd(live, layout.W, layout.H, layout.pxPerM, growing);
    draw(replay, decodeStrokeStandalone(encodeStrokeStandalone(growing)));
    expect(replay.calls).toEqual(live.calls);
  }
});

test('no paint lands outside the bounds of its point', () => {
  const { W, H, pxPerM } = layout;
  const canvas = createCanvas(W, H);
  const context = canvas.getContext('2d');
  const bounds = { x0: 0, y0: 0, x1: 0, y1: 0 };
  for (const stroke of sampleStrokes(80, 3)) {
    const rng = createRng(strokeSeed(stroke), 1);
    for (let i = 0; i < Math.min(stroke.n, 12); i++) {
      drawStrokePoint(context, W, H, pxPerM, getSprite, stroke, i, rng);
      const { x0, y0, x1, y1 } = pointBounds(stroke, i, W, H, pxPerM, 0, 0, bounds);
      context.clearRect(Math.floor(x0), Math.floor(y0), Math.ceil(x1 - x0) + 1, Math.ceil(y1 - y0) + 1);
    }
  }
  expect(context.getImageData(0, 0, W, H).data.some((value) => value > 0)).toBe(false);
});

/** Draws that one stamp takes from the stroke's generator; every test in it fails or hits as `value` says. */
function drawsOfOneStamp(change: Partial<Stroke>, value: number): number {
  let draws = 0;
  const spot: Stroke = {
    ...{ cap: 1, r: 9, g: 9, b: 9, size: 8, flow: 128, dense: true, n: 1 },
    ...{ pts: [8000, 8000, 30], tilt: [127, 127], ...change },
  };
  draw(recordContext(), spot, 1, () => {
    draws++;
    return value;
  });
  return draws;
}

test.each<[string, Partial<Stroke>, number, number]>([
  ['a clean cap without a speck', {}, 0.9, 1],
  ['a clean cap with a speck', {}, 0, 3],
  ['mist far from the wall: 12 specks', { pts: [8000, 8000, 230] }, 0.9, 25],
  ['the stock cap with two specks and a splat', { cap: 5 }, 0, 2 + 4 + 4],
  ['the flat look of a fine line', { tilt: null, size: 1, pts: [8000, 8000, 0] }, 0, 2],
  ['the flat look of a wide line', { tilt: null, size: 20 }, 0, 4],
  ['the calligraphy cap', { cap: 3 }, 0, 0],
  ['a marker', { cap: MARKER_CAP, tilt: null }, 0, 0],
  ['a roller', { cap: 7, tilt: null }, 0, 0],
])('draws of %s', (_, change, value, draws) => {
  expect(drawsOfOneStamp(change, value)).toBe(draws);
});

test.each([
  ['a right angle', 127, 127, 1, 1, 0],
  ['a slant within 30 degrees', 180, 127, 1, 1, 0],
  ['a ray along the wall, from below', 127, 254, 3.2, 0, -1],
])('the spot under %s', (_, a, b, stretch, ex, ey) => {
  const spot = tiltGeom(a, b);
  expect([spot.stretch, spot.ex, spot.ey]).toEqual([stretch, expect.closeTo(ex), expect.closeTo(ey)]);
  expect(sprayFootprint(8, 20, a, b).ey).toBeCloseTo(-ey);
});

test('a profile that varies by more than the whole leaves no negative radius or opacity', () => {
  setCapProfile(1, { radiusVar: 4, flowVar: 4 });
  const context = recordContext();
  for (const stroke of sampleStrokes(40, 5)) draw(context, { ...stroke, cap: 1 });
  const stamps = context.calls
    .filter((call) => call.startsWith('drawImage sprite'))
    .map((call) => call.split(' '));
  expect(stamps.length).toBeGreaterThan(500);
  for (const stamp of stamps) {
    const [width, alpha] = [Number(stamp[4]), Number(stamp[6])];
    expect(width >= 0 && alpha >= 0 && alpha <= 1).toBe(true);
  }
});

test('cap profiles are completed and widen the bounds', () => {
  const reach = (profile: Parameters<typeof setCapProfile>[1]) => {
    setCapProfile(9, profile);
    return CAP_PROFILES[9]!.reachMul;
  };
  expect(reach({ splat: 0.1 })).toBeCloseTo(2.3 / 1.9);
  expect(reach({ radiusVar: 0.5 })).toBe(1);
  expect([stockProfile?.reachMul, nibProfile?.reachMul]).toEqual(
    [3.228 / 1.9, 2.08 / 1.9].map((x) => expect.closeTo(x)),
  );
  setCapProfile(9, { chisel: { angle: 0 } });
  expect(CAP_PROFILES[9]!.chisel).toEqual({ angle: 0, ratio: 0.14, len: 1.6 });
  setCapProfile(256, {});
  setCapProfile(-1, {});
  expect(Object.keys(CAP_PROFILES)).toHaveLength(256);
});

test('sprites are made once per colour and kind, and not hoarded', () => {
  let made = 0;
  const sprites = makeSpriteCache((width, height) => {
    made++;
    return createCanvas(width, height);
  });
  const red = sprites(255, 0, 0);
  expect(sprites(255, 0, 0)).toBe(red);
  expect(sprites(255, 0, 0, true)).not.toBe(red);
  for (let blue = 1; blue <= 63; blue++) sprites(0, 0, blue);
  expect([made, sprites(255, 0, 0) === red]).toEqual([65, true]);
  sprites(0, 1, 0);
  expect(sprites(255, 0, 0)).not.toBe(red);
});
