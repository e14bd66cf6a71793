/*
 * Supplies the materials and small furniture parts that the kitchen, living, bedroom and garage
 * models share. N is built once when the module loads, and its materials are handed on by
 * reference. The helpers add their meshes to the group they are given and return nothing. Lengths
 * are in metres, y counts up from the floor, a position names the middle of a part, and fronts
 * face +z.
 */
import type { Group, Material } from 'three';
import { bas, palette, torus, tr } from '../kitFrame';
import { oBox as bx, oCyl as cy, flush, om } from '../primitives';

/** Materials of all interior furnishing. */
export const N = {
  ...palette(om, {
    white: 0xeeeeea,
    white2: 0xd2d4d0,
    cream: 0xe3dcc6,
    grey: 0x7a808a,
    greyD: 0x4a4f57,
    greyL: 0xa3a8b0,
    black: 0x15161a,
    chrome: 0xc0c6d0,
    steel: 0x8a919c,
    steelD: 0x5b626d,
    brass: 0xc9a24a,
    copper: 0xb87333,
    wood: 0x7a4b2a,
    woodD: 0x5a3d26,
    woodL: 0xa77c4a,
    plank: 0x9a6a3a,
    brown: 0x6b4a30,
    cork: 0xb98d5a,
    card: 0xa98b5e,
    cab: 0x9b8a68,
    cabD: 0x7c6d50,
    top: 0x4a4f57,
    tileB: 0x8fb0c0,
    fab1: 0x56627a,
    fab2: 0x7a4a4a,
    fab2D: 0x653c3c,
    fabG: 0x4f6b4a,
    fabY: 0xc9b87a,
    fabB: 0x3a5a7a,
    pillow: 0xe8e4d8,
    red: 0xc23b32,
    redD: 0x9a2e28,
    green: 0x3d6b45,
    yellow: 0xd9b83a,
    orange: 0xe8832a,
    blue: 0x2f5f8f,
    blueD: 0x244a70,
    brick: 0x9a4a3a,
    terra: 0xb2623a,
    leaf: 0x3f7a3a,
    leaf2: 0x5a9a45,
    soil: 0x3a2a1e,
    sand: 0xc9b78a,
    paper: 0xe8e2cc,
    concrete: 0x8b93a6,
    rubber: 0x1c1d21,
    mirror: 0xaec6d6,
    pSky: 0x7fb4d8,
    pGrass: 0x5a8a4a,
    /** A dark screen. */
    scrOff: 0x0b0f14,
  }),
  glass: tr(0x9fc4dc, 0.35),
  water: tr(0x3f8fb5, 0.55),
  ...palette(bas, {
    scrOn: 0x78c4f0,
    scrG: 0x9fe8a0,
    led: 0x4dff9a,
    ledR: 0xff4a30,
    ledB: 0x4fa8ff,
    warm: 0xffd890,
    flame: 0xffa020,
    fire: 0xff8a2a,
    fire2: 0xffd24a,
  }),
  /** Colours of the television's test card. */
  bars: [0xf2f2f2, 0xf2e24a, 0x4ae0e0, 0x4ae04a, 0xe04ae0, 0xe04a4a].map(bas),
};

flush(N.soil, N.white2);

/** Torus, lying flat unless turned. */
export function tor(
  g: Group,
  rad: number,
  tube: number,
  m: Material,
  x: number,
  y: number,
  z: number,
  rx = Math.PI / 2,
  ry = 0,
  rz = 0,
): void {
  torus(g, rad, tube, m, x, y, z, 12, rx, ry, rz);
}

/** Bar handle, upright or lying along x. */
export function handle(g: Group, x: number, y: number, z: number, lying = false): void {
  if (lying) bx(g, 0.14, 0.02, 0.025, N.chrome, x, y, z);
  else bx(g, 0.02, 0.14, 0.025, N.chrome, x, y, z);
}

/** A column of `n` drawer fronts over the height `h` from `y0`, each with a handle. */
export function drawers(
  g: Group,
  n: number,
  w: number,
  y0: number,
  h: number,
  m: Material,
  z: number,
  x = 0,
): void {
  for (let i = 0; i < n; i++) {
    // Fronts are counted from the bottom: three over 0.7 from 0.1 have their middles at about
    // 0.217, 0.45 and 0.683.
    const y = y0 + ((i + 0.5) * h) / n;
    // The 0.02 taken off leaves a gap between neighbours, so h / n has to stay above 0.02.
    bx(g, w, h / n - 0.02, 0.015, m, x, y, z);
    handle(g, x, y, z + 0.015, true);
  }
}

/** Body, worktop and plinth of a kitchen base cabinet; the worktop ends at 0.88 m. */
export function carcass(g: Group, w: number): void {
  bx(g, w, 0.8, 0.58, N.cab, 0, 0.44, 0);
  bx(g, w + 0.02, 0.04, 0.62, N.top, 0, 0.86, 0.01);
  // The plinth's front lies at 0.23, 6 cm behind the body's at 0.29, and its top reaches 2 cm into
  // the body.
  bx(g, w - 0.04, 0.06, 0.5, N.black, 0, 0.03, -0.02);
}

export function kcab(g: Group, w: number, doors = 2): void {
  carcass(g, w);
  for (let i = 1; i < doors; i++) bx(g, 0.015, 0.7, 0.01, N.cabD, -w / 2 + (i * w) / doors, 0.44, 0.292);
  // Each handle sits 0.12 right of its door's middle: with w = 1 and two doors, at -0.13 and 0.37.
  for (let i = 0; i < doors; i++) handle(g, -w / 2 + ((i + 0.5) * w) / doors + 0.12, 0.7, 0.31);
}

/** A bottle `h` metres high. */
export function bottle(g: Group, c: Material, x: number, z: number, h = 0.3): void {
  // Body and neck meet at 0.65 h and together reach h; the radii do not grow with h.
  cy(g, 0.04, 0.04, 0.65 * h, c, x, 0.325 * h, z, 6);
  cy(g, 0.016, 0.02, 0.35 * h, c, x, 0.825 * h, z, 6);
}
