import { encodeStrokeStandalone, markErase, type Stroke, strokeSeed } from '../StrokeCodec';
import type { LinkOffset } from './paintLink';
import { StoredPicture } from './StoredPicture';

/** Stands for a server picture, of which a surface has one at most. */
const PICTURE = -1;

/** Own paint that reached over an edge: a stroke's bytes, or the server picture of older strokes. */
export interface Overspray {
  paint: Uint8Array | StoredPicture;
  stamp: PaintStamp;
}

/** Tells a piece of a surface's paint from all others: equal strokes are counted, pictures have a version. */
export interface PaintStamp {
  key: number;
  nth: number;
}

/** Paint of one other surface. */
interface ForeignPaint {
  /** Where it lies on this one. */
  place: LinkOffset;
  /** How often each stroke is shown. */
  times: Map<number, number>;
  /** The last picture and what came since, oldest first. */
  paint: Overspray[];
}

/**
 * Paint that crosses a seam is stored with one panel and drawn on both. So each keeps what went over its edges, for
 * panels that load later, and knows what it shows of others, as they may load again and bring the same paint.
 */
export class Seams {
  /** Oldest first. */
  readonly given: Overspray[] = [];
  private readonly times = new Map<number, number>();
  /** By the surface it belongs to. */
  private readonly shown = new Map<number, ForeignPaint>();

  stampOf(stroke: Stroke): PaintStamp {
    const key = keyOf(stroke);
    return { key, nth: (this.times.get(key) ?? 0) + 1 };
  }

  /** Keeps paint that went over an edge. */
  give(overspray: Overspray): void {
    this.times.set(overspray.stamp.key, overspray.stamp.nth);
    this.given.push(overspray);
  }

  /** Whether this surface shows that paint of another one. */
  shows(surfaceId: number, { key, nth }: PaintStamp): boolean {
    const times = this.shown.get(surfaceId)?.times.get(key);
    return times !== undefined && (key === PICTURE ? times === nth : times >= nth);
  }

  /** Whether that paint can be laid on as it is. A newer picture also holds what is shown already. */
  lacks(surfaceId: number, stamp: PaintStamp): boolean {
    return !this.shows(surfaceId, stamp) && (stamp.key !== PICTURE || !this.shown.has(surfaceId));
  }

  /** A wall that comes back after it was deleted has another number, but lies where it was, with the same paint. */
  meet(surfaceId: number, { ox, oy }: LinkOffset): void {
    if (this.shown.has(surfaceId)) return;
    const foreign = [...this.shown.values()].find(({ place }) => place.ox === ox && place.oy === oy);
    if (foreign) this.shown.set(surfaceId, foreign);
  }

  show(surfaceId: number, place: LinkOffset, overspray: Overspray): void {
    const { key, nth } = overspray.stamp;
    const foreign: ForeignPaint = this.shown.get(surfaceId) ?? { place, times: new Map(), paint: [] };
    this.shown.set(surfaceId, foreign);
    foreign.times.set(key, nth);
    if (key === PICTURE) foreign.paint.length = 0;
    foreign.paint.push(overspray);
  }

  shownOf(surfaceId: number): readonly Overspray[] {
    return this.shown.get(surfaceId)?.paint ?? [];
  }
}

export const stampOfPicture = (version: number): PaintStamp => ({ key: PICTURE, nth: version });

export function oversprayOf(paint: Stroke | StoredPicture, stamp: PaintStamp): Overspray {
  if (paint instanceof StoredPicture) return { paint, stamp };
  const bytes = encodeStrokeStandalone(paint);
  return { paint: paint.erase ? markErase(bytes) : bytes, stamp };
}

/** The same for equal strokes. */
export function keyOf(stroke: Stroke): number {
  const { cap, flow, n, pts, tilt, erase } = stroke;
  let hash = strokeSeed(stroke) ^ (cap << 16) ^ (flow << 8) ^ n ^ (erase ? 1 << 30 : 0);
  const mix = (value: number) => {
    hash = Math.imul(hash ^ value, 0x01000193);
  };
  for (let i = 0; i < n * 3; i++) mix(pts[i]);
  if (tilt) for (let i = 0; i < n * 2; i++) mix(tilt[i]);
  return hash >>> 0;
}
