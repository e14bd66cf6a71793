/*
 * Plays a client against a dev server in the same process, first at the banker, then as a pizza
 * courier. Both tests share one server and one player, and the second begins with the 80 dollars
 * that the first leaves in his pocket, so their order matters. A request goes out through `npc`,
 * and its outcome is read from the dialog, error, pizza and money messages that follow.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Message } from '../app/game/wire';
import { createDevServer, type DevServer } from './server';
import { connectClient, type TestClient } from './testClient';

const BANKER = 10;
const COUNTER = 11;
const DOORS = [20, 21, 22, 23, 24, 25];

/** Everybody stands in the middle of people and doors. */
const city = {
  objects: [
    { id: 1, k: 'spawn_pt', x: 0, z: 0, s: 1e-6 },
    { id: BANKER, k: 'npc_banker', x: 1, z: 0 },
    { id: COUNTER, k: 'pizzeria', x: -1, z: 0 },
    ...DOORS.map((id, i) => ({ id, k: 'pizza_drop', x: i - 2, z: 2 })),
  ],
  terrain: [],
  colliders: {},
};

let server: DevServer;
let client: TestClient;
beforeAll(async () => {
  server = await createDevServer({ port: 0, city });
  client = await connectClient(server.url, 'ana');
});
afterAll(() => server.close());

const npc = (id: number, a: string, fields = {}) => client.send({ t: 'npc', id, a, ...fields });
const answer = (a: string) => client.next('npc', (message) => message.a === a);
const cash = async () => (await client.next('money')).money;

test('the banker moves what is there, and no more', async () => {
  npc(BANKER, 'open');
  expect(await answer('dialog')).toMatchObject({ role: 'bank', cash: 480, bank: 2500 });
  // One dollar more than the 2500 in the account: the refusal must leave both balances as they
  // were, which the next deposit shows.
  npc(BANKER, 'bk_wd', { amount: 2501 });
  expect((await answer('err')).msg).toBe('Not enough Vault balance');
  npc(BANKER, 'bk_dep', { amount: 400 });
  expect(await answer('dialog')).toMatchObject({ cash: 80, bank: 2900 });
  npc(BANKER, 'bk_dep', { amount: 81 });
  expect((await answer('err')).msg).toBe('You do not have that much cash');
  expect(await cash()).toBe(80);
});

test('a pizza is paid at its door: with a tip when it was fast, not at all when it is cold', async () => {
  // Bound before the spy is set, or the mock would call itself.
  const clock = performance.now.bind(performance);
  let later = 0;
  // Raising `later` lets seconds pass on this clock without waiting for them.
  const now = vi.spyOn(performance, 'now').mockImplementation(() => clock() + later * 1000);
  const pizza = (a: string) => client.next('pizza', (message) => message.a === a);
  // Doors stand at x = -2 to 3 in the order of their ids, so a job at x = 1 belongs to index 3,
  // door 23.
  const doorOf = ({ x }: Message) => DOORS[Number(x) + 2];

  npc(COUNTER, 'open');
  const { slots, tip } = await answer('dialog');
  expect(new Set((slots as Message[]).map(({ x }) => x)).size).toBe(5);

  npc(COUNTER, 'pz_take', { slot: 3 });
  const first = await pizza('job');
  expect(await answer('dialog')).toMatchObject({ active: 3 });
  npc(COUNTER, 'pz_take', { slot: 1 });
  expect((await answer('err')).msg).toBe('Finish your delivery first');
  npc(DOORS.find((door) => door !== doorOf(first))!, 'open');
  expect((await answer('err')).msg).toBe('Nobody here has ordered a pizza');
  npc(doorOf(first), 'open');
  await pizza('end');
  // Pay of 50 with a tip of 0.2 would make 80 + 60 = 140.
  const paid = 80 + Math.round(Number(first.pay) * (1 + Number(tip)));
  expect(await cash()).toBe(paid);

  npc(COUNTER, 'pz_take', { slot: 3 });
  expect((await answer('err')).msg).toBe('This pizza is not ready yet');
  npc(COUNTER, 'pz_take', { slot: 1 });
  const slow = await pizza('job');
  // One second past `par` the tip is gone, but the pay is still due.
  later += Number(slow.par) + 1;
  npc(doorOf(slow), 'open');
  expect((await pizza('end')).msg).toBe(`Delivered: $${slow.pay}`);
  expect(await cash()).toBe(paid + Number(slow.pay));

  npc(COUNTER, 'pz_take', { slot: 2 });
  // Once the time in `left` has run out the job ends by itself, with no door opened.
  later += Number((await pizza('job')).left);
  expect((await pizza('end')).msg).toContain('cold');
  now.mockRestore();
});
