import { catchUp, createPace } from '../paint/paintPace';
import { makeSpriteCache } from '../paint/sprayRender';
import { fromB64, motifEdge, renderSteps, unpackStrokes } from './motif';

/** A smaller edge would ask for more pixels per metre than any sticker has. */
const MIN_EDGE_M = 0.02;

export interface MotifJob {
  /** Packed strokes in Base64. */
  data: string;
  /** Edge that the motif was drawn on, m; missing in old designs. */
  srcM: unknown;
  /** Edge of the picture, px. */
  size: number;
  done(picture: HTMLCanvasElement): void;
  failed(error: unknown): void;
}

export interface MotifPainter {
  paint(job: MotifJob): void;
  /** Goes on with the drawing. */
  tick(): void;
}

/** Draws sticker motifs one after another, for `slice` ms at each tick. */
export function createMotifPainter(slice = 2): MotifPainter {
  const jobs: MotifJob[] = [];
  const getSprite = makeSpriteCache(makeCanvas);
  const pace = createPace();
  let running: ReturnType<typeof start> | undefined;

  function start(job: MotifJob) {
    const picture = makeCanvas(job.size, job.size);
    const context = picture.getContext('2d');
    if (!context) throw new Error('No 2D drawing');
    const pxPerM = job.size / Math.max(motifEdge(job.srcM), MIN_EDGE_M);
    const strokes = unpackStrokes(fromB64(job.data));
    const steps = renderSteps(context, job.size, job.size, pxPerM, getSprite, strokes, pace);
    return { job, picture, context, steps };
  }

  return {
    paint: (job) => {
      jobs.push(job);
    },
    tick() {
      const job = running?.job ?? jobs.shift();
      if (!job) return;
      const end = performance.now() + slice;
      try {
        running ??= start(job);
        while (performance.now() < end) {
          const { picture, context, steps } = running;
          const { done } = steps.next();
          catchUp(pace, context);
          if (!done) continue;
          running = undefined;
          job.done(picture);
          return;
        }
      } catch (error) {
        running = undefined;
        job.failed(error);
      }
    },
  };
}

/** A canvas in memory, like those of the walls: many small stamps and the way back as a file are faster there. */
export function makeCanvas(width: number, height: number): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  canvas.getContext('2d', { willReadFrequently: true });
  return canvas;
}
