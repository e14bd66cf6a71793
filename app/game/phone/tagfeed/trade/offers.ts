import { motifOf } from '../../../graffiti/gearItems';
import type { Stack } from '../../../items/backpackGrid';
import { type ItemType, normType } from '../../../items/itemTypes';
import { conditionOf } from '../../../items/itemValues';
import { clamp } from '../../../sim/math';
import { digitsOf } from '../../../ui/digits';
import { apart, fmtWhole } from '../../../ui/format';

/** Limits of an offer; equal to the server's. */
export const MIN_PRICE = 10;
export const MAX_PRICE = 5_000_000;
export const MAX_LINES = 12;

export type TradeMode = 'pack' | 'single';

/** Shares of the price that buyer and seller pay. */
export interface Fees {
  buyer: number;
  seller: number;
}

/** Until an offer tells others. */
export const USUAL_FEES: Fees = { buyer: 0.03, seller: 0.03 };

export interface TradeSummary {
  id: number;
  st: string;
  mode: TradeMode;
  /** Of the pack. */
  price: number;
  /** Lines still for sale, and the lowest price among them. */
  left: number;
  min: number;
}

export interface TradeLine {
  id: number;
  code: string;
  name: string;
  qty: number;
  info?: string;
  /** Motif of a sticker. */
  mid?: number;
  /** 0: for sale, 1: sold, else returned to the seller. */
  sold: number;
  price: number;
  q?: { total: number; buyerFee: number };
}

export interface TradeOffer {
  id: number;
  st: string;
  mine: boolean;
  /** s since 1970 */
  exp: number;
  mode: TradeMode;
  items: readonly TradeLine[];
  q?: { price: number; buyerFee: number; total: number; net: number };
  fee?: Fees;
}

export interface TradeClaim {
  id: number;
  code: string;
  name: string;
  qty: number;
  info?: string;
  mid?: number;
  reason: string;
}

/** A stack of the backpack that can be sold. */
export interface SaleItem {
  id: number | string;
  code: string;
  name: string;
  qty: number;
  /** Tells it from others of its name. */
  info?: string;
  /** Motif of a sticker. */
  mid?: number;
}

/** What of the player's stacks can be sold: neither what he wears nor his cash. */
export const forSale = (stacks: readonly Stack[], types: ReadonlyMap<string, ItemType>): SaleItem[] =>
  stacks
    .filter(({ key, slot }) => !slot && key !== 'cash')
    .map((stack) => {
      const { id, key: code, qty } = stack;
      const type = normType(types.get(code) ?? { code });
      return { id, code, name: type.name, qty, info: conditionOf(stack, type), mid: motifOf(stack) };
    });

export interface SaleForm {
  on: boolean;
  mode: TradeMode;
  price: string;
  /** Chosen stacks in the order of choice. */
  chosen: ReadonlyMap<SaleItem['id'], { qty: number; price: string }>;
}

export const NO_SALE: SaleForm = { on: false, mode: 'pack', price: '', chosen: new Map() };

export interface TradeSpec {
  mode: TradeMode;
  price: number;
  items: readonly { id: SaleItem['id']; qty: number; price: number }[];
}

export const dollars = (amount: unknown): string => `$${fmtWhole(Number(amount) || 0)}`;

/** "×3 · 62%" */
export const details = ({ qty, info }: { qty: number; info?: string }, end = ''): string =>
  `×${qty}${info ? ` · ${apart(info)}` : ''}${end}`;

export const feeOf = (price: number, rate: number): number =>
  // The last digits of a product such as 100 × 0.03 are noise and must not round up.
  Math.max(1, Math.ceil(Number((price * rate).toFixed(6))));

/** A price as typed; what is above the maximum counts as the maximum. */
export const priceOf = (text: string): number => Math.min(MAX_PRICE, Number(digitsOf(text)));

const isPrice = (price: number) => price >= MIN_PRICE;
const RANGE = `${dollars(MIN_PRICE)} - ${dollars(MAX_PRICE)}`;

/** The offer to post: none, an error for the player, or the record for the server. */
export function payloadOf(
  { on, mode, price, chosen }: SaleForm,
  items: readonly SaleItem[],
): { err: string } | { spec: TradeSpec } | null {
  if (!on) return null;
  if (chosen.size === 0) return { err: 'Select at least one item to sell' };
  if (chosen.size > MAX_LINES) return { err: `Up to ${MAX_LINES} items per offer` };
  const lines: TradeSpec['items'][number][] = [];
  for (const [id, line] of chosen) {
    const item = items.find((other) => other.id === id);
    if (!item) return { err: 'An item is no longer in your backpack' };
    const own = mode === 'single' ? priceOf(line.price) : 0;
    if (mode === 'single' && !isPrice(own))
      return { err: `${item.name || item.code}: price must be ${RANGE}` };
    lines.push({ id, qty: clamp(line.qty, 1, item.qty), price: own });
  }
  const pack = mode === 'pack' ? priceOf(price) : 0;
  if (mode === 'pack' && !isPrice(pack)) return { err: `Pack price must be ${RANGE}` };
  return { spec: { mode, price: pack, items: lines } };
}

/** What seller and buyer will pay and get. */
export function saleHint({ mode, price }: SaleForm, { buyer, seller }: Fees): string {
  if (mode === 'single') {
    const percent = (rate: number) => Math.round(rate * 100);
    return `Set a price per item (min ${dollars(MIN_PRICE)}). Buyers pay +${percent(buyer)} %, you receive −${percent(seller)} %.`;
  }
  const pack = priceOf(price);
  if (!isPrice(pack)) return `Set a pack price (min ${dollars(MIN_PRICE)})`;
  const pays = dollars(pack + feeOf(pack, buyer));
  return `Buyer pays ${pays} (incl. fee) · you receive ${dollars(pack - feeOf(pack, seller))}`;
}

export const isOpen = ({ st }: Pick<TradeOffer, 'st'>): boolean => st === 'open';

export function summaryOf({ id, st, mode, q, items }: TradeOffer): TradeSummary {
  const left = items.filter(({ sold }) => sold === 0).map(({ price }) => price);
  return {
    id,
    st,
    mode,
    price: q?.price ?? 0,
    left: left.length,
    min: left.length > 0 ? Math.min(...left) : 0,
  };
}

export function bannerText({ st, mode, price, left, min }: TradeSummary): string {
  if (st === 'sold') return 'Sold';
  if (st !== 'open' || left === 0) return 'Offer closed';
  if (mode === 'pack') return `For sale · pack ${dollars(price)}`;
  return `For sale · from ${dollars(min)} · ${left} item${left === 1 ? '' : 's'}`;
}

/** "less than 1h", "5h", "2d" */
export function leftText(exp: number, now = Date.now() / 1000): string {
  const hours = Math.floor((exp - now) / 3600);
  if (hours < 1) return 'less than 1h';
  return hours < 24 ? `${hours}h` : `${Math.floor(hours / 24)}d`;
}
