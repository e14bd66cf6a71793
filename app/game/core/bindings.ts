import { ACTIONS, type Action, type NamedKey, USED_ACTIONS } from '../ui/keys';

/** The key of each action, by its physical code. */
export type KeyBindings = Record<Action, string>;

export const DEFAULT_BINDS: KeyBindings = {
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

/** The player's keys: their labels, and the short time in which the next key is taken for an action. */
export interface Bindings {
  /** The action that waits for its new key; the game then ignores all keys. */
  readonly capturing: Action | null;
  start(action: Action): void;
  handleCapture(code: string): void;
  endCapture(): void;
  /** The text on an action's key, by the player's own keyboard. */
  label(action: Action): string;
  codeLabel(code: string): string;
  inventoryKey(): NamedKey;
  phoneKey(): NamedKey;
  /** Called when a key, a label or the waiting action has changed. */
  onChange(listener: () => void): void;
}

/** The settings have other keys after a reset; `save` is called after each change of one. */
export function createBindings(settings: Readonly<{ binds: KeyBindings }>, save: () => void): Bindings {
  let capturing: Action | null = null;
  let layout: ReadonlyMap<string, string> | undefined;
  const listeners: (() => void)[] = [];

  const named = (code: string): NamedKey => ({ code, label: keyLabel(code, layout) });

  const tellAll = () => {
    for (const listener of listeners) listener();
  };

  function wait(action: Action | null) {
    capturing = action;
    tellAll();
  }

  keyboardLayout().then((map) => {
    layout = map;
    tellAll();
  });

  return {
    get capturing() {
      return capturing;
    },
    start: wait,
    endCapture: () => wait(null),
    handleCapture(code) {
      // A key without a name can't be told from others like it.
      if (!code) return;
      if (capturing && code !== 'Escape') {
        rebind(settings.binds, capturing, code);
        save();
      }
      wait(null);
    },
    label: (action) => keyLabel(settings.binds[action], layout),
    codeLabel: (code) => keyLabel(code, layout),
    inventoryKey: () => named(inventoryKey(settings.binds)),
    phoneKey: () => named(phoneKey(settings.binds)),
    onChange: (listener) => listeners.push(listener),
  };
}

interface KeyboardWithLayout {
  getLayoutMap?(): Promise<ReadonlyMap<string, string>>;
}

async function keyboardLayout(): Promise<ReadonlyMap<string, string> | undefined> {
  const { keyboard } = navigator as { keyboard?: KeyboardWithLayout };
  return keyboard?.getLayoutMap?.().catch(() => undefined);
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

/** Stored keys; those that can't be used have their default. */
export function readBinds(stored: Record<string, unknown>): KeyBindings {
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
