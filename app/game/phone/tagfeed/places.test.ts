import { expect, test } from 'vitest';
import { type Page, pagesBelow, stepBack, turnTo } from './places';
import type { TagfeedProfile } from './records';
import { FIRST_STATE, type TagfeedState } from './state';

const open = (
  state: TagfeedState,
  tab: Page,
  page: Partial<TagfeedState> = {},
  offset = 0,
): TagfeedState => ({
  ...state,
  ...turnTo(state, { tab, back: pagesBelow(state, offset, tab), ...page }),
});
const back = (state: TagfeedState): TagfeedState => ({ ...state, ...stepBack(state) });
const loaded = (state: TagfeedState): TagfeedState => ({
  ...state,
  profile: { uid: state.who, me: state.who === 0 } as TagfeedProfile,
});

test('Back shows whom one came from, as far down as one was', () => {
  const ana = loaded(open({ ...FIRST_STATE, tab: 'find' }, 'me', { who: 7 }));
  const bob = loaded(open(open(ana, 'detail', { pid: 3 }, 120), 'me', { who: 8 }));
  // From a post one comes back to the feed.
  const feed = back(bob);
  expect(feed.tab).toBe('feed');
  expect(back(feed)).toMatchObject({ tab: 'me', who: 7, offset: 120, profile: null });
  expect(back(back(feed))).toMatchObject({ tab: 'find', back: [] });
});

test('who comes back to the settings from a blocked player has his own again', () => {
  const settings = open(loaded({ ...FIRST_STATE, tab: 'me' }), 'settings');
  const blocked = loaded(open(settings, 'me', { who: 8 }, 300));
  expect(back(blocked)).toMatchObject({ tab: 'settings', who: 0, offset: 300, profile: null });
});

test('a conversation comes back with its own messages, and without what was written to somebody else', () => {
  const thread = (uid: number) => ({
    uid,
    user: '',
    av: 0,
    vf: 0,
    list: [{ id: uid, me: true, text: '' }],
    more: false,
  });
  const ana = open(FIRST_STATE, 'thread', { th: thread(7), dmUnsent: 'dear Ana' });
  const profile = open(ana, 'me', { who: 7 });
  expect(back(profile).dmUnsent).toBe('dear Ana');
  const bob = open(profile, 'thread', { th: thread(8), dmUnsent: 'dear Bob' });
  expect(back(back(bob))).toMatchObject({ th: { uid: 7 }, dmUnsent: '' });
});
