import {
  filter,
  finish,
  mix,
  noise,
  ping,
  points,
  randomFrom,
  reverb,
  type Samples,
  shape,
  silence,
  strike,
  tone,
} from './dsp';

/** A shoe on asphalt: heel, then sole, with the grit under it. */
export function step(seed: number): Samples[] {
  const random = randomFrom(50 + seed);
  const result = silence(0.3);
  const sole = 0.05 + 0.02 * random();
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
    mix(result, filter(filter(rubber, 'low', 1500), 'high', 160), time, 1.1 * strength);
  }
  for (let grain = 0; grain < 26; grain++) {
    const time = sole + 0.09 * random() ** 1.4;
    mix(result, ping(2200 + 4200 * random(), 0.0007 + 0.001 * random()), time, 0.09 * random());
  }
  return [finish(result, 0.7)];
}

/** A dull blow. */
export function hitFlesh(): Samples[] {
  const random = randomFrom(61);
  const result = silence(0.32);
  mix(result, shape(tone(0.2, points([0, 170], [0.05, 62])), strike(0.002, 0.035)), 0, 1);
  const cloth = shape(noise(0.12, random), strike(0.001, 0.014));
  mix(
    result,
    filter(cloth, 'low', (t) => 500 + 2600 * Math.exp(-t / 0.01)),
    0,
    1.2,
  );
  const wet = shape(noise(0.1, random), strike(0.015, 0.018));
  mix(result, filter(wet, 'band', 1150, 2), 0.012, 0.35);
  return [finish(result, 0.8)];
}

export function uiClick(): Samples[] {
  const random = randomFrom(62);
  const result = silence(0.09);
  mix(result, ping(1950, 0.006, 0.7), 0.001);
  mix(result, ping(3120, 0.004, 0.3), 0.001);
  mix(result, filter(shape(noise(0.01, random), strike(0.0005, 0.0015)), 'band', 3500), 0.001, 0.5);
  return [finish(result, 0.5)];
}

/** The zip of a backpack, drawn open or shut, and its cloth. */
export function zip(open: boolean): Samples[] {
  const random = randomFrom(open ? 63 : 64);
  const seconds = 0.34;
  const result = silence(0.5);
  const teeth = 46;
  for (let tooth = 0; tooth < teeth; tooth++) {
    const share = tooth / teeth;
    const pitch = open ? 2100 + 1900 * share : 4000 - 1900 * share;
    const strength = Math.sin(Math.PI * (0.12 + 0.8 * share));
    mix(
      result,
      ping(pitch * (0.96 + 0.08 * random()), 0.0016),
      0.02 + seconds * share ** 0.85,
      0.4 * strength,
    );
  }
  const rustle = shape(noise(0.36, random), (t) => Math.sin((t / 0.36) * Math.PI) ** 2);
  mix(
    result,
    filter(rustle, 'band', open ? points([0, 900], [0.3, 1900]) : points([0, 1900], [0.3, 800]), 0.8),
    0.03,
    0.4,
  );
  mix(result, ping(open ? 320 : 210, 0.018, 0.35), open ? 0.01 : 0.37);
  return [finish(result, 0.5)];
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
      mix(
        result,
        shape(ping(note * overtone, decay, gain), (t) => Math.min(1, t / 0.003)),
        time,
      );
    }
  }
  return [finish(mix(result, reverb(result, 0.5, 0.35), 0, 0.2), 0.5, 0.08)];
}
