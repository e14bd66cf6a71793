import { isSecondClick } from '../ui/secondClick';

/** Keys and forms know no double click: what is wished for again as soon as this was pressed twice by mistake, ms. */
const TWICE = 500;

/** For what nobody means twice: tells whether a press makes the wish, or only repeats the last one. */
export function createOnce(): (wish: string) => boolean {
  let last = '';
  let pressedAt = Number.NEGATIVE_INFINITY;

  return (wish) => {
    const now = performance.now();
    const isAgain = isSecondClick() || (wish === last && now - pressedAt < TWICE);
    last = wish;
    // A key that is held goes on repeating it.
    pressedAt = now;
    return !isAgain;
  };
}
