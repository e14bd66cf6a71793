import { fmtWhole } from '../../ui/format';
import type { PictureOf } from '../station';
import type { Pieces } from './cart';
import type { Catalogue, Wanted, Ware } from './catalogue';
import type { Discounts } from './prices';

/** What the parts of the window are drawn from. */
export interface ShopState {
  catalogue: Catalogue;
  wanted: Wanted;
  discounts: Discounts;
  /** In the cart. */
  pieces: Pieces;
  /** Pieces the player has, worn ones included. */
  owned: ReadonlyMap<string, number>;
  /** Whole dollars. */
  cash: number;
  pictureOf: PictureOf;
}

/** What the player can do in the window. */
export interface ShopActions {
  /** Looks for something on the shelves; an open product page closes. */
  look(wanted: Partial<Wanted>): void;
  open(ware: Ware): void;
  /** Back from a product page to the shelves as they were. */
  back(): void;
  /** Puts pieces into the cart, or takes them out. */
  change(ware: Ware, by: number): void;
}

/** How many pieces a click adds. */
export const pressedPieces = (event: MouseEvent): number => (event.shiftKey || event.ctrlKey ? 10 : 1);

export const price = (dollars: number): string => `$ ${fmtWhole(dollars)}`;
