import { evOfKind } from '../../app/game/catalog/events';
import { colAdd, colRemove } from '../../app/game/sim/collision';
import { toNumber } from '../../app/game/sim/math';
import type { BodyDefinition, PlacedObject } from '../../app/game/sim/types';
import { type TerrainPiece, terrainDesc } from '../../app/game/world/terrain';
import { listOf, Nonsense, wholeIn } from '../checks';
import type { Family, Game } from '../family';
import { eventsFamily } from './events';

/** Edge of a chunk, m. */
const CHUNK = 32;
/** Chunks in one request, and rows in one packet of the map index. */
const MAX_CHUNKS = 1024;
const MAP_PACKET = 2000;
/** Chunk numbers beyond this lie outside every map and room. */
const FAR = 64;

export interface CityFamily extends Family {
  get(id: number): PlacedObject | undefined;
  /** A free object id. */
  nextId(): number;
  /** Places objects and terrain pieces for everybody, after removing others. */
  change(remove: readonly number[], add: readonly PlacedObject[]): void;
  /** Gives a kind other solid bodies, or none. */
  setBodies(kind: string, bodies?: readonly BodyDefinition[]): void;
}

/** The placed objects, by chunk and for the map, and the terrain. */
export function cityFamily(game: Game): CityFamily {
  const { city, terrain, world } = game;
  const events = game.use(eventsFamily);
  const objects = new Map<number, PlacedObject>();
  const chunks = new Map<string, Set<PlacedObject>>();
  let lastId = Math.max(0, ...terrain.objs.keys());

  function file(object: PlacedObject): void {
    lastId = Math.max(lastId, object.id);
    objects.set(object.id, object);
    const key = chunkKey(object);
    if (!chunks.has(key)) chunks.set(key, new Set());
    chunks.get(key)!.add(object);
    const event = evOfKind(object.k);
    if (!event || events.active.has(event)) colAdd(world, object);
  }

  function unfile(id: number): void {
    const object = objects.get(id);
    if (!object) return;
    objects.delete(id);
    chunks.get(chunkKey(object))?.delete(object);
    colRemove(world, id);
  }

  for (const object of city.objects) file(object);

  return {
    get: (id) => objects.get(id),
    nextId: () => ++lastId,

    change(remove, add) {
      for (const id of remove) if (!terrain.remove(id)) unfile(id);
      for (const object of add) {
        if (terrain.isKind(object.k)) terrain.add(terrainDesc(object));
        else file(object);
      }
      city.objects = [...objects.values()];
      const [id] = remove;
      const [o] = add;
      if (remove.length === 1 && !o) game.broadcast({ t: 'objdel', id });
      else if (remove.length === 0 && add.length === 1) game.broadcast({ t: 'objadd', o });
      else game.broadcast({ t: 'objbatch', del: remove, add });
    },

    setBodies(kind, bodies) {
      const standing = [...objects.values()].filter(({ k }) => k === kind);
      for (const { id } of standing) colRemove(world, id);
      if (bodies?.length) city.colliders[kind] = [...bodies];
      else delete city.colliders[kind];
      for (const object of standing) colAdd(world, object);
    },

    messages: {
      objs(player, message) {
        const q = wholeIn(message, 'q', 1, Number.MAX_SAFE_INTEGER);
        if (message.cs !== CHUNK) throw new Nonsense('objs.cs');
        const sent: PlacedObject[] = [];
        for (const pair of listOf(message, 'c', MAX_CHUNKS)) {
          const [cx, cz] = readChunk(pair);
          const list = [...(chunks.get(`${cx},${cz}`) ?? [])];
          player.send({ t: 'objs', cx, cz, list });
          sent.push(...list);
        }
        for (const family of game.families()) family.onObjects?.(player, sent);
        player.send({ t: 'objs_done', q });
      },

      mapall(player) {
        const all = [...objects.values(), ...[...terrain.objs.values()].map(mapRowOf)];
        for (let from = 0; from === 0 || from < all.length; from += MAP_PACKET) {
          const list = all
            .slice(from, from + MAP_PACKET)
            .map(({ id, k, x, z, r = 0, s = 1, ln = 1, y = 0 }) => [id, k, x, z, r, s, ln, y]);
          player.send({ t: 'mapobjs', from, list });
        }
      },
    },

    onWelcome(player) {
      const list = [...terrain.objs.values()].map(({ id, kind, x, z, rot, s, H }) => [
        id,
        kind,
        x,
        z,
        rot,
        s,
        H,
      ]);
      player.send({ t: 'terr', defs: Object.fromEntries(terrain.DEFS), list });
    },
  };
}

function mapRowOf({ id, kind, x, z, rot, s }: TerrainPiece): PlacedObject {
  return { id, k: kind, x, z, r: rot, s };
}

function chunkKey({ x, z }: PlacedObject): string {
  return `${Math.floor(toNumber(x) / CHUNK)},${Math.floor(toNumber(z) / CHUNK)}`;
}

function readChunk(pair: unknown): [number, number] {
  if (!Array.isArray(pair) || pair.length !== 2) throw new Nonsense('objs.c');
  for (const n of pair) if (!Number.isInteger(n) || Math.abs(n) > FAR) throw new Nonsense('objs.c');
  return pair as [number, number];
}
