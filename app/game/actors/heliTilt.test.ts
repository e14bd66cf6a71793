/*
 * Flies the tilt filter frame by frame until it has nearly settled, then compares pitch and bank
 * with worked-out values.
 */
import { expect, test } from 'vitest';
import { newTilt, tiltHeli } from './heliTilt';

const DT = 1 / 60;

/** Flies for some seconds at a speed that changes evenly. */
function fly(seconds: number, v0: number, acceleration: number, { sl = 0, turn = 0 } = {}) {
  const tilt = newTilt();
  for (let t = 0; t < seconds; t += DT) tiltHeli(tilt, v0 + acceleration * t, sl, turn, 30, DT);
  return tilt;
}

// In reverse, −7.5 of 30 m/s gives −√0.25 · 0.5 = −0.25. Braking at 16 m/s² exceeds 10 + 4, so the
// flare is full.
test.each([
  ['hovers level', fly(3, 0, 0), 0, 0],
  ['leans forward at top speed', fly(3, 30, 0), 0.5, 0],
  ['leans back in reverse', fly(3, -7.5, 0), -0.25, 0],
  ['raises the nose to brake', fly(1.5, 30, -16), -0.42, 0],
  ['lowers it to brake a backward flight', fly(1.5, -30, 16), 0.42, 0],
  ['banks into a left turn', fly(3, 0, 0, { turn: 1 }), 0, -0.2],
  ['banks no farther than it may', fly(3, 0, 0, { sl: 20 }), 0, -0.45],
])('%s', (_, { pt, bk }, pitch, bank) => {
  expect(pt).toBeCloseTo(pitch, 1);
  expect(bk).toBeCloseTo(bank, 2);
});
