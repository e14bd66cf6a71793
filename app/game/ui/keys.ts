/** The actions a player can bind to a key, in the order of the settings window. */
export const ACTIONS = [
  'up',
  'down',
  'left',
  'right',
  'sprint',
  'jump',
  'crouch',
  'reload',
  'lootAll',
  'vehicle',
  'light',
  'nvg',
  'rope',
  'quick',
  'zoomIn',
  'zoomOut',
] as const;

export type Action = (typeof ACTIONS)[number];

/** They keep their place in the stored record, but do nothing and have no row in the settings. */
const RETIRED: readonly Action[] = ['reload', 'nvg', 'quick'];

/** The actions whose keys the player sees and uses: no other takes a key from him. */
export const USED_ACTIONS = ACTIONS.filter((action) => !RETIRED.includes(action));

/** Acts on what stands within reach, and closes the window it has opened. */
export const REACH_KEY = 'KeyF';

export interface ActionKeyOptions {
  /** Key repeats count as well. */
  repeats?: boolean;
  /** Also while a window of this kind is open: the handler then tells for itself. */
  inWindows?: boolean;
  /** A fixed key also while an action has it: the handler then tells for itself. */
  evenBound?: boolean;
}

/** Keys of features. The common rules (playing, not typing, no modifier, no open window) are applied before a handler runs. */
export interface ActionKeys {
  onAction(action: Action, handler: (event: KeyboardEvent) => void, options?: ActionKeyOptions): void;
  /** A fixed key by its physical code; silent while the same code is bound to an action. */
  onKey(
    code: string | (() => string),
    handler: (event: KeyboardEvent) => void,
    options?: ActionKeyOptions,
  ): void;
  /** The text shown for an action's key. */
  label(action: Action): string;
  /** The text shown for a fixed key. */
  codeLabel(code: string): string;
  /** Whether an action has the key: fixed keys are silent then. */
  isBound(code: string): boolean;
  inventoryKey(): NamedKey;
  /** Takes the phone out. */
  phoneKey(): NamedKey;
}

export interface NamedKey {
  code: string;
  label: string;
}

const MODIFIERS = { Alt: 'altKey', Control: 'ctrlKey', Meta: 'metaKey', Shift: 'shiftKey' } as const;

type Modifier = keyof typeof MODIFIERS;

export const isModifier = (code: string) => /^(Alt|Control|Meta|Shift)/.test(code);

/** Whether one of these modifiers is held beside the pressed key, which may be one itself. */
export function isHeldBeside(
  event: Pick<KeyboardEvent, 'code' | (typeof MODIFIERS)[Modifier]>,
  ...modifiers: Modifier[]
): boolean {
  return modifiers.some((modifier) => event[MODIFIERS[modifier]] && !event.code.startsWith(modifier));
}

/** What a shortcut takes the key for: its letter, or on keyboards of other scripts the one of its place. */
export function letterOf({ key, code }: Pick<KeyboardEvent, 'key' | 'code'>): string {
  if (/^[!-~]$/.test(key)) return key.toLowerCase();
  return /^(?:Key|Digit)(.)$/.exec(code)?.[1].toLowerCase() ?? '';
}

export const isMac = () => /Mac OS/.test(navigator.userAgent);

/** Whether the player is writing into a field of the page. */
export function isTyping(event: Event): boolean {
  const target = event.target;
  if (!(target instanceof HTMLElement)) return false;
  if (target instanceof HTMLInputElement)
    return !['button', 'checkbox', 'radio', 'range'].includes(target.type);
  return (
    target instanceof HTMLTextAreaElement || target instanceof HTMLSelectElement || target.isContentEditable
  );
}

/** Takes the focus from whatever control has it: the keys are for the window again. */
export function letGo(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}

/** The next control within an element gets the focus, or the one before; the first and the last are neighbours. */
export function moveFocus(within: Element, by: 1 | -1): void {
  const stops = [...within.querySelectorAll<HTMLElement>('input, textarea, button:enabled')];
  // Without a focus the way back begins at the first, too.
  const at = Math.max(stops.indexOf(document.activeElement as HTMLElement), by < 0 ? 0 : -1);
  stops.at((at + by) % stops.length)?.focus();
}
