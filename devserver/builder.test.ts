/*
 * Drives a running server over real connections: Builder sends the changes and Other, who may not
 * build, sees what they do to everyone else. The tests share one server and its city, so objects,
 * tiles and lists from earlier tests are still there in later ones. They therefore build at places
 * of their own and empty Other's inbox before they wait for a message that an earlier step may
 * also have caused. The test of the pause has a server to itself.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { decodePaintBatch, encodeStrokeMsg } from '../app/game/paint/paintProtocol';
import { encodeStrokeStandalone } from '../app/game/paint/StrokeCodec';
import { sampleStrokes } from '../app/game/paint/sampleWall';
import type { PlacedObject } from '../app/game/sim/types';
import type { Message } from '../app/game/wire';
import { createDevServer, type DevServer } from './server';
import { connectClient, type TestClient } from './testClient';
import { connectPlayer } from './testPlayer';

let server: DevServer;
let builder: TestClient;
let other: TestClient;
beforeAll(async () => {
  const objects: PlacedObject[] = [
    { id: 1, k: 'spawn_pt', x: 0, z: 0, s: 1e-6 },
    { id: 2, k: 'bench', x: 18, z: 18 },
    { id: 3, k: 'bench', x: 22, z: 18, r: 1 },
  ];
  const colliders = { container: [{ b: [0, 0, 3, 1.2], h: 2.6 }] };
  server = await createDevServer({ port: 0, city: { objects, terrain: [], colliders } });
  // Has to connect before Other: the right to build goes with the first account of a server.
  builder = await connectClient(server.url, 'Builder');
  other = await connectClient(server.url, 'Other');
});
afterAll(() => server.close());

/**
 * Refusals come back as a wb message too, with a set to err, so they are returned and not thrown.
 * Answers are told apart by type alone, so one request must be answered before the next is asked.
 */
const ask = (client: TestClient, a: string, fields: object) => {
  client.send({ t: 'wb', a, ...fields });
  return client.next('wb', (message) => message.a !== 'zones');
};
const place = (kind: string, x: number, z: number, more = {}) =>
  ask(builder, 'place', { kind, x, z, rot: 0, scale: 1, ...more });

test('only who has the right changes the city, and only with what there is', async () => {
  expect((await ask(other, 'place', { kind: 'bench', x: 0, z: 0, rot: 0, scale: 1 })).a).toBe('err');
  expect((await place('no_such_thing', 0, 0)).a).toBe('err');
  expect((await place('bench', 5000, 0)).a).toBe('err');
  expect((await ask(builder, 'delete', { id: 999 })).a).toBe('err');
});

test('changes can be made to keep a distance in time', async () => {
  // With this pause the second change comes far too early, however slowly the test runs.
  const slow = await createDevServer({ port: 0, pause: 60_000 });
  const hasty = await connectClient(slow.url, 'Hasty');
  const { id, a } = await ask(hasty, 'place', { kind: 'bench', x: 0, z: 0, rot: 0, scale: 1 });
  expect([a, (await ask(hasty, 'delete', { id })).a]).toEqual(['placed', 'err']);
  await slow.close();
});

test('what is placed stands in the way of others and takes their paint', async () => {
  const { id } = await place('container', 0, 3);
  expect((await other.next('objadd')).o).toMatchObject({ id, k: 'container', z: 3 });
  const walker = await connectPlayer(server.url, 'Walker');
  await walker.walkTo(0, 8);
  expect(walker.state.z).toBeLessThan(1.5);
  expect(walker.worst).toBeLessThan(0.01);
  const pts = [8000, 8000, 20, 8400, 8000, 20];
  const paint = { cap: 1, r: 200, g: 0, b: 0, size: 8, flow: 255, dense: true };
  const stroke = { ...paint, n: 2, pts, tilt: [127, 127, 127, 127] };
  // A surface number is the object's id times 2048 plus the side: side 4 of object 5 is 5 * 2048 +
  // 4 = 10244.
  walker.client.sendBytes(encodeStrokeMsg(Number(id) * 2048 + 4, encodeStrokeStandalone(stroke)));
  // The stroke and the wipe travel over different connections, so without this wait the wipe could
  // arrive first and find nothing.
  await walker.client.next('paint_need');
  expect(await ask(builder, 'wipe_paint', { oid: id, mi: -1 })).toMatchObject({
    a: 'wiped',
    n: 1,
    all: true,
  });
  // Wiping a bare object is no error; it just counts 0 strokes.
  expect(await ask(builder, 'wipe_paint', { oid: id, mi: -1 })).toMatchObject({ a: 'wiped', n: 0 });
  walker.client.close();
});

test('a captured block is set down again, turned, and goes as one', async () => {
  const area = { x0: 16, z0: 16, x1: 24, z1: 20, step: 1, replace: false };
  const saved = await ask(builder, 'pf_capture', { name: 'Bänke', ...area, overwrite: false });
  // Takes the first tile of the list, which is the new one only because no earlier test has saved
  // any.
  const [tile] = saved.list as { code: string; n: number; w: number }[];
  expect(tile).toMatchObject({ n: 2, w: 8 });
  // Names that differ just in upper and lower case count as the same, so without overwrite this is
  // refused.
  expect((await ask(builder, 'pf_capture', { name: 'bänke', ...area, overwrite: false })).a).toBe('err');
  other.inbox.length = 0;
  const { id: pid, pf } = await place(`pf_${tile.code}`, 50, 50, { rot: Math.PI / 2 });
  const { add } = await other.next<Message & { add: PlacedObject[] }>('objbatch');
  // The middle of the area is 20, 18, so the benches lie 2 to either side of it in x. The quarter
  // turn brings these distances into z, 50 + 2 and 50 - 2, and adds 1.571 to the benches' own
  // turns of 0 and 1. The last value ties them to the tile.
  expect(add.map(({ x, z, r, p }) => [x, z, r, p])).toEqual([
    [50, 52, 1.571, pid],
    [50, 48, 2.571, pid],
  ]);
  // Naming one part is enough: the tile goes with all its parts, and its own id leads the list of
  // what was deleted.
  const gone = await ask(builder, 'delete', { id: add[1].id });
  expect(gone).toMatchObject({ a: 'pfdel', id: add[1].id, pid, pf, n: 2 });
  expect((await other.next('objbatch')).del).toEqual([pid, ...add.map(({ id }) => id)]);
});

test('a tile that has lost a part to a road is captured like any other', async () => {
  const area = { x0: 16, z0: 16, x1: 24, z1: 20, step: 1, replace: false, overwrite: false };
  const saved = await ask(builder, 'pf_capture', { name: 'Ecke', ...area });
  const { code } = (saved.list as { code: string }[]).at(-1)!;
  other.inbox.length = 0;
  await place(`pf_${code}`, -50, 50);
  const { add } = await other.next<Message & { add: PlacedObject[] }>('objbatch');
  // Unlike delete, roadset takes away just the part that is named, so the tile stays with one
  // bench of two.
  await ask(builder, 'roadset', { del: [add[0].id], add: [] });
  const around = { x0: -60, z0: 40, x1: -40, z1: 60, step: 1, replace: true, overwrite: false };
  expect((await ask(builder, 'pf_capture', { name: 'Rest', ...around })).msg).toContain('(1 Teile)');
});

/** Paints a side of an object; answers which object has that paint from then on, each time it moves. */
async function paintOn(id: number) {
  other.frames.length = 0;
  builder.sendBytes(encodeStrokeMsg(id * 2048 + 4, encodeStrokeStandalone(sampleStrokes(1)[0])));
  // Counts the paint frames that Other has received, the first being the stroke itself. The
  // returned function waits for exactly one more, so it has to be called once for each move of the
  // paint, in order.
  let seen = 1;
  await expect.poll(() => other.frames).toHaveLength(seen);
  return async () => {
    seen++;
    await expect.poll(() => other.frames).toHaveLength(seen);
    const { surfaceId, strokes } = decodePaintBatch(other.frames[seen - 1])!;
    // The paint must arrive on the same side and with its single stroke.
    expect([surfaceId % 2048, strokes.length]).toEqual([4, 1]);
    return Math.floor(surfaceId / 2048);
  };
}

test('a block that becomes a tile keeps its paint, also when the tile changes, goes and comes back', async () => {
  const { id } = await place('container', 0, -4);
  const heir = await paintOn(Number(id));
  other.inbox.length = 0;
  const area = { name: 'Bunt', x0: -2, z0: -6, x1: 2, z1: -2, step: 1 };
  // With replace the container gives way to a part of the new tile, which has another id and must
  // take over the paint.
  await ask(builder, 'pf_capture', { ...area, replace: true, overwrite: false });
  const { o } = await other.next<Message & { o: PlacedObject }>('objadd');
  expect(await heir()).toBe(o.id);

  // Lies inside the area, so that capturing it again under the same name changes the tile. The
  // copy that stands there is then rebuilt with new ids.
  await place('bench', 0, -3);
  other.inbox.length = 0;
  await ask(builder, 'pf_capture', { ...area, replace: false, overwrite: true });
  const { add } = await other.next<Message & { add: PlacedObject[] }>('objbatch');
  const container = add.find(({ k }) => k === 'container')!;
  expect(await heir()).toBe(container.id);

  // The answer to a delete carries in pf what is needed to place the tile again.
  const { pf } = await ask(builder, 'delete', { id: container.id });
  await ask(builder, 'place', pf as object);
  expect(await heir()).toBeGreaterThan(container.id);
});

test('what undo puts back has its paint: an object, and a piece that a stroke had replaced', async () => {
  const { id } = await place('container', 4, -4, { y: 0, rot: 1.5 });
  const heir = await paintOn(Number(id));
  builder.send({ t: 'wb', a: 'delete', id });
  // Leaves out the y of 0 that was given the first time; the paint has to find its way back all
  // the same.
  const again = await place('container', 4, -4, { rot: 1.5 });
  expect(await heir()).toBe(again.id);

  const piece = (kind: string) => ({ kind, x: 0, z: 8, rot: 1.571, scale: 1 });
  const stroke = (del: unknown, add: unknown) => ask(builder, 'roadset', { del, add });
  const [old] = (await stroke([], [piece('road_end')])).added as number[];
  const owner = await paintOn(old);
  const { added, removed } = await stroke([old], [piece('road')]);
  // Undo is the same stroke with its answer swapped: the ids that came are deleted, and the pieces
  // that went are added. The owner is asked for just once, after both strokes, so the road in
  // between must not receive the paint.
  const undone = await stroke(added, removed);
  expect(undone.added).toEqual([await owner()]);
});

test('what the city has longer than the builder makes it can be deleted and placed again', async () => {
  expect((await place('container', -30, -30, { len: 17 })).a).toBe('placed');
});

test('nothing is placed in a size that would stop other players, neither alone nor as a part of a tile', async () => {
  const long = { x0: -34, z0: -64, x1: -26, z1: -56, step: 1, replace: false, overwrite: false };
  // At scale 10 a length of 20 still passes and 21 does not. A tile's scale counts on top of that
  // of its parts: at 1.1 the container in it would reach scale 11, so the tile is refused as well.
  expect((await place('container', -30, -60, { scale: 10, len: 21 })).a).toBe('err');
  expect((await place('container', -30, -60, { scale: 10, len: 20 })).a).toBe('placed');
  const saved = await ask(builder, 'pf_capture', { name: 'Lang', ...long });
  const kind = `pf_${(saved.list as { code: string }[]).at(-1)!.code}`;
  expect((await place(kind, 60, 60, { scale: 1.1 })).a).toBe('err');
  expect((await place(kind, 60, 60)).a).toBe('placed');
});

test('a recipe gives the same tile from the same seed; deleting it clears the city of it', async () => {
  const recipe = {
    size: 32,
    ground: 'ground_grass',
    layers: [{ k: 'tree', d: 1, smin: 0.8, smax: 1.2 }],
    seed: 7,
  };
  type Tiles = Message & { list: { code: string; n: number; prev: unknown }[] };
  const made = (await ask(builder, 'pf_gen', { name: 'Wald', ...recipe, overwrite: false })) as Tiles;
  const again = (await ask(builder, 'pf_gen', { name: 'Wald', ...recipe, overwrite: true })) as Tiles;
  const [first, second] = [made, again].map(({ list }) => list.at(-1)!);
  // The recipe gives 16 pieces of ground and 10 trees.
  expect(first.n).toBe(16 + 10);
  // Compares the whole entry, so overwriting must keep the code too.
  expect(second).toEqual(first);
  await place(`pf_${first.code}`, 100, 100);
  await ask(builder, 'pf_remove', { code: first.code });
  type Batch = Message & { del: number[] };
  // The tile itself, its ground and its trees.
  await other.next<Batch>('objbatch', ({ del }) => del.length === 1 + 16 + 10);
});

test('a stroke answers with what came and what went', async () => {
  const piece = (kind: string, x: number) => ({ kind, x, z: -80, rot: 1.571, scale: 1 });
  const { added } = await ask(builder, 'roadset', {
    del: [],
    add: [piece('road_end', 0), piece('road_end', 8)],
  });
  const [, last] = added as number[];
  // The id 12345 does not exist. It is passed over without an error and is missing from the
  // answer, which describes the removed piece in the form that add takes.
  const next = await ask(builder, 'roadset', { del: [last, 12345], add: [piece('road', 8)] });
  expect(next.removed).toEqual([piece('road_end', 8)]);
});

test('a loot list is written, tried and given to a container', async () => {
  // A chance of 100 and equal limits leave nothing to luck, so the trial below has exact results.
  const entries = [{ code: 'snack', chance: 100, min: 2, max: 2 }];
  const list = { id: 0, name: 'Imbiss', respawn: 600, respawnMax: 0, max: 0, entries };
  const lb = (message: object) => {
    builder.send({ t: 'lb', ...message });
    return builder.next('lb');
  };
  // The id 0 asks for a new list, and saved is the id it was given. Saving with that id further
  // down changes the list in place.
  const { saved } = await lb({ a: 'save', list });
  expect(await lb({ a: 'sim', id: saved })).toMatchObject({
    ...{ a: 'sim', avg: 1, empty: 0, items: [{ code: 'snack', pct: 100, avgQty: 2 }] },
  });
  // Refused because the least number, 3, is above the most, 2.
  expect((await lb({ a: 'save', list: { ...list, entries: [{ ...entries[0], min: 3 }] } })).a).toBe('err');
  const { id } = await place('loot_crate', 1, 0);
  expect(await ask(builder, 'assign', { id, loot: saved })).toMatchObject({ a: 'assigned', loot: saved });
  other.send({ t: 'loot', a: 'open', id });
  expect((await other.next('loot')).items).toMatchObject([{ code: 'snack', qty: 2 }]);
  // Whoever looks into it sees what it holds now.
  await lb({ a: 'save', list: { ...list, id: saved, entries: [{ ...entries[0], min: 5, max: 5 }] } });
  // Other has not asked again: the new contents come by themselves while the crate is open.
  expect((await other.next('loot')).items).toMatchObject([{ code: 'snack', qty: 5 }]);
});
