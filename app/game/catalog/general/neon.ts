import type { Group, Material } from 'three';
import { PIXEL_FONT, pixelRuns } from '../pixelFont';
import { oBox, oCyl } from '../primitives';
import { Z } from './materials';

/** Name of a tube material of the set. */
export type Tube = 'nPink' | 'nBlue' | 'nGreen' | 'nPurple' | 'nOrange' | 'redL' | 'pzGlow' | 'pzGlowY';

/**
 * A word of raised letters centred at `x0`, `y0`, built of bars: the lit pixels of a row, `p` metres
 * each. Letters of `PIXEL_FONT` only.
 */
export function pzLetters(
  g: Group,
  word: string,
  mat: Material,
  p: number,
  x0: number,
  y0: number,
  z: number,
): void {
  const left = x0 - (letterColumns(word) * p) / 2;
  for (let row = 0; row < 7; row++) {
    for (const [li, letter] of [...word].entries()) {
      for (const [c, e] of pixelRuns(PIXEL_FONT[letter][row])) {
        oBox(g, (e - c) * p, p, 0.8 * p, mat, left + (6 * li + c + (e - c) / 2) * p, y0 + (3 - row) * p, z);
      }
    }
  }
}

/** Pixels across a word: five for each letter and one between two of them. */
export function letterColumns(word: string): number {
  return 6 * word.length - 1;
}

/** Neon lettering on a black board, hung on a wall or on two posts. */
export function neonText(word: string, m: Tube, posts = true) {
  return (g: Group): void => {
    if (posts) for (const x of [-1.2, 1.2]) oCyl(g, 0.05, 0.06, 2.6, Z.steelD, x, 1.3, 0, 5);
    oBox(g, Math.max(0.1 * letterColumns(word) + 0.4, 2.2), 1.1, 0.08, Z.black, 0, 2.5, 0);
    pzLetters(g, word, Z[m], 0.1, 0, 2.5, 0.06);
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
