import { CATALOG_BY_KIND, setRunTimeEntries } from '../../app/game/catalog/registry';
import type { PropModel } from '../../app/game/models/types';
import { MAX_MI } from '../../app/game/paint/paintProtocol';
import { inHide } from '../../app/game/sim/bounds';
import { toNumber } from '../../app/game/sim/math';
import type { PlacedObject } from '../../app/game/sim/types';
import type { Message } from '../../app/game/wire';
import { propEntries } from '../../app/game/world/customProps';
import { isWithinLimits, MAX_FACTOR } from '../../app/game/world/objectLimits';
import { listOf, Nonsense, numberIn, textOf, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { safeZones } from '../zones';
import { createTiles, likeness } from './builderTiles';
import { cityFamily } from './city';
import { Refusal } from './counters';
import { modelsFamily } from './models';
import { paintFamily } from './paint';

/** Most pieces that one stroke of the road brush changes. */
const MAX_STROKE = 700;
const MAX_ID = Number.MAX_SAFE_INTEGER;
/** Pieces of safe zones. */
const ZONE_WALL = 'zone_wall';

/** What administrators change in the city from inside it: everybody sees it at once. */
export function builderFamily(game: Game): Family {
  const city = game.use(cityFamily);
  const paint = game.use(paintFamily);
  const models = game.use(modelsFamily);
  const tiles = createTiles(game, change);
  /** Objects that went, by what they were. */
  const gone = new Map<string, number>();
  /** When each administrator changed something last. */
  const changed = new WeakMap<Player, number>();

  /** Changes the city for everybody. What comes back to where it stood has its paint again, by undo or in a tile. */
  function change(remove: readonly number[], add: readonly PlacedObject[]): void {
    if (!add.every(isWithinLimits)) throw new Refusal('So groß kann nichts werden');
    for (const object of remove.flatMap((id) => city.get(id) ?? [])) gone.set(likeness(object), object.id);
    city.change(remove, add);
    for (const object of add) {
      const before = gone.get(likeness(object));
      if (before === undefined) continue;
      gone.delete(likeness(object));
      paint.inherit(before, object.id);
    }
  }

  function syncProps(): void {
    const props = models.saved('prop') as ReadonlyMap<string, PropModel>;
    setRunTimeEntries('mp', propEntries(props));
  }
  models.onChange = (kind, code) => {
    if (kind !== 'prop') return;
    if (!models.saved('prop').has(code)) {
      const standing = game.city.objects.filter(({ k }) => k === code).map(({ id }) => id);
      if (standing.length > 0) city.change(standing, []);
    }
    syncProps();
    city.setBodies(code, (models.saved('prop').get(code) as PropModel | undefined)?.col);
  };
  syncProps();
  for (const [code, model] of models.saved('prop')) city.setBodies(code, (model as PropModel).col);

  function place(player: Player, message: Message): void {
    const kind = textOf(message, 'kind', 24);
    const record = placeOf(message);
    if (kind.startsWith('pf_')) {
      const pf = { kind, ...record };
      const id = tiles.place(pf);
      if (id === undefined) throw new Refusal('Dieses Tile gibt es nicht mehr');
      player.send({ t: 'wb', a: 'placed', id, pf });
      return;
    }
    const object = objectOf(kind, record);
    if (game.terrain.isKind(kind)) object.h = numberIn(message, 'hgt', 0, 50);
    if (message.len !== undefined) object.ln = numberIn(message, 'len', 0.01, MAX_FACTOR);
    if (message.y) object.y = numberIn(message, 'y', 0, 200);
    if (message.loot) object.l = wholeIn(message, 'loot', 0, MAX_ID);
    change([], [object]);
    player.send({ t: 'wb', a: 'placed', id: object.id });
    if (kind === ZONE_WALL) tellZones(player);
  }

  function placeOf(message: Message) {
    const x = numberIn(message, 'x', -10_000, 10_000);
    const z = numberIn(message, 'z', -10_000, 10_000);
    const half = game.world.MAP_HALF;
    if (!inHide(x, z) && Math.max(Math.abs(x), Math.abs(z)) > half)
      throw new Refusal('Außerhalb der Karte kann nichts stehen');
    return {
      x,
      z,
      rot: numberIn(message, 'rot', -10, 10),
      scale: numberIn(message, 'scale', 1e-6, MAX_FACTOR),
    };
  }

  function objectOf(k: string, { x, z, rot, scale }: ReturnType<typeof placeOf>): PlacedObject {
    if (!CATALOG_BY_KIND.has(k)) throw new Refusal('Diese Objektart gibt es nicht mehr');
    return { id: city.nextId(), k, x, z, r: rot, s: scale };
  }

  function remove(player: Player, id: number): void {
    const object = city.get(id);
    const pid = object?.p ? Number(object.p) : id;
    const record = tiles.record(pid);
    if (record) {
      // A click on a part names the part; an undo names the tile itself.
      const parts = game.city.objects.filter(({ p }) => Number(p) === pid).length;
      if (pid !== id) player.send({ t: 'wb', a: 'pfdel', id, pid, pf: record, n: parts });
      tiles.remove(pid);
    } else if (object || game.terrain.has(id)) {
      change([id], []);
      if (object?.k === ZONE_WALL) tellZones(player);
    } else throw new Refusal('Das Objekt gibt es nicht mehr');
  }

  function tellZones(player: Player): void {
    const { closed, open } = safeZones(game.city.objects);
    player.send({ t: 'wb', a: 'zones', closed: closed.length, open });
  }

  function setRoad(player: Player, message: Message): void {
    const del = listOf(message, 'del', MAX_STROKE).map(Number);
    const add = listOf(message, 'add', MAX_STROKE).map((piece) => {
      if (typeof piece !== 'object' || !piece) throw new Nonsense('wb.add');
      const row = { ...piece, t: 'wb' } as Message;
      return objectOf(textOf(row, 'kind', 24), placeOf(row));
    });
    const replaced = del.flatMap((id) => city.get(id) ?? []);
    change(
      replaced.map(({ id }) => id),
      add,
    );
    const removed = replaced.map(({ k, x, z, r, s }) => ({ kind: k, x, z, rot: toNumber(r), scale: s ?? 1 }));
    player.send({ t: 'wb', a: 'roadset', added: add.map(({ id }) => id), removed });
  }

  /** Everybody who builds sees the new list, the one who asked also what became of it. */
  function tellTiles(player: Player, msg: string): void {
    const list = tiles.list();
    for (const other of game.players.values()) {
      if (other === player) other.send({ t: 'wb', a: 'pf_defs', list, msg });
      else if (other.admin) other.send({ t: 'wb', a: 'pf_defs', list });
    }
  }

  function checkPause(player: Player): void {
    const now = game.now();
    const last = changed.get(player) ?? Number.NEGATIVE_INFINITY;
    if (now - last < game.pause) throw new Refusal('Bitte nicht so schnell');
    changed.set(player, now);
  }

  const actions: Record<string, (player: Player, message: Message) => void> = {
    place,
    delete: (player, message) => remove(player, wholeIn(message, 'id', 1, MAX_ID)),
    assign(player, message) {
      const object = city.get(wholeIn(message, 'id', 1, MAX_ID));
      const l = wholeIn(message, 'loot', 0, MAX_ID);
      if (!object) throw new Refusal('Das Objekt gibt es nicht mehr');
      object.l = l;
      game.broadcast({ t: 'objloot', id: object.id, l });
      player.send({ t: 'wb', a: 'assigned', loot: l });
    },
    wipe_paint(player, message) {
      const mi = wholeIn(message, 'mi', -1, MAX_MI);
      const n = paint.clear(wholeIn(message, 'oid', 1, MAX_ID), mi);
      player.send({ t: 'wb', a: 'wiped', n, all: mi < 0 });
    },
    roadset: setRoad,
    pf_list: (player) => player.send({ t: 'wb', a: 'pf_defs', list: tiles.list() }),
    pf_capture: (player, message) => tellTiles(player, tiles.capture(message)),
    pf_gen: (player, message) => tellTiles(player, tiles.generate(message)),
    pf_remove: (player, message) => tellTiles(player, tiles.forget(textOf(message, 'code', 24))),
  };

  return {
    messages: {
      wb(player, message) {
        const action = Object.hasOwn(actions, String(message.a)) && actions[String(message.a)];
        if (!action) throw new Nonsense('wb.a');
        try {
          if (!player.admin) throw new Refusal('Dafür fehlt dir das Recht');
          if (message.a !== 'pf_list') checkPause(player);
          action(player, message);
        } catch (error) {
          if (!(error instanceof Refusal)) throw error;
          player.send({ t: 'wb', a: 'err', msg: error.message });
        }
      },
    },
  };
}
