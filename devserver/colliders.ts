import { Box3, ConeGeometry, CylinderGeometry, Group, IcosahedronGeometry, Mesh } from 'three';
import type { CatalogEntry } from '../app/game/catalog/types';
import type { BodyDefinition } from '../app/game/sim/types';
import { isFloor } from '../app/game/world/mergeModel';

/** Pieces that begin higher pass over a player's head, m. */
const HEAD = 1.78;
/** Lower pieces are walked over, m. */
const CURB = 0.25;
/** Thin pieces (rods, wires, panes) are made this thick, so that nobody slips through, m. */
const THIN = 0.16;
/** Nobody fits through a narrower gap, m. */
const GAP = 0.5;
/** Tops this close count as one height, m. */
const LEVEL = 0.35;

/** Plants one walks through. */
const SOFT = new Set([
  ...['bush', 'bush_dead', 'fern', 'flowers', 'grass_tall', 'pebbles', 'reeds', 'snow_pile', 'puddle'],
  ...['manhole', 'road_arrow', 'stream', 'roof_gable', 'roof_flat', 'eu_zebra'],
]);
/** Kinds whose boxes are steps that rise towards +x. */
const STAIRS = new Set(['stairs', 'stairs_narrow']);
/** Deep water stops who would walk into it, but no bullet. */
const OWN: Record<string, BodyDefinition[]> = {
  water_d: [{ b: [0, 0, 4, 4], h: 3, shoot: 0 }],
  pond: [{ c: [0, 0, 4.8], h: 3, shoot: 0 }],
};

interface Body {
  x0: number;
  x1: number;
  z0: number;
  z1: number;
  lo: number;
  h: number;
  round: boolean;
  /** A pitched roof or another sloping piece: nothing to stand on. */
  slanted: boolean;
}

/** Solid bodies of every kind, measured from its model. */
export function measureColliders(catalog: Iterable<CatalogEntry>): Record<string, BodyDefinition[]> {
  const table: Record<string, BodyDefinition[]> = {};
  for (const entry of catalog) {
    const bodies = OWN[entry.k] ?? bodiesOf(entry);
    if (bodies.length > 0) table[entry.k] = bodies;
  }
  return table;
}

export function bodiesOf(entry: CatalogEntry): BodyDefinition[] {
  if (entry.marker || SOFT.has(entry.k) || entry.k.startsWith('ter_')) return [];
  const pieces = piecesOf(entry);
  if (STAIRS.has(entry.k)) return stairBodies(pieces, entry.hl);
  const standing = pieces.filter(({ lo, h }) => lo < HEAD && h >= CURB);
  for (const body of standing) raise(body, pieces);
  return join(standing).map((body) => definition(body, entry.hl));
}

function piecesOf(entry: CatalogEntry): Body[] {
  const model = new Group();
  entry.build(model);
  model.updateMatrixWorld(true);
  const pieces: Body[] = [];
  const box = new Box3();
  model.traverseVisible((node) => {
    if (!(node instanceof Mesh) || isFloor(node)) return;
    const crown = entry.cat === 'Natur' && node.geometry instanceof ConeGeometry;
    if (crown) return;
    const { min, max } = box.setFromObject(node, true);
    const round =
      node.geometry instanceof CylinderGeometry || node.geometry instanceof IcosahedronGeometry
        ? Math.abs(max.x - min.x - (max.z - min.z)) < 0.2 * (max.x - min.x)
        : false;
    pieces.push({
      ...{ x0: min.x, x1: max.x, z0: min.z, z1: max.z },
      lo: min.y,
      h: max.y,
      round,
      slanted: slants(node),
    });
  });
  return pieces;
}

function slants(mesh: Mesh): boolean {
  if (mesh.geometry instanceof ConeGeometry) return true;
  const { elements } = mesh.matrixWorld;
  const upright = Math.abs(elements[5]) / Math.hypot(elements[4], elements[5], elements[6]);
  return upright > 0.01 && upright < 0.99;
}

/** A wall goes on as high as the pieces that stand on it. */
function raise(body: Body, pieces: readonly Body[]): void {
  for (const above of [...pieces].sort((a, b) => a.lo - b.lo)) {
    if (above.slanted || above.lo > body.h + 0.1 || above.h <= body.h || above.lo < HEAD) continue;
    if (area(overlap(body, above)) > 0.6 * area(body)) body.h = above.h;
  }
}

/** Joins what leaves no way through; of a body inside a higher one nothing is left. */
function join(bodies: readonly Body[]): Body[] {
  const left = bodies.map(thicken).sort((a, b) => area(b) - area(a));
  for (let i = 0; i < left.length; i++) {
    for (let j = i + 1; j < left.length; j++) {
      const joined = joinPair(left[i], left[j]);
      if (!joined) continue;
      left[i] = joined;
      left.splice(j, 1);
      // The new body may take in those that stayed apart before.
      i = -1;
      break;
    }
  }
  return left;
}

function joinPair(a: Body, b: Body): Body | undefined {
  const shared = area(overlap(a, b));
  if (shared > 0.95 * area(b) && b.h <= a.h + LEVEL) return { ...a, h: Math.max(a.h, b.h) };
  if (shared > 0.9 * area(a) && a.h <= b.h) return b;
  if (Math.abs(a.h - b.h) > LEVEL) return undefined;
  const both = {
    ...{ x0: Math.min(a.x0, b.x0), x1: Math.max(a.x1, b.x1) },
    ...{ z0: Math.min(a.z0, b.z0), z1: Math.max(a.z1, b.z1) },
    ...{ lo: Math.min(a.lo, b.lo), h: Math.max(a.h, b.h), round: false, slanted: false },
  };
  const covered = area(a) + area(b) - shared;
  return blocksWay(a, b) && (area(both) <= 1.12 * covered || inRow(a, b)) ? both : undefined;
}

function blocksWay(a: Body, b: Body): boolean {
  const gapX = Math.max(a.x0, b.x0) - Math.min(a.x1, b.x1);
  const gapZ = Math.max(a.z0, b.z0) - Math.min(a.z1, b.z1);
  return Math.max(gapX, gapZ) < GAP;
}

/** Bars side by side, or two layers of one wall. */
function inRow(a: Body, b: Body): boolean {
  const alike = (p: number, q: number) => Math.abs(p - q) < 0.12;
  return (alike(a.z0, b.z0) && alike(a.z1, b.z1)) || (alike(a.x0, b.x0) && alike(a.x1, b.x1));
}

function thicken(body: Body): Body {
  const x = Math.max(0, THIN - (body.x1 - body.x0)) / 2;
  const z = Math.max(0, THIN - (body.z1 - body.z0)) / 2;
  return { ...body, x0: body.x0 - x, x1: body.x1 + x, z0: body.z0 - z, z1: body.z1 + z };
}

function overlap(a: Body, b: Body): Pick<Body, 'x0' | 'x1' | 'z0' | 'z1'> {
  return {
    ...{ x0: Math.max(a.x0, b.x0), x1: Math.min(a.x1, b.x1) },
    ...{ z0: Math.max(a.z0, b.z0), z1: Math.min(a.z1, b.z1) },
  };
}

function area({ x0, x1, z0, z1 }: Pick<Body, 'x0' | 'x1' | 'z0' | 'z1'>): number {
  return Math.max(0, x1 - x0) * Math.max(0, z1 - z0);
}

function definition({ x0, x1, z0, z1, h, round }: Body, hl?: boolean): BodyDefinition {
  const [x, z, hw, hd, top] = [(x0 + x1) / 2, (z0 + z1) / 2, (x1 - x0) / 2, (z1 - z0) / 2, h].map(
    centimetres,
  );
  const body: BodyDefinition = round
    ? { c: [x, z, Math.min(hw, hd)], h: top }
    : { b: [x, z, hw, hd], h: top };
  return hl ? { ...body, hl: true } : body;
}

/** Each box on the ground is a step; behind the highest one a wall keeps people from walking in under it. */
function stairBodies(pieces: readonly Body[], hl?: boolean): BodyDefinition[] {
  const steps = pieces.filter(({ lo, x1, x0 }) => lo < 0.01 && x1 - x0 > 0.2);
  const top = steps.reduce((best, step) => (step.h > best.h ? step : best));
  const back = { ...top, x0: top.x1 - 0.04, x1: top.x1 + 0.04 };
  return [
    ...steps.map((step) => ({ ...definition(step, hl), st: true })),
    { ...definition(back, hl), fr: true },
  ];
}

function centimetres(metres: number): number {
  return Math.round(metres * 100) / 100;
}
