import { expect, test, vi } from 'vitest';
import { createAnswers } from './answers';

vi.useFakeTimers();
const sorted = (answers: ReturnType<typeof createAnswers>, ...fields: Record<string, unknown>[]) =>
  fields.map((message) => answers.sort({ t: 'mob', ...message }));

test('only an awaited command has the lists asked for again, and a list from before it is old', () => {
  const answers = createAnswers();
  const squads = { squads: [{}] };
  const empty = { msg: 'Keine Regionen' };
  expect(sorted(answers, {}, empty, squads)).toEqual([undefined, undefined, undefined]);
  answers.commanded();
  expect(sorted(answers, {}, squads, { msg: 'Trupp gelöscht' }, squads, empty)).toEqual([
    ...['old', 'old', 'done'],
    ...[undefined, undefined],
  ]);
  // One that is never answered holds nothing up for long.
  answers.commanded();
  vi.advanceTimersByTime(3000);
  expect(sorted(answers, squads)).toEqual([undefined]);
});

test('a list that a server leaves out because it is empty is told apart from one that is late', () => {
  const answers = createAnswers();
  sorted(answers, { regions: null }, { squads: [] }, { areas: [], hour: 12 });
  expect(answers.emptied()).toEqual([]);
  sorted(answers, { lists: [] }, { squads: [] }, { hour: 12 }, { peds: [], list: true });
  expect(answers.emptied()).toEqual(['regions', 'areas']);
});
