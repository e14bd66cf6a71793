import { afterEach, expect, test, vi } from 'vitest';
import { createWish } from './wish';

afterEach(() => vi.unstubAllGlobals());

test('a double click is one wish, also when the first click is answered before the second', () => {
  const wish = createWish(() => {});
  const sent: number[] = [];
  for (const detail of [1, 2, 1]) {
    vi.stubGlobal('event', { detail });
    wish.make(() => sent.push(detail) > 0);
    wish.answered();
  }
  expect(sent).toEqual([1, 1]);
});

test('so is a key that is pressed twice', () => {
  vi.useFakeTimers();
  const wish = createWish(() => {});
  let sent = 0;
  vi.stubGlobal('event', { detail: 0 });
  for (const rest of [150, 500, 0]) {
    wish.make(() => ++sent > 0);
    wish.answered();
    vi.advanceTimersByTime(rest);
  }
  expect(sent).toBe(2);
  vi.useRealTimers();
});
