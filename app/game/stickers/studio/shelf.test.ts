/*
 * Tests the shelf without a server: each test calls its methods and hands in the answers itself,
 * in whatever order or delay the case needs. What the shelf sends, says and loads is recorded by
 * `setUp`, which makes a fresh shelf at each call. Fake timers let the waiting time of a save pass
 * at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { packStrokes, toB64 } from '../../graffiti/motif';
import { encodeStrokeStandalone, MARKER_CAP } from '../../paint/StrokeCodec';
import { createShelf } from './shelf';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const look = { cap: MARKER_CAP, r: 9, g: 9, b: 9, size: 6, flow: 255, dense: true, tilt: null };
/**
 * A real encoded stroke, because `onData` decodes each one before it accepts a design.
 */
const strokes = [encodeStrokeStandalone({ ...look, n: 1, pts: [100, 100, 255] })];
const data = toB64(packStrokes(strokes));
const message = (fields: object) => ({ t: 'npc', ...fields });

function setUp() {
  const sent: Record<string, unknown>[] = [];
  const notices: string[] = [];
  const loaded = vi.fn();
  const shelf = createShelf({
    // `push` returns the new length, so sending counts as successful here.
    send: (a, fields) => sent.push({ a, ...fields }) > 0,
    say: (text) => notices.push(text),
    loaded,
    saved: () => notices.push('Saved'),
    redraw() {},
  });
  return { shelf, sent, notices, loaded, save: () => shelf.save(strokes, 0.25) };
}

test('a design pressed twice is saved once, and keeps its id without a list', () => {
  const { shelf, sent, notices, save } = setUp();
  save();
  save();
  expect(sent).toEqual([{ a: 'sd_save', did: null, name: 'Design', sizeM: 0.25, data }]);
  // Without `designs` the list stays as it is, and the new id is not checked against it.
  shelf.onSaved(message({ did: 7 }));
  save();
  expect(sent[1]).toMatchObject({ did: 7 });
  expect(notices).toEqual(['Saved']);
  shelf.onSaved(message({ did: 7, designs: [{ id: 7 }] }));
  shelf.onList(message({ designs: [{ id: 8 }] }));
  expect(shelf.design.id).toBeNull();
});

test('the id goes to the design that was saved, however late it comes', () => {
  const { shelf, sent, save } = setUp();
  save();
  // The wait ends, but the shelf still remembers which design was sent.
  vi.advanceTimersByTime(15_000);
  expect(shelf.isSaving).toBe(false);
  shelf.startNew();
  shelf.onSaved(message({ did: 7, designs: [{ id: 7 }] }));
  expect(shelf.design.id).toBeNull();
  save();
  shelf.stopWaiting();
  shelf.onSaved(message({ did: 8 }));
  save();
  expect(sent.map(({ did }) => did)).toEqual([null, null, 8]);
});

test('only the design asked for last comes onto the table, and none over a drawing begun since', () => {
  const { shelf, notices, loaded } = setUp();
  const answer = (did: number, text = data) => shelf.onData(message({ did, name: `No ${did}`, data: text }));
  shelf.open(1);
  shelf.open(2);
  answer(1);
  expect(loaded).not.toHaveBeenCalled();
  answer(2);
  // The first answer has used up the request, so this one loads nothing.
  answer(2);
  expect(loaded.mock.calls).toEqual([[{ strokes, edge: 1 }]]);
  shelf.open(3);
  shelf.forgetOpen();
  answer(3);
  expect(shelf.design).toEqual({ id: 2, name: 'No 2' });
  // Damage may show in unpacking or only when a stroke is decoded; either way the design on the
  // table stays.
  for (const broken of ['?', 'AAA=', toB64(packStrokes([new Uint8Array([250, 1])]))]) {
    shelf.open(4);
    answer(4, broken);
  }
  expect(notices).toEqual(['Loaded No 2', ...Array(3).fill('This design is damaged')]);
  expect(shelf.design.id).toBe(2);
});

test('limits and sizes change only for what the server names', () => {
  const { shelf } = setUp();
  // 1 is above the largest usable edge of 0.5 and 'x' is no number, so only 0.1 remains.
  shelf.onList(message({ max: 3, maxStrokes: 100, sizes: [0.1, 1, 'x'] }));
  // Without `max` the other limits are ignored, and an empty offer keeps the old sizes.
  shelf.onList(message({ maxStrokes: 5, sizes: [] }));
  expect(shelf.limits).toEqual({ max: 3, maxStrokes: 100, maxBytes: 150_000 });
  expect(shelf.sizes).toEqual([0.1]);
});

// The draft remembers 3 strokes on the server and holds 1 itself. Either count keeps the id; 5 or
// a missing entry makes it a new design.
test.each<[string, object[], number | null]>([
  ['as it was', [{ id: 7, strokes: 3 }], 7],
  ['saved by the wish whose answer was lost', [{ id: 7, strokes: 1 }], 7],
  ['changed from elsewhere', [{ id: 7, strokes: 5 }], null],
  ['deleted', [{ id: 8, strokes: 3 }], null],
])('a design comes back over a lost connection; the server has it %s', (_, designs, id) => {
  const before = setUp().shelf;
  before.onList(message({ designs: [{ id: 7, strokes: 3 }] }));
  before.open(7);
  before.onData(message({ did: 7, name: 'Tag', data }));
  const kept = JSON.parse(JSON.stringify(before.keep(strokes, 0.12)));
  const { shelf, loaded } = setUp();
  // The list has to come first: `goOn` looks up the server's stroke count in it.
  shelf.onList(message({ designs }));
  shelf.goOn(kept);
  expect(shelf.design).toEqual({ id, name: 'Tag' });
  expect(loaded.mock.calls).toEqual([[{ strokes, edge: 0.12 }]]);
});
