import type { PerspectiveCamera } from 'three';
import { toNumber } from '../sim/math';
import type { Message, Send } from '../wire';
import { iconSize, makeStickerIcon } from './dieCut';
import { motifOf, type StickerEntry } from './gearItems';
import type { MotifPainter } from './motifPainter';
import type { SurfaceHit } from './picking';
import { createStickerPreview, type MotifPicture } from './stickerPreview';

/** Turn of a sticker with each notch of the wheel, degrees. */
const STICK_STEP = 15;
/** Edge on the wall when the server names none, m. */
const STICK_M = 0.25;
const STICK_GAP_MS = 700;
const NOTE_MS = 3500;
const MOTIF_PX = 384;
/** A motif that did not come is asked for again after this time. */
const RETRY_MS = 15_000;

type Art = { state: 'waiting'; askedAt: number } | { state: 'bad' } | ({ state: 'ready' } & MotifPicture);

interface StickerItem {
  id: number;
  paint?: unknown;
}

/** The line below the card. */
export interface Note {
  text: string;
  /** Tells of something done, not of something wrong. */
  isGood: boolean;
}

export const NO_NOTE: Note = { text: '', isGood: false };

export interface HandStickerEnv {
  send: Send;
  camera: PerspectiveCamera;
  painter: MotifPainter;
  online(): boolean;
  /** The sticker in hand. */
  sticker(): StickerEntry | undefined;
  now(): number;
  redraw(): void;
}

export type HandSticker = ReturnType<typeof createHandSticker>;

/** The sticker in the player's hand: its motif, its preview on the wall, and sticking it there. */
export function createHandSticker(env: HandStickerEnv) {
  const { send, painter, sticker } = env;
  const arts = new Map<string, Art>();
  /** Item ids whose motif was asked for, with the motif's key. */
  const pending = new Map<number, string>();
  const icons = new Map<string, string>();
  const preview = createStickerPreview(env.camera);
  let artHook = () => {};
  let rotation = 0;
  let lastTry = Number.NEGATIVE_INFINITY;
  let note: Note = NO_NOTE;
  let noteTimer: ReturnType<typeof setTimeout> | undefined;

  const keyOf = (id: number, mid: number) => (mid > 0 ? `m${mid}` : `i${id}`);

  function stickerArtOf(id: number, mid: number): MotifPicture | undefined {
    const key = keyOf(id, mid);
    const art = arts.get(key);
    if (art?.state === 'ready') return art;
    const now = env.now();
    const isWaiting = art?.state === 'waiting' && now - art.askedAt < RETRY_MS;
    if (art?.state === 'bad' || isWaiting || !env.online()) return undefined;
    arts.set(key, { state: 'waiting', askedAt: now });
    pending.set(id, key);
    send({ t: 'sticker', a: 'art', id });
    return undefined;
  }

  function stickerArtIn(message: Message) {
    const id = toNumber(message.id, Number.NaN);
    const key = pending.get(id);
    if (key === undefined) return;
    pending.delete(id);
    // Drawing may take a while: it is not to be asked for once more meanwhile.
    arts.set(key, { state: 'waiting', askedAt: Number.POSITIVE_INFINITY });
    const stickM = toNumber(message.sizeM);
    painter.paint({
      data: String(message.data ?? ''),
      srcM: message.srcM,
      size: MOTIF_PX,
      done(picture) {
        arts.set(key, { state: 'ready', picture, stickM: stickM > 0 ? stickM : STICK_M });
        artHook();
        if (sticker()) env.redraw();
      },
      failed: () => arts.set(key, { state: 'bad' }),
    });
  }

  function stickSay(text: unknown, isGood = false) {
    clearTimeout(noteTimer);
    note = { text: String(text ?? '').slice(0, 120), isGood };
    if (note.text) noteTimer = setTimeout(stickSay, NOTE_MS, '');
    if (sticker()) env.redraw();
  }

  function tryStick(hit: SurfaceHit | undefined) {
    const held = sticker();
    const now = env.now();
    if (!held || !env.online() || now - lastTry < STICK_GAP_MS) return;
    lastTry = now;
    if (!hit) {
      stickSay('Aim at a wall first');
      return;
    }
    const { sid, u, v, w, h } = hit;
    send({ t: 'sticker', a: 'stick', id: held.id, sid, u, v, w, h, rot: rotation });
  }

  return {
    get rotation() {
      return rotation;
    },
    get note() {
      return note;
    },
    rotate(dir: number) {
      rotation = (rotation + Math.sign(dir) * STICK_STEP + 360) % 360;
      env.redraw();
    },
    tryStick,
    showPreview(hit: SurfaceHit | undefined) {
      const held = sticker();
      const art = held && stickerArtOf(held.id, held.mid);
      if (hit && art) preview.show(hit, art, rotation);
      else preview.hide();
    },
    hidePreview: preview.hide,
    /** Every `sticker` message of the server. */
    onMessage(message: Message) {
      if (message.a === 'art') stickerArtIn(message);
      else stickSay(message.msg, message.a === 'ok');
    },
    setArtHook(hook: () => void) {
      artHook = hook;
    },
    /** Picture of a finished sticker for the windows; none until its motif has come. */
    stickerIcon(item: StickerItem | null | undefined, iconScale?: number): string | undefined {
      if (!item?.id) return undefined;
      const mid = motifOf(item);
      const size = iconSize(iconScale);
      const key = `${keyOf(item.id, mid)} ${size}`;
      const known = icons.get(key);
      if (known) return known;
      const art = stickerArtOf(item.id, mid);
      if (!art) return undefined;
      try {
        const icon = makeStickerIcon(art.picture, size);
        icons.set(key, icon);
        return icon;
      } catch {
        return undefined;
      }
    },
  };
}
