/*
 * Fills the common shelf frame, or boards and a panel on a wall, with goods. The standing shelves
 * first call `shelfFrame` and then place things by the upper faces of its boards, so a change to
 * `LV` moves frame and contents together. Gaps and colours come from remainders of the indices,
 * not from random numbers, so every build gives the same shelf.
 */
import type { Group } from 'three';
import { sides } from '../boxSets';
import { QUARTER, rot } from '../kitFrame';
import { oBox as bx, oCyl as cy, oIco as ic } from '../primitives';
import { C, LV, longGun, shelfFrame } from './frame';

/** Upper face of each board. */
const [FLOOR, LOW, MIDDLE, HIGH] = LV.map((y) => y + 0.02);

export function weaponShelf(g: Group): void {
  shelfFrame(g);
  for (const x of [-0.55, 0.55]) longGun(g, x, LOW, 0);
  for (const x of [-0.55, 0.55]) longGun(g, x, MIDDLE, 0.02, -1);
  for (let i = 0; i < 5; i++) {
    const x = -0.95 + 0.45 * i;
    bx(g, 0.17, 0.1, 0.03, C.black, x, HIGH + 0.12, 0.05);
    bx(g, 0.04, 0.11, 0.03, C.black, x - 0.06, HIGH + 0.055, 0.05);
  }
  bx(g, 0.6, 0.3, 0.38, C.olive, -0.6, FLOOR + 0.15, 0);
  bx(g, 0.6, 0.3, 0.38, C.oliveD, 0.2, FLOOR + 0.15, 0);
  bx(g, 0.4, 0.2, 0.3, C.black, 0.85, FLOOR + 0.1, 0);
}

export function ammoShelf(g: Group): void {
  shelfFrame(g);
  const colours = [C.olive, C.yellow, C.oliveD, C.red, C.olive];
  for (let l = 0; l < 4; l++) {
    for (let i = 0; i < 6; i++) {
      // Leaves one gap per board: places 0, 4, 1 and 5 from the bottom board up.
      if ((3 * i + 2 * l) % 7 === 0) continue;
      const [x, y, z] = [-1.0 + 0.4 * i, LV[l] + 0.02, i % 2 ? 0.06 : 0];
      bx(g, 0.3, 0.16, 0.22, colours[(i + l) % 5], x, y + 0.08, z);
      // The crate's front lies 0.11 from its centre; at 0.113 the label stands 8 mm proud of it.
      bx(g, 0.18, 0.05, 0.01, C.paper, x, y + 0.08, z + 0.113);
      // Only the two lower boards carry a second layer. Shifting the colour by two gives it
      // another colour than the crate below, although olive is listed twice.
      if (l < 2) bx(g, 0.3, 0.16, 0.22, colours[(i + l + 2) % 5], x, y + 0.24, z);
    }
  }
}

export function gearShelf(g: Group): void {
  shelfFrame(g);
  for (const x of [-0.8, 0, 0.8]) {
    bx(g, 0.42, 0.45, 0.28, C.olive, x, LV[0] + 0.25, 0);
    bx(g, 0.44, 0.12, 0.3, C.oliveD, x, LV[0] + 0.42, 0);
    bx(g, 0.3, 0.2, 0.05, C.oliveD, x, LV[0] + 0.2, 0.17);
  }
  for (const x of [-0.8, -0.3, 0.2]) bx(g, 0.42, 0.48, 0.14, C.oliveD, x, LOW + 0.24, 0);
  for (const x of [0.7, 0.95]) cy(g, 0.07, 0.07, 0.2, C.olive, x, LOW + 0.1, 0);
  for (let i = 0; i < 5; i++) {
    ic(g, 0.17, i % 2 ? C.olive : C.oliveD, -0.9 + 0.45 * i, MIDDLE + 0.11, 0, 1, 0.75, 1);
  }
  // The rolls lie along x, so their centre is one radius, 0.12, above the board.
  for (const x of [-0.8, -0.3, 0.2]) rot(cy(g, 0.12, 0.12, 0.6, C.sand, x, HIGH + 0.12, 0), 0, 0, QUARTER);
  for (const x of [0.8, 1.0]) bx(g, 0.2, 0.1, 0.1, C.black, x, HIGH + 0.05, 0);
}

export function tinShelf(g: Group): void {
  shelfFrame(g);
  const colours = [C.red, C.yellow, C.green, C.blue, C.orange, C.sand];
  for (let l = 0; l < 4; l++) {
    for (let i = 0; i < 9; i++) {
      // Leaves places 0 and 8 empty on the bottom board, then places 1, 2 and 3 on the boards
      // above.
      if ((5 * i + 3 * l) % 8 === 0) continue;
      const [x, y] = [-1.0 + 0.25 * i, LV[l] + 0.02];
      const front = colours[(i + l) % 6];
      if (l === 3) {
        bx(g, 0.18, 0.24, 0.1, front, x, y + 0.12, 0);
        continue;
      }
      cy(g, 0.055, 0.055, 0.12, front, x, y + 0.06, 0.08);
      cy(g, 0.055, 0.055, 0.12, colours[(2 * i + l) % 6], x, y + 0.06, -0.08);
      // A third tin at places 0, 3 and 6 stands on the front one: 0.12 for the tin below plus half
      // its own height.
      if (l === 1 && i % 3 === 0) cy(g, 0.055, 0.055, 0.12, colours[(i + 2) % 6], x, y + 0.18, 0.08);
    }
  }
}

export function wallShelf(g: Group): void {
  for (const y of [1.0, 1.45]) {
    bx(g, 1.6, 0.05, 0.3, C.plank, 0, y, 0.15);
    // The brackets end at y - 0.025, the underside of the board.
    sides(g, 0.04, 0.22, 0.26, C.woodD, 0.65, y - 0.135, 0.13);
  }
  for (const [i, m] of [C.red, C.yellow, C.green, C.blue].entries()) {
    cy(g, 0.055, 0.055, 0.12, m, -0.55 + 0.35 * i, 1.085, 0.15);
  }
  for (const i of [0, 1, 2]) bx(g, 0.2, 0.26, 0.14, C.cloth[i + 1], -0.5 + 0.5 * i, 1.605, 0.15);
}

export function gunWall(g: Group): void {
  bx(g, 2.4, 1.3, 0.04, C.woodD, 0, 1.45, 0.02);
  for (const [row, y] of [1.1, 1.5, 1.9].entries()) {
    for (const x of [-0.55, 0.55]) {
      // `longGun` puts the barrel 0.08 above its `y`, so lowering the gun by 0.07 brings the
      // barrel's underside to y - 0.01, where the pegs carry it.
      longGun(g, x, y - 0.07, 0.07, row === 1 ? -1 : 1);
      for (const s of [-0.4, 0.4]) bx(g, 0.03, 0.03, 0.1, C.steelD, x + s, y - 0.02, 0.07);
    }
  }
}
