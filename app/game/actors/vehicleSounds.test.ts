/*
 * Drives the vehicle sounds frame by frame against a fake sound player and checks what was
 * started, in which order, and how it was tuned or stopped. Every handle the fake gives out lands
 * in `played`, and `missing` names the sounds that are not ready yet. Both are made anew before
 * each test, together with the sounds under test.
 */
import { beforeEach, expect, test } from 'vitest';
import type { PlayOptions } from '../audio/SoundManager';
import type { SoundHandle } from '../audio/voices';
import { createVehicleSounds, newEngineSound } from './vehicleSounds';

const DT = 1 / 60;

class Handle implements SoundHandle {
  ended = false;
  rate = 1;
  volume = 1;
  /**
   * Fade time passed to `stop`; undefined as long as nothing stopped it with one.
   */
  faded: number | undefined;
  readonly id: string;
  readonly after: unknown;
  /**
   * Whether the sound was asked to wait for a free voice.
   */
  readonly waits: boolean | undefined;
  constructor(id: string, waits?: boolean, after?: unknown) {
    this.id = id;
    this.waits = waits;
    this.after = after;
  }
  setPosition() {}
  setRate(rate: number) {
    this.rate = rate;
  }
  setVolume(volume: number) {
    this.volume = volume;
  }
  stop(fade?: number) {
    this.faded = fade;
    this.ended = true;
  }
}

let played: Handle[];
let missing: Set<string>;
let sounds: ReturnType<typeof createVehicleSounds>;

beforeEach(() => {
  played = [];
  missing = new Set();
  // Starts at once whatever is asked, and notes the options and the sound it should follow.
  const play = (id: string, options?: PlayOptions, after?: unknown) => {
    const handle = new Handle(id, options?.waits, after);
    played.push(handle);
    return handle;
  };
  sounds = createVehicleSounds({
    ctx: { state: 'running' } as AudioContext,
    getDef: () => ({}) as never,
    ready: (id) => !missing.has(id),
    play,
    playAfter: (previous, id, options) => play(id, options, previous),
  });
});

/** Rides at an even speed until nothing changes any more. */
function ride(v: number, engine = newEngineSound()) {
  // Three seconds of frames, enough for smoothed values to settle.
  for (let t = 0; t < 3; t += DT) sounds.bikeSound(engine, 0, 0, 0, true, v, 26, DT);
  return engine;
}

// Volume grows evenly with speed, 1 + 0.18 · |v| / 26, so 6.5 gives 1.045 in either direction. The
// rate does not: it depends on the gear too.
test.each([
  ['standing', 0, 1, 1],
  ['just shifted into second gear', 6.5, 1.21, 1.045],
  ['the end of second gear', 12.99, 1.525, 1.09],
  ['top speed', 26, 1.7, 1.18],
  ['reversing', -6.5, 1.21, 1.045],
])('engine at %s', (_, v, rate, volume) => {
  ride(v);
  // `played[0]` is the starter, `played[1]` the running loop.
  expect(played[1].rate).toBeCloseTo(rate, 2);
  expect(played[1].volume).toBeCloseTo(volume, 3);
});

test('the engine starts, runs on, and stops when the rider gets off', () => {
  const engine = ride(5);
  const [start, idle] = played;
  expect([start.id, idle.id, idle.after]).toEqual(['bike_start', 'bike_idle', start]);
  sounds.bikeSound(engine, 0, 0, 0, false, 0, 26, DT);
  // Getting off fades the loop over 0.4; the starter is left to end by itself.
  expect([start.faded, idle.faded]).toEqual([undefined, 0.4]);
  ride(5, engine);
  expect(played.map(({ id }) => id)).toEqual(['bike_start', 'bike_idle', 'bike_start', 'bike_idle']);
});

test('a sound that was not there yet is heard as soon as it is', () => {
  missing = new Set(['bike_start', 'bike_idle', 'heli']);
  const engine = ride(5);
  const heli = { snd: null };
  sounds.heliSound(heli, 1, 0, 0, 0);
  expect(played).toEqual([]);
  missing.clear();
  ride(5, engine);
  sounds.heliSound(heli, 1, 0, 0, 0);
  // The starter is not made up for once the engine runs; only the loops are.
  expect(played.map(({ id }) => id)).toEqual(['bike_idle', 'heli']);
});

test('the own engine always plays, those of others wait for a free voice', () => {
  for (const isOwn of [true, false]) {
    const engine = newEngineSound();
    // Getting on, and once more after the loop was cut.
    for (let i = 0; i < 2; i++) {
      sounds.bikeSound(engine, 0, 0, 0, true, 5, 26, DT, isOwn);
      // Ends the handles from outside, so the second round has to start the loop again.
      for (const handle of played) handle.ended = true;
    }
    sounds.heliSound({ snd: null }, 1, 0, 0, 0, isOwn);
  }
  const loops = played.filter(({ id }) => id !== 'bike_start');
  // Three loops per owner: the engine twice, then the rotor.
  expect(loops.map(({ waits }) => waits)).toEqual([false, false, false, true, true, true]);
});

test('a rotor that runs down gets lower, quieter and silent', () => {
  const heli = { snd: null };
  const heard = [1, 0.5, 0.02].map((level) => {
    sounds.heliSound(heli, level, 0, 0, 0);
    return [played[0].volume, played[0].rate, played[0].faded];
  });
  // At level 0.02 the rotor is stopped with a fade of 1, and volume and rate stay as they were at
  // 0.5.
  expect(heard).toEqual([
    [1, 1, undefined],
    [0.575, 0.775, undefined],
    [0.575, 0.775, 1],
  ]);
  // One handle serves all three levels; nothing is started anew.
  expect(played).toHaveLength(1);
});
