import type { Stack } from '../../items/backpackGrid';
import { readStacks } from '../../items/inventoryModel';
import { toNumber } from '../../sim/math';
import { Button } from '../../ui/controls';
import { createCountedMoney } from '../../ui/countedMoney';
import { hearKeys } from '../../ui/keyOrder';
import { isTyping, letGo } from '../../ui/keys';
import { createNotice } from '../../ui/notice';
import { Stage } from '../../ui/stage';
import { mountView } from '../../ui/view';
import { createWish } from '../../ui/wish';
import type { Message } from '../../wire';
import { readGoods } from '../goods';
import type { ItemWindow, PictureOf, StationLink, StationWindow } from '../station';
import { CashOut, Paper, type PaperState, totalOf } from './paper';
import { Rail } from './rail';
import { createReceipt, FULL_TEXT, type ReceiptRow } from './receipt';
import { categoriesOf, type Offer, sellListOf, shownOf } from './sellList';
import { Tiles } from './tiles';
import { dollars, type Looked } from './tradeState';
import styles from './tradeStation.module.css';

/** How long notices stay, ms. */
const GOOD_TIME = 4200;
const BAD_TIME = 5200;
/** A paid receipt is torn off, then a fresh one comes out, ms. */
const TEAR_TIME = 520;
const FRESH_TIME = 440;

const READY = 'Ready. Pick what you want to trade in.';
const CHECK = 'Check the receipt, then cash out.';

const FIRST_LOOK: Looked = { cat: null, search: '', order: 'worth' };

/** The machine that buys what players no longer need. The server prices and counts again. */
export function createTradeStation(link: StationLink, pictureOf: PictureOf): StationWindow & ItemWindow {
  const view = mountView('zqtrade');
  const notice = createNotice(draw);
  const wish = createWish((text) => say(text, false));
  const receipt = createReceipt();
  const purse = createCountedMoney({
    text: dollars,
    ms: (difference) => Math.min(900, 250 + 2 * difference),
    flash: (rise) => (rise ? [{ filter: 'brightness(2)' }, {}] : []),
    flashMs: 700,
  });

  let station = '';
  let goods = readGoods([]);
  let stacks: readonly Stack[] = [];
  let cash = 0;
  let looked = FIRST_LOOK;
  let keepRare = true;
  let hideInUse = true;
  let number = 0;
  /** The line that was changed on a tile last; it slides in. */
  let newest: ReceiptRow['id'] | null = null;
  /** What was handed in last. It stays on the paper until that is torn off, and is never handed in again. */
  let handedIn: readonly ReceiptRow[] = [];
  let paper: PaperState = 'rest';
  let timer: ReturnType<typeof setTimeout> | undefined;

  const say = (text: string, ok: boolean) => notice.say(text, ok, ok ? GOOD_TIME : BAD_TIME);
  const isTearing = () => paper !== 'rest';
  const rows = () => (paper === 'torn' ? handedIn : receipt.rows(goods));

  function look(next: Partial<Looked>) {
    looked = { ...looked, ...next };
    draw();
    if ('cat' in next) view.root.querySelector('[data-scroll]')?.scrollTo(0, 0);
  }

  /** Every change of the receipt by the player; none while the paper moves. */
  function change(run: () => void) {
    if (isTearing()) return;
    newest = null;
    run();
    draw();
  }

  function set(stack: Stack, qty: number) {
    if (receipt.set(stack, qty)) newest = stack.id;
    else say(FULL_TEXT, false);
  }

  function take({ stack }: Offer, by?: number) {
    const qty = receipt.qtyOf(stack.id);
    change(() => set(stack, by === undefined ? (qty === stack.qty ? 0 : stack.qty) : qty + by));
  }

  function load(offers: readonly Offer[], label: string) {
    change(() => {
      const { text, ok } = receipt.load(offers, label, keepRare);
      say(text, ok);
    });
  }

  function cashOut() {
    if (isTearing() || !wish.isFree) return;
    const sold = rows();
    if (sold.length === 0) return say('The receipt is empty. Pick items first.', false);
    const lines = sold.map(({ id, qty }) => ({ item: Number(id), qty }));
    wish.make(() => link.send('sellbatch', { lines }));
    if (!wish.underWay) return;
    handedIn = sold;
    tearOff();
    notice.clear();
  }

  /** Whatever the server answers: it may have taken a part, and what is left is the player's to choose again. */
  function tearOff() {
    receipt.clear();
    paper = 'torn';
    timer = setTimeout(() => {
      number++;
      paper = 'fresh';
      draw();
      timer = setTimeout(() => {
        paper = 'rest';
        draw();
      }, FRESH_TIME);
    }, TEAR_TIME);
  }

  function answered() {
    wish.answered();
    draw();
  }

  function draw() {
    if (view.shown) drawWindow();
  }

  function drawWindow() {
    const list = sellListOf(stacks, goods, hideInUse);
    const categories = categoriesOf(list.offers, keepRare);
    if (!categories.some(({ cat }) => cat === looked.cat)) looked = { ...looked, cat: null };
    const shown = shownOf(list.offers, looked);
    const lines = rows();
    const isPaying = wish.underWay;
    const idle = isPaying ? `Paying out ${dollars(totalOf(handedIn))}…` : lines.length > 0 ? CHECK : READY;
    purse.show(cash);
    view.root.toggleAttribute('data-busy', isTearing());
    view.draw(
      <Stage>
        <header class={styles.header}>
          <div>
            <h1>{station}</h1>
            Trade in what you don't need. Cash is paid out on the spot.
          </div>
          <div class={styles.wallet}>
            Your cash
            <b ref={purse.element} />
          </div>
          <Button onClick={close}>Close</Button>
        </header>
        <Rail
          {...{ looked, categories, list, keepRare, hideInUse, look }}
          onLoad={(cat) =>
            load(
              list.offers.filter(({ type }) => cat === null || type.cat === cat),
              cat ?? 'Everything',
            )
          }
          onKeepRare={(on) => {
            keepRare = on;
            letGo();
            draw();
          }}
          onHideInUse={(on) => {
            hideInUse = on;
            letGo();
            draw();
          }}
        />
        <Tiles
          {...{ looked, shown, list, keepRare, receipt, look }}
          pictureOf={pictureOf}
          onLoadShown={() => load(shown, looked.cat ?? 'Everything shown')}
          onTake={take}
        />
        <div class={styles.counter}>
          <div class={styles.display} data-bad={(notice.text && !notice.ok) || undefined} role="status">
            {notice.text || idle}
          </div>
          <Paper
            {...{ station, number, newest }}
            rows={lines}
            state={paper}
            onChange={(id, by) => {
              const stack = stacks.find((other) => other.id === id);
              // No line slides away from under the next press.
              if (stack) change(() => receipt.set(stack, by === undefined ? 0 : receipt.qtyOf(id) + by));
            }}
          />
          <CashOut
            rows={lines}
            isTearing={isTearing()}
            isPaying={isPaying}
            onCashOut={cashOut}
            onClear={() => change(receipt.clear)}
          />
        </div>
      </Stage>,
    );
  }

  function close() {
    if (!view.shown) return;
    clearTimeout(timer);
    purse.forget();
    view.hide();
    link.closed(wish.underWay);
    wish.answered();
  }

  hearKeys('window', (event) => {
    if (event.type !== 'keydown' || !view.shown || isTyping(event)) return false;
    const isEnter = event.code === 'Enter' || event.code === 'NumpadEnter';
    if (!isEnter && event.code !== 'Space') return false;
    const pressed =
      event.target instanceof Element && event.target.closest<HTMLElement>('[data-press], label');
    if (!pressed && !isEnter) return false;
    event.preventDefault();
    if (event.repeat) return true;
    const { activeElement } = document;
    if (pressed) pressed.click();
    else cashOut();
    if (activeElement instanceof HTMLElement) activeElement.focus();
    return true;
  });

  return {
    get isOpen() {
      return view.shown;
    },
    open({ name }) {
      station = String(name || 'Trading Station');
      clearTimeout(timer);
      receipt.clear();
      paper = 'rest';
      number = 1000 + Math.floor(Math.random() * 8000);
      looked = FIRST_LOOK;
      hideInUse = true;
      purse.forget();
      view.show();
      notice.clear();
      view.root.querySelector('[data-scroll]')?.scrollTo(0, 0);
    },
    close,
    notice: (text, ok = false) => say(text, ok),
    answers: { ok: answered, err: answered },
    setTypes(list) {
      goods = readGoods(list);
      draw();
    },
    setInventory(message: Message) {
      stacks = readStacks(message.items);
      receipt.follow(stacks);
      if (message.money !== undefined) cash = Math.floor(toNumber(message.money));
      draw();
      view.prepare(drawWindow);
    },
    setMoney(money) {
      cash = Math.floor(toNumber(money));
      draw();
    },
    refresh: draw,
  };
}
