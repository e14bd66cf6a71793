import { floorAt } from '../../app/game/sim/collision';
import { toNumber } from '../../app/game/sim/math';
import type { Point, VehicleRow, VehicleState } from '../../app/game/sim/types';
import { VEH_SEATS } from '../../app/game/sim/vehicle';
import { entryOf } from '../../app/game/sim/world';
import { wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { besideVehicle, freeSpot, startMarker } from '../places';
import { AT_START, CRASH, IDLE_TIME, VEHICLES } from '../vehicleValues';
import { sees } from '../view';
import { cityFamily } from './city';

type Place = Point & { yaw: number };

export interface Vehicle {
  readonly row: VehicleRow;
  /** Height above the terrain, m. */
  y: number;
  /** Litres; undefined: no tank. */
  fuel: number | undefined;
  driver: Player | undefined;
  passenger: Player | undefined;
  /** Name of the owner; undefined: anyone may ride. */
  readonly owner: string | undefined;
  /** Where a public vehicle returns to. */
  readonly home: Place;
  /** When it was last ridden, ms. */
  usedAt: number;
}

export interface VehiclesFamily extends Family {
  /** The vehicle a player drives or rides along in. */
  of(player: Player): Vehicle | undefined;
  /** Lets a player off wherever he is. */
  letOff(player: Player): void;
  add(kind: string, place: Place, owner?: string): Vehicle;
  remove(vehicle: Vehicle): void;
  ownedBy(name: string): Vehicle[];
  /** Vehicles within a distance in m, the nearest first. */
  near(p: Readonly<Point>, distance: number): Vehicle[];
  /** Takes a vehicle that nobody rides to another place. */
  park(vehicle: Vehicle, place: Place): void;
  /** Fills the tank as far as it goes; returns the litres it took. */
  refuel(vehicle: Vehicle, litres: number): number;
  /** Brings back a share of the condition, all of it unless told otherwise. */
  repair(vehicle: Vehicle, share?: number): void;
}

/** Marker kinds at which public vehicles stand begin like this; the rest names the vehicle. */
const MARKER = 'vspawn_';
/** How high over what lies below one may still get in and out of a helicopter, m. */
const STEP_OUT = 0.3;

/** Vehicles of the city: who rides them, their lights, tanks and damage. */
export function vehiclesFamily(game: Game): VehiclesFamily {
  const { world } = game;
  const all = new Map<number, Vehicle>();
  const atMarkers = new Map<number, Vehicle>();
  const speeds = new WeakMap<Player, number>();
  let markersOf: unknown;
  let lastId = 0;

  const entry = ({ row }: Vehicle) => entryOf(world.VEH, row.k) ?? VEHICLES.bike;
  const of = (player: Player) => [...all.values()].find((v) => v.driver === player || v.passenger === player);

  function add(k: string, place: Place, owner?: string): Vehicle {
    const row: VehicleRow = { id: ++lastId, k, ...place };
    const rest = { fuel: undefined, driver: undefined, passenger: undefined };
    const vehicle: Vehicle = { row, y: 0, ...rest, owner, home: place, usedAt: game.now() };
    all.set(row.id, vehicle);
    renew(vehicle);
    listRows();
    return vehicle;
  }

  function remove(vehicle: Vehicle): void {
    if (vehicle.driver) getOff(vehicle.driver, vehicle);
    all.delete(vehicle.row.id);
    listRows();
  }

  /** Parked vehicles block the players' steps. */
  function listRows(): void {
    world.vehData = [...all.values()].map(({ row }) => row);
  }

  function renew(vehicle: Vehicle): void {
    vehicle.fuel = entry(vehicle).tank;
    vehicle.row.h = entry(vehicle).hp;
    vehicle.row.l = false;
  }

  function getOn(player: Player, vehicle: Vehicle): void {
    const { row, driver, owner, fuel } = vehicle;
    const { move } = player;
    const reach = entry(vehicle).mountR ?? 3.2;
    if (move.vh || move.mq || Math.hypot(move.x - row.x, move.z - row.z) > reach) return;
    if (toNumber(row.h, 1) <= 0 || (owner !== undefined && owner !== player.name)) return;
    if (!driver) {
      vehicle.driver = player;
      row.d = player.id;
      sit(player, vehicle, { kind: row.k, v: 0, sl: 0, yaw: row.yaw, yr: 0, cv: 0, fuel, hp: row.h });
    } else if (!vehicle.passenger && (VEH_SEATS.get(row.k) ?? 1) > 1 && driver.move.y <= STEP_OUT) {
      vehicle.passenger = player;
      row.ps = player.id;
      sit(player, vehicle, { kind: row.k, v: 0, yaw: row.yaw, pass: true, dr: driver.id });
    }
  }

  function sit({ move }: Player, { row: { x, z }, y }: Vehicle, vh: VehicleState): void {
    Object.assign(move, { x, z, y, vy: 0, cr: false, vh });
  }

  function getOff(player: Player, vehicle: Vehicle): void {
    const drives = vehicle.driver === player;
    follow(vehicle);
    const place = besideVehicle(world, vehicle.row, drives ? 1 : -1, vehicle.y);
    Object.assign(player.move, place, { vy: 0, vh: null });
    speeds.delete(player);
    vehicle.usedAt = game.now();
    if (!drives) {
      vehicle.passenger = vehicle.row.ps = undefined;
      return;
    }
    vehicle.driver = vehicle.row.d = undefined;
    // Nobody rides along without a pilot, and no empty helicopter stays in the air or on a roof.
    if (vehicle.passenger) getOff(vehicle.passenger, vehicle);
    if (entry(vehicle).air && vehicle.y > STEP_OUT) goHome(vehicle);
  }

  /** Takes over what the driver's steps did to the vehicle, and takes the passenger along. */
  function follow(vehicle: Vehicle): void {
    const { row, driver, passenger } = vehicle;
    const vh = driver?.move.vh;
    if (!driver || !vh) return;
    const { x, z, y } = driver.move;
    Object.assign(row, { x, z, yaw: vh.yaw });
    vehicle.y = y;
    vehicle.fuel = vh.fuel ?? undefined;
    if (!passenger?.move.vh) return;
    Object.assign(passenger.move, { x, z, y });
    passenger.move.vh.yaw = vh.yaw;
  }

  /** A wall takes more speed in one step than any brake, and the vehicle pays for it. */
  function crash(driver: Player, { row }: Vehicle): void {
    const vh = driver.move.vh;
    if (!vh) return;
    const speed = Math.hypot(vh.v, vh.sl ?? 0);
    const lost = (speeds.get(driver) ?? speed) - speed;
    speeds.set(driver, speed);
    if (lost <= CRASH.speed || vh.hp == null) return;
    vh.hp = Math.max(0, Math.round((vh.hp - (lost - CRASH.speed) * CRASH.damage) * 10) / 10);
    row.h = vh.hp;
  }

  function goHome(vehicle: Vehicle): void {
    Object.assign(vehicle.row, vehicle.home);
    vehicle.y = 0;
    renew(vehicle);
  }

  function isForgotten({ driver, owner, usedAt, row, home }: Vehicle): boolean {
    if (driver || owner !== undefined || game.now() - usedAt < IDLE_TIME * 1000) return false;
    return row.x !== home.x || row.z !== home.z;
  }

  /** Each marker has its vehicle; one that is taken away takes it along. */
  function followMarkers(): void {
    if (markersOf === game.city.objects) return;
    markersOf = game.city.objects;
    const left = new Set(atMarkers.keys());
    for (const { id, k, x, z, r } of game.city.objects) {
      const kind = k.startsWith(MARKER) ? k.slice(MARKER.length) : '';
      if (left.delete(id) || !entryOf(VEHICLES, kind)) continue;
      atMarkers.set(id, add(kind, { x: toNumber(x), z: toNumber(z), yaw: toNumber(r) }));
    }
    for (const id of left) {
      remove(atMarkers.get(id)!);
      atMarkers.delete(id);
    }
  }

  world.VEH = VEHICLES;
  game.use(cityFamily);
  followMarkers();
  for (const { kind, ...wanted } of AT_START) {
    const start = startMarker(game, false);
    const spot = freeSpot(game, start, wanted);
    // The nose towards whoever comes from the start.
    add(kind, { ...spot, yaw: Math.atan2(start.x - spot.x, start.z - spot.z) });
  }

  return {
    of,
    letOff(player) {
      const vehicle = of(player);
      if (vehicle) getOff(player, vehicle);
    },
    add,
    remove,
    ownedBy: (name) => [...all.values()].filter(({ owner }) => owner === name),
    near(p, distance) {
      const from = ({ row }: Vehicle) => Math.hypot(row.x - p.x, row.z - p.z);
      return [...all.values()].filter((v) => from(v) <= distance).sort((a, b) => from(a) - from(b));
    },
    park(vehicle, place) {
      Object.assign(vehicle.row, place);
      vehicle.y = 0;
    },
    refuel(vehicle, litres) {
      follow(vehicle);
      if (vehicle.fuel === undefined) return 0;
      const before = vehicle.fuel;
      vehicle.fuel = Math.max(before, Math.min(entry(vehicle).tank ?? 0, before + litres));
      if (vehicle.driver?.move.vh) vehicle.driver.move.vh.fuel = vehicle.fuel;
      return vehicle.fuel - before;
    },
    repair(vehicle, share = 1) {
      const { hp = 0 } = entry(vehicle);
      vehicle.row.h = Math.min(hp, toNumber(vehicle.row.h) + hp * share);
      if (vehicle.driver?.move.vh) vehicle.driver.move.vh.hp = vehicle.row.h;
    },

    messages: {
      veh(player, message) {
        const own = of(player);
        if (message.a === 'light' && own) {
          own.row.l = !own.row.l;
        } else if (message.a === 'dismount' && own) {
          const flying = entry(own).air && player.move.y > floorAt(world, player.move) + STEP_OUT;
          if (flying) player.send({ t: 'city', msg: 'Land first' });
          else getOff(player, own);
        } else if (message.a === 'mount' && !own) {
          const vehicle = all.get(wholeIn(message, 'id', 1, Number.MAX_SAFE_INTEGER));
          if (vehicle) getOn(player, vehicle);
        }
      },
    },

    onCommand(player) {
      const vehicle = player.move.vh && of(player);
      if (vehicle?.driver === player) crash(player, vehicle);
    },

    onLeave(player) {
      const vehicle = of(player);
      if (vehicle) getOff(player, vehicle);
    },

    onTick() {
      followMarkers();
      for (const vehicle of all.values()) {
        follow(vehicle);
        if (isForgotten(vehicle)) goHome(vehicle);
      }
    },

    onState(player, state) {
      const mine: VehicleRow[] = [];
      for (const { row, owner, driver, passenger } of all.values()) {
        const holder = owner && [...game.players.values()].find(({ name }) => name === owner);
        const shown = owner ? { ...row, o: holder ? holder.id : -1 } : row;
        if (owner === player.name && !driver) mine.push(shown);
        if (driver === player || passenger === player || sees(player, row)) state.veh.push(shown);
      }
      state.mv = mine;
    },
  };
}
