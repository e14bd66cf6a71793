import type { Camera } from 'three';
import type { Input } from '../../core/input';
import type { Windows } from '../../core/windows';
import type { Graffiti } from '../../graffiti/graffiti';
import { toNumber } from '../../sim/math';
import { apart } from '../../ui/format';
import { hearKeys } from '../../ui/keyOrder';
import { type ActionKeys, isTyping } from '../../ui/keys';
import { createNotice } from '../../ui/notice';
import type { Toast } from '../../ui/toast';
import { mountView } from '../../ui/view';
import type { Message, Send } from '../../wire';
import { uiConfirm, uiPrompt } from '../dialog';
import type { Rights } from '../rights';
import { LATE_MS, NOTE_MS } from './moderationWindow';
import { pictureOf } from './reading';
import { readWallInfo, type WallAuthor, type WallInfo, type WallStickerInfo } from './wallInfo';
import { WallPanel } from './wallPanel';
import styles from './wallPanel.module.css';

/** How far away a wall can be looked at, m. */
const REACH = 30;
/** How often the data are asked for, and the wall under the crosshair is looked up. */
const MT_REFRESH_MS = 2000;
const MT_FOLLOW_MS = 250;
/** A redraw put off by a press waits until its click has come. */
const AFTER_PRESS_MS = 60;
const MIN_REASON = 3;

export interface WallToolEnv {
  windows: Windows;
  keys: ActionKeys & Pick<Input, 'onPress' | 'releaseInput'>;
  rights: Rights;
  camera: Camera;
  graffiti: Pick<Graffiti, 'pick'>;
  toast: Toast;
  send: Send;
  playing(): boolean;
}

export interface WallTool {
  readonly open: boolean;
  setMt(open: boolean): void;
  mtTick(now: number): void;
  onMt(message: Message): void;
  /** The answer to a kick or a ban. */
  onAnswer(text: string, ok: boolean): void;
}

/** A point on a wall; every wish names the wall that was looked at when it was made. */
interface Spot {
  sid: number;
  u?: number;
  v?: number;
}

export interface Preview {
  uid: number;
  strokes: number;
  src: string | undefined;
}

/** What the panel's buttons do. */
export interface WallActions {
  close(): void;
  refresh(): void;
  evidence(): void;
  wipe(info: WallInfo): void;
  preview(author: WallAuthor): void;
  closePreview(): void;
  remove(author: WallAuthor): void;
  removeSticker(sticker: WallStickerInfo): void;
  kick(author: WallAuthor): void;
  ban(author: WallAuthor): void;
}

/** Shows who has painted the wall under the crosshair, while the game goes on, and cleans it. */
export function createWallTool(env: WallToolEnv): WallTool {
  const { windows, keys, rights, send } = env;
  const view = mountView('modTool', 'window');
  view.root.classList.add(styles.layer);
  const claim = windows.window('modTool', 'nothing', () => (free ? setMt(false) : mtSetFree(true)));
  const notice = createNotice(() => view.shown && draw());
  let free = false;
  let spot: Spot | undefined;
  let info: WallInfo | undefined;
  let preview: Preview | undefined;
  /** The author whose strokes were asked for, and on which wall. */
  let asked: { uid: number; sid: number } | undefined;
  let followedAt = 0;
  let refreshedAt = 0;
  /** When a wall was told to be gone, ms; 0: none. The answer names none, and may be a late one about another wall. */
  let doubtedAt = 0;
  /** A button was pressed on the panel and is still held. */
  let down = false;
  let stale = false;

  const note = (text: string, ok: boolean) => notice.say(text, ok, NOTE_MS);
  const look = () => env.graffiti.pick(env.camera, { x: 0, y: 0 }, REACH);
  const freeKey = () => (keys.isBound('Tab') ? 'Backquote' : 'Tab');

  function mtSend(a: string, fields: object = {}, at = spot) {
    if (at) send({ t: 'mt', a, ...at, ...fields });
  }

  function get(now = performance.now()) {
    refreshedAt = now;
    mtSend('get');
  }

  function setMt(open: boolean) {
    const hit = open && env.playing() && rights.canMt() ? look() : undefined;
    if (open && !hit) {
      env.toast('Aim your crosshair at a paintable wall first');
      return;
    }
    free = false;
    down = false;
    stale = false;
    doubtedAt = 0;
    spot = hit && { sid: hit.sid, u: hit.u, v: hit.v };
    info = undefined;
    preview = undefined;
    notice.clear();
    if (!open) {
      view.hide();
      claim.release();
      return;
    }
    claim.take('nothing');
    followedAt = performance.now();
    view.show();
    draw();
    get();
  }

  function mtSetFree(next: boolean) {
    if (!view.shown) return;
    free = next;
    // The figure goes on walking; the mouse is let go, or paints again.
    claim.take(next ? 'pointer' : 'nothing');
    if (!next && document.activeElement instanceof HTMLElement) document.activeElement.blur();
    draw();
  }

  /** Anything else that takes the mouse ends the look at the wall. */
  const isCovered = () =>
    windows.menuOpen ||
    windows.isOpen('builder') ||
    windows.isOpen('fuel') ||
    (!free && windows.pointerTaken);

  function mtTick(now: number) {
    if (!view.shown) return;
    if (isCovered()) {
      setMt(false);
      return;
    }
    if (doubtedAt > 0 && now - doubtedAt >= LATE_MS) {
      setMt(false);
      env.toast('Wall no longer exists');
      return;
    }
    if (down) return;
    if (now - refreshedAt >= MT_REFRESH_MS) get(now);
    if (free || now - followedAt < MT_FOLLOW_MS) return;
    followedAt = now;
    const hit = look();
    if (!hit) return;
    const isOther = hit.sid !== spot?.sid;
    spot = { sid: hit.sid, u: hit.u, v: hit.v };
    if (!isOther) return;
    doubtedAt = 0;
    preview = undefined;
    get(now);
    draw();
  }

  /** Asks with the held keys let go: the question would swallow their release. */
  function ask(text: string, title: string, okText: string) {
    keys.releaseInput();
    return uiConfirm(text, { title, okText, danger: true });
  }

  /** Where the shown data are from. */
  const place = (): Spot | undefined => (spot?.sid === info?.sid ? spot : info && { sid: info.sid });

  const actions: WallActions = {
    close: () => setMt(false),
    refresh: () => get(),
    evidence: () => mtSend('evidence'),
    async wipe({ oid, mi }) {
      const at = place();
      const question = `Wipe wall ${oid}/${mi}? The base image and all strokes are deleted for good, including who painted what. Use "Save evidence" first if you may need proof.`;
      if (await ask(question, 'Wipe wall', 'Wipe')) mtSend('wipe', {}, at);
    },
    preview({ uid }) {
      const at = place();
      if (!at) return;
      asked = { uid, sid: at.sid };
      mtSend('preview', { uid }, at);
    },
    closePreview() {
      preview = undefined;
      draw();
    },
    async remove({ uid, name, strokes }) {
      const at = place();
      const question = `Remove all ${strokes} live strokes by ${apart(name)} from this wall? Paint that is already baked into the base image stays.`;
      if (await ask(question, 'Remove strokes', 'Remove')) mtSend('remove', { uid }, at);
    },
    async removeSticker({ id, title, author }) {
      const at = place();
      const question = `Remove the sticker "${apart(title)}" by ${apart(author)} from this wall?`;
      if (await ask(question, 'Remove sticker', 'Remove')) mtSend('stk_del', { id }, at);
    },
    async kick({ uid, name }) {
      if (await ask(`Kick ${apart(name)} from the server?`, 'Kick', 'Kick'))
        send({ t: 'mod', a: 'kick', id: uid });
    },
    async ban({ name }) {
      keys.releaseInput();
      const question = `Ban ${apart(name)}. Reason (shown in the ban list):`;
      const answer = await uiPrompt(question, '', { title: 'Ban', okText: 'Ban', danger: true });
      const reason = answer?.trim();
      if (reason === undefined) return;
      if (reason.length < MIN_REASON) note('Please enter a reason', false);
      else send({ t: 'mod', a: 'ban', name, reason });
    },
  };

  const replies: Record<string, (message: Message) => void> = {
    info(message) {
      const heard = readWallInfo(message);
      if (heard.sid !== spot?.sid) return;
      doubtedAt = 0;
      info = heard;
      if (preview && !heard.authors.some(({ uid }) => uid === preview?.uid)) preview = undefined;
    },
    preview(message) {
      const uid = toNumber(message.uid);
      if (asked?.uid !== uid || asked.sid !== spot?.sid) return;
      preview = { uid, strokes: toNumber(message.strokes), src: pictureOf(message) };
    },
    ok: ({ msg }) => note(String(msg ?? ''), true),
    err: ({ msg }) => note(String(msg ?? ''), false),
    gone() {
      if (doubtedAt > 0) return;
      doubtedAt = performance.now();
      get();
    },
  };

  function draw() {
    stale = down;
    if (stale) return;
    view.draw(
      <WallPanel
        {...{ info, preview, free, notice, actions }}
        waiting={info?.sid !== spot?.sid || doubtedAt > 0}
        freeKey={freeKey() === 'Tab' ? 'TAB' : '`'}
        may={(tab) => rights.modTabs.includes(tab)}
      />,
    );
  }

  view.root.addEventListener('mousedown', () => {
    down = true;
  });
  addEventListener('mouseup', () => {
    if (!down) return;
    down = false;
    setTimeout(() => stale && !down && view.shown && draw(), AFTER_PRESS_MS);
  });
  // A turn of the wheel scrolls the panel, not the paint in the hand.
  view.root.addEventListener('wheel', (event) => event.stopPropagation());
  // Before the painting hand, which has a use for the right button.
  keys.onPress((button, target) => {
    if (!free || !(target instanceof Element)) return false;
    if (view.root.contains(target) || target.closest('[data-layer=dialog]')) return button === 'right';
    mtSetFree(false);
    return true;
  }, 'first');
  keys.onKey(
    'KeyP',
    () => {
      if (view.shown) setMt(false);
      else if (rights.canMt() && !windows.pointerTaken) setMt(true);
    },
    { inWindows: true },
  );
  // The key is the panel's alone: it has another meaning for the painting hand.
  hearKeys('window', (event) => {
    const modified = event.ctrlKey || event.altKey || event.metaKey;
    if (!view.shown || event.code !== freeKey() || modified || isTyping(event)) return false;
    event.preventDefault();
    if (event.type === 'keydown' && !event.repeat) mtSetFree(!free);
    return true;
  });

  return {
    get open() {
      return view.shown;
    },
    setMt,
    mtTick,
    onMt(message) {
      const a = String(message.a);
      if (!view.shown || !Object.hasOwn(replies, a)) return;
      replies[a](message);
      if (view.shown) draw();
    },
    onAnswer(text, ok) {
      note(text, ok);
      if (ok) get();
    },
  };
}
