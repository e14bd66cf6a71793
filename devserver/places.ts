import { inHide } from '../app/game/sim/bounds';
import { colBlockedAt, floorUnder, STEP_H } from '../app/game/sim/collision';
import { toNumber } from '../app/game/sim/math';
import type { PlacedObject, Point, SimWorld, VehicleRow } from '../app/game/sim/types';
import type { Game, Player } from './family';

/** Radius of a start marker at scale 1, m. */
const START_RADIUS = 2;
/** Where riders get off, to the side of the vehicle's middle and behind it, m. */
const STEP_OFF = { side: 0.8, back: 1.6 };
const STEP_OFF_HELI = { side: 1.4, back: 5 };

/** Least time of the loading screen, ms. */
const LOADING = 900;

/** Takes a player to another place; y in m above the ground there. */
export function moveTo(player: Player, { x, z, y = 0 }: Point & { y?: number }): void {
  player.send({ t: 'load', min: LOADING });
  Object.assign(player.move, { x, z, y, vy: 0, cr: false, mq: null });
}

/** The middle of a random start marker, those for newcomers first when it is somebody's first time. */
export function startMarker(game: Game, isNew: boolean): PlacedObject {
  const markers = (kind: string) => game.city.objects.filter((object) => object.k === kind);
  const newcomers = isNew ? markers('spawn_new') : [];
  const starts = newcomers.length > 0 ? newcomers : markers('spawn_pt');
  return starts[Math.floor(Math.random() * starts.length)] ?? { id: 0, k: 'spawn_pt', x: 0, z: 0 };
}

/** A free place within a start marker. */
export function startPoint(game: Game, isNew: boolean): Point {
  const marker = startMarker(game, isNew);
  const radius = START_RADIUS * (toNumber(marker.s) || 1);
  for (let attempt = 0; attempt < 50; attempt++) {
    const angle = Math.random() * 2 * Math.PI;
    const distance = Math.sqrt(Math.random()) * radius;
    const x = toNumber(marker.x) + Math.sin(angle) * distance;
    const z = toNumber(marker.z) + Math.cos(angle) * distance;
    if (!colBlockedAt(game.world, x, z) && !inHide(x, z)) return { x, z };
  }
  return { x: toNumber(marker.x), z: toNumber(marker.z) };
}

export interface Wanted {
  /** Least distance, m. */
  from: number;
  /** Where to look first. */
  heading: number;
  /** Half side of the free square, m. */
  radius: number;
}

/** The nearest level place with nothing standing on it, off the places where players start. */
export function freeSpot({ world, city }: Game, near: Point, { from, heading, radius }: Wanted): Point {
  const starts = city.objects.filter(({ k }) => k === 'spawn_pt' || k === 'spawn_new');
  const farthest = from + 200;
  for (let distance = from; distance < farthest; distance += 2) {
    const directions = Math.ceil(distance * 2);
    for (let i = 0; i < directions; i++) {
      const angle = heading + (i / directions) * 2 * Math.PI;
      const x = near.x + Math.sin(angle) * distance;
      const z = near.z + Math.cos(angle) * distance;
      const inTheWay = starts.some(
        (start) => Math.hypot(start.x - x, start.z - z) < radius + 2 * START_RADIUS,
      );
      if (!inTheWay && isFree(world, x, z, radius)) return { x, z };
    }
  }
  return { x: near.x + from, z: near.z };
}

function isFree(world: SimWorld, x: number, z: number, radius: number): boolean {
  const edge = world.MAP_HALF - radius;
  if (Math.abs(x) > edge || Math.abs(z) > edge) return false;
  const height = world.terrain.height(x, z);
  for (let dx = -radius; dx <= radius; dx += 0.5) {
    for (let dz = -radius; dz <= radius; dz += 0.5) {
      if (colBlockedAt(world, x + dx, z + dz) || floorUnder(world, x + dx, z + dz, 1) > 0) return false;
      if (Math.abs(world.terrain.height(x + dx, z + dz) - height) > 0.3) return false;
    }
  }
  return world.vehData.every((other) => Math.hypot(other.x - x, other.z - z) > radius + 2);
}

/** A free place next to a vehicle at height y; side 1: its left, −1: its right. */
export function besideVehicle(
  world: SimWorld,
  vehicle: VehicleRow,
  side: number,
  y: number,
): Point & { y: number } {
  const off = vehicle.k === 'heli' ? STEP_OFF_HELI : STEP_OFF;
  const s = Math.sin(vehicle.yaw);
  const c = Math.cos(vehicle.yaw);
  // On a sloping roof the ground beside it may be higher.
  const reach = y + STEP_H;
  for (const [left, ahead] of [
    [off.side * side, 0],
    [-off.side * side, 0],
    [0, -off.back],
    [0, off.back],
  ]) {
    const x = vehicle.x + left * c + ahead * s;
    const z = vehicle.z - left * s + ahead * c;
    const isOnMap = Math.max(Math.abs(x), Math.abs(z)) <= world.MAP_HALF;
    if (isOnMap && !colBlockedAt(world, x, z, reach)) return { x, z, y: floorUnder(world, x, z, reach) };
  }
  return { x: vehicle.x, z: vehicle.z, y };
}
