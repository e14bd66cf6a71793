import { contextOf, createPaintCanvas } from '../paint/paintCanvas';
import { makeSpriteCache } from '../paint/sprayRender';
import { fromB64, renderStrokes, unpackStrokes } from './motif';

export interface MotifTask {
  /** Packed strokes in Base64. */
  data: string;
  /** Edge that the motif was drawn on, m. */
  edge: number;
  /** Edge of the picture, px. */
  size: number;
}

export type MotifAnswer = { picture: ImageBitmap } | { picture?: undefined; error: string };

const getSprite = makeSpriteCache(createPaintCanvas);

/** Answers tasks in their order. */
self.onmessage = ({ data: { data, edge, size } }: MessageEvent<MotifTask>) => {
  try {
    const canvas = createPaintCanvas(size, size);
    renderStrokes(contextOf(canvas), size, size, size / edge, getSprite, unpackStrokes(fromB64(data)));
    const picture = canvas.transferToImageBitmap();
    self.postMessage({ picture } satisfies MotifAnswer, { transfer: [picture] });
  } catch (error) {
    self.postMessage({ error: error instanceof Error ? error.message : String(error) } satisfies MotifAnswer);
  }
};
