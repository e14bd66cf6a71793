import { type ItemType, normType } from '../items/itemTypes';
import { weightOf } from '../items/itemValues';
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
export function readGoods(rows: readonly ItemType[]): ReadonlyMap<string, Good> {
  return new Map(rows.map((row) => [row.code, readGood(row)]));
}

function readGood(row: ItemType): Good {
  return {
    ...row,
    name: row.name || row.code,
    cat: row.cat || 'Misc',
    rarity: isRarity(row.rarity) ? row.rarity : 'common',
    maker: row.maker ?? '',
    buy: row.buy ?? 0,
    sell: row.sell ?? 0,
  };
}
