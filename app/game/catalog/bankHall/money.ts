/*
 * Builds the money props: pallets, a cart, sacks and an open case. Small helpers make a stack of
 * notes, a sack and a pallet, and the larger models combine them by passing a starting height. The
 * helpers return nothing, so whoever stacks one thing on another must work out the height of the
 * lower one.
 */
import type { Group } from 'three';
import { B, wheelY } from '../bank/frame';
import { corners, sides } from '../boxSets';
import { grp } from '../kitFrame';
import { oBox as bx, oCyl as cy, oIco as ic } from '../primitives';

/** Bundles of banknotes stacked from height `y`. */
function cashStack(g: Group, x: number, y: number, z: number, w = 0.4, d = 0.3, n = 3): void {
  for (let i = 0; i < n; i++) {
    // Bundles 0.08 high repeat every 0.085, leaving a thin gap between them; the paper band, 0.087
    // high, bridges it. From y 0.33 three bundles have their centres at 0.37, 0.455 and 0.54.
    const middle = y + 0.04 + 0.085 * i;
    bx(g, w, 0.08, d, i % 2 ? B.cashD : B.cashG, x, middle, z);
    bx(g, 0.06, 0.087, d + 0.01, B.paper, x, middle, z);
  }
}

/** A money sack of scale `s`, standing at height `y0`. */
export function sack(g: Group, x: number, z: number, s = 1, y0 = 0): void {
  ic(g, 0.3 * s, B.bag, x, y0 + 0.28 * s, z, 1, 1, 0.9);
  cy(g, 0.08 * s, 0.14 * s, 0.14 * s, B.bag, x, y0 + 0.58 * s, z, 6);
  cy(g, 0.1 * s, 0.1 * s, 0.03 * s, B.red, x, y0 + 0.5 * s, z);
  bx(g, 0.16 * s, 0.1 * s, 0.02, B.paper, x, y0 + 0.35 * s, z + 0.25 * s);
}

/** A wooden pallet 0.14 m high. */
export function pallet(g: Group, w: number, d: number): void {
  for (const z of [-d / 2 + 0.07, 0, d / 2 - 0.07]) bx(g, w, 0.04, 0.14, B.pallet, 0, 0.12, z);
  for (const x of [-w / 2 + 0.08, 0, w / 2 - 0.08]) bx(g, 0.14, 0.1, d, B.pallet, x, 0.05, 0);
}

export function goldPallet(g: Group): void {
  pallet(g, 1.2, 1.0);
  for (let l = 0; l < 4; l++) {
    const n = 4 - l;
    for (let i = 0; i < n; i++) {
      const m = l < 3 && (i + l) % 2 ? B.gold : B.goldL;
      // Each layer has one bar fewer per row and is centred again: four bars lie at ±0.525 and
      // ±0.175, the single top one at 0.
      for (const z of [-0.12, 0.12]) bx(g, 0.34, 0.11, 0.2, m, (i - (n - 1) / 2) * 0.35, 0.19 + 0.115 * l, z);
    }
  }
}

export function cashPallet(g: Group): void {
  pallet(g, 1.2, 1.0);
  for (let l = 0; l < 5; l++) {
    const y = 0.24 + 0.2 * l;
    bx(g, 1.1, 0.19, 0.9, l % 2 ? B.cashD : B.cashG, 0, y, 0);
    sides(g, 0.08, 0.194, 0.91, B.paper, 0.3, y);
  }
  bx(g, 1.16, 1.05, 0.96, B.wrap, 0, 0.65, 0);
}

export function moneyCart(g: Group): void {
  bx(g, 1.1, 0.06, 0.65, B.steel, 0, 0.3, 0);
  corners(g, 0.04, 0.19, 0.04, B.steelD, 0.42, 0.175, 0.24);
  for (const z of [-0.24, 0.24]) for (const x of [-0.46, 0.46]) wheelY(g, x, 0.08, z, 0.08, 0.05);
  sides(g, 0.04, 0.67, 0.04, B.steel, 0.45, 0.665, -0.3);
  bx(g, 0.94, 0.04, 0.04, B.steel, 0, 0.98, -0.3);
  cashStack(g, -0.3, 0.33, 0, 0.45, 0.4, 3);
  // The sack's height depends on the stack below: three bundles end near 0.58, two near 0.495,
  // hence 0.62 here and 0.5 on the other side.
  sack(g, -0.3, 0, 0.55, 0.62);
  cashStack(g, 0.3, 0.33, 0, 0.45, 0.4, 2);
  sack(g, 0.3, 0, 0.5, 0.5);
}

export function moneyBags(g: Group): void {
  sack(g, 0, 0);
  sack(g, 0.55, 0.15, 0.9);
  sack(g, 0.25, -0.5, 0.95);
}

export function cashCase(g: Group): void {
  bx(g, 0.6, 0.14, 0.42, B.black, 0, 0.07, 0);
  bx(g, 0.54, 0.04, 0.36, B.cashG, 0, 0.13, 0);
  sides(g, 0.06, 0.045, 0.365, B.paper, 0.14, 0.13);
  bx(g, 0.08, 0.05, 0.02, B.steelL, 0, 0.1, 0.215);
  const lid = grp(g, 0, 0, -0.21, 0.14);
  // The group's origin is the hinge at the case's upper rear edge, and the lid's boxes start
  // there. A turn of -1.75, a little past upright, swings the lid up and back, so its lining faces
  // the front.
  lid.rotation.x = -1.75;
  bx(lid, 0.6, 0.05, 0.42, B.black, 0, 0.025, 0.21);
  bx(lid, 0.54, 0.01, 0.36, B.steelD, 0, -0.002, 0.21);
}
