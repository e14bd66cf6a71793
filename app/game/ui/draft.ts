import { letGo } from './keys';

/** Unsaved work that must outlive the page: after a lost connection the game starts anew. */
export interface DraftEnv {
  /** Name in the session's storage; another player may log in next in this window. */
  key(): string;
  /** Without it nobody is asked: the page may go at any time, and the work is kept. */
  online?(): boolean;
  /** What is unsaved now; nothing: the page may go. */
  unsaved(): unknown;
}

/** Asks before the page goes with unsaved work, and keeps the work where the connection was lost. */
export function guardWork(env: DraftEnv): void {
  addEventListener('beforeunload', (event) => {
    // What is being written counts.
    letGo();
    const work = env.unsaved();
    if (!work) return;
    if (env.online?.()) event.preventDefault();
    else sessionStorage.setItem(env.key(), JSON.stringify(work));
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
