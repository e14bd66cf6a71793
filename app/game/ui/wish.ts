import { isInSeries } from './secondClick';

const PATIENCE = 8000;
/** Keys know no double click: one that follows a wish as soon as this was pressed twice by mistake, ms. */
const TWICE = 400;

/** A wish with consequences, such as a payment: one at a time, one for a double click, and never sent again by itself. */
export interface Wish {
  /** Its answer is still to come. */
  readonly underWay: boolean;
  /** The press that is being handled can make one: none is under way, and it is no second press. */
  readonly isFree: boolean;
  /** `send` tells whether the message went out. Does nothing unless `isFree`. */
  make(send: () => boolean): void;
  /** The answer has come, or the window closes: it waits no longer. */
  answered(): void;
}

/** `refuse` shows the player what went wrong on the way; `patience` is how long an answer is waited for, ms. */
export function createWish(refuse: (text: string) => void, patience = PATIENCE): Wish {
  let waiting: ReturnType<typeof setTimeout> | undefined;
  let madeAt = Number.NEGATIVE_INFINITY;

  function answered() {
    clearTimeout(waiting);
    waiting = undefined;
  }

  const isKeyAgain = () =>
    (globalThis.event as UIEvent | undefined)?.detail === 0 && performance.now() - madeAt < TWICE;
  const isFree = () => waiting === undefined && !isInSeries() && !isKeyAgain();

  return {
    get underWay() {
      return waiting !== undefined;
    },
    get isFree() {
      return isFree();
    },
    make(send) {
      if (!isFree()) return;
      if (!send()) {
        refuse('Not connected to the server');
        return;
      }
      madeAt = performance.now();
      waiting = setTimeout(() => {
        answered();
        refuse('No answer from the server. Check what has changed before you try again.');
      }, patience);
    },
    answered,
  };
}
