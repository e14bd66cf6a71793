import { afterEach, expect, test, vi } from 'vitest';
import { createLoading, type LoadingWork, loadingDone, loadingShare } from './loading';

vi.mock('./loadingView', () => ({
  createLoadingView: () => ({ show() {}, progress() {}, hide() {}, warmImages() {} }),
}));
afterEach(() => vi.useRealTimers());

const idle: LoadingWork = {
  worldStarted: true,
  worldMissing: 0,
  sinceLook: 20,
  openRequests: 0,
  queued: 0,
  paintActive: 0,
};
const s = 1000;

test.each<[string, Partial<LoadingWork>, number, number, boolean]>([
  ['all is there', {}, 2.1 * s, 0.5 * s, true],
  ['the least time is not over', {}, 1.9 * s, 1.9 * s, false],
  ['something just happened', {}, 5 * s, 0.3 * s, false],
  ['the world has not begun', { worldStarted: false }, 5 * s, 5 * s, false],
  ['chunks are missing', { worldMissing: 1 }, 5 * s, 5 * s, false],
  ['no frame has looked at the new place yet', { sinceLook: 2 * s }, 2.1 * s, 2.1 * s, false],
  ['a request is open', { openRequests: 1 }, 5 * s, 5 * s, false],
  ['objects wait', { queued: 1 }, 5 * s, 5 * s, false],
  ['paint is drawn', { paintActive: 1 }, 5 * s, 5 * s, false],
  ['the server never closes a request', { openRequests: 1 }, 30 * s, 25.1 * s, true],
  ['surfaces never stop drawing', { paintActive: 1 }, 300.1 * s, 0, true],
])('%s', (_, work, elapsed, quiet, done) => {
  expect(loadingDone({ ...idle, ...work }, elapsed, quiet, 2 * s)).toBe(done);
});

test.each<[string, Partial<LoadingWork>, number, boolean]>([
  ['others paint all the time', {}, 1, true],
  ['others paint and every frame takes 600 ms', {}, 4, true],
  ['what is painted there comes in for long', { openRequests: 1 }, 1, false],
])('%s: is the screen gone after 30 s?', (_, work, pace, gone) => {
  vi.useFakeTimers();
  const loading = createLoading({
    clock: () => Date.now() * pace,
    work: () => ({ ...idle, ...work }),
    compile() {},
    prewarm() {},
  });
  loading.loadingStart();
  for (let passed = 0; passed < 30 * s; passed += 50) {
    loading.loadTouch(true);
    vi.advanceTimersByTime(50);
  }
  expect(loading.zqLoading).toBe(!gone);
});

test('the bar slows down and stops short of the end', () => {
  expect(loadingShare(6 * s)).toBeCloseTo(0.632, 3);
  expect(loadingShare(15 * s)).toBeLessThan(0.92);
  expect(loadingShare(16 * s)).toBe(0.92);
});
