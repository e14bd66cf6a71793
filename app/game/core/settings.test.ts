import { describe, expect, test } from 'vitest';
import { defaultSettings, readSettings } from './settings';

const stored = (record: unknown) => readSettings(JSON.stringify(record));

describe('stored settings', () => {
  test.each([
    ['too loud a volume', { volume: 1.2 }, { volume: 0.5 }],
    ['a distance beyond the longest', { sprayDist: 4 }, { sprayDist: 1.5 }],
    ['half a degree', { fov: 80.4 }, { fov: 80 }],
    ['a field of view below the least', { fov: 49.6 }, { fov: 50 }],
    ['a number as text', { fov: '90' }, { fov: 75 }],
    ['a switch as text', { showFps: 'true' }, { showFps: false }],
    ['a view factor', { camDist: 0.7 }, { camDist: 1.5 }],
  ])('%s', (_, record, expected) => {
    expect(stored(record)).toMatchObject(expected);
  });

  test.each(['not json', 'null', '7', null])('%s counts as nothing stored', (text) => {
    expect(readSettings(text)).toEqual(defaultSettings());
  });

  test('two actions on one key bring all keys back, and only them', () => {
    const settings = stored({ volume: 0.3, binds: { jump: 'Space', crouch: 'Space', up: 'KeyI' } });
    expect(settings.binds).toEqual(defaultSettings().binds);
    expect(settings.volume).toBe(0.3);
  });

  test('a record from before the rope moves the quick slot', () => {
    expect(stored({ binds: { quick: 'KeyQ' } }).binds).toMatchObject({ quick: 'KeyU', rope: 'KeyQ' });
  });
});
