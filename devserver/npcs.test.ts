/*
 * Drives a game in the same process, without a server or sockets: the tests send commands as the
 * administrator, advance the clock by hand and check the answers or what the second player was
 * sent. Both players' messages gather in two inboxes. Asking empties the asker's and passing time
 * empties the second player's, so an answer must be read before the next call. Game and inboxes
 * are new for each test, while the clock runs on.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { CityPed, CrowdArea, NpcRegion, NpcSquad } from '../app/game/admin/npcs/records';
import type { Message } from '../app/game/wire';
import { FAMILIES } from './families';
import { isOut } from './families/streetLife';
import type { Player } from './family';
import { createGame } from './game';
import { far } from './walk';

const STEP = 0.05;

interface Row {
  id: number;
  x: number;
  z: number;
  aim: number;
  cls?: string;
  fr?: boolean;
  npc?: boolean;
}

let game: ReturnType<typeof createGame>;
let admin: Player;
let told: Message[];
let seen: Message[];
/** s */
let now = 0;

/** A flat yard with an administrator in its middle and a second player beside him; its time runs as it is told to. */
beforeEach(() => {
  // The mock reads the clock anew at each call, so raising `now` is enough to move it; seconds
  // become milliseconds here.
  vi.spyOn(performance, 'now').mockImplementation(() => now * 1000);
  // The tiny scale shrinks the start marker's radius of 2 m to 0.000002 m, which puts a start
  // point practically at 0, 0. A scale of 0 would not do, as startPoint takes it for 1.
  const city = { objects: [{ id: 1, k: 'spawn_pt', x: 0, z: 0, s: 1e-6 }], terrain: [], colliders: {} };
  game = createGame({ city, makers: FAMILIES, burst: 600 });
  told = [];
  seen = [];
  const join = (id: number, name: string, first: boolean, inbox: Message[]) =>
    game.join({ id, name, first, isNew: true } as Parameters<typeof game.join>[0], {
      send: (message) => inbox.push(message),
      sendBytes() {},
      close() {},
    });
  admin = join(1, 'Ann', true, told);
  join(2, 'Bob', false, seen).move.x = 3;
});

afterEach(() => vi.restoreAllMocks());

function tick(): void {
  // The clock goes first, so that during the tick it already agrees with the step handed over.
  now += STEP;
  game.tick(STEP);
}

function ask<T = Message>(a: string, fields: object = {}, player = admin): T {
  const inbox = player === admin ? told : seen;
  // Emptied in place, because the connection made at joining holds this very array; a new one
  // would stay empty.
  inbox.length = 0;
  game.message(player, { t: 'mob', a, ...fields });
  return inbox.find(({ t }) => t === 'mob') as T;
}

/** Lets time pass; answers with the humans that the second player has seen, a list for each moment. */
function live(seconds: number): Row[][] {
  const moments: Row[][] = [];
  for (let time = 0; time < seconds; time += STEP) {
    // With older messages gone, the state found below is the one of this tick. Each tick must send
    // one, or the lookup fails.
    seen.length = 0;
    tick();
    const state = seen.find(({ t }) => t === 'state');
    moments.push((state!.players as Row[]).filter(({ npc }) => npc));
  }
  return moments;
}

const squads = () => ask<{ squads: NpcSquad[] }>('squad_list').squads;
const areas = () => ask<{ areas: CrowdArea[] }>('city_area_list').areas;
const peds = () => ask<{ peds: CityPed[] }>('city_ped_list').peds;
const times = { respMin: 60, respMax: 30 };

test('a squad walks its five points in order, before the eyes of others', () => {
  const size = { count: 2, r: 40, ...times };
  expect(ask('squad_add', { faction: 'friendly', tier: 'soldier', ...size })).not.toHaveProperty('err');
  const [{ id }] = squads();
  const route = [
    { x: 8, z: 0 },
    { x: 8, z: 8 },
    { x: 0, z: 12 },
    { x: -8, z: 8 },
    { x: -8, z: 0 },
  ];
  for (const point of route) ask('squad_wp', { id, ...point });
  expect(squads()[0]).toMatchObject({ wps: 5, pts: route, alive: 2, active: true });

  const passed: number[] = [];
  // Follows the first human in each list. Neighbouring points lie at least 8 m apart, so a radius
  // of 1.1 m matches one at most, and a stay at a point is noted once.
  for (const [soldier] of live(60)) {
    const at = route.findIndex((point) => far(point, soldier) < 1.1);
    if (at >= 0 && at !== passed.at(-1)) passed.push(at);
  }
  expect(passed.slice(0, 6)).toEqual([0, 1, 2, 3, 4, 0]);

  // A member's own points follow the route when one of them goes.
  ask('squad_member', { id, i: 1, wp: [1, 3] });
  // Points after the deleted one move down by one: 1 and 3 become 0 and 2.
  ask('squad_wp_del', { id, i: 0 });
  expect(squads()[0].members?.[1].wp).toEqual([0, 2]);
});

test('the hostile shoot whom they notice back to the start, and leave him alone who asked for it', () => {
  admin.aim = 0;
  ask('human_spawn', { tier: 'elite', faction: 'hostile' });
  ask('human_ignore', { on: true });
  live(4);
  expect(admin.hp).toBe(100);
  ask('human_ignore', { on: false });
  live(4);
  expect(admin.hp).toBeLessThan(100);
  admin.hp = 1;
  live(4);
  // Passing time does not empty the administrator's inbox, so it still holds everything since the
  // last command. The words must directly follow the loading message.
  const load = told.findIndex(({ t }) => t === 'load');
  expect(told[load + 1]).toEqual({ t: 'city', msg: 'You were shot' });
});

test('outside its hours nobody new comes to an area, and the rest leave once nobody sees it', () => {
  // Hours may run past midnight: 22 to 4 includes 23 and 3. Equal hours mean the whole day, and
  // the closing hour itself is already outside.
  expect([
    isOut({ from: 22, to: 4 }, 23),
    isOut({ from: 22, to: 4 }, 3),
    isOut({ from: 22, to: 4 }, 12),
    isOut({ from: 8, to: 8 }, 12),
    isOut({ from: 6, to: 10 }, 10),
  ]).toEqual([true, true, false, true, false]);

  ask('city_area_add', { r: 10, count: 6, hostile: 0.5 });
  const out = live(4).at(-1)!;
  expect(out.map(({ cls, fr }) => `${cls} ${fr}`).sort()).toEqual([
    ...Array(3).fill('ped false'),
    ...Array(3).fill('ped true'),
  ]);

  const [{ id }] = areas();
  const { hour } = ask<{ hour: number }>('city_area_list');
  // The opening starts two hours from now, so the present is outside it. At 23 the remainder gives
  // 1 to 2.
  ask('city_area_hours', { id, from: (hour + 2) % 24, to: (hour + 3) % 24 });
  expect(areas()[0]).toMatchObject({ on: false });
  expect(live(2).at(-1)).toHaveLength(6);
  const players = [...game.game.players.values()];
  // Both players have to go, since either would keep the area in sight. They return afterwards so
  // that an empty list means that the humans have left, not that they are too far off to be seen.
  for (const { move } of players) move.x += 70;
  live(1);
  for (const { move } of players) move.x -= 70;
  expect(live(2).at(-1)).toHaveLength(0);
});

test('a pedestrian goes there and back', () => {
  ask('city_ped_add', { faction: 'friendly', mode: 'pingpong' });
  const [{ id }] = peds();
  for (const x of [0, 5, 10]) ask('city_ped_wp', { id, x, z: 6 });
  const passed: number[] = [];
  for (const [ped] of live(30)) {
    // Answers with the point's x, of which 0 is a valid one; hence the comparison with undefined
    // below instead of a test for truth.
    const at = ped && [0, 5, 10].find((x) => far({ x, z: 6 }, ped) < 1.05);
    if (at !== undefined && at !== passed.at(-1)) passed.push(at);
  }
  expect(passed.slice(0, 5)).toEqual([0, 5, 10, 5, 0]);
});

test('a loot list decides what a killed animal leaves', () => {
  const entries = [{ code: 'snack', chance: 100, min: 3, max: 3 }];
  game.message(admin, {
    t: 'lb',
    a: 'save',
    list: { id: 0, name: 'Wolf', respawn: 60, respawnMax: 0, max: 0, entries },
  });
  const { saved } = told.find(({ t }) => t === 'lb')!;
  ask('species_loot', { species: 'wolf', list: saved });
  ask('region_add', { species: 'wolf', count: 1, r: 10, ...times });
  const { regions, speciesLoot } = ask<{ regions: NpcRegion[]; speciesLoot: object }>('region_list');
  expect([regions[0].alive, speciesLoot]).toEqual([1, { wolf: saved }]);

  const bagOf = () => seen.find(({ t, a }) => t === 'drops' && a === 'add')?.d as { id: string } | undefined;
  let bag: ReturnType<typeof bagOf>;
  for (let time = 0; time < 20 && !bag; time += STEP) {
    const [, , x, z] = (told.findLast(({ t }) => t === 'state')?.mobs as number[][] | undefined)?.[0] ?? [];
    // An aim of 0 looks along z and a quarter turn along x, so x comes first here. The position
    // stems from the previous tick's state, which is why the inbox is emptied only after the shot.
    admin.aim = Math.atan2(x - admin.move.x, z - admin.move.z);
    for (const family of game.game.families()) family.onCommand?.(admin, { t: 'input', shoot: true });
    told.length = 0;
    seen.length = 0;
    tick();
    bag = bagOf();
  }
  // Takes the administrator to the bag before he opens it. The second player's inbox holds just
  // the last tick, the one that brought the bag.
  Object.assign(admin.move, bag && (seen.find(({ t }) => t === 'drops')!.d as object), { y: 0 });
  game.message(admin, { t: 'loot', a: 'open', id: bag?.id });
  expect(told.at(-1)).toMatchObject({ a: 'contents', items: [{ code: 'snack', qty: 3 }] });
});

test('only administrators command, and a mistake is answered in words', () => {
  // A Map keeps the order of joining, so the second entry is the player without rights.
  const [, bob] = game.game.players.values();
  expect(ask('squad_add', { count: 1, r: 10, ...times }, bob)).toMatchObject({ err: true });
  expect(ask('squad_wp', { id: 7 })).toMatchObject({ err: true });
  expect(ask('city_ped_del')).toMatchObject({ err: true });
  expect(game.game.players.size).toBe(2);
});
