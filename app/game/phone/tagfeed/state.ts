import { ALL_ROWS, rowsOf } from '../../reading';
import { apart } from '../../ui/format';
import type { Message } from '../../wire';
import { placeOf } from '../placeOf';
import { type Page, type Place, stepBack, turnTo } from './places';
import {
  readComment,
  readMessage,
  readNews,
  readPost,
  readProfile,
  readThreadRow,
  readUser,
} from './reading';
import type {
  DmThread,
  DmThreadRow,
  TagfeedComment,
  TagfeedNotification,
  TagfeedPost,
  TagfeedProfile,
  TagfeedUser,
} from './records';
import type { TradeSummary } from './trade/offers';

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
  /** The last one that has left: refused, it stands in the field again. */
  commentSent: string;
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
  commentSent: '',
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
  /** The app is in view. What comes to a page in the pocket is still news. */
  isSeen(): boolean;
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
    ...(profile && profile.uid === uid && { profile: { ...profile, ...patch } }),
  };
}

/** What the feed shows has changed: whoever looks at it next asks for it anew. */
function staleFeed({ tab, mode }: TagfeedState, { tx }: Pick<Deeds, 'tx'>): Patch {
  if (tab === 'feed') tx({ a: 'feed', mode, before: 0 });
  return { posts: [], loaded: false };
}

const count = (value: unknown) => Number(value) || 0;
const isHeld = (list: readonly { id: number }[], id: unknown) => list.some((entry) => entry.id === id);
/** Without those that are held already: an answer may come twice. */
const fresh = <T extends { id: number }>(came: readonly T[], held: readonly T[]) =>
  came.filter(({ id }) => !isHeld(held, id));

/** What was written after a message that has left. */
export function writtenSince(written: string, sent: string): string {
  const text = written.trimStart();
  return text.startsWith(sent) ? text.slice(sent.length).trimStart() : written;
}

const ANSWERS: Readonly<Record<string, Answer>> = {
  feed({ mode: shown, loaded, posts: held }, { mode, before, more, posts }) {
    // Of another mode, or the answer to a question that has been answered since.
    if (mode !== shown || Boolean(before) !== loaded) return null;
    const came = rowsOf(posts, readPost);
    return { posts: [...held, ...fresh(came, held)], more: Boolean(more), loaded: true };
  },
  profile({ who }, { profile, posts, admin }) {
    const came = readProfile(profile);
    // Somebody else's page is open by now.
    if (who ? came.uid !== who : !came.me) return null;
    return { profile: came, pPosts: rowsOf(posts, readPost), isAdmin: Boolean(admin) };
  },
  view(state, { post, mine, admin, comments }) {
    const came = readPost(post);
    if (came.id !== state.pid) return null;
    const { likes, liked, comments: total, trade } = came;
    return {
      ...ofPost(state, came.id, { likes, liked, comments: total, trade }),
      detail: { ...came, mineFlag: Boolean(mine) },
      isAdmin: Boolean(admin),
      comments: rowsOf(comments, readComment, ALL_ROWS),
    };
  },
  liked: (state, { id, liked, likes }) => ofPost(state, id, { liked: Boolean(liked), likes: count(likes) }),
  commented(state, { id, c, n }) {
    const { detail, comments, posts } = state;
    const isShown = detail !== null && detail.id === id;
    const held = (isShown ? detail : posts.find((post) => post.id === id))?.comments ?? 0;
    const total = count(n) || held + 1;
    return {
      ...ofPost(state, id, { comments: total }),
      // An answer that comes twice adds nothing.
      ...(isShown && total > held && { comments: [...comments, readComment(c)] }),
    };
  },
  followed(state, { uid, following, followers }, deeds) {
    const { profile, mode } = state;
    const patch = mode === 'following' ? staleFeed(state, deeds) : {};
    if (!profile || profile.uid !== uid) return patch;
    if (profile.pv) deeds.tx({ a: 'profile', uid });
    return { ...patch, profile: { ...profile, followed: Boolean(following), followers: count(followers) } };
  },
  notifs: (_, message) => ({ notifs: rowsOf(message.list, readNews), unread: count(message.unread) }),
  nbadge(state, { n }, { tx, isSeen }) {
    if (state.tab !== 'notif' || !isSeen()) return { unread: count(n) };
    tx({ a: 'notifs', mark: 1 });
    return null;
  },
  badges: (state, { n, m }) => ({ unread: state.tab === 'notif' ? 0 : count(n), dmUnread: count(m) }),
  dmbadge: (_, { n }) => ({ dmUnread: count(n) }),
  dms: (_, message) => ({ dms: rowsOf(message.list, readThreadRow), dmUnread: count(message.unread) }),
  dm({ th }, { uid, user, list, more, unread, before }) {
    if (!th || th.uid !== uid) return null;
    const { name, av, vf } = readUser(user);
    const came = rowsOf(list, readMessage);
    const held = th.list ?? [];
    // Earlier messages that were loaded before the newest came again.
    const earlier = before ? [] : held.slice(0, placeOf(held, came[0]?.id));
    // And those that have overtaken the answer.
    const later = held.filter(({ id }) => id > (came.at(-1)?.id ?? 0));
    return {
      th: {
        ...th,
        ...(name && { user: name, av, vf }),
        more: earlier.length > 0 ? th.more : Boolean(more),
        list: before ? [...fresh(came, held), ...held] : [...earlier, ...came, ...later],
      },
      dmUnread: count(unread),
    };
  },
  dmsent({ th, dmUnsent, dmSending }, { uid, m }) {
    if (!th || th.uid !== uid) return {};
    const held = th.list ?? [];
    const message = readMessage(m);
    const came = fresh([message], held);
    // The server may have tidied it. An answer that comes twice takes nothing from the field.
    const [sent = came[0]?.text ?? '', ...others] = dmSending;
    return {
      th: { ...th, list: [...held, ...came] },
      dmUnsent: writtenSince(dmUnsent, sent),
      dmSending: others,
    };
  },
  dmin({ th, tab }, { uid, m, n, from }, { tx, onNote, isSeen }) {
    const message = readMessage(m);
    const isOpen = th !== null && th.uid === uid;
    // It may have overtaken the list.
    const held = th?.list ?? [];
    const patch: Patch = isOpen ? { th: { ...th, list: [...held, ...fresh([message], held)] } } : {};
    if (isOpen && tab === 'thread' && isSeen()) {
      tx({ a: 'dmread', uid });
      return patch;
    }
    if (tab === 'msgs') tx({ a: 'dms' });
    onNote(`${from ? apart(String(from)) : 'New message'}: ${apart(message.text.slice(0, 40))}`);
    return { ...patch, dmUnread: count(n) };
  },
  // A server may tidy what was searched for.
  found: ({ q }, message) =>
    q === '' || String(message.q).trim() === q.trim() ? { found: rowsOf(message.list, readUser) } : null,
  bio(state, { bio }, { say }) {
    say('Bio saved');
    return { ...ofMine(state, { bio: String(bio ?? '') }), bio: state.bio === bio ? null : state.bio };
  },
  avatar(state, { uid, av }, { say }) {
    say(av ? 'Profile picture set' : 'Profile picture removed');
    const patch = { ...ofPlayer(state, uid, { av: count(av) }), avBusy: false };
    // Another picture may be in the making by now.
    return state.tab === 'avpick' && state.avBusy ? { ...patch, ...stepBack({ ...state, ...patch }) } : patch;
  },
  privacy(state, { pv }, { say }) {
    say(pv ? 'Account is now private' : 'Account is public');
    return ofMine(state, { pv: Boolean(pv) });
  },
  blocks: (_, message) => ({ blocks: rowsOf(message.list, readUser) }),
  blocked(state, { uid, on }, deeds) {
    const { profile, blocks } = state;
    const { tx, say } = deeds;
    const isBlocked = Boolean(on);
    const patch: Patch = { dms: null, ...staleFeed(state, deeds) };
    if (blocks && isBlocked) tx({ a: 'blocks' });
    else if (blocks) patch.blocks = blocks.filter((user) => user.uid !== uid);
    if (profile && profile.uid === uid) {
      const followed = profile.followed && !isBlocked;
      patch.profile = { ...profile, blocked: isBlocked, locked: isBlocked, followed };
      if (isBlocked) patch.pPosts = [];
      else tx({ a: 'profile', uid });
    }
    say(isBlocked ? 'Player blocked' : 'Player unblocked');
    return patch;
  },
  verified(state, { uid, vf }, { say }) {
    say(vf ? 'Verified badge given' : 'Verified badge removed');
    return ofPlayer(state, uid, { vf: count(vf) });
  },
  deleted(state, { id }, { say }) {
    const { profile, posts, sel, tab, pid } = state;
    say('Post deleted');
    const others = (list: readonly TagfeedPost[]) => list.filter((post) => post.id !== id);
    const at = placeOf(posts, sel);
    const patch: Patch = {
      posts: others(posts),
      pPosts: others(state.pPosts),
      back: state.back.filter((place) => place.tab !== 'detail' || place.pid !== id),
      ...(sel === id && { sel: (posts[at + 1] ?? posts[at - 1])?.id ?? 0 }),
      ...(profile && isHeld(state.pPosts, id) && ofMine(state, { posts: Math.max(0, profile.posts - 1) })),
    };
    return tab === 'detail' && pid === id ? { ...patch, ...stepBack({ ...state, ...patch }) } : patch;
  },
  posted(state, { post }, { say }) {
    const { profile, posts, pPosts, loaded, tab } = state;
    const own = readPost(post);
    const before = (list: readonly TagfeedPost[]) => [own, ...list.filter(({ id }) => id !== own.id)];
    say('Posted!');
    return {
      posting: false,
      ...(loaded && { posts: before(posts) }),
      ...(profile?.me &&
        !isHeld(pPosts, own.id) && {
          pPosts: before(pPosts),
          ...ofMine(state, { posts: profile.posts + 1 }),
        }),
      // Whoever does something else by now goes on with it.
      ...(tab === 'post' && turnTo(state, { tab: 'feed', back: [], sel: own.id })),
    };
  },
  note(_, { text }, { onNote }) {
    onNote(String(text ?? ''));
    return null;
  },
};

/** A refusal ends what it stands for and nothing else; `wanted`: the answer in whose place it came, if that is known. */
export function refused(
  state: TagfeedState,
  msg: unknown,
  wanted: string | undefined,
  { say }: Pick<Deeds, 'say'>,
): Patch {
  const { th, tab, who, profile, detail, comment, commentSent } = state;
  const ends = (...answers: string[]) => !wanted || answers.includes(wanted);
  say(String(msg ?? '') || 'Error', true);
  return {
    ...(ends('avatar') && { avBusy: false }),
    ...(ends('imgok', 'posted') && { posting: false }),
    ...(ends('dmsent') && { dmSending: [] }),
    ...(wanted === 'commented' && !comment && { comment: commentSent }),
    // The page would load for ever.
    ...(((ends('dm') && tab === 'thread' && th?.list === null) ||
      (ends('profile') && tab === 'me' && who > 0 && !profile) ||
      (ends('view') && tab === 'detail' && !detail)) &&
      stepBack(state)),
  };
}

/** The state after an answer of the server; null: nothing to show. */
export function answered(state: TagfeedState, message: Message, deeds: Deeds): Patch | null {
  const a = String(message.a);
  return Object.hasOwn(ANSWERS, a) ? ANSWERS[a](state, message, deeds) : null;
}
