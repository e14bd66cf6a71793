import { isRecord, rowsOf } from '../../reading';
import { toNumber } from '../../sim/math';
import type { PlacedObject } from '../../sim/types';
import type { Message, Send } from '../../wire';
import type { MapIndex } from '../../world/mapIndex';
import { isSamePlace, type PlacedPiece } from './pieces';
import { createUndoStacks, type ReplacedPiece, type UndoEntry } from './undoStacks';

/** What can be taken back. */
const STEPS: ReadonlySet<string> = new Set(['place', 'delete', 'roadset']);
/** A step of undo keeps the next one waiting for so long, and a stroke of the road brush the next stroke, ms. */
const STEP_MS = 1500;
const ROAD_MS = 4000;
/** After this time no answer comes any more: what was taken off a stack goes back, ms. */
const LOST_MS = 30_000;
/** New objects whose places are remembered, to know them again in the server's answers. */
const MOST_KNOWN = 4000;

interface Step {
  from: UndoEntry[];
  to: UndoEntry[];
  entry: UndoEntry;
}

/** A request that the server has not answered. */
interface Asked {
  a: string;
  /** The whole request, to know it again. */
  text: string;
  at: number;
  step?: Step;
  /** What was placed or deleted. */
  data?: PlacedPiece;
  id?: number;
  /** What it is to delete has gone by another way: it will be refused. */
  isLate?: boolean;
  /** Of a stroke: what comes and what goes. */
  add?: readonly ReplacedPiece[];
  del?: readonly ReplacedPiece[];
}

export interface WorldChangesEnv {
  send: Send;
  /** Monotonic clock, ms. */
  clock(): number;
  /** What it takes to place a loaded object or terrain piece again. */
  pieceOf(id: number): PlacedPiece | undefined;
  /** Tells of every object that comes or goes; of one that is not loaded it knows the place, not what is in it. */
  mapIndex: Pick<MapIndex, 'mapObjs' | 'join'>;
  /** Looks up the road and sidewalk tiles that stand in the cell of a piece. */
  standing(): (piece: PlacedPiece) => readonly number[];
  /** A tile or an own object that has been deleted as a kind. */
  isGone(kind: string): boolean;
  /** Tells the administrator what became of his wish. */
  bNote(text: string, ok: boolean): void;
  /** The complete list of prefab tiles. */
  pfRegister(list: unknown): void;
}

/**
 * Everything the builder asks of the server, and how it is taken back. The server's answers don't name their
 * question, so all questions stand in one queue, and an answer takes the one that it fits.
 */
export interface WorldChanges {
  place(piece: PlacedPiece): void;
  bSendDelete(id: number): void;
  /** Removes and adds pieces in one step. */
  roadset(del: readonly number[], add: readonly PlacedPiece[]): void;
  /** Requests that cannot be taken back. False: not sent. */
  ask(a: string, fields?: Record<string, unknown>): boolean;
  undo(): void;
  redo(): void;
  /** A step of undo or redo, or a stroke, is on its way. */
  readonly roadBusy: boolean;
  onWb(message: Message): void;
  /** All objects of a message are in the world or out of it. */
  onWorldChanged(): void;
}

export function createWorldChanges(env: WorldChangesEnv): WorldChanges {
  const stacks = createUndoStacks();
  const { bHist, bRedo, bPush, bRemap } = stacks;
  const known = new Map<number, PlacedPiece>();
  /** What has come and still stands, each with the placed tile that it is a part of. */
  const present = new Map<number, number | undefined>();
  /** Placed tiles by their own numbers. */
  const bPfData = new Map<number, PlacedPiece>();
  let queue: Asked[] = [];
  /** Answers to strokes whose pieces have yet to come or go. */
  let early: Message[] = [];
  /** New objects that an answer was about: some servers give it twice. */
  const told = new Set<number>();
  /** The last deletion that was taken for an own one. */
  let deleted: { entry: UndoEntry & { a: 'del' }; at: number } | undefined;
  /** To be taken back as soon as the server has answered the click before. */
  let wish: { from: UndoEntry[]; to: UndoEntry[]; at: number } | undefined;

  const { mapObjs } = env.mapIndex;
  // The list of all objects may begin anew: then what still stands comes once more.
  env.mapIndex.join({ add: onAdd, deleted: bOnDel, clear: () => present.clear() });

  function onAdd(object: Readonly<PlacedObject>): void {
    const { id } = object;
    // The list of all objects doesn't tell of tiles.
    const piece = { tile: dataOf(id)?.tile, ...pieceFrom(object) };
    present.set(id, piece.tile);
    known.delete(id);
    known.set(id, piece);
    if (known.size > MOST_KNOWN) known.delete(known.keys().next().value!);
  }

  function dataOf(id: number): PlacedPiece | undefined {
    const mapped = mapObjs.get(id);
    return env.pieceOf(id) ?? bPfData.get(id) ?? known.get(id) ?? (mapped && pieceFrom(mapped));
  }

  /** A tile stands in its parts. */
  const isPresent = (id: number) => present.has(id) || [...present.values()].includes(id);

  function ask(a: string, fields: Record<string, unknown> = {}, more: Partial<Asked> = {}): boolean {
    forgetLost();
    const text = JSON.stringify([a, fields]);
    // A double click is one wish, and nothing goes twice.
    const waits = a === 'delete' ? LOST_MS : STEP_MS;
    if (busyFor(waits, (asked) => asked.text === text) || !env.send({ t: 'wb', a, ...fields })) return false;
    queue.push({ ...more, a, text, at: env.clock() });
    return true;
  }

  function forgetLost(): void {
    const lost = queue.filter(({ at }) => env.clock() - at > LOST_MS);
    if (lost.length === 0) return;
    queue = queue.filter((asked) => !lost.includes(asked));
    if (!queue.some(({ a }) => a === 'roadset')) early = [];
    for (const { step } of lost) if (step) bPush(step.from, step.entry);
  }

  function settle(asked: Asked | undefined): Asked | undefined {
    queue = queue.filter((other) => other !== asked);
    return asked;
  }

  /** The question that fits; when none does, the only one of its sort. */
  function answered(a: string, fits: (asked: Asked) => boolean): Asked | undefined {
    const sort = queue.filter((asked) => asked.a === a);
    return settle(sort.find(fits) ?? (sort.length === 1 ? sort[0] : undefined));
  }

  /** Files what was done: the counterpart of a step, or something new. */
  function file(entry: UndoEntry, step: Step | undefined): void {
    if (step) {
      bPush(step.to, entry);
      env.bNote(step.to === bRedo ? 'Rückgängig gemacht' : 'Wiederholt', true);
      return;
    }
    stacks.begin(entry);
  }

  function bOnPlaced(id: number, pf: unknown): void {
    if (isRecord(pf)) bPfData.set(id, readPiece(pf));
    const data = dataOf(id);
    if (!data || told.has(id)) return;
    const asked = answered('place', (other) => other.data !== undefined && isSamePlace(other.data, data));
    if (!asked) return;
    told.add(id);
    const { step } = asked;
    if (step?.entry.a === 'del') bRemap(step.entry.id, id);
    file({ a: 'add', id, data: (step && asked.data) ?? data }, step);
  }

  function bOnDel(id: number): void {
    present.delete(id);
    const isIt = (piece: ReplacedPiece) => piece.id === id;
    const [asked, ...late] = queue.filter(
      (other) => (other.a === 'delete' && other.id === id) || other.del?.some(isIt),
    );
    for (const other of late) if (other.a === 'delete') other.isLate = true;
    // A part never goes alone: its tile went with all of them, by somebody's other wish.
    if (asked?.a === 'delete' && asked.data?.tile !== undefined) asked.isLate = true;
    else if (asked?.a === 'delete') {
      settle(asked);
      if (asked.data) {
        const entry = { a: 'del', id, data: asked.data } as const;
        file(entry, asked.step);
        deleted = { entry, at: env.clock() };
      }
      return;
    }
    if (!asked) stacks.strike(id);
  }

  /** The server may answer a stroke before it tells everybody of the pieces, or after that. */
  function isShown({ added, removed }: Message): boolean {
    const gone = piecesIn(removed);
    const isLeft = (piece: ReplacedPiece) =>
      mapObjs.has(toNumber(piece.id)) && gone.some((other) => isSamePlace(piece, other));
    return idsIn(added).every((id) => known.has(id)) && !queue.some(({ del }) => del?.some(isLeft));
  }

  function settleStrokes(): void {
    const shown = early.filter(isShown);
    early = early.filter((message) => !shown.includes(message));
    shown.forEach(bOnRoadSet);
  }

  function bOnRoadSet({ added, removed }: Message): void {
    const add = idsIn(added);
    const data = piecesIn(removed);
    if (told.has(add[0])) return;
    const places = add.flatMap((id) => known.get(id) ?? []);
    const isAmong = (pieces: readonly PlacedPiece[] | undefined, one: PlacedPiece | undefined) =>
      one === undefined || pieces?.some((piece) => isSamePlace(piece, one)) === true;
    const asked = answered(
      'roadset',
      (other) => isAmong(other.add, places[0]) && isAmong(other.del, data[0]),
    );
    if (!asked) return;
    for (const id of add) told.add(id);
    const old = [...(asked.del ?? [])];
    for (const piece of data) {
      const at = old.findIndex((other) => isSamePlace(other, piece));
      if (at >= 0) [{ id: piece.id }] = old.splice(at, 1);
    }
    const fresh = [...add];
    for (const piece of asked.add ?? []) {
      const at = fresh.findIndex((id) => isAmong([piece], known.get(id)));
      if (at >= 0) bRemap(piece.id, fresh.splice(at, 1)[0]);
    }
    // What it was about has gone or come meanwhile.
    if (add.length === 0 && data.length === 0) {
      if (asked.step) tellNothing(asked.step.from);
      else env.bNote('Nichts zu ändern', false);
      return;
    }
    const beside = [...new Set(data.flatMap(env.standing()))];
    file({ a: 'road', add, data, beside }, asked.step);
    if (asked.step) return;
    const replaced = data.length > 0 ? `, ${data.length} ersetzt` : '';
    env.bNote(`Straße: ${add.length} Teile gesetzt${replaced}`, true);
  }

  /** An error doesn't say what it is about: most likely the oldest question that still waits. */
  function bOnErr(): void {
    const fresh = queue.find(({ at }) => env.clock() - at <= ROAD_MS);
    const asked = settle(queue.find(({ isLate }) => isLate) ?? fresh ?? queue[0]);
    if (!asked) {
      forgetDeletion();
      return;
    }
    const { a, data, step } = asked;
    // Others may have made or deleted the tile: only who asks is sure to hear of it.
    const isPlaced = a === 'place' && data?.kind.startsWith('pf_');
    if (isPlaced || a === 'pf_capture' || a === 'pf_gen') ask('pf_list');
    // What is gone already can never be deleted, and would keep all older steps waiting.
    if (step && (step.entry.a !== 'add' || isPresent(step.entry.id))) bPush(step.from, step.entry);
  }

  /** Nothing else can be refused: two have deleted the same thing, and the other one was first. */
  function forgetDeletion(): void {
    if (!deleted || env.clock() - deleted.at > STEP_MS) return;
    const { entry } = deleted;
    stacks.forget(entry);
    stacks.strike(entry.id);
  }

  function busyFor(ms: number, isMeant: (asked: Asked) => boolean): boolean {
    return queue.some((asked) => isMeant(asked) && env.clock() - asked.at <= ms);
  }
  const bBusyNow = () => busyFor(STEP_MS, ({ step }) => step !== undefined);

  function bStep(from: UndoEntry[], to: UndoEntry[]): void {
    forgetLost();
    if (bBusyNow()) return;
    const entry = from.findLast(isPossible);
    if (busyFor(STEP_MS, ({ a }) => STEPS.has(a)) || (entry && isChanging(entry))) {
      wish = { from, to, at: env.clock() };
      return;
    }
    if (!entry) {
      tellNothing(from);
      return;
    }
    const step = { from, to, entry };
    const isSent =
      entry.a === 'road'
        ? sendRoad(entry.add, free(entry), step)
        : entry.a === 'add'
          ? sendDelete(entry.id, env.pieceOf(entry.id) ?? entry.data, step)
          : sendPlace(entry.data, step);
    if (isSent) from.splice(from.indexOf(entry), 1);
  }

  /** Whether a step still changes something: else nothing older could be taken back. */
  function isPossible(entry: UndoEntry): boolean {
    if (entry.a !== 'road') return entry.a === 'add' || !env.isGone(entry.data.kind);
    return isChanging(entry) || entry.add.some((id) => mapObjs.has(id)) || free(entry).length > 0;
  }

  /** A question that still waits takes something of it away, or brings it back. */
  function isChanging(entry: UndoEntry): boolean {
    const ids = entry.a === 'road' ? entry.add : entry.a === 'add' ? [entry.id] : [];
    const isOwn = (piece: ReplacedPiece) => piece.id !== undefined && ids.includes(piece.id);
    return queue.some(({ id, del = [], add = [], step }) => {
      const back = step?.entry.a === 'del' ? step.entry : { id };
      return ids.includes(back.id ?? 0) || [...del, ...add].some(isOwn);
    });
  }

  /** What can come back: where others have laid something since, it stays away. */
  function free({ data, beside, add }: UndoEntry & { a: 'road' }): ReplacedPiece[] {
    const standing = env.standing();
    return data.filter((piece) => standing(piece).every((id) => beside.includes(id) || add.includes(id)));
  }

  function tellNothing(from: UndoEntry[]): void {
    env.bNote(from === bHist ? 'Nichts zum Rückgängigmachen' : 'Nichts zum Wiederholen', false);
  }

  function grantWish(): void {
    if (!wish || busyFor(STEP_MS, ({ a }) => STEPS.has(a))) return;
    const { from, to, at } = wish;
    wish = undefined;
    if (env.clock() - at <= STEP_MS) bStep(from, to);
  }

  function sendPlace(data: PlacedPiece, step?: Step): boolean {
    const { kind, x, z, rot, scale, len, hgt, y, loot } = data;
    const fields: Record<string, unknown> = { kind, x, z, rot, scale };
    if (len !== undefined && len !== 1) fields.len = len;
    if (hgt) fields.hgt = hgt;
    // A click tells the height also where it is 0.
    if (y || (!step && y !== undefined)) fields.y = y;
    if (loot !== undefined) fields.loot = loot;
    return ask('place', fields, { data, step });
  }

  const sendDelete = (id: number, data: PlacedPiece | undefined, step?: Step) =>
    ask('delete', { id }, { id, data, step });

  function sendRoad(del: readonly number[], add: readonly ReplacedPiece[], step?: Step): boolean {
    const gone = del.flatMap((id) => {
      const piece = dataOf(id);
      return piece ? { ...piece, id } : [];
    });
    const pieces = add.map(({ kind, x, z, rot, scale }) => ({ kind, x, z, rot, scale }));
    return ask('roadset', { del, add: pieces }, { add, del: gone, step });
  }

  /** The part was named, the whole tile goes. */
  function onTileDeleted({ id, pid, pf, n }: Message): void {
    const record = isRecord(pf) ? readPiece(pf) : undefined;
    if (record) bPfData.set(toNumber(pid), record);
    const clicks = queue.filter(({ a }) => a === 'delete');
    const asked = clicks.find((other) => other.id === toNumber(id));
    // Clicks on other parts come too late and will be refused.
    for (const late of clicks)
      if (late !== asked && late.data?.tile === toNumber(pid))
        Object.assign(late, { id: undefined, data: undefined, isLate: true });
    if (asked) Object.assign(asked, { id: toNumber(pid), data: record });
    env.bNote(`Tile gelöscht (${toNumber(n)} Teile)`, true);
  }

  const anyOf = (a: string) => settle(queue.find((asked) => asked.a === a));

  const replies: Readonly<Record<string, (message: Message) => void>> = {
    placed: ({ id, pf }) => bOnPlaced(toNumber(id), pf),
    roadset(message) {
      early.push(message);
      settleStrokes();
    },
    pfdel: onTileDeleted,
    pf_defs({ list, msg }) {
      settle(queue.find(({ a }) => a.startsWith('pf_')));
      env.pfRegister(list);
      if (msg) env.bNote(String(msg), true);
    },
    err({ msg }) {
      env.bNote(String(msg ?? ''), false);
      bOnErr();
    },
    assigned({ loot }) {
      anyOf('assign');
      env.bNote(toNumber(loot) ? 'Liste zugewiesen' : 'Liste entfernt', true);
    },
    wiped({ n, all }) {
      anyOf('wipe_paint');
      if (!toNumber(n)) env.bNote('Hier war nichts bemalt', true);
      else if (all) env.bNote(`Graffiti entfernt (${toNumber(n)} Flächen)`, true);
      else env.bNote('Graffiti dieser Seite entfernt', true);
    },
    zones({ closed, open }) {
      const gaps = toNumber(open);
      const text = `Safezones: ${toNumber(closed)} geschlossen`;
      const faulty = `, ${gaps} offen/ungültig (Lücke, T-Stück oder doppelte Wand?)`;
      env.bNote(gaps > 0 ? text + faulty : text, gaps === 0);
    },
  };

  return {
    place: (piece) => void sendPlace(piece),
    bSendDelete: (id) => void sendDelete(id, dataOf(id)),
    roadset: (del, add) => void sendRoad(del, add),
    ask: (a, fields) => ask(a, fields),
    undo: () => bStep(bHist, bRedo),
    redo: () => bStep(bRedo, bHist),
    get roadBusy() {
      return bBusyNow() || busyFor(ROAD_MS, ({ a }) => a === 'roadset');
    },
    onWb(message) {
      const a = String(message.a);
      if (Object.hasOwn(replies, a)) replies[a](message);
      grantWish();
    },
    onWorldChanged() {
      settleStrokes();
      grantWish();
    },
  };
}

/** A placed object as it has to be placed to stand there again. */
export function pieceFrom(o: Readonly<PlacedObject>): PlacedPiece {
  const loot = toNumber(o.l);
  return {
    kind: o.k,
    x: o.x,
    z: o.z,
    rot: o.r ?? 0,
    scale: o.s ?? 1,
    len: o.ln ?? 1,
    hgt: o.h ?? 0,
    y: o.y ?? 0,
    ...(loot !== 0 && { loot }),
    ...(toNumber(o.p) !== 0 && { tile: toNumber(o.p) }),
  };
}

const idsIn = (list: unknown): number[] => (Array.isArray(list) ? list : []).map(Number);
const piecesIn = (list: unknown): ReplacedPiece[] => rowsOf(list, readPiece);

/** A piece as the server tells of it. */
function readPiece(row: Record<string, unknown>): PlacedPiece {
  const { kind, x, z, rot, scale } = row;
  const place = { x: toNumber(x), z: toNumber(z), rot: toNumber(rot), scale: toNumber(scale, 1) };
  return { kind: String(kind), ...place };
}
