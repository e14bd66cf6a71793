import type { CatalogEntry } from '../catalog/types';
import { inHide } from '../sim/bounds';
import { cellAt, etY, headClr, shapeHas } from '../sim/collision';
import type { ColShape, Point, SimWorld } from '../sim/types';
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
  const etageList: Storey[] = [];
  /** Of the hideout. */
  const ceilings: Cover[] = [];
  /** Objects of the storeys above the player. */
  const overhead = new Set<number>();
  let lastCheck = Number.NEGATIVE_INFINITY;
  let signature = 0;
  let etageCeil = Number.POSITIVE_INFINITY;
  let playerUnderRoof = false;

  function etageCheck(p: Readonly<Point>, y: number, fromAbove: boolean): void {
    const ceiling = etageList.length > 0 ? ceilingOver(p, y) : undefined;
    const next = ceiling ? ceiling.lo - y : Number.POSITIVE_INFINITY;
    if (Number.isFinite(next) !== Number.isFinite(etageCeil)) rescanLights();
    etageCeil = next;
    const above = ceiling ? building(ceiling.id) : new Set<Storey>();
    overhead.clear();
    for (const storey of etageList) {
      storey.hidden = above.has(storey) && storey.y > y + 0.3;
      if (storey.hidden) overhead.add(storey.entry.o.id);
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
  function building(id: number): Set<Storey> {
    const found = new Set<Storey>();
    const first = etageList.find(({ entry }) => entry.o.id === id);
    const open = first ? [first] : [];
    for (let storey = open.pop(); storey; storey = open.pop()) {
      found.add(storey);
      for (const other of etageList) {
        if (found.has(other)) continue;
        const reach = storey.rad + other.rad + STOREY_GAP;
        if ((storey.x - other.x) ** 2 + (storey.z - other.z) ** 2 > reach * reach) continue;
        found.add(other);
        open.push(other);
      }
    }
    return found;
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
        const { x, z, y = 0 } = o;
        if (marker || y < etY(sim)) return;
        const rad = (cat?.r ?? 3) * (o.s || 1);
        etageList.push({ ...open, x, z, y, rad });
      },
      removed(entry) {
        removeOf(roofList, entry);
        removeOf(etageList, entry);
        removeOf(ceilings, entry);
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
