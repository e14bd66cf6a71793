import type { ComponentChild } from 'preact';
import type { Page } from '../places';
import type { TagfeedState } from '../state';
import type { TagfeedActs } from '../tagfeed';
import styles from '../tagfeed.module.css';
import { detail, feed } from './feed';
import { msgs, thread } from './messages';
import type { Screen } from './page';
import { find, notif } from './people';
import { avpick, me, settings } from './profile';

const PAGES: Readonly<Record<Page, Screen>> = {
  feed,
  find,
  notif,
  msgs,
  me,
  thread,
  post: (_, acts) => acts.newPost.view(acts.goBack),
  detail,
  settings,
  avpick,
  offer: (_, acts) => acts.trade.view('offer'),
  claims: (_, acts) => acts.trade.view('claims'),
};

export const pageOf = (state: TagfeedState, acts: TagfeedActs): ComponentChild => (
  <div class={styles.page} key={state.tab}>
    {PAGES[state.tab](state, acts)}
  </div>
);
