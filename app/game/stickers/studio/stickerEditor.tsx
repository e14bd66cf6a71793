import { STICKER_DEFAULT_M } from '../../graffiti/motif';
import type { StationLink, StationWindow } from '../../stations/station';
import { touchWrapper } from '../../touch';
import { Button, Panel } from '../../ui/controls';
import { guardWork, takeDraft } from '../../ui/draft';
import { createNotice } from '../../ui/notice';
import { listenToUndo } from '../../ui/undoKeys';
import { mountView } from '../../ui/view';
import { notchesOf } from '../../ui/wheel';
import type { Message } from '../../wire';
import { createCanvasInput } from './canvasInput';
import { createCanvasView } from './canvasView';
import { type Brush, createDrawing } from './drawing';
import styles from './editor.module.css';
import { Dock, Meter, Saved, Sizes, StageNotice, Toolbar, ToolRail, TopBar } from './editorView';
import { createFingerMode } from './fingerMode';
import { CANVAS_PX, createPaper } from './paper';
import { createShelf, type DesignDraft } from './shelf';
import { brushMax, isOld, TOOLS, type Tool } from './tools';

/** How long a notice stays, ms. */
const NOTICE_MS = 5000;
const WHEEL_STEP = 1.18;

/**
 * RE VIDAZA, the studio in which players draw their stickers. The design in progress stays when it closes, and over a
 * lost connection; `player` is whose it is.
 */
export function createStickerEditor({ send, closed }: StationLink, player: () => string): StationWindow {
  const view = mountView('zqsticker');
  const { frame, canvas, ring } = createTable();
  const notice = createNotice(draw);
  const say = (text: string, ok: boolean) => notice.say(text, ok, NOTICE_MS);
  const fingers = createFingerMode();
  const sizes = new Map(TOOLS.map((tool) => [tool, tool.size]));
  let tool = TOOLS[0];
  let color = '#dc2626';
  /** Edge of the next new design, m. */
  let nextEdge = STICKER_DEFAULT_M;
  let armed: number | null = null;
  let drawerOpen = false;
  let isTouch = false;
  let isStale = false;
  let hasOpened = false;
  const draft = {
    key: () => `muralyx.draft.sticker.${player()}`,
    unsaved() {
      drawing.finish();
      return drawing.strokes.length > 0 && shelf.keep(drawing.strokes, drawing.edge);
    },
  };

  const brush = (): Brush => {
    const value = Number.parseInt(color.slice(1), 16);
    return { tool, size: sizes.get(tool)!, rgb: [value >> 16, (value >> 8) & 255, value & 255] };
  };
  const shelf = createShelf({
    send,
    say,
    loaded: ({ strokes, edge }) => layOut(strokes, edge),
    saved() {
      drawerOpen = false;
      if (view.shown) say('Saved', true);
    },
    redraw: draw,
  });
  const drawing = createDrawing({
    paper: createPaper(canvas.getContext('2d', { willReadFrequently: true })!),
    brush,
    limits: () => shelf.limits,
    full: () => say('Design is full - save it or clear some strokes', false),
    changed: draw,
  });
  const canvasView = createCanvasView({ frame, canvas, ring, brush, edge: () => drawing.edge, zoomed: draw });
  const input = createCanvasInput<PointerEvent>({
    fingersDraw: () => fingers.fingersDraw,
    penSeen() {
      if (fingers.penSeen()) draw();
    },
    startDraw(event) {
      shelf.forgetOpen();
      return drawing.startDraw(canvasView.pointAt(event));
    },
    drawMove(event) {
      const positions = event.getCoalescedEvents();
      drawing.drawMove((positions.length > 0 ? positions : [event]).map(canvasView.pointAt));
    },
    finish: drawing.finish,
    cancelLive: drawing.cancelLive,
    undo: drawing.undo,
    redoDo: drawing.redoDo,
    view: canvasView,
  });

  const isFree = () => shelf.design.id === null && drawing.strokes.length === 0;

  /** Another design comes onto the table. */
  function layOut(strokes: readonly Uint8Array[], edge: number) {
    drawerOpen = false;
    drawing.replace(strokes, edge);
    canvasView.resetView();
    fitBrushes();
  }

  function fitBrushes() {
    for (const [other, size] of sizes) sizes.set(other, Math.min(size, brushMax(other, drawing.edge)));
    draw();
  }

  /** The first list tells whether the server still has what was being drawn when the connection was lost. */
  function onDialog(dialog: Message) {
    shelf.onList(dialog);
    const kept = hasOpened ? undefined : takeDraft(draft.key());
    hasOpened = true;
    if (kept) shelf.goOn(kept as DesignDraft);
  }

  function newDesign() {
    shelf.startNew();
    layOut([], nextEdge);
  }

  function clearAll() {
    drawing.finish();
    if (drawing.strokes.length > 0) drawing.replace([], drawing.edge);
  }

  function setEdge(edge: number) {
    nextEdge = edge;
    // Strokes that were taken back would return at another scale.
    if (edge !== drawing.edge) drawing.replace([], edge);
    fitBrushes();
  }

  function pressDelete(id: number) {
    if (armed === id) shelf.remove(id);
    armed = armed === id ? null : id;
    draw();
  }

  function chooseTool(chosen: Tool) {
    tool = chosen;
    fitBrushes();
  }

  /** Once for all that changes together: the pen must not wait for panels. */
  function draw() {
    if (isStale || !view.shown) return;
    isStale = true;
    queueMicrotask(drawWindow);
  }

  function drawWindow() {
    isStale = false;
    const { strokes, edge } = drawing;
    const hasStrokes = strokes.length > 0;
    view.draw(
      <div class={styles.studio} data-touch={isTouch} data-drawer={drawerOpen}>
        <TopBar name={shelf.design.name} onName={shelf.rename}>
          <Meter strokes={strokes.length} bytes={drawing.bytes()} limits={shelf.limits} />
          <Toolbar
            canUndo={hasStrokes}
            canRedo={drawing.canRedo}
            canSave={hasStrokes && !shelf.isSaving}
            zoom={canvasView.zoom}
            touch={isTouch}
            fingersDraw={fingers.fingersDraw}
            onUndo={drawing.undo}
            onRedo={drawing.redoDo}
            onZoom={canvasView.resetView}
            onFingers={() => {
              fingers.toggle();
              draw();
            }}
            onDesigns={() => {
              drawerOpen = !drawerOpen;
              draw();
            }}
            onSave={() => {
              drawing.finish();
              shelf.save(strokes, edge);
            }}
            onClose={close}
          />
        </TopBar>
        <ToolRail tool={tool} onTool={chooseTool} />
        <main class={styles.stage}>
          <div class={styles.mat} style={{ '--cells': isOld(edge) ? edge * 10 : edge * 100 }}>
            <div class={styles.sheet} ref={mountFrame} />
          </div>
          <StageNotice notice={notice} />
          <Dock
            tool={tool}
            size={sizes.get(tool)!}
            color={color}
            edge={edge}
            onSize={(size) => {
              sizes.set(tool, size);
              draw();
            }}
            onColor={(chosen) => {
              color = chosen;
              draw();
            }}
          />
        </main>
        <aside class={styles.side}>
          <Sizes edge={edge} offered={shelf.sizes} free={isFree()} onEdge={setEdge} />
          <Panel title="Design">
            <div class={styles.pairs}>
              <Button onClick={newDesign}>New design</Button>
              <Button disabled={!hasStrokes} onClick={clearAll}>
                Clear all
              </Button>
            </div>
          </Panel>
          <Saved
            list={shelf.list}
            max={shelf.limits.max}
            current={shelf.design.id}
            armed={armed}
            onOpen={(id) => {
              armed = null;
              shelf.open(id);
              draw();
            }}
            onDelete={pressDelete}
          />
        </aside>
      </div>,
    );
  }

  const mountFrame = (sheet: HTMLElement | null) => sheet?.append(frame);

  function close() {
    if (!view.shown) return;
    drawing.finish();
    drawing.rest();
    input.release();
    view.hide();
    closed(shelf.isSaving);
    shelf.stopWaiting();
    shelf.forgetOpen();
    armed = null;
  }

  const { root } = view;
  root.addEventListener('pointermove', input.seePen, { capture: true });
  canvas.addEventListener('pointerdown', (event) => {
    canvas.setPointerCapture(event.pointerId);
    // A finger leaves the focus where it was, and with it the keyboard on the display.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
    input.down(event);
  });
  canvas.addEventListener('pointermove', input.move);
  canvas.addEventListener('pointerup', input.up);
  canvas.addEventListener('pointercancel', input.up);
  canvas.addEventListener('pointerenter', canvasView.forget);
  canvas.addEventListener('pointerleave', input.leave);
  frame.addEventListener(
    'wheel',
    (event) => {
      event.preventDefault();
      const zoom = canvasView.zoom * WHEEL_STEP ** -notchesOf(event);
      canvasView.zoomAt(event.clientX, event.clientY, zoom);
    },
    { passive: false },
  );
  new ResizeObserver(canvasView.resized).observe(frame);

  listenToUndo({ listens: () => view.shown, undo: drawing.undo, redo: drawing.redoDo });
  guardWork(draft);

  return {
    get isOpen() {
      return view.shown;
    },
    open() {
      isTouch = touchWrapper() !== undefined || matchMedia('(pointer: coarse)').matches;
      view.show();
      drawing.goOn();
      if (isFree() && drawing.edge !== nextEdge) setEdge(nextEdge);
      else draw();
    },
    close,
    notice: (text, ok = false) => say(text, ok),
    onDialog,
    answers: {
      sd_list: shelf.onList,
      sd_saved: shelf.onSaved,
      sd_data: shelf.onData,
      err() {
        shelf.stopWaiting();
        draw();
      },
    },
  };
}

/** The sheet that is drawn on, in its frame, and the ring that shows the brush. */
function createTable() {
  const frame = document.createElement('div');
  const canvas = document.createElement('canvas');
  const ring = document.createElement('div');
  frame.className = styles.frame;
  ring.className = styles.ring;
  ring.hidden = true;
  canvas.width = canvas.height = CANVAS_PX;
  frame.append(canvas, ring);
  return { frame, canvas, ring };
}
