/** Most steps that undo and redo keep together. */
const MOST = 80;

/**
 * Earlier and later states of something that is never changed in place. All changes of one gesture, such as a drag on
 * a slider, are one step.
 */
export interface History<T> {
  readonly canUndo: boolean;
  readonly canRedo: boolean;
  /** Keeps the state before a change. Without a gesture every change is a step of its own. */
  keep(before: T, gesture?: string): void;
  /** The next change begins a new step. */
  endGesture(): void;
  undo(now: T): T;
  redo(now: T): T;
  clear(): void;
}

export function createHistory<T>(): History<T> {
  let earlier: T[] = [];
  let later: T[] = [];
  let running: string | undefined;

  function step(from: T[], to: T[], now: T): T {
    running = undefined;
    if (from.length === 0) return now;
    to.push(now);
    return from.pop() as T;
  }

  return {
    get canUndo() {
      return earlier.length > 0;
    },
    get canRedo() {
      return later.length > 0;
    },
    keep(before, gesture) {
      if (gesture === undefined || gesture !== running) {
        earlier = [...earlier, before].slice(-MOST);
        later = [];
      }
      running = gesture;
    },
    endGesture() {
      running = undefined;
    },
    undo: (now) => step(earlier, later, now),
    redo: (now) => step(later, earlier, now),
    clear() {
      earlier = [];
      later = [];
      running = undefined;
    },
  };
}
