import { rowsOf } from '../reading';
import { clamp, toNumber } from '../sim/math';
import { fmt2 } from '../ui/format';
import type { Message, Send } from '../wire';
import { textOf } from './reading';

export interface LootEntry {
  /** Item code. */
  code: string;
  /** Percent; each entry is rolled on its own. */
  chance: number;
  min: number;
  max: number;
}

/** What containers may hold. */
export interface LootList {
  /** 0: not saved yet. */
  id: number;
  name: string;
  /** An emptied container fills again after this time, or at a random moment up to `respawnMax`; s, 0: none. */
  respawn: number;
  respawnMax: number;
  /** Most items in one container; 0: any number. */
  max: number;
  entries: LootEntry[];
}

/** A list that a lost connection has cut off, with the content that the work on it started from. */
export interface LootDraft extends LootList {
  start?: string;
}

/** What the server found in many containers of one list. */
export interface LootSimResult {
  id: number;
  n: number;
  /** Items in a container. */
  avg: number;
  /** Share of empty containers, 0 to 1. */
  empty: number;
  items: { code: string; pct: number; avgQty: number }[];
}

export interface LootListsEnv {
  send: Send;
  /** The lists are new, or something is to be said of them. */
  changed(): void;
  say(text: string, ok: boolean): void;
  simulated(result: LootSimResult): void;
}

/** The loot lists of the server, for whoever shows or edits them. */
export interface LootLists {
  readonly lbLists: readonly LootList[];
  lbListName(id: unknown): string;
  lbRequest(): void;
  /** `saved` is told the list's number once the server has it. False: not sent. */
  save(list: Readonly<LootList>, saved: (id: number) => void): boolean;
  /** The answer to a save of this very list is awaited. */
  isSaving(list: Readonly<LootList>): boolean;
  simulate(id: number): boolean;
  remove(id: number): boolean;
  onLb(message: Message): void;
}

/** A save whose answer is awaited. */
interface Save {
  given: Readonly<LootList>;
  /** The list as it was sent. */
  list: LootList;
  /** All lists at that time. */
  before: readonly LootList[];
  saved(id: number): void;
  /** Saved once more while a new list had no number yet. */
  again?(): void;
}

/** Refusals don't name their question: all that can be refused stands in one queue. */
interface Asked {
  a: 'save' | 'sim' | 'delete';
  /** 0: a new list. */
  id: number;
  save?: Save;
  timer: ReturnType<typeof setTimeout>;
}

/** Told to whoever is still writing a list that somebody else has deleted. */
export const LIST_GONE = 'Die Liste wurde inzwischen gelöscht. "Speichern" legt sie neu an.';

/** Told to whoever is still writing a list that somebody else has saved. */
export const LIST_SAVED =
  'Die Liste wurde inzwischen anderswo gespeichert. "Speichern" ersetzt diesen Stand.';

/** An answer that takes longer does not come any more, ms. */
const PATIENCE = 12_000;

export function createLootLists({ send, changed, say, simulated }: LootListsEnv): LootLists {
  let lbLists: readonly LootList[] = [];
  /** In the order in which they were sent. */
  let awaited: readonly Asked[] = [];
  /** Numbers that were told already. */
  const numbered = new Set<number>();

  function ask(a: Asked['a'], id: number, fields: Record<string, unknown>, save?: Save): boolean {
    if (!send({ t: 'lb', a, ...fields })) return false;
    const timer = setTimeout(() => {
      settle(asked);
      if (save) say('Keine Antwort vom Server: ob gespeichert wurde, ist offen', false);
    }, PATIENCE);
    const asked = { a, id, save, timer };
    awaited = [...awaited, asked];
    return true;
  }

  function settle(asked: Asked | undefined): void {
    clearTimeout(asked?.timer);
    awaited = awaited.filter((other) => other !== asked);
  }

  /** A new list is known by its name, or as the only one that is awaited: the server may have tidied the name. */
  function onSaved(id: number): void {
    const name = lbLists.find((list) => list.id === id)?.name;
    const isNew = !numbered.has(id);
    const making = awaited.filter(
      ({ id: of, save }) => isNew && of === 0 && !save?.before.some((other) => other.id === id),
    );
    const asked =
      awaited.find((other) => other.a === 'save' && other.id === id) ??
      making.find(({ save }) => save?.list.name.trim() === name) ??
      (making.length === 1 ? making[0] : undefined);
    if (!asked) return;
    settle(asked);
    numbered.add(id);
    asked.save?.saved(id);
    asked.save?.again?.();
  }

  function save(given: Readonly<LootList>, saved: (id: number) => void): boolean {
    const list = sentOf(given);
    const making = given.id === 0 && awaited.find((other) => other.save?.given === given)?.save;
    if (making) {
      // A second new list would be made: what has changed follows as soon as this one has its answer.
      const isChanged = JSON.stringify(list) !== JSON.stringify(making.list);
      making.again = isChanged ? () => void save(given, saved) : undefined;
      return true;
    }
    return ask('save', list.id, { list }, { given, list, before: lbLists, saved });
  }

  return {
    get lbLists() {
      return lbLists;
    },
    lbListName: (id) => lbLists.find((list) => list.id === toNumber(id))?.name ?? '(keine Liste)',
    lbRequest: () => void send({ t: 'lb', a: 'get' }),
    save,
    isSaving: (list) => awaited.some((asked) => asked.save?.given === list),
    simulate: (id) => ask('sim', id, { id }),
    remove: (id) => ask('delete', id, { id }),
    onLb(message) {
      if (message.a === 'lists') {
        lbLists = rowsOf(message.lists, readList);
        // The number of a deleted list may be given again.
        for (const id of numbered) if (!lbLists.some((list) => list.id === id)) numbered.delete(id);
        const isGone = ({ a, id }: Asked) => a === 'delete' && !lbLists.some((list) => list.id === id);
        awaited.filter(isGone).forEach(settle);
        const saved = toNumber(message.saved);
        if (saved > 0) onSaved(saved);
        changed();
        if (message.msg) say(String(message.msg), true);
      } else if (message.a === 'sim') {
        const result = readResult(message);
        settle(awaited.find(({ a, id }) => a === 'sim' && id === result.id));
        simulated(result);
      } else if (message.a === 'err') {
        // Tests are hardly ever refused.
        const refused = awaited.find(({ a }) => a !== 'sim') ?? awaited[0];
        settle(refused);
        say(String(message.msg ?? ''), false);
        refused?.save?.again?.();
      }
    },
  };
}

function sentOf({ id, name, respawn, respawnMax, max, entries }: Readonly<LootList>): LootList {
  const sent = entries.map(({ code, chance, min, max: most }) => ({ code, chance, min, max: most }));
  return { id, name, respawn, respawnMax: respawnMax || 0, max, entries: sent };
}

/** All that is stored of a list, to be compared. */
export const contentOf = (list: Readonly<LootList>): string => JSON.stringify(sentOf(list));

function readList({ id, name, respawn, respawnMax, max, entries }: Record<string, unknown>): LootList {
  return {
    id: toNumber(id),
    name: textOf(name),
    respawn: toNumber(respawn),
    respawnMax: toNumber(respawnMax),
    max: toNumber(max),
    entries: rowsOf(entries, (entry) => ({
      code: textOf(entry.code),
      chance: toNumber(entry.chance),
      min: toNumber(entry.min, 1),
      max: toNumber(entry.max, 1),
    })),
  };
}

function readResult({ id, n, avg, empty, items }: Message): LootSimResult {
  return {
    ...{ id: toNumber(id), n: toNumber(n), avg: toNumber(avg), empty: toNumber(empty) },
    items: rowsOf(items, ({ code, pct, avgQty }) => ({
      ...{ code: textOf(code), pct: toNumber(pct), avgQty: toNumber(avgQty) },
    })),
  };
}

/** How many different items a container is likely to hold. */
export function expectedItems({ entries, max }: Pick<LootList, 'entries' | 'max'>): number {
  const sum = entries.reduce((total, { chance }) => total + clamp(toNumber(chance), 0, 100) / 100, 0);
  return max > 0 ? Math.min(sum, max) : sum;
}

export function summaryOf(list: Pick<LootList, 'entries' | 'max'>): string {
  const most = list.max > 0 ? ` (höchstens ${list.max})` : '';
  return `Erwartet: im Schnitt ca. ${fmt2(expectedItems(list))} verschiedene Items pro Behälter${most}`;
}

const tenths = (value: number) => value.toFixed(1).replace('.', ',');

/** A result as it is read: the line above, and a row for each item. */
export function simulationText({ n, avg, empty, items }: LootSimResult, nameOf: (code: string) => string) {
  return {
    head: `${n} Behälter gewürfelt: im Schnitt ${fmt2(avg)} Items, leer: ${tenths(empty * 100)} %`,
    rows: items.map(({ code, pct, avgQty }) => ({
      ...{ code, name: nameOf(code), text: `${tenths(pct)} % · Ø ${tenths(avgQty)} Stück` },
    })),
  };
}
