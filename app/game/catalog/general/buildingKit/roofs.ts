import type { Group, Material } from 'three';
import { bx, rot, Z } from '../frame';
import { K } from './materials';
import { gableOutline, plate, prism } from './shapes';

// Roofs stand with their origin at the top of the walls they cover; `oy` lifts them inside a building.

/** A gable roof closed at both ends, ridge along x: length `w`, span `d`. */
export function gableRoof(
  g: Group,
  w: number,
  d: number,
  rise: number,
  mr: Material,
  mg: Material,
  oy = 0,
): void {
  const slope = Math.atan2(rise, d / 2);
  const length = Math.hypot(rise, d / 2) + 0.6;
  for (const s of [-1, 1]) {
    rot(bx(g, w + 0.6, 0.14, length, mr, 0, oy + rise / 2, (s * d) / 4), s * slope);
  }
  bx(g, w + 0.64, 0.12, 0.34, K.pappe, 0, oy + rise + 0.03, 0);
  for (const s of [-1, 1]) prism(g, gableOutline(d, rise, oy), 0.32, mg, (s * w) / 2);
}

/** A closed shed roof, falling from -z to +z. */
export function shedRoof(
  g: Group,
  w: number,
  d: number,
  rise: number,
  mr: Material,
  mg: Material,
  oy = 0,
): void {
  const length = Math.hypot(rise, d) + 0.6;
  const e = d / 2 + 0.15;
  rot(bx(g, w + 0.6, 0.14, length, mr, 0, oy + rise / 2, 0), Math.atan2(rise, d));
  for (const s of [-1, 1]) {
    const side = [
      [-e, oy - 0.4],
      [e, oy - 0.4],
      [e, oy - 0.1],
      [-e, oy + rise - 0.1],
    ] as const;
    prism(g, side, 0.32, mg, (s * w) / 2);
  }
}

/** A flat roof with parapets on the sides named: f (+z), b (-z), l (-x), r (+x). */
export function flatRoofB(g: Group, w: number, d: number, oy: number, sides: string): void {
  const left = sides.includes('l');
  const right = sides.includes('r');
  const x0 = -w / 2 - (left ? 0.15 : 0);
  const x1 = w / 2 + (right ? 0.15 : 0);
  const middle = (x0 + x1) / 2;
  bx(g, x1 - x0, 0.3, d + 0.3, K.pan, middle, oy + 0.15, 0);
  const felt0 = x0 + (left ? 0.2 : 0);
  const felt1 = x1 - (right ? 0.2 : 0);
  bx(g, felt1 - felt0, 0.04, d - 0.1, K.pappe, (felt0 + felt1) / 2, oy + 0.32, 0);
  if (sides.includes('f')) bx(g, x1 - x0, 0.5, 0.2, K.panD, middle, oy + 0.55, d / 2 + 0.05);
  if (sides.includes('b')) bx(g, x1 - x0, 0.5, 0.2, K.panD, middle, oy + 0.55, -(d / 2 + 0.05));
  if (left) bx(g, 0.2, 0.5, d - 0.1, K.panD, x0 + 0.1, oy + 0.55, 0);
  if (right) bx(g, 0.2, 0.5, d - 0.1, K.panD, x1 - 0.1, oy + 0.55, 0);
}

/** A single gable wall in the x-y plane; its length step gives the span, 4 m at 1. */
export function gableEnd(pitch: number, mat: Material, kind: 'plain' | 'win' | 'wood') {
  return (g: Group, ln = 1): void => {
    const d = 4 * ln;
    const rise = d * pitch;
    plate(g, gableOutline(d, rise), 0.32, mat);
    if (kind === 'wood') {
      for (let x = -d / 2 + 0.25; x < d / 2 - 0.1; x += 0.5) {
        const h = rise * (1 - Math.abs(x) / (d / 2)) - 0.15;
        if (h > 0.15) bx(g, 0.06, h, 0.36, K.holzD, x, -0.1 + h / 2, 0);
      }
    }
    if (kind === 'win' && d >= 3.5) {
      const wh = Math.min(0.9, 0.3 * rise);
      const ww = 0.8 * wh;
      const yc = 0.38 * rise;
      bx(g, ww + 0.12, wh + 0.12, 0.36, Z.trim, 0, yc, 0);
      bx(g, ww, wh, 0.4, Z.glass, 0, yc, 0);
      bx(g, 0.04, wh, 0.42, Z.trim, 0, yc, 0);
      bx(g, ww, 0.04, 0.42, Z.trim, 0, yc, 0);
    }
  };
}
