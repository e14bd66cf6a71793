import type { ComponentChildren } from 'preact';
import { LongContent } from './longContent';

interface LongGridProps<T> {
  items: readonly T[];
  columns: number;
  /** Of an item, px. */
  height: number;
  /** Between items, px. */
  gap: number;
  children(item: T): ComponentChildren;
}

/** Rows made beyond each edge of what is in view. */
const SPARE = 1;

/** A grid of any length inside something that scrolls: only what is in view is made. */
export class LongGrid<T> extends LongContent<LongGridProps<T>> {
  protected rowsBetween(above: number, below: number): [from: number, to: number] {
    const { items, columns, height, gap } = this.props;
    const rows = Math.ceil(items.length / columns);
    const to = Math.min(rows, Math.ceil(below / (height + gap)) + SPARE);
    const from = Math.max(0, Math.min(to, Math.floor(above / (height + gap)) - SPARE));
    return [from, Math.max(from, to)];
  }

  render({ items, columns, height, gap, children }: LongGridProps<T>) {
    const [from, to] = this.rowsToDraw();
    const rows = Math.ceil(items.length / columns);
    return (
      <div
        ref={this.root}
        style={{
          display: 'grid',
          gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))`,
          gridAutoRows: `${height}px`,
          gap: `${gap}px`,
          alignContent: 'start',
          height: `${Math.max(0, rows * (height + gap) - gap)}px`,
          paddingTop: `${from * (height + gap)}px`,
        }}
      >
        {items.slice(from * columns, to * columns).map(children)}
      </div>
    );
  }
}
