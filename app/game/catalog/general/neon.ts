import type { Group } from 'three';
import { PIXEL_FONT, pixelRuns } from '../pixelFont';
import { oBox, oCyl } from '../primitives';
import { Z } from './materials';

/** Name of a tube material of the set. */
export type Tube = 'nPink' | 'nBlue' | 'nGreen' | 'nPurple' | 'nOrange' | 'redL' | 'pzGlow' | 'pzGlowY';

/** Edge of a pixel in metres. */
const PIXEL = 0.1;

/** Neon lettering on a black board, hung on a wall or on two posts; letters of `PIXEL_FONT` only. */
export function neonText(word: string, m: Tube, posts = true) {
  return (g: Group): void => {
    const width = (6 * word.length - 1) * PIXEL;
    if (posts) for (const x of [-1.2, 1.2]) oCyl(g, 0.05, 0.06, 2.6, Z.steelD, x, 1.3, 0, 5);
    oBox(g, Math.max(width + 0.4, 2.2), 1.1, 0.08, Z.black, 0, 2.5, 0);
    for (let row = 0; row < 7; row++) {
      for (const [li, letter] of [...word].entries()) {
        for (const [c, e] of pixelRuns(PIXEL_FONT[letter][row])) {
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
