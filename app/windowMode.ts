import { readFile, writeFile } from 'node:fs/promises';
import { setTimeout as wait } from 'node:timers/promises';
import type { WindowMode } from './bridges';
import { clamp } from './game/sim/math';
import type { HostWindow } from './host/host';
import { parseJson } from './json';

export const LEAST_WIDTH = 960;
export const LEAST_HEIGHT = 540;

/** Makes a usable window mode of whatever a page or a file holds. */
export function cleanMode(value: unknown): WindowMode {
  const { mode, width, height } = Object(value) as Record<string, unknown>;
  const pixels = (size: unknown, least: number, most: number, otherwise: number) =>
    typeof size === 'number' && Number.isFinite(size) ? clamp(Math.round(size), least, most) : otherwise;
  return {
    mode: mode === 'maximized' || mode === 'fullscreen' ? mode : 'windowed',
    width: pixels(width, LEAST_WIDTH, 7680, 1280),
    height: pixels(height, LEAST_HEIGHT, 4320, 720),
  };
}

/** Room for the frame that the system puts around a window: the title bar must stay in reach, px. */
const FRAME = 40;
/** Some systems take full screen back about 1.5 s after they gave it. */
const HOLD_TIME = 2000;
const HOLD_TRIES = 3;

/** The game window's mode as it is kept for the next start and shown by the window. */
export interface KeptMode {
  read(): Promise<WindowMode>;
  /** Answers when it is kept, as far as the disk allows; it holds for this window anyway. */
  write(mode: WindowMode): Promise<void>;
  /**
   * Brings the window to the mode and sees that it stays there; a later call takes over. Answers what is kept
   * instead when the system refuses the mode.
   */
  show(window: HostWindow, mode: WindowMode): Promise<WindowMode | undefined>;
}

export function createKeptMode(file: string, holdTime = HOLD_TIME): KeptMode {
  let writing = Promise.resolve();
  let changing = Promise.resolve();
  let newest = 0;

  function write(mode: WindowMode): Promise<void> {
    writing = writing.then(() => writeFile(file, JSON.stringify(mode))).catch(() => {});
    return writing;
  }

  return {
    write,
    async read() {
      try {
        return cleanMode(parseJson(await readFile(file)));
      } catch {
        return cleanMode(null);
      }
    },
    async show(window, mode) {
      const own = ++newest;
      for (let tries = 0; tries < HOLD_TRIES; tries++) {
        // One after another: the change before may still be waiting for full screen to end.
        changing = changing
          .then(() => (own === newest ? applyMode(window, mode) : undefined))
          .catch(() => {});
        await changing;
        await wait(holdTime);
        if (own !== newest || window.closed || mode.mode === 'windowed') return undefined;
        if ((await window.state()) !== 'normal') return undefined;
      }
      const kept: WindowMode = { ...mode, mode: 'windowed' };
      await write(kept);
      return kept;
    },
  };
}

export async function applyMode(window: HostWindow, { mode, width, height }: WindowMode): Promise<void> {
  if (window.closed) return;
  // A window that was just opened has no size yet to come back to.
  if (mode !== 'windowed' && (await window.bounds()).width < LEAST_WIDTH) await centre(window, width, height);
  if (mode === 'fullscreen') return window.setState('fullscreen');
  // A size set before full screen has ended is overridden by the system.
  if ((await window.state()) === 'fullscreen') await window.setState('normal');
  if (mode === 'maximized') return window.setState('maximized');
  await window.setState('normal');
  await centre(window, width, height);
}

async function centre(window: HostWindow, width: number, height: number): Promise<void> {
  const area = await window.workArea();
  const size = { width: Math.min(width, area.width), height: Math.min(height, area.height - FRAME) };
  await window.setBounds({
    ...size,
    left: area.left + Math.round((area.width - size.width) / 2),
    top: area.top + Math.max(FRAME, Math.round((area.height - size.height) / 2)),
  });
}
