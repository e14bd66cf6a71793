/*
 * Drives the sticker store against real surfaces, while arrays stand in for the network and the
 * painter. Server messages enter through say, outgoing requests gather in sent, and paint jobs
 * wait in jobs until giveMotif completes one. Time is whatever a test passes to stkTick, so waits
 * of minutes need no timers. A quad needs a record, a painted motif and a registered wall, and the
 * tests bring these in different orders.
 */
import { PlaneGeometry, Vector3 } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import type { Message } from '../wire';
import type { MotifJob } from './motifPainter';
import { createSurfaces, type Surfaces } from './surfaces';
import { testNode } from './testNode';
import { createWallStickers, type WallStickers } from './wallStickers';

let sent: Message[];
let jobs: MotifJob[];
let surfaces: Surfaces;
let stickers: WallStickers;

beforeEach(() => {
  sent = [];
  jobs = [];
  // Surfaces and stickers need each other. These callbacks read the stickers variable when they
  // are called, so surfaces can be created first, as long as no node is registered before stickers
  // is set.
  surfaces = createSurfaces({
    endStroke() {},
    isAwaited: (oid) => stickers.hasStickers(oid),
    added: (entry) => stickers.stkAttachSurface(entry),
    removed: (entry) => stickers.stkDetachSurface(entry),
  });
  stickers = createWallStickers({
    // push returns the new length, so this reports each message as sent.
    send: (message) => sent.push(message) > 0,
    surfaces,
    painter: { paint: (job) => jobs.push(job) },
    touch: false,
  });
});

const sticker = { id: 1, sid: 2048, art: 7, u: 0.5, v: 0.5, rot: 0, sizeM: 0.5, srcM: 0.25 };
const say = (a: string, fields: object) => stickers.onMessage({ t: 'stk', a, ...fields });
const wall = () => testNode([new PlaneGeometry(4, 2)]);

/**
 * Answers a motif request and finishes the painting at once. Without a sticker that uses the
 * motif, or when it was already taken, no job is queued and the second line does nothing.
 */
function giveMotif(id = 7) {
  say('art', { id, data: '' });
  jobs.shift()?.done({ width: 512, height: 512 } as HTMLCanvasElement);
}

const quads = () => surfaces.get(2048)?.layer?.children ?? [];

test('a sticker shows once its wall and its motif are there, and again when the wall comes back', () => {
  // The record arrives before its wall, so it is just stored. The quad is built when the wall is
  // registered.
  say('list', { oid: 1, list: [sticker] });
  giveMotif();
  const first = wall();
  surfaces.registerNode(first, 1, { relief: false });
  expect(quads()).toHaveLength(1);
  surfaces.unregisterNode(first);
  expect(first.getObjectsByProperty('isMesh', true)).toHaveLength(0);
  surfaces.registerNode(wall(), 1, { relief: false });
  expect(quads()).toHaveLength(1);
  // Wall and motif are both present now, so stkAdd builds this quad at once, behind the older one
  // in the layer's children.
  say('add', { s: { ...sticker, id: 2, u: 0.6 } });
  const [older, newer] = quads().map(({ renderOrder }) => renderOrder);
  expect(older).toBeGreaterThan(1.5);
  expect(newer).toBeGreaterThan(older);
  expect(newer).toBeLessThan(1.9);
});

test('an endless list of stickers is cut off', () => {
  // The ids must differ, since a repeated id is ignored and would lower the count by itself.
  const list = Array.from({ length: 20_000 }, (_, id) => ({ ...sticker, id }));
  say('list', { oid: 1, list });
  giveMotif();
  surfaces.registerNode(wall(), 1, { relief: false });
  expect(quads()).toHaveLength(10_000);
});

test('a motif long out of sight takes no memory, and comes back with its wall', () => {
  const first = wall();
  surfaces.registerNode(first, 1, { relief: false });
  say('add', { s: sticker });
  stickers.stkTick(1000, true);
  giveMotif();
  const { material } = quads()[0] as import('three').Mesh;
  const freed = vi.fn();
  (material as import('three').MeshStandardMaterial).map!.addEventListener('dispose', freed);
  // The quad still hangs, so this tick sets seenAt to 90,000. At 140,000 the motif has been unseen
  // for 50 s and stays; at 151,000 it is 61 s, past the limit of 60 s, and the texture is freed.
  stickers.stkTick(90_000, true);
  surfaces.unregisterNode(first);
  stickers.stkTick(140_000, true);
  expect(freed).not.toHaveBeenCalled();
  stickers.stkTick(151_000, true);
  expect(freed).toHaveBeenCalledOnce();
  expect(sent).toHaveLength(1);
  // Freeing also cleared the wanted flag, so the returning wall queues motif 7 again and the next
  // tick sends the second request.
  surfaces.registerNode(wall(), 1, { relief: false });
  stickers.stkTick(152_000, true);
  expect(sent.map(({ ids }) => ids)).toEqual([[7], [7]]);
  giveMotif();
  expect(quads()).toHaveLength(1);
});

test('it lies where it was stuck, turned to the left', () => {
  surfaces.registerNode(wall(), 1, { relief: false });
  say('add', { s: { ...sticker, u: 0.75, v: 0.25, rot: 90 } });
  giveMotif();
  const { position } = (quads()[0] as import('three').Mesh).geometry.attributes;
  const corners = [0, 1, 2, 3].map((i) =>
    new Vector3().fromBufferAttribute(position, i).toArray().slice(0, 2),
  );
  // On the 4 by 2 m wall the centre is (0.25 * 4, -0.25 * 2) = (1, -0.5), and half an edge is
  // 0.25. The order is upper left, upper right, lower left, lower right before turning. A quarter
  // turn counter-clockwise takes the upper left corner to (0.75, -0.75).
  const expected = [
    [0.75, -0.75],
    [0.75, -0.25],
    [1.25, -0.75],
    [1.25, -0.25],
  ];
  for (const [i, corner] of corners.entries()) {
    expect(corner[0]).toBeCloseTo(expected[i][0]);
    expect(corner[1]).toBeCloseTo(expected[i][1]);
  }
});

// Each row breaks one limit of readSticker: the edge must be 0.02 to 3 m, u at most 1, srcM above
// 0 and the id a whole number.
test.each([
  ['too small', { sizeM: 0.01 }],
  ['too large', { sizeM: 3.5 }],
  ['beside the wall', { u: 1.2 }],
  ['without an edge', { srcM: 0 }],
  ['without a number', { id: 'x' }],
])('a sticker %s is ignored', (_, wrong) => {
  say('add', { s: { ...sticker, ...wrong } });
  expect(stickers.hasStickers(1)).toBe(false);
});

test('what a list, a removal and a clearing take away', () => {
  // Surface 2048 belongs to object 1, 4096 and 4097 to object 2, and 6144 to object 3.
  const add = (id: number, sid: number) => say('add', { s: { ...sticker, id, sid } });
  const left = () => [1, 2, 3].map((oid) => stickers.hasStickers(oid));
  add(1, 2048);
  add(2, 4096);
  add(3, 4097);
  add(4, 6144);
  say('list', { oid: 1, list: [] });
  expect(left()).toEqual([false, true, true]);
  // With a sid, the clearing takes that one surface. Sticker 3 on 4097 remains, so object 2 still
  // counts as carrying stickers.
  say('clear', { oid: 2, sid: 4096 });
  expect(left()).toEqual([false, true, true]);
  say('clear', { oid: 2 });
  expect(left()).toEqual([false, false, true]);
  say('del', { id: 4 });
  expect(left()).toEqual([false, false, false]);
});

test('motifs are asked for in small bundles, and again when they do not come', () => {
  for (let id = 1; id <= 20; id++) say('add', { s: { ...sticker, id, art: id } });
  // splice empties sent, so each call counts just the requests since the last one.
  const counts = () => sent.splice(0).map(({ ids }) => (ids as number[]).length);
  stickers.stkTick(1000, false);
  expect(counts()).toEqual([]);
  // The first 16 go out at 1000. At 1100 the pause of 150 ms is not over, at 1150 the other 4
  // follow, and at 1300 nothing is left to ask.
  for (const now of [1000, 1100, 1150, 1300]) stickers.stkTick(now, true);
  expect(counts()).toEqual([16, 4]);
  giveMotif(20);
  // At 15,900 no request is 15 s old yet. At 16,200 both bundles are, which makes 19 motifs
  // without the delivered one: 16 go out now and 3 at 16,500.
  for (const now of [15_900, 16_200, 16_500]) stickers.stkTick(now, true);
  expect(counts()).toEqual([16, 3]);
});
