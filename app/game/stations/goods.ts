import { type ItemType, normType, rowsOf } from '../items/itemTypes';
import { weightOf } from '../items/itemValues';
import { toNumber } from '../sim/math';
import { isRarity, type Rarity } from '../ui/rarity';

/** An item type with all that lists of goods name, sort and price it by. */
export interface Good extends ItemType {
  name: string;
  cat: string;
  rarity: Rarity;
  /** Empty: none. */
  maker: string;
  /** Dollars for a new piece, when the player buys and when he sells; 0: not to be had, not accepted. */
  buy: number;
  sell: number;
}

/** What pieces add to the backpack, kg, as the inventory weighs them. */
export const massOf = (good: Good, qty: number, ml?: number): number => weightOf({ qty, ml }, normType(good));

/** By item code, in the server's order. */
export function readGoods(list: unknown): ReadonlyMap<string, Good> {
  return new Map(rowsOf(list).map((row) => [String(row.code), readGood(row)]));
}

function readGood(row: ItemType): Good {
  const code = String(row.code);
  return {
    ...row,
    code,
    name: String(row.name || code),
    cat: String(row.cat || 'Misc'),
    rarity: isRarity(row.rarity) ? row.rarity : 'common',
    maker: String(row.maker || ''),
    buy: toNumber(row.buy),
    sell: toNumber(row.sell),
  };
}
