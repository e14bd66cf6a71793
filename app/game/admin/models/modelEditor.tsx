import { uiConfirm } from '../../dialog';
import { DEFAULT_CHARACTER } from '../../models/defaults';
import { logoHooks } from '../../models/logos';
import type { ModelKinds } from '../../models/types';
import { isRecord } from '../../reading';
import { createNotice } from '../../ui/notice';
import { mountView } from '../../ui/view';
import type { Message, Send } from '../../wire';
import { guardWork } from '../draft';
import type { EditorPanel } from '../panelTool';
import { type EditKind, type EditorData, type ItemRow, readData } from './data';
import { createDecorator, FIRST_DECORATION, resetDecoration } from './decoration';
import type { Catalog, Desk, Memory } from './desk';
import { EditorView } from './editorView';
import { type Entry, FIRST_ENTRY, KINDS, type ListRow, loadedEntry, stillThere } from './entries';
import { makerOfItem } from './itemModels';
import { createEditorKeys } from './keys';
import { markedParts, paintMoves } from './paintMoves';
import { isSmall } from './partOps';
import { navigate, type Picked } from './preview/navigation';
import { anglesFromView, firstOrbit, viewFromOrbit } from './preview/orbit';
import { swatchColor } from './preview/palette';
import { createPreview, type Preview, type Shown } from './preview/preview';
import { loadViewSettings, storeViewSettings, type ViewSettings } from './preview/viewSettings';
import { createQuestions } from './questions';
import { itemValsOf, lacking, saveRequest } from './requests';
import { NOTHING, only, picked } from './selection';
import { createSides } from './sides';
import { createWork } from './work';

/** How long a notice stays, ms. */
const NOTICE_MS = 5000;
/** The lights of a helicopter are looked at this often, ms. */
const BLINK_MS = 250;

export interface ModelEditorEnv {
  send: Send;
  online(): boolean;
  /** Name of the storage for work that a lost connection cuts off. */
  draft: string;
  catalog: Catalog;
  /** Asks the host to close the editor; it asks about unsaved work first. */
  requestClose(): void;
}

/** Where administrators build what is worn, held, ridden and placed. What they save is seen by everybody at once. */
export function createModelEditor(env: ModelEditorEnv): EditorPanel {
  const view = mountView('modelEditor', 'over');
  const notice = createNotice(redraw);
  const work = createWork(redraw);
  const questions = createQuestions(env.send, () => {
    note('Keine Antwort vom Server: ob gespeichert wurde, ist offen', false);
    fetchData();
  });
  const canvas = document.createElement('canvas');
  const memory = createMemory();
  const sides = createSides(() => work.entry !== undefined, redraw);
  let settings: ViewSettings = loadViewSettings();
  let preview: Preview | undefined;
  let blinking: ReturnType<typeof setInterval> | undefined;
  let data: EditorData | undefined;
  let kind: EditKind = 'tool';
  let search = '';
  let creating = false;
  let helpShown = !sides.touch;
  /** The open entry as it was loaded, and the values of its item as the server has them. */
  let loaded = '';
  let serverItem: ItemRow | undefined;
  /** Work of before a lost connection, until there is data to put it into. */
  let resumed: Entry | undefined;
  let due: 'panel' | 'view' | undefined;

  const note = (text: string, ok = true) => notice.say(text, ok, NOTICE_MS);
  const fetchData = () => env.send({ t: 'md', a: 'get' });
  const textOf = (value: unknown) => JSON.stringify(value);

  const desk: Desk = {
    get data() {
      return data!;
    },
    work,
    memory,
    catalog: env.catalog,
    get busy() {
      return questions.busy;
    },
    get valuesChanged() {
      return valuesChanged();
    },
    colors: () => character().colors,
    swatch: (color = '') => (work.entry ? swatchColor(color, work.entry, character().colors) : color),
    redraw,
    note,
    mayLeave,
    start(entry) {
      if (entry.kind === 'item') memory.open.add('ITEM-WERTE');
      serverItem = undefined;
      work.open(entry, { unsaved: true, selection: only(0) });
      if (entry.kind === 'character' || entry.kind === 'prop') look(entry, [0.7, 0.2]);
    },
    ask: (message) => ask(message, 'entry'),
    askValues: (message) => ask(message, 'values'),
    faceView() {
      if (preview && work.entry?.kind === 'item') {
        [preview.orbit.yaw, preview.orbit.pitch] = anglesFromView(work.entry.model as ModelKinds['item']);
        redrawView();
      }
    },
    viewNow: () => (preview ? viewFromOrbit(preview.orbit) : { yaw: 0, pitch: 0 }),
  };

  function ask(message: Record<string, unknown>, about: 'entry' | 'values'): boolean {
    const { opening, changes, entry } = work;
    const sent = questions.ask(message, { about, opening, changes, item: entry?.item });
    if (!sent && !questions.busy) note('Keine Verbindung zum Server', false);
    redraw();
    return sent;
  }

  function valuesChanged(): boolean {
    const { entry } = work;
    if (!serverItem || !entry?.item) return false;
    return textOf(itemValsOf(entry.item)) !== textOf(itemValsOf(serverItem));
  }

  const isDirty = () => work.dirty || valuesChanged();

  async function mayLeave(): Promise<boolean> {
    if (!isDirty()) return true;
    const discard = { title: 'Änderungen verwerfen', okText: 'Verwerfen', danger: true };
    return uiConfirm('Ungespeicherte Änderungen verwerfen?', discard);
  }

  /** The players' character with its colours; while one is being edited, that one. */
  let shownCharacter: { source: unknown; value: Shown['character'] } = {
    source: undefined,
    value: { parts: DEFAULT_CHARACTER.parts, colors: {} },
  };
  function character() {
    const { entry } = work;
    const saved = data?.models.character.get('default');
    const edited = entry?.kind === 'character' ? (entry.model as ModelKinds['character']).colors : undefined;
    const source = edited ?? saved;
    if (source !== shownCharacter.source) {
      const parts = saved?.parts.length ? saved.parts : DEFAULT_CHARACTER.parts;
      shownCharacter = { source, value: { parts, colors: edited ?? saved?.colors ?? {} } };
    }
    return shownCharacter.value;
  }

  function load(next: EditKind, code: string) {
    if (!data) return;
    kind = next;
    const entry = loadedEntry(data, next, code);
    loaded = textOf(entry);
    serverItem = entry.item;
    const { parts } = entry.model;
    work.open({ ...entry, model: { ...entry.model, parts: markedParts(parts) } });
    resetDecoration(memory.deco, isSmall(next));
    look(entry);
  }

  function look(entry: Entry, angles?: [yaw: number, pitch: number]) {
    if (!preview) return;
    const first = firstOrbit(entry);
    Object.assign(preview.orbit, first, angles && { yaw: angles[0], pitch: angles[1] });
    redrawView();
  }

  async function choose({ code }: ListRow) {
    const { opening } = work;
    if (!(await mayLeave()) || work.opening !== opening) return;
    load(kind, code);
    if (sides.touch || sides.narrow) sides.show('left', false);
  }

  async function switchKind(next: EditKind) {
    if (next === kind && work.entry?.kind === next) return;
    if (!(await mayLeave())) return;
    kind = next;
    search = '';
    creating = false;
    work.close();
    const first = FIRST_ENTRY[next];
    if (first) load(next, first);
  }

  async function openForm() {
    if (!data || creating || !(await mayLeave())) return;
    creating = true;
    redraw();
  }

  /** What players have painted on placed objects stays on its faces, or the administrator knows that it does not. */
  async function mayMovePaint({ kind: of, code = '', skin, model }: Entry): Promise<boolean> {
    const saved = of === 'prop' && !skin ? data?.models.prop.get(code) : undefined;
    if (!saved || !paintMoves(saved.parts, model.parts)) return true;
    const text =
      'Teile sind gelöscht, anders geformt oder neu geordnet: Graffiti auf schon platzierten Exemplaren wandert auf andere Flächen. Trotzdem speichern?';
    return uiConfirm(text, { title: 'Graffiti verrutscht', okText: 'Speichern', danger: true });
  }

  async function save() {
    const { entry, opening, changes } = work;
    if (!entry || questions.busy) return;
    const reason = lacking(entry);
    if (reason) return note(reason, false);
    if (!(await mayMovePaint(entry)) || work.opening !== opening || work.changes !== changes) return;
    const skin = entry.skin && { ...entry.skin, name: memory.skinName.trim() || entry.skin.name };
    desk.ask(saveRequest({ ...entry, skin }));
  }

  async function reset() {
    const { entry, opening } = work;
    if (!entry?.code) return;
    const text =
      'Das eingebaute Standardmodell wiederherstellen? Dein angepasstes Modell geht dabei verloren.';
    const agreed = await uiConfirm(text, {
      title: 'Standardmodell',
      okText: 'Wiederherstellen',
      danger: true,
    });
    if (agreed && work.opening === opening) desk.ask({ a: 'reset', kind: entry.kind, code: entry.code });
  }

  async function remove() {
    const { entry, opening } = work;
    if (!entry || questions.busy) return;
    const isNew = entry.code === undefined;
    const [text, title] = isNew
      ? ['Das neue, noch nicht gespeicherte Modell verwerfen?', 'Verwerfen']
      : [`„${entry.name}“ endgültig löschen${LOSSES[entry.kind] ?? ' (Modell und Item)?'}`, 'Löschen'];
    if (!(await uiConfirm(text, { title, okText: title, danger: true })) || work.opening !== opening) return;
    const { kind: of, code } = entry;
    if (isNew) work.close();
    else desk.ask(of === 'item' ? { a: 'delitem', code } : { a: 'delete', kind: of, code });
  }

  /** Brings the open entry in line with what the server has. Unsaved work stays, whatever others have done. */
  function takeData(next: EditorData) {
    data = next;
    if (resumed) {
      const entry = resumed;
      resumed = undefined;
      kind = entry.kind;
      serverItem = next.items.find(({ code }) => code === entry.code);
      work.open(entry, { unsaved: true });
      look(entry);
    }
    const { entry } = work;
    if (!entry?.code) return redraw();
    const { code, name } = entry;
    if (!stillThere(next, entry)) {
      if (!isDirty()) return work.close();
      note(
        `„${name}“ wurde inzwischen gelöscht. „Neu anlegen“ speichert deine Arbeit als neuen Eintrag.`,
        false,
      );
      work.set({ ...asNew(entry, next) });
      serverItem = undefined;
      return;
    }
    const current = loadedEntry(next, entry.kind, code);
    if (!isDirty()) {
      // What has nothing to do with this entry leaves it alone, with its selection and its history.
      if (textOf(current) !== loaded) load(entry.kind, code);
      else redraw();
      return;
    }
    if (!valuesChanged()) work.set({ item: current.item }, { unsaved: false });
    serverItem = current.item;
  }

  /** Only what was asked about is touched, and only what was sent counts as saved. */
  const answers: Record<string, (message: Message) => void> = {
    data: (message) => takeData(readData(message)),
    refresh: fetchData,
    saved(message) {
      settle();
      note(message.reset ? 'Standardmodell wiederherstellt' : 'Gespeichert – alle Spieler sehen es sofort');
      fetchData();
    },
    skinsaved() {
      if (settle() && !work.dirty) endSkin();
      note('Skin gespeichert – alle Spieler sehen die Änderung sofort');
      fetchData();
    },
    skindeleted({ code, hard }) {
      questions.answered('entry');
      if (work.entry?.skin && work.entry.skin.code === code) endSkin();
      note(
        hard
          ? 'Skin gelöscht'
          : 'Skin abgeschaltet (Spieler besitzen das Item noch, daher bleibt die Zeile in der Datenbank)',
      );
      fetchData();
    },
    skincreated({ name, code }) {
      questions.answered('entry');
      if (!work.entry?.skin) memory.skinName = '';
      note(
        `Skin „${name}“ angelegt (Item: ${code}) – im Mod Panel (F1) vergeben oder in eine Loot-Liste oder ein Rezept aufnehmen. Das Original blieb unverändert.`,
      );
    },
    created({ kind: of, code, item }) {
      const question = questions.answered('entry');
      const { entry } = work;
      if (question?.opening === work.opening && entry && entry.code === undefined) {
        work.set({ code: String(code), base: undefined, pack: undefined }, { unsaved: false });
        work.settle(question.changes);
        loaded = '';
      }
      note(
        CREATED[String(of)] ??
          `Angelegt! Item: ${item} (im Mod Panel (F1) im Tab Inventar vergeben oder in eine Loot-Liste aufnehmen).`,
      );
      fetchData();
    },
    deleted({ hard }) {
      if (questions.answered('entry')?.opening === work.opening) work.close();
      note(
        hard
          ? 'Gelöscht'
          : 'Abgeschaltet (Spieler besitzen das Item noch, daher bleibt die Zeile in der Datenbank)',
      );
      fetchData();
    },
    ok({ text }) {
      const question = questions.answered('values');
      if (question?.opening === work.opening && serverItem) serverItem = question.item;
      note(String(text || 'OK'));
      fetchData();
    },
    error({ msg }) {
      questions.answered();
      note(String(msg || 'Fehler'), false);
    },
  };

  function settle(): boolean {
    const question = questions.answered('entry');
    const isOpen = question !== undefined && question.opening === work.opening;
    if (isOpen) work.settle(question.changes);
    return isOpen;
  }

  /** Back to the thing that wears the skin. */
  function endSkin() {
    const { entry } = work;
    memory.skinName = '';
    if (entry?.code) load(entry.kind, entry.code);
  }

  function pick({ clientX, clientY, toggle, range, touch }: Picked) {
    if (memory.deco.on) return decorator.click(clientX, clientY);
    const hit = preview?.hit(clientX, clientY);
    const many = toggle || memory.multiple;
    if (hit) work.select(picked(work.selection, hit.index, many ? 'toggle' : range ? 'range' : 'one'));
    else if (touch && !memory.multiple) work.select(NOTHING);
  }

  const decorator = createDecorator(desk, (x, y, through) => preview?.hit(x, y, through));

  function makePreview(): Preview {
    const made = createPreview(canvas);
    navigate({
      ...{ canvas, orbit: made.orbit, redraw: redrawView, pick },
      brush: { ...decorator, isOn: decorator.brushIsOn },
    });
    new ResizeObserver(([{ contentRect }]) => {
      made.resize(contentRect.width, contentRect.height);
      redrawView();
    }).observe(canvas.parentElement!);
    return made;
  }

  /** However many changes a frame brings, everything is drawn once. */
  function schedule(what: 'panel' | 'view') {
    if (!view.shown) return;
    if (!due) requestAnimationFrame(frame);
    if (due !== 'panel') due = what;
  }

  function redraw() {
    schedule('panel');
  }

  function redrawView() {
    preview?.redraw();
    schedule('view');
  }

  function frame() {
    const what = due;
    due = undefined;
    if (!view.shown) return;
    if (what === 'panel') draw();
    preview?.draw();
  }

  function draw() {
    const { entry, selection } = work;
    canvas.dataset.deco = String(memory.deco.on);
    view.draw(
      <EditorView
        {...{ desk, data, kind, search, creating, notice, settings, sides, canvas }}
        dirty={isDirty()}
        help={sides.touch ? { shown: helpShown, toggle: toggleHelp } : undefined}
        helpShown={helpShown}
        onKind={switchKind}
        onSearch={setSearch}
        onOpen={choose}
        onNew={openForm}
        onFormClose={closeForm}
        onSave={save}
        onReset={reset}
        onDelete={remove}
        onClose={env.requestClose}
        onView={setView}
        onSettings={changeSettings}
      />,
    );
    preview ??= makePreview();
    const { carry, aim } = (entry?.model ?? {}) as ModelKinds['tool'];
    const pose = entry?.kind === 'tool' && memory.poseShown ? { carry, aim }[memory.poseShown] : undefined;
    const maker = makerOfItem(entry?.item);
    preview.show({ entry, selection, settings, maker, character: character(), pose });
  }

  function toggleHelp() {
    helpShown = !helpShown;
    redraw();
  }

  function setSearch(text: string) {
    search = text;
    redraw();
  }

  function closeForm() {
    creating = false;
    redraw();
  }

  function setView(yaw: number, pitch: number) {
    if (preview) Object.assign(preview.orbit, { yaw, pitch });
    redrawView();
  }

  function changeSettings(changed: Partial<ViewSettings>) {
    settings = { ...settings, ...changed };
    storeViewSettings(settings);
    redraw();
  }

  createEditorKeys({
    desk,
    isOpen: () => view.shown,
    root: view.root,
    clearSearch() {
      const had = search !== '';
      if (had) setSearch('');
      return had;
    },
  });

  logoHooks.on.push(() => {
    memory.logos++;
    redrawView();
    redraw();
  });

  guardWork({
    key: env.draft,
    online: env.online,
    unsaved: () => view.shown && isDirty() && work.entry,
  });

  return {
    isOpen: () => view.shown,
    isDirty,

    setOpen(open) {
      clearInterval(blinking);
      if (!open) {
        // Whoever closes has agreed to lose what is unsaved.
        if (isDirty()) work.close();
        view.hide();
        return;
      }
      view.show();
      notice.clear();
      sides.arrange();
      fetchData();
      blinking = setInterval(() => {
        preview?.blink(performance.now());
        schedule('view');
      }, BLINK_MS);
      draw();
      redrawView();
    },

    resume(unsaved) {
      resumed = readDraft(unsaved);
      if (data && resumed) takeData(data);
    },

    onMessage(message) {
      const answer = answers[String(message.a)];
      if (Object.hasOwn(answers, String(message.a))) answer(message);
      redraw();
    },
  };
}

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
function asNew(entry: Entry, data: EditorData): Partial<Entry> {
  const base = { backpack: data.packs, armor: data.armors, helmet: data.helmets }[entry.kind as string]?.[0];
  const pack = entry.kind === 'backpack' ? { carry: 10, slots: 16 } : undefined;
  return { code: undefined, base: base?.code, pack, skin: undefined };
}

function readDraft(value: unknown): Entry | undefined {
  if (!isRecord(value) || !KINDS.some(([kind]) => kind === value.kind)) return undefined;
  const entry = value as unknown as Entry;
  return Array.isArray(entry.model?.parts) ? entry : undefined;
}

function createMemory(): Memory {
  return {
    open: new Set(['ITEMS MIT DIESEM TOOL']),
    recentColors: [],
    multiple: false,
    wheel: { diameter: 60, width: 12, spokes: 4, group: '' },
    insert: { search: '', kind: '', scale: 1, x: 0, z: 0, bodies: true },
    skinName: '',
    logos: 0,
    deco: { ...FIRST_DECORATION },
  };
}
