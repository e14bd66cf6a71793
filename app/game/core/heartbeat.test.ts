import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Message } from '../wire';
import { createHeartbeat } from './heartbeat';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/** A server that answers each ping after `delay` ms until it dies. */
function start(delay: number) {
  const server = { alive: true };
  const shown: number[] = [];
  const connection = {
    received: 0,
    send({ ts }: Message) {
      const answer = () => {
        if (!server.alive) return;
        connection.received++;
        heartbeat.onPong(ts);
      };
      setTimeout(answer, delay);
      return true;
    },
    drop: vi.fn(),
  };
  const heartbeat = createHeartbeat({
    clock: Date.now,
    connection,
    showPing: (ms) => shown.push(ms),
    onSilence() {},
  });
  heartbeat.start();
  return { server, shown, connection };
}

test('a server that falls silent shows in the ping, and counts as gone after some twenty seconds', () => {
  const { server, shown, connection } = start(30);
  vi.advanceTimersByTime(60_000);
  expect(new Set(shown)).toEqual(new Set([30]));
  server.alive = false;
  vi.advanceTimersByTime(8000);
  expect(shown.at(-1)).toBeGreaterThanOrEqual(6000);
  vi.advanceTimersByTime(9000);
  expect(connection.drop).not.toHaveBeenCalled();
  vi.advanceTimersByTime(8000);
  expect(connection.drop).toHaveBeenCalledOnce();
});

test('a slow server is no dead one', () => {
  const { shown, connection } = start(15_000);
  vi.advanceTimersByTime(120_000);
  expect(connection.drop).not.toHaveBeenCalled();
  expect(shown.at(-1)).toBe(15_000);
});

test('what waited in the socket while the page stood still counts before the silence does', () => {
  const { server, connection } = start(30);
  vi.advanceTimersByTime(1000);
  server.alive = false;
  // The tenth ping without an answer went out half a second ago.
  vi.advanceTimersByTime(21_500);
  expect(connection.drop).not.toHaveBeenCalled();
  connection.received++;
  vi.advanceTimersByTime(5000);
  expect(connection.drop).not.toHaveBeenCalled();
});
