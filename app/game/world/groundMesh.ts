import {
  BufferAttribute,
  BufferGeometry,
  Color,
  DataTexture,
  LinearFilter,
  LinearMipmapLinearFilter,
  MeshStandardMaterial,
  PlaneGeometry,
  RepeatWrapping,
  SRGBColorSpace,
} from 'three';
import { clamp } from '../sim/math';

/** Edge of a chunk in metres. */
export const CHUNK = 32;
/** Spacing of the grid lines drawn on the ground in metres. */
const GRID_CELL = 2;
/** Brightness of the grid texture's grey; the ground colour makes up for it, so that the lines stand out. */
const GRID_SHADE = 0.63;
/** Points per side of a terrain mesh: one per metre, both edges included. */
const POINTS = CHUNK + 1;

/** What all chunks without terrain share. */
export interface GroundLook {
  plane: BufferGeometry;
  flat: MeshStandardMaterial;
  /** The same with colours per vertex. */
  terrain: MeshStandardMaterial;
  /** The walls around the map. */
  wall: MeshStandardMaterial;
}

export function createGroundLook(maxAnisotropy = 1): GroundLook {
  const plane = new PlaneGeometry(CHUNK, CHUNK).rotateX(-Math.PI / 2).translate(CHUNK / 2, 0, CHUNK / 2);
  const { uv } = plane.attributes;
  for (let i = 0; i < uv.count; i++)
    uv.setXY(i, (uv.getX(i) * CHUNK) / GRID_CELL, (uv.getY(i) * CHUNK) / GRID_CELL);
  const look = {
    map: gridTexture(Math.min(8, maxAnisotropy)),
    color: new Color(0x2a2f3a).multiplyScalar(1 / GRID_SHADE),
    // Behind the floor tiles that lie on it, also far away.
    polygonOffset: true,
    polygonOffsetFactor: 2,
    polygonOffsetUnits: 2,
  };
  return {
    plane,
    flat: new MeshStandardMaterial(look),
    terrain: new MeshStandardMaterial({ ...look, vertexColors: true }),
    wall: new MeshStandardMaterial({ color: 0x555c6e }),
  };
}

function gridTexture(anisotropy: number): DataTexture {
  const size = 64;
  const pixels = new Uint8Array(size * size * 4);
  for (let i = 0; i < size * size; i++) {
    const line = i % size < 2 || i < size * 2;
    pixels.fill(line ? 255 : 160, i * 4, i * 4 + 3);
    pixels[i * 4 + 3] = 255;
  }
  const texture = new DataTexture(pixels, size, size);
  texture.colorSpace = SRGBColorSpace;
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.generateMipmaps = true;
  texture.anisotropy = anisotropy;
  texture.needsUpdate = true;
  return texture;
}

/**
 * The ground of a chunk over terrain, relative to the chunk's corner. `raw` is the exact height; the
 * diagonals are those of the height everything stands on.
 */
export function terrainChunkGeo(
  raw: (x: number, z: number) => number,
  x0: number,
  z0: number,
): BufferGeometry {
  // One metre more on every side, for the slopes at the edges.
  const wide = POINTS + 2;
  const heights = new Float64Array(wide * wide);
  for (let j = 0; j < wide; j++)
    for (let i = 0; i < wide; i++) heights[j * wide + i] = raw(x0 + i - 1, z0 + j - 1);

  const position = new Float32Array(POINTS * POINTS * 3);
  const normal = new Float32Array(POINTS * POINTS * 3);
  const uv = new Float32Array(POINTS * POINTS * 2);
  const color = new Float32Array(POINTS * POINTS * 3);
  for (let j = 0; j < POINTS; j++) {
    for (let i = 0; i < POINTS; i++) {
      const at = (j + 1) * wide + i + 1;
      const h = heights[at];
      const alongX = heights[at + 1] - heights[at - 1];
      const alongZ = heights[at + wide] - heights[at - wide];
      const vertex = j * POINTS + i;
      position.set([i, h, j], vertex * 3);
      const length = Math.hypot(alongX, 2, alongZ);
      normal.set([-alongX / length, 2 / length, -alongZ / length], vertex * 3);
      uv.set([i / GRID_CELL, j / GRID_CELL], vertex * 2);
      // Steep slopes are rock, pits a little darker.
      const steep = Math.min(1, Math.hypot(alongX, alongZ) / 2);
      const dark = h < 0 ? clamp(1 + 0.08 * h, 0.6, 1) : 1;
      color.set(
        [(0.9 + 0.75 * steep) * dark, (0.9 + 0.62 * steep) * dark, (0.9 + 0.5 * steep) * dark],
        vertex * 3,
      );
    }
  }
  const index = new Uint32Array(CHUNK * CHUNK * 6);
  let corner = 0;
  for (let j = 0; j < CHUNK; j++) {
    for (let i = 0; i < CHUNK; i++) {
      const a = j * POINTS + i;
      const b = a + 1;
      const c = a + POINTS;
      index.set([a, c, b, b, c, c + 1], corner);
      corner += 6;
    }
  }
  const geometry = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(position, 3))
    .setAttribute('normal', new BufferAttribute(normal, 3))
    .setAttribute('uv', new BufferAttribute(uv, 2))
    .setAttribute('color', new BufferAttribute(color, 3))
    .setIndex(new BufferAttribute(index, 1));
  geometry.computeBoundingSphere();
  geometry.computeBoundingBox();
  return geometry;
}
