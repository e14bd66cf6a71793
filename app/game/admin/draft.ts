import { letGo } from '../ui/keys';

/** Unsaved work of an editor that must outlive the page: after a lost connection the game starts anew. */
export interface DraftEnv {
  /** Name in the session's storage. */
  key: string;
  online(): boolean;
  /** What is unsaved now; nothing: the page may go. */
  unsaved(): unknown;
}

/** Asks before the page goes with unsaved work, and keeps the work where the connection was lost. */
export function guardWork({ key, online, unsaved }: DraftEnv): void {
  addEventListener('beforeunload', (event) => {
    // What is being written counts.
    letGo();
    const work = unsaved();
    if (!work) return;
    if (online()) event.preventDefault();
    else sessionStorage.setItem(key, JSON.stringify(work));
  });
}

export function hasDraft(key: string): boolean {
  return sessionStorage.getItem(key) !== null;
}

/** The kept work, once. */
export function takeDraft(key: string): unknown {
  const text = sessionStorage.getItem(key);
  sessionStorage.removeItem(key);
  return text === null ? undefined : JSON.parse(text);
}
