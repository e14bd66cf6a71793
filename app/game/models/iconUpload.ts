import { hashStr } from '../hash';
import { isRecord } from '../reading';
import type { Message, Send } from '../wire';

/** Delay of a check after the last cause for one, after a check that sent something, and between tries, ms. */
const SOON = 4000;
const RECHECK = 8000;
const RETRY = 5000;
const TRIES = 24;
/** How long the server's list, and its word on a picture, are waited for, ms. */
const LIST_PATIENCE = 15_000;
const PICTURE_PATIENCE = 8000;
/** Pictures that are drawn between two pauses, and their length, ms. */
const PORTION = 8;
const PAUSE = 30;
const MAX_RECHECKS = 3;
const MAX_LENGTH = 190_000;
const PREFIX = 'data:image/png;base64,';

export interface IconUploadEnv {
  send: Send;
  /** The item's picture as a PNG address; null: it has none. */
  drawItemIcon(code: string): Promise<string | null>;
  /** Every code of the item catalogue. */
  codes(): Iterable<string>;
  /** An administrator is playing, and the connection is open. */
  ready(): boolean;
}

export interface IconUpload {
  /** The server's word is awaited: a refusal may be meant for this. */
  readonly busy: boolean;
  /** Compares the server's pictures with the own ones soon. */
  iconSyncSoon(): void;
  /** An `iconhave`, `iconok` or `err` answer. */
  iconSyncMsg(message: Message): void;
}

/**
 * Item pictures for those who can't draw them: whenever an administrator plays, new and changed ones go to the server,
 * one by one.
 */
export function createIconUpload({ send, drawItemIcon, codes, ready }: IconUploadEnv): IconUpload {
  let state: 'idle' | 'asking' | 'comparing' | 'sending' = 'idle';
  let queue: { code: string; hash: string; data: string }[] = [];
  let starting: ReturnType<typeof setTimeout> | undefined;
  let waiting: ReturnType<typeof setTimeout> | undefined;
  let stored = 0;
  let again = false;
  let rechecks = 0;

  function soon(tries = 0) {
    clearTimeout(starting);
    starting = setTimeout(() => start(tries), tries > 0 ? RETRY : rechecks > 0 ? RECHECK : SOON);
  }

  function start(tries: number) {
    if (state !== 'idle') again = true;
    else if (!ready() || [...codes()].length === 0) {
      if (tries < TRIES) soon(tries + 1);
    } else if (send({ t: 'tf', a: 'iconhave' })) {
      state = 'asking';
      stored = 0;
      console.info('[icons] Abgleich mit dem Server startet');
      waiting = setTimeout(() => {
        state = 'idle';
        console.warn('[icons] keine Antwort vom Server (ist sein Tagfeed-Modul aktuell?)');
      }, LIST_PATIENCE);
    }
  }

  /** Draws all pictures, a few at a time, so that the game goes on. */
  async function compare(known: Record<string, unknown>) {
    const all = [...codes()].filter((code) => /^[A-Za-z0-9_.-]{1,40}$/.test(code));
    for (const [place, code] of all.entries()) {
      if (place > 0 && place % PORTION === 0) await new Promise((resolve) => setTimeout(resolve, PAUSE));
      const picture = await drawItemIcon(code).catch(() => null);
      if (!picture?.startsWith(PREFIX) || picture.length >= MAX_LENGTH) continue;
      const hash = hashStr(picture);
      if (known[code] !== hash) queue.push({ code, hash, data: picture.slice(PREFIX.length) });
    }
    console.info(`[icons] ${queue.length} von ${all.length} Icons werden hochgeladen`);
    state = 'sending';
    next();
  }

  function next() {
    clearTimeout(waiting);
    const entry = queue.shift();
    if (entry && send({ t: 'tf', a: 'iconput', ...entry })) {
      waiting = setTimeout(next, PICTURE_PATIENCE);
      return;
    }
    queue = [];
    state = 'idle';
    console.info(`[icons] fertig, ${stored} hochgeladen`);
    // Logos load when a picture is first drawn: what was sent without one is sent again.
    const looksAgain = stored > 0 && rechecks < MAX_RECHECKS;
    if (stored === 0) rechecks = 0;
    else if (looksAgain) rechecks++;
    if (looksAgain || again) soon();
    again = false;
  }

  return {
    get busy() {
      return state === 'asking' || state === 'sending';
    },
    iconSyncSoon: () => soon(),
    iconSyncMsg({ a, list, msg }) {
      if (a === 'iconhave' && state === 'asking') {
        clearTimeout(waiting);
        state = 'comparing';
        void compare(isRecord(list) ? list : {});
      } else if (a === 'err') {
        console.warn('[icons] Server:', msg);
        if (state === 'sending') next();
        else {
          clearTimeout(waiting);
          state = 'idle';
        }
      } else if (a === 'iconok' && state === 'sending') {
        stored++;
        next();
      }
    },
  };
}
