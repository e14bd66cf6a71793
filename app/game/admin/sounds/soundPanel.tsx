import { completeDef, type SoundDef, type SoundEntries, soundFiles } from '../../audio/catalog';
import type { PlayOptions, SoundManager } from '../../audio/SoundManager';
import { readSounds } from '../../audio/serverSounds';
import type { SoundHandle } from '../../audio/voices';
import { uiAlert, uiConfirm, uiPrompt } from '../../dialog';
import { isRecord } from '../../reading';
import { Button } from '../../ui/controls';
import { createNotice } from '../../ui/notice';
import { mountView } from '../../ui/view';
import type { Message, Send } from '../../wire';
import { guardWork } from '../draft';
import { PanelFrame } from '../panelFrame';
import { CHAINED, slug } from './soundFields';
import { SoundForm } from './soundForm';
import { SoundList } from './soundList';

/** How long a notice stays, ms. */
const NOTICE_MS = 5000;
/** Loads are looked at this often, ms. */
const LOOK_MS = 700;
/** How long the answer to a save is waited for, ms. */
const PATIENCE = 15_000;

export interface SoundPanelEnv {
  Sound: SoundManager;
  /** The built-in catalog as written. */
  builtin: SoundEntries;
  send: Send;
  online(): boolean;
  /** Name of the storage for work that a lost connection cuts off. */
  draft: string;
  getServerSounds(): SoundEntries;
  /** Asks the host to close the panel; it asks about unsaved work first. */
  requestClose(): void;
}

/** What the form's pieces share of the panel. */
export interface SoundWork {
  readonly Sound: SoundManager;
  readonly id: string;
  readonly def: SoundDef;
  /** Seconds of a decoded file; null: it failed; undefined: it is loading. */
  durationOf(file: string): number | null | undefined;
  /** Takes over a change and makes it audible, on this client only. */
  change(next: Partial<SoundDef>): void;
  redraw(): void;
  note(text: string, ok: boolean): void;
  /** Answers once every file of a sound is decoded or has failed. */
  prime(id: string): Promise<void>;
  testPlay(id: string, options?: PlayOptions): Promise<void>;
  /** Plays the open sound behind another one, as the game does. */
  testBehind(before: string): Promise<void>;
  stopTest(): void;
  /** The test that sounds now. */
  readonly playing: Test | null;
}

export interface Test {
  handle: SoundHandle;
  /** ms */
  startedAt: number;
}

interface Request {
  id: string;
  /** The change counter when it was sent. */
  changes: number;
}

/** Where administrators hear and tune every sound. What they save is heard by everybody at once. */
export function createSoundEditor(env: SoundPanelEnv) {
  const { Sound, builtin } = env;
  const view = mountView('sndRoot', 'over');
  const notice = createNotice(redraw);
  let over: SoundEntries = new Map();
  let cur: string | null = null;
  let def: SoundDef = completeDef({});
  /** Counts the changes; those up to `clean` are the server's as well. */
  let changes = 0;
  let clean = 0;
  /** Made here and not saved yet. */
  let localNew: string | null = null;
  let request: Request | null = null;
  let overdue: ReturnType<typeof setTimeout> | undefined;
  let looking: ReturnType<typeof setInterval> | undefined;
  let playing: Test | null = null;
  /** Whatever was started for listening: a loop would never end by itself. */
  let heard: SoundHandle[] = [];
  /** Counts tests and stops: a test whose files come later than a stop stays silent. */
  let tests = 0;
  let drawing = false;

  const isDirty = () => changes !== clean;
  const note = (text: string, ok: boolean) => notice.say(text, ok, NOTICE_MS);
  const copyOf = (id: string): SoundDef => structuredClone(Sound.getDef(id) ?? completeDef({}));

  function allIds(): string[] {
    const ids = new Set([...builtin.keys(), ...over.keys(), ...(localNew === null ? [] : [localNew])]);
    return [...ids].sort();
  }

  /** Opens an entry as the manager has it, or none. */
  function take(id: string | null, unsaved = false) {
    cur = id;
    def = id === null ? completeDef({}) : copyOf(id);
    changes++;
    clean = unsaved ? changes - 1 : changes;
  }

  function change(next: Partial<SoundDef>) {
    if (cur === null) return;
    def = { ...def, ...next };
    changes++;
    Sound.setDef(cur, structuredClone(def));
    redraw();
  }

  /** Gives the game back what the server has. */
  function revert() {
    if (localNew !== null) Sound.deleteDef(localNew);
    localNew = null;
    Sound.applyOverrides(env.getServerSounds());
    clean = changes;
  }

  /** Nothing is chosen any more, so nothing may be left to be heard. */
  function leave() {
    stopTest();
    take(null);
  }

  async function mayLeave(): Promise<boolean> {
    if (!isDirty()) return true;
    const text = `Ungespeicherte Änderungen an „${cur}“ verwerfen?`;
    const discard = { title: 'Änderungen verwerfen', okText: 'Verwerfen', danger: true };
    if (!(await uiConfirm(text, discard))) return false;
    revert();
    return true;
  }

  async function select(id: string) {
    if (id === cur || !(await mayLeave())) return;
    stopTest();
    take(id);
    redraw();
    await prime(id);
  }

  async function create() {
    const typed = await uiPrompt(
      'Name des neuen Sounds (a-z, 0-9, _). Im Spiel wird er über diesen Namen abgespielt.',
      'neuer_sound',
      { title: 'Neuer Sound', okText: 'Anlegen' },
    );
    if (typed === null) return;
    const id = slug(typed);
    if (!id) return void uiAlert('Bitte einen Namen eingeben.');
    if (allIds().includes(id)) return void uiAlert('Den Namen gibt es schon.');
    if (!(await mayLeave())) return;
    stopTest();
    Sound.setDef(id, { file: `sounds/${id}.ogg` });
    localNew = id;
    take(id, true);
    redraw();
    await prime(id);
  }

  function save() {
    if (cur === null || request) return;
    ask({ a: 'save', id: cur, def }, cur);
  }

  async function reset() {
    const id = cur;
    if (id === null || request) return;
    if (id === localNew && !over.has(id)) {
      revert();
      leave();
      return;
    }
    const [text, title, okText] = builtin.has(id)
      ? [`„${id}“ auf den eingebauten Standard zurücksetzen?`, 'Auf Standard', 'Zurücksetzen']
      : [`„${id}“ endgültig löschen?`, 'Sound löschen', 'Löschen'];
    if (!(await uiConfirm(text, { title, okText, danger: true })) || request) return;
    ask({ a: 'reset', id }, id);
  }

  function ask(message: Record<string, unknown>, id: string) {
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

  function settle(): Request | null {
    const asked = request;
    clearTimeout(overdue);
    request = null;
    return asked;
  }

  async function prime(id: string) {
    Sound.init();
    const entry = Sound.getDef(id);
    if (!entry) return;
    if (Sound.ctx?.state === 'suspended') await Sound.ctx.resume().catch(() => {});
    await Promise.all(soundFiles(entry).map((file) => Sound._load(file)));
    redraw();
  }

  /** Answers whether the test is still wanted when all files of its sounds have been looked for. */
  async function primeTest(...ids: string[]): Promise<boolean> {
    const test = ++tests;
    for (const id of ids) await prime(id);
    return test === tests;
  }

  async function testPlay(id: string, options: PlayOptions = {}) {
    const isWanted = await primeTest(id);
    const entry = Sound.getDef(id);
    if (!entry || !isWanted) return;
    if (!Sound.ready(id)) {
      const [file = '(keine eingetragen)'] = soundFiles(entry);
      note(`Datei nicht gefunden: ${file}. Liegt sie im Ordner sounds/?`, false);
      return;
    }
    Sound.stopAll(id, 0.03);
    const handle = Sound.play(id, options);
    heard = [...heard.filter(({ ended }) => !ended), handle];
    if (id === cur && options.seek === undefined) follow(handle);
  }

  async function testBehind(before: string) {
    const id = cur;
    if (id === null || !(await primeTest(before, id))) return;
    if (!Sound.ready(before) || !Sound.ready(id)) {
      note(`Dateien von „${before}“ oder „${id}“ nicht gefunden.`, false);
      return;
    }
    stopTest();
    follow(Sound.playAfter(Sound.play(before), id));
  }

  function follow(handle: SoundHandle) {
    playing = handle.ended ? null : { handle, startedAt: performance.now() };
    redraw();
  }

  function stopTest() {
    tests++;
    playing = null;
    for (const id of [cur, CHAINED.get(cur ?? '')]) if (id) Sound.stopAll(id, 0.05);
    for (const handle of heard) handle.stop(0.05);
    heard = [];
    redraw();
  }

  async function reloadFiles() {
    for (const file of soundFiles(def)) await Sound.reload(file);
    note('Dateien neu geladen', true);
  }

  function durationOf(file: string): number | null | undefined {
    const buffer = Sound.buffers.get(file);
    return buffer ? buffer.duration : buffer;
  }

  /** However many changes a frame brings, the panel is drawn once. */
  function redraw() {
    if (drawing || !view.shown) return;
    drawing = true;
    requestAnimationFrame(() => {
      drawing = false;
      if (view.shown) draw();
    });
  }

  function draw() {
    const id = cur;
    const isOwn = id !== null && !builtin.has(id);
    const isNew = id !== null && id === localNew;
    const state = [
      isOwn ? 'Eigener Sound' : 'Eingebauter Sound',
      id !== null && over.has(id) && 'in der Datenbank geändert',
      isNew && 'noch nicht gespeichert',
    ].filter(Boolean);
    const work: SoundWork | null = id === null ? null : { ...shared, id, def, playing };
    view.draw(
      <PanelFrame
        title={id ?? 'Sound-Editor'}
        subtitle={id === null ? 'Alle Sounds des Spiels ansehen, testen und einstellen' : state.join(', ')}
        unsaved={isDirty()}
        notice={notice}
        closeTitle="Schließen (F5)"
        onClose={env.requestClose}
        side={
          <SoundList
            rows={allIds().map((key) => ({ id: key, def: Sound.getDef(key) ?? builtin.get(key) ?? {} }))}
            chosen={id}
            tagOf={(key) =>
              key === localNew ? 'Neu' : over.has(key) ? (builtin.has(key) ? 'Geändert' : 'Eigen') : ''
            }
            durationOf={durationOf}
            redraw={redraw}
            onSelect={select}
            onTest={testPlay}
            onNew={create}
          />
        }
        actions={
          id !== null && (
            <>
              <Button kind="danger" disabled={request !== null || (!isOwn && !over.has(id))} onClick={reset}>
                {isOwn ? 'Löschen' : 'Auf Standard'}
              </Button>
              <Button kind="main" disabled={request !== null || !isDirty()} onClick={save}>
                Speichern
              </Button>
            </>
          )
        }
      >
        <SoundForm key={id} work={work} onReload={reloadFiles} />
      </PanelFrame>,
    );
  }

  const shared = { Sound, durationOf, change, redraw, note, prime, testPlay, testBehind, stopTest };

  /** Only the entry that was saved is told of it, and only what was sent counts as saved. */
  function onSaved({ id, reset: wasReset }: Message) {
    const asked = settle();
    const chosen = cur;
    if (id === localNew) localNew = null;
    if (chosen !== null && id === chosen) {
      if (wasReset) {
        // What was changed here since the last save is gone as well.
        revert();
        if (builtin.has(chosen)) take(chosen);
        else leave();
      } else if (asked?.id === id) clean = Math.max(clean, asked!.changes);
    }
    note(
      wasReset
        ? 'Zurückgesetzt. Gilt sofort für alle Spieler.'
        : 'Gespeichert. Gilt sofort für alle Spieler.',
      true,
    );
    over = env.getServerSounds();
    redraw();
  }

  guardWork({
    key: env.draft,
    online: env.online,
    unsaved: () => view.shown && isDirty() && { id: cur, def },
  });

  return {
    isOpen: () => view.shown,
    isDirty,

    setOpen(open: boolean) {
      clearInterval(looking);
      if (open) {
        view.show();
        over = env.getServerSounds();
        Sound.init();
        env.send({ t: 'snd', a: 'get' });
        notice.clear();
        looking = setInterval(redraw, LOOK_MS);
        draw();
      } else {
        if (isDirty()) revert();
        settle();
        leave();
        view.hide();
      }
    },

    /** Goes on with work that was lost with a connection. */
    resume(work: unknown) {
      if (!isRecord(work) || typeof work.id !== 'string' || !isRecord(work.def)) return;
      const { id } = work;
      if (!builtin.has(id) && !over.has(id)) localNew = id;
      take(id);
      change(work.def as Partial<SoundDef>);
    },

    /** An `snd` message. */
    onMessage(message: Message) {
      if (message.a === 'data') {
        over = readSounds(message.sounds);
        redraw();
      } else if (message.a === 'saved') onSaved(message);
      else if (message.a === 'error') {
        settle();
        note(typeof message.msg === 'string' && message.msg ? message.msg : 'Fehler', false);
      }
    },

    /** The manager has new stored entries. */
    onSoundsChanged() {
      if (!view.shown) return;
      over = env.getServerSounds();
      if (cur !== null) {
        if (isDirty()) Sound.setDef(cur, structuredClone(def));
        else if (Sound.getDef(cur)) take(cur);
        else leave();
      }
      redraw();
    },
  };
}
