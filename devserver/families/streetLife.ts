import type { CityPed, CrowdArea, Hours } from '../../app/game/admin/npcs/records';
import { colBlockedAt } from '../../app/game/sim/collision';
import type { Point } from '../../app/game/sim/types';
import type { Family, Game, Player } from '../family';
import { anyName, newTraveller, nextHumanId, nextStep, type Traveller } from '../humans';
import { sees } from '../view';
import { face, far, headingTo, placeNear, stepToward } from '../walk';
import { dayFamily } from './day';
import { sensesFamily } from './senses';
import { zoneFamily } from './zone';

type Side = 'friendly' | 'hostile';
export type LookGroup = Side | 'cop';

interface Citizen extends Traveller {
  readonly id: number;
  readonly name: string;
  readonly group: LookGroup;
  /** Which of the looks of his list he has, 0 to 1. */
  readonly taste: number;
  /** m/s */
  readonly speed: number;
}

/** People who belong to a place: a crowd that strolls around it, or one pedestrian with a route. */
export interface Haunt extends Point, Hours {
  readonly id: number;
  readonly r: number;
  readonly count: number;
  /** Share of the hostile, 0 to 1. */
  hostile: number;
  pts: Point[];
  mode: 'loop' | 'pingpong';
  /** Codes of their looks; none: those of their group. */
  skins: string[];
  people: Citizen[];
  /** Until the next one comes, s. */
  nextIn: number;
}

interface Officer extends Citizen {
  readonly player: Player;
  /** How long he stays, s. */
  left: number;
  hasSpoken: boolean;
}

export interface StreetLifeFamily extends Family {
  readonly areas: ReadonlyMap<number, Haunt>;
  readonly peds: ReadonlyMap<number, Haunt>;
  addArea(area: Omit<Haunt, 'id' | 'pts' | 'mode' | 'skins' | 'people' | 'nextIn'>): Haunt;
  addPed(at: Point, side: Side, mode: Haunt['mode']): Haunt;
  removeArea(id: number): boolean;
  removePed(id: number): boolean;
  areaRow(area: Haunt): CrowdArea;
  pedRow(ped: Haunt): CityPed;
  /** Those who are out are replaced by new ones. */
  renew(haunt: Haunt): void;
  readonly looks: Record<LookGroup, string[]>;
  /** Hour of the game day. */
  hour(): number;
  /** Sends two officers. */
  callPolice(player: Player): void;
  /** Sends everybody home; returns how many there were. */
  clear(): number;
  /** Everybody was sent home a moment ago. */
  isCleared(): boolean;
  /** Code of somebody's look; `taste` from 0 to 1 chooses. */
  lookOf(group: LookGroup, taste: number, own?: readonly string[]): string | undefined;
}

/** Places with nobody this near are empty, m. */
const AWAKE = 110;
/** Out of their hours people leave once nobody is this near, m. */
const UNSEEN = 50;
/** After everybody was sent home the streets stay empty so long, s. */
const EMPTY = 30;
/** How far a pedestrian without a route strolls, m. */
const STROLL = 6;
/** What the hostile see: range and hearing in m, field of view in degrees. */
const SENSES = { sg: 16, fv: 110, hr: 5 };
/** How near they follow, m. */
const FOLLOWS = 4;
const POLICE = { stays: 45, from: 22, speed: 4.6, pause: 30_000 };

/** Crowds, single pedestrians and the police: who is out at which hour, and whom they follow. */
export function streetLifeFamily(game: Game): StreetLifeFamily {
  const day = game.use(dayFamily);
  const senses = game.use(sensesFamily);
  const zones = game.use(zoneFamily);
  const areas = new Map<number, Haunt>();
  const peds = new Map<number, Haunt>();
  const looks: StreetLifeFamily['looks'] = {
    friendly: ['npc_student', 'npc_clerk', 'npc_worker', 'npc_tourist'],
    hostile: [],
    cop: ['npc_police'],
  };
  const calledAt = new WeakMap<Player, number>();
  let officers: Officer[] = [];
  let lastId = 0;
  let clearedUntil = 0;

  const all = () => [...areas.values(), ...peds.values()];
  const hour = () => day.state().ph * 24;
  const isSolid = (x: number, z: number) => colBlockedAt(game.world, x, z);
  /** Police and the hostile never enter a safe zone; who was put into one may walk out of it. */
  const wayOf = (group: LookGroup, from: Point) =>
    group === 'friendly' ? isSolid : (x: number, z: number) => isSolid(x, z) || zones.isBarred(from, x, z);
  const isNear = (point: Point, reach: number) =>
    [...game.players.values()].some(({ move }) => far(move, point) < reach);
  const isAwake = (haunt: Haunt) => [haunt, ...haunt.pts].some((point) => isNear(point, AWAKE));

  function citizen(group: LookGroup, at: Point): Citizen {
    const speed = group === 'cop' ? POLICE.speed : 1.1 + Math.random() * 0.5;
    const self = { id: nextHumanId(), name: anyName(), group, taste: Math.random(), speed };
    return { ...newTraveller(at), ...self };
  }

  /** People come one by one, and go when nobody sees it. */
  function fill(haunt: Haunt, dt: number): void {
    const isOpen = isOut(haunt, hour());
    haunt.nextIn -= dt;
    if (!isAwake(haunt)) haunt.people = [];
    else if (!isOpen) haunt.people = haunt.people.filter((one) => isNear(one, UNSEEN));
    else if (haunt.people.length < haunt.count && haunt.nextIn <= 0) {
      const hostile = haunt.people.filter(({ group }) => group === 'hostile').length;
      const group = hostile < Math.round(haunt.hostile * haunt.count) ? 'hostile' : 'friendly';
      const isTaken = wayOf(group, haunt);
      haunt.people.push(citizen(group, haunt.pts[0] ?? placeNear(haunt, haunt.r, isTaken)));
      haunt.nextIn = 0.3;
    }
  }

  function walk(haunt: Haunt, one: Citizen, dt: number): void {
    const isTaken = wayOf(one.group, one);
    const seen = one.group === 'hostile' && senses.noticed().find(({ move }) => far(move, one) < SENSES.sg);
    if (seen) {
      if (seen.look.sp) call(seen);
      if (far(seen.move, one) > FOLLOWS) stepToward(one, seen.move, one.speed * 1.6, dt, isTaken);
      else face(one, headingTo(one, seen.move), dt);
      return;
    }
    const stroll = () => placeNear(haunt, haunt.r, isTaken);
    const next = nextStep(one, { route: haunt.pts, isPingpong: haunt.mode === 'pingpong', stroll }, dt);
    if (next) stepToward(one, next, one.speed, dt, isTaken);
  }

  /** Somebody has seen a player spray: one call is enough for a while. */
  function call(player: Player): void {
    if (game.now() < (calledAt.get(player) ?? 0) + POLICE.pause) return;
    callPolice(player);
  }

  function callPolice(player: Player): void {
    calledAt.set(player, game.now());
    for (const side of [-1, 1]) {
      const from = player.aim + side * 2;
      const { x, z } = player.move;
      const at = { x: x + Math.sin(from) * POLICE.from, z: z + Math.cos(from) * POLICE.from };
      const officer = citizen('cop', placeNear(at, 6, wayOf('cop', at)));
      officers.push({ ...officer, player, left: POLICE.stays, hasSpoken: false });
    }
  }

  function pursue(officer: Officer, dt: number): void {
    const { player } = officer;
    const isBarred = wayOf('cop', officer);
    officer.left -= dt;
    if (officer.left <= 0) {
      const { x, z } = player.move;
      const away = { x: 2 * officer.x - x, z: 2 * officer.z - z };
      stepToward(officer, away, officer.speed / 2, dt, isBarred);
      return;
    }
    if (!senses.noticed().includes(player)) return;
    if (far(officer, player.move) > 2) {
      stepToward(officer, player.move, officer.speed, dt, isBarred);
      return;
    }
    face(officer, headingTo(officer, player.move), dt);
    if (officer.hasSpoken) return;
    officer.hasSpoken = true;
    player.send({ t: 'npcsay', name: `Officer ${officer.name}`, txt: 'Hands off that wall!' });
  }

  const lookOf: StreetLifeFamily['lookOf'] = (group, taste, own = []) => {
    const choice = own.length > 0 ? own : looks[group];
    return choice[Math.floor(taste * choice.length)];
  };

  function add(haunts: Map<number, Haunt>, rest: Omit<Haunt, 'id' | 'people' | 'nextIn'>): Haunt {
    const haunt = { ...rest, id: ++lastId, people: [], nextIn: 0 };
    haunts.set(haunt.id, haunt);
    return haunt;
  }

  const stateOf = (haunt: Haunt) => {
    const { id, x, z, from, to } = haunt;
    return { id, x, z, from, to, active: isAwake(haunt), on: isOut(haunt, hour()) };
  };

  return {
    areas,
    peds,
    looks,
    hour,
    callPolice,
    addArea: (area) => add(areas, { ...area, pts: [], mode: 'loop', skins: [] }),
    addPed: ({ x, z }, side, mode) =>
      add(peds, {
        ...{ x, z, mode, r: STROLL, count: 1, hostile: side === 'hostile' ? 1 : 0 },
        ...{ pts: [], skins: [], from: null, to: null },
      }),
    removeArea: (id) => areas.delete(id),
    removePed: (id) => peds.delete(id),
    areaRow(area) {
      const { r, count, hostile, skins } = area;
      return { ...stateOf(area), r, count, hostile, skins };
    },
    pedRow(ped) {
      const { hostile, mode, pts, skins } = ped;
      return { ...stateOf(ped), faction: hostile ? 'hostile' : 'friendly', mode, pts, skin: skins[0] ?? '' };
    },
    renew(haunt) {
      haunt.people = [];
      haunt.nextIn = 0;
    },
    clear() {
      const count = all().reduce((sum, { people }) => sum + people.length, officers.length);
      for (const haunt of all()) Object.assign(haunt, { people: [], nextIn: EMPTY });
      officers = [];
      clearedUntil = game.now() + EMPTY * 1000;
      return count;
    },
    isCleared: () => game.now() < clearedUntil,
    lookOf,
    onTick(dt) {
      for (const haunt of all()) {
        fill(haunt, dt);
        for (const one of haunt.people) walk(haunt, one, dt);
      }
      for (const officer of officers) pursue(officer, dt);
      officers = officers.filter((officer) => officer.left > 0 || isNear(officer, UNSEEN));
    },
    onState(player, state) {
      const tell = (one: Citizen, skins: readonly string[]) => {
        if (!sees(player, one)) return;
        const { id, x, z, yaw, name, group } = one;
        state.players.push({
          ...{ id, x, z, y: 0, aim: yaw, name, npc: true, hp: 100, sn: lookOf(group, one.taste, skins) },
          ...{ cls: group === 'cop' ? 'cop' : 'ped', fr: group !== 'hostile' },
          ...(group === 'hostile' && SENSES),
        });
      };
      for (const { people, skins } of all()) for (const one of people) tell(one, skins);
      for (const officer of officers) tell(officer, []);
    },
    onLeave(player) {
      officers = officers.filter((officer) => officer.player !== player);
    },
  };
}

/** Whether an hour lies inside opening hours, which may cross midnight. */
export function isOut({ from, to }: Hours, hour: number): boolean {
  if (typeof from !== 'number' || typeof to !== 'number' || from === to) return true;
  return from < to ? hour >= from && hour < to : hour >= from || hour < to;
}
