import { createCanvas } from '@napi-rs/canvas';
import { expect, test } from 'vitest';
import { installNodeCanvas, pixelsOf } from '../paint/nodeCanvas';
import { encodeStrokeStandalone, MARKER_CAP, ROLLER_CAP } from '../paint/StrokeCodec';
import { makeSpriteCache } from '../paint/sprayRender';
import { packStrokes, renderStrokes, toB64 } from './motif';
import { createMotifQueue } from './motifQueue';

installNodeCanvas();

const SIZE = 128;
const EDGE = 0.25;

/** Lines that go to and fro, `across` of the whole sheet at a time. */
function zigzag(strokes: number, across: number, { cap = 1, size = 3 } = {}): Uint8Array[] {
  return Array.from({ length: strokes }, (_, s) => {
    const pts = Array.from({ length: 48 }, (_, i) => [
      i % 2 ? 16_383 * across : 0,
      (s * 997 + i * 300) % 16_000,
      8,
    ]);
    const look = { cap, r: 9 * s, g: 80, b: 200, size, flow: 200, dense: true, n: 48, tilt: null };
    return encodeStrokeStandalone({ ...look, pts: pts.flat().map(Math.round) });
  });
}
const task = (id: number, strokes: Uint8Array[]) => ({
  ...{ id, edge: EDGE, size: SIZE },
  data: toB64(packStrokes(strokes)),
});

/** Draws until the next one is finished; `steps` tells how long that took. */
function finishNext(queue: ReturnType<typeof createMotifQueue>) {
  for (let steps = 1; ; steps++) {
    const ended = queue.step();
    if (!ended) continue;
    if ('error' in ended) throw ended.error;
    return { id: ended.id, steps, picture: Buffer.from(pixelsOf(ended.picture)) };
  }
}

test('a quick motif passes a wall of slow ones, also one that is half drawn', () => {
  const queue = createMotifQueue();
  for (let id = 0; id < 40; id++) queue.add(task(id, zigzag(2, 1)));
  for (let steps = 0; steps < 20; steps++) expect(queue.step()).toBeUndefined();
  queue.add(task(99, zigzag(2, 0.02)));
  const quick = finishNext(queue);
  const slow = finishNext(queue);
  expect([quick.id, slow.id]).toEqual([99, 0]);
  expect(quick.steps).toBeLessThan(slow.steps / 4);
});

test('drawn in parts, between others, a motif has the same pixels', () => {
  const motifs = [
    [...zigzag(3, 1), ...zigzag(2, 0.5, { cap: ROLLER_CAP, size: 20 }), ...zigzag(2, 1, { cap: MARKER_CAP })],
    zigzag(6, 0.1, { cap: 4, size: 12 }),
  ];
  const queue = createMotifQueue();
  queue.add(task(0, motifs[0]));
  for (let steps = 0; steps < 15; steps++) queue.step();
  queue.add(task(1, motifs[1]));
  const drawn = [finishNext(queue), finishNext(queue)];
  expect(drawn.map(({ id }) => id)).toEqual([1, 0]);
  for (const { id, picture } of drawn) {
    const context = createCanvas(SIZE, SIZE).getContext('2d');
    renderStrokes(context, SIZE, SIZE, SIZE / EDGE, makeSpriteCache(createCanvas), motifs[id]);
    expect(picture.equals(Buffer.from(context.getImageData(0, 0, SIZE, SIZE).data))).toBe(true);
  }
});
