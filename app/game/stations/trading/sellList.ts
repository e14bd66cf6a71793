import type { Stack } from '../../items/backpackGrid';
import { CAP_LIFE_S, CAP_WORN, capSellPrice } from '../../paint/itemDefs';
import { RARITIES } from '../../ui/rarity';
import type { Good } from '../goods';

/** A stack in the backpack that the station takes. */
export interface Offer {
  stack: Stack;
  type: Good;
  /** Dollars for one piece as it is. */
  unit: number;
  worth: number;
}

export interface Category {
  /** null: everything. */
  cat: string | null;
  pieces: number;
  /** What bulk loading would bring. */
  worth: number;
}

export const ORDERS = {
  worth: 'Most valuable first',
  price: 'Highest price each',
  name: 'Name A to Z',
  qty: 'Largest stack',
};
export type Order = keyof typeof ORDERS;

/** At or below this share of its content a can, bucket or ink is empty. */
const CAN_EMPTY = 0.05;
const JUNK = /junk|scrap|trash|müll|schrott/i;
export const isJunk = (text: string): boolean => JUNK.test(text);

const byText = new Intl.Collator('en').compare;

export const unitPrice = ({ spray, sell }: Good, { ml }: Stack): number =>
  spray === 'cap' ? capSellPrice(sell, ml) : sell;

/** Whether the player still has use for a stack. Only the list goes by it; the server takes it all the same. */
export function isInUse(type: Good, { ml }: Stack): boolean {
  const { name, cat, spray, roller, canMl = 0 } = type;
  if (isJunk(cat) || isJunk(name)) return false;
  const left = (full: number) => (ml === undefined || full <= 0 ? 1 : ml / full);
  if (spray === 'cap') return left(CAP_LIFE_S) > CAP_WORN;
  if (spray === 'can' || roller === 'bucket' || roller === 'ink') return left(canMl) > CAN_EMPTY;
  if (roller === 'roller' || roller === 'marker' || roller === 'bar') return true;
  const { boxOf, slot, weapon, vehicle, armor, carry, slots, heal, hpBonus } = type;
  const isGear = [boxOf, slot, weapon, vehicle].some(Boolean);
  return isGear || [armor, carry, slots, heal, hpBonus].some((value = 0) => value > 0);
}

export interface SellList {
  offers: readonly Offer[];
  /** Stacks kept off the list because they are in use. */
  hidden: number;
  /** Stacks that the station does not buy. */
  refused: number;
}

export function sellListOf(
  stacks: readonly Stack[],
  goods: ReadonlyMap<string, Good>,
  hideInUse: boolean,
): SellList {
  const list = { offers: [] as Offer[], hidden: 0, refused: 0 };
  for (const stack of stacks) {
    const type = goods.get(stack.key);
    if (!type || stack.slot) continue;
    if (type.sell <= 0) list.refused++;
    else if (hideInUse && isInUse(type, stack)) list.hidden++;
    else list.offers.push(offerOf(stack, type));
  }
  return list;
}

function offerOf(stack: Stack, type: Good): Offer {
  const unit = unitPrice(type, stack);
  return { stack, type, unit, worth: unit * stack.qty };
}

/** Epic and legendary items are loaded one by one, unless the player wants it otherwise. */
export const isForBulk = ({ type }: Offer, keepRare: boolean): boolean =>
  !keepRare || RARITIES.indexOf(type.rarity) < RARITIES.indexOf('epic');

/** Everything first, then junk, then what brings most. */
export function categoriesOf(offers: readonly Offer[], keepRare: boolean): readonly Category[] {
  const everything: Category = { cat: null, pieces: 0, worth: 0 };
  const cats = new Map<string, Category>();
  for (const offer of offers) {
    const { cat } = offer.type;
    const own = cats.get(cat) ?? { cat, pieces: 0, worth: 0 };
    cats.set(cat, own);
    for (const row of [everything, own]) {
      row.pieces += offer.stack.qty;
      if (isForBulk(offer, keepRare)) row.worth += offer.worth;
    }
  }
  const named = [...cats].sort(
    ([a, { worth: first }], [b, { worth: second }]) =>
      Number(isJunk(b)) - Number(isJunk(a)) || second - first || byText(a, b),
  );
  return [everything, ...named.map(([, category]) => category)];
}

const RULES: Readonly<Record<Order, (a: Offer, b: Offer) => number>> = {
  worth: (a, b) => b.worth - a.worth,
  price: (a, b) => b.unit - a.unit,
  qty: (a, b) => b.stack.qty - a.stack.qty,
  name: () => 0,
};

export function shownOf(
  offers: readonly Offer[],
  { cat, search, order }: { cat: string | null; search: string; order: Order },
): readonly Offer[] {
  const text = search.trim().toLowerCase();
  return offers
    .filter(({ type }) => cat === null || type.cat === cat)
    .filter(({ type }) => `${type.name} ${type.cat} ${type.code}`.toLowerCase().includes(text))
    .sort((a, b) => RULES[order](a, b) || byText(a.type.name, b.type.name));
}
