import { inHide } from '../../app/game/sim/bounds';
import type { Point } from '../../app/game/sim/types';
import type { Family, Game, Player } from '../family';
import { type Animal, createPack, far, type Prey } from '../pack';
import { startPoint } from '../places';
import { sees } from '../view';
import { dayFamily } from './day';
import { shotsFamily } from './shots';

/** Packs with nobody this near stand still, m. */
const AWAKE = 160;
/** Damage of a bullet in percent, and how near it has to pass, m. */
const BULLET = { damage: 35, radius: 0.6 };
/** How long a hit shows, s. */
const HIT_SHOWN = 4;

export interface CreaturesFamily extends Family {
  /** The nearest living animal within reach. */
  nearest(to: Point, reach: number): Animal | undefined;
}

/** Wild animals: when they roam, whom they hunt, what hits them. */
export function creaturesFamily(game: Game): CreaturesFamily {
  const day = game.use(dayFamily);
  const packs = (game.city.animals ?? []).map((region) => createPack(game.world, region));

  game.use(shotsFamily).addTarget((at) => {
    for (const pack of packs) {
      const struck = pack.animals.find((animal) => animal.hp > 0 && far(animal, at) < BULLET.radius);
      if (!struck) continue;
      pack.hurt(struck, BULLET.damage);
      return true;
    }
    return false;
  });

  function bite(id: number, damage: number): void {
    const player = game.players.get(id);
    if (!player) return;
    player.hp -= damage;
    if (player.hp > 0) return;
    player.hp = player.maxHp;
    Object.assign(player.move, startPoint(game, false), { y: 0, vy: 0, mq: null });
    player.send({ t: 'city', msg: 'That was one bite too many' });
  }

  return {
    nearest(to, reach) {
      const living = packs.flatMap(({ animals }) => animals).filter(({ hp }) => hp > 0);
      const [first] = living.sort((a, b) => far(a, to) - far(b, to));
      return first && far(first, to) < reach ? first : undefined;
    },
    onTick(dt) {
      const players = [...game.players.values()];
      const { ph } = day.state();
      const people = players.filter(({ move }) => !move.vh && !inHide(move.x, move.z)).map(preyOf);
      for (const pack of packs) {
        if (players.some(({ move }) => far(move, pack.region) < AWAKE)) {
          pack.tick(dt, ph < 0.25 || ph > 0.74, people, bite);
        }
      }
    },
    onState(player, state) {
      const rows = packs.flatMap(({ region, animals }) =>
        animals
          .filter((animal) => sees(player, animal))
          .map(({ id, x, z, yaw, anim, hp, hurtFor, ev, seq }) => {
            const isHit = hurtFor < HIT_SHOWN ? 1 : 0;
            return [id, region.species, x, z, yaw, anim, hp, isHit, ev, seq];
          }),
      );
      if (rows.length > 0) state.mobs = rows;
    },
  };
}

/** Whoever crouches is noticed late. */
function preyOf({ id, move }: Player): Prey {
  return { id, x: move.x, z: move.z, noise: move.cr ? 0.5 : 1 };
}
