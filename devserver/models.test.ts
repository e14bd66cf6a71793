/*
 * Follows models and items through the editor's messages: creating, pricing, buying, wearing,
 * reassigning and deleting them, along with the refusals. Two administrators are connected, so
 * that one can make changes while the other shows that everybody else hears of them. The server
 * and its catalogue are shared by all tests, which is why each makes things of its own and uses
 * the code the server gave them.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { ItemType } from '../app/game/items/itemTypes';
import type { Message } from '../app/game/wire';
import { createDevServer, type DevServer } from './server';
import { connectClient, type TestClient } from './testClient';

/**
 * A single box is enough of a model for every test that does not look at its size.
 */
const parts = [{ s: 'box', c: 'acc', sx: 0.3, sy: 0.1, sz: 0.3 }];
/**
 * Stands close to the spawn point, so the buyer can trade without walking.
 */
const trader = { id: 2, k: 'npc_trader', x: 1, z: 1 };
const city = { objects: [{ id: 1, k: 'spawn_pt', x: 0, z: 0, s: 1e-6 }, trader], terrain: [], colliders: {} };

let server: DevServer;
let admin: TestClient;
let other: TestClient;
beforeAll(async () => {
  server = await createDevServer({ port: 0, city, admins: ['Root', 'Second'] });
  admin = await connectClient(server.url, 'Root');
  other = await connectClient(server.url, 'Second');
});
afterAll(() => server.close());

/** Sends a wish of the editor and gives its answer. */
function ask(fields: Record<string, unknown>, answer: string): Promise<Message> {
  // The wait begins before the wish is sent, so the answer cannot slip by. Only the named kind
  // ends it: an unexpected error leaves the test waiting.
  const heard = admin.next('md', (message) => message.a === answer);
  admin.send({ t: 'md', ...fields });
  return heard;
}

interface Inv extends Message {
  items: { id: number; code: string; slot: string | null }[];
}
interface State extends Message {
  players: { he?: string }[];
}

test('a new cap gets a price, is bought and worn; its owner keeps it when it is deleted', async () => {
  const helm = { name: 'Neon Cap', prot: 10, weight: 0.2, color: '#c6ff3d' };
  // Set up before the cap is made, because the other editor is told during that request.
  const refreshed = other.next('md', (message) => message.a === 'refresh');
  const made = await ask(
    { a: 'newhelmet', name: 'Neon Cap', base: 'helmet_cap', helm, model: { parts } },
    'created',
  );
  await refreshed;
  // The server chooses the code; everything after this refers to the cap by it.
  const code = String(made.code);

  const { items } = (await ask({ a: 'get' }, 'data')) as Message & { items: Record<string, unknown>[] };
  const row = items.find((item) => item.code === code)!;
  expect(row).toMatchObject({ name: 'Neon Cap', slot: 'helmet', color: '#c6ff3d' });
  // Other catalogues may arrive first, so the wait is for the one in which the cap has its new
  // price.
  const priced = other.next<Message & { list: ItemType[] }>('itemtypes', ({ list }) =>
    list.some((type) => type.code === code && type.buy === 77),
  );
  // The row goes back as it came, with the edited columns on top. itemValues demands a number for
  // ammo_damage and hp_bonus, while itemRow may leave them undefined, so both are given here.
  const vals = { ...row, buy_price: 77, rarity: 'epic', ammo_damage: 0, hp_bonus: 0, manufacturer: '' };
  await ask({ a: 'itemstats', code, vals }, 'ok');
  await priced;

  const full = await other.next<Inv>('inv');
  // Deletes all that is not worn, to make room for the cap.
  for (const { id, slot } of full.items) if (!slot) other.send({ t: 'inv', a: 'delete', id });
  // Each deletion can bring an inventory too; only one that holds the cap counts.
  const dressed = other.next<Inv>('inv', (inv) => inv.items.some((item) => item.code === code));
  other.send({ t: 'npc', a: 'buybatch', id: trader.id, lines: [{ code, qty: 1 }] });
  const cap = (await dressed).items.find((item) => item.code === code)!;
  other.send({ t: 'inv', a: 'equip', id: cap.id, slot: 'helmet' });
  // What is worn shows in the state the others receive, so the administrator's connection is
  // asked, not the wearer's.
  await admin.next<State>('state', ({ players }) => players.some(({ he }) => he === code));

  // Someone owns the cap, so it is not deleted for good.
  expect(await ask({ a: 'delete', kind: 'helmet', code }, 'deleted')).toMatchObject({ hard: false });
  // An item from the start cannot be deleted at all.
  expect(await ask({ a: 'delete', kind: 'helmet', code: 'helmet_cap' }, 'error')).toHaveProperty('msg');
});

test('items go over to the tool they were given to, and back when it goes', async () => {
  const items = ['can_red', 'can_blue'];
  const { code } = await ask({ a: 'newtool', name: 'Long can', model: { parts }, items }, 'created');
  // Fetches the data anew on every call, as the assignment changes between the checks.
  const toolOf = async (item: string) => {
    const data = (await ask({ a: 'get' }, 'data')) as Message & { items: { code: string; tool: string }[] };
    return data.items.find((row) => row.code === item)?.tool;
  };
  expect(await toolOf('can_red')).toBe(code);
  // The list replaces the earlier one: can_red is no longer in it and falls back to can, the tool
  // itemRow finds for it when no toolCode is set.
  await ask({ a: 'save', kind: 'tool', code, model: { parts }, items: ['can_blue'] }, 'saved');
  expect(await toolOf('can_red')).toBe('can');
  await ask({ a: 'delete', kind: 'tool', code }, 'deleted');
  // can_blue was still assigned when the tool went, so the deletion itself has to release it.
  expect(await toolOf('can_blue')).toBe('can');
});

test('only administrators change models, and no model has too many parts', async () => {
  const guest = await connectClient(server.url, 'Guest');
  const refused = guest.next('md', ({ a }) => a === 'error');
  guest.send({ t: 'md', a: 'newprop', name: 'Mine', model: { parts } });
  await refused;
  // One part more than the 600 named in the answer.
  const model = { parts: Array(601).fill(parts[0]) };
  expect((await ask({ a: 'newprop', name: 'Castle', model }, 'error')).msg).toContain('600');
});

test('a slip gets an answer, and what is deleted is not made again by saving it', async () => {
  // The weight is the slip here; the same prot of 10 is accepted in the first test.
  const helm = { name: 'Anvil', prot: 10, weight: 75, color: '#000000' };
  const slip = { a: 'newhelmet', name: 'Anvil', base: 'helmet_cap', helm, model: { parts } };
  expect((await ask(slip, 'error')).msg).toContain('50');
  const { code } = await ask({ a: 'newprop', name: 'Fence', model: { parts } }, 'created');
  await ask({ a: 'delete', kind: 'prop', code }, 'deleted');
  // The code is known from before, yet saving under it must fail and not create the prop a second
  // time.
  await ask({ a: 'save', kind: 'prop', code, model: { parts } }, 'error');
});
