import { type Stack, type StackId, sameId } from '../../items/backpackGrid';
import { type Good, massOf } from '../goods';
import { isForBulk, type Offer, unitPrice } from './sellList';

/** Most lines on one receipt, equal to the server's limit. */
export const MAX_LINES = 60;
export const FULL_TEXT = `The receipt is full (${MAX_LINES} lines). Cash out first.`;

export interface ReceiptRow {
  id: StackId;
  type: Good;
  unit: number;
  qty: number;
  total: number;
  /** kg */
  weight: number;
}

/** What the player wants to sell: pieces by stack, in the order in which they were first added. */
export interface Receipt {
  qtyOf(id: StackId): number;
  /** 0 removes the line; false: there is no room for another one. */
  set(stack: Stack, qty: number): boolean;
  /** Whole stacks, one after the other until the receipt is full; answers what to tell the player. */
  load(offers: readonly Offer[], label: string, keepRare: boolean): { text: string; ok: boolean };
  /** Stacks have changed: lines shrink with them, and end with those that are gone or worn. */
  follow(stacks: readonly Stack[]): void;
  rows(goods: ReadonlyMap<string, Good>): readonly ReceiptRow[];
  clear(): void;
}

export function createReceipt(): Receipt {
  let lines: readonly { stack: Stack; qty: number }[] = [];
  const lineOf = (id: StackId) => lines.find(({ stack }) => sameId(stack.id, id));
  const qtyOf = (id: StackId) => lineOf(id)?.qty ?? 0;

  function set(stack: Stack, wanted: number): boolean {
    const qty = Math.max(0, Math.min(stack.qty, wanted));
    const line = lineOf(stack.id);
    if (qty === 0) lines = lines.filter((other) => other !== line);
    else if (line) lines = lines.map((other) => (other === line ? { stack, qty } : other));
    else if (lines.length >= MAX_LINES) return false;
    else lines = [...lines, { stack, qty }];
    return true;
  }

  return {
    qtyOf,
    set,
    load(offers, label, keepRare) {
      let added = 0;
      for (const offer of offers) {
        const { stack } = offer;
        if (!isForBulk(offer, keepRare) || qtyOf(stack.id) === stack.qty) continue;
        if (!set(stack, stack.qty)) return { text: FULL_TEXT, ok: false };
        added++;
      }
      if (added > 0) return { text: `${label}: ${added} ${stacks(added)} on the receipt.`, ok: true };
      const text = keepRare
        ? 'Nothing to add. Epic and legendary items are kept out.'
        : 'Everything is already on the receipt.';
      return { text, ok: false };
    },
    follow(owned) {
      lines = lines.flatMap(({ stack: { id }, qty }) => {
        const stack = owned.find((other) => sameId(other.id, id));
        return stack && !stack.slot ? [{ stack, qty: Math.min(qty, stack.qty) }] : [];
      });
    },
    rows: (goods) =>
      lines.flatMap(({ stack, qty }) => {
        const type = goods.get(stack.key);
        if (!type) return [];
        const unit = unitPrice(type, stack);
        return [{ id: stack.id, type, unit, qty, total: unit * qty, weight: massOf(type, qty, stack.ml) }];
      }),
    clear() {
      lines = [];
    },
  };
}

/** "stack" or "stacks" */
export const stacks = (count: number): string => (count === 1 ? 'stack' : 'stacks');
