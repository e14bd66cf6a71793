import { Component, type ComponentChild, createRef } from 'preact';
import { followView, scrollerOf } from './inView';
import { settle } from './secondClick';

/** Items are made this far beyond the edges of the view, px. */
const BEYOND = 600;

/** How high the items are, px. Who comes back to a list finds it as high as he left it. */
export interface Heights {
  /** Of those that were seen, by id. */
  seen: Map<number, number>;
  /** Of one that was never seen. */
  usual: number;
}

interface Item {
  id: number;
}

interface LongListProps<T extends Item> {
  items: readonly T[];
  heights: Heights;
  /** Between two items, px. */
  gap: number;
  /** Makes it a grid. */
  class: string;
  /** The element of an item, with its id as key. */
  children(item: T): ComponentChild;
}

/** The item at the upper edge of the view. */
interface Anchor {
  id: number;
  /** Its place in the list. */
  at: number;
  top: number;
}

/**
 * A list of any length inside something that scrolls, each item as high as it needs: only those near the view are made,
 * the others leave their room.
 */
export class LongList<T extends Item> extends Component<LongListProps<T>, { from: number; to: number }> {
  override state = { from: 0, to: 3 };
  private readonly list = createRef<HTMLDivElement>();
  private scroller!: HTMLElement;
  private stop = () => {};

  override componentDidMount() {
    this.scroller = scrollerOf(this.list.current!);
    this.stop = followView(this.scroller, this.look);
    this.look();
  }

  override getSnapshotBeforeUpdate({ items }: LongListProps<T>, { from }: { from: number }): Anchor | null {
    const { scrollTop } = this.scroller;
    // At its very top the list shows what is new.
    if (scrollTop === 0) return null;
    const at = this.made.findIndex((item) => item.offsetTop + item.offsetHeight > scrollTop);
    return at < 0 ? null : { id: items[from + at].id, at: from + at, top: this.made[at].offsetTop };
  }

  override componentDidUpdate({ items: before }: LongListProps<T>, _: unknown, anchor: Anchor | null) {
    const { items, heights, gap } = this.props;
    this.remember();
    // What one reads stays in place, whatever has come or grown above it.
    const at = anchor ? items.findIndex(({ id }) => id === anchor.id) : -1;
    if (at >= 0) {
      const item = this.made[at - this.state.from] ?? spanOf(this.list.current!, items, at, heights, gap);
      this.scroller.scrollTop += item.offsetTop - anchor!.top;
    }
    // Where another item stood until now, a press is still meant for that one.
    const moved = at < 0 ? 0 : at - anchor!.at;
    for (const [i, item] of this.made.entries()) {
      const place = this.state.from + i;
      const was = before[place - moved];
      if (was && was.id !== items[place].id) settle(item);
    }
    if (items.length !== before.length) this.look();
  }

  override componentWillUnmount() {
    this.stop();
    this.remember();
  }

  private get made() {
    return [...this.list.current!.children] as HTMLElement[];
  }

  private readonly look = () => {
    const { scrollTop, clientHeight } = this.scroller;
    // Out of sight nothing has a height.
    if (clientHeight === 0) return;
    // Positions inside the scroller count from its own corner, since it is positioned.
    const top = scrollTop - this.list.current!.offsetTop;
    const from = Math.max(0, this.startingAbove(top - BEYOND) - 1);
    const to = this.startingAbove(top + clientHeight + BEYOND);
    if (from === this.state.from && to === this.state.to) return;
    const { activeElement } = document;
    this.setState({ from, to }, () => {
      // Who scrolls with the keys goes on when the item that had them is out of view.
      if (activeElement?.isConnected) return;
      this.scroller.tabIndex = -1;
      this.scroller.style.outline = 'none';
      this.scroller.focus({ preventScroll: true });
    });
  };

  /** How many items begin above a height, px from the top of the list. */
  private startingAbove(y: number): number {
    const { items, heights, gap } = this.props;
    let count = 0;
    for (let top = 0; count < items.length && top < y; count++) top += heightOf(items[count], heights) + gap;
    return count;
  }

  private remember() {
    if (this.scroller.clientHeight === 0) return;
    const { items, heights } = this.props;
    for (const [i, { offsetHeight }] of this.made.entries())
      heights.seen.set(items[this.state.from + i].id, offsetHeight);
  }

  override render(props: LongListProps<T>, { from, to }: { from: number; to: number }) {
    const { items, heights, gap, class: look, children } = props;
    return (
      <div
        ref={this.list}
        class={look}
        style={{
          gap: `${gap}px`,
          paddingTop: `${roomOf(items.slice(0, from), heights, gap)}px`,
          paddingBottom: `${roomOf(items.slice(to), heights, gap)}px`,
          overflowAnchor: 'none',
        }}
      >
        {items.slice(from, to).map(children)}
      </div>
    );
  }
}

const heightOf = ({ id }: Item, { seen, usual }: Heights) => seen.get(id) ?? usual;

const roomOf = (items: readonly Item[], heights: Heights, gap: number) =>
  items.reduce((room, item) => room + heightOf(item, heights) + gap, 0);

/** Where an item stands in what scrolls, whether it is made or not. */
export const spanOf = (
  list: HTMLElement,
  items: readonly Item[],
  at: number,
  heights: Heights,
  gap: number,
) => ({
  offsetTop: list.offsetTop + roomOf(items.slice(0, at), heights, gap),
  offsetHeight: items[at] ? heightOf(items[at], heights) : 0,
});
