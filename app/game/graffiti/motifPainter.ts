import { drawingSurface } from '../models/surface';
import { motifEdge } from './motif';
import type { MotifTask } from './motifQueue';
import type { MotifAnswer } from './motifWorker';
import MotifWorker from './motifWorker?worker&inline';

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
}

/** Draws sticker motifs, the easiest first. A full design takes seconds, so a worker does it and no frame waits. */
export function createMotifPainter(): MotifPainter {
  const waiting = new Map<number, MotifJob>();
  let lastId = 0;
  let worker: Worker | undefined;

  function start(): Worker {
    const started = new MotifWorker();
    started.onmessage = ({ data }: MessageEvent<MotifAnswer>) => {
      const job = waiting.get(data.id);
      waiting.delete(data.id);
      if (!data.picture) job?.failed(new Error(data.error));
      else job?.done(toCanvas(data.picture));
    };
    started.onerror = ({ message }) => {
      worker = undefined;
      const jobs = [...waiting.values()];
      waiting.clear();
      for (const { failed } of jobs) failed(new Error(message));
    };
    return started;
  }

  return {
    paint(job) {
      worker ??= start();
      waiting.set(++lastId, job);
      const { data, srcM, size } = job;
      const edge = Math.max(motifEdge(srcM), MIN_EDGE_M);
      worker.postMessage({ id: lastId, data, edge, size } satisfies MotifTask);
    },
  };
}

function toCanvas(picture: ImageBitmap): HTMLCanvasElement {
  const { canvas, context } = drawingSurface(picture.width, picture.height)!;
  context.drawImage(picture, 0, 0);
  picture.close();
  return canvas;
}
