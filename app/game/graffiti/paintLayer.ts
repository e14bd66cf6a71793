import {
  BackSide,
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  Group,
  LineBasicMaterial,
  LineLoop,
  Matrix3,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  Vector3,
} from 'three';
import type { OverlayMaterial } from '../paint/wall/PaintPicture';
import type { FaceShape, PaintFace } from './faces';

export type PaintMaterial = MeshStandardMaterial & OverlayMaterial;

/**
 * What stands on a painted face. Everything is placed in the frame of the face: x along u, y along v and z outwards
 * from its centre, in units of its mesh.
 */

const PAINT_TINT = 0xffffff;
const PAINT_ROUGHNESS = 0.9;
/** Texels below this alpha are not drawn at all. */
const PAINT_ALPHA_CUT = 0.002;

// Metres in front of the face, or beyond the far side of a pane.
const PROXY_LIFT = 0.006;
const LAYER_LIFT = 0.002;
const DECAL_LIFT = 0.0012;
const GLASS_BACK_GAP = 0.004;
/** Mesh units in front of the ray target. */
const OUTLINE_LIFT = 0.003;

/** Rays hit what is invisible, so ray targets cost nothing to draw. */
const PROXY_MAT = new MeshBasicMaterial({ visible: false, side: DoubleSide });
const OUTLINE_MAT = new LineBasicMaterial({
  color: 0xff4d4d,
  transparent: true,
  opacity: 0.95,
  depthWrite: false,
});

const geometries = new WeakMap<FaceShape, BufferGeometry>();

/** The flattened triangles of a face with texture coordinates from 0 to 1; one for all objects of a kind. */
export function faceGeometry(shape: FaceShape): BufferGeometry {
  const known = geometries.get(shape);
  if (known) return known;
  const { vertices, center, uAxis, vAxis, width, height } = shape;
  const position = new Float32Array(vertices.length);
  const uv = new Float32Array((vertices.length / 3) * 2);
  const corner = new Vector3();
  for (let i = 0; i < vertices.length; i += 3) {
    corner.fromArray(vertices, i).sub(center);
    position[i] = corner.dot(uAxis);
    position[i + 1] = corner.dot(vAxis);
    uv[(i / 3) * 2] = position[i] / width + 0.5;
    uv[(i / 3) * 2 + 1] = position[i + 1] / height + 0.5;
  }
  const geometry = flatGeometry(position, uv);
  geometries.set(shape, geometry);
  return geometry;
}

export function flatGeometry(position: Float32Array, uv: Float32Array): BufferGeometry {
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(position, 3));
  geometry.setAttribute('uv', new BufferAttribute(uv, 2));
  geometry.computeVertexNormals();
  return geometry;
}

/** The frame of a face within its mesh. */
function faceMatrix({ uAxis, vAxis, normal, center }: FaceShape): Matrix4 {
  return new Matrix4().makeBasis(uAxis, vAxis, normal).setPosition(center);
}

/** Metres in mesh units, for standing off a face. */
function lift(metres: number, { scaleU, scaleV }: PaintFace): number {
  return metres / Math.max(scaleU, scaleV, 0.001);
}

/** An invisible target for rays. It stands in no scene; its transform is the world transform. */
export function makeProxy(geometry: BufferGeometry): Mesh {
  const proxy = new Mesh(geometry, PROXY_MAT);
  proxy.matrixAutoUpdate = false;
  return proxy;
}

export function placeProxy(proxy: Mesh, meshMatrix: Matrix4, face: PaintFace, onFace: boolean): void {
  proxy.matrix.multiplyMatrices(meshMatrix, faceMatrix(face.shape));
  if (onFace) proxy.matrix.multiply(new Matrix4().makeTranslation(0, 0, lift(PROXY_LIFT, face)));
  proxy.matrixWorld.copy(proxy.matrix);
}

/** A still group in the frame of the face; `meshMatrix` is relative to the group's future parent. */
export function makeLayer(meshMatrix: Matrix4, shape: FaceShape): Group {
  const layer = new Group();
  layer.matrixAutoUpdate = false;
  layer.matrix.multiplyMatrices(meshMatrix, faceMatrix(shape));
  return layer;
}

/** Lit like the wall, so paint follows the time of day and the lamps; invisible until it has a texture. */
export function makePaintMaterial(): PaintMaterial {
  return new MeshStandardMaterial({
    color: PAINT_TINT,
    roughness: PAINT_ROUGHNESS,
    metalness: 0,
    transparent: true,
    depthWrite: false,
    forceSinglePass: true,
    side: DoubleSide,
    polygonOffset: true,
    polygonOffsetFactor: -1,
    polygonOffsetUnits: -1,
    alphaTest: PAINT_ALPHA_CUT,
    visible: false,
  }) as PaintMaterial;
}

export function makeOverlay(face: PaintFace, material: PaintMaterial): Mesh {
  return still(new Mesh(faceGeometry(face.shape), material), 2, lift(LAYER_LIFT, face));
}

/** Paint on a relief part; its corners already stand off the part. */
export function makeHull(geometry: BufferGeometry, material: PaintMaterial): Mesh {
  return still(new Mesh(geometry, material), 2, 0);
}

/** Shows the paint of a pane from its other side, just beyond the opposite face. */
export function makeGlassBack(
  shape: FaceShape,
  front: PaintMaterial,
  thickness: number,
  meshMatrix: Matrix4,
): Mesh<BufferGeometry, PaintMaterial> {
  const material = front.clone();
  material.side = BackSide;
  const metresPerUnit = shape.normal.clone().applyMatrix3(new Matrix3().setFromMatrix4(meshMatrix)).length();
  const back = new Mesh(faceGeometry(shape), material);
  back.frustumCulled = false;
  return still(back, 1, -(thickness + GLASS_BACK_GAP) / Math.max(metresPerUnit, 0.001));
}

/** A sticker lies under the paint layer: fresh paint covers it. The newer of two stickers is drawn later. */
export function makeDecal(geometry: BufferGeometry, material: PaintMaterial, face: PaintFace, id: number) {
  return still(new Mesh(geometry, material), 1.5 + (0.4 * id) / (id + 1_000_000), lift(DECAL_LIFT, face));
}

export function makeOutline(face: PaintFace): LineLoop {
  const [u, v] = [face.shape.width / 2, face.shape.height / 2];
  const corners = [-u, -v, 0, u, -v, 0, u, v, 0, -u, v, 0];
  const geometry = new BufferGeometry().setAttribute(
    'position',
    new BufferAttribute(new Float32Array(corners), 3),
  );
  const outline = new LineLoop(geometry, OUTLINE_MAT);
  outline.frustumCulled = false;
  return still(outline, 20, lift(PROXY_LIFT, face) + OUTLINE_LIFT);
}

function still<Thing extends Mesh | LineLoop>(thing: Thing, renderOrder: number, z: number): Thing {
  thing.renderOrder = renderOrder;
  thing.position.z = z;
  thing.updateMatrix();
  thing.matrixAutoUpdate = false;
  thing.userData.graffitiOverlay = true;
  return thing;
}
