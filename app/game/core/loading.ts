import { toNumber } from '../sim/math';
import { createLoadingView } from './loadingView';

/** All times in ms. */
const LOAD_MIN_MS = 2000;
/** Time without activity before the screen may end. */
const LOAD_QUIET_MS = 400;
/** Time without activity after which it ends although something is still missing. */
const LOAD_STALL_MS = 25_000;
const LOAD_MAX_MS = 300_000;
const POLL_MS = 150;
/** A check that comes this late means that the page was busy building. */
const BUSY_GAP_MS = 400;
const HIDE_DELAY_MS = 250;
const IMAGE_WARM_UP_MS = 3000;

/** What the screen waits for. */
export interface LoadingWork {
  /** The first chunks around the player are built. */
  worldStarted: boolean;
  /** Chunks in view that are not built yet. */
  worldMissing: number;
  /** Time since they were last looked for, ms. */
  sinceLook: number;
  /** Object requests the server has not closed. */
  openRequests: number;
  /** Jobs in the stream queue. */
  queued: number;
  /** Paint surfaces with drawing or upload work, without what others paint just now. */
  paintActive: number;
}

export interface LoadingEnv {
  clock: () => number;
  work: () => LoadingWork;
  /** Has the shaders of all that is there made, which takes the graphics card a while. */
  compile: () => void;
  /** Sends everything to the graphics card before the city shows. */
  prewarm: () => void;
}

export interface LoadingScreen {
  /** Shows the screen; while one is up it only waits longer. `img` names the occasion. */
  loadingStart(min?: unknown, img?: unknown): void;
  /** Marks activity; `graffiti` when paint arrived. */
  loadTouch(graffiti?: boolean): void;
  /** True while the screen is up: streaming and painting work with bigger budgets. */
  readonly zqLoading: boolean;
  /** True until everything is there. The screen stays a moment longer, and the first frames are drawn behind it. */
  readonly waiting: boolean;
}

export function createLoading({ clock, work, compile, prewarm }: LoadingEnv): LoadingScreen {
  const screen = createLoadingView();
  setTimeout(screen.warmImages, IMAGE_WARM_UP_MS);
  let zqLoading = false;
  let poll: ReturnType<typeof setInterval> | undefined;
  let loadStartT = 0;
  let loadAct = 0;
  let loadMin = LOAD_MIN_MS;
  let loadGraf = false;
  let loadBusted = false;
  let lastPoll = 0;
  /** Something was still to be built at the last check. */
  let wasBuilding = true;
  let paintCame = false;
  let compiled = false;

  function check(): void {
    const now = clock();
    const doing = work();
    // Where every frame takes that long, a late check alone says nothing.
    const wasBusy = wasBuilding && now - lastPoll > BUSY_GAP_MS;
    // What the server owes comes before the end of its request: later paint is somebody's at work there.
    const isOwed = paintCame && doing.openRequests > 0;
    if (wasBusy || isOwed || doing.paintActive > 0) loadAct = now;
    lastPoll = now;
    wasBuilding = isBuilding(doing);
    paintCame = false;
    if (!compiled && doing.worldStarted) {
      compiled = true;
      compile();
    }
    const elapsed = now - loadStartT;
    const done = loadingDone(doing, elapsed, now - loadAct, loadMin);
    const graffiti = loadGraf || doing.openRequests > 0;
    screen.progress(done ? 1 : loadingShare(elapsed), statusText(done, loadBusted, graffiti));
    if (done) finish();
  }

  function finish(): void {
    clearInterval(poll);
    poll = undefined;
    try {
      prewarm();
    } finally {
      setTimeout(() => {
        if (poll !== undefined) return;
        screen.hide();
        zqLoading = false;
      }, HIDE_DELAY_MS);
    }
  }

  return {
    loadingStart(min, img) {
      loadAct = clock();
      if (poll !== undefined) return;
      loadStartT = loadAct;
      lastPoll = loadAct;
      wasBuilding = true;
      loadMin = toNumber(min) || LOAD_MIN_MS;
      loadGraf = false;
      loadBusted = img === 'busted';
      zqLoading = true;
      screen.show(loadBusted ? 'busted' : 'default', statusText(false, loadBusted, false));
      poll = setInterval(check, POLL_MS);
    },
    loadTouch(graffiti = false) {
      if (graffiti) loadGraf = paintCame = true;
      else loadAct = clock();
    },
    get zqLoading() {
      return zqLoading;
    },
    get waiting() {
      return poll !== undefined;
    },
  };
}

const isBuilding = ({ worldStarted, worldMissing, openRequests, queued }: LoadingWork) =>
  !worldStarted || worldMissing > 0 || openRequests > 0 || queued > 0;

/** Whether the screen may go, `elapsed` after it came and `quiet` after the last activity. */
export function loadingDone(work: LoadingWork, elapsed: number, quiet: number, min: number): boolean {
  // A look from before the screen, or from before the server told the new place, was at the old one.
  const lookedHere = elapsed - work.sinceLook > LOAD_QUIET_MS;
  const waiting = !lookedHere || isBuilding(work) || work.paintActive > 0;
  if (!waiting && elapsed > min && quiet > LOAD_QUIET_MS) return true;
  return quiet > LOAD_STALL_MS || elapsed > LOAD_MAX_MS;
}

/** How much of the bar is filled: how long it takes is not known, so it slows down and stops short. */
export function loadingShare(elapsed: number): number {
  return Math.min(0.92, 1 - Math.exp(-elapsed / 6000));
}

function statusText(done: boolean, busted: boolean, graffiti: boolean): string {
  if (done) return 'Ready';
  if (busted) return 'Busted! Booking you…';
  return graffiti ? 'Loading graffiti…' : 'Loading world…';
}
