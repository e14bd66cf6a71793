/*
 * Builds looping stereo weather from seeded random numbers, so each run draws the same sequence.
 * Both functions layer filtered noise into one buffer per side and hand the pair to `finishLoop`.
 * The rain scatters thousands of short pings over its noise bed, while the wind steers filters and
 * loudness with one shared gust curve.
 */
import { mulberry32 } from '../../app/game/sim/random';
import { filter, finishLoop, mix, mixAround, noise, ping, type Samples, shape, silence } from './dsp';

/** A steady city rain: the wash of far drops, and near ones on asphalt and metal to both sides. */
export function rain(): Samples[] {
  const random = mulberry32(21);
  const seconds = 7;
  const channels = [0, 1].map(() => {
    const far = noise(seconds, random);
    const wash = filter(filter(far, 'high', 900, 0.6, true), 'low', 7500, 0.6, true);
    const ground = filter(far, 'band', 420, 0.5, true);
    return mix(mix(silence(seconds), wash, 0, 0.2), ground, 0, 0.2);
  });
  for (let drop = 0; drop < 5200; drop++) {
    // The sixth power keeps most drops faint and lets few come close: 0.5 gives about 0.016, 0.9
    // about 0.53.
    const near = random() ** 6;
    const pitch = 1100 + 5200 * random() ** 1.5;
    const sound = ping(pitch, (0.0012 + 0.004 * near) * (2500 / pitch + 0.4), 0.05 + 0.4 * near);
    const time = random() * seconds;
    const side = random();
    // Cosine and sine keep the summed power equal wherever a drop falls; in the middle, at 0.5,
    // both sides get about 0.71.
    mixAround(channels[0], sound, time, Math.cos((side * Math.PI) / 2));
    mixAround(channels[1], sound, time, Math.sin((side * Math.PI) / 2));
  }
  return finishLoop(channels, 0.09);
}

/** Gusts round corners: a low rush, and a hollow tone that rises and falls with it. */
export function windLoop(): Samples[] {
  const random = mulberry32(22);
  const seconds = 9;
  // `times` must be a whole number, so that each wave ends the loop at the value it began with.
  const wave = (times: number, phase: number) => (t: number) =>
    Math.sin((t / seconds) * times * 2 * Math.PI + phase);
  const slow = wave(1, 0.4);
  const middle = wave(2, 2.1);
  const quick = wave(5, 4);
  return finishLoop(
    [0, 0.35].map((delay) => {
      // Stays between 0.15 and 0.95, which holds the cutoff of the rush between 258 and 674.
      const gust = (t: number) =>
        0.55 + 0.2 * slow(t - delay) + 0.13 * middle(t - delay) + 0.07 * quick(t - delay);
      const air = noise(seconds, random);
      const rush = filter(air, 'low', (t) => 180 + 520 * gust(t), 0.8, true);
      const hollow = filter(
        filter(air, 'band', (t) => 330 + 420 * gust(t), 9, true),
        'low',
        1500,
        0.7,
        true,
      );
      const leaves = filter(air, 'band', 2600, 0.5, true);
      const result = shape(rush, (t) => 0.45 + 0.75 * gust(t));
      mix(
        result,
        shape(hollow, (t) => gust(t) ** 2),
        0,
        0.9,
      );
      return mix(
        result,
        shape(leaves, (t) => gust(t) ** 3),
        0,
        0.12,
      );
    }),
    0.13,
  );
}
