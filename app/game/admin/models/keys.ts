/*
 * Turns key presses into editing actions while the editor is open. A handler on the window passes
 * each press to one function, which reports whether it used the key; only then is the browser's
 * own action stopped.
 */
import { hearKeys } from '../../ui/keyOrder';
import { letterOf } from '../../ui/keys';
import { copyParts, pasteParts, removeChosen, selectAll } from './actions';
import type { Desk } from './desk';

export interface EditorKeysEnv {
  desk: Desk;
  isOpen(): boolean;
  root: HTMLElement;
  /** False: there was nothing to clear. */
  clearSearch(): boolean;
}

/** A slider or a tick in focus takes no letters. */
function isWriting(target: EventTarget | null): boolean {
  // Inputs of other types, such as text and number, keep their keys.
  if (target instanceof HTMLInputElement) return !['range', 'checkbox'].includes(target.type);
  return target instanceof HTMLSelectElement || target instanceof HTMLTextAreaElement;
}

/** The editing keys; with Ctrl the letter counts, wherever the keyboard has it. */
export function createEditorKeys({ desk, isOpen, root, clearSearch }: EditorKeysEnv): void {
  const { work } = desk;
  const withControl: Record<string, (event: KeyboardEvent) => void> = {
    z: (event) => (event.shiftKey ? work.redo() : work.undo()),
    y: () => work.redo(),
    c: () => copyParts(desk),
    v: () => pasteParts(desk),
    a: () => selectAll(desk),
  };

  function run(event: KeyboardEvent): boolean {
    const { code, target } = event;
    const search = root.querySelector<HTMLInputElement>('[data-search]');
    // Escape counts only in the search field and only if there was something to clear; otherwise
    // it is left to others.
    if (code === 'Escape') return target === search && clearSearch();
    const control = event.ctrlKey || event.metaKey;
    const letter = letterOf(event);
    // Comes before the writing check, so the search can be reached from within a field too.
    if (control && letter === 'f') {
      search?.focus();
      search?.select();
      return search !== null;
    }
    // From here on, copy, paste, undo and deleting belong to the field in focus.
    if (isWriting(target)) return false;
    if (code === 'Delete' || code === 'Backspace') {
      removeChosen(desk);
      return true;
    }
    // Only the table's own keys count, not names inherited from Object.
    const action = control && Object.hasOwn(withControl, letter) ? withControl[letter] : undefined;
    action?.(event);
    return action !== undefined;
  }

  hearKeys('window', (event) => {
    if (event.type !== 'keydown' || !isOpen() || !run(event)) return false;
    event.preventDefault();
    return true;
  });
}
