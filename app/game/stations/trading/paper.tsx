import { Button } from '../../ui/controls';
import { fmtKg } from '../../ui/format';
import { LongGrid } from '../../ui/longGrid';
import styles from './paper.module.css';
import type { ReceiptRow } from './receipt';
import { dollars } from './tradeState';

/** What the paper does: it hangs there, is torn off, or comes fresh out of the slot. */
export type PaperState = 'rest' | 'torn' | 'fresh';

interface PaperProps {
  station: string;
  number: number;
  rows: readonly ReceiptRow[];
  state: PaperState;
  /** The last line that was set by a single click. */
  newest: ReceiptRow['id'] | null;
  /** Pieces more or less; none given: the line is removed. */
  onChange(id: ReceiptRow['id'], by?: number): void;
}

export function Paper({ station, number, rows, state, newest, onChange }: PaperProps) {
  const sum = (part: (row: ReceiptRow) => number) => rows.reduce((before, row) => before + part(row), 0);
  return (
    <div class={styles.slot}>
      <section class={styles.paper} data-state={state}>
        <header>
          <b>TRADE-IN</b>
          {station} · No. {number}
        </header>
        <div class={styles.lines}>
          {rows.length > 0 ? (
            <LongGrid items={rows} columns={1} height={56} gap={0}>
              {(row) => <Line key={row.id} row={row} isNew={row.id === newest} onChange={onChange} />}
            </LongGrid>
          ) : (
            <div class={styles.empty}>
              <b>The receipt is empty.</b>
              Click an item to put its whole stack here, or use a category's price tag on the left.
            </div>
          )}
        </div>
        <dl>
          {rows.length > 0 && (
            <>
              <dt>Items</dt>
              <dd>{sum(({ qty }) => qty)}</dd>
              <dt>Frees up</dt>
              <dd>{fmtKg(sum(({ weight }) => weight))}</dd>
            </>
          )}
          <dt class={styles.total}>TOTAL</dt>
          <dd class={styles.total}>{dollars(totalOf(rows))}</dd>
        </dl>
      </section>
    </div>
  );
}

export const totalOf = (rows: readonly ReceiptRow[]): number =>
  rows.reduce((sum, { total }) => sum + total, 0);

interface LineProps extends Pick<PaperProps, 'onChange'> {
  row: ReceiptRow;
  isNew: boolean;
}

function Line({ row: { id, type, unit, qty, total }, isNew, onChange }: LineProps) {
  const pieces = (event: MouseEvent) => (event.shiftKey ? 10 : 1);
  return (
    <div class={styles.line} data-new={isNew || undefined}>
      <b title={type.name}>{type.name}</b>
      <b>{dollars(total)}</b>
      <span>{dollars(unit)} each</span>
      <div>
        <button type="button" aria-label="One less" onClick={(event) => onChange(id, -pieces(event))}>
          −
        </button>
        <i>{qty}</i>
        <button type="button" aria-label="One more" onClick={(event) => onChange(id, pieces(event))}>
          +
        </button>
        <button type="button" aria-label="Remove" onClick={() => onChange(id)}>
          ×
        </button>
      </div>
    </div>
  );
}

interface CashOutProps {
  rows: readonly ReceiptRow[];
  isTearing: boolean;
  /** The server has not answered yet. */
  isPaying: boolean;
  onCashOut(): void;
  onClear(): void;
}

export function CashOut({ rows, isTearing, isPaying, onCashOut, onClear }: CashOutProps) {
  const isIdle = rows.length === 0 || isTearing;
  return (
    <div class={styles.cashOut}>
      <Button kind={rows.length > 0 ? 'main' : undefined} disabled={isIdle || isPaying} onClick={onCashOut}>
        Cash out {rows.length > 0 && dollars(totalOf(rows))}
      </Button>
      <Button kind="link" class={styles.clear} disabled={isIdle} onClick={onClear}>
        Clear receipt
      </Button>
    </div>
  );
}
