import type { ComponentChildren } from 'preact';
import styles from './sideTabs.module.css';

interface SideTabsProps<T extends string> {
  tabs: Iterable<readonly [tab: T, label: string]>;
  open: T;
  onOpen(tab: T): void;
  /** Stays over every page. */
  head?: ComponentChildren;
  /** The open page. */
  children: ComponentChildren;
}

/** The body of a window with several pages, their names along its left side. */
export function SideTabs<T extends string>({ tabs, open, onOpen, head, children }: SideTabsProps<T>) {
  return (
    <div class={styles.body}>
      <div class={styles.tabs} role="tablist">
        {[...tabs].map(([tab, label]) => (
          <button type="button" role="tab" key={tab} aria-selected={tab === open} onClick={() => onOpen(tab)}>
            {label}
          </button>
        ))}
      </div>
      <div class={styles.side}>
        {head}
        <div class={styles.page} role="tabpanel" key={open}>
          {children}
        </div>
      </div>
    </div>
  );
}
