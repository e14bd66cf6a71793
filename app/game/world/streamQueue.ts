import type { PlacedObject } from '../sim/types';

/** Main-thread milliseconds per frame for building what arrives. */
const STREAM_MS = 5;
const STREAM_MS_LOADING = 40;
const STREAM_MS_SLOW = 1.5;
/** Smoothed work of a frame above which building slows down, ms. */
const SLOW_FRAME = 18;
/** What frames last beyond that, building gets a share of: or whoever rides leaves the built city behind. */
const SLOW_SHARE = 0.25;
/** Smoothed work of a frame that leaves time for what nobody waits for, ms. */
const EASY_FRAME = 6;

export interface StreamQueueEnv {
  /** Monotonic clock in milliseconds. */
  clock: () => number;
  /** True while the loading screen is up. */
  loading: () => boolean;
  /** Does a piece of work that nobody waits for yet; false when there is none. */
  spare?: () => boolean;
}

/** A list of objects that is built one by one. */
export interface ObjectJob {
  list: (PlacedObject | undefined)[];
  build: (o: PlacedObject) => void;
  /** False when nobody wants the rest any more. */
  wanted?: () => boolean;
}

export interface StreamQueue {
  addObjects(job: ObjectJob): void;
  /** Runs at once while nothing waits, else behind everything that waits. */
  streamFn(work: () => void): void;
  /** Takes a deleted object out of every waiting list. */
  strike(id: number): void;
  /** Works off the queue within the frame's budget. `busyMs` is the last frame's main-thread work. */
  pumpStream(busyMs: number): void;
  readonly length: number;
  /** Smoothed time between frames in ms. */
  readonly frameEma: number;
}

type StreamJob = (ObjectJob & { i: number }) | { fn: () => void };

/**
 * Everything that must happen in the order it arrived: the objects of a chunk are built before their paint
 * is applied, and a request counts as done after all that came before.
 */
export function createStreamQueue({ clock, loading, spare }: StreamQueueEnv): StreamQueue {
  const streamQ: StreamJob[] = [];
  let frameEma = 16.7;
  let busyEma = 0;
  let lastPump = 0;

  /** Errors stay with the work that raised them. The queue has moved on before the work starts. */
  function step(job: StreamJob): void {
    try {
      if ('fn' in job) {
        streamQ.shift();
        job.fn();
        return;
      }
      if (job.i >= job.list.length || (job.wanted && !job.wanted())) {
        streamQ.shift();
        return;
      }
      const o = job.list[job.i++];
      if (job.i >= job.list.length) streamQ.shift();
      if (o) job.build(o);
    } catch (error) {
      console.error('Streamed work failed', error);
    }
  }

  return {
    addObjects(job) {
      streamQ.push({ ...job, i: 0 });
    },
    streamFn(work) {
      if (streamQ.length === 0) work();
      else streamQ.push({ fn: work });
    },
    strike(id) {
      for (const job of streamQ) {
        if ('fn' in job) continue;
        for (let i = job.i; i < job.list.length; i++) if (job.list[i]?.id === id) job.list[i] = undefined;
      }
    },
    pumpStream(busyMs) {
      const start = clock();
      if (lastPump > 0) frameEma += (Math.min(100, start - lastPump) - frameEma) * 0.1;
      busyEma += (Math.min(100, busyMs) - busyEma) * 0.1;
      lastPump = start;
      if (streamQ.length === 0) {
        if (loading()) while (clock() - start < STREAM_MS_LOADING && spare?.());
        else if (busyEma < EASY_FRAME) spare?.();
        return;
      }
      const usual = busyEma > SLOW_FRAME ? STREAM_MS_SLOW : STREAM_MS;
      const more = SLOW_SHARE * Math.max(0, frameEma - SLOW_FRAME);
      const budget = loading() ? STREAM_MS_LOADING : usual + more;
      while (streamQ.length > 0 && clock() - start < budget) step(streamQ[0]);
    },
    get length() {
      return streamQ.length;
    },
    get frameEma() {
      return frameEma;
    },
  };
}
