import { Group, Raycaster, Vector3 } from 'three';
import type { CatalogEntry } from '../../app/game/catalog/types';
import type { BodyDefinition } from '../../app/game/sim/types';
import { centimetres, type Piece } from './pieces';

/** Half the thickness of a wall: its face stands out so far from the footprint of its roof, m. */
const WALL = 0.15;
/** Who comes up on a rope stands 0.45 m behind the wall, and needs room around him on one height, m. */
const EAVES = 0.85;
/** Farther up the strips are this wide at most, m: who walks there doesn't float or sink in much. */
const STRIP = 0.55;
/**
 * The strips reach over the wall at their ends, m: who jumps at one beside a higher neighbour is pushed back from it,
 * not aside through the neighbour's wall.
 */
const OVERHANG = 0.15;
/** Thickness of a parapet's body, m. */
const PARAPET = 0.06;

const SLOPING = /^roof_(gc_|shed_|gable$|flat$)/;
const WITH_PARAPETS = /^(roof_flat|pb_roof)_/;

/** A roof that falls towards its front or back, or lies level without a parapet. */
export function isSloping({ k }: CatalogEntry): boolean {
  return SLOPING.test(k);
}

export function hasParapets({ k }: CatalogEntry): boolean {
  return WITH_PARAPETS.test(k);
}

/** One body for each height of a sloping roof: the higher ones stand out of the lower. */
export function slopingRoof(entry: CatalogEntry): BodyDefinition[] {
  const model = new Group();
  entry.build(model);
  model.updateMatrixWorld(true);
  const [x, z, hw, hd] = entry.foot!;
  const edges = stripEdges(hd + WALL);
  const tops = edges.slice(1).map((to, i) => {
    const third = (to - edges[i]) / 3;
    return centimetres((topOf(model, x, z + edges[i] + third) + topOf(model, x, z + to - third)) / 2);
  });
  const bodies = new Map<string, BodyDefinition>();
  for (const [i, h] of tops.entries()) {
    let [first, last] = [i, i];
    while (tops[first - 1] >= h) first--;
    while (tops[last + 1] >= h) last++;
    const [from, to] = [edges[first], edges[last + 1]];
    const isEaves = first === 0 && last === tops.length - 1;
    const box = [x, z + (from + to) / 2, hw + WALL + (isEaves ? 0 : OVERHANG), (to - from) / 2];
    bodies.set(`${first} ${last}`, { b: box.map(centimetres), h });
  }
  return [...bodies.values()];
}

/** Cuts from the back to the front of a roof that reaches `half` metres both ways. */
function stripEdges(half: number): number[] {
  const inner = half - EAVES;
  const count = Math.ceil((2 * inner) / STRIP);
  const cuts = Array.from({ length: count + 1 }, (_, i) => -inner + (2 * inner * i) / count);
  return [-half, ...cuts, half];
}

const ray = new Raycaster();
const HIGH = 50;

/** Height of the model's surface at a point. */
function topOf(model: Group, x: number, z: number): number {
  ray.set(new Vector3(x, HIGH, z), new Vector3(0, -1, 0));
  const [hit] = ray.intersectObject(model);
  return hit ? HIGH - hit.distance : 0;
}

/** Houses with such a roof stand in rows: from one roof to the next one steps over the parapet. */
export function isBetweenRoofs({ k }: CatalogEntry, { x0, x1, z0, z1 }: Piece): boolean {
  return k.startsWith('roof_flat_') && x1 - x0 < z1 - z0;
}

/**
 * A parapet keeps people on the roof, but not from climbing onto it: its body stands just outside the edge, for where
 * the parapet is, the end of a rope has to find room.
 */
export function besideRoof(parapet: Piece): Piece {
  const { x0, x1, z0, z1 } = parapet;
  if (x1 - x0 < z1 - z0) {
    return x0 > 0 ? { ...parapet, x0: x1, x1: x1 + PARAPET } : { ...parapet, x0: x0 - PARAPET, x1: x0 };
  }
  return z0 > 0 ? { ...parapet, z0: z1, z1: z1 + PARAPET } : { ...parapet, z0: z0 - PARAPET, z1: z0 };
}
