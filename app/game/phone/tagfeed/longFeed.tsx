import { Component, type ComponentChild, createRef } from 'preact';
import type { TagfeedPost } from './records';
import styles from './tagfeed.module.css';

/** Of a card that was never seen, px. */
const USUAL = 400;
/** Between two cards, px. */
const GAP = 10;
/** Cards are made this far beyond the edges of the view, px. */
const BEYOND = 600;

/** Of the cards that were seen, by post, px: who comes back to the feed finds it as high as he left it. */
const heights = new Map<number, number>();
const heightOf = ({ id }: TagfeedPost) => heights.get(id) ?? USUAL;
const roomOf = (posts: readonly TagfeedPost[]) =>
  posts.reduce((room, post) => room + heightOf(post) + GAP, 0);

interface LongFeedProps {
  posts: readonly TagfeedPost[];
  /** The card of a post, with its id as key. */
  children(post: TagfeedPost): ComponentChild;
}

/** The card at the upper edge of the view. */
interface Anchor {
  id: number;
  top: number;
}

/** A feed of any length: only the cards near the view are made, the others leave their room. */
export class LongFeed extends Component<LongFeedProps, { from: number; to: number }> {
  override state = { from: 0, to: 3 };
  private readonly list = createRef<HTMLDivElement>();
  private scroller: Element | null = null;

  override componentDidMount() {
    this.scroller = this.list.current!.closest(`.${styles.content}`)!;
    this.scroller.addEventListener('scroll', this.look, { passive: true });
    this.look();
  }

  override getSnapshotBeforeUpdate({ posts }: LongFeedProps, { from }: { from: number }): Anchor | null {
    const { scrollTop } = this.scroller!;
    // At its very top the feed shows what is new.
    if (scrollTop === 0) return null;
    const at = this.cards.findIndex((card) => card.offsetTop + card.offsetHeight > scrollTop);
    return at < 0 ? null : { id: posts[from + at].id, top: this.cards[at].offsetTop };
  }

  override componentDidUpdate({ posts: before }: LongFeedProps, _: unknown, anchor: Anchor | null) {
    const { posts } = this.props;
    this.remember();
    // What one reads stays in place, whatever has come or grown above it.
    const at = anchor ? posts.findIndex(({ id }) => id === anchor.id) : -1;
    if (at >= 0) {
      const card = this.cards[at - this.state.from] ?? placeOfCard(this.list.current!, posts, at);
      this.scroller!.scrollTop += card.offsetTop - anchor!.top;
    }
    if (posts.length !== before.length) this.look();
  }

  override componentWillUnmount() {
    this.scroller!.removeEventListener('scroll', this.look);
    this.remember();
  }

  private get cards() {
    return [...this.list.current!.children] as HTMLElement[];
  }

  private readonly look = () => {
    const { scrollTop, clientHeight } = this.scroller!;
    // In the pocket nothing has a height.
    if (clientHeight === 0) return;
    const { posts } = this.props;
    const top = scrollTop - this.list.current!.offsetTop;
    const from = Math.max(0, startingAbove(posts, top - BEYOND) - 1);
    const to = startingAbove(posts, top + clientHeight + BEYOND);
    if (from !== this.state.from || to !== this.state.to) this.setState({ from, to });
  };

  private remember() {
    if (this.scroller!.clientHeight === 0) return;
    const posts = this.props.posts.slice(this.state.from);
    for (const [i, card] of this.cards.entries()) heights.set(posts[i].id, card.offsetHeight);
  }

  override render({ posts, children }: LongFeedProps, { from, to }: { from: number; to: number }) {
    return (
      <div
        ref={this.list}
        class={styles.feed}
        style={{
          gap: `${GAP}px`,
          paddingTop: `${roomOf(posts.slice(0, from))}px`,
          paddingBottom: `${roomOf(posts.slice(to))}px`,
        }}
      >
        {posts.slice(from, to).map(children)}
      </div>
    );
  }
}

/** Where the card of a post stands in the page, whether it is made or not. */
export const placeOfCard = (list: HTMLElement, posts: readonly TagfeedPost[], at: number) => ({
  offsetTop: list.offsetTop + roomOf(posts.slice(0, at)),
  offsetHeight: posts[at] ? heightOf(posts[at]) : 0,
});

/** How many cards begin above a height, px from the top of the feed. */
function startingAbove(posts: readonly TagfeedPost[], y: number): number {
  let count = 0;
  for (let top = 0; count < posts.length && top < y; count++) top += heightOf(posts[count]) + GAP;
  return count;
}
