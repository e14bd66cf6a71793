import { readStacks } from '../../items/inventoryModel';
import { isRecord } from '../../reading';
import { toNumber } from '../../sim/math';
import { Button, Field } from '../../ui/controls';
import { createCountedMoney } from '../../ui/countedMoney';
import { hearKeys } from '../../ui/keyOrder';
import { isTyping } from '../../ui/keys';
import { play } from '../../ui/motion';
import { createNotice } from '../../ui/notice';
import { type KeyHint, KeyHints, placeAt, Stage, StageHeader, StageNotice } from '../../ui/stage';
import { mountView } from '../../ui/view';
import { createWish } from '../../ui/wish';
import type { Message } from '../../wire';
import type { ItemWindow, PictureOf, StationLink, StationWindow } from '../station';
import { CategoryBar, Sidebar } from './browse';
import { cartRows, createCart, sumsOf } from './cart';
import { CartPanel } from './cartPanel';
import { EVERYTHING, readCatalogue, stillWanted, type Wanted, type Ware } from './catalogue';
import { createLongPress } from './longPress';
import { MAX_LINES, readDiscounts, USUAL_DISCOUNTS } from './prices';
import { ProductPage } from './productPage';
import { Shelf } from './shelf';
import styles from './shop.module.css';
import { price, type ShopActions, type ShopState } from './shopState';

/** Least time between two purchases, ms: a double click is one. */
const LOCK = 700;
/** How long notices stay, ms. */
const GOOD_TIME = 2600;
const BAD_TIME = 3400;

const SLOGANS = [
  'We ♥ graffiti art',
  'This is for the writers',
  'Supporting writers since day one',
  'Instant pickup',
];

const HINTS: readonly KeyHint[] = [
  [['Click'], 'Open product'],
  [['+ Add'], '1 to cart'],
  [['Shift', '+', 'Click'], 'Add 10'],
  [['Right-click'], 'Remove 1'],
  [['Enter'], 'Confirm'],
  [['Esc'], 'Close'],
];

/** Where players buy. The server decides on prices, money and room; the window collects what is wanted. */
export function createShop(link: StationLink, pictureOf: PictureOf): StationWindow & ItemWindow {
  const view = mountView('zqshop');
  const notice = createNotice(draw);
  const wish = createWish((text) => say(text, false));
  const cart = createCart();
  const purse = createCountedMoney({
    text: price,
    ms: () => 500,
    flash: (rise) => [
      { background: `color-mix(in srgb, var(${rise ? '--good' : '--error'}) 60%, #000)` },
      {},
    ],
    flashMs: 600,
  });
  const longPress = createLongPress((target) => {
    const ware = catalogue.wareOf(target.closest<HTMLElement>('article')?.dataset.ware ?? '');
    if (ware) act.change(ware, -1);
  });

  let trader = '';
  let catalogue = readCatalogue([]);
  let discounts = USUAL_DISCOUNTS;
  let owned: ReadonlyMap<string, number> = new Map();
  let load: { cur: number; max: number } | undefined;
  let cash = 0;
  let wanted = EVERYTHING;
  /** Item code of the open product page. */
  let page: string | null = null;
  let shelfTop = 0;
  let lock: ReturnType<typeof setTimeout> | undefined;

  const say = (text: string, ok: boolean) => notice.say(text, ok, ok ? GOOD_TIME : BAD_TIME);
  const scroller = () => view.root.querySelector('[data-scroll]');
  const isBusy = () => wish.underWay || lock !== undefined;
  const rows = () => cartRows(cart.pieces, catalogue, discounts);

  const act: ShopActions = {
    look(next) {
      wanted = { ...wanted, ...next };
      page = null;
      shelfTop = 0;
      draw();
      scroller()?.scrollTo(0, 0);
    },
    open({ code }) {
      if (page === null) shelfTop = scroller()?.scrollTop ?? 0;
      const isTurned = page !== null;
      page = code;
      draw();
      if (isTurned) scroller()?.scrollTo({ top: 0, behavior: 'smooth' });
    },
    back() {
      page = null;
      draw();
      scroller()?.scrollTo(0, shelfTop);
    },
    change(ware, by) {
      const result = cart.change(ware.code, by);
      if (result === 'full') say(`At most ${MAX_LINES} different items per transaction`, false);
      if (result === 'changed') draw();
      if (by > 0 && result !== 'full') play(cardOf(ware), result === 'changed' ? POP : SHAKE, 300);
    },
  };

  const cardOf = ({ code }: Ware) => view.root.querySelector(`article[data-ware="${CSS.escape(code)}"]`);

  /** What was sent is out of the cart for good: the server may have sold a part of it, or answer much later. */
  function buy() {
    const lines = rows().map(({ ware: { code }, qty }) => ({ code, qty }));
    if (isBusy() || lines.length === 0 || sumsOf(rows()).total > cash) return;
    wish.make(() => link.send('buybatch', { lines }));
    if (!wish.underWay) return;
    notice.clear();
    cart.clear();
    lock = setTimeout(() => {
      lock = undefined;
      draw();
    }, LOCK);
    draw();
  }

  function answered() {
    wish.answered();
    draw();
  }

  function draw() {
    if (view.shown) drawWindow();
  }

  function drawWindow() {
    const ware = catalogue.wareOf(page ?? '');
    if (!ware) page = null;
    const state: ShopState = {
      ...{ catalogue, wanted, discounts, owned, cash },
      pieces: cart.pieces,
      pictureOf,
    };
    const lines = rows();
    purse.show(cash);
    view.draw(
      <Stage>
        <div class={styles.slogans}>
          {SLOGANS.map((text) => (
            <span key={text}>{text}</span>
          ))}
        </div>
        <StageHeader title="Shop" place={placeAt(24, 34, 1452, 88)}>
          <Field
            class={styles.search}
            placeholder="Search the shop…"
            aria-label="Search the shop"
            maxLength={24}
            value={wanted.search}
            onInput={({ currentTarget }) => search(currentTarget.value)}
            onKeyDown={(event) => {
              if (event.key === 'Enter') event.currentTarget.blur();
            }}
          />
          <div class={styles.trader}>
            <b>{trader}</b>
            <span>Cans · Caps · Gear</span>
          </div>
          <span class={styles.cash} ref={purse.element} />
          <Button onClick={close}>Close</Button>
        </StageHeader>
        <CategoryBar state={state} act={act} />
        <Sidebar state={state} act={act} />
        {ware ? (
          <ProductPage ware={ware} state={state} act={act} />
        ) : (
          <Shelf state={state} act={act} longPress={longPress} />
        )}
        <CartPanel
          rows={lines}
          sums={sumsOf(lines)}
          cash={cash}
          load={load}
          busy={isBusy()}
          pictureOf={pictureOf}
          change={act.change}
          onRemove={(code) => {
            cart.remove(code);
            draw();
          }}
          onClear={() => {
            cart.clear();
            draw();
          }}
          onBuy={buy}
        />
        <KeyHints hints={HINTS} />
        <StageNotice notice={notice} />
      </Stage>,
    );
  }

  /** An emptied field leaves a product page open. */
  function search(text: string) {
    const next: Partial<Wanted> = { search: text };
    if (text || page === null) return act.look(next);
    wanted = { ...wanted, ...next };
    shelfTop = 0;
  }

  function close() {
    if (!view.shown) return;
    longPress.cancel();
    purse.forget();
    view.hide();
    link.closed(wish.underWay);
    wish.answered();
  }

  hearKeys('window', (event) => {
    if (event.type !== 'keydown' || !view.shown || isTyping(event)) return false;
    if (event.code !== 'Enter' && event.code !== 'NumpadEnter') return false;
    // A button that has the focus is not pressed by it.
    event.preventDefault();
    if (!event.repeat) buy();
    return true;
  });

  return {
    get isOpen() {
      return view.shown;
    },
    open({ name }) {
      trader = String(name || 'Trader');
      cart.clear();
      wanted = EVERYTHING;
      page = null;
      clearTimeout(lock);
      lock = undefined;
      purse.forget();
      view.show();
      notice.clear();
      scroller()?.scrollTo(0, 0);
    },
    close,
    notice: (text, ok = false) => say(text, ok),
    answers: { ok: answered, err: answered },
    setTypes(list) {
      catalogue = readCatalogue(list);
      wanted = stillWanted(wanted, catalogue);
      draw();
    },
    setDiscounts(list) {
      discounts = readDiscounts(list);
      draw();
    },
    setInventory(message: Message) {
      const counts = new Map<string, number>();
      for (const { key, qty } of readStacks(message.items)) counts.set(key, (counts.get(key) ?? 0) + qty);
      owned = counts;
      if (isRecord(message.weight)) {
        load = { cur: toNumber(message.weight.cur), max: toNumber(message.weight.max) };
      }
      if (message.money !== undefined) cash = Math.floor(toNumber(message.money));
      draw();
      view.prepare(drawWindow);
    },
    setMoney(dollars) {
      cash = Math.floor(toNumber(dollars));
      draw();
    },
    refresh: draw,
  };
}

const POP: Keyframe[] = [{ scale: 1 }, { scale: 1.03 }, { scale: 1 }];
const SHAKE: Keyframe[] = [0, -6, 5, -3, 0].map((x) => ({ translate: `${x}px` }));
