/*
 * Runs pizza deliveries through two counters that share two maps keyed by player name: the rack of
 * places and the one delivery under way. Taking an order starts the clock; opening the right door
 * on foot pays and ends it. Meanwhile the order stays in its place of the rack, which is emptied
 * by a delivery or by the tick that finds the pizza cold, but not by cancelling. Since names and
 * not connections are the keys, a delivery runs on while its player is away and is told to him
 * again on his return.
 */
import type { PlacedObject, Point } from '../../app/game/sim/types';
import { wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { countersFamily, Refusal } from './counters';
import { moneyFamily } from './money';

const PLACES = 5;
/** Seconds until the next pizza, share of the pay for being fast, and when a pizza is cold in best times. */
const TERMS = { refill: 300, tip: 0.1, limit: 3 };
const DIRECTIONS = ['North', 'Northeast', 'East', 'Southeast', 'South', 'Southwest', 'West', 'Northwest'];

/** Doors as near to each other as this are one address, for the client too, m. */
const SAME_DOOR = 0.75;
const isAt = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.z - b.z) < SAME_DOOR;

interface Order {
  address: PlacedObject;
  dir: string;
  /** m */
  dist: number;
  /** Dollars. */
  pay: number;
  /** Best time, s. */
  par: number;
}

/** A place of a player's rack: an order, or the time at which the next one is there. */
type Place = Order | { fullAt: number };

interface Delivery {
  order: Order;
  place: number;
  since: number;
}

/** The pizzeria: a rack of orders for every player, and one delivery at a time. */
export function pizzaFamily(game: Game): Family {
  const counters = game.use(countersFamily);
  const money = game.use(moneyFamily);
  const racks = new Map<string, Place[]>();
  const deliveries = new Map<string, Delivery>();

  const secondsOf = ({ since }: Delivery) => (game.now() - since) / 1000;

  // Picks a random door that no order in `taken` has. With no door free the index finds nothing,
  // and the place waits another refill time instead.
  function newOrder(counter: Point, taken: readonly Place[]): Place {
    const isFree = (address: PlacedObject) =>
      taken.every((place) => !('address' in place) || place.address !== address);
    const free = game.city.objects.filter((object) => object.k === 'pizza_drop' && isFree(object));
    const address = free[Math.floor(Math.random() * free.length)];
    if (!address) return { fullAt: game.now() + TERMS.refill * 1000 };
    // North is towards smaller z, so this difference is positive for a door in the north.
    const [east, north] = [address.x - counter.x, counter.z - address.z];
    const dist = Math.round(Math.hypot(east, north));
    // 100 m east and 100 m south make an angle of 3π/4, so 3, Southeast. Due west is -2, which the
    // 8 added below turns into 6, West.
    const eighth = Math.round(Math.atan2(east, north) / (Math.PI / 4));
    // Those 141 m pay $43 with a best time of 55 s, and the pizza is cold after 165 s.
    return {
      address,
      dir: DIRECTIONS[(eighth + 8) % 8],
      dist,
      pay: 15 + Math.round(dist / 5),
      par: 20 + Math.round(dist / 4),
    };
  }

  /** The rack as it is now: where the time has come, there is a new pizza. */
  function rackOf({ name }: Player, counter: Point): Place[] {
    const rack = racks.get(name) ?? Array.from({ length: PLACES }, () => ({ fullAt: 0 }));
    racks.set(name, rack);
    // A new order is in the rack before the next place is filled, so no two places get the same
    // door.
    for (const [i, place] of rack.entries()) {
      if ('fullAt' in place && place.fullAt <= game.now()) rack[i] = newOrder(counter, rack);
    }
    return rack;
  }

  function tellJob(player: Player, delivery: Delivery): void {
    const { address, pay, par } = delivery.order;
    const left = par * TERMS.limit - secondsOf(delivery);
    player.send({ t: 'pizza', a: 'job', x: address.x, z: address.z, pay, par, left });
  }

  function end(name: string, { place }: Delivery): void {
    deliveries.delete(name);
    const rack = racks.get(name);
    if (rack) rack[place] = { fullAt: game.now() + TERMS.refill * 1000 };
  }

  counters.serve('pizza', {
    dialog(player, counter) {
      const active = deliveries.get(player.name)?.place;
      const slots = rackOf(player, counter).map((place, i) => {
        if ('fullAt' in place) return { i, state: 'cooling', left: (place.fullAt - game.now()) / 1000 };
        const { address, ...order } = place;
        return { i, state: i === active ? 'active' : 'ready', ...order, x: address.x, z: address.z };
      });
      return { slots, active, ...TERMS, cx: counter.x, cz: counter.z };
    },
    wishes: {
      pz_take(player, message, counter) {
        const place = wholeIn(message, 'slot', 0, PLACES - 1);
        // Reading the rack fills places whose time has come, so a slot last shown as cooling may
        // be ready by now.
        const order = rackOf(player, counter)[place];
        if (deliveries.has(player.name)) throw new Refusal('Finish your delivery first');
        if ('fullAt' in order) throw new Refusal('This pizza is not ready yet');
        const delivery = { order, place, since: game.now() };
        deliveries.set(player.name, delivery);
        counters.tell(player, counter);
        tellJob(player, delivery);
      },
      pz_cancel(player, _, counter) {
        // The order is still in the rack and can be taken again, with a new clock.
        if (!deliveries.delete(player.name)) throw new Refusal('You carry no pizza');
        player.send({ t: 'pizza', a: 'end' });
        counters.tell(player, counter);
      },
    },
  });

  counters.serve('pizza_drop', {
    dialog(player, door) {
      const delivery = deliveries.get(player.name);
      if (!delivery || !isAt(delivery.order.address, door)) {
        counters.err(player, 'Nobody here has ordered a pizza');
      } else if (player.move.vh) {
        counters.err(player, 'Get off first');
      } else {
        const { pay, par } = delivery.order;
        // A pay of $43 becomes 47 with the tenth on top, so the tip is $4.
        const tip = secondsOf(delivery) <= par ? Math.round(pay * (1 + TERMS.tip)) - pay : 0;
        // Ended before the money is paid, so that the same delivery cannot be paid twice.
        end(player.name, delivery);
        money.pay(player, pay + tip);
        const thanks = tip ? `, and $${tip} for being so fast` : '';
        player.send({ t: 'pizza', a: 'end', msg: `Delivered: $${pay}${thanks}` });
      }
      return undefined;
    },
  });

  return {
    onWelcome(player) {
      const delivery = deliveries.get(player.name);
      if (delivery) tellJob(player, delivery);
    },
    onTick() {
      // `end` deletes the entry being visited, which a Map allows during the loop.
      for (const [name, delivery] of deliveries) {
        if (secondsOf(delivery) < delivery.order.par * TERMS.limit) continue;
        end(name, delivery);
        const player = [...game.players.values()].find((other) => other.name === name);
        player?.send({ t: 'pizza', a: 'end', msg: 'The pizza is cold. Nobody pays for it' });
      }
    },
  };
}
