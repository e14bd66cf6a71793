import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Message } from '../app/game/wire';
import { createDevServer, type DevServer } from './server';
import { connectClient, type TestClient } from './testClient';

const [TRADER, STATION, FAR] = [2, 3, 4];

let server: DevServer;
beforeAll(async () => {
  const objects = [
    { id: 1, k: 'spawn_pt', x: 0, z: 0, s: 1e-6 },
    { id: TRADER, k: 'npc_trader', x: 1, z: 1 },
    { id: STATION, k: 'trade_station', x: -1, z: 1 },
    { id: FAR, k: 'npc_trader', x: 40, z: 0 },
  ];
  server = await createDevServer({ port: 0, city: { objects, terrain: [], colliders: {} } });
});
afterAll(() => server.close());

interface Inv extends Message {
  money: number;
  items: { id: number; code: string; qty: number; slot: string | null }[];
}

/** Sends a wish; answers its outcome, and what the player has then. */
async function wish(client: TestClient, message: Record<string, unknown>) {
  client.inbox.length = 0;
  client.send({ t: 'npc', ...message });
  const { a, msg } = await client.next('npc');
  // What the welcome brought may have come after the first look.
  client.inbox.length = 0;
  client.send({ t: 'inv', a: 'move', id: 0, col: 1, row: 1 });
  const { money, items } = await client.next<Inv>('inv');
  const count = (code: string) => items.reduce((sum, item) => sum + (item.code === code ? item.qty : 0), 0);
  return { answer: `${a}: ${msg}`, money, items, count };
}

const buy = (client: TestClient, lines: unknown, id = TRADER) => wish(client, { a: 'buybatch', id, lines });

test('a purchase happens whole, at the price of the shop, or not at all', async () => {
  const client = await connectClient(server.url, 'Buyer');
  const snacks = await buy(client, [
    { code: 'snack', qty: 5 },
    { code: 'cap_fat', qty: 1 },
  ]);
  expect([snacks.answer, snacks.money, snacks.count('snack')]).toEqual([
    'ok: 6 items bought for $ 16',
    464,
    5,
  ]);
  const refused: [unknown, string, number?][] = [
    [[{ code: 'nvg_1', qty: 1 }], 'err: You are $ 436 short'],
    [
      [
        { code: 'snack', qty: 1 },
        { code: 'can_red', qty: 30 },
      ],
      'err: Not enough room in your backpack',
    ],
    [[{ code: 'junk_wire', qty: 1 }], 'err: Copper Wire is not for sale'],
    [[{ code: 'snack', qty: 1 }], 'err: Too far away', FAR],
  ];
  for (const [lines, answer, id] of refused) {
    const after = await buy(client, lines, id);
    expect([after.answer, after.money, after.items]).toEqual([answer, 464, snacks.items]);
  }
  client.close();
});

test('the station pays for what is still there', async () => {
  const client = await connectClient(server.url, 'Seller');
  const { items } = await client.next<Inv>('inv');
  const idOf = (code: string) => items.find((item) => item.code === code)!.id;
  const sold = await wish(client, {
    ...{ a: 'sellbatch', id: STATION },
    lines: [
      { item: idOf('junk_wire'), qty: 4 },
      { item: idOf('junk_paper'), qty: 5 },
      { item: idOf('pack_day'), qty: 1 },
    ],
  });
  expect(sold.answer).toBe('err: Only 1 of 3 stacks taken: $24 paid out');
  expect([sold.money, sold.count('junk_wire'), sold.count('junk_paper')]).toEqual([504, 2, 4]);
  client.close();
});
