import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createLongPress } from './longPress';

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('Element', class {});
  vi.stubGlobal('navigator', {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Presses for a while and lifts; answers how often it counted, and whether the click after it did. */
function press(pointerType: string, ms: number, moved: number): [pressed: number, clicked: boolean] {
  const run = vi.fn();
  const { handlers } = createLongPress(run);
  const at = (x: number) =>
    ({ pointerType, target: new Element(), clientX: x, clientY: 0 }) as unknown as PointerEvent;
  handlers.onPointerDown(at(50));
  handlers.onPointerMove(at(50 + moved));
  vi.advanceTimersByTime(ms);
  handlers.onPointerUp();
  const click = { stopPropagation: vi.fn() } as unknown as MouseEvent;
  handlers.onClickCapture(click);
  return [run.mock.calls.length, vi.mocked(click.stopPropagation).mock.calls.length === 0];
}

test.each<[string, string, number, number, [number, boolean]]>([
  ['a finger that rests', 'touch', 2000, 3, [1, false]],
  ['a finger that taps', 'touch', 300, 0, [0, true]],
  ['a finger that scrolls', 'touch', 2000, 20, [0, true]],
  ['a mouse', 'mouse', 2000, 0, [0, true]],
])('%s', (_, pointer, ms, moved, expected) => {
  expect(press(pointer, ms, moved)).toEqual(expected);
});
