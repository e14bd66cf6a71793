/*
 * Synthesises the calls of a wolf as single-channel sounds. Each call sets curves for pitch and
 * loudness over time, then feeds them to one of two sources: `voice` sums overtones for sung
 * tones, `snarl` strings rough pulses together. Both pass noise or pulses through the same throat
 * resonances, which keeps the calls recognisable as one animal. Every call seeds its own
 * generator, so changing one leaves the random draws of the others alone.
 */
import { mulberry32, type Random } from '../../app/game/sim/random';
import {
  drive,
  filter,
  finish,
  mix,
  noise,
  ping,
  points,
  RATE,
  resonate,
  reverb,
  type Samples,
  shape,
  silence,
  strike,
} from './dsp';

type Pitch = (seconds: number) => number;

/** Throat and muzzle of a large dog. */
const THROAT: Parameters<typeof resonate>[1] = [
  [310, 2.5, 0.7],
  [720, 3, 1],
  [1350, 4, 0.9],
  [2600, 4, 0.7],
  [3900, 3, 0.4],
];

export function growl(): Samples[] {
  const random = mulberry32(71);
  const seconds = 1.7;
  const pitch = points([0, 62], [0.5, 78], [1.2, 70], [seconds, 55]);
  const course = points([0, 0], [0.18, 0.8], [0.7, 1], [1.2, 0.85], [seconds, 0]);
  return [finish(shape(snarl(seconds, pitch, 0.45, random), course), 0.65)];
}

/** Up in a sweep, held with a slight waver, falling away, and the answer of the streets. */
export function howl(): Samples[] {
  const random = mulberry32(72);
  const sung = 3.3;
  const glide = points([0, 270], [0.35, 420], [0.75, 560], [1.9, 585], [2.5, 520], [3, 400], [sung, 330]);
  // The waver grows in over the first 1.2 seconds to 1.2 percent, about 7 Hz either way at the
  // peak of 585.
  const pitch = (t: number) =>
    glide(t) * (1 + 0.012 * Math.sin(t * 2 * Math.PI * 5.2) * Math.min(1, t / 1.2));
  const course = points([0, 0], [0.25, 0.45], [0.9, 1], [2, 0.95], [2.8, 0.5], [sung, 0]);
  // The song takes 3.3 of these 5 seconds; the rest is room for the echo to die away.
  const dry = mix(silence(5), shape(voice(sung, pitch, 0.06, random), course));
  return [finish(mix(shape(dry, 0.8), reverb(dry, 1.6, 2.4, 2200), 0.03, 0.9), 0.5, 0.6)];
}

/** A short snarl and the snap of the jaw. */
export function bite(): Samples[] {
  const random = mulberry32(73);
  const result = silence(0.5);
  const lunge = shape(
    snarl(0.26, points([0, 105], [0.2, 150]), 0.6, random),
    points([0, 0], [0.05, 1], [0.2, 0.9], [0.26, 0]),
  );
  mix(result, lunge, 0, 0.8);
  // Falls while the lunge is fading, between 0.2 and 0.26 seconds, and together with the pings
  // below, so that they merge into one snap.
  mix(result, filter(shape(noise(0.05, random), strike(0.0005, 0.006)), 'band', 1700, 0.8), 0.235, 1.6);
  for (const frequency of [820, 1490, 2380]) mix(result, ping(frequency, 0.008, 0.5), 0.235);
  return [finish(result, 0.8)];
}

/** Two yelps, the second weaker. */
export function hurt(): Samples[] {
  const random = mulberry32(74);
  const result = silence(0.75);
  const yelp = (from: number) => {
    const pitch = points([0, from * 0.6], [0.05, from], [0.12, from * 0.92], [0.26, from * 0.45]);
    return shape(voice(0.26, pitch, 0.14, random), points([0, 0], [0.025, 1], [0.12, 0.8], [0.26, 0]));
  };
  mix(result, yelp(980), 0.005);
  mix(result, yelp(820), 0.31, 0.6);
  return [finish(result, 0.5)];
}

/** A whimper that sinks into a last breath. */
export function die(): Samples[] {
  const random = mulberry32(75);
  const result = silence(2);
  const pitch = points([0, 620], [0.1, 760], [0.5, 520], [0.9, 300], [1.2, 190]);
  const waver = (t: number) => pitch(t) * (1 + 0.03 * Math.sin(t * 2 * Math.PI * 8.5));
  mix(result, shape(voice(1.2, waver, 0.16, random), points([0, 0], [0.05, 1], [0.6, 0.7], [1.2, 0])), 0.005);
  const breath = shape(noise(0.9, random), points([0, 0], [0.2, 1], [0.9, 0]));
  // Starts before the whimper ends at about 1.2 seconds, so voice and breath overlap without a
  // gap.
  mix(result, resonate(breath, THROAT), 0.95, 0.35);
  return [finish(result, 0.5)];
}

/** A sung tone: overtones that weaken upwards and are shaped by the throat, with some breath. */
function voice(seconds: number, pitch: Pitch, breath: number, random: Random): Samples {
  const result = silence(seconds);
  let phase = 0;
  for (let i = 0; i < result.length; i++) {
    const frequency = pitch(i / RATE);
    // Adding up the phase keeps the wave continuous while the pitch glides; computing it from time
    // times the current frequency would bend the tone.
    phase += (frequency / RATE) * 2 * Math.PI;
    // The limit of 7000 thins out high notes: at 980 Hz seven overtones remain, at 560 Hz all
    // nine.
    for (let overtone = 1; overtone <= 9 && overtone * frequency < 7000; overtone++) {
      const height = overtone * frequency;
      // Loudness follows the absolute height of an overtone, with bumps near 620 and 1500 Hz, so
      // the timbre shifts as the pitch moves through them.
      const open =
        0.25 + Math.exp(-(((height - 620) / 420) ** 2)) + 0.4 * Math.exp(-(((height - 1500) / 500) ** 2));
      result[i] += (Math.sin(overtone * phase) * open) / overtone ** 1.15;
    }
  }
  return mix(result, resonate(noise(seconds, random), THROAT), 0, breath);
}

/** A rough voice: uneven pulses of the vocal folds, torn by breath. */
function snarl(seconds: number, pitch: Pitch, breath: number, random: Random): Samples {
  const folds = silence(seconds);
  let beat = 0;
  // Each gap is one period give or take a tenth: at 62 Hz, 14.5 to 17.7 milliseconds. The pitch
  // must stay above zero, or time would stop advancing properly.
  for (let time = 0; time < seconds; time += (0.9 + 0.2 * random()) / pitch(time)) {
    // Every second pulse is weaker, which adds a rough undertone at half the pitch.
    const strength = (beat++ % 2 ? 0.62 : 1) * (0.75 + 0.5 * random());
    // The pulse rises to exactly 1 after 0.4 milliseconds and has practically vanished by the end
    // of its 12.
    mix(
      folds,
      shape(silence(0.012).fill(1), (t) => (t / 0.0004) * Math.exp(1 - t / 0.0004)),
      time,
      strength,
    );
    mix(folds, shape(noise(0.012, random), strike(0.0005, 0.004)), time, breath * strength);
  }
  return drive(resonate(folds, THROAT), 2.2);
}
