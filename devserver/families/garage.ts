import { GARAGE_HALF } from '../../app/game/catalog/markers';
import { inPlacedBox } from '../../app/game/items/reachRules';
import { toNumber } from '../../app/game/sim/math';
import type { PlacedObject, Point } from '../../app/game/sim/types';
import { entryOf } from '../../app/game/sim/world';
import type { Message } from '../../app/game/wire';
import { wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { ITEM_TYPES } from '../itemTypes';
import { freeSpot } from '../places';
import { countersFamily, Refusal } from './counters';
import { inventoryFamily } from './inventory';
import { moneyFamily } from './money';
import { type Vehicle, vehiclesFamily } from './vehicles';

/** A workshop's zone lies no farther from its mechanic, m. */
const ZONE_NEAR = 20;
/** Dollars for each hit point, and for a job that is done at once. */
const REPAIR = 2;
const FEE = 60;
/** How long it takes to bring or store a vehicle, s. */
const WAIT = 45;

type Mode = 'store' | 'spawn';

/** The mechanic repairs, brings and stores the vehicles that players own. */
export function garageFamily(game: Game): Family {
  const counters = game.use(countersFamily);
  const vehicles = game.use(vehiclesFamily);
  const inventory = game.use(inventoryFamily);
  const money = game.use(moneyFamily);
  const jobs = new Map<Vehicle, { mode: Mode; doneAt: number }>();

  const itemOf = ({ row }: Vehicle) => ITEM_TYPES.find(({ vehicle }) => vehicle === row.k);
  const fullHp = ({ row }: Vehicle) => entryOf(game.world.VEH, row.k)?.hp ?? 0;
  const isWhole = (vehicle: Vehicle) => toNumber(vehicle.row.h) >= fullHp(vehicle);

  function zoneOf(station: PlacedObject): PlacedObject | undefined {
    return nearest(
      station,
      game.city.objects.filter(({ k }) => k === 'garage_zone'),
      ZONE_NEAR,
    );
  }

  function isHere(vehicle: Vehicle, station: PlacedObject): boolean {
    const zone = zoneOf(station);
    return zone !== undefined && inPlacedBox(zone, GARAGE_HALF, vehicle.row);
  }

  function costOf(vehicle: Vehicle): number {
    return Math.ceil((fullHp(vehicle) - toNumber(vehicle.row.h)) * REPAIR);
  }

  function dialog(player: Player, station: PlacedObject) {
    const list = vehicles.ownedBy(player.name).map((vehicle) => {
      const { row, driver } = vehicle;
      const job = jobs.get(vehicle);
      return {
        id: row.id,
        name: entryOf(game.world.VEH, row.k)?.name ?? row.k,
        mounted: driver === player,
        here: isHere(vehicle, station),
        dist: Math.round(Math.hypot(row.x - player.move.x, row.z - player.move.z)),
        hp: row.h,
        max: fullHp(vehicle),
        cost: costOf(vehicle),
        stow: itemOf(vehicle) !== undefined && isWhole(vehicle),
        wait: WAIT,
        fee: FEE,
        job: job && { mode: job.mode, left: Math.max(0, Math.ceil((job.doneAt - game.now()) / 1000)) },
      };
    });
    return { money: money.of(player.name).cash, garage: zoneOf(station) !== undefined, list };
  }

  /** Stands the vehicle in the workshop, or makes an item of it; answers what became of it. */
  function finish(player: Player, vehicle: Vehicle, mode: Mode, station: PlacedObject): string | undefined {
    if (mode === 'store') {
      const type = itemOf(vehicle);
      const kept = vehicle.fuel === undefined ? {} : { ml: vehicle.fuel };
      if (!type || !inventory.of(player).add(type.code, 1, kept)) return undefined;
      vehicles.remove(vehicle);
      inventory.tell(player);
      return 'Dein Fahrzeug liegt jetzt in deinem Inventar.';
    }
    const zone = zoneOf(station);
    if (!zone) return undefined;
    vehicles.park(vehicle, parkingSpot(zone));
    return 'Dein Fahrzeug steht in der Garage.';
  }

  /** A free place in the zone, else beside it. */
  function parkingSpot(zone: PlacedObject): Point & { yaw: number } {
    const yaw = toNumber(zone.r);
    const taken = (p: Point) => game.world.vehData.some((row) => Math.hypot(row.x - p.x, row.z - p.z) < 1.6);
    for (const side of [0, 2, -2]) {
      const p = { x: zone.x + side * Math.cos(yaw), z: zone.z - side * Math.sin(yaw) };
      if (!taken(p)) return { ...p, yaw };
    }
    return { ...freeSpot(game, zone, { from: 4, heading: yaw, radius: 1.5 }), yaw };
  }

  /** What a wish has done, in words. */
  type Wish = (player: Player, vehicle: Vehicle, station: PlacedObject, rush: boolean) => string;

  const wishes: Record<string, Wish> = {
    repair(player, vehicle, station) {
      if (!isHere(vehicle, station)) throw new Refusal('Das Fahrzeug steht nicht in der Garage.');
      if (isWhole(vehicle)) throw new Refusal('Das Fahrzeug ist schon ganz.');
      if (!money.pay(player, -costOf(vehicle))) throw new Refusal('Du hast nicht genug Geld.');
      vehicles.repair(vehicle);
      return 'Repariert. Fährt wie neu.';
    },
    store: (player, vehicle, station, rush) => start(player, vehicle, 'store', station, rush),
    spawn: (player, vehicle, station, rush) => start(player, vehicle, 'spawn', station, rush),
    collect(player, vehicle, station) {
      const job = jobs.get(vehicle);
      if (!job || job.doneAt > game.now()) throw new Refusal('Das dauert noch.');
      return complete(player, vehicle, job.mode, station);
    },
  };

  function start(player: Player, vehicle: Vehicle, mode: Mode, station: PlacedObject, rush: boolean): string {
    const here = isHere(vehicle, station);
    if (mode === 'spawn' && here) throw new Refusal('Das Fahrzeug steht schon hier.');
    if (mode === 'store' && !isWhole(vehicle)) throw new Refusal('Erst reparieren, dann einlagern.');
    if (here) return complete(player, vehicle, mode, station);
    if (rush) {
      if (money.of(player.name).cash < FEE) throw new Refusal('Du hast nicht genug Geld.');
      const done = complete(player, vehicle, mode, station);
      money.pay(player, -FEE);
      return done;
    }
    if (jobs.has(vehicle)) throw new Refusal('Daran arbeite ich schon.');
    jobs.set(vehicle, { mode, doneAt: game.now() + WAIT * 1000 });
    return 'Ich kümmere mich darum.';
  }

  function complete(player: Player, vehicle: Vehicle, mode: Mode, station: PlacedObject): string {
    if (vehicle.driver) throw new Refusal('Da sitzt jemand darauf.');
    const done = finish(player, vehicle, mode, station);
    if (!done) throw new Refusal('Dafür ist kein Platz.');
    jobs.delete(vehicle);
    return done;
  }

  function hear(a: string) {
    return (player: Player, message: Message, station: PlacedObject) => {
      const vid = wholeIn(message, 'vid', 1, Number.MAX_SAFE_INTEGER);
      const vehicle = vehicles.ownedBy(player.name).find(({ row }) => row.id === vid);
      if (!vehicle) throw new Refusal('Das ist nicht dein Fahrzeug.');
      counters.ok(player, wishes[a](player, vehicle, station, message.rush === 1));
      counters.tell(player, station);
    };
  }

  counters.serve('garage', {
    dialog,
    wishes: Object.fromEntries(Object.keys(wishes).map((a) => [a, hear(a)])),
  });

  return {
    /** Everybody has left a motorbike in some workshop, not quite as good as new. */
    onJoin(player) {
      const zone = player.isNew && game.city.objects.find(({ k }) => k === 'garage_zone');
      if (!zone) return;
      const bike = vehicles.add('bike', parkingSpot(zone), player.name);
      bike.row.h = 65;
    },
  };
}

function nearest(p: Point, objects: readonly PlacedObject[], within: number): PlacedObject | undefined {
  const distance = (o: Point) => Math.hypot(o.x - p.x, o.z - p.z);
  return objects.filter((o) => distance(o) <= within).sort((a, b) => distance(a) - distance(b))[0];
}
