import { expect, test } from 'vitest';
import { draggedSection, onCrossings, zeroNear } from './samples';

const RATE = 1000;

/** Two seconds of a wave that rises through zero every 0.1 s, silent from a time on. */
function recording(silentFrom = 2): AudioBuffer {
  const samples = Float32Array.from({ length: 2 * RATE }, (_, i) =>
    i < silentFrom * RATE ? Math.sin((2 * Math.PI * (i - 0.5)) / 100) : 0,
  );
  return { sampleRate: RATE, duration: 2, getChannelData: () => samples } as unknown as AudioBuffer;
}

test('a section is set onto the nearest crossings, and an end without one stays', () => {
  const section = { start: 0.49, dur: 1.02 };
  expect(zeroNear(recording(), 0.51)).toBe(0.501);
  expect(onCrossings(recording(), section)).toEqual({ section: { start: 0.501, dur: 1 }, moved: 'both' });
  expect(onCrossings(recording(1), section)).toEqual({
    section: { start: 0.501, dur: 1.009 },
    moved: 'start',
  });
  expect(onCrossings(recording(0), section)).toEqual({ section, moved: 'none' });
});

test('dragged lines snap onto crossings, keep their order, and reach the end of the file', () => {
  const wave = recording();
  const section = { start: 0.5, dur: 1 };
  expect(draggedSection(wave, section, 'start', 0.711, false)).toEqual({ start: 0.701, dur: 0.799 });
  expect(draggedSection(wave, section, 'start', 0.711, true)).toEqual({ start: 0.711, dur: 0.789 });
  expect(draggedSection(wave, section, 'start', 1.9, true)).toEqual({ start: 1.48, dur: 0.02 });
  expect(draggedSection(wave, section, 'end', 5, false)).toEqual({ start: 0.5, dur: 0 });
});
