import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createOwed } from './owed';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Asks, hears (`err`: a refusal), and tells what was refused in the end. */
function play(...steps: (readonly ['ask' | 'hear', Record<string, unknown>])[]) {
  const refused: unknown[] = [];
  const late: unknown[] = [];
  const owed = createOwed({
    refused: ({ fields }) => refused.push(fields.a),
    late: ({ fields }) => late.push(fields.a),
  });
  for (const [step, fields] of steps) {
    if (step === 'ask') owed.asked(fields);
    else if (fields.a === 'err') owed.heardRefusal();
    else owed.heard({ t: 'tf', ...fields });
  }
  return { refused, late, owed };
}

const err = ['hear', { a: 'err' }] as const;
const ask = (a: string, fields = {}) => ['ask', { a, ...fields }] as const;
const hear = (a: string, fields = {}) => ['hear', { a, ...fields }] as const;

test.each([
  ['past lists, which nobody refuses', [ask('feed'), ask('dm', { uid: 7 }), err], ['dm']],
  ['past the own profile', [ask('profile'), ask('avatarimg'), err], ['avatarimg']],
  ['the oldest that is out', [ask('view', { id: 1 }), ask('dmsend', { uid: 7 }), err], ['view']],
  [
    'the next one if that is answered after all',
    [ask('dmsend', { uid: 7 }), ask('view', { id: 1 }), err, hear('dmsent', { uid: 7 })],
    ['dmsend', 'view'],
  ],
  ['an upload last', [ask('postimg', { i: 0 }), ask('dmsend', { uid: 7 }), err, err], ['dmsend', 'postimg']],
  [
    'the first try, not the second',
    [ask('like', { id: 1 }), err, ask('like', { id: 1 }), hear('liked', { id: 1 })],
    ['like'],
  ],
])('a refusal stands for %s', (_, steps, refused) => {
  const told = play(...steps);
  expect(told.refused).toEqual(refused);
  // Nor is it told a second time, as lost.
  vi.runAllTimers();
  expect(told.late).not.toEqual(expect.arrayContaining(refused));
});

test('an answer settles the wish that is about the same, and knows what has overtaken it', () => {
  const { owed } = play(
    ask('dmsend', { uid: 7, text: 'hi' }),
    ask('dmsend', { uid: 8, text: 'yo' }),
    ask('like', { id: 1 }),
    hear('dmsent', { uid: 8, m: { text: 'yo' } }),
    hear('liked', { id: 2 }),
  );
  expect(owed.isOut({ a: 'dmsend', uid: 7 })).toBe(true);
  expect(owed.isOut({ a: 'dmsend', uid: 8 })).toBe(false);
  expect(owed.isOut({ a: 'like', id: 1 })).toBe(true);
  const wish = owed.heard({ t: 'tf', a: 'dmsent', uid: 7, m: { text: 'Hi!' } });
  expect(wish?.since.map(({ a }) => a)).toEqual(['dmsent', 'liked']);
  expect(owed.heard({ t: 'tf', a: 'dmsent', uid: 7, m: { text: 'Hi!' } })).toBeNull();
});

test('a message that is sent again after its answer was lost waits for nothing once it is answered', () => {
  const { owed } = play(ask('dmsend', { uid: 7, text: 'hi' }));
  vi.advanceTimersByTime(15_000);
  owed.asked({ a: 'dmsend', uid: 7, text: 'hi' });
  owed.heard({ t: 'tf', a: 'dmsent', uid: 7, m: { text: 'hi' } });
  expect(owed.isOut({ a: 'dmsend', uid: 7 })).toBe(false);
});

test('who gets no answer waits no longer, for pictures longest', () => {
  const { refused, late, owed } = play(ask('postimg', { i: 0 }), ask('dmsend', { uid: 7, text: 'hi' }));
  vi.advanceTimersByTime(15_000);
  expect([late, owed.isDue()]).toEqual([['dmsend'], true]);
  vi.advanceTimersByTime(25_000);
  expect([refused, late, owed.isDue()]).toEqual([[], ['dmsend', 'postimg'], false]);
});
