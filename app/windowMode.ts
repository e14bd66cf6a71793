import { readFile, writeFile } from 'node:fs/promises';
import type { WindowMode } from './bridges';
import { clamp } from './game/sim/math';
import type { HostWindow } from './host/host';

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

export async function readMode(file: string): Promise<WindowMode> {
  try {
    return cleanMode(JSON.parse(await readFile(file, 'utf8')));
  } catch {
    return cleanMode(null);
  }
}

export async function writeMode(file: string, mode: WindowMode): Promise<void> {
  // The mode still holds for this window when it can't be kept.
  await writeFile(file, JSON.stringify(mode)).catch(() => {});
}

export async function applyMode(window: HostWindow, { mode, width, height }: WindowMode): Promise<void> {
  if (window.closed) return;
  if (mode === 'fullscreen') return window.setState('fullscreen');
  // A size set before full screen has ended is overridden by the system.
  if ((await window.state()) === 'fullscreen') await window.setState('normal');
  if (mode === 'maximized') return window.setState('maximized');
  await window.setState('normal');
  const area = await window.workArea();
  const size = { width: Math.min(width, area.width), height: Math.min(height, area.height) };
  await window.setBounds({
    ...size,
    left: area.left + Math.round((area.width - size.width) / 2),
    top: area.top + Math.round((area.height - size.height) / 2),
  });
}
