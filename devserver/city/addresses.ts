import type { PlacedObject, Point } from '../../app/game/sim/types';
import type { Site } from './site';

/** Doors of homes, and how far in front of them somebody waits, m. */
const DOOR = /^(wall_(brick|plaster)|pb_seg\d)_door$/;
const STEP_OUT = 1.5;
/** Between two addresses, and from the pizzeria to the nearest, m. */
const APART = 34;

/** Where pizza goes: to doors all over the city, away from the pizzeria and far enough from each other to be told apart. */
export function addresses(site: Site, objects: readonly PlacedObject[]): void {
  const taken: Point[] = objects.filter(({ k }) => k === 'pizzeria');
  for (const { k, x: doorX, z: doorZ, r = 0, y } of objects) {
    if (y || !DOOR.test(k)) continue;
    const x = doorX + STEP_OUT * Math.sin(r);
    const z = doorZ + STEP_OUT * Math.cos(r);
    if (taken.some((other) => Math.hypot(other.x - x, other.z - z) < APART)) continue;
    taken.push({ x, z });
    site.put('pizza_drop', x, z);
  }
}
