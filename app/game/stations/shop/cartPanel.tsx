import { Button, EmptyNote, Panel } from '../../ui/controls';
import { rarityClass } from '../../ui/itemTile';
import { LongGrid } from '../../ui/longGrid';
import { Rebate } from './badges';
import type { CartRow, CartSums } from './cart';
import styles from './cartPanel.module.css';
import { price, type ShopActions, type ShopState } from './shopState';
import { WarePicture } from './warePicture';

interface CartPanelProps extends Pick<ShopState, 'cash' | 'pictureOf'> {
  rows: readonly CartRow[];
  sums: CartSums;
  /** What the player carries, kg; missing: not known yet. */
  load: { cur: number; max: number } | undefined;
  /** A purchase was just sent. */
  busy: boolean;
  change: ShopActions['change'];
  onRemove(code: string): void;
  onClear(): void;
  onBuy(): void;
}

export function CartPanel(props: CartPanelProps) {
  const { rows, sums, onClear } = props;
  const count = sums.pieces === 1 ? '1 item' : `${sums.pieces} items`;
  return (
    <Panel class={styles.cart} title="Cart" aside={rows.length > 0 ? count : ''}>
      <div class={styles.lines}>
        {rows.length > 0 ? (
          <LongGrid items={rows} columns={1} height={78} gap={0}>
            {(row) => <Line key={row.ware.code} {...props} row={row} />}
          </LongGrid>
        ) : (
          <EmptyNote title="Your cart is empty">Add something from the shelves</EmptyNote>
        )}
      </div>
      <Sums {...props} />
      <BuyButton {...props} />
      <Button kind="link" class={styles.clear} disabled={rows.length === 0} onClick={onClear}>
        Clear cart
      </Button>
    </Panel>
  );
}

function Line({ row, pictureOf, change, onRemove }: CartPanelProps & { row: CartRow }) {
  const { ware, qty, full, percent } = row;
  return (
    <div class={`${styles.line} ${rarityClass(ware.rarity)}`}>
      <div class={styles.picture}>
        <WarePicture ware={ware} pictureOf={pictureOf} />
      </div>
      <b title={ware.name}>{ware.name}</b>
      <span class={styles.price}>
        {percent > 0 && <s>{price(full)}</s>}
        <span>
          {price(row.price)} <Rebate percent={percent} />
        </span>
      </span>
      <div class={styles.steps}>
        <button type="button" aria-label="One less" onClick={() => change(ware, -1)}>
          −
        </button>
        <b>{qty}</b>
        <button type="button" aria-label="One more" onClick={() => change(ware, 1)}>
          +
        </button>
        <button type="button" onClick={() => change(ware, 10)}>
          +10
        </button>
        <button type="button" class={styles.remove} onClick={() => onRemove(ware.code)}>
          Remove
        </button>
      </div>
    </div>
  );
}

function Sums({ sums, cash, load }: CartPanelProps) {
  const after = cash - sums.total;
  const carried = load && load.cur + sums.weight;
  return (
    <dl class={styles.sums}>
      <dt>Total</dt>
      <dd class={styles.total}>{price(sums.total)}</dd>
      {sums.saved > 0 && (
        <>
          <dt>You save</dt>
          <dd class={styles.saved}>− {price(sums.saved)}</dd>
        </>
      )}
      <dt>Cash</dt>
      <dd>{price(cash)}</dd>
      {load && carried !== undefined && (
        <>
          <dt>Weight</dt>
          <dd data-over={carried > load.max || undefined}>
            {carried.toFixed(1)} / {load.max.toFixed(1)} kg
          </dd>
        </>
      )}
      <dt>After</dt>
      <dd data-over={after < 0 || undefined}>{after < 0 ? `-${price(-after)}` : price(after)}</dd>
    </dl>
  );
}

function BuyButton({ rows, sums: { total }, cash, busy, onBuy }: CartPanelProps) {
  const lacking = total - cash;
  const isPayable = rows.length > 0 && lacking <= 0;
  const text = isPayable ? `Buy · ${price(total)}` : `Missing ${price(lacking)}`;
  return (
    <Button
      kind={isPayable ? 'main' : undefined}
      class={styles.buy}
      data-busy={busy || undefined}
      disabled={!isPayable || busy}
      onClick={onBuy}
    >
      {rows.length > 0 ? text : 'Cart is empty'}
    </Button>
  );
}
