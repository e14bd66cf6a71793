import { isRecord } from '../../reading';
import { touchWrapper } from '../../touch';
import { read, write } from './preview/viewSettings';

const STORED = 'zqMdPanels';
/** Up to this width the lists lie over the preview, one at a time, px. */
const NARROW = 900;

export type Side = 'left' | 'right';

/** The two lists beside the preview. */
export interface Sides {
  readonly touch: boolean;
  readonly narrow: boolean;
  isShown(side: Side): boolean;
  show(side: Side, shown: boolean): void;
  /** A press beside them: both go away, for now. */
  hideAll(): void;
  /** As the editor opens, or becomes narrow or wide. */
  arrange(): void;
}

export function createSides(hasEntry: () => boolean, redraw: () => void): Sides {
  const narrow = matchMedia(`(max-width: ${NARROW}px)`);
  const hidden = { left: false, right: false };

  function arrange() {
    if (narrow.matches) Object.assign(hidden, { left: hasEntry(), right: true });
    else {
      const stored = readStored();
      // Without an entry the list is where one goes on.
      Object.assign(hidden, { left: stored.l === true && hasEntry(), right: stored.r === true });
    }
    redraw();
  }

  narrow.addEventListener('change', arrange);

  return {
    touch: touchWrapper() !== undefined || matchMedia('(pointer: coarse)').matches,
    get narrow() {
      return narrow.matches;
    },
    isShown: (side) => !hidden[side],
    show(side, shown) {
      hidden[side] = !shown;
      if (!narrow.matches) write(STORED, JSON.stringify({ l: hidden.left, r: hidden.right }));
      else if (shown) hidden[side === 'left' ? 'right' : 'left'] = true;
      redraw();
    },
    hideAll() {
      Object.assign(hidden, { left: true, right: true });
      redraw();
    },
    arrange,
  };
}

function readStored(): Record<string, unknown> {
  try {
    const stored: unknown = JSON.parse(read(STORED) ?? '{}');
    return isRecord(stored) ? stored : {};
  } catch {
    return {};
  }
}
