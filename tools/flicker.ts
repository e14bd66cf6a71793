/**
 * Two faces of different colours in one plane flicker: which of them is seen changes with every step.
 *   npx tsx tools/flicker.ts [words]
 * lists them for all kinds, or for those whose key contains a word.
 */
import {
  Box3,
  type Material,
  Mesh,
  type MeshStandardMaterial,
  type Object3D,
  Ray,
  Sphere,
  Vector3,
} from 'three';
import { CATALOG_BY_KIND } from '../app/game/catalog/registry';
import { createKindModels } from '../app/game/world/kindModels';
import { isCommand } from './steps';

/** Faces closer than this are one plane to the depth of a picture, m. */
const GAP = 0.0008;
/** Smaller overlaps are not seen, m². */
const LEAST_AREA = 0.001;

interface Triangle {
  corners: [Vector3, Vector3, Vector3];
  around: Sphere;
  normal: Vector3;
  /** Distance of its plane from the origin. */
  distance: number;
  material: Material;
}

export interface Flicker {
  at: Vector3;
  normal: Vector3;
  area: number;
  materials: [Material, Material];
}

/** The largest overlap of each pair of materials that can be seen. */
export function flickeringFaces(root: Object3D): Flicker[] {
  const triangles = trianglesOf(root);
  const planes = new Map<string, Triangle[]>();
  const floor = Math.max(0, new Box3().setFromObject(root).min.y) + GAP;
  for (const triangle of triangles) {
    const { x, y, z } = triangle.normal;
    // What the model stands on covers it.
    if (y < -0.9 && -triangle.distance < floor) continue;
    const key = [x, y, z].map((value) => Math.round(value * 200) + 0).join(' ');
    const list = planes.get(key);
    if (list) list.push(triangle);
    else planes.set(key, [triangle]);
  }
  const found = new Map<string, Flicker>();
  for (const list of planes.values()) {
    list.sort((a, b) => a.distance - b.distance);
    for (let i = 0; i < list.length; i++) {
      for (let j = i + 1; j < list.length && list[j].distance - list[i].distance < GAP; j++) {
        const [a, b] = [list[i], list[j]];
        if (!a.around.intersectsSphere(b.around)) continue;
        if (looksOf(a) === looksOf(b) || layerOf(a) !== layerOf(b)) continue;
        const overlap = overlapOf(a, b);
        if (!overlap || overlap.area < LEAST_AREA) continue;
        const key = [a.material.uuid, b.material.uuid, list[0].normal.toArray()].join(' ');
        if ((found.get(key)?.area ?? 0) >= overlap.area) continue;
        if (isCovered(overlap.at, a.normal, triangles)) continue;
        found.set(key, { ...overlap, normal: a.normal, materials: [a.material, b.material] });
      }
    }
  }
  return [...found.values()];
}

function trianglesOf(root: Object3D): Triangle[] {
  const triangles: Triangle[] = [];
  root.updateMatrixWorld(true);
  root.traverseVisible((node) => {
    if (!(node instanceof Mesh)) return;
    const { geometry, material } = node;
    const { position } = geometry.attributes;
    const count = geometry.index?.count ?? position.count;
    const groups = Array.isArray(material)
      ? geometry.groups
      : [{ start: 0, count, materialIndex: undefined }];
    for (const { start, count: length, materialIndex } of groups) {
      const own: Material = Array.isArray(material) ? material[materialIndex ?? 0] : material;
      if (!own || own.transparent) continue;
      for (let i = start; i < Math.min(start + length, count); i += 3) {
        const corner = (k: number) =>
          new Vector3()
            .fromBufferAttribute(position, geometry.index?.getX(i + k) ?? i + k)
            .applyMatrix4(node.matrixWorld);
        const corners: Triangle['corners'] = [corner(0), corner(1), corner(2)];
        const normal = corners[1].clone().sub(corners[0]).cross(corners[2].clone().sub(corners[0]));
        if (normal.lengthSq() < 1e-12) continue;
        normal.normalize();
        const around = new Sphere().setFromPoints(corners);
        triangles.push({ corners, around, normal, distance: normal.dot(corners[0]), material: own });
      }
    }
  });
  return triangles;
}

/** Two materials that cannot be told apart may share a plane. */
function looksOf({ material }: Triangle): string {
  const { color, map, type } = material as MeshStandardMaterial;
  return `${type} ${color?.getHex()} ${map?.uuid}`;
}

function layerOf({ material }: Triangle): number {
  return material.polygonOffset ? material.polygonOffsetUnits : 0;
}

/** Where two triangles of one plane cover each other. */
function overlapOf(a: Triangle, b: Triangle): { at: Vector3; area: number } | undefined {
  let polygon = [...a.corners];
  for (let i = 0; i < 3 && polygon.length > 2; i++) {
    const from = b.corners[i];
    const inward = b.normal.clone().cross(b.corners[(i + 1) % 3].clone().sub(from));
    const side = (p: Vector3) => p.clone().sub(from).dot(inward);
    polygon = polygon.flatMap((p, k) => {
      const next = polygon[(k + 1) % polygon.length];
      const [here, there] = [side(p), side(next)];
      const kept = here >= 0 ? [p] : [];
      if (here >= 0 !== there >= 0) kept.push(p.clone().lerp(next, here / (here - there)));
      return kept;
    });
  }
  if (polygon.length < 3) return undefined;
  const sum = new Vector3();
  for (let i = 1; i < polygon.length - 1; i++)
    sum.add(
      polygon[i]
        .clone()
        .sub(polygon[0])
        .cross(polygon[i + 1].clone().sub(polygon[0])),
    );
  const at = polygon.reduce((total, p) => total.add(p), new Vector3()).divideScalar(polygon.length);
  return { at, area: sum.length() / 2 };
}

/** Whether a point right in front of a face lies within a body: a ray out of it leaves more bodies than it enters. */
function isCovered(at: Vector3, normal: Vector3, triangles: readonly Triangle[]): boolean {
  // A slanting ray misses the edges that bodies share.
  const direction = normal
    .clone()
    .add(new Vector3(0.013, 0.007, 0.011))
    .normalize();
  const ray = new Ray(at.clone().addScaledVector(normal, 2 * GAP), direction);
  const hit = new Vector3();
  let within = 0;
  for (const {
    corners: [a, b, c],
    normal: facing,
  } of triangles)
    if (ray.intersectTriangle(a, b, c, false, hit)) within += Math.sign(facing.dot(direction));
  return within > 0;
}

if (isCommand(import.meta.filename)) {
  const words = process.argv.slice(2);
  const models = createKindModels({ catalog: CATALOG_BY_KIND });
  const colour = (material: Material) => (material as MeshStandardMaterial).color?.getHexString() ?? '?';
  const figures = (vector: Vector3) =>
    vector
      .toArray()
      .map((value) => Number(value.toFixed(3)))
      .join(', ');
  for (const kind of CATALOG_BY_KIND.keys()) {
    if (words.length > 0 && !words.some((word) => kind.includes(word))) continue;
    for (const { at, normal, area, materials } of flickeringFaces(models.model(kind).root))
      console.log(
        `${kind}: ${materials.map(colour).join(' and ')}, ${area.toFixed(3)} m² at ${figures(at)} facing ${figures(normal)}`,
      );
  }
}
