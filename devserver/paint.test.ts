/*
 * Checks how paint and stickers reach other players, in two ways. The first tests connect clients
 * to one shared server and compare the binary frames they get, live or on loading chunks. The
 * later ones run only the paint family in a game of their own, with simple gear in place of an
 * inventory, and read the messages it sends. Tests on the shared server need surfaces of their
 * own, because strokes stay on a wall.
 */
import { Group } from 'three';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { packStrokes, toB64 } from '../app/game/graffiti/motif';
import { createWallStickers } from '../app/game/graffiti/wallStickers';
import { decodePaintBatch, decodeSurfaceImage, encodeStrokeMsg } from '../app/game/paint/paintProtocol';
import { encodeStrokeStandalone, isEraseBytes, markErase } from '../app/game/paint/StrokeCodec';
import { sampleStrokes } from '../app/game/paint/sampleWall';
import type { Message } from '../app/game/wire';
import { paintFamily } from './families/paint';
import type { Player } from './family';
import { createGame } from './game';
import { createDevServer, type DevServer } from './server';
import { connectClient, type TestClient } from './testClient';

/**
 * A surface number is the object's id times 2048 plus the number of the surface on it: 4100 is
 * surface 4 of object 2, the wall 3 m from the start. The next one, 6148, lies on object 3, 90 m
 * away.
 */
const NEAR = 2 * 2048 + 4;
const FAR = 3 * 2048 + 4;
const city = () => ({
  objects: [
    { id: 1, k: 'spawn_pt', x: 0, z: 0 },
    { id: 2, k: 'wall_brick', x: 0, z: -3 },
    { id: 3, k: 'wall_brick', x: 90, z: 0 },
  ],
  terrain: [],
  colliders: {},
});
/** Dots: what takes long to draw says no more here. */
const strokes = sampleStrokes(400).map((stroke) => encodeStrokeStandalone({ ...stroke, n: 1 }));

let server: DevServer;
beforeAll(async () => {
  server = await createDevServer({ port: 0, city: city() });
});
afterAll(() => server.close());

/** Loads the chunks around the start and answers what came for one surface. */
async function load(client: TestClient, sid: number) {
  // Drops frames that came live, so that only those sent for this request are counted.
  client.frames.length = 0;
  // With chunks of 32 m, the wall at z −3 lies in chunk 0, −1 and the one at x 90 in chunk 2, 0.
  client.send({
    t: 'objs',
    q: 1,
    cs: 32,
    c: [
      [0, -1],
      [2, 0],
    ],
  });
  // Relies on the frames arriving before this message; any later one would be missed.
  await client.next('objs_done');
  const frames = client.frames.splice(0);
  const images = frames.map(decodeSurfaceImage).filter((image) => image?.surfaceId === sid);
  const batches = frames.map(decodePaintBatch).filter((batch) => batch?.surfaceId === sid);
  return {
    images,
    strokes: batches.flatMap((batch) => batch?.strokes ?? []).map((bytes) => Buffer.from(bytes)),
  };
}

test('others see a stroke at once, who comes later sees it too, the painter only once', async () => {
  const [painter, other] = [await connectClient(server.url, 'Ada'), await connectClient(server.url, 'Ben')];
  painter.send({ t: 'paint_dims', list: [[2, 4, 4, 3]] });
  painter.sendBytes(encodeStrokeMsg(NEAR, strokes[0]));
  await expect.poll(() => other.frames).toHaveLength(1);
  expect(decodePaintBatch(other.frames[0])?.strokes.map((bytes) => Buffer.from(bytes))).toEqual([
    Buffer.from(strokes[0]),
  ]);

  painter.sendBytes(encodeStrokeMsg(FAR, strokes[0]));
  expect((await painter.next('graffiti_error')).msg).toBe('Too far away');
  // The painter has got no frame by now, neither for the accepted stroke nor for the refused one.
  expect(painter.frames).toEqual([]);

  for (const stroke of strokes.slice(1, 4)) painter.sendBytes(encodeStrokeMsg(NEAR, stroke));
  await expect.poll(() => other.frames).toHaveLength(4);
  const late = await connectClient(server.url, 'Cid');
  expect((await load(late, NEAR)).strokes).toEqual(strokes.slice(0, 4).map((bytes) => Buffer.from(bytes)));
  expect((await load(late, FAR)).strokes).toEqual([]);

  // A client of ours never erases.
  painter.sendBytes(encodeStrokeMsg(NEAR, markErase(strokes[0])));
  // The erasing stroke ends the connection from the server's side; the test would hang here if it
  // did not.
  await painter.closed;
  for (const client of [other, late]) client.close();
});

test('a crowded wall comes as one picture and the strokes since', async () => {
  const painter = await connectClient(server.url, 'Dora');
  // Surface 5 of the same wall, still bare, as the test before painted surface 4.
  const sid = NEAR + 1;
  painter.send({ t: 'paint_dims', list: [[2, 5, 4, 3]] });
  for (const stroke of strokes) painter.sendBytes(encodeStrokeMsg(sid, stroke));
  // The picture is not there at once, so the wall is loaded again and again until one comes.
  await expect.poll(async () => (await load(painter, sid)).images.length).toBe(1);
  // The picture stands for the first 300 strokes, and those from index 300 on follow one by one.
  expect((await load(painter, sid)).strokes).toEqual(strokes.slice(300).map((bytes) => Buffer.from(bytes)));
  painter.close();
});

/** A player with one can and one sticker. */
function playWithSticker() {
  const { game, join, message } = createGame({ city: city(), makers: [paintFamily], burst: 1 });
  const paint = game.use(paintFamily);
  const sent: Message[] = [];
  const frames: Uint8Array[] = [];
  const connection = {
    send: (heard: Message) => sent.push(heard),
    sendBytes: (frame: Uint8Array) => frames.push(frame),
    close() {},
  };
  const player: Player = join({ id: 1, name: 'Eve', first: true, isNew: true }, connection);
  const levels = new Map([[7, 300]]);
  const art = paint.addMotif({ data: toB64(packStrokes([strokes[0]])), srcM: 0.25 });
  let owned = 1;
  // Backed by the map and the counter above, so that a test can read what was used up. No level
  // means that there is no such item, and sticker 0 that none is left.
  paint.gear = {
    level: (_, item) => levels.get(item),
    setLevel: (_, item, level) => levels.set(item, level),
    sticker: () => (owned > 0 ? art : 0),
    takeSticker: () => owned--,
    hold() {},
  };
  const stick = { t: 'sticker', a: 'stick', id: 9, sid: NEAR, u: 0.5, v: 0.5, w: 4, h: 3, rot: 15 };
  return { paint, player, message, sent, frames, levels, stick };
}

test('levels only fall, and a sticker is stuck once and clears the paint below it', () => {
  const { player, message, sent, frames, levels, stick } = playWithSticker();
  // Only 250 is below the 300 at hand; 280 and 10,000 would raise the level again and change
  // nothing. Item 8 has no level and must not gain one.
  for (const ml of [250, 280, 10_000]) message(player, { t: 'spray', id: 7, ml });
  message(player, { t: 'cap', id: 8, ml: 5 });
  expect([...levels]).toEqual([[7, 250]]);
  // Others see him paint.
  expect(player.look.sp).toBe(true);

  sent.length = 0;
  message(player, { ...stick, sid: FAR });
  message(player, stick);
  message(player, stick);
  // The wall out of reach costs no sticker. The next try uses up the only one, so the third is
  // refused.
  expect(sent.map(({ t, a }) => `${t} ${a}`)).toEqual([
    'sticker err',
    'stk add',
    'sticker ok',
    'sticker err',
  ]);
  // The game itself may send an erasing stroke, unlike a client.
  expect(decodePaintBatch(frames[0])?.strokes.map(isEraseBytes)).toEqual([true]);
});

test('who has seen a wall go sees its stickers again when it comes back', () => {
  const { paint, player, message, sent, stick } = playWithSticker();
  const seen = createWallStickers({
    send: () => true,
    surfaces: { get: () => undefined, layerOf: () => new Group() },
    painter: { paint() {} },
    touch: false,
  });
  // Takes the messages out while passing them on, so that none is delivered twice.
  const listen = () =>
    sent
      .splice(0)
      .filter(({ t }) => t === 'stk')
      .forEach(seen.onMessage);
  message(player, stick);
  listen();
  // Undone, done again and undone once more.
  for (const [from, to] of [
    [2, 20],
    [20, 21],
  ]) {
    // The wall comes back under another id: the stickers go from object 2 to 20, then from 20 to
    // 21. The viewer learns of it from the messages alone.
    paint.inherit(from, to);
    listen();
    expect(seen.hasStickers(to)).toBe(true);
  }
});
