import { FARTHEST, MAX_REACH } from '../sim/bounds';
import { clamp, toNumber } from '../sim/math';
import type { PlacedObject } from '../sim/types';
import { isWithinLimits } from './objectLimits';

/** Sizes in m at scale 1: elliptic kinds have a radius, rectangular ones half a length and half a width. */
export interface TerrainKindDef {
  name: string;
  R?: number;
  hw?: number;
  hd?: number;
  /** Default height and its limits. */
  h: number;
  min: number;
  max: number;
}

/** id, kind key, x, z, rotation, scale, height. */
export type TerrainRow = [number, string, number, number, number, number, number];

export interface TerrainDesc {
  id: number;
  kind: string;
  x: number;
  z: number;
  rot: number;
  scale: number;
  hgt: number;
}

export interface TerrainPiece {
  id: number;
  kind: string;
  x: number;
  z: number;
  rot: number;
  /** Cosine and sine of `rot`. */
  c: number;
  sn: number;
  /** Scale. */
  s: number;
  /** Height. */
  H: number;
  hw: number;
  hd: number;
  /** Width of a cliff's falling edge. */
  edge: number;
  rx: number;
  rz: number;
  /** Half side of the square outside which the piece has no say. */
  reach: number;
  keys: number[];
}

/** Corners [x0, z0, x1, z1]. */
export type TerrainBox = [number, number, number, number];

/** The kinds as they are until the server's arrive. */
export const TERR_DEFS: ReadonlyMap<string, TerrainKindDef> = new Map([
  ['ter_hill', { name: 'Hügel', R: 10, h: 2.5, min: 0.5, max: 12 }],
  ['ter_mountain', { name: 'Berg', R: 24, h: 10, min: 3, max: 40 }],
  ['ter_pit', { name: 'Senke', R: 8, h: 2, min: 0.5, max: 8 }],
  ['ter_cliff', { name: 'Klippe', hw: 8, hd: 5, h: 3, min: 1, max: 20 }],
  ['ter_ramp', { name: 'Rampe', hw: 6, hd: 2.5, h: 2.5, min: 0.5, max: 12 }],
]);

const CELL = 32;
const OFF_RAMP = -1;

export type Terrain = ReturnType<typeof createTerrain>;

/** The height field: what the ground is made of, and how high it is. */
export function createTerrain(DEFS: Map<string, TerrainKindDef> = new Map(TERR_DEFS)) {
  const objs = new Map<number, TerrainPiece>();
  const cells = new Map<number, TerrainPiece[]>();
  // Lookups come in bunches from one place: the last cell is remembered.
  let lastX = Number.NaN;
  let lastZ = Number.NaN;
  let lastCell: TerrainPiece[] | undefined;

  function cellAt(cx: number, cz: number): TerrainPiece[] | undefined {
    if (cx !== lastX || cz !== lastZ) {
      lastX = cx;
      lastZ = cz;
      lastCell = cells.get(cellKey(cx, cz));
    }
    return lastCell;
  }

  function fixH(kind: string, h: unknown): number {
    const def = DEFS.get(kind);
    if (!def) return 0;
    const wanted = toNumber(h);
    return Math.round(clamp(wanted > 0 ? wanted : def.h, def.min, def.max) * 10) / 10;
  }

  /** Exact height at a point. */
  function raw(x: number, z: number): number {
    const cell = cellAt(Math.floor(x / CELL), Math.floor(z / CELL));
    return cell ? heightIn(cell, x, z) : 0;
  }

  /** Height of the ground mesh: 1 m squares, their diagonal from (x + 1, z) to (x, z + 1). */
  function height(x: number, z: number): number {
    if (cells.size === 0) return 0;
    const ix = Math.floor(x);
    const iz = Math.floor(z);
    const fx = x - ix;
    const fz = z - iz;
    const h10 = raw(ix + 1, iz);
    const h01 = raw(ix, iz + 1);
    if (fx + fz <= 1) {
      const h00 = raw(ix, iz);
      return h00 + fx * (h10 - h00) + fz * (h01 - h00);
    }
    const h11 = raw(ix + 1, iz + 1);
    return h11 + (1 - fx) * (h01 - h11) + (1 - fz) * (h10 - h11);
  }

  /** Fills an M × M raster of exact heights, one per metre from the whole metres (x0, z0). */
  function grid<T extends { [index: number]: number }>(x0: number, z0: number, M: number, out: T): T {
    for (let i = 0; i < M * M; i++) out[i] = 0;
    for (let cz = Math.floor(z0 / CELL); cz <= Math.floor((z0 + M - 1) / CELL); cz++) {
      for (let cx = Math.floor(x0 / CELL); cx <= Math.floor((x0 + M - 1) / CELL); cx++) {
        const cell = cellAt(cx, cz);
        if (!cell) continue;
        const endX = Math.min(x0 + M, (cx + 1) * CELL);
        const endZ = Math.min(z0 + M, (cz + 1) * CELL);
        for (let z = Math.max(z0, cz * CELL); z < endZ; z++) {
          for (let x = Math.max(x0, cx * CELL); x < endX; x++) {
            out[(z - z0) * M + x - x0] = heightIn(cell, x, z);
          }
        }
      }
    }
    return out;
  }

  /** Files a piece in place of one with the same id; undefined when its kind is no terrain or it lies off every map. */
  function add(desc: TerrainDesc): TerrainPiece | undefined {
    const kind = String(desc.kind);
    const def = DEFS.get(kind);
    if (!def) return undefined;
    const piece = prepare(kind, def, desc, fixH(kind, desc.hgt));
    remove(piece.id);
    const { x, z, reach } = piece;
    if (!(Math.abs(x) + Math.abs(z) < FARTHEST && reach <= MAX_REACH)) return undefined;
    objs.set(piece.id, piece);
    for (let cx = Math.floor((x - reach) / CELL); cx <= Math.floor((x + reach) / CELL); cx++) {
      for (let cz = Math.floor((z - reach) / CELL); cz <= Math.floor((z + reach) / CELL); cz++) {
        const key = cellKey(cx, cz);
        const cell = cells.get(key);
        if (cell) cell.push(piece);
        else cells.set(key, [piece]);
        piece.keys.push(key);
      }
    }
    lastX = Number.NaN;
    return piece;
  }

  function remove(id: number): TerrainPiece | undefined {
    const piece = objs.get(id);
    if (!piece) return undefined;
    objs.delete(id);
    for (const key of piece.keys) {
      const cell = cells.get(key)!;
      cell.splice(cell.indexOf(piece), 1);
      if (cell.length === 0) cells.delete(key);
    }
    lastX = Number.NaN;
    return piece;
  }

  /** Whether a cell touched by the rectangle holds terrain. */
  function any(x0: number, z0: number, x1: number, z1: number): boolean {
    if (cells.size === 0) return false;
    for (let cx = Math.floor(x0 / CELL); cx <= Math.floor(x1 / CELL); cx++) {
      for (let cz = Math.floor(z0 / CELL); cz <= Math.floor(z1 / CELL); cz++) {
        if (cells.has(cellKey(cx, cz))) return true;
      }
    }
    return false;
  }

  /** The piece whose centre is nearest, among those that reach the point. */
  function pick(x: number, z: number): TerrainPiece | undefined {
    let best: TerrainPiece | undefined;
    let nearest = Number.POSITIVE_INFINITY;
    for (const piece of objs.values()) {
      const distance = Math.sqrt((x - piece.x) ** 2 + (z - piece.z) ** 2);
      if (distance >= piece.reach || distance >= nearest) continue;
      best = piece;
      nearest = distance;
    }
    return best;
  }

  return {
    DEFS,
    CELL,
    objs: objs as ReadonlyMap<number, TerrainPiece>,
    isKind: (kind: string) => DEFS.has(kind),
    fixH,
    raw,
    height,
    grid,
    add,
    remove,
    any,
    pick,
    bbox: ({ x, z, reach }: TerrainPiece): TerrainBox => [x - reach, z - reach, x + reach, z + reach],
    touches: (cx: number, cz: number) => cells.has(cellKey(cx, cz)),
    has: (id: number) => objs.has(id),
    get: (id: number) => objs.get(id),
    count: () => objs.size,
  };
}

/** Takes over the kinds and pieces of a `terr` message. */
export function loadTerrain(terrain: Terrain, message: Record<string, unknown>): void {
  if (message.defs && typeof message.defs === 'object') {
    for (const [kind, def] of Object.entries(message.defs)) {
      if (def && typeof def === 'object') terrain.DEFS.set(kind, def as TerrainKindDef);
    }
  }
  if (!Array.isArray(message.list)) return;
  for (const row of message.list) {
    if (!Array.isArray(row)) continue;
    const [id, kind, x, z, rot, scale, hgt] = row as TerrainRow;
    if (isWithinLimits({ x, z, s: scale })) terrain.add({ id, kind: String(kind), x, z, rot, scale, hgt });
  }
}

/** A placed object of a terrain kind as the height field takes it. */
export function terrainDesc(o: PlacedObject): TerrainDesc {
  return {
    id: o.id,
    kind: o.k,
    x: o.x,
    z: o.z,
    rot: o.r ?? 0,
    scale: o.s ?? 1,
    hgt: o.h ?? 0,
  };
}

function cellKey(cx: number, cz: number): number {
  return cx * 65536 + cz;
}

function prepare(kind: string, def: TerrainKindDef, desc: TerrainDesc, H: number): TerrainPiece {
  const s = toNumber(desc.scale) || 1;
  const rot = toNumber(desc.rot);
  const hw = toNumber(def.hw) * s;
  const hd = toNumber(def.hd) * s;
  const rx = toNumber(def.R) * s * 1.15;
  const rz = toNumber(def.R) * s * 0.85;
  const edge = kind === 'ter_cliff' ? 1.5 + 0.35 * H : 0;
  const rectangular = kind === 'ter_cliff' || kind === 'ter_ramp';
  return {
    id: toNumber(desc.id),
    kind,
    x: toNumber(desc.x),
    z: toNumber(desc.z),
    rot,
    c: Math.cos(rot),
    sn: Math.sin(rot),
    s,
    H,
    hw,
    hd,
    edge,
    rx,
    rz,
    reach: rectangular ? Math.sqrt(hw * hw + hd * hd) + edge : Math.max(rx, rz),
    keys: [],
  };
}

/** Pieces add up in filing order; ramps are laid over the sum, so that they meet a plateau without a step. */
function heightIn(cell: TerrainPiece[], x: number, z: number): number {
  let sum = 0;
  let top = OFF_RAMP;
  for (let i = 0; i < cell.length; i++) {
    const piece = cell[i];
    const ox = x - piece.x;
    const oz = z - piece.z;
    const { reach } = piece;
    if (ox >= reach || ox <= -reach || oz >= reach || oz <= -reach) continue;
    const lx = ox * piece.c - oz * piece.sn;
    const lz = ox * piece.sn + oz * piece.c;
    if (piece.kind === 'ter_ramp') top = Math.max(top, rampValue(piece, lx, lz));
    else if (piece.kind === 'ter_cliff') sum += cliffValue(piece, lx, lz);
    else sum += roundValue(piece, lx, lz);
  }
  return Math.max(top, sum);
}

function rampValue(piece: TerrainPiece, lx: number, lz: number): number {
  const { hw, hd, H } = piece;
  if (lx < -hw || lx > hw || lz < -hd || lz > hd) return OFF_RAMP;
  return (H * (lx + hw)) / (2 * hw);
}

function cliffValue(piece: TerrainPiece, lx: number, lz: number): number {
  const qx = Math.max(Math.abs(lx) - piece.hw, 0);
  const qz = Math.max(Math.abs(lz) - piece.hd, 0);
  const dd = Math.sqrt(qx * qx + qz * qz);
  if (dd >= piece.edge) return 0;
  const u = 1 - dd / piece.edge;
  return piece.H * u * u * (3 - 2 * u);
}

function roundValue(piece: TerrainPiece, lx: number, lz: number): number {
  const a = lx / piece.rx;
  const b = lz / piece.rz;
  const d = Math.sqrt(a * a + b * b);
  if (d >= 1) return 0;
  if (piece.kind === 'ter_hill') return piece.H * (0.5 + 0.5 * Math.cos(Math.PI * d));
  if (piece.kind === 'ter_mountain') {
    return piece.H * (1 - d) ** 1.7 * (1 + 0.18 * d * Math.sin(5 * Math.atan2(lz, lx) + piece.id));
  }
  const u = clamp((1 - d) / 0.65, 0, 1);
  return -piece.H * u * u * (3 - 2 * u);
}
