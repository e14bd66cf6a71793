import {
  COLS,
  findFreeType,
  type Grid,
  isFree,
  type Place,
  ROWS,
  type Stack,
  type StackId,
  sameId,
} from '../../items/backpackGrid';
import { readStacks, readTypes, type Types } from '../../items/inventoryModel';
import { type ItemType, normType, type TypeForm } from '../../items/itemTypes';
import { isRecord } from '../../reading';
import { clamp, toNumber } from '../../sim/math';
import type { Message } from '../../wire';

/** A stack of the shelf or of the backpack. */
export interface StashStack extends Stack {
  /** Room of the shelf, from 1. */
  tab: number;
  /** Hit points; null: it has no condition. */
  hp: number | null;
}

/** Both count their stacks on their own: the same id means another stack on the other side. */
export type Side = 'shelf' | 'backpack';

/** Names a stack. It may have changed or gone when it is looked up. */
export interface StackRef {
  side: Side;
  id: StackId;
}

export interface StashState {
  /** The server has told what lies on the shelf. */
  isKnown: boolean;
  /** The room on screen, from 1. */
  room: number;
  /** Rooms that the player owns, and that there are. */
  tabs: number;
  maxTabs: number;
  /** Dollars for each room. */
  prices: readonly number[];
  /** Rows of every room. */
  shelfRows: number;
  /** The stacks of all rooms. */
  shelf: readonly StashStack[];
  backpackRows: number;
  /** What is not worn. */
  backpack: readonly StashStack[];
  /** Carried, and the most that can be carried without effort, kg. */
  weight: number;
  carry: number;
  /** Dollars in the pocket. */
  cash: number;
}

/** Cells of a room unless the server says otherwise. */
const ROOM_CELLS = 500;
/** More rooms, or rows of a room, than this are a mistake that nobody could draw. */
const MOST_ROOMS = 100;
const MOST_SHELF_ROWS = 1000;
const MOST_BACKPACK_ROWS = 60;

export const FIRST_STATE: StashState = {
  isKnown: false,
  room: 1,
  tabs: 1,
  maxTabs: 3,
  prices: [0, 2500, 5000],
  shelfRows: Math.ceil(ROOM_CELLS / COLS),
  shelf: [],
  backpackRows: ROWS,
  backpack: [],
  weight: 0,
  carry: 0,
  cash: 0,
};

/** What the catalogue lacks goes by its code, so that two such stacks can be told apart. */
export const readStashTypes = (rows: readonly ItemType[]): Types =>
  readTypes(rows, (code) => normType({ code, weight: 0, max: 1 }));

/** Takes over a `state` message of the vault. */
export function withVault(state: StashState, { tabs, maxTabs, prices, slots, items }: Message): StashState {
  const owned = clamp(whole(tabs), 1, MOST_ROOMS);
  return {
    ...state,
    isKnown: true,
    room: Math.min(state.room, owned),
    tabs: owned,
    maxTabs: clamp(whole(maxTabs) || FIRST_STATE.maxTabs, owned, MOST_ROOMS),
    prices: Array.isArray(prices) ? prices.map((price) => toNumber(price)) : state.prices,
    shelfRows: clamp(Math.ceil((whole(slots) || ROOM_CELLS) / COLS), 1, MOST_SHELF_ROWS),
    shelf: readItems(items),
  };
}

/** Takes over an `inv` message; what it lacks stays as it was. */
export function withInventory(state: StashState, { items, rows, weight, money }: Message): StashState {
  const next = { ...state, backpack: readItems(items).filter(({ slot }) => !slot) };
  if (rows !== undefined) next.backpackRows = clamp(whole(rows) || ROWS, 1, MOST_BACKPACK_ROWS);
  if (isRecord(weight)) {
    next.weight = toNumber(weight.cur);
    next.carry = toNumber(weight.max);
  }
  if (money !== undefined) next.cash = Math.floor(toNumber(money));
  return next;
}

const whole = (value: unknown) => Math.trunc(toNumber(value));

function readItems(list: unknown): StashStack[] {
  const rows = Array.isArray(list) ? list.filter(isRecord) : [];
  return readStacks(rows).map((stack, i) => {
    const { tab, hp } = rows[i];
    return {
      ...stack,
      tab: Math.max(1, whole(tab)),
      hp: hp === null || hp === undefined ? null : toNumber(hp),
    };
  });
}

/** What lies on a side; of the shelf only the room on screen. */
export function stacksOf({ shelf, backpack, room }: StashState, side: Side): readonly StashStack[] {
  return side === 'shelf' ? shelf.filter(({ tab }) => tab === room) : backpack;
}

export function gridOf(state: StashState, side: Side, { typeOf }: Types): Grid {
  const unlockedRows = side === 'shelf' ? state.shelfRows : state.backpackRows;
  return { items: stacksOf(state, side), unlockedRows, typeOf };
}

/** Whether a stack has room at a place of a grid; `isOwn`: it lies there already, and is not in its own way. */
export function fits(grid: Grid, { id, key }: Stack, { col, row }: Place, isOwn: boolean): boolean {
  const { w, h } = grid.typeOf(key);
  return isFree(grid, { col, row, w, h }, isOwn ? [id] : []);
}

/** The first free place for a part of a stack of the shelf, in the room where it lies. */
export function freeSpot(state: StashState, { key, tab }: StashStack, types: Types): Place | null {
  return findFreeType(gridOf({ ...state, room: tab }, 'shelf', types), types.typeOf(key));
}

export function stackOf(state: StashState, ref: StackRef | null): StashStack | undefined {
  return ref ? state[ref.side].find(({ id }) => sameId(id, ref.id)) : undefined;
}

export function isSame(a: StackRef | null, b: StackRef | null): boolean {
  return a === b || (a?.side === b?.side && sameId(a?.id, b?.id));
}

/** How full something is. A stack without a level is as new, which the shelf does not show. */
export interface Fill {
  share: number;
  text: string;
  color: string;
}

export function fillOf({ ml }: Stack, type: TypeForm): Fill | null {
  const capacity = capacityOf(type);
  if (ml === undefined || type.kind === 'cap' || !(capacity > 0)) return null;
  const share = clamp(ml / capacity, 0, 1);
  const text = share > 0 && share < 0.01 ? '<1%' : `${Math.round(share * 100)}%`;
  return { share, text, color: share >= 0.5 ? '#c6ff3d' : share >= 0.25 ? '#ffb020' : '#ff5470' };
}

function capacityOf({ kind, data }: TypeForm): number {
  if (kind === 'can' || kind === 'ink' || kind === 'bucket') return data.volumeMl;
  return kind === 'roller' || kind === 'marker' ? data.capacityMl : data.tank;
}
