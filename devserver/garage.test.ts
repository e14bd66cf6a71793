/*
 * Plays a vehicle owner at the mechanic over real connections: repair, new login, a ride out of
 * the garage and the delivery back. At the end a second account tries to store the same vehicle
 * and is refused.
 */
import { expect, test } from 'vitest';
import type { Message } from '../app/game/wire';
import { createDevServer } from './server';
import { connectClient, type TestClient } from './testClient';
import { connectPlayer } from './testPlayer';

interface Row {
  id: number;
  here: boolean;
  hp: number;
  max: number;
  cost: number;
  job?: { mode: string; left: number };
}
type Dialog = Message & { money: number; list: Row[] };

test('the workshop repairs for its price, keeps the vehicle over a new login, and brings it from afar', async () => {
  const objects = [
    { id: 1, k: 'spawn_pt', x: 0, z: 0, s: 1e-6 },
    { id: 2, k: 'npc_mechanic', x: 0, z: 3 },
    { id: 3, k: 'garage_zone', x: 9, z: 3 },
  ];
  const server = await createDevServer({
    port: 0,
    burst: 1e6,
    city: { objects, terrain: [], colliders: {} },
  });
  // Skips other `npc` messages until the matching answer or an error arrives, so a refusal shows
  // up as `err` instead of a timeout.
  const ask = async (client: TestClient, a: string, fields = {}) => {
    client.send({ t: 'npc', a, id: 2, ...fields });
    return client.next<Dialog>(
      'npc',
      (answer) => answer.a === (a === 'open' ? 'dialog' : 'ok') || answer.a === 'err',
    );
  };
  const first = await connectClient(server.url, 'Owner');
  const { money, list } = await ask(first, 'open');
  const [{ id: vid, hp, max, cost }] = list;
  // The first vehicle has to start damaged, or there would be nothing to repair.
  expect(hp).toBeLessThan(max);
  expect((await ask(first, 'repair', { vid })).a).toBe('ok');
  // After the `ok` a fresh dialog follows on its own.
  expect(await first.next('npc')).toMatchObject({ money: money - cost, list: [{ id: vid, hp: max }] });
  // A second press finds nothing left to pay for.
  expect((await ask(first, 'repair', { vid })).a).toBe('err');
  first.close();

  const owner = await connectPlayer(server.url, 'Owner');
  const { client } = owner;
  expect((await ask(client, 'open')).list).toMatchObject([{ id: vid, here: true, hp: max }]);
  const ride = async (a: string) => {
    client.send({ t: 'veh', a, id: vid });
    while (Boolean(owner.state.vh) !== (a === 'mount')) await client.soon();
  };
  await owner.walkTo(7, 3);
  await ride('mount');
  // 150 steps at 60 a second are 2.5 s of riding, enough for the vehicle to count as away.
  for (let i = 0; i < 150; i++) owner.step({ dz: -1 });
  await owner.settle();
  await ride('dismount');
  await owner.walkTo(0, 0);
  await ask(client, 'spawn', { vid });
  const { money: before, list: away } = await client.next<Dialog>('npc');
  expect(away).toMatchObject([{ here: false, job: { mode: 'spawn', left: 45 } }]);
  // The delivery still has its 45 s to run, so collecting is refused.
  expect((await ask(client, 'collect', { vid })).a).toBe('err');
  // Rushing costs 60 and brings the vehicle at once.
  await ask(client, 'spawn', { vid, rush: 1 });
  expect(await client.next('npc')).toMatchObject({ money: before - 60, list: [{ here: true }] });

  const thief = await connectClient(server.url, 'Thief');
  expect((await ask(thief, 'store', { vid })).a).toBe('err');
  await server.close();
});
