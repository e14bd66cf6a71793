import { beforeEach, describe, expect, test } from 'vitest';
import type { PlacedObject } from '../../sim/types';
import type { Message } from '../../wire';
import { createMapIndex, type MapIndex } from '../../world/mapIndex';
import type { PlacedPiece } from './pieces';
import { createWorldChanges, pieceFrom, type WorldChanges } from './worldChanges';

/** A server that answers when it is told to, and what stands in its world. */
let waiting: Message[];
let world: Map<number, PlacedObject>;
let index: MapIndex;
let notes: string[];
let changes: WorldChanges;
let now: number;
let lastId: number;
/** Answers to a stroke come before its objects. */
let answersFirst: boolean;

beforeEach(() => {
  waiting = [];
  world = new Map();
  index = createMapIndex(new Map());
  notes = [];
  now = 0;
  lastId = 0;
  answersFirst = false;
  changes = createWorldChanges({
    send: (message) => waiting.push(message) > 0,
    clock: () => now,
    pieceOf: (id) => world.get(id) && pieceFrom(world.get(id)!),
    mapIndex: index,
    standing: () => (piece) => [...world.values()].flatMap(({ id, x }) => (x === piece.x ? id : [])),
    isGone: (kind) => kind === 'mp_gone',
    bNote: (text) => notes.push(text),
    pfRegister() {},
  });
});

function add({ kind: k, rot: r, scale: s, len: ln, y, x, z }: PlacedPiece, id = ++lastId): number {
  // Some servers tell of no tile as well.
  const o = { id, k, x, z, r, s, ln, y, p: 0 };
  index.mapAdd(o);
  world.set(id, o);
  changes.onWorldChanged();
  return id;
}

function remove(id: number) {
  if (!world.has(id)) return;
  index.mapDel(id);
  world.delete(id);
  changes.onWorldChanged();
}

function answer(request = waiting.shift()!) {
  const tell = (a: string, fields: object) => changes.onWb({ t: 'wb', a, ...fields });
  if (request.a === 'place') tell('placed', { id: add(request as unknown as PlacedPiece) });
  else if (request.a === 'delete') remove(request.id as number);
  else if (request.a === 'roadset') {
    const gone = (request.del as number[]).flatMap((id) => world.get(id) ?? []);
    const pieces = request.add as PlacedPiece[];
    const added = pieces.map(() => ++lastId);
    const reply = () => tell('roadset', { added, removed: gone.map(pieceFrom) });
    if (answersFirst) reply();
    for (const { id } of gone) remove(id);
    pieces.forEach((one, i) => void add(one, added[i]));
    if (!answersFirst) reply();
  }
}

const piece = (kind: string, x: number): PlacedPiece => ({ kind, x, z: 0, rot: 0, scale: 1, len: 1, y: 0 });
const standing = () => [...world.values()].map(({ k }) => k).sort();
function place(kind: string, x: number) {
  changes.place(piece(kind, x));
  answer();
}

test('down to nothing and up again, with the numbers that objects get anew', () => {
  place('bench', 1);
  place('lamp', 2);
  changes.bSendDelete(1);
  answer();
  const seen = [1, 2, 3, 4, 5, 6].map((step) => {
    if (step <= 3) changes.undo();
    else changes.redo();
    answer();
    return standing().join();
  });
  expect(seen).toEqual(['bench,lamp', 'bench', '', 'bench', 'bench,lamp', 'lamp']);
  changes.redo();
  expect(notes.at(-1)).toBe('Nichts zum Wiederholen');
});

test('what was placed can still be taken back after the whole world has been listed anew', () => {
  place('bench', 1);
  place('lamp', 2);
  index.onMapObjs({ from: 0, list: [...world.values()].map(({ id, k, x, z }) => [id, k, x, z, 0, 1, 1, 0]) });
  for (const left of [['bench'], []]) {
    changes.undo();
    answer();
    expect(standing()).toEqual(left);
  }
});

test('a late answer belongs to its own question', () => {
  place('bench', 1);
  changes.bSendDelete(1);
  answer();
  changes.place(piece('lamp', 5));
  const late = waiting.shift()!;
  now += 2000;
  changes.undo();
  answer();
  answer(late);
  // Taken back first is what was heard of last.
  changes.undo();
  answer();
  expect(standing()).toEqual(['bench']);
});

test('who takes back at once means what he has just done', () => {
  place('bench', 1);
  changes.place(piece('lamp', 5));
  changes.undo();
  expect(waiting).toHaveLength(1);
  answer();
  answer();
  expect(standing()).toEqual(['bench']);
});

test('an answer after the patience still counts, and one that never comes gives the step back', () => {
  place('bench', 1);
  changes.undo();
  changes.undo();
  expect(waiting).toHaveLength(1);
  now += 2000;
  answer();
  changes.redo();
  answer();
  expect(standing()).toEqual(['bench']);
  changes.undo();
  waiting.length = 0;
  now += 60_000;
  changes.undo();
  answer();
  expect(standing()).toEqual([]);
});

test('however long a deletion takes, taking back means what it was', () => {
  place('bench', 1);
  changes.bSendDelete(1);
  now += 2000;
  changes.bSendDelete(1);
  changes.undo();
  expect(waiting).toHaveLength(1);
  answer();
  answer();
  expect(standing()).toEqual(['bench']);
});

test('a refused restore can be tried again', () => {
  place('bench', 1);
  changes.bSendDelete(1);
  answer();
  changes.undo();
  waiting.length = 0;
  changes.onWb({ t: 'wb', a: 'err', msg: 'Kurz warten' });
  changes.undo();
  answer();
  expect([notes.includes('Kurz warten'), standing()]).toEqual([true, ['bench']]);
});

test('a refused deletion can be tried again as long as there is something to delete', () => {
  const pf = { kind: 'pf_t1', x: 8, z: 0, rot: 0, scale: 1 };
  place('bench', 1);
  changes.place(pf);
  index.mapAdd({ id: 50, k: 'tree', x: 9, z: 0, p: 49 });
  changes.onWb({ t: 'wb', a: 'placed', id: 49, pf });
  const refused = () => {
    waiting.length = 0;
    changes.undo();
    changes.onWb({ t: 'wb', a: 'err', msg: 'Kurz warten' });
    return waiting[0].id;
  };
  expect([refused(), refused()]).toEqual([49, 49]);
  const list = [
    [1, 'bench', 1, 0],
    [50, 'tree', 9, 0],
  ];
  index.onMapObjs({ from: 0, list });
  expect(refused()).toBe(49);
  // The tile goes by another way, and nobody names it.
  index.mapDel(50);
  expect([refused(), refused(), refused()]).toEqual([49, 1, 1]);
  // The server lists the whole world anew, and the bench is no longer in it.
  index.mapClear();
  expect(refused()).toBe(1);
  changes.undo();
  expect(waiting).toHaveLength(1);
});

test('what no longer exists as a kind does not stand in the way', () => {
  place('bench', 1);
  changes.bSendDelete(add(piece('mp_gone', 2)));
  answer();
  changes.undo();
  expect(waiting).toMatchObject([{ a: 'delete', id: 1 }]);
});

test('what somebody else deletes is not deleted again; a double click is one click', () => {
  place('bench', 1);
  place('lamp', 2);
  remove(2);
  changes.undo();
  expect(waiting).toMatchObject([{ a: 'delete', id: 1 }]);
  answer();
  changes.place(piece('bin', 3));
  changes.place(piece('bin', 3));
  expect(waiting).toHaveLength(1);
});

test('of two who delete the same thing only the first brings it back', () => {
  place('lamp', 2);
  place('bench', 1);
  changes.bSendDelete(2);
  // The other one's deletion is heard of as if it were the own one; then the own one is refused.
  remove(2);
  waiting.length = 0;
  changes.onWb({ t: 'wb', a: 'err', msg: 'Das Objekt gibt es nicht mehr' });
  changes.undo();
  expect(waiting).toMatchObject([{ a: 'delete', id: 1 }]);
});

test('what is deleted before its answer comes was still there first', () => {
  changes.place(piece('bench', 1));
  add(waiting.shift() as unknown as PlacedPiece);
  changes.bSendDelete(1);
  answer();
  changes.onWb({ t: 'wb', a: 'placed', id: 1 });
  const seen = [1, 2].map(() => {
    changes.undo();
    answer();
    return standing().join();
  });
  expect(seen).toEqual(['bench', '']);
});

test('an answer that comes twice takes nobody else’s question', () => {
  place('bench', 1);
  changes.place(piece('lamp', 2));
  changes.onWb({ t: 'wb', a: 'placed', id: 1 });
  answer();
  for (const id of [2, 1]) {
    changes.undo();
    expect(waiting).toMatchObject([{ a: 'delete', id }]);
    answer();
  }
});

test('a part is clicked, the whole tile goes and comes back', () => {
  const pf = { kind: 'pf_t1', x: 8, z: 0, rot: 0, scale: 1 };
  world.set(50, { id: 50, k: 'tree', x: 9, z: 0, p: 49 });
  changes.bSendDelete(50);
  changes.onWb({ t: 'wb', a: 'pfdel', id: 50, pid: 49, pf, n: 12 });
  expect(notes).toEqual(['Tile gelöscht (12 Teile)']);
  for (const id of [49, 50]) index.mapDel(id);
  waiting.length = 0;
  changes.undo();
  expect(waiting).toEqual([{ t: 'wb', a: 'place', ...pf }]);
  changes.onWb({ t: 'wb', a: 'placed', id: 70, pf });
  changes.redo();
  expect(waiting.at(-1)).toEqual({ t: 'wb', a: 'delete', id: 70 });
});

test('who clicks on three parts of a tile has deleted one tile', () => {
  const pf = { kind: 'pf_t1', x: 8, z: 0, rot: 0, scale: 1 };
  for (const id of [50, 51, 52]) {
    world.set(id, { id, k: 'tree', x: id, z: 0, p: 49 });
    changes.bSendDelete(id);
  }
  changes.onWb({ t: 'wb', a: 'pfdel', id: 50, pid: 49, pf, n: 3 });
  for (const id of [49, 50, 51, 52]) index.mapDel(id);
  for (let refused = 0; refused < 2; refused++) changes.onWb({ t: 'wb', a: 'err', msg: 'Schon weg' });
  waiting.length = 0;
  changes.undo();
  changes.onWb({ t: 'wb', a: 'placed', id: 70, pf });
  changes.undo();
  expect(waiting).toEqual([{ t: 'wb', a: 'place', ...pf }]);
});

test('who clicks on a part of a tile that is just going has deleted nothing', () => {
  const pf = { kind: 'pf_t1', x: 8, z: 0, rot: 0, scale: 1 };
  place('bench', 1);
  changes.place(pf);
  changes.onWb({ t: 'wb', a: 'placed', id: 49, pf });
  world.set(50, { id: 50, k: 'tree', x: 9, z: 0, p: 49 });
  changes.undo();
  changes.bSendDelete(50);
  for (const id of [49, 50]) index.mapDel(id);
  world.delete(50);
  waiting.length = 0;
  now += 2000;
  changes.onWb({ t: 'wb', a: 'err', msg: 'Schon weg' });
  changes.undo();
  expect(waiting).toMatchObject([{ a: 'delete', id: 1 }]);
});

test('an answer that comes twice is none to the next question', () => {
  place('bench', 1);
  changes.undo();
  changes.place(piece('lamp', 5));
  changes.onWb({ t: 'wb', a: 'placed', id: 1 });
  answer();
  answer();
  changes.undo();
  answer();
  expect(standing()).toEqual([]);
});

test('a refused tile has the list fetched, which others may have changed, and a refused list is left at that', () => {
  changes.ask('pf_gen', { name: 'Hof', overwrite: false });
  for (const msg of ['Den Namen gibt es schon', 'Keine Berechtigung'])
    changes.onWb({ t: 'wb', a: 'err', msg });
  expect(waiting.map(({ a }) => a)).toEqual(['pf_gen', 'pf_list']);
});

describe.each([false, true])('strokes, answered before their pieces come: %s', (first) => {
  beforeEach(() => {
    answersFirst = first;
  });

  test('strokes are taken back one by one and leave nothing behind', () => {
    changes.roadset([], [piece('road_end', 0), piece('road_end', 8)]);
    answer();
    // The second stroke replaces a dead end by a straight piece.
    changes.roadset([2], [piece('road', 8), piece('road_end', 16)]);
    answer();
    expect(notes.at(-1)).toBe('Straße: 2 Teile gesetzt, 1 ersetzt');
    changes.undo();
    answer();
    expect(standing()).toEqual(['road_end', 'road_end']);
    changes.undo();
    answer();
    expect(standing()).toEqual([]);
    changes.redo();
    answer();
    changes.redo();
    answer();
    expect(standing()).toEqual(['road', 'road_end', 'road_end']);
  });

  test('who takes back at once means the stroke, also while its pieces are on their way', () => {
    changes.roadset([], [piece('road', 0)]);
    answer();
    changes.roadset([1], [piece('road_t', 0)]);
    changes.undo();
    answer();
    answer();
    expect(standing()).toEqual(['road']);
  });

  test('the next step waits for the pieces that a slow server has yet to bring back', () => {
    for (const [i, kind] of ['road_end', 'road', 'road_t'].entries()) {
      changes.roadset(i > 0 ? [i] : [], [piece(kind, 0)]);
      answer();
    }
    changes.undo();
    now += 2000;
    changes.undo();
    while (waiting.length > 0) answer();
    expect(standing()).toEqual(['road_end']);
  });

  test('a stroke that came too late to change anything is no step', () => {
    add(piece('road', 0));
    place('bench', 1);
    changes.bSendDelete(1);
    changes.roadset([1], []);
    answer();
    answer();
    expect(notes.at(-1)).toBe('Nichts zu ändern');
    changes.undo();
    answer();
    expect(standing()).toEqual(['bench', 'road']);
  });

  test('of two tiles in a cell the one that a stroke has taken comes back to the other', () => {
    add(piece('road', 0));
    add(piece('road', 0));
    add(piece('sw_plain', 0));
    changes.roadset([1, 2], []);
    answer();
    for (const step of [changes.undo, changes.redo, changes.undo]) {
      step();
      answer();
    }
    expect(standing()).toEqual(['road', 'road', 'sw_plain']);
  });

  test('a click on a piece that a stroke is just replacing deletes nothing and leaves nothing behind', () => {
    changes.roadset([], [piece('road_end', 0), piece('road_end', 8)]);
    answer();
    changes.roadset([2], [piece('road', 8), piece('road_end', 16)]);
    changes.bSendDelete(2);
    answer();
    waiting.length = 0;
    changes.onWb({ t: 'wb', a: 'err', msg: 'Das Objekt gibt es nicht mehr' });
    const seen = [1, 2].map(() => {
      changes.undo();
      answer();
      return standing().join();
    });
    expect(seen).toEqual(['road_end,road_end', '']);
  });

  test('a refused click on a piece that a stroke has taken says nothing about the stroke', () => {
    add(piece('road', 0));
    changes.roadset([1], []);
    changes.bSendDelete(1);
    waiting.length = 0;
    remove(1);
    changes.onWb({ t: 'wb', a: 'err', msg: 'Das Objekt gibt es nicht mehr' });
    changes.onWb({ t: 'wb', a: 'roadset', added: [], removed: [piece('road', 0)] });
    changes.undo();
    answer();
    expect(standing()).toEqual(['road']);
  });

  test('a street that somebody else has taken away is no step any more', () => {
    place('lamp', 2);
    changes.roadset([], [piece('road_end', 0), piece('road_end', 8)]);
    answer();
    remove(2);
    remove(3);
    changes.undo();
    expect(waiting).toMatchObject([{ a: 'delete', id: 1 }]);
  });

  test('nobody is told that an erased road is back where others have built since', () => {
    changes.roadset([], [piece('road', 8)]);
    answer();
    changes.roadset([1], []);
    answer();
    add(piece('road', 8));
    changes.undo();
    expect([standing(), notes.at(-1)]).toEqual([['road'], 'Nichts zum Rückgängigmachen']);
  });
});
