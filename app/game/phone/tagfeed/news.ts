import type { Message } from '../../wire';
import { placeOf } from '../placeOf';
import { readComment, readPost } from './reading';
import type { TagfeedComment, TagfeedPost, TagfeedProfile } from './records';
import type { Patch, TagfeedState } from './state';
import type { TradeSummary } from './trade/offers';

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

export const count = (value: unknown) => Number(value) || 0;
export const isHeld = (list: readonly { id: number }[], id: unknown) => list.some((entry) => entry.id === id);

const isSame = (one: TagfeedComment, other: TagfeedComment) =>
  // A server may look at its clock twice.
  one.uid === other.uid && one.text === other.text && Math.abs(one.ts - other.ts) <= 1;

/** What is true since an answer came. Told twice, it changes nothing more. */
export const NEWS: Readonly<Record<string, (state: TagfeedState, message: Message) => Patch>> = {
  liked: (state, { id, liked, likes }) => ofPost(state, id, { liked: Boolean(liked), likes: count(likes) }),
  commented(state, { id, c, n }) {
    const { detail, comments, posts } = state;
    const isShown = detail !== null && detail.id === id;
    const held = (isShown ? detail : posts.find((post) => post.id === id))?.comments ?? 0;
    const came = readComment(c);
    // The page may have brought it.
    const others = comments.filter((other) => !isSame(other, came));
    const isKnown = isShown && others.length < comments.length;
    return {
      ...ofPost(state, id, { comments: count(n) || held + (isKnown ? 0 : 1) }),
      ...(isShown && { comments: [...others, came] }),
    };
  },
  view(state, { post }) {
    const { id, likes, liked, comments, trade } = readPost(post);
    return ofPost(state, id, { likes, liked, comments, trade });
  },
  followed(state, { uid, following, followers }) {
    const { profile } = state;
    if (!profile || profile.uid !== uid) return {};
    return { profile: { ...profile, followed: Boolean(following), followers: count(followers) } };
  },
  blocked({ profile }, { uid, on }) {
    if (!profile || profile.uid !== uid) return {};
    const isBlocked = Boolean(on);
    const followed = profile.followed && !isBlocked;
    return { profile: { ...profile, blocked: isBlocked, locked: isBlocked, followed } };
  },
  bio: (state, { bio }) => ofMine(state, { bio: String(bio ?? '') }),
  privacy: (state, { pv }) => ofMine(state, { pv: Boolean(pv) }),
  avatar: (state, { uid, av }) => ofPlayer(state, uid, { av: count(av) }),
  verified: (state, { uid, vf }) => ofPlayer(state, uid, { vf: count(vf) }),
  deleted(state, { id }) {
    const { profile, posts, pPosts, sel } = state;
    const others = (list: readonly TagfeedPost[]) => list.filter((post) => post.id !== id);
    const at = placeOf(posts, sel);
    return {
      posts: others(posts),
      pPosts: others(pPosts),
      ...(sel === id && { sel: (posts[at + 1] ?? posts[at - 1])?.id ?? 0 }),
      ...(profile && isHeld(pPosts, id) && ofMine(state, { posts: Math.max(0, profile.posts - 1) })),
    };
  },
  posted(state, { post }) {
    const { profile, posts, pPosts, loaded } = state;
    const own = readPost(post);
    return {
      ...(loaded && !isHeld(posts, own.id) && { posts: [own, ...posts] }),
      ...(profile?.me &&
        !isHeld(pPosts, own.id) && {
          pPosts: [own, ...pPosts],
          ...ofMine(state, { posts: profile.posts + 1 }),
        }),
    };
  },
};
