import { clamp, toNumber } from '../sim/math';
import { fmt2 } from '../ui/format';
import { isRecord, type Message, type Send } from '../wire';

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
  simulate(id: number): boolean;
  remove(id: number): boolean;
  onLb(message: Message): void;
}

interface AwaitedSave {
  given: Readonly<LootList>;
  /** The list as it was sent. */
  list: LootList;
  /** All lists at that time. */
  before: readonly LootList[];
  timer: ReturnType<typeof setTimeout>;
  saved(id: number): void;
  /** Saved once more while a new list had no number yet. */
  again?(): void;
}

/** An answer that takes longer does not come any more, ms. */
const PATIENCE = 12_000;

export function createLootLists({ send, changed, say, simulated }: LootListsEnv): LootLists {
  let lbLists: readonly LootList[] = [];
  /** In the order in which they were sent. */
  const awaited: AwaitedSave[] = [];
  /** Numbers that were told already. */
  const numbered = new Set<number>();

  const lbSend = (a: string, fields: Record<string, unknown> = {}) => send({ t: 'lb', a, ...fields });

  function settle(save: AwaitedSave | undefined): void {
    if (!save) return;
    clearTimeout(save.timer);
    awaited.splice(awaited.indexOf(save), 1);
  }

  /** A new list is known by its name, or as the only one that is awaited: the server may have tidied the name. */
  function onSaved(id: number): void {
    const name = lbLists.find((list) => list.id === id)?.name;
    const isNew = ({ list, before }: AwaitedSave) =>
      list.id === 0 && !numbered.has(id) && !before.some((other) => other.id === id);
    const making = awaited.filter(isNew);
    const save =
      awaited.find(({ list }) => list.id === id) ??
      making.find(({ list }) => list.name.trim() === name) ??
      (making.length === 1 ? making[0] : undefined);
    if (!save) return;
    settle(save);
    numbered.add(id);
    save.saved(id);
    save.again?.();
  }

  function save(given: Readonly<LootList>, saved: (id: number) => void): boolean {
    const list = sentOf(given);
    const making = given.id === 0 && awaited.find((other) => other.given === given);
    if (making) {
      // A second new list would be made: what has changed follows as soon as this one has its number.
      const isChanged = JSON.stringify(list) !== JSON.stringify(making.list);
      making.again = isChanged ? () => void save(given, saved) : undefined;
      return true;
    }
    if (!lbSend('save', { list })) return false;
    const timer = setTimeout(() => {
      settle(awaited.find((other) => other.timer === timer));
      say('Keine Antwort vom Server: ob gespeichert wurde, ist offen', false);
    }, PATIENCE);
    awaited.push({ given, list, before: lbLists, timer, saved });
    return true;
  }

  return {
    get lbLists() {
      return lbLists;
    },
    lbListName: (id) => lbLists.find((list) => list.id === toNumber(id))?.name ?? '(keine Liste)',
    lbRequest: () => void lbSend('get'),
    save,
    simulate: (id) => lbSend('sim', { id }),
    remove: (id) => lbSend('delete', { id }),
    onLb(message) {
      if (message.a === 'lists') {
        lbLists = (Array.isArray(message.lists) ? message.lists : []).filter(isRecord).map(readList);
        const saved = toNumber(message.saved);
        if (saved > 0) onSaved(saved);
        changed();
        if (message.msg) say(String(message.msg), true);
      } else if (message.a === 'sim') simulated(readResult(message));
      else if (message.a === 'err') {
        settle(awaited[0]);
        say(String(message.msg ?? ''), false);
      }
    },
  };
}

function sentOf({ id, name, respawn, respawnMax, max, entries }: Readonly<LootList>): LootList {
  const sent = entries.map(({ code, chance, min, max: most }) => ({ code, chance, min, max: most }));
  return { id, name, respawn, respawnMax: respawnMax || 0, max, entries: sent };
}

function readList({ id, name, respawn, respawnMax, max, entries }: Record<string, unknown>): LootList {
  return {
    id: toNumber(id),
    name: String(name ?? ''),
    respawn: toNumber(respawn),
    respawnMax: toNumber(respawnMax),
    max: toNumber(max),
    entries: (Array.isArray(entries) ? entries : []).filter(isRecord).map((entry) => ({
      code: String(entry.code),
      chance: toNumber(entry.chance),
      min: toNumber(entry.min, 1),
      max: toNumber(entry.max, 1),
    })),
  };
}

function readResult({ id, n, avg, empty, items }: Message): LootSimResult {
  return {
    ...{ id: toNumber(id), n: toNumber(n), avg: toNumber(avg), empty: toNumber(empty) },
    items: (Array.isArray(items) ? items : []).filter(isRecord).map(({ code, pct, avgQty }) => ({
      ...{ code: String(code), pct: toNumber(pct), avgQty: toNumber(avgQty) },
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
