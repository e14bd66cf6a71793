import { drawingSurface } from './surface';

/** A picture in the upper left corner of a canvas. */
export interface Painted {
  canvas: HTMLCanvasElement;
  /** Drawn size in pixels. */
  from: readonly [width: number, height: number];
  /** Size of the finished picture. */
  to: readonly [width: number, height: number];
}

/** Turns what a canvas shows at the call into a PNG address. */
export type Encoder = (painted: Painted) => Promise<string | null>;

interface Task {
  id: number;
  bitmap: ImageBitmap;
  width: number;
  height: number;
}

interface Answer {
  id: number;
  /** None: it failed. */
  picture?: string;
}

interface Waiting {
  resolve(picture: string): void;
  reject(reason: unknown): void;
}

/**
 * Scaling and packing a picture takes ten times as long as drawing it: a worker does it, so that no frame
 * waits. Where no worker can be had, it is done here.
 */
export function createEncoder(): Encoder {
  const waiting = new Map<number, Waiting>();
  let worker: Worker | null | undefined;
  let last = 0;

  function start(): Worker | null {
    try {
      const address = URL.createObjectURL(new Blob([`(${encodeTasks})()`], { type: 'text/javascript' }));
      const started = new Worker(address);
      started.onmessage = ({ data }: MessageEvent<Answer>) => {
        const task = waiting.get(data.id);
        waiting.delete(data.id);
        if (data.picture) task?.resolve(data.picture);
        else task?.reject(new Error('No picture'));
      };
      started.onerror = (event) => {
        worker = null;
        for (const { reject } of waiting.values()) reject(event.message);
        waiting.clear();
      };
      return started;
    } catch {
      return null;
    }
  }

  return async (painted) => {
    if (worker === undefined) worker = start();
    if (!worker) return encodeNow(painted);
    const [width, height] = painted.to;
    const bitmap = await createImageBitmap(painted.canvas, 0, 0, ...painted.from);
    if (!worker) throw new Error('No worker');
    const id = ++last;
    const answer = new Promise<string>((resolve, reject) => waiting.set(id, { resolve, reject }));
    worker.postMessage({ id, bitmap, width, height } satisfies Task, [bitmap]);
    return answer;
  };
}

let reducer: ReturnType<typeof drawingSurface>;

/** The same at once. Scaled once, in high quality: browsers scale small pictures poorly. */
export function encodeNow({ canvas, from, to }: Painted): string | null {
  reducer ??= drawingSurface(...to, true);
  if (!reducer) return null;
  [reducer.canvas.width, reducer.canvas.height] = to;
  reducer.context.imageSmoothingQuality = 'high';
  reducer.context.drawImage(canvas, 0, 0, ...from, 0, 0, ...to);
  return reducer.canvas.toDataURL('image/png');
}

/** Runs in the worker from its text: it can use nothing from this file. */
function encodeTasks() {
  self.onmessage = async ({ data: { id, bitmap, width, height } }: MessageEvent<Task>) => {
    try {
      const canvas = new OffscreenCanvas(width, height);
      const context = canvas.getContext('2d')!;
      context.imageSmoothingQuality = 'high';
      context.drawImage(bitmap, 0, 0, width, height);
      bitmap.close();
      const blob = await canvas.convertToBlob({ type: 'image/png' });
      const reader = new FileReader();
      reader.onloadend = () => self.postMessage({ id, picture: reader.result });
      reader.readAsDataURL(blob);
    } catch {
      self.postMessage({ id });
    }
  };
}
