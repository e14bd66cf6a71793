import { clamp } from '../../sim/math';
import { notchesOf } from '../../ui/wheel';

/** px that run through the whole range, and the distance up or down from which the steps are fine. */
const FULL_WAY = 450;
const FINE_FROM = 60;
const NO_RANGE = 10;

export interface ScrubEnv {
  value: number;
  min: number;
  max: number;
  onInput(value: number): void;
  onEnd?(): void;
}

/** Changes a value by dragging its label sideways. */
export function startScrub(event: PointerEvent, { value, min, max, onInput, onEnd }: ScrubEnv): void {
  if (event.button !== 0) return;
  const label = event.currentTarget as HTMLElement;
  const { pointerId, clientY: startY } = event;
  const span = max - min > 0 && Number.isFinite(max - min) ? max - min : NO_RANGE;
  let now = value;
  let lastX = event.clientX;
  let moved = false;
  event.preventDefault();
  // A field that is being written in would go on showing what was written.
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
  label.setPointerCapture(pointerId);
  label.dataset.scrubbing = '';

  const stop = new AbortController();
  const listen = (type: 'pointermove' | 'pointerup' | 'pointercancel', hear: (event: PointerEvent) => void) =>
    label.addEventListener(type, (heard) => heard.pointerId === pointerId && hear(heard), {
      signal: stop.signal,
    });
  listen('pointermove', ({ clientX, clientY }) => {
    const dx = clientX - lastX;
    if (dx === 0) return;
    lastX = clientX;
    moved = true;
    const fine = Math.abs(clientY - startY) > FINE_FROM ? 0.1 : 1;
    now = clamp(now + (dx * fine * span) / FULL_WAY, min, max);
    onInput(Math.round(now * 100) / 100);
  });
  const end = () => {
    stop.abort();
    delete label.dataset.scrubbing;
    if (moved) onEnd?.();
  };
  listen('pointerup', end);
  listen('pointercancel', end);
}

const FINE_STEP = 0.01;
const CTRL_STEP = 0.05;
/** A pause after which turning the wheel again is a new step for undo, ms. */
const PAUSE = 400;

/** Shift or Control with the wheel changes the number below the pointer, or the one beside the slider, finely. */
export function fineWheel(panel: HTMLElement): void {
  let field: HTMLInputElement | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function commit() {
    clearTimeout(timer);
    field?.dispatchEvent(new Event('change', { bubbles: true }));
    field = undefined;
  }

  panel.addEventListener(
    'wheel',
    (event) => {
      if (!event.shiftKey && !event.ctrlKey) return;
      const target = event.target as HTMLElement;
      const own = target instanceof HTMLInputElement && target.type === 'number' ? target : undefined;
      const isSlider = target instanceof HTMLInputElement && target.type === 'range';
      const found =
        own ??
        (isSlider
          ? target.closest('[data-row]')?.querySelector<HTMLInputElement>('[type=number]')
          : undefined);
      if (!found || found.disabled || found.readOnly) return;
      event.preventDefault();
      const up = -notchesOf(event);
      if (up === 0) return;
      if (field !== found) commit();
      field = found;
      const limit = (text: string, none: number) => (text === '' ? none : Number(text));
      const next = clamp(
        (Number(found.value) || 0) + up * (event.ctrlKey ? CTRL_STEP : FINE_STEP),
        limit(found.min, Number.NEGATIVE_INFINITY),
        limit(found.max, Number.POSITIVE_INFINITY),
      );
      found.value = String(Math.round(next * 100) / 100);
      found.dispatchEvent(new Event('input', { bubbles: true }));
      clearTimeout(timer);
      timer = setTimeout(commit, PAUSE);
    },
    { passive: false },
  );
}
