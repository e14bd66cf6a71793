import {
  BufferAttribute,
  BufferGeometry,
  type Group,
  type Material,
  Matrix3,
  Mesh,
  type Object3D,
  PlaneGeometry,
  Vector3,
} from 'three';
import { fakeGlassOf } from '../catalog/dayMaterials';

/** A plane laid flat in its geometry: ground. A plane turned flat by its mesh is an ordinary face. */
export function isFloor(node: Object3D): node is Mesh<PlaneGeometry> {
  return (
    node instanceof Mesh &&
    node.geometry instanceof PlaneGeometry &&
    node.geometry.attributes.normal.getY(0) > 0.9
  );
}

/**
 * Joins the model's direct child meshes that share one material object. The order that results numbers the
 * painted faces: what is not merged keeps its order, merged meshes follow in the order their materials appear.
 */
export function mergeProto(model: Group, roofs: ReadonlySet<Object3D>): void {
  const byMaterial = new Map<Material, Mesh[]>();
  for (const child of model.children) {
    if (!mergeable(child, roofs)) continue;
    const material = child.material as Material;
    const group = byMaterial.get(material);
    if (group) group.push(child);
    else byMaterial.set(material, [child]);
  }
  for (const [material, meshes] of byMaterial) {
    // A single pane is baked too: the glass shader takes the object's origin from the model's transform.
    if (meshes.length < 2 && !fakeGlassOf(material)) continue;
    const merged = new Mesh(joinMeshes(meshes), material);
    model.remove(...meshes);
    model.add(merged);
  }
}

function mergeable(node: Object3D, roofs: ReadonlySet<Object3D>): node is Mesh {
  if (!(node instanceof Mesh) || !node.material || Array.isArray(node.material) || node.material.transparent)
    return false;
  if (node.geometry instanceof PlaneGeometry || roofs.has(node)) return false;
  if (Object.keys(node.userData).length > 0 || node.name || node.renderOrder !== 0) return false;
  if (!node.visible || !node.frustumCulled || node.children.length > 0) return false;
  node.updateMatrix();
  if (node.matrix.determinant() <= 0) return false;
  const { attributes, morphAttributes } = node.geometry as BufferGeometry;
  const plain = Object.keys(morphAttributes).length === 0;
  return plain && Boolean(attributes.position && attributes.normal && attributes.uv);
}

const point = new Vector3();
const normalMatrix = new Matrix3();

function joinMeshes(meshes: readonly Mesh[]): BufferGeometry {
  let vertices = 0;
  let corners = 0;
  for (const { geometry } of meshes) {
    vertices += geometry.attributes.position.count;
    corners += geometry.index?.count ?? geometry.attributes.position.count;
  }
  const position = new Float32Array(vertices * 3);
  const normal = new Float32Array(vertices * 3);
  const uv = new Float32Array(vertices * 2);
  const index = vertices <= 65535 ? new Uint16Array(corners) : new Uint32Array(corners);
  let vertex = 0;
  let corner = 0;
  for (const { geometry, matrix } of meshes) {
    const { attributes, index: own } = geometry;
    const { count } = attributes.position;
    normalMatrix.getNormalMatrix(matrix);
    for (let i = 0; i < count; i++) {
      const at = vertex + i;
      point
        .fromBufferAttribute(attributes.position, i)
        .applyMatrix4(matrix)
        .toArray(position, at * 3);
      point.fromBufferAttribute(attributes.normal, i).applyNormalMatrix(normalMatrix);
      point.toArray(normal, at * 3);
      uv[at * 2] = attributes.uv.getX(i);
      uv[at * 2 + 1] = attributes.uv.getY(i);
    }
    const length = own?.count ?? count;
    for (let i = 0; i < length; i++) index[corner + i] = vertex + (own ? own.getX(i) : i);
    vertex += count;
    corner += length;
  }
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(position, 3))
    .setAttribute('normal', new BufferAttribute(normal, 3))
    .setAttribute('uv', new BufferAttribute(uv, 2))
    .setIndex(new BufferAttribute(index, 1));
}
