/*
 * Synthesises engine and rotor sounds from lists of moments: each firing or slap is a short burst,
 * laid on a time line and then filtered. exhaustOf serves both the idle loops, where tails wrap
 * round, and the motorbike's start, where they are cut. Each recipe seeds its own random source,
 * so it gives the same samples again as long as the order of its random calls stays the same.
 * bikeStart relies on that: it renders the idle loop anew and fades into its end.
 */
import { mulberry32, type Random } from '../../app/game/sim/random';
import {
  drive,
  filter,
  finishLoop,
  loudnessOf,
  mix,
  mixAround,
  noise,
  ping,
  points,
  RATE,
  resonate,
  type Samples,
  shape,
  silence,
  strike,
  tone,
} from './dsp';

type Resonances = Parameters<typeof resonate>[1];

interface Engine {
  /** Firings per second at idle. */
  firing: number;
  /** Strength of each cylinder in firing order: uneven ones make it growl. */
  cylinders: number[];
  /**
   * Frequency in hertz, q and gain of each resonance. The gains set only the balance, as drive
   * scales the sum by its peak.
   */
  exhaust: Resonances;
  /** Share of valve and chain noise. */
  clatter: number;
}

const MOTORBIKE: Engine = {
  firing: 30,
  cylinders: [1, 0.78],
  exhaust: [
    [64, 1.4, 0.5],
    [125, 2.2, 0.7],
    [245, 2.6, 1],
    [460, 2.6, 1.2],
    [900, 2.2, 1.1],
    [1800, 1.6, 0.9],
    [3600, 1, 0.5],
  ],
  clatter: 0.08,
};

const CAR: Engine = {
  firing: 40,
  cylinders: [1, 0.93, 0.97, 0.9],
  exhaust: [
    [82, 1.2, 0.6],
    [165, 1.8, 0.8],
    [330, 2.2, 0.8],
    [680, 1.8, 0.7],
    [1500, 1.2, 0.5],
    [3200, 0.9, 0.3],
  ],
  clatter: 0.05,
};

export function engineLoop(): Samples[] {
  // 80 firings at 40 a second make 2 seconds. The count must stay a multiple of the four
  // cylinders, or their pattern breaks at the seam.
  return [idleLoop(CAR, 80, mulberry32(11))];
}

export function bikeIdle(): Samples[] {
  return [idleLoop(MOTORBIKE, 60, mulberry32(12))];
}

/** Starter, first firings, a short rev, then the idle loop's own end: the loop follows it without a join. */
export function bikeStart(): Samples[] {
  const random = mulberry32(13);
  const seconds = 2.3;
  const settled = 0.55;
  const caught = 0.62;
  const [idle] = bikeIdle();

  const starter = tone(
    seconds,
    points([0, 60], [0.08, 150], [caught, 165], [seconds, 165]),
    (phase) => phase * 2 - 1,
  );
  const compression = shape(starter, (t) => 0.55 + 0.45 * Math.sin(t * 2 * Math.PI * 9));
  const whirr = filter(filter(compression, 'band', 900, 0.8), 'low', 2600);
  const result = shape(whirr, points([0, 0], [0.03, 0.22], [caught, 0.26], [caught + 0.09, 0]));

  // Ends at the idle's own rate before the cross-fade begins at 1.75 s.
  const speed = points([caught, 14], [0.8, 34], [1.08, 62], [1.3, 55], [seconds - settled, MOTORBIKE.firing]);
  const firings: number[] = [];
  // Each gap follows the speed of its moment: at 0.62 s that is 14 a second, so the next firing
  // comes 0.071 s later.
  for (let time = caught; time < seconds; time += 1 / speed(time)) firings.push(time);
  const running = exhaustOf(MOTORBIKE, seconds, firings, random, false);
  const strength = points([caught, 0.5], [1.05, 1.3], [seconds - settled, 1]);
  // Measured where strength is back at 1, so that both sounds are equally loud while they cross.
  const level = loudnessOf(idle) / loudnessOf(running.slice(Math.round((seconds - settled) * RATE)));
  mix(
    result,
    shape(running, (t) => strength(t) * Math.sqrt(Math.min(1, (seconds - t) / settled))),
    0,
    level,
  );

  // The loop's last 0.55 s end on the final sample here, so its first sample can follow directly.
  // The two square-root fades keep the summed power even: halfway, both stand at 0.71.
  const ending = idle.slice(idle.length - Math.round(settled * RATE));
  mix(
    result,
    shape(ending, (t) => Math.sqrt(t / settled)),
    seconds - settled,
  );
  // finish would put 4 ms in front and fade the end, which would spoil the join.
  return [limited(result)];
}

/** Rotor of a helicopter at full speed: two blades' slap, tail rotor and turbine. */
export function heli(): Samples[] {
  const random = mulberry32(14);
  const slaps = 32;
  const seconds = slaps / 11;
  const result = silence(seconds);
  for (let slap = 0; slap < slaps; slap++) {
    const strength = (slap % 2 ? 0.88 : 1) * (0.94 + 0.12 * random());
    const time = (slap / slaps) * seconds;
    const air = shape(noise(0.085, random), strike(0.012, 0.02));
    mixAround(result, filter(filter(air, 'low', 2400), 'high', 220), time, 1.9 * strength);
    mixAround(
      result,
      shape(tone(0.09, points([0, 105], [0.06, 48])), strike(0.006, 0.026)),
      time,
      0.95 * strength,
    );
  }
  // Moves a pitch to the nearest one with a whole number of waves in the loop, so that the seam
  // does not click: 1180 Hz becomes about 1180.09, with 3433 waves.
  const whole = (frequency: number) => Math.round(frequency * seconds) / seconds;
  const tail = tone(seconds, whole(66), (phase) => phase * 2 - 1);
  mix(result, filter(tail, 'band', 420, 0.8, true), 0, 0.3);
  for (const [frequency, gain] of [
    [1180, 0.016],
    [1770, 0.009],
    [2950, 0.006],
  ]) {
    mix(result, tone(seconds, whole(frequency)), 0, gain);
  }
  const wash = filter(noise(seconds, random), 'band', 620, 0.5, true);
  mix(
    result,
    shape(wash, (t) => 0.75 + 0.25 * Math.cos((t / seconds) * slaps * 2 * Math.PI)),
    0,
    0.16,
  );
  return finishLoop([result], 0.17);
}

function idleLoop(engine: Engine, firings: number, random: Random): Samples {
  const seconds = firings / engine.firing;
  // Each firing comes late by up to 6% of a gap, 2 ms at 30 a second; the order holds and the last
  // stays inside the loop.
  const times = Array.from({ length: firings }, (_, i) => (i + 0.06 * random()) / engine.firing);
  return finishLoop([exhaustOf(engine, seconds, times, random, true)], 0.17)[0];
}

/** Every firing is a push of gas with some hiss, heard through the exhaust. */
function exhaustOf(
  engine: Engine,
  seconds: number,
  firings: number[],
  random: Random,
  loop: boolean,
): Samples {
  const add = loop ? mixAround : mix;
  const pushes = silence(seconds);
  const valves = silence(seconds);
  firings.forEach((time, i) => {
    const strength = engine.cylinders[i % engine.cylinders.length] * (0.92 + 0.16 * random());
    // Rises to exactly 1 at 0.7 ms, then dies away.
    const push = shape(silence(0.02).fill(1), (t) => (t / 0.0007) * Math.exp(1 - t / 0.0007));
    add(pushes, push, time, strength);
    add(pushes, shape(noise(0.04, random), strike(0.0015, 0.007)), time, 0.45 * strength);
    add(valves, ping(2300 + 900 * random(), 0.0025), time + 0.4 / engine.firing, 0.5 + 0.5 * random());
  });
  // The valves join after the exhaust, so its resonances and the drive leave them as they are.
  const result = filter(drive(resonate(pushes, engine.exhaust, loop), 1.5), 'high', 30, 0.7, loop);
  return mix(result, valves, 0, engine.clatter);
}

function limited(samples: Samples): Samples {
  return samples.map((value) => 0.9 * Math.tanh(value / 0.9));
}
