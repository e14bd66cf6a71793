/*
 * Checks the arithmetic of the timeline on plain layers, with a small table of durations in place
 * of decoded files. A shared pair of clips is gripped and dragged; the other tests split, line up,
 * convert and measure clips.
 */
import { expect, test } from 'vitest';
import { completeDef, newLayer } from '../../audio/catalog';
import {
  type ClipDrag,
  draggedClip,
  gripOf,
  inARow,
  lenOfDef,
  splitClip,
  toLayers,
  toOneFile,
} from './clips';

const durationOf = (file: string) => ({ 'a.ogg': 2, 'b.ogg': 1, 'start.ogg': 1.2 })[file];
/**
 * With 0.2 s of its 2 s skipped, this clip is 1.8 s long and spans 1 to 2.8 s. The clip b ends at
 * 1 s, exactly where this one begins.
 */
const a = { ...newLayer('a.ogg'), offset: 1, start: 0.2 };
const b = newLayer('b.ogg');
const snapping = { grid: 0.01, pull: 0.05, free: false };
const drag = (way: ClipDrag, by: number, more = {}) =>
  draggedClip(gripOf([a, b], 0, durationOf), way, by, { ...snapping, ...more });

// A move by 0.04 s stays within the pull of 0.05 s and falls back to the edge at 1 s. At 1.63 s no
// edge is near, so the grid of 0.25 s gives 1.75 s.
test.each<[string, ReturnType<typeof drag>, object]>([
  ['the right edge stays when the left one is cut', drag('left', 0.3), { offset: 1.3, start: 0.5, dur: 0 }],
  ['nothing lies before the start of the file', drag('left', -2), { offset: 0.8, start: 0 }],
  ['the whole rest of the file is no length', drag('right', 5), { dur: 0 }],
  ['a clip keeps to the end of another', drag('move', 0.04), { offset: 1 }],
  ['Alt lets it go', drag('move', 0.04, { free: true }), { offset: 1.04 }],
  ['away from edges it keeps to the grid', drag('move', 0.63, { grid: 0.25 }), { offset: 1.75 }],
  ['fades end with the clip', drag('fadeIn', 9), { fadeIn: 1.8 }],
])('%s', (_, layer, expected) => {
  expect(layer).toMatchObject(expected);
});

test('a clip is split where it is pressed, not at its ends', () => {
  const clip = { ...newLayer('a.ogg'), fadeIn: 0.1, fadeOut: 0.1 };
  expect(splitClip(clip, 2, 1, 0.01)).toMatchObject([
    { dur: 1, fadeIn: 0.1, fadeOut: 0 },
    { offset: 1, start: 1, dur: 0, fadeIn: 0, fadeOut: 0.1 },
  ]);
  // A cut at 0.02 s lies within the margin of 0.03 s.
  expect(splitClip(clip, 2, 0.02, 0.01)).toBeUndefined();
});

test('variants become clips, in a row if wanted, and the first becomes the sound again', () => {
  const def = completeDef({ file: ['a.ogg', 'b.ogg'], volume: 0.8, start: 0.5, fadeIn: 0.2 });
  const layered = toLayers(def, ['a.ogg', 'b.ogg']);
  expect(layered).toMatchObject({ start: 0, fadeIn: 0, layers: [{ start: 0.5, fadeIn: 0.2 }, { start: 0 }] });
  // The first clip skips 0.5 s of its 2 s, so the next begins at 1.5 s.
  expect(inARow(layered.layers!, durationOf)[1].offset).toBe(1.5);
  // The volumes multiply: 0.8 × 0.5 = 0.4.
  const one = toOneFile({ ...layered, layers: [{ ...layered.layers![0], volume: 0.5 }] });
  expect(one).toMatchObject({ file: 'a.ogg', volume: 0.4, start: 0.5, layers: null });
  expect(toOneFile({ ...def, layers: [] }).file).toEqual(def.file);
});

test('the length of a sound is known when all its files are', () => {
  expect(lenOfDef(completeDef({ file: 'start.ogg' }), durationOf)).toBe(1.2);
  expect(lenOfDef(completeDef({ layers: [a, b] }), durationOf)).toBe(2.8);
  // One file of unknown duration makes the whole length unknown.
  expect(lenOfDef(completeDef({ layers: [a, newLayer('c.ogg')] }), durationOf)).toBeUndefined();
});
