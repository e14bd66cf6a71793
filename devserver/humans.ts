import { GEAR_SLOTS, itemsOf } from '../app/game/admin/npcs/gear';
import { colBlockedAt } from '../app/game/sim/collision';
import type { Point, SimWorld } from '../app/game/sim/types';
import { ITEM_TYPES } from './itemTypes';
import { type Body, far } from './walk';

/** Ids of people below those of the passers-by who walk around the blocks. */
let lastId = -1000;
export const nextHumanId = (): number => --lastId;

const FIRST = ['Viktor', 'Milan', 'Aaron', 'Jonas', 'Emil', 'Oskar', 'Nadja', 'Lena', 'Ida', 'Mara', 'Zoe'];
const LAST = ['Brandt', 'Falk', 'Kruse', 'Lorenz', 'Novak', 'Petrov', 'Sommer', 'Winter', 'Ziegler'];

export const anyOf = <T>(choices: readonly T[]): T => choices[Math.floor(Math.random() * choices.length)];
export const anyName = (): string => `${anyOf(FIRST)} ${anyOf(LAST)}`;

/** How good a tier is: chance to wear something in a slot, spread (rad) and pause (s) of its shots. */
export const TIER_SKILL = {
  rookie: { worn: 0.4, best: false, spread: 0.2, pause: 1.6 },
  soldier: { worn: 0.75, best: false, spread: 0.11, pause: 1.1 },
  elite: { worn: 1, best: true, spread: 0.05, pause: 0.7 },
} as const;

export type Tier = keyof typeof TIER_SKILL;

/** Item codes by slot: what is fixed, and for the rest what a tier finds in the catalogue. */
export function rollGear(tier: Tier, fixed: Readonly<Record<string, string>>): Map<string, string> {
  const { worn, best } = TIER_SKILL[tier];
  const gear = new Map<string, string>();
  for (const slot of GEAR_SLOTS) {
    const wanted = fixed[slot.key];
    if (wanted && wanted !== 'none') gear.set(slot.key, wanted);
    if (wanted || Math.random() >= worn) continue;
    // Only the best see at night.
    if (slot.key === 'nvg' && !best) continue;
    const items = itemsOf(slot, ITEM_TYPES);
    const item = best ? items.at(-1) : anyOf(items);
    if (item) gear.set(slot.key, item.code);
  }
  return gear;
}

/** Whether nothing solid stands between two points. */
export function seesTo(world: SimWorld, from: Point, to: Point): boolean {
  const steps = Math.ceil(far(from, to));
  for (let i = 1; i < steps; i++) {
    const share = i / steps;
    if (colBlockedAt(world, from.x + (to.x - from.x) * share, from.z + (to.z - from.z) * share, 0.9))
      return false;
  }
  return true;
}

/** Somebody on his way along a route. */
export interface Traveller extends Body {
  /** Index of the point he goes to, and in which direction he counts. */
  stop: number;
  turn: 1 | -1;
  /** Where he strolls to, when there is no route. */
  goal?: Point;
  /** How long he stands, s. */
  rest: number;
  /** How long he tries to reach the present point, s. */
  patience?: number;
}

export const newTraveller = (at: Point): Traveller => ({
  ...{ x: at.x, z: at.z, yaw: Math.random() * 6, side: 1 },
  ...{ stop: 0, turn: 1, rest: 0 },
});

export interface Way {
  /** Points of the route; none: he strolls. */
  route: readonly Point[];
  /** There and back, in place of a round. */
  isPingpong: boolean;
  /** A free place to stroll to. */
  stroll(): Point;
}

/** Where a traveller goes now; on arrival he rests a little and takes the next point. Undefined: he stands. */
export function nextStep(traveller: Traveller, way: Way, dt: number): Point | undefined {
  const { route, isPingpong, stroll } = way;
  traveller.rest -= dt;
  if (traveller.rest > 0) return undefined;
  if (traveller.stop >= route.length) traveller.stop = 0;
  if (route.length === 0) traveller.goal ??= stroll();
  const goal = route[traveller.stop] ?? traveller.goal!;
  traveller.patience = (traveller.patience ?? 15 + 2 * far(traveller, goal)) - dt;
  if (far(traveller, goal) > 1 && traveller.patience > 0) return goal;
  traveller.patience = undefined;
  traveller.goal = undefined;
  traveller.rest = route.length === 0 ? 2 + Math.random() * 6 : 0.6;
  if (isPingpong && route.length > 1) {
    const next = traveller.stop + traveller.turn;
    if (next < 0 || next >= route.length) traveller.turn = traveller.turn === 1 ? -1 : 1;
    traveller.stop += traveller.turn;
  } else traveller.stop = (traveller.stop + 1) % Math.max(1, route.length);
  return undefined;
}
