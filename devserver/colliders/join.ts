import { STEP_H } from '../../app/game/sim/collision';
import type { Piece } from './pieces';

/** Nobody fits through a narrower gap, m. */
const GAP = 0.5;
/** Tops this close count as one height, m. */
const LEVEL = 0.35;
/** The same where people step on it, m. */
const STEP_LEVEL = 0.06;
/** How far a piece may stand out from a larger one without a body of its own, m. */
const RIB = 0.15;

/** Joins what leaves no way through; of a piece inside a higher one nothing is left. */
export function joinPieces(pieces: readonly Piece[]): Piece[] {
  const left = [...pieces].sort((a, b) => area(b) - area(a));
  for (let changed = true; changed; ) {
    changed = false;
    for (let i = 0; i < left.length; i++) {
      for (let j = i + 1; j < left.length; j++) {
        const joined = joinPair(left[i], left[j]);
        if (!joined) continue;
        left[i] = joined;
        left.splice(j--, 1);
        // The larger piece may take in those that stayed apart before.
        changed = true;
      }
    }
  }
  return left;
}

function joinPair(a: Piece, b: Piece): Piece | undefined {
  const gapX = Math.max(a.x0, b.x0) - Math.min(a.x1, b.x1);
  const gapZ = Math.max(a.z0, b.z0) - Math.min(a.z1, b.z1);
  if (gapX >= GAP || gapZ >= GAP) return undefined;
  if (b.h <= a.h && isWithin(b, a)) return a;
  const shared = gapX < 0 && gapZ < 0 ? gapX * gapZ : 0;
  const h = Math.max(a.h, b.h);
  const least = Math.min(a.least, b.least);
  const level = least <= STEP_H ? STEP_LEVEL : LEVEL;
  if (shared > 0.95 * area(b) && b.h <= a.h + level) return b.h <= a.h ? a : { ...a, h };
  if (a.h <= b.h && shared > (isWithin(a, b) ? 0.7 : 0.9) * area(a)) return b;
  if (h - least > level || isDrum(a) || isDrum(b)) return undefined;
  const both = {
    ...{ x0: Math.min(a.x0, b.x0), x1: Math.max(a.x1, b.x1) },
    ...{ z0: Math.min(a.z0, b.z0), z1: Math.max(a.z1, b.z1) },
    ...{ lo: Math.min(a.lo, b.lo), h, least, round: false, slanted: a.slanted && b.slanted },
  };
  const covered = area(a) + area(b) - shared;
  return area(both) <= 1.12 * covered || inRow(a, b) ? both : undefined;
}

/** Window sills, frames and ribs stand out a little from their wall. */
function isWithin(inner: Piece, outer: Piece): boolean {
  return (
    inner.x0 > outer.x0 - RIB &&
    inner.x1 < outer.x1 + RIB &&
    inner.z0 > outer.z0 - RIB &&
    inner.z1 < outer.z1 + RIB
  );
}

/** Silos and tanks stay round; thin round bars may become a fence. */
function isDrum(piece: Piece): boolean {
  return piece.round && area(piece) > 1;
}

/** Bars side by side, or two layers of one wall. */
function inRow(a: Piece, b: Piece): boolean {
  const alike = (p: number, q: number) => Math.abs(p - q) < 0.16;
  return (alike(a.z0, b.z0) && alike(a.z1, b.z1)) || (alike(a.x0, b.x0) && alike(a.x1, b.x1));
}

/** Area that two pieces share seen from above, m². */
export function sharedArea(a: Piece, b: Piece): number {
  const width = Math.min(a.x1, b.x1) - Math.max(a.x0, b.x0);
  const depth = Math.min(a.z1, b.z1) - Math.max(a.z0, b.z0);
  return width > 0 && depth > 0 ? width * depth : 0;
}

export function area({ x0, x1, z0, z1 }: Piece): number {
  return (x1 - x0) * (z1 - z0);
}
