import type { Page, Place } from './places';
import type {
  DmThread,
  DmThreadRow,
  TagfeedComment,
  TagfeedNotification,
  TagfeedPost,
  TagfeedProfile,
  TagfeedUser,
} from './records';

export type FeedMode = 'all' | 'following';

/** What the app knows and shows. Replaced, never changed: only the answers here and the navigation write it. */
export interface TagfeedState {
  tab: Page;
  /** Where the page was scrolled when it came up, px. A change of the state that names it brings up a page. */
  offset: number;
  /** Pages below the shown one, the top last. */
  back: readonly Place[];
  mode: FeedMode;
  /** Newest first; none until the feed has come. */
  posts: readonly TagfeedPost[];
  more: boolean;
  loaded: boolean;
  /** The post chosen by keyboard, 0: the first, and whether that is shown. */
  sel: number;
  kb: boolean;
  /** Whose profile is wanted; 0: the player's own. */
  who: number;
  profile: TagfeedProfile | null;
  pPosts: readonly TagfeedPost[];
  isAdmin: boolean;
  /** The post that is wanted. */
  pid: number;
  detail: TagfeedPost | null;
  comments: readonly TagfeedComment[];
  /** The post whose delete mark waits for its second press. */
  delAsk: number;
  found: readonly TagfeedUser[] | null;
  q: string;
  notifs: readonly TagfeedNotification[] | null;
  unread: number;
  dms: readonly DmThreadRow[] | null;
  dmUnread: number;
  th: DmThread | null;
  dmUnsent: string;
  /** Messages whose answers are awaited, the oldest first; until then `dmUnsent` begins with them. */
  dmSending: readonly string[];
  /** The search page chooses whom to write to. */
  dmPick: boolean;
  blocks: readonly TagfeedUser[] | null;
  /** A post, or a profile picture, is on its way. */
  posting: boolean;
  avBusy: boolean;
  comment: string;
  /** The bio as it is being written; null: as the profile has it. */
  bio: string | null;
}

export const FIRST_STATE: TagfeedState = {
  tab: 'feed',
  offset: 0,
  back: [],
  mode: 'all',
  posts: [],
  more: false,
  loaded: false,
  sel: 0,
  kb: false,
  who: 0,
  profile: null,
  pPosts: [],
  isAdmin: false,
  pid: 0,
  detail: null,
  comments: [],
  delAsk: 0,
  found: null,
  q: '',
  notifs: null,
  unread: 0,
  dms: null,
  dmUnread: 0,
  th: null,
  dmUnsent: '',
  dmSending: [],
  dmPick: false,
  blocks: null,
  posting: false,
  avBusy: false,
  comment: '',
  bio: null,
};

export type Patch = Partial<TagfeedState>;
