/*
 * Plays moderation through from both sides: a reported wall, the removal of one painter's strokes,
 * a ban and its end, and then the rights of a rank. Real clients paint, report and moderate on one
 * server, with Root as the administrator in both tests. Paint arrives as binary frames and
 * everything else as messages, so the test watches the two separately.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { decodePaintBatch, encodeStrokeMsg } from '../app/game/paint/paintProtocol';
import { encodeStrokeStandalone } from '../app/game/paint/StrokeCodec';
import { sampleStrokes } from '../app/game/paint/sampleWall';
import type { Message } from '../app/game/wire';
import { createDevServer, type DevServer } from './server';
import { connectClient, type TestClient } from './testClient';

/**
 * Object and part in one number: 2 * 2048 + 4 is 4100, and the report gives it back as oid 2 and
 * mi 4.
 */
const WALL = 2 * 2048 + 4;
const strokes = sampleStrokes(6).map(encodeStrokeStandalone);
const city = {
  objects: [
    { id: 1, k: 'spawn_pt', x: 0, z: 0 },
    { id: 2, k: 'wall_brick', x: 0, z: -3 },
  ],
  terrain: [],
  colliders: {},
};

let server: DevServer;
let admin: TestClient;
beforeAll(async () => {
  server = await createDevServer({ port: 0, city });
  admin = await connectClient(server.url, 'Root');
});
afterAll(() => server.close());

const join = (name: string) => connectClient(server.url, name);
const answer = <M extends Message>(client: TestClient, a: string) => client.next<M>('mod', (m) => m.a === a);

test('from a reported wall to the ban: only that painter loses his strokes, and he stays out', async () => {
  const [toy, king, passer] = [await join('Toy'), await join('King'), await join('Passer')];
  // Starts with the same object and part, 2 and 4, that make up WALL.
  admin.send({ t: 'paint_dims', list: [[2, 4, 4, 3]] });
  // The first four strokes are Toy's and the last two King's; the counts and the remainder below
  // rest on this split.
  for (const [i, bytes] of strokes.entries()) (i < 4 ? toy : king).sendBytes(encodeStrokeMsg(WALL, bytes));
  // Waits until all six have gone round, so that the report and its list of authors cover the full
  // wall.
  await expect.poll(() => passer.frames).toHaveLength(6);

  passer.send({ t: 'gfx_report', sid: WALL, u: 0.5, v: 0.5 });
  expect((await passer.next('gfxres')).ok).toBe(true);
  await answer(admin, 'badge');
  admin.send({ t: 'mod', a: 'gfx_list', f: 'open' });
  const { list } = await answer<Message & { list: { id: number }[] }>(admin, 'gfx_list');
  expect(list).toMatchObject([{ oid: 2, mi: 4, reporter: 'Passer', count: 1, open: true }]);
  admin.send({ t: 'mod', a: 'gfx_get', id: list[0].id });
  const detail = await answer<Message & { authors: { uid: number }[] }>(admin, 'gfx_detail');
  expect(detail.authors).toMatchObject([
    { name: 'Toy', strokes: 4 },
    { name: 'King', strokes: 2 },
  ]);

  // Forgets the six frames from painting, so that the count below covers only what is sent after
  // the removal.
  passer.frames.length = 0;
  admin.send({ t: 'mod', a: 'gfx_remove', id: list[0].id, uid: detail.authors[0].uid });
  expect(await passer.next('paint_clear')).toMatchObject({ oid: 2, mi: 4 });
  // After the clearing, the remaining strokes come together in a single frame.
  await expect.poll(() => passer.frames).toHaveLength(1);
  // Both sides become Buffers, because toEqual also tells apart arrays of different types.
  const left = decodePaintBatch(passer.frames[0])?.strokes.map((bytes) => Buffer.from(bytes));
  expect(left).toEqual(strokes.slice(4).map((bytes) => Buffer.from(bytes)));

  // Written in lower case on purpose: the ban must find Toy all the same.
  admin.send({ t: 'mod', a: 'ban', name: 'toy', reason: 'Crossing pieces' });
  expect((await toy.next('error')).msg).toContain('Crossing pieces');
  await toy.closed;
  // The ban outlasts the connection, and the reason is given to him again at the door.
  await expect(join('Toy')).rejects.toThrow('Crossing pieces');
  admin.send({ t: 'mod', a: 'bans' });
  const bans = await answer<Message & { list: { id: number }[] }>(admin, 'bans');
  // The answers to what he did before lie there still.
  admin.inbox.length = 0;
  // Lifting the ban goes by the id of its entry, not by the player's name.
  admin.send({ t: 'mod', a: 'unban', id: bans.list[0].id });
  await answer(admin, 'ok');
  // Getting in at all is the proof that the ban is gone.
  (await join('Toy')).close();
  for (const client of [king, passer]) client.close();
});

test('a rank opens its tabs at once, and never more than that', async () => {
  const helper = await join('Helper');
  // A newcomer has no tabs, so the ones further down can come only from the rank.
  expect(helper.welcome.mod).toEqual([]);
  // Gives the text of the refusal; if the wish were granted, no err would come and the test would
  // wait in vain.
  const refused = async (message: object) => {
    helper.send({ t: 'mod', ...message } as unknown as Message);
    return (await answer(helper, 'err')).msg;
  };
  expect(await refused({ a: 'reports' })).toBe('You may not do this.');

  admin.send({ t: 'mod', a: 'players', q: 'helper' });
  const { list } = await answer<Message & { list: { id: number }[] }>(admin, 'players');
  admin.send({ t: 'mod', a: 'setrank', id: list[0].id, rank: 'moderator', q: '' });
  // The new tabs reach the open connection, without joining again.
  expect((await helper.next('modinfo')).tabs).toEqual(['reports', 'graffiti', 'players', 'bans']);
  expect(await refused({ a: 'setrank', id: list[0].id, rank: 'admin', q: '' })).toBe('You may not do this.');
  // The bans tab is his by now, so the refusal is about whom he wants to ban.
  expect(await refused({ a: 'ban', name: 'Root', reason: 'Mutiny' })).toBe('You cannot do this to Root.');
  // Tools outside the mod messages are closed to him as well, and answer with error instead of
  // err.
  helper.send({ t: 'snd', a: 'get' });
  expect((await helper.next('snd')).a).toBe('error');

  admin.send({ t: 'mod', a: 'setperm', rank: 'moderator', tab: 'bans', on: false });
  // Taking a tab from the rank reaches its holder at once too, and leaves the other three.
  expect((await helper.next('modinfo')).tabs).toEqual(['reports', 'graffiti', 'players']);
  helper.close();
});
