import { isNumber, isRecord } from '../reading';
import { clamp } from '../sim/math';
import { ACTIONS, type Action, USED_ACTIONS } from '../ui/keys';

export type WeatherDetail = 'low' | 'mid' | 'high';
export type KeyBindings = Record<Action, string>;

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

const DEFAULT_BINDS: KeyBindings = {
  up: 'KeyW',
  down: 'KeyS',
  left: 'KeyA',
  right: 'KeyD',
  sprint: 'ShiftLeft',
  jump: 'Space',
  crouch: 'ControlLeft',
  reload: 'KeyR',
  lootAll: 'KeyX',
  vehicle: 'KeyV',
  light: 'KeyL',
  nvg: 'KeyH',
  rope: 'KeyQ',
  quick: 'KeyU',
  zoomIn: 'Numpad8',
  zoomOut: 'Numpad2',
};

const SWITCHES = [
  'showFps',
  'showPing',
  'hiRes',
  'wxSway',
  'smoothMove',
  'crouchToggle',
  'hideHud',
  'showMinimap',
  'showKeyHints',
  'sprayArm',
] as const;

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
  for (const name of SWITCHES) {
    const value = stored[name];
    if (typeof value === 'boolean') settings[name] = value;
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

/** Binds an action to a key; the action that had the key takes over the old one. */
export function rebind(binds: KeyBindings, action: Action, code: string): void {
  const other = ACTIONS.find((name) => name !== action && binds[name] === code);
  if (other) binds[other] = binds[action];
  binds[action] = code;
}

/** The action that has a physical key; none: its fixed meaning holds. */
function takerOf(binds: Readonly<KeyBindings>, code: string): Action | undefined {
  return USED_ACTIONS.find((action) => binds[action] === code);
}

export function isBound(binds: Readonly<KeyBindings>, code: string): boolean {
  return takerOf(binds, code) !== undefined;
}

/** A fixed key that can't be missed: while an action has it, the key that was left free for that action serves. */
export function movedKey(binds: Readonly<KeyBindings>, home: string): string {
  let code = home;
  for (let taker = takerOf(binds, code); taker; taker = takerOf(binds, code)) code = DEFAULT_BINDS[taker];
  return code;
}

export const INVENTORY_KEY = 'KeyE';
export const PHONE_KEY = 'ArrowUp';

export const inventoryKey = (binds: Readonly<KeyBindings>) => movedKey(binds, INVENTORY_KEY);
export const phoneKey = (binds: Readonly<KeyBindings>) => movedKey(binds, PHONE_KEY);

const SPECIAL_KEYS = new Map([
  ['ArrowUp', '↑'],
  ['ArrowDown', '↓'],
  ['ArrowLeft', '←'],
  ['ArrowRight', '→'],
  ['Space', 'Space'],
  ['ShiftLeft', 'Left Shift'],
  ['ShiftRight', 'Right Shift'],
  ['ControlLeft', 'Left Ctrl'],
  ['ControlRight', 'Right Ctrl'],
  ['AltLeft', 'Left Alt'],
  ['AltRight', 'Right Alt'],
  ['Mouse1', 'Middle click'],
  ['Mouse3', 'Mouse button 4 (back)'],
  ['Mouse4', 'Mouse button 5 (forward)'],
  ['Tab', 'Tab'],
  ['Enter', 'Enter'],
  ['Backspace', 'Backspace'],
  ['CapsLock', 'Caps Lock'],
]);

/** The text shown for a key; `layout` has the characters printed on the player's keyboard. */
export function keyLabel(code: string, layout?: ReadonlyMap<string, string>): string {
  const printed = layout?.get(code);
  // There is no capital ß.
  if (printed) return printed.length === 1 && printed !== 'ß' ? printed.toUpperCase() : printed;
  const plain = /^(?:Key([A-Z])|Digit(\d)|Numpad(\d))$/.exec(code);
  if (plain) return plain[1] ?? plain[2] ?? `Num ${plain[3]}`;
  return SPECIAL_KEYS.get(code) ?? code;
}

function readBinds(stored: Record<string, unknown>): KeyBindings {
  const binds = { ...DEFAULT_BINDS };
  for (const action of ACTIONS) {
    const code = stored[action];
    if (typeof code === 'string' && code && code !== 'Escape') binds[action] = code;
  }
  // Before there was a rope, the quick slot had its key.
  if (typeof stored.rope !== 'string' && binds.quick === binds.rope) binds.quick = 'KeyU';
  const allDiffer = new Set(Object.values(binds)).size === ACTIONS.length;
  return allDiffer ? binds : { ...DEFAULT_BINDS };
}

function parseRecord(text: string | null): Record<string, unknown> {
  try {
    const value: unknown = JSON.parse(text ?? '{}');
    return isRecord(value) ? value : {};
  } catch {
    return {};
  }
}
