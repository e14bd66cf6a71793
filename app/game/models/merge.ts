/*
 * Reduces a model built part by part to a few meshes, to save draw calls. `mergeParts` looks the
 * model up by its content and on a miss has `buildParts` make the single meshes, which `merge`
 * sorts into classes and `joined` welds into one geometry each. `bakedColor` decides for both the
 * cache key and the merging whether a material can be replaced by vertex colours. The cached
 * pieces are shared by all users of an equal model.
 */
import {
  BufferAttribute,
  BufferGeometry,
  type Color,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type Object3D,
  Vector3,
} from 'three';
import { type BuildContext, buildParts } from './build';
import type { Part, PartGroup, PartRole } from './types';

/** What remains of a model: the parts of one role, movement group and class of material. */
export interface Piece {
  readonly k: PartRole | '';
  readonly g?: PartGroup;
  readonly material: Material;
  readonly geometry: BufferGeometry;
}

/**
 * The two shared materials for baked parts. `bakedColor` accepts only materials that look the same
 * as one of these apart from the colour, so changing a setting here means changing the test there.
 */
const lit = new MeshStandardMaterial({ vertexColors: true, flatShading: true });
const glowing = new MeshBasicMaterial({ vertexColors: true });

const MAX_MODELS = 400;
/** In order of use, the least recently used first. */
const models = new Map<string, Piece[]>();

/**
 * A model as few pieces. Colours are baked in, those of plain palette materials too: merge again when one changes.
 * For whatever nobody indexes part by part; equal models share their geometries, so never change or free them.
 */
export function mergeParts(
  parts: readonly Part[] | null | undefined,
  context: BuildContext = {},
): readonly Piece[] {
  if (!parts?.length) return [];
  const key = keyOf(parts, context);
  let pieces = models.get(key);
  // Taking the entry out and setting it again moves it to the end of the map, which keeps the
  // order of use.
  if (pieces) models.delete(key);
  else pieces = merge(buildParts(new Mesh(), parts, context).children as Mesh[]);
  models.set(key, pieces);
  if (models.size > MAX_MODELS) {
    const [[oldest, freed]] = models;
    // Only the geometries belong to the cache; the materials may be in use elsewhere.
    for (const piece of freed) piece.geometry.dispose();
    models.delete(oldest);
  }
  return pieces;
}

/** Adds a merged model to a group, one mesh for each piece. */
export function buildMerged<G extends Object3D>(
  group: G,
  parts: readonly Part[] | null | undefined,
  context?: BuildContext,
): G {
  for (const { k, g, material, geometry } of mergeParts(parts, context)) {
    const mesh = new Mesh(geometry, material);
    mesh.userData.k = k;
    if (g) mesh.userData.g = g;
    group.add(mesh);
  }
  return group;
}

/**
 * Two models are equal when parts, maker and the palette colours they use agree. A bakeable
 * material counts by its colour, so a new colour gives a new key; any other counts by its
 * identity, since the piece keeps that very material.
 */
function keyOf(parts: readonly Part[], { palette = {}, maker = '' }: BuildContext): string {
  const used = new Set(parts.map((part) => part.c ?? ''));
  const colors = [...used]
    .filter((name) => Object.hasOwn(palette, name))
    .map((name) => [name, bakedColor(palette[name])?.getHexString() ?? palette[name].uuid]);
  return JSON.stringify([parts, maker, colors]);
}

/** The colour of a material that shows nothing but its colour. */
function bakedColor(material: Material): Color | null {
  // A transparent, cut out, hidden or differently sided material cannot be shown by the shared
  // ones.
  if (material.transparent || material.alphaTest || !material.visible || material.side !== lit.side)
    return null;
  if (material instanceof MeshBasicMaterial) return material.map ? null : material.color;
  if (!(material instanceof MeshStandardMaterial) || material.map || !material.flatShading) return null;
  const { roughness, metalness, emissive } = material;
  // Roughness 1 and metalness 0 are the defaults that `lit` keeps.
  return roughness === 1 && metalness === 0 && emissive.getHex() === 0 ? material.color : null;
}

function merge(meshes: Mesh[]): Piece[] {
  const classes = new Map<string, { first: Mesh; material: Material; meshes: Mesh[] }>();
  for (const mesh of meshes) {
    // Placeholders for a logo without a maker are invisible and would add nothing.
    if (!mesh.visible) continue;
    const own = mesh.material as Material;
    const shared = own instanceof MeshBasicMaterial ? glowing : lit;
    const material = bakedColor(own) ? shared : own;
    // Role and group are part of the class, so pieces that move or are treated separately stay
    // separate.
    const key = [mesh.userData.k, mesh.userData.g, material.uuid].join('|');
    const known = classes.get(key);
    if (known) known.meshes.push(mesh);
    else classes.set(key, { first: mesh, material, meshes: [mesh] });
  }
  return [...classes.values()].map(({ first, material, meshes: members }) => ({
    k: first.userData.k,
    g: first.userData.g,
    material,
    geometry: joined(members, material),
  }));
}

const corner = new Vector3();

function joined(meshes: Mesh[], material: Material): BufferGeometry {
  // Corners are counted after the index is resolved: a box with 24 vertices and 36 indices takes
  // 36 places.
  const count = meshes.reduce((sum, { geometry }) => sum + cornerCount(geometry), 0);
  const position = new Float32Array(count * 3);
  const color = material === lit || material === glowing ? new Float32Array(count * 3) : null;
  const uv = 'map' in material && material.map ? new Float32Array(count * 2) : null;
  let at = 0;
  for (const mesh of meshes) {
    // The meshes were never rendered, so their local matrix must be computed from position,
    // rotation and scale first.
    mesh.updateMatrix();
    const { index, attributes } = mesh.geometry;
    const tint = color && bakedColor(mesh.material as Material);
    for (let i = 0; i < cornerCount(mesh.geometry); i++, at++) {
      const vertex = index ? index.getX(i) : i;
      corner
        .fromBufferAttribute(attributes.position, vertex)
        .applyMatrix4(mesh.matrix)
        .toArray(position, at * 3);
      if (tint) tint.toArray(color, at * 3);
      // Corners without texture coordinates keep 0, 0.
      if (uv && attributes.uv) {
        uv[at * 2] = attributes.uv.getX(vertex);
        uv[at * 2 + 1] = attributes.uv.getY(vertex);
      }
    }
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(position, 3));
  if (color) geometry.setAttribute('color', new BufferAttribute(color, 3));
  if (uv) geometry.setAttribute('uv', new BufferAttribute(uv, 2));
  // No corner is shared between triangles, so every face gets its own flat normal.
  geometry.computeVertexNormals();
  return geometry;
}

function cornerCount(geometry: BufferGeometry): number {
  return geometry.index?.count ?? geometry.attributes.position.count;
}
