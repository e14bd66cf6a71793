import { contextOf, createPaintCanvas } from '../paint/paintCanvas';
import { catchUp, createPace, STAMP_PX } from '../paint/paintPace';
import { decodeStrokeStandalone, MARKER_CAP, type Stroke } from '../paint/StrokeCodec';
import { makeSpriteCache } from '../paint/sprayRender';
import { distanceOf, pixelX, pixelY, SPREAD } from '../paint/strokeShape';
import { drawInParts, fromB64, unpackStrokes } from './motif';

export interface MotifTask {
  id: number;
  /** Packed strokes in Base64. */
  data: string;
  /** Edge that the motif was drawn on, m. */
  edge: number;
  /** Edge of the picture, px. */
  size: number;
}

interface Drawing {
  id: number;
  effort: number;
  /** Draws up to the next pause; in the end it answers the picture. */
  parts: Generator<void, OffscreenCanvas>;
}

const getSprite = makeSpriteCache(createPaintCanvas);

/**
 * Sticker motifs on their way. Most take a moment, but a design may hold a minute of work, and dozens of those may hang
 * on one wall: the easiest one is always drawn first, and what comes in between two parts of another passes it.
 */
export function createMotifQueue() {
  const waiting: Drawing[] = [];
  return {
    get isEmpty() {
      return waiting.length === 0;
    },
    /** Fails for damaged data. */
    add({ id, data, edge, size }: MotifTask): void {
      const strokes = unpackStrokes(fromB64(data)).map(decodeStrokeStandalone);
      const effort = strokes.reduce((sum, stroke) => sum + effortOf(stroke, size, size / edge), 0);
      const harder = waiting.findIndex((other) => other.effort > effort);
      const drawing = { id, effort, parts: drawMotif(strokes, size, size / edge) };
      waiting.splice(harder < 0 ? waiting.length : harder, 0, drawing);
    },
    /** Draws for about half a millisecond; answers a motif that is finished with that, or can't be drawn. */
    step(): { id: number; picture: OffscreenCanvas } | { id: number; error: unknown } | undefined {
      const [{ id, parts }] = waiting;
      try {
        const { done, value } = parts.next();
        if (!done) return undefined;
        waiting.shift();
        return { id, picture: value };
      } catch (error) {
        waiting.shift();
        return { id, error };
      }
    },
  };
}

function* drawMotif(strokes: readonly Stroke[], size: number, pxPerM: number) {
  const canvas = createPaintCanvas(size, size);
  const context = contextOf(canvas);
  const pace = createPace();
  for (const stroke of strokes) {
    for (const _ of drawInParts(context, size, size, pxPerM, getSprite, stroke, pace)) {
      catchUp(pace, context);
      yield;
    }
  }
  return canvas;
}

/** About the pixels that a stroke will cover, as the pace counts them. */
function effortOf(stroke: Stroke, size: number, pxPerM: number): number {
  const { cap, n, pts } = stroke;
  let pixels = 0;
  for (let i = 0; i < n; i++) {
    const from = Math.max(0, i - 1);
    const spread = cap === MARKER_CAP ? 0 : pts[i * 3 + 2] * SPREAD;
    const radius = Math.min((stroke.size * 0.001 + spread) * pxPerM, size);
    const dx = pixelX(stroke, i, size) - pixelX(stroke, from, size);
    const dy = pixelY(stroke, i, size) - pixelY(stroke, from, size);
    const stamps = 1 + distanceOf(dx, dy) / Math.max(0.75, 0.3 * radius);
    pixels += stamps * (4 * radius * radius + STAMP_PX);
  }
  return pixels;
}
