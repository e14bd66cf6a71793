import { isMac, letterOf } from '../ui/keys';

/** Letters with which one edits text; with Ctrl every other one is the browser's own. */
const EDITING = new Set(['a', 'c', 'v', 'x', 'y', 'z']);
/** They turn the pages of the browser, or end it. */
const LEAVING = new Set(['PageUp', 'PageDown', 'F4']);
/** With Shift they open the window in which the browser deletes its data. */
const DELETING = new Set(['Backspace', 'Delete']);
const BACK_AND_FORTH = new Set(['ArrowLeft', 'ArrowRight', 'Home']);

/**
 * Whether a key that is pressed with a modifier in a text field would lead out of the game: closing the window,
 * printing, searching the page. Everything else belongs to the text.
 */
export function leadsAway(event: KeyboardEvent): boolean {
  const { key, shiftKey } = event;
  // There Alt writes characters and steps from word to word.
  if (event.altKey)
    return !isMac() && !event.ctrlKey && (BACK_AND_FORTH.has(key) || /^[a-z]$/.test(letterOf(event)));
  if (!(isMac() ? event.metaKey : event.ctrlKey)) return false;
  const letter = letterOf(event);
  const edits = EDITING.has(letter) && !(shiftKey && (letter === 'a' || letter === 'c'));
  return LEAVING.has(key) || (shiftKey && DELETING.has(key)) || (letter !== '' && !edits);
}
