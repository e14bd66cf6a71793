import type { ButtonHTMLAttributes, ComponentChildren } from 'preact';
import styles from './panelPieces.module.css';

interface Children {
  children?: ComponentChildren;
}

/** Explains what stands beside it. */
export const Hint = ({ children }: Children) => <p class={styles.hint}>{children}</p>;

export const Buttons = ({ children }: Children) => <div class={styles.buttons}>{children}</div>;

/** Small choices side by side. */
export const Chips = ({ children }: Children) => <div class={styles.chips}>{children}</div>;

export const Chip = ({ on, ...rest }: Omit<ButtonHTMLAttributes, 'class' | 'type'> & { on: boolean }) => (
  <button {...rest} type="button" class={styles.chip} aria-pressed={on} />
);
