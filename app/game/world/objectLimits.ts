import { FARTHEST } from '../sim/bounds';
import { toNumber } from '../sim/math';
import type { PlacedObject } from '../sim/types';

/** Largest size and length factor, either way, and of both together. The builder ends at 3 and 6. */
export const MAX_FACTOR = 30;
const MAX_PRODUCT = 200;

/**
 * Whether a placed object can be what somebody built. One of absurd size would fill the grids of bodies and walls
 * with millions of cells, for everybody who comes near.
 */
export function isWithinLimits({ x, z, s, ln }: Partial<Readonly<PlacedObject>>): boolean {
  const [size, length] = [s, ln].map((factor) => Math.abs(toNumber(factor, 1) || 1));
  const isSane = size <= MAX_FACTOR && length <= MAX_FACTOR && size * length <= MAX_PRODUCT;
  return isSane && Math.abs(toNumber(x)) <= FARTHEST && Math.abs(toNumber(z)) <= FARTHEST;
}
