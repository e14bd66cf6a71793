import type { TagfeedState } from './state';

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

/** A page below the shown one: whom or what it shows, and how far it was scrolled. */
export type Place = Pick<TagfeedState, 'tab' | 'who' | 'pid' | 'th' | 'offset'>;

type Patch = Partial<TagfeedState>;

/** Another page comes up, from its top if nothing else is said. What is held of somebody or something else goes. */
export function turnTo(state: TagfeedState, page: Patch): Patch {
  const { who = state.who, pid = state.pid } = page;
  return {
    offset: 0,
    dmPick: false,
    ...(who !== state.who && { profile: null, pPosts: [], bio: null }),
    ...(pid !== state.pid && { detail: null, comments: [], comment: '' }),
    ...page,
  };
}

/** The page below comes up again, as it was left. */
export function stepBack(state: TagfeedState): Patch {
  const { back, th } = state;
  const { tab, who, pid, offset, th: left } = back.at(-1) ?? feedPlace(state);
  const patch = turnTo(state, { tab, who, pid, offset, back: back.slice(0, -1) });
  // The conversation on the screen is newer than its copy, and what was written stands with it.
  return !left || left.uid === th?.uid ? patch : { ...patch, th: left, dmUnsent: '', dmSending: [] };
}

/** What lies below the next page. Whoever goes on from a post to a player comes back to the feed. */
export function pagesBelow(state: TagfeedState, offset: number, next: Page): readonly Place[] {
  const { tab, who, pid, th, back } = state;
  if (tab !== 'detail' || next !== 'me') return [...back, { tab, who, pid, th, offset }];
  return back.at(-1)?.tab === 'feed' ? back : [...back, feedPlace(state)];
}

const feedPlace = ({ who, pid, th }: TagfeedState): Place => ({ tab: 'feed', who, pid, th, offset: 0 });

/** Which tab is lit. */
export function litTab({ tab, back, dmPick }: TagfeedState): Page {
  if (tab === 'find' && dmPick) return 'msgs';
  if (tab === 'settings' || tab === 'avpick') return 'me';
  if (tab === 'thread') return back.at(-1)?.tab ?? 'msgs';
  return (TABS as readonly Page[]).includes(tab) ? tab : (back.at(-1)?.tab ?? 'feed');
}
