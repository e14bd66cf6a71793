import type { ComponentChildren } from 'preact';
import { Button, NoticeLine } from '../ui/controls';
import type { Notice } from '../ui/notice';
import styles from './panelFrame.module.css';

interface PanelFrameProps {
  title: string;
  subtitle?: string;
  /** Shows that the open entry has changes of its own. */
  unsaved: boolean;
  notice: Notice;
  /** The column at the left, where an entry is chosen. */
  side: ComponentChildren;
  /** Buttons of the open entry. */
  actions?: ComponentChildren;
  /** Text of the closing button's tooltip. */
  closeTitle: string;
  onClose(): void;
  children: ComponentChildren;
}

/** An editor of administrators: it covers the game, with a list at the left and the chosen entry beside it. */
export function PanelFrame(props: PanelFrameProps) {
  const { title, subtitle, unsaved, notice, side, actions, closeTitle, onClose, children } = props;
  return (
    <div class={styles.frame}>
      <aside class={styles.side}>{side}</aside>
      <main class={styles.main}>
        <header class={styles.bar}>
          <div class={styles.title}>
            <h1>{title}</h1>
            <p>{subtitle}</p>
          </div>
          <div class={styles.actions}>
            {unsaved && <span class={styles.unsaved}>Nicht gespeichert</span>}
            {actions}
            <Button title={closeTitle} onClick={onClose}>
              ✕ Schließen
            </Button>
          </div>
        </header>
        {children}
        {/* At the foot, as in every window: above it would move what is being pressed. */}
        {notice.text && (
          <div class={styles.notice}>
            <NoticeLine notice={notice} />
          </div>
        )}
      </main>
    </div>
  );
}
