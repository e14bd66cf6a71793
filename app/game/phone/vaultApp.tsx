/*
 * Keeps a player's balance and movements and lets them pay others from a phone screen. Balance,
 * list, last message and the wait for a payment live in `createVault`, outside the screen, so a
 * reply is handled even while another app is open. Opening the screen puts its own functions into
 * `draw` and `onPaid`, through which server messages reach it. A payment runs from `confirm`
 * through `pay` to the server and comes back in `onMsg`, which ends the wait before it clears the
 * form and shows the text.
 */
import { type ComponentChild, render } from 'preact';
import { rowsOf } from '../reading';
import { toNumber } from '../sim/math';
import { DigitInput } from '../ui/digitField';
import { ago, fmtWhole } from '../ui/format';
import { isInSeries } from '../ui/secondClick';
import type { Toast } from '../ui/toast';
import type { Message, Send } from '../wire';
import type { AppApi, AppInstance, PhoneApp, PhoneContext } from './appTypes';
import styles from './vaultApp.module.css';

/** How long the answer to a payment is waited for, ms. */
const PATIENCE = 15_000;
/** What became of a payment stays so long, whatever the player opens meanwhile, ms. */
const READING = 4000;
const NAME_MAX = 24;
const DIGITS = 9;
const NOTE_MAX = 40;
/**
 * Edits copy the form into a new object and leave this one empty, so it can be reused and forms
 * can be compared by identity.
 */
const NO_PAYMENT = { to: '', amount: '', note: '' };
const UNKNOWN = 'No answer from the server. Check your activity before you send again.';

/** One movement of the account, as the server tells it. */
interface VaultTx {
  kind: string;
  /** Dollars; below 0: they left. */
  amt: number;
  other: string;
  note: string;
  /** s since 1970 */
  ts: number;
}

export interface VaultEnv {
  send: Send;
  onNote: Toast;
}

export interface Vault {
  app: PhoneApp;
  /** A `bank` message. */
  onMsg(message: Message): void;
}

/** The player's account: its balance and movements, and money for other players. */
export function createVault({ send, onNote }: VaultEnv): Vault {
  // Starts at 0, so `refusal` turns down a payment until a first state has brought the balance.
  let bal = 0;
  let tx: readonly VaultTx[] = [];
  let draw = () => {};
  /** What the app says about the last payment; it outlives the screen. */
  let answer: { text: string; ok: boolean; until: number } | null = null;
  /**
   * What the next payment waits for, also while another app is open: the answer to the last one or, once that is
   * overdue, the account's state. Answers come in the order of their questions and name none: after the state the
   * missing one can no longer be taken for that of a newer payment.
   */
  let awaited: 'answer' | 'state' | null = null;
  // One timer for both waits, first the answer and then the state, so `answered` stops whichever
  // runs.
  let overdue: ReturnType<typeof setTimeout> | undefined;
  let area: HTMLElement | null = null;
  let onPaid = () => {};
  let phone: AppApi | undefined;

  const isSeen = () => area?.isConnected === true && phone?.isOpen === true;

  // Unseen, the text goes out as a toast and `answer` stays as it was. With `ms` at 0 a shown text
  // goes at the next change of view, unless a payment is awaited.
  function say(text: string, ok: boolean, ms = 0) {
    if (!isSeen()) {
      onNote(text);
      return;
    }
    answer = { text, ok, until: performance.now() + ms };
    draw();
  }

  function answered() {
    clearTimeout(overdue);
    awaited = null;
    if (isSeen()) draw();
  }

  /** Another view comes up. */
  function clear() {
    if (!awaited && answer && performance.now() >= answer.until) answer = null;
  }

  /** What keeps a payment from leaving; empty: nothing. */
  function refusal(to: string, amount: number): string {
    if (!to) return 'Enter a player name';
    // An empty field arrives as 0, because Number('') is 0.
    if (amount < 1) return 'Enter an amount';
    return amount > bal ? 'Not enough Vault balance' : '';
  }

  /** True: the payment has left. */
  function pay(to: string, amount: number, note: string): boolean {
    if (awaited || isInSeries()) return false;
    // The order matters: `send` runs only if `refusal` returned an empty text, so a refused
    // payment does not reach the server.
    const refused =
      refusal(to, amount) ||
      (send({ t: 'bank', a: 'send', to, amount, note }) ? '' : 'Not connected to the server');
    if (refused) {
      say(refused, false);
      return false;
    }
    // Set before `say`, whose redraw marks the button as waiting.
    awaited = 'answer';
    // Without any reply the wait turns to the state after 15 s and ends after 30 s; until then
    // `pay` returns false.
    overdue = setTimeout(() => {
      awaited = 'state';
      // Nor is the state waited for any longer.
      overdue = setTimeout(answered, PATIENCE);
      // The result can be ignored: if nothing was sent, the timer above still ends the wait.
      send({ t: 'bank', a: 'state' });
      say(UNKNOWN, false, READING);
    }, PATIENCE);
    say('Sending…', true);
    return true;
  }

  // A new call takes over the shared `area`, `phone`, `draw` and `onPaid` and starts with an empty
  // form, while balance, movements and wait carry on.
  function open(own: HTMLElement, context: PhoneContext, api: AppApi): AppInstance {
    area = own;
    phone = api;
    let view: 'home' | 'act' | 'send' = 'home';
    let cash = context.money;
    let form = NO_PAYMENT;
    /** The form whose answer is awaited. */
    let sent: typeof form | undefined;
    clear();

    function show(next: typeof view) {
      view = next;
      clear();
      draw();
      // Looks for the input when the timer fires; if the view has changed to one without inputs,
      // nothing happens.
      if (next === 'send' && api.isBig) setTimeout(() => own.querySelector('input')?.focus(), 30);
    }

    // Remembers the form object only if the payment left. A later edit makes a new object, by
    // which `onPaid` sees that it must not be cleared.
    function confirm() {
      if (pay(form.to.trim(), Number(form.amount), form.note.trim())) sent = form;
    }
    const field = (name: keyof typeof form, label: string) => ({
      class: styles.field,
      dir: 'auto' as const,
      placeholder: label,
      'aria-label': label,
      value: form[name],
      onKeyDown: ({ code, repeat }: KeyboardEvent) => !repeat && /^(Numpad)?Enter$/.test(code) && confirm(),
    });
    const textField = (name: keyof typeof form, label: string, maxLength: number) => (
      <input
        {...field(name, label)}
        maxLength={maxLength}
        onInput={({ currentTarget }) => {
          form = { ...form, [name]: currentTarget.value };
        }}
      />
    );
    const message = () => (
      <p class={styles.message} data-ok={answer?.ok} role="status">
        {answer?.text}
      </p>
    );
    const back = (
      <button type="button" class={styles.back} onClick={() => show('home')}>
        ‹ Vault
      </button>
    );
    // Without a count, slice(0, undefined) gives the whole list.
    const rows = (count?: number) =>
      tx.length > 0 ? (
        tx.slice(0, count).map((entry, i) => <Row key={i} tx={entry} />)
      ) : (
        <p class={styles.none}>No activity yet</p>
      );

    // Functions, so that `draw` builds just the current view from the values of that moment.
    const views = {
      home: () => (
        <>
          <h2>VAULT</h2>
          <div class={styles.card}>
            Vault balance
            <b>${fmtWhole(bal)}</b>
          </div>
          <div class={styles.line}>
            Cash on hand <b>${fmtWhole(cash)}</b>
          </div>
          <div class={styles.buttons}>
            <button type="button" onClick={() => show('send')}>
              Send
            </button>
            <button type="button" onClick={() => show('act')}>
              Activity
            </button>
          </div>
          <h3>Recent</h3>
          {rows(3)}
          {message()}
          {/* Below a long message there is no room for it. */}
          {!answer && (
            <footer>
              {api.isBig ? 'Deposit and withdraw cash at a Banker' : 'Tab: big phone to send money'}
            </footer>
          )}
        </>
      ),
      act: () => (
        <>
          {back}
          <h2>ACTIVITY</h2>
          <div class={styles.list}>{rows()}</div>
          {answer && message()}
        </>
      ),
      send: () => (
        <>
          {back}
          <h2>SEND MONEY</h2>
          <div class={styles.line}>
            Available <b>${fmtWhole(bal)}</b>
          </div>
          {textField('to', 'Player name', NAME_MAX)}
          <DigitInput
            {...field('amount', 'Amount ($)')}
            most={DIGITS}
            onInput={(amount) => {
              form = { ...form, amount };
            }}
          />
          {textField('note', 'Note (optional)', NOTE_MAX)}
          <button type="button" class={styles.main} data-waits={awaited !== null} onClick={confirm}>
            Send
          </button>
          {message()}
        </>
      ),
    };
    const hints = {
      home: 'Enter Activity · Tab Big · ⌫ Back',
      act: '↑↓ Scroll · ⌫ Back',
      send: '⌫ Back',
    };

    // Rendering into the same element again lets Preact update the existing inputs instead of
    // replacing them, so typing survives a server message.
    draw = () => {
      api.setHint(hints[view]);
      render(<div class={styles.vault}>{views[view]()}</div>, own);
    };
    // Draws nothing itself: `onMsg` calls `say` next, which redraws a visible screen.
    onPaid = () => {
      // The next payment may be written by now.
      if (form !== sent) return;
      form = NO_PAYMENT;
      if (view === 'send') view = 'home';
    };
    const scroll = (by: number) => own.querySelector(`.${styles.list}`)?.scrollBy(0, by);
    draw();
    send({ t: 'bank', a: 'state' });

    return {
      update({ money }) {
        if (money === cash) return;
        cash = money;
        draw();
      },
      // On the home view keys other than Enter return false. The other views return true whatever
      // the key, and a held Backspace is taken without acting again.
      key({ code, repeat }) {
        if (view === 'home') {
          if (code !== 'Enter' && code !== 'NumpadEnter') return false;
          if (!repeat) show('act');
        } else if (code === 'Backspace') {
          if (!repeat) show('home');
        } else if (code === 'ArrowDown') scroll(40);
        else if (code === 'ArrowUp') scroll(-40);
        return true;
      },
      wheel: scroll,
    };
  }

  return {
    app: {
      id: 'vault',
      name: 'Vault',
      icon: (
        <svg viewBox="0 0 24 24" aria-hidden="true">
          <path d="M12 3l8 3v6c0 5-4 8-8 9-4-1-8-4-8-9V6zM8.5 9l3.5 7 3.5-7" />
        </svg>
      ),
      color: 'linear-gradient(135deg, #38bdf8, #1d4ed8)',
      render: open,
    },
    onMsg({ a, msg, ...state }) {
      const text = String(msg ?? '');
      if (a === 'state') {
        const rows = rowsOf(state.tx, readTx);
        // A newer one may have overtaken it.
        if (!rows[0] || !tx[0] || rows[0].ts >= tx[0].ts) {
          // The first row is taken as the newest. With 200 as the time held and 150 arriving,
          // balance and list both stay, yet the wait below still ends.
          bal = Math.max(0, toNumber(state.bal));
          tx = rows;
        }
        if (awaited === 'state') answered();
        else if (isSeen()) draw();
      } else if (a === 'note') onNote(text);
      else if (a === 'ok' || a === 'err') {
        // The wait has to end first: `say` then redraws with a free button, and the text can
        // expire after its 4 s.
        answered();
        if (a === 'ok') onPaid();
        say(text, a === 'ok', READING);
      }
    },
  };
}

function readTx({ kind, amt, other, note, ts }: Record<string, unknown>): VaultTx {
  const text = (value: unknown) => (typeof value === 'string' ? value : '');
  return { kind: text(kind), amt: toNumber(amt), other: text(other), note: text(note), ts: toNumber(ts) };
}

/**
 * Kinds not listed here are shown by their raw name in `Row`.
 */
const TITLES = new Map<string, (other: ComponentChild) => ComponentChild>([
  ['sent', (other) => <>To {other}</>],
  ['received', (other) => <>From {other}</>],
  ['deposit', () => 'Cash deposited'],
  ['withdraw', () => 'Cash withdrawn'],
  ['refund', () => 'Cash overflow'],
  ['trade_buy', (other) => <>Bought from {other}</>],
  ['trade_sell', (other) => <>Sold to {other}</>],
]);

/**
 * Zero counts as incoming. An amount of -250 gets its minus from `sign` and its digits from the
 * absolute value, so the minus is not written twice.
 */
function Row({ tx: { kind, amt, other, note, ts } }: { tx: VaultTx }) {
  const sign = amt >= 0 ? '+' : '−';
  return (
    <div class={styles.tx} data-in={amt >= 0}>
      <i>{sign}</i>
      <b>{TITLES.get(kind)?.(<bdi>{other}</bdi>) ?? kind}</b>
      <small>
        {note && (
          <>
            <bdi>{note}</bdi> ·{' '}
          </>
        )}
        {ago(ts)}
      </small>
      <em>
        {sign}${fmtWhole(Math.abs(amt))}
      </em>
    </div>
  );
}
