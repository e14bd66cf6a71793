import { expect, test, vi } from 'vitest';
import { createToast } from './toast';

const root = { classList: { add() {} }, setAttribute() {}, textContent: '', hidden: true };
vi.mock('./view', () => ({
  mountView: () => ({
    root,
    show: () => Object.assign(root, { hidden: false }),
    hide: () => Object.assign(root, { hidden: true }),
  }),
}));

test('a text that comes behind the loading screen has its whole time after it', () => {
  vi.useFakeTimers();
  let isCovered = true;
  const toast = createToast({ id: 'toast', ms: 2000, place: 'low', isCovered: () => isCovered });
  toast('You were shot');
  vi.advanceTimersByTime(5000);
  isCovered = false;
  vi.advanceTimersByTime(1900);
  expect(root).toMatchObject({ textContent: 'You were shot', hidden: false });
  vi.advanceTimersByTime(300);
  expect(root.hidden).toBe(true);
  vi.useRealTimers();
});
