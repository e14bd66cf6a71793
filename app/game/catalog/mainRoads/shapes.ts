import { type Group, Shape, ShapeGeometry, Vector2 } from 'three';
import { bas, grp, palette, QUARTER, tr } from '../kitFrame';
import { gm, OX, oArc, oBox, om, oPlane, put } from '../primitives';

// The frame of the kit: 16 m tiles with a carriageway of 14 m along z. Traffic towards +z drives on the
// west half. Curves join the south and the west edge around the tile corner (-8, 8).

/** Edge of a tile in metres. */
const T = 16;

export const R = {
  asph: OX.asphalt,
  asphT: gm(0x474b55, 5, { userData: { snowK: 0.4 } }),
  wS: OX.lineW,
  yS: OX.lineY,
  wT: gm(0xdcdcdc, 6, { userData: { snowK: 0 } }),
  yT: gm(0xd4b44a, 6, { userData: { snowK: 0 } }),
  bed: gm(0x77757a, 4, { userData: { snowK: 0.3 } }),
  grass: gm(0x3d5f30, 5),
  railF: gm(0x9aa0aa, 6, { userData: { snowK: 0 } }),
  kerbF: gm(0xc4c8d0, 6, { userData: { snowK: 0.5 } }),
  ...palette(om, {
    kerb: 0xc4c8d0,
    conc: 0x9a9da4,
    plat: 0xa3a7b0,
    rail: 0x8a8f98,
    steel: 0x7b8088,
    steelD: 0x3c4250,
    leaf: 0x3a6b34,
    grassB: 0x3d5f30,
    wood: 0x8a6a44,
    yellowB: 0xe2b72f,
    black: 0x15161a,
    orange: 0xe06a1a,
    green: 0x2f5d3a,
  }),
  glass: tr(0x7fb4d8, 0.4),
  ...palette(bas, { lampR: 0xff2a2a, lampG: 0x5dff8a, lampOff: 0x2a2a2a }),
};

type Flat = (typeof R)['asph'];

/** Flat rectangle centred at x, z; one of a whole tile's length overlaps the neighbours. */
export function P(g: Group, w: number, d: number, m: Flat, x: number, z: number, y = 0.03, ry = 0): void {
  const side = (metres: number) => (metres === T ? T + 0.06 : metres);
  oPlane(g, side(w), side(d), m, x, y, z, ry);
}

/** Flat rectangle from corner to corner. */
export function Rc(g: Group, x0: number, x1: number, z0: number, z1: number, m: Flat, y = 0.03): void {
  P(g, x1 - x0, z1 - z0, m, (x0 + x1) / 2, (z0 + z1) / 2, y);
}

/** Flat polygon through points x, z in either direction, facing up; rigid on uneven ground. */
export function poly(g: Group, pts: readonly (readonly [number, number])[], m: Flat, y = 0.03): void {
  const outline = new Shape(pts.map(([x, z]) => new Vector2(x, -z)));
  put(g, new ShapeGeometry(outline).rotateX(-QUARTER), m, 0, y, 0);
}

/** Line of width `w` from one point to another. */
export function Ln(g: Group, x0: number, z0: number, x1: number, z1: number, w: number, m: Flat, y = 0.04) {
  const [dx, dz] = [x1 - x0, z1 - z0];
  P(g, w, Math.hypot(dx, dz), m, (x0 + x1) / 2, (z0 + z1) / 2, y, Math.atan2(dx, dz));
}

/** Carriageway over the whole tile. */
export function hBase(g: Group): void {
  P(g, 14, T, R.asph, 0, 0);
}

/** White line along z at `x`. */
export function lineZ(g: Group, x: number, w: number, z0 = -8, z1 = 8): void {
  Rc(g, x - w / 2, x + w / 2, z0, z1, R.wS, 0.04);
}

export function edgeLines(g: Group, z0 = -8, z1 = 8): void {
  for (const x of [-6.7, 6.7]) lineZ(g, x, 0.12, z0, z1);
}

/** One dash of a lane line, 3 m long. */
export function dash(g: Group, x: number, z: number, w = 0.12): void {
  P(g, w, 3, R.wS, x, z, 0.04);
}

/** The two dashes of a tile: 3 m long with gaps of 5 m, also from tile to tile. */
export function dashZ(g: Group, x: number, w = 0.12, z0 = -4, z1 = 4): void {
  for (const z of [z0, z1]) dash(g, x, z, w);
}

/** Double centre line. */
export function dbl(g: Group, z0 = -8, z1 = 8): void {
  for (const x of [-0.13, 0.13]) P(g, 0.1, z1 - z0, R.yS, x, (z0 + z1) / 2, 0.04);
}

/** Markings of a straight main road. */
export function hMarks(g: Group): void {
  edgeLines(g);
  for (const x of [-3.5, 3.5]) dashZ(g, x);
  dbl(g);
}

/** Quarter ring around the tile corner. */
export function ring(g: Group, r0: number, r1: number, m: Flat, y = 0.03, seg = 32): void {
  oArc(g, r0, r1, 0, QUARTER, m, -8, y, 8, seg);
}

/** Line of width `w` along a curve of radius `r`. */
export function arcLine(g: Group, r: number, w: number, m: Flat, y = 0.04): void {
  ring(g, r - w / 2, r + w / 2, m, y, 28);
}

/** Dashes along a curve: two that continue the pattern of the straights, on a short one a single dash. */
export function arcDash(g: Group, rr: number, w: number, cx = -8, cz = 8, len = 3): void {
  const tot = rr * QUARTER;
  const starts = tot < 11 ? [(tot - len) / 2] : [2.5, tot - 2.5 - len];
  for (const s0 of starts) {
    oArc(g, rr - w / 2, rr + w / 2, s0 / rr, (s0 + len) / rr, R.wS, cx, 0.04, cz, 6);
  }
}

/** Wall of `n` boxes along a curve. */
export function arcWall(g: Group, r: number, w: number, h: number, m: Flat, y: number, n: number): void {
  const step = QUARTER / n;
  for (let i = 0; i < n; i++) {
    const a = (i + 0.5) * step;
    const [x, z] = [-8 + r * Math.cos(a), 8 - r * Math.sin(a)];
    oBox(g, w, h, r * step * 1.05, m, x, y, z).rotation.y = Math.atan2(-Math.sin(a), -Math.cos(a));
  }
}

/** Zebra crossing over the whole carriageway; bars closer to the middle than `skip` are left out. */
export function zebraBars(g: Group, z0: number, z1: number, skip = 0, y = 0.05): void {
  for (let i = 0; i < 12; i++) {
    const x = -6.6 + 1.2 * i;
    if (Math.abs(x) >= skip) P(g, 0.6, z1 - z0, R.wT, x, (z0 + z1) / 2, y);
  }
}

function shaft(p: Group, z0: number, z1: number, w = 0.26): void {
  P(p, w, z1 - z0, R.wT, 0, (z0 + z1) / 2, 0);
}

function tip(p: Group, zb: number, za: number, half = 0.55): void {
  const corners = [
    [0, za],
    [-half, zb],
    [half, zb],
  ] as const;
  poly(p, corners, R.wT, 0);
}

/** Lane arrow in the direction of travel +z: "l" turns left, "sr" goes straight on and right. */
function arrow(g: Group, x: number, z: number, kind: 'l' | 'sr'): void {
  const p = grp(g, 0, x, z, 0.05);
  if (kind === 'sr') {
    shaft(p, -1.3, 0.5);
    tip(p, 0.5, 1.4);
  } else {
    shaft(p, -1.3, 0.15);
  }
  const branch = kind === 'sr' ? grp(p, -QUARTER / 2, 0, -0.3) : grp(p, QUARTER / 2, 0, 0.15);
  shaft(branch, 0, 0.7);
  tip(branch, 0.7, 1.6);
}

/** Turn lanes of the west half before a junction in the south; `flip`: of the east half, in the north. */
export function approachHalf(g: Group, flip: boolean): void {
  const half = grp(g, flip ? Math.PI : 0);
  // Up to the double line, which lies at the same height.
  Rc(half, -7, -0.2, 4.2, 4.6, R.wS, 0.04);
  dash(half, -3.5, -4);
  lineZ(half, -3.5, 0.12, -2, 4.2);
  for (const z of [2, -4.5]) {
    arrow(half, -1.75, z, 'l');
    arrow(half, -5.25, z, 'sr');
  }
}
