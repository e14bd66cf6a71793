import { reachesSurface } from '../paintBounds';
import type { Stroke } from '../StrokeCodec';
import { SPILL_PX } from '../strokeShape';
import type { OwnStroke } from './OwnStroke';
import type { PaintSurface } from './PaintSurface';
import { isBehindScreen } from './paintUpload';
import type { Neighbor } from './paintWork';
import type { ServerPicture } from './ServerPicture';
import type { Overspray } from './seams';

/** Paint that reached over a neighbour's edge before this surface was there. */
export interface Guest extends Neighbor {
  overspray: Overspray;
}

/** Where paint of several surfaces may meet, it is drawn in this order; NaN: it has no place in it. */
export interface Turn {
  /** Strokes that come one by one, on whatever surface, count up. */
  readonly live: number;
  /** When stored strokes were made nobody knows: each has its share of its wall, so neighbours are drawn in step. */
  readonly stored: number;
}

export interface Queued extends Turn {
  readonly paint: Stroke | ServerPicture | Guest | OwnStroke;
  /** Whether it may meet paint of another surface; looked up once. */
  isAtEdge?: boolean;
}

/** Sprayed from afar, mist reaches farther than the margin of a server picture, px. */
const MIST_PX = 3 * SPILL_PX;
/** Server pictures, and what went over an edge before: older than all strokes. */
const OLDEST: Turn = { live: Number.NaN, stored: 0 };
/** Of a single stroke that may be all that is stored. No share of a longer list equals it: the order has no circle. */
const MIDDLE = 0.5 - 1e-9;

let lastLive = 0;

export const nextTurn = (): Turn => ({ live: ++lastLive, stored: Number.NaN });

/** The turns of strokes that came together. `isFirst`: the surface had none before, so even a single one may be stored. */
export function turnsOf(strokes: readonly Stroke[], isLive: boolean, isFirst: boolean): Turn[] {
  if (!isLive) return strokes.map((_, i) => ({ live: Number.NaN, stored: (i + 1) / (strokes.length + 1) }));
  const turn = { live: ++lastLive, stored: isFirst ? MIDDLE : Number.NaN };
  return strokes.map(() => turn);
}

/**
 * Strokes that are being made just now don't wait for walls that are still being loaded, nor these for them. Only behind
 * the loading screen a single one may be a whole wall: there nobody misses it.
 */
export function comesBefore(a: Turn, b: Turn, isLower: boolean): boolean {
  const areStored = Number.isNaN(a.live) && Number.isNaN(b.live);
  const byShare = areStored || (isBehindScreen() && Number.isNaN(a.live - b.live));
  const order = byShare ? a.stored - b.stored : a.live - b.live;
  return order < 0 || (order === 0 && isLower);
}

/** Whether a stroke gets so near to another surface that it may meet mist from there. */
export function getsNear(stroke: Stroke, { W, H, pxPerM, neighbors }: PaintSurface): boolean {
  return neighbors.some(({ surface, ox, oy }) => {
    const [width, height] = [surface.W + 2 * MIST_PX, surface.H + 2 * MIST_PX];
    for (let i = 0; i < stroke.n; i++) {
      if (reachesSurface(stroke, i, W, H, pxPerM, ox + MIST_PX, oy + MIST_PX, width, height)) return true;
    }
    return false;
  });
}

/** Entries done with that are kept before the queue is cut. */
const MAX_DONE = 4096;

/** What is still to be drawn on a surface, in order. The first entry stays until it is done. */
export class PaintQueue {
  private entries: Queued[] = [];
  private done = 0;

  get length(): number {
    return this.entries.length - this.done;
  }

  get first(): Queued | undefined {
    return this.entries[this.done];
  }

  get rest(): Queued[] {
    return this.entries.slice(this.done);
  }

  add(paint: Queued['paint'], { live, stored } = OLDEST): void {
    this.entries.push({ paint, live, stored });
  }

  shift(): void {
    this.done++;
    if (this.length > 0 && this.done < MAX_DONE) return;
    this.entries = this.rest;
    this.done = 0;
  }
}
