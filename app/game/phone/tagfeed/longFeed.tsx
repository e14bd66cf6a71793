import type { ComponentChild } from 'preact';
import { type Heights, LongList, spanOf } from '../../ui/longList';
import type { TagfeedPost } from './records';
import styles from './tagfeed.module.css';

/** Between two cards, px. */
const GAP = 10;

/** Of the cards, by post. */
const heights: Heights = { seen: new Map(), usual: 400 };

interface LongFeedProps {
  posts: readonly TagfeedPost[];
  /** The card of a post, with its id as key. */
  children(post: TagfeedPost): ComponentChild;
}

/** A feed of any length. */
export const LongFeed = ({ posts, children }: LongFeedProps) => (
  <LongList class={styles.feed} items={posts} heights={heights} gap={GAP}>
    {children}
  </LongList>
);

/** Where the card of a post stands in the page, whether it is made or not. */
export const placeOfCard = (list: HTMLElement, posts: readonly TagfeedPost[], at: number) =>
  spanOf(list, posts, at, heights, GAP);
