/*
 * Takes a sticker all the way through a running dev server over sockets: buy paper, save a design,
 * print it, cut the sheet, stick one on a wall. Both tests share one server and city but log in
 * under different names, so neither relies on the other's goods. The common first half is in
 * printed, which works through ask; the tests then check results and refusals.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Message } from '../app/game/wire';
import { createDevServer, type DevServer } from './server';
import { START_MOTIFS } from './startItems';
import { connectClient, type TestClient } from './testClient';

const [TRADER, PC, PRINTER, CUTTER, WALL] = [10, 11, 12, 13, 14];
/**
 * Nobody walks in these tests, so the trader, the machines and the wall all stand within 2 units
 * of the spawn point at 0, 0.
 */
const city = {
  objects: [
    { id: 1, k: 'spawn_pt', x: 0, z: 0, s: 1e-6 },
    { id: TRADER, k: 'npc_trader', x: 2, z: 0 },
    { id: PC, k: 'sticker_pc', x: 1, z: 1 },
    { id: PRINTER, k: 'sticker_printer', x: -1, z: 1 },
    { id: CUTTER, k: 'sticker_cutter', x: 0, z: 2 },
    { id: WALL, k: 'wall_brick', x: 0, z: -1 },
  ],
  terrain: [],
  colliders: {},
};

let server: DevServer;
beforeAll(async () => {
  // Port 0 lets the system pick a free port; clients take the real address from server.url.
  server = await createDevServer({ port: 0, city });
});
afterAll(() => server.close());

type Owned = Message & { items: Message[] };

/** Sends a wish and waits for its answer. */
function ask(client: TestClient, id: number, a: string, fields: object = {}): Promise<Message> {
  // The fields are spread first so that they cannot replace t, a or id.
  client.send({ ...fields, t: 'npc', a, id });
  // Takes the oldest waiting 'npc' message, whatever it answers, so one client has to send its
  // wishes one after the other.
  return client.next('npc');
}

const design = (sizeM: number) => ({ did: null, name: 'Star', sizeM, data: START_MOTIFS.get('Star') });

/** Buys paper, draws, prints, and looks at what the cutter has to cut. */
async function printed(client: TestClient, sizeM: number) {
  await ask(client, TRADER, 'buybatch', { lines: [{ code: 'sticker_paper', qty: 1 }] });
  const { did, designs } = await ask(client, PC, 'sd_save', design(sizeM));
  const done = await ask(client, PRINTER, 'sp_print', { did });
  const { sheets } = await ask(client, CUTTER, 'open');
  return { did, designs, done, iid: (sheets as { iid: number }[]).at(-1)?.iid };
}

test('a design becomes a sheet, the sheet stickers, and everybody sees its strokes on the wall', async () => {
  const ana = await connectClient(server.url, 'ana');
  const ben = await connectClient(server.url, 'ben');
  // The larger backpack has room for single stickers.
  const { items: owned } = await ana.next<Owned>('inv');
  const pack = owned.find(({ code }) => code === 'pack_tour');
  ana.send({ t: 'inv', a: 'equip', id: pack?.id, slot: 'backpack' });
  const { did, designs, done, iid } = await printed(ana, 0.25);
  expect(designs).toMatchObject([{ id: did, name: 'Star', strokes: 1, sizeM: 0.25 }]);
  expect(done).toMatchObject({ a: 'sp_done', name: 'Star', copies: 6, paper: 0 });
  expect(await ask(ben, PC, 'sd_load', { did })).toMatchObject({ a: 'err' });
  const { data } = design(0.25);
  expect(await ask(ana, CUTTER, 'sc_load', { iid })).toMatchObject({ left: 6, cols: 2, rows: 3, data });

  // The reader takes the oldest match, so without emptying the inbox an inventory from before the
  // cut could be read below.
  ana.inbox.length = 0;
  expect(await ask(ana, CUTTER, 'sc_cut', { iid })).toMatchObject({ a: 'sc_done', n: 6, sheets: [] });
  const { items } = await ana.next<Owned>('inv');
  // Cut stickers lie unstacked: 2 columns by 3 rows give 6 items of quantity 1.
  const stickers = items.filter(({ code, slot, qty }) => code === 'sticker' && !slot && qty === 1);
  expect(stickers.length).toBe(6);
  ana.send({ t: 'sticker', a: 'stick', id: stickers[0].id, sid: WALL * 2048, u: 0.5, v: 0.5, w: 4, h: 3 });
  const { s } = await ben.next<Message & { s: Message }>('stk');
  expect(s).toMatchObject({ sizeM: 0.25, srcM: 0.25 });
  // The message about the wall names its art by id; the drawing itself has to be asked for
  // separately.
  ben.send({ t: 'stk', a: 'art', ids: [s.art] });
  expect(await ben.next('stk', ({ a }) => a === 'art')).toMatchObject({ data, srcM: 0.25 });
  for (const client of [ana, ben]) client.close();
});

test('the machines refuse what a player cannot have', async () => {
  const cleo = await connectClient(server.url, 'cleo');
  // Gives the error text, or the answer's action when the wish succeeds, so one comparison covers
  // both outcomes.
  const refusal = async (id: number, a: string, fields: object) => {
    const answer = await ask(cleo, id, a, fields);
    return answer.a === 'err' ? answer.msg : answer.a;
  };
  const { did, iid } = await printed(cleo, 0.08);
  expect(await refusal(CUTTER, 'sc_cut', { iid })).toBe('You need 24 free inventory slots');
  expect(await refusal(PC, 'sd_save', design(0.1))).toBe('Stickers do not come in this size');
  expect(await refusal(PC, 'sd_save', { ...design(0.08), data: 'AAA=' })).toBe('This design cannot be saved');
  // The first design was saved by printed and the two refused ones do not count, so eleven more
  // make 12 and the next is one too many.
  for (let i = 1; i < 12; i++) expect(await refusal(PC, 'sd_save', design(0.08))).toBe('sd_saved');
  expect(await refusal(PC, 'sd_save', design(0.08))).toMatch('You can keep 12 designs');
  expect(await refusal(PRINTER, 'sp_print', { did })).toBe('You have no Sticker Paper');
  cleo.close();
});
