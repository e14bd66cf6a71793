/** Where a surface stands in the world. */
export interface SurfaceFrame {
  /** Centre. */
  c: readonly number[];
  /** Unit normal. */
  n: readonly number[];
  /** Unit axis along the width, left to right on the texture. */
  u: readonly number[];
  /** Unit axis along the height, bottom to top on the texture. */
  v: readonly number[];
  /** Metres. */
  w: number;
  h: number;
  /** Pixels per metre. */
  ppm: number;
  /** Canvas size in pixels; without it the layout counts as exact. */
  pw?: number;
  ph?: number;
}

export interface LinkOffset {
  ox: number;
  oy: number;
}

/** Smallest cosine between matching axes: about 1.8 degrees. */
const ALIGN = 0.9995;
/** Largest distance between the two planes, in metres. */
const PLANE_TOL = 0.02;

/** Position of A's top left corner in B's canvas, when paint can reach from one to the other. */
export function linkOffset(A: SurfaceFrame, B: SurfaceFrame, spillPx: number): LinkOffset | null {
  if (!hasExactLayout(A) || !hasExactLayout(B)) return null;
  if (Math.abs(A.ppm - B.ppm) > 1e-6) return null;
  if (dot(A.n, B.n) < ALIGN || dot(A.u, B.u) < ALIGN || dot(A.v, B.v) < ALIGN) return null;
  const d = [B.c[0] - A.c[0], B.c[1] - A.c[1], B.c[2] - A.c[2]];
  if (Math.abs(dot(d, A.n)) > PLANE_TOL) return null;
  const cu = dot(d, A.u);
  const cv = dot(d, A.v);
  const reach = spillPx / A.ppm;
  if (Math.abs(cu) - (A.w + B.w) / 2 > reach || Math.abs(cv) - (A.h + B.h) / 2 > reach) return null;
  return {
    ox: Math.floor((-A.w / 2 - (cu - B.w / 2)) * A.ppm + 0.5),
    oy: Math.floor((cv + B.h / 2 - A.h / 2) * A.ppm + 0.5),
  };
}

/** Narrow strips get more pixels than their size asks for, so a pixel offset into them would be wrong. */
function hasExactLayout({ w, h, ppm, pw, ph }: SurfaceFrame): boolean {
  return pw === undefined || (Math.abs(pw - w * ppm) <= 1 && Math.abs((ph ?? h * ppm) - h * ppm) <= 1);
}

function dot(a: readonly number[], b: readonly number[]): number {
  return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}
