import { rowsOf } from '../../../reading';
import { clamp } from '../../../sim/math';
import type { Message } from '../../../wire';
import { Empty, Icon, PageBar } from '../pieces';
import type { Page } from '../places';
import { readClaim, readTrade } from '../reading';
import {
  bannerText,
  details,
  dollars,
  isOpen,
  leftText,
  type SaleItem,
  summaryOf,
  type TradeClaim,
  type TradeLine,
  type TradeOffer,
  type TradeSummary,
  USUAL_FEES,
} from './offers';
import { createSaleForm } from './saleForm';
import { Thumb } from './thumb';
import styles from './trade.module.css';

/** A press that spends or gives up something waits this long for its second one, ms. */
const CONFIRM_MS = 4000;

/** Pictures of sticker motifs, which the server sends on demand. */
export interface StickerIcons {
  icon(mid: unknown): string | null;
  /** A `tpart` answer; the motif that is ready now, 0: none. */
  onMsg(message: Message): Promise<number>;
  err(): string;
}

export interface TradeEnv {
  /** Sends a `tf` message; false: not sent. */
  tx(fields: Record<string, unknown>): boolean;
  say(text: string, bad?: boolean): void;
  redraw(): void;
  /** Scrolls to the first element of the page that fits. */
  reveal(selector: string): void;
  /** Shows a page above the present one, which asks for what it shows. */
  open(page: 'offer' | 'claims'): void;
  goBack(): void;
  tab(): Page;
  imgIcon(code: string): string | null;
  stickers: StickerIcons;
  getItems(): readonly SaleItem[];
  patchTrade(pid: number, trade: TradeSummary): void;
}

export type TradeUi = ReturnType<typeof createTradeUi>;

/** Offers of items on posts: selling, buying, and what waits for room in the stash. */
export function createTradeUi(env: TradeEnv) {
  const { tx, say, redraw } = env;
  let fees = USUAL_FEES;
  let trade: TradeOffer | null = null;
  let pid = 0;
  let loading = false;
  /** The button that waits for its second press. */
  let conf = '';
  /** Id of the line chosen by keyboard; 0: the first that is for sale. */
  let offerSel = 0;
  let claims: readonly TradeClaim[] | null = null;
  let confirming: ReturnType<typeof setTimeout> | undefined;
  /** What is awaited: the answer to a deed, or after it the present state. */
  let awaited: 'deed' | 'state' | null = null;
  /** Asks for the state that the last deed was about. */
  let look = () => {};

  function settle() {
    awaited = null;
    conf = '';
  }

  function lookAgain() {
    conf = '';
    awaited = 'state';
    look();
  }

  /** One deed at a time. Without an answer only a fresh look at the offer or the claims frees the buttons. */
  function act(fields: Record<string, unknown>, lookAgain: () => void) {
    if (!tx(fields)) {
      say('Not connected to the server', true);
      return;
    }
    awaited = 'deed';
    look = lookAgain;
    redraw();
  }

  /** True on the second press within the time. */
  function confirmed(key: string): boolean {
    clearTimeout(confirming);
    if (conf === key) {
      conf = '';
      return true;
    }
    conf = key;
    confirming = setTimeout(() => {
      if (conf !== key) return;
      conf = '';
      if (env.tab() === 'offer') redraw();
    }, CONFIRM_MS);
    redraw();
    return false;
  }

  const askOffer = () => tx({ a: 'tpview', id: pid });
  const ask = () => tx({ a: 'tpclaims' });
  const openClaims = () => env.open('claims');

  /** What the buyer pays for a line, or with 0 for the pack. */
  function priceFor(line: number): number {
    const item = trade?.items.find(({ id, sold }) => id === line && sold === 0);
    return (trade?.mode === 'single' ? item?.q?.total : trade?.q?.total) ?? 0;
  }
  /** Another price has to be confirmed anew. */
  const buyKey = (line: number) => `${line} for ${priceFor(line)}`;

  function buy(line: number) {
    if (!trade || !isOpen(trade) || trade.mine || awaited) return;
    if (!confirmed(buyKey(line))) return;
    const pay = priceFor(line);
    if (pay > 0) act({ a: 'tpbuy', id: trade.id, item: line, pay }, askOffer);
    else redraw();
  }

  function cancel() {
    if (!trade?.mine || !isOpen(trade) || awaited || !confirmed('cancel')) return;
    act({ a: 'tpcancel', id: trade.id }, askOffer);
  }

  function claim(id: number) {
    if (!awaited && claims?.length) act({ a: 'tpclaim', id }, ask);
  }

  function openOffer(post: number) {
    pid = post;
    trade = null;
    loading = true;
    conf = '';
    offerSel = 0;
    env.open('offer');
  }

  const answers: Readonly<Record<string, (message: Message) => void>> = {
    tpview({ pid: post, trade: shown }) {
      const offer = readTrade(shown);
      if (offer?.fee) fees = offer.fee;
      if (offer) env.patchTrade(Number(post), summaryOf(offer));
      if (post !== pid) return;
      loading = false;
      trade = offer;
      if (awaited === 'state') settle();
    },
    tpbought({ what, paid, delivered }) {
      say(
        `Bought ${what} for ${dollars(paid)} · ${delivered ? 'in your Stash' : 'Stash full, see Claims'}`,
        !delivered,
      );
      // Until then the page shows the offer as it was: another press would be refused.
      lookAgain();
      ask();
    },
    tpcancelled({ waiting }) {
      say(
        waiting
          ? 'Offer cancelled · some items wait under Claims'
          : 'Offer cancelled · items returned to your Stash',
      );
      lookAgain();
      ask();
    },
    tpclaims({ list }) {
      claims = rowsOf(list, readClaim);
      if (awaited === 'state') settle();
    },
    tpclaimed({ list, waiting, placed }) {
      settle();
      claims = rowsOf(list, readClaim);
      if (!waiting) say('Items moved to your Stash');
      else if (placed) say('Some items moved to your Stash · Stash is full');
      else say('Your Stash is full', true);
    },
  };

  const pictureOf = ({ code, mid }: { code: string; mid?: number }) =>
    (mid && env.stickers.icon(mid)) || env.imgIcon(code);
  const sale = createSaleForm({ getItems: env.getItems, pictureOf, fees: () => fees, say, redraw });

  function banner({ id, trade: sale }: { id: number; trade?: TradeSummary }) {
    if (!sale) return null;
    const live = isOpen(sale) && sale.left > 0;
    return (
      <button type="button" class={styles.banner} data-open={live} onClick={() => openOffer(id)}>
        <Icon name="tag" />
        {bannerText(sale)}
        <em>{live ? 'View' : 'Details'}</em>
      </button>
    );
  }

  function bagIcon() {
    const count = claims?.length ?? 0;
    if (count === 0) return null;
    return (
      <button type="button" class={styles.bag} title="Claims" onClick={openClaims}>
        <Icon name="bag" />
        <em>{count > 9 ? '9+' : count}</em>
      </button>
    );
  }

  function status({ st, mine, exp }: TradeOffer): string {
    if (st === 'sold') return 'Sold';
    if (st === 'cancelled') return 'Offer cancelled';
    if (st === 'expired') return 'Offer expired';
    return mine ? `Your offer · expires in ${leftText(exp)}` : '';
  }

  /** The lines of somebody else's offer that are sold one by one, as far as they are still for sale. */
  const choices = (offer: TradeOffer) =>
    isOpen(offer) && offer.mode === 'single' && !offer.mine
      ? offer.items.filter(({ sold }) => sold === 0)
      : [];

  /** What Enter buys. */
  function chosenLine(offer: TradeOffer): TradeLine | undefined {
    const open = choices(offer);
    return open.find(({ id }) => id === offerSel) ?? open[0];
  }

  const offerLine = (offer: TradeOffer, line: TradeLine) => {
    const forSale = line.sold === 0;
    const single = offer.mode === 'single' && forSale;
    const buyable = single && isOpen(offer) && !offer.mine;
    const end = forSale ? '' : line.sold === 1 ? ' · sold' : ' · returned';
    return (
      <div
        key={line.id}
        class={styles.line}
        data-gone={!forSale}
        data-chosen={buyable && line === chosenLine(offer)}
        onClick={() => {
          offerSel = line.id;
          redraw();
        }}
      >
        <Thumb {...line} src={pictureOf(line)} />
        <span>
          <b>{line.name || line.code}</b>
          <small>{details(line, end)}</small>
        </span>
        {single && (
          <div class={styles.deal}>
            {line.q && (
              <span>
                <b>{dollars(line.q.total)}</b>
                <small>
                  {dollars(line.price)} + {dollars(line.q.buyerFee)} fee
                </small>
              </span>
            )}
            {buyable && (
              <button
                type="button"
                class={styles.buy}
                data-confirm={conf === buyKey(line.id)}
                disabled={awaited !== null}
                onClick={() => buy(line.id)}
              >
                {conf === buyKey(line.id) ? 'Confirm' : 'Buy'}
              </button>
            )}
          </div>
        )}
      </div>
    );
  };

  function offerPage() {
    if (!trade) return <Empty>{loading ? 'Loading…' : 'Offer not found'}</Empty>;
    const offer = trade;
    const { items, mode, mine, q, fee = fees } = offer;
    const open = isOpen(offer);
    const stickerError = items.some(({ mid }) => mid) ? env.stickers.err() : '';
    return (
      <>
        {status(offer) && (
          <p class={styles.status} data-sold={offer.st === 'sold'}>
            {status(offer)}
          </p>
        )}
        <div class={styles.items}>{items.map((line) => offerLine(offer, line))}</div>
        {stickerError && <p class={styles.error}>{stickerError}</p>}
        {mode === 'pack' && open && q && (
          <dl class={styles.sum}>
            <dt>Pack price</dt>
            <dd>{dollars(q.price)}</dd>
            <dt>Fee ({Math.round(fee.buyer * 100)} %)</dt>
            <dd>{dollars(q.buyerFee)}</dd>
            <dt>{mine ? 'You receive' : 'Total'}</dt>
            <dd>{dollars(mine ? q.net : q.total)}</dd>
          </dl>
        )}
        {mode === 'pack' && open && !mine && (
          <button
            type="button"
            class={styles.main}
            data-confirm={conf === buyKey(0)}
            disabled={awaited !== null}
            onClick={() => buy(0)}
          >
            {conf === buyKey(0) ? `Confirm · pay ${dollars(q?.total)}` : `Buy pack · ${dollars(q?.total)}`}
          </button>
        )}
        {open && !mine && (
          <p class={styles.hint}>
            Paid from your Vault. Items go to your Stash; if it is full they wait under Claims.
          </p>
        )}
        {open && mine && (
          <>
            <button
              type="button"
              class={styles.main}
              data-confirm={conf === 'cancel'}
              disabled={awaited !== null}
              onClick={cancel}
            >
              {conf === 'cancel' ? 'Confirm · cancel offer' : 'Cancel offer'}
            </button>
            <p class={styles.hint}>Unsold items go back to you (Stash, or Claims if it is full).</p>
          </>
        )}
      </>
    );
  }

  function claimsPage() {
    if (!claims) return <Empty>Loading…</Empty>;
    if (claims.length === 0) {
      return (
        <Empty>
          Nothing to claim.
          <br />
          Items you buy or get back land in your Stash automatically. If it is full, they wait here.
        </Empty>
      );
    }
    return (
      <>
        <div class={styles.items}>
          {claims.map((item) => (
            <div key={item.id} class={styles.line}>
              <Thumb {...item} src={pictureOf(item)} />
              <span>
                <b>{item.name || item.code}</b>
                <small>{details(item, item.reason === 'return' ? ' · Returned' : ' · Purchase')}</small>
              </span>
              <button
                type="button"
                class={styles.buy}
                disabled={awaited !== null}
                onClick={() => claim(item.id)}
              >
                Claim
              </button>
            </div>
          ))}
        </div>
        <button type="button" class={styles.main} disabled={awaited !== null} onClick={() => claim(0)}>
          Claim all
        </button>
        <p class={styles.hint}>Needs free space in your Stash (free up room, then try again).</p>
      </>
    );
  }

  function offerKey(code: string): boolean {
    const offer = trade!;
    const open = choices(offer);
    const chosen = chosenLine(offer);
    if (chosen && (code === 'ArrowDown' || code === 'ArrowUp')) {
      const next = open.indexOf(chosen) + (code === 'ArrowDown' ? 1 : -1);
      offerSel = open[clamp(next, 0, open.length - 1)].id;
      conf = '';
      redraw();
    } else if (code !== 'Enter' && code !== 'NumpadEnter') return false;
    else if (offer.mine) cancel();
    else if (offer.mode === 'pack') buy(0);
    else if (chosen) buy(chosen.id);
    env.reveal('[data-chosen="true"], [data-confirm="true"]');
    return true;
  }

  return {
    sale,
    banner,
    bagIcon,
    openClaims,
    ask,
    askOffer,
    view: (page: 'offer' | 'claims') => (
      <>
        <PageBar title={page === 'offer' ? 'Trading Post' : 'Claims'} onBack={env.goBack} />
        {page === 'offer' ? offerPage() : claimsPage()}
      </>
    ),
    key({ code, repeat }: KeyboardEvent): boolean {
      if (env.tab() === 'offer' && trade) return repeat && code.endsWith('Enter') ? true : offerKey(code);
      if (env.tab() !== 'claims' || !code.endsWith('Enter')) return false;
      if (!repeat) claim(0);
      return true;
    },
    /** True: the answer was for the trading posts. */
    onMsg(message: Message): boolean {
      const a = String(message.a);
      if (a === 'tpart') env.stickers.onMsg(message).then(redraw);
      else if (Object.hasOwn(answers, a)) answers[a](message);
      else return false;
      return true;
    },
    /** An answer is missing. */
    onLate(answer: string) {
      const isLook = answer === 'tpview' || answer === 'tpclaims';
      if (awaited !== (isLook ? 'state' : 'deed')) return;
      if (!isLook) say('No answer yet. Checking how things stand…', true);
      lookAgain();
    },
    /** `answer`: what was refused, if that is known. */
    onErr(answer?: string) {
      loading = false;
      // A look at an offer says nothing about the deed.
      if (answer === 'tpview' && awaited === 'deed') return;
      // Somebody was faster, or the price has changed.
      if (awaited === 'deed') lookAgain();
      else settle();
    },
  };
}
