import { Matrix3, type Mesh, Raycaster, Vector3 } from 'three';
import type { WallRecord, WallTable } from '../graffitiWorldData';

/** Metres from head to knee: what ends below can be stepped on. */
const STEP_OVER_M = 0.85;
const SIDES = [0, 0.25, -0.25];

const raycaster = new Raycaster();
const normal = new Vector3();
const normalMatrix = new Matrix3();
const nearWalls: WallRecord[] = [];

interface Direction {
  x: number;
  z: number;
}

/**
 * Keeps a player with a tool in hand `minDist` away from walls. (px, py, pz) is the head, (dx, dz) the wanted
 * direction, `step` the length of one movement step. Returns the direction left along the walls, [0, 0] for
 * standing still, or null when nothing is in the way.
 */
export function limitMove(
  walls: WallTable,
  meshes: readonly Mesh[],
  px: number,
  py: number,
  pz: number,
  dx: number,
  dz: number,
  step: number,
  minDist: number,
): [number, number] | null {
  const wanted = Math.hypot(dx, dz);
  if (minDist <= 0 || wanted === 0) return null;
  let way: Direction = { x: dx / wanted, z: dz / wanted };
  let limited = false;
  walls.near(px, pz, minDist + step, nearWalls);
  // The second pass is for the other wall of a corner.
  for (let pass = 0; pass < 2; pass++) {
    let changed = false;
    for (const wall of nearWalls) {
      if (!isInFront(wall, px, py, pz, minDist + step)) continue;
      const toward = way.x * wall.nx + way.z * wall.nz;
      if (toward >= 0) continue;
      way.x -= toward * wall.nx;
      way.z -= toward * wall.nz;
      changed = true;
    }
    const free = limitByGeometry(meshes, px, py, pz, way, minDist + step);
    if (free) way = free;
    if (!free && !changed) break;
    limited = true;
  }
  if (!limited) return null;
  const left = Math.hypot(way.x, way.z);
  return left < 0.05 ? [0, 0] : [way.x / left, way.z / left];
}

function isInFront(wall: WallRecord, px: number, py: number, pz: number, reach: number): boolean {
  if (py < wall.y0 || py - STEP_OVER_M > wall.y0 + wall.heightM) return false;
  const x = px - wall.x;
  const z = pz - wall.z;
  const lift = x * wall.nx + z * wall.nz;
  return lift >= 0 && lift <= reach && Math.abs(x * wall.tx + z * wall.tz) <= wall.widthM / 2;
}

/** Doors that hang in front of a larger face, and mirrored faces, are only found in the real geometry. */
function limitByGeometry(
  meshes: readonly Mesh[],
  px: number,
  py: number,
  pz: number,
  way: Direction,
  reach: number,
): Direction | null {
  const length = Math.hypot(way.x, way.z);
  if (meshes.length === 0 || length < 1e-6) return null;
  const x = way.x / length;
  const z = way.z / length;
  const { origin, direction } = raycaster.ray;
  direction.set(x, 0, z);
  // The path towards a slanting wall is longer than the distance to it.
  raycaster.far = reach * 2.5 + 0.3;
  const left = { ...way };
  let limited = false;
  for (const side of SIDES) {
    origin.set(px - z * side, py - 0.5, pz + x * side);
    const hit = raycaster.intersectObjects(meshes as Mesh[], false)[0];
    if (!hit?.face) continue;
    // Objects may be stretched along one side.
    normal.copy(hit.face.normal).applyNormalMatrix(normalMatrix.getNormalMatrix(hit.object.matrixWorld));
    const flat = Math.hypot(normal.x, normal.z);
    if (Math.abs(normal.y) > 0.5 || flat < 1e-6) continue;
    const facing = normal.x * x + normal.z * z > 0 ? -1 : 1;
    const nx = (normal.x / flat) * facing;
    const nz = (normal.z / flat) * facing;
    const approach = -(x * nx + z * nz);
    if (approach < 0.05 || hit.distance * approach > reach) continue;
    const toward = left.x * nx + left.z * nz;
    if (toward >= 0) continue;
    left.x -= toward * nx;
    left.z -= toward * nz;
    limited = true;
  }
  return limited ? left : null;
}
