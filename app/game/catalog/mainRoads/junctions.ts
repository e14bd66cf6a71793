import type { Group } from 'three';
import { grp, QUARTER } from '../kitFrame';
import { dbl, edgeLines, P, R, Rc } from './shapes';
import { signals } from './signals';
import { RAILS, trStub } from './tram';

// Arms by their angle: what is built for the south arm and turned by it serves every arm.
export const S0 = 0;
export const N1 = Math.PI;
export const E1 = QUARTER;
export const W1 = -QUARTER;

/** The metre that joins a junction to a main road. */
function hStub(g: Group, ang: number): void {
  const stub = grp(g, ang);
  Rc(stub, -7, 7, 6.98, 8.03, R.asph);
  edgeLines(stub, 7, 8.03);
  dbl(stub, 7, 8.03);
}

/** Junction with the given arms, with traffic lights (`sig`) and tracks from north to south (`tram`). */
export function jn(g: Group, angs: readonly number[], sig = false, tram = false): void {
  Rc(g, -7, 7, -7, 7, R.asph);
  for (const ang of angs) (tram && (ang === S0 || ang === N1) ? trStub : hStub)(g, ang);
  if (tram) for (const x of RAILS) P(g, 0.1, 14, R.railF, x, 0, 0.045);
  if (sig) signals(g, angs);
}
