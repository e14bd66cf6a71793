import type { TradeSummary } from './trade/offers';

/** Records of the server. Ids are whole numbers, `ts` is seconds since 1970, `vf` the verified badge. */

export interface TagfeedUser {
  uid: number;
  name: string;
  /** Id of the profile picture; 0: none. */
  av: number;
  vf: number;
}

export interface TagfeedPost {
  id: number;
  /** The author. */
  uid: number;
  user: string;
  av: number;
  vf: number;
  ts: number;
  /** Number of pictures, 1 to 6. */
  n: number;
  caption: string;
  likes: number;
  liked: boolean;
  comments: number;
  trade?: TradeSummary;
  /** On the post page: the player's own. */
  mineFlag?: boolean;
}

export interface TagfeedComment {
  uid: number;
  user: string;
  vf: number;
  text: string;
  ts: number;
}

export interface TagfeedProfile extends TagfeedUser {
  bio: string;
  /** The player's own. */
  me: boolean;
  followed: boolean;
  blocked: boolean;
  /** Posts are withheld: a private account that is not followed, or a blocked one. */
  locked: boolean;
  /** A private account. */
  pv: boolean;
  posts: number;
  followers: number;
  following: number;
}

export interface TagfeedNotification {
  type: string;
  uid: number;
  user: string;
  av: number;
  vf: number;
  /** The post it is about; 0: none. */
  pid: number;
  text: string;
  /** Read before. */
  rd: number;
  ts: number;
}

/** The last message of a conversation. */
export interface DmThreadRow {
  uid: number;
  user: string;
  av: number;
  vf: number;
  text: string;
  mine: boolean;
  ts: number;
  unread: number;
}

export interface DmMessage {
  id: number;
  me: boolean;
  text: string;
}

/** The conversation on the screen. */
export interface DmThread {
  uid: number;
  user: string;
  av: number;
  vf: number;
  /** Oldest first; null until the first answer. */
  list: readonly DmMessage[] | null;
  /** Earlier messages exist. */
  more: boolean;
}

/** "1 like", "2 likes" */
export const counted = (count: number, noun: string): string => `${count} ${noun}${count === 1 ? '' : 's'}`;
