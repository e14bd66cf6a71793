import type { CatalogEntry } from '../catalog/types';
import { inHide } from '../sim/bounds';
import { cellAt, etY, headClr, shapeHas } from '../sim/collision';
import type { ColShape, Point, SimWorld } from '../sim/types';
import { chunkKey } from './chunks';
import type { CutAway } from './placedObjects';
import type { ObjectEntry, ObjectListener, ObjectNode } from './types';

const PERIOD_MS = 80;
/** Roofs of buildings farther away are not looked at, m. */
const NEAR = 20;
/** A ceiling higher above the feet does not count, m. */
const HIGHEST_CEILING = 8;
/** Covers the hideout; no roof and no storey, it stands on the floor like the walls. */
const ROOM_CEILING = 'cellar_ceiling';
/** Gap between two storey objects that still belong to one building, m. */
const STOREY_GAP = 1;
/** Edge of the squares by which neighbours are found, m. */
const SQUARE = 16;

/** A loaded building with a roof. */
export interface Roof {
  readonly entry: ObjectEntry;
  readonly node: ObjectNode;
  /** `foot`, `roofMin` and `open` tell the roofed area in the model's frame. */
  readonly cat: CatalogEntry;
  /** The player stands under this roof. */
  readonly hidden: boolean;
}

export interface RoofsEnv {
  sim: SimWorld;
  terrain: { height(x: number, z: number): number };
  /** The player went in or out, or to another storey: lights are chosen again. */
  rescanLights: () => void;
  cutAway: CutAway;
}

export interface Roofs {
  readonly listener: ObjectListener;
  /**
   * Every frame; `y` is the player's height above the ground. Works every 80 ms; true when it did. A player who is
   * seen from above would see nothing but the roof: what he stands under is not drawn.
   */
  updateRoofs(now: number, p: Readonly<Point>, y: number, fromAbove: boolean): boolean;
  readonly roofList: readonly Roof[];
  /** Under a closed roof or an upper storey. */
  readonly playerUnderRoof: boolean;
  /** Under the ceiling of an upper storey. */
  readonly etageUnder: boolean;
  /** Whether an object belongs to what covers the player: the storeys above him, or the hideout's ceiling. */
  isOverhead(id: number): boolean;
  /** Underside of the ceiling above the player's feet in metres; infinite without one. */
  readonly etageCeil: number;
}

/** What the player may stand under. */
interface Cover {
  entry: ObjectEntry;
  hidden: boolean;
  /** Left out of the picture. */
  away: boolean;
}

interface Storey extends Point, Cover {
  y: number;
  rad: number;
  /** The last search that has found it. */
  search: number;
}

/** Whether a point lies within the footprint of a building's roof; each axis has its own scale. */
export function underFoot({ node, cat }: Pick<Roof, 'node' | 'cat'>, x: number, z: number): boolean {
  const [cx, cz, hw, hd] = cat.foot!;
  const dx = x - node.position.x;
  const dz = z - node.position.z;
  const cos = Math.cos(node.rotation.y);
  const sin = Math.sin(node.rotation.y);
  const lx = (dx * cos - dz * sin) / node.scale.x - cx;
  const lz = (dx * sin + dz * cos) / node.scale.z - cz;
  return Math.abs(lx) < hw && Math.abs(lz) < hd;
}

/** World height from which a building's parts are roof. */
export function roofHeight({ node, cat }: Pick<Roof, 'node' | 'cat'>): number {
  return node.position.y + (cat.roofMin ?? 0) * node.scale.y;
}

export function createRoofs({ sim, terrain, rescanLights, cutAway }: RoofsEnv): Roofs {
  const roofList: (Roof & Cover)[] = [];
  /** By object, and by the square of their centre. */
  const storeys = new Map<number, Storey>();
  const squares = new Map<number, Set<Storey>>();
  let widest = 0;
  /** Of the hideout. */
  const ceilings: Cover[] = [];
  /** What the last search for connected storeys has found. It counts until a storey comes or goes. */
  let building: Storey[] = [];
  let search = 0;
  /** The storeys above the player, by object. */
  const overhead = new Map<number, Storey>();
  let lastCheck = Number.NEGATIVE_INFINITY;
  let signature = 0;
  let etageCeil = Number.POSITIVE_INFINITY;
  let playerUnderRoof = false;

  function etageCheck(p: Readonly<Point>, y: number, fromAbove: boolean): void {
    const ceiling = storeys.size > 0 ? ceilingOver(p, y) : undefined;
    const next = ceiling ? ceiling.lo - y : Number.POSITIVE_INFINITY;
    if (Number.isFinite(next) !== Number.isFinite(etageCeil)) rescanLights();
    etageCeil = next;
    const first = ceiling && storeys.get(ceiling.id);
    const above = first ? buildingOf(first) : [];
    for (const [id, storey] of overhead) {
      if (first && storey.search === search && storey.y > y + 0.3) continue;
      overhead.delete(id);
      storey.hidden = false;
      syncCover(storey, 'object', fromAbove);
    }
    for (const storey of above) {
      if (storey.y <= y + 0.3) continue;
      overhead.set(storey.entry.o.id, storey);
      storey.hidden = true;
      syncCover(storey, 'object', fromAbove);
    }
  }

  function ceilingOver(p: Readonly<Point>, y: number): ColShape | undefined {
    for (const { shapes } of cellAt(sim, p.x, p.z) ?? []) {
      for (const shape of shapes) {
        if (shape.lo <= 0 || shape.lo < y + headClr(sim) || shape.lo >= y + HIGHEST_CEILING) continue;
        if (shapeHas(shape, p.x, p.z)) return shape;
      }
    }
    return undefined;
  }

  /** The storey objects connected to one of them. */
  function buildingOf(first: Storey): readonly Storey[] {
    if (first.search === search) return building;
    first.search = ++search;
    building = [first];
    // Also goes through those that are added meanwhile.
    for (const { x, z, rad } of building) {
      const far = rad + widest + STOREY_GAP;
      for (let i = Math.floor((x - far) / SQUARE); i <= (x + far) / SQUARE; i++) {
        for (let k = Math.floor((z - far) / SQUARE); k <= (z + far) / SQUARE; k++) {
          for (const other of squares.get(chunkKey(i, k)) ?? []) {
            const reach = rad + other.rad + STOREY_GAP;
            if (other.search === search || (x - other.x) ** 2 + (z - other.z) ** 2 > reach * reach) continue;
            other.search = search;
            building.push(other);
          }
        }
      }
    }
    return building;
  }

  function squareOf({ x, z }: Storey): number {
    return chunkKey(Math.floor(x / SQUARE), Math.floor(z / SQUARE));
  }

  function syncCover(cover: Cover, part: 'object' | 'roof', fromAbove: boolean): void {
    const away = fromAbove && cover.hidden;
    if (away === cover.away) return;
    cover.away = away;
    cutAway(cover.entry, part, away);
  }

  return {
    listener: {
      built(entry) {
        const { node, o, marker } = entry;
        const cat = node.model.entry;
        const open = { entry, hidden: false, away: false };
        if (cat?.foot && node.model.roofs.length > 0) roofList.push({ ...open, node, cat });
        if (o.k === ROOM_CEILING && inHide(o.x, o.z)) {
          ceilings.push(open);
          return;
        }
        const { y = 0 } = o;
        if (marker || y < etY(sim)) return;
        const { x, z } = node.position;
        const storey = { ...open, x, z, y, rad: (cat?.r ?? 3) * (o.s || 1), search: 0 };
        storeys.set(o.id, storey);
        const square = squareOf(storey);
        squares.set(square, (squares.get(square) ?? new Set()).add(storey));
        widest = Math.max(widest, storey.rad);
        search++;
      },
      removed(entry) {
        if (entry.node.model.entry?.foot) removeOf(roofList, entry);
        removeOf(ceilings, entry);
        const { id } = entry.o;
        const storey = storeys.get(id);
        if (!storey) return;
        storeys.delete(id);
        overhead.delete(id);
        const square = squareOf(storey);
        squares.get(square)?.delete(storey);
        if (squares.get(square)?.size === 0) squares.delete(square);
        search++;
      },
    },
    updateRoofs(now, p, y, fromAbove) {
      if (now - lastCheck < PERIOD_MS) return false;
      lastCheck = now;
      const height = Number.isFinite(y) ? y : 0;
      const feet = terrain.height(p.x, p.z) + height;
      let next = 0;
      // The hideout has a ceiling everywhere, but no object that is a roof.
      const inRoom = inHide(p.x, p.z);
      playerUnderRoof = inRoom;
      for (const ceiling of ceilings) {
        ceiling.hidden = inRoom;
        syncCover(ceiling, 'object', fromAbove);
      }
      for (let i = 0; i < roofList.length; i++) {
        const roof = roofList[i];
        const { x, z } = roof.node.position;
        const near = (p.x - x) ** 2 + (p.z - z) ** 2 < NEAR * NEAR;
        roof.hidden = near && feet < roofHeight(roof) && underFoot(roof, p.x, p.z);
        syncCover(roof, 'roof', fromAbove);
        if (!roof.hidden) continue;
        next = (Math.imul(next, 31) + i + 1) | 0;
        playerUnderRoof ||= !roof.cat.open;
      }
      etageCheck(p, height, fromAbove);
      playerUnderRoof ||= overhead.size > 0;
      if (next !== signature) {
        signature = next;
        rescanLights();
      }
      return true;
    },
    roofList,
    get playerUnderRoof() {
      return playerUnderRoof;
    },
    get etageUnder() {
      return overhead.size > 0;
    },
    isOverhead: (id) => overhead.has(id) || ceilings.some(({ entry, hidden }) => hidden && entry.o.id === id),
    get etageCeil() {
      return etageCeil;
    },
  };
}

function removeOf(list: { entry: ObjectEntry }[], entry: ObjectEntry): void {
  const i = list.findIndex((item) => item.entry === entry);
  if (i >= 0) list.splice(i, 1);
}
