/*
 * Lets an administrator use the player panel, the weather and the cameras, and checks what a
 * guest, the administrator or a web request gets to see. All tests share one server and the same
 * two connections, so unread messages and changed values carry over from one to the next. That is
 * why some steps first consume or discard what has already arrived.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { encodeFrame } from '../app/game/admin/moderation/cctv/cameras';
import type { Message } from '../app/game/wire';
import { createDevServer, type DevServer } from './server';
import { testCity } from './testCity';
import { connectClient, type TestClient } from './testClient';

let server: DevServer;
let admin: TestClient;
let guest: TestClient;
beforeAll(async () => {
  server = await createDevServer({ port: 0, city: testCity() });
  admin = await connectClient(server.url, 'Root');
  guest = await connectClient(server.url, 'Guest');
});
afterAll(() => server.close());

const wish = (a: string, fields = {}, client = admin) => client.send({ t: 'pp', a, ...fields });
/**
 * Waits for a certain kind of answer and so passes over other pp messages.
 */
const answer = (a: string, client = admin) => client.next<Message>('pp', (message) => message.a === a);

test('values, place and things of another player', async () => {
  const id = guest.welcome.id;
  // Takes the values sent on joining out of the way, so that the next stats are those changed by
  // the administrator.
  await guest.next('stats');
  wish('set', { id, stats: { speed: 8 } });
  expect((await guest.next('stats')).speed).toBe(8);
  // The range ends at 20, so 800 must be refused with a message that names both bounds.
  wish('set', { id, stats: { speed: 800 } });
  expect((await answer('err')).msg).toContain('0.5 bis 20');

  wish('tp', { id, x: 20, z: -20 });
  await guest.next('load');
  // States keep coming, and some may still show the old place; the test waits for the first one
  // with the new x.
  const stands = ({ players }: Message) =>
    (players as { id: number; x: number; z: number }[]).some((row) => row.id === id && row.x === 20);
  await guest.next('state', stands);

  // Inventories that arrived earlier must not pass for the result of the gift or the clearing.
  guest.inbox.length = 0;
  wish('give', { id, code: 'sticker', qty: 3, force: false });
  const has = ({ items }: Message) =>
    (items as { code: string; qty: number }[]).some(({ code, qty }) => code === 'sticker' && qty >= 3);
  // The gift has to be seen before the clearing is sent, or the empty inventory would prove
  // nothing about it.
  await guest.next('inv', has);
  wish('inv_clear', { id });
  await guest.next('inv', ({ items }) => (items as []).length === 0);
});

test('dusk, snow and events come to everybody, by an administrator alone', async () => {
  // The guest tries first, so the refusal cannot come from the time being set already.
  wish('day_set', { time: 18 }, guest);
  expect((await answer('err', guest)).msg).toBe('Keine Berechtigung');
  wish('day_set', { time: 18 });
  // The phase is the share of the day: 18 of 24 hours is 0.75. It is compared loosely because the
  // clock may have moved on a little.
  expect((await guest.next<Message & { day: { ph: number } }>('day')).day.ph).toBeCloseTo(0.75, 3);
  wish('weather_set', { w: 'snow' });
  expect((await guest.next('weather')).wx).toMatchObject({ w: 'snow' });

  // Fog is the only entry, so whichever way the next weather is chosen, it must be fog. The id 0
  // goes in with the new list, and its real id is looked up below.
  const entries = [{ w: 'fog', min: 1, max: 2, weight: 1 }];
  wish('weather_list_save', { list: { id: 0, name: 'Nebel', entries } });
  // What is new need not come by itself.
  wish('weather_get');
  // wx is optional because other pp answers come without it; mists then gives an empty list and
  // the wait goes on.
  type Told = Message & { wx?: { lists: { id: number; name: string }[] } };
  const mists = ({ wx }: Told) => wx?.lists.filter(({ name }) => name === 'Nebel') ?? [];
  const [list] = mists(await admin.next<Told>('pp', (message) => mists(message).length > 0));
  wish('weather_list_use', { id: list.id });
  wish('weather_next');
  expect((await guest.next('weather')).wx).toMatchObject({ w: 'fog' });
});

test.each([
  ['day_set', { time: 25 }],
  ['tp', { x: 1e12, z: 0 }],
  ['give', { code: 'sticker', qty: 1e20, force: true }],
])('a slip in %s is answered, and the administrator stays', async (a, fields) => {
  // Every row uses the same connection, so a slip that cost the administrator his connection would
  // fail here or in the next row.
  wish(a, { id: guest.welcome.id, ...fields });
  expect((await answer('err')).msg).toBeTruthy();
});

test('the website gets a camera with its key while an administrator draws it', async () => {
  const cctv = (a: string, fields = {}) => admin.send({ t: 'cctv', a, ...fields });
  // Several requests can end in an ok, so the text can be given to pick the right one.
  const heard = (a: string, msg?: string) =>
    admin.next<Message>('cctv', (message) => message.a === a && (!msg || message.msg === msg));
  cctv('add', { name: 'Gate', x: 1, y: 3, z: 1, yaw: 0, pitch: 0 });
  cctv('list');
  const { cams } = (await heard('list')) as unknown as { cams: { id: number; token: string }[] };
  const [{ id, token }] = cams;
  const address = `${server.url.replace('ws', 'http')}/cctv/${id}.jpg?k=`;
  // Even the right key gives 404 as long as the camera is not public.
  expect((await fetch(address + token)).status).toBe(404);
  cctv('set', { id, pub: 1 });
  cctv('watch', { id });
  // The request below must not overtake the setting, so its confirmation is awaited.
  await heard('ok', 'Saved');
  expect((await fetch(`${address}wrong`)).status).toBe(404);

  // Not awaited yet: the request makes the server ask the administrator for a picture, and it can
  // finish only after he has sent one further down.
  const picture = fetch(address + token);
  expect((await heard('want')).on).toBe(true);
  // The server passes the bytes on as they are, so a few of them do instead of a whole picture.
  admin.sendBytes(encodeFrame(id, new Uint8Array([0xff, 0xd8, 7])));
  expect([...new Uint8Array(await (await picture).arrayBuffer())]).toEqual([0xff, 0xd8, 7]);
});
