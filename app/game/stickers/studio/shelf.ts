import { fromB64, motifEdge, packStrokes, STICKER_SIZES, toB64, unpackStrokes } from '../../graffiti/motif';
import { decodeStrokeStandalone } from '../../paint/StrokeCodec';
import { toNumber } from '../../sim/math';
import type { StationLink } from '../../stations/station';
import { apart } from '../../ui/format';
import { createWish } from '../../ui/wish';
import type { Message } from '../../wire';
import { type DesignEntry, readDesigns } from '../designs';

/** The design on the table, beside its strokes. */
export interface Design {
  /** The server's id; null: never saved, or deleted since. */
  id: number | null;
  name: string;
}

export interface LoadedDesign {
  strokes: Uint8Array[];
  /** m */
  edge: number;
}

/** A design that outlives the page, as text. */
export interface DesignDraft extends Design {
  /** m */
  edge: number;
  data: string;
  /** Strokes that the server had of it. */
  saved?: number;
}

export interface ShelfEnv {
  send: StationLink['send'];
  say(text: string, ok: boolean): void;
  /** Another design came from the server. */
  loaded(design: LoadedDesign): void;
  saved(): void;
  redraw(): void;
}

/** How long the answer to Save is waited for, ms. */
const SAVE_TIME = 15_000;
const UNSENT = 'Not connected to the server';

/** The player's designs on the server, and which of them is on the table. */
export function createShelf({ send, say, loaded, saved, redraw }: ShelfEnv) {
  let design: Design = { id: null, name: '' };
  let list: readonly DesignEntry[] = [];
  let sizes = STICKER_SIZES;
  const limits = { max: 12, maxStrokes: 500, maxBytes: 150_000 };
  /** What was sent to be saved last: the id in the answer is its own, whatever lies on the table by then. */
  let sent: Design | null = null;
  const refuse = (text: string) => say(text, false);
  const saving = createWish(refuse, SAVE_TIME);
  /** Design that was asked for last and not given up since. */
  let asked: number | null = null;

  function takeList({ designs, sizes: offered, max, maxStrokes, maxBytes }: Message) {
    if (Array.isArray(offered)) {
      const usable = offered.map(Number).filter((size) => size > 0 && size <= 0.5);
      if (usable.length > 0) sizes = usable;
    }
    if (toNumber(max) > 0) {
      limits.max = toNumber(max);
      limits.maxStrokes = toNumber(maxStrokes) || limits.maxStrokes;
      limits.maxBytes = toNumber(maxBytes) || limits.maxBytes;
    }
    if (Array.isArray(designs)) {
      list = readDesigns(designs);
      if (!list.some(({ id }) => id === design.id)) design.id = null;
    }
  }

  const savedStrokes = (id: number | null) => list.find((entry) => entry.id === id)?.strokes;

  return {
    limits: limits as Readonly<typeof limits>,
    get design(): Readonly<Design> {
      return design;
    },
    get list() {
      return list;
    },
    get sizes() {
      return sizes;
    },
    get isSaving() {
      return saving.underWay;
    },
    rename(name: string) {
      design.name = name;
      redraw();
    },
    /** Puts an empty sheet on the table. */
    startNew() {
      design = { id: null, name: '' };
      asked = null;
    },
    /** All that it takes to go on with the design another time. */
    keep(strokes: readonly Uint8Array[], edge: number): DesignDraft {
      return { ...design, edge, data: toB64(packStrokes(strokes)), saved: savedStrokes(design.id) };
    },
    goOn({ id, name, edge, data, saved: known }: DesignDraft) {
      const strokes = unpack(data);
      const now = savedStrokes(id);
      // Where the server has another one by now, that one stays: this becomes a design of its own.
      design = { id: now === known || now === strokes.length ? id : null, name };
      loaded({ strokes, edge });
    },
    /** Whoever draws on keeps what he has: a design asked for before comes too late. */
    forgetOpen() {
      asked = null;
    },
    save(strokes: readonly Uint8Array[], sizeM: number) {
      const name = design.name.trim() || 'Design';
      saving.make(() => {
        const data = toB64(packStrokes(strokes));
        const isSent = send('sd_save', { did: design.id, name, sizeM, data });
        if (isSent) sent = design;
        return isSent;
      });
      redraw();
    },
    open(id: number) {
      if (send('sd_load', { did: id })) asked = id;
      else refuse(UNSENT);
    },
    remove(id: number) {
      if (!send('sd_del', { did: id })) refuse(UNSENT);
    },
    /** Save is free again: the server refused something, or the window closes. */
    stopWaiting: saving.answered,

    /** The `sticker_pc` dialog, or `sd_list`. */
    onList(message: Message) {
      takeList(message);
      redraw();
    },
    /** `sd_saved` */
    onSaved(message: Message) {
      const wasSent = sent;
      sent = null;
      saving.answered();
      if (wasSent) wasSent.id = toNumber(message.did) || null;
      takeList(message);
      if (wasSent) saved();
      redraw();
    },
    /** `sd_data` */
    onData({ did, name, sizeM, data }: Message) {
      const id = toNumber(did);
      if (id !== asked) return;
      asked = null;
      let strokes: Uint8Array[];
      try {
        strokes = unpack(String(data));
        strokes.forEach(decodeStrokeStandalone);
      } catch {
        say('This design is damaged', false);
        return;
      }
      design = { id, name: String(name ?? '') };
      loaded({ strokes, edge: motifEdge(sizeM) });
      say(`Loaded ${design.name ? apart(design.name) : 'design'}`, true);
    },
  };
}

const unpack = (data: string) => unpackStrokes(fromB64(data)).map((stroke) => stroke.slice());
