import { isRecord } from '../../reading';
import type { Message } from '../../wire';
import type {
  DmMessage,
  DmThread,
  DmThreadRow,
  TagfeedComment,
  TagfeedNotification,
  TagfeedPost,
  TagfeedProfile,
  TagfeedUser,
} from './records';
import type { TradeSummary } from './trade/offers';

/** The pages. The first five have a tab. */
export type Page =
  | 'feed'
  | 'find'
  | 'notif'
  | 'msgs'
  | 'me'
  | 'thread'
  | 'post'
  | 'detail'
  | 'settings'
  | 'avpick'
  | 'offer'
  | 'claims';

export const TABS = ['feed', 'find', 'notif', 'msgs', 'me'] as const satisfies readonly Page[];

export type FeedMode = 'all' | 'following';

/** What the app knows and shows. Replaced, never changed: only the answers here and the navigation write it. */
export interface TagfeedState {
  tab: Page;
  /** Pages below the shown one, the top last. */
  back: readonly Page[];
  mode: FeedMode;
  /** Newest first. */
  posts: readonly TagfeedPost[];
  more: boolean;
  loaded: boolean;
  loading: boolean;
  /** The post chosen by keyboard, and whether that is shown. */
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
  /** The message whose answer is awaited; empty: none. */
  dmSending: string;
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
  back: [],
  mode: 'all',
  posts: [],
  more: false,
  loaded: false,
  loading: false,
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
  dmSending: '',
  dmPick: false,
  blocks: null,
  posting: false,
  avBusy: false,
  comment: '',
  bio: null,
};

/** What an answer makes the app do besides showing it. */
export interface Deeds {
  /** Sends a `tf` message. */
  tx(fields: Record<string, unknown>): void;
  /** The app's own line of news; the game's while the app is out of sight. */
  say(text: string, bad?: boolean): void;
  /** Both of them. */
  onNote(text: string): void;
  goBack(): void;
  /** The thread shows its end. */
  stick(): void;
}

type Patch = Partial<TagfeedState>;
/** Null: the answer no longer fits what is shown. */
type Answer = (state: TagfeedState, message: Message, deeds: Deeds) => Patch | null;

/** A change reaches every copy of a post: in the feed, on the profile, on its own page. */
function changed(
  state: TagfeedState,
  fits: (post: TagfeedPost) => boolean,
  patch: Partial<TagfeedPost>,
): Patch {
  const apply = (post: TagfeedPost) => (fits(post) ? { ...post, ...patch } : post);
  return {
    posts: state.posts.map(apply),
    pPosts: state.pPosts.map(apply),
    detail: state.detail && apply(state.detail),
  };
}

const ofPost = (state: TagfeedState, id: unknown, patch: Partial<TagfeedPost>) =>
  changed(state, (post) => post.id === id, patch);

export const patchTrade = (state: TagfeedState, pid: number, trade: TradeSummary): Patch =>
  ofPost(state, pid, { trade });

/** Of the player's own profile. */
const ofMine = ({ profile }: TagfeedState, patch: Partial<TagfeedProfile>): Patch =>
  profile?.me ? { profile: { ...profile, ...patch } } : {};

function ofPlayer(state: TagfeedState, uid: unknown, patch: { av?: number; vf?: number }): Patch {
  const { profile } = state;
  return {
    ...changed(state, (post) => post.uid === uid, patch),
    ...(profile?.uid === uid ? { profile: { ...profile!, ...patch } } : {}),
  };
}

const count = (value: unknown) => Number(value) || 0;
const list = <T>(value: unknown) => (Array.isArray(value) ? value.filter(isRecord) : []) as readonly T[];
/** Without those that are held already: an answer may come twice. */
const fresh = <T extends { id: number }>(came: readonly T[], held: readonly T[]) =>
  came.filter(({ id }) => !held.some((other) => other.id === id));

const ANSWERS: Readonly<Record<string, Answer>> = {
  feed(state, { mode, before, more, posts }) {
    if (mode !== state.mode) return null;
    const came = list<TagfeedPost>(posts);
    const all = before ? [...state.posts, ...fresh(came, state.posts)] : came;
    const sel = Math.max(0, Math.min(state.sel, all.length - 1));
    return { posts: all, more: Boolean(more), loaded: true, loading: false, sel };
  },
  profile({ who }, { profile, posts, admin }) {
    const came = profile as TagfeedProfile | undefined;
    // Somebody else's page is open by now.
    if (who ? came?.uid !== who : !came?.me) return null;
    return { profile: came, pPosts: list(posts), isAdmin: Boolean(admin) };
  },
  view({ pid }, { post, mine, admin, comments }) {
    const came = post as TagfeedPost | undefined;
    if (came?.id !== pid) return null;
    return {
      detail: { ...came, mineFlag: Boolean(mine) },
      isAdmin: Boolean(admin),
      comments: list(comments),
    };
  },
  liked: (state, { id, liked, likes }) => ofPost(state, id, { liked: Boolean(liked), likes: count(likes) }),
  commented: (state, { id, c, n }) => ({
    ...ofPost(state, id, { comments: count(n) }),
    ...(state.detail?.id === id ? { comments: [...state.comments, c as TagfeedComment] } : {}),
  }),
  followed(state, { uid, following, followers }, { tx }) {
    const { profile } = state;
    if (profile?.uid !== uid) return {};
    if (profile!.pv) tx({ a: 'profile', uid });
    return { profile: { ...profile!, followed: Boolean(following), followers: count(followers) } };
  },
  notifs: (_, message) => ({ notifs: list(message.list), unread: count(message.unread) }),
  nbadge(state, { n }, { tx }) {
    if (state.tab !== 'notif') return { unread: count(n) };
    tx({ a: 'notifs', mark: 1 });
    return null;
  },
  badges: (state, { n, m }) => ({ unread: state.tab === 'notif' ? 0 : count(n), dmUnread: count(m) }),
  dmbadge: (_, { n }) => ({ dmUnread: count(n) }),
  dms: (_, message) => ({ dms: list(message.list), dmUnread: count(message.unread) }),
  dm({ th }, { uid, user, list: messages, more, unread, before }, { stick }) {
    if (!th || th.uid !== uid) return null;
    const { name = '', av = 0, vf = 0 } = (user ?? {}) as Partial<TagfeedUser>;
    const came = list<DmMessage>(messages);
    if (!before) stick();
    return {
      th: {
        ...th,
        user: name,
        av,
        vf,
        more: Boolean(more),
        list: before ? [...fresh(came, th.list ?? []), ...(th.list ?? [])] : came,
      },
      dmUnread: count(unread),
    };
  },
  dmsent({ th, dmUnsent, dmSending }, { uid, m }, { stick }) {
    if (th?.uid !== uid) return {};
    stick();
    const held = th!.list ?? [];
    const message = m as DmMessage;
    const sent = dmSending || message.text;
    const written = dmUnsent.trimStart();
    // What was written since the message left stays.
    const next = written.startsWith(sent) ? written.slice(sent.length).trimStart() : dmUnsent;
    return {
      th: { ...th!, list: [...held, ...fresh([message], held)] },
      dmUnsent: next,
      dmSending: '',
    };
  },
  dmin(state, { uid, m, n, from }, { tx, onNote, stick }) {
    const { th, tab } = state;
    const message = m as DmMessage;
    const isOpen = th?.uid === uid && th!.list !== null;
    const patch: Patch = isOpen
      ? { th: { ...th!, list: [...th!.list!, ...fresh([message], th!.list!)] } }
      : {};
    if (isOpen && tab === 'thread') {
      stick();
      tx({ a: 'dmread', uid });
      return patch;
    }
    if (tab === 'msgs') tx({ a: 'dms' });
    onNote(`${from}: ${String(message?.text ?? '').slice(0, 40)}`);
    return { ...patch, dmUnread: count(n) };
  },
  found: (state, message) => (message.q === state.q || state.q === '' ? { found: list(message.list) } : null),
  bio(state, { bio }, { say }) {
    say('Bio saved');
    return { ...ofMine(state, { bio: String(bio ?? '') }), bio: state.bio === bio ? null : state.bio };
  },
  avatar(state, { uid, av }, { say, goBack }) {
    say(av ? 'Profile picture set' : 'Profile picture removed');
    if (state.tab === 'avpick') goBack();
    return { ...ofPlayer(state, uid, { av: count(av) }), avBusy: false };
  },
  privacy(state, { pv }, { say }) {
    say(pv ? 'Account is now private' : 'Account is public');
    return ofMine(state, { pv: Boolean(pv) });
  },
  blocks: (_, message) => ({ blocks: list(message.list) }),
  blocked(state, { uid, on }, { tx, say }) {
    const { profile, blocks, mode, tab } = state;
    const isBlocked = Boolean(on);
    const patch: Patch = { dms: null, posts: [], loaded: false };
    if (blocks && isBlocked) tx({ a: 'blocks' });
    else if (blocks) patch.blocks = blocks.filter((user) => user.uid !== uid);
    if (profile?.uid === uid) {
      const followed = profile!.followed && !isBlocked;
      patch.profile = { ...profile!, blocked: isBlocked, locked: isBlocked, followed };
      if (isBlocked) patch.pPosts = [];
      else tx({ a: 'profile', uid });
    }
    if (tab === 'feed') {
      patch.loading = true;
      tx({ a: 'feed', mode, before: 0 });
    }
    say(isBlocked ? 'Player blocked' : 'Player unblocked');
    return patch;
  },
  verified(state, { uid, vf }, { say }) {
    say(vf ? 'Verified badge given' : 'Verified badge removed');
    return ofPlayer(state, uid, { vf: count(vf) });
  },
  deleted(state, { id }, { say }) {
    const { profile, tab, detail, back } = state;
    say('Post deleted');
    const others = (posts: readonly TagfeedPost[]) => posts.filter((post) => post.id !== id);
    const closes = tab === 'detail' && detail?.id === id;
    return {
      posts: others(state.posts),
      pPosts: others(state.pPosts),
      ...(profile ? ofMine(state, { posts: Math.max(0, profile.posts - 1) }) : {}),
      ...(closes ? { tab: back.at(-1) ?? 'feed', back: back.slice(0, -1), detail: null } : {}),
    };
  },
  posted(state, { post }, { say }) {
    const { profile, pPosts } = state;
    const own = post as TagfeedPost;
    const before = (posts: readonly TagfeedPost[]) => [own, ...posts.filter(({ id }) => id !== own.id)];
    say('Posted!');
    return {
      posting: false,
      posts: before(state.posts),
      sel: 0,
      ...(profile?.me ? { pPosts: before(pPosts), ...ofMine(state, { posts: profile.posts + 1 }) } : {}),
      back: [],
      tab: 'feed',
    };
  },
  note(_, { text }, { onNote }) {
    onNote(String(text ?? ''));
    return null;
  },
};

/** A refusal ends what it stands for and nothing else; `wanted`: the answer in whose place it came, if that is known. */
export function refused(
  { th, tab, detail }: TagfeedState,
  msg: unknown,
  wanted: string | undefined,
  { say, goBack }: Pick<Deeds, 'say' | 'goBack'>,
): Patch {
  const ends = (...answers: string[]) => !wanted || answers.includes(wanted);
  say(String(msg ?? '') || 'Error', true);
  // The page would load for ever.
  if ((ends('dm') && tab === 'thread' && th?.list === null) || (ends('view') && tab === 'detail' && !detail))
    goBack();
  return {
    ...(ends('feed') && { loading: false }),
    ...(ends('avatar') && { avBusy: false }),
    ...(ends('imgok', 'posted') && { posting: false }),
    ...(ends('dmsent') && { dmSending: '' }),
  };
}

/** The state after an answer of the server; null: nothing to show. */
export function answered(state: TagfeedState, message: Message, deeds: Deeds): Patch | null {
  const a = String(message.a);
  return Object.hasOwn(ANSWERS, a) ? ANSWERS[a](state, message, deeds) : null;
}
