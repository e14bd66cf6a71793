import type { Group, Material } from 'three';
import { palette, QUARTER, rot } from './kitFrame';
import { flush, OX, oBox, oCyl, om } from './primitives';

const SHF = {
  ...palette(om, {
    steel: 0x2c3038,
    wood: 0x8a6a44,
    woodD: 0x5e4529,
    back: 0x3b3f48,
    bucket: 0xb9bdc4,
    cardboard: 0xa98b5e,
    capW: 0xeeeeee,
  }),
  cans: [0xdc2626, 0xf58214, 0xfad61e, 0x28aa46, 0x1ebedc, 0x2850dc, 0x8c3cc8, 0xf050a0].map(om),
};

flush(SHF.back);

const WIDTH = 1.7;
const DEPTH = 0.5;
/** Upper faces of the four boards. */
const BOARDS = [0.17, 0.72, 1.22, 1.72];

/** The shelf at which the private stash opens, filled with painting gear. */
export function stashShelf(g: Group): void {
  const { steel, wood, woodD, back, cardboard, cans } = SHF;
  for (const x of [-0.82, 0.82]) for (const z of [-0.22, 0.22]) oBox(g, 0.05, 2.0, 0.05, steel, x, 1.0, z);
  oBox(g, WIDTH, 1.9, 0.02, back, 0, 1.02, -0.24);
  for (const [colour, x, y, w, h] of [
    [1, -0.55, 1.1, 0.3, 0.7],
    [2, -0.2, 1.45, 0.22, 0.5],
    [3, 0.15, 0.95, 0.3, 0.45],
    [4, 0.5, 1.4, 0.26, 0.6],
    [5, 0.62, 0.55, 0.2, 0.3],
  ]) {
    oBox(g, w, h, 0.012, cans[colour], x, y, -0.225);
  }
  for (const top of BOARDS) oBox(g, WIDTH, 0.04, DEPTH, wood, 0, top - 0.02, 0);
  oBox(g, WIDTH, 0.05, 0.04, steel, 0, 0.1, 0.23);
  oBox(g, 1.76, 0.06, 0.54, woodD, 0, 2.03, 0);
  oBox(g, 0.7, 0.12, 0.02, OX.yellow, 0, 1.93, 0.27);
  for (const x of [-0.24, -0.08, 0.08, 0.24]) oBox(g, 0.1, 0.06, 0.022, steel, x, 1.93, 0.28);

  const [t0, t1, t2, t3] = BOARDS;
  bucket(g, -0.55, t0, 0.17, 0.3, cans[1]);
  bucket(g, -0.12, t0, 0.17, 0.3, cans[2]);
  bucket(g, 0.38, t0, 0.13, 0.22, cans[5]);
  bucket(g, 0.7, t0, 0.13, 0.22, cans[7]);
  rollersAndMarkers(g, t1);
  canRow(g, -0.72, t2, 11, 0);
  canRow(g, -0.72, t3, 6, 5);
  for (let i = 0; i < 4; i++) {
    rot(oCyl(g, 0.033, 0.033, 0.19, cans[(2 * i) % 8], 0.3 + 0.075 * i, t3 + 0.033, -0.08), QUARTER);
  }
  oBox(g, 0.12, 0.08, 0.1, cardboard, 0.62, t3 + 0.04, 0.1);
}

function bucket(g: Group, x: number, board: number, r: number, h: number, paint: Material): void {
  oCyl(g, r, 0.9 * r, h, SHF.bucket, x, board + h / 2, 0.02, 12);
  oCyl(g, 1.02 * r, 1.02 * r, 0.03, paint, x, board + h - 0.02, 0.02, 12);
  rot(oCyl(g, 0.01, 0.01, 2 * r, SHF.steel, x, board + h + 0.04, 0.02, 5), 0, 0, QUARTER);
}

function rollersAndMarkers(g: Group, board: number): void {
  const { steel, woodD, cardboard, cans } = SHF;
  for (const [z, colour] of [
    [0.1, 3],
    [-0.12, 5],
  ]) {
    rot(oCyl(g, 0.045, 0.045, 0.18, cans[colour], -0.55, board + 0.045, z, 10), 0, 0, QUARTER);
    rot(oCyl(g, 0.008, 0.008, 0.2, steel, -0.41, board + 0.09, z, 5), 0, 0, Math.PI / 2.6);
  }
  oBox(g, 0.34, 0.025, 0.16, woodD, -0.1, board + 0.0125, 0.08);
  for (let i = 0; i < 6; i++) {
    const x = -0.2 + 0.05 * i;
    rot(oCyl(g, 0.012, 0.012, 0.17, cans[i], x, board + 0.037, 0.08, 6), QUARTER);
    rot(oCyl(g, 0.006, 0.012, 0.025, steel, x, board + 0.037, 0.18, 6), QUARTER);
  }
  oBox(g, 0.32, 0.12, 0.2, cardboard, 0.5, board + 0.06, 0);
}

/** A row of `n` standing spray cans; `shift` moves the colours along. */
function canRow(g: Group, x0: number, board: number, n: number, shift: number): void {
  for (let i = 0; i < n; i++) {
    const x = x0 + 0.075 * i;
    oCyl(g, 0.033, 0.033, 0.19, SHF.cans[(i + shift) % 8], x, board + 0.095, 0.05);
    oCyl(g, 0.02, 0.033, 0.03, SHF.steel, x, board + 0.205, 0.05);
    oCyl(g, 0.017, 0.017, 0.03, SHF.capW, x, board + 0.235, 0.05, 6);
    oBox(g, 0.03, 0.05, 0.002, SHF.capW, x, board + 0.1, 0.085);
  }
}
