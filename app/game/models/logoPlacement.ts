import { toNumber } from '../sim/math';
import { anglesOf, cylinderDetail, ringDetail, sizeOf, type Turn, turnOfPart } from './partMath';
import type { Part, Point } from './types';

/** Lays logos onto the surface of other parts. Directions are in the model's frame. */

/** Between the logo and the surface, m. */
const GAP = 0.0004;
const MOST_SIZE = 0.08;
const THICKNESS = 0.001;
/** Where a logo looks without a wish: to the front, to the side, up. */
const USUAL: readonly Point[] = [
  [0, 0, 1],
  [1, 0, 0],
  [0, 1, 0],
];

export type LogoFit = Required<Pick<Part, 'x' | 'y' | 'z' | 'rx' | 'ry' | 'rz' | 'sx' | 'sy' | 'sz'>> &
  Pick<Part, 'lr' | 'lt'>;

/** The fields of a logo that lies on a part; null: there is nothing to lie on. */
export function fitLogoToPart(host: Part | undefined, facing?: Point): LogoFit | null {
  if (!host || host.lg) return null;
  const wish = facing && length(facing) > 1e-6 ? unit(facing) : undefined;
  const isCurved = host.s === 'cyl' || host.s === 'tube' || host.s === 'sph';
  return isCurved ? aroundHost(host, wish) : onFace(host, wish);
}

function aroundHost(host: Part, wish: Point | undefined): LogoFit {
  const [a0, a1, a2] = axesOf(turnOfPart(host));
  const [sx, sy, sz] = sizesOf(host);
  const isBall = host.s === 'sph';
  const axis = isBall ? a1 : a2;
  const front = facingAcross(axis, wish) ?? unit(cross(axis, [1, 0, 0]));
  // The cross-section is an ellipse.
  const [alongA, alongB, halfA, halfB, height] = isBall
    ? [a0, a2, sx / 2, sz / 2, sy]
    : [a0, a1, sx / 2, sy / 2, sz];
  let radius = 1 / Math.hypot(dot(front, alongA) / halfA, dot(front, alongB) / halfB);
  let taper = 0;
  if (host.s === 'cyl') {
    const { sg, tp } = cylinderDetail(host);
    taper = (-(1 - tp) * radius) / height;
    radius *= (1 + tp) / 2;
    taper *= cornerMean(sg);
    radius *= cornerMean(sg);
  } else if (host.s === 'tube') radius *= cornerMean(ringDetail(host, 'tube').sg);
  radius += GAP;
  const size = Math.min(0.5 * height, 2 * radius, MOST_SIZE);
  // Whichever end of a can is up, its logo stands upright.
  const isOnHead = axis[1] < -1e-6;
  const up = isOnHead ? times(axis, -1) : axis;
  if (isOnHead) taper = -taper;
  const fit = fitOf(centreOf(host), [cross(up, front), up, front], size);
  fit.lr = r5(radius);
  if (Math.abs(taper) > 0.0005) fit.lt = r5(taper);
  return fit;
}

/** Between the radius at the corners and the distance of the flats of a shape with so many corners. */
function cornerMean(corners: number): number {
  return (1 + Math.cos(Math.PI / corners)) / 2;
}

function facingAcross(axis: Point, wish: Point | undefined): Point | undefined {
  for (const facing of wish ? [wish] : USUAL) {
    const along = dot(facing, axis);
    if (!wish && Math.abs(along) >= 0.8) continue;
    const across = plus(facing, axis, -along);
    if (length(across) > 0.0001) return unit(across);
  }
  return undefined;
}

function onFace(host: Part, wish: Point = USUAL[0]): LogoFit {
  const axes = axesOf(turnOfPart(host));
  const half = sizesOf(host).map((side) => side / 2);
  let face = 0;
  let normal = axes[0];
  let best = Number.NEGATIVE_INFINITY;
  for (const [index, axis] of axes.entries()) {
    for (const sign of [1, -1]) {
      const towards = sign * dot(axis, wish);
      if (towards <= best + 1e-9) continue;
      [best, face, normal] = [towards, index, times(axis, sign)];
    }
  }
  const [first, second] = [0, 1, 2].filter((index) => index !== face);
  const rise = Math.abs(axes[second][1]) - Math.abs(axes[first][1]);
  const upright = rise > 1e-6 || (rise >= -1e-6 && half[second] > half[first]) ? second : first;
  const up = axes[upright][1] < -1e-6 ? times(axes[upright], -1) : axes[upright];
  const size = Math.min(0.8 * 2 * Math.min(half[first], half[second]), MOST_SIZE);
  return fitOf(plus(centreOf(host), normal, half[face] + GAP), [cross(up, normal), up, normal], size);
}

export interface LogoHost {
  index: number;
  dist: number;
  /** Where the logo looks now. */
  facing: Point;
}

/** The part that a logo lies nearest to. */
export function nearestHostFor(parts: readonly Part[], logoIndex: number): LogoHost | null {
  const logo = parts[logoIndex];
  if (!logo) return null;
  const facing = axesOf(turnOfPart(logo))[2];
  let nearest: LogoHost | null = null;
  for (const [index, part] of parts.entries()) {
    if (index === logoIndex || part.lg) continue;
    const from = plus(centreOf(logo), centreOf(part), -1);
    const sizes = sizesOf(part);
    const outside = axesOf(turnOfPart(part)).map((axis, side) =>
      Math.max(0, Math.abs(dot(from, axis)) - sizes[side] / 2),
    );
    // Of two that it touches the smaller one is meant.
    const dist = Math.hypot(...outside) + 0.001 * sizes[0] * sizes[1] * sizes[2];
    if (!nearest || dist < nearest.dist) nearest = { index, dist, facing };
  }
  return nearest;
}

/** The angles of a logo turned about its own upright axis: a bent one goes around its part. */
export function spinLogoAboutAxis(logo: Part, degrees: number): Required<Pick<Part, 'rx' | 'ry' | 'rz'>> {
  const [x, y, z] = axesOf(turnOfPart(logo));
  const angle = (degrees * Math.PI) / 180;
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  return anglesFor([plus(times(x, cos), z, -sin), y, plus(times(x, sin), z, cos)]);
}

type Axes = [x: Point, y: Point, z: Point];

function fitOf([x, y, z]: Point, axes: Axes, size: number): LogoFit {
  const side = r5(size);
  return { x: r5(x), y: r5(y), z: r5(z), ...anglesFor(axes), sx: side, sy: side, sz: THICKNESS };
}

function anglesFor([x, y, z]: Axes) {
  const [rx, ry, rz] = anglesOf([x[0], y[0], z[0], x[1], y[1], z[1], x[2], y[2], z[2]]).map(r5);
  return { rx, ry, rz };
}

function axesOf([a, b, c, d, e, f, g, h, i]: Turn): Axes {
  return [
    [a, d, g],
    [b, e, h],
    [c, f, i],
  ];
}

const r5 = (value: number) => Math.round(value * 1e5) / 1e5 + 0;
const centreOf = ({ x, y, z }: Part): Point => [toNumber(x), toNumber(y), toNumber(z)];
const sizesOf = ({ sx, sy, sz }: Part): Point => [sizeOf(sx), sizeOf(sy), sizeOf(sz)];
const dot = (a: Point, b: Point) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
const times = ([x, y, z]: Point, factor: number): Point => [x * factor, y * factor, z * factor];
const plus = (a: Point, b: Point, factor: number): Point =>
  a.map((value, axis) => value + factor * b[axis]) as Point;
const length = (a: Point) => Math.hypot(...a);
const unit = (a: Point) => times(a, 1 / length(a));
const cross = (a: Point, b: Point): Point => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
];
