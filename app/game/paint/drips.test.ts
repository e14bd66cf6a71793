/*
 * Checks how paint gathers in spots and runs down, partly on the bare drip state and partly
 * through the drawing functions. Synthetic strokes of a still can feed both ways, and a recording
 * context turns drawing into a list of calls that can be compared.
 */
import { expect, test } from 'vitest';
import { createDripState, type DripSpot, dripExcess, dripLen, dripStep } from './drips';
import { recordContext } from './recordContext';
import { MARKER_CAP, type Stroke, strokeSeed } from './StrokeCodec';
import { drawStrokeEnd, drawStrokePoint } from './sprayRender';
import { createRng } from './strokeShape';

const [W, H, PPM] = [512, 512, 256];

/** A can held still on one place; `places` moves on to the next one after each point. */
function held(count: number, change: Partial<Stroke> = {}, distance = 20, places = 1): Stroke {
  // Neighbouring places are 800 steps apart, 25 pixels at a width of 512, too far to join one spot
  // at the distances used here.
  const pts = Array.from({ length: count }, (_, i) => [1000 + (i % places) * 800, 9000, distance]).flat();
  const tilt = Array.from({ length: count * 2 }, () => 127);
  return {
    ...{ cap: 1, r: 10, g: 20, b: 30, size: 8, flow: 128, dense: true, n: count },
    pts,
    tilt,
    ...change,
  };
}

/**
 * Steps a fresh state directly, past the memory that drawing keeps per stroke object.
 */
function load(stroke: Stroke): DripSpot[] {
  const state = createDripState(W, H);
  for (let i = 0; i < stroke.n; i++) dripStep(state, stroke, i, W, H, PPM);
  return state.spots;
}

function drawn(stroke: Stroke, width = W, ox = 0): string[] {
  const context = recordContext();
  const rng = createRng(strokeSeed(stroke), 1);
  for (let i = 0; i < stroke.n; i++) drawStrokePoint(context, width, H, PPM, () => ({}), stroke, i, rng, ox);
  drawStrokeEnd(context, width, H, PPM, stroke, ox);
  return context.calls;
}

// Near the wall: density 1.004 × size 1.018 × distance (0.6 + 0.4 × 25/45 = 0.822) = 0.84. From 45
// cm on the distance factor stays at 0.6, hence 0.61.
test.each([
  ['near the wall', 20, 0.84],
  ['at arm’s length', 100, 0.61],
])('a point %s loads its spot by so much', (_, distance, perPoint) => {
  expect(load(held(1, {}, distance))[0].load).toBeCloseTo(perPoint, 2);
});

test('paint runs after a dozen points on one place, and a drip has a longest length', () => {
  expect(dripExcess(load(held(11))[0])).toBe(0);
  expect(dripExcess(load(held(13))[0])).toBeGreaterThan(0);
  const spot = { lenMul: 1, kMul: 1 } as DripSpot;
  expect([1, 12, 48, 1000].map((excess) => dripLen(spot, excess, 256))).toEqual(
    [5.5, 89, 140.5, 140.8].map((length) => expect.closeTo(length, 1)),
  );
});

test.each<[string, Stroke, number]>([
  ['out of reach', held(20, {}, 161), 0],
  ['on the edge of a panel', held(20, { pts: Array.from({ length: 20 }, () => [0, 9000, 20]).flat() }), 0],
  ['at more than sixteen places', held(17, {}, 5, 17), 16],
])('spots of points %s', (_, stroke, spots) => {
  expect(load(stroke)).toHaveLength(spots);
});

test('a new place takes that of the weakest spot, unless all of them drip', () => {
  const places = (count: number) => {
    const stroke = held(16 * count, {}, 5, 16);
    const last = [16000, 100, 5];
    // The tilt list has no entry for the added point, so it is dropped.
    return load({ ...stroke, n: stroke.n + 1, pts: [...Array.from(stroke.pts), ...last], tilt: null });
  };
  // After two points each, all loads are equal and nothing drips, so the first spot gives way.
  expect(places(2)[0].x).toBeCloseTo((16000 / 16383) * W);
  // After twenty points each spot holds about 19.5 and drips, so the newcomer at pixel 500 finds
  // no place.
  expect(places(20).every(({ x }) => x < W * 0.9)).toBe(true);
});

test('drips do not depend on what else the stroke was drawn on', () => {
  for (const stroke of [held(40), held(40, { cap: MARKER_CAP, tilt: null })]) {
    // The copy is a new key for the remembered drips, so this run shares no state with the ones
    // below.
    const alone = drawn({ ...stroke });
    // Each point is drawn on its own surface, then on the neighbour, as paint that reaches over an edge.
    const [own, neighbour] = [recordContext(), recordContext()];
    const [a, b] = [1, 1].map((id) => createRng(strokeSeed(stroke), id));
    for (let i = 0; i < stroke.n; i++) {
      drawStrokePoint(own, W, H, PPM, () => ({}), stroke, i, a);
      drawStrokePoint(neighbour, W, H, PPM, () => ({}), stroke, i, b);
    }
    for (const context of [own, neighbour]) drawStrokeEnd(context, W, H, PPM, stroke);
    expect(own.calls).toEqual(alone);
    expect(neighbour.calls).toEqual(alone);
    // Another size starts over, and back again.
    expect(drawn(stroke, 300)).not.toEqual(alone);
    // The width of 300 replaced the remembered state, so this run must rebuild it from the first
    // point.
    expect(drawn(stroke)).toEqual(alone);
  }
});

test('only marker drips that run end in a drop', () => {
  const drops = (stroke: Stroke) => {
    const context = recordContext();
    // No point is drawn first: the end step has to catch up on all loads itself, and the ellipses
    // of marker pools stay out of the count.
    drawStrokeEnd(context, W, H, PPM, stroke);
    return context.calls.filter((call) => call.startsWith('ellipse')).length;
  };
  expect(drops(held(40, { cap: MARKER_CAP, tilt: null }))).toBe(1);
  expect(drops(held(3, { cap: MARKER_CAP, tilt: null }))).toBe(0);
  expect(drops(held(40))).toBe(0);
});
