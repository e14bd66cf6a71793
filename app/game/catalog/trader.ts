/*
 * Builds a standing figure from boxes and cylinders, with its feet on the ground and its face
 * towards +z; rack and sign sit behind it at negative z. The caller supplies the skin, while the
 * other materials are made once and shared by every trader. Each step only adds meshes to the same
 * group at fixed coordinates, so parts that touch depend on each other's numbers.
 */
import type { Group, Material } from 'three';
import { bas, palette } from './kitFrame';
import { PIXEL_FONT, pixelRuns } from './pixelFont';
import { flush, oBox, oCyl, om } from './primitives';

const TRM = {
  ...palette(om, {
    pants: 0x2b2f38,
    pocket: 0x20242c,
    shoe: 0xe8ecf2,
    sole: 0xc6ff3d,
    hood: 0x20242e,
    hoodLt: 0x2f3542,
    lime: 0xc6ff3d,
    pink: 0xff3fa8,
    cap: 0x15171c,
    shade: 0x0a0c10,
    wood: 0x7a5a3a,
    woodD: 0x5a4028,
    strap: 0x3a4a3a,
    bill: 0x5ac878,
    plate: 0x0b0d12,
    steel: 0xaab2c0,
  }),
  ...palette(bas, { lens: 0x3dd6ff, neon: 0xff4fb0 }),
  cans: [0xe03a3a, 0xf5821e, 0xfad61e, 0x28aa46, 0x1ebedc, 0x2850dc, 0x8c3cc8, 0xf050a0, 0xf5f5f0].map(om),
};

flush(TRM.pink, TRM.strap, TRM.shoe);

/** The street trader: hoodie, a rack of cans on his back and a neon sign above his head. */
export function traderFigure(g: Group, skin: Material): void {
  legs(g);
  hoodieAndArms(g, skin);
  head(g, skin);
  canRack(g);
  shopSign(g);
}

function legs(g: Group): void {
  for (const s of [-1, 1]) {
    const x = 0.13 * s;
    oBox(g, 0.2, 0.8, 0.22, TRM.pants, x, 0.4, 0);
    oBox(g, 0.05, 0.2, 0.15, TRM.pocket, x + 0.12 * s, 0.52, 0);
    oBox(g, 0.22, 0.1, 0.32, TRM.shoe, x, 0.08, 0.05);
    oBox(g, 0.23, 0.04, 0.33, TRM.sole, x, 0.02, 0.05);
  }
}

function hoodieAndArms(g: Group, skin: Material): void {
  const { hood, hoodLt, lime, pink, steel } = TRM;
  oBox(g, 0.62, 0.64, 0.36, hood, 0, 1.1, 0);
  oBox(g, 0.64, 0.08, 0.38, hoodLt, 0, 0.79, 0);
  oBox(g, 0.64, 0.05, 0.38, lime, 0, 1.24, 0);
  oBox(g, 0.36, 0.16, 0.04, hoodLt, 0, 0.96, 0.19);
  for (const x of [-0.07, 0.07]) oBox(g, 0.02, 0.17, 0.02, pink, x, 1.32, 0.19);
  for (const s of [-1, 1]) {
    oBox(g, 0.16, 0.56, 0.18, hood, 0.4 * s, 1.06, 0);
    oBox(g, 0.17, 0.06, 0.19, pink, 0.4 * s, 0.8, 0);
    oBox(g, 0.12, 0.12, 0.12, skin, 0.4 * s, 0.71, 0);
  }
  oCyl(g, 0.04, 0.04, 0.2, TRM.cans[3], -0.4, 0.8, 0.13);
  oCyl(g, 0.025, 0.025, 0.05, steel, -0.4, 0.93, 0.13, 6);
  oBox(g, 0.05, 0.02, 0.05, lime, -0.4, 0.96, 0.13);
  oBox(g, 0.1, 0.05, 0.2, TRM.bill, 0.4, 0.74, 0.13);
  oBox(g, 0.11, 0.055, 0.04, lime, 0.4, 0.74, 0.13);
}

function head(g: Group, skin: Material): void {
  const { pink, shade, lens, cap, lime, hoodLt } = TRM;
  oBox(g, 0.26, 0.26, 0.26, skin, 0, 1.58, 0);
  oBox(g, 0.28, 0.12, 0.28, pink, 0, 1.51, 0.005);
  oBox(g, 0.07, 0.07, 0.05, pink, 0, 1.55, -0.16);
  oBox(g, 0.03, 0.14, 0.02, pink, -0.03, 1.46, -0.17);
  oBox(g, 0.03, 0.12, 0.02, pink, 0.03, 1.47, -0.17);
  oBox(g, 0.3, 0.06, 0.04, shade, 0, 1.62, 0.14);
  for (const x of [-0.07, 0.07]) oBox(g, 0.11, 0.04, 0.012, lens, x, 1.62, 0.162);
  oBox(g, 0.3, 0.1, 0.3, cap, 0, 1.77, 0);
  oBox(g, 0.31, 0.025, 0.31, lime, 0, 1.725, 0);
  oBox(g, 0.28, 0.03, 0.15, cap, 0, 1.72, 0.2);
  oBox(g, 0.36, 0.14, 0.12, hoodLt, 0, 1.42, -0.17);
}

function canRack(g: Group): void {
  const { strap, wood, woodD, steel, cans } = TRM;
  oBox(g, 0.44, 0.62, 0.1, strap, 0, 1.12, -0.23);
  for (const x of [-0.17, 0.17]) oBox(g, 0.05, 0.6, 0.04, strap, x, 1.12, 0.19);
  oBox(g, 0.5, 0.05, 0.14, woodD, 0, 1.43, -0.3);
  for (const [level, y] of [0.98, 1.26].entries()) {
    for (const s of [-1, 1]) {
      oBox(g, 0.26, 0.03, 0.17, wood, 0.34 * s, y, -0.27);
      for (let i = 0; i < 3; i++) {
        const x = s * (0.26 + 0.075 * i);
        // The lower boards get colours 0, 3, 6 at negative x and 2, 5, 8 at positive x, the upper
        // ones 1, 4, 7 and 3, 6, 0. That last 0 comes from 6 + 2 + 1 = 9, which the remainder
        // brings back into the nine cans.
        const colour = (3 * i + (s > 0 ? 2 : 0) + level) % 9;
        // Half the can's height of 0.17 below y + 0.1 is y + 0.015, the top of the board, so the
        // can stands exactly on it.
        oCyl(g, 0.034, 0.034, 0.17, cans[colour], x, y + 0.1, -0.27, 7);
        oCyl(g, 0.02, 0.02, 0.04, steel, x, y + 0.2, -0.27, 6);
      }
    }
  }
}

function shopSign(g: Group): void {
  const pixel = 0.04;
  // Four letters at a step of 6 pixels, less the gap after the last, make 23 pixels or 0.92 m,
  // which fits on the plate of 1.06 m.
  const width = 23 * pixel;
  oCyl(g, 0.012, 0.012, 1.0, TRM.steel, 0, 1.93, -0.3, 5);
  oBox(g, 1.06, 0.4, 0.04, TRM.plate, 0, 2.42, -0.3);
  for (const [place, letter] of [...'SHOP'].entries()) {
    for (const [row, pixels] of PIXEL_FONT[letter].entries()) {
      for (const [c, e] of pixelRuns(pixels)) {
        // A run covers pixels c up to but not including e, and a box is placed by its centre. For
        // the second letter and a run from 0 to 5 that is -0.46 + 8.5 * 0.04 = -0.12, with a width
        // of 0.2.
        const x = -width / 2 + (6 * place + c + (e - c) / 2) * pixel;
        // Row 0 is the top one, and row 3 lies at the middle of the plate.
        oBox(g, (e - c) * pixel, pixel, 0.03, TRM.neon, x, 2.42 + (3 - row) * pixel, -0.27);
      }
    }
  }
  for (const x of [-0.51, 0.51]) oBox(g, 0.02, 0.38, 0.03, TRM.lime, x, 2.42, -0.27);
}
