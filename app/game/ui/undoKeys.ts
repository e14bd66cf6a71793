import { hearKeys } from './keyOrder';
import { isTyping, letterOf } from './keys';

export interface UndoEnv {
  /** The window is open and takes back. */
  listens(): boolean;
  undo(): void;
  redo(): void;
}

/**
 * Ctrl+Z, and Ctrl+Y or Ctrl+Shift+Z, wherever the player's keyboard has these letters: on a French one Z lies on the
 * place of the key that walks forward.
 */
export function listenToUndo(env: UndoEnv): void {
  hearKeys('undo', (event) => {
    const { type, ctrlKey, metaKey, altKey, shiftKey, target } = event;
    if (type !== 'keydown' || !(ctrlKey || metaKey) || altKey || !env.listens()) return false;
    // A list of choices keeps the focus, but has nothing written to take back.
    if (isTyping(event) && !(target instanceof HTMLSelectElement)) return false;
    const letter = letterOf(event);
    if (letter !== 'z' && letter !== 'y') return false;
    event.preventDefault();
    if (letter === 'z' && !shiftKey) env.undo();
    else env.redo();
    return true;
  });
}
