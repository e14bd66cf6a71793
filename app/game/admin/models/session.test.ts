import { beforeEach, expect, test, vi } from 'vitest';
import type { Message } from '../../wire';
import type { ItemRow } from './data';
import { createMemory } from './desk';
import { createSession } from './session';
import { wearing } from './start';
import { createWork } from './work';

/** What the administrator answers, and what happens while he thinks. */
let answer: () => boolean;
vi.mock('../dialog', () => ({ uiConfirm: async () => answer() }));

const box = (x: number) => ({ s: 'box', x, sx: 1, sy: 1, sz: 1 });
const bench = { name: 'Bench', cat: 'Eigene', parts: [box(0), box(2)], col: [] };
const snack: ItemRow = { code: 'snack', name: 'Crisps', w: 1, h: 1, buy_price: 2 };

let models: Record<string, Record<string, unknown>>;
let items: ItemRow[];
let sent: Message[];
let notes: string[];
let memory: ReturnType<typeof createMemory>;
let work: ReturnType<typeof createWork>;
let session: ReturnType<typeof createSession>;
let isPlaced: boolean;

const hear = (a: string, fields = {}) => session.hear({ t: 'md', a, ...fields });
const data = () => hear('data', { models, items });
const parts = () => work.entry!.model.parts;
const move = (x: number) => work.setParts(parts().with(0, { ...parts()[0], x }));

const begin = () =>
  createSession({
    ...{ work, memory, redraw() {}, onOpened() {} },
    isPlaced: () => isPlaced,
    send: (message) => sent.push(message) > 0,
    note: (text) => void notes.push(text),
  });

async function openSnack(changes: Partial<ItemRow>) {
  await session.switchKind('item');
  await session.choose('snack');
  work.set({ item: { ...work.entry!.item!, ...changes } }, { unsaved: false });
}

beforeEach(async () => {
  vi.useFakeTimers();
  answer = () => true;
  models = { prop: { mp_bench: bench, mp_lamp: { ...bench, name: 'Lamp' } } };
  items = [snack];
  [sent, notes] = [[], []];
  work = createWork(() => {});
  memory = createMemory();
  isPlaced = true;
  session = begin();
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
  // Who has not seen the notice is asked.
  data();
  for (const agreed of [false, true]) {
    answer = () => agreed;
    const before = sent.length;
    await session.save();
    expect(sent.length > before).toBe(agreed);
  }
});

test('a save whose answer was lost is known by what the server has', async () => {
  move(1);
  await session.save();
  vi.advanceTimersByTime(15_000);
  models.prop.mp_bench = { ...bench, parts: [box(1), box(2)] };
  data();
  expect([session.dirty, notes.at(-1)]).toEqual([false, '„Bench“ ist gespeichert.']);
});

test('what others save is asked for once, also where only everybody is told', () => {
  for (let i = 0; i < 2; i++) session.onNews();
  vi.advanceTimersByTime(1000);
  expect(sent).toEqual([{ t: 'md', a: 'get' }]);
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
  // Where none stands there is no paint.
  isPlaced = false;
  await session.save();
  expect(sent.at(-1)?.a).toBe('save');
});

test('edited values of an item are unsaved work until the server has them', async () => {
  await session.switchKind('item');
  await session.choose('snack');
  expect(session.dirty).toBe(false);
  work.set({ item: { ...work.entry!.item!, buy_price: 9 } }, { unsaved: false });
  data();
  expect([session.dirty, work.entry?.item?.buy_price]).toEqual([true, 9]);
  session.ask({ a: 'itemstats' });
  hear('ok', { text: 'Saved' });
  expect(session.dirty).toBe(false);
});

test('lost work outlives a second loss before there are data, and is given up only when asked', () => {
  move(1);
  const draft = JSON.parse(JSON.stringify(session.unsaved()));
  for (const isKept of [true, false]) {
    work.close();
    session = begin();
    session.resume(draft);
    expect([session.unsaved(), session.dirty]).toEqual([draft, true]);
    if (!isKept) session.discard();
    data();
    expect([work.entry?.model.parts[0].x, session.dirty]).toEqual(isKept ? [1, true] : [undefined, false]);
  }
});

test('what was made in the moment in which the connection was lost is not made twice', async () => {
  session.start({ kind: 'prop', name: 'Bench', model: { ...bench, parts: [box(3)] } as never });
  await session.save();
  const draft = JSON.parse(JSON.stringify(session.unsaved()));
  models.prop.mp_bench_2 = sent.at(-1)!.model;
  session = begin();
  session.resume(draft);
  data();
  expect([work.entry?.code, session.dirty]).toEqual(['mp_bench_2', false]);
});

test('after a lost connection a new price alone makes no change of the picture', async () => {
  await openSnack({ buy_price: 9 });
  const lose = () => {
    const draft = JSON.parse(JSON.stringify(session.unsaved()));
    work.close();
    session.resume(draft);
    return [work.dirty, session.valuesChanged, work.entry?.item?.buy_price];
  };
  expect(lose()).toEqual([false, true, 9]);
  move(1);
  expect(lose()).toEqual([true, true, 9]);
});

test('beside a changed value everything shows what others have saved, and saving takes nothing of it back', async () => {
  await openSnack({ buy_price: 9 });
  models.item = { snack: { parts: [box(5)] } };
  items = [{ ...snack, weight: 3 }];
  data();
  expect(parts()).toMatchObject([{ x: 5 }]);
  expect(work.entry?.item).toMatchObject({ buy_price: 9, weight: 3 });
  expect([session.valuesChanged, work.dirty]).toEqual([true, false]);

  await session.save();
  hear('saved');
  expect(notes.at(-1)).toContain('nicht die Item-Werte');
  await session.reset();
  models.item = {};
  hear('saved', { reset: true });
  data();
  expect(parts()[0].x).not.toBe(5);
  expect(work.entry?.item?.buy_price).toBe(9);
});

test.each<[string, () => void]>([
  ['ok', () => hear('ok')],
  ['saved', () => hear('saved')],
  ['a request to fetch', () => hear('refresh')],
  ['data', data],
])('values may be answered by %s', async (_, reply) => {
  await openSnack({ name: 'Nuts ' });
  session.ask({ a: 'itemstats' });
  // This server writes names tidily.
  items = [{ ...snack, name: 'Nuts' }];
  reply();
  vi.advanceTimersByTime(15_000);
  data();
  expect(notes.join()).not.toContain('Keine Antwort');
  expect(work.entry?.item?.name?.trim()).toBe('Nuts');
});

test('a refusal locks nothing, whatever it was about, and a refused tick goes back', async () => {
  await openSnack({});
  const tick = () => {
    session.ask({ a: 'itembound', bound: true });
    work.set({ item: { ...work.entry!.item!, bound: true } }, { unsaved: false });
  };
  tick();
  hear('error', { msg: 'No' });
  expect([session.dirty, Boolean(work.entry?.item?.bound)]).toEqual([false, false]);

  tick();
  move(3);
  await session.save();
  hear('error', { msg: 'No' });
  expect([session.busy, session.dirty]).toEqual([false, true]);
  vi.advanceTimersByTime(11_000);
  // It was about the tick after all.
  hear('saved');
  expect(work.dirty).toBe(false);
  vi.advanceTimersByTime(15_000);
  expect(notes.join()).not.toContain('Keine Antwort');
});

test('a save that is known before it is answered is nobody else’s', async () => {
  move(1);
  await session.save();
  models.prop.mp_bench = { ...bench, parts: [box(1), box(2)] };
  data();
  expect(notes).toEqual([]);
  hear('ok');
  data();
  expect([notes, session.dirty]).toEqual([['OK'], false]);
});

test('a backpack that somebody has deleted is made again as it was', async () => {
  const packs = [
    { code: 'small', carry: 10, slots: 16 },
    { code: 'large', carry: 35, slots: 48 },
  ];
  hear('data', { packs });
  await session.switchKind('backpack');
  await session.choose('large');
  move(1);
  hear('data', { packs: packs.slice(0, 1) });
  await session.save();
  expect(sent.at(-1)).toMatchObject({ a: 'newpack', base: 'small', carry: 35, slots: 48 });
});

test('a skin stays open whatever others do to it and to its thing, until they delete it', async () => {
  models.vehicle = { bike: { parts: [box(0)] } };
  models.skin = { skin_red: { parts: [box(4)] } };
  let skins = [{ code: 'skin_red', name: 'Red', weapon: 'bike' }];
  const skinData = () => hear('data', { models, skins });
  skinData();
  await session.switchKind('vehicle');
  work.open(wearing(session.data!, work.entry!, skins[0])!);
  models.skin.skin_red = { parts: [box(6)] };
  skinData();
  expect([parts()[0].x, work.entry?.skin?.code]).toEqual([6, 'skin_red']);
  expect(notes.splice(0)).toEqual([expect.stringContaining('Du siehst den neuen Stand')]);

  move(1);
  models.vehicle.bike = { parts: [box(8)] };
  skinData();
  expect(notes).toEqual([]);
  models.skin.skin_red = { parts: [box(8)] };
  skinData();
  expect(notes.at(-1)).toContain('„Red“ wurde inzwischen anderswo');
  // Its new name is unsaved work as well.
  memory.skinName = 'Ruby';
  const draft = JSON.parse(JSON.stringify(session.unsaved()));
  memory.skinName = '';
  session.resume(draft);
  expect(memory.skinName).toBe('Ruby');
  models.skin = {};
  skins = [];
  skinData();
  expect(notes.at(-1)).toContain('gelöscht');
  expect(parts()[0].x).toBe(1);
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
  session.ask({ a: 'save' });
  expect(session.busy).toBe(true);
  vi.advanceTimersByTime(15_000);
  expect([session.busy, session.dirty]).toEqual([false, true]);
  expect(notes.at(-1)).toContain('Keine Antwort');

  const draft = JSON.parse(JSON.stringify(session.unsaved()));
  work.close();
  session.resume(draft);
  expect([parts()[0].x, session.dirty, session.kind]).toEqual([1, true, 'prop']);
  expect(notes.at(-1)).toContain('Keine Antwort');
  // No paint has moved, so nothing is asked.
  answer = () => false;
  await session.save();
  expect(sent.at(-1)?.a).toBe('save');
  hear('saved');

  work.close();
  models.prop.mp_bench = { ...bench, parts: [box(8), box(9)] };
  data();
  session.resume(draft);
  expect(notes.at(-1)).toContain('anderswo');
});
