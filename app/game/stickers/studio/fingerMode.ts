/** Remembers whether a pen was ever used here, and what fingers do on the canvas. */
export interface FingerMode {
  readonly fingersDraw: boolean;
  /** A pen was seen; true: it is the first one ever. */
  penSeen(): boolean;
  toggle(): void;
}

const PEN_KEY = 'zq.stk.pen';
const FINGER_KEY = 'zq.stk.finger';

export function createFingerMode(): FingerMode {
  let hasPen = read(PEN_KEY) === '1';
  let mode = read(FINGER_KEY);
  const fingersDraw = () => mode === 'on' || (mode !== 'off' && !hasPen);

  return {
    get fingersDraw() {
      return fingersDraw();
    },
    penSeen() {
      if (hasPen) return false;
      hasPen = true;
      write(PEN_KEY, '1');
      return true;
    },
    toggle() {
      mode = fingersDraw() ? 'off' : 'on';
      write(FINGER_KEY, mode);
    },
  };
}

function read(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

function write(key: string, value: string): void {
  try {
    localStorage.setItem(key, value);
  } catch {
    // Without storage it holds until the game ends.
  }
}
