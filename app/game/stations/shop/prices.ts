import { toNumber } from '../../sim/math';

/** Rebates by the pieces of one line: from how many, and per cent; the last that applies counts. */
export type Discounts = readonly (readonly [from: number, percent: number])[];

/** In force until the server has sent its own. */
export const USUAL_DISCOUNTS: Discounts = [
  [5, 2],
  [10, 4],
  [25, 7],
  [50, 10],
];

/** Limits of one purchase, equal to the server's: pieces of an item, and different items. */
export const MAX_QTY = 1000;
export const MAX_LINES = 60;

export function readDiscounts(list: unknown): Discounts {
  if (!Array.isArray(list)) return [];
  return list
    .map((pair) =>
      Array.isArray(pair) ? ([toNumber(pair[0]), toNumber(pair[1])] as const) : ([0, 0] as const),
    )
    .filter(([from, percent]) => from >= 2 && percent > 0 && percent < 100)
    .sort(([a], [b]) => a - b);
}

export function percentOf(discounts: Discounts, qty: number): number {
  return discounts.findLast(([from]) => from <= qty)?.[1] ?? 0;
}

/** Whole dollars. The order of the operations is part of it: the server comes to the same sum. */
export function linePrice(unit: number, qty: number, discounts: Discounts): number {
  return Math.floor((unit * qty * (100 - percentOf(discounts, qty))) / 100 + 1e-9);
}
