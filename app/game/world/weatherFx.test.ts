import { expect, test, vi } from 'vitest';
import type { ObjectEntry } from './types';
import type { WeatherFrame } from './weather';
import { createSway } from './weatherFx';
import { createWeatherSound } from './weatherSound';

const weather = { rain: 0, snow: 0, wind: 0 };
const frame = (now: number, more = {}) =>
  ({ now, dt: 0.05, cd: 1, p: { x: 0, z: 0, y: 0 }, weather: { ...weather, ...more } }) as WeatherFrame;

test('trees near the player lean with the wind, and stand straight again', () => {
  const settings = { wxSway: true };
  const sway = createSway({ settings, heat: () => 1 });
  const plant = (k: string, x: number) => {
    const node = { position: { x, z: 0 }, shown: true, tilt: vi.fn() };
    const entry = { o: { id: 1, k }, node } as unknown as ObjectEntry;
    sway.listener.built!(entry);
    return { entry, node, lean: () => node.tilt.mock.lastCall?.[1] };
  };
  const [tree, crate, far] = [plant('tree', 50), plant('crate', 1), plant('tree', 53)];
  sway.update(frame(1000, { wind: 0.1 }));
  const breeze = tree.lean();
  sway.update(frame(1000, { wind: 1 }));
  expect(tree.lean()).toBeLessThan(breeze * 3);
  expect(breeze).toBeLessThan(0);
  expect([crate.lean(), far.lean()]).toEqual([undefined, undefined]);
  settings.wxSway = false;
  sway.update(frame(1050, { wind: 1 }));
  expect(tree.lean()).toBe(0);
  settings.wxSway = true;
  sway.update(frame(1100, { wind: 1 }));
  sway.listener.removed!(tree.entry);
  tree.node.tilt.mockClear();
  sway.update(frame(1150, { wind: 1 }));
  expect(tree.node.tilt).not.toHaveBeenCalled();
});

test('a loop follows the weather, ends with it and falls silent at volume 0', () => {
  const settings = { volume: 0.5 };
  const playing = new Map<string, number>();
  const play = vi.fn((id: string) => ({
    ended: false,
    setVolume: (level: number) => playing.set(id, level),
    stop: () => playing.delete(id),
  }));
  const sound = { ctx: { state: 'running' }, getDef: () => ({}), ready: () => true, play, init() {} };
  const { update } = createWeatherSound({ settings, sound: sound as never, audioCtx: () => null });
  update(frame(0, { rain: 0.25, wind: 0.15 }));
  update(frame(0, { rain: 0.64, wind: 0.15 }));
  expect([...playing]).toEqual([['rain', 0.8]]);
  expect(play).toHaveBeenCalledOnce();
  update(frame(0, { wind: 1 }));
  expect([...playing]).toEqual([['wind', 1]]);
  settings.volume = 0;
  update(frame(0, { rain: 1, wind: 1 }));
  expect(playing.size).toBe(0);
});
