/*
 * Builds the smaller equipment of the forecourt and the shop, each function adding its parts to
 * the group it is given. Parts are stacked by their centres, so changing a height means moving
 * whatever rests on it.
 */
import type { Group } from 'three';
import { sides } from '../boxSets';
import { QUARTER, rot, torus } from '../kitFrame';
import { oBox as bx, oCyl as cy, oPlane } from '../primitives';
import { T } from './frame';

export function pumpIsland(g: Group): void {
  bx(g, 1.2, 0.18, 4.6, T.conc, 0, 0.09, 0);
  for (const end of [-1, 1]) {
    // The outermost stripe covers the end face of the block as well.
    bx(g, 1.22, 0.2, 0.41, T.black, 0, 0.1, 2.105 * end);
    // The stripes meet without overlapping: black from 1.9 outwards, yellow from 1.5 to 1.9, black
    // from 1.1 to 1.5.
    bx(g, 1.22, 0.2, 0.4, T.yellow, 0, 0.1, 1.7 * end);
    bx(g, 1.22, 0.2, 0.4, T.black, 0, 0.1, 1.3 * end);
  }
  for (const z of [-2, 2]) {
    cy(g, 0.12, 0.12, 1, T.steel, 0, 0.68, z);
    cy(g, 0.125, 0.125, 0.12, T.yellow, 0, 1.0, z);
  }
}

export function airPump(g: Group): void {
  bx(g, 0.4, 1.2, 0.35, T.red, 0, 0.6, 0);
  bx(g, 0.24, 0.16, 0.03, T.glass, 0, 1.0, 0.19);
  bx(g, 0.5, 0.08, 0.45, T.white, 0, 1.24, 0);
  torus(g, 0.2, 0.025, T.black, 0.23, 0.7, 0, 12, 0, QUARTER);
}

export function tankLids(g: Group): void {
  for (const x of [-1.4, 0, 1.4]) {
    cy(g, 0.5, 0.5, 0.08, T.yellow, x, 0.04, 0, 12);
    // The narrower plate rises 0.02 above the yellow one and leaves it visible as a rim.
    cy(g, 0.42, 0.42, 0.1, T.steelD, x, 0.05, 0, 12);
    cy(g, 0.05, 0.05, 0.04, T.steel, x, 0.12, 0);
  }
}

export function parkingLines(g: Group): void {
  for (const x of [-3, -1, 1, 3]) oPlane(g, 0.12, 4.5, T.lineW, x, 0.05, 0);
  // The length of 6.12 reaches the outer edges of the outermost lines. It crosses all four in the
  // same plane, which cannot flicker since the material is the same.
  oPlane(g, 6.12, 0.12, T.lineW, 0, 0.05, -2.2);
}

/** Looted shelf; the gaps step one place to the right from shelf to shelf. */
export function salesShelf(g: Group): void {
  sides(g, 0.06, 1.7, 0.52, T.steelD, 1.15, 0.85);
  const shelves = [0.2, 0.65, 1.1, 1.55];
  for (const y of shelves) bx(g, 2.4, 0.04, 0.5, T.steel, 0, y, 0);
  const colours = [T.canR, T.canY, T.canB, T.canO, T.white];
  for (const [r, y] of shelves.entries()) {
    for (let i = 0; i < 8; i++) {
      // Each shelf loses two of its eight places: 0 and 4 on the lowest, then 1 and 5, 2 and 6, 3
      // and 7.
      if ((3 * i + 5 * r) % 4 === 0) continue;
      bx(g, 0.18, 0.24, 0.3, colours[(i + r) % 5], -1.0 + 0.29 * i, y + 0.14, 0);
    }
  }
  // The quarter turn sets the 0.18 side upright, so a y of 0.09 lays the fallen item on the
  // ground.
  rot(bx(g, 0.18, 0.24, 0.3, T.canY, 0.6, 0.09, 0.6), 0, 0.5, QUARTER);
}

export function cooler(g: Group): void {
  bx(g, 2.2, 1.9, 0.06, T.white, 0, 0.95, -0.32);
  sides(g, 0.06, 1.9, 0.64, T.white, 1.07, 0.95, 0.03);
  bx(g, 2.08, 0.25, 0.64, T.white, 0, 0.125, 0.03);
  bx(g, 2.22, 0.1, 0.72, T.black, 0, 1.86, 0);
  // The pane fills the opening exactly, from the plinth at 0.25 to the top at 1.81.
  bx(g, 2.08, 1.56, 0.03, T.glassB, 0, 1.03, 0.33);
  for (const y of [0.6, 0.98, 1.36]) bx(g, 2.08, 0.03, 0.56, T.steel, 0, y, 0);
  // The open door keeps one edge near x 1.06, at the right side wall.
  rot(bx(g, 0.6, 1.5, 0.04, T.glassB, 0.87, 1.03, 0.6), 0, 0.9, 0);
}

export function counter(g: Group): void {
  bx(g, 2.4, 1.05, 0.8, T.plank, 0, 0.525, 0);
  bx(g, 2.5, 0.08, 0.9, T.black, 0, 1.09, 0);
  bx(g, 0.5, 0.3, 0.4, T.black, 0.6, 1.28, 0);
  rot(bx(g, 0.3, 0.2, 0.03, T.glass, 0.6, 1.52, 0), -0.2);
}
