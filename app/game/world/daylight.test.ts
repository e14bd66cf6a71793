import { Color, Fog, Scene } from 'three';
import { expect, test } from 'vitest';
import { createDayNight } from './daylight';

const NOON = { len: 100, ph: 0.5, paused: true };
const MIDNIGHT = { len: 100, ph: 0, paused: true };

function setUp(snow = 0) {
  const scene = new Scene();
  scene.background = new Color(0x14161c);
  scene.fog = new Fog(0x14161c);
  const day = createDayNight({ scene, snow: () => snow, indoors: () => 0, followers: [] });
  const show = (config: object) => {
    day.setDay(config, 0);
    day.updateDayNight(0, { x: 0, z: 0, y: 0 }, 1);
    const { hemi, sun, moon, horizon, sceneFog, navNight } = day;
    return {
      sky: horizon.getHex(),
      light: [hemi, sun, moon].map(({ intensity }) => +intensity.toFixed(3)),
      fog: [sceneFog.near, sceneFog.far].map((metres) => +metres.toFixed(3)),
      navNight,
    };
  };
  return { day, show };
}

test.each([
  ['noon', NOON, { sky: 0x87a5be, light: [1, 1.9, 0], fog: [30, 70], navNight: 0 }],
  ['midnight', MIDNIGHT, { sky: 0x080b16, light: [0.22, 0, 0.4], fog: [30, 62], navNight: 1 }],
  [
    'a night as the server wants it',
    { ...MIDNIGHT, hemi: 0, moon: 1, fog: 0.5 },
    { light: [0, 0, 1], fog: [30, 50] },
  ],
  ['night levels that are no numbers', { ...MIDNIGHT, hemi: '0.9' }, { light: [0.22, 0, 0.4] }],
  [
    'an absurd night',
    { ...MIDNIGHT, hemi: -1, moon: 1e308, fog: 1e308 },
    { light: [0, 0, 10], fog: [30, 430] },
  ],
  ['sunrise', { ...NOON, ph: 0.25 }, { sky: 0x2c2a30 }],
  ['sunset', { ...NOON, ph: 0.75 }, { sky: 0x2c2a30 }],
])('%s', (_, config, expected) => {
  expect(setUp().show(config)).toMatchObject(expected);
});

test('a night with snow is darker and foggier, a day with snow is not', () => {
  const { show } = setUp(1);
  expect(show(MIDNIGHT)).toMatchObject({ light: [0.132, 0, 0.24], fog: [30, 50.8] });
  expect(show(NOON)).toEqual(setUp().show(NOON));
});

test.each([
  ['runs', { len: 100, ph: 0.9 }, 20_000, 0.1],
  ['folds a phase beyond the day', { len: 100, ph: 1.3 }, 0, 0.3],
  ['folds a phase before the day', { len: 100, ph: -0.2 }, 0, 0.8],
  ['stands still', { len: 100, ph: 0.9, paused: true }, 20_000, 0.9],
  ['is not paused by a text', { len: 100, ph: 0.1, paused: 'true' }, 20_000, 0.3],
])('the clock %s', (_, config, now, phase) => {
  const { day } = setUp();
  day.setDay(config, 0);
  expect(day.dayPhaseNow(now)).toBeCloseTo(phase);
});

test.each([
  null,
  {},
  { len: 0, ph: 0.5 },
  { len: -1, ph: 0.5 },
  { len: '100', ph: 0.5 },
  { len: 100, ph: NaN },
])('a day that cannot run changes nothing: %j', (config) => {
  const { day } = setUp();
  day.setDay(config, 0);
  expect(day.dayCfg).toBeNull();
  day.setDay(NOON, 0);
  day.setDay(config, 0);
  expect(day.dayPhaseNow(0)).toBe(0.5);
});

test('a pong sets the clock, also a paused one', () => {
  const { day } = setUp();
  day.syncPhase(0.4, 0);
  expect(day.dayCfg).toBeNull();
  day.setDay(NOON, 0);
  day.syncPhase(0.6, 5000);
  day.syncPhase(undefined, 6000);
  expect(day.dayPhaseNow(7000)).toBeCloseTo(0.6);
});
