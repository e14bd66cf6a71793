import type { Group, Material } from 'three';
import { rot } from '../kitFrame';
import { oBox as bx, oCyl as cy } from '../primitives';
import { C, tri } from './frame';

const LENGTH = 4.2;
/** Half the span in z, and how far the ridge lies above the side walls, m. */
const HALF = 1.6;
const RISE = 1.8;
const SHEET = Math.hypot(HALF, RISE);
const SLOPE = Math.atan2(RISE, HALF);

/** An A-frame tent with its ridge along x and its entrance in the +x gable. */
export function tent(cv: Material, cvD: Material, cross: boolean) {
  return (g: Group): void => {
    bx(g, LENGTH, 0.04, 3.4, C.dark, 0, 0.03, 0);
    for (const z of [-HALF, HALF]) bx(g, LENGTH, 0.6, 0.05, cv, 0, 0.3, z);
    for (const s of [-1, 1]) {
      rot(bx(g, LENGTH, 0.05, SHEET, s < 0 ? cv : cvD, 0, 1.5, 0.8 * s), SLOPE * s);
    }
    for (const x of [-2.1, 2.1]) {
      bx(g, 0.05, 0.6, 3.2, cv, x, 0.3, 0);
      tri(g, cv, [x, 0.6, -HALF], [x, 0.6, HALF], [x, 0.6 + RISE, 0]);
    }
    bx(g, 0.04, 1.55, 1.4, C.dark, 2.12, 0.775, 0);
    bx(g, 4.5, 0.08, 0.08, C.wood, 0, 2.42, 0);
    for (const x of [-2.18, 2.18]) cy(g, 0.05, 0.05, 2.45, C.wood, x, 1.225, 0, 5);
    for (const s of [-1, 1]) {
      for (const x of [-1.9, 1.9]) rot(bx(g, 0.03, 0.03, 0.5, C.rope, x, 0.3, 1.9 * s), 0.7 * s);
    }
    if (cross) redCrosses(g);
  };
}

function redCrosses(g: Group): void {
  bx(g, 0.02, 0.28, 0.9, C.red, -2.13, 1.1, 0);
  bx(g, 0.02, 0.9, 0.28, C.red, -2.13, 1.1, 0);
  for (const s of [-1, 1]) {
    const [y, z] = [1.5 + 0.035 * Math.cos(SLOPE), s * (0.8 + 0.035 * Math.sin(SLOPE))];
    rot(bx(g, 0.28, 0.02, 0.9, C.red, 0, y, z), SLOPE * s);
    rot(bx(g, 0.9, 0.02, 0.28, C.red, 0, y, z), SLOPE * s);
  }
}
