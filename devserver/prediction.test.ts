/*
 * Sends long runs of random commands to a real development server over a delayed connection and
 * demands that what the player computes ahead agrees with what the server confirms. The tests
 * differ in how the player moves: on foot, on a vehicle or on the rope. Where needed he is first
 * brought into position; then `play` takes a key generator and does the measuring. All share one
 * server.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { mulberry32 } from '../app/game/sim/random';
import type { MoveInput, VehicleRow } from '../app/game/sim/types';
import { createDevServer, type DevServer } from './server';
import { testCity } from './testCity';
import { connectPlayer } from './testPlayer';
import { VEHICLES } from './vehicleValues';

type TestPlayer = Awaited<ReturnType<typeof connectPlayer>>;

const COMMANDS = 2000;
let server: DevServer;
beforeAll(async () => {
  // Damage is known to the server first, and what it slows down is corrected: not what is measured here.
  for (const entry of Object.values(VEHICLES)) entry.slowMin = 1;
  // Half of the 100 ms is spent each way. The players send their 2000 commands far faster than
  // real time, so the burst has to let them all through.
  server = await createDevServer({ port: 0, delay: 100, burst: 1e6, city: testCity() });
});
afterAll(() => server.close());

/** Random keys, held for half a second each, with 100 ms between a command and its confirmation. */
async function play(player: TestPlayer, seed: number, keys: (random: () => number) => Partial<MoveInput>) {
  const random = mulberry32(seed);
  const before = player.confirmed;
  // The way to a vehicle or to the rope must not count in what is measured here, so both start
  // anew.
  player.worst = 0;
  player.checked = 0;
  let held = {};
  for (let i = 0; i < COMMANDS; i++) {
    if (i % 30 === 0) held = keys(random);
    player.step(held);
    // Without these pauses the loop would never yield, and no confirmation could be handled while
    // commands are still being made.
    if (i % 20 === 0) await new Promise((resolve) => setTimeout(resolve, 6));
  }
  await player.settle();
  expect(player.confirmed).toBe(before + COMMANDS);
  // Keeps the next check from passing just because nothing was compared.
  expect(player.checked).toBeGreaterThan(COMMANDS);
  expect(player.worst).toBeLessThan(1e-9);
}

/**
 * Gives -1, 0 or 1 in equal shares: 0.2 becomes -0.9 and so -1, 0.5 becomes 0, 0.9 becomes 1.2 and
 * so 1.
 */
const axis = (random: () => number) => Math.round(random() * 3 - 1.5);

async function mount(player: TestPlayer, kind: string): Promise<void> {
  const { veh } = await player.client.next('state');
  const row = (veh as VehicleRow[]).find(({ k }) => k === kind)!;
  await player.walkTo(row.x, row.z);
  player.client.send({ t: 'veh', a: 'mount', id: row.id });
  while (!player.state.vh) await player.client.soon();
}

test('on foot, with jumps, climbs and stairs', async () => {
  const player = await connectPlayer(server.url, 'Walker');
  let climbs = 0;
  await play(player, 1, (random) => {
    // Looked at only when the keys change, once in 30 commands; the count shows that the random
    // way did lead to climbs.
    if (player.state.mq) climbs++;
    const held = (share: number) => random() < share;
    const way = { dx: axis(random), dz: held(0.7) ? -1 : 1, aim: random() * 6 - 3 };
    return { ...way, sprint: held(0.5), jump: held(0.4), crouch: held(0.1) };
  });
  expect(climbs).toBeGreaterThan(0);
});

test.each(['scooter', 'bike', 'heli'])('riding: %s', async (kind) => {
  const player = await connectPlayer(server.url, `On ${kind}`);
  await mount(player, kind);
  const start = { ...player.state };
  await play(player, 11, (random) => {
    const jump = random() < (kind === 'heli' ? 0.5 : 0.1);
    return { dx: axis(random), dz: random() < 0.8 ? -1 : 1, sx: axis(random), jump, crouch: random() < 0.3 };
  });
  expect(player.state.vh?.kind).toBe(kind);
  expect(Math.hypot(player.state.x - start.x, player.state.z - start.z)).toBeGreaterThan(2);
});

test('on the rope', async () => {
  const player = await connectPlayer(server.url, 'Climber');
  await player.walkTo(-12, 7.8);
  player.step({ rope: true, rd: 0.6 });
  await player.settle();
  expect(player.state.mq?.rp).toBe(1);
  await play(player, 13, (random) => ({ dx: axis(random), dz: axis(random) }));
  expect(player.state.mq?.rp).toBe(1);
});
