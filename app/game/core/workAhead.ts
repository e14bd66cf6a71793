/** Between two slices of work ahead the page hears keys and draws, ms. */
const SLICE_MS = 6;
/** How long the page rests when the work waits for something, ms. */
const REST_MS = 5;

/** Work in pieces, each a few milliseconds long. Where it yields `waiting`, it has nothing to do for a moment. */
export type Pieces = Generator<'waiting' | undefined, void>;

/**
 * Does work that nobody waits for yet, for as long as it is wanted. Keys and frames go first, and a page in the
 * background rests.
 */
export function workAhead(pieces: Pieces, isWanted: () => boolean): void {
  function slice() {
    if (document.hidden) {
      document.addEventListener('visibilitychange', slice, { once: true });
      return;
    }
    const end = performance.now() + SLICE_MS;
    while (isWanted()) {
      const { done, value } = pieces.next();
      if (done) return;
      if (value === undefined && performance.now() < end) continue;
      goOn(value === 'waiting' ? REST_MS : 0);
      return;
    }
  }

  /** Not in idle callbacks: one comes every 50 ms, which would leave most of the time unused. */
  function goOn(delay: number) {
    scheduler.postTask(slice, { priority: 'background', delay }).catch(console.error);
  }

  goOn(0);
}
