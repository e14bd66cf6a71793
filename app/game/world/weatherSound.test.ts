import { expect, test, vi } from 'vitest';
import type { WeatherFrame } from './weather';
import { createWeatherSound } from './weatherSound';

const frame = (weather: object) =>
  ({ now: 0, weather: { rain: 0, snow: 0, wind: 0, ...weather } }) as WeatherFrame;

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
  update(frame({ rain: 0.25, wind: 0.15 }));
  update(frame({ rain: 0.64, wind: 0.15 }));
  expect([...playing]).toEqual([['rain', 0.8]]);
  expect(play).toHaveBeenCalledOnce();
  update(frame({ wind: 1 }));
  expect([...playing]).toEqual([['wind', 1]]);
  settings.volume = 0;
  update(frame({ rain: 1, wind: 1 }));
  expect(playing.size).toBe(0);
});
