import { mulberry32 } from '../sim/random';
import { FULL_TURN, type PaintContext, type PaintSprite } from './paintContext';
import type { Stroke } from './StrokeCodec';
import {
  capScale,
  densityOf,
  distanceOf,
  GLOW_RADIUS_MULT,
  glowFactor,
  isEdgePoint,
  isMarker,
  pixelX,
  pixelY,
  SPREAD,
  sideFactor,
  strokePaint,
  tiltStretch,
} from './strokeShape';

/** How far below a point its drips can reach, in metres. */
export const DRIP_REACH_M = 0.65;
/** Points farther from the wall load no spot; centimetres. */
const DRIP_MAX_CM = 160;
/** Points of a stroke before its first drip can be drawn. */
const DRIP_FIRST_POINT = 4;

const DRIP_FALL_CM = 45;
const DRIP_FAR_FACTOR = 0.6;
const DRIP_WIDTH_K = 0.32;
const DRIP_START_LOAD = 10;
const DRIP_MIN_POINTS = 5;
const DRIP_LEN_MAX_M = 0.55;
const DRIP_LEN_K = 12;
const DRIP_TILT_POW = 1.15;
const DRIP_TILT_WIDTH = 0.25;
const DRIP_MAX_SPOTS = 16;
const MARKER_DRIP_K = 2.2;
const MD_W_MIN = 0.3;
const MD_W_MAX = 1.2;
/** A full turn as the stored paint knows it. */
const TURN = 6.2832;
/** Pixels between the circles that make up a drip. */
const STEP = 0.75;

/** A place where paint gathers, with the shape of its drip; pixels of the stroke's own surface. */
export interface DripSpot {
  x: number;
  y: number;
  /** Points within this radius join the spot. */
  R: number;
  load: number;
  cnt: number;
  /** Width at the top. */
  w0: number;
  lenMul: number;
  /** Sideways wobble: amplitude, two frequencies per pixel of length, two phases, and steady drift. */
  amp: number;
  f1: number;
  f2: number;
  p1: number;
  p2: number;
  drift: number;
  /** A thicker bead: its place along the drip and its length. */
  pl: number;
  ps: number;
  /** Marker only: line radius, excess scale, width of the lower end, bulge at the spot, width of the last drop. */
  rl: number;
  kMul: number;
  tail: number;
  pool: number;
  cap: number;
}

export interface DripState {
  W: number;
  H: number;
  /** Points processed. */
  done: number;
  spots: DripSpot[];
  made: number;
  /** Of the last point: the spot it joined and that spot's excess before and after. */
  spot: DripSpot | null;
  before: number;
  after: number;
}

const dripSims = new WeakMap<Stroke, DripState>();

/** Distance of a point to the wall in cm, taken at a right angle. */
function wallDist({ pts, tilt }: Stroke, j: number): number {
  const distance = pts[j * 3 + 2];
  if (!tilt) return distance;
  const tu = (tilt[j * 2] - 127) / 127;
  const tv = (tilt[j * 2 + 1] - 127) / 127;
  return distance * Math.sqrt(Math.max(0.02, 1 - tu * tu - tv * tv));
}

/** Paint beyond what the wall holds. */
export function dripExcess({ cnt, load }: DripSpot): number {
  return cnt < DRIP_MIN_POINTS ? 0 : Math.max(0, load - DRIP_START_LOAD);
}

/** Pixels. */
export function dripLen({ lenMul, kMul }: DripSpot, excess: number, pxPerM: number): number {
  if (excess <= 0) return 0;
  const share = lenMul * (1 - Math.exp(-((excess / (DRIP_LEN_K * kMul)) ** 1.3)));
  return DRIP_LEN_MAX_M * Math.min(1, share) * pxPerM;
}

export function createDripState(W: number, H: number): DripState {
  return { W, H, done: 0, spots: [], made: 0, spot: null, before: 0, after: 0 };
}

/** Lets point j load its spot; false when it joins none. */
export function dripStep(
  state: DripState,
  stroke: Stroke,
  j: number,
  W: number,
  H: number,
  pxPerM: number,
): boolean {
  state.spot = null;
  const distance = wallDist(stroke, j);
  if (distance > DRIP_MAX_CM || isEdgePoint(stroke, j)) return false;
  const { tilt, size } = stroke;
  const stretch = tilt ? tiltStretch(tilt[j * 2], tilt[j * 2 + 1]) : 1;
  const x = pixelX(stroke, j, W);
  const y = pixelY(stroke, j, H);

  let spot = nearestSpot(state.spots, x, y);
  if (!spot) {
    const place = freePlace(state.spots);
    if (place < 0) return false;
    spot = createSpot(stroke, j, ++state.made, x, y, stretch, pxPerM);
    state.spots[place] = spot;
  }
  state.spot = spot;
  state.before = dripExcess(spot);
  const sizeFactor = Math.min(1, Math.max(0, (size - 3) / 17));
  spot.load +=
    ((isMarker(stroke) ? MARKER_DRIP_K : 1) *
      densityOf(stroke) *
      (0.9 + 0.4 * sizeFactor) *
      (DRIP_FAR_FACTOR + (1 - DRIP_FAR_FACTOR) * Math.max(0, 1 - distance / DRIP_FALL_CM))) /
    stretch ** DRIP_TILT_POW;
  spot.cnt++;
  state.after = dripExcess(spot);
  return true;
}

/** The piece by which a point lengthens the drip below it, in pixels from the drip's top. */
export interface DripGrowth {
  spot: DripSpot;
  l0: number;
  l1: number;
  /** Paint that the spot cannot hold. */
  excess: number;
}

/** What point i adds to its drip; none where nothing runs. */
export function dripGrowth(
  stroke: Stroke,
  i: number,
  W: number,
  H: number,
  pxPerM: number,
): DripGrowth | null {
  if (i < DRIP_FIRST_POINT || wallDist(stroke, i) > DRIP_MAX_CM) return null;
  const drip = dripAdvance(stroke, i, W, H, pxPerM);
  if (!drip?.spot) return null;
  const l0 = dripLen(drip.spot, drip.before, pxPerM);
  const l1 = dripLen(drip.spot, drip.after, pxPerM);
  return l1 > l0 ? { spot: drip.spot, l0, l1, excess: drip.after } : null;
}

/** Whether point i, the last one drawn, has lengthened a drip. */
export function hasDripped(stroke: Stroke, i: number): boolean {
  const state = dripSims.get(stroke);
  return state?.done === i + 1 && state.spot !== null && state.after > state.before;
}

/** Whether paint has run down anywhere from a finished stroke. */
export function hasDrips(stroke: Stroke): boolean {
  return dripSims.get(stroke)?.spots.some((spot) => dripExcess(spot) > 0) ?? false;
}

/**
 * Brings the stroke's drips to point i. Points are taken up where the last call stopped, also when the same
 * point is drawn again onto a neighbouring surface; only an earlier point or another size starts over.
 */
function dripAdvance(stroke: Stroke, i: number, W: number, H: number, pxPerM: number): DripState | null {
  const state = advanceTo(stroke, i + 1, W, H, pxPerM);
  return state.spot ? state : null;
}

function advanceTo(stroke: Stroke, count: number, W: number, H: number, pxPerM: number): DripState {
  let state = dripSims.get(stroke);
  if (!state || state.W !== W || state.H !== H || state.done > count) {
    state = createDripState(W, H);
    dripSims.set(stroke, state);
  }
  while (state.done < count) dripStep(state, stroke, state.done++, W, H, pxPerM);
  return state;
}

function nearestSpot(spots: readonly DripSpot[], x: number, y: number): DripSpot | null {
  let nearest: DripSpot | null = null;
  let least = Number.POSITIVE_INFINITY;
  for (const spot of spots) {
    const distance = distanceOf(x - spot.x, y - spot.y);
    if (distance > spot.R || distance >= least) continue;
    nearest = spot;
    least = distance;
  }
  return nearest;
}

/** Where a new spot goes: the end of the list, or the place of the weakest one that does not drip. */
function freePlace(spots: readonly DripSpot[]): number {
  if (spots.length < DRIP_MAX_SPOTS) return spots.length;
  let place = -1;
  spots.forEach((spot, index) => {
    if (dripExcess(spot) === 0 && (place < 0 || spot.load < spots[place].load)) place = index;
  });
  return place;
}

/** Each spot has a generator of its own. The order of the draws is part of the format. */
function createSpot(
  stroke: Stroke,
  j: number,
  count: number,
  x: number,
  y: number,
  stretch: number,
  pxPerM: number,
): DripSpot {
  const draw = mulberry32(strokePaint(stroke).seed ^ Math.imul(count, 0x9e3779b1));
  const { size } = stroke;
  const distance = stroke.pts[j * 3 + 2];
  const radiusM = size * 0.001 + distance * SPREAD;
  const scale = capScale(size);
  const r = radiusM * scale * pxPerM * stretch;
  const rMin = radiusM * (1 + glowFactor(distance) * GLOW_RADIUS_MULT) * scale * pxPerM * sideFactor(stretch);
  const width = Math.max(
    2.2,
    size * 0.001 * pxPerM * 1.2,
    (DRIP_WIDTH_K * rMin * (1 + (stretch - 1) * DRIP_TILT_WIDTH)) / sideFactor(stretch),
  );
  const spot: DripSpot = {
    x,
    y,
    R: Math.max(0.02 * pxPerM, 1.1 * r),
    load: 0,
    cnt: 0,
    w0: width * (0.85 + draw() * 0.35),
    lenMul: 0.85 + draw() * 0.4,
    amp: 0.6 + draw() * 0.9,
    f1: TURN / (40 + draw() * 40),
    f2: TURN / (14 + draw() * 14),
    p1: draw() * TURN,
    p2: draw() * TURN,
    drift: (draw() - 0.5) * 0.05,
    pl: (0.08 + draw() * 0.25) * pxPerM,
    ps: (0.008 + draw() * 0.01) * pxPerM,
    rl: 0,
    kMul: 1,
    tail: 0,
    pool: 0,
    cap: 0,
  };
  if (!isMarker(stroke)) return spot;

  spot.rl = Math.max(0.8, size * 0.001 * pxPerM);
  const u = (draw() + draw()) / 2;
  spot.w0 = Math.max(2.6, 1.6 * spot.rl) * (MD_W_MIN + (MD_W_MAX - MD_W_MIN) * u);
  spot.lenMul = (0.6 + 0.7 * u) * (0.9 + 0.2 * draw());
  spot.kMul = 1.5 - 0.9 * u;
  spot.tail = 0.25 + 0.3 * draw();
  spot.pool = 0.7 + 0.8 * u + 0.2 * draw();
  spot.cap = 1.35 + 0.45 * draw();
  spot.amp *= 0.6;
  return spot;
}

/** Draws a piece of a spray drip. Pieces of one drip join, as width and centre follow from length. */
export function drawDripGrowth(
  context: PaintContext,
  { r, g, b }: Stroke,
  { spot, l0, l1 }: DripGrowth,
  ox: number,
  oy: number,
  pxPerM: number,
  sprite: PaintSprite,
  density: number,
): void {
  const x = spot.x + ox;
  const y = spot.y + oy + 0.25 * spot.R;
  if (l0 <= 0) {
    const nest = 0.75 * spot.R;
    context.globalAlpha = Math.min(0.45, 0.12 + density * 0.25);
    context.drawImage(sprite, x - nest, y - 0.8 * nest, 2 * nest, 1.6 * nest);
  }
  context.globalAlpha = Math.min(1, 0.55 + 0.45 * Math.min(1, density));
  context.fillStyle = `rgb(${Math.trunc(r * 0.9)},${Math.trunc(g * 0.9)},${Math.trunc(b * 0.9)})`;
  fillDrip(context, spot, x, y, l0, l1, pxPerM, sprayDripWidth);
  context.globalAlpha = 1;
}

/** Draws a piece of a marker drip, and the pool it runs out of. */
export function drawMarkerDrip(
  context: PaintContext,
  stroke: Stroke,
  { spot, l0, l1, excess }: DripGrowth,
  ox: number,
  oy: number,
  pxPerM: number,
): void {
  const { rl } = spot;
  const x = spot.x + ox;
  const y = spot.y + oy + 0.3 * rl;
  const pool = poolOf(spot, excess);
  context.globalAlpha = 1;
  context.fillStyle = strokePaint(stroke).fill;
  fillEllipse(context, x, y, rl * (1.05 + 0.55 * pool), rl * (1.05 + 0.7 * pool));
  fillDrip(context, spot, x, y, l0, l1, pxPerM, mdWidth);
}

/** The drops at the lower ends of a finished marker stroke's drips. */
export function drawDropCaps(
  context: PaintContext,
  stroke: Stroke,
  W: number,
  H: number,
  pxPerM: number,
  ox: number,
  oy: number,
): void {
  const { spots } = advanceTo(stroke, stroke.n, W, H, pxPerM);
  context.globalAlpha = 1;
  context.fillStyle = strokePaint(stroke).fill;
  for (const spot of spots) {
    const length = dripLen(spot, dripExcess(spot), pxPerM);
    if (length < 2) continue;
    const width = mdWidth(spot, length, pxPerM);
    const radius = Math.max(width * 0.5 * spot.cap, width * 0.5 + 0.6);
    const x = mdX(spot, spot.x + ox, length, 0.05 * pxPerM);
    fillEllipse(context, x, spot.y + oy + 0.3 * spot.rl + length, radius, 1.15 * radius);
  }
}

function poolOf({ pool }: DripSpot, excess: number): number {
  return pool * (1 - Math.exp(-excess / 6));
}

/** Centre of a drip at length t below its top. */
function mdX({ drift, amp, f1, f2, p1, p2 }: DripSpot, x: number, t: number, ramp: number): number {
  const wobble = Math.sin(t * f1 + p1) * 0.65 + Math.sin(t * f2 + p2) * 0.35;
  return x + drift * t + amp * Math.min(1, t / ramp) * wobble;
}

function sprayDripWidth({ w0, pl, ps }: DripSpot, t: number, pxPerM: number): number {
  const thinning = 0.4 + 0.6 * Math.exp(-t / (0.16 * pxPerM));
  const bead = Math.exp(-(((t - pl) / ps) ** 2));
  return Math.max(1, w0 * thinning * (1 + 0.5 * Math.exp(-t / (0.02 * pxPerM)) + 0.38 * bead));
}

function mdWidth({ w0, tail, pl, ps }: DripSpot, t: number, pxPerM: number): number {
  const thinning = tail + (1 - tail) * Math.exp(-t / (0.16 * pxPerM));
  const bead = Math.exp(-(((t - pl) / ps) ** 2));
  return Math.max(1.1, w0 * thinning * (1 + 0.3 * Math.exp(-t / (0.015 * pxPerM)) + 0.25 * bead));
}

/** One path of circles, filled once, so that overlaps do not add up. */
function fillDrip(
  context: PaintContext,
  spot: DripSpot,
  x: number,
  y: number,
  l0: number,
  l1: number,
  pxPerM: number,
  widthAt: (spot: DripSpot, t: number, pxPerM: number) => number,
): void {
  const ramp = 0.05 * pxPerM;
  context.beginPath();
  for (let l = l0 > 0 ? l0 + STEP : 0; ; l += STEP) {
    const t = Math.min(l, l1);
    const radius = widthAt(spot, t, pxPerM) / 2;
    const centre = mdX(spot, x, t, ramp);
    context.moveTo(centre + radius, y + t);
    context.arc(centre, y + t, radius, 0, FULL_TURN);
    if (l >= l1) break;
  }
  context.fill();
}

function fillEllipse(context: PaintContext, x: number, y: number, rx: number, ry: number): void {
  context.beginPath();
  context.ellipse(x, y, rx, ry, 0, 0, FULL_TURN);
  context.fill();
}
