import {
  BufferAttribute,
  BufferGeometry,
  type Material,
  Matrix3,
  Mesh,
  type MeshBasicMaterial,
  type Object3D,
  Vector3,
} from 'three';
import { clamp } from '../sim/math';
import { type BatchStyle, styleOf } from './batchStyle';
import type { KindModel } from './types';

/** Triangles of one material within a model. */
export interface Piece {
  mesh: Mesh;
  material: Material;
  start: number;
  count: number;
  floor: boolean;
  roof: boolean;
}

/** All pieces of a model that one batch draws. */
export interface DrawnPart {
  style: BatchStyle;
  pieces: Piece[];
}

export interface DrawnKind {
  parts: DrawnPart[];
  /** What no batch can draw: sprites, lines, points. */
  loose: Object3D[];
}

/** Which vertices of a joined geometry have the colour of a material. */
export interface Tint {
  material: Material;
  start: number;
  count: number;
}

export function drawnKind({ root, floors, roofs }: KindModel): DrawnKind {
  const parts = new Map<string, DrawnPart>();
  const loose: Object3D[] = [];
  root.traverseVisible((node) => {
    if (node instanceof Mesh) {
      for (const piece of piecesOf(node, floors.includes(node), roofs.includes(node))) {
        const style = styleOf(piece.material, node.renderOrder);
        const part = parts.get(style.key);
        if (part) part.pieces.push(piece);
        else parts.set(style.key, { style, pieces: [piece] });
      }
    } else if ('material' in node) {
      loose.push(node);
    }
  });
  return { parts: [...parts.values()], loose };
}

function piecesOf(mesh: Mesh, floor: boolean, roof: boolean): Piece[] {
  const { geometry, material } = mesh;
  const all = geometry.index?.count ?? geometry.attributes.position.count;
  if (!Array.isArray(material)) return [{ mesh, material, start: 0, count: all, floor, roof }];
  return geometry.groups
    .filter(({ materialIndex }) => material[materialIndex ?? 0])
    .map(({ start, count, materialIndex }) => ({
      mesh,
      material: material[materialIndex ?? 0],
      start,
      count: Math.min(count, all - start),
      floor,
      roof,
    }));
}

const corner = new Vector3();
const normalMatrix = new Matrix3();

/** One geometry of the pieces in the model's frame, and who coloured which vertices. */
export function joinPieces(
  pieces: readonly Piece[],
  { tinted, textured }: BatchStyle,
  reshaped?: ReadonlyMap<Mesh, BufferGeometry>,
): { geometry: BufferGeometry; tints: Tint[] } {
  const sources = pieces.map((piece) => sourceOf(piece, reshaped?.get(piece.mesh)));
  const vertices = sources.reduce((sum, { low, high }) => sum + high - low, 0);
  const corners = sources.reduce((sum, { count }) => sum + count, 0);
  const position = new Float32Array(vertices * 3);
  const normal = new Float32Array(vertices * 3);
  const uv = textured ? new Float32Array(vertices * 2) : undefined;
  const colour = tinted ? new Uint16Array(vertices * 4) : undefined;
  const index = new Uint32Array(corners);
  const tints: Tint[] = [];
  let vertex = 0;
  let at = 0;
  for (const { geometry, transform, material, start, count, low, high } of sources) {
    const { attributes, index: own } = geometry;
    normalMatrix.getNormalMatrix(transform);
    for (let from = low, to = vertex; from < high; from++, to++) {
      corner
        .fromBufferAttribute(attributes.position, from)
        .applyMatrix4(transform)
        .toArray(position, to * 3);
      if (attributes.normal) {
        corner.fromBufferAttribute(attributes.normal, from).applyNormalMatrix(normalMatrix);
        corner.toArray(normal, to * 3);
      }
      if (uv && attributes.uv) {
        uv[to * 2] = attributes.uv.getX(from);
        uv[to * 2 + 1] = attributes.uv.getY(from);
      }
    }
    // The corners of a mirrored piece run the other way round, or it would show its back.
    const mirrored = transform.determinant() < 0;
    for (let i = 0; i < count; i++) {
      const swap = mirrored ? (i % 3 === 1 ? 1 : i % 3 === 2 ? -1 : 0) : 0;
      const from = start + i + swap;
      index[at + i] = vertex - low + (own ? own.getX(from) : from);
    }
    const tint = { material, start: vertex, count: high - low };
    if (colour) paintVertices(colour, tint);
    tints.push(tint);
    vertex += high - low;
    at += count;
  }
  const geometry = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(position, 3))
    .setAttribute('normal', new BufferAttribute(normal, 3))
    .setIndex(new BufferAttribute(index, 1));
  if (uv) geometry.setAttribute('uv', new BufferAttribute(uv, 2));
  if (colour) geometry.setAttribute('color', new BufferAttribute(colour, 4, true));
  return { geometry, tints };
}

/** A piece with the range of vertices its triangles use. */
function sourceOf({ mesh, material, start, count }: Piece, reshaped: BufferGeometry | undefined) {
  const geometry = reshaped ?? mesh.geometry;
  const transform = mesh.matrixWorld;
  const own = geometry.index;
  const all = own?.count ?? geometry.attributes.position.count;
  if (reshaped || count === all) {
    return {
      geometry,
      transform,
      material,
      start: 0,
      count: all,
      low: 0,
      high: geometry.attributes.position.count,
    };
  }
  let low = Number.POSITIVE_INFINITY;
  let high = 0;
  for (let i = start; i < start + count; i++) {
    const vertex = own ? own.getX(i) : i;
    low = Math.min(low, vertex);
    high = Math.max(high, vertex + 1);
  }
  return { geometry, transform, material, start, count, low, high };
}

/** Writes a material's colour; the alpha is the opacity, or the snow strength of what is opaque. */
export function paintVertices(colour: Uint16Array, { material, start, count }: Tint, offset = 0): void {
  const { r, g, b } = (material as MeshBasicMaterial).color;
  const alpha = material.transparent ? shownOpacity(material) : (material.userData.snowK ?? 1);
  const red = in16Bits(r);
  const green = in16Bits(g);
  const blue = in16Bits(b);
  const strength = in16Bits(alpha);
  for (let at = (offset + start) * 4, end = at + count * 4; at < end; at += 4) {
    colour[at] = red;
    colour[at + 1] = green;
    colour[at + 2] = blue;
    colour[at + 3] = strength;
  }
}

/** A shared batch cannot leave out what one of its materials hides for a while. */
export function shownOpacity({ visible, opacity }: Material): number {
  return visible ? opacity : 0;
}

function in16Bits(share: number): number {
  return Math.round(clamp(share, 0, 1) * 65535);
}
