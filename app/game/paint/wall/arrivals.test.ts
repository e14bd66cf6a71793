import { expect, test, vi } from 'vitest';
import { hadUntil, keepArrival, paintLatency, serverHad } from './arrivals';

test('what the server has had follows from its answers: on a line that stalls it is not what the ping says', () => {
  let now = 1000;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  paintLatency.ms = 80;
  expect(hadUntil()).toBe(920);
  // It tells of a command that was sent up to 17 ms before what has come in with it.
  for (; now < 2000; now += 30) {
    serverHad(now - 80 - 17);
    now += 20;
    expect(hadUntil()).toBe(now - 80);
  }
  // The way there stalls, while others' paint comes in.
  const stalledAt = now - 80;
  now += 2000;
  expect(hadUntil()).toBeLessThan(stalledAt + 50);
  const heard = vi.fn();
  const hearLater = keepArrival(() => heard(hadUntil()));
  const before = hadUntil();
  serverHad(now - 90);
  hearLater();
  expect(heard).toHaveBeenCalledWith(before);
  expect(hadUntil()).toBe(now - 80);
});
