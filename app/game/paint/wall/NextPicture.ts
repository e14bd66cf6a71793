import type { Bounds } from '../paintBounds';
import { contextOf, createPaintCanvas } from '../paintCanvas';
import { ChangedParts } from './changedParts';
import { hold } from './paintMemory';
import type { Sheet } from './paintWork';

type Context = OffscreenCanvasRenderingContext2D;

/** So long after the last use a canvas is kept for the next one, ms: making one takes ten times as long as a copy. */
const SPARE_MS = 5000;

let spare: Context | null = null;
let sparedAt = 0;

/** What others paint while own strokes lie over it: begins as a copy of the shown picture and later takes its place. */
export class NextPicture implements Sheet {
  readonly beganAt = performance.now();
  /** Where it shows something else than the shown picture. */
  readonly changed: ChangedParts;
  /** To draw on it what is seen already: marked as well, the whole wall would be sent to the graphics card. */
  readonly unmarked: Sheet = { use: () => this.context, mark() {} };

  private readonly context: Context;

  /** Begins with what is on a canvas, stretched to the size of its surface. */
  constructor(canvas: OffscreenCanvas, { W, H }: { W: number; H: number }) {
    this.changed = new ChangedParts(W, H);
    this.context = takeCanvas(W, H);
    this.context.globalCompositeOperation = 'copy';
    this.context.drawImage(canvas, 0, 0, W, H);
    this.context.globalCompositeOperation = 'source-over';
    // Until the copy is made, whatever is drawn on the shown picture would make another one first.
    this.context.getImageData(0, 0, 1, 1);
  }

  use(): Context {
    return this.context;
  }

  mark(place: Readonly<Bounds>): void {
    this.changed.add(place);
  }

  markAll(): void {
    const { width, height } = this.context.canvas;
    this.mark({ x0: 0, y0: 0, x1: width, y1: height });
  }
}

function takeCanvas(width: number, height: number): Context {
  const kept = spare;
  if (kept?.canvas.width === width && kept.canvas.height === height) {
    spare = null;
    return kept;
  }
  hold(width * height * 4, 1);
  return contextOf(createPaintCanvas(width, height));
}

/** Takes back a canvas that isn't needed any more. */
export function keepSpare(context: Context): void {
  dropSpare();
  spare = context;
  sparedAt = performance.now();
}

/** Frees the canvas that is kept when nobody has needed it for a while. */
export function tidySpare(now: number): void {
  if (now - sparedAt >= SPARE_MS) dropSpare();
}

function dropSpare(): void {
  if (!spare) return;
  const { canvas } = spare;
  hold(-canvas.width * canvas.height * 4, -1);
  // Without a size the memory goes at once, not with the next garbage collection.
  canvas.width = canvas.height = 0;
  spare = null;
}
