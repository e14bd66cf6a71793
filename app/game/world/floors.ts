import { type BufferGeometry, Matrix4, type Mesh, PlaneGeometry, Vector3 } from 'three';
import { clamp } from '../sim/math';

/** Keeps laid floors from flickering against the ground, metres. */
const LIFT = 0.025;
const MOST_CELLS = 48;

const point = new Vector3();
const placed = new Matrix4();

/** Width and depth of a placed floor, m; an object stretched along x has longer floors. */
function sizeOf(floor: Mesh, transform: Matrix4): [width: number, depth: number] {
  const { width, height } = (floor.geometry as PlaneGeometry).parameters;
  placed.multiplyMatrices(transform, floor.matrixWorld);
  return [
    width * point.setFromMatrixColumn(placed, 0).length(),
    height * point.setFromMatrixColumn(placed, 2).length(),
  ];
}

/** Half the diagonal of a placed floor, and a metre: how far around it terrain matters. */
export function floorReach(floor: Mesh, transform: Matrix4): number {
  return Math.hypot(...sizeOf(floor, transform)) / 2 + 1;
}

/**
 * A floor of a model laid over the terrain, in the floor's own frame: cells of about a metre whose corners keep
 * the floor's height above the ground. `transform` is the object's, `scale` its vertical scale.
 */
export function laidFloor(
  floor: Mesh,
  transform: Matrix4,
  scale: number,
  height: (x: number, z: number) => number,
): BufferGeometry {
  const base = (floor.geometry as PlaneGeometry).parameters;
  const [across, along] = sizeOf(floor, transform).map((metres) =>
    // A size of exactly 8 m may come out a hair larger.
    clamp(Math.ceil(metres - 1e-6), 1, MOST_CELLS),
  );
  const geometry = new PlaneGeometry(base.width, base.height, across, along);
  geometry.rotateX(-Math.PI / 2);
  const { position } = geometry.attributes;
  for (let i = 0; i < position.count; i++) {
    point.fromBufferAttribute(position, i).applyMatrix4(floor.matrixWorld).applyMatrix4(transform);
    position.setY(i, position.getY(i) + (height(point.x, point.z) + LIFT) / scale);
  }
  geometry.computeVertexNormals();
  return geometry;
}
