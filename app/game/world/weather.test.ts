/*
 * Drives the weather together with a real day and night on a clock set by hand, and checks light,
 * fog, lightning and grip. Every `show` moves the clock, lets the day set its lights and then the
 * weather change them, which is the order `updateWeather` relies on. Messages go in through
 * `setWeather` as plain records. One test also runs the dev server's weather beside the client to
 * compare their grip.
 */
import { Color, Fog, Scene } from 'three';
import { expect, test, vi } from 'vitest';
import { weatherFamily } from '../../../devserver/families/weather';
import type { Game } from '../../../devserver/family';
import { createDayNight } from './daylight';
import { createWeather } from './weather';

const types = {
  clear: { light: 1, fog: 1, tint: 0xffffff },
  fog: { light: 0.6, fog: 0.5, tint: '#808080', tintAmt: 0.5 },
  storm: { light: 0.5, fog: 0.6, rain: 1, bolt: 0.5 },
};

function setUp() {
  const scene = new Scene();
  scene.background = new Color();
  scene.fog = new Fog(0);
  const day = createDayNight({ scene, snow: () => 0, indoors: () => 0, followers: [] });
  day.setDay({ len: 100, ph: 0.5, paused: true }, 0);
  const thunder = vi.fn();
  let now = 0;
  // With a constant 0.5 for `random`, the times of lightning can be worked out exactly.
  const weather = createWeather({ day, clock: () => now, random: () => 0.5, effects: [], thunder });
  const p = { x: 0, z: 0, y: 0 };
  const show = (time: number) => {
    // Taken before `now` is overwritten, otherwise every step would last 0 s and lightning would
    // not fade.
    const dt = (time - now) / 1000;
    now = time;
    day.updateDayNight(now, p, 1);
    weather.updateWeather(now, dt, p, 1);
    return weather.wxCur;
  };
  return { day, weather, thunder, show };
}

test('the weather of a login is there at once, with its light and fog', () => {
  const { day, weather, show } = setUp();
  weather.setWeather({ w: 'fog', types }, 0);
  show(0);
  expect(day.sun.intensity).toBeCloseTo(1.9 * 0.6);
  expect(day.hemi.intensity).toBeCloseTo(0.35 + 0.65 * 0.6);
  // Fog 0.5 moves near from 30 to 30 - 8 * 0.5 = 26 and halves the span of 40, so far is 26 + 20 =
  // 46.
  expect([day.sceneFog.near, day.sceneFog.far]).toEqual([26, 46]);
  expect(day.sceneFog.color.equals(day.horizon)).toBe(true);
});

test('a change during a change goes on from what is shown', () => {
  const { weather, show } = setUp();
  weather.setWeather({ w: 'clear', types }, 0);
  weather.setWeather({ w: 'fog', trans: 10 }, 0);
  expect(show(5000).fog).toBeCloseTo(0.75);
  // The second blend starts from the shown 0.75, not from the fog's 0.5; halfway to 1 it is at
  // 0.875.
  weather.setWeather({ w: 'clear', trans: 10 }, 5000);
  expect(show(5000).fog).toBeCloseTo(0.75);
  expect(show(10_000).fog).toBeCloseTo(0.875);
  expect(show(15_000).fog).toBe(1);
});

test('what a broken weather shows is gone with it', () => {
  const { weather, show } = setUp();
  // Both numbers are cut to `MAX_FACTOR` when read, so the blend can still arrive at exactly 0.5
  // and 0.
  weather.setWeather({ w: 'clear', types: { ...types, clear: { fog: 1e308, bolt: 1e308 } } }, 0);
  weather.setWeather({ w: 'fog', trans: 10 }, 0);
  expect(show(10_000)).toMatchObject({ fog: 0.5, bolt: 0 });
});

test('an unknown weather, also one with an inherited name, leaves the shown one', () => {
  const { weather, show } = setUp();
  weather.setWeather({ w: 'fog', types }, 0);
  // The new table is taken over even though its code is unknown; only the shown weather stays.
  weather.setWeather({ w: 'constructor', types: { clear: types.clear } }, 0);
  expect(show(0).fog).toBe(0.5);
  expect([...weather.wxTypes!.keys()]).toEqual(['clear']);
});

test('lightning strikes after seconds, flickers once more and thunders', () => {
  const { day, weather, thunder, show } = setUp();
  weather.setWeather({ w: 'storm', types }, 0);
  show(0);
  const dull = day.hemi.intensity;
  const flashes: number[] = [];
  let before = dull;
  for (let time = 10; time < 40_000; time += 10) {
    show(time);
    // Between flashes the light only fades, so a clear rise marks a flash.
    if (day.hemi.intensity > before + 0.1) flashes.push(time);
    before = day.hemi.intensity;
  }
  // The first strike is due at 2000 + 6000 * 0.5 = 5000, its flicker 120 + 50 ms later. The next
  // follows after (5000 + 8000) / 0.5 = 26,000 ms. Only strikes thunder, hence two calls for four
  // flashes.
  expect(flashes).toEqual([5000, 5170, 31_000, 31_170]);
  expect(thunder).toHaveBeenCalledTimes(2);
});

test('the grip is the same here and on the server while the weather changes', () => {
  let now = 1000;
  const sent: unknown[] = [];
  const world = { wxGripNow: () => 1 };
  const noEvents = () => ({ list: () => [] });
  const broadcast = ({ wx }: { wx: unknown }) => sent.push(wx);
  const game = { now: () => now, world, broadcast, use: noEvents };
  const server = weatherFamily(game as unknown as Game);
  const { day } = setUp();
  const client = createWeather({ day, clock: () => now, effects: [], thunder() {} });
  const seen = new Set<number>();
  for (const [code, wait] of [
    ['rain', 12_000],
    ['storm', 45_000],
    ['clear', 1000],
  ] as const) {
    server.change(code);
    client.setWeather(sent.pop(), now);
    for (let i = 0; i < 5; i++) {
      now += wait / 5;
      expect(client.wxGripNow()).toBeCloseTo(world.wxGripNow(), 9);
      seen.add(world.wxGripNow());
    }
  }
  // Guards against a comparison of constants: the stub's fixed 1 would leave a single value in the
  // set.
  expect(seen.size).toBeGreaterThan(10);
});

test.each([
  ['to come', [0.5, 1, 10], 5000, 0.75],
  ['that is over', [0.5, 1, 10], 20_000, 1],
  ['at once', [0.5, 1, 0], 0, 1],
  ['that is none', [0.5, '1', 3], 0, 1],
])('a grip %s', (_, grip, after, expected) => {
  const { weather, show } = setUp();
  // The message names no weather, yet its grip counts, because `setWeather` reads it before
  // looking up the code.
  weather.setWeather({ grip }, 0);
  show(after);
  expect(weather.wxGripNow()).toBe(expected);
});
