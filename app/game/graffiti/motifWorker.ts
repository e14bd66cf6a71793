import { createMotifQueue, type MotifTask } from './motifQueue';

export type MotifAnswer = { id: number } & (
  | { picture: ImageBitmap }
  | { picture?: undefined; error: string }
);

/** Time between two looks at what has arrived, ms. */
const SLICE_MS = 50;

const queue = createMotifQueue();

function fail(id: number, error: unknown): void {
  const text = error instanceof Error ? error.message : String(error);
  self.postMessage({ id, error: text } satisfies MotifAnswer);
}

function draw(): void {
  const until = performance.now() + SLICE_MS;
  while (!queue.isEmpty && performance.now() < until) {
    const ended = queue.step();
    if (!ended) continue;
    if ('error' in ended) {
      fail(ended.id, ended.error);
      continue;
    }
    const picture = ended.picture.transferToImageBitmap();
    self.postMessage({ id: ended.id, picture } satisfies MotifAnswer, { transfer: [picture] });
  }
  if (!queue.isEmpty) setTimeout(draw);
}

self.onmessage = ({ data }: MessageEvent<MotifTask>) => {
  const isIdle = queue.isEmpty;
  try {
    queue.add(data);
    if (isIdle) setTimeout(draw);
  } catch (error) {
    fail(data.id, error);
  }
};
