export interface DrawingSurface {
  canvas: HTMLCanvasElement;
  context: CanvasRenderingContext2D;
}

/**
 * A 2D drawing surface, or none outside a page. It lies in memory: a graphics card that fails takes along what was
 * drawn on it once, and from there the way into a file is longer. `passing`: it is drawn anew each time, which the card
 * does faster.
 */
export function drawingSurface(width: number, height: number, passing = false): DrawingSurface | undefined {
  if (typeof document === 'undefined') return undefined;
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d', passing ? undefined : { willReadFrequently: true });
  return context ? { canvas, context } : undefined;
}
