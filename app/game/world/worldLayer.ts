import type { MapIndex } from './mapIndex';
import type { PaintObjs } from './mapPaint';

const REPAINT_MS = 400;

export interface WorldLayerEnv {
  index: Pick<MapIndex, 'mapObjs' | 'revision'>;
  paintObjs: PaintObjs;
  /** Half size of the square world, m. */
  worldHalf(): number;
  clock(): number;
}

/**
 * The whole world as one picture for a square of `inner` display pixels; painted anew when objects changed,
 * but not in quick succession. A picture of a new size may still be empty at the first call.
 */
export function createWorldLayer({ index, paintObjs, worldHalf, clock }: WorldLayerEnv) {
  let layer: OffscreenCanvas | undefined;
  let paintedRevision = -1;
  let paintedAt = Number.NEGATIVE_INFINITY;

  return function bigLayerCanvas(inner: number): OffscreenCanvas {
    const size = Math.round(inner * (globalThis.devicePixelRatio || 1));
    if (layer?.width !== size) {
      layer = new OffscreenCanvas(size, size);
      paintedRevision = -1;
    }
    if (paintedRevision !== index.revision && clock() - paintedAt > REPAINT_MS) {
      // Tens of thousands of small shapes: on the graphics card they stop the page for seconds.
      const g = layer.getContext('2d', { willReadFrequently: true })!;
      g.clearRect(0, 0, size, size);
      paintObjs(g, index.mapObjs.values(), size / 2, size / 2, size / (2 * worldHalf()), null, true);
      paintedRevision = index.revision;
      paintedAt = clock();
    }
    return layer;
  };
}
