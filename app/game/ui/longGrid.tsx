import { Component, type ComponentChildren, createRef } from 'preact';
import { followView, scrollerOf } from './inView';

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
/** Until the first layout is known, px. */
const USUAL_VIEW = 600;

/** A grid of any length inside something that scrolls: only what is in view is made. */
export class LongGrid<T> extends Component<LongGridProps<T>> {
  private readonly grid = createRef<HTMLDivElement>();
  private scroller: HTMLElement | undefined;
  private drawn = '';
  private stop = () => {};

  private readonly look = () => {
    if (this.inView().join() !== this.drawn) this.forceUpdate();
  };

  override componentDidMount() {
    this.scroller = scrollerOf(this.grid.current!);
    this.stop = followView(this.scroller, this.look);
    this.look();
  }

  override componentWillUnmount() {
    this.stop();
  }

  /** The first row to make, and the one behind the last. */
  private inView(): [from: number, to: number] {
    const { items, columns, height, gap } = this.props;
    const rows = Math.ceil(items.length / columns);
    // Positions inside the scroller count from its own corner, since it is positioned.
    const above = (this.scroller?.scrollTop ?? 0) - (this.grid.current?.offsetTop ?? 0);
    const below = above + (this.scroller?.clientHeight || USUAL_VIEW);
    const to = Math.min(rows, Math.ceil(below / (height + gap)) + SPARE);
    const from = Math.max(0, Math.min(to, Math.floor(above / (height + gap)) - SPARE));
    return [from, Math.max(from, to)];
  }

  override render({ items, columns, height, gap, children }: LongGridProps<T>) {
    const [from, to] = this.inView();
    this.drawn = [from, to].join();
    const rows = Math.ceil(items.length / columns);
    return (
      <div
        ref={this.grid}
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
