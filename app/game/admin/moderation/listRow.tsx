import type { ComponentChild, ComponentChildren } from 'preact';
import { useRef } from 'preact/hooks';
import { Button } from '../../ui/controls';
import { type Heights, LongList } from '../../ui/longList';
import styles from './listRow.module.css';

interface ListRowProps {
  title: ComponentChildren;
  /** Colour of the title. */
  color?: string;
  /** Colour of the square before the title. */
  swatch?: string | null;
  /** Handled: nothing more to do. */
  dimmed?: boolean;
  /** Set off by an edge in the accent colour. */
  marked?: boolean;
  actions?: ComponentChildren;
  /** Lines below the title. */
  children?: ComponentChildren;
}

/** An entry of a moderators' list, with what can be done about it. */
export const ListRow = ({ title, color, swatch, dimmed, marked, actions, children }: ListRowProps) => (
  <article class={styles.row} data-dimmed={dimmed || undefined} data-marked={marked || undefined}>
    <div class={styles.text}>
      <b style={{ color }}>
        {swatch !== undefined && <Swatch color={swatch} />}
        {title}
      </b>
      {children}
    </div>
    <div class={styles.actions}>{actions}</div>
  </article>
);

interface LongRowsProps<T extends { id: number }> {
  /** None: not told yet. */
  items: readonly T[] | undefined;
  /** The row of an item, with its id as key. */
  children(item: T): ComponentChild;
}

/** Rows of a list that grows with the players and the years. */
export function LongRows<T extends { id: number }>({ items = [], children }: LongRowsProps<T>) {
  const heights = useRef<Heights>({ seen: new Map(), usual: 87 });
  return (
    <LongList class={styles.rows} items={items} heights={heights.current} gap={18}>
      {children}
    </LongList>
  );
}

export const Swatch = ({ color }: { color: string | null | undefined }) => (
  <i class={styles.swatch} style={{ background: color ?? undefined }} />
);

interface MiniButtonProps {
  /** Takes something away from somebody. */
  warn?: boolean;
  disabled?: boolean;
  onClick(): void;
  children: ComponentChildren;
}

export const MiniButton = ({ warn, ...rest }: MiniButtonProps) => (
  <Button {...rest} class={styles.mini} kind={warn ? 'danger' : undefined} />
);

export const EmptyList = ({ children }: { children: ComponentChildren }) => (
  <p class={styles.empty}>{children}</p>
);
