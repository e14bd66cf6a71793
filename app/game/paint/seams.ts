import { encodeStrokeStandalone, markErase, type Stroke, strokeSeed } from './StrokeCodec';

/** Stands for a server picture, of which a surface has one at most. */
const PICTURE = -1;

/** Own paint that reached over an edge: a stroke's bytes, or the server picture of older strokes. */
export interface Overspray {
  paint: Uint8Array | Blob;
  stamp: PaintStamp;
}

/** Tells a piece of a surface's paint from all others: equal strokes are counted. */
export interface PaintStamp {
  key: number;
  nth: number;
}

/**
 * Paint that crosses a seam is stored with one panel and drawn on both. So each keeps what went over its edges, for
 * panels that load later, and knows what it shows of others, as they may load again and bring the same paint.
 */
export class Seams {
  /** Oldest first. */
  readonly given: Overspray[] = [];
  private readonly times = new Map<number, number>();
  /** How often each stroke is shown, by the surface it belongs to. */
  private readonly shown = new Map<number, Map<number, number>>();

  stampOf(stroke: Stroke): PaintStamp {
    const key = keyOf(stroke);
    return { key, nth: (this.times.get(key) ?? 0) + 1 };
  }

  /** Keeps paint that went over an edge. */
  give(paint: Stroke | Blob, stamp: PaintStamp): Overspray {
    const overspray = { paint: paint instanceof Blob ? paint : bytesOf(paint), stamp };
    this.times.set(stamp.key, stamp.nth);
    this.given.push(overspray);
    return overspray;
  }

  /** Whether this surface shows that paint of another one. A picture holds strokes that came before it. */
  shows(surfaceId: number, { key, nth }: PaintStamp): boolean {
    const strokes = this.shown.get(surfaceId);
    return strokes !== undefined && (key === PICTURE || (strokes.get(key) ?? 0) >= nth);
  }

  show(surfaceId: number, { key, nth }: PaintStamp): void {
    const strokes = this.shown.get(surfaceId) ?? new Map<number, number>();
    this.shown.set(surfaceId, strokes.set(key, nth));
  }
}

export const PICTURE_STAMP: PaintStamp = { key: PICTURE, nth: 1 };

function bytesOf(stroke: Stroke): Uint8Array {
  const bytes = encodeStrokeStandalone(stroke);
  return stroke.erase ? markErase(bytes) : bytes;
}

function keyOf(stroke: Stroke): number {
  const { cap, flow, n, pts, tilt, erase } = stroke;
  let hash = strokeSeed(stroke) ^ (cap << 16) ^ (flow << 8) ^ n ^ (erase ? 1 << 30 : 0);
  const mix = (value: number) => {
    hash = Math.imul(hash ^ value, 0x01000193);
  };
  for (let i = 0; i < n * 3; i++) mix(pts[i]);
  if (tilt) for (let i = 0; i < n * 2; i++) mix(tilt[i]);
  return hash >>> 0;
}
