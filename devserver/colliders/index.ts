import { BUILDING_PARTS, type CatalogEntry } from '../../app/game/catalog/types';
import { STEP_H } from '../../app/game/sim/collision';
import type { BodyDefinition } from '../../app/game/sim/types';
import { BODY } from '../gameRules';
import { area, joinPieces, sharedArea } from './join';
import { centimetres, type Piece, piecesOf } from './pieces';
import { besideRoof, hasParapets, isBetweenRoofs, isSloping, slopingRoof } from './roofs';
import { isFurniture, isSoft, LANDINGS, OWN_BODIES, STAIRS, TREES_ONLY, TRUNK } from './rules';

/** Pieces that begin higher pass over a player's head, m. */
const HEAD = 1.78;
/** Lower pieces are walked over, m. */
const CURB = 0.24;
/**
 * Least height of furniture, m: nobody jumps over it. Upstairs one passes over lower bodies, and would come down
 * inside them, to be pushed out through the wall behind.
 */
const NO_LEAP = 1.1;
/** Narrower pieces are too small to step on, m. */
const TREAD = 0.5;
/** Rods, wires and panes are made this thick, so that nobody slips through, m. */
const THIN = 0.16;

/** Solid bodies of every kind, measured from its model. */
export function measureColliders(catalog: Iterable<CatalogEntry>): Record<string, BodyDefinition[]> {
  const table: Record<string, BodyDefinition[]> = {};
  for (const entry of catalog) {
    const bodies = bodiesOf(entry);
    if (bodies.length > 0) table[entry.k] = bodies;
  }
  return table;
}

export function bodiesOf(entry: CatalogEntry): BodyDefinition[] {
  const own = OWN_BODIES[entry.k];
  if (own) return own;
  if (isSoft(entry)) return [];
  if (isSloping(entry)) return slopingRoof(entry);
  const pieces = piecesOf(entry);
  if (STAIRS.has(entry.k)) return stairBodies(pieces, entry.hl);
  const least = TREES_ONLY.has(entry.cat) ? TRUNK : CURB;
  const standing = pieces.filter(({ lo, h }) => lo < HEAD && h >= least);
  const above = pieces.filter(({ lo, slanted }) => lo >= HEAD && !slanted).sort((a, b) => a.lo - b.lo);
  for (const piece of standing) raise(piece, above);
  const joined = joinPieces(standing);
  if (hasParapets(entry)) {
    const roof = joined.reduce((best, piece) => (area(piece) > area(best) ? piece : best));
    return joined.map((piece) => {
      if (piece === roof) return definition(roof);
      if (isBetweenRoofs(entry, piece)) return { ...definition(piece), st: true };
      return definition(besideRoof(piece), false, 0);
    });
  }
  // Building parts stand on storeys, where a slab has to carry, and to be climbed, like any other top.
  if (entry.cat === BUILDING_PARTS) return joined.map((piece) => definition(piece, entry.hl));
  if (isFurniture(entry)) {
    const solid = joined.filter(({ h }) => h > STEP_H);
    return solid.map((piece) => definition({ ...piece, h: Math.max(piece.h, NO_LEAP) }));
  }
  const step = LANDINGS.get(entry.k) ?? STEP_H;
  return joined.flatMap((piece) => (piece.h > step ? definition(piece, entry.hl) : stepOf(piece)));
}

/** A wall goes on as high as the pieces that stand on it. */
function raise(piece: Piece, above: readonly Piece[]): void {
  for (const next of above) {
    if (next.lo > piece.h + 0.1) return;
    if (next.h > piece.h && sharedArea(piece, next) > 0.35 * area(piece)) piece.h = piece.least = next.h;
  }
}

/** What is low is stepped on where it is wide enough, and stepped over elsewhere. */
function stepOf(piece: Piece): BodyDefinition[] {
  const narrow = Math.min(piece.x1 - piece.x0, piece.z1 - piece.z0) < TREAD;
  return narrow ? [] : [{ ...definition(piece), st: true }];
}

function definition({ x0, x1, z0, z1, h, round }: Piece, hl?: boolean, least = THIN): BodyDefinition {
  const [x, z, hw, hd, top] = [
    ...[(x0 + x1) / 2, (z0 + z1) / 2],
    ...[Math.max(x1 - x0, least) / 2, Math.max(z1 - z0, least) / 2, h],
  ].map(centimetres);
  const body: BodyDefinition = round
    ? { c: [x, z, Math.min(hw, hd)], h: top }
    : { b: [x, z, hw, hd], h: top };
  return hl ? { ...body, hl: true } : body;
}

/**
 * Each box on the ground is a step. It reaches on under the higher ones: whoever jumps up the stair comes down on it,
 * not inside the stair. From the third step on a lower body keeps people beside the stair, who would be put before the
 * step that they get into, and so on down to its foot. Behind the highest step a wall keeps them from walking in under
 * it, far enough from the step before for somebody to get his feet onto the highest.
 */
function stairBodies(pieces: readonly Piece[], hl?: boolean): BodyDefinition[] {
  const steps = pieces.filter(({ lo, x1, x0 }) => lo < 0.01 && x1 - x0 > 0.2).sort((a, b) => a.h - b.h);
  const top = steps[steps.length - 1];
  const wall = Math.max(top.x1, top.x0 + BODY.pr + THIN);
  const back = { ...top, x0: wall - THIN / 2, x1: wall + THIN / 2 };
  const slabs = steps.map((step) => ({ ...step, x1: top.x1 }));
  return [
    ...slabs.slice(2).map((slab, i) => ({ ...definition({ ...slab, h: steps[i].h }, hl), fr: true })),
    ...slabs.map((slab) => ({ ...definition(slab, hl), st: true })),
    { ...definition(back, hl), fr: true },
  ];
}
