/*
 * Keeps rooms of stacks under each player's name and moves stacks between them and the backpack.
 * Each tick works out who stands near enough to a shelf and records it in a set, and the message
 * handler turns away whoever is not in it. An admitted wish either does its work or throws a
 * Refusal, and in both cases the state of the shelf is sent afterwards. Rooms are held by name and
 * outlast a player's leaving, while admission ends with it.
 */
import { COLS, type Place, type Stack } from '../../app/game/items/backpackGrid';
import { lootReach } from '../../app/game/items/reachRules';
import type { PlacedObject } from '../../app/game/sim/types';
import type { Message } from '../../app/game/wire';
import { type Belongings, createBelongings } from '../belongings';
import { Nonsense, textOf, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { START_SHELF } from '../startItems';
import { Refusal } from './counters';
import { inventoryFamily } from './inventory';
import { moneyFamily } from './money';

/** The kind of the shelf, and how much farther than its reach one may stand while one sorts, m. */
const SHELF = 'bank_vault';
const LEEWAY = 1.2;
/** Cells of a room, and what each room costs. */
const CELLS = 500;
/**
 * The index is the number of rooms already owned: with one room the next costs 2500, with two
 * 5000, and with three there is no entry and so no further room.
 */
const PRICES = [0, 2500, 5000];
/**
 * Rounded up so that the grid holds at least CELLS cells; were COLS 12, 500 cells would need 42
 * rows.
 */
const ROWS = Math.ceil(CELLS / COLS);

/** Everybody's own shelf: rooms that one buys, and the way between them and the backpack. */
export interface VaultFamily extends Family {
  /** Puts a stack onto somebody's shelf, whether he is there or not; false: no room. */
  deliver(name: string, stack: Stack): boolean;
}

export function vaultFamily(game: Game): VaultFamily {
  const inventory = game.use(inventoryFamily);
  const money = game.use(moneyFamily);
  const vaults = new Map<string, Belongings[]>();
  const admitted = new Set<Player>();
  let shelves: readonly PlacedObject[] = [];
  // The object list that shelves was filtered from, kept only to notice when another list takes
  // its place.
  let shelvesOf: unknown;
  // Shared by the rooms of all players, so no two rooms give out the same id and an id alone is
  // enough to find a stack.
  let lastId = 0;

  const newRoom = () => createBelongings(() => ++lastId, ROWS);

  /** The rooms that a player owns. */
  function roomsOf({ name }: Pick<Player, 'name'>): Belongings[] {
    // The first call for a name creates one room with the starting stock. Later calls return the
    // same array, which buytab extends in place.
    const known = vaults.get(name);
    if (known) return known;
    const first = newRoom();
    inventory.fill(first, START_SHELF);
    vaults.set(name, [first]);
    return vaults.get(name)!;
  }

  // Lets the inventory look up a stack by id on the shelf as well; undefined when no room of this
  // player has it.
  inventory.onShelf = (player, id) =>
    roomsOf(player)
      .find((room) => room.get(id))
      ?.get(id);

  function tell(player: Player): void {
    const rooms = roomsOf(player);
    const items = rooms.flatMap((room, i) => {
      const { items } = room.told() as { items: object[] };
      // Tabs count from 1 on the wire, so the room at index 0 is tab 1; put turns the number back.
      return items.map((item) => ({ ...item, tab: i + 1 }));
    });
    const rest = { tabs: rooms.length, maxTabs: PRICES.length, prices: PRICES, slots: CELLS };
    player.send({ t: 'vault', a: 'state', ...rest, items });
  }

  /** A stack of the shelf, and its room. */
  function find(player: Player, { id }: Message) {
    const room = roomsOf(player).find((other) => other.get(id));
    const stack = room?.get(id);
    if (!room || !stack) throw new Refusal('This is no longer on your shelf');
    return { room, stack };
  }

  // These need not answer the client themselves: the handler below turns a Refusal into an error
  // message and sends the state after each of them. That is why open has nothing to do.
  const wishes: Record<string, (player: Player, message: Message) => void> = {
    open() {},
    put(player, message) {
      // Tab numbers are valid up to the greatest number of rooms, so a room not bought yet comes
      // out undefined and is refused below.
      const room = roomsOf(player)[wholeIn(message, 'tab', 1, PRICES.length) - 1];
      const own = inventory.of(player);
      const stack = own.get(message.id);
      if (!room || !stack || stack.slot) throw new Refusal('This is no longer in your backpack');
      // The stack is received at its new place before it leaves the old one, so a refusal loses
      // nothing.
      if (!room.receive(stack, placeIn(message))) throw new Refusal('No space in this room');
      own.remove(stack);
      inventory.tell(player);
    },
    take(player, message) {
      const { room, stack } = find(player, message);
      if (!inventory.of(player).receive(stack, placeIn(message)))
        throw new Refusal('No space in your backpack');
      room.remove(stack);
      inventory.tell(player);
    },
    move(player, message) {
      const { room, stack } = find(player, message);
      // Without a place in the message, the stack's present place is the target.
      if (!room.move(stack.id, placeIn(message) ?? stack, true)) throw new Refusal('It does not fit there');
    },
    split(player, message) {
      const { room, stack } = find(player, message);
      const qty = wholeIn(message, 'qty', 1, 1e6);
      if (!room.split(stack.id, qty, placeIn(message) ?? stack)) throw new Refusal('It does not fit there');
    },
    buytab(player) {
      const rooms = roomsOf(player);
      const price = PRICES[rooms.length];
      if (price === undefined) throw new Refusal('There are no more rooms');
      // Payment comes first, and the room is added only if it succeeded.
      if (!money.pay(player, -price)) throw new Refusal('You do not have enough cash');
      rooms.push(newRoom());
    },
  };

  return {
    deliver(name, stack) {
      // Stops at the first room that takes the stack, so it is never put into two. A name without
      // rooms gets its first one here.
      const delivered = roomsOf({ name }).some((room) => room.receive(stack));
      for (const player of game.players.values()) if (delivered && player.name === name) tell(player);
      return delivered;
    },
    messages: {
      vault(player, message) {
        const a = textOf(message, 'a', 16);
        // Only own keys count, so a name such as "constructor" is not found through the prototype.
        if (!Object.hasOwn(wishes, a)) throw new Nonsense('vault.a');
        const refuse = (msg: string) => player.send({ t: 'vault', a: 'err', msg });
        if (!admitted.has(player)) return refuse('Too far away');
        try {
          wishes[a](player, message);
        } catch (error) {
          // Other errors, such as Nonsense, are passed on to the caller and no state is sent.
          if (!(error instanceof Refusal)) throw error;
          refuse(error.message);
        }
        tell(player);
      },
    },
    onTick() {
      // Compares the list itself, not its contents: the filter runs again only when objects is a
      // different array.
      if (shelvesOf !== game.city.objects) {
        shelvesOf = game.city.objects;
        shelves = game.city.objects.filter(({ k }) => k === SHELF);
      }
      for (const player of game.players.values()) {
        const ok = shelves.some((shelf) => lootReach(shelf, player.move, LEEWAY));
        // The client hears about access only when it changes, not on each tick.
        if (ok === admitted.has(player)) continue;
        if (ok) admitted.add(player);
        else admitted.delete(player);
        player.send({ t: 'vault', a: 'access', ok });
      }
    },
    onLeave: (player) => void admitted.delete(player),
  };
}

/** Places on the wire count from 1. One below the last row is no nonsense: there the stack does not fit. */
function placeIn(message: Message): Place | undefined {
  // No column means that the sender names no place, and the caller decides. Column 1 and row 1
  // become 0 and 0.
  if (message.col === undefined) return undefined;
  return { col: wholeIn(message, 'col', 1, COLS) - 1, row: wholeIn(message, 'row', 1, 1000) - 1 };
}
