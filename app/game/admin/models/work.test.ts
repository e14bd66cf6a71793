/*
 * Checks how createWork counts undo steps, saved changes and chosen parts, together with the real
 * history and selection code. Each test opens its own work on the shared two-part bench, moves the
 * first part with `move` and reads its x back with `place`.
 */
import { expect, test } from 'vitest';
import type { ModelKinds } from '../../models/types';
import type { Entry } from './entries';
import { NOTHING, several } from './selection';
import { createWork } from './work';

const bench: Entry = {
  kind: 'prop',
  code: 'mp_bench',
  name: 'Bench',
  model: { parts: [{ x: 0 }, { x: 1 }] },
};

function opened() {
  const work = createWork(() => {});
  work.open(bench);
  return work;
}

const move = (work: ReturnType<typeof createWork>, x: number, gesture?: string) =>
  work.setParts([{ x }, ...work.entry!.model.parts.slice(1)], gesture);
const place = (work: ReturnType<typeof createWork>) => work.entry!.model.parts[0].x;

test('one drag is one step; a change after an undo ends what could be done again', () => {
  const work = opened();
  // Three moves of one gesture keep only the state before the first, so a single undo leads from 3
  // to 0. endGesture makes the next 'x' a step of its own.
  for (const x of [1, 2, 3]) move(work, x, 'x');
  work.endGesture();
  move(work, 4, 'x');
  work.undo();
  expect(place(work)).toBe(3);
  work.undo();
  expect([place(work), work.canUndo]).toEqual([0, false]);
  work.redo();
  move(work, 9);
  expect(work.canRedo).toBe(false);
  // More steps than the history holds: the oldest fall out and 80 remain.
  for (let x = 0; x < 100; x++) move(work, x);
  let steps = 0;
  for (; work.canUndo; steps++) work.undo();
  expect(steps).toBe(80);
});

test('undo leaves a name that was written meanwhile', () => {
  const work = opened();
  const named = (name: string) => ({ ...work.entry!.model, name }) as ModelKinds['tool'];
  work.open({ ...bench, model: named('Can') });
  move(work, 1);
  // set bypasses the history. The undo brings back the model named 'Can', but the present name is
  // laid over it.
  work.set({ name: 'Long can', model: named('Long can') });
  work.undo();
  expect([place(work), work.entry?.name, work.entry?.model]).toMatchObject([
    0,
    'Long can',
    { name: 'Long can' },
  ]);
});

test('only what was sent counts as saved', () => {
  const work = opened();
  expect(work.dirty).toBe(false);
  move(work, 1);
  // Opening makes the count 1 and the first move 2, which is sent. The second move makes it 3, so
  // settling 2 still leaves something unsaved.
  const sent = work.changes;
  move(work, 2);
  work.settle(sent);
  expect(work.dirty).toBe(true);
  work.settle(work.changes);
  expect(work.dirty).toBe(false);
});

test('a list of another length leaves one part chosen, a locked entry none', () => {
  const work = opened();
  work.select(several([0, 1], 1));
  move(work, 3);
  expect(work.selection.parts).toEqual([0, 1]);
  // Index 1 no longer exists in a list of one part, so the selection shrinks to index 0.
  work.setParts([{}]);
  expect(work.selection.parts).toEqual([0]);
  work.open({ ...bench, lockedParts: [{}] });
  work.select(several([0], 0));
  expect(work.selection).toBe(NOTHING);
});
