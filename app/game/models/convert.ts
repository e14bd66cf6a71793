/*
 * Walks a three.js object tree and turns the meshes it can express into flat editor parts, with
 * centre, size and colour in world terms and angles in degrees. partsFromBuild refreshes the world
 * matrices first, then hands every drawn mesh to convert. That picks a shape from the geometry's
 * construction parameters, or falls back to the bounding box. Both shape builders end in placed,
 * which moves the local centre into the world. A null on the way counts as skipped.
 */
import {
  type BufferGeometry,
  type Color,
  Euler,
  type Material,
  MathUtils,
  type Matrix4,
  type Mesh,
  type Object3D,
  Quaternion,
  Vector3,
} from 'three';
import { clamp } from '../sim/math';
import { rounded } from './partMath';
import { MAX_PARTS, MIN_SIZE, type Part } from './types';

/** Meshes built by other code, turned into part lists for the model editor. */

interface Dimensions {
  width: number;
  height: number;
  depth: number;
  radius: number;
  radiusTop: number;
  radiusBottom: number;
  outerRadius: number;
  radialSegments: number;
  thetaLength: number;
}

const NO_COLOR = '#8b93a6';
const TEXTURED = '#a0a4ae';

export interface BuildParts {
  parts: Part[];
  /** Shapes replaced by a box around them. */
  approx: number;
  skipped: number;
  /** Parts beyond the most that a model may have. */
  cut: number;
}

/** A catalog object as parts. Takes the build as made, piece by piece, not a merged model. */
export function partsFromBuild(group: Object3D): BuildParts {
  const result: BuildParts = { parts: [], approx: 0, skipped: 0, cut: 0 };
  // convert reads matrixWorld, which stays stale until a render or this call. Parents are
  // refreshed too, as the group may hang inside another object.
  group.updateWorldMatrix(true, true);
  group.traverse((node) => {
    const mesh = node as Mesh;
    // Plain groups and meshes switched off themselves are passed over without counting as skipped.
    if (!mesh.isMesh || !mesh.geometry || !mesh.visible) return;
    const made = isDrawn(mesh) ? convert(mesh) : null;
    if (!made) {
      result.skipped++;
      return;
    }
    result.parts.push(rounded(made));
    // Only the bounding-box fallback in convert gives this name, so renaming it there would
    // silently stop the count.
    if (made.n === 'Teil') result.approx++;
  });
  // Must be counted before the slice below shortens the list. Parts that are then dropped as too
  // thin show up in neither count.
  result.cut = Math.max(0, result.parts.length - MAX_PARTS);
  result.parts = result.parts
    .slice(0, MAX_PARTS)
    .filter((part) => Math.min(part.sx!, part.sy!, part.sz!) > MIN_SIZE);
  return result;
}

function materialsOf(mesh: Mesh): Material[] {
  return [mesh.material].flat().filter(Boolean);
}

function isDrawn(mesh: Mesh): boolean {
  // Opacity matters only on a transparent material: 0.01 on an opaque one still draws. One visible
  // material is enough for the mesh, while instanced meshes are refused, since one of them stands
  // for many copies.
  const seen = (material: Material) => material.visible && !(material.transparent && material.opacity < 0.05);
  return !('isInstancedMesh' in mesh) && materialsOf(mesh).some(seen);
}

function colorOf(mesh: Mesh): string {
  const colored = materialsOf(mesh) as (Material & { color?: Color; map?: unknown })[];
  const material = colored.find((one) => one.color) ?? colored[0];
  if (!material?.color) return NO_COLOR;
  const hex = material.color.getHexString();
  // A white base colour leaves a texture unchanged, so it says nothing about the look. White with
  // a map gives the neutral grey, white without one stays #ffffff.
  return material.map && hex === 'ffffff' ? TEXTURED : `#${hex}`;
}

/** Where a mesh stands in the world; mirrored scales count as plain ones. */
interface Stand {
  matrix: Matrix4;
  turn: Quaternion;
  scale: [number, number, number];
  color: string;
}

function convert(mesh: Mesh): Part | null {
  const geometry = mesh.geometry;
  const size = dimensionsOf(geometry);
  const [turn, scale] = [new Quaternion(), new Vector3()];
  mesh.matrixWorld.decompose(new Vector3(), turn, scale);
  const factors = scale.toArray().map(Math.abs) as [number, number, number];
  const stand: Stand = { matrix: mesh.matrixWorld, turn, scale: factors, color: colorOf(mesh) };
  const origin = new Vector3();
  // A full turn is about 6.283. Geometry without the parameter gets 7 and counts as closed; a half
  // cylinder with 3.14 leaves the switch and becomes a box.
  const closed = (size.thetaLength ?? 7) >= 6.2;

  switch (geometry.type) {
    case 'BoxGeometry':
      return solid('Box', 'box', stand, origin, [size.width!, size.height!, size.depth!]);
    case 'CylinderGeometry':
    case 'ConeGeometry': {
      if (!closed) break;
      const cone = geometry.type === 'ConeGeometry';
      const [bottom, top] = cone ? [size.radius!, 0] : [size.radiusBottom!, size.radiusTop!];
      return cylinder(
        cone ? 'Kegel' : 'Zylinder',
        stand,
        origin,
        1,
        bottom,
        top,
        size.height!,
        size.radialSegments,
      );
    }
    case 'SphereGeometry':
    case 'IcosahedronGeometry': {
      const diameter = 2 * (size.radius ?? 1);
      return solid('Kugel', 'sph', stand, origin, [diameter, diameter, diameter]);
    }
  }

  if (!geometry.boundingBox) geometry.computeBoundingBox();
  const box = geometry.boundingBox;
  if (!box || box.isEmpty()) return null;
  const centre = box.getCenter(new Vector3());
  const extent = box.getSize(new Vector3()).toArray();
  if (geometry.type === 'CircleGeometry' || geometry.type === 'RingGeometry') {
    // A flat disc has no extent along its own axis, so the smallest side finds it: a circle in the
    // XY plane gives axis 2. A ring is filled up to its outer radius.
    const axis = extent.indexOf(Math.min(...extent));
    const radius = size.outerRadius ?? size.radius ?? 0;
    return cylinder('Scheibe', stand, centre, axis, radius, radius, Math.max(extent[axis], 0.02), 16);
  }
  const part = solid('Teil', 'box', stand, centre, extent);
  // Applied after scaling, so a plane of 1 × 1 × 0 becomes a plate 0.02 thick instead of being
  // dropped as too thin.
  for (const side of ['sx', 'sy', 'sz'] as const) part[side] = Math.max(part[side]!, 0.02);
  return part;
}

function solid(n: string, s: 'box' | 'sph', stand: Stand, centre: Vector3, size: number[]): Part {
  const [sx, sy, sz] = size.map((side, axis) => side * stand.scale[axis]);
  return placed({ n, s, c: stand.color, sx, sy, sz }, stand.matrix, centre, stand.turn);
}

const ABOUT_X = new Vector3(1, 0, 0);
const ABOUT_Z = new Vector3(0, 0, 1);
/** Carries Y onto the axis with this number. */
const ONTO_AXIS = [
  new Quaternion().setFromAxisAngle(ABOUT_Z, -Math.PI / 2),
  new Quaternion(),
  new Quaternion().setFromAxisAngle(ABOUT_X, Math.PI / 2),
];
const OVER = new Quaternion().setFromAxisAngle(ABOUT_X, Math.PI);
/**
 * Geometry cylinders run along Y, cylinder parts along Z. Multiplied in last, this acts first and
 * carries the part's Z onto the mesh's Y.
 */
const Y_TO_Z = new Quaternion().setFromAxisAngle(ABOUT_X, -Math.PI / 2);
const ACROSS = [
  [1, 2],
  [0, 2],
  [0, 1],
];

function cylinder(
  n: string,
  stand: Stand,
  centre: Vector3,
  axis: number,
  bottom: number,
  top: number,
  length: number,
  corners = 10,
): Part | null {
  // Written as negated comparisons so that NaN and missing sizes are refused as well as zero.
  if (!(bottom > 0 || top > 0) || !(length > 0)) return null;
  const turn = stand.turn.clone().multiply(ONTO_AXIS[axis]);
  // A part is sized by its wide end and narrows towards the other. Radii of 0.5 below and 0.2
  // above give a width of 1 and tp 0.4; with the wide end on top, OVER turns the part upside down.
  const [big, small] = top > bottom ? [top, bottom] : [bottom, top];
  if (top > bottom) turn.multiply(OVER);
  turn.multiply(Y_TO_Z);
  const [across, up] = ACROSS[axis].map((side) => 2 * big * stand.scale[side]);
  const part: Part = { n, s: 'cyl', c: stand.color, sx: across, sy: up, sz: length * stand.scale[axis] };
  const tp = Math.round((Math.max(0, small) / big) * 1000) / 1000;
  if (tp < 0.999) part.tp = tp;
  // Zero or no corners mean 10, and 32 become 16. The value is stored only where it differs from
  // 10.
  const sg = Math.round(clamp(corners || 10, 3, 16));
  if (sg !== 10) part.sg = sg;
  return placed(part, stand.matrix, centre, turn);
}

function placed(part: Part, matrix: Matrix4, centre: Vector3, turn: Quaternion): Part {
  const { x, y, z } = centre.clone().applyMatrix4(matrix);
  // The three angles hold only in this order; applying them in another gives a different turn.
  const angles = new Euler().setFromQuaternion(turn, 'YXZ');
  const [rx, ry, rz] = [angles.x, angles.y, angles.z].map(MathUtils.radToDeg);
  return Object.assign(part, { x, y, z, rx, ry, rz });
}

function dimensionsOf(geometry: BufferGeometry): Partial<Dimensions> {
  return (geometry as BufferGeometry & { parameters?: Partial<Dimensions> }).parameters ?? {};
}
