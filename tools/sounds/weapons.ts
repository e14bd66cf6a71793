import { mulberry32, type Random } from '../../app/game/sim/random';
import {
  drive,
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

interface Shot {
  seed: number;
  seconds: number;
  /** Time in seconds to a third of the blast's strength. */
  blast: number;
  /** Where the blast's brightness starts, in hertz. */
  bright: number;
  /** Pitch of the push in the chest, in hertz. */
  push: number;
  /** Share and length of the echo between houses. */
  echo: number;
  echoSeconds: number;
}

export const shotRifle = () =>
  shot({ seed: 41, seconds: 1.1, blast: 0.035, bright: 9000, push: 150, echo: 0.5, echoSeconds: 0.9 });
export const shotPistol = () =>
  shot({ seed: 42, seconds: 0.8, blast: 0.024, bright: 7500, push: 190, echo: 0.4, echoSeconds: 0.6 });
export const shotShotgun = () =>
  shot({ seed: 43, seconds: 1.3, blast: 0.06, bright: 5200, push: 105, echo: 0.55, echoSeconds: 1.1 });
export const shotSniper = () =>
  shot({ seed: 44, seconds: 2, blast: 0.05, bright: 11000, push: 120, echo: 0.8, echoSeconds: 1.9 });

/** Magazine out, magazine in, bolt back and forward. */
export function reload(): Samples[] {
  const random = mulberry32(45);
  const result = silence(1.75);
  mix(result, clack(2100, 0.5, random), 0.03);
  mix(result, slide(0.14, 1500, random), 0.08, 0.3);
  mix(result, slide(0.12, 1100, random), 0.66, 0.3);
  mix(result, clack(1050, 1, random), 0.79);
  mix(result, clack(2500, 0.45, random), 0.815);
  mix(result, slide(0.1, 2300, random), 1.2, 0.45);
  mix(result, clack(1700, 0.7, random), 1.3);
  mix(result, clack(1250, 1, random), 1.43);
  return [finish(drive(result, 2), 0.7)];
}

/** The hammer falls on an empty chamber. */
export function dryFire(): Samples[] {
  const random = mulberry32(46);
  const result = silence(0.16);
  mix(result, clack(3100, 0.4, random), 0.002);
  mix(result, clack(1900, 1, random), 0.02);
  return [finish(result, 0.6)];
}

function shot({ seed, seconds, blast, bright, push, echo, echoSeconds }: Shot): Samples[] {
  const random = mulberry32(seed);
  const dry = silence(seconds);
  mix(dry, shape(noise(0.012, random), strike(0.0002, 0.0025)), 0, 1.4);
  const gas = shape(noise(blast * 9, random), strike(0.0006, blast));
  mix(
    dry,
    filter(gas, 'low', (t) => 260 + bright * Math.exp(-t / (blast * 0.8)), 0.8),
    0,
    1,
  );
  mix(dry, shape(tone(0.25, points([0, push], [0.12, push * 0.36])), strike(0.002, 0.04)), 0, 0.6);
  const loud = drive(dry, 6);
  return [finish(mix(loud, reverb(loud, 1.3, echoSeconds, 2600), 0.012, echo), 0.75, 0.15)];
}

/** Metal on metal: a knock and a few short, unrelated tones. */
function clack(pitch: number, strength: number, random: Random): Samples {
  const result = mix(
    silence(0.12),
    filter(shape(noise(0.02, random), strike(0.0004, 0.003)), 'band', pitch * 1.4, 0.7),
  );
  for (const [ratio, decay, gain] of [
    [0.41, 0.009, 0.5],
    [1, 0.012, 0.4],
    [1.71, 0.01, 0.3],
    [2.63, 0.006, 0.18],
  ]) {
    mix(result, ping(pitch * ratio * (0.97 + 0.06 * random()), decay, gain));
  }
  return shape(result, strength);
}

function slide(seconds: number, pitch: number, random: Random): Samples {
  const scrape = shape(noise(seconds, random), (t) => Math.sin((t / seconds) * Math.PI) ** 0.7);
  return filter(scrape, 'band', (t) => pitch * (1 + (0.5 * t) / seconds), 1.3);
}
