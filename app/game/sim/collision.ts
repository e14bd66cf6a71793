import { MAX_REACH } from './bounds';
import type {
  BodyDefinition,
  ColCell,
  ColShape,
  MoveState,
  PlacedObject,
  Point,
  SimWorld,
  VehicleRow,
} from './types';
import { entryOf } from './world';

/** Grid cell, m. */
export const COL_CELL = 16;
/** A body is also filed in the cells this near to it, so one cell tells all there is around a point. */
export const COL_MARGIN = 3;
/** Highest stair step or storey edge that is walked up without jumping, m. */
export const STEP_H = 0.4;

interface VehicleBox {
  bx: number;
  bz: number;
  hw: number;
  hd: number;
}

const BIKE_BOXES: VehicleBox[] = [{ bx: 0, bz: 0, hw: 0.3, hd: 1 }];

/** Bodies of parked vehicles in their own frame; other kinds are as slim as the bike. */
export const VEH_BOXES: ReadonlyMap<string, VehicleBox[]> = new Map([
  ['bike', BIKE_BOXES],
  [
    'heli',
    [
      { bx: 0, bz: 0.55, hw: 0.85, hd: 1.65 },
      { bx: 0, bz: -2.65, hw: 0.3, hd: 1.65 },
    ],
  ],
]);
/** Distance on each axis beyond which a parked vehicle is not looked at, m. */
export const VEH_REACH: ReadonlyMap<string, number> = new Map([['heli', 6]]);
const VEH_REACH_OTHERS = 2;

export function cellOf(v: number): number {
  return Math.floor(v / COL_CELL);
}

export function colKey(cx: number, cz: number): number {
  return cx * 65536 + cz;
}

/** The grid cell at a point; undefined where nothing stands. */
export function cellAt(world: SimWorld, x: number, z: number): ColCell | undefined {
  return world.colCells.get(colKey(cellOf(x), cellOf(z)));
}

/** Storey height: what is stacked at least this high floats above a lower storey. */
export function etY(world: SimWorld): number {
  return world.COL?.et || 2;
}

/** How far above the feet a ceiling must be to be no obstacle. */
export function headClr(world: SimWorld): number {
  return (world.COL?.ph || 1.8) - 0.4;
}

/** Files the bodies of an object. One that is already filed has to be removed first. */
export function colAdd(world: SimWorld, o: PlacedObject): void {
  const definitions = entryOf(world.COL?.kinds, o.k);
  if (!definitions) return;
  const { x: ox, z: oz, r: rotation = 0 } = o;
  const shapes: ColShape[] = [];
  let reach = 0;
  for (const definition of definitions) {
    const shape = shapeOf(world, o, definition, Math.cos(rotation), Math.sin(rotation));
    if (!shape) continue;
    shapes.push(shape);
    const size = shape.r ?? Math.sqrt(shape.hw * shape.hw + shape.hd * shape.hd);
    reach = Math.max(reach, Math.sqrt((shape.x - ox) ** 2 + (shape.z - oz) ** 2) + size);
  }
  if (shapes.length === 0) return;
  const entry = { shapes, keys: [] as number[] };
  const m = Math.min(reach, MAX_REACH) + COL_MARGIN;
  for (let cx = cellOf(ox - m); cx <= cellOf(ox + m); cx++) {
    for (let cz = cellOf(oz - m); cz <= cellOf(oz + m); cz++) {
      const key = colKey(cx, cz);
      const cell = world.colCells.get(key);
      if (cell) cell.push(entry);
      else world.colCells.set(key, [entry]);
      entry.keys.push(key);
    }
  }
  world.colOf.set(o.id, entry);
}

export function colRemove(world: SimWorld, id: number): void {
  const entry = world.colOf.get(id);
  if (!entry) return;
  world.colOf.delete(id);
  for (const key of entry.keys) {
    const cell = world.colCells.get(key);
    if (!cell) continue;
    cell.splice(cell.indexOf(entry), 1);
    if (cell.length === 0) world.colCells.delete(key);
  }
}

function shapeOf(
  world: SimWorld,
  o: PlacedObject,
  d: BodyDefinition,
  c: number,
  s: number,
): ColShape | undefined {
  const scale = o.s || 1;
  const length = o.ln || 1;
  const { y = 0 } = o;
  const [ax, az, size, depth] = d.c ?? d.b ?? [0, 0, 0, 0];
  const lx = ax * scale * length;
  const lz = az * scale;
  const height = d.h * scale * (d.hl ? length : 1);
  const step = Boolean(d.st);
  if (height + y < (world.COL?.hmin ?? Number.NEGATIVE_INFINITY) && !step) return undefined;
  const climbable = !step && !world.CLIMB_DENY.has(o.k);
  const width = d.c ? 2 * size * scale : 2 * scale * Math.min(size * length, depth);
  const shape: ColShape = {
    id: o.id,
    ns: d.shoot === 0,
    nn: d.npc === 0,
    x: o.x + lx * c + lz * s,
    z: o.z - lx * s + lz * c,
    h: height + y,
    lo: y >= etY(world) ? y : 0,
    st: step,
    cl: climbable,
    top: step || (climbable && width >= world.MV.standMinW),
    fr: Boolean(d.fr),
    r: d.c ? size * scale : undefined,
    hw: d.c ? size * scale : size * scale * length,
    hd: d.c ? size * scale : depth * scale,
    c,
    s,
  };
  return shape;
}

/** Whether a point lies inside a shape grown by m. */
export function shapeHas(s: ColShape, x: number, z: number, m = 0): boolean {
  const ox = x - s.x;
  const oz = z - s.z;
  if (s.r !== undefined) return ox * ox + oz * oz < (s.r + m) * (s.r + m);
  return Math.abs(ox * s.c - oz * s.s) < s.hw + m && Math.abs(ox * s.s + oz * s.c) < s.hd + m;
}

/** Whether a player's circle at (x, z) overlaps the shape: `pushShape` would move it. */
export function shapeTouches(world: SimWorld, s: ColShape, x: number, z: number): boolean {
  const PR = world.COL?.pr ?? 0;
  const ox = x - s.x;
  const oz = z - s.z;
  if (s.r !== undefined) return ox * ox + oz * oz < (s.r + PR) * (s.r + PR);
  const lx = ox * s.c - oz * s.s;
  const lz = ox * s.s + oz * s.c;
  const ex = lx - Math.max(-s.hw, Math.min(s.hw, lx));
  const ez = lz - Math.max(-s.hd, Math.min(s.hd, lz));
  return ex * ex + ez * ez < PR * PR;
}

/** Moves p out of the shape until the player's circle no longer overlaps it; true when it moved. */
export function pushShape(world: SimWorld, p: Point, s: ColShape): boolean {
  const PR = world.COL?.pr ?? 0;
  if (s.r === undefined) return pushBox(p, s.x, s.z, s.hw, s.hd, s.c, s.s, PR);
  const ox = p.x - s.x;
  const oz = p.z - s.z;
  const d2 = ox * ox + oz * oz;
  const min = s.r + PR;
  if (d2 >= min * min) return false;
  const d = Math.sqrt(d2);
  if (d < 1e-6) {
    p.x += min;
  } else {
    p.x += (ox / d) * (min - d);
    p.z += (oz / d) * (min - d);
  }
  return true;
}

function pushBox(
  p: Point,
  x: number,
  z: number,
  hw: number,
  hd: number,
  c: number,
  s: number,
  PR: number,
): boolean {
  const ox = p.x - x;
  const oz = p.z - z;
  const lx = ox * c - oz * s;
  const lz = ox * s + oz * c;
  const ex = lx - Math.max(-hw, Math.min(hw, lx));
  const ez = lz - Math.max(-hd, Math.min(hd, lz));
  const e2 = ex * ex + ez * ez;
  if (e2 >= PR * PR) return false;
  let px = 0;
  let pz = 0;
  if (e2 > 1e-12) {
    const e = Math.sqrt(e2);
    px = (ex * (PR - e)) / e;
    pz = (ez * (PR - e)) / e;
  } else {
    const ax = hw - Math.abs(lx);
    const az = hd - Math.abs(lz);
    if (ax < az) px = lx < 0 ? -(ax + PR) : ax + PR;
    else pz = lz < 0 ? -(az + PR) : az + PR;
  }
  p.x += px * c + pz * s;
  p.z += -px * s + pz * c;
  return true;
}

/** Pushes p out of parked vehicles, whatever its height; true when it moved. */
export function pushBikes(world: SimWorld, p: Point): boolean {
  const PR = world.COL?.pr ?? 0;
  let moved = false;
  for (let i = 0; i < world.vehData.length; i++) {
    const vehicle: VehicleRow = world.vehData[i];
    if (vehicle.d) continue;
    const reach = VEH_REACH.get(vehicle.k) ?? VEH_REACH_OTHERS;
    if (Math.abs(p.x - vehicle.x) > reach || Math.abs(p.z - vehicle.z) > reach) continue;
    const c = Math.cos(vehicle.yaw);
    const s = Math.sin(vehicle.yaw);
    const boxes = VEH_BOXES.get(vehicle.k) ?? BIKE_BOXES;
    for (let b = 0; b < boxes.length; b++) {
      const { bx, bz, hw, hd } = boxes[b];
      const x = vehicle.x + bx * c + bz * s;
      const z = vehicle.z - bx * s + bz * c;
      if (pushBox(p, x, z, hw, hd, c, s, PR)) moved = true;
    }
  }
  return moved;
}

/** Height of the carrying top under a point for feet at height y; 0: the ground. */
export function floorUnder(world: SimWorld, x: number, z: number, y: number): number {
  const cell = cellAt(world, x, z);
  if (!cell) return 0;
  const highest = y + world.MV.standTol;
  let floor = 0;
  for (let i = 0; i < cell.length; i++) {
    const { shapes } = cell[i];
    for (let j = 0; j < shapes.length; j++) {
      const s = shapes[j];
      if (s.top && s.h <= highest && s.h > floor && shapeHas(s, x, z)) floor = s.h;
    }
  }
  return floor;
}

export function floorAt(world: SimWorld, p: MoveState): number {
  return floorUnder(world, p.x, p.z, p.y);
}

/** The highest climbable shape of a cell that holds the point, above minH and not over the head. */
export function topShape(world: SimWorld, cell: ColCell, x: number, z: number, minH = 0): ColShape | null {
  const ceiling = minH + headClr(world);
  let best: ColShape | null = null;
  for (let i = 0; i < cell.length; i++) {
    const { shapes } = cell[i];
    for (let j = 0; j < shapes.length; j++) {
      const s = shapes[j];
      if (!s.cl || s.h <= minH || s.lo > ceiling || (best && s.h <= best.h)) continue;
      if (shapeHas(s, x, z)) best = s;
    }
  }
  return best;
}

/** Whether a player's circle at (x, z) and height y overlaps a solid body. */
export function colBlockedAt(world: SimWorld, x: number, z: number, y = 0): boolean {
  const cell = cellAt(world, x, z);
  if (!cell) return false;
  for (let i = 0; i < cell.length; i++) {
    const { shapes } = cell[i];
    for (let j = 0; j < shapes.length; j++) {
      const s = shapes[j];
      if (s.st || (s.top && y >= s.h - world.MV.standTol)) continue;
      if (isUnder(world, s, y) || isAbove(world, s, y)) continue;
      if (shapeTouches(world, s, x, z)) return true;
    }
  }
  return false;
}

/** The body floats above the head of a player at height y. */
export function isAbove(world: SimWorld, s: ColShape, y: number): boolean {
  return s.lo > 0 && y + headClr(world) <= s.lo;
}

/** A player at height y stands on an upper storey above the body. */
export function isUnder(world: SimWorld, s: ColShape, y: number): boolean {
  return y >= etY(world) && y >= s.h - world.MV.standTol;
}
