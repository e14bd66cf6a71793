import { NPC_R, NPC_R_EXTRA } from '../catalog/npcStations';
import { toNumber } from '../sim/math';
import type { PlacedObject, Point } from '../sim/types';

/** Reach to a container, a dropped bag or the stash shelf before their size counts, m. */
const LOOT_R = 1;
/** What a thing's scale adds to its reach, m. */
const PER_SCALE = 0.8;
/** Largest difference in height that still is the same storey, m. */
const FLOOR_DY = 1.6;

/** What one walks up to. Its height counts from the terrain, as that of the feet. */
export type Thing = Pick<PlacedObject, 'x' | 'z' | 'y' | 's'>;
export type Feet = Readonly<Point & { y: number }>;

// The server tests by the same rules; `grace` is what it allows a late step, m.

export function distanceTo(thing: Thing, p: Readonly<Point>): number {
  return Math.hypot(toNumber(thing.x) - p.x, toNumber(thing.z) - p.z);
}

function sameFloor(thing: Thing, feet: Feet): boolean {
  return Math.abs(toNumber(thing.y) - feet.y) <= FLOOR_DY;
}

/** For containers, dropped bags and the stash shelf. */
export function lootReach(thing: Thing, feet: Feet, grace = 0): boolean {
  return sameFloor(thing, feet) && distanceTo(thing, feet) <= LOOT_R + sizeOf(thing) + grace;
}

export function npcReach(station: Thing & { k: string }, feet: Feet, grace = 0): boolean {
  const reach = NPC_R + (NPC_R_EXTRA.get(station.k) ?? 0) + sizeOf(station) + grace;
  return sameFloor(station, feet) && distanceTo(station, feet) <= reach;
}

/** Whether a point lies in an object's rectangle; `half` is its half width and half depth at scale 1, m. */
export function inPlacedBox(o: PlacedObject, [width, depth]: readonly number[], p: Readonly<Point>): boolean {
  const dx = p.x - o.x;
  const dz = p.z - o.z;
  const cos = Math.cos(o.r ?? 0);
  const sin = Math.sin(o.r ?? 0);
  const scale = o.s || 1;
  return Math.abs(dx * cos - dz * sin) <= width * scale && Math.abs(dx * sin + dz * cos) <= depth * scale;
}

function sizeOf({ s }: Thing): number {
  return PER_SCALE * (toNumber(s) || 1);
}
