import { drawInParts } from '../../graffiti/motif';
import { contextOf, createPaintCanvas } from '../../paint/paintCanvas';
import type { PaintContext } from '../../paint/paintContext';
import { catchUp, createPace } from '../../paint/paintPace';
import { decodeStrokeStandalone, type Stroke } from '../../paint/StrokeCodec';
import { drawStrokePoint, makeSpriteCache } from '../../paint/sprayRender';
import type { Random } from '../../sim/random';

/** Edge of the canvas, px. */
export const CANVAS_PX = 640;
/** A picture is kept every so many strokes; so many at most are drawn again when one is taken back. */
const PICTURE_STEP = 8;
/** The same while the window is closed: a full design would hold 100 MB. */
const RESTING_STEP = 64;
/** A long design is drawn in slices of this length, one in each frame; ms. */
const SLICE_MS = 20;

export type CanvasContext = PaintContext & {
  readonly canvas: CanvasImageSource;
  globalCompositeOperation: string;
  clearRect(x: number, y: number, width: number, height: number): void;
  getImageData(x: number, y: number, width: number, height: number): unknown;
};

/** The canvas under the pen. It knows pictures of earlier states, so that taking a stroke back redraws no others. */
export interface Paper {
  /** Shows another design. The list stays the caller's: it is read again at each `refresh`. */
  load(strokes: readonly Uint8Array[], edge: number): void;
  /** Follows strokes that were taken off the end of the list or put there, and drops a live one. */
  refresh(): void;
  /** A stroke begins on top of the list's strokes. */
  begin(): void;
  drawPoint(stroke: Stroke, i: number, random: Random): void;
  /** The live stroke is now the last one of the list. */
  end(): void;
  /** Nobody looks until the next `refresh`: stops drawing and gives back most of the memory. */
  rest(): void;
}

export function createPaper(context: CanvasContext): Paper {
  const getSprite = makeSpriteCache(createPaintCanvas);
  /** By the number of strokes that they show. */
  const pictures = new Map<number, OffscreenCanvas>();
  const spare: OffscreenCanvas[] = [];
  let strokes: readonly Uint8Array[] = [];
  let pxPerM = CANVAS_PX;
  /** Strokes on the canvas. */
  let drawn = 0;
  /** The next one, begun in an earlier slice. */
  let half: Generator | undefined;
  const pace = createPace();
  /** A live stroke lies above them. */
  let isCovered = false;
  /** Points of the live stroke that wait for strokes below them. */
  const late: (() => void)[] = [];
  let frame = 0;

  function drop(unwanted: (count: number) => boolean) {
    for (const [count, picture] of pictures) {
      if (!unwanted(count)) continue;
      pictures.delete(count);
      if (spare.length < PICTURE_STEP) spare.push(picture);
      else free(picture);
    }
  }

  function keep() {
    if (pictures.has(drawn)) return;
    // Of the others, those that the next presses on Undo will want stay.
    drop((count) => count % PICTURE_STEP !== 0 && (count > drawn || count < drawn - PICTURE_STEP));
    const picture = spare.pop() ?? createPaintCanvas(CANVAS_PX, CANVAS_PX);
    const copy = contextOf(picture);
    copy.globalCompositeOperation = 'copy';
    copy.drawImage(context.canvas, 0, 0);
    pictures.set(drawn, picture);
  }

  /** Goes back to the last picture that shows none but the list's strokes. */
  function restore() {
    let best = 0;
    for (const count of pictures.keys()) if (count <= strokes.length) best = Math.max(best, count);
    if (!isCovered && drawn <= strokes.length && best <= drawn) return;
    context.clearRect(0, 0, CANVAS_PX, CANVAS_PX);
    const picture = pictures.get(best);
    if (picture) context.drawImage(picture, 0, 0, CANVAS_PX, CANVAS_PX);
    drawn = best;
    isCovered = false;
  }

  function drawMissing(until: number) {
    cancelAnimationFrame(frame);
    while (drawn < strokes.length) {
      if (performance.now() > until) {
        frame = requestAnimationFrame(() => drawMissing(performance.now() + SLICE_MS));
        return;
      }
      const stroke = () => decodeStrokeStandalone(strokes[drawn]);
      half ??= drawInParts(context, CANVAS_PX, CANVAS_PX, pxPerM, getSprite, stroke(), pace);
      const { done } = half.next();
      catchUp(pace, context);
      if (!done) continue;
      half = undefined;
      drawn++;
      if (drawn % PICTURE_STEP === 0 || strokes.length - drawn < PICTURE_STEP) keep();
    }
    for (const draw of late.splice(0)) draw();
  }

  function refresh() {
    late.length = 0;
    isCovered ||= half !== undefined;
    half = undefined;
    restore();
    drawMissing(performance.now() + SLICE_MS);
  }

  return {
    load(list, edge) {
      strokes = list;
      pxPerM = CANVAS_PX / edge;
      drop(() => true);
      isCovered = true;
      refresh();
    },
    refresh,
    begin() {
      // What was taken back is drawn over now.
      drop((count) => count > strokes.length);
      isCovered = true;
    },
    drawPoint(stroke, i, random) {
      const draw = () => drawStrokePoint(context, CANVAS_PX, CANVAS_PX, pxPerM, getSprite, stroke, i, random);
      if (drawn < strokes.length) late.push(draw);
      else draw();
    },
    end() {
      isCovered = false;
      if (late.length > 0) {
        // It is drawn with the others.
        late.length = 0;
        return;
      }
      drawn = strokes.length;
      keep();
    },
    rest() {
      cancelAnimationFrame(frame);
      drop((count) => count % RESTING_STEP !== 0 && count <= drawn - PICTURE_STEP);
      for (const picture of spare.splice(0)) free(picture);
    },
  };
}

/** Without a size the memory goes at once, not with the next garbage collection. */
function free(picture: OffscreenCanvas) {
  picture.width = picture.height = 0;
}
