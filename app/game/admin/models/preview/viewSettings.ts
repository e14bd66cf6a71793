import { toNumber } from '../../../sim/math';

/** How the preview shows things. Nothing of it touches a model. */
export interface ViewSettings {
  grid: boolean;
  /** Arrows at the selection and in the corner, in the corner alone, nowhere. */
  axes: 'all' | 'corner' | 'none';
  /** Balls at hands and nozzles, outlines of what players bump into. */
  marks: boolean;
  gameLight: boolean;
  /** Of the editor's own light. */
  bright: number;
  /** See-through, for the figure inside. */
  phantom: boolean;
  /** Lights of the helicopter. */
  night: boolean;
}

export const BRIGHTNESS = { min: 0.5, max: 3, step: 0.05 };

const MARKS = 'zqMdMarks';
const BRIGHT = 'zqMdBright';
const GAME_LIGHT = 'zqMdGameLight';

export function loadViewSettings(): ViewSettings {
  const stored = toNumber(read(BRIGHT), 1);
  return {
    grid: false,
    axes: 'corner',
    marks: read(MARKS) !== '0',
    gameLight: read(GAME_LIGHT) === '1',
    bright: stored >= BRIGHTNESS.min && stored <= BRIGHTNESS.max ? stored : 1,
    phantom: false,
    night: true,
  };
}

export function storeViewSettings({ marks, gameLight, bright }: ViewSettings): void {
  write(MARKS, marks ? '1' : '0');
  write(GAME_LIGHT, gameLight ? '1' : '0');
  write(BRIGHT, String(bright));
}

/** Without storage the settings last as long as the page. */
export function read(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

export function write(key: string, value: string): void {
  try {
    localStorage.setItem(key, value);
  } catch {}
}
