/*
 * Moves squads of armed people and settles their fights. A squad has a fixed list of places, each
 * with a soldier or a countdown to the next one. Every tick refills the places that are due, then
 * lets the soldiers of squads with a player near fight the nearest enemy in sight or else follow
 * their behavior. Their shots go to the shots family, which asks the target function registered
 * here about each point of a bullet's way; that function takes the hit points and empties places.
 * Single test humans are squads of one place and run through the same code.
 */
import type { NpcSquad } from '../../app/game/admin/npcs/records';
import { colBlockedAt } from '../../app/game/sim/collision';
import type { Point } from '../../app/game/sim/types';
import type { Family, Game } from '../family';
import {
  anyName,
  newTraveller,
  nextHumanId,
  nextStep,
  rollGear,
  seesTo,
  TIER_SKILL,
  type Tier,
  type Traveller,
} from '../humans';
import { sees } from '../view';
import { face, far, headingTo, placeNear, stepToward } from '../walk';
import { creaturesFamily } from './creatures';
import { lootFamily } from './loot';
import { sensesFamily } from './senses';
import { shotsFamily } from './shots';
import { zoneFamily } from './zone';

export type Faction = 'hostile' | 'friendly';
export type Behavior = 'patrol' | 'guard' | 'sentry' | 'ambush';

interface Soldier extends Traveller {
  readonly id: number;
  readonly name: string;
  /** Item codes by slot. */
  readonly gear: ReadonlyMap<string, string>;
  hp: number;
  /** Until he can fire again, s. */
  pause: number;
}

/** The place of one member in a squad, whoever stands there now. */
export interface Place {
  /**
   * Empty: the squad's behavior holds for him.
   */
  beh: Behavior | '';
  /** Indices of his patrol points; none: all. */
  wp: number[];
  /**
   * None: `postOf` finds him a place around the squad's point.
   */
  post: (Point & { yaw: number }) | null;
  /**
   * Read when a soldier is made, so a change shows on the next one; skins are read for every state
   * and show on the present one.
   */
  gear: Record<string, string>;
  skins: Record<string, string>;
  name: string;
  /**
   * None: he is dead and `backIn` runs.
   */
  soldier: Soldier | undefined;
  /** Until somebody takes the place of the dead, s. */
  backIn: number;
}

export interface Squad extends Point {
  readonly id: number;
  faction: Faction;
  tier: Tier;
  behavior: Behavior;
  /** Direction of view, rad. */
  yaw: number;
  r: number;
  /**
   * Seconds; each death draws a time between the two.
   */
  respawn: readonly [from: number, to: number];
  pts: Point[];
  readonly places: readonly Place[];
}

/**
 * The length of `members` settles how many places the squad has.
 */
export type SquadPlan = Omit<Squad, 'id' | 'pts' | 'places'> & { members: readonly (Behavior | '')[] };

export interface SquadsFamily extends Family {
  readonly squads: ReadonlyMap<number, Squad>;
  add(plan: SquadPlan): Squad;
  remove(id: number): boolean;
  /** Somebody new in one place, or in all of them. */
  renew(squad: Squad, place?: Place): void;
  /** As the panel reads it. */
  rowOf(squad: Squad): NpcSquad;
  /** Test humans belong to no squad. */
  addSingle(faction: Faction, tier: Tier, at: Point, yaw: number): void;
  readonly singles: readonly Squad[];
  clearSingles(): number;
}

/** Squads with nobody this near stand still, m. */
const AWAKE = 140;
/** m/s */
const WALK = 1.5;
const RUN = 3.6;
/** How near enemies are noticed, and how near an ambush lets them come, m. */
const SIGHT = 26;
const AMBUSH = 18;
/** Friends of the city shoot at animals this near, m. */
const ANIMALS = 14;
/** Patrols come closer until they are this near, m. */
const CLOSE = 12;
/**
 * A soldier starts with 100 hit points and falls to the fourth bullet: 70, 40, 10, -20. A player
 * loses `wound` instead.
 */
const BULLET = { damage: 30, wound: 7, radius: 0.5 };

/** Armed people: they walk their routes or keep their posts, and fight the other side. */
export function squadsFamily(game: Game): SquadsFamily {
  const senses = game.use(sensesFamily);
  const zones = game.use(zoneFamily);
  const creatures = game.use(creaturesFamily);
  const shots = game.use(shotsFamily);
  const squads = new Map<number, Squad>();
  let singles: Squad[] = [];
  let lastSquad = 0;
  const isSolid = (x: number, z: number) => colBlockedAt(game.world, x, z);
  /** The hostile never enter a safe zone; who was put into one may walk out of it. */
  const wayOf = ({ faction }: Squad, from: Point) =>
    faction === 'friendly' ? isSolid : (x: number, z: number) => isSolid(x, z) || zones.isBarred(from, x, z);

  const all = () => [...squads.values(), ...singles];
  // Measured from the squad's point and its patrol points, not from where the soldiers are now.
  const isAwake = (squad: Squad) =>
    [...game.players.values()].some(({ move }) =>
      [squad, ...squad.pts].some((point) => far(move, point) < AWAKE),
    );
  const isDead = ({ soldier }: Place) => !soldier;

  function make(plan: SquadPlan, id: number): Squad {
    const { members, ...rest } = plan;
    // Every member gets arrays and objects of his own, so changing one place leaves the others
    // alone.
    const places = members.map((beh) => ({
      ...{ beh, wp: [], post: null, gear: {}, skins: {}, name: '' },
      ...{ soldier: undefined, backIn: 0 },
    }));
    const squad: Squad = { ...rest, id, pts: [], places };
    renew(squad);
    return squad;
  }

  // Whoever still stands in the place is replaced, without loot. The loop runs over all places
  // even for a single one, because `postOf` needs its index.
  function renew(squad: Squad, only?: Place): void {
    for (const [i, place] of squad.places.entries()) {
      if (only && place !== only) continue;
      const { x, z, yaw } = postOf(squad, place, i);
      place.soldier = {
        ...newTraveller({ x, z }),
        ...{ yaw, id: nextHumanId(), name: place.name || anyName() },
        ...{ gear: rollGear(squad.tier, place.gear), hp: 100, pause: 0 },
      };
    }
  }

  /** Where a member stands; those without a post of their own stand around the squad's. */
  function postOf(squad: Squad, { post }: Place, i: number): Point & { yaw: number } {
    if (post) return post;
    // A spiral: each member stands 0.9 m farther out and 2.4 rad further round than the one
    // before. Member 0 is on the squad's point, member 3 is 2.7 m away. If the spot is solid, the
    // squad's own point serves.
    const beside = { x: squad.x + Math.sin(i * 2.4) * i * 0.9, z: squad.z + Math.cos(i * 2.4) * i * 0.9 };
    const { x, z } = isSolid(beside.x, beside.z) ? squad : beside;
    return { x, z, yaw: squad.yaw };
  }

  /** Whom a soldier shoots at now. */
  function enemyOf(squad: Squad, soldier: Soldier, reach: number): Point | undefined {
    const isFriend = squad.faction === 'friendly';
    const others = all()
      .filter(({ faction }) => faction !== squad.faction)
      .flatMap(({ places }) => places.flatMap((place) => place.soldier ?? []));
    // Players with `cr` set are noticed at half the reach: 13 m instead of 26, or 9 m instead of
    // 18 from an ambush.
    const players = isFriend
      ? []
      : senses.noticed().filter(({ move }) => !move.cr || far(move, soldier) < reach / 2);
    const animal = isFriend && creatures.nearest(soldier, ANIMALS);
    // Reach and line of sight count for all alike, and the nearest wins. With nobody left the
    // result is undefined, and the soldier goes on with his behavior.
    return [...others, ...players.map(({ move }) => move), ...(animal ? [animal] : [])]
      .filter((enemy) => far(enemy, soldier) < reach && seesTo(game.world, soldier, enemy))
      .sort((a, b) => far(a, soldier) - far(b, soldier))[0];
  }

  function fight(squad: Squad, soldier: Soldier, enemy: Point, walks: boolean, dt: number): void {
    const { spread, pause } = TIER_SKILL[squad.tier];
    // Only patrols close in; the others turn on the spot and shoot from there.
    if (walks && far(soldier, enemy) > CLOSE) stepToward(soldier, enemy, RUN, dt, wayOf(squad, soldier));
    else face(soldier, headingTo(soldier, enemy), dt);
    // Runs down only during a fight. A new soldier starts at 0 and so fires in the first tick in
    // which he has an enemy.
    soldier.pause -= dt;
    if (soldier.pause > 0) return;
    // Between 80 and 120 % of the tier's pause, which keeps a squad from firing in step.
    soldier.pause = pause * (0.8 + Math.random() * 0.4);
    shots.fire(soldier, headingTo(soldier, enemy) + (Math.random() * 2 - 1) * spread);
  }

  function act(squad: Squad, place: Place, soldier: Soldier, i: number, dt: number): void {
    const behavior = place.beh || squad.behavior;
    const walks = behavior === 'patrol';
    const isBlocked = wayOf(squad, soldier);
    const enemy = enemyOf(squad, soldier, behavior === 'ambush' ? AMBUSH : SIGHT);
    if (enemy) {
      fight(squad, soldier, enemy, walks, dt);
      return;
    }
    if (walks) {
      // Indices without a point, perhaps of a route that is shorter now, drop out. If none are
      // left, the whole route counts.
      const chosen = place.wp.flatMap((at) => squad.pts[at] ?? []);
      const route = chosen.length > 0 ? chosen : squad.pts;
      const stroll = () => placeNear(squad, squad.r, isBlocked);
      const next = nextStep(soldier, { route, isPingpong: false, stroll }, dt);
      if (next) stepToward(soldier, next, WALK, dt, isBlocked);
      return;
    }
    // Worked out anew each time, so members without a post of their own follow when the squad's
    // point changes.
    const post = postOf(squad, place, i);
    if (far(soldier, post) > 0.8) {
      stepToward(soldier, post, WALK, dt, isBlocked);
      return;
    }
    // How far he looks to either side, rad. One sweep there and back takes 2500 · 2π ms, about
    // 15.7 s, and the index shifts the members against each other. Patrols have returned above, so
    // they need no entry.
    const look = { guard: 1.2, sentry: 0.15, ambush: 0 }[behavior];
    face(soldier, post.yaw + look * Math.sin(game.now() / 2500 + i), dt);
  }

  function kill(squad: Squad, place: Place, soldier: Soldier): void {
    const [soonest, latest] = squad.respawn;
    place.soldier = undefined;
    // From 60 to 120 gives 60 to 120 s. If the second number is the smaller one, the first holds.
    place.backIn = soonest + Math.random() * Math.max(0, latest - soonest);
    if (squad.faction === 'friendly') return;
    game.use(lootFamily).lay(
      soldier,
      [...soldier.gear.values()].map((code) => ({ code, qty: 1 })),
    );
  }

  // True ends the bullet's flight, so one bullet hits one person at most. It passes through people
  // of its own side.
  shots.addTarget((at, shooter) => {
    const from = all().find(({ places }) => places.some(({ soldier }) => soldier?.id === shooter));
    // Players and the police are on the side of the friendly.
    const side = from?.faction ?? 'friendly';
    for (const squad of all()) {
      if (squad.faction === side) continue;
      for (const place of squad.places) {
        const { soldier } = place;
        if (!soldier || far(soldier, at) > BULLET.radius) continue;
        soldier.hp -= BULLET.damage;
        if (soldier.hp <= 0) kill(squad, place, soldier);
        return true;
      }
    }
    // `noticed` leaves out players in safe zones, those whom the inhabitants ignore and those with
    // `vh` set, so bullets do not hurt them.
    const struck = side === 'hostile' && senses.noticed().find(({ move }) => far(move, at) < BULLET.radius);
    if (struck) senses.hurt(struck, BULLET.wound, 'You were shot');
    return Boolean(struck);
  });

  return {
    squads,
    // Ids start at 1; singles all have 0 and are not in the map.
    add(plan) {
      const squad = make(plan, ++lastSquad);
      squads.set(squad.id, squad);
      return squad;
    },
    // Soldiers exist only in their squad's places, so they vanish with it and leave no loot.
    remove: (id) => squads.delete(id),
    renew,
    rowOf(squad) {
      const { id, faction, tier, behavior, x, z, r, yaw, pts, places } = squad;
      return {
        ...{ id, faction, tier, behavior, x, z, r, yaw, pts, wps: pts.length, active: isAwake(squad) },
        count: places.length,
        alive: places.filter((place) => !isDead(place)).length,
        members: places.map(({ soldier, backIn, ...place }) => place),
      };
    },
    addSingle(faction, tier, at, yaw) {
      const plan = { faction, tier, behavior: 'guard' as const, ...at, yaw, r: 10, respawn: [0, 0] as const };
      singles.push(make({ ...plan, members: [''] }, 0));
    },
    get singles() {
      // Read afresh, as every tick and `clearSingles` put a new array in its place.
      return singles;
    },
    clearSingles() {
      const { length } = singles;
      singles = [];
      return length;
    },
    onTick(dt) {
      // Must come before the refilling: singles have a respawn time of 0, and the loop below would
      // bring the dead ones back at once.
      singles = singles.filter(({ places }) => !places.every(isDead));
      for (const squad of all()) {
        for (const place of squad.places) {
          // Runs for squads at rest too, so the dead are replaced even with no player near. Below
          // zero it means nothing until the next death sets it.
          place.backIn -= dt;
          if (isDead(place) && place.backIn <= 0) renew(squad, place);
        }
        if (!isAwake(squad)) continue;
        for (const [i, place] of squad.places.entries())
          if (place.soldier) act(squad, place, place.soldier, i, dt);
      }
    },
    onState(player, state) {
      // Squads at rest are sent as well; what counts is whether the player sees the soldier.
      for (const squad of all()) {
        for (const { beh, skins, soldier } of squad.places) {
          if (!soldier || !sees(player, soldier)) continue;
          const { id, x, z, yaw, hp, name, gear } = soldier;
          state.players.push({
            ...{
              id,
              x,
              z,
              y: 0,
              aim: yaw,
              hp,
              name,
              npc: true,
              cls: 'soldier',
              fr: squad.faction === 'friendly',
            },
            cr: (beh || squad.behavior) === 'ambush',
            ...{ he: gear.get('helmet'), hs: skins.helmet, ar: gear.get('armor'), as: skins.armor },
            ...{ bp: gear.get('backpack'), bs: skins.backpack, nd: gear.get('nvg') },
          });
        }
      }
    },
  };
}
