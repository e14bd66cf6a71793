import type { Hold, InputClaims } from '../ui/claims';

/** The inventory, or a station window that holds the screen in the same way. */
export interface InvWindow {
  readonly isOpen: boolean;
  /** Calls the window's own end, which gives the input back. */
  close(): void;
  notice(text: string, ok?: boolean): void;
  /** Pictures of items have come or changed. */
  refresh?(): void;
}

export interface InvWindowsEnv {
  input: InputClaims;
  inventory: InvWindow & { open(): void };
  playing(): boolean;
  /** The inventory is about to open: the last moment to bring its values up to date. */
  beforeOpen(): void;
}

/** At most one of these windows is open; for the rest of the game each counts as an open inventory. */
export interface InvWindows {
  /** Station windows, in the order in which they are asked to close. */
  readonly stations: InvWindow[];
  readonly invOpen: boolean;
  /** The one way to open the inventory, and to close whatever counts as it. */
  setInv(open: boolean): void;
  /** Closes the station window that is open; false: there is none, and the inventory stays as it is. */
  closeStation(): boolean;
  /** Told by each window when it opens and closes. */
  holdInput(open: boolean, hold?: Hold): void;
  /** Called when none of these windows is open any more. */
  onFree(listener: () => void): void;
}

export function createInvWindows(env: InvWindowsEnv): InvWindows {
  const { inventory } = env;
  const stations: InvWindow[] = [];
  const claim = env.input.window('inventory', 'walking', () => setInv(false));
  const listeners: (() => void)[] = [];
  const openStation = () => stations.find(({ isOpen }) => isOpen);

  function setInv(open: boolean) {
    const station = openStation();
    if (!open) (station ?? inventory).close();
    else if (env.playing() && !station && !inventory.isOpen) {
      env.beforeOpen();
      inventory.open();
    }
  }

  return {
    stations,
    get invOpen() {
      return claim.held;
    },
    setInv,
    closeStation() {
      const station = openStation();
      station?.close();
      return station !== undefined;
    },
    holdInput(open, hold = 'walking') {
      if (open) {
        claim.take(hold);
        return;
      }
      claim.release();
      for (const listener of listeners) listener();
    },
    onFree: (listener) => void listeners.push(listener),
  };
}
