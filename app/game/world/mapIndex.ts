import { evOfKind } from '../catalog/events';
import { NPC_KINDS } from '../catalog/npcStations';
import type { CatalogEntry } from '../catalog/types';
import type { PlacedObject } from '../sim/types';
import { readObjects } from './readObjects';

/** A placed object as the server lists the whole world: id, kind, x, z, rotation, scale, length factor, y. */
export type MapObjectRow = [number, string, number, number, number, number, number, number];

/** An object drawn on the maps. */
export interface MapEntry {
  id: number;
  /** Kind key. */
  k: string;
  /** Centre, m. */
  x: number;
  z: number;
  /** Rotation about the vertical axis, rad. */
  r: number;
  /** Scale, and length factor along local x. */
  s: number;
  ln: number;
  /** Height of the storey it stands on, m. */
  y: number;
}

/** A station with somebody to talk to; only the minimap shows it. */
export interface MapNpc {
  x: number;
  z: number;
  k: string;
}

/** Joins the index to hear of every placed object of the whole world, on the map or not. */
export interface WorldRegister {
  add?(o: Readonly<PlacedObject>): void;
  /** The server has deleted it; comes before `remove`. */
  deleted?(id: number): void;
  /** Deleted, or replaced by what comes next. */
  remove?(id: number): void;
  clear?(): void;
}

/** All placed objects of the world, loaded or not: what the maps draw of them. */
export interface MapIndex {
  readonly mapObjs: ReadonlyMap<number, MapEntry>;
  readonly miniNpcs: ReadonlyMap<number, MapNpc>;
  /** Counts the changes of `mapObjs`. */
  readonly revision: number;
  /** Calls `visit` for the objects whose centres lie in the 32 m cells that the rectangle touches. */
  eachIn(x0: number, z0: number, x1: number, z1: number, visit: (entry: MapEntry) => void): void;
  /** Takes one packet of the server's list; the first one starts the list anew. */
  onMapObjs(message: { from?: unknown; list?: unknown }): void;
  mapAdd(o: Readonly<PlacedObject>): void;
  mapDel(id: number): void;
  mapClear(): void;
  join(register: WorldRegister): void;
}

const MAPCELL = 32;
/** Objects whose centres lie this far outside can still reach in, m. */
export const REACH = 24;

/** Street furniture is marked as not for the map, yet the maps show it. */
const MAP_PROP_CATS = new Set([
  ...['Stadt', 'Verkehr', 'Camp', 'Tankstelle', 'Grünstreifen', 'Industrie', 'Deko', 'Militär'],
]);
/** Flat decals, pieces of interiors and mere light fittings among it. */
const MAP_PROP_SKIP = new RegExp(
  '^int_|^in_|blood|_oil|tape|hazard|bodybag|lids|parking|sleeping|puddle|manhole|arrow|curb|rug|wall_|_wall' +
    '|glow|candle|torch|heli_light|ind_tube',
);

export function createMapIndex(catalog: ReadonlyMap<string, CatalogEntry>): MapIndex {
  const mapObjs = new Map<number, MapEntry>();
  const mapCells = new Map<number, Set<MapEntry>>();
  const miniNpcs = new Map<number, MapNpc>();
  const registers: WorldRegister[] = [];
  let revision = 0;

  function mapAdd(o: Readonly<PlacedObject>) {
    if (!o) return;
    const { id, k, x, z } = o;
    remove(id);
    for (const register of registers) register.add?.(o);
    if (evOfKind(k) !== undefined) return;
    if (NPC_KINDS.get(k)?.dot) {
      miniNpcs.set(id, { x, z, k });
      return;
    }
    if (!isOnMap(k, catalog.get(k))) return;
    const entry: MapEntry = { id, k, x, z, r: o.r ?? 0, s: o.s || 1, ln: o.ln || 1, y: o.y ?? 0 };
    mapObjs.set(id, entry);
    const key = cellOf(entry);
    const cell = mapCells.get(key);
    if (cell) cell.add(entry);
    else mapCells.set(key, new Set([entry]));
    revision++;
  }

  function mapDel(id: number) {
    for (const register of registers) register.deleted?.(id);
    remove(id);
  }

  function remove(id: number) {
    for (const register of registers) register.remove?.(id);
    miniNpcs.delete(id);
    const entry = mapObjs.get(id);
    if (!entry) return;
    mapObjs.delete(id);
    const key = cellOf(entry);
    const cell = mapCells.get(key)!;
    cell.delete(entry);
    if (cell.size === 0) mapCells.delete(key);
    revision++;
  }

  function mapClear() {
    for (const register of registers) register.clear?.();
    miniNpcs.clear();
    mapObjs.clear();
    mapCells.clear();
    revision++;
  }

  return {
    mapObjs,
    miniNpcs,
    get revision() {
      return revision;
    },
    eachIn(x0, z0, x1, z1, visit) {
      for (let cx = Math.floor(x0 / MAPCELL); cx <= Math.floor(x1 / MAPCELL); cx++) {
        for (let cz = Math.floor(z0 / MAPCELL); cz <= Math.floor(z1 / MAPCELL); cz++) {
          mapCells.get(cellKey(cx, cz))?.forEach(visit);
        }
      }
    },
    onMapObjs({ from, list }) {
      if (from === 0) mapClear();
      if (!Array.isArray(list)) return;
      readObjects(list.filter(Array.isArray).map(fromRow)).forEach(mapAdd);
    },
    mapAdd,
    mapDel,
    mapClear,
    join(register) {
      registers.push(register);
    },
  };
}

function isOnMap(kind: string, entry: CatalogEntry | undefined): boolean {
  if (!entry) return true;
  if (entry.marker) return false;
  if (!entry.nomap) return true;
  if (isRoof(kind) && entry.foot) return true;
  return MAP_PROP_CATS.has(entry.cat) && !MAP_PROP_SKIP.test(kind);
}

export function isRoof(kind: string): boolean {
  return kind.startsWith('roof_') || kind.startsWith('pb_roof');
}

function fromRow([id, k, x, z, r, s, ln, y]: readonly unknown[]): Record<string, unknown> {
  return { id, k, x, z, r, s, ln, y };
}

function cellOf({ x, z }: MapEntry): number {
  return cellKey(Math.floor(x / MAPCELL), Math.floor(z / MAPCELL));
}

function cellKey(cx: number, cz: number): number {
  return cx * 65536 + cz;
}
