import { isSecondClick } from './secondClick';

const PATIENCE = 8000;

/** A wish with consequences, such as a payment: one at a time, one for a double click, and never sent again by itself. */
export interface Wish {
  /** Its answer is still to come. */
  readonly underWay: boolean;
  /** `send` tells whether the message went out. Does nothing while another wish is under way. */
  make(send: () => boolean): void;
  /** The answer has come, or the window no longer waits for it. */
  answered(): void;
}

/** `refuse` shows the player what went wrong on the way; `patience` is how long an answer is waited for, ms. */
export function createWish(refuse: (text: string) => void, patience = PATIENCE): Wish {
  let waiting: ReturnType<typeof setTimeout> | undefined;

  function answered() {
    clearTimeout(waiting);
    waiting = undefined;
  }

  return {
    get underWay() {
      return waiting !== undefined;
    },
    make(send) {
      if (waiting !== undefined || isSecondClick()) return;
      if (!send()) {
        refuse('Not connected to the server');
        return;
      }
      waiting = setTimeout(() => {
        answered();
        refuse('No answer from the server. Check what has changed before you try again.');
      }, patience);
    },
    answered,
  };
}
