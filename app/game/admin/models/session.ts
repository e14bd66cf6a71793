import type { Message, Send } from '../../wire';
import { uiConfirm } from '../dialog';
import { type EditKind, type EditorData, type ItemRow, readData } from './data';
import type { Memory } from './desk';
import { type Entry, FIRST_ENTRY, KINDS, loadedEntry, stillThere, withItem } from './entries';
import { markedParts, type Origins, originsOf, paintMoves } from './paintMoves';
import { createQuestions, type Matter, matterOf, type Question } from './questions';
import { itemValsOf, lacking, saveRequest } from './requests';
import { only } from './selection';
import { codeOfSame, rebased, savedAs, startOf, wearing } from './start';
import type { Work } from './work';

export interface SessionEnv {
  send: Send;
  /** An object of this kind stands somewhere in the city. */
  isPlaced(kind: string): boolean;
  work: Work;
  memory: Memory;
  redraw(): void;
  note(text: string, ok?: boolean): void;
  /** An entry is open that was not before: the view begins anew. */
  onOpened(entry: Entry, isNew: boolean): void;
}

/** What the editor and the server tell each other about the open entry. */
export interface Session {
  /** Missing until the server has answered first. */
  readonly data: EditorData | undefined;
  /** Whose entries are listed. */
  readonly kind: EditKind;
  /** A request about an entry is on its way. */
  readonly busy: boolean;
  readonly dirty: boolean;
  /** The values of the open item differ from the server's. */
  readonly valuesChanged: boolean;
  fetch(): void;
  /** Asks about unsaved work; false: the player stays. */
  mayLeave(): Promise<boolean>;
  /** False: there was unsaved work, and the player stays. */
  switchKind(kind: EditKind): Promise<boolean>;
  choose(code: string): Promise<boolean>;
  /** Opens an entry that the server does not have yet. */
  start(entry: Entry): void;
  save(): Promise<void>;
  reset(): Promise<void>;
  remove(): Promise<void>;
  /** Sends a request about the open entry; false: it was not sent. */
  ask(message: Record<string, unknown>): boolean;
  /** Gives up what is unsaved: the entry is again as the server has it. */
  discard(): void;
  /** What is unsaved, to go on with after a lost connection. */
  unsaved(): unknown;
  /** Goes on with it. */
  resume(work: unknown): void;
  hear(message: Message): void;
  /** Everybody has got new models or items: somebody has saved. */
  onNews(): void;
}

/** One save may be told in several messages: what goes with them is fetched after the last, ms. */
const NEWS_MS = 100;

const textOf = (value: unknown) => JSON.stringify(value);

export function createSession(env: SessionEnv): Session {
  const { send, work, memory, redraw, note, onOpened } = env;
  const questions = createQuestions(send, () => {
    note('Keine Antwort vom Server: ob gespeichert wurde, ist offen', false);
    fetch();
  });
  let data: EditorData | undefined;
  let kind: EditKind = 'tool';
  /** Work of before a lost connection, as it was kept, until there is data to put it into. */
  let resumed: unknown;
  let fetching: ReturnType<typeof setTimeout> | undefined;

  function fetch() {
    clearTimeout(fetching);
    send({ t: 'md', a: 'get' });
  }

  function ask(message: Record<string, unknown>): boolean {
    const { opening, changes, entry } = work;
    const { start, item: own } = entry ?? {};
    const isTick = message.a === 'itembound';
    const item = isTick && start?.item ? { ...start.item, bound: message.bound === true } : own;
    const sent = questions.ask(message, { action: String(message.a), opening, changes, item });
    if (!sent && !questions.busy) note('Keine Verbindung zum Server', false);
    redraw();
    return sent;
  }

  function valuesChanged(): boolean {
    const { item, start } = work.entry ?? {};
    if (!item || !start?.item) return false;
    return textOf(itemValsOf(item)) !== textOf(itemValsOf(start.item));
  }

  const isDirty = () => resumed !== undefined || work.dirty || valuesChanged();

  async function mayLeave(): Promise<boolean> {
    if (!isDirty()) return true;
    const discard = { title: 'Änderungen verwerfen', okText: 'Verwerfen', danger: true };
    return uiConfirm('Ungespeicherte Änderungen verwerfen?', discard);
  }

  /** Opens an entry as the server has it; values of its item may be other ones. */
  function load(next: EditKind, code: string, item?: ItemRow) {
    if (!data) return;
    kind = next;
    const found = loadedEntry(data, next, code);
    const entry = { ...(item ? withItem(found, item) : found), start: startOf(data, found) };
    if (work.entry?.skin) memory.skinName = '';
    const parts = markedParts(entry.model.parts);
    work.open({ ...entry, model: { ...entry.model, parts } });
    onOpened(entry, false);
  }

  /** What players have painted on placed objects stays on its faces, or the administrator knows that it does not. */
  async function mayMovePaint({ kind: of, code = '', skin, model }: Entry): Promise<boolean> {
    const saved = of === 'prop' && !skin ? data?.models.prop.get(code) : undefined;
    if (!saved || !env.isPlaced(code) || !paintMoves(saved.parts, model.parts)) return true;
    const text =
      'Teile sind gelöscht, anders geformt oder neu geordnet: Graffiti auf schon platzierten Exemplaren wandert auf andere Flächen. Trotzdem speichern?';
    return uiConfirm(text, { title: 'Graffiti verrutscht', okText: 'Speichern', danger: true });
  }

  /** The name of a skin is written beside it. */
  function asWritten(entry: Entry): Entry {
    const name = memory.skinName.trim();
    return entry.skin && name ? { ...entry, skin: { ...entry.skin, name } } : entry;
  }

  /** The notice about others' work may have gone unseen. */
  async function mayReplaceOthers({ start, skin, name }: Entry): Promise<boolean> {
    if (!start?.others) return true;
    const text = `„${skin?.name ?? name}“ wurde inzwischen anderswo gespeichert. Diesen Stand ersetzen?`;
    return uiConfirm(text, { title: 'Anderswo gespeichert', okText: 'Ersetzen', danger: true });
  }

  function takeData(next: EditorData) {
    data = next;
    const draft = readDraft(resumed);
    resumed = undefined;
    if (draft) {
      const { onlyValues } = draft;
      // It may have been made in the moment in which the connection was lost.
      const entry = { ...draft.entry, code: draft.entry.code ?? codeOfSame(data, draft.entry) };
      kind = entry.kind;
      memory.skinName = entry.skin?.name ?? '';
      work.open(entry, { unsaved: !onlyValues });
      onOpened(entry, true);
    }
    compare();
  }

  /** A skin that others have saved stays open: what comes next must not go onto its thing. */
  function renewSkin(skin: Entry['skin']): boolean {
    const { entry } = work;
    const row = data?.skins.find(({ code }) => code === skin?.code);
    const edited = data && entry && row && wearing(data, loadedEntry(data, entry.kind, entry.code!), row);
    if (!edited) return false;
    work.open(edited, { selection: only(0) });
    memory.skinName = edited.skin?.name ?? '';
    return true;
  }

  /** Brings the open entry in line with what the server has. Unsaved work stays, whatever others have done. */
  function compare() {
    const { entry } = work;
    // Whether the data know of a save on its way can't be told: its answer brings new ones.
    if (!data || entry?.code === undefined || questions.busy) return;
    if (!stillThere(data, entry)) {
      if (!isDirty()) return work.close();
      note(
        `„${entry.name}“ wurde inzwischen gelöscht. „Neu anlegen“ speichert deine Arbeit als neuen Eintrag.`,
        false,
      );
      return work.set(asNew(entry, data));
    }
    const { skin, start: { saved, others, item: before } = {} } = entry;
    const { name } = skin ?? entry;
    const server = startOf(data, entry);
    // The answer to a save may have been lost.
    const isStored = work.dirty && server.saved === savedAs(asWritten(entry));
    if (isStored) {
      work.settle(work.changes);
      note(`„${name}“ ist gespeichert.`);
    }
    const isNews = !isStored && saved !== undefined && saved !== server.saved;
    const isSkinGone = skin !== undefined && !data.skins.some(({ code }) => code === skin.code);
    const start = { ...server, others: work.dirty && !isSkinGone && (others || isNews) };
    const item = rebased(start.item, entry.item, before);
    const now = item ? withItem(entry, item) : entry;
    if (isSkinGone && saved !== start.saved) {
      const kept = work.dirty ? ' „Als Skin speichern“ legt deine Arbeit neu an.' : '';
      note(`Skin „${name}“ wurde inzwischen gelöscht.${kept}`, false);
      if (!work.dirty) return endSkin();
    } else if (isNews) {
      const then = work.dirty ? '„Speichern“ ersetzt diesen Stand.' : 'Du siehst den neuen Stand.';
      note(`„${name}“ wurde inzwischen anderswo gespeichert. ${then}`, false);
    }
    if (!work.dirty) {
      const current = loadedEntry(data, entry.kind, entry.code);
      const isSame = entry.skin
        ? saved === start.saved
        : saved !== undefined && shownOf(now) === shownOf(item ? withItem(current, item) : current);
      // What has nothing to do with this entry leaves it alone, with its selection and its history.
      if (!isSame) return renewSkin(skin) || load(entry.kind, entry.code, item);
    }
    work.set({ ...now, start }, { unsaved: false });
  }

  /** The server has agreed, most likely to a request about this. Nothing: another entry is open by now. */
  function agree(likely: Matter): Question | undefined {
    const other = likely === 'entry' ? 'values' : 'entry';
    const question = questions.answered(likely) ?? questions.answered(other);
    const { entry } = work;
    if (!entry || question?.opening !== work.opening) return undefined;
    const { item = question.item } = entry.start ?? {};
    if (matterOf(question) === 'values')
      work.set({ start: { ...entry.start, item: question.item } }, { unsaved: false });
    else if (!BESIDE.has(question.action)) {
      work.settle(question.changes);
      work.set({ start: { item } }, { unsaved: false });
    }
    return question;
  }

  /** Back to the thing that wears the skin. */
  function endSkin() {
    const { entry } = work;
    memory.skinName = '';
    if (entry?.code !== undefined) load(entry.kind, entry.code);
  }

  /** Only what was asked about is touched, and only what was sent counts as saved. */
  const answers: Record<string, (message: Message) => void> = {
    data(message) {
      questions.heard();
      takeData(readData(message));
    },
    refresh() {
      questions.heard();
      fetch();
    },
    saved({ reset }) {
      const question = agree('entry');
      const values = question && valuesChanged() ? ' (noch nicht die Item-Werte: „Werte speichern“)' : '';
      note(
        reset ? 'Standardmodell wiederhergestellt' : `Gespeichert – alle Spieler sehen es sofort${values}`,
      );
      fetch();
    },
    skinsaved() {
      if (agree('entry') && !work.dirty) endSkin();
      note('Skin gespeichert – alle Spieler sehen die Änderung sofort');
      fetch();
    },
    skindeleted({ code, hard }) {
      questions.answered('entry');
      if (work.entry?.skin && work.entry.skin.code === code) endSkin();
      note(hard ? 'Skin gelöscht' : `Skin abgeschaltet ${KEPT}`);
      fetch();
    },
    skincreated({ name, code }) {
      questions.answered('entry');
      if (!work.entry?.skin) memory.skinName = '';
      note(
        `Skin „${name}“ angelegt (Item: ${code}) – im Mod Panel (F1) vergeben oder in eine Loot-Liste oder ein Rezept aufnehmen. Das Original blieb unverändert.`,
      );
      fetch();
    },
    created({ kind: of, code, item }) {
      if (agree('entry')) work.set({ code: String(code), base: undefined }, { unsaved: false });
      note(
        CREATED[String(of)] ??
          `Angelegt! Item: ${item ?? code} (im Mod Panel (F1) im Tab Inventar vergeben oder in eine Loot-Liste aufnehmen).`,
      );
      fetch();
    },
    deleted({ hard }) {
      if (questions.answered('entry')?.opening === work.opening) work.close();
      note(hard ? 'Gelöscht' : `Abgeschaltet ${KEPT}`);
      fetch();
    },
    ok({ text }) {
      // Of something new the code isn't told: it is in the list.
      if (agree('values') && !work.dirty && work.entry?.code === undefined) work.close();
      note(String(text || 'OK'));
      fetch();
    },
    error({ msg }) {
      const question = questions.refused();
      const { item, start } = work.entry ?? {};
      if (question?.action === 'itembound' && question.opening === work.opening && item)
        work.set({ item: { ...item, bound: start?.item?.bound } }, { unsaved: false });
      note(String(msg || 'Fehler'), false);
      compare();
    },
  };

  return {
    get data() {
      return data;
    },
    get kind() {
      return kind;
    },
    get busy() {
      return questions.busy;
    },
    get dirty() {
      return isDirty();
    },
    get valuesChanged() {
      return valuesChanged();
    },
    fetch,
    mayLeave,
    ask,

    async switchKind(next) {
      if (!(await mayLeave())) return false;
      resumed = undefined;
      kind = next;
      work.close();
      const first = FIRST_ENTRY[next];
      if (first) load(next, first);
      return true;
    },

    async choose(code) {
      const { opening } = work;
      if (!(await mayLeave()) || work.opening !== opening) return false;
      load(kind, code);
      return true;
    },

    start(entry) {
      work.open(entry, { unsaved: true, selection: only(0) });
      onOpened(entry, true);
    },

    async save() {
      const { entry, opening, changes } = work;
      if (!entry || questions.busy) return;
      const reason = lacking(entry);
      if (reason) return note(reason, false);
      if (!(await mayReplaceOthers(entry))) return;
      if (!(await mayMovePaint(entry)) || work.opening !== opening || work.changes !== changes) return;
      ask(saveRequest(asWritten(entry)));
    },

    async reset() {
      const { entry, opening } = work;
      if (entry?.code === undefined) return;
      const text =
        'Das eingebaute Standardmodell wiederherstellen? Dein angepasstes Modell geht dabei verloren.';
      const agreed = await uiConfirm(text, {
        ...{ title: 'Standardmodell', okText: 'Wiederherstellen', danger: true },
      });
      if (agreed && work.opening === opening) ask({ a: 'reset', kind: entry.kind, code: entry.code });
    },

    async remove() {
      const { entry, opening } = work;
      if (!entry || questions.busy) return;
      const { kind: of, code, name } = entry;
      const isNew = code === undefined;
      const [text, title] = isNew
        ? ['Das neue, noch nicht gespeicherte Modell verwerfen?', 'Verwerfen']
        : [`„${name}“ endgültig löschen${LOSSES[of] ?? ' (Modell und Item)?'}`, 'Löschen'];
      const agreed = await uiConfirm(text, { title, okText: title, danger: true });
      if (!agreed || work.opening !== opening) return;
      if (isNew) work.close();
      else ask(of === 'item' ? { a: 'delitem', code } : { a: 'delete', kind: of, code });
    },

    discard() {
      resumed = undefined;
      const { entry } = work;
      if (!entry || !isDirty()) return;
      if (entry.code === undefined) work.close();
      else load(entry.kind, entry.code);
    },

    unsaved() {
      if (resumed !== undefined) return resumed;
      const { entry } = work;
      if (!entry || !isDirty()) return undefined;
      const origins = originsOf(entry.model.parts);
      return { entry: asWritten(entry), origins, onlyValues: !work.dirty };
    },

    resume(unsaved) {
      resumed = unsaved;
      if (data) takeData(data);
    },

    hear(message) {
      const action = String(message.a);
      if (Object.hasOwn(answers, action)) answers[action](message);
      redraw();
    },

    onNews() {
      clearTimeout(fetching);
      fetching = setTimeout(fetch, NEWS_MS);
    },
  };
}

/** All that an administrator sees of an entry. */
const shownOf = ({ name, model, helm, toolItems, pack, lockedParts, accent }: Entry) =>
  textOf([name, model, helm, toolItems, pack, lockedParts, accent]);

/** Requests that leave the open entry as it is. */
const BESIDE: ReadonlySet<string> = new Set(['newskin', 'delskin']);

const KEPT = '(Spieler besitzen das Item noch, daher bleibt die Zeile in der Datenbank)';

const LOSSES: Partial<Record<EditKind, string>> = {
  tool: ' (die zugeordneten Items fallen auf das Standard-Tool zurück)?',
  prop: ' (auch alle in der Welt platzierten Exemplare werden entfernt)?',
  character: ' (NPCs mit diesem Skin sehen danach wieder normal aus)?',
};

const CREATED: Readonly<Record<string, string>> = {
  prop: 'Objekt angelegt – im World Builder (F2) unter „Eigene Objekte“ platzierbar.',
  character: 'NPC-Skin angelegt – im F6-Panel (Tab City) Passanten oder Polizei zuweisen.',
  tool: 'Tool angelegt – die zugeordneten Items zeigen es jetzt in der Hand.',
};

/** An entry that others have deleted meanwhile, as one that is still to be made. */
function asNew({ kind }: Entry, data: EditorData): Partial<Entry> {
  const rows = { backpack: data.packs, armor: data.armors, helmet: data.helmets }[kind as string];
  return { code: undefined, base: rows?.[0]?.code, skin: undefined, start: undefined };
}

/** Unsaved work that has outlived the page. */
interface Draft {
  entry: Entry;
  /** The model isn't part of it: saving that, too, would make an own one of the standard. */
  onlyValues: boolean;
}

/** The page's own storage, of perhaps an older version of the game. */
function readDraft(value: unknown): Draft | undefined {
  const { entry, origins, onlyValues = false } = Object(value) as Partial<Draft> & { origins?: Origins };
  if (!entry || !KINDS.some(([kind]) => kind === entry.kind) || !Array.isArray(entry.model?.parts))
    return undefined;
  const parts = markedParts(entry.model.parts, origins ?? []);
  return { entry: { ...entry, model: { ...entry.model, parts } }, onlyValues };
}
