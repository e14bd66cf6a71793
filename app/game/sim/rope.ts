import { clampMap } from './bounds';
import { cellAt, colBlockedAt, floorAt, floorUnder, shapeHas, topShape } from './collision';
import { clamp, piecesOf, toNumber } from './math';
import type { ColCell, ColShape, MoveState, RopeHang, SimWorld } from './types';

/** Speeds in m/s, lengths in m. */
export const ROPE = {
  item: 'climb_rope',
  speed: 2.4,
  side: 1.4,
  minWall: 2.2,
  maxLen: 60,
  gap: 0.1,
  reach: 0.9,
};
/** Scans add this repeatedly, so that both sides round alike. */
const STEP = 0.05;

/** What is read of an inventory item: an item without a slot lies in the backpack. */
export interface RopeItem {
  slot?: string | null;
  code?: string;
  qty?: number;
}

export function ropeAllowed(world: SimWorld): boolean {
  return world.ropeHave && world.ropeCount >= 1;
}

/** Searches a wall or roof edge along the unit direction; on success p stands at the rope already. */
export function ropeFind(
  world: SimWorld,
  p: MoveState,
  dx: number,
  dz: number,
  fl: number,
  dist: number,
): RopeHang | null {
  const cell = cellAt(world, p.x, p.z);
  if (!cell) return null;
  const R = world.COL?.pr ?? 0;
  const so = Math.max(R + ROPE.gap, toNumber(dist));

  for (let t = 0; t <= R + ROPE.reach; t += STEP) {
    const qx = p.x + t * dx;
    const qz = p.z + t * dz;
    const wall = wallHit(cell, qx, qz, fl);
    if (!wall) continue;
    if (wall.h - fl < ROPE.minWall || wall.h - fl > ROPE.maxLen) break;
    const hang = newHang(p.x + (t - so) * dx, p.z + (t - so) * dz, dx, dz, wall.h, so, fl);
    const face = ropeFace(wall, qx, qz, dx, dz, -1);
    if (face) {
      const x = qx + (face.pen + so) * face.nx;
      const z = qz + (face.pen + so) * face.nz;
      if (!colBlockedAt(world, x, z, fl)) return place(p, newHang(x, z, -face.nx, -face.nz, wall.h, so, fl));
    }
    return colBlockedAt(world, hang.x, hang.z, fl) ? null : place(p, hang);
  }

  if (fl < ROPE.minWall || fl > ROPE.maxLen) return null;
  for (let t = 0.1; t <= R + 0.5; t += STEP) {
    if (floorUnder(world, p.x + t * dx, p.z + t * dz, fl) >= fl - 0.3) continue;
    const hang = newHang(p.x + (t + so) * dx, p.z + (t + so) * dz, -dx, -dz, fl, so, fl);
    const ix = p.x + (t - STEP) * dx;
    const iz = p.z + (t - STEP) * dz;
    const roof = wallHit(cell, ix, iz, fl);
    const face = roof && Math.abs(roof.h - fl) <= 0.35 ? ropeFace(roof, ix, iz, dx, dz, 1) : null;
    if (face) {
      const x = ix + (face.pen + so) * face.nx;
      const z = iz + (face.pen + so) * face.nz;
      if (hangsFree(world, x, z, fl)) return place(p, newHang(x, z, -face.nx, -face.nz, fl, so, fl));
    }
    return hangsFree(world, hang.x, hang.z, fl) ? place(p, hang) : null;
  }
  return null;
}

interface HangAt {
  x: number;
  z: number;
  mq: RopeHang;
}

function newHang(x: number, z: number, dx: number, dz: number, H: number, so: number, fl: number): HangAt {
  const hold = { h: fl + 1.6, hx: x + so * dx, hz: z + so * dz };
  return { x, z, mq: { rp: 1, t: 0.1, dur: 1, a: 0.45, q0: 0.9, v: 0, dx, dz, H, y0: fl, so, ...hold } };
}

function place(p: MoveState, hang: HangAt): RopeHang {
  p.x = hang.x;
  p.z = hang.z;
  return hang.mq;
}

function hangsFree(world: SimWorld, x: number, z: number, fl: number): boolean {
  const edge = world.MAP_HALF - 1;
  return Math.abs(x) <= edge && Math.abs(z) <= edge && !colBlockedAt(world, x, z, fl);
}

/** The highest body at a point that reaches down to the floor. */
function wallHit(cell: ColCell, x: number, z: number, fl: number): ColShape | null {
  let best: ColShape | null = null;
  for (let i = 0; i < cell.length; i++) {
    const { shapes } = cell[i];
    for (let j = 0; j < shapes.length; j++) {
      const s = shapes[j];
      if (s.st || s.lo > fl + 0.1 || (best && s.h <= best.h)) continue;
      if (shapeHas(s, x, z)) best = s;
    }
  }
  return best;
}

export interface RopeFace {
  nx: number;
  nz: number;
  /** How deep the point lies behind the face. */
  pen: number;
}

/** The box face to hang on: turned towards the player (dir −1) or away from him (dir 1). */
export function ropeFace(
  s: ColShape | null,
  px: number,
  pz: number,
  dx: number,
  dz: number,
  dir: number,
): RopeFace | null {
  if (!s || s.r !== undefined) return null;
  const ox = px - s.x;
  const oz = pz - s.z;
  const lx = ox * s.c - oz * s.s;
  const lz = ox * s.s + oz * s.c;
  const sx = lx < 0 ? -1 : 1;
  const sz = lz < 0 ? -1 : 1;
  const faces = [
    { nx: sx * s.c, nz: -sx * s.s, pen: s.hw - Math.abs(lx) },
    { nx: sz * s.s, nz: sz * s.c, pen: s.hd - Math.abs(lz) },
  ].sort((a, b) => a.pen - b.pen);
  const face = faces.find(({ nx, nz }) => dir * (nx * dx + nz * dz) >= 0.2);
  return face ? { ...face, pen: Math.max(0, face.pen) } : null;
}

/** One command step on the rope; `wantEnd` lets go at the bottom or climbs onto the roof at the top. */
export function ropeStep(world: SimWorld, p: MoveState, ix: number, iz: number, wantEnd: boolean): void {
  const m = p.mq;
  if (!m?.rp) return;
  const cell = cellAt(world, p.x, p.z);
  const base = floorAt(world, p);
  if (ix !== 0) sideways(world, p, m, cell, ix);
  if (iz !== 0) {
    const y = p.y - clamp(iz, -1, 1) * ROPE.speed * world.CMD_DT;
    p.y = clamp(y, base, Math.max(m.H, base));
  }
  p.vy = 0;
  m.h = p.y + 1.6;
  m.hx = p.x + m.so * m.dx;
  m.hz = p.z + m.so * m.dz;
  if (!wantEnd) return;
  if (p.y <= base + 0.05) {
    p.y = base;
    p.mq = null;
  } else if (p.y >= m.H - 0.05 && cell) {
    ontoRoof(world, p, m, cell);
  }
}

function sideways(world: SimWorld, p: MoveState, m: RopeHang, cell: ColCell | undefined, ix: number): void {
  const v = ROPE.side * world.CMD_DT * clamp(ix, -1, 1);
  const x = clampMap(world, p.x - v * m.dz);
  const z = clampMap(world, p.z + v * m.dx);
  let top = wallAt(world, m, cell, x, z, p.y);
  if (top <= 0) {
    // A joint between two wall parts: go on when the wall does.
    const further = (Math.abs(v) + 0.35) * Math.sign(v);
    const fx = clampMap(world, p.x - further * m.dz);
    const fz = clampMap(world, p.z + further * m.dx);
    top = wallAt(world, m, cell, fx, fz, p.y);
  }
  if (top <= 0 || colBlockedAt(world, x, z, p.y)) return;
  p.x = x;
  p.z = z;
  m.H = Math.max(top, p.y);
}

function ontoRoof(world: SimWorld, p: MoveState, m: RopeHang, cell: ColCell): void {
  const x = p.x + (m.so + 0.45) * m.dx;
  const z = p.z + (m.so + 0.45) * m.dz;
  const roof = topShape(world, cell, x, z, m.H - 0.3);
  if (!roof?.top || roof.h < m.H - 0.05 || colBlockedAt(world, x, z, roof.h)) return;
  p.x = x;
  p.z = z;
  p.y = roof.h;
  p.vy = 0;
  p.mq = null;
}

/** Top of the wall behind the rope at (x, z) for a player at height y; 0: no wall. */
function wallAt(
  world: SimWorld,
  m: RopeHang,
  cell: ColCell | undefined,
  x: number,
  z: number,
  y: number,
): number {
  const there = cellAt(world, x, z);
  const top = cell ? wallIn(cell, m, x, z, y) : 0;
  return there && there !== cell ? Math.max(top, wallIn(there, m, x, z, y)) : top;
}

function wallIn(cell: ColCell, m: RopeHang, x: number, z: number, y: number): number {
  const near = m.so + 0.15;
  const far = m.so + 0.4;
  const grow = 0.12;
  let top = 0;
  for (let i = 0; i < cell.length; i++) {
    const { shapes } = cell[i];
    for (let j = 0; j < shapes.length; j++) {
      const s = shapes[j];
      if (s.st || s.h < y - 0.01 || s.lo > y + 1 || s.h <= top) continue;
      const holds =
        shapeHas(s, x + near * m.dx, z + near * m.dz, grow) ||
        shapeHas(s, x + far * m.dx, z + far * m.dz, grow);
      if (holds) top = s.h;
    }
  }
  return top;
}

/** Takes over what the inventory allows: a worn harness and ropes in the backpack. */
export function setRopeFromInv(world: SimWorld, items: unknown): void {
  const list: RopeItem[] = Array.isArray(items)
    ? items.filter((item) => item && typeof item === 'object')
    : [];
  world.ropeHave = list.some((item) => item.slot === 'harness');
  world.ropeCount = list
    .filter((item) => item.code === ROPE.item && !item.slot)
    .reduce((sum, item) => sum + piecesOf(item.qty), 0);
}
