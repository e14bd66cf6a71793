import type { Group } from 'three';
import { disc, grp, QUARTER } from '../kitFrame';
import { oBox, oCyl } from '../primitives';
import { R } from './shapes';

/** The lamp that burns; nothing ever switches it. */
type Lit = 'r' | 'g';

/** Two or three lamps from top to bottom, facing +z at `zf`. */
function lamps(h: Group, yc: number, zf: number, lit: Lit, n: 2 | 3): void {
  const red = lit === 'r' ? R.lampR : R.lampOff;
  const green = lit === 'g' ? R.lampG : R.lampOff;
  const shown = n === 3 ? [red, R.lampOff, green] : [red, green];
  for (const [i, lamp] of shown.entries()) {
    disc(h, 0.11, lamp, 0, yc + ((n - 1) / 2) * 0.3 - i * 0.3, zf, 10, 0.04);
  }
}

/** Traffic light for cars, facing +z when `ry` is 0. */
export function signal(g: Group, x: number, z: number, ry: number, lit: Lit): void {
  oCyl(g, 0.06, 0.07, 3.6, R.steelD, x, 1.8, z, 6);
  const head = grp(g, ry, x, z);
  oBox(head, 0.34, 0.95, 0.26, R.black, 0, 3.3, 0.2);
  lamps(head, 3.3, 0.34, lit, 3);
}

/** Traffic light for pedestrians. */
export function pedSignal(g: Group, x: number, z: number, ry: number, lit: Lit): void {
  oCyl(g, 0.05, 0.06, 2.8, R.steelD, x, 1.4, z, 6);
  const head = grp(g, ry, x, z);
  oBox(head, 0.34, 0.66, 0.26, R.black, 0, 2.45, 0.2);
  lamps(head, 2.45, 0.34, lit, 2);
}

/** One light for each arm, to the right of the traffic that enters and facing it: arm angle, x, z. */
const SIG = [
  [0, 7.6, 7.6],
  [QUARTER, 7.6, -7.6],
  [Math.PI, -7.6, -7.6],
  [-QUARTER, -7.6, 7.6],
] as const;

/** Lights of a junction with the given arms: green for north and south. */
export function signals(g: Group, angs: readonly number[]): void {
  for (const [angle, x, z] of SIG) {
    if (!angs.includes(angle)) continue;
    signal(g, x, z, angle, Math.abs(Math.sin(angle)) < 0.5 ? 'g' : 'r');
  }
}
