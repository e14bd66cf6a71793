import type { Part, Point, Shape } from './types';

/** Colours that the built-in item models share. */
export const DK = '#2a2d2a';
export const DK2 = '#3a3d38';
export const DARK = '#2a2c31';
export const BRASS = '#c9a24a';
export const BRASS_D = '#a47f31';
export const STEEL = '#b9bcc4';
export const INK = '#16171a';
export const RING = '#b9bcc4';
export const SILVER = '#d6d9de';
export const GOLD = '#b9985c';
export const GOLD_D = '#8f7340';
export const MILK = '#e8ecee';
export const MILK_D = '#cfd5d9';
export const VALVE = '#f8f9fa';
export const WEB = '#e9e4d2';
export const STEEL_L = '#c9ccd2';
export const STEEL_D = '#8a93a2';
export const GATE = '#d9483a';
export const ROPE_D = '#b39d68';
export const STRAP_B = '#2f6fd0';
export const HANDLE = '#e0702a';
export const PLASTIC = '#e9e9e4';
export const METAL = '#9aa0a8';

/** A part with every base field, as all built-in item models are made. */
export type SolidPart = Part &
  Required<Pick<Part, 'n' | 's' | 'c' | 'x' | 'y' | 'z' | 'sx' | 'sy' | 'sz' | 'rx' | 'ry' | 'rz'>>;

type Extra = Pick<Part, 'sg' | 'tp' | 'th' | 'an' | 'bv' | 'bq'>;
/** Middle and size before the turn. */
export type Box = [x: number, y: number, z: number, sx: number, sy: number, sz: number];
type Turned = [...Box, rx?: number, ry?: number, rz?: number, extra?: Extra];

const DEGREES = 180 / Math.PI;

/** A solid without a turn. */
export function P(n: string, s: Shape, c: string, ...[x, y, z, sx, sy, sz]: Box): SolidPart {
  return { n, s, c, x, y, z, sx, sy, sz, rx: 0, ry: 0, rz: 0 };
}

/** A turned solid. */
export function PT(
  n: string,
  s: Shape,
  c: string,
  ...[x, y, z, sx, sy, sz, rx = 0, ry = 0, rz = 0, extra]: Turned
): SolidPart {
  return { ...P(n, s, c, x, y, z, sx, sy, sz), rx, ry, rz, ...extra };
}

/** A box, or what `more` makes of it. */
export function block(n: string, c: string, at: Box, more: Partial<Part> = {}): Part {
  return { ...P(n, 'box', c, ...at), ...more };
}

/** A cylinder standing on the vertical axis. */
export function CY(n: string, c: string, y: number, d: number, h: number): SolidPart {
  return PT(n, 'cyl', c, 0, y, 0, d, d, h, 90, 0, 0, { sg: 16 });
}

/** The same, narrowing upward. */
export function CT(n: string, c: string, y: number, d: number, h: number, tp: number): SolidPart {
  return PT(n, 'cyl', c, 0, y, 0, d, d, h, -90, 0, 0, { sg: 16, tp });
}

export function BX(
  n: string,
  c: string,
  ...[x, y, z, sx, sy, sz, rz, extra]: [...Box, rz?: number, extra?: Extra]
): SolidPart {
  return PT(n, 'box', c, x, y, z, sx, sy, sz, 0, 0, rz, extra);
}

/** A thin plate on the front of a standing cylinder of radius r, following its curve. */
export function tile(
  n: string,
  c: string,
  x: number,
  y: number,
  w: number,
  h: number,
  r: number,
  depth = 0.0012,
): SolidPart {
  const z = Math.sqrt(Math.max(r * r - x * x, 0)) + depth / 2 - 0.0002;
  const around = Math.asin(Math.max(-0.95, Math.min(0.95, x / r))) * DEGREES;
  return PT(n, 'box', c, x, y, z, w, h, depth, 0, around);
}

/** A solid whose Z axis runs from a to b. */
export function SEG(
  n: string,
  s: Shape,
  c: string,
  a: Point,
  b: Point,
  t: number,
  t2 = t,
  extra: Extra = {},
): SolidPart {
  const [dx, dy, dz] = [b[0] - a[0], b[1] - a[1], b[2] - a[2]];
  const length = Math.hypot(dx, dy, dz) || 0.001;
  const middle = a.map((value, axis) => (value + b[axis]) / 2) as Point;
  const rx = -Math.asin(Math.max(-1, Math.min(1, dy / length))) * DEGREES;
  return PT(n, s, c, ...middle, t, t2, length, rx, Math.atan2(dx, dz) * DEGREES, 0, extra);
}

type Ring = [...Box, th?: number, sg?: number];

/** A standing ring of webbing. */
export function LOOP(n: string, c: string, ...[x, y, z, sx, sy, sz, th = 0.28, sg = 20]: Ring): SolidPart {
  return PT(n, 'tube', c, x, y, z, sx, sy, sz, 90, 0, 0, { th, sg });
}

/** A flat ring that faces the front: carabiner, eye. */
export function OVAL(n: string, c: string, ...[x, y, z, sx, sy, sz, th = 0.3, sg = 14]: Ring): SolidPart {
  return PT(n, 'torus', c, x, y, z, sx, sy, sz, 0, 0, 0, { th, sg });
}

/** The cap of a spray can on a valve ring at height y0, its nozzle toward the front: five parts. */
export function sprayCapParts(
  y0: number,
  foot = INK,
  insD = 0.0135,
  holeD = 0.0014,
  sink = 0.003,
): SolidPart[] {
  const [footH, bodyH, lidH, bodyD, taper] = [0.005, 0.02, 0.003, 0.034, 0.9];
  const bottom = y0 - sink;
  const middle = bottom + footH + bodyH / 2;
  const surface = (bodyD / 2) * 0.95;
  const back = Math.sqrt(surface ** 2 - (insD / 2) ** 2) - 0.001;
  const front = surface + 0.0028;
  const insert = PT('Düsen-Einsatz', 'cyl', 'acc', 0, middle, (back + front) / 2, insD, insD, front - back);
  const hole = PT('Sprühloch', 'cyl', '#050506', 0, middle, front, holeD, holeD, 0.0025);
  return [
    CY('Cap Fuß', foot, bottom + footH / 2, 0.04, footH),
    CT('Cap', INK, middle, bodyD, bodyH, taper),
    CY('Cap Deckel', '#25272c', bottom + footH + bodyH + lidH / 2, bodyD * taper * 0.92, lidH),
    { ...insert, sg: 14 },
    { ...hole, sg: 8 },
  ];
}
