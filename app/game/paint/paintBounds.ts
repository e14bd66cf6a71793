import { CAP_PROFILES } from './capProfiles';
import { DRIP_REACH_M } from './drips';
import { ROLLER_CAP, type Stroke } from './StrokeCodec';
import {
  capScale,
  GLOW_RADIUS_MULT,
  glowFactor,
  isMarker,
  longFactor,
  pixelX,
  pixelY,
  ROLLER_NAP_H,
  SPREAD,
  tiltStretch,
} from './strokeShape';

/** Pixels, not clipped to any canvas. */
export interface Bounds {
  x0: number;
  y0: number;
  x1: number;
  y1: number;
}

/** Whether paint of point i, with its segment, can land on a canvas of Wn × Hn pixels at the given shift. */
export function reachesSurface(
  stroke: Stroke,
  i: number,
  W: number,
  H: number,
  pxPerM: number,
  ox: number,
  oy: number,
  Wn: number,
  Hn: number,
): boolean {
  const from = Math.max(0, i - 1);
  const drips = canDrip(stroke);
  const reach =
    Math.max(reachPx(stroke, i, pxPerM, i), reachPx(stroke, from, pxPerM, from)) + (drips ? 8 : 0);
  const x0 = pixelX(stroke, from, W) + ox;
  const y0 = pixelY(stroke, from, H) + oy;
  const x1 = pixelX(stroke, i, W) + ox;
  const y1 = pixelY(stroke, i, H) + oy;
  return (
    Math.min(x0, x1) - reach <= Wn &&
    Math.max(x0, x1) + reach >= 0 &&
    Math.min(y0, y1) - reach <= Hn &&
    Math.max(y0, y1) + reach + (drips ? DRIP_REACH_M * pxPerM : 0) >= 0
  );
}

/** Writes into `out` the rectangle outside which drawing point i changes nothing. */
export function pointBounds(
  stroke: Stroke,
  i: number,
  W: number,
  H: number,
  pxPerM: number,
  ox: number,
  oy: number,
  out: Bounds,
): Bounds {
  const from = Math.max(0, i - 1);
  const drips = canDrip(stroke);
  const reach = Math.max(reachPx(stroke, i, pxPerM, i), reachPx(stroke, from, pxPerM, i)) + (drips ? 10 : 2);
  const x0 = pixelX(stroke, from, W) + ox;
  const y0 = pixelY(stroke, from, H) + oy;
  const x1 = pixelX(stroke, i, W) + ox;
  const y1 = pixelY(stroke, i, H) + oy;
  out.x0 = Math.min(x0, x1) - reach;
  out.y0 = Math.min(y0, y1) - reach;
  out.x1 = Math.max(x0, x1) + reach;
  out.y1 = Math.max(y0, y1) + reach + (drips ? DRIP_REACH_M * pxPerM : 0);
  return out;
}

export function canDrip(stroke: Stroke): boolean {
  return !!stroke.tilt || isMarker(stroke);
}

/** Pixels round a point within which its paint lands, with the slant of the ray at point `slantOf`. */
function reachPx(stroke: Stroke, i: number, pxPerM: number, slantOf: number): number {
  const { cap, size, pts, tilt } = stroke;
  if (isMarker(stroke)) return size * 0.001 * pxPerM + 4;
  if (cap === ROLLER_CAP) return Math.hypot(size * 0.001, ROLLER_NAP_H / 2) * pxPerM + 3;
  const distance = pts[i * 3 + 2];
  const radius = (size * 0.001 + distance * SPREAD) * pxPerM;
  const widened = CAP_PROFILES[cap]?.reachMul ?? 1;
  if (!tilt) return radius * 2 * widened + 4;
  const spot = radius * (1 + glowFactor(distance) * GLOW_RADIUS_MULT) * capScale(size);
  return spot * longFactor(tiltStretch(tilt[slantOf * 2], tilt[slantOf * 2 + 1])) * 1.9 * widened + 4;
}
