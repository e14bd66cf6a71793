import type { Group } from 'three';
import { oBox, oCyl } from '../primitives';
import { Z } from './materials';

/** Name of a tube material of the set. */
export type Tube = 'nPink' | 'nBlue' | 'nGreen' | 'nPurple' | 'nOrange' | 'redL' | 'pzGlow' | 'pzGlowY';

/** Seven rows of five pixels from top to bottom; 16 is the leftmost pixel of a row. */
const NEON_FONT: Readonly<Record<string, readonly number[]>> = {
  S: [0x0f, 0x10, 0x10, 0x0e, 0x01, 0x01, 0x1e],
  H: [0x11, 0x11, 0x11, 0x1f, 0x11, 0x11, 0x11],
  O: [0x0e, 0x11, 0x11, 0x11, 0x11, 0x11, 0x0e],
  P: [0x1e, 0x11, 0x11, 0x1e, 0x10, 0x10, 0x10],
  R: [0x1e, 0x11, 0x11, 0x1e, 0x14, 0x12, 0x11],
  A: [0x0e, 0x11, 0x11, 0x1f, 0x11, 0x11, 0x11],
  I: [0x1f, 0x04, 0x04, 0x04, 0x04, 0x04, 0x1f],
  E: [0x1f, 0x10, 0x10, 0x1e, 0x10, 0x10, 0x1f],
  N: [0x11, 0x19, 0x19, 0x15, 0x13, 0x13, 0x11],
  C: [0x0e, 0x11, 0x10, 0x10, 0x10, 0x11, 0x0e],
  F: [0x1f, 0x10, 0x10, 0x1e, 0x10, 0x10, 0x10],
  T: [0x1f, 0x04, 0x04, 0x04, 0x04, 0x04, 0x04],
  G: [0x0e, 0x11, 0x10, 0x17, 0x11, 0x11, 0x0e],
  Z: [0x1f, 0x01, 0x02, 0x04, 0x08, 0x10, 0x1f],
};

/** Edge of a pixel in metres. */
const PIXEL = 0.1;

/** Runs of lit pixels in one row of a letter, as [first column, column after the last]. */
function runs(row: number): [number, number][] {
  const found: [number, number][] = [];
  for (let column = 0; column < 5; column++) {
    if (!(row & (16 >> column))) continue;
    const last = found.at(-1);
    if (last?.[1] === column) last[1]++;
    else found.push([column, column + 1]);
  }
  return found;
}

/** Neon lettering on a black board, hung on a wall or on two posts; letters of `NEON_FONT` only. */
export function neonText(word: string, m: Tube, posts = true) {
  return (g: Group): void => {
    const width = (6 * word.length - 1) * PIXEL;
    if (posts) for (const x of [-1.2, 1.2]) oCyl(g, 0.05, 0.06, 2.6, Z.steelD, x, 1.3, 0, 5);
    oBox(g, Math.max(width + 0.4, 2.2), 1.1, 0.08, Z.black, 0, 2.5, 0);
    for (let row = 0; row < 7; row++) {
      for (const [li, letter] of [...word].entries()) {
        for (const [c, e] of runs(NEON_FONT[letter][row])) {
          const x = -width / 2 + (6 * li + c + (e - c) / 2) * PIXEL;
          oBox(g, (e - c) * PIXEL, PIXEL, 0.08, Z[m], x, 2.5 + (3 - row) * PIXEL, 0.06);
        }
      }
    }
  };
}

/** A framed neon tube on two posts. */
export function neonSign(m: Tube) {
  return (g: Group): void => {
    for (const x of [-1.0, 1.0]) oCyl(g, 0.05, 0.06, 2.6, Z.steelD, x, 1.3, 0, 5);
    oBox(g, 2.2, 0.9, 0.08, Z.black, 0, 2.5, 0);
    oBox(g, 1.8, 0.1, 0.1, Z[m], 0, 2.78, 0.04);
    oBox(g, 1.8, 0.1, 0.1, Z[m], 0, 2.22, 0.04);
    for (const x of [-0.9, 0.9]) oBox(g, 0.1, 0.56, 0.1, Z[m], x, 2.5, 0.04);
    oBox(g, 1.0, 0.1, 0.1, Z[m], 0, 2.5, 0.04);
  };
}
