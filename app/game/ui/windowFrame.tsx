import type { ComponentChildren } from 'preact';
import { Button, NoticeLine, Panel } from './controls';
import type { Notice } from './notice';
import styles from './windowFrame.module.css';

interface WindowFrameProps {
  title: ComponentChildren;
  /** Stands in the heading, before the close button. */
  aside?: ComponentChildren;
  /** The window's notice line, at its foot. */
  notice?: Notice;
  /** Layout pixels; the window grows with the display and never leaves it. */
  width: number;
  height?: number;
  /** Text of the close button; none: a cross. */
  closeText?: string;
  /** Of the window itself. */
  class?: string;
  /** A press beside it doesn't close it: work would be lost. */
  firm?: boolean;
  /** The close button, and a press beside the window. */
  onClose(): void;
  children: ComponentChildren;
}

/** A window over the darkened game. */
export function WindowFrame({
  title,
  aside,
  notice,
  width,
  height,
  closeText,
  class: extra = '',
  firm,
  onClose,
  children,
}: WindowFrameProps) {
  return (
    <div
      class={styles.backdrop}
      onMouseDown={(event) => {
        if (!firm && event.target === event.currentTarget) onClose();
      }}
    >
      <div class={styles.frame} style={{ '--width': `${width}px`, '--height': height && `${height}px` }}>
        <Panel
          class={`${styles.window} ${extra}`}
          title={title}
          aside={
            <>
              {aside}
              {closeText ? (
                <Button class={styles.named} onClick={onClose}>
                  {closeText}
                </Button>
              ) : (
                <button type="button" class={styles.close} title="Close" onClick={onClose}>
                  ✕
                </button>
              )}
            </>
          }
        >
          {children}
          {notice?.text && (
            <footer class={styles.notice}>
              <NoticeLine notice={notice} />
            </footer>
          )}
        </Panel>
      </div>
    </div>
  );
}
