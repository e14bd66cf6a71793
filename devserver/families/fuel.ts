import type { PlacedObject } from '../../app/game/sim/types';
import { entryOf } from '../../app/game/sim/world';
import { createFuelSearch } from '../../app/game/stations/fuelTarget';
import type { OwnedStack } from '../belongings';
import { listOf, Nonsense } from '../checks';
import type { Family, Game, Player } from '../family';
import { ITEM_TYPES } from '../itemTypes';
import { inventoryFamily } from './inventory';
import { moneyFamily } from './money';
import { type Vehicle, vehiclesFamily } from './vehicles';

/** Dollars per litre. */
const PRICE = 1.85;
/** Litres a second into a can, and the time an empty tank takes, s. */
const CAN_FLOW = 0.8;
const TANK_TIME = 16;
/** Less than the pump shows, l: nobody pays for it. */
const NOTHING = 0.005;
/** Live readings a second. */
const READINGS = 5;
/** How far a canister reaches, m. */
const POUR_REACH = 3;

/** One filling: what is filled, how much has flowed and what it has cost. */
interface Filling {
  /** Cans to fill one after the other; none: the tank. */
  cans: OwnedStack['id'][];
  litres: number;
  dollars: number;
  told: number;
}

/** What is being filled: the litres it still takes, and how many flow in a second. */
interface Target {
  room: number;
  rate: number;
  fill(litres: number): void;
}

const CANISTERS = new Map(
  ITEM_TYPES.flatMap(({ code, tank, vehicle }): [string, number][] =>
    tank && !vehicle ? [[code, tank]] : [],
  ),
);

/** Pumps fill tanks and canisters, and canisters fill tanks. */
export function fuelFamily(game: Game): Family {
  const vehicles = game.use(vehiclesFamily);
  const inventory = game.use(inventoryFamily);
  const money = game.use(moneyFamily);
  const running = new Map<Player, Filling>();
  const findFuel = createFuelSearch((_, visit) => {
    for (const o of pumpsAndZones()) visit({ o });
  });
  let found: readonly PlacedObject[] = [];
  let foundIn: unknown;

  function pumpsAndZones(): readonly PlacedObject[] {
    if (foundIn !== game.city.objects) {
      foundIn = game.city.objects;
      found = game.city.objects.filter(({ k }) => k === 'gas_pump' || k.startsWith('fuel_zone'));
    }
    return found;
  }

  const tankOf = ({ row }: Vehicle) => entryOf(game.world.VEH, row.k)?.tank ?? 0;
  const cansOf = (player: Player) =>
    inventory
      .of(player)
      .list()
      .filter(({ key, slot }) => !slot && CANISTERS.has(key));

  function tell(player: Player, a: string, { litres, dollars }: Filling, why?: string): void {
    const vehicle = vehicles.of(player);
    const cans = cansOf(player).map(({ id, key: code, ml: f = 0 }) => ({
      id,
      code,
      f: Math.round(f * 100) / 100,
      cap: CANISTERS.get(code),
    }));
    const reading = { ppl: PRICE, c: dollars, l: litres, foot: !vehicle, cans };
    const tank = vehicle && { f: vehicle.fuel, cap: tankOf(vehicle) };
    player.send({ t: 'fuel', a, ...reading, ...tank, why });
  }

  function end(player: Player, why?: string): void {
    const filling = running.get(player);
    if (!filling) return;
    running.delete(player);
    if (filling.cans.length > 0) inventory.tell(player);
    tell(player, 'end', filling, why);
  }

  /** Lets fuel flow for a time in s; answers why it stops, or nothing while it goes on. */
  function flow(player: Player, filling: Filling, dt: number): string | undefined {
    if (!findFuel(player.move)) return 'Zu weit von der Zapfsäule';
    const isForCans = filling.cans.length > 0;
    const target = isForCans ? nextCan(player, filling.cans) : tank(player);
    if (!target) return isForCans ? 'Kanister voll' : 'Nicht am Steuer';
    if (target.room < NOTHING) return 'Tank voll';
    const litres = Math.min(target.rate * dt, target.room);
    // A started dollar is paid before its fuel flows, so that the pocket and the pump show the same.
    const due = Math.ceil((filling.litres + litres) * PRICE) - filling.dollars;
    if (due > 0 && !money.pay(player, -due)) return 'Kein Geld mehr';
    filling.dollars += due;
    filling.litres += litres;
    target.fill(litres);
    return undefined;
  }

  function tank(player: Player): Target | undefined {
    const vehicle = vehicles.of(player);
    if (!vehicle || vehicle.driver !== player || vehicle.fuel === undefined) return undefined;
    return {
      room: tankOf(vehicle) - vehicle.fuel,
      rate: tankOf(vehicle) / TANK_TIME,
      fill: (litres) => vehicles.refuel(vehicle, litres),
    };
  }

  function nextCan(player: Player, cans: readonly OwnedStack['id'][]): Target | undefined {
    const roomIn = ({ key, ml = 0 }: OwnedStack) => (CANISTERS.get(key) ?? 0) - ml;
    const can = cansOf(player).find((one) => cans.includes(one.id) && roomIn(one) >= NOTHING);
    return (
      can && {
        room: roomIn(can),
        rate: CAN_FLOW,
        fill: (litres) => inventory.of(player).setLevel(can.id, (can.ml ?? 0) + litres),
      }
    );
  }

  const nothing = (): Filling => ({ cans: [], litres: 0, dollars: 0, told: 0 });

  const wishes: Record<string, (player: Player, ids: unknown[]) => void> = {
    open: (player) => tell(player, 'info', nothing()),
    start(player, ids) {
      if (running.has(player)) return;
      const own = cansOf(player);
      const cans = ids.flatMap((id) => own.find((can) => String(can.id) === String(id))?.id ?? []);
      if (cans.length === 0 && (ids.length > 0 || !vehicles.of(player))) {
        player.send({ t: 'fuel', a: 'err', msg: 'Wähle einen Kanister' });
        return;
      }
      running.set(player, { ...nothing(), cans });
    },
    stop: (player) => end(player),
  };

  inventory.onUse((type) => CANISTERS.has(type.code), pour);

  function pour(player: Player, can: OwnedStack): void {
    player.send({ t: 'city', msg: pourInto(vehicles.near(player.move, POUR_REACH), player, can) });
  }

  /** From a canister into the nearest tank; answers what became of it. */
  function pourInto(near: readonly Vehicle[], player: Player, can: OwnedStack): string {
    const vehicle = near.find(({ fuel }) => fuel !== undefined);
    if (!vehicle) return 'There is no tank within reach';
    if (!can.ml) return 'The canister is empty';
    const litres = vehicles.refuel(vehicle, can.ml);
    if (litres <= 0) return 'The tank is full';
    inventory.of(player).setLevel(can.id, can.ml - litres);
    return `${litres.toFixed(1)} litres poured into the tank`;
  }

  return {
    messages: {
      fuel(player, message) {
        const a = String(message.a);
        if (!Object.hasOwn(wishes, a)) throw new Nonsense('fuel.a');
        const ids = a === 'start' ? listOf(message, 'ids', 96) : [];
        if (a !== 'stop' && !findFuel(player.move)) {
          player.send({ t: 'fuel', a: 'err', msg: 'Keine Zapfsäule in der Nähe' });
          return;
        }
        wishes[a](player, ids);
      },
    },
    onTick(dt) {
      for (const [player, filling] of running) {
        const why = flow(player, filling, dt);
        if (why) end(player, why);
        else if (Math.floor(game.now() * (READINGS / 1000)) !== filling.told) {
          filling.told = Math.floor(game.now() * (READINGS / 1000));
          tell(player, 'st', filling);
        }
      }
    },
    onLeave: (player) => void running.delete(player),
  };
}
