/*
 * Plays lists of pointer steps into the canvas input and compares the calls that come out of it
 * with a short text. The environment is a set of recorders, so the tests cover the decisions
 * between drawing, moving, zooming and tapping, without a canvas or a browser.
 */
import { expect, test } from 'vitest';
import { createCanvasInput, type Pointer } from './canvasInput';

type Kind = 'touch' | 'pen' | 'mouse';
/** What happens: how, which pointer, where, when in ms; a pen's barrel button counts as held with `barrel`. */
type Step = [
  what: 'down' | 'move' | 'up' | 'cancel' | 'hover',
  id: number,
  x: number,
  at: number,
  barrel?: true,
];

/** Fingers are 1 to 3, the pen is 8, the mouse 9. */
const kindOf = (id: number): Kind => (id === 8 ? 'pen' : id === 9 ? 'mouse' : 'touch');

/**
 * Answers the names of the calls in order. `fingersDraw` is false where a pen has been used, and a
 * table row that leaves it out gets true.
 */
function play(steps: readonly Step[], fingersDraw = true) {
  const calls: string[] = [];
  const note = (name: string) => () => void calls.push(name);
  // The zoom stays at 1, because `zoomAt` is recorded and not carried out.
  const view = { zoom: 1, pan: note('pan'), zoomAt: note('zoom'), moveRing() {}, hideRing() {} };
  const input = createCanvasInput<Pointer>({
    fingersDraw: () => fingersDraw,
    penSeen() {},
    startDraw() {
      calls.push('start');
      return true;
    },
    drawMove: note('draw'),
    finish: note('finish'),
    cancelLive: note('cancel'),
    undo: note('undo'),
    redoDo: note('redo'),
    view,
  });
  for (const [what, id, x, at, barrel] of steps) {
    // A barrel press shows in `button` alone, as 2; `buttons` stays 1 for all steps.
    const button = barrel ? 2 : 0;
    const pointer = { pointerId: id, pointerType: kindOf(id), clientX: x, clientY: 0, button, buttons: 1 };
    const event = { ...pointer, timeStamp: at, type: what === 'cancel' ? 'pointercancel' : `pointer${what}` };
    // Hovering goes to `seePen` alone, and a cancelled pointer goes to `up`, which tells it from a
    // lifted one by the event type.
    if (what === 'hover') input.seePen(event);
    else input[what === 'cancel' ? 'up' : what](event);
  }
  // Runs of the same call shrink to one name with a mark: 'start draw draw finish' becomes 'start
  // draw… finish'.
  return calls.join(' ').replace(/\b(\w+)( \1)+\b/g, '$1…');
}

/**
 * Lasts 120 ms from the first finger down to the last one up, without movement, and so is well
 * within the limits of 320 ms and 16 px.
 */
const twoFingerTap: Step[] = [
  ['down', 1, 0, 1000],
  ['down', 2, 90, 1020],
  ['up', 1, 0, 1100],
  ['up', 2, 90, 1120],
];

// The times are chosen against the limits of the input. The long touch lasts 400 ms and fails the
// 320 ms for a tap. The pen hovers at 900, so fingers at 1000 fall within its 500 ms and are
// ignored. In the gesture the second finger goes from 90 to 190 while the first rests at 9: the
// centre moves by 50 px and the spread grows from 81 to 181, hence one pan and one zoom.
test.each<[string, string, Step[], boolean?]>([
  [
    'one finger draws',
    'start draw finish',
    [
      ['down', 1, 0, 0],
      ['move', 1, 9, 9],
      ['up', 1, 9, 20],
    ],
  ],
  [
    'once a pen was used, it moves the view',
    'pan',
    [
      ['down', 1, 0, 0],
      ['move', 1, 9, 9],
      ['up', 1, 9, 20],
    ],
    false,
  ],
  [
    'a second finger turns the stroke into a gesture',
    'start draw cancel pan zoom',
    [
      ['down', 1, 0, 0],
      ['move', 1, 9, 9],
      ['down', 2, 90, 20],
      ['move', 2, 190, 400],
      ['up', 1, 9, 500],
      ['up', 2, 190, 510],
    ],
  ],
  ['two fingers tap to undo', 'start cancel undo', twoFingerTap],
  ['three fingers tap to redo', 'redo', [['down', 3, 40, 1000], ...twoFingerTap, ['up', 3, 40, 1130]], false],
  ['a long touch is no tap', '', [...twoFingerTap.slice(0, 3), ['up', 2, 90, 1400]], false],
  [
    'a touch that the system takes is no tap',
    '',
    [...twoFingerTap.slice(0, 3), ['cancel', 2, 90, 1120]],
    false,
  ],
  [
    'the palm does nothing while the pen hovers',
    'start finish',
    [
      ['hover', 8, 0, 900],
      ...twoFingerTap,
      ['down', 8, 0, 1200],
      ['down', 1, 0, 1250],
      ['move', 1, 50, 1260],
      ['up', 8, 0, 1300],
    ],
  ],
  [
    'the barrel button moves the view',
    'pan',
    [
      ['down', 8, 0, 0, true],
      ['move', 8, 9, 9],
      ['up', 8, 9, 20],
    ],
  ],
  [
    'the right mouse button does nothing',
    '',
    [
      ['down', 9, 0, 0, true],
      ['move', 9, 9, 9],
      ['up', 9, 9, 20],
    ],
  ],
  [
    'a cancelled stroke is kept',
    'start draw finish',
    [
      ['down', 9, 0, 0],
      ['move', 9, 9, 9],
      ['cancel', 9, 9, 20],
    ],
  ],
])('%s', (_, expected, steps, fingersDraw) => {
  expect(play(steps, fingersDraw)).toBe(expected);
});
