import { createMotifPainter } from '../graffiti/motifPainter';

/** Edge of a picture, px. */
const MOTIF_PX = 512;

const painter = createMotifPainter();

/** Draws a motif from its packed strokes and the edge that it was drawn on; fails for damaged data. */
export function drawMotif(data: unknown, srcM: unknown): Promise<HTMLCanvasElement> {
  return new Promise((done, failed) =>
    painter.paint({ data: String(data), srcM, size: MOTIF_PX, done, failed }),
  );
}
