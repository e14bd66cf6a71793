import { Euler, MathUtils, Quaternion, Vector3 } from 'three';
import { r4 } from '../../models/partMath';
import type { Part, Point, Shape } from '../../models/types';

/** Thin parts that lie on the surface of others: single stickers and the blobs of the brush. */

const THICKNESS = 0.005;
/** Between a decal and the surface below it, m. */
const GAP = 0.0004;
/** What a higher layer is thicker, so that two that overlap are told apart, m. */
const LAYER_STEP = 0.00012;
const LAYERS = 40;
const LEAST = 0.005;

/** A point on a surface with the direction it faces, in the model's frame. */
export interface SurfacePoint {
  point: Point;
  normal: Point;
}

interface Decal {
  n: string;
  s: Shape;
  width: number;
  height: number;
  /** On the face, degrees. */
  turn?: number;
  color: string;
  /** Extra thickness, m. */
  extra?: number;
  more?: Partial<Part>;
}

const FRONT = new Vector3(0, 0, 1);

function decalPart({ point, normal }: SurfacePoint, decal: Decal): Part {
  const { n, s, width, height, turn = 0, color, extra = 0, more } = decal;
  const facing = new Vector3(...normal).normalize();
  const laid = new Quaternion()
    .setFromUnitVectors(FRONT, facing)
    .multiply(new Quaternion().setFromAxisAngle(FRONT, MathUtils.degToRad(turn)));
  const angles = new Euler().setFromQuaternion(laid, 'YXZ');
  const [rx, ry, rz] = [angles.x, angles.y, angles.z].map((angle) => r4(MathUtils.radToDeg(angle)));
  const out = THICKNESS / 2 + GAP + extra;
  const [x, y, z] = facing
    .multiplyScalar(out)
    .add(new Vector3(...point))
    .toArray()
    .map(r4);
  const [sx, sy] = [width, height].map((side) => r4(Math.max(LEAST, side)));
  return { n, s, c: color, x, y, z, sx, sy, sz: r4(THICKNESS + 2 * extra), rx, ry, rz, ...more };
}

const NAMES = ['Punkt', 'Dreieck', 'Streifen', 'Kreuz –', 'Kreuz |', 'Fläche'];

/** Brush and pattern look through decals to the surface below. */
export function isDecalPart({ n = '', sx = 0.1, sy = 0.1, sz = 0.1 }: Part): boolean {
  const isNamed = NAMES.includes(n) || n.startsWith('Camo') || n.startsWith('Muster');
  return isNamed && sz <= 0.03 && Math.min(sx, sy, sz) <= 0.03;
}

export const DECO_FORMS = {
  circle: 'Punkt (rund)',
  square: 'Fläche (eckig)',
  stripe: 'Streifen',
  cross: 'Kreuz',
  tri: 'Dreieck',
} as const;
export type DecoForm = keyof typeof DECO_FORMS;

export function stampParts(
  at: SurfacePoint,
  form: DecoForm,
  size: number,
  color: string,
  turn: number,
): Part[] {
  const square = { width: size, height: size, color, turn };
  switch (form) {
    case 'circle':
      return [decalPart(at, { n: 'Punkt', s: 'cyl', ...square, more: { sg: 12 } })];
    case 'tri':
      return [decalPart(at, { n: 'Dreieck', s: 'cyl', ...square, turn: turn + 180, more: { sg: 3 } })];
    case 'stripe':
      return [decalPart(at, { n: 'Streifen', s: 'box', ...square, width: 3 * size, height: 0.5 * size })];
    case 'cross':
      return [
        decalPart(at, { n: 'Kreuz –', s: 'box', ...square, height: size / 3 }),
        decalPart(at, { n: 'Kreuz |', s: 'box', ...square, width: size / 3, extra: 0.0005 }),
      ];
    case 'square':
      return [decalPart(at, { n: 'Fläche', s: 'box', ...square })];
  }
}

export const BRUSH_FORMS = {
  blob: 'Camo-Fleck (unregelmäßig)',
  round: 'Rund',
  square: 'Eckig / Pixel',
  splinter: 'Splitter (eckig, länglich)',
} as const;
export type BrushForm = keyof typeof BRUSH_FORMS;

export interface Brush {
  form: BrushForm;
  /** m */
  size: number;
  /** Share by which size and form differ from blob to blob. */
  vary: number;
  colors: readonly string[];
}

/** Blob number `count` of the brush; `random` gives numbers from 0 to 1. */
export function blobPart(at: SurfacePoint, brush: Brush, count: number, random = Math.random): Part {
  const { form, vary, colors } = brush;
  const between = (from: number, to: number) => from + (to - from) * random();
  const size = brush.size * (1 - vary * random() * 0.7);
  const color = colors[Math.floor(random() * colors.length)];
  const turn = between(0, 360);
  const shared = { n: 'Camo', color, extra: (1 + (count % (LAYERS - 1))) * LAYER_STEP };
  switch (form) {
    case 'round':
      return decalPart(at, { ...shared, s: 'cyl', width: size, height: size, more: { sg: 12 } });
    case 'square':
      return decalPart(at, {
        ...shared,
        s: 'box',
        width: size,
        height: size,
        turn: 90 * Math.round(turn / 90),
      });
    case 'splinter': {
      const [width, height] = [size * between(1.4, 2.6), size * between(0.4, 0.8)];
      return decalPart(at, { ...shared, s: 'box', width, height, turn });
    }
    case 'blob': {
      const [width, height] = [size * (1 + vary * between(0, 1.2)), size * (1 - vary * between(0, 0.4))];
      const sg = Math.round(between(5, 8));
      return decalPart(at, { ...shared, s: 'cyl', width, height, turn, more: { sg } });
    }
  }
}

export const nextLayer = (layer: number, placed: number) => (layer + placed) % LAYERS;
