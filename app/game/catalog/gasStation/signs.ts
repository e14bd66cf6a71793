import type { Group, Material } from 'three';
import { QUARTER, rot } from '../kitFrame';
import { oBox as bx, oCyl as cy } from '../primitives';
import { T } from './frame';

/** Price pylon; the panel hangs in front of the pole, which would show through it otherwise. */
export function pricePylon(g: Group): void {
  cy(g, 0.2, 0.25, 8, T.steel, 0, 4, 0);
  bx(g, 2.4, 3.0, 0.3, T.white, 0, 6.6, 0.15);
  bx(g, 2.5, 0.5, 0.34, T.red, 0, 8.2, 0.15);
  for (const y of [7.3, 6.55, 5.8]) {
    bx(g, 1.7, 0.45, 0.04, T.black, 0, y, 0.32);
    for (const x of [-0.45, 0, 0.45]) bx(g, 0.28, 0.3, 0.04, T.digit, x, y, 0.35);
  }
  rot(bx(g, 2.2, 0.5, 0.06, T.red, 0, 5.3, 0.36), 0, 0, 0.1);
}

export function pricePylonFallen(g: Group): void {
  const turn = 0.1;
  /** Where a point of the panel lies, which is turned a little. */
  const panel = (x: number, z: number) =>
    [3.9 + x * Math.cos(turn) + z * Math.sin(turn), z * Math.cos(turn) - x * Math.sin(turn)] as const;
  const plate = (w: number, h: number, d: number, m: Material, x: number, y: number, z: number) => {
    const [px, pz] = panel(x, z);
    rot(bx(g, w, h, d, m, px, y, pz), 0, turn, 0);
  };
  rot(cy(g, 0.2, 0.25, 8, T.steel, -1.5, 0.3, 0), 0, 0, -QUARTER);
  plate(3.0, 0.3, 2.4, T.white, 0, 0.15, 0);
  plate(0.5, 0.1, 2.5, T.red, 1.2, 0.32, 0);
  for (const z of [-0.45, 0, 0.45]) plate(0.3, 0.04, 0.28, T.digit, 0.4, 0.31, z);
}

export function hazardSign(g: Group): void {
  cy(g, 0.04, 0.04, 2.4, T.steel, 0, 1.2, 0, 5);
  rot(cy(g, 0.55, 0.55, 0.04, T.yellow, 0, 2.3, 0.06, 3), -QUARTER);
  rot(cy(g, 0.4, 0.4, 0.04, T.black, 0, 2.3, 0.08, 3), -QUARTER);
  rot(cy(g, 0.14, 0.14, 0.04, T.yellow, 0, 2.2, 0.1), -QUARTER);
}

export function scrawledWall(g: Group): void {
  bx(g, 4, 2.6, 0.3, T.conc, 0, 1.3, 0);
  bx(g, 4.1, 0.15, 0.4, T.concD, 0, 2.67, 0);
  for (const [length, x, y, tilt] of [
    [1.5, -0.95, 1.75, 0.05],
    [1.0, 0.7, 1.72, -0.08],
    [1.2, -1.05, 1.4, -0.06],
    [1.8, 0.85, 1.38, 0.04],
  ]) {
    rot(bx(g, length, 0.18, 0.04, T.scrawl, x, y, 0.17), 0, 0, tilt);
  }
  for (const tilt of [0.75, -0.75]) rot(bx(g, 1.1, 0.18, 0.04, T.scrawl, 0, 0.7, 0.17), 0, 0, tilt);
}
