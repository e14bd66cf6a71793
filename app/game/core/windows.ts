import { type Claim, ESCAPE_ORDER, type Hold, type InputClaims, type WindowName } from '../ui/claims';

/** In the hand while one walks; put away when a window opens. */
const GIVING_WAY: readonly WindowName[] = ['sticker', 'phone'];

/** The one register of open windows. What the game may do is derived from who holds the input. */
export interface Windows extends InputClaims {
  /** Keys don't reach the game, or only the walking ones. */
  readonly menuOpen: boolean;
  /** The walking keys reach the game. */
  readonly mayWalk: boolean;
  /** The keys of features don't act. */
  readonly keysTaken: boolean;
  /** A window wants the pointer. */
  readonly pointerTaken: boolean;
  isOpen(name: WindowName): boolean;
  /** Closes the first open window of the fixed order; false when none was open. */
  closeTopmost(): boolean;
}

interface Entry {
  hold: Hold;
  held: boolean;
  close(): void;
}

export function createWindows(releaseInput: (keepWalking: boolean) => void): Windows {
  const entries = new Map<WindowName, Entry>();

  const anyHolds = (...kinds: Hold[]) => {
    for (const entry of entries.values()) if (entry.held && kinds.includes(entry.hold)) return true;
    return false;
  };

  function window(name: WindowName, usual: Hold, close: () => void): Claim {
    const entry: Entry = { hold: usual, held: false, close };
    entries.set(name, entry);
    return {
      get held() {
        return entry.held;
      },
      take(hold = usual) {
        entry.held = true;
        entry.hold = hold;
        if (hold === 'nothing') return;
        // Nobody reaches a wall past a window, and its keys are not for the small phone beside it.
        for (const other of GIVING_WAY) if (entries.get(other)?.hold === 'nothing') closeNamed(other);
        releaseInput(hold !== 'all');
      },
      release() {
        if (!entry.held) return;
        entry.held = false;
        // A control of a closed window must not catch the next key.
        if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
      },
    };
  }

  function closeNamed(name: WindowName) {
    const entry = entries.get(name);
    if (entry?.held) entry.close();
  }

  function closeTopmost(): boolean {
    for (const name of ESCAPE_ORDER) {
      const entry = entries.get(name);
      if (!entry?.held) continue;
      entry.close();
      return true;
    }
    return false;
  }

  return {
    window,
    closeTopmost,
    isOpen: (name) => entries.get(name)?.held ?? false,
    close: closeNamed,
    get menuOpen() {
      return anyHolds('all', 'walking');
    },
    get mayWalk() {
      return !anyHolds('all');
    },
    get keysTaken() {
      return anyHolds('all', 'walking', 'pointer');
    },
    get pointerTaken() {
      return anyHolds('all', 'walking', 'pointer', 'mouse');
    },
  };
}
