import { toNumber } from '../sim/math';
import { Button, NoticeLine } from '../ui/controls';
import { DigitField } from '../ui/digitField';
import { fmtWhole } from '../ui/format';
import { createNotice } from '../ui/notice';
import { mountView } from '../ui/view';
import { WindowFrame } from '../ui/windowFrame';
import { createWish } from '../ui/wish';
import type { Message } from '../wire';
import styles from './banker.module.css';
import type { StationLink, StationWindow } from './station';

/** How long a notice stays, ms. */
const NOTICE_TIME = 6000;

/** The banker: moves money between the pocket and the account. The server counts, the window shows. */
export function createBankerUi(link: StationLink): StationWindow {
  const view = mountView('zqbank');
  const notice = createNotice(draw);
  const wish = createWish((text) => say(text, false));
  /** Dollars, as the last dialog told them. */
  let cash = 0;
  let bank = 0;
  let amount: number | null = null;

  const say = (text: string, ok = true) => notice.say(text, ok, NOTICE_TIME);

  function move(a: 'bk_dep' | 'bk_wd') {
    if (!wish.isFree) return;
    // What the line says of the last amount must not be read of this one.
    notice.clear();
    const [there, lacking] =
      a === 'bk_dep' ? [cash, 'You do not have that much cash'] : [bank, 'Not enough Vault balance'];
    if (!amount) say('Enter an amount', false);
    else if (amount > there) say(lacking, false);
    else wish.make(() => link.send(a, { amount }));
    draw();
  }

  function refused() {
    wish.answered();
    draw();
  }

  function fill(dollars: number) {
    amount = Math.floor(dollars);
    draw();
    focusAmount();
  }

  const focusAmount = () => view.root.querySelector('input')?.focus();

  function draw() {
    if (!view.shown) return;
    view.root.toggleAttribute('data-busy', wish.underWay);
    view.draw(
      <WindowFrame
        title={
          <>
            Vault <span class={styles.brand}>Bank</span>
          </>
        }
        closeText="Close (Esc)"
        width={560}
        onClose={close}
      >
        <div class={styles.body}>
          <p>Move cash between your inventory and your Vault account.</p>
          <NoticeLine notice={notice} />
          <dl class={styles.figures}>
            <div>
              <dt>Cash on hand</dt>
              <dd class={styles.cash}>${fmtWhole(cash)}</dd>
            </div>
            <div>
              <dt>Vault balance</dt>
              <dd class={styles.balance}>${fmtWhole(bank)}</dd>
            </div>
          </dl>
          <DigitField
            class={styles.amount}
            placeholder="Amount ($)"
            aria-label="Amount ($)"
            value={amount}
            onInput={(value) => {
              amount = value;
              draw();
            }}
            onKeyDown={(event) => {
              if (event.key !== 'Enter') return;
              event.preventDefault();
              if (!event.repeat) move(event.shiftKey ? 'bk_wd' : 'bk_dep');
            }}
          />
          <div class={styles.chips}>
            <Button onClick={() => fill(100)}>$100</Button>
            <Button onClick={() => fill(1000)}>$1,000</Button>
            <Button onClick={() => fill(cash)}>All cash</Button>
            <Button onClick={() => fill(bank)}>All Vault</Button>
          </div>
          <div class={styles.moves}>
            <Button class={styles.deposit} disabled={cash < 1} onClick={() => move('bk_dep')}>
              Deposit
            </Button>
            <Button class={styles.withdraw} disabled={bank < 1} onClick={() => move('bk_wd')}>
              Withdraw
            </Button>
          </div>
          <p class={styles.hint}>
            Cash can be lost when you die or get arrested. Your Vault is safe. Use the Vault app on your phone
            to send money.
          </p>
        </div>
      </WindowFrame>,
    );
  }

  function close() {
    if (!view.shown) return;
    amount = null;
    view.hide();
    link.closed(wish.underWay);
    wish.answered();
  }

  return {
    get isOpen() {
      return view.shown;
    },
    open() {
      view.show();
      draw();
      focusAmount();
    },
    close,
    onDialog(dialog: Message) {
      const before = bank;
      cash = Math.max(0, toNumber(dialog.cash ?? cash));
      bank = Math.max(0, toNumber(dialog.bank ?? bank));
      // Until money has moved, this answers an earlier question, and the same sum would be sent again.
      if (bank !== before) wish.answered();
      draw();
    },
    notice: (text, ok = false) => say(text, ok),
    answers: { err: refused },
  };
}
