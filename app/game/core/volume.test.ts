import { expect, test, vi } from 'vitest';
import { createVolume } from './volume';

function fakeContext() {
  const ctx = {
    state: 'running',
    async suspend() {
      ctx.state = 'suspended';
    },
    async resume() {
      ctx.state = 'running';
    },
  };
  return ctx as unknown as AudioContext;
}

function fakeSound() {
  const master = { value: 1 };
  const sound = {
    ctx: undefined as AudioContext | undefined,
    init: vi.fn(() => {
      sound.ctx ??= fakeContext();
    }),
    getVolume: () => master.value,
    setVolume: (_group: string, value: number) => {
      master.value = value;
    },
  };
  return sound;
}

test('at volume 0 nothing starts, and what runs pauses until the volume is raised', () => {
  const settings = { volume: 0 };
  const sound = fakeSound();
  const volume = createVolume({ settings, sound });
  volume.syncMute();
  volume.shotSound();
  expect(sound.init).not.toHaveBeenCalled();

  settings.volume = 0.5;
  volume.syncMute();
  expect(sound.ctx?.state).toBe('running');
  expect(sound.getVolume()).toBe(0.25);

  settings.volume = 0;
  volume.syncMute();
  expect(sound.ctx?.state).toBe('suspended');
  settings.volume = 0.05;
  volume.syncMute();
  expect(sound.ctx?.state).toBe('running');
});

test('an engine that still waits for the first press is not woken by the volume', () => {
  const settings = { volume: 0.5 };
  const sound = fakeSound();
  const volume = createVolume({ settings, sound });
  volume.syncMute();
  Object.assign(sound.ctx!, { state: 'suspended', resume: vi.fn() });
  settings.volume = 0;
  volume.syncMute();
  settings.volume = 1;
  volume.syncMute();
  expect(sound.ctx?.resume).not.toHaveBeenCalled();
});
