import { hearKeys } from '../ui/keyOrder';
import { type ActionKeys, isModifier, isTyping } from '../ui/keys';
import type { KeyHint } from '../ui/stage';

/** Goes to the next cap. */
export const CAP_KEY = 'KeyC';
const DROP_KEY = 'KeyG';

export interface InventoryKeysEnv {
  /** The key that closes the window besides Escape. */
  hotkey(): string;
  /** The window is open and no question box has the keys. */
  listens(): boolean;
  /** What Escape and the hotkey do. */
  back(): void;
  nextCap(): void;
  /** Puts the can under the pointer, or else the selected one, on a place of the rack; false: there is none. */
  toRack(place: number): boolean;
  /** These answer false when there is nothing for them to do. */
  drop(): boolean;
  remove(): boolean;
}

export type NamedKeys = Pick<ActionKeys, 'inventoryKey' | 'codeLabel' | 'isBound'>;

/** The window's keys but those that an action has: the player may walk with them. */
export function keyHints({ inventoryKey, codeLabel, isBound }: NamedKeys): readonly KeyHint[] {
  const own = (code: string, does: string): KeyHint[] => (isBound(code) ? [] : [[[codeLabel(code)], does]]);
  return [
    [[inventoryKey().label, 'Esc'], 'Close'],
    [['Drag'], 'Move'],
    ...own(CAP_KEY, 'Caps'),
    [['Shift', '+', 'Click'], 'Quick equip'],
    [['Right-click'], 'Menu'],
    [['1–0'], 'To rack'],
    ...own(DROP_KEY, 'Drop'),
    [['Del'], 'Delete'],
  ];
}

/** The window's keys. It sees them before the game does; what it does not take passes on, as do all releases. */
export function listenToKeys(env: InventoryKeysEnv): void {
  const takes = (code: string): boolean => {
    const digit = /^Digit(\d)$/.exec(code)?.[1];
    if (digit) return env.toRack((Number(digit) + 9) % 10);
    // A modifier may begin a click with Shift: let go alone, it closes the window like every other.
    if (code === 'Escape' || (code === env.hotkey() && !isModifier(code))) {
      env.back();
      return true;
    }
    switch (code) {
      case 'KeyR':
        return true;
      case CAP_KEY:
        env.nextCap();
        return true;
      case DROP_KEY:
        return env.drop();
      case 'Delete':
      case 'Backspace':
        return env.remove();
      default:
        return false;
    }
  };

  hearKeys('window', (event) => {
    if (event.type !== 'keydown' || !env.listens()) return false;
    const typing = isTyping(event);
    if (typing && event.code === 'Escape') (event.target as HTMLElement).blur();
    else if (typing || event.repeat || !takes(event.code)) return false;
    event.preventDefault();
    return true;
  });
}
