import type { Random } from '../../app/game/sim/random';

/** Samples per second of every shipped sound. */
export const RATE = 48000;

/** One channel, −1 to 1. */
export type Samples = Float32Array<ArrayBuffer>;

/** A value that may change over the sound: its argument is the time in seconds. */
export type Curve = number | ((seconds: number) => number);

export function silence(seconds: number): Samples {
  return new Float32Array(Math.round(seconds * RATE));
}

export function noise(seconds: number, random: Random): Samples {
  return silence(seconds).map(() => random() * 2 - 1);
}

/** A wave of a given form (phase 0 to 1) whose pitch may glide. */
export function tone(seconds: number, frequency: Curve, form: (phase: number) => number = sine): Samples {
  let phase = 0;
  return silence(seconds).map((_, i) => {
    const value = form(phase);
    phase = (phase + at(frequency, i / RATE) / RATE) % 1;
    return value;
  });
}

export function sine(phase: number): number {
  return Math.sin(phase * 2 * Math.PI);
}

/** A struck body: a damped sine. `decay` is the time in seconds to a third of its strength. */
export function ping(frequency: number, decay: number, gain = 1): Samples {
  return shape(tone(decay * 7, frequency), (t) => gain * Math.exp(-t / decay));
}

/** Multiplies by a course of volume. */
export function shape(samples: Samples, gain: Curve): Samples {
  return samples.map((value, i) => value * at(gain, i / RATE));
}

/** Rises over `attack` seconds, then falls to a third in every `decay` seconds. */
export function strike(attack: number, decay: number): (seconds: number) => number {
  return (t) => (t < attack ? t / attack : Math.exp(-(t - attack) / decay));
}

/** Straight lines through points of time and value. */
export function points(...course: [seconds: number, value: number][]): (seconds: number) => number {
  return (t) => {
    const next = course.findIndex(([time]) => time > t);
    if (next === 0) return course[0][1];
    if (next < 0) return course[course.length - 1][1];
    const [from, a] = course[next - 1];
    const [to, b] = course[next];
    return a + ((b - a) * (t - from)) / (to - from);
  };
}

export type Band = 'low' | 'high' | 'band';

/**
 * Resonant filter whose frequency may move. A loop is filtered for two laps and keeps the second, so that its
 * end runs into its beginning.
 */
export function filter(samples: Samples, band: Band, frequency: Curve, q = 0.7, loop = false): Samples {
  const result = new Float32Array(samples.length);
  const damping = 1 / q;
  let first = 0;
  let second = 0;
  let g = 0;
  for (let i = loop ? -samples.length : 0; i < samples.length; i++) {
    const index = i < 0 ? i + samples.length : i;
    if (index % 16 === 0) {
      const hertz = Math.min(RATE * 0.45, Math.max(10, at(frequency, index / RATE)));
      g = Math.tan((Math.PI * hertz) / RATE);
    }
    const input = samples[index];
    const high = (input - (damping + g) * first - second) / (1 + g * (g + damping));
    const middle = g * high + first;
    const low = g * middle + second;
    first = g * high + middle;
    second = g * middle + low;
    result[index] = band === 'low' ? low : band === 'high' ? high : middle * damping;
  }
  return result;
}

/** The sum of several resonances: the body, pipe or throat that a source sounds through. */
export function resonate(
  samples: Samples,
  resonances: [frequency: number, q: number, gain: number][],
  loop = false,
): Samples {
  const result = new Float32Array(samples.length);
  for (const [frequency, q, gain] of resonances)
    mix(result, filter(samples, 'band', frequency, q, loop), 0, gain);
  return result;
}

/** Adds a sound at a time in seconds; what is longer than the target is cut. */
export function mix(target: Samples, source: Samples, seconds = 0, gain = 1): Samples {
  const start = Math.round(seconds * RATE);
  const end = Math.min(source.length, target.length - start);
  for (let i = 0; i < end; i++) target[start + i] += source[i] * gain;
  return target;
}

/** Adds a sound to a loop: what is longer goes on at the beginning. */
export function mixAround(target: Samples, source: Samples, seconds = 0, gain = 1): Samples {
  const start = Math.round(seconds * RATE);
  for (let i = 0; i < source.length; i++) target[(start + i) % target.length] += source[i] * gain;
  return target;
}

/** Soft limit that adds warmth; larger amounts sound rougher. */
export function drive(samples: Samples, amount: number): Samples {
  const peak = peakOf(samples) || 1;
  return samples.map((value) => Math.tanh((value / peak) * amount));
}

/** The echo of a street: `size` 1 is a wide one, `seconds` the time until it is gone. */
export function reverb(samples: Samples, size: number, seconds: number, brightness = 3500): Samples {
  const dull = filter(filter(samples, 'low', brightness), 'high', 220);
  let echoes = new Float32Array(samples.length);
  for (const delay of [0.0371, 0.0411, 0.0437, 0.0503, 0.0593]) {
    const frames = Math.round(delay * size * RATE);
    const feedback = 0.001 ** ((delay * size) / seconds);
    const comb = dull.slice();
    for (let i = frames; i < comb.length; i++) comb[i] += comb[i - frames] * feedback;
    for (let i = frames; i < comb.length; i++) echoes[i] += comb[i - frames] * 0.2;
  }
  for (const delay of [0.0051, 0.0127]) {
    const frames = Math.round(delay * RATE);
    const spread = new Float32Array(echoes.length);
    for (let i = 0; i < echoes.length; i++) {
      const past = i < frames ? 0 : echoes[i - frames] + 0.6 * spread[i - frames];
      spread[i] = past - 0.6 * echoes[i];
    }
    echoes = spread;
  }
  return echoes;
}

export function peakOf(samples: Samples): number {
  return samples.reduce((peak, value) => Math.max(peak, Math.abs(value)), 0);
}

export function loudnessOf(samples: Samples): number {
  return Math.sqrt(samples.reduce((sum, value) => sum + value * value, 0) / samples.length);
}

/** A single sound, ready: no offset, its highest peak at `peak`, its end faded to silence. */
export function finish(samples: Samples, peak: number, fade = 0.02): Samples {
  // Some decoders drop the first 128 samples of a file that begins with a knock.
  const clean = filter(mix(silence(samples.length / RATE + 0.004), samples, 0.004), 'high', 25);
  const gain = peak / peakOf(clean);
  const end = clean.length / RATE;
  return shape(clean, (t) => gain * Math.min(1, (end - t) / fade));
}

/** Channels of a loop at an even loudness (root mean square), softly limited below full scale. */
export function finishLoop(channels: Samples[], loudness = 0.14): Samples[] {
  const clean = channels.map((samples) => filter(samples, 'high', 25, 0.7, true));
  const gain = loudness / (clean.reduce((sum, samples) => sum + loudnessOf(samples), 0) / clean.length);
  return clean.map((samples) => samples.map((value) => 0.9 * Math.tanh((value * gain) / 0.9)));
}

function at(curve: Curve, seconds: number): number {
  return typeof curve === 'number' ? curve : curve(seconds);
}
