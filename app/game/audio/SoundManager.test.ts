import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DEFAULTS, newLayer, type SoundLayer } from './catalog';
import { FakeEngine } from './fakeEngine';
import { SoundManager } from './SoundManager';
import { NOOP } from './voices';

let engine: FakeEngine;
let page: EventTarget;
let files: Map<string, string>;
let fetched: string[];
let warnings: ReturnType<typeof vi.spyOn>;

beforeEach(() => {
  engine = new FakeEngine();
  page = new EventTarget();
  fetched = [];
  files = new Map([
    ['rain', 'rain 7'],
    ['heli', 'heli 3'],
    ['reload', 'reload 2'],
    ['dry_fire', 'dry 0.2'],
    ['bike_start', 'start 2'],
    ['bike_idle', 'idle 10'],
  ]);
  vi.useFakeTimers({ toFake: ['performance'] });
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  warnings = vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.stubGlobal('window', page);
  vi.stubGlobal('document', { baseURI: 'http://game.test/folder/index.html' });
  vi.stubGlobal('AudioContext', function AudioContext() {
    return engine;
  });
  vi.stubGlobal('fetch', async (url: string) => {
    fetched.push(url);
    const text = files.get(url.match(/^http:\/\/game\.test\/folder\/sounds\/(.*)\.ogg$/)?.[1] ?? '');
    return text ? new Response(text) : new Response('', { status: 404 });
  });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

async function running(): Promise<SoundManager> {
  const sound = new SoundManager();
  sound.init();
  await loaded();
  return sound;
}

async function loaded(): Promise<void> {
  for (let i = 0; i < 20; i++) await new Promise((done) => setImmediate(done));
}

const gains = () => engine.playing().map(({ name, gain }) => [name, Number(gain.toFixed(3))]);

test('before the first press plays wait, and only the loops of the last 50 are made up for', async () => {
  engine.state = 'suspended';
  const sound = await running();
  expect(sound.play('heli')).toBe(NOOP);
  expect(sound.play('rain')).toBe(NOOP);
  for (let i = 0; i < 49; i++) sound.play('reload');
  page.dispatchEvent(new Event('pointerdown'));
  await loaded();
  expect(gains()).toEqual([['rain', 0]]);
  page.dispatchEvent(new Event('keydown'));
  await loaded();
  expect(engine.playing()).toHaveLength(1);
});

test('a cooldown counts from the last accepted start', async () => {
  const sound = await running();
  const accepted = [0, 100, 60].map((wait) => {
    vi.advanceTimersByTime(wait);
    return sound.play('dry_fire') !== NOOP;
  });
  expect(accepted).toEqual([true, false, true]);
});

test('a new voice beyond the limit cuts the oldest and begins with its own fade-in', async () => {
  const sound = await running();
  const first = sound.play('rain');
  engine.pass(3);
  expect(gains()).toEqual([['rain', 0.5]]);
  sound.play('rain');
  engine.pass(0.015);
  expect(gains()).toEqual([
    ['rain', 0.25],
    ['rain', 0.004],
  ]);
  engine.pass(1);
  expect(first.ended).toBe(true);
  expect(gains()).toEqual([['rain', 0.254]]);
});

test('a loop that waits takes a free voice, or that of one it drowns', async () => {
  const sound = await running();
  sound.setDef('heli', { maxVoices: 2 });
  const ask = (x: number) => sound.play('heli', { x, waits: true });
  const [near, far] = [ask(15), ask(25)];
  expect([ask(15), ask(20)]).toEqual([NOOP, NOOP]);
  far.setPosition(100, 0, 0);
  const next = ask(20);
  expect([ask(20), ask(100)]).toEqual([NOOP, NOOP]);
  engine.pass(1.5);
  expect([near, far, next].map(({ ended }) => ended)).toEqual([false, true, false]);
  near.stop();
  expect(ask(100)).not.toBe(NOOP);
});

test('a place beyond reach refuses, without one the sound plays flat', async () => {
  const sound = await running();
  expect(sound.play('reload', { x: 31 })).toBe(NOOP);
  expect(sound.play('reload')).not.toBe(NOOP);
  sound.play('rain', { x: 1000 });
  engine.pass(2);
  expect(engine.playing()).toMatchObject([{ name: 'rain', gain: 0.5, pan: 0 }]);
});

test('a placed sound follows the turning and walking listener', async () => {
  const sound = await running();
  sound.play('heli', { x: 15, noFade: true });
  expect(engine.playing()).toMatchObject([{ gain: 0.8, pan: expect.closeTo(0.694, 3) }]);
  sound.setListener(0, 0, 0, Math.PI);
  sound.setListener(0, 0, 0, Math.PI);
  engine.pass(1);
  expect(engine.playing()).toMatchObject([{ gain: 0.8, pan: expect.closeTo(-0.694, 3) }]);
  sound.setListener(-200, 0, 0);
  engine.pass(1);
  expect(engine.playing()[0].gain).toBeCloseTo(0);
});

test('a volume change in the middle of a fade-in goes on from the present loudness', async () => {
  const sound = await running();
  const rain = sound.play('rain');
  engine.pass(1);
  rain.setVolume(0.2);
  expect(gains()).toEqual([['rain', 0.25]]);
  engine.pass(0.05);
  expect(gains()).toEqual([['rain', 0.155]]);
  engine.pass(2);
  expect(gains()).toEqual([['rain', 0.1]]);
});

test('a changed volume keeps the fade at the end, and a stopped voice keeps fading', async () => {
  const sound = await running();
  sound.setDef('reload', { fadeOut: 1, volume: 1 });
  const reload = sound.play('reload');
  engine.pass(0.1);
  reload.setVolume(0.5);
  engine.pass(1.4);
  expect(gains()).toEqual([['reload', 0.25]]);
  const heli = sound.play('heli', { noFade: true });
  heli.stop();
  heli.setVolume(1);
  engine.pass(0.75);
  expect(gains()).toEqual([['heli', 0.4]]);
  expect(heli.ended).toBe(false);
  engine.pass(0.75);
  expect(heli.ended).toBe(true);
});

test.each([
  ['without a setting: sample-exactly at the end', {}, 2, 0.7],
  ['overlapping', { joinOffset: -0.2 }, 1.8, 0.7],
  ['earlier than now', { joinOffset: -5 }, 1, 0.7],
  ['with a pause and a fade-in', { joinOffset: 0.5, joinFade: 1 }, 2.5, 0],
])('a follow-up sound begins %s', async (_, entry, starts, gain) => {
  const sound = await running();
  sound.setDef('bike_idle', { ...entry, fadeIn: 3 });
  const start = sound.play('bike_start');
  engine.pass(1);
  sound.playAfter(start, 'bike_idle');
  expect(engine.playing()[1].starts).toBeCloseTo(starts);
  engine.currentTime = starts;
  expect(engine.playing()[1].gain).toBeCloseTo(gain);
});

test('behind a refused sound the follow-up begins at once with its own fade-in', async () => {
  const sound = await running();
  sound.setDef('bike_idle', { fadeIn: 2 });
  sound.playAfter(NOOP, 'bike_idle');
  engine.pass(1);
  expect(gains()).toEqual([['idle', 0.35]]);
});

test('layers sound together as one voice, without the failed and the muted', async () => {
  const layer = (name: string, more: Partial<SoundLayer> = {}) => ({
    ...newLayer(`sounds/${name}.ogg`),
    ...more,
  });
  const sound = await running();
  files.set('late', 'late 1');
  const layers = [
    layer('rain', { volume: 0.5 }),
    layer('heli', { offset: 6 }),
    layer('reload', { mute: true }),
    layer('gone'),
  ];
  sound.setDef('storm', { layers: [...layers, layer('late')], maxVoices: 1, volume: 0.5 });
  expect(sound.play('storm')).toBe(NOOP);
  await loaded();
  const storm = sound.play('storm', { rate: 2 });
  expect(storm).toMatchObject({ t0: 0, len: 4.5, ended: false });
  expect(engine.playing().map(({ name, starts }) => [name, starts])).toEqual([
    ['rain', 0],
    ['heli', 3],
    ['late', 0],
  ]);
  storm.setVolume(0.4);
  expect(gains()).toEqual([
    ['rain', 0.1],
    ['heli', 0.2],
    ['late', 0.2],
  ]);
  engine.pass(4);
  expect(storm.ended).toBe(false);
  engine.pass(1);
  expect(storm.ended).toBe(true);

  sound.setDef('nothing', { layers: [layer('gone')] });
  expect(sound.play('nothing')).toBe(NOOP);
});

test('a failed file is tried again only on request, and nothing outside the game folder is asked for', async () => {
  const sound = await running();
  const outside = ['https://other.test/a.ogg', '../a.ogg', '..%2fa.ogg', 'data:audio/ogg;base64,AAAA'];
  for (const path of [...outside, 'sounds/new.ogg']) expect(await sound._load(path)).toBeNull();
  expect(fetched.filter((url) => !url.startsWith('http://game.test/folder/sounds/'))).toEqual([]);
  files.set('new', 'new 1');
  expect(await sound._load('sounds/new.ogg')).toBeNull();
  expect(await sound.reload('sounds/new.ogg')).toMatchObject({ name: 'new' });
});

test('stored entries replace built-in ones whole, and vanish with the next map', async () => {
  const sound = await running();
  const builtIn = new Map(sound.getCatalog());
  const damaged = { file: 'sounds/rain.ogg', volume: 'loud' } as never;
  sound.applyOverrides(
    new Map([
      ['rain', damaged],
      ['thunder', { file: 'sounds/heli.ogg' }],
    ]),
  );
  expect(sound.getDef('rain')).toEqual({ ...DEFAULTS, file: 'sounds/rain.ogg' });
  expect(sound.ready('thunder')).toBe(true);
  sound.applyOverrides();
  expect(sound.getCatalog()).toEqual(builtIn);
});

test('an unknown id is told once, and silence refuses everything', async () => {
  let silent = false;
  const sound = new SoundManager({ silent: () => silent });
  sound.init();
  await loaded();
  warnings.mockClear();
  expect(sound.play('yodel')).toBe(NOOP);
  expect(sound.play('yodel')).toBe(NOOP);
  expect(warnings).toHaveBeenCalledTimes(1);
  silent = true;
  expect(sound.play('rain')).toBe(NOOP);
});

test('without an audio engine the game stays silent', () => {
  vi.stubGlobal('AudioContext', undefined);
  const sound = new SoundManager();
  expect(sound.play('rain')).toBe(NOOP);
  sound.setListener(1, 2, 3);
  sound.setVolume('master', 0.5);
  expect(sound.ready('rain')).toBe(false);
});
