import { Fragment } from 'preact';
import { createFloating } from './floating';
import styles from './floating.module.css';

export interface MenuEntry {
  label: string;
  danger?: boolean;
  run(): void;
}

export interface ContextMenu {
  readonly open: boolean;
  show(entries: readonly MenuEntry[], x: number, y: number): void;
  close(): void;
}

/** The list of what can be done with something, at the pointer. A press beside it closes it. */
export function createContextMenu(id: string): ContextMenu {
  const box = createFloating(id, styles.menu);
  addEventListener(
    'pointerdown',
    ({ target }) => {
      if (box.shown && !(target instanceof Node && box.root.contains(target))) box.hide();
    },
    { capture: true },
  );
  return {
    get open() {
      return box.shown;
    },
    show(entries, x, y) {
      const rows = entries.map(({ label, danger, run }) => (
        <Fragment key={label}>
          {danger && <hr />}
          <button
            type="button"
            data-danger={danger || undefined}
            onClick={() => {
              box.hide();
              run();
            }}
          >
            {label}
          </button>
        </Fragment>
      ));
      box.show(rows, x, y);
    },
    close: box.hide,
  };
}
