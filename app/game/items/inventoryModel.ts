import { CAP_LIFE_S } from '../paint/itemDefs';
import { isRecord } from '../reading';
import { piecesOf, toNumber } from '../sim/math';
import type { Message } from '../wire';
import { type Grid, ROWS, type Stack, type StackId, sameId } from './backpackGrid';
import { FALLBACK, type ItemType, isStickerKey, normType, type TypeForm } from './itemTypes';
import { EMPTY_RACK, pruneRack, type Rack, readRack } from './sprayRack';

/** A loadout slot; its id is the server's. */
export interface Slot {
  id: string;
  kind: string;
  label: string;
  /** Takes any number of stacks. */
  multi?: boolean;
}

export const SLOTS: readonly Slot[] = [
  { id: 'helmet', kind: 'helmet', label: 'Cap' },
  { id: 'armor', kind: 'armor', label: 'Hoodie' },
  { id: 'device', kind: 'device', label: 'Phone' },
  { id: 'harness', kind: 'harness', label: 'Harness' },
  { id: 'backpack', kind: 'backpack', label: 'Backpack' },
  { id: 'stickers', kind: 'sticker', label: 'Stickers', multi: true },
  { id: 'weapon1', kind: 'weapon', label: 'Roller' },
  // Stored inventories hold the first marker slot under this id.
  { id: 'grenade', kind: 'grenade', label: 'Marker 1' },
  { id: 'marker2', kind: 'grenade', label: 'Marker 2' },
  { id: 'marker3', kind: 'grenade', label: 'Marker 3' },
];

export const MARKER_SLOTS = SLOTS.filter(({ kind }) => kind === 'grenade');

export interface InventoryState {
  player: { name: string; role: string; cash: number };
  items: readonly Stack[];
  unlockedRows: number;
  rack: Rack;
  /** The highlighted cap among the catalogue's caps. */
  capIndex: number;
  /** Hit points, capacity and carried weight in kg; no weight until the server has told it. */
  stats: { hp: number; carry: number; weight?: number };
  bagName: string;
  /** Which of the equipped stickers its slot shows. */
  stkSel: number;
  /** The selected stack. */
  sel: StackId | null;
}

export type StatePatch = Partial<Omit<InventoryState, 'player' | 'stats' | 'rack'>> & {
  player?: Partial<InventoryState['player']>;
  stats?: Partial<InventoryState['stats']>;
  rack?: unknown;
};

export const FIRST_STATE: InventoryState = {
  player: { name: 'Player', role: '', cash: 0 },
  items: [],
  unlockedRows: 6,
  rack: EMPTY_RACK,
  capIndex: 1,
  stats: { hp: 100, carry: 15 },
  bagName: '',
  stkSel: 0,
  sel: null,
};

/** The item types by code, and the caps in the order of the catalogue. */
export interface Types {
  typeOf(key: string): TypeForm;
  caps: readonly TypeForm[];
}

/** `unknown`: what stands in for a code that the catalogue lacks. */
export function readTypes(rows: readonly ItemType[], unknown: Types['typeOf'] = () => FALLBACK): Types {
  const types = new Map(rows.map((row) => [row.code, normType(row)]));
  return {
    typeOf: (key) => types.get(key) ?? unknown(key),
    caps: [...types.values()].filter(({ kind }) => kind === 'cap'),
  };
}

export function patched(state: InventoryState, patch: StatePatch): InventoryState {
  const next = {
    ...state,
    ...patch,
    player: { ...state.player, ...patch.player },
    stats: { ...state.stats, ...patch.stats },
    rack: patch.rack === undefined ? state.rack : readRack(patch.rack),
  };
  if (!stackOf(next, next.sel)) next.sel = null;
  return next;
}

/** What an `inv` message changes. */
export function readInventory(message: Message, { typeOf }: Types, rack: Rack): StatePatch {
  const items = readStacks(message.items);
  const bag = items.find(({ slot }) => slot === 'backpack');
  const patch: StatePatch = {
    items,
    rack: pruneRack(rack, items),
    unlockedRows: Math.max(1, Math.min(ROWS, Math.trunc(toNumber(message.rows)) || ROWS)),
    bagName: bag ? typeOf(bag.key).name : '',
    stats: {},
  };
  if (isRecord(message.weight)) {
    patch.stats = { weight: toNumber(message.weight.cur), carry: toNumber(message.weight.max) };
  }
  const hp = Math.round(toNumber(message.maxHp));
  if (hp) patch.stats = { ...patch.stats, hp };
  if (message.money !== undefined) patch.player = { cash: toNumber(message.money) };
  return patch;
}

/** The stacks of an `inv` message, in its order. */
export function readStacks(items: unknown): Stack[] {
  return Array.isArray(items) ? items.filter(isRecord).map(readStack) : [];
}

function readStack(item: Record<string, unknown>): Stack {
  const stack: Stack = {
    id: item.id as StackId,
    key: String(item.code || item.key || ''),
    col: Math.max(0, Math.trunc(toNumber(item.col)) - 1),
    row: Math.max(0, Math.trunc(toNumber(item.row)) - 1),
    qty: piecesOf(item.qty),
    slot: item.slot ? String(item.slot) : null,
    paint: item.paint ? String(item.paint) : null,
    label: item.label ? String(item.label) : null,
    lock: item.lock ? 1 : 0,
  };
  if (item.fuel !== null && item.fuel !== undefined) stack.ml = toNumber(item.fuel);
  return stack;
}

/** Takes over levels by stack id. A new cap stays one, since only new ones can be stacked. */
export function withLevels(
  items: readonly Stack[],
  levels: ReadonlyMap<StackId, number>,
  { typeOf }: Types,
): readonly Stack[] {
  const known = new Map([...levels].map(([id, ml]) => [String(id), ml]));
  return items.map((stack) => {
    const ml = known.get(String(stack.id));
    if (ml === undefined || !Number.isFinite(ml) || ml === stack.ml) return stack;
    const isNewCap = stack.ml === undefined && typeOf(stack.key).kind === 'cap' && ml >= CAP_LIFE_S;
    return isNewCap ? stack : { ...stack, ml };
  });
}

/** Header data: a missing rank leaves the shown one, an empty one clears it. */
export function readPlayer(data: {
  name?: unknown;
  rank?: unknown;
  money?: unknown;
}): Partial<InventoryState['player']> {
  const player: Partial<InventoryState['player']> = {};
  if (data.name) player.name = String(data.name);
  if ('rank' in data) player.role = rankText(data.rank);
  if ('money' in data) player.cash = toNumber(data.money);
  return player;
}

function rankText(rank: unknown): string {
  const text = isRecord(rank) ? rank.name || rank.label || rank.title || rank.rank : rank;
  return text ? String(text) : '';
}

export function stackOf({ items }: Pick<InventoryState, 'items'>, id: StackId | null): Stack | undefined {
  return id === null ? undefined : items.find((stack) => sameId(stack.id, id));
}

export function slotAllows(type: TypeForm, slot: Slot): boolean {
  const fits = type.slot.split(',').map((entry) => entry.trim());
  return fits.includes(slot.id) || fits.includes(slot.kind);
}

/** The stacks in a slot, ordered by id as text. */
export function equippedAll({ items }: Pick<InventoryState, 'items'>, slot: string): Stack[] {
  return items.filter((stack) => stack.slot === slot).sort((a, b) => (String(a.id) < String(b.id) ? -1 : 1));
}

export function equippedIn(
  { items }: Pick<InventoryState, 'items'>,
  { id, multi }: Slot,
  stkSel = 0,
): Stack | undefined {
  if (!multi) return items.find(({ slot }) => slot === id);
  const worn = equippedAll({ items }, id);
  return worn[((stkSel % worn.length) + worn.length) % worn.length];
}

export function gridOf({ items, unlockedRows }: InventoryState, { typeOf }: Types): Grid {
  return { items, unlockedRows, typeOf };
}

export type Category = 'all' | 'cans' | 'nozzles' | 'gear' | 'misc';

export const FILTERS: readonly (readonly [Category, string])[] = [
  ['all', 'All'],
  ['cans', 'Cans'],
  ['nozzles', 'Caps'],
  ['gear', 'Gear'],
  ['misc', 'Misc'],
];

const ADMITS: Record<Category, (type: TypeForm) => boolean> = {
  all: () => true,
  cans: ({ kind }) => kind === 'can',
  nozzles: ({ kind }) => kind === 'cap',
  gear: ({ slot }) => slot !== '',
  misc: ({ kind, slot }) => !slot && ['misc', 'bar', 'bucket', 'ink'].includes(kind),
};

export function matches(type: TypeForm, key: string, category: Category, search: string): boolean {
  const wanted = search.trim().toLowerCase();
  const isNamed = type.name.toLowerCase().includes(wanted) || key.toLowerCase().includes(wanted);
  return isNamed && ADMITS[category](type);
}

/** A sticker is named by its design where there is room for one name. */
export function shownName(stack: Stack, type: TypeForm): string {
  return isStickerKey(stack.key) && stack.label ? stack.label : type.name;
}
