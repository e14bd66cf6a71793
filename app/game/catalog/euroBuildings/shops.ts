/*
 * Turns a short description of a shop into a builder for a closed box with window, door, sign
 * board and striped awning. `shop` makes the materials once, when the catalog is set up, and the
 * returned function places the parts on each build. It calls `extra` last, with the shop's size
 * and its front plane `z0`, so that each shop can hang or stand its own things relative to them.
 */
import type { Group, Material } from 'three';
import { entry, grp, QUARTER, rot, torus } from '../kitFrame';
import { oBox, om } from '../primitives';
import type { CatalogEntry } from '../types';
import { M } from './materials';

interface ShopLook {
  /** Width and depth in metres. */
  W?: number;
  D?: number;
  wall: number;
  /**
   * Colour of the panel below the window; `shop` has a default for it.
   */
  wallD?: number;
  sign: number;
  /** The awning's two colours; its leftmost strip has the second. */
  awn: readonly [number, number];
  /** What only this shop has; `z0` is the front. */
  extra: (g: Group, W: number, D: number, z0: number) => void;
}

/** A closed shop without an inside. */
function shop({ W = 8, D = 6, wall, wallD = 0xb3aa94, sign, awn, extra }: ShopLook): CatalogEntry['build'] {
  const [walls, panel, board] = [om(wall), om(wallD), om(sign)];
  const awning = awn.map(om);
  const z0 = D / 2;
  return (g) => {
    oBox(g, W + 0.2, 0.2, D + 0.2, M.concreteD, 0, 0.1, 0);
    oBox(g, W, 3.6, D, walls, 0, 2.0, 0);
    oBox(g, W + 0.25, 0.25, D + 0.25, M.trim, 0, 3.92, 0);
    // Both scale with the width: at 8 m the window runs from -3.64 to 0.76, clear of the door,
    // which keeps a fixed distance from the right corner.
    const [wx, ww] = [-0.18 * W, 0.55 * W];
    oBox(g, ww, 1.7, 0.06, M.glass, wx, 1.4, z0 + 0.03);
    oBox(g, ww + 0.2, 0.5, 0.1, panel, wx, 0.45, z0 + 0.05);
    oBox(g, ww + 0.2, 0.08, 0.14, M.trim, wx, 2.28, z0 + 0.06);
    // Bars at the quarter points split the glass into four panes.
    for (const q of [-0.25, 0, 0.25]) oBox(g, 0.05, 1.7, 0.08, M.steelD, wx + q * ww, 1.4, z0 + 0.055);
    const door = W / 2 - 1.1;
    oBox(g, 1.1, 2.1, 0.06, M.glass, door, 1.25, z0 + 0.03);
    oBox(g, 1.2, 0.08, 0.14, M.trim, door, 2.34, z0 + 0.06);
    for (const x of [-0.58, 0.58]) oBox(g, 0.07, 2.2, 0.12, M.steelD, door + x, 1.3, z0 + 0.06);
    oBox(g, 0.04, 0.5, 0.05, M.chrome, door + 0.4, 1.25, z0 + 0.09);
    oBox(g, W - 0.3, 0.75, 0.25, board, 0, 3.2, z0 + 0.12);
    // Rounding keeps the strips near 0.9 m while they still fill the front exactly: 8 m gives 9
    // strips of 0.89 m, 6 m gives 7 of 0.86 m.
    const strips = Math.round(W / 0.9);
    for (let i = 0; i < strips; i++) {
      const x = -W / 2 + (i + 0.5) * (W / strips);
      // The tilt lowers the outer edge by about 0.22 m and raises the edge at the wall as much.
      rot(oBox(g, W / strips, 0.04, 1.4, awning[(i + 1) % 2], x, 2.55, z0 + 0.8), 0.32);
    }
    extra(g, W, D, z0);
  };
}

/** Capital A facing +z. */
function signLetter(g: Group, x: number, y: number, z: number, m: Material): void {
  // The legs lean towards each other: `s` mirrors both offset and angle, so the tops meet near
  // `x`.
  for (const s of [-1, 1]) rot(oBox(g, 0.1, 0.6, 0.04, m, x + 0.14 * s, y, z), 0, 0, 0.3 * s);
  oBox(g, 0.26, 0.08, 0.04, m, x, y - 0.08, z);
}

const BREAD = om(0xd9a85a);
const BREAD_CRATE = om(0xb98a4a);

const building = (k: string, name: string, r: number, look: ShopLook) =>
  entry(k, name, 'Bauten', r, shop(look));

export const SHOPS: readonly CatalogEntry[] = [
  building('eu_laden_baeckerei', 'Laden: Bäckerei', 5, {
    wall: 0xe3d3b0,
    sign: 0x6b4a30,
    awn: [0x6b4a30, 0xe8dcc0],
    extra(g, W, _, z0) {
      // The ring sinks slightly into the board, whose front is at `z0` + 0.245, so it doesn't
      // float.
      torus(g, 0.28, 0.07, BREAD, -W / 2 + 0.9, 3.2, z0 + 0.28, 14);
      oBox(g, 0.5, 0.08, 0.1, BREAD, -W / 2 + 0.9, 3.2, z0 + 0.28);
      for (let i = 0; i < 3; i++) {
        oBox(g, 0.5, 0.35, 0.4, BREAD_CRATE, -W / 2 + 0.6 + 0.6 * i, 0.45, z0 + 1.5);
      }
      // Bench under the crates.
      oBox(g, 1.8, 0.05, 0.4, M.plank, -W / 2 + 1.2, 0.25, z0 + 1.5);
      // The legs end at 0.225, the underside of the plank; its top at 0.275 carries the crates.
      for (const x of [0.5, 1.9]) oBox(g, 0.06, 0.225, 0.34, M.plank, -W / 2 + x, 0.1125, z0 + 1.5);
    },
  }),
  building('eu_laden_apotheke', 'Laden: Apotheke', 5, {
    wall: 0xe8e6e0,
    sign: 0xf2f2f2,
    awn: [0xf2f2f2, 0xe8e6e0],
    extra(g, W, _, z0) {
      signLetter(g, 0, 3.2, z0 + 0.27, M.red);
      torus(g, 0.55, 0.04, M.red, 0, 3.2, z0 + 0.27, 14);
      oBox(g, 0.1, 0.9, 0.9, M.white, -W / 2 - 0.1, 3.0, z0 + 0.7);
      // Read by whoever walks along the street, from both sides.
      for (const s of [-1, 1]) {
        // A group turned a quarter each way makes the letter face +x or -x; 0.06 puts it on the
        // plate's surface, 5 cm from its middle.
        signLetter(grp(g, QUARTER * s, -W / 2 - 0.1, z0 + 0.7), 0, 3.0, 0.06, M.red);
      }
    },
  }),
  building('eu_laden_spaeti', 'Laden: Späti / Kiosk', 3.6, {
    W: 6,
    D: 5,
    wall: 0x4a6a8a,
    sign: 0xe2b72f,
    awn: [0x2f5f9a, 0xf2f2f2],
    extra(g, W, _, z0) {
      for (const [i, crate] of [M.red, M.green, M.yellow].entries()) {
        // The crates' undersides lie at 0.2, the top of the pallet.
        oBox(g, 0.5, 0.3, 0.35, crate, -W / 2 + 0.5 + 0.55 * i, 0.35, z0 + 1.2);
      }
      // Pallet under the crates.
      oBox(g, 1.7, 0.2, 0.4, M.plank, -W / 2 + 1.05, 0.1, z0 + 1.2);
      oBox(g, 0.5, 1.2, 0.35, M.greyD, W / 2 - 1.0, 0.8, z0 + 1.4);
      for (const x of [-0.2, 0.2]) oBox(g, 0.05, 0.2, 0.3, M.steelD, W / 2 - 1.0 + x, 0.1, z0 + 1.4);
    },
  }),
  building('eu_laden_doener', 'Laden: Imbiss / Döner', 4.5, {
    W: 7,
    wall: 0xe8e2d0,
    sign: 0x2d5a3a,
    awn: [0xc23b32, 0xf2f2f2],
    // `z0` comes fourth, so the unused width and depth must keep their places.
    extra(g, _W, _D, z0) {
      oBox(g, 0.5, 0.18, 0.02, M.lampR, 0, 3.2, z0 + 0.43);
    },
  }),
];
