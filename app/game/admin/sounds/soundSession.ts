import { completeDef, type SoundDef, type SoundEntries, type SoundEntry } from '../../audio/catalog';
import type { SoundManager } from '../../audio/SoundManager';
import { readSounds } from '../../audio/serverSounds';
import { isRecord } from '../../reading';
import type { Message, Send } from '../../wire';
import { uiAlert, uiConfirm, uiPrompt } from '../dialog';
import { slug } from './soundFields';

/** How long the answer to a save is waited for, ms. */
const PATIENCE = 15_000;

interface SoundSessionEnv {
  Sound: Pick<SoundManager, 'getDef' | 'setDef' | 'deleteDef' | 'applyOverrides'>;
  /** The built-in catalog as written. */
  builtin: SoundEntries;
  send: Send;
  getServerSounds(): SoundEntries;
  redraw(): void;
  /** `ms` 0: stays until the next text; an empty one only ends the last. */
  note(text: string, ok: boolean, ms?: number): void;
  /** Another entry is open, or none. */
  onOpened(id: string | null): void;
}

interface Request {
  id: string;
  /** The change counter when it was sent. */
  changes: number;
}

/** The open entry, and what the panel and the server tell each other about it. */
export interface SoundSession {
  /** Null: no entry is open. */
  readonly id: string | null;
  readonly def: SoundDef;
  /** There are changes that the server does not have. */
  readonly dirty: boolean;
  /** A request is on its way. */
  readonly busy: boolean;
  ids(): string[];
  /** The server has an entry of its own for it. */
  isStored(id: string): boolean;
  /** Made here and not saved yet. */
  isNew(id: string): boolean;
  /** The panel opens. */
  begin(): void;
  /** It closes: the game has again what the server has. */
  end(): void;
  select(id: string): Promise<void>;
  create(): Promise<void>;
  /** Takes over a change and makes it audible, on this client only. */
  change(next: Partial<SoundDef>): void;
  save(): void;
  reset(): Promise<void>;
  /** What is unsaved, to go on with after a lost connection. */
  unsaved(): unknown;
  /** Goes on with it. */
  resume(work: unknown): void;
  /** An `snd` message. */
  hear(message: Message): void;
  /** The manager has new stored entries. */
  onSoundsChanged(): void;
}

export function createSoundSession(env: SoundSessionEnv): SoundSession {
  const { Sound, builtin, redraw, note } = env;
  let over: SoundEntries = new Map();
  let cur: string | null = null;
  let def: SoundDef = completeDef({});
  /** Counts the changes; those up to `clean` are the server's as well. */
  let changes = 0;
  let clean = 0;
  /** The open entry as the server had it when the work on it began. */
  let start = '';
  let localNew: string | null = null;
  let request: Request | null = null;
  let overdue: ReturnType<typeof setTimeout> | undefined;
  /** What was saved here, by id: the game hears of it as of anybody's work, and perhaps late. */
  const own = new Set<string>();

  const isDirty = () => changes !== clean;
  const textOf = (entry: SoundEntry | undefined) => (entry ? JSON.stringify(completeDef(entry)) : '');
  const storedText = () => textOf(env.getServerSounds().get(cur ?? ''));

  function ids(): string[] {
    const all = new Set([...builtin.keys(), ...over.keys(), ...(localNew === null ? [] : [localNew])]);
    return [...all].sort();
  }

  /** Takes the open entry as the manager has it. */
  function load(): void {
    def = structuredClone((cur !== null && Sound.getDef(cur)) || completeDef({}));
    clean = ++changes;
    start = storedText();
    redraw();
  }

  function open(id: string | null): void {
    cur = id;
    note('', true);
    load();
    env.onOpened(id);
  }

  function change(next: Partial<SoundDef>): void {
    if (cur === null) return;
    def = { ...def, ...next };
    changes++;
    Sound.setDef(cur, structuredClone(def));
    redraw();
  }

  /** Gives the game back what the server has. */
  function revert(): void {
    if (localNew !== null) Sound.deleteDef(localNew);
    localNew = null;
    Sound.applyOverrides(env.getServerSounds());
    clean = changes;
  }

  async function mayLeave(): Promise<boolean> {
    if (!isDirty()) return true;
    const text = `Ungespeicherte Änderungen an „${cur}“ verwerfen?`;
    const discard = { title: 'Änderungen verwerfen', okText: 'Verwerfen', danger: true };
    if (!(await uiConfirm(text, discard))) return false;
    revert();
    return true;
  }

  /** Tells what others have made of the entry meanwhile. */
  function compare(): void {
    const now = storedText();
    if (cur === null || now === start) return;
    start = now;
    const isEdited = isDirty();
    if (isEdited && now === textOf(def)) {
      // The answer to a save may have been lost.
      clean = changes;
      localNew = null;
      note(`„${cur}“ ist gespeichert.`, true);
      return;
    }
    if (own.has(cur + now)) return;
    if (isEdited && !now && !builtin.has(cur)) {
      localNew = cur;
      note(`„${cur}“ wurde inzwischen gelöscht. „Speichern“ legt ihn neu an.`, false, 0);
      return;
    }
    const then = isEdited ? '„Speichern“ ersetzt diesen Stand.' : 'Du siehst den neuen Stand.';
    note(`„${cur}“ wurde inzwischen anderswo gespeichert. ${then}`, false, isEdited ? 0 : undefined);
  }

  function ask(message: Record<string, unknown>, id: string): void {
    if (!env.send({ t: 'snd', ...message })) {
      note('Keine Verbindung zum Server', false);
      return;
    }
    request = { id, changes };
    overdue = setTimeout(() => {
      settle();
      note('Keine Antwort vom Server. Bitte noch einmal versuchen.', false);
    }, PATIENCE);
    redraw();
  }

  function settle(): void {
    clearTimeout(overdue);
    request = null;
  }

  /** Only the entry that was saved is told of it, and only what was sent counts as saved. */
  function onSaved({ id, reset }: Message): void {
    // An answer may be so late that another one is awaited by now.
    const asked = request?.id === id ? request : null;
    if (asked) settle();
    over = env.getServerSounds();
    if (id === cur) start = storedText();
    if (id === localNew) localNew = null;
    if (cur !== null && id === cur) {
      if (reset) {
        // What was changed here since the last save is gone as well.
        revert();
        if (Sound.getDef(cur)) load();
        else open(null);
      } else if (asked) clean = Math.max(clean, asked.changes);
    }
    note(
      reset ? 'Zurückgesetzt. Gilt sofort für alle Spieler.' : 'Gespeichert. Gilt sofort für alle Spieler.',
      true,
    );
    redraw();
  }

  return {
    get id() {
      return cur;
    },
    get def() {
      return def;
    },
    get dirty() {
      return isDirty();
    },
    get busy() {
      return request !== null;
    },
    ids,
    isStored: (id) => over.has(id),
    isNew: (id) => id === localNew,
    begin() {
      over = env.getServerSounds();
      env.send({ t: 'snd', a: 'get' });
    },
    end() {
      if (isDirty()) revert();
      open(null);
    },
    async select(id) {
      if (id !== cur && (await mayLeave())) open(id);
    },
    async create() {
      const typed = await uiPrompt(
        'Name des neuen Sounds (a-z, 0-9, _). Im Spiel wird er über diesen Namen abgespielt.',
        'neuer_sound',
        { title: 'Neuer Sound', okText: 'Anlegen' },
      );
      if (typed === null) return;
      const id = slug(typed);
      if (!id) return void uiAlert('Bitte einen Namen eingeben.');
      if (ids().includes(id)) return void uiAlert('Den Namen gibt es schon.');
      if (!(await mayLeave())) return;
      localNew = id;
      Sound.setDef(id, { file: `sounds/${id}.ogg` });
      open(id);
      // It is unsaved from the start.
      changes++;
    },
    change,
    save() {
      if (cur === null || request) return;
      own.add(cur + textOf(def));
      ask({ a: 'save', id: cur, def }, cur);
    },
    async reset() {
      const id = cur;
      if (id === null || request) return;
      if (id === localNew && !over.has(id)) {
        revert();
        open(null);
        return;
      }
      const [text, title, okText] = builtin.has(id)
        ? [`„${id}“ auf den eingebauten Standard zurücksetzen?`, 'Auf Standard', 'Zurücksetzen']
        : [`„${id}“ endgültig löschen?`, 'Sound löschen', 'Löschen'];
      if (!(await uiConfirm(text, { title, okText, danger: true })) || request) return;
      own.add(id);
      ask({ a: 'reset', id }, id);
    },
    unsaved: () => isDirty() && { id: cur, def, start },
    resume(work) {
      if (!isRecord(work) || typeof work.id !== 'string' || !isRecord(work.def)) return;
      if (!builtin.has(work.id) && !over.has(work.id)) localNew = work.id;
      open(work.id);
      change(work.def as Partial<SoundDef>);
      if (typeof work.start === 'string') start = work.start;
      compare();
    },
    hear(message) {
      if (message.a === 'data') {
        over = readSounds(message.sounds);
        redraw();
      } else if (message.a === 'saved') onSaved(message);
      else if (message.a === 'error') {
        settle();
        note(typeof message.msg === 'string' && message.msg ? message.msg : 'Fehler', false);
      }
    },
    onSoundsChanged() {
      over = env.getServerSounds();
      if (request?.id !== cur) compare();
      if (cur !== null && isDirty()) Sound.setDef(cur, structuredClone(def));
      else if (cur !== null && !Sound.getDef(cur)) open(null);
      else load();
    },
  };
}
