import { clamp } from '../sim/math';
import type { Surface2D } from './mapPaint';
import type { Terrain } from './terrain';

/** Metres shown on each side of the centre, and pixels on an edge: one a metre. */
const RELIEF_R = 130;
const N = 2 * RELIEF_R + 1;
/** Height between two contour lines, m. */
const RELIEF_STEP = 2;

/** The hills on the minimap: tinted by height, lit from the north-west, with contour lines. */
export interface Relief {
  /** The terrain has changed. */
  outdate(): void;
  /**
   * Draws the terrain around (x, z), which lands at (X, Z) with `k` pixels per metre; at least `half`
   * metres on each side are covered.
   */
  drawRelief(g: Surface2D, x: number, z: number, half: number, X: number, Z: number, k: number): void;
}

export function createRelief(terrain: Pick<Terrain, 'any' | 'grid'>): Relief {
  let image: OffscreenCanvas | undefined;
  let centreX = 0;
  let centreZ = 0;
  let reliefDirty = true;
  let hasRelief = false;
  const heights = new Float32Array((N + 2) * (N + 2));

  function buildRelief(x: number, z: number) {
    centreX = Math.round(x);
    centreZ = Math.round(z);
    reliefDirty = false;
    const x0 = centreX - RELIEF_R;
    const z0 = centreZ - RELIEF_R;
    hasRelief = terrain.any(x0 - 2, z0 - 2, x0 + N + 2, z0 + N + 2);
    if (!hasRelief) return;
    image ??= new OffscreenCanvas(N, N);
    // The map it is drawn onto lies with the processor too: a copy from the graphics card would stall the frame.
    const g = image.getContext('2d', { willReadFrequently: true })!;
    const pixels = g.createImageData(N, N);
    // One more point on each side: every pixel has four neighbours.
    shadeRelief(terrain.grid(x0 - 1, z0 - 1, N + 2, heights), N, pixels.data);
    g.putImageData(pixels, 0, 0);
  }

  return {
    outdate() {
      reliefDirty = true;
    },
    drawRelief(g, x, z, half, X, Z, k) {
      const moved = Math.max(Math.abs(x - centreX), Math.abs(z - centreZ));
      if (reliefDirty || moved > RELIEF_R - half) buildRelief(x, z);
      if (!hasRelief) return;
      g.imageSmoothingEnabled = true;
      // A pixel covers the square metre around its point.
      const corner = RELIEF_R + 0.5;
      g.drawImage(image!, X + (centreX - corner - x) * k, Z + (centreZ - corner - z) * k, N * k, N * k);
    },
  };
}

/** Colours `size` × `size` pixels by the heights of as many points with a rim of one more around them. */
export function shadeRelief(heights: ArrayLike<number>, size: number, out: Uint8ClampedArray): void {
  const row = size + 2;
  for (let j = 0; j < size; j++) {
    for (let i = 0; i < size; i++) {
      const at = (j + 1) * row + i + 1;
      shadePixel(
        heights[at],
        heights[at + 1],
        heights[at - 1],
        heights[at + row],
        heights[at - row],
        out,
        (j * size + i) * 4,
      );
    }
  }
}

function shadePixel(
  h: number,
  east: number,
  west: number,
  south: number,
  north: number,
  out: Uint8ClampedArray,
  at: number,
): void {
  const level = Math.floor(h / RELIEF_STEP);
  if (level !== Math.floor(east / RELIEF_STEP) || level !== Math.floor(south / RELIEF_STEP)) {
    write(out, at, 40, 32, 20, 0.8);
    return;
  }
  let red = 150;
  let green = 150;
  let blue = 150;
  let alpha = 0;
  if (h > 0.05) {
    const t = Math.min(h / 14, 1);
    red = 125 + (226 - 125) * t;
    green = 138 + (222 - 138) * t;
    blue = 82 + (205 - 82) * t;
    alpha = 0.45 + 0.3 * t;
  } else if (h < -0.05) {
    red = 8;
    green = 10;
    blue = 14;
    alpha = 0.4 + 0.4 * clamp(-h / 4, 0, 1);
  }
  // Positive: the slope faces the light.
  const slope = (east - west + (south - north)) / 2;
  const w = Math.min(Math.abs(slope) * 0.22, 0.55);
  if (w > 0.02) {
    const light = slope > 0 ? 255 : 0;
    red += (light - red) * w;
    green += (light - green) * w;
    blue += (light - blue) * w;
    alpha = Math.max(alpha, Math.min(w + 0.1, 0.6));
  }
  write(out, at, red, green, blue, alpha);
}

function write(
  out: Uint8ClampedArray,
  at: number,
  red: number,
  green: number,
  blue: number,
  alpha: number,
): void {
  out[at] = red;
  out[at + 1] = green;
  out[at + 2] = blue;
  out[at + 3] = Math.round(alpha * 255);
}
