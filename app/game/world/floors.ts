import { type BufferGeometry, type Matrix4, type Mesh, PlaneGeometry, Vector3 } from 'three';
import { clamp } from '../sim/math';

/** Keeps laid floors from flickering against the ground, metres. */
const LIFT = 0.025;
const MOST_CELLS = 48;

const point = new Vector3();

/** Half the diagonal of a floor at the object's scale, and a metre: how far around it terrain matters. */
export function floorReach(floor: Mesh, scale: number): number {
  const { width, height } = (floor.geometry as PlaneGeometry).parameters;
  return (Math.hypot(width, height) / 2) * scale + 1;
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
  const cells = (metres: number) => clamp(Math.ceil(metres * scale), 1, MOST_CELLS);
  const geometry = new PlaneGeometry(base.width, base.height, cells(base.width), cells(base.height));
  geometry.rotateX(-Math.PI / 2);
  const { position } = geometry.attributes;
  for (let i = 0; i < position.count; i++) {
    point.fromBufferAttribute(position, i).applyMatrix4(floor.matrixWorld).applyMatrix4(transform);
    position.setY(i, position.getY(i) + (height(point.x, point.z) + LIFT) / scale);
  }
  geometry.computeVertexNormals();
  return geometry;
}
