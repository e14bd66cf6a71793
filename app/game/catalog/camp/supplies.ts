/*
 * Builds the larger supplies of a camp, each standing on the ground at y 0 around the origin.
 * Parts are placed by their centres, so a height is usually the top of the part below plus half
 * the part's own height. Details on a front face are stepped out by millimetres or centimetres,
 * since faces in one plane would flicker.
 */
import type { Group } from 'three';
import { corners, sides } from '../boxSets';
import { QUARTER, rot, wheelAt } from '../kitFrame';
import { oBox as bx, oCyl as cy, oIco as ic, oTor } from '../primitives';
import { C } from './frame';

export function waterTank(g: Group): void {
  bx(g, 1.0, 0.14, 1.2, C.plank, 0, 0.07, 0);
  bx(g, 0.96, 0.9, 1.16, C.glass, 0, 0.59, 0);
  // Stands on the pallet at 0.14 like the glass, but is 3 cm smaller on each side and ends at
  // 0.76, so the tank looks partly filled.
  bx(g, 0.9, 0.62, 1.1, C.water, 0, 0.45, 0);
  for (const z of [-0.59, 0.59]) for (const y of [0.3, 0.6, 0.95]) bx(g, 1.02, 0.03, 0.03, C.steelD, 0, y, z);
  corners(g, 0.03, 0.9, 0.03, C.steelD, 0.5, 0.59, 0.59);
  cy(g, 0.1, 0.1, 0.06, C.black, 0, 1.07, 0);
  rot(cy(g, 0.04, 0.04, 0.14, C.steel, 0.3, 0.25, 0.64), QUARTER);
}

export function generator(g: Group): void {
  bx(g, 1.0, 0.5, 0.6, C.olive, 0, 0.45, 0);
  // The posts reach from the ground to 0.72 and hold the body, whose underside is at 0.2, clear of
  // the ground.
  corners(g, 0.05, 0.72, 0.05, C.steelD, 0.5, 0.36, 0.3);
  for (const z of [-0.3, 0.3]) bx(g, 1.05, 0.05, 0.05, C.steelD, 0, 0.74, z);
  bx(g, 0.4, 0.2, 0.4, C.red, -0.25, 0.8, 0);
  cy(g, 0.04, 0.04, 0.3, C.steel, 0.38, 0.9, 0.15);
  bx(g, 0.34, 0.22, 0.02, C.black, 0.15, 0.5, 0.31);
  // The panel's front is at z 0.32; the two lamps reach 0.335 and so stay visible on it.
  bx(g, 0.05, 0.05, 0.02, C.led, 0.08, 0.56, 0.325);
  bx(g, 0.05, 0.05, 0.02, C.ledR, 0.22, 0.56, 0.325);
  oTor(g, 0.2, 0.04, C.black, 0.9, 0.04, 0.35);
  bx(g, 0.3, 0.4, 0.15, C.yellow, -0.85, 0.2, 0.2);
  rot(bx(g, 0.3, 0.4, 0.15, C.orange, -0.9, 0.2, -0.15), 0, 0.4, 0);
}

export function radioStation(g: Group): void {
  bx(g, 1.2, 0.05, 0.6, C.plank, 0, 0.75, 0);
  corners(g, 0.04, 0.73, 0.04, C.steelD, 0.55, 0.365, 0.25);
  bx(g, 0.5, 0.25, 0.3, C.oliveD, -0.2, 0.9, 0);
  bx(g, 0.2, 0.08, 0.02, C.led, -0.28, 0.94, 0.155);
  for (const x of [-0.1, 0]) bx(g, 0.05, 0.05, 0.03, C.black, x, 0.86, 0.16);
  rot(bx(g, 0.1, 0.06, 0.2, C.black, 0.3, 0.81, 0.1), 0, 0.3, 0);
  cy(g, 0.03, 0.04, 3.0, C.steel, 0.8, 1.5, -0.2, 5);
  bx(g, 0.6, 0.03, 0.03, C.steel, 0.8, 2.6, -0.2);
  bx(g, 0.03, 0.03, 0.4, C.steel, 0.8, 2.3, -0.2);
  // The chair faces the radio: its back is at z 1.0, the side away from the table.
  bx(g, 0.45, 0.05, 0.45, C.canvas, 0, 0.45, 0.8);
  bx(g, 0.45, 0.4, 0.04, C.canvas, 0, 0.7, 1.0);
  for (const z of [0.6, 1.0]) sides(g, 0.03, 0.45, 0.03, C.steelD, 0.2, 0.225, z);
}

export function supplyPile(g: Group): void {
  for (const [x, z] of [
    [-0.55, 0],
    [0.6, 0.1],
  ]) {
    bx(g, 1.1, 0.12, 1.0, C.plank, x, 0.06, z);
    for (const slat of [-0.4, 0, 0.4]) bx(g, 1.1, 0.04, 0.12, C.woodD, x, 0.14, z + slat);
  }
  bx(g, 0.55, 0.4, 0.45, C.olive, -0.8, 0.34, 0.1);
  bx(g, 0.55, 0.4, 0.45, C.oliveD, -0.3, 0.34, -0.1);
  // Rests on both lower crates, whose tops are at 0.34 + 0.2 = 0.54.
  bx(g, 0.55, 0.4, 0.45, C.wood, -0.55, 0.74, 0);
  rot(bx(g, 0.9, 0.7, 0.8, C.canvasD, 0.6, 0.5, 0.1), 0, 0.2, 0);
  // Shares the bale's turn of 0.2 so that the edges line up; the extra 0.08 lets the sheet hang
  // askew.
  rot(bx(g, 0.95, 0.06, 0.85, C.canvas, 0.6, 0.86, 0.1), 0, 0.2, 0.08);
  for (let i = 0; i < 3; i++) ic(g, 0.27, C.sand, 0.2 + 0.25 * i, 0.16, 0.75 - 0.05 * i, 1.2, 0.6, 0.9);
}

/** Four layers of sandbags on an arc behind the origin, open towards +z, with ammunition inside. */
export function sandbagPost(g: Group): void {
  for (let l = 0; l < 4; l++) {
    for (let i = 0; i < 11; i++) {
      // Angle from -z in radians. Even layers run from -1.92 to 1.92 with 11 bags; odd ones are
      // shifted by half a bag to cover the joints, so their last bag would land at 2.112.
      const a = (((i + 0.5 * (l % 2)) / 10) * 2 - 1) * 1.92;
      // Drops that last bag, which leaves odd layers with ten. The limit is a little above 1.92 so
      // that even layers keep both ends.
      if (Math.abs(a) > 1.95) continue;
      // Turning by -a keeps the long side of each bag along the arc.
      rot(bx(g, 0.52, 0.28, 0.3, C.sand, 1.5 * Math.sin(a), 0.14 + 0.28 * l, -1.5 * Math.cos(a)), 0, -a, 0);
    }
  }
  bx(g, 0.5, 0.3, 0.35, C.olive, 0.3, 0.15, -0.6);
  bx(g, 0.4, 0.25, 0.3, C.oliveD, -0.2, 0.125, -0.8);
}

export function drinksMachine(g: Group): void {
  bx(g, 0.95, 1.9, 0.8, C.blue, 0, 0.95, 0);
  bx(g, 0.7, 1.1, 0.02, C.screen, -0.08, 1.15, 0.405);
  // From back to front: the lit panel ends at 0.415, the goods fill 0.42 to 0.45 and the pane
  // starts at 0.455.
  bx(g, 0.72, 1.12, 0.03, C.glass, -0.08, 1.15, 0.47);
  for (let row = 0; row < 4; row++) {
    for (let i = 0; i < 5; i++) {
      bx(g, 0.09, 0.16, 0.03, C.cloth[(i + row) % 5], -0.3 + 0.135 * i, 0.8 + 0.25 * row, 0.435);
    }
  }
  bx(g, 0.12, 0.28, 0.02, C.steelD, 0.38, 1.25, 0.41);
  bx(g, 0.06, 0.015, 0.02, C.black, 0.38, 1.3, 0.415);
  bx(g, 0.62, 0.2, 0.03, C.black, -0.08, 0.35, 0.41);
  bx(g, 0.95, 0.14, 0.05, C.neonB, 0, 1.97, 0.375);
}

export function dumpster(g: Group): void {
  bx(g, 1.7, 0.12, 0.9, C.steelD, 0, 0.2, 0);
  bx(g, 1.8, 0.9, 1.0, C.green, 0, 0.7, 0);
  rot(bx(g, 1.84, 0.06, 0.5, C.greenD, 0, 1.17, 0.25), 0.04);
  // The open lid. Its tilt brings the near edge to about y 1.16, z -0.49, right at the rear rim of
  // the body.
  rot(bx(g, 1.84, 0.06, 0.5, C.greenD, 0, 1.3, -0.7), 0.6);
  for (const x of [-0.8, 0.8]) wheelAt(g, 0.1, 0.06, C.black, x, 0.1, 0.55, 'x', 8);
  ic(g, 0.35, C.tire, 0.2, 1.2, 0.1, 1.3, 0.7, 1);
  ic(g, 0.25, C.sand, -0.4, 1.17, 0.1, 1, 0.7, 1);
}

/** Wheelbarrow with its wheel towards +z. */
export function handcart(g: Group): void {
  bx(g, 0.7, 0.06, 1.0, C.steelD, 0, 0.45, 0);
  sides(g, 0.03, 0.3, 1.0, C.steel, 0.35, 0.58);
  for (const z of [-0.5, 0.5]) bx(g, 0.7, 0.3, 0.03, C.steel, 0, 0.58, z);
  wheelAt(g, 0.22, 0.1, C.tire, 0, 0.22, 0.55, 'x');
  for (const x of [-0.3, 0.3]) rot(bx(g, 0.04, 0.04, 0.9, C.wood, x, 0.55, -0.95), -0.2);
  sides(g, 0.04, 0.42, 0.04, C.steelD, 0.3, 0.21, -0.42);
  ic(g, 0.25, C.sand, -0.12, 0.7, 0.15, 1.1, 0.8, 1.2);
  ic(g, 0.22, C.canvas, 0.15, 0.68, -0.15, 1.1, 0.8, 1.2);
}
