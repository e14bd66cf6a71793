import type { ComponentChildren } from 'preact';
import { LongContent } from './longContent';

interface LongListProps<T extends { id: number }> {
  items: readonly T[];
  /** Between items, px. */
  gap: number;
  /** One element for each item. */
  children(item: T): ComponentChildren;
}

/** Items made beyond each edge of what is in view: the next ones for a Tab key that is held. */
const SPARE = 3;
/** Of an item, until some were laid out, px. */
const USUAL = 70;

/**
 * A list of any length inside something that scrolls, each item as high as it needs: only what is in view is made.
 * What is read stays where it is when items come or go above it.
 */
export class LongList<T extends { id: number }> extends LongContent<LongListProps<T>> {
  /** Of items that were laid out, by id, px. */
  private readonly heights = new Map<number, number>();
  private usual = USUAL;
  private placed: readonly T[] = [];
  /** Where each of them begins, and the end of the list, px. */
  private tops: readonly number[] = [0];
  /** Some heights are not those that the places were found with. */
  private isStale = false;
  /** How far what is read has moved, px. */
  private moved = 0;

  private place() {
    const { items, gap } = this.props;
    if (items === this.placed && !this.isStale) return;
    const [before, topsBefore] = [this.placed, this.tops];
    const tops = [0];
    for (const [i, { id }] of items.entries())
      tops.push(tops[i] + (this.heights.get(id) ?? this.usual) + gap);
    [this.placed, this.tops, this.isStale] = [items, tops, false];

    const { above } = this;
    if (above <= 0) return;
    for (let i = rowAt(topsBefore, above); i < before.length; i++) {
      const now = items === before ? i : items.findIndex(({ id }) => id === before[i].id);
      if (now < 0) continue;
      this.moved += tops[now] - topsBefore[i];
      return;
    }
  }

  protected rowsBetween(above: number, below: number): [from: number, to: number] {
    const from = rowAt(this.tops, above) - SPARE;
    const to = rowAt(this.tops, below) + 1 + SPARE;
    return [Math.max(0, from), Math.min(this.placed.length, to)];
  }

  componentDidMount() {
    super.componentDidMount();
    this.measure();
  }

  componentDidUpdate() {
    if (this.moved) this.scrollBy(this.moved);
    this.moved = 0;
    super.componentDidUpdate();
    this.measure();
  }

  private measure() {
    const rows = [...(this.root.current?.querySelectorAll<HTMLElement>(':scope > [data-id]') ?? [])];
    const isFirst = this.heights.size === 0;
    for (const { dataset, offsetHeight } of rows) {
      this.isStale ||= this.heights.get(Number(dataset.id)) !== offsetHeight;
      this.heights.set(Number(dataset.id), offsetHeight);
    }
    if (!this.isStale) return;
    if (isFirst) this.usual = rows.reduce((sum, { offsetHeight }) => sum + offsetHeight, 0) / rows.length;
    this.forceUpdate();
  }

  render({ items, gap, children }: LongListProps<T>) {
    this.place();
    const [from, to] = this.rowsToDraw();
    const room = (height: number) => height > 0 && <div style={{ height: `${height - gap}px` }} />;
    return (
      <div ref={this.root} style={{ display: 'grid', gap: `${gap}px`, overflowAnchor: 'none' }}>
        {room(this.tops[from])}
        {items.slice(from, to).map((item) => (
          <div key={item.id} data-id={item.id}>
            {children(item)}
          </div>
        ))}
        {room(this.tops[items.length] - this.tops[to])}
      </div>
    );
  }
}

/** The last row that begins above a height; 0 if none does. */
function rowAt(tops: readonly number[], height: number): number {
  let [row, end] = [0, tops.length - 1];
  while (end - row > 1) {
    const middle = (row + end) >> 1;
    if (tops[middle] <= height) row = middle;
    else end = middle;
  }
  return row;
}
