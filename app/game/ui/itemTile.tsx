import type { ComponentChildren, HTMLAttributes } from 'preact';
import styles from './itemTile.module.css';
import type { Rarity } from './rarity';
import rarities from './rarity.module.css';

/** Gives an element the colours `--rarity` and, as shares of it, `--frame` and `--tint`. */
export const rarityClass = (rarity: Rarity): string => rarities[rarity];

interface TileProps extends Omit<HTMLAttributes<HTMLDivElement>, 'class'> {
  rarity: Rarity;
  /** Along the upper edge, where there is room for it. */
  name?: string;
  qty?: number;
  /** In the accent colour at the lower left, such as a key. */
  badge?: string;
  selected?: boolean;
  /** Does not match a search. */
  faint?: boolean;
  class?: string;
  /** The picture, and whatever lies above it. */
  children?: ComponentChildren;
}

/** An item as every window shows it: rarity, picture, name and count. */
export function ItemTile({
  rarity,
  name,
  qty = 1,
  badge,
  selected,
  faint,
  class: extra = '',
  children,
  ...rest
}: TileProps) {
  return (
    <div
      {...rest}
      class={`${styles.tile} ${rarityClass(rarity)} ${extra}`}
      data-selected={selected || undefined}
      data-faint={faint || undefined}
    >
      {children}
      {name && (
        <span class={styles.name}>
          <bdi>{name}</bdi>
        </span>
      )}
      {badge && <span class={styles.badge}>{badge}</span>}
      {qty > 1 && <span class={styles.qty}>{qty}</span>}
    </div>
  );
}
