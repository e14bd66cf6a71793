import { massOf } from '../goods';
import type { Catalogue, Ware } from './catalogue';
import { type Discounts, linePrice, MAX_LINES, MAX_QTY, percentOf } from './prices';

/** Pieces by item code, in the order in which they were first added. */
export type Pieces = ReadonlyMap<string, number>;

export interface Cart {
  readonly pieces: Pieces;
  /** `full`: no room for another line; `same`: nothing to add or to take away. */
  change(code: string, by: number): 'changed' | 'same' | 'full';
  remove(code: string): void;
  clear(): void;
}

export function createCart(): Cart {
  const pieces = new Map<string, number>();

  function change(code: string, by: number) {
    const before = pieces.get(code) ?? 0;
    const after = Math.max(0, Math.min(MAX_QTY, before + by));
    if (after === before) return 'same';
    if (before === 0 && pieces.size >= MAX_LINES) return 'full';
    if (after > 0) pieces.set(code, after);
    else pieces.delete(code);
    return 'changed';
  }

  return {
    pieces,
    change,
    remove: (code) => void pieces.delete(code),
    clear: () => pieces.clear(),
  };
}

export interface CartRow {
  ware: Ware;
  qty: number;
  price: number;
  /** Without the discount. */
  full: number;
  percent: number;
}

/** The lines as they are shown, paid and sent. What is not on sale at the moment waits unseen. */
export function cartRows(pieces: Pieces, { wareOf }: Catalogue, discounts: Discounts): readonly CartRow[] {
  return [...pieces].flatMap(([code, qty]) => {
    const ware = wareOf(code);
    if (!ware) return [];
    const price = linePrice(ware.buy, qty, discounts);
    return [{ ware, qty, price, full: ware.buy * qty, percent: percentOf(discounts, qty) }];
  });
}

export interface CartSums {
  pieces: number;
  total: number;
  saved: number;
  /** kg */
  weight: number;
}

export function sumsOf(rows: readonly CartRow[]): CartSums {
  const sum = (part: (row: CartRow) => number) => rows.reduce((before, row) => before + part(row), 0);
  const total = sum(({ price }) => price);
  return {
    pieces: sum(({ qty }) => qty),
    total,
    saved: sum(({ full }) => full) - total,
    weight: sum(({ ware, qty }) => massOf(ware, qty)),
  };
}
