import { render } from 'preact';
import { clamp } from '../../sim/math';
import { isSecondClick } from '../../ui/secondClick';
import type { Message, Send } from '../../wire';
import type { AppApi, AppInstance, PhoneApp } from '../appTypes';
import { placeOf } from '../placeOf';
import { answered, arrived, ended, leftIfRefused } from './answers';
import { type AvatarPicker, createAvatarPicker } from './avatarPicker';
import { Frame, hintOf, Logo, type Toast } from './frame';
import { createGlide, scrollTo } from './glide';
import { writtenSince } from './letters';
import { placeOfCard } from './longFeed';
import { createNewPost, type NewPost } from './newPost';
import { patchTrade } from './news';
import { createOwed, isUpload, type Wish } from './owed';
import { pageOf } from './pages/pages';
import { litTab, type Page, pagesBelow, stepBack, TABS, turnTo } from './places';
import { type FeedMode, FIRST_STATE, type TagfeedState } from './state';
import styles from './tagfeed.module.css';
import type { SaleItem } from './trade/offers';
import { createTradeUi, type StickerIcons, type TradeUi } from './trade/trade';

const TOAST_MS = 2200;
/** A delete mark waits this long for its second press, ms. */
const DELETE_MS = 3000;
const SEARCH_MS = 350;
/** An arrow key scrolls by this, px. */
const STEP = 70;
/** What the player hears if an answer doesn't come. */
const UNKNOWN: Readonly<Record<string, string>> = {
  imgok: 'The server did not answer. Your post was not shared.',
  posted: 'No answer from the server. Check your profile before you share again.',
  avatar: 'The server did not answer. Your profile picture may be as it was.',
  dmsent: 'The server did not answer. Your message may not have arrived.',
  commented: 'The server did not answer. Your comment may not have arrived.',
};

export interface TagfeedEnv {
  send: Send;
  /** Address of the server over HTTP. */
  imgBase(): string;
  /** A short notice in the game. */
  onNote(text: string): void;
  /** What can be sold from the backpack. */
  getItems(): readonly SaleItem[];
  getIcon(code: string): string | null;
  stickers(tx: (fields: Record<string, unknown>) => void): StickerIcons;
}

export interface Tagfeed {
  app: PhoneApp;
  /** A `tf` message. */
  onMsg(message: Message): void;
  /** An answer is awaited: a refusal that comes now is Tagfeed's. */
  isWaiting(): boolean;
}

/** What the pages can do. */
export interface TagfeedActs {
  readonly trade: TradeUi;
  readonly avatar: AvatarPicker;
  readonly newPost: NewPost;
  imgOf(id: number, picture?: number): string;
  /**
   * Sends what the player wants. A double click is one wish, also where the answer comes between its clicks. False: not
   * sent.
   */
  wish(fields: Record<string, unknown>): boolean;
  /** Likes or follows, or takes it back. */
  flip(wish: 'like' | 'follow', id: number): void;
  set(patch: Partial<TagfeedState>): void;
  say(text: string, bad?: boolean): void;
  go(tab: Page): void;
  goBack(): void;
  openPost(id: number): void;
  openProfile(uid: number): void;
  openThread(uid: number): void;
  openPicker(): void;
  openNewPost(): void;
  openSettings(): void;
  openAvatar(): void;
  setMode(mode: FeedMode): void;
  loadMore(): void;
  search(text: string): void;
  sendMessage(): void;
  sendComment(): void;
  remove(id: number): void;
}

/** The city's social network. */
export function createTagfeed(env: TagfeedEnv): Tagfeed {
  let state: TagfeedState = FIRST_STATE;
  let token = '';
  let area: HTMLElement | null = null;
  let api: AppApi | null = null;
  let toast: Toast | null = null;
  let toastTimer: ReturnType<typeof setTimeout> | undefined;
  let deleteTimer: ReturnType<typeof setTimeout> | undefined;
  let searchTimer: ReturnType<typeof setTimeout> | undefined;
  const owed = createOwed({
    refused(wish) {
      if (isUpload(wish)) newPost.ended();
      if (isTrade(wish)) trade.onErr(wish.answer);
      set(ended(state, wish));
      set(leftIfRefused(state, wish));
    },
    late(wish) {
      if (isUpload(wish)) newPost.ended();
      if (isTrade(wish)) trade.onLate(wish.answer);
      set(ended(state, wish));
      if (Object.hasOwn(UNKNOWN, wish.answer)) tell(UNKNOWN[wish.answer], true);
    },
  });

  const content = () => area?.querySelector<HTMLElement>(`.${styles.content}`) ?? null;
  const glide = createGlide(content);
  const isSeen = () => area?.isConnected === true && api?.isOpen === true;

  function tx(fields: Record<string, unknown>): boolean {
    const sent = env.send({ t: 'tf', ...fields });
    if (sent) owed.asked(fields);
    return sent;
  }
  const photos = () => api?.photos() ?? [];

  function say(text: string, bad = false) {
    clearTimeout(toastTimer);
    toast = { text, bad };
    toastTimer = setTimeout(() => {
      toast = null;
      draw();
    }, TOAST_MS);
    draw();
  }

  /** What came of the player's own deed: he hears it wherever he is by now. */
  function tell(text: string, bad = false) {
    if (isSeen()) say(text, bad);
    else env.onNote(text);
  }

  function set(patch: Partial<TagfeedState>) {
    const before = state;
    state = { ...state, ...patch };
    draw();
    const comesUp = patch.offset !== undefined;
    if (comesUp || (isBare(before) && !isBare(state))) jump(state.offset);
    if (state.tab === 'thread' && lastOf(state) !== undefined && lastOf(state) !== lastOf(before))
      jump(Number.MAX_SAFE_INTEGER);
    if (comesUp) questions[state.tab]?.();
  }

  function jump(offset: number) {
    glide.stop();
    const scrolled = content();
    if (scrolled) scrollTo(scrolled, offset);
  }

  function reveal(selector: string) {
    const element = content()?.querySelector<HTMLElement>(selector);
    if (element) glide.show(() => element);
  }

  /** Another page comes up in the place of all others. */
  const turn = (page: Partial<TagfeedState>) => set(turnTo(state, page));
  /** Another page comes up above the shown one. */
  const open = (tab: Page, page: Partial<TagfeedState> = {}) =>
    turn({ tab, back: pagesBelow(state, content()?.scrollTop ?? 0, tab), ...page });

  /** Sends, or says that it can't. */
  function ask(fields: Record<string, unknown>): boolean {
    const sent = tx(fields);
    if (!sent) say('Not connected to the server', true);
    return sent;
  }
  const wish = (fields: Record<string, unknown>) => !isSecondClick() && ask(fields);
  function askFeed(before = 0) {
    const question = { a: 'feed', mode: state.mode, before };
    if (!owed.isOut(question)) ask(question);
  }

  /** What a page asks for when it comes up. */
  const questions: Readonly<Partial<Record<Page, () => void>>> = {
    feed: () => state.loaded || askFeed(),
    find: () => state.found || tx({ a: 'find', q: state.q }),
    notif() {
      set({ unread: 0 });
      tx({ a: 'notifs', mark: 1 });
    },
    msgs: () => tx({ a: 'dms' }),
    me: askProfile,
    thread: () => state.th && tx({ a: 'dm', uid: state.th.uid }),
    detail: () => tx({ a: 'view', id: state.pid }),
    settings() {
      if (!state.profile) askProfile();
      tx({ a: 'blocks' });
    },
    offer: () => trade.askOffer(),
    claims: () => trade.ask(),
  };

  function askProfile() {
    tx({ a: 'profile', ...(state.who && { uid: state.who }) });
  }

  function go(tab: Page) {
    turn({
      tab,
      back: [],
      ...(tab === 'feed' && { sel: 0, kb: false }),
      ...(tab === 'me' && { who: 0, profile: null, pPosts: [], bio: null }),
    });
  }

  function goBack(): boolean {
    const { tab, back } = state;
    if (tab === 'detail' || back.length > 0) set(stepBack(state));
    else if (tab === 'feed') return false;
    else go('feed');
    return true;
  }

  const trade = createTradeUi({
    tx,
    say: tell,
    redraw: draw,
    reveal,
    open,
    goBack,
    tab: () => state.tab,
    imgIcon: (code) =>
      env.getIcon(code) ??
      (token &&
        `${env.imgBase()}/tagfeed/icon/${encodeURIComponent(code)}.png?k=${encodeURIComponent(token)}`),
    stickers: env.stickers(tx),
    getItems: env.getItems,
    patchTrade: (pid, summary) => set(patchTrade(state, pid, summary)),
  });
  const avatar = createAvatarPicker({
    photos,
    tx,
    say: tell,
    redraw: draw,
    isBusy: () => state.avBusy,
    setBusy: (avBusy) => set({ avBusy }),
  });
  const newPost = createNewPost({
    photos,
    tx,
    say,
    tell,
    redraw: draw,
    isBusy: () => state.posting,
    setBusy: (posting) => set({ posting }),
    sale: trade.sale,
  });

  const acts: TagfeedActs = {
    trade,
    avatar,
    newPost,
    imgOf: (id, picture = 0) =>
      `${env.imgBase()}/tagfeed/img/${Number(id) || 0}${picture > 0 ? `_${picture}` : ''}.jpg?k=${encodeURIComponent(token)}`,
    wish,
    flip(deed, id) {
      const fields = { a: deed, [deed === 'like' ? 'id' : 'uid']: id };
      // A second press is taken for impatience while the answer to the first is out.
      if (!owed.isOut(fields)) wish(fields);
    },
    set,
    say,
    go,
    goBack,
    openProfile(uid) {
      if (state.tab === 'me' && state.profile?.uid === uid) return;
      open('me', { who: uid });
    },
    openPost(id) {
      const held = [...state.posts, ...state.pPosts].find((post) => post.id === id);
      open('detail', { pid: id, detail: held ?? null, comments: [], comment: '' });
    },
    openThread(uid) {
      const { dms, found, profile, dmPick, back } = state;
      const row = dms?.find((other) => other.uid === uid);
      const known = found?.find((other) => other.uid === uid) ?? (profile?.uid === uid ? profile : undefined);
      const { av = 0, vf = 0 } = row ?? known ?? {};
      open('thread', {
        // Whoever was chosen takes the place of the choice.
        ...(dmPick && { back }),
        dmUnsent: '',
        dmSending: [],
        th: { uid, user: row?.user ?? known?.name ?? '', av, vf, list: null, more: false },
      });
    },
    openPicker: () => open('find', { dmPick: true }),
    openNewPost() {
      newPost.open();
      open('post');
    },
    openSettings: () => open('settings', { blocks: null, bio: null }),
    openAvatar() {
      if (!state.profile?.me) return;
      avatar.open();
      open('avpick', { avBusy: false });
    },
    setMode(mode) {
      if (mode !== state.mode) turn({ tab: 'feed', mode, posts: [], loaded: false, sel: 0 });
    },
    loadMore() {
      const last = state.posts.at(-1);
      if (last && state.more) askFeed(last.id);
    },
    search(q) {
      set({ q });
      clearTimeout(searchTimer);
      searchTimer = setTimeout(() => tx({ a: 'find', q }), SEARCH_MS);
    },
    sendMessage() {
      const { th, dmUnsent, dmSending } = state;
      // What has left stands in the field until it has arrived: it isn't sent again.
      const text = dmSending.reduce(writtenSince, dmUnsent).trim();
      if (text && th && wish({ a: 'dmsend', uid: th.uid, text })) set({ dmSending: [...dmSending, text] });
    },
    sendComment() {
      const { comment, detail } = state;
      if (!comment.trim() || !detail) return;
      if (wish({ a: 'comment', id: detail.id, text: comment })) set({ comment: '' });
    },
    remove(id) {
      clearTimeout(deleteTimer);
      if (state.delAsk === id) {
        set({ delAsk: 0 });
        wish({ a: 'del', id });
        return;
      }
      set({ delAsk: id });
      deleteTimer = setTimeout(() => set({ delAsk: 0 }), DELETE_MS);
    },
  };

  const deeds = {
    tx,
    isSeen,
    say: tell,
    onNote(text: string) {
      env.onNote(text);
      say(text);
    },
  };

  function onMsg(message: Message) {
    const { a, tk } = message;
    if (message.t !== 'tf') return;
    if (typeof tk === 'string' && /^[0-9a-f]{36}$/.test(tk)) token = tk;
    if (a === 'err') return onRefusal(message.msg);
    const wish = owed.heard(message);
    if (wish === null) return;
    if (wish?.isLate) set(arrived(state, wish));
    if (String(a).startsWith('tp')) {
      if (trade.onMsg(message)) draw();
    } else if (a === 'imgok') newPost.onImgOk(message.i);
    else show(message, wish);
  }

  function show(message: Message, wish?: Wish) {
    const { a, before } = message;
    if (a === 'posted') newPost.posted();
    const patch = answered(state, message, deeds, wish);
    if (!patch) return;
    const isEarlier = a === 'dm' && before && state.tab === 'thread';
    const { scrollTop = 0, scrollHeight = 0 } = content() ?? {};
    set(patch);
    // What one reads stays in place.
    if (isEarlier) jump(scrollTop + (content()?.scrollHeight ?? 0) - scrollHeight);
  }

  function onRefusal(msg: unknown) {
    tell(String(msg ?? '') || 'Error', true);
    if (owed.heardRefusal()) return;
    // It is late.
    trade.onErr();
    set(leftIfRefused(state));
  }

  function draw() {
    if (!area?.isConnected || !api) return;
    render(
      <Frame state={state} toast={toast} onTab={go} onTouch={glide.stop}>
        {pageOf(state, acts)}
      </Frame>,
      area,
    );
    api.setHint(hintOf(state));
  }

  function moveSelection(by: number) {
    const { posts, sel, kb } = state;
    const next = clamp(placeOf(posts, sel) + (kb ? by : 0), 0, posts.length - 1);
    set({ sel: posts[next].id, kb: true });
    if (next >= posts.length - 2) acts.loadMore();
    const list = content()?.querySelector<HTMLElement>(`.${styles.feed}`);
    if (list) glide.show(() => placeOfCard(list, state.posts, placeOf(state.posts, state.sel)));
  }

  function turnTab(by: number) {
    const ring: readonly Page[] = TABS;
    const at = ring.indexOf(litTab(state));
    const next = at < 0 ? (by > 0 ? 0 : 3) : (at + by + ring.length) % ring.length;
    go(ring[next]);
  }

  /** Enter does the page's one thing. */
  function enter(): boolean {
    const { tab, posts, sel, kb, profile, detail } = state;
    if (tab === 'feed' && posts.length > 0) {
      if (kb) acts.flip('like', posts[placeOf(posts, sel)].id);
      else set({ kb: true });
    } else if (tab === 'me' && profile?.me) acts.openNewPost();
    else if (tab === 'avpick') avatar.save();
    else if (tab === 'post') newPost.share();
    else if (tab === 'detail' && detail) acts.flip('like', detail.id);
    else return false;
    return true;
  }

  function key(event: KeyboardEvent): boolean {
    const { code, repeat } = event;
    if (code === 'Backspace') return repeat || goBack();
    if (trade.key(event)) return true;
    if (code === 'ArrowLeft' || code === 'ArrowRight') {
      if (!repeat) turnTab(code === 'ArrowLeft' ? -1 : 1);
      return true;
    }
    if (code === 'Enter' || code === 'NumpadEnter') return repeat || enter();
    if (code !== 'ArrowUp' && code !== 'ArrowDown') return false;
    const by = code === 'ArrowDown' ? 1 : -1;
    if (state.tab === 'feed' && state.posts.length > 0) moveSelection(by);
    else if (state.tab === 'avpick' && photos().length > 0) avatar.move(3 * by);
    else if (state.tab === 'post' && photos().length > 0) newPost.move(3 * by);
    else glide.by(by * STEP);
    return true;
  }

  function start(own: HTMLElement, given: AppApi): AppInstance {
    area = own;
    api = given;
    const { tab } = state;
    const isLost = tab === 'detail' || tab === 'thread' || tab === 'post';
    state = { ...state, th: null, found: null, posts: [], loaded: false, bio: null };
    ask({ a: 'feed', mode: state.mode, before: 0 });
    go(isLost ? 'feed' : tab);
    trade.ask();
    tx({ a: 'badges' });
    return {
      update() {
        // What is to be sold may be used up meanwhile.
        if (state.tab === 'post') draw();
      },
      key,
      click() {
        if (state.kb) set({ kb: false });
      },
      wheel: glide.by,
    };
  }

  return {
    app: {
      id: 'tagfeed',
      name: 'Tagfeed',
      icon: <Logo />,
      color: '#0b1a1f',
      keepHint: true,
      render: (own, _, given) => start(own, given),
    },
    onMsg,
    isWaiting: owed.isDue,
  };
}

/** The player whom the page is about is still to come: it can't be scrolled yet. */
const isBare = ({ tab, profile }: TagfeedState) => !profile && (tab === 'me' || tab === 'settings');
const isTrade = ({ answer }: Wish) => answer.startsWith('tp');
/** The newest message of the thread. */
const lastOf = ({ th }: TagfeedState) => th?.list?.at(-1)?.id;
