/*
 * Turns pointer and wheel events on the canvas into changes of the `orbit`, strokes of the brush,
 * or a pick. A press starts a drag whose kind stays fixed until it ends; moves then feed that
 * drag, or a pinch when two pointers are down. The orbit is changed in place, so a `redraw()`
 * follows each change. Whether a press was a click is decided only when the last pointer is
 * lifted.
 */
import { notchesOf } from '../../../ui/wheel';
import { type Orbit, panOrbit, turnOrbit, zoomOrbit } from './orbit';

export interface Picked {
  clientX: number;
  clientY: number;
  /** Control or the command key. */
  toggle: boolean;
  range: boolean;
  /**
   * True for a pen too: whatever is not a mouse.
   */
  touch: boolean;
}

export interface NavigationEnv {
  canvas: HTMLElement;
  orbit: Orbit;
  redraw(): void;
  /** A click or tap that moved nothing. */
  pick(at: Picked): void;
  /** The brush takes the main button and the first finger. */
  brush: {
    /**
     * Asked only when a press begins, so switching the brush during a drag does not change that
     * drag.
     */
    isOn(): boolean;
    start(x: number, y: number): void;
    move(x: number, y: number): void;
    end(): void;
  };
}

/** A press counts as a click up to this movement in px, a touch also up to this time in ms. */
const CLICK_MOVE = 4;
const TAP_MOVE = 10;
const TAP_MS = 500;
/** Fingers closer than this do not zoom, px. */
const LEAST_SPREAD = 8;

interface Place {
  x: number;
  y: number;
}

interface Drag {
  kind: 'turn' | 'pan' | 'stroke';
  /** Bit of its button in `buttons`. */
  bit: number;
  /**
   * Length of the path, not distance from the start: 3 px there and 3 px back count as 6, no
   * longer a mouse click.
   */
  moved: number;
  since: number;
}

/**
 * Indexed by `button` (main, middle, right), whose order differs from that of the bits in
 * `buttons`.
 */
const BITS = [1, 4, 2];
const midOf = (a: Place, b: Place): Place => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });
const spreadOf = (a: Place, b: Place) => Math.hypot(a.x - b.x, a.y - b.y);

/** Turns, moves and zooms the view with mouse, fingers or pen. */
export function navigate({ canvas, orbit, redraw, pick, brush }: NavigationEnv): void {
  const pointers = new Map<number, Place>();
  let drag: Drag | undefined;

  function endDrag() {
    if (drag?.kind === 'stroke') brush.end();
    drag = undefined;
    delete canvas.dataset.drag;
  }

  function begin(event: PointerEvent) {
    const isMouse = event.pointerType === 'mouse';
    const place = { x: event.clientX, y: event.clientY };
    // Moves and the release still arrive when the pointer leaves the canvas.
    canvas.setPointerCapture(event.pointerId);
    pointers.set(event.pointerId, place);
    // A second finger ends the stroke or turn. No drag is left, so lifting the fingers after a
    // pinch picks nothing.
    if (!isMouse && pointers.size > 1) return endDrag();
    if (drag) return;
    const isMain = !isMouse || event.button === 0;
    const kind = isMain ? (brush.isOn() ? 'stroke' : 'turn') : 'pan';
    drag = { kind, bit: BITS[event.button] ?? 1, moved: 0, since: event.timeStamp };
    canvas.dataset.drag = kind;
    if (kind === 'stroke') brush.start(place.x, place.y);
  }

  function move(event: PointerEvent) {
    const before = pointers.get(event.pointerId);
    if (!before) return;
    const place = { x: event.clientX, y: event.clientY };
    const others = [...pointers].filter(([id]) => id !== event.pointerId).map(([, other]) => other);
    pointers.set(event.pointerId, place);
    const [dx, dy] = [place.x - before.x, place.y - before.y];
    if (others.length === 1) return pinch(others[0], before, place);
    if (others.length > 1) return;
    // The button of the drag was let go, perhaps outside the window, perhaps while another one is held.
    const isHeld = drag !== undefined && (event.buttons & drag.bit) !== 0;
    if (event.pointerType === 'mouse' && !isHeld) return endDrag();
    if (drag?.kind === 'stroke') return brush.move(place.x, place.y);
    if (drag) drag.moved += Math.abs(dx) + Math.abs(dy);
    // Without a drag this is the finger left over from a pinch, which goes on turning the view.
    if (drag?.kind === 'pan') panOrbit(orbit, dx, dy);
    else turnOrbit(orbit, dx, dy);
    redraw();
  }

  function pinch(other: Place, before: Place, now: Place) {
    const [from, to] = [midOf(other, before), midOf(other, now)];
    panOrbit(orbit, to.x - from.x, to.y - from.y);
    const [spread, wider] = [spreadOf(other, before), spreadOf(other, now)];
    // Fingers going from 100 to 200 px apart give the factor 0.5.
    if (Math.min(spread, wider) > LEAST_SPREAD) zoomOrbit(orbit, spread / wider);
    redraw();
  }

  function end(event: PointerEvent, mayPick: boolean) {
    if (!pointers.delete(event.pointerId) || pointers.size > 0) return;
    // Kept before `endDrag` clears it.
    const ended = drag;
    endDrag();
    if (!mayPick || ended?.kind !== 'turn') return;
    const touch = event.pointerType !== 'mouse';
    const isClick = touch
      ? ended.moved < TAP_MOVE && event.timeStamp - ended.since < TAP_MS
      : ended.moved < CLICK_MOVE;
    if (!isClick) return;
    const { clientX, clientY, ctrlKey, metaKey, shiftKey } = event;
    pick({ clientX, clientY, toggle: ctrlKey || metaKey, range: shiftKey, touch });
  }

  canvas.addEventListener('pointerdown', begin);
  canvas.addEventListener('pointermove', move);
  canvas.addEventListener('pointerup', (event) => end(event, true));
  canvas.addEventListener('pointercancel', (event) => end(event, false));
  // A release in another window may never be reported here, and a forgotten pointer would turn the
  // next press into a pinch.
  addEventListener('blur', () => {
    pointers.clear();
    endDrag();
  });
  // The right button moves the view, so its menu must not open.
  canvas.addEventListener('contextmenu', (event) => event.preventDefault());
  canvas.addEventListener(
    'wheel',
    (event) => {
      event.preventDefault();
      const notches = notchesOf(event);
      if (notches === 0) return;
      // Three notches give 1.1³ = 1.331, two the other way 0.9² = 0.81. `passive: false` is needed
      // for `preventDefault` to keep the page from scrolling.
      zoomOrbit(orbit, (notches > 0 ? 1.1 : 0.9) ** Math.abs(notches));
      redraw();
    },
    { passive: false },
  );
}
