import { Component, type ComponentChildren, Fragment } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import styles from './openRows.module.css';
import { settle } from './secondClick';

/**
 * What is inside stays as it is while one of its fields is in use, however often the window is drawn. A list of choices
 * no longer is once something is chosen, also if it keeps the focus for the next key.
 */
class Undisturbed extends Component<{ children: ComponentChildren }> {
  private root: HTMLDivElement | null = null;
  private chosen: EventTarget | null = null;

  override shouldComponentUpdate(): boolean {
    const focus = document.activeElement;
    const isField = focus !== this.chosen && focus?.matches('input, select, textarea');
    return !(isField && this.root?.contains(focus));
  }

  override render({ children }: { children: ComponentChildren }) {
    const useAgain = () => {
      this.chosen = null;
    };
    return (
      <div
        ref={(element) => {
          this.root = element;
        }}
        onPointerDownCapture={useAgain}
        onKeyDownCapture={useAgain}
        onChangeCapture={({ target }) => {
          if (target instanceof HTMLSelectElement) this.chosen = target;
        }}
      >
        {children}
      </div>
    );
  }
}

interface OpenRowsProps<Row extends { id: number }> {
  heads: readonly string[];
  rows: readonly Row[];
  /** In place of an empty list. */
  empty: string;
  cells(row: Row): ComponentChildren[];
  /** What stands below an open row, over its whole width; nothing: the row is closed. */
  detail?(row: Row): ComponentChildren;
  /** A press on the row, beside its controls. */
  onToggle?(row: Row): void;
}

/** A list whose rows open. New data never takes a field away from who is writing in it. */
export const OpenRows = <Row extends { id: number }>(props: OpenRowsProps<Row>) => (
  <Undisturbed>
    <Rows {...props} />
  </Undisturbed>
);

function Rows<Row extends { id: number }>(props: OpenRowsProps<Row>) {
  const { heads, rows, empty, cells, detail, onToggle } = props;
  const list = useRef<HTMLTableSectionElement>(null);
  const before = useRef(rows);
  useLayoutEffect(() => {
    if (before.current.some(({ id }, i) => rows[i] && rows[i].id !== id)) settle(list.current);
    before.current = rows;
  });
  if (rows.length === 0) return <p class={styles.empty}>{empty}</p>;
  return (
    <table class={styles.rows}>
      <thead>
        <tr>
          {heads.map((head) => (
            <th key={head}>{head}</th>
          ))}
        </tr>
      </thead>
      <tbody ref={list}>
        {rows.map((row) => {
          const below = detail?.(row);
          return (
            <Fragment key={row.id}>
              <tr
                data-open={Boolean(below)}
                data-opens={Boolean(onToggle)}
                onClick={({ target }) => {
                  if (!(target as Element).closest('button, input, select')) onToggle?.(row);
                }}
              >
                {cells(row).map((cell, i) => (
                  <td key={heads[i]}>{cell}</td>
                ))}
              </tr>
              {below && (
                <tr class={styles.detail}>
                  <td colSpan={heads.length}>{below}</td>
                </tr>
              )}
            </Fragment>
          );
        })}
      </tbody>
    </table>
  );
}
