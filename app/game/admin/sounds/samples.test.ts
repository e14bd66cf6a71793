/*
 * Checks how sections settle on zero crossings, using an artificial wave whose crossings are known
 * in advance.
 */
import { expect, test } from 'vitest';
import { draggedSection, onCrossings, zeroNear } from './samples';

/**
 * One sample lasts 1 ms, so sample numbers read as milliseconds.
 */
const RATE = 1000;

/** A wave that rises through zero at 0.001 s and every 0.1 s after it, silent from a time on. */
function recording(silentFrom = 2, duration = 2): AudioBuffer {
  // The shift by half a sample keeps the wave from being exactly zero at a sample: sample 0 is
  // below zero, sample 1 above.
  const samples = Float32Array.from({ length: duration * RATE }, (_, i) =>
    i < silentFrom * RATE ? Math.sin((2 * Math.PI * (i - 0.5)) / 100) : 0,
  );
  // Holds just the members that the tested functions read.
  return { sampleRate: RATE, duration, getChannelData: () => samples } as unknown as AudioBuffer;
}

test('a section is set onto the nearest crossings, and an end without one stays', () => {
  const section = { start: 0.49, dur: 1.02 };
  expect(zeroNear(recording(), 0.51)).toBe(0.501);
  expect(onCrossings(recording(), section)).toEqual({ section: { start: 0.501, dur: 1 }, moved: 'both' });
  // Silence from 1 s leaves no crossing near the end at 1.51 s, so that end stays and the length
  // is 1.51 − 0.501 = 1.009.
  expect(onCrossings(recording(1), section)).toEqual({
    section: { start: 0.501, dur: 1.009 },
    moved: 'start',
  });
  expect(onCrossings(recording(0), section)).toEqual({ section, moved: 'none' });
});

test('dragged lines snap onto crossings, keep their order, and reach both ends of the file', () => {
  const wave = recording();
  const section = { start: 0.5, dur: 1 };
  // The end stays at 1.5 s, so the length shrinks as the start moves.
  expect(draggedSection(wave, section, 'start', 0.711, false)).toEqual({ start: 0.701, dur: 0.799 });
  expect(draggedSection(wave, section, 'start', 0.711, true)).toEqual({ start: 0.711, dur: 0.789 });
  // The start stops 0.02 s before the end line.
  expect(draggedSection(wave, section, 'start', 1.9, true)).toEqual({ start: 1.48, dur: 0.02 });
  // Crossings 1 ms after the beginning and 4 ms before the end don't hold them.
  const whole = recording(2, 1.905);
  expect(draggedSection(whole, section, 'start', -1, false)).toEqual({ start: 0, dur: 1.5 });
  // A length of 0 means up to the end of the file.
  expect(draggedSection(whole, section, 'end', 5, false)).toEqual({ start: 0.5, dur: 0 });
});
