/*
 * Runs single server answers through `answered` on a chosen state and checks what the state
 * becomes, along with the messages and notes set off on the way. `hear` lays a test's fields over
 * FIRST_STATE and merges the patch, so its `after` can be the start of another `hear`; repeated
 * answers are tested that way. Text given back and pages left after a refusal are checked by
 * calling `ended` and `leftIfRefused` directly with a bare wish. A null patch means the answer was
 * turned down as a whole, an empty one that it left the state as it was.
 */
import { expect, test, vi } from 'vitest';
import { answered, ended, leftIfRefused } from './answers';
import type { Wish } from './owed';
import { pagesBelow, turnTo } from './places';
import type { TagfeedPost, TagfeedProfile } from './records';
import { FIRST_STATE, type TagfeedState } from './state';

/**
 * Its defaults double as the expected fallbacks: the last test compares a post full of nulls with
 * it.
 */
const post = (id: number, uid = 1): TagfeedPost => ({
  id,
  uid,
  user: 'mia',
  av: 0,
  vf: 0,
  ts: 0,
  n: 1,
  caption: '',
  likes: 0,
  liked: false,
  comments: 0,
});
const me = { uid: 1, name: 'mia', me: true, posts: 1 } as TagfeedProfile;

/**
 * Each call gets mocks of its own, so calls counted in one step don't leak into the next. `seen`
 * false stands for the app being out of sight.
 */
function hear(
  state: Partial<TagfeedState>,
  message: Record<string, unknown>,
  seen = true,
  wish?: Partial<Wish>,
) {
  const deeds = { tx: vi.fn(), say: vi.fn(), onNote: vi.fn(), isSeen: () => seen };
  const before = { ...FIRST_STATE, ...state };
  // Stays undefined without a `wish`, as for a message nobody asked for. `fields` must be there
  // otherwise, since `dmsent` reads `wish.fields.text`.
  const asked = wish && ({ fields: {}, since: [], ...wish } as unknown as Wish);
  const patch = answered(before, { t: 'tf', ...message }, deeds, asked);
  // Spreading a null patch adds nothing, so `after` can't tell a refusal from an empty patch.
  // Tests of refusals look at `patch` itself.
  return { after: { ...before, ...patch }, patch, deeds };
}

test('a change reaches every copy of a post', () => {
  // Post 1 is held three times, in the feed, on a profile and as the open page; post 2 shows that
  // its neighbours stay as they were.
  const held = { posts: [post(1), post(2)], pPosts: [post(1)], detail: post(1) };
  const { after } = hear(held, { a: 'liked', id: 1, liked: true, likes: 4 });
  expect([after.posts[0], after.pPosts[0], after.detail].map((copy) => copy?.likes)).toEqual([4, 4, 4]);
  expect(after.posts[1].likes).toBe(0);
  const trade = { id: 5, st: 'sold', mode: 'pack', price: 60, left: 0, min: 0 };
  // `pid: 1` is needed here: `view` turns down a post that isn't the open page.
  const { after: opened } = hear(
    { ...held, pid: 1 },
    { a: 'view', post: { ...post(1), comments: 3, trade } },
  );
  // The `view` entry itself sets only the page's own fields. The copies in both lists change
  // through NEWS, which is applied to every message first.
  expect([opened.posts[0], opened.pPosts[0]]).toMatchObject([
    { comments: 3, trade },
    { comments: 3, trade },
  ]);
  const { after: named } = hear({ ...held, profile: me }, { a: 'avatar', uid: 1, av: 9 });
  expect([named.posts[1].av, named.detail?.av, named.profile?.av]).toEqual([9, 9, 9]);
});

test('answers that no longer fit change nothing', () => {
  expect(hear({ mode: 'all' }, { a: 'feed', mode: 'following', posts: [post(1)] }).patch).toBeNull();
  expect(hear({ q: 'mi' }, { a: 'found', q: 'm', list: [] }).patch).toBeNull();
  expect(hear({ th: null }, { a: 'dm', uid: 4, list: [] }).patch).toBeNull();
  // Every plain object inherits a `constructor`. Looked up without `Object.hasOwn`, this name
  // would find a function and call it as an answer.
  expect(hear({}, { a: 'constructor' }).patch).toBeNull();
  // The null also drops whatever NEWS had already learned from the same message.
  expect(hear({ pid: 2 }, { a: 'view', post: post(1) }).patch).toBeNull();
  // `who: 0` stands for the player's own page, so only a profile marked `me` fits; with another
  // number the uid has to match, as in the next line.
  expect(hear({ who: 0 }, { a: 'profile', profile: { uid: 7, me: false } }).patch).toBeNull();
  expect(hear({ who: 7 }, { a: 'profile', profile: me }).patch).toBeNull();
});

test('a further page adds only what is new', () => {
  // `before: 2` has to be the id of the last post held. Post 2 comes again with the page and is
  // filtered out, which leaves only 1 to be added.
  const { after } = hear(
    { loaded: true, posts: [post(3), post(2)] },
    { a: 'feed', mode: 'all', before: 2, posts: [post(2), post(1)] },
  );
  expect(after.posts.map(({ id }) => id)).toEqual([3, 2, 1]);
});

test('a newer first page takes the place of the list', () => {
  const { after } = hear(
    { loaded: true, posts: [post(3), post(2)] },
    { a: 'feed', mode: 'all', posts: [post(4)] },
  );
  expect(after.posts.map(({ id }) => id)).toEqual([4]);
  // A page below post 3 fits neither an empty list nor one that ends with 9: joining them would
  // leave a gap.
  const below = { a: 'feed', mode: 'all', before: 3, posts: [post(2)] };
  expect(hear({ loaded: false, posts: [] }, below).patch).toBeNull();
  expect(hear({ loaded: true, posts: [post(9)] }, below).patch).toBeNull();
});

test('an own comment stands on its page once, whatever the count says', () => {
  const said = (text: string, ts: number) => ({ uid: 1, user: 'mia', vf: 0, text, ts });
  // The held comment has the same author and text, and the post already counts 4, just as the
  // answer does. Only `ts` tells the two apart: 10 and 90 both stay, while a second 90 is
  // recognised.
  const page = { pid: 1, detail: { ...post(1), comments: 4 }, comments: [said('clean', 10)] };
  const commented = { a: 'commented', id: 1, c: said('clean', 90), n: 4 };
  const { after } = hear(page, commented);
  expect(after.comments.map(({ ts }) => ts)).toEqual([10, 90]);
  expect(hear(after, commented).after.comments).toHaveLength(2);
});

test('an answer that was overtaken takes nothing back', () => {
  const c = { uid: 1, text: 'mine', ts: 9 };
  const view = { a: 'view', post: { ...post(1), likes: 4, comments: 0 }, comments: [] };
  // Both came after the view had been asked for. The view still brings 4 likes and no comments, so
  // `answered` applies these two again on top of it: 5 likes and one comment remain.
  const since = [
    { t: 'tf', a: 'liked', id: 1, liked: true, likes: 5 },
    { t: 'tf', a: 'commented', id: 1, c, n: 1 },
  ];
  const { after } = hear({ pid: 1, posts: [post(1)] }, view, true, { since });
  expect(after).toMatchObject({ detail: { liked: true, likes: 5, comments: 1 }, comments: [c] });
  expect(after.posts[0]).toMatchObject({ liked: true, comments: 1 });
  const feed = { a: 'feed', mode: 'all', posts: [post(2), post(1)] };
  // The same for a list: the answer still has posts 2 and 1, and the later deletion takes 2 out
  // again.
  expect(hear({}, feed, true, { since: [{ t: 'tf', a: 'deleted', id: 2 }] }).after.posts).toHaveLength(1);
});

test('whoever follows somebody finds him in the feed of those he follows', () => {
  const followed = { a: 'followed', uid: 4, following: 1, followers: 1 };
  const held = { loaded: true, posts: [post(1)] };
  expect(hear({ ...held, tab: 'me', mode: 'all' }, followed).after).toMatchObject(held);
  // Nobody is looking at the feed, so it's only emptied and marked as not loaded. On the feed's
  // own tab, as below, it's asked for at once.
  const { after, deeds } = hear({ ...held, tab: 'me', mode: 'following' }, followed);
  expect(after).toMatchObject({ loaded: false, posts: [] });
  expect(deeds.tx).not.toHaveBeenCalled();
  const back = hear({ ...held, tab: 'feed', mode: 'following' }, followed);
  expect(back.deeds.tx).toHaveBeenCalledWith({ a: 'feed', mode: 'following', before: 0 });
});

test('a message for the open thread is read, any other is told', () => {
  const th = { uid: 7, user: 'Bo', av: 0, vf: 0, list: [], more: false };
  // 60 letters, so that the cut to 40 in the note shows.
  const message = { a: 'dmin', uid: 7, m: { id: 1, me: false, text: 'x'.repeat(60) }, n: 3, from: 'Bo' };
  const open = hear({ tab: 'thread', th }, message);
  expect(open.after.th?.list).toHaveLength(1);
  expect(open.deeds.tx).toHaveBeenCalledWith({ a: 'dmread', uid: 7 });
  expect(open.deeds.onNote).not.toHaveBeenCalled();
  // The thread is still held but its page isn't shown, so the message is counted and told.
  const away = hear({ tab: 'msgs', th }, message);
  expect(away.after.dmUnread).toBe(3);
  expect(away.deeds.onNote).toHaveBeenCalledWith(`Bo: ${'x'.repeat(40)}`);
  // Out of sight the message still joins the open thread, but it isn't reported as read: the count
  // rises and a note appears.
  const inPocket = hear({ tab: 'thread', th }, message, false);
  expect(inPocket.after).toMatchObject({ dmUnread: 3, th: { list: [{ id: 1 }] } });
  expect(inPocket.deeds.tx).not.toHaveBeenCalled();
  expect(inPocket.deeds.onNote).toHaveBeenCalled();
  // `list: null` is a thread still loading. A message that overtakes the list starts one of its
  // own.
  const { after: opened } = hear({ tab: 'thread', th: { ...th, list: null } }, message);
  expect(opened.th?.list).toHaveLength(1);
});

/**
 * Has no `since`; `ended` and `leftIfRefused` read only `answer` and `fields`.
 */
const wishFor = (answer: string, fields: Record<string, unknown> = {}) => ({ answer, fields }) as Wish;

test('a refused wish ends and loses no text', () => {
  const state = { ...FIRST_STATE, tab: 'detail', posting: true, pid: 3 } as const;
  expect(ended(state, wishFor('liked', { id: 3 }))).toEqual({});
  const comment = wishFor('commented', { id: 3, text: 'so clean' });
  // The text goes back only into an empty field on the same post's page. The next two lines show
  // that neither a newly begun comment nor another page is touched.
  expect(ended(state, comment)).toEqual({ comment: 'so clean' });
  expect(ended({ ...state, comment: 'next' }, comment)).toEqual({});
  expect(ended({ ...state, pid: 4 }, comment)).toEqual({});
  // Of two messages the one that is still out stands first: it isn't sent again.
  const th = { uid: 7, user: 'Bo', av: 0, vf: 0, list: [], more: false };
  const writing = { ...state, th, dmUnsent: 'hi there and', dmSending: ['hi', 'there'] };
  // Refusing 'hi' moves it behind 'there', which is still out, and takes it off `dmSending`. The
  // field goes from 'hi there and' to 'there hi and'.
  const refused = { ...writing, ...ended(writing, wishFor('dmsent', { uid: 7, text: 'hi' })) };
  expect(refused).toMatchObject({ dmUnsent: 'there hi and', dmSending: ['there'] });
  const sent = { a: 'dmsent', uid: 7, m: { id: 6, me: true, text: 'there' } };
  // The wish carries the text as it was typed. Found in `dmSending`, 'there' leaves the field, and
  // 'hi and' waits to be sent.
  const arrived = hear(refused, sent, true, { fields: { text: 'there' } }).after;
  expect(arrived).toMatchObject({ dmUnsent: 'hi and', dmSending: [] });
});

test('a page closes when the server refuses him or it whom it is about', () => {
  // `who: 9` without a profile is a page still loading, the only kind that is left. The refusal
  // must match in answer and uid, or name no wish at all.
  const page = { ...FIRST_STATE, tab: 'me', who: 9 } as const;
  expect(leftIfRefused(page, wishFor('profile', { uid: 9 })).tab).toBe('feed');
  expect(leftIfRefused(page, wishFor('profile', { uid: 8 }))).toEqual({});
  expect(leftIfRefused(page, wishFor('dmsent', { uid: 9 }))).toEqual({});
  expect(leftIfRefused(page).tab).toBe('feed');
});

test('a deleted post closes its page and leaves every list', () => {
  const open = { ...FIRST_STATE, tab: 'me', profile: me, posts: [post(1)], pPosts: [post(1)] } as const;
  // The way to the post is built with the app's own steps: a profile scrolled to 90, then the
  // detail page above it. Deleting the post has to lead back to that very place.
  const state = { ...open, ...turnTo(open, { tab: 'detail', pid: 1, back: pagesBelow(open, 90, 'detail') }) };
  const { after } = hear(state, { a: 'deleted', id: 1 });
  expect(after).toMatchObject({
    tab: 'me',
    offset: 90,
    back: [],
    posts: [],
    pPosts: [],
    profile: { posts: 0 },
  });
});

test('an answer that comes twice adds its messages once, and spares what was written since', () => {
  const th = { uid: 7, user: 'Bo', av: 0, vf: 0, list: [{ id: 5, me: false, text: 'yo' }], more: true };
  const earlier = { a: 'dm', uid: 7, before: 5, list: [{ id: 4, me: true, text: 'hey' }] };
  // The first time `before: 5` matches the oldest message held and 4 is put in front. The second
  // time the oldest is 4, so the answer no longer fits and is dropped.
  const { after } = hear(hear({ th }, earlier).after, earlier);
  const sent = { a: 'dmsent', uid: 7, m: { id: 6, me: true, text: 'Hi!' } };
  const writing = { ...after, dmUnsent: 'hi and', dmSending: ['hi', 'and'] };
  // The server's text 'Hi!' differs from the typed 'hi'. The field is settled by the wish's text,
  // not by the message that came back.
  const once = hear(writing, sent, true, { fields: { text: 'hi' } }).after;
  expect(once.dmUnsent).toBe('and');
  // Message 6 is already there, and without a wish no text counts as sent, so 'and' stays in the
  // field.
  const twice = hear(once, sent).after;
  expect(twice.th?.list?.map(({ id }) => id)).toEqual([4, 5, 6]);
  expect(twice).toMatchObject({ dmUnsent: 'and', dmSending: ['and'] });
  // Asked for before the last message was there.
  const late = { a: 'dm', uid: 7, list: th.list };
  // The answer holds only 5. Message 4 is kept as earlier and 6 as later than the answer, so
  // neither is lost.
  expect(hear(once, late).after.th?.list?.map(({ id }) => id)).toEqual([4, 5, 6]);
});

test('a new post comes to the feed with him who waits for it, and leaves everybody else where he is', () => {
  const held = { loaded: true, posts: [post(2)], sel: 2, profile: me, pPosts: [post(2)] };
  const posted = { a: 'posted', post: post(3) };
  // Only somebody still on the post page is taken to the feed, with the new post selected.
  expect(hear({ ...held, tab: 'post' }, posted).after).toMatchObject({ tab: 'feed', sel: 3 });
  const { after } = hear({ ...held, tab: 'thread', dmUnsent: 'hey' }, posted);
  // The list and the profile's count are still brought up to date behind the open thread.
  expect(after).toMatchObject({ tab: 'thread', dmUnsent: 'hey', sel: 2, profile: { posts: 2 } });
  expect(after.posts.map(({ id }) => id)).toEqual([3, 2]);
  // Twice the same.
  expect(hear(after, posted).after).toMatchObject({ posts: after.posts, profile: { posts: 2 } });
});

test('what is missing in an answer stands as usual', () => {
  const bare = { id: 1, uid: 4, user: null, caption: null, n: null, likes: null, trade: null };
  // `before: null` counts as a first page, and the null among the posts is dropped instead of
  // becoming an empty post.
  const { after } = hear({}, { a: 'feed', mode: 'all', before: null, more: null, posts: [bare, null] });
  expect(after.posts).toEqual([{ ...post(1, 4), user: '', trade: undefined }]);
  expect(hear({ pid: 1 }, { a: 'view', post: bare, comments: null }).after.comments).toEqual([]);
  // `n` ends up as a whole number from 1 to 6: -1 becomes 1, 2.5 becomes 2 and 1e12 becomes 6.
  const counted = hear({}, { a: 'feed', mode: 'all', posts: [-1, 2.5, 1e12].map((n, id) => ({ id, n })) });
  expect(counted.after.posts.map(({ n }) => n)).toEqual([1, 2, 6]);
});
