/*
 * Checks on fresh default keys that rebinding swaps, that displaced fixed keys find a free one,
 * and that labels follow the layout.
 */
import { expect, test } from 'vitest';
import { keyLabel, movedKey, rebind } from './bindings';
import { defaultSettings } from './settings';

test('binding a taken key swaps the two actions', () => {
  const { binds } = defaultSettings();
  rebind(binds, 'jump', 'KeyW');
  // KeyW was the key of `up`, so `up` gets Space, the old key of `jump`.
  expect(binds).toMatchObject({ jump: 'KeyW', up: 'Space' });
});

test('who walks with the arrow keys has the four letters for what the arrows do', () => {
  const { binds } = defaultSettings();
  const arrows = ['ArrowUp', 'ArrowLeft', 'ArrowDown', 'ArrowRight'];
  for (const [n, action] of (['up', 'left', 'down', 'right'] as const).entries())
    rebind(binds, action, arrows[n]);
  // ArrowUp now belongs to `up`, whose default KeyW no action took over, so the search ends there.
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
