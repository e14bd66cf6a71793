/** Way of a touchpad that counts as one notch, px. */
const NOTCH = 100;
/** The same for two fingers that spread on it, which the browser tells as a wheel turned with Ctrl: a sixth further, px. */
const PINCH_NOTCH = 16;
/** What the browser counts for a notch of a mouse, however far the system's settings let it scroll. */
const NOTCH_COUNT = 120;
/** A mouse that scrolls by single lines turns 33 px; less is no notch, whatever was counted for it. */
const LEAST_NOTCH = 30;
/** After a pause like this a turn begins anew, ms. */
const PAUSE = 500;

type Turn = Pick<
  WheelEvent,
  'deltaX' | 'deltaY' | 'deltaMode' | 'shiftKey' | 'ctrlKey' | 'timeStamp' | 'currentTarget'
> & {
  wheelDeltaX?: number;
  wheelDeltaY?: number;
};

/** What was turned last over each element and has not made a notch yet, px, and when, ms. */
const rests = new WeakMap<EventTarget, { way: number; at: number }>();

/**
 * Notches by which this event turns the wheel; down is positive. A mouse's own count at once, the small movements of
 * touchpads and finely turning wheels as soon as they add up to one. Each event is to be asked about once.
 */
export function notchesOf(event: Turn): number {
  // With Shift some systems turn the wheel sideways.
  const isAside = event.shiftKey && event.deltaY === 0;
  const way = inPixels(event, isAside ? event.deltaX : event.deltaY, NOTCH);
  // Fingers that stray sideways for a moment go on afterwards.
  if (way === 0) return 0;
  const count = Math.abs((isAside ? event.wheelDeltaX : event.wheelDeltaY) ?? 0);
  const whole = wholeNotches(Math.abs(way), count);
  const isPinch = event.ctrlKey && whole === 0 && count === NOTCH_COUNT;
  const turned = whole > 0 ? Math.sign(way) * whole * NOTCH : isPinch ? (way * NOTCH) / PINCH_NOTCH : way;
  const place = event.currentTarget!;
  const rest = rests.get(place);
  const goesOn = rest && event.timeStamp - rest.at < PAUSE && rest.way * way > 0;
  const sum = turned + (goesOn ? rest.way : 0);
  rests.set(place, { way: sum % NOTCH, at: event.timeStamp });
  return Math.trunc(sum / NOTCH);
}

function wholeNotches(way: number, count: number): number {
  // On a Mac a touchpad moves by whole pixels, a mouse by 4.0002 and more.
  if (count > 0 && count === Math.trunc(way * 3)) return Number.isInteger(way) ? 0 : 1;
  const notches = count / NOTCH_COUNT;
  return Number.isInteger(notches) && way >= notches * LEAST_NOTCH ? notches : 0;
}

/** A distance that the wheel was turned, px: some systems tell it in lines or pages. */
export function inPixels({ deltaMode }: Pick<WheelEvent, 'deltaMode'>, delta: number, page: number): number {
  return delta * [1, NOTCH / 3, page][deltaMode];
}
