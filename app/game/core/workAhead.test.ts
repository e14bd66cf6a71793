import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type Pieces, workAhead } from './workAhead';

/** A page whose tasks run by hand. */
const page = new EventTarget() as EventTarget & { hidden: boolean };
const tasks: { run: () => void; delay: number }[] = [];
const runTask = () => tasks.shift()?.run();

beforeEach(() => {
  tasks.length = 0;
  page.hidden = false;
  vi.useFakeTimers();
  vi.stubGlobal('document', page);
  vi.stubGlobal('scheduler', {
    async postTask(run: () => void, { delay }: { delay: number }) {
      tasks.push({ run, delay });
    },
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function* countTo(count: number, work: { done: number }): Pieces {
  for (; work.done < count; work.done++) {
    vi.advanceTimersByTime(2);
    yield;
  }
}

test('the page has its turn every few milliseconds, until all is done', () => {
  const work = { done: 0 };
  workAhead(countTo(10, work), () => true);
  const after: number[] = [];
  for (; tasks.length > 0; after.push(work.done)) runTask();
  expect(after).toEqual([2, 5, 8, 10]);
});

test('a page in the background rests, and goes on when it is seen again', () => {
  const work = { done: 0 };
  workAhead(countTo(100, work), () => true);
  runTask();
  const before = work.done;
  page.hidden = true;
  runTask();
  expect([work.done, tasks.length]).toEqual([before, 0]);
  page.hidden = false;
  page.dispatchEvent(new Event('visibilitychange'));
  expect(work.done).toBeGreaterThan(before);
});

test('nothing is done that is no longer wanted, and waiting costs no time', () => {
  let isWanted = true;
  const steps = vi.fn();
  function* waits(): Pieces {
    for (;;) {
      steps();
      yield 'waiting';
    }
  }
  workAhead(waits(), () => isWanted);
  runTask();
  expect(steps).toHaveBeenCalledOnce();
  expect(tasks[0].delay).toBeGreaterThan(0);
  isWanted = false;
  runTask();
  expect([steps.mock.calls.length, tasks.length]).toEqual([1, 0]);
});
