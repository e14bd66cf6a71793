/*
 * Builds the camp's furniture and small equipment from boxes and cylinders added to the given
 * group. Each model stands on y 0, and things lying on a surface are placed at its height plus
 * half their own thickness. Tilts are applied to single parts about their own centres, so a piece
 * fixed to a tilted part has its position worked out by hand.
 */
import type { Group } from 'three';
import { corners, sides } from '../boxSets';
import { QUARTER, rot } from '../kitFrame';
import { oBox as bx, oCyl as cy } from '../primitives';
import { C } from './frame';

export function cot(g: Group): void {
  bx(g, 0.75, 0.05, 1.9, C.canvas, 0, 0.36, 0);
  sides(g, 0.04, 0.04, 1.88, C.steelD, 0.37, 0.34);
  corners(g, 0.04, 0.34, 0.04, C.steelD, 0.34, 0.17, 0.85);
  // Blanket and pillow both start at 0.385, the upper side of the canvas: 0.45 - 0.065 and 0.42 -
  // 0.035.
  bx(g, 0.62, 0.13, 1.2, C.blueD, 0, 0.45, 0.2);
  bx(g, 0.5, 0.07, 0.3, C.white, 0, 0.42, -0.65);
}

export function mapTable(g: Group): void {
  bx(g, 1.8, 0.06, 0.9, C.plank, 0, 0.78, 0);
  corners(g, 0.05, 0.75, 0.05, C.steelD, 0.8, 0.375, 0.35);
  rot(bx(g, 0.7, 0.01, 0.5, C.paper, -0.35, 0.815, 0.05), 0, 0.2, 0);
  bx(g, 0.05, 0.02, 0.05, C.red, -0.25, 0.825, 0);
  cy(g, 0.05, 0.05, 0.1, C.blue, 0.3, 0.86, -0.2);
  cy(g, 0.1, 0.1, 0.03, C.steelD, 0.65, 0.825, 0.1, 6);
  // The lantern's three parts meet at 0.84 and 1.04, so a change in one height moves those above.
  cy(g, 0.09, 0.09, 0.2, C.olive, 0.65, 0.94, 0.1, 6);
  cy(g, 0.1, 0.1, 0.03, C.steelD, 0.65, 1.055, 0.1, 6);
}

export function beerBenches(g: Group): void {
  bx(g, 2.0, 0.05, 0.55, C.plank, 0, 0.75, 0);
  sides(g, 0.05, 0.75, 0.5, C.steelD, 0.8, 0.375);
  for (const z of [-0.55, 0.55]) {
    bx(g, 2.0, 0.05, 0.25, C.plank, 0, 0.45, z);
    sides(g, 0.05, 0.45, 0.22, C.steelD, 0.8, 0.225, z);
  }
  cy(g, 0.035, 0.035, 0.12, C.orange, -0.5, 0.835, 0.05);
  bx(g, 0.2, 0.015, 0.2, C.white, 0.3, 0.783, -0.05);
}

export function stove(g: Group): void {
  bx(g, 0.9, 0.55, 0.55, C.woodD, 0, 0.275, 0);
  bx(g, 0.94, 0.04, 0.59, C.plank, 0, 0.57, 0);
  cy(g, 0.14, 0.16, 0.08, C.steelD, -0.15, 0.63, 0);
  cy(g, 0.17, 0.17, 0.22, C.steel, -0.15, 0.78, 0);
  cy(g, 0.18, 0.18, 0.02, C.steelD, -0.15, 0.9, 0);
  cy(g, 0.2, 0.17, 0.04, C.black, 0.22, 0.61, 0.05);
  bx(g, 0.25, 0.025, 0.04, C.black, 0.53, 0.62, 0.05);
  cy(g, 0.06, 0.06, 0.2, C.orange, 0.3, 0.69, -0.17, 6);
}

export function washingLine(g: Group): void {
  for (const x of [-1.6, 1.6]) cy(g, 0.04, 0.05, 2.0, C.wood, x, 1.0, 0, 5);
  bx(g, 3.2, 0.015, 0.015, C.rope, 0, 1.85, 0);
  for (let i = 0; i < 5; i++) {
    const x = -1.2 + 0.6 * i;
    const z = i % 2 ? 0.01 : 0;
    // The index picks the cloth, so C.cloth must hold at least five materials. The tilt repeats as
    // -0.05, 0, 0.05 and keeps the row from looking stiff.
    rot(bx(g, 0.42, 0.7, 0.02, C.cloth[i], x, 1.48, z), 0, 0, 0.05 * ((i % 3) - 1));
    bx(g, 0.02, 0.06, 0.04, C.steel, x, 1.84, z);
  }
}

export function weaponStand(g: Group): void {
  bx(g, 1.7, 0.05, 0.4, C.woodD, 0, 0.025, 0);
  sides(g, 0.08, 1.4, 0.08, C.wood, 0.8, 0.7);
  for (const y of [0.45, 1.05]) bx(g, 1.7, 0.06, 0.05, C.wood, 0, y, 0);
  for (let i = 0; i < 4; i++) {
    const x = -0.55 + 0.37 * i;
    rot(bx(g, 0.04, 1.1, 0.04, C.steelD, x, 0.72, -0.04), 0, 0, 0.04);
    bx(g, 0.05, 0.3, 0.09, C.woodD, x, 0.3, -0.04);
    bx(g, 0.06, 0.18, 0.1, C.black, x, 0.62, -0.04);
  }
}

export function noticeBoard(g: Group): void {
  sides(g, 0.1, 2.1, 0.1, C.wood, 0.95, 1.05);
  bx(g, 1.9, 1.1, 0.05, C.plank, 0, 1.55, 0.04);
  rot(bx(g, 2.1, 0.05, 0.4, C.woodD, 0, 2.18, 0), 0.2);
  for (const y of [1.85, 1.3]) {
    for (const [i, x] of [-0.6, 0, 0.6].entries()) {
      // Index 0 is the left column, so the yellow sheet comes first in both rows; the tilt goes
      // from -0.06 through 0 to 0.06.
      rot(bx(g, 0.3, 0.38, 0.01, i ? C.paper : C.yellow, x, y, 0.072), 0, 0, 0.06 * (i - 1));
    }
  }
  for (const x of [-0.6, 0, 0.6]) bx(g, 0.03, 0.03, 0.02, C.red, x, 2.02, 0.082);
}

export function woodpile(g: Group): void {
  for (let r = 0; r < 3; r++) {
    for (let i = 0; i < 4 - r; i++) {
      // Each row has one log fewer and starts half a spacing further in: row 0 at -0.345, row 1 at
      // -0.23. Rows rise by 0.2, less than a log's 0.22, so they settle into each other.
      const z = -0.345 + 0.115 * r + 0.23 * i;
      rot(cy(g, 0.11, 0.11, 1.2, C.wood, 0, 0.11 + 0.2 * r, z, 6), 0, 0, QUARTER);
    }
  }
  cy(g, 0.25, 0.25, 0.4, C.woodD, 1.0, 0.2, 0.4);
  rot(bx(g, 0.04, 0.5, 0.04, C.wood, 1.0, 0.62, 0.4), 0, 0, -0.3);
  // The handle leans by 0.3, which puts its upper end near x 1.07 and y 0.86; the axe head sits
  // there.
  bx(g, 0.1, 0.1, 0.02, C.steel, 1.08, 0.86, 0.4);
}
