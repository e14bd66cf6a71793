/*
 * Runs a development server inside the test process and talks to it over a real client connection.
 * The first test follows fuel from the pump into a can, compares litres, price and money, then
 * burns some on a ride and pours from the can. The second one starts a filling with a nearly full
 * tank and expects a bill of zero.
 */
import { expect, test } from 'vitest';
import type { Message } from '../app/game/wire';
import { createDevServer } from './server';
import { connectPlayer } from './testPlayer';

type Reading = Message & { c: number; l: number; cans: { id: number; f: number }[] };
type Items = Message & { items: { id: number; code: string; fuel: number }[]; money: number };

test('the pocket pays what the pump shows; what is in the can drives the motorbike', async () => {
  const objects = [
    { id: 1, k: 'spawn_pt', x: 0, z: 0, s: 1e-6 },
    { id: 2, k: 'gas_pump', x: 3, z: 0 },
    { id: 3, k: 'fuel_zone', x: 0, z: 0 },
    { id: 4, k: 'gs_jerrycans', x: 0, z: 1, l: 5 },
    { id: 5, k: 'garage_zone', x: -2, z: 0 },
  ];
  // Port 0 lets the system choose a free port, so the address comes from `server.url`. The huge
  // burst lets hundreds of steps be sent without waiting for real time.
  const server = await createDevServer({
    port: 0,
    burst: 1e6,
    city: { objects, terrain: [], colliders: {} },
  });
  const player = await connectPlayer(server.url, 'Rider');
  const { client } = player;
  const can = async () => (await client.next<Items>('inv')).items.find(({ code }) => code === 'fuel_can')!;

  client.send({ t: 'loot', a: 'takeall', id: 4 });
  const { id } = await can();
  client.send({ t: 'fuel', a: 'start', ids: [id] });
  const { c, l, cans } = await client.next<Reading>('fuel', ({ c }) => c >= 2);
  // The price is rounded up, so a price of 2 already shows at just over 1 / 1.85 = 0.54 litres;
  // 0.6 litres make 1.11, which costs 2.
  expect(l).toBeGreaterThan(1 / 1.85);
  expect(c).toBe(Math.ceil(l * 1.85));
  expect(cans[0].f).toBeCloseTo(l, 2);
  client.send({ t: 'fuel', a: 'stop' });
  // Filling goes on between the reading above and the stop, so the money is compared with this
  // last bill and not with `c`.
  const bill = await client.next<Reading>('fuel', ({ a }) => a === 'end');
  const { items, money } = await client.next<Items>('inv');
  expect(money).toBe(480 - bill.c);
  const full = items.find((item) => item.id === id)!.fuel;

  const mount = async (a: string) => {
    const { id } = player.world.vehData.find(
      ({ x, z }) => Math.hypot(x - player.state.x, z - player.state.z) < 3,
    )!;
    client.send({ t: 'veh', a, id });
    // Waits until the state agrees with the wish; a refused request would keep this loop going
    // until the test times out.
    while (Boolean(player.state.vh) !== (a === 'mount')) await client.soon();
  };
  await mount('mount');
  // 200 steps out and 200 back use fuel yet end near the start.
  for (let i = 0; i < 400; i++) player.step({ dz: i < 200 ? -1 : 1 });
  await player.settle();
  await mount('dismount');
  client.send({ t: 'inv', a: 'use', id });
  expect((await client.next('city')).msg).toMatch(/^0\.\d litres poured/);
  expect((await can()).fuel).toBeLessThan(full);
  await server.close();
});

test('a full tank costs nothing', async () => {
  const objects = [
    { id: 1, k: 'spawn_pt', x: 0, z: 0, s: 1e-6 },
    { id: 2, k: 'vspawn_bike', x: 0, z: 2 },
    { id: 3, k: 'gas_pump', x: 6, z: 2 },
    { id: 4, k: 'fuel_zone', x: 0, z: 2, s: 3 },
  ];
  const server = await createDevServer({
    port: 0,
    burst: 1e6,
    city: { objects, terrain: [], colliders: {} },
  });
  const player = await connectPlayer(server.url, 'Rider');
  player.client.send({ t: 'veh', a: 'mount', id: player.world.vehData.find(({ x }) => x === 0)!.id });
  while (!player.state.vh) await player.client.soon();
  // The way to the pump has used less than the pump shows.
  for (let i = 0; i < 40; i++) player.step({ dz: i < 20 ? -1 : 1 });
  await player.settle();
  player.client.send({ t: 'fuel', a: 'start', ids: [] });
  // No stop was sent: the filling must end by itself.
  const bill = await player.client.next<Reading>('fuel', ({ a }) => a === 'end');
  expect(bill).toMatchObject({ why: 'Tank voll', c: 0, l: 0 });
  await server.close();
});
