import type { Group, Material } from 'three';
import { grp, QUARTER } from '../kitFrame';
import { oBox } from '../primitives';

/** The letters the bank needs, as rows of lit pixels from the top. */
const FONT: Readonly<Record<string, readonly string[]>> = {
  A: ['.#.', '#.#', '###', '#.#', '#.#'],
  B: ['##.', '#.#', '##.', '#.#', '##.'],
  K: ['#.#', '#.#', '##.', '#.#', '#.#'],
  N: ['#.#', '###', '###', '#.#', '#.#'],
  T: ['###', '.#.', '.#.', '.#.', '.#.'],
  M: ['#...#', '##.##', '#.#.#', '#...#', '#...#'],
};

/**
 * Writes `s` facing +z, one box for each lit pixel of `px` metres: centred on `cx`, its lower edge at
 * `y`, its depth `d` centred on `z`.
 */
export function txt(
  g: Group,
  s: string,
  cx: number,
  y: number,
  z: number,
  px: number,
  m: Material,
  d = 0.06,
): void {
  const letters = [...s].map((letter) => FONT[letter]);
  const width = letters.reduce((sum, rows) => sum + rows[0].length + 1, -1);
  let x0 = cx - (width * px) / 2;
  for (const rows of letters) {
    for (const [r, row] of rows.entries()) {
      for (const [c, pixel] of [...row].entries()) {
        if (pixel === '#') oBox(g, px, px, d, m, x0 + (c + 0.5) * px, y + (4 - r + 0.5) * px, z);
      }
    }
    x0 += (rows[0].length + 1) * px;
  }
}

/** The same on a side face: `dir` 1 reads from +x, -1 from -x. */
export function txtSide(
  g: Group,
  s: string,
  zc: number,
  y: number,
  x: number,
  px: number,
  m: Material,
  dir: 1 | -1,
): void {
  txt(grp(g, dir * QUARTER, x, zc, y), s, 0, 0, 0, px, m);
}
