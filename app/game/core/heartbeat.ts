import { toNumber } from '../sim/math';
import type { Send } from '../wire';

const PING_MS = 2000;
/**
 * So many pings without a message of any kind, and the connection is dead. They are counted, not timed: a page that
 * stalls, sleeps or lies in the background pings less often.
 */
const SILENT_PINGS = 10;
/** After a stall of the page the timers may run before the messages that wait in the socket: these come first. */
const LAST_CHANCE_MS = 1000;

export interface HeartbeatEnv {
  /** Monotonic clock in milliseconds. */
  clock: () => number;
  connection: {
    readonly send: Send;
    readonly received: number;
    drop(): void;
  };
  showPing(ms: number): void;
  /** The connection died without a word. */
  onSilence(): void;
}

/** Pings the server, shows how long it takes to answer, and notices a connection that died without a word. */
export interface Heartbeat {
  /** Starts the pings; they go on while the page lives. */
  start(): void;
  onPong(ts: unknown): void;
}

export function createHeartbeat({ clock, connection, showPing, onSilence }: HeartbeatEnv): Heartbeat {
  /** When the pings were sent that have no answer yet. */
  const unanswered: number[] = [];
  /** How long the last answer took, ms. */
  let last = 0;
  let received = 0;
  let silent = 0;
  let isBeating = false;

  function beat() {
    const now = clock();
    if (unanswered.length > 0) showPing(Math.round(Math.max(last, now - unanswered[0])));
    if (connection.received !== received) silent = 0;
    else if (++silent === SILENT_PINGS) setTimeout(judge, LAST_CHANCE_MS);
    received = connection.received;
    if (connection.send({ t: 'ping', ts: now })) unanswered.push(now);
  }

  function judge() {
    if (silent < SILENT_PINGS || connection.received !== received) return;
    onSilence();
    connection.drop();
  }

  return {
    start() {
      if (isBeating) return;
      isBeating = true;
      setInterval(beat, PING_MS);
      beat();
    },
    onPong(ts) {
      const sent = toNumber(ts);
      last = clock() - sent;
      showPing(Math.round(last));
      while (unanswered[0] <= sent) unanswered.shift();
    },
  };
}
