/*
 * Turns a camouflage record into a repeating texture and fits geometry to it. `camoMat` looks the
 * record up by its content, and on a miss has `drawCamo` paint a tile, wraps it in a material and
 * stores it. `camoGeo` then lays texture coordinates in metres over a solid, divided by the same
 * `T` the tile was painted for, so both must be used together. The drawing is repeatable only
 * while each random number is taken in the same order.
 */
import {
  BufferAttribute,
  type BufferGeometry,
  CanvasTexture,
  LinearMipmapLinearFilter,
  MeshStandardMaterial,
  NearestFilter,
  RepeatWrapping,
  SRGBColorSpace,
} from 'three';
import { clamp } from '../sim/math';
import { mulberry32, type Random } from '../sim/random';
import { drawingSurface } from './surface';
import type { Camo, CamoPattern } from './types';

/**
 * "stripes" has no case of its own in `drawCamo`: it is the default, which also serves a missing
 * or unknown pattern.
 */
export const CAMO_PATTERNS: readonly CamoPattern[] = [
  'blob',
  'digital',
  'splinter',
  'tiger',
  'dots',
  'checker',
  'stripes',
];

/**
 * Shared by all parts with an equal pattern, and disposed of by `camoMat` when it drops out of the
 * cache, so users must not change or free it.
 */
export interface CamoTile {
  /** The tile covers T × T metres. */
  T: number;
  texture: CanvasTexture;
  material: MeshStandardMaterial;
}

/** What the pattern is painted with; a canvas context is one. */
export type CamoBrush = Pick<
  CanvasRenderingContext2D,
  'fillStyle' | 'fillRect' | 'beginPath' | 'moveTo' | 'lineTo' | 'closePath' | 'fill'
>;

const CAMO_MAX = 160;
const TILE_PX = 256;
/** In order of use, the least recently used first. */
const tiles = new Map<string, CamoTile>();
/**
 * Saves building the key again for each part. A record must not be changed after its first use, as
 * it would keep its old key and tile.
 */
const keys = new WeakMap<Camo, string>();

/** The shared tile of a pattern; none with fewer than two colours or without a 2D surface. */
export function camoMat(camo: Camo): CamoTile | undefined {
  if (!Array.isArray(camo.c) || camo.c.length < 2) return undefined;
  const key = keyOf(camo);
  const known = tiles.get(key);
  if (known) {
    // A Map keeps insertion order, so deleting and setting again moves the tile to the recently
    // used end.
    tiles.delete(key);
    tiles.set(key, known);
    return known;
  }
  const surface = drawingSurface(TILE_PX, TILE_PX);
  if (!surface) return undefined;
  const T = tileSize(camo);
  drawCamo(surface.context, camo, TILE_PX, T);
  const texture = new CanvasTexture(surface.canvas);
  // Coordinates run below 0 and above 1: a box 3 m wide on a 1.2 m tile spans 2.5 repeats.
  texture.wrapS = texture.wrapT = RepeatWrapping;
  texture.magFilter = NearestFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  // Canvas colours are sRGB; unmarked, they would be taken as linear and come out too bright.
  texture.colorSpace = SRGBColorSpace;
  // Room is made before the insert, so the cache never exceeds `CAMO_MAX`. The first entry is the
  // one unused for longest.
  if (tiles.size >= CAMO_MAX) {
    const [[oldest, tile]] = tiles;
    tile.texture.dispose();
    tile.material.dispose();
    tiles.delete(oldest);
  }
  const tile = { T, texture, material: new MeshStandardMaterial({ map: texture, flatShading: true }) };
  tiles.set(key, tile);
  return tile;
}

function keyOf(camo: Camo): string {
  let key = keys.get(camo);
  if (key === undefined) {
    // Fields that shape the drawing must all be listed here, or different patterns would share a
    // tile.
    key = JSON.stringify([camo.p, camo.c, camo.z, camo.d, camo.s]);
    keys.set(camo, key);
  }
  return key;
}

export function tileSize(camo: Camo): number {
  // A tile is 24 spots wide: 0.03 gives 0.72 m, while 0.01 would give 0.24 and is raised to 0.4.
  return Math.max(0.4, 24 * (camo.z || 0.03));
}

/** Every client must draw the same pattern: the order of the random numbers is part of it. */
export function camoRng(seed: number): Random {
  return mulberry32((seed >>> 0) + 0x6d2b79f5);
}

/**
 * Position and size are in pixels, `turn` is in radians, `x` and `y` are the centre. `jitter` is
 * the largest share by which a corner is pulled inwards, and `color` is an index into the record's
 * colours.
 */
interface Blot {
  x: number;
  y: number;
  width: number;
  height: number;
  turn: number;
  corners: number;
  jitter: number;
  color: number;
}

/** Draws a seamless tile of N × N pixels that stands for T × T metres. */
export function drawCamo(brush: CamoBrush, camo: Camo, N: number, T: number): void {
  const colors = camo.c ?? [];
  // Colour 0 is the ground; the pattern uses indices 1 to `others`.
  const others = Math.max(1, colors.length - 1);
  const spot = Math.max(0.005, camo.z ?? 0.03);
  const density = camo.d || 1;
  const perMetre = N / T;
  const draw = camoRng(camo.s || 1);
  const between = (from: number, to: number) => from + draw() * (to - from);
  const anyColor = () => 1 + Math.floor(draw() * others);
  const rect = (color: number, x: number, y: number, width: number, height: number) => {
    brush.fillStyle = colors[color];
    brush.fillRect(x, y, width, height);
  };
  const blot = (shape: Blot) => drawBlot(brush, colors[shape.color], shape, N, draw);

  rect(0, 0, 0, N, N);
  switch (camo.p) {
    case 'blob':
    case 'splinter': {
      // The tile's area in spots, shared among the colours: 0.72 m and 0.03 m give 576 * 0.33, so
      // 190 for each of three. The limit of 500 bounds the work for high densities.
      const wanted = Math.round(((T * T) / (spot * spot)) * (0.99 / others) * density);
      const count = clamp(wanted, 2, 500);
      for (let color = 1; color <= others; color++) {
        for (let i = 0; i < count; i++) {
          const size = spot * between(0.6, 1.5) * perMetre;
          const [x, y] = [between(0, N), between(0, N)];
          if (camo.p === 'blob') {
            const [width, turn] = [size * between(1, 1.9), between(0, 6.28)];
            blot({
              x,
              y,
              width,
              height: size,
              turn,
              corners: Math.round(between(5, 8)),
              jitter: 0.35,
              color,
            });
          } else {
            const [width, height, turn] = [
              size * between(1.4, 3),
              size * between(0.4, 0.9),
              between(0, 3.14),
            ];
            const corners = draw() < 0.3 ? 3 : 4;
            blot({ x, y, width, height, turn, corners, jitter: draw() < 0.3 ? 0.15 : 0, color });
          }
        }
      }
      break;
    }
    case 'digital': {
      const cells = clamp(Math.round(T / spot), 2, 64);
      const cell = N / cells;
      // Capped at 0.88, so some ground is expected to show even at high density.
      const share = 0.55 * Math.min(density, 1.6);
      for (let row = 0; row < cells; row++) {
        for (let col = 0; col < cells; col++) {
          if (draw() < share) {
            // Rounded up so that no gap opens between cells: at 10.67 pixels, column 1 covers 10
            // to 21 and column 2 starts at 21.
            const side = Math.ceil(cell);
            rect(anyColor(), Math.floor(col * cell), Math.floor(row * cell), side, side);
          }
        }
      }
      break;
    }
    case 'checker': {
      const wanted = Math.round(T / spot);
      // An even number of cells, or the pattern breaks at the tile's edge.
      const cells = clamp(wanted + (wanted % 2), 2, 64);
      const cell = N / cells;
      const side = Math.ceil(cell);
      for (let row = 0; row < cells; row++) {
        for (let col = 0; col < cells; col++) {
          if ((row + col) % 2) rect(1, Math.floor(col * cell), Math.floor(row * cell), side, side);
        }
      }
      break;
    }
    case 'tiger': {
      // Drawn once, so all stripes lean roughly the same way; each adds its own small deviation.
      const lean = between(-0.45, 0.45);
      const gap = (2 * spot) / Math.max(0.4, density);
      const rows = Math.max(1, Math.round(T / (3 * spot)));
      for (let along = 0; along < T; along += gap) {
        for (let row = 0; row < rows; row++) {
          const x = along * perMetre + (between(-gap, gap) * perMetre) / 4;
          const y = ((row + draw()) * N) / rows;
          const width = spot * between(0.3, 0.7) * perMetre;
          const height = spot * between(2, 4) * perMetre;
          // The quarter turn lays the long side, which is `height`, along x.
          const turn = lean + between(-0.2, 0.2) + Math.PI / 2;
          blot({ x, y, width, height, turn, corners: 4, jitter: 0, color: anyColor() });
        }
      }
      break;
    }
    case 'dots': {
      // The number of dots grows with the square of their closeness, hence the root: density 4
      // halves the pitch and gives about four times the dots.
      const pitch = (1.8 * spot) / Math.max(0.5, Math.sqrt(density));
      const cells = clamp(Math.round(T / pitch), 2, 64);
      const cell = N / cells;
      const size = spot * perMetre;
      for (let row = 0; row < cells; row++) {
        for (let col = 0; col < cells; col++) {
          const x = (col + 0.5) * cell + between(-cell, cell) / 5;
          const y = (row + 0.5) * cell + between(-cell, cell) / 5;
          blot({ x, y, width: size, height: size, turn: 0, corners: 12, jitter: 0, color: anyColor() });
        }
      }
      break;
    }
    default: {
      // An even count makes the last band coloured, so it meets the ground band of the next tile.
      const stripes = clamp(Math.round(T / spot / 2) * 2, 2, 64);
      const width = N / stripes;
      for (let i = 1; i < stripes; i += 2) {
        rect(1 + (Math.floor(i / 2) % others), Math.floor(i * width), 0, Math.ceil(width), N);
      }
    }
  }
}

/** Fills a polygon, and again on the opposite side where it reaches over the tile's edge. */
function drawBlot(brush: CamoBrush, color: string, shape: Blot, N: number, draw: () => number): void {
  const { x, y, width, height, turn, corners, jitter } = shape;
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
  // Worked out once before the copies, so that they match and their number doesn't affect the
  // random sequence. Corners lie on an ellipse: four of them make a diamond, not a rectangle.
  const outline = Array.from({ length: corners }, (_, corner) => {
    const angle = (2 * Math.PI * corner) / corners;
    // One number for every corner, also without jitter: what follows depends on it.
    const reach = 1 - jitter * draw();
    const [px, py] = [(Math.cos(angle) * width * reach) / 2, (Math.sin(angle) * height * reach) / 2];
    return [px * cos - py * sin + x, px * sin + py * cos + y];
  });
  // Half the diagonal covers the shape at any turn, with a pixel to spare.
  const radius = Math.hypot(width, height) / 2 + 1;
  const reaches = (centre: number) => centre - radius <= N && centre + radius >= 0;
  brush.fillStyle = color;
  for (const dx of [-N, 0, N]) {
    for (const dy of [-N, 0, N]) {
      if (!reaches(x + dx) || !reaches(y + dy)) continue;
      brush.beginPath();
      outline.forEach(([px, py], corner) => {
        if (corner) brush.lineTo(px + dx, py + dy);
        else brush.moveTo(px + dx, py + dy);
      });
      brush.closePath();
      brush.fill();
    }
  }
}

/** Real-size separate triangles, each textured from the side it faces most: spots keep their size. */
export function camoGeo(
  base: BufferGeometry,
  scale: readonly [number, number, number],
  T: number,
): BufferGeometry {
  // Either way a new geometry, since the base is shared. Corners must be separate because
  // neighbouring triangles may be textured from different sides.
  const geometry = base.index ? base.toNonIndexed() : base.clone();
  const position = geometry.getAttribute('position') as BufferAttribute;
  const at = position.array as Float32Array;
  // The size goes into the corners themselves, so the mesh must not be scaled again.
  for (let i = 0; i < at.length; i++) at[i] *= scale[i % 3];
  const uv = new Float32Array(position.count * 2);
  for (let i = 0; i < at.length; i += 9) {
    const [x, y, z] = faceNormal(at, i).map(Math.abs);
    // Picks the two axes that span the face: z and y when it faces x, x and z when it faces y,
    // otherwise x and y. Ties go to x, then y.
    const [u, v] = x >= y && x >= z ? [2, 1] : y >= z ? [0, 2] : [0, 1];
    for (let corner = 0; corner < 3; corner++) {
      // `i / 3` is the triangle's first vertex: `i` = 9 means vertex 3, whose pair starts at 6.
      uv[(i / 3 + corner) * 2] = at[i + corner * 3 + u] / T;
      uv[(i / 3 + corner) * 2 + 1] = at[i + corner * 3 + v] / T;
    }
  }
  geometry.setAttribute('uv', new BufferAttribute(uv, 2));
  // Scaling bends normals and moves the bounds, so those of the base no longer hold.
  geometry.computeVertexNormals();
  geometry.computeBoundingBox();
  geometry.computeBoundingSphere();
  return geometry;
}

/**
 * Cross product of the two edges from the second corner. It isn't normalised, as only the
 * proportions between the axes matter.
 */
function faceNormal(at: Float32Array, i: number): [number, number, number] {
  const [ax, ay, az] = [at[i] - at[i + 3], at[i + 1] - at[i + 4], at[i + 2] - at[i + 5]];
  const [cx, cy, cz] = [at[i + 6] - at[i + 3], at[i + 7] - at[i + 4], at[i + 8] - at[i + 5]];
  return [cy * az - cz * ay, cz * ax - cx * az, cx * ay - cy * ax];
}
