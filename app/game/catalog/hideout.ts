import type { Group } from 'three';
import { Z } from './general/materials';
import { bas, entriesOf, grp, palette, QUARTER, rot } from './kitFrame';
import { OM, oBox, oCyl, om } from './primitives';
import type { CatalogEntry } from './types';

const STK = {
  ...palette(om, {
    top: 0x7a5b3a,
    edge: 0x4e3a24,
    leg: 0x2c3038,
    shelf: 0x3b3f48,
    white: 0xdfe2e8,
    grey: 0x9aa0ad,
    dark: 0x23262d,
    black: 0x14161a,
    blade: 0xc9ccd4,
    paper: 0xf3f3ee,
    mat: 0x2e8f5a,
    seat: 0x2a2d35,
    cable: 0x0d0e11,
  }),
  ...palette(bas, { screen: 0x4aa3ff, led: 0x4dff9a, ledOff: 0xff5a4a }),
  /** Cyan, magenta, yellow, black. */
  ink: [0x1ebedc, 0xf050a0, 0xfad61e, 0x16181d].map(om),
};

/** Height of the upper face of every desk. */
const STK_TOP_Y = 0.76;
const T = STK_TOP_Y;

/** A workbench `w` wide and `d` deep. */
function stkDesk(g: Group, w: number, d: number): void {
  oBox(g, w, 0.04, d, STK.top, 0, T - 0.02, 0);
  oBox(g, w + 0.02, 0.025, d + 0.02, STK.edge, 0, T - 0.052, 0);
  const legX = w / 2 - 0.05;
  const legZ = d / 2 - 0.05;
  for (const x of [-legX, legX]) {
    for (const z of [-legZ, legZ]) oBox(g, 0.05, T - 0.06, 0.05, STK.leg, x, (T - 0.06) / 2, z);
  }
  oBox(g, w - 0.1, 0.03, 0.03, STK.leg, 0, 0.3, -legZ);
  oBox(g, w - 0.12, 0.025, d - 0.14, STK.shelf, 0, 0.14, 0);
}

/** A printed sticker sheet in a frame of its own, so that the caller may tilt it. */
function stkSheet(g: Group, w: number, d: number, x: number, y: number, z: number, rotY = 0): Group {
  const sheet = grp(g, rotY, x, z, y);
  oBox(sheet, w, 0.004, d, STK.paper, 0, 0, 0);
  for (const [i, colour] of [0xdc2626, 0xfad61e, 0x1ebedc, 0x8c3cc8].entries()) {
    const px = (i % 2 ? 0.25 : -0.25) * w;
    const pz = (i < 2 ? -0.25 : 0.25) * d;
    oBox(sheet, w * 0.2, 0.002, d * 0.3, om(colour), px, 0.003, pz);
  }
  return sheet;
}

function stickerPcBuild(g: Group): void {
  const { dark, black, white, grey, paper, leg, seat } = STK;
  stkDesk(g, 1.5, 0.75);
  oBox(g, 0.22, 0.015, 0.16, dark, 0, T + 0.008, -0.2);
  oBox(g, 0.05, 0.2, 0.04, dark, 0, T + 0.1, -0.24);
  oBox(g, 0.66, 0.4, 0.035, black, 0, T + 0.4, -0.25);
  oBox(g, 0.62, 0.36, 0.01, STK.screen, 0, T + 0.4, -0.23);
  oBox(g, 0.34, 0.025, 0.012, white, -0.12, T + 0.5, -0.222);
  oBox(g, 0.18, 0.14, 0.012, paper, 0.1, T + 0.36, -0.222);
  oBox(g, 0.44, 0.02, 0.15, dark, -0.05, T + 0.01, 0.12);
  oBox(g, 0.4, 0.008, 0.11, grey, -0.05, T + 0.022, 0.12);
  oBox(g, 0.06, 0.025, 0.1, dark, 0.3, T + 0.0125, 0.14);
  oBox(g, 0.3, 0.012, 0.2, black, 0.5, T + 0.006, 0.08);
  oBox(g, 0.26, 0.004, 0.16, dark, 0.5, T + 0.013, 0.08);
  oCyl(g, 0.04, 0.035, 0.09, white, -0.62, T + 0.045, -0.2, 10);
  for (let i = 0; i < 3; i++) {
    const pen = oCyl(g, 0.006, 0.006, 0.16, STK.ink[i], -0.64 + 0.02 * i, T + 0.14, -0.2, 5);
    rot(pen, 0, 0, (i - 1) * 0.15);
  }
  oBox(g, 0.22, 0.44, 0.42, dark, 0.55, 0.245, -0.05);
  oBox(g, 0.012, 0.3, 0.3, black, 0.55 - 0.112, 0.27, -0.05);
  oBox(g, 0.02, 0.02, 0.02, STK.led, 0.55, 0.4, 0.17);
  oBox(g, 0.008, 0.008, 0.5, STK.cable, 0.2, T - 0.08, -0.3);

  const chair = grp(g, 0, 0, 0.78);
  oBox(chair, 0.46, 0.06, 0.46, seat, 0, 0.46, 0);
  oBox(chair, 0.44, 0.5, 0.06, seat, 0, 0.78, 0.22);
  oCyl(chair, 0.03, 0.03, 0.4, leg, 0, 0.23, 0, 6);
  for (let i = 0; i < 5; i++) {
    const a = (i / 5) * 2 * Math.PI;
    rot(oBox(chair, 0.3, 0.03, 0.04, leg, 0.15 * Math.sin(a), 0.04, 0.15 * Math.cos(a)), 0, a + QUARTER);
    oCyl(chair, 0.025, 0.025, 0.03, black, 0.3 * Math.sin(a), 0.02, 0.3 * Math.cos(a), 6);
  }
  for (const x of [-0.25, 0.25]) oBox(chair, 0.04, 0.04, 0.3, dark, x, 0.62, 0);
}

function stickerPrinterBuild(g: Group): void {
  const { white, grey, black, leg, paper, mat, dark, screen, ink } = STK;
  stkDesk(g, 1.3, 0.75);
  oBox(g, 0.95, 0.3, 0.46, white, 0, T + 0.15, -0.06);
  oBox(g, 0.95, 0.05, 0.46, grey, 0, T + 0.325, -0.06);
  oBox(g, 0.86, 0.02, 0.012, black, 0, T + 0.2, 0.172);
  oBox(g, 0.1, 0.06, 0.012, black, 0.33, T + 0.27, 0.175);
  oBox(g, 0.07, 0.03, 0.014, screen, 0.33, T + 0.27, 0.178);
  oBox(g, 0.012, 0.012, 0.014, STK.led, 0.25, T + 0.27, 0.178);
  for (const x of [-0.45, 0.45]) oBox(g, 0.04, 0.12, 0.04, leg, x, T + 0.41, -0.2);
  rot(oCyl(g, 0.09, 0.09, 0.8, paper, 0, T + 0.46, -0.2, 14), 0, 0, QUARTER);
  rot(oCyl(g, 0.03, 0.03, 0.86, mat, 0, T + 0.46, -0.2, 8), 0, 0, QUARTER);
  oBox(g, 0.78, 0.003, 0.3, paper, 0, T + 0.352, -0.06);
  oBox(g, 0.3, 0.06, 0.012, dark, -0.28, T + 0.1, 0.172);
  for (let i = 0; i < 4; i++) oBox(g, 0.05, 0.04, 0.014, ink[i], -0.39 + 0.07 * i, T + 0.1, 0.178);
  stkSheet(g, 0.3, 0.2, 0.05, T + 0.2, 0.28).rotation.x = 0.12;
  stkSheet(g, 0.26, 0.18, -0.46, T + 0.004, 0.22, 0.2);
  stkSheet(g, 0.26, 0.18, -0.46, T + 0.012, 0.22, -0.1);
  oBox(g, 0.05, 0.1, 0.05, ink[1], 0.5, T + 0.05, 0.22);
  oBox(g, 0.008, 0.008, 0.5, STK.cable, 0.3, T - 0.08, -0.3);
}

function stickerCutterBuild(g: Group): void {
  const { grey, dark, black, blade, mat, white, paper, screen } = STK;
  stkDesk(g, 1.3, 0.75);
  oBox(g, 0.8, 0.14, 0.3, grey, 0, T + 0.07, -0.18);
  oBox(g, 0.8, 0.03, 0.3, dark, 0, T + 0.155, -0.18);
  oBox(g, 0.7, 0.05, 0.02, black, 0, T + 0.1, -0.02);
  oBox(g, 0.06, 0.06, 0.012, black, 0.32, T + 0.18, -0.03);
  oBox(g, 0.04, 0.02, 0.014, screen, 0.32, T + 0.18, -0.025);
  oBox(g, 0.012, 0.012, 0.014, STK.ledOff, 0.26, T + 0.18, -0.025);
  oBox(g, 0.74, 0.016, 0.016, blade, 0, T + 0.1, -0.025);
  oBox(g, 0.07, 0.07, 0.05, dark, -0.12, T + 0.1, -0.025);
  oCyl(g, 0.006, 0.002, 0.05, blade, -0.12, T + 0.055, -0.025, 5);
  oBox(g, 0.56, 0.006, 0.4, mat, 0, T + 0.004, 0.2);
  for (let i = 0; i < 7; i++) oBox(g, 0.004, 0.002, 0.4, white, -0.24 + 0.08 * i, T + 0.008, 0.2);
  stkSheet(g, 0.34, 0.24, 0, T + 0.011, 0.2);
  rot(oCyl(g, 0.07, 0.07, 0.34, paper, 0.52, T + 0.07, 0.15, 12), QUARTER);
  rot(oCyl(g, 0.025, 0.025, 0.36, mat, 0.52, T + 0.07, 0.15, 8), QUARTER);
  oCyl(g, 0.14, 0.11, 0.3, dark, -0.95, 0.15, 0.1, 10);
  for (let i = 0; i < 3; i++) {
    stkSheet(g, 0.1, 0.08, -0.5 + 0.07 * i, T + 0.003 + 0.002 * i, 0.28, 0.4 * i);
  }
  oBox(g, 0.1, 0.012, 0.02, blade, -0.55, T + 0.006, -0.28);
  oBox(g, 0.008, 0.008, 0.5, STK.cable, 0.3, T - 0.08, -0.3);
}

const furniture = entriesOf('Hideout', { nomap: true });

/** The sticker workshop of the hideout. */
export const STICKER_CATALOG: readonly CatalogEntry[] = [
  furniture('sticker_pc', 'RE VIDAZA PC (Tisch)', 1.0, stickerPcBuild),
  furniture('sticker_printer', 'Sticker-Drucker (Tisch)', 0.9, stickerPrinterBuild),
  furniture('sticker_cutter', 'Sticker-Cutter (Tisch)', 0.9, stickerCutterBuild),
];

/**
 * A second button for the kind `bed`: the interior bed has the same key, counts in the registry and
 * looks like this.
 */
export const BED_CATALOG: readonly CatalogEntry[] = [
  furniture('bed', 'Bett (Hideout)', 1.3, (g) => {
    oBox(g, 2, 0.3, 1.0, OM.wood, 0, 0.25, 0);
    oBox(g, 1.9, 0.2, 0.9, Z.fab1, 0.05, 0.5, 0);
    oBox(g, 0.4, 0.12, 0.7, Z.white, -0.7, 0.66, 0);
    oBox(g, 0.08, 0.7, 1.0, OM.wood, -1.0, 0.5, 0);
  }),
];
