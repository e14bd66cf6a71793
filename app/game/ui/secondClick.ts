/** What a press means something to. Elsewhere it is for the very element under the pointer. */
const CONTROLS = 'button, label, input, select, textarea, tr, article, [data-stack]';

/** Whoever presses this soon after a change has not seen it yet, ms. */
const UNSEEN = 400;
/** He has where he waits for it, ms: who works through a list presses in one place as soon as the next row is there. */
const UNSEEN_AWAITED = 200;
/** A press is followed by its effect within this time, also on a slow line, ms. */
const AWAITING = 3000;
/** A hand that presses moves no further, px. */
const RESTING = 4;
/** A turn of the wheel or a choice changes the page for so long, ms. */
const CHANGING = 300;

/** What the presses of this series have met, each with the face that it had first. */
const met = new Map<Element, string>();
/** Those of them that have heard a press. */
const heard = new Set<Element>();
let pressed: Element | null = null;
/** The last press that was heard. */
let last: MouseEvent | undefined;
let isLeftOver = false;
let isRepeated = false;

interface Look {
  box: DOMRect;
  deed: string;
}
/** What a window showed before it was changed. */
interface Sight {
  root: Element;
  controls: ReadonlyMap<Element, Look>;
  /** When the change came on the screen, ms. */
  goneAt: number;
}
/** Those that somebody may still have in mind, the oldest first. */
let sights: readonly Sight[] = [];
/** When the player himself has last changed the page without a press, ms. */
let changedAt = Number.NEGATIVE_INFINITY;

/**
 * A press belongs to what was there when one decided on it. The second click of a double click is kept from the page
 * where the first one has put another control under the pointer, or has given it another meaning, and so is every press
 * that meets what others have just put there. Any other counts, however quickly it follows: the third one may be for the
 * next row of a list.
 */
export function watchSecondClicks(): void {
  addEventListener('mousedown', onPress, { capture: true });
  for (const type of ['click', 'dblclick'] as const) addEventListener(type, onClick, { capture: true });
  const onChange = () => {
    changedAt = performance.now();
    sights = [];
  };
  for (const type of ['wheel', 'change']) addEventListener(type, onChange, { capture: true, passive: true });
}

/** To be called before a window is drawn for what others have done, or the server by itself. */
export function rememberSight(root: Element): void {
  const now = performance.now();
  sights = sights.filter(({ goneAt }) => now - goneAt < UNSEEN);
  const isOnScreen = sights.some((sight) => sight.root === root && sight.goneAt === Number.POSITIVE_INFINITY);
  if (isOnScreen || now - changedAt < CHANGING) return;
  const controls = new Map<Element, Look>();
  for (const control of root.querySelectorAll(CONTROLS)) {
    const box = control.getBoundingClientRect();
    if (box.bottom > 0 && box.top < innerHeight) controls.set(control, { box, deed: deedOf(control) });
  }
  const sight = { root, controls, goneAt: Number.POSITIVE_INFINITY };
  sights = [...sights, sight];
  // A frame of a slow machine is on the screen long after it was begun.
  requestAnimationFrame(() =>
    setTimeout(() => {
      sight.goneAt = performance.now();
    }),
  );
}

/** Whether a control has come under the pointer, or to its meaning, only just before a press. */
function isUnseen(control: Element, press: MouseEvent): boolean {
  const unseen = isAwaiting(press) ? UNSEEN_AWAITED : UNSEEN;
  const sight = sights.find(
    ({ root, goneAt }) => press.timeStamp - goneAt < unseen && root.contains(control),
  );
  if (!sight) return false;
  const before = sight.controls.get(control);
  if (before && before.deed !== deedOf(control)) return true;
  // A key has no place.
  if (press.detail === 0) return false;
  const { clientX: x, clientY: y } = press;
  const wasThere = ({ box }: Look) => x >= box.left && x < box.right && y >= box.top && y < box.bottom;
  return before ? !wasThere(before) : [...sight.controls.values()].some(wasThere);
}

/** Whether the last press was in the same place, and what it does may be only just to be seen. */
const isAwaiting = ({ clientX, clientY, timeStamp }: MouseEvent) =>
  last !== undefined &&
  timeStamp - last.timeStamp < AWAITING &&
  Math.hypot(clientX - last.clientX, clientY - last.clientY) < RESTING;

function onClick(event: MouseEvent) {
  // Clicks by a key have no count, and neither have those by code.
  const isByKey = event.detail === 0 && event.isTrusted;
  if (isByKey ? isUnseen(event.target as Element, event) : isLeftOver && event.detail > 0) swallow(event);
  // What one changes oneself is expected.
  else sights = [];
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
  const isOther = control !== pressed || (face !== first && !event.shiftKey);
  isLeftOver = (event.detail > 1 && isOther) || isUnseen(control, event);
  met.set(control, first);
  pressed = control;
  isRepeated = heard.has(control);
  if (isLeftOver) swallow(event);
  else {
    heard.add(control);
    last = event;
    sights = [];
  }
}

/** What the player reads on a control, but for figures: they may count the presses. */
function faceOf(control: Element): string {
  const marks = ['title', 'aria-label', 'aria-pressed'].map((name) => control.getAttribute(name));
  const isOn = control.matches('input:checked, :has(input:checked)');
  return [control.textContent, ...marks, isOn].join('\n').replace(/\d[\d.,]*/g, '');
}

/** What a press does at once, as it stands on the control. A box is ticked before its click is heard. */
const deedOf = (control: Element) => (control.matches('input, select, tr, article') ? '' : faceOf(control));

function swallow(event: Event) {
  event.preventDefault();
  event.stopImmediatePropagation();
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
