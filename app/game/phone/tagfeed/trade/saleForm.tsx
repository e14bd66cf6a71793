import { TextField, Toggle } from '../pieces';
import {
  details,
  type Fees,
  MAX_LINES,
  NO_SALE,
  payloadOf,
  type SaleForm,
  type SaleItem,
  saleHint,
  type TradeMode,
} from './offers';
import { Thumb } from './thumb';
import styles from './trade.module.css';

export interface SaleFormEnv {
  getItems(): readonly SaleItem[];
  pictureOf(item: SaleItem): string | null;
  fees(): Fees;
  say(text: string, bad?: boolean): void;
  redraw(): void;
}

export type SaleFormUi = ReturnType<typeof createSaleForm>;

/** What is to be sold with a new post, and for how much. */
export function createSaleForm(env: SaleFormEnv) {
  let form: SaleForm = NO_SALE;

  function setForm(change: Partial<SaleForm>) {
    form = { ...form, ...change };
    env.redraw();
  }

  function toggle({ id, qty }: SaleItem) {
    const chosen = new Map(form.chosen);
    if (!chosen.delete(id)) {
      if (chosen.size >= MAX_LINES) return env.say(`Up to ${MAX_LINES} items per offer`, true);
      chosen.set(id, { qty, price: '' });
    }
    setForm({ chosen });
  }

  function setLine(id: SaleItem['id'], change: { qty?: number; price?: string }) {
    setForm({ chosen: new Map(form.chosen).set(id, { ...form.chosen.get(id)!, ...change }) });
  }

  function view() {
    const items = env.getItems();
    const { on, mode, price, chosen } = form;
    const choice = (value: TradeMode, text: string) => (
      <button type="button" aria-pressed={mode === value} onClick={() => setForm({ mode: value })}>
        {text}
      </button>
    );
    return (
      <section class={styles.sale}>
        <Toggle on={on} onToggle={() => setForm({ on: !on })}>
          Sell items with this post
        </Toggle>
        {on && items.length === 0 && (
          <p class={styles.hint}>
            Your backpack has nothing to sell. Items you wear must be taken off first.
          </p>
        )}
        {on && items.length > 0 && (
          <>
            <div class={styles.modes}>
              {choice('pack', 'One pack')}
              {choice('single', 'Each item')}
            </div>
            {mode === 'pack' && (
              <TextField
                placeholder="Pack price ($)"
                digits={9}
                value={price}
                onInput={(text) => setForm({ price: text })}
              />
            )}
            <h3>
              Items to sell ({chosen.size}/{MAX_LINES})
            </h3>
            <div class={styles.items}>
              {items.map((item) => {
                const line = chosen.get(item.id);
                return (
                  <div key={item.id} class={styles.line} data-chosen={line !== undefined}>
                    <button
                      type="button"
                      class={styles.pick}
                      aria-pressed={line !== undefined}
                      onClick={() => toggle(item)}
                    >
                      <Thumb {...item} src={env.pictureOf(item)} />
                      <span>
                        <b>{item.name}</b>
                        <small>You have {details(item)}</small>
                      </span>
                    </button>
                    {line && item.qty > 1 && (
                      <TextField
                        title="Amount"
                        placeholder="Amount"
                        digits={4}
                        value={line.qty > 0 ? String(line.qty) : ''}
                        onInput={(text) => setLine(item.id, { qty: Number(text) })}
                      />
                    )}
                    {line && mode === 'single' && (
                      <TextField
                        placeholder="$ price"
                        digits={9}
                        value={line.price}
                        onInput={(text) => setLine(item.id, { price: text })}
                      />
                    )}
                  </div>
                );
              })}
            </div>
            <p class={styles.hint}>{saleHint(form, env.fees())}</p>
          </>
        )}
      </section>
    );
  }

  return {
    view,
    payload() {
      const items = env.getItems();
      const payload = payloadOf(form, items);
      // What has gone is told once.
      form = {
        ...form,
        chosen: new Map([...form.chosen].filter(([id]) => items.some((item) => item.id === id))),
      };
      return payload;
    },
    reset() {
      form = NO_SALE;
    },
  };
}
