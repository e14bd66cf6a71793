import type { MoveState, SimWorld } from './types';

/** Steepest terrain rise per metre of horizontal move. */
export function maxSlope(world: SimWorld): number {
  return world.MV.maxSlope ?? 0.9;
}

/**
 * Falls for one step and lands on the floor `fl`, whose height it takes over exactly. Whoever rests a
 * little below a floor, as between a stair and its storey, is set onto it.
 */
export function fall(world: SimWorld, p: MoveState, fl: number): void {
  if (p.y > fl || p.vy > 0) {
    p.vy -= world.MV.gravity * world.CMD_DT;
    p.y += p.vy * world.CMD_DT;
  }
  if (p.vy <= 0 && p.y <= fl) {
    p.y = fl;
    p.vy = 0;
  }
}

/**
 * The terrain's say in the move from (x0, z0) to p: a rise steeper than `ms` stops it or lets it
 * slide along one axis, a drop steeper than `ms` leaves p in the air.
 */
export function slopeStep(world: SimWorld, p: MoveState, x0: number, z0: number, ms: number): void {
  const { terrain } = world;
  if (terrain.count() === 0) return;
  const h0 = terrain.height(x0, z0);
  const x1 = p.x;
  const z1 = p.z;
  for (let attempt = 0; attempt < 4; attempt++) {
    p.x = attempt < 2 ? x1 : x0;
    p.z = attempt % 2 === 0 ? z1 : z0;
    const dx = p.x - x0;
    const dz = p.z - z0;
    const dist = Math.sqrt(dx * dx + dz * dz);
    if (dist < 1e-9) return;
    const rise = terrain.height(p.x, p.z) - h0;
    if (rise > ms * dist) {
      if (rise > p.y + 0.02) continue;
      p.y = Math.max(0, p.y - rise);
    } else if (-rise > ms * dist) {
      p.y -= rise;
    }
    return;
  }
}
