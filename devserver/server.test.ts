/*
 * Tests the development server mostly from outside, through real WebSocket clients: logins, what
 * players see of one another, refused messages, the streaming of objects, and vehicles. A typical
 * test sends commands and then waits with `seen` for a snapshot that shows their effect. These
 * tests share one server, so accounts and moved vehicles outlast a single test. The one about
 * commands ahead of time builds a game of its own without a network, because it has to control the
 * clock.
 */
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import type { MoveState, VehicleRow } from '../app/game/sim/types';
import type { Message } from '../app/game/wire';
import { movementFamily } from './families/movement';
import { createGame } from './game';
import { CMD_RATE, MOVE } from './gameRules';
import { createDevServer, type DevServer } from './server';
import { testCity } from './testCity';
import { connectClient, type TestClient } from './testClient';
import { connectPlayer } from './testPlayer';

interface Row extends MoveState {
  id: number;
  seq: number;
  name: string;
}
type State = Message & { players: Row[]; veh: VehicleRow[] };

let server: DevServer;
beforeAll(async () => {
  // The loops below send hundreds of commands at once; a small burst would hold them back.
  server = await createDevServer({ port: 0, burst: 1e6, city: testCity() });
});
afterAll(() => server.close());

const rowOf = (state: State, name: string) => state.players.find((row) => row.name === name);

/** The next snapshot that fits, leaving out those that lie there already. */
function seen(client: TestClient, fits: (state: State) => boolean): Promise<State> {
  // This empties the whole inbox, so waiting messages of other types are lost as well.
  client.inbox.length = 0;
  return client.next<State>('state', fits);
}

test('a first login makes the account; afterwards its password counts', async () => {
  const first = await connectClient(server.url, 'Ada', 'right');
  const fields = 'id maxHp rank mod day wx ev weapon models sounds cmdRate map seed move veh col view'.split(
    ' ',
  );
  expect(Object.keys(first.welcome)).toEqual(expect.arrayContaining(fields));
  // The small letter matters: were "ada" taken for a new name, this login would make an account
  // instead of failing.
  await expect(connectClient(server.url, 'ada', 'wrong')).rejects.toThrow('Wrong password.');
  await expect(connectClient(server.url, 'Nobody', '')).rejects.toThrow('Enter a username');
  const second = await connectClient(server.url, 'Ada', 'right');
  // The same account cannot be in the game twice: the later login wins, and the earlier client is
  // told before its connection closes.
  expect((await first.next('error')).msg).toContain('somewhere else');
  await first.closed;
  second.close();
});

test('a port that is taken is told, not thrown into the void', async () => {
  // Takes the port the shared server is listening on, so this one is certainly in use.
  await expect(createDevServer({ port: Number(new URL(server.url).port) })).rejects.toThrow('EADDRINUSE');
});

test('a second player sees the first one walk, and only while he is near', async () => {
  const walker = await connectPlayer(server.url, 'Walker');
  const watcher = await connectClient(server.url, 'Watcher');
  const from = rowOf(await seen(watcher, (state) => rowOf(state, 'Walker') !== undefined), 'Walker')!;
  for (let i = 0; i < 60; i++) walker.step({ dz: -1 });
  // Waiting for command 60 makes sure the whole walk is in the snapshot. As no further command is
  // sent until then, the number cannot run past 60 unseen.
  const to = rowOf(await seen(watcher, (state) => rowOf(state, 'Walker')?.seq === 60), 'Walker')!;
  expect(Math.hypot(to.x - from.x, to.z - from.z)).toBeGreaterThan(1);
  watcher.send({ t: 'view', v: 0.1 });
  for (let i = 0; i < 700; i++) walker.step({ dz: -1, aim: 1.1 });
  await seen(watcher, (state) => rowOf(state, 'Walker') === undefined);
  // The watcher still finds himself, so the walker is missing because of the distance and not
  // because the snapshots are empty.
  expect(rowOf(await seen(watcher, () => true), 'Watcher')).toBeDefined();
  walker.client.close();
  watcher.close();
});

describe('whoever sends nonsense is dropped, and nobody else', () => {
  // A message in order, from which the first two cases each spoil one field; so it is that field
  // which gets the sender dropped.
  const input = { t: 'input', seq: 1, dx: 0, dz: 0, sx: 0, aim: 0, ad: 0, rel: true };
  test.each<[string, unknown]>([
    ['a speed beyond the keys', { ...input, dx: 50 }],
    ['no aim', { ...input, aim: null }],
    ['chunks without end', { t: 'objs', cs: 32, q: 1, c: Array.from({ length: 5000 }, () => [0, 0]) }],
    ['a chunk that is none', { t: 'objs', cs: 32, q: 1, c: [[0.5, 'x']] }],
    ['null', null],
  ])('%s', async (_, message) => {
    const other = await connectClient(server.url, 'Bystander');
    const client = await connectClient(server.url, 'Fool');
    client.send(message as Message);
    await client.closed;
    // Shows two things at once: the sender has left the game, and the bystander still receives
    // snapshots.
    await seen(other, (state) => rowOf(state, 'Fool') === undefined);
    other.close();
  });

  test('before the login nothing else is heard', async () => {
    const socket = new WebSocket(server.url);
    const answers: unknown[] = [];
    socket.on('message', (data) => answers.push(data));
    await new Promise((resolve) => socket.once('open', resolve));
    socket.send(JSON.stringify({ t: 'mapall' }));
    // Silence cannot be awaited, so the test gives an answer 100 ms to turn up.
    await new Promise((resolve) => setTimeout(resolve, 100));
    expect(answers).toEqual([]);
    socket.close();
  });
});

test('commands ahead of time do not move anybody faster', () => {
  // Time stands still unless the test moves it, so the allowance for commands can be worked out
  // exactly.
  const clock = vi.spyOn(performance, 'now').mockReturnValue(1000);
  const { join, message } = createGame({ city: testCity(), makers: [movementFamily], burst: 10 });
  const connection = { send() {}, sendBytes() {}, close() {} };
  const player = join({ id: 1, name: 'Hasty', first: false, isNew: true }, connection);
  const { x, z } = player.move;
  let seq = 0;
  /** Sends 200 commands at once; answers how many steps he has come since the start. */
  const hurry = () => {
    const keys = { dx: 0, dz: -1, sx: 0, aim: 1.1, ad: 2, rel: true };
    for (let i = 0; i < 200; i++) message(player, { t: 'input', seq: ++seq, ...keys });
    // One step covers speed / CMD_RATE metres, so dividing the distance by that gives the number
    // of steps.
    return (Math.hypot(player.move.x - x, player.move.z - z) * CMD_RATE) / MOVE.speed;
  };
  // Of 200 commands only the burst of 10 is carried out while the clock stands still.
  expect(hurry()).toBeCloseTo(10);
  clock.mockReturnValue(1100);
  // 100 ms later there is room for 6 more, that is 60 a second, which makes 16 since the start;
  // the other commands of the second load move nobody.
  expect(hurry()).toBeCloseTo(16);
  clock.mockRestore();
});

test('chunks, then what belongs to them, then the end of the request; the map gets everything', async () => {
  const client = await connectClient(server.url, 'Streamer');
  client.send({
    t: 'objs',
    cs: 32,
    c: [
      [0, 0],
      [-1, 0],
    ],
    q: 5,
  });
  await client.next('objs_done', ({ q }) => q === 5);
  // The lists were sent before the end of the request, so they already lie in the inbox once that
  // has arrived.
  const lists = client.inbox.filter(({ t }) => t === 'objs').map(({ cx, list }) => [cx, (list as []).length]);
  expect(lists).toEqual([
    [0, 3],
    [-1, 1],
  ]);
  client.send({ t: 'mapall' });
  const { from, list } = await client.next('mapobjs');
  // The map's list starts at 0 and holds objects and terrain together, whatever chunks were asked
  // for before.
  expect([from, (list as []).length]).toEqual([0, testCity().objects.length + testCity().terrain.length]);
  client.close();
});

test('pilot and passenger fly together, with light, and get out on the ground only', async () => {
  const pilot = await connectPlayer(server.url, 'Pilot');
  const guest = await connectPlayer(server.url, 'Guest');
  const heli = (await seen(pilot.client, () => true)).veh.find(({ k }) => k === 'heli')!;
  pilot.client.send({ t: 'veh', a: 'mount', id: heli.id });
  await pilot.walkTo(heli.x, heli.z);
  // He asked before he walked there, and that request must not be made good once he arrives.
  expect(pilot.state.vh).toBeNull();
  // The order decides the seats: the pilot mounts first and gets the controls, the guest becomes
  // the passenger.
  for (const player of [pilot, guest]) {
    await player.walkTo(heli.x, heli.z);
    player.client.send({ t: 'veh', a: 'mount', id: heli.id });
    while (!player.state.vh) await player.client.soon();
  }
  guest.client.send({ t: 'veh', a: 'light' });
  const takeOff = pilot.confirmed;
  // The first 60 commands only climb; the other 240 also fly forward.
  for (let i = 0; i < 300; i++) pilot.step({ jump: true, dz: i < 60 ? 0 : -1 });
  await pilot.settle();
  // The numbers go on from those used for walking, hence the offset. A missing row counts as 0 and
  // keeps the test waiting.
  const high = await seen(guest.client, (state) => (rowOf(state, 'Pilot')?.seq ?? 0) >= takeOff + 300);
  const [up, along] = [rowOf(high, 'Pilot')!, rowOf(high, 'Guest')!];
  expect(up.y).toBeGreaterThan(10);
  // The passenger sends no commands during the flight; his place is the pilot's, and `dr` names
  // the one who flies.
  expect([along.x, along.z, along.y, along.vh?.dr]).toEqual([up.x, up.z, up.y, up.id]);
  expect(high.veh.find(({ id }) => id === heli.id)).toMatchObject({
    d: up.id,
    ps: along.id,
    l: true,
    x: up.x,
  });
  expect(up.vh!.fuel).toBeLessThan(120);

  pilot.client.send({ t: 'veh', a: 'dismount' });
  // In the air getting off is refused with a message, and both stay aboard.
  expect((await pilot.client.next('city')).msg).toContain('Land');
  // The pilot vanishes in mid-flight. The guest must then end up on foot near the ground, and the
  // helicopter back where it first stood, with its light off.
  pilot.client.close();
  const landed = await seen(guest.client, (state) => !rowOf(state, 'Guest')!.vh);
  expect(rowOf(landed, 'Guest')!.y).toBeLessThan(7);
  expect(landed.veh.find(({ id }) => id === heli.id)).toMatchObject({ x: heli.x, z: heli.z, l: false });
  guest.client.close();
});

test('a crash damages the bike, and getting off leaves it there', async () => {
  const rider = await connectPlayer(server.url, 'Rider');
  const bike = (await seen(rider.client, () => true)).veh.find(({ k }) => k === 'bike')!;
  await rider.walkTo(bike.x, bike.z);
  rider.client.send({ t: 'veh', a: 'mount', id: bike.id });
  while (!rider.state.vh) await rider.client.soon();
  // Straight into the fence at the other side of the yard.
  for (let i = 0; i < 180; i++) rider.step({ dz: -1 });
  await rider.settle();
  expect(rider.state.vh.hp).toBeLessThan(100);
  rider.client.send({ t: 'veh', a: 'dismount' });
  const parked = await seen(rider.client, (state) => !rowOf(state, 'Rider')!.vh);
  const left = parked.veh.find(({ id }) => id === bike.id)!;
  expect(left.h).toBeLessThan(100);
  // Unlike the helicopter whose pilot vanished, the bike stays where its rider got off, more than
  // 4 m from its old place, and keeps its damage.
  expect(left.x - bike.x).toBeGreaterThan(4);
  expect(left.d).toBeUndefined();
  rider.client.close();
});
