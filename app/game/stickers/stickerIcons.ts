import { makeStickerIcon } from '../graffiti/dieCut';
import { toNumber } from '../sim/math';
import type { Message } from '../wire';
import { drawMotif } from './motifPictures';

/** Edge of an icon: shown at about 34 px, and sharp on every display. */
const ICON_PX = 160;
/** A motif without an answer is asked for again after this time, ms. */
const RETRY_MS = 15_000;

export interface StickerIconsEnv {
  /** Puts a message on the `tf` channel. */
  tx(message: { a: string; mid: number }): void;
}

/** Icons of stickers that others offer: each shows its own motif, drawn here from its strokes. */
export function createStickerIcons({ tx }: StickerIconsEnv) {
  /** Finished icons as data URLs by motif id; null: there is none to show. */
  const icons = new Map<number, string | null>();
  const askedAt = new Map<number, number>();
  let error = '';

  function fail(mid: number, text: string): 0 {
    icons.set(mid, null);
    error = text;
    return 0;
  }

  return {
    /** Nothing while the motif is on its way, and where it cannot be drawn. */
    icon(id: unknown): string | null {
      const mid = toNumber(id);
      if (mid < 1) return null;
      const known = icons.get(mid);
      if (known !== undefined) return known;
      const now = performance.now();
      if (now - (askedAt.get(mid) ?? Number.NEGATIVE_INFINITY) > RETRY_MS) {
        askedAt.set(mid, now);
        tx({ a: 'tpart', mid });
      }
      return null;
    },
    /** Takes a `tpart` answer of the `tf` channel. Answers the motif whose icon can be shown by then, or 0. */
    async onMsg(message: Pick<Message, string>): Promise<number> {
      const mid = toNumber(message.mid);
      if (message.a !== 'tpart' || mid < 1) return 0;
      if (message.none || !message.data) return fail(mid, `Server sent no motif for #${mid}`);
      // Drawing may take a while: it is not to be asked for once more meanwhile.
      askedAt.set(mid, Number.POSITIVE_INFINITY);
      try {
        icons.set(mid, makeStickerIcon(await drawMotif(message.data, message.srcM), ICON_PX));
        error = '';
        return mid;
      } catch (cause) {
        return fail(
          mid,
          `Draw failed: ${String(cause instanceof Error ? cause.message : cause).slice(0, 80)}`,
        );
      }
    },
    /** Text of the last failure; empty since a motif was drawn. */
    err: () => error,
  };
}
