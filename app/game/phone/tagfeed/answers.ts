import { ALL_ROWS, rowsOf } from '../../reading';
import { apart } from '../../ui/format';
import type { Message } from '../../wire';
import { placeOf } from '../placeOf';
import { settledText, tidied, withMessage } from './letters';
import { count, isHeld, NEWS } from './news';
import type { Wish } from './owed';
import { stepBack, turnTo } from './places';
import {
  readComment,
  readMessage,
  readNews,
  readPost,
  readProfile,
  readThreadRow,
  readUser,
} from './reading';
import type { Patch, TagfeedState } from './state';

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

/** Null: the answer no longer fits what is shown. */
type Answer = (state: TagfeedState, message: Message, deeds: Deeds, wish: Wish | undefined) => Patch | null;

/** What the feed shows has changed: whoever looks at it next asks for it anew. */
function staleFeed({ tab, mode }: TagfeedState, { tx }: Pick<Deeds, 'tx'>): Patch {
  if (tab === 'feed') tx({ a: 'feed', mode, before: 0 });
  return { posts: [], loaded: false };
}

const ANSWERS: Readonly<Record<string, Answer>> = {
  feed({ mode: shown, posts: held }, { mode, before, more, posts }) {
    // Of another mode, or below a list that has gone: others would be missing between them.
    if (mode !== shown || (before && Number(before) !== held.at(-1)?.id)) return null;
    const came = rowsOf(posts, readPost);
    const further = came.filter(({ id }) => !isHeld(held, id));
    return { posts: before ? [...held, ...further] : came, more: Boolean(more), loaded: true };
  },
  profile({ who }, { profile, posts, admin }) {
    const came = readProfile(profile);
    // Somebody else's page is open by now.
    if (who ? came.uid !== who : !came.me) return null;
    return { profile: came, pPosts: rowsOf(posts, readPost), isAdmin: Boolean(admin) };
  },
  view(state, { post, mine, admin, comments }) {
    const came = readPost(post);
    // Another page is open by now.
    if (came.id !== state.pid) return null;
    return {
      detail: { ...came, mineFlag: Boolean(mine) },
      isAdmin: Boolean(admin),
      comments: rowsOf(comments, readComment, ALL_ROWS),
    };
  },
  followed(state, { uid }, deeds) {
    const { profile, mode } = state;
    if (profile?.uid === uid && profile?.pv) deeds.tx({ a: 'profile', uid });
    return mode === 'following' ? staleFeed(state, deeds) : {};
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
    const held = th.list ?? [];
    // Others would be missing between them.
    if (before && Number(before) !== held[0]?.id) return null;
    const { name, av, vf } = readUser(user);
    const came = rowsOf(list, readMessage);
    // Earlier messages that were loaded before the newest came again.
    const earlier = before ? [] : held.slice(0, placeOf(held, came[0]?.id));
    // And those that have overtaken the answer.
    const later = held.filter(({ id }) => id > (came.at(-1)?.id ?? 0));
    return {
      th: {
        ...th,
        ...(name && { user: name, av, vf }),
        more: earlier.length > 0 ? th.more : Boolean(more),
        list: before ? [...came, ...held] : [...earlier, ...came, ...later],
      },
      dmUnread: count(unread),
    };
  },
  dmsent(state, { uid, m }, _, wish) {
    const { th, dmSending } = state;
    if (!th || th.uid !== uid) return {};
    const patch: Patch = { th: { ...th, list: withMessage(th.list ?? [], readMessage(m)) } };
    // The server may have tidied it.
    const sent = String(wish?.fields.text);
    return dmSending.includes(sent) ? { ...patch, ...settledText(state, sent, false) } : patch;
  },
  dmin({ th, tab }, { uid, m, n, from }, { tx, onNote, isSeen }) {
    const message = readMessage(m);
    const isOpen = th !== null && th.uid === uid;
    // It may have overtaken the list.
    const patch: Patch = isOpen ? { th: { ...th, list: withMessage(th.list ?? [], message) } } : {};
    if (isOpen && tab === 'thread' && isSeen()) {
      tx({ a: 'dmread', uid });
      return patch;
    }
    if (tab === 'msgs') tx({ a: 'dms' });
    onNote(`${from ? apart(String(from)) : 'New message'}: ${apart(message.text.slice(0, 40))}`);
    return { ...patch, dmUnread: count(n) };
  },
  found: ({ q }, message) =>
    tidied(message.q) === tidied(q) ? { found: rowsOf(message.list, readUser) } : null,
  bio(state, { bio }, { say }) {
    say('Bio saved');
    return { bio: state.bio === bio ? null : state.bio };
  },
  avatar(state, { av }, { say }) {
    say(av ? 'Profile picture set' : 'Profile picture removed');
    const patch = { avBusy: false };
    // Another picture may be in the making by now.
    return state.tab === 'avpick' && state.avBusy ? { ...patch, ...stepBack(state) } : patch;
  },
  privacy(_, { pv }, { say }) {
    say(pv ? 'Account is now private' : 'Account is public');
    return {};
  },
  blocks: (_, message) => ({ blocks: rowsOf(message.list, readUser) }),
  blocked(state, { uid, on }, deeds) {
    const { profile, blocks } = state;
    const { tx, say } = deeds;
    const isBlocked = Boolean(on);
    const patch: Patch = { dms: null, ...staleFeed(state, deeds) };
    if (blocks && isBlocked) tx({ a: 'blocks' });
    else if (blocks) patch.blocks = blocks.filter((user) => user.uid !== uid);
    if (profile?.uid === uid) {
      if (isBlocked) patch.pPosts = [];
      else tx({ a: 'profile', uid });
    }
    say(isBlocked ? 'Player blocked' : 'Player unblocked');
    return patch;
  },
  verified(_, { vf }, { say }) {
    say(vf ? 'Verified badge given' : 'Verified badge removed');
    return {};
  },
  deleted(state, { id }, { say }) {
    say('Post deleted');
    const back = state.back.filter((place) => place.tab !== 'detail' || place.pid !== id);
    return state.tab === 'detail' && state.pid === id ? stepBack({ ...state, back }) : { back };
  },
  posted(state, { post }, { say }) {
    say('Posted!');
    return {
      posting: false,
      // Whoever does something else by now goes on with it.
      ...(state.tab === 'post' && turnTo(state, { tab: 'feed', back: [], sel: readPost(post).id })),
    };
  },
  note(_, { text }, { onNote }) {
    onNote(String(text ?? ''));
    return null;
  },
};

/** The state after an answer of the server; null: nothing to show. No wish: nobody asked for it. */
export function answered(before: TagfeedState, message: Message, deeds: Deeds, wish?: Wish): Patch | null {
  const a = String(message.a);
  let patch: Patch = {};
  const learn = (news: Message) => {
    const told = String(news.a);
    if (Object.hasOwn(NEWS, told)) patch = { ...patch, ...NEWS[told]({ ...before, ...patch }, news) };
  };
  learn(message);
  if (Object.hasOwn(ANSWERS, a)) {
    const shown = ANSWERS[a]({ ...before, ...patch }, message, deeds, wish);
    if (!shown) return null;
    patch = { ...patch, ...shown };
  } else if (!Object.hasOwn(NEWS, a)) return null;
  // Of two answers about a post nobody knows which is older: the last one counts.
  for (const later of wish?.since ?? []) if (a !== 'view' || later.a !== a) learn(later);
  return patch;
}

/** A wish that was refused, or has got no answer, keeps nobody waiting and costs no text. */
export function ended(state: TagfeedState, { fields, answer }: Wish): Patch {
  const { th, pid, comment, dmSending } = state;
  const { uid, id, text } = fields;
  if (answer === 'avatar') return { avBusy: false };
  if (answer === 'dmsent' && th?.uid === uid && dmSending.includes(String(text)))
    return settledText(state, String(text), true);
  if (answer === 'commented' && pid === id && !comment) return { comment: String(text) };
  return {};
}

/** What was given back to its field leaves it again: it has arrived after all. */
export function arrived(state: TagfeedState, { fields, answer }: Wish): Patch {
  const { th, comment, dmUnsent, dmSending } = state;
  if (answer === 'commented' && comment === fields.text) return { comment: '' };
  if (answer === 'dmsent' && th?.uid === fields.uid && dmSending.length === 0)
    return { dmUnsent: ` ${dmUnsent} `.replace(` ${fields.text} `, ' ').trim() };
  return {};
}

/** The page of somebody or something that the server refuses would load for ever. None named: whatever is loading. */
export function leftIfRefused(state: TagfeedState, wish?: Wish): Patch {
  const { tab, th, who, profile, pid, detail } = state;
  const isFor = (answer: string, subject: unknown) =>
    !wish || (wish.answer === answer && (wish.fields.uid ?? wish.fields.id) === subject);
  const isLost =
    (tab === 'thread' && th?.list === null && isFor('dm', th.uid)) ||
    (tab === 'me' && who > 0 && !profile && isFor('profile', who)) ||
    (tab === 'detail' && !detail && isFor('view', pid));
  return isLost ? stepBack(state) : {};
}
