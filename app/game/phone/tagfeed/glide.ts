import { clamp } from '../../sim/math';

/** The part of the remaining way that a frame goes. */
const SHARE = 0.2;

/**
 * Soft scrolling. The browser's own begins anew with every turn of the wheel and hardly moves until the last one; here
 * each turn only leads further.
 */
export function createGlide(scroller: () => HTMLElement | null) {
  let at = 0;
  let to = 0;
  let frame = 0;

  function step() {
    const left = to - at;
    at = Math.abs(left) < 1 ? to : at + Math.sign(left) * Math.max(1, Math.abs(left) * SHARE);
    const element = scroller();
    if (element) element.scrollTop = at;
    frame = element && at !== to ? requestAnimationFrame(step) : 0;
  }

  function start(element: HTMLElement, target: number) {
    to = clamp(target, 0, element.scrollHeight - element.clientHeight);
    if (frame) return;
    at = element.scrollTop;
    frame = requestAnimationFrame(step);
  }

  return {
    stop() {
      cancelAnimationFrame(frame);
      frame = 0;
    },
    by(distance: number) {
      const element = scroller();
      if (element) start(element, (frame ? to : element.scrollTop) + distance);
    },
    /** Only as far as it takes to see the whole child. */
    show({ offsetTop: top, offsetHeight: height }: HTMLElement) {
      const element = scroller();
      if (!element) return;
      const from = frame ? to : element.scrollTop;
      start(element, Math.min(top, Math.max(from, top + height - element.clientHeight)));
    },
  };
}
