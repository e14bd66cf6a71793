import { clamp } from '../../sim/math';

/** The part of the way that is left after a sixtieth of a second. */
const LEFT = 0.8;

/** Scrolls, and says so at once: the browser would first show a frame without the cards that are to be made there. */
export function scrollTo(element: HTMLElement, top: number): void {
  element.scrollTop = top;
  element.dispatchEvent(new Event('scroll'));
}

/** Where something stands in the page, px from its top. */
type Span = Pick<HTMLElement, 'offsetTop' | 'offsetHeight'>;

/**
 * Soft scrolling. The browser's own begins anew with every turn of the wheel and hardly moves until the last one; here
 * each turn only leads further.
 */
export function createGlide(scroller: () => HTMLElement | null) {
  let at = 0;
  let to = 0;
  let frame = 0;
  let last = 0;
  /** Where the last step has left the page, px. */
  let left = 0;
  /** What is to be seen in the end. It may move: what lies on the way gets its true height only in passing. */
  let aim: (() => Span) | null = null;

  function step(now: number) {
    const element = scroller();
    // The page may have been moved since, to keep in place what one reads.
    const moved = element ? element.scrollTop - left : 0;
    at += moved;
    to += moved;
    if (element && aim) to = reaching(element, at, aim());
    const way = Math.abs(to - at);
    const share = 1 - LEFT ** (((now - last) * 60) / 1000);
    last = now;
    at = way < 1 ? to : at + Math.sign(to - at) * clamp(way * share, 1, way);
    if (element) {
      scrollTo(element, at);
      left = element.scrollTop;
    }
    frame = element && at !== to ? requestAnimationFrame(step) : 0;
  }

  function start(element: HTMLElement, target: number) {
    to = within(element, target);
    if (frame) return;
    at = element.scrollTop;
    left = at;
    last = performance.now();
    frame = requestAnimationFrame(step);
  }

  return {
    stop() {
      cancelAnimationFrame(frame);
      frame = 0;
    },
    by(distance: number) {
      const element = scroller();
      aim = null;
      if (element) start(element, (frame ? to : element.scrollTop) + distance);
    },
    /** Only as far as it takes to see the whole child; of one that is taller than the view, the end that is nearer. */
    show(child: () => Span) {
      const element = scroller();
      if (!element) return;
      aim = child;
      start(element, reaching(element, frame ? at : element.scrollTop, child()));
    },
  };
}

const within = (element: HTMLElement, top: number) =>
  clamp(top, 0, element.scrollHeight - element.clientHeight);

function reaching(
  element: HTMLElement,
  from: number,
  { offsetTop: top, offsetHeight: height }: Span,
): number {
  const bottom = top + height - element.clientHeight;
  return within(element, clamp(from, Math.min(top, bottom), Math.max(top, bottom)));
}
