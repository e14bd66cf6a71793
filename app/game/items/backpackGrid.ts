import { isStickerKey, type TypeForm } from './itemTypes';

/** Cells of the backpack; rows from the unlocked ones on are closed. */
export const COLS = 8;
export const ROWS = 12;

/** Ids are numbers or text and name the same stack when their texts are equal. */
export type StackId = number | string;

/** An owned stack; cells count from 0 and mean something only in the backpack. */
export interface Stack {
  id: StackId;
  /** Item code. */
  key: string;
  col: number;
  row: number;
  qty: number;
  /** Level in ml, or a cap's seconds of life; missing: as new, for rollers and markers empty. */
  ml?: number;
  /** Loadout slot; none: in the backpack. */
  slot: string | null;
  paint: string | null;
  label: string | null;
  /** The backpack has no room to take one from the stack. */
  lock: 0 | 1;
}

/** What a drop at a place of the backpack would do. */
export type Plan = { kind: 'move' } | { kind: 'merge' | 'swap'; other: Stack } | { kind: 'refused' };

export interface Place {
  col: number;
  row: number;
}

interface Rect extends Place {
  w: number;
  h: number;
}

/** The backpack as the server would judge it. */
export interface Grid {
  items: readonly Stack[];
  unlockedRows: number;
  typeOf(key: string): TypeForm;
}

export const sameId = (a: StackId | null | undefined, b: StackId | null | undefined): boolean =>
  a !== null && a !== undefined && String(a) === String(b);

export function plan(grid: Grid, stack: Stack, { col, row }: Place, allowSwap = true): Plan {
  const target = { ...rectOf(grid, stack), col, row };
  if (!isInside(grid, target)) return { kind: 'refused' };
  const covered = grid.items.filter(
    (other) => !other.slot && !sameId(other.id, stack.id) && overlaps(rectOf(grid, other), target),
  );
  if (covered.length === 0) return { kind: 'move' };
  if (covered.length > 1) return { kind: 'refused' };
  const [other] = covered;
  if (canStack(grid, stack, other)) return { kind: 'merge', other };
  if (!allowSwap || stack.slot) return { kind: 'refused' };
  const given = { ...rectOf(grid, other), col: stack.col, row: stack.row };
  const fits = isFree(grid, given, [stack.id, other.id]) && !overlaps(given, target);
  return fits ? { kind: 'swap', other } : { kind: 'refused' };
}

/** The first free place for a stack, row by row; the stack itself and the ignored ones take no room. */
export function findFree(grid: Grid, stack: Stack, ignored: readonly StackId[] = []): Place | null {
  return firstFree(grid, grid.typeOf(stack.key), [stack.id, ...ignored]);
}

/** The first free place for one new piece. */
export function findFreeType(grid: Grid, type: TypeForm): Place | null {
  return firstFree(grid, type, []);
}

/** Only stacks in their standard state can be joined; the server decides by the same rule. */
function pristine({ ml, paint }: Stack, { kind, data }: TypeForm): boolean {
  switch (kind) {
    case 'can':
    case 'bucket':
    case 'ink':
      return ml === undefined || ml >= data.volumeMl - 0.01;
    case 'roller':
    case 'marker':
      return (ml ?? 0) <= 0.01 && !paint;
    case 'cap':
      return ml === undefined;
    default:
      return true;
  }
}

/** Whether a stack can take more pieces of the kind of another. */
export function canStack({ typeOf }: Grid, stack: Stack, other: Stack): boolean {
  const type = typeOf(stack.key);
  return (
    stack.key === other.key &&
    type.stack > 1 &&
    other.qty < type.stack &&
    pristine(stack, type) &&
    pristine(other, type) &&
    (!isStickerKey(stack.key) || stack.paint === other.paint)
  );
}

function firstFree(grid: Grid, { w, h }: TypeForm, ignored: readonly StackId[]): Place | null {
  for (let row = 0; row < grid.unlockedRows; row++) {
    for (let col = 0; col < COLS; col++) {
      if (isFree(grid, { col, row, w, h }, ignored)) return { col, row };
    }
  }
  return null;
}

/** Whether a place is inside and nothing lies there but what is ignored. */
export function isFree(grid: Grid, rect: Rect, ignored: readonly StackId[]): boolean {
  return (
    isInside(grid, rect) &&
    !grid.items.some(
      (stack) =>
        !stack.slot && !ignored.some((id) => sameId(id, stack.id)) && overlaps(rectOf(grid, stack), rect),
    )
  );
}

function isInside({ unlockedRows }: Grid, { col, row, w, h }: Rect): boolean {
  return col >= 0 && row >= 0 && col + w <= COLS && row + h <= unlockedRows;
}

/** Rectangles that only touch do not overlap. */
function overlaps(a: Rect, b: Rect): boolean {
  return a.col < b.col + b.w && a.col + a.w > b.col && a.row < b.row + b.h && a.row + a.h > b.row;
}

function rectOf({ typeOf }: Grid, { key, col, row }: Stack): Rect {
  const { w, h } = typeOf(key);
  return { col, row, w, h };
}
