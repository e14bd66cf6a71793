/**
 * Canvases live in memory: strokes are thousands of small stamps, which measured faster there, and every
 * machine draws them alike. One kind throughout, as copies between kinds read back from the GPU.
 */
export function createPaintCanvas(width: number, height: number): OffscreenCanvas {
  const canvas = new OffscreenCanvas(width, height);
  contextOf(canvas);
  return canvas;
}

export function contextOf(canvas: OffscreenCanvas): OffscreenCanvasRenderingContext2D {
  return canvas.getContext('2d', { willReadFrequently: true })!;
}
