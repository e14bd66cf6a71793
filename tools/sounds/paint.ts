import { mulberry32, type Random } from '../../app/game/sim/random';
import {
  filter,
  finish,
  finishLoop,
  mix,
  mixAround,
  noise,
  ping,
  type Samples,
  shape,
  silence,
  strike,
} from './dsp';

/** The air of an open cap: bright, with a slight flutter of the valve. */
export function sprayHiss(): Samples[] {
  const random = mulberry32(31);
  const seconds = 2.5;
  const air = noise(seconds, random);
  const jet = filter(filter(air, 'high', 2800, 0.7, true), 'low', 11000, 0.7, true);
  const cap = filter(air, 'band', 6200, 1.4, true);
  const body = filter(air, 'band', 1250, 0.9, true);
  const flutter = filter(noise(seconds, random), 'low', 18, 0.7, true);
  const result = mix(mix(mix(silence(seconds), jet, 0, 0.5), cap, 0, 0.55), body, 0, 0.16);
  return finishLoop([result.map((value, i) => value * (1 + 4 * flutter[i]))], 0.11);
}

/** The mixing ball in a shaken can: up and down five times. */
export function canRattle(): Samples[] {
  const random = mulberry32(32);
  const result = silence(1.35);
  for (let shake = 0; shake < 9; shake++) {
    const time = 0.03 + shake * 0.118 + 0.014 * random();
    const end = shake % 2;
    mix(result, ballHit(end, random), time, 0.75 + 0.25 * random());
    mix(result, ballHit(end, random), time + 0.018 + 0.012 * random(), 0.32 * random());
    const slosh = shape(noise(0.1, random), strike(0.04, 0.02));
    mix(result, filter(slosh, 'band', 700 + 300 * random(), 1.2), time - 0.02, 0.14);
  }
  return [finish(result, 0.7)];
}

/** A wet roller on a wall: soft turning and the small smacks of paint letting go. */
export function roller(): Samples[] {
  const random = mulberry32(33);
  const turns = 6;
  const seconds = 2.4;
  const nap = filter(filter(noise(seconds, random), 'band', 950, 0.6, true), 'low', 3200, 0.7, true);
  const result = shape(nap, (t) => 0.3 + 0.08 * Math.sin((t / seconds) * turns * 2 * Math.PI));
  for (let smack = 0; smack < 620; smack++) {
    const strength = random() ** 4;
    const sound = ping(700 + 1900 * random(), 0.0012 + 0.0025 * random(), 0.05 + 0.4 * strength);
    mixAround(result, sound, random() * seconds);
  }
  return finishLoop([result], 0.09);
}

/** Steel ball on the can's bottom (0) or dome (1): the tin rings briefly, the paint damps it. */
function ballHit(end: number, random: Random): Samples {
  const pitch = (end ? 1.09 : 1) * (0.99 + 0.02 * random());
  const result = mix(
    silence(0.12),
    filter(shape(noise(0.01, random), strike(0.0003, 0.0012)), 'high', 2500),
    0,
    0.5,
  );
  for (const [frequency, decay, gain] of [
    [1480, 0.012, 0.35],
    [2730, 0.016, 0.6],
    [4110, 0.011, 0.5],
    [5890, 0.008, 0.35],
    [8240, 0.005, 0.2],
  ]) {
    mix(result, ping(frequency * pitch, decay, gain));
  }
  return result;
}
