/*
 * Routes keys, mouse buttons and the wheel to the builder's camera, road line, object choice and
 * undo. Its one exported function registers the listeners once, and they stay registered; most ask
 * on each event whether the builder is open with no menu over it. Keys pass through one handler
 * whose result tells whether the key was used up. Mouse buttons only begin or end a hold on the
 * camera, and mouse movement then turns or shifts the view.
 */
import type { Input } from '../../core/input';
import type { Windows } from '../../core/windows';
import { hearKeys } from '../../ui/keyOrder';
import { isTyping, letGo } from '../../ui/keys';
import { listenToUndo } from '../../ui/undoKeys';
import type { BuilderCamera } from './camera';
import type { Hover } from './hover';
import type { RoadBrush } from './roadBrush';
import { type BuilderMode, type BuilderState, type KindRules, turnWheel } from './state';
import type { WorldChanges } from './worldChanges';

/** A touchpad sends many wheel events for one gesture, ms. */
const WHEEL_GAP = 40;
const MODES: ReadonlyMap<string, BuilderMode> = new Map([
  ['F2', 'world'],
  ['F3', 'loot'],
]);

export interface BuilderInputEnv {
  windows: Windows;
  input: Input;
  canvas: HTMLCanvasElement;
  state: BuilderState;
  rules: KindRules;
  camera: BuilderCamera;
  road: Pick<RoadBrush, 'hasLine' | 'endLine'>;
  hover: Pick<Hover, 'cycle'>;
  changes: Pick<WorldChanges, 'undo' | 'redo'>;
  isOpen(): boolean;
  toggle(mode: BuilderMode): void;
  builderClick(): void;
  /** The city is seen from straight above. */
  pfTop(): boolean;
  bNote(text: string, ok: boolean): void;
  sync(): void;
}

const isInField = ({ target }: Event) =>
  target instanceof Element && target.matches('input, select, textarea');

/** The builder's keys, its mouse buttons and the wheel. */
export function listenToBuilder(env: BuilderInputEnv): void {
  const { windows, input, canvas, state, rules, camera, road, hover, changes, bNote } = env;
  const isActive = () => env.isOpen() && !windows.menuOpen;
  let bLastWheel = Number.NEGATIVE_INFINITY;

  function onWheel({ timeStamp, deltaX, deltaY, ctrlKey, shiftKey, altKey, target }: WheelEvent): void {
    if (!isActive() || target !== canvas) return;
    // Only accepted events move the time mark, so a long gesture keeps stepping: of events at 0,
    // 16, 32 and 48 ms, those at 0 and 48 count.
    if (timeStamp - bLastWheel < WHEEL_GAP) return;
    bLastWheel = timeStamp;
    const way = (deltaY || deltaX) > 0 ? 1 : -1;
    if (ctrlKey || env.pfTop()) {
      // A positive delta moves away: from straight above, a height of 100 m becomes 112 m.
      camera.zoom(way);
      return;
    }
    turnWheel(state, rules, way, { shiftKey, altKey });
    env.sync();
  }

  function walkView(code: string): boolean {
    if (code === 'KeyG') bNote(camera.toggleEgo() ? 'Ego-Ansicht (G = zurück)' : 'Normale Ansicht', true);
    else if (code === 'Home') {
      camera.reset();
      bNote('Kamera zurückgesetzt', true);
    } else return false;
    return true;
  }

  function onKeyDown(event: KeyboardEvent): boolean {
    const { code, repeat, shiftKey, altKey, ctrlKey, metaKey } = event;
    const mode = MODES.get(code);
    // While someone types, only the mode keys are taken; false leaves all others to the field. A
    // held mode key is still used up but toggles once.
    if (isTyping(event)) {
      if (mode && !repeat) env.toggle(mode);
      return mode !== undefined;
    }
    if (code === 'Escape' && state.bTool === 'road' && road.hasLine()) {
      road.endLine();
      bNote('Linie beendet', true);
      return true;
    }
    if (code === 'Tab') {
      if (!repeat) hover.cycle(shiftKey ? -1 : 1);
      return true;
    }
    // With Ctrl, Alt or Meta held, G and Home are left to others.
    return !repeat && !altKey && !ctrlKey && !metaKey && walkView(code);
  }

  hearKeys('window', (event) => {
    if (event.type !== 'keydown' || !isActive()) return false;
    // Tab goes through the panel only for who is in it, with the pointer or in a field.
    if (event.code === 'Tab' && (state.bOverPanel || isInField(event))) return true;
    if (!onKeyDown(event)) return false;
    // Tab inside the panel has returned before this, so the browser can still move the focus.
    event.preventDefault();
    return true;
  });
  listenToUndo({ listens: isActive, undo: changes.undo, redo: changes.redo });
  // Not tied to isActive, since these keys must also work while the builder is closed.
  for (const [key, mode] of MODES) input.onKey(key, () => env.toggle(mode), { inWindows: true });

  input.onPress((button, target) => {
    if (!isActive() || target !== canvas) return false;
    // This comes from the key helpers; it is not camera.letGo.
    letGo();
    if (button === 'left') env.builderClick();
    else camera.hold('right');
    return true;
  });
  addEventListener(
    'mousedown',
    ({ button, target }) => button === 1 && target === canvas && isActive() && camera.hold('middle'),
    { capture: true },
  );
  // Without an isActive check, so a hold also ends when a menu has opened meanwhile or the pointer
  // has left the canvas.
  addEventListener('mouseup', ({ button }) => button !== 0 && camera.letGo(), { capture: true });
  // A release outside the window may never arrive here, which would leave the view turning with
  // the mouse.
  addEventListener('blur', camera.letGo);
  addEventListener('mousemove', ({ movementX, movementY }) => {
    if (isActive()) camera.drag(movementX, movementY);
  });
  addEventListener('wheel', onWheel, { passive: true });
}
