import { toNumber } from '../../app/game/sim/math';
import type { PlacedObject, Point } from '../../app/game/sim/types';
import type { Family, Game } from '../family';
import { moveTo, startPoint } from '../places';
import { countersFamily } from './counters';

/** Whoever comes through a door stands this far before it, m. */
const BEFORE = 1.4;
/** Least time of the loading screen while somebody sleeps, ms. */
const SLEEP = 1800;

/** The doors to the hideout and back, and the bed in it. */
export function hideoutFamily(game: Game): Family {
  const counters = game.use(countersFamily);
  /** The door that a player came in by. */
  const doors = new Map<string, PlacedObject>();

  counters.serve('hideout', {
    dialog(player, door) {
      const exit = game.city.objects.find(({ k }) => k === 'hideout_exit');
      if (!exit) return undefined;
      doors.set(player.name, door);
      moveTo(player, before(exit));
      return undefined;
    },
  });
  counters.serve('hideout_exit', {
    dialog(player) {
      const door = doors.get(player.name) ?? game.city.objects.find((object) => object.k === 'hideout_door');
      moveTo(player, door ? before(door) : startPoint(game, false));
      return undefined;
    },
  });
  counters.serve('bed', {
    dialog(player) {
      player.send({ t: 'load', min: SLEEP });
      player.hp = player.maxHp;
      player.move.st = player.world.MV.staminaMax;
      player.send({ t: 'city', msg: 'You feel rested' });
      return undefined;
    },
  });
  return {};
}

function before({ x, z, r }: PlacedObject): Point {
  const angle = toNumber(r);
  return { x: toNumber(x) + Math.sin(angle) * BEFORE, z: toNumber(z) + Math.cos(angle) * BEFORE };
}
