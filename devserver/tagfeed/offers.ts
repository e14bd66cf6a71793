/*
 * Runs the trade in items that hang on posts. A seller's stacks move from the backpack into an
 * offer through take, hang ties the offer to its post, and the wishes let players view, buy or
 * cancel it. Goods leave an offer through hand, which tries the vault first and keeps what does
 * not fit as a claim for a later tpclaim. Offers and claims live in two maps in memory. No timer
 * ends an offer: viewing, buying, cancelling and summaries call refresh, which closes it once its
 * time is over.
 */
import { motifOf } from '../../app/game/graffiti/gearItems';
import type { Stack } from '../../app/game/items/backpackGrid';
import { normType } from '../../app/game/items/itemTypes';
import { conditionOf } from '../../app/game/items/itemValues';
import {
  feeOf,
  MAX_LINES,
  MAX_PRICE,
  MIN_PRICE,
  type TradeSpec,
} from '../../app/game/phone/tagfeed/trade/offers';
import { isRecord } from '../../app/game/reading';
import type { Message } from '../../app/game/wire';
import { Nonsense } from '../checks';
import { Refusal } from '../families/counters';
import { inventoryFamily } from '../families/inventory';
import { moneyFamily } from '../families/money';
import { paintFamily } from '../families/paint';
import { vaultFamily } from '../families/vault';
import type { Game, Player } from '../family';
import { itemTypeOf } from '../itemTypes';
import { CAST } from './cast';
import { now, type People, type Person, type Post } from './people';

/**
 * Shares of the price, taken on both sides: the buyer pays his on top, the seller's comes off what
 * he receives.
 */
const FEE = { buyer: 0.03, seller: 0.03 };
/** How long an offer hangs, s. */
const LASTS = 7 * 86_400;

interface Line {
  id: number;
  stack: Stack;
  price: number;
  /**
   * 0 is for sale, 1 went to a buyer, 2 went back to the seller. Both 1 and 2 count as gone.
   */
  sold: 0 | 1 | 2;
}

interface Offer {
  id: number;
  seller: number;
  mode: 'pack' | 'single';
  /**
   * Price of the whole pack; 0 in single mode, where each line has its own.
   */
  price: number;
  lines: Line[];
  /**
   * Starts as 'open' and changes once, to 'sold', 'expired' or 'cancelled'; nothing opens it
   * again.
   */
  st: string;
  exp: number;
  /**
   * Stays 0 between take and hang, which fills in the post.
   */
  pid: number;
}

interface Claim {
  id: number;
  stack: Stack;
  /**
   * Either 'purchase' or 'return', depending on which way the goods were going.
   */
  reason: string;
}

type Tell = (player: Player, a: string, fields?: object) => void;

/** Items that hang on posts: the server holds them until somebody pays or the seller takes them back. */
export function createOffers(
  game: Game,
  network: People,
  tell: Tell,
  onlineOf: (uid: number) => Player | undefined,
) {
  const inventory = game.use(inventoryFamily);
  const money = game.use(moneyFamily);
  const vault = game.use(vaultFamily);
  const paint = game.use(paintFamily);
  const offers = new Map<number, Offer>();
  const claims = new Map<number, Claim[]>();

  for (const { name, sells } of CAST) {
    if (!sells) continue;
    const seller = network.personOf(name).uid;
    // The cast's posts were added oldest first, so the last one of this person is the newest.
    const post = [...network.posts.values()].findLast(({ uid }) => uid === seller)!;
    const lines = sells.items.map(([key, qty, price = 0]): Line => {
      // These goods come out of no backpack, so the stack gets its id and an empty place here.
      const place = { id: network.newId(), col: 0, row: 0, slot: null, lock: 0 } as const;
      return { id: network.newId(), stack: { ...place, key, qty, paint: null, label: null }, price, sold: 0 };
    });
    const [id, exp] = [network.newId(), now() + LASTS];
    const mode = sells.pack ? 'pack' : 'single';
    offers.set(id, { id, seller, mode, price: sells.pack ?? 0, lines, st: 'open', exp, pid: post.id });
    post.offer = id;
  }

  const typeOf = (code: string) => normType(itemTypeOf(code) ?? { code });
  const nameOf = (code: string) => typeOf(code).name;
  const described = (stack: Stack) => {
    const { key: code, qty } = stack;
    const type = typeOf(code);
    return { code, name: type.name, qty, info: conditionOf(stack, type), mid: motifOf(stack) };
  };
  // The buyer pays total and the seller gets net; the gap between them is both fees.
  const quote = (price: number) => {
    const buyerFee = feeOf(price, FEE.buyer);
    return { price, buyerFee, total: price + buyerFee, net: price - feeOf(price, FEE.seller) };
  };
  const claimsOf = (uid: number) => claims.get(uid) ?? [];
  const listOf = (uid: number) =>
    claimsOf(uid).map(({ id, stack, reason }) => ({ id, reason, ...described(stack) }));

  /** To the shelf, or among the claims; answers whether it found room. */
  function hand(uid: number, stack: Stack, reason: string): boolean {
    if (vault.deliver(network.people.get(uid)!.name, stack)) return true;
    // Without claims, claimsOf answers a fresh array that is not in the map, so the longer list
    // has to be set rather than pushed to.
    claims.set(uid, [...claimsOf(uid), { id: network.newId(), stack, reason }]);
    return false;
  }

  /** What is left goes back to the seller; answers whether some of it waits. */
  function giveBack(offer: Offer): boolean {
    let waiting = false;
    for (const line of offer.lines) {
      if (line.sold) continue;
      // Marked as returned before it is handed over and skipped from then on, so no line goes back
      // twice.
      line.sold = 2;
      if (!hand(offer.seller, line.stack, 'return')) waiting = true;
    }
    return waiting;
  }

  // Has to run before st or the lines are read, because an offer past its time still says 'open'
  // until then. Expiry returns the unsold goods in the same step, and only once, since the state
  // is no longer 'open' afterwards.
  function refresh(offer: Offer): Offer {
    if (offer.st === 'open' && offer.exp < now()) {
      offer.st = 'expired';
      giveBack(offer);
    }
    return offer;
  }

  function offerFor(viewer: Person, offer: Offer) {
    const { id, st, exp, mode, price, lines, seller } = refresh(offer);
    const items = lines.map((line) => ({
      id: line.id,
      ...described(line.stack),
      sold: line.sold,
      price: line.price,
      ...(mode === 'single' && { q: quote(line.price) }),
    }));
    return {
      id,
      st,
      exp,
      mode,
      items,
      mine: seller === viewer.uid,
      fee: FEE,
      ...(mode === 'pack' && { q: quote(price) }),
    };
  }

  function priceIn(value: unknown): number {
    // Rejects fractions and numeric strings as well, because isInteger accepts real numbers only.
    if (!Number.isInteger(value) || Number(value) < MIN_PRICE || Number(value) > MAX_PRICE)
      throw new Refusal('This price is not allowed');
    return Number(value);
  }

  const wishes: Readonly<Record<string, (player: Player, me: Person, message: Message) => void>> = {
    tpview(player, me, { id }) {
      // Ids start at 1, so the 0 finds nothing when the post is unknown or has no offer.
      const offer = offers.get(network.posts.get(Number(id))?.offer ?? 0);
      tell(player, 'tpview', { pid: id, ...(offer && { trade: offerFor(me, offer) }) });
    },
    tpbuy(player, me, { id, item, pay }) {
      const offer = offers.get(Number(id));
      if (!offer || refresh(offer).st !== 'open') throw new Refusal('This offer is closed');
      if (offer.seller === me.uid) throw new Refusal('This is your own offer');
      // A pack sells all its lines together; in single mode only the line with the wanted id is
      // left, so there is at most one.
      const bought = offer.lines.filter(
        (line) => line.sold === 0 && (offer.mode === 'pack' || line.id === item),
      );
      if (bought.length === 0) throw new Refusal('This is sold already');
      const { price, total, net } = quote(offer.mode === 'pack' ? offer.price : bought[0].price);
      // The amount must equal the total with the buyer's fee, not the bare price. Otherwise the
      // sale stops before any money moves.
      if (pay !== total) throw new Refusal('The price has changed');
      const seller = network.people.get(offer.seller)!;
      // The buyer is charged first, and if that fails the seller gets nothing and no goods move.
      // Nothing is awaited from the checks to the delivery, so no second buyer can come in
      // between.
      if (!money.book(me.name, -total, { kind: 'trade_buy', other: seller.name }))
        throw new Refusal('Not enough Vault balance');
      money.book(seller.name, net, { kind: 'trade_sell', other: me.name });
      const delivered = bought.map((line) => {
        line.sold = 1;
        return hand(me.uid, line.stack, 'purchase');
      });
      // A single offer stays open until its last line is gone.
      if (offer.lines.every(({ sold }) => sold)) offer.st = 'sold';
      const what = offer.mode === 'pack' ? 'the pack' : nameOf(bought[0].stack.key);
      tell(player, 'tpbought', { what, paid: total, delivered: delivered.every(Boolean) });
      const text = `bought ${what} for $${price}`;
      // Newest first and unread, as rd 0 says; the text names the price without the buyer's fee.
      seller.news.unshift({ type: 'sale', from: me.uid, pid: offer.pid, text, rd: 0, ts: now() });
      const online = onlineOf(seller.uid);
      if (online) tell(online, 'nbadge', { n: seller.news.filter(({ rd }) => !rd).length });
    },
    tpcancel(player, me, { id }) {
      const offer = offers.get(Number(id));
      // An unknown offer fails the comparison of sellers too. One that expires at this moment has
      // already returned its goods in refresh.
      if (offer?.seller !== me.uid || refresh(offer).st !== 'open') throw new Refusal('This offer is closed');
      offer.st = 'cancelled';
      tell(player, 'tpcancelled', { waiting: giveBack(offer) });
    },
    tpclaims: (player, me) => tell(player, 'tpclaims', { list: listOf(me.uid) }),
    tpclaim(player, me, { id }) {
      const before = claimsOf(me.uid);
      // Keeps what was not asked for or found no room. The order matters: a claim with another id
      // ends the test before deliver, which would hand it over. Without an id every claim is
      // tried.
      const left = before.filter((claim) => (id && claim.id !== id) || !vault.deliver(me.name, claim.stack));
      claims.set(me.uid, left);
      const placed = left.length < before.length;
      tell(player, 'tpclaimed', { list: listOf(me.uid), waiting: left.length > 0, placed });
    },
    tpart(player, _, { mid }) {
      const motif = paint.motif(Number(mid));
      tell(player, 'tpart', { mid, ...(motif ? { data: motif.data, srcM: motif.srcM } : { none: 1 }) });
    },
  };

  return {
    wishes,
    summary({ offer: id }: Post) {
      const offer = id && offers.get(id);
      if (!offer) return undefined;
      // Refreshed before st is read below, so an offer that just ran out shows 'expired' with
      // nothing left. Single lines at 12, 15 and 35 give left 3 and min 12; pack lines carry price
      // 0, so for a pack only price tells the cost.
      const left = refresh(offer)
        .lines.filter(({ sold }) => sold === 0)
        .map(({ price }) => price);
      const { st, mode, price } = offer;
      return { id, st, mode, price, left: left.length, min: left.length > 0 ? Math.min(...left) : 0 };
    },
    /** Takes what is offered out of the backpack. */
    take(player: Player, me: Person, value: unknown): Offer {
      const spec = value as TradeSpec;
      if (!isRecord(value) || !Array.isArray(spec.items)) throw new Nonsense('tf.trade');
      if (spec.items.length === 0 || spec.items.length > MAX_LINES)
        throw new Refusal(`Up to ${MAX_LINES} items per offer`);
      const mode = spec.mode === 'single' ? 'single' : 'pack';
      const price = mode === 'pack' ? priceIn(spec.price) : 0;
      const own = inventory.of(player);
      // Every line is checked before anything is removed, so a refusal leaves the backpack as it
      // was. Items that sit in a slot cannot be offered.
      const wanted = spec.items.map((item) => {
        const stack = own.get(item.id);
        if (!stack || stack.slot || !Number.isInteger(item.qty) || item.qty < 1 || item.qty > stack.qty)
          throw new Refusal('An item is no longer in your backpack');
        return { stack, qty: item.qty, price: mode === 'single' ? priceIn(item.price) : 0 };
      });
      // The same stack named twice would pass the quantity check each time, such as 2 and 2 out of
      // a stack of 3.
      if (new Set(wanted.map(({ stack }) => stack)).size < wanted.length)
        throw new Nonsense('tf.trade.items');
      const lines = wanted.map(({ stack, qty, price: each }) => {
        // A copy with the offered quantity, made before the removal: 2 out of a stack of 5 become
        // a line of 2.
        const line: Line = { id: network.newId(), stack: { ...stack, qty }, price: each, sold: 0 };
        own.remove(stack, qty);
        return line;
      });
      inventory.tell(player);
      const offer = {
        id: network.newId(),
        seller: me.uid,
        mode,
        price,
        lines,
        st: 'open',
        exp: now() + LASTS,
        pid: 0,
      } as const;
      // The map gets its own copy and that copy is returned, so the post id written by hang lands
      // in the stored offer.
      offers.set(offer.id, { ...offer });
      return offers.get(offer.id)!;
    },
    hang(offer: Offer, post: Post) {
      offer.pid = post.id;
      post.offer = offer.id;
    },
    /** The post goes: what is left of its offer returns. */
    withdraw({ offer: id }: Post) {
      const offer = offers.get(id ?? 0);
      // An offer that is sold, expired or cancelled has settled its goods already.
      if (offer?.st !== 'open') return;
      offer.st = 'cancelled';
      giveBack(offer);
    },
  };
}
