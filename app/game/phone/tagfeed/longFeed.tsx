import { Component, type ComponentChild, createRef } from 'preact';
import type { TagfeedPost } from './records';
import styles from './tagfeed.module.css';

/** Of a card that was never seen, px. */
const USUAL = 400;
/** Cards are made this far beyond the edges of the view, px. */
const BEYOND = 600;

/** Of the cards that were seen, by post, px: who comes back to the feed finds it as high as he left it. */
const heights = new Map<number, number>();

interface LongFeedProps {
  posts: readonly TagfeedPost[];
  /** The card of a post, with its id as key. */
  children(post: TagfeedPost): ComponentChild;
}

/** A feed of any length: only the cards near the view are made, the others keep their place. */
export class LongFeed extends Component<LongFeedProps, { from: number; to: number }> {
  override state = { from: 0, to: 3 };
  private readonly list = createRef<HTMLDivElement>();
  private scroller: Element | null = null;

  override componentDidMount() {
    this.scroller = this.list.current!.closest(`.${styles.content}`)!;
    this.scroller.addEventListener('scroll', this.look, { passive: true });
    this.look();
  }

  override componentDidUpdate({ posts }: LongFeedProps) {
    if (posts.length !== this.props.posts.length) this.look();
  }

  override componentWillUnmount() {
    this.scroller!.removeEventListener('scroll', this.look);
    if (this.scroller!.clientHeight > 0) this.remember();
  }

  private get cards() {
    return this.list.current!.children as HTMLCollectionOf<HTMLElement>;
  }

  private readonly look = () => {
    const { scrollTop, clientHeight } = this.scroller!;
    // In the pocket nothing has a height.
    if (clientHeight === 0) return;
    this.remember();
    const from = Math.max(0, startingAbove(this.cards, scrollTop - BEYOND) - 1);
    const to = startingAbove(this.cards, scrollTop + clientHeight + BEYOND);
    if (from !== this.state.from || to !== this.state.to) this.setState({ from, to });
  };

  private remember() {
    const { posts } = this.props;
    const { from, to } = this.state;
    for (let i = from; i < Math.min(to, posts.length); i++)
      heights.set(posts[i].id, this.cards[i].offsetHeight);
  }

  override render({ posts, children }: LongFeedProps, { from, to }: { from: number; to: number }) {
    return (
      <div ref={this.list} class={styles.feed}>
        {posts.map((post, i) =>
          i >= from && i < to ? (
            children(post)
          ) : (
            <article
              key={post.id}
              class={styles.card}
              style={{ height: `${heights.get(post.id) ?? USUAL}px` }}
            />
          ),
        )}
      </div>
    );
  }
}

/** How many cards begin above a height, px. */
function startingAbove(cards: HTMLCollectionOf<HTMLElement>, y: number): number {
  let [low, high] = [0, cards.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (cards[middle].offsetTop < y) low = middle + 1;
    else high = middle;
  }
  return low;
}
