import {
  type BufferGeometry,
  type Material,
  Matrix3,
  Matrix4,
  type Mesh,
  type Object3D,
  Vector3,
} from 'three';
import { hashStr } from '../hash';
import { MAX_MI } from '../paint/paintProtocol';

/**
 * Finds the flat faces of a model and numbers them. Stored paint is addressed by these numbers, so every limit,
 * tolerance and order below is a promise: changing one moves the paint of players to other walls.
 */

/** Whole flat groups are numbered from 0, flat pieces of groups that are not flat from here. */
export const CLUSTER_BASE = 1024;
const CLUSTER_MAX_TRIS = 2500;
const CLUSTER_MAX_PER_MESH = 24;
const CLUSTER_MIN_AREA = 0.1;
const MAX_CLUSTERS = 64;

// In units of the mesh.
const PLANAR_TOL = 0.002;
const CLUSTER_FACE_TOL = 0.03;
const CLUSTER_PLANE_TOL = 0.01;
const MIN_EXTENT = 0.02;

/** A flat face in the coordinates of its mesh. One record serves every object of a kind. */
export interface FaceShape {
  /** Corners of its triangles, x, y and z of each. */
  vertices: Float64Array;
  center: Vector3;
  normal: Vector3;
  /** Left to right and bottom to top, seen from the front of an upright wall. */
  uAxis: Vector3;
  vAxis: Vector3;
  width: number;
  height: number;
}

/** A face as it stands in the world. */
export interface PaintFace {
  shape: FaceShape;
  /** Extent along u and v, m. */
  widthM: number;
  heightM: number;
  /** Metres per mesh unit along u and v. */
  scaleU: number;
  scaleV: number;
  worldCenter: Vector3;
  worldNormal: Vector3;
  worldU: Vector3;
  worldV: Vector3;
}

/** A mesh of a model, with the transform that it has in the world as part of one object. */
export interface PlacedMesh {
  mesh: Mesh;
  matrix: Matrix4;
}

export interface FaceCandidate {
  part: PlacedMesh;
  mi: number;
  shape: FaceShape;
  material: Material | undefined;
}

export interface NumberedFaces {
  faces: FaceCandidate[];
  /** Every mesh of the model: each hides what lies behind it, paintable or not. */
  parts: PlacedMesh[];
}

type Range = { start: number; count: number };

interface GroupFaces {
  materialIndex: number | undefined;
  whole: FaceShape | undefined;
  clusters: { shape: FaceShape; area: number }[];
}

// Objects of one kind share their geometry, so the search runs once for each kind.
const found = new WeakMap<BufferGeometry, GroupFaces[]>();

/**
 * Numbers the faces of a model, depth first. The model stands at its own origin with its transforms up to date;
 * `placement` puts it into the world.
 */
export function numberFaces(root: Object3D, placement: Matrix4): NumberedFaces {
  const faces: FaceCandidate[] = [];
  const parts: PlacedMesh[] = [];
  let planar = 0;
  let cluster = CLUSTER_BASE;
  root.traverse((object) => {
    const mesh = object as Mesh;
    if (!mesh.isMesh) return;
    const part = { mesh, matrix: new Matrix4().multiplyMatrices(placement, mesh.matrixWorld) };
    parts.push(part);
    if (isGroundPlane(mesh.geometry)) return;
    for (const group of findFaces(mesh.geometry)) {
      const material = Array.isArray(mesh.material)
        ? mesh.material[group.materialIndex ?? -1]
        : mesh.material;
      if (group.whole) {
        if (planar < CLUSTER_BASE) faces.push({ part, mi: planar++, shape: group.whole, material });
        continue;
      }
      for (const shape of largeClusters(group, part.matrix)) {
        if (cluster <= MAX_MI) faces.push({ part, mi: cluster++, shape, material });
      }
    }
  });
  return { faces, parts };
}

/** One short text for the numbered faces of a model: it changes when stored paint would move. */
export function fingerprintFaces(root: Object3D): string {
  root.updateWorldMatrix(true, true);
  const { faces } = numberFaces(root, new Matrix4());
  const millimetres = (...values: number[]) => values.map((value) => Math.round(value * 1000) + 0).join(' ');
  const texts = faces.map(({ part, mi, shape }) => {
    const face = placeFace(shape, part.matrix);
    return `${mi} ${millimetres(...face.worldCenter, ...face.worldNormal, ...face.worldU, face.widthM, face.heightM)};`;
  });
  const clusters = faces.filter(({ mi }) => mi >= CLUSTER_BASE).length;
  return `${faces.length - clusters}+${clusters} ${hashStr(texts.join(''))}`;
}

const linear = new Matrix3();

/** Gives a face its place and size in the world. */
export function placeFace(shape: FaceShape, matrix: Matrix4): PaintFace {
  linear.setFromMatrix4(matrix);
  const worldU = shape.uAxis.clone().applyMatrix3(linear);
  const worldV = shape.vAxis.clone().applyMatrix3(linear);
  const scaleU = worldU.length();
  const scaleV = worldV.length();
  return {
    shape,
    scaleU,
    scaleV,
    widthM: shape.width * scaleU,
    heightM: shape.height * scaleV,
    worldCenter: shape.center.clone().applyMatrix4(matrix),
    worldNormal: shape.normal.clone().applyMatrix3(linear.getNormalMatrix(matrix)).normalize(),
    worldU: worldU.normalize(),
    worldV: worldV.normalize(),
  };
}

function findFaces(geometry: BufferGeometry): GroupFaces[] {
  let groups = found.get(geometry);
  if (!groups) {
    const ranges = geometry.groups.length > 0 ? geometry.groups : [undefined];
    groups = ranges.map((range) => {
      const whole = makePlanarFace(geometry, range);
      return {
        materialIndex: range?.materialIndex,
        whole,
        clusters: whole ? [] : makeClusterFaces(geometry, range),
      };
    });
    found.set(geometry, groups);
  }
  return groups;
}

/** Which pieces are large enough depends on the scale of the object. */
function largeClusters({ clusters }: GroupFaces, matrix: Matrix4): FaceShape[] {
  const large: FaceShape[] = [];
  linear.setFromMatrix4(matrix);
  for (const { shape, area } of clusters) {
    if (large.length === CLUSTER_MAX_PER_MESH) break;
    const scaleU = axis.copy(shape.uAxis).applyMatrix3(linear).length();
    const scaleV = axis.copy(shape.vAxis).applyMatrix3(linear).length();
    if (area * scaleU * scaleV >= CLUSTER_MIN_AREA) large.push(shape);
  }
  return large;
}

const axis = new Vector3();

/** Plane primitives laid flat are ground: they take no paint and no number. */
function isGroundPlane(geometry: BufferGeometry): boolean {
  return geometry.type === 'PlaneGeometry' && (geometry.getAttribute('normal')?.getY(0) ?? 0) > 0.9;
}

/** Corners of the triangles of one geometry group, or of the whole geometry. */
function readTriangles(geometry: BufferGeometry, range?: Range): Float64Array | undefined {
  const position = geometry.getAttribute('position');
  if (!position) return undefined;
  const { index } = geometry;
  const total = index ? index.count : position.count;
  const start = range?.start ?? 0;
  const count = Math.min(range?.count ?? total, total - start);
  if (count < 3 || count % 3 !== 0) return undefined;
  const corners = new Float64Array(count * 3);
  for (let i = 0; i < count; i++) {
    const vertex = index ? index.getX(start + i) : start + i;
    corners[i * 3] = position.getX(vertex);
    corners[i * 3 + 1] = position.getY(vertex);
    corners[i * 3 + 2] = position.getZ(vertex);
  }
  return corners;
}

function makePlanarFace(geometry: BufferGeometry, range?: Range): FaceShape | undefined {
  const corners = readTriangles(geometry, range);
  return corners && faceFromVertices(corners, PLANAR_TOL);
}

/** One face of triangles that lie within `tolerance` of a common plane. */
function faceFromVertices(vertices: Float64Array, tolerance: number): FaceShape | undefined {
  const normal = new Vector3();
  for (let i = 0; i < vertices.length; i += 9) normal.add(cross(vertices, i));
  if (normal.lengthSq() < 1e-10) return undefined;
  normal.normalize();

  const uAxis = (Math.abs(normal.y) > 0.9 ? new Vector3(0, 0, 1) : new Vector3(0, 1, 0))
    .cross(normal)
    .normalize();
  const vAxis = normal.clone().cross(uAxis).normalize();
  const first = along(normal, vertices, 0);
  const min = new Vector3(Infinity, Infinity, Infinity);
  const max = new Vector3(-Infinity, -Infinity, -Infinity);
  const local = new Vector3();
  for (let i = 0; i < vertices.length; i += 3) {
    local.set(along(uAxis, vertices, i), along(vAxis, vertices, i), along(normal, vertices, i));
    if (Math.abs(local.z - first) > tolerance) return undefined;
    min.min(local);
    max.max(local);
  }
  const width = max.x - min.x;
  const height = max.y - min.y;
  if (width < MIN_EXTENT || height < MIN_EXTENT) return undefined;

  const center = new Vector3()
    .addScaledVector(uAxis, (min.x + max.x) / 2)
    .addScaledVector(vAxis, (min.y + max.y) / 2)
    .addScaledVector(normal, (min.z + max.z) / 2);
  return { vertices, center, normal, uAxis, vAxis, width, height };
}

/** The flat pieces of a group that is not one plane: a wall with window reveals, a roof, stairs. */
function makeClusterFaces(geometry: BufferGeometry, range?: Range): { shape: FaceShape; area: number }[] {
  const corners = readTriangles(geometry, range);
  if (!corners || corners.length / 9 > CLUSTER_MAX_TRIS) return [];
  const clusters: { normal: Vector3; distance: number; triangles: number[]; area: number }[] = [];
  for (let i = 0; i < corners.length; i += 9) {
    const normal = cross(corners, i).clone();
    const length = normal.length();
    if (length < 1e-9) continue;
    normal.divideScalar(length);
    let cluster = clusters.find(
      (other) =>
        other.normal.dot(normal) >= 0.999 &&
        Math.abs(along(other.normal, corners, i) - other.distance) <= CLUSTER_PLANE_TOL &&
        Math.abs(along(other.normal, corners, i + 3) - other.distance) <= CLUSTER_PLANE_TOL &&
        Math.abs(along(other.normal, corners, i + 6) - other.distance) <= CLUSTER_PLANE_TOL,
    );
    if (!cluster) {
      if (clusters.length === MAX_CLUSTERS) continue;
      cluster = { normal, distance: along(normal, corners, i), triangles: [], area: 0 };
      clusters.push(cluster);
    }
    cluster.triangles.push(i);
    cluster.area += length / 2;
  }
  return clusters.flatMap(({ triangles, area }) => {
    const vertices = new Float64Array(triangles.length * 9);
    for (const [i, start] of triangles.entries()) vertices.set(corners.subarray(start, start + 9), i * 9);
    const shape = faceFromVertices(vertices, CLUSTER_FACE_TOL);
    return shape ? [{ shape, area }] : [];
  });
}

const crossed = new Vector3();

/** (b − a) × (c − a) of the triangle that starts at `i`; the result is reused by the next call. */
function cross(p: Float64Array, i: number): Vector3 {
  const abx = p[i + 3] - p[i];
  const aby = p[i + 4] - p[i + 1];
  const abz = p[i + 5] - p[i + 2];
  const acx = p[i + 6] - p[i];
  const acy = p[i + 7] - p[i + 1];
  const acz = p[i + 8] - p[i + 2];
  return crossed.set(aby * acz - abz * acy, abz * acx - abx * acz, abx * acy - aby * acx);
}

function along(direction: Vector3, p: Float64Array, i: number): number {
  return direction.x * p[i] + direction.y * p[i + 1] + direction.z * p[i + 2];
}
