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
