import {
  cellAt,
  floorAt,
  isAbove,
  isUnder,
  pushBikes,
  pushShape,
  STEP_H,
  shapeHas,
  shapeTouches,
} from './collision';
import type { ColCell, ColShape, MoveState, SimWorld } from './types';

/** Steps and pushes settle within this many passes, or go on in the next command step. */
const PASSES = 3;

/** Lifts p onto stair steps and storey edges up to `STEP_H` above the feet. */
export function stepUp(world: SimWorld, p: MoveState): void {
  if (!world.COL || p.vy > 0) return;
  const cell = cellAt(world, p.x, p.z);
  if (!cell) return;
  for (let pass = 0; pass < PASSES; pass++) {
    const best = nextStep(world, cell, p);
    if (best === 0) return;
    p.y = best;
    p.vy = 0;
  }
}

function nextStep(world: SimWorld, cell: ColCell, p: MoveState): number {
  let best = 0;
  for (let i = 0; i < cell.length; i++) {
    const { shapes } = cell[i];
    for (let j = 0; j < shapes.length; j++) {
      const s = shapes[j];
      if (!s.top || !(s.st || s.lo > 0)) continue;
      if (s.h <= p.y + world.MV.standTol || s.h - p.y > STEP_H || s.h <= best) continue;
      if (s.st ? shapeHas(s, p.x, p.z) : shapeTouches(world, s, p.x, p.z)) best = s.h;
    }
  }
  return best;
}

/** Follows a floor up to `STEP_H` below the feet. */
export function stepDown(world: SimWorld, p: MoveState): void {
  if (p.vy > 0) return;
  const fl = floorAt(world, p);
  if (p.y > fl && p.y - fl <= STEP_H) {
    p.y = fl;
    p.vy = 0;
  }
}

/** A stair step too high to walk up: two at once are taken in a run, more stop p before the stair. */
export function stepBlock(p: MoveState, s: ColShape): boolean {
  const dh = s.h - p.y;
  if (s.r !== undefined || dh <= STEP_H || !shapeHas(s, p.x, p.z)) return false;
  if (dh <= 1.5 * STEP_H) {
    p.y = s.h;
    p.vy = 0;
    return true;
  }
  const lx = -s.hw - 0.01;
  const lz = (p.x - s.x) * s.s + (p.z - s.z) * s.c;
  p.x = s.x + lx * s.c + lz * s.s;
  p.z = s.z - lx * s.s + lz * s.c;
  return true;
}

/** Moves p out of the bodies and parked vehicles it overlaps. */
export function pushOut(world: SimWorld, p: MoveState): void {
  if (!world.COL) return;
  const PR = world.COL.pr;
  for (let pass = 0; pass < PASSES; pass++) {
    let moved = false;
    const cell = cellAt(world, p.x, p.z);
    if (cell) {
      for (let i = 0; i < cell.length; i++) {
        const { shapes } = cell[i];
        for (let j = 0; j < shapes.length; j++) {
          // Most bodies of a cell are out of reach, and whoever is has no say.
          if (near(p, shapes[j], PR) && pushFrom(world, p, shapes[j])) moved = true;
        }
      }
    }
    if (pushBikes(world, p)) moved = true;
    if (!moved) return;
  }
}

/** Whether the square around p that holds his circle meets the one that holds the shape. */
function near(p: MoveState, s: ColShape, PR: number): boolean {
  const reach = s.hw + s.hd + PR;
  return Math.abs(p.x - s.x) <= reach && Math.abs(p.z - s.z) <= reach;
}

function pushFrom(world: SimWorld, p: MoveState, s: ColShape): boolean {
  if (isAbove(world, s, p.y)) return false;
  if (s.st) return stepBlock(p, s);
  if ((s.top || s.fr) && p.y >= s.h - world.MV.standTol) return false;
  return !isUnder(world, s, p.y) && pushShape(world, p, s);
}
