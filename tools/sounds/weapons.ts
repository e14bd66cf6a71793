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
  /** Pitch of the bolt that is heard behind the blast, in hertz; none: it is lost in it. */
  bolt?: number;
}

export const shotRifle = () =>
  shot({ seed: 41, seconds: 1.1, blast: 0.035, bright: 9000, push: 150, echo: 0.5, echoSeconds: 0.9 });
export const shotPistol = () =>
  shot({ seed: 42, seconds: 0.8, blast: 0.024, bright: 7500, push: 190, echo: 0.4, echoSeconds: 0.6 });
export const shotShotgun = () =>
  shot({ seed: 43, seconds: 1.3, blast: 0.06, bright: 5200, push: 105, echo: 0.55, echoSeconds: 1.1 });
export const shotSniper = () =>
  shot({ seed: 44, seconds: 2, blast: 0.05, bright: 11000, push: 120, echo: 0.8, echoSeconds: 1.9 });

/** One sound of a hand at a weapon: parts that knock together, or one that slides for a time. */
type Move =
  | readonly [at: number, what: 'clack', pitch: number, strength: number]
  | readonly [at: number, what: 'slide', pitch: number, strength: number, seconds: number];

/** Magazine out, magazine in, bolt back and forward. */
export const reload = () =>
  handle(45, 1.75, [
    [0.03, 'clack', 2100, 0.5],
    [0.08, 'slide', 1500, 0.3, 0.14],
    [0.66, 'slide', 1100, 0.3, 0.12],
    [0.79, 'clack', 1050, 1],
    [0.815, 'clack', 2500, 0.45],
    [1.2, 'slide', 2300, 0.45, 0.1],
    [1.3, 'clack', 1700, 0.7],
    [1.43, 'clack', 1250, 1],
  ]);

/** The hammer falls on an empty chamber. */
export function dryFire(): Samples[] {
  const random = mulberry32(46);
  const result = silence(0.16);
  mix(result, clack(3100, random), 0.002, 0.4);
  mix(result, clack(1900, random), 0.02);
  return [finish(result, 0.6)];
}

/** Single weapons by file name: the short barrel of the m4 cracks harder, the large calibre of the scar is a deep blow. */
// biome-ignore format: one row for each shot and each move
export const singleWeapons = {
  m16_single_shot: () => shot({ seed: 71, seconds: 1.2, blast: 0.034, bright: 9800, push: 140, echo: 0.6, echoSeconds: 1, bolt: 2300 }),
  m4_single_shot: () => shot({ seed: 72, seconds: 0.95, blast: 0.028, bright: 16000, push: 185, echo: 0.4, echoSeconds: 0.7, bolt: 2900 }),
  scar_single_shot: () => shot({ seed: 73, seconds: 1.5, blast: 0.05, bright: 4800, push: 98, echo: 0.65, echoSeconds: 1.3, bolt: 1500 }),
  p226_single_shot: () => shot({ seed: 82, seconds: 0.7, blast: 0.019, bright: 9500, push: 245, echo: 0.3, echoSeconds: 0.5, bolt: 3400 }),

  // The palm strikes the catch, and the bolt runs forward.
  m16_reload: () => handle(75, 1.9, [
    [0, 'clack', 2400, 0.6],
    [0.04, 'slide', 1700, 0.3, 0.16],
    [0.8, 'slide', 1250, 0.35, 0.13],
    [0.94, 'clack', 1180, 1],
    [1.5, 'clack', 2700, 0.5],
    [1.535, 'clack', 1400, 1],
  ]),
  // The same by a quicker hand, which taps the magazine home.
  m4_reload: () => handle(76, 1.5, [
    [0, 'clack', 2900, 0.6],
    [0.03, 'slide', 2200, 0.3, 0.1],
    [0.55, 'slide', 1700, 0.35, 0.09],
    [0.65, 'clack', 1500, 0.9],
    [0.76, 'clack', 1900, 0.45],
    [1.12, 'clack', 3200, 0.5],
    [1.145, 'clack', 1800, 1],
  ]),
  // Heavy steel; the handle is drawn back and let go.
  scar_reload: () => handle(77, 2.2, [
    [0, 'clack', 1500, 0.7],
    [0.05, 'slide', 1000, 0.35, 0.2],
    [0.9, 'slide', 800, 0.4, 0.17],
    [1.07, 'clack', 740, 1],
    [1.55, 'slide', 1500, 0.5, 0.15],
    [1.7, 'clack', 1150, 0.8],
    [1.84, 'clack', 880, 1],
  ]),
  // The magazine drops out of the grip, and the slide snaps shut.
  p226_reload: () => handle(78, 1.25, [
    [0, 'clack', 3600, 0.5],
    [0.02, 'slide', 2900, 0.3, 0.08],
    [0.5, 'slide', 2300, 0.35, 0.07],
    [0.575, 'clack', 1950, 0.9],
    [0.92, 'slide', 3300, 0.4, 0.04],
    [0.96, 'clack', 2350, 1],
  ]),
};

function handle(seed: number, seconds: number, moves: readonly Move[]): Samples[] {
  const random = mulberry32(seed);
  const result = silence(seconds);
  for (const [at, what, pitch, strength, length = 0] of moves) {
    const sound = what === 'clack' ? clack(pitch, random) : slide(length, pitch, random);
    mix(result, sound, at, strength);
  }
  return [finish(drive(result, 2), 0.7)];
}

function shot({ seed, seconds, blast, bright, push, echo, echoSeconds, bolt }: Shot): Samples[] {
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
  if (bolt) {
    mix(loud, clack(bolt, random), 0.045, 0.25);
    mix(loud, clack(bolt * 0.7, random), 0.085, 0.35);
  }
  return [finish(mix(loud, reverb(loud, 1.3, echoSeconds, 2600), 0.012, echo), 0.75, 0.15)];
}

/** Metal on metal: a knock and a few short, unrelated tones. */
function clack(pitch: number, random: Random): Samples {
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
  return result;
}

function slide(seconds: number, pitch: number, random: Random): Samples {
  const scrape = shape(noise(seconds, random), (t) => Math.sin((t / seconds) * Math.PI) ** 0.7);
  return filter(scrape, 'band', (t) => pitch * (1 + (0.5 * t) / seconds), 1.3);
}
