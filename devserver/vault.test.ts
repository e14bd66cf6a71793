import { afterAll, beforeAll, expect, test } from 'vitest';
import { readTypes } from '../app/game/items/inventoryModel';
import { mulberry32 } from '../app/game/sim/random';
import type { Message } from '../app/game/wire';
import { ITEM_TYPES } from './itemTypes';
import { createDevServer, type DevServer } from './server';
import { connectClient, type TestClient } from './testClient';

interface Item {
  id: number;
  code: string;
  qty: number;
  col: number;
  row: number;
  slot: string | null;
  paint: string | null;
  tab: number;
}
type Told = Message & { items: Item[]; tabs: number; rows: number };

const types = readTypes(ITEM_TYPES);
const city = {
  objects: [
    { id: 1, k: 'spawn_pt', x: 0, z: 0, s: 1e-6 },
    { id: 2, k: 'bank_vault', x: 1, z: 0 },
    { id: 3, k: 'npc_banker', x: 0, z: 1 },
  ],
  terrain: [],
  colliders: {},
};

let server: DevServer;
beforeAll(async () => {
  server = await createDevServer({ port: 0, burst: 1e6, city });
});
afterAll(() => server.close());

async function atShelf(name: string) {
  const client = await connectClient(server.url, name);
  let backpack = await client.next<Told>('inv');
  client.listen((message) => {
    if (message.t === 'inv') backpack = message as Told;
  });
  await client.next('vault', ({ a, ok }) => a === 'access' && ok === true);
  return {
    client,
    /** What is there after a wish. */
    async wish(a: string, fields = {}): Promise<{ shelf: Told; backpack: Told }> {
      client.send({ t: 'vault', a, ...fields });
      const shelf = await client.next<Told>('vault', (message) => message.a === 'state');
      return { shelf, backpack };
    },
  };
}

const refusal = async (client: TestClient) => (await client.next('vault', ({ a }) => a === 'err')).msg;

test('whatever is wished for, nothing is lost, doubled or laid over something else; a new login finds it all', async () => {
  const { client, wish } = await atShelf('ana');
  const random = mulberry32(11);
  const upTo = (count: number) => Math.floor(random() * count);
  const sums = ({ shelf, backpack }: { shelf: Told; backpack: Told }) => {
    const counts = new Map<string, number>();
    for (const { code, paint, qty } of [...shelf.items, ...backpack.items]) {
      const key = `${code} ${paint}`;
      counts.set(key, (counts.get(key) ?? 0) + qty);
    }
    return [...counts].sort();
  };
  let now = await wish('open');
  const before = sums(now);
  let moved = 0;
  for (let turn = 0; turn < 400; turn++) {
    const { shelf, backpack } = now;
    const place = upTo(2) ? { col: 1 + upTo(8), row: 1 + upTo(12) } : {};
    const near = { col: 1 + upTo(8), row: 1 + upTo(12) };
    const { id, qty } = shelf.items[upTo(shelf.items.length)] ?? { id: 0, qty: 0 };
    const own = backpack.items[upTo(backpack.items.length)];
    const wishes: [string, object][] = [
      ['put', { id: own.id, tab: 1, ...place }],
      ['take', { id, ...place }],
      ['move', { id, ...near }],
      ['split', { id, qty: 1 + upTo(qty), ...near }],
    ];
    now = await wish(...wishes[upTo(4)]);
    if (JSON.stringify(now.shelf.items) !== JSON.stringify(shelf.items)) moved++;
    const cells = now.shelf.items.flatMap(({ code, col, row }) => {
      const { w, h } = types.typeOf(code);
      return Array.from({ length: w * h }, (_, i) => `${col + (i % w)} ${row + Math.floor(i / w)}`);
    });
    expect(new Set(cells).size).toBe(cells.length);
  }
  expect(sums(now)).toEqual(before);
  expect(moved).toBeGreaterThan(100);
  client.close();
  await client.closed;
  const again = await atShelf('ana');
  expect((await again.wish('open')).shelf.items).toEqual(now.shelf.items);
  again.client.close();
});

test('rooms are bought one after the other, with the cash of the pocket', async () => {
  const { client, wish } = await atShelf('bo');
  expect((await wish('buytab')).shelf.tabs).toBe(1);
  expect(await refusal(client)).toBe('You do not have enough cash');
  client.send({ t: 'npc', a: 'bk_wd', id: 3, amount: 2500 });
  const { shelf } = await wish('buytab');
  expect([shelf.tabs, shelf.maxTabs, shelf.prices]).toEqual([2, 3, [0, 2500, 5000]]);
  expect((await client.next('money', ({ money }) => money === 480)).money).toBe(480);
  const { id } = shelf.items[0];
  await wish('move', { id, col: 1, row: 64 });
  expect(await refusal(client)).toBe('It does not fit there');
  const { backpack } = await wish('take', { id });
  const taken = backpack.items.at(-1)!;
  const there = (await wish('put', { id: taken.id, tab: 2, col: 4, row: 60 })).shelf.items;
  expect(there.find(({ tab }) => tab === 2)).toMatchObject({ code: taken.code, col: 4, row: 60 });
  client.close();
});

test('the motif of a sticker on the shelf is asked for by the negative id', async () => {
  const { client, wish } = await atShelf('cy');
  const { shelf } = await wish('open');
  const { id } = shelf.items.find(({ paint }) => paint?.startsWith('stk:'))!;
  client.send({ t: 'sticker', a: 'art', id: -id });
  expect(await client.next('sticker')).toMatchObject({ a: 'art', id: -id, data: expect.any(String) });
  client.close();
});
