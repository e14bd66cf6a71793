import { CATALOG_BY_KIND } from '../../app/game/catalog/registry';
import { mulberry32 } from '../../app/game/sim/random';
import type { PlacedObject } from '../../app/game/sim/types';
import type { Message } from '../../app/game/wire';
import { listOf, Nonsense, numberIn, textOf } from '../checks';
import type { Game } from '../family';
import { type CityFamily, cityFamily } from './city';
import { Refusal } from './counters';

const MAX_NAME = 40;
const MAX_PARTS = 3000;
/** Parts that the builder sees before it places a tile. */
const PREVIEWED = 160;
const GROUND_EDGE = 8;
/** Objects of one kind for each 100 m². */
const MAX_DENSITY = 50;
const SIZES = new Set([32, 48, 64, 96, 128]);
const SPAWNS = /^v?spawn_/;
/** Of placed tiles the answer to a stroke of the builder speaks as of one object. */
export interface TileRecord {
  kind: string;
  x: number;
  z: number;
  rot: number;
  scale: number;
}

/** A template; its parts stand around its middle. */
interface Tile {
  code: string;
  name: string;
  w: number;
  d: number;
  parts: readonly Omit<PlacedObject, 'id'>[];
}

interface PlacedTile {
  tile: string;
  record: TileRecord;
  parts: readonly number[];
}

/** The templates of prefab tiles, and the placed ones, each with a number of its own among the objects. */
export function createTiles(game: Game, change: CityFamily['change']) {
  const city = game.use(cityFamily);
  const tiles = new Map<string, Tile>();
  const placed = new Map<number, PlacedTile>();
  let lastCode = 0;

  function expand(tile: Tile, pid: number, { x, z, rot, scale }: TileRecord): PlacedObject[] {
    const [c, s] = [Math.cos(rot) * scale, Math.sin(rot) * scale];
    return tile.parts.map((part) => ({
      ...part,
      id: city.nextId(),
      x: round(x + part.x * c + part.z * s),
      z: round(z - part.x * s + part.z * c),
      r: round(((part.r ?? 0) + rot) % (2 * Math.PI)),
      s: round((part.s ?? 1) * scale),
      y: round((part.y ?? 0) * scale),
      p: pid,
    }));
  }

  function place(record: TileRecord): number | undefined {
    const tile = tiles.get(record.kind.slice(3));
    if (!tile) return undefined;
    const pid = city.nextId();
    const objects = expand(tile, pid, record);
    change([], objects);
    placed.set(pid, { tile: tile.code, record, parts: objects.map(({ id }) => id) });
    return pid;
  }

  function remove(pid: number): PlacedTile | undefined {
    const tile = placed.get(pid);
    if (!tile) return undefined;
    placed.delete(pid);
    change([pid, ...tile.parts], []);
    return tile;
  }

  /** Keeps a template; the placed ones of the same name change with it. */
  function save(message: Message, template: Pick<Tile, 'w' | 'd' | 'parts'>): Tile {
    const name = textOf(message, 'name', MAX_NAME).trim();
    if (!name) throw new Refusal('Bitte erst einen Namen eingeben');
    if (template.parts.length === 0) throw new Refusal('In diesem Bereich steht nichts');
    if (template.parts.length > MAX_PARTS) throw new Refusal(`Zu viele Teile (höchstens ${MAX_PARTS})`);
    const same = [...tiles.values()].find((tile) => tile.name.toLowerCase() === name.toLowerCase());
    if (same && message.overwrite !== true) throw new Refusal('Ein Tile mit diesem Namen gibt es schon');
    const tile: Tile = { ...template, name, code: same?.code ?? `t${++lastCode}` };
    const own = [...placed].filter(([, { tile: code }]) => code === tile.code);
    const renewed = own.map(([pid, { record }]) => expand(tile, pid, record));
    // Refused when a part would become too large: then all stays as it was.
    if (own.length > 0)
      change(
        own.flatMap(([, { parts }]) => parts),
        renewed.flat(),
      );
    tiles.set(tile.code, tile);
    for (const [i, [pid, before]] of own.entries())
      placed.set(pid, { ...before, parts: renewed[i].map(({ id }) => id) });
    return tile;
  }

  return {
    place,
    remove,
    record: (pid: number) => placed.get(pid)?.record,

    list: () =>
      [...tiles.values()].map(({ code, name, w, d, parts }) => ({
        ...{ code, name, w, d, n: parts.length },
        prev: previewOf(parts).map(({ k, x, z, r = 0, s = 1, y = 0 }) => [k, x, z, r, s, y]),
      })),

    capture(message: Message): string {
      const edge = (field: string) => numberIn(message, field, -2000, 2000);
      const [x0, z0, x1, z1] = [edge('x0'), edge('z0'), edge('x1'), edge('z1')];
      if (!(x1 > x0 && z1 > z0)) throw new Nonsense('wb.x1');
      const isIn = ({ x, z }: PlacedObject) => x >= x0 && x < x1 && z >= z0 && z < z1;
      const inside = game.city.objects.filter((object) => isIn(object) && !SPAWNS.test(object.k));
      const replace = message.replace === true;
      /** A stroke of the road brush may have taken a part away. */
      const isInside = (id: number) => {
        const part = city.get(id);
        return !part || isIn(part);
      };
      /** What belongs to a placed tile that reaches beyond the rectangle stays as it is. */
      const whole = (pid: number) => placed.get(pid)?.parts.every(isInside) ?? true;
      const taken = inside.filter(({ p }) => !replace || !p || whole(Number(p)));
      const [cx, cz] = [(x0 + x1) / 2, (z0 + z1) / 2];
      const parts = taken.map(({ id, p, x, z, ...part }) => ({
        ...part,
        x: round(x - cx),
        z: round(z - cz),
      }));
      const tile = save(message, { w: x1 - x0, d: z1 - z0, parts });
      if (replace) {
        for (const pid of new Set(taken.flatMap(({ p }) => (p ? [Number(p)] : [])))) remove(pid);
        change(
          taken.flatMap(({ id, p }) => (p ? [] : [id])),
          [],
        );
        place({ kind: `pf_${tile.code}`, x: cx, z: cz, rot: 0, scale: 1 });
      }
      return `Tile gespeichert: ${tile.name} (${parts.length} Teile)`;
    },

    generate(message: Message): string {
      const size = numberIn(message, 'size', 1, 128);
      const ground = textOf(message, 'ground', 24);
      if (!SIZES.has(size) || !CATALOG_BY_KIND.has(ground)) throw new Nonsense('wb.ground');
      const random = mulberry32(message.seed === undefined ? Math.random() * 2 ** 32 : Number(message.seed));
      const parts: Omit<PlacedObject, 'id'>[] = [];
      for (let x = GROUND_EDGE / 2 - size / 2; x < size / 2; x += GROUND_EDGE)
        for (let z = GROUND_EDGE / 2 - size / 2; z < size / 2; z += GROUND_EDGE)
          parts.push({ k: ground, x, z });
      for (const layer of listOf(message, 'layers', 32) as Record<string, unknown>[]) {
        const kind = String(layer?.k);
        const [density, least, most] = [Number(layer?.d), Number(layer?.smin), Number(layer?.smax)];
        if (!CATALOG_BY_KIND.has(kind) || !(density > 0)) throw new Nonsense('wb.layers');
        if (density > MAX_DENSITY) throw new Refusal(`Höchstens ${MAX_DENSITY} Objekte je 100 m²`);
        if (!(least > 0 && most >= least && most <= 3)) throw new Nonsense('wb.layers');
        const count = Math.round((density * size * size) / 100);
        if (parts.length + count > MAX_PARTS) throw new Refusal(`Zu viele Teile (höchstens ${MAX_PARTS})`);
        for (let i = 0; i < count; i++) {
          const along = () => round((random() - 0.5) * (size - 1));
          const [x, z, r] = [along(), along(), round(random() * 2 * Math.PI)];
          parts.push({ k: kind, x, z, r, s: round(least + random() * (most - least)) });
        }
      }
      const tile = save(message, { w: size, d: size, parts });
      return `Tile erzeugt: ${tile.name} (${parts.length} Teile)`;
    },

    /** Deletes a template with every placed one. */
    forget(code: string): string {
      const tile = tiles.get(code);
      if (!tile) throw new Refusal('Dieses Tile gibt es nicht mehr');
      tiles.delete(code);
      for (const [pid, { tile: own }] of [...placed]) if (own === code) remove(pid);
      return `Tile gelöscht: ${tile.name}`;
    },
  };
}

/** The ground and whatever is large says most about a tile. */
function previewOf(parts: Tile['parts']): Tile['parts'] {
  if (parts.length <= PREVIEWED) return parts;
  const size = ({ k, s = 1 }: Tile['parts'][number]) => (CATALOG_BY_KIND.get(k)?.r ?? 1) * s;
  return parts.toSorted((a, b) => size(b) - size(a)).slice(0, PREVIEWED);
}

/** Kind, place and shape of an object, without its number: a part of a tile is like what it was captured from. */
export function likeness({ k, x, z, r = 0, s = 1, ln = 1, y = 0 }: PlacedObject): string {
  return [k, ...[x, z, r % (2 * Math.PI), s, ln, y].map(round)].join();
}

function round(value: number): number {
  return Math.round(value * 1000) / 1000;
}
