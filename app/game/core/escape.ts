import type { Windows } from './windows';

/** For so long after a press of Escape the end of the pointer lock may still be told, ms. */
const LOCK_TOLD_MS = 300;
/** The browser may keep the release of Escape to itself: for so long after its last sign it counts as held, ms. */
const HELD_MS = 1000;
/** For so long after the end of the pointer lock the page may still be told that the player has left it, ms. */
const LEFT_TOLD_MS = 100;
/** Clocks differ: a press that seems so much younger than the end of the lock may still have caused it, ms. */
const CLOCK_MS = 50;

export interface EscapeEnv {
  windows: Pick<Windows, 'closeTopmost' | 'close' | 'pointerTaken'>;
  openMenu(): void;
  /** Nobody knows any more which keys are held. */
  forgetKeys(): void;
}

export interface Escape {
  /** Its release would end a new pointer lock at once. */
  readonly held: boolean;
  /** Every press and release of any key, before anybody else hears it. */
  follow(event: KeyboardEvent): void;
  /** The press has come to the game; `at`: when it was made, ms. */
  press(at: number): void;
  /** The player has ended the pointer lock. */
  lockEnded(): void;
  /** The page has lost the focus. */
  pageLeft(): void;
}

/**
 * Escape closes the topmost thing, or opens the menu. The browser ends the pointer lock with it and often keeps the
 * press to itself: the lost lock counts for it, and where both come, in either order, they are one. The next press,
 * however soon, is another: it is younger than the lost lock, or finds the mouse free.
 */
export function createEscape({ windows, openMenu, forgetKeys }: EscapeEnv): Escape {
  let heldUntil = 0;
  let lockEndedAt = Number.NEGATIVE_INFINITY;
  /** Until then the other sign of the same press may come, ms; 0: none is due. */
  let lockDueUntil = 0;
  let pressDueUntil = 0;

  const isHeld = () => performance.now() < heldUntil;

  function goBack() {
    if (!windows.closeTopmost()) openMenu();
  }

  return {
    get held() {
      return isHeld();
    },
    follow({ type, code }) {
      if (code === 'Escape') heldUntil = type === 'keydown' ? performance.now() + HELD_MS : 0;
      else if (type === 'keydown' && pressDueUntil > 0) {
        // A browser that kept Escape keeps what is let go after it as well, until the next press. The shell makes one
        // at once, and the player walks on; where it comes late, nobody knows what is still held.
        if (performance.now() > pressDueUntil) forgetKeys();
        pressDueUntil = 0;
      }
    },
    press(at) {
      const isSame = at < pressDueUntil;
      pressDueUntil = 0;
      lockDueUntil = !isSame && document.pointerLockElement ? performance.now() + LOCK_TOLD_MS : 0;
      if (!isSame) goBack();
    },
    lockEnded() {
      lockEndedAt = performance.now();
      const isSame = lockEndedAt < lockDueUntil || isHeld();
      heldUntil = lockDueUntil = 0;
      pressDueUntil = isSame ? 0 : lockEndedAt + CLOCK_MS;
      if (isSame) return;
      goBack();
      // The shell makes the next press only where it takes the mouse again.
      if (windows.pointerTaken) forgetKeys();
    },
    pageLeft() {
      // Not Escape has ended the lock, but the way to another program.
      if (performance.now() - lockEndedAt < LEFT_TOLD_MS) windows.close('menu');
    },
  };
}
