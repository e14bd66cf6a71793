import { expect, test, vi } from 'vitest';
import { createInput, type InputEnv } from './input';

const listeners = new Map<string, (event: object) => void>();
vi.stubGlobal('addEventListener', (type: string, listener: () => void) => listeners.set(type, listener));

test('a tap that begins and ends between two frames fires in one frame', () => {
  const windows = { menuOpen: false, pointerTaken: false };
  const input = createInput({ windows, bindings: {}, playing: () => true } as unknown as InputEnv);
  const frames = (count: number) => Array.from({ length: count }, () => input.takeFire());
  const tap = () => {
    for (const type of ['mousedown', 'mouseup']) listeners.get(type)?.({ button: 0, detail: 1 });
  };
  tap();
  expect(frames(2)).toEqual([true, false]);
  listeners.get('mousedown')?.({ button: 0, detail: 1 });
  expect(frames(2)).toEqual([true, true]);
  listeners.get('mouseup')?.({ button: 0 });
  expect(frames(1)).toEqual([false]);
  // A window has opened meanwhile.
  tap();
  input.releaseInput();
  expect(frames(1)).toEqual([false]);
});
