import { describe, expect, test } from 'vitest';
import { defaultSettings, keyLabel, movedKey, readSettings, rebind } from './settings';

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

test('binding a taken key swaps the two actions', () => {
  const { binds } = defaultSettings();
  rebind(binds, 'jump', 'KeyW');
  expect(binds).toMatchObject({ jump: 'KeyW', up: 'Space' });
});

test('who walks with the arrow keys has the four letters for what the arrows do', () => {
  const { binds } = defaultSettings();
  const arrows = ['ArrowUp', 'ArrowLeft', 'ArrowDown', 'ArrowRight'];
  for (const [n, action] of (['up', 'left', 'down', 'right'] as const).entries())
    rebind(binds, action, arrows[n]);
  expect(arrows.map((code) => movedKey(binds, code))).toEqual(['KeyW', 'KeyA', 'KeyS', 'KeyD']);
});

test('the label follows the keyboard layout', () => {
  expect(keyLabel('KeyW', new Map([['KeyW', 'z']]))).toBe('Z');
  expect(keyLabel('Minus', new Map([['Minus', 'ß']]))).toBe('ß');
  expect(['KeyW', 'Digit4', 'Numpad8', 'Mouse3', 'F7'].map((code) => keyLabel(code))).toEqual([
    'W',
    '4',
    'Num 8',
    'Mouse button 4 (back)',
    'F7',
  ]);
});
