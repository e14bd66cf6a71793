import type { Group } from 'three';
import { grp } from '../kitFrame';
import { oBox, oCyl } from '../primitives';
import { edgeLines, hBase, P, R, Rc, zebraBars } from './shapes';

/** Middle of a track, and half of its gauge, in metres. */
export const TX = 2.25;
export const GX = 0.72;
/** The four rails, west to east. */
export const RAILS = [-TX - GX, -TX + GX, TX - GX, TX + GX] as const;

export function trRails(g: Group, z0 = -8, z1 = 8): void {
  for (const x of RAILS) oBox(g, 0.1, 0.12, z1 - z0, R.rail, x, 0.11, (z0 + z1) / 2);
}

/** Kerbs beside the track bed. */
export function bedKerbs(g: Group, long: number, z: number): void {
  for (const x of [-3.85, 3.85]) oBox(g, 0.2, 0.1, long, R.kerb, x, 0.05, z);
}

/** Street with a track bed in the middle and a lane on each side. */
export function trBase(g: Group): void {
  hBase(g);
  edgeLines(g);
  P(g, 7.5, 16, R.bed, 0, 0, 0.05);
  bedKerbs(g, 16, 0);
}

/** The metre that joins a junction to a tram street, built for the south arm. */
export function trStub(g: Group, ang: number): void {
  const stub = grp(g, ang);
  Rc(stub, -7, 7, 6.98, 8.03, R.asph);
  edgeLines(stub, 7, 8.03);
  bedKerbs(stub, 1, 7.5);
  trRails(stub, 7, 8);
  Rc(stub, -3.75, 3.75, 7, 8.03, R.bed, 0.05);
  Rc(stub, -0.9, 0.9, 7, 8.03, R.grass, 0.06);
}

/** Platform between the tracks with a shelter; zebra in the south or, with `both`, at both ends. */
export function tramStop(g: Group, both: boolean): void {
  trBase(g);
  trRails(g);
  const z0 = both ? -5.2 : -8;
  const [long, middle] = [5.2 - z0, (5.2 + z0) / 2];
  oBox(g, 2, 0.25, long, R.plat, 0, 0.125, middle);
  for (const x of [-0.85, 0.85]) P(g, 0.14, long, R.yT, x, middle, 0.26);
  const [a, b] = both ? [-2.8, 2.8] : [-6.4, -0.4];
  shelter(g, a, b);
  stopSign(g, b + 1.2);
  zebraBars(g, 5.2, 7.6, 1, 0.075);
  if (both) zebraBars(g, -7.6, -5.2, 1, 0.075);
}

function shelter(g: Group, a: number, b: number): void {
  const sc = (a + b) / 2;
  oBox(g, 1.9, 0.08, b - a, R.steelD, 0, 2.6, sc);
  for (const x of [-0.85, 0.85]) {
    for (const z of [a + 0.2, b - 0.2]) oCyl(g, 0.04, 0.04, 2.5, R.steelD, x, 1.35, z, 6);
  }
  for (const x of [-0.9, 0.9]) oBox(g, 0.03, 1.9, 2.4, R.glass, x, 1.45, sc);
  oBox(g, 0.45, 0.06, 2, R.wood, 0, 0.53, sc);
  for (const z of [sc - 0.8, sc + 0.8]) oBox(g, 0.4, 0.28, 0.06, R.steelD, 0, 0.39, z);
}

function stopSign(g: Group, zs: number): void {
  oCyl(g, 0.04, 0.04, 3.2, R.steelD, 0, 1.85, zs, 6);
  oBox(g, 0.5, 0.5, 0.05, R.yellowB, 0, 3.15, zs);
  for (const x of [-0.1, 0.1]) oBox(g, 0.07, 0.3, 0.06, R.green, x, 3.15, zs + 0.03);
  oBox(g, 0.2, 0.06, 0.06, R.green, 0, 3.15, zs + 0.03);
}
