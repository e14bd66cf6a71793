/*
 * Measures how long the feed takes to react in a real page, from a message or key press to the
 * finished layout. It builds the app with stubs in an area of fixed size, fills it with 500 posts
 * and then runs four deeds through `time`. They share one app, so each starts from what the one
 * before has left.
 */
import '../../ui/page.css';
import type { AppApi } from '../appTypes';
import type { TagfeedPost } from './records';
import { createTagfeed } from './tagfeed';

export const page = true;

/** A feed of 500 posts on the small phone, without pictures. */
export default async function (report: (name: string, value: number, unit: string) => void) {
  const tagfeed = createTagfeed({
    send: () => true,
    imgBase: () => '',
    onNote() {},
    getItems: () => [],
    getIcon: () => null,
    stickers: () => ({ icon: () => null, onMsg: async () => 0, err: () => '' }),
  });
  // Has to be in the document: a detached element gets no layout to measure.
  const area = document.createElement('div');
  Object.assign(area.style, { width: '208px', height: '380px', display: 'flex' });
  document.body.append(area);
  const phone = { photos: () => [], setHint() {}, isOpen: true } as Partial<AppApi> as AppApi;
  const app = tagfeed.app.render!(area, { time: '', x: 0, z: 0, heading: 0, money: 0, name: '' }, phone)!;
  const post = (id: number): TagfeedPost => {
    const author = { uid: id % 12, user: `player ${id % 12}`, av: 0, vf: id % 2 };
    return { id, ...author, ts: 0, n: 1, caption: `piece ${id}`, likes: id, liked: false, comments: id % 3 };
  };

  /** Everything up to the finished layout, which a frame would have to wait for: the middle one of nine. */
  function time(name: string, deed: (turn: number) => void) {
    const times = Array.from({ length: 9 }, (_, turn) => {
      const start = performance.now();
      deed(turn);
      // Asking for a box forces the pending layout to happen inside the measured span.
      document.body.getBoundingClientRect();
      return performance.now() - start;
    });
    // Sorted as numbers, index 4 of nine is the median, so a single slow round doesn't count.
    report(name, times.sort((a, b) => a - b)[4], 'ms');
  }
  const hear = (a: string, fields: object) => tagfeed.onMsg({ t: 'tf', a, ...fields });
  const press = (code: string) => app.key!(new KeyboardEvent('keydown', { code }));

  hear('feed', { mode: 'all', posts: Array.from({ length: 500 }, (_, i) => post(500 - i)) });
  // The turn serves as the number of likes, so every round brings a real change.
  time('one of 500 posts is liked', (likes) => hear('liked', { id: 499, liked: true, likes }));
  time('the next is chosen', () => press('ArrowDown'));
  // Ids 501 to 509: each is new to the list.
  time('a new one arrives', (turn) => hear('posted', { post: post(501 + turn) }));
  time('to a post and back', () => {
    area.querySelector<HTMLElement>('[title="Comments"]')!.click();
    press('Backspace');
  });
}
