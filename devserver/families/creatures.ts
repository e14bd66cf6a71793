import type { Point } from '../../app/game/sim/types';
import type { Family, Game, Player } from '../family';
import { rollList } from '../lootLists';
import { type Animal, type AnimalRegion, createPack, type Pack, type Prey } from '../predators';
import { sees } from '../view';
import { far } from '../walk';
import { dayFamily } from './day';
import { lootFamily } from './loot';
import { sensesFamily } from './senses';
import { shotsFamily } from './shots';

/** Packs with nobody this near stand still, m. */
const AWAKE = 160;
/** Damage of a bullet in percent, and how near it has to pass, m. */
const BULLET = { damage: 35, radius: 0.6 };
/** How long a hit shows, s. */
const HIT_SHOWN = 4;
/** What animals have on them where nobody says otherwise: the provisions of the last hiker. */
const USUAL_LOOT = 2;
/** Test animals stay where they are put, and nobody takes their place, m and s. */
const SINGLE = { count: 1, r: 10, respawn: [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY] as const };

/** Where animals live, and what they drop: 0 what their species does, −1 nothing, else a loot list. */
export interface Region {
  readonly pack: Pack;
  loot: number;
}

export interface CreaturesFamily extends Family {
  /** The nearest living animal within reach. */
  nearest(to: Point, reach: number): Animal | undefined;
  readonly regions: ReadonlyMap<number, Region>;
  addRegion(region: AnimalRegion, loot: number): number;
  removeRegion(id: number): boolean;
  isAwake(region: Region): boolean;
  /** Loot value of each species; none: the usual. */
  readonly speciesLoot: Map<string, number>;
  /** An animal outside every region. */
  addSingle(species: string, at: Point): void;
  /** Returns how many there were. */
  clearSingles(): number;
}

/** Wild animals: when they roam, whom they hunt, what hits them, what they leave. */
export function creaturesFamily(game: Game): CreaturesFamily {
  const day = game.use(dayFamily);
  const senses = game.use(sensesFamily);
  const regions = new Map<number, Region>();
  const speciesLoot = new Map<string, number>();
  let singles: Region[] = [];
  let lastRegion = 0;
  for (const region of game.city.animals ?? []) addRegion(region, 0);

  function addRegion(region: AnimalRegion, loot: number): number {
    regions.set(++lastRegion, { pack: createPack(game.world, region), loot });
    return lastRegion;
  }

  const all = () => [...regions.values(), ...singles];
  const isAwake = ({ pack }: Region) =>
    [...game.players.values()].some(({ move }) => far(move, pack.region) < AWAKE);

  game.use(shotsFamily).addTarget((at) => {
    for (const region of all()) {
      const { pack } = region;
      const struck = pack.animals.find((animal) => animal.hp > 0 && far(animal, at) < BULLET.radius);
      if (!struck) continue;
      pack.hurt(struck, BULLET.damage);
      if (struck.hp === 0) leave(region, struck);
      return true;
    }
    return false;
  });

  function leave({ pack, loot }: Region, at: Point): void {
    const { lists, lay } = game.use(lootFamily);
    // A list that is gone counts as none chosen.
    const chosen = [loot, speciesLoot.get(pack.region.species) ?? 0].find(
      (value) => value === -1 || lists.has(value),
    );
    lay(at, rollList(lists.get(chosen ?? USUAL_LOOT)));
  }

  function bite(id: number, damage: number): void {
    const player = game.players.get(id);
    if (player) senses.hurt(player, damage, 'That was one bite too many');
  }

  return {
    regions,
    addRegion,
    removeRegion: (id) => regions.delete(id),
    isAwake,
    speciesLoot,
    addSingle(species, at) {
      singles.push({ pack: createPack(game.world, { species, ...SINGLE, x: at.x, z: at.z }), loot: 0 });
    },
    clearSingles() {
      const { length } = singles;
      singles = [];
      return length;
    },
    nearest(to, reach) {
      const living = all().flatMap(({ pack }) => pack.animals.filter(({ hp }) => hp > 0));
      const [first] = living.sort((a, b) => far(a, to) - far(b, to));
      return first && far(first, to) < reach ? first : undefined;
    },
    onTick(dt) {
      const { ph } = day.state();
      const people = senses.noticed().map(preyOf);
      for (const region of all())
        if (isAwake(region)) region.pack.tick(dt, ph < 0.25 || ph > 0.74, people, bite);
      singles = singles.filter(({ pack }) => pack.animals.length > 0);
    },
    onState(player, state) {
      state.mobs = all().flatMap(({ pack: { region, animals } }) =>
        animals
          .filter((animal) => sees(player, animal))
          .map(({ id, x, z, yaw, anim, hp, hurtFor, ev, seq }) => {
            const isHit = hurtFor < HIT_SHOWN ? 1 : 0;
            return [id, region.species, x, z, yaw, anim, hp, isHit, ev, seq];
          }),
      );
    },
  };
}

/** Whoever crouches is noticed late. */
function preyOf({ id, move }: Player): Prey {
  return { id, x: move.x, z: move.z, noise: move.cr ? 0.5 : 1 };
}
