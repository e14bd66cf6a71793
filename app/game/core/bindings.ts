import type { Action, NamedKey } from '../ui/keys';
import { inventoryKey, keyLabel, phoneKey, rebind, type Settings, saveSettings } from './settings';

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

export function createBindings(settings: Settings): Bindings {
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
        saveSettings(settings);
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
