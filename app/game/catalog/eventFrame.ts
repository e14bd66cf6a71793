import { type Group, Vector3 } from 'three';
import { bas, palette, tr } from './kitFrame';
import { flush, oBox, oCyl, om, type Surface } from './primitives';

/** What the kits of the seasonal events share: materials, limbs, pumpkins and candy canes. */
export { QUARTER, rot as evRot } from './kitFrame';

const phantom = tr(0xe8f0ff, 0.72);
phantom.emissive.set(0x2a3550);

const ice = om(0xa8d8f0);
ice.emissive.set(0x1a3a50);

/** Equal colours (`eye`, `lY`) stay separate materials: merged meshes number the faces. */
export const EV = {
  ...palette(om, {
    pumpkin: 0xe8761a,
    pumpkinD: 0xb85a10,
    stem: 0x3e5a28,
    stone: 0x7d8088,
    stoneD: 0x5c5f66,
    tree: 0x1f5a30,
    gift: 0xb3262e,
    giftB: 0x2f6fb0,
    snow: 0xe8eef5,
    moss: 0x4a5a3a,
    earth: 0x3a2a1e,
    bone: 0xe0d8c0,
    dkwood: 0x2e2218,
    woodL: 0x4a3322,
    iron: 0x2a2d33,
    black: 0x15151a,
    purple: 0x4a2c60,
    dkwall: 0x3b3340,
    straw: 0xc9a94c,
    cloth: 0x7a4a2a,
    gold: 0xd9b83a,
    candle: 0xeae0c8,
    sack: 0x8a5a2a,
    red: 0xc23b32,
    giftG: 0x2f7a3f,
    ginger: 0x9a5a2a,
    choc: 0x4a2a1a,
    icing: 0xf4f4f4,
    carrot: 0xe8832a,
    fur: 0x8a6a4a,
    furD: 0x5a4230,
    brick: 0x8a4a38,
    floorI: 0xcfd9e6,
  }),
  ...palette(bas, {
    eye: 0xffd24a,
    star: 0xffe27a,
    glowG: 0x6dff3a,
    glowR: 0xff2a2a,
    flame: 0xffc04a,
    warm: 0xffd89a,
    nose: 0xff3030,
    lR: 0xff3a3a,
    lB: 0x4a8aff,
    lY: 0xffd24a,
    lG: 0x4aff7a,
  }),
  phantom,
  ice,
};

flush(EV.floorI, EV.icing, EV.tree);

export type Point = readonly [number, number, number];

const UP = new Vector3(0, 1, 0);

/** A limb, branch or strut of radius `r0` at `a` and `r1` at `b`; returns `b`, where the next one can start. */
export function evLimb(g: Group, mat: Surface, r0: number, r1: number, a: Point, b: Point): Point {
  const along = new Vector3(b[0] - a[0], b[1] - a[1], b[2] - a[2]);
  const length = along.length();
  const [x, y, z] = a.map((start, axis) => (start + b[axis]) / 2);
  oCyl(g, r1, r0, length, mat, x, y, z, 5).quaternion.setFromUnitVectors(UP, along.divideScalar(length));
  return b;
}

/** A pumpkin of size `s` standing at height `y0`, its face towards +z. */
export function evPump(g: Group, x: number, z: number, s: number, face: boolean, y0 = 0): void {
  oCyl(g, 0.38 * s, 0.38 * s, 0.5 * s, EV.pumpkin, x, y0 + 0.3 * s, z);
  oCyl(g, 0.3 * s, 0.38 * s, 0.12 * s, EV.pumpkinD, x, y0 + 0.02 * s, z);
  oCyl(g, 0.06 * s, 0.07 * s, 0.18 * s, EV.stem, x, y0 + 0.62 * s, z, 5);
  if (!face) return;
  for (const side of [-0.14, 0.14]) {
    oBox(g, 0.1 * s, 0.1 * s, 0.04 * s, EV.eye, x + side * s, y0 + 0.35 * s, z + 0.37 * s);
  }
  oBox(g, 0.26 * s, 0.06 * s, 0.04 * s, EV.eye, x, y0 + 0.2 * s, z + 0.38 * s);
}

/** A red and white candy cane 2.7 m high, its hook bending towards +x. */
export function evCane(g: Group, x: number, z: number): void {
  for (let i = 0; i < 8; i++) oCyl(g, 0.07, 0.07, 0.3, i % 2 ? EV.red : EV.icing, x, 0.15 + 0.3 * i, z, 6);
  let p: Point = [x, 2.4, z];
  for (let i = 1; i <= 5; i++) {
    const t = (i * Math.PI) / 5;
    const q: Point = [x + 0.3 - 0.3 * Math.cos(t), 2.4 + 0.3 * Math.sin(t), z];
    p = evLimb(g, i % 2 ? EV.red : EV.icing, 0.07, 0.07, p, q);
  }
}
