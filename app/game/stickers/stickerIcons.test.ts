/*
 * Runs the icon store together with the real motif worker, on a canvas for Node and in a single
 * thread. A clock moved by hand decides when a motif may be asked for again, and a mocked `tx`
 * records the requests. Answers of the server are passed straight to `onMsg`.
 */
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { beforeAll, expect, test, vi } from 'vitest';
import { START_MOTIFS } from '../../../devserver/startItems';
import { installNodeCanvas } from '../paint/nodeCanvas';
import { createStickerIcons } from './stickerIcons';

/** The worker's own scope: here it is in the same thread. */
const scope = { onmessage(_: object) {}, postMessage(_: object) {} };
/**
 * Each message points the shared scope at the instance that sent it, so the answer returns to that
 * one, and then calls the worker's handler directly.
 */
class NearWorker {
  onmessage(_: object) {}
  postMessage(data: object) {
    scope.postMessage = (answer) => this.onmessage({ data: answer });
    scope.onmessage({ data });
  }
}

/**
 * Shared by the tests and not reset between them, so they move it forward and don't rely on its
 * value.
 */
let now = 0;
beforeAll(async () => {
  installNodeCanvas();
  vi.stubGlobal('document', { createElement: () => createCanvas(1, 1) });
  vi.stubGlobal('Worker', NearWorker);
  vi.stubGlobal('self', scope);
  // Imported after the stubs, so that the module finds the fake `self` when it loads.
  await import('../graffiti/motifWorker');
  vi.spyOn(performance, 'now').mockImplementation(() => now);
});

function setUp() {
  const tx = vi.fn();
  return { icons: createStickerIcons({ tx }), tx };
}

test('a motif is asked for once in 15 s, and a missing one never again', async () => {
  const { icons, tx } = setUp();
  // '12' and 12 are one motif and make one request; the other ids are refused before anything is
  // sent.
  for (const id of ['12', 12, 0, -3, 'word']) expect(icons.icon(id)).toBeNull();
  expect(tx.mock.calls).toEqual([[{ a: 'tpart', mid: 12 }]]);
  now += 15_100;
  icons.icon(12);
  expect(tx).toHaveBeenCalledTimes(2);
  await icons.onMsg({ a: 'tpart', mid: 12, none: 1 });
  expect(icons.err()).toBe('Server sent no motif for #12');
  // The retry time has passed again, but the stored null is returned before the clock is looked
  // at.
  now += 15_100;
  expect(icons.icon(12)).toBeNull();
  expect(tx).toHaveBeenCalledTimes(2);
});

test('the icon shows the motif that the server sent', async () => {
  const { icons, tx } = setUp();
  expect(await icons.onMsg({ a: 'tpart', mid: 4, data: 'AAA=' })).toBe(0);
  expect(icons.err()).toBe('Draw failed: Corrupt sticker data');
  // Not awaited yet: while it is being drawn, even 15.1 s later, the motif must not be requested
  // again.
  const drawing = icons.onMsg({ a: 'tpart', mid: 5, srcM: 0.12, data: START_MOTIFS.get('Star') });
  now += 15_100;
  expect(icons.icon(5)).toBeNull();
  expect(tx).not.toHaveBeenCalled();
  expect(await drawing).toBe(5);
  expect(icons.err()).toBe('');
  const icon = await loadImage(icons.icon(5)!);
  expect([icon.width, icon.height]).toEqual([160, 160]);
  const context = createCanvas(160, 160).getContext('2d');
  context.drawImage(icon, 0, 0);
  const colours = new Set<string>();
  const { data } = context.getImageData(0, 0, 160, 160);
  // Four bytes make a pixel, kept as the text 'r,g,b,a'.
  for (let i = 0; i < data.length; i += 4) colours.add([...data.subarray(i, i + 4)].join());
  // The ink, and the white border round it.
  expect([colours.has('212,28,92,255'), colours.has('255,255,255,255')]).toEqual([true, true]);
});
