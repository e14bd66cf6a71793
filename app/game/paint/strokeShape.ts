import { smooth } from '../sim/math';
import { mulberry32, type Random } from '../sim/random';
import { DENSITY_MAX, dequantize, MARKER_CAP, Q, ROLLER_CAP, type Stroke, strokeSeed } from './StrokeCodec';

/** Pixels per metre at most; the server lays its pictures out in the same way. */
const PX_PER_M = 256;
/** Longest side of a wall's texture, pixels. */
export const MAX_TEX = 2048;
const MIN_TEX = 64;
/** Pixels that spray mist reaches over an edge; the margin of a server picture. */
export const SPILL_PX = 96;
/** Height of the roller's contact band on the wall, in metres. */
export const ROLLER_NAP_H = 0.035;

/** Metres of radius added per centimetre of distance. */
export const SPREAD = 0.0005;
export const GLOW_RADIUS_MULT = 3.5;
const GLOW_FROM_CM = 50;
const GLOW_TO_CM = 220;
const TILT_MAX_STRETCH = 3.2;
/** Sine of 30 degrees: up to there a spot stays round. */
const TILT_DEADZONE = 0.5;
const TILT_SIDE = 0.6;
const TILT_LONG = 0.9;

export interface SurfaceLayout {
  pxPerM: number;
  W: number;
  H: number;
}

/** Texture size of a wall: 256 pixels per metre, fewer on walls longer than 8 m. */
export function surfaceLayout(widthM: number, heightM: number): SurfaceLayout {
  const pxPerM = Math.min(PX_PER_M, MAX_TEX / Math.max(widthM, heightM));
  const side = (metres: number) => Math.max(MIN_TEX, Math.round(metres * pxPerM));
  return { pxPerM, W: side(widthM), H: side(heightM) };
}

/**
 * Generator of one stroke on one surface. The state is computed in doubles, whose rounding is part of the
 * format: 32-bit products would scatter stored paint differently.
 */
export function createRng(seed: number, surfaceId: number): Random {
  return mulberry32((seed * 2654435761 + surfaceId * 40503) >>> 0);
}

/** Noise in [−1, 1) that draws from no generator. */
export function hashNoise(seed: number, k: number): number {
  let h = Math.imul(seed ^ Math.imul(k + 1, 0x9e3779b1), 0x85ebca6b);
  h = Math.imul(h ^ (h >>> 13), 0xc2b2ae35);
  return ((h ^ (h >>> 16)) >>> 0) / 2147483648 - 1;
}

/** What is fixed about a stroke's paint from its first point on. */
export interface StrokePaint {
  seed: number;
  fill: string;
}

const paints = new WeakMap<Stroke, StrokePaint>();

export function strokePaint(stroke: Stroke): StrokePaint {
  let paint = paints.get(stroke);
  if (!paint) {
    paint = { seed: strokeSeed(stroke), fill: `rgb(${stroke.r},${stroke.g},${stroke.b})` };
    paints.set(stroke, paint);
  }
  return paint;
}

export function densityOf({ flow, dense }: Stroke): number {
  return (flow / 255) * (dense ? DENSITY_MAX : 1);
}

/** Line width of small and large caps in the tilted look. */
export function capScale(size: number): number {
  if (size <= 3) return 0.55;
  return size >= 20 ? 1.45 : 1;
}

/** How far the spray has turned from a jet into mist: 0 near the wall, 1 far from it. */
export function glowFactor(distanceCm: number): number {
  return smooth(GLOW_FROM_CM, GLOW_TO_CM, distanceCm);
}

/** How long a spot gets under a slanting ray: 1 to 3.2. */
export function tiltStretch(a: number, b: number): number {
  const square = ((a - 127) / 127) ** 2 + ((b - 127) / 127) ** 2;
  if (square <= 0.0025) return 1;
  const slant = Math.max(0, (Math.sqrt(square) - TILT_DEADZONE) / (1 - TILT_DEADZONE));
  return slant <= 0 ? 1 : Math.min(TILT_MAX_STRETCH, 1 / Math.sqrt(Math.max(0, 1 - slant * slant)));
}

export const longFactor = (stretch: number) => 1 + (stretch - 1) * TILT_LONG;
export const sideFactor = (stretch: number) => 1 + (stretch - 1) * TILT_SIDE;

/** A spot's shape: its stretch and the direction of its long axis in pixels, y down. */
export interface TiltGeometry {
  stretch: number;
  ex: number;
  ey: number;
}

export const ROUND: Readonly<TiltGeometry> = { stretch: 1, ex: 1, ey: 0 };

export function tiltGeom(a: number, b: number): Readonly<TiltGeometry> {
  const tu = (a - 127) / 127;
  const tv = (b - 127) / 127;
  const square = tu * tu + tv * tv;
  if (square <= 0.0025) return ROUND;
  const sine = Math.sqrt(square);
  return { stretch: tiltStretch(a, b), ex: tu / sine, ey: -tv / sine };
}

/** On an edge of the surface. Such points join two panels: both draw them, so neither passes them on. */
export function isEdgePoint({ pts }: Stroke, i: number): boolean {
  const qu = pts[i * 3];
  const qv = pts[i * 3 + 1];
  return qu === 0 || qu === Q - 1 || qv === 0 || qv === Q - 1;
}

/** A vertical roller stroke is one that carries directions. */
export function isVerticalRoller({ cap, tilt }: Stroke): boolean {
  return cap === ROLLER_CAP && !!tilt;
}

export const isMarker = (stroke: Stroke) => stroke.cap === MARKER_CAP;

/** `Math.hypot` may round differently from one engine to the next, and the number of stamps hangs on it. */
export function distanceOf(dx: number, dy: number): number {
  return Math.sqrt(dx * dx + dy * dy);
}

/** Surface coordinates to pixels; v grows upwards, y downwards. */
export const pixelX = ({ pts }: Stroke, i: number, W: number) => dequantize(pts[i * 3]) * W;
export const pixelY = ({ pts }: Stroke, i: number, H: number) => (1 - dequantize(pts[i * 3 + 1])) * H;
