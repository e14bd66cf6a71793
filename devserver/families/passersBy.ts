import type { Point } from '../../app/game/sim/types';
import { DEEP, WIDE } from '../city/streets';
import type { Family, Game } from '../family';
import { sees } from '../view';
import { creaturesFamily } from './creatures';
import { shotsFamily } from './shots';
import { streetLifeFamily } from './streetLife';

/** From the middle of a street to where people walk, m. */
const KERB = 7.2;
const PER_BLOCK = 3;
/** Police shoot at wild animals this near (m), once in so many seconds, and not too well (rad). */
const GUARD = { reach: 12, pause: 1.6, spread: 0.2 };

interface Walker {
  readonly id: number;
  readonly isPolice: boolean;
  /** Which of the looks of his kind he has, 0 to 1. */
  readonly taste: number;
  /** Middle of the block he walks around. */
  readonly x: number;
  readonly z: number;
  /** m/s; negative the other way round. */
  readonly speed: number;
  readonly start: number;
}

/** People who walk around the blocks of the city; the police keep wild animals off the streets. */
export function passersByFamily(game: Game): Family {
  const creatures = game.use(creaturesFamily);
  const shots = game.use(shotsFamily);
  const street = game.use(streetLifeFamily);
  const walkers: Walker[] = [];
  let pause = 0;
  // Other maps have no such streets.
  const hasStreets = game.city.objects.some(({ k }) => k === 'road_cross');
  for (let block = 0; hasStreets && block < 16; block++) {
    for (let i = 0; i < PER_BLOCK; i++) {
      const n = walkers.length;
      walkers.push({
        id: -1 - n,
        isPolice: n % 5 === 4,
        taste: (n % 5) / 5,
        x: ((block % 4) - 1.5) * WIDE,
        z: (Math.floor(block / 4) - 1.5) * DEEP,
        speed: (n % 2 ? 1 : -1) * (1.2 + (n % 4) * 0.15),
        start: (n * 83) % 270,
      });
    }
  }

  function placeOf({ x, z, speed, start }: Walker) {
    const place = aroundBlock(start + speed * (game.now() / 1000));
    const aim = speed > 0 ? place.aim : place.aim + Math.PI;
    return { x: x + place.x, z: z + place.z, aim };
  }

  /** Where a policeman aims, if there is reason to. */
  function targetOf(at: Point): number | undefined {
    const animal = creatures.nearest(at, GUARD.reach);
    return animal && Math.atan2(animal.x - at.x, animal.z - at.z);
  }

  return {
    onTick(dt) {
      pause -= dt;
      if (pause > 0) return;
      pause = GUARD.pause;
      for (const walker of walkers) {
        if (!walker.isPolice) continue;
        const at = placeOf(walker);
        const aim = targetOf(at);
        const miss = (Math.random() * 2 - 1) * GUARD.spread;
        if (aim !== undefined) shots.fire({ id: walker.id, ...at }, aim + miss);
      }
    },
    onState(player, state) {
      if (street.isCleared()) return;
      for (const walker of walkers) {
        const { id, isPolice, taste } = walker;
        const { aim: ahead, ...at } = placeOf(walker);
        if (!sees(player, at)) continue;
        const cls = isPolice ? 'cop' : 'ped';
        const sn = street.lookOf(isPolice ? 'cop' : 'friendly', taste);
        const aim = (isPolice ? targetOf(at) : undefined) ?? ahead;
        state.players.push({ id, ...at, y: 0, aim, npc: true, cls, fr: true, sn, hp: 100 });
      }
    },
  };
}

/** A point on the way around a block and the direction there, by the distance walked. */
function aroundBlock(distance: number): { x: number; z: number; aim: number } {
  const halfX = WIDE / 2 - KERB;
  const halfZ = DEEP / 2 - KERB;
  const length = 4 * (halfX + halfZ);
  let left = ((distance % length) + length) % length;
  if (left < 2 * halfX) return { x: left - halfX, z: -halfZ, aim: Math.PI / 2 };
  left -= 2 * halfX;
  if (left < 2 * halfZ) return { x: halfX, z: left - halfZ, aim: 0 };
  left -= 2 * halfZ;
  if (left < 2 * halfX) return { x: halfX - left, z: halfZ, aim: -Math.PI / 2 };
  return { x: -halfX, z: halfZ - (left - 2 * halfX), aim: Math.PI };
}
