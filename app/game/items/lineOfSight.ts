import { cellAt } from '../sim/collision';
import type { ColCell, ColShape, SimWorld } from '../sim/types';
import type { Feet } from './reachRules';

/** A body lower than this over the feet is talked over, one that begins above the chest is talked under, m. */
const NPC_WALL_H = 1.5;
const CHEST = 1.2;

/** Whether a wall stands between a player and somebody he would talk to. */
export function npcWalled(world: SimWorld, feet: Feet, x: number, z: number, scale: number): boolean {
  const distance = Math.hypot(x - feet.x, z - feet.z);
  // The line ends before the other's own body.
  const share = 1 - (0.6 * scale + 0.2) / distance;
  if (!(share > 0)) return false;
  const dx = (x - feet.x) * share;
  const dz = (z - feet.z) * share;
  const here = cellAt(world, feet.x, feet.z);
  const there = cellAt(world, feet.x + dx, feet.z + dz);
  return blocks(here, feet, dx, dz) || (there !== here && blocks(there, feet, dx, dz));
}

function blocks(cell: ColCell | undefined, feet: Feet, dx: number, dz: number): boolean {
  if (!cell) return false;
  for (let i = 0; i < cell.length; i++) {
    const { shapes } = cell[i];
    for (let j = 0; j < shapes.length; j++) {
      const s = shapes[j];
      if (s.ns || s.nn || s.st || s.lo > feet.y + CHEST || s.h < feet.y + NPC_WALL_H) continue;
      if (crosses(s, feet.x - s.x, feet.z - s.z, dx, dz)) return true;
    }
  }
  return false;
}

/** Whether a line from an offset to the shape's middle, (dx, dz) long, meets the shape. */
function crosses(s: ColShape, ox: number, oz: number, dx: number, dz: number): boolean {
  if (s.r !== undefined) {
    const squared = dx * dx + dz * dz;
    const nearest = Math.max(0, Math.min(1, -(ox * dx + oz * dz) / squared));
    const x = ox + dx * nearest;
    const z = oz + dz * nearest;
    return x * x + z * z <= s.r * s.r;
  }
  const x = ox * s.c - oz * s.s;
  const z = ox * s.s + oz * s.c;
  const alongX = dx * s.c - dz * s.s;
  const alongZ = dx * s.s + dz * s.c;
  const enter = Math.max(0, entry(x, alongX, s.hw), entry(z, alongZ, s.hd));
  return enter <= Math.min(1, exit(x, alongX, s.hw), exit(z, alongZ, s.hd));
}

/** Where the line enters the strip of ±half around 0, as a share of its length; never: infinite. */
function entry(from: number, along: number, half: number): number {
  if (Math.abs(along) < 1e-9)
    return Math.abs(from) <= half ? Number.NEGATIVE_INFINITY : Number.POSITIVE_INFINITY;
  return (-Math.sign(along) * half - from) / along;
}

function exit(from: number, along: number, half: number): number {
  if (Math.abs(along) < 1e-9) return Number.POSITIVE_INFINITY;
  return (Math.sign(along) * half - from) / along;
}
