/*
 * Finds a climb or vault ahead of a player and then moves the player along it. `mantleFind`
 * samples the line ahead for the near and far edge of an obstacle and returns a fixed course,
 * either onto it or over it. `mantleStep` follows the course held in `mq` by time alone, without
 * looking at obstacles again until the end.
 */
import { cellAt, colBlockedAt, floorAt, headClr, shapeHas, topShape } from './collision';
import { pushOut } from './contact';
import { clamp } from './math';
import type { ColCell, Mantle, MoveState, SimWorld } from './types';

/** Scans add this repeatedly, so that both sides round alike, m. */
const STEP = 0.05;
/**
 * Tops from `probe` start at 0, so a negative value cannot be mistaken for a height.
 */
const BLOCKED = -1;

/** Looks along the unit direction for something to climb onto, climb over or vault. */
export function mantleFind(world: SimWorld, p: MoveState, dx: number, dz: number): Mantle | null {
  const { MV } = world;
  // One cell serves the whole scan, because bodies are also filed 3 m around themselves; reach and
  // depth together must stay within that.
  const cell = cellAt(world, p.x, p.z);
  if (!cell) return null;
  const R = world.COL?.pr ?? 0;
  const fl = floorAt(world, p);

  let tin = -1;
  let h = 0;
  for (let t = 0; t <= R + MV.climbReach; t += STEP) {
    const top = probe(world, cell, p.x + t * dx, p.z + t * dz, fl);
    if (top === BLOCKED) return null;
    if (top > 0) {
      tin = t;
      h = top;
      break;
    }
  }
  if (tin < 0) return null;

  let tout = -1;
  for (let t = tin + STEP; t <= tin + MV.climbDepth; t += STEP) {
    const top = probe(world, cell, p.x + t * dx, p.z + t * dz, fl);
    if (top === BLOCKED) return null;
    if (top === 0) {
      tout = t;
      break;
    }
    h = Math.max(h, top);
  }

  // No far edge within `climbDepth` leaves `tout` at -1, and the depth counts as that limit.
  const depth = tout < 0 ? MV.climbDepth : tout - tin;
  // The approach stops a radius and 2 cm before the edge, but not behind the start: 0.6 - 0.35 -
  // 0.02 = 0.23.
  const tN = Math.max(0, tin - R - 0.02);
  const tH = tin + Math.min(0.2, depth / 2);
  const course = {
    t: 0,
    sx: p.x,
    sz: p.z,
    nx: p.x + tN * dx,
    nz: p.z + tN * dz,
    hx: p.x + tH * dx,
    hz: p.z + tH * dz,
    dx,
    dz,
  };

  const carrier = topShape(world, cell, p.x + tin * dx, p.z + tin * dz, fl + MV.standTol);
  if (carrier?.top && depth >= MV.standMinChord) {
    const tt = tin + Math.min(depth / 2, R + 0.25);
    const ex = p.x + tt * dx;
    const ez = p.z + tt * dz;
    // The end point must lie on the same body, with room to stand at its height; otherwise
    // climbing over is tried.
    if (shapeHas(carrier, ex, ez) && !colBlockedAt(world, ex, ez, carrier.h)) {
      const dur = 0.7 + 0.3 * (carrier.h - fl);
      return { ...course, dur, a: 0.45, q0: 0.9, h: carrier.h, y0: fl, v: 0, top: 1, ex, ez };
    }
  }

  if (tout < 0 || fl > 0) return null;
  const tE = tout + R + 0.08;
  const ex = p.x + tE * dx;
  const ez = p.z + tE * dz;
  const edge = world.MAP_HALF - 1;
  if (Math.abs(ex) > edge || Math.abs(ez) > edge || colBlockedAt(world, ex, ez, 0)) return null;
  const vault = h <= MV.vaultMaxH;
  return {
    ...course,
    dur: vault ? 0.5 : 0.7 + 0.3 * h,
    a: vault ? 0.3 : 0.45,
    q0: clamp((tout - tN) / (tE - tN), 0.5, 0.95),
    h,
    v: vault ? 1 : 0,
    ex,
    ez,
  };
}

/** The greatest top at a point: 0 when free, `BLOCKED` when one there cannot be climbed. */
function probe(world: SimWorld, cell: ColCell, x: number, z: number, fl: number): number {
  const { MV } = world;
  const ceiling = fl + headClr(world);
  let top = 0;
  for (let i = 0; i < cell.length; i++) {
    const { shapes } = cell[i];
    for (let j = 0; j < shapes.length; j++) {
      const s = shapes[j];
      if (s.h <= fl + MV.standTol || s.lo > ceiling || !shapeHas(s, x, z)) continue;
      // One such body closes the direction, even if another at the same point could be climbed.
      if (!s.cl || s.h - fl > MV.climbMaxH) return BLOCKED;
      top = Math.max(top, s.h);
    }
  }
  return top;
}

/** Advances a running climb or vault by one command step. */
export function mantleStep(world: SimWorld, p: MoveState): void {
  const m = p.mq;
  if (!m || m.rp) return;
  m.t += world.CMD_DT;
  const u = Math.min(1, m.t / m.dur);
  if (u < m.a) {
    const q = u / m.a;
    const y0 = m.y0 ?? 0;
    p.x = m.sx + (m.nx - m.sx) * q;
    p.z = m.sz + (m.nz - m.sz) * q;
    // Rises fast and slows towards the top: halfway through this part, 87.5 % of the height is
    // gained.
    p.y = y0 + (m.h - y0) * (1 - (1 - q) ** 3);
  } else {
    const q = (u - m.a) / (1 - m.a);
    p.x = m.nx + (m.ex - m.nx) * q;
    p.z = m.nz + (m.ez - m.nz) * q;
    p.y = m.top ? m.h : heightOver(m, q);
  }
  p.vy = 0;
  if (m.t < m.dur) return;
  // Sets the exact end, since the last step rarely falls on it.
  p.x = m.ex;
  p.z = m.ez;
  p.y = m.top ? m.h : 0;
  p.mq = null;
  pushOut(world, p);
}

/** Height on the way over an obstacle and down behind it; a vault hops over the top. */
function heightOver(m: Mantle, q: number): number {
  // The hop is 0 at both ends and 0.15 m at its middle, so it joins the fall below without a jump
  // in height.
  if (q < m.q0) return m.h + (m.v ? 0.15 * Math.sin((Math.PI * q) / m.q0) : 0);
  const s = (q - m.q0) / (1 - m.q0);
  return m.h * (1 - s * s);
}
