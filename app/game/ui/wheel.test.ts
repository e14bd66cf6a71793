import { expect, test } from 'vitest';
import { notchesOf } from './wheel';

interface Turn {
  x?: number;
  y?: number;
  /** What the browser counts; 120 is a notch. */
  count?: number;
  shift?: boolean;
  ctrl?: boolean;
  mode?: number;
  /** ms since the last one */
  after?: number;
}

function turn(...turns: Turn[]): number[] {
  const place = new EventTarget();
  let timeStamp = 0;
  return turns.map(({ x = 0, y = 0, count = 0, shift = false, ctrl = false, mode = 0, after = 16 }) => {
    timeStamp += after;
    const [wheelDeltaX, wheelDeltaY] = [-Math.sign(x) * count, -Math.sign(y) * count];
    const way = { deltaX: x, deltaY: y, deltaMode: mode, wheelDeltaX, wheelDeltaY };
    return notchesOf({ ...way, shiftKey: shift, ctrlKey: ctrl, timeStamp, currentTarget: place }) + 0;
  });
}

const times = (count: number, what: Turn): Turn[] => Array(count).fill(what);

test.each<[string, Turn[], number[]]>([
  ['notches of a mouse, however quickly', times(3, { y: 100, count: 120, after: 1 }), [1, 1, 1]],
  ['two that a busy page hears as one', [{ y: -200, count: 240 }], [-2]],
  ['a mouse that scrolls by single lines', times(2, { y: 33.3, count: 120 }), [1, 1]],
  ['one that scrolls by ten', times(2, { y: 333, count: 120 }), [1, 1]],
  ['one that scrolls by pages', times(2, { y: 1, count: 120, mode: 2 }), [1, 1]],
  ['lines without a count', times(2, { y: 3, mode: 1 }), [1, 1]],
  [
    'a mouse on a Mac',
    [...times(2, { y: 4.000244140625, count: 12 }), { y: 20.00122, count: 60 }],
    [1, 1, 1],
  ],
  ['a wheel with eight steps to a notch', times(9, { y: 12.5, count: 15 }), [0, 0, 0, 0, 0, 0, 0, 1, 0]],
  ['a touchpad', times(5, { y: 40.5, count: 40 }), [0, 0, 1, 0, 1]],
  ['a touchpad on a Mac', times(5, { y: 40, count: 120 }), [0, 0, 1, 0, 1]],
  ['its smallest movements', times(3, { y: 0.5 }), [0, 0, 0]],
  ['small movements that count as notches', times(4, { y: 25, count: 120 }), [0, 0, 0, 1]],
  ['the other way: what was turned before counts no more', [{ y: 90 }, { y: -20 }, { y: 90 }], [0, 0, 0]],
  ['a rest from long ago', [{ y: 90 }, { y: 20, after: 2000 }], [0, 0]],
  ['steps of a free wheel, heard together', [50, 100, 50].map((y) => ({ y, count: y * 1.2 })), [0, 1, 1]],
  ['fingers that stray sideways', [{ y: 60 }, { x: 5 }, { y: 60 }], [0, 0, 1]],
  ['fingers that spread', times(5, { y: -4, count: 120, ctrl: true }), [0, 0, 0, -1, 0]],
  ['Shift, which turns it sideways', [{ x: -100, count: 120, shift: true }], [-1]],
  ['a sideways movement', times(3, { x: 100, count: 120 }), [0, 0, 0]],
])('%s', (_, turns, notches) => expect(turn(...turns)).toEqual(notches));
