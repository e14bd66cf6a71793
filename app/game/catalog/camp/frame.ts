import { BufferAttribute, BufferGeometry, type Group, type Material } from 'three';
import { sides } from '../boxSets';
import { bas, ds, palette, tr } from '../kitFrame';
import { flush, oBox, om, put } from '../primitives';

/** Materials of the camp kit. */
export const C = {
  ...palette(ds, { canvas: 0x5f6b45, canvasD: 0x4a5435, white: 0xd9d6c8, dark: 0x14161a }),
  ...palette(om, {
    wood: 0x7a4b2a,
    woodD: 0x5a3d26,
    plank: 0x9a6a3a,
    steel: 0x6a7283,
    steelD: 0x3c4250,
    black: 0x15161a,
    olive: 0x4b5a36,
    oliveD: 0x39452a,
    red: 0xb3322a,
    blue: 0x2f5f8f,
    blueD: 0x244a70,
    yellow: 0xd9b83a,
    orange: 0xe8832a,
    green: 0x2f5d3a,
    greenD: 0x24472b,
    paper: 0xe8e2cc,
    sand: 0xb59f72,
    tire: 0x1c1d21,
    rope: 0x8a7a5a,
    water: 0x4b93b5,
  }),
  glass: tr(0x9fc0d8, 0.35),
  ...palette(bas, {
    led: 0x4dff9a,
    ledR: 0xff4a30,
    warm: 0xffd890,
    cold: 0xdfeaff,
    screen: 0xbfe8ff,
    neonB: 0x3f9fff,
  }),
  cloth: [0x8a4a3a, 0x3a5a7a, 0xc9b87a, 0x5a6a4a, 0xa33a3a].map(om),
};

flush(C.dark, C.canvasD, C.wood);

/** Heights of the four lower boards of a standing shelf, m. */
export const LV = [0.15, 0.6, 1.05, 1.5] as const;

type Point = readonly [x: number, y: number, z: number];

/** One triangle. Without texture coordinates it is never merged and keeps a face of its own. */
export function tri(g: Group, m: Material, a: Point, b: Point, c: Point): void {
  const corners = new Float32Array([...a, ...b, ...c]);
  const geometry = new BufferGeometry().setAttribute('position', new BufferAttribute(corners, 3));
  geometry.computeVertexNormals();
  put(g, geometry, m);
}

/** A standing shelf, 2.4 × 1.9 × 0.45 m, its back towards -z. */
export function shelfFrame(g: Group): void {
  // Sides and back stand out by millimetres: the ends of the boards would flicker through them.
  sides(g, 0.05, 1.9, 0.453, C.steelD, 1.2, 0.95);
  oBox(g, 2.4, 1.9, 0.03, C.steelD, 0, 0.95, -0.213);
  for (const y of [...LV, 1.9]) oBox(g, 2.4, 0.04, 0.45, C.steel, 0, y, 0);
}

/** A long gun along x with its underside at `y`, pointing towards +x or, for `flip` -1, -x. */
export function longGun(g: Group, x: number, y: number, z: number, flip: 1 | -1 = 1): void {
  oBox(g, 0.95, 0.04, 0.04, C.black, x + 0.1 * flip, y + 0.08, z);
  oBox(g, 0.32, 0.1, 0.06, C.black, x - 0.2 * flip, y + 0.07, z);
  oBox(g, 0.3, 0.09, 0.06, C.woodD, x - 0.5 * flip, y + 0.06, z);
  oBox(g, 0.06, 0.15, 0.05, C.black, x - 0.15 * flip, y, z);
}
