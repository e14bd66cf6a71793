import { fmtWhole } from '../../ui/format';
import type { Order } from './sellList';

/** What the player looks at. */
export interface Looked {
  /** null: everything. */
  cat: string | null;
  search: string;
  order: Order;
}

export const dollars = (amount: number): string => `$${fmtWhole(amount)}`;
