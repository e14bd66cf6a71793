/*
 * Builds short single sounds by mixing damped tones and filtered noise into a silent buffer.
 * finish then scales the whole to a set peak, so the gains inside a recipe only weigh its parts
 * against each other. The buffer's length is the limit: mix cuts what runs past it.
 */
import { mulberry32 } from '../../app/game/sim/random';
import {
  filter,
  finish,
  mix,
  noise,
  ping,
  points,
  reverb,
  type Samples,
  shape,
  silence,
  strike,
  tone,
} from './dsp';

/** A shoe on asphalt: heel, then sole, with the grit under it. */
export function step(seed: number): Samples[] {
  const random = mulberry32(50 + seed);
  const result = silence(0.3);
  const sole = 0.05 + 0.02 * random();
  // Time, strength and pitch of heel and sole; the sole lands 50 to 70 ms in, weaker and higher.
  for (const [time, strength, pitch] of [
    [0.004, 1, 95 + 25 * random()],
    [sole, 0.55, 130 + 40 * random()],
  ]) {
    mix(
      result,
      shape(tone(0.09, points([0, pitch * 1.5], [0.03, pitch])), strike(0.002, 0.018)),
      time,
      0.8 * strength,
    );
    const rubber = shape(noise(0.07, random), strike(0.002, 0.011));
    mix(result, filter(filter(rubber, 'low', 2600), 'high', 260), time, 1.8 * strength);
  }
  for (let grain = 0; grain < 26; grain++) {
    // The power crowds the grains towards the sole's landing: a random 0.5 gives 34 ms after it
    // instead of 45.
    const time = sole + 0.09 * random() ** 1.4;
    mix(result, ping(2200 + 4200 * random(), 0.0007 + 0.001 * random()), time, 0.16 * random());
  }
  return [finish(result, 0.7)];
}

/** A dull blow. */
export function hitFlesh(): Samples[] {
  const random = mulberry32(61);
  const result = silence(0.32);
  mix(result, shape(tone(0.2, points([0, 170], [0.05, 62])), strike(0.002, 0.035)), 0, 0.7);
  const cloth = shape(noise(0.12, random), strike(0.001, 0.014));
  mix(
    result,
    filter(cloth, 'low', (t) => 500 + 2600 * Math.exp(-t / 0.01)),
    0,
    1.2,
  );
  const wet = shape(noise(0.1, random), strike(0.015, 0.018));
  mix(result, filter(wet, 'band', 1150, 2), 0.012, 0.8);
  return [finish(result, 0.8)];
}

export function uiClick(): Samples[] {
  const random = mulberry32(62);
  const result = silence(0.09);
  mix(result, ping(1950, 0.006, 0.7), 0.001);
  mix(result, ping(3120, 0.004, 0.3), 0.001);
  mix(result, filter(shape(noise(0.01, random), strike(0.0005, 0.0015)), 'band', 3500), 0.001, 0.5);
  return [finish(result, 0.5)];
}

/** The zip of a backpack, drawn open or shut, and its cloth. */
export function zip(open: boolean): Samples[] {
  const random = mulberry32(open ? 63 : 64);
  const seconds = 0.3;
  // Runs from the first value to the second when opening and back when closing, so one pair of
  // numbers serves both.
  const course = (from: number, to: number) => points([0, open ? from : to], [seconds, open ? to : from]);
  const teeth = silence(0.42);
  // The gap between teeth is one over the current rate, varied by about a tenth: near 8 ms at 120
  // a second, 3.3 ms at 300.
  for (let time = 0.015; time < seconds; time += 1 / (course(120, 300)(time) * (0.9 + 0.2 * random()))) {
    mix(teeth, shape(noise(0.004, random), strike(0.0002, 0.0007)), time, 0.6 + 0.4 * random());
  }
  const metal = filter(teeth, 'band', course(2300, 4300), 1.1);
  const rustle = shape(noise(0.34, random), (t) => Math.sin((t / 0.34) * Math.PI) ** 2);
  const result = shape(metal, points([0, 0.5], [0.15, 1], [seconds, 0.6]));
  mix(result, filter(rustle, 'band', course(700, 1600), 0.7), 0.01, 0.14);
  // The slider knocks at the start when opening, and at the end of its way, lower, when closing.
  mix(result, ping(open ? 330 : 230, 0.014, 0.3), open ? 0.006 : seconds);
  return [finish(result, 0.45)];
}

/** Two soft notes upwards. */
export function itemPickup(): Samples[] {
  const result = silence(0.55);
  for (const [time, note] of [
    [0.003, 587.33],
    [0.075, 880],
  ]) {
    for (const [overtone, decay, gain] of [
      [1, 0.075, 1],
      [2, 0.045, 0.3],
      [3.01, 0.02, 0.16],
    ]) {
      // The 3 ms rise takes the knock off each note's beginning.
      mix(
        result,
        shape(ping(note * overtone, decay, gain), (t) => Math.min(1, t / 0.003)),
        time,
      );
    }
  }
  // The echo is computed from the dry notes before mix adds it to the same buffer.
  return [finish(mix(result, reverb(result, 0.5, 0.35), 0, 0.2), 0.5, 0.08)];
}
