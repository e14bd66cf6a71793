import { clamp, toNumber } from '../sim/math';
import { type Part, type Point, TH_DEF } from './types';

const DEGREE = Math.PI / 180;

/** Rotation matrix, row by row. */
export type Turn = [number, number, number, number, number, number, number, number, number];

/** Halves are rounded up; a negative zero becomes 0. */
export function r4(value: number): number {
  return Math.round(value * 10000) / 10000 + 0;
}

const STORED = ['x', 'y', 'z', 'sx', 'sy', 'sz', 'rx', 'ry', 'rz'] as const;

/** Rounds place, size and turn in place, so that stored numbers stay short. */
export function rounded<P extends Part>(part: P): P {
  for (const field of STORED) if (part[field] !== undefined) part[field] = r4(part[field]);
  return part;
}

export function isHexColor(text: unknown): text is string {
  return typeof text === 'string' && /^#[0-9a-f]{6}$/i.test(text);
}

/** Size along one axis: 0 or none counts as 0.1 m. */
export function sizeOf(value: number | undefined): number {
  return value || 0.1;
}

export function cylinderDetail(part: Part): { sg: number; tp: number } {
  return {
    sg: Math.round(clamp(toNumber(part.sg) || 10, 3, 16)),
    tp: clamp(toNumber(part.tp, 1), 0, 1),
  };
}

export function ringDetail(part: Part, shape: 'tube' | 'torus'): { sg: number; th: number; an: number } {
  return {
    sg: Math.round(clamp(toNumber(part.sg) || 12, 3, 24)),
    th: clamp(toNumber(part.th) || TH_DEF[shape], 0.02, 0.95),
    an: clamp(toNumber(part.an) || 360, 20, 360),
  };
}

/** Only a box can be rounded; up to 0.005 counts as sharp. */
export function boxDetail(part: Part): { bv: number; bq: number } {
  const isBox = !NOT_BOXES.has(part.s ?? 'box');
  const bv = isBox ? clamp(toNumber(part.bv), 0, 1) : 0;
  return { bv: bv > 0.005 ? bv : 0, bq: Math.round(clamp(toNumber(part.bq) || 2, 1, 3)) };
}

const NOT_BOXES = new Set<string>(['cyl', 'sph', 'dome', 'wedge', 'tube', 'torus']);

/** R_Y · R_X · R_Z of a part's angles in degrees. */
export function turnOf(rx: number, ry: number, rz: number): Turn {
  const [cx, sx] = [Math.cos(rx * DEGREE), Math.sin(rx * DEGREE)];
  const [cy, sy] = [Math.cos(ry * DEGREE), Math.sin(ry * DEGREE)];
  const [cz, sz] = [Math.cos(rz * DEGREE), Math.sin(rz * DEGREE)];
  return [
    cy * cz + sy * sx * sz,
    -cy * sz + sy * sx * cz,
    sy * cx,
    cx * sz,
    cx * cz,
    -sx,
    -sy * cz + cy * sx * sz,
    sy * sz + cy * sx * cz,
    cy * cx,
  ];
}

/** The angles (degrees, order YXZ) that give a turn. */
export function anglesOf(turn: Turn): Point {
  const [m11, , m13, m21, m22, m23, m31, , m33] = turn;
  const rx = Math.asin(clamp(-m23, -1, 1));
  const free = Math.abs(m23) < 0.9999999;
  const ry = free ? Math.atan2(m13, m33) : Math.atan2(-m31, m11);
  const rz = free ? Math.atan2(m21, m22) : 0;
  return [rx / DEGREE, ry / DEGREE, rz / DEGREE];
}

/** First `b`, then `a`. */
export function joinTurns(a: Turn, b: Turn): Turn {
  const cell = (row: number, column: number) =>
    a[3 * row] * b[column] + a[3 * row + 1] * b[column + 3] + a[3 * row + 2] * b[column + 6];
  return [0, 1, 2].flatMap((row) => [cell(row, 0), cell(row, 1), cell(row, 2)]) as Turn;
}

/** R_X · R_Y · R_Z, the order in which catalog builds turn; `anglesOf` gives the angles of a part for it. */
export function turnXYZ(rx: number, ry: number, rz: number): Turn {
  return joinTurns(turnOf(rx, 0, 0), joinTurns(turnOf(0, ry, 0), turnOf(0, 0, rz)));
}

export function turned(turn: Turn, [x, y, z]: readonly number[]): Point {
  const row = (first: number) => turn[first] * x + turn[first + 1] * y + turn[first + 2] * z;
  return [row(0), row(3), row(6)];
}

/** The turn of a part as it stands. */
export function turnOfPart({ rx = 0, ry = 0, rz = 0 }: Part): Turn {
  return turnOf(rx, ry, rz);
}
