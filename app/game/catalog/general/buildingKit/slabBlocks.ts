import type { Group } from 'three';
import { OX } from '../../primitives';
import { bx, pl, Z } from '../frame';
import { K, T } from './materials';
import { flatRoofB } from './roofs';
import { bake } from './shapes';

/** Height of a storey, m. Window glass counts flats in the same steps. */
const FH = 2.8;

export type Storey = 'win' | 'solid' | 'door' | 'balc' | 'stair';

/** Storey `f`, counted from 0, of a front 4 m wide. */
export function pbFloor(g: Group, f: number, kind: Storey): void {
  const y0 = FH * f;
  const middle = y0 + FH / 2;
  if (kind === 'solid') bx(g, 4, FH, T, K.pan, 0, middle, 0);
  else if (kind === 'door') entrance(g, y0);
  else windows(g, y0, kind === 'stair');
  if (kind === 'balc' && f > 0) balcony(g, y0);

  if (f === 0 && kind === 'door') {
    for (const x of [-1.6, 1.6]) bx(g, 0.8, 0.6, T + 0.06, K.sockel, x, 0.3, 0);
  } else if (f === 0) {
    bx(g, 4.04, 0.6, T + 0.06, K.sockel, 0, 0.3, 0);
  }
  bx(g, 4, 0.05, T + 0.03, K.fuge, 0, y0 + FH, 0);
  for (const x of [-2, 2]) bx(g, 0.04, FH, T + 0.03, K.fuge, x, middle, 0);
}

function entrance(g: Group, y0: number): void {
  for (const x of [-1.6, 1.6]) bx(g, 0.8, FH, T, K.pan, x, y0 + FH / 2, 0);
  bx(g, 2.4, 0.5, T, K.pan, 0, y0 + 2.55, 0);
  for (const x of [-1.2, 1.2]) bx(g, 0.08, 2.3, T + 0.06, Z.steelD, x, y0 + 1.15, 0);
  bx(g, 2.48, 0.08, T + 0.06, Z.steelD, 0, y0 + 2.3, 0);
  bx(g, 3.4, 0.14, 1.5, K.panD, 0, y0 + 2.58, 0.88);
  bx(g, 3.0, 0.15, 1.0, K.sockel, 0, y0 + 0.075, 0.62);
}

function windows(g: Group, y0: number, stairwell: boolean): void {
  bx(g, 4, 0.9, T, K.pan, 0, y0 + 0.45, 0);
  bx(g, 4, 0.5, T, K.pan, 0, y0 + 2.55, 0);
  bx(g, 0.4, 1.4, T, K.pan, -1.8, y0 + 1.6, 0);
  bx(g, 0.8, 1.4, T, K.pan, 0, y0 + 1.6, 0);
  bx(g, 0.4, 1.4, T, K.pan, 1.8, y0 + 1.6, 0);
  for (const x of [-1, 1]) {
    bx(g, 1.2, 1.4, 0.05, stairwell ? Z.glassS : Z.glass, x, y0 + 1.6, 0);
    bx(g, 0.05, 1.4, T + 0.04, K.rahmen, x, y0 + 1.6, 0);
    bx(g, 1.4, 0.06, T + 0.16, K.panD, x, y0 + 0.93, 0);
  }
}

function balcony(g: Group, y0: number): void {
  bx(g, 3.6, 0.16, 1.3, K.pan, 0, y0 - 0.08, 0.75);
  bx(g, 3.6, 1.0, 0.1, K.balkon, 0, y0 + 0.5, 1.35);
  for (const x of [-1.75, 1.75]) bx(g, 0.1, 1.0, 1.3, K.balkon, x, y0 + 0.5, 0.75);
}

/** A front of `n` storeys; above an entrance lies the stairwell. */
export function pbSeg(n: number, kind: Storey, ground: Storey) {
  return (g: Group): void => {
    pbFloor(g, 0, ground);
    for (let f = 1; f < n; f++) pbFloor(g, f, ground === 'door' ? 'stair' : kind);
  };
}

export function pbCorner(n: number) {
  return (g: Group): void => {
    bx(g, 0.6, FH * n, 0.6, K.panD, 0, (FH * n) / 2, 0);
  };
}

/** A whole block of five storeys, 20 × 12 m: entrance in front, balconies behind. */
export function pbBlock(g: Group): void {
  pl(g, 19.4, 11.4, OX.concG, 0, 0.02, 0);
  for (let f = 1; f <= 5; f++) bx(g, 19.4, 0.2, 11.4, K.pan, 0, FH * f - 0.1, 0);
  for (const x of [-8, -4, 4, 8]) bake(g, pbSeg(5, 'win', 'win'), x, 6);
  bake(g, pbSeg(5, 'win', 'door'), 0, 6);
  for (const x of [-8, -4, 0, 4, 8]) bake(g, pbSeg(5, 'balc', 'win'), x, -6, Math.PI);
  for (const z of [-4, 0, 4]) {
    for (const s of [1, -1]) bake(g, pbSeg(5, 'solid', 'solid'), 10 * s, z, (s * Math.PI) / 2);
  }
  for (const x of [-10, 10]) for (const z of [-6, 6]) bake(g, pbCorner(5), x, z);
  flatRoofB(g, 20, 12, FH * 5, 'fblr');
}
