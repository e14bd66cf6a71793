/*
 * Runs a real server with a tiny city and lets clients drop, search and take things over their
 * connections. One server serves both tests, while each test connects its own clients. The
 * messages are awaited in the order they are caused, since a reply left unread can be taken for a
 * later one.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Message } from '../app/game/wire';
import { createDevServer, type DevServer } from './server';
import { connectClient, type TestClient } from './testClient';

let server: DevServer;
beforeAll(async () => {
  // The toolboxes differ only in id and distance: the one at x 1 is to be within reach of the
  // spawn point, the one at x 9 is not.
  const objects = [
    { id: 1, k: 'spawn_pt', x: 0, z: 0, s: 1e-6 },
    { id: 2, k: 'loot_toolbox', x: 1, z: 0, l: 4 },
    { id: 3, k: 'loot_toolbox', x: 9, z: 0, l: 4 },
  ];
  server = await createDevServer({ port: 0, city: { objects, terrain: [], colliders: {} } });
});
afterAll(() => server.close());

type Stacks = Message & { items: { id: number; code: string; qty: number; fuel: number | null }[] };
type Contents = Message & { items: { code: string; qty: number; n: number }[] };
/**
 * Adds up all stacks of a code, as pieces may be spread over several.
 */
const piecesOf = ({ items }: Stacks, code: string) =>
  items.filter((item) => item.code === code).reduce((sum, { qty }) => sum + qty, 0);

/**
 * Returns the first loot message, be it contents or a refusal, so the caller has to look at a.
 */
async function search(client: TestClient, id: unknown): Promise<Contents> {
  client.send({ t: 'loot', a: 'open', id });
  return client.next<Contents>('loot');
}

test('what one drops another takes, with what is left in it, and both see the bag go', async () => {
  const giver = await connectClient(server.url, 'Giver');
  const taker = await connectClient(server.url, 'Taker');
  const before = await giver.next<Stacks>('inv');
  const mine = await taker.next<Stacks>('inv');
  const can = before.items.find(({ code, fuel }) => code === 'can_yellow' && fuel === 64)!;
  const cans = before.items.find(({ code }) => code === 'can_black')!;
  giver.send({ t: 'inv', a: 'drop', id: can.id });
  // The bag's id is learnt from what the other player hears, which also shows that the drop is
  // announced to him.
  const { id } = (await taker.next('drops', ({ a }) => a === 'add')).d as { id: string };
  giver.send({ t: 'inv', a: 'drop', id: cans.id });
  // One inventory for each of the two drops; after the second, both things lie in the bag.
  await giver.next('inv');
  await giver.next('inv');
  // The giver opens the bag too, so that he is told when its contents change through the taker.
  await search(giver, id);
  const { items } = await search(taker, id);
  expect(items.map(({ code, qty }) => [code, qty])).toEqual([
    ['can_yellow', 1],
    ['can_black', 3],
  ]);

  taker.send({ t: 'loot', a: 'take', id, n: items[0].n });
  // The same piece is asked for twice on purpose: the first wish succeeds, the second must fail
  // and not double the can.
  taker.send({ t: 'loot', a: 'take', id, n: items[0].n });
  const after = await taker.next<Stacks>('inv');
  // One such can was his own from the start, the other comes from the giver with its 64 intact.
  expect(after.items.filter(({ code, fuel }) => code === 'can_yellow' && fuel === 64)).toHaveLength(2);
  expect((await taker.next('loot', ({ a }) => a === 'err')).msg).toBe('It is no longer there');
  expect((await giver.next<Contents>('loot')).items).toHaveLength(1);
  taker.send({ t: 'loot', a: 'takeall', id });
  expect(piecesOf(await taker.next<Stacks>('inv'), 'can_black')).toBe(piecesOf(mine, 'can_black') + 3);
  expect((await giver.next<Contents>('loot')).items).toEqual([]);
  expect((await giver.next('drops', ({ a }) => a === 'del')).id).toBe(id);
  giver.close();
  taker.close();
});

test('only what stands within reach is searched', async () => {
  const client = await connectClient(server.url, 'Far');
  expect((await search(client, 2)).a).toBe('contents');
  expect(await search(client, 3)).toMatchObject({ a: 'err', msg: 'Too far away' });
  client.close();
});
