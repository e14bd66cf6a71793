import type { LootList } from '../../app/game/admin/lootLists';
import { lootReach, type Thing } from '../../app/game/items/reachRules';
import { colBlockedAt, floorUnder } from '../../app/game/sim/collision';
import type { PlacedObject, Point } from '../../app/game/sim/types';
import type { OwnedStack } from '../belongings';
import { Nonsense, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { REACH_GRACE } from '../gameRules';
import { LOOT_LISTS, rollList } from '../lootLists';
import { cityFamily } from './city';
import { inventoryFamily } from './inventory';

export interface LootFamily extends Family {
  /** The lists by their id; change one with `setList`. */
  readonly lists: ReadonlyMap<number, LootList>;
  /** Makes, replaces or (without a list) deletes one; its containers are filled anew. */
  setList(id: number, list?: LootList): void;
  /** Lays items down on the ground, in a bag. */
  lay(at: Point, items: readonly { code: string; qty: number }[]): void;
}

/** What lies somewhere, with everything that makes it this one piece. */
type Found = Pick<OwnedStack, 'key' | 'qty' | 'ml' | 'paint' | 'label'> & { n: number };

interface Box {
  found: readonly Found[];
  /** Players who look into it. */
  readonly watchers: Set<Player>;
}

interface Container extends Box {
  readonly list: number;
  /** When an emptied one fills again, ms. */
  refillAt: number;
}

interface Bag extends Box {
  readonly id: string;
  readonly place: Thing & { y: number };
}

/** Bags are laid down this far ahead, and what falls beside one goes into it, m. */
const AHEAD = 0.6;
const SAME_BAG = 1;

/** Containers with what their lists roll, and the bags that players leave behind. */
export function lootFamily(game: Game): LootFamily {
  const city = game.use(cityFamily);
  const inventory = game.use(inventoryFamily);
  const lists = new Map(LOOT_LISTS.map((list) => [list.id, list]));
  const containers = new Map<number, Container>();
  const bags = new Map<string, Bag>();
  let lastN = 0;
  let lastBag = 0;

  const isContainer = ({ k, l }: PlacedObject) => Boolean(l) || k.startsWith('loot_');

  const foundOf = (items: readonly { code: string; qty: number }[]): Found[] =>
    items.map(({ code, qty }) => ({ n: ++lastN, key: code, qty, paint: null, label: null }));

  function containerOf({ id, l }: PlacedObject): Container {
    const list = Number(l) || 0;
    const known = containers.get(id);
    if (known?.list === list && (known.found.length > 0 || game.now() < known.refillAt)) return known;
    const container = {
      list,
      found: foundOf(rollList(lists.get(list))),
      watchers: known?.watchers ?? new Set<Player>(),
      refillAt: 0,
    };
    if (container.found.length === 0) emptied(container);
    containers.set(id, container);
    return container;
  }

  function emptied(container: Container): void {
    const { respawn = 0, respawnMax = 0 } = lists.get(container.list) ?? {};
    const longer = Math.max(0, respawnMax - respawn) * Math.random();
    container.refillAt = game.now() + (respawn + longer) * 1000;
  }

  /** What a player asks for by its id, and where it stands. */
  function find(id: unknown): { box: Box; place: Thing } | undefined {
    if (typeof id === 'string') {
      const bag = bags.get(id);
      return bag && { box: bag, place: bag.place };
    }
    const object = typeof id === 'number' ? city.get(id) : undefined;
    return object && isContainer(object) ? { box: containerOf(object), place: object } : undefined;
  }

  function tell(id: unknown, { found, watchers }: Box): void {
    const items = found.map(({ key: code, qty, n }) => ({ code, qty, n }));
    for (const player of watchers) player.send({ t: 'loot', a: 'contents', id, items });
  }

  /** Moves what fits into the backpack; the rest stays. */
  function take(player: Player, id: unknown, box: Box, wanted: (found: Found) => boolean): void {
    if (!box.found.some(wanted)) {
      player.send({ t: 'loot', a: 'err', msg: 'It is no longer there' });
      return;
    }
    const own = inventory.of(player);
    const left = box.found.filter((found) => {
      const { n, key, qty, ...rest } = found;
      return !wanted(found) || !own.add(key, qty, rest);
    });
    if (left.some(wanted)) player.send({ t: 'loot', a: 'err', msg: 'No room in your backpack' });
    if (left.length === box.found.length) return;
    box.found = left;
    inventory.tell(player);
    tell(id, box);
    if (left.length > 0) return;
    if (typeof id === 'string') {
      bags.delete(id);
      game.broadcast({ t: 'drops', a: 'del', id });
    } else emptied(box as Container);
  }

  inventory.onDrop = (player, { key, qty, ml, paint, label }) =>
    put(layDown(player), [{ n: ++lastN, key, qty, ml, paint, label }]);

  /** Into the bag that lies there, or into a new one. */
  function put(place: Bag['place'], found: readonly Found[]): void {
    const near = [...bags.values()].find(
      (bag) =>
        Math.hypot(bag.place.x - place.x, bag.place.z - place.z) <= SAME_BAG && bag.place.y === place.y,
    );
    if (near) {
      near.found = [...near.found, ...found];
      tell(near.id, near);
      return;
    }
    const bag = { id: `d${++lastBag}`, place, found, watchers: new Set<Player>() };
    bags.set(bag.id, bag);
    game.broadcast({ t: 'drops', a: 'add', d: rowOf(bag) });
  }

  /** On the floor ahead, or under the feet when there is a wall. */
  function layDown({ move, aim }: Player): Bag['place'] {
    const ahead = { x: move.x + Math.sin(aim) * AHEAD, z: move.z + Math.cos(aim) * AHEAD };
    const free = !colBlockedAt(game.world, ahead.x, ahead.z, move.y);
    const { x, z } = free ? ahead : move;
    return { x, z, y: floorUnder(game.world, x, z, move.y) };
  }

  const rowOf = ({ id, place: { x, z, y } }: Bag) => ({ id, x, z, y });

  return {
    lists,
    lay({ x, z }, items) {
      if (items.length > 0) put({ x, z, y: floorUnder(game.world, x, z, 0) }, foundOf(items));
    },
    setList(id, list) {
      if (list) lists.set(id, list);
      else lists.delete(id);
      for (const [object, container] of containers) {
        if (container.list !== id) continue;
        container.found = [];
        container.refillAt = 0;
        const placed = city.get(object);
        if (placed && container.watchers.size > 0) tell(object, containerOf(placed));
      }
    },
    messages: {
      loot(player, message) {
        const { a, id } = message;
        if (a !== 'open' && a !== 'take' && a !== 'takeall') throw new Nonsense('loot.a');
        const n = a === 'take' ? wholeIn(message, 'n', 1, Number.MAX_SAFE_INTEGER) : 0;
        const there = find(id);
        if (!there || !lootReach(there.place, player.move, REACH_GRACE)) {
          player.send({ t: 'loot', a: 'err', msg: there ? 'Too far away' : 'There is nothing left' });
          return;
        }
        if (a === 'open') {
          for (const { watchers } of [...containers.values(), ...bags.values()]) watchers.delete(player);
          there.box.watchers.add(player);
          tell(id, { ...there.box, watchers: new Set([player]) });
        } else take(player, id, there.box, (found) => a === 'takeall' || found.n === n);
      },
    },
    onWelcome: (player) => player.send({ t: 'drops', a: 'list', list: [...bags.values()].map(rowOf) }),
    onLeave(player) {
      for (const { watchers } of [...containers.values(), ...bags.values()]) watchers.delete(player);
    },
  };
}
