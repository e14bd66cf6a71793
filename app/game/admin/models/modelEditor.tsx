import { DEFAULT_CHARACTER } from '../../models/defaultOutfit';
import { logoHooks } from '../../models/logos';
import type { HoldPose, ModelKinds, Point } from '../../models/types';
import { guardWork } from '../../ui/draft';
import { createNotice } from '../../ui/notice';
import { mountView } from '../../ui/view';
import { beforeInput } from '../beforeInput';
import type { EditorPanel } from '../panelTool';
import type { EditKind } from './data';
import { createDecorator } from './decoration';
import { resetDecoration } from './decoSettings';
import { type Catalog, createMemory, type Desk, type Memory } from './desk';
import { EditorView } from './editorView';
import type { Entry } from './entries';
import { makerOfItem } from './itemModels';
import { createEditorKeys } from './keys';
import { isSmall } from './partOps';
import { navigate, type Picked } from './preview/navigation';
import { anglesFromView, firstOrbit, viewFromOrbit } from './preview/orbit';
import { swatchColor } from './preview/palette';
import { createPreview, type Preview, type Shown } from './preview/preview';
import { loadViewSettings, storeViewSettings, type ViewSettings } from './preview/viewSettings';
import { NOTHING, picked } from './selection';
import { createSession, type SessionEnv } from './session';
import { createSides } from './sides';
import { createWork } from './work';

/** How long a notice stays, ms. */
const NOTICE_MS = 5000;
/** The lights of a helicopter are looked at this often, ms. */
const BLINK_MS = 250;

export interface ModelEditorEnv extends Pick<SessionEnv, 'send' | 'isPlaced'> {
  online(): boolean;
  /** Name of the storage for work that a lost connection cuts off. */
  draft(): string;
  catalog: Catalog;
  /** Asks the host to close the editor; it asks about unsaved work first. */
  requestClose(): void;
}

/** The pose in which the view last saw a tool, and where that was, m. */
interface Followed {
  pose?: Memory['poseShown'];
  at: Point;
}

/** Where administrators build what is worn, held, ridden and placed. What they save is seen by everybody at once. */
export function createModelEditor(env: ModelEditorEnv): EditorPanel {
  const view = mountView('modelEditor', 'over');
  const canvas = document.createElement('canvas');
  const notice = createNotice(redraw);
  const work = createWork(redraw, () => desk.faceView());
  const memory = createMemory();
  const note = (text: string, ok = true) => notice.say(text, ok, NOTICE_MS);
  const session = createSession({ ...env, work, memory, redraw, note, onOpened });
  const sides = createSides(() => work.entry !== undefined, redraw);
  let settings: ViewSettings = loadViewSettings();
  let preview: Preview | undefined;
  /** The kind of entry that the view was last set up for, and the pose into which it has gone along with a tool. */
  let framed: EditKind | undefined;
  let followed: Followed = { at: [0, 0, 0] };
  let blinking: ReturnType<typeof setInterval> | undefined;
  let search = '';
  /** The form of a new entry is open. */
  let creating = false;
  let helpShown = !sides.touch;
  let due: 'panel' | 'view' | undefined;

  const desk: Desk = {
    get data() {
      return session.data!;
    },
    work,
    memory,
    catalog: env.catalog,
    touch: sides.touch,
    get busy() {
      return session.busy;
    },
    get valuesChanged() {
      return session.valuesChanged;
    },
    swatch: (color = '') => (work.entry ? swatchColor(color, work.entry, character().colors) : color),
    redraw,
    note,
    mayLeave: session.mayLeave,
    start: session.start,
    ask: session.ask,
    faceView() {
      if (work.entry?.kind !== 'item') return;
      setView(...anglesFromView(work.entry.model as ModelKinds['item']));
    },
    resetView,
    viewNow: () => viewFromOrbit(preview!.orbit),
  };

  let shownCharacter: { source: unknown; value: Shown['character'] } = {
    source: undefined,
    value: { parts: DEFAULT_CHARACTER.parts, colors: {} },
  };

  /** The players' character with its colours; while one is being edited, with those. The same until one changes. */
  function character(): Shown['character'] {
    const { entry } = work;
    const saved = session.data?.models.character.get('default');
    const edited = entry?.kind === 'character' ? (entry.model as ModelKinds['character']).colors : undefined;
    const source = edited ?? saved;
    if (source !== shownCharacter.source) {
      const parts = saved?.parts.length ? saved.parts : DEFAULT_CHARACTER.parts;
      shownCharacter = { source, value: { parts, colors: edited ?? saved?.colors ?? {} } };
    }
    return shownCharacter.value;
  }

  function onOpened(entry: Entry, isNew: boolean) {
    if (isNew && entry.kind === 'item') memory.open.add('ITEM-WERTE');
    if (!isNew) resetDecoration(memory.deco, isSmall(entry.kind));
    // What was copied from an entry is looked at as that one was.
    const keepsView = isNew && entry.kind === framed && entry.kind !== 'character' && entry.kind !== 'prop';
    if (!keepsView) resetView();
    if (isNew) showModel();
  }

  /** Where there is little room the list makes way for what was chosen in it. */
  function showModel() {
    if (sides.touch || sides.narrow) sides.show('left', false);
  }

  function resetView() {
    const { entry } = work;
    if (!preview || !entry) return;
    Object.assign(preview.orbit, firstOrbit(entry));
    framed = entry.kind;
    followed = { at: [0, 0, 0] };
    redrawView();
  }

  /** When a figure takes a tool into its hand, or into another pose, the view goes along. */
  function follow({ orbit }: Preview, pose: Partial<HoldPose> | undefined) {
    const shown = pose && memory.poseShown;
    if (shown === followed.pose) return;
    const { x = 0, y = 0, z = 0 } = pose ?? {};
    const at: Point = [x, y, z];
    orbit.target = orbit.target.map((value, axis) => value + at[axis] - followed.at[axis]) as Point;
    followed = { pose: shown, at };
  }

  async function switchKind(kind: EditKind) {
    if (!(await session.switchKind(kind))) return;
    search = '';
    creating = false;
    redraw();
  }

  async function choose(code: string) {
    if (!(await session.choose(code))) return;
    closeForm();
    showModel();
  }

  async function openForm() {
    creating = creating || (await session.mayLeave());
    redraw();
  }

  function pick({ clientX, clientY, toggle, range, touch }: Picked) {
    if (memory.deco.on) return decorator.click(clientX, clientY);
    const hit = preview?.hit(clientX, clientY);
    const many = toggle || memory.multiple;
    if (hit) work.select(picked(work.selection, hit.index, many ? 'toggle' : range ? 'range' : 'one'));
    else if (touch && !memory.multiple) work.select(NOTHING);
  }

  const decorator = createDecorator(desk, (x, y, through) => preview?.hit(x, y, through));

  /** Made when the canvas stands in the page. */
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
    canvas.addEventListener('webglcontextrestored', redrawView);
    return made;
  }

  /** However many changes a frame brings, everything is drawn once. */
  function schedule(what: 'panel' | 'view') {
    if (!view.shown) return;
    if (!due) requestAnimationFrame(drawDue);
    if (due !== 'panel') due = what;
  }

  function redraw() {
    schedule('panel');
  }

  function redrawView() {
    preview?.redraw();
    schedule('view');
  }

  function drawDue() {
    const what = due;
    due = undefined;
    if (!view.shown) return;
    if (what === 'panel') draw();
    preview?.draw();
  }

  /** The panel before its frame. */
  function drawPanel() {
    if (due !== 'panel') return;
    due = 'view';
    draw();
  }

  function draw() {
    const { entry, selection } = work;
    const { data, kind, dirty } = session;
    canvas.dataset.deco = String(memory.deco.on);
    view.draw(
      <EditorView
        {...{ desk, data, kind, dirty, search, creating, notice, settings, sides, canvas, helpShown }}
        onHelp={toggleHelp}
        onKind={switchKind}
        onSearch={setSearch}
        onOpen={choose}
        onNew={openForm}
        onFormClose={closeForm}
        onSave={session.save}
        onReset={session.reset}
        onDelete={session.remove}
        onClose={env.requestClose}
        onView={setView}
        onSettings={changeSettings}
      />,
    );
    if (!preview) {
      preview = makePreview();
      resetView();
    }
    const { carry, aim } = (entry?.model ?? {}) as ModelKinds['tool'];
    const pose = entry?.kind === 'tool' && memory.poseShown ? { carry, aim }[memory.poseShown] : undefined;
    const maker = makerOfItem(entry?.item);
    follow(preview, pose);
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

  beforeInput(view.root, drawPanel);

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
    unsaved: () => view.shown && session.unsaved(),
  });

  return {
    isOpen: () => view.shown,
    isDirty: () => session.dirty,
    resume: session.resume,
    onMessage(message) {
      if (message.t === 'md') session.hear(message);
      // Not every server tells the editors beside.
      else if (view.shown) session.onNews();
    },

    setOpen(open) {
      clearInterval(blinking);
      if (!open) {
        // Whoever closes has agreed to lose what is unsaved.
        session.discard();
        view.hide();
        return;
      }
      view.show();
      notice.clear();
      sides.arrange();
      session.fetch();
      blinking = setInterval(() => {
        preview?.blink(performance.now());
        schedule('view');
      }, BLINK_MS);
      draw();
      redrawView();
    },
  };
}
