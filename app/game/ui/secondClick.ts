/** What a press means something to. Elsewhere it is for the very element under the pointer. */
const CONTROLS = 'button, label, input, select, textarea, tr, article, [data-stack]';

/** Whoever presses this soon after a row has moved has not seen it yet, ms. */
const UNSEEN = 300;

/** What the presses of this series have met, each with the face that it had first. */
const met = new Map<Element, string>();
/** Those of them that have heard a press. */
const heard = new Set<Element>();
let pressed: Element | null = null;
let isLeftOver = false;
let isRepeated = false;

/**
 * A press belongs to what was there when it began. The second click of a double click is kept from the page where the
 * first one has put another control under the pointer, or has given it another meaning. Every other press counts,
 * however quickly it follows: the third one may be for the next row of a list.
 */
export function watchSecondClicks(): void {
  addEventListener('mousedown', onPress, { capture: true });
  for (const type of ['click', 'dblclick'] as const) {
    // Clicks by a key or by code have no count.
    addEventListener(type, (event) => isLeftOver && event.detail > 0 && swallow(event), { capture: true });
  }
}

function onPress(event: MouseEvent) {
  // The other buttons are keys.
  if (!(event.target instanceof Element) || (event.button !== 0 && event.button !== 2)) return;
  if (event.detail < 2) {
    met.clear();
    heard.clear();
  }
  const control = event.target.closest(CONTROLS) ?? event.target;
  const face = control.matches(CONTROLS) ? faceOf(control) : '';
  const first = met.get(control) ?? face;
  // With Shift a press counts pieces, and the first of them may add a text.
  isLeftOver = event.detail > 1 && (control !== pressed || (face !== first && !event.shiftKey));
  met.set(control, first);
  pressed = control;
  isRepeated = heard.has(control);
  if (isLeftOver) swallow(event);
  else heard.add(control);
}

/** What the player reads on a control, but for figures: they may count the presses. */
function faceOf(control: Element): string {
  const marks = ['title', 'aria-label', 'aria-pressed'].map((name) => control.getAttribute(name));
  const isOn = control.matches('input:checked, :has(input:checked)');
  return [control.textContent, ...marks, isOn].join('\n').replace(/\d[\d.,]*/g, '');
}

function swallow(event: Event) {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** For a row that others may have put under the pointer: it hears no press until that was seen. */
export function settle(row: Element | null): void {
  row?.animate({ pointerEvents: ['none', 'none'] }, UNSEEN);
}

/** Whether the press that is being handled belongs to a double click, whatever it meets: for payments. */
export function isInSeries(): boolean {
  const clicks = (globalThis.event as UIEvent | undefined)?.detail;
  return clicks !== undefined && clicks > 1;
}

/**
 * Whether the press that is being handled completes a double click: for what one may mean again and again, such as
 * deleting what has moved up, but not twice at once.
 */
export const isDoubleClick = (): boolean => (globalThis.event as UIEvent | undefined)?.detail === 2;

/**
 * Whether the press that is being handled repeats one on the same control: for what nobody means twice. The control of
 * the next row hears its own first press.
 */
export const isSecondClick = (): boolean => isInSeries() && isRepeated;
