import { clamp } from './math';
import type { Point, SimWorld } from './types';

/** No map reaches this far, m. What claims to stand there counts as missing: so far out, a step is lost in rounding. */
export const FARTHEST = 10_000;
/** Nothing reaches farther from where it stands, m: a kind may come from outside and claim any size. */
export const MAX_REACH = 2000;
/** The hideout: a room of one chunk outside the map, m. */
export const HIDE = { x0: 512, x1: 544, z0: 0, z1: 32 };
const WALL = 0.3;

export function inHide(x: number, z: number): boolean {
  return x >= HIDE.x0 && x <= HIDE.x1 && z >= HIDE.z0 && z <= HIDE.z1;
}

/** `x` held inside the room or the map, whichever p stands in. */
export function limX(world: SimWorld, p: Point, x: number): number {
  return inHide(p.x, p.z) ? clamp(x, HIDE.x0 + WALL, HIDE.x1 - WALL) : clampMap(world, x);
}

export function limZ(world: SimWorld, p: Point, z: number): number {
  return inHide(p.x, p.z) ? clamp(z, HIDE.z0 + WALL, HIDE.z1 - WALL) : clampMap(world, z);
}

export function clampMap(world: SimWorld, v: number): number {
  return clamp(v, -world.MAP_HALF, world.MAP_HALF);
}
