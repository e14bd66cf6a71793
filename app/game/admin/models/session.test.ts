import { beforeEach, expect, test, vi } from 'vitest';
import type { Message } from '../../wire';
import type { ItemRow } from './data';
import { createMemory } from './desk';
import { createSession } from './session';
import { createWork } from './work';

/** What the administrator answers, and what happens while he thinks. */
let answer: () => boolean;
vi.mock('../../dialog', () => ({ uiConfirm: async () => answer() }));

const box = (x: number) => ({ s: 'box', x, sx: 1, sy: 1, sz: 1 });
const bench = { name: 'Bench', cat: 'Eigene', parts: [box(0), box(2)], col: [] };
const snack: ItemRow = { code: 'snack', name: 'Crisps', w: 1, h: 1, buy_price: 2 };

let models: Record<string, Record<string, unknown>>;
let items: ItemRow[];
let sent: Message[];
let notes: string[];
let work: ReturnType<typeof createWork>;
let session: ReturnType<typeof createSession>;

const hear = (a: string, fields = {}) => session.hear({ t: 'md', a, ...fields });
const data = () => hear('data', { models, items });
const parts = () => work.entry!.model.parts;
const move = (x: number) => work.setParts(parts().with(0, { ...parts()[0], x }));

beforeEach(async () => {
  vi.useFakeTimers();
  answer = () => true;
  models = { prop: { mp_bench: bench, mp_lamp: { ...bench, name: 'Lamp' } } };
  items = [snack];
  [sent, notes] = [[], []];
  work = createWork(() => {});
  session = createSession({
    ...{ work, memory: createMemory(), redraw() {}, onOpened() {} },
    send: (message) => sent.push(message) > 0,
    note: (text) => void notes.push(text),
  });
  data();
  await session.switchKind('prop');
  await session.choose('mp_bench');
});

test('a save that is answered late counts for what was sent, and only for its own entry', async () => {
  move(1);
  await session.save();
  expect(sent.at(-1)).toMatchObject({ a: 'save', kind: 'prop', code: 'mp_bench' });
  await session.save();
  expect(sent.filter(({ a }) => a === 'save')).toHaveLength(1);
  move(2);
  hear('saved');
  expect(session.dirty).toBe(true);

  await session.save();
  await session.choose('mp_lamp');
  move(3);
  hear('saved');
  expect([work.entry?.code, session.dirty]).toEqual(['mp_lamp', true]);
});

test('a new entry outlives the refresh of another administrator, and gets its code', async () => {
  session.start({ kind: 'prop', name: 'Fence', model: { parts: [box(0) as object] } });
  data();
  expect(work.entry?.name).toBe('Fence');
  await session.save();
  expect(sent.at(-1)).toMatchObject({ a: 'newprop', name: 'Fence' });
  move(4);
  hear('created', { kind: 'prop', code: 'mp_fence' });
  expect([work.entry?.code, session.dirty]).toEqual(['mp_fence', true]);
});

test('what others change or delete takes no unsaved work away', () => {
  work.select({ active: 1, parts: [1], anchor: 1 });
  models.prop.mp_lamp = { ...bench, name: 'Lantern' };
  data();
  // It was about something else: the selection stays.
  expect(work.selection.active).toBe(1);
  move(7);
  delete models.prop.mp_bench;
  data();
  expect([parts()[0].x, work.entry?.code]).toEqual([7, undefined]);
  expect(notes.at(-1)).toContain('gelöscht');
});

test('whoever replaces what another administrator has saved is told so, but not of his own saves', async () => {
  move(1);
  await session.save();
  move(2);
  hear('saved');
  models.prop.mp_bench = { ...bench, parts: [box(1), box(2)] };
  data();
  expect(notes.at(-1)).toContain('Gespeichert');
  models.prop.mp_bench = { ...bench, parts: [box(8), box(9)] };
  data();
  expect(notes.at(-1)).toContain('anderswo');
  expect(parts()[0].x).toBe(2);
});

test('a question about one entry does nothing to the next', async () => {
  answer = () => {
    work.open({ kind: 'prop', code: 'mp_lamp', name: 'Lamp', model: { parts: [] } });
    return true;
  };
  const before = sent.length;
  await session.remove();
  await session.choose('mp_bench');
  await session.reset();
  expect(sent).toHaveLength(before);
});

test('saving asks before players’ paint moves', async () => {
  answer = () => false;
  work.setParts([...parts(), box(5) as object]);
  await session.save();
  expect(sent.at(-1)?.a).toBe('save');
  hear('saved');
  work.setParts(parts().slice(1));
  await session.save();
  expect(sent.at(-1)?.a).toBe('get');
});

test('edited values of an item are unsaved work until the server has them', async () => {
  await session.switchKind('item');
  await session.choose('snack');
  expect(session.dirty).toBe(false);
  work.set({ item: { ...work.entry!.item!, buy_price: 9 } }, { unsaved: false });
  data();
  expect([session.dirty, work.entry?.item?.buy_price]).toEqual([true, 9]);
  session.ask({ a: 'itemstats' }, 'values');
  hear('ok', { text: 'Saved' });
  expect(session.dirty).toBe(false);
});

test('a model that others have saved shows up once the values beside it are no longer changed', async () => {
  await session.switchKind('item');
  await session.choose('snack');
  const price = (buy_price: number) =>
    work.set({ item: { ...work.entry!.item!, buy_price } }, { unsaved: false });
  price(9);
  models.item = { snack: { parts: [box(5)] } };
  data();
  price(2);
  data();
  expect(parts()).toMatchObject([{ x: 5 }]);
});

test('who works on a skin is not told that its thing was saved', async () => {
  models.vehicle = { bike: { parts: [box(0)] } };
  data();
  await session.switchKind('vehicle');
  await session.choose('bike');
  work.open({ ...work.entry!, skin: { code: 'skin_red', name: 'Red' } });
  move(1);
  models.vehicle.bike = { parts: [box(8)] };
  data();
  expect(notes).toEqual([]);
});

test('values that are changed while the server makes an item stay', async () => {
  const item = { ...snack, code: '' };
  session.start({ kind: 'item', name: 'Crisps', model: { parts: [{}] }, item });
  await session.save();
  work.set({ item: { ...item, buy_price: 7 } });
  hear('created', { kind: 'item', code: 'item_1' });
  items = [{ ...snack, code: 'item_1' }];
  data();
  expect([work.entry?.item?.buy_price, session.valuesChanged]).toEqual([7, true]);
});

test('without an answer the editor can be used again and says so; lost work comes back with the data', async () => {
  move(1);
  session.ask({ a: 'save' }, 'entry');
  expect(session.busy).toBe(true);
  vi.advanceTimersByTime(15_000);
  expect([session.busy, session.dirty]).toEqual([false, true]);
  expect(notes.at(-1)).toContain('Keine Antwort');

  const draft = JSON.parse(JSON.stringify(session.unsaved()));
  work.close();
  session.resume(draft);
  expect([parts()[0].x, session.dirty, session.kind]).toEqual([1, true, 'prop']);
  // No paint has moved, so nothing is asked.
  answer = () => false;
  await session.save();
  expect(sent.at(-1)?.a).toBe('save');
});
