import { isNumber, isRecord } from '../reading';
import { clamp } from '../sim/math';
import { DEFAULT_BINDS, type KeyBindings, readBinds } from './bindings';

export type WeatherDetail = 'low' | 'mid' | 'high';

export interface Settings {
  showFps: boolean;
  showMinimap: boolean;
  showKeyHints: boolean;
  hideHud: boolean;
  showPing: boolean;
  hiRes: boolean;
  /** View factor: the server's maximum from the welcome on. */
  camDist: number;
  /** Vertical field of view in first person, whole degrees. */
  fov: number;
  crouchToggle: boolean;
  smoothMove: boolean;
  sprayArm: boolean;
  /** Least distance to a wall with a can in hand, m; 0: off. */
  sprayDist: number;
  volume: number;
  wxQual: WeatherDetail;
  wxSway: boolean;
  binds: KeyBindings;
}

export const FOV_MIN = 50;
export const FOV_MAX = 110;
export const SPRAY_DIST_MAX = 1.5;

const STORAGE_KEY = 'muralyx.settings';

export function defaultSettings(userAgent = ''): Settings {
  return {
    showFps: false,
    showMinimap: true,
    showKeyHints: true,
    hideHud: false,
    showPing: false,
    hiRes: true,
    camDist: 1.5,
    fov: 75,
    crouchToggle: true,
    smoothMove: false,
    sprayArm: true,
    sprayDist: 0,
    volume: 0.5,
    wxQual: /android|iphone|ipad/i.test(userAgent) ? 'mid' : 'high',
    wxSway: true,
    binds: { ...DEFAULT_BINDS },
  };
}

/** The record as stored text leaves it: every field that can't be used keeps its default. */
export function readSettings(text: string | null, userAgent = ''): Settings {
  const settings = defaultSettings(userAgent);
  const stored = parseRecord(text);
  for (const [name, usual] of Object.entries(settings)) {
    const value = stored[name];
    if (typeof usual === 'boolean' && typeof value === 'boolean') Object.assign(settings, { [name]: value });
  }
  const { wxQual, volume, sprayDist, fov, binds } = stored;
  if (wxQual === 'low' || wxQual === 'mid' || wxQual === 'high') settings.wxQual = wxQual;
  if (typeof volume === 'number' && volume >= 0 && volume <= 1) settings.volume = volume;
  if (isNumber(sprayDist)) settings.sprayDist = clamp(sprayDist, 0, SPRAY_DIST_MAX);
  if (isNumber(fov)) settings.fov = clamp(Math.floor(fov + 0.5), FOV_MIN, FOV_MAX);
  if (isRecord(binds)) settings.binds = readBinds(binds);
  return settings;
}

export function loadSettings(): Settings {
  let text: string | null = null;
  try {
    text = localStorage.getItem(STORAGE_KEY);
  } catch {
    // no storage: the defaults serve
  }
  return readSettings(text, navigator.userAgent);
}

export function saveSettings(settings: Settings): void {
  try {
    localStorage.setItem(STORAGE_KEY, JSON.stringify(settings));
  } catch {
    // the settings then last until the page is closed
  }
}

function parseRecord(text: string | null): Record<string, unknown> {
  try {
    const value: unknown = JSON.parse(text ?? '{}');
    return isRecord(value) ? value : {};
  } catch {
    return {};
  }
}
