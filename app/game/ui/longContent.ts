import { Component, createRef } from 'preact';

/** Until the first layout is known, px. */
const USUAL_VIEW = 600;

/** Something of any length inside what scrolls. It is drawn again when other rows of it have come into view. */
export abstract class LongContent<Props> extends Component<Props> {
  protected readonly root = createRef<HTMLDivElement>();
  private scroller: HTMLElement | null = null;
  private drawn = '';
  private readonly sizes = new ResizeObserver(() => this.follow());

  private readonly follow = () => {
    if (this.inView().join() !== this.drawn) this.forceUpdate();
  };

  /** The first row to make, and the one behind the last, where the view reaches from `above` to `below`, px. */
  protected abstract rowsBetween(above: number, below: number): [from: number, to: number];

  componentDidMount() {
    // Positions inside the scroller count from its own corner, since it is positioned. A hidden one is not there yet.
    this.scroller = this.root.current?.offsetParent as HTMLElement | null;
    if (!this.scroller) return;
    this.scroller.addEventListener('scroll', this.follow, { passive: true });
    this.sizes.observe(this.scroller);
    this.follow();
  }

  componentDidUpdate() {
    if (!this.scroller) this.componentDidMount();
  }

  componentWillUnmount() {
    this.scroller?.removeEventListener('scroll', this.follow);
    this.sizes.disconnect();
  }

  /** What has to be made now. */
  protected rowsToDraw(): [from: number, to: number] {
    const rows = this.inView();
    this.drawn = rows.join();
    return rows;
  }

  /** How far the content is scrolled beyond its own upper edge, px. */
  protected get above(): number {
    return (this.scroller?.scrollTop ?? 0) - (this.root.current?.offsetTop ?? 0);
  }

  protected scrollBy(way: number) {
    if (!this.scroller) return;
    this.scroller.scrollTop += way;
    this.follow();
  }

  private inView() {
    const { above } = this;
    return this.rowsBetween(above, above + (this.scroller?.clientHeight ?? USUAL_VIEW));
  }
}
