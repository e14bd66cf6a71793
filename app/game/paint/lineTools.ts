import type { CapProfile } from './capProfiles';
import { drawMarkerDrip, dripGrowth } from './drips';
import { FULL_TURN, type PaintContext, type PaintSprite } from './paintContext';
import { DRIP_PX, type Pace, STAMP_PX } from './paintPace';
import type { Stroke } from './StrokeCodec';
import {
  densityOf,
  distanceOf,
  glowFactor,
  hashNoise,
  isVerticalRoller,
  pixelX,
  pixelY,
  ROLLER_NAP_H,
  SPREAD,
  strokePaint,
} from './strokeShape';

/** Coverage of one pass of the roller at density 1, and at most. */
const ROLLER_PASS = 0.32;
const ROLLER_PASS_MAX = 0.8;
/** Share of a pass that dragging the roller sideways lays down. */
const ROLLER_SKID = 0.25;
/** Coverage of the calligraphy nib at density 1. */
const CHISEL_COVER = 0.85;

export interface Point {
  x: number;
  y: number;
}

export function drawMarkerPoint(
  context: PaintContext,
  W: number,
  H: number,
  pxPerM: number,
  stroke: Stroke,
  i: number,
  ox: number,
  oy: number,
  pace: Pace,
): void {
  const from = Math.max(0, i - 1);
  const x0 = pixelX(stroke, from, W) + ox;
  const y0 = pixelY(stroke, from, H) + oy;
  const x1 = pixelX(stroke, i, W) + ox;
  const y1 = pixelY(stroke, i, H) + oy;
  const radius = Math.max(0.8, stroke.size * 0.001 * pxPerM);
  const { fill } = strokePaint(stroke);
  context.globalAlpha = 1;
  context.beginPath();
  if (x0 !== x1 || y0 !== y1) {
    context.strokeStyle = fill;
    context.lineWidth = 2 * radius;
    context.lineCap = 'round';
    context.moveTo(x0, y0);
    context.lineTo(x1, y1);
    context.stroke();
  } else {
    context.fillStyle = fill;
    context.arc(x1, y1, radius, 0, FULL_TURN);
    context.fill();
  }

  pace.pixels -= 2 * radius * (distanceOf(x1 - x0, y1 - y0) + 2 * radius) + STAMP_PX;

  const growth = dripGrowth(stroke, i, W, H, pxPerM);
  if (!growth) return;
  drawMarkerDrip(context, stroke, growth, ox, oy, pxPerM);
  pace.pixels -= DRIP_PX;
}

/** After `drawn` stamps; answers how many are drawn when the pace asks for a pause, else 0. */
export function drawRollerPoint(
  context: PaintContext,
  W: number,
  H: number,
  pxPerM: number,
  stroke: Stroke,
  i: number,
  ox: number,
  oy: number,
  pace: Pace,
  drawn: number,
): number {
  const from = Math.max(0, i - 1);
  const x0 = pixelX(stroke, from, W) + ox;
  const y0 = pixelY(stroke, from, H) + oy;
  const x1 = pixelX(stroke, i, W) + ox;
  const y1 = pixelY(stroke, i, H) + oy;
  const travel = distanceOf(x1 - x0, y1 - y0);
  // A roller that does not move lays no paint.
  if (i > 0 && travel < 0.3) return 0;

  const vertical = isVerticalRoller(stroke);
  const halfLength = Math.max(2, stroke.size * 0.001 * pxPerM);
  const halfBand = Math.max(1, ROLLER_NAP_H * 0.5 * pxPerM);
  const rx = vertical ? halfBand : halfLength;
  const ry = vertical ? halfLength : halfBand;
  const spacing = Math.max(0.75, 0.6 * halfBand);
  const stamps = Math.max(1, Math.ceil(travel / spacing));

  const across = travel > 0 ? Math.abs(x1 - x0) / travel : vertical ? 1 : 0;
  const along = travel > 0 ? Math.abs(y1 - y0) / travel : vertical ? 0 : 1;
  const rolling = vertical ? across : along;
  const dragging = vertical ? along : across;
  const path = travel > 0 ? travel / stamps : spacing;
  const exposure = (path * (rolling + dragging * ROLLER_SKID * (halfBand / halfLength))) / (2 * halfBand);
  const coverage = Math.min(ROLLER_PASS_MAX, ROLLER_PASS * densityOf(stroke));
  const alpha = Math.min(0.92, Math.max(0.01, 1 - (1 - coverage) ** exposure));
  const ridge = Math.max(1, 0.04 * halfLength);

  context.fillStyle = strokePaint(stroke).fill;
  for (let k = drawn + 1; k <= stamps; k++) {
    const t = k / stamps;
    const left = x0 + (x1 - x0) * t - rx;
    const top = y0 + (y1 - y0) * t - ry;
    context.globalAlpha = alpha;
    context.fillRect(left, top, 2 * rx, 2 * ry);
    context.globalAlpha = Math.min(1, 1.5 * alpha);
    if (vertical) {
      context.fillRect(left, top, 2 * rx, ridge);
      context.fillRect(left, top + 2 * ry - ridge, 2 * rx, ridge);
    } else {
      context.fillRect(left, top, ridge, 2 * ry);
      context.fillRect(left + 2 * rx - ridge, top, ridge, 2 * ry);
    }
    pace.pixels -= 4 * rx * ry + STAMP_PX;
    if (pace.pixels <= 0 && k < stamps) {
      context.globalAlpha = 1;
      return k;
    }
  }
  context.globalAlpha = 1;
  return 0;
}

/** Half length of the calligraphy nib in metres. */
export function chiselLen({ chisel }: CapProfile, size: number, distanceCm: number): number {
  return (size * 0.001 + distanceCm * SPREAD * 0.5) * (chisel?.len ?? 0);
}

/** One segment of a flat nib, from (x0, y0) to (x1, y1) in pixels, with the distances in cm. */
export function drawChiselPoint(
  context: PaintContext,
  pxPerM: number,
  sprite: PaintSprite,
  stroke: Stroke,
  i: number,
  x0: number,
  y0: number,
  d0: number,
  x1: number,
  y1: number,
  d1: number,
  profile: CapProfile,
  density: number,
  pace: Pace,
): void {
  const { angle, ratio } = profile.chisel!;
  const { seed, fill } = strokePaint(stroke);
  const turn = (angle * Math.PI) / 180;
  const ux = Math.cos(turn);
  const uy = -Math.sin(turn);
  const nx = -uy;
  const ny = ux;
  const L0 = Math.max(1.5, chiselLen(profile, stroke.size, d0) * pxPerM);
  const L1 = Math.max(1.5, chiselLen(profile, stroke.size, d1) * pxPerM);
  const T0 = Math.max(0.6, L0 * ratio);
  const T1 = Math.max(0.6, L1 * ratio);
  const far = glowFactor(d1);
  const corner = (x: number, y: number, along: number, across: number): Point => ({
    x: x + ux * along + nx * across,
    y: y + uy * along + ny * across,
  });

  const mist = Math.max(3 * T1, 0.22 * L1);
  context.globalAlpha = 0.05 * Math.min(1, density) * (1 - far);
  context.setTransform(ux * 1.15 * L1, uy * 1.15 * L1, nx * mist, ny * mist, x1, y1);
  context.drawImage(sprite, -1, -1, 2, 2);
  context.setTransform(1, 0, 0, 1, 0, 0);

  const corners: Point[] = [];
  for (const a of [-1, 1]) for (const b of [-1, 1]) corners.push(corner(x0, y0, L0 * a, T0 * b));
  for (const a of [-1, 1]) for (const b of [-1, 1]) corners.push(corner(x1, y1, L1 * a, T1 * b));
  const coverage = (1 - (1 - CHISEL_COVER) ** Math.max(0, density)) * (1 - 0.45 * far);
  context.globalAlpha = coverage;
  context.fillStyle = fill;
  context.beginPath();
  addPolygon(context, convexHull(corners));
  if (i > 0 && coverage < 0.995) {
    // What the previous point painted is left out, so joins show no stripe.
    const L = Math.max(0, L0 - 0.5);
    const T = Math.max(0, T0 - 0.5);
    addPolygon(context, [
      corner(x0, y0, -L, -T),
      corner(x0, y0, L, -T),
      corner(x0, y0, L, T),
      corner(x0, y0, -L, T),
    ]);
    context.fill('evenodd');
  } else {
    context.fill('nonzero');
  }

  context.globalAlpha = 0.45 * Math.min(1, density);
  for (let k = 0; k < 2; k++) {
    const index = 6 * i + 3 * k + 100;
    if (hashNoise(seed, index + 2) < -0.3) continue;
    const b = hashNoise(seed, index + 1);
    const along = hashNoise(seed, index) * L1 * 1.1;
    const side = (b < 0 ? -1 : 1) * (T1 + Math.abs(b) * L1 * 0.35);
    context.fillRect(x1 + ux * along + nx * side, y1 + uy * along + ny * side, 1, 1);
  }
  context.globalAlpha = 1;
  pace.pixels -= 2 * L1 * (2 * mist + distanceOf(x1 - x0, y1 - y0)) + 2 * STAMP_PX;
}

function addPolygon(context: PaintContext, corners: readonly Point[]): void {
  corners.forEach(({ x, y }, index) => {
    if (index === 0) context.moveTo(x, y);
    else context.lineTo(x, y);
  });
  context.closePath();
}

/** Andrew's monotone chain. */
export function convexHull(points: readonly Point[]): Point[] {
  const sorted = [...points].sort((a, b) => a.x - b.x || a.y - b.y);
  const lower = hullChain(sorted);
  const upper = hullChain(sorted.reverse());
  return [...lower.slice(0, -1), ...upper.slice(0, -1)];
}

function hullChain(points: readonly Point[]): Point[] {
  const chain: Point[] = [];
  for (const point of points) {
    while (chain.length >= 2 && hullCross(chain[chain.length - 2], chain[chain.length - 1], point) <= 0)
      chain.pop();
    chain.push(point);
  }
  return chain;
}

function hullCross(a: Point, b: Point, p: Point): number {
  return (b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x);
}
