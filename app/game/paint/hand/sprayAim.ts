import {
  type Intersection,
  Matrix3,
  type Mesh,
  type PerspectiveCamera,
  Raycaster,
  Vector2,
  Vector3,
} from 'three';
import { clamp } from '../../sim/math';
import { SURFACES, type WallRecord } from '../graffitiWorldData';
import type { PaintSurface } from '../wall/PaintSurface';
import type { HandOffset } from './armReach';

/** What the tool points at; metres, `t` in ms. The normal is absent where the face has no wall record. */
export interface AimHit {
  point: Vector3;
  distance: number;
  t: number;
  nx?: number;
  ny?: number;
  nz?: number;
}

/** A paintable face under the aim point. */
export interface SurfaceHit {
  mesh: Mesh;
  surface: PaintSurface;
  point: Vector3;
  distance: number;
  /** Texture coordinates. */
  u: number;
  v: number;
  intersection: Intersection;
}

const axis = new Vector3();
const normal = new Vector3();
const normalMatrix = new Matrix3();

/** The ray from the camera through the aim point, and what it hits. */
export class SprayAim {
  readonly center = new Vector2();
  private readonly camera: PerspectiveCamera;
  private readonly raycaster = new Raycaster();
  private readonly tilt: [number, number] = [127, 127];
  private tiltOf = -1;

  constructor(camera: PerspectiveCamera) {
    this.camera = camera;
  }

  /** The nearest mesh counts only when it is a paintable face: whatever stands in front hides the wall. */
  cast(meshes: readonly Mesh[], reach: number, hand: HandOffset): SurfaceHit | null {
    const { camera, raycaster } = this;
    this.tiltOf = -1;
    camera.updateMatrixWorld();
    raycaster.setFromCamera(this.center, camera);
    raycaster.far = reach;
    // The hand moves across the view and keeps its direction, so long lines stay straight.
    if (hand.x !== 0 || hand.y !== 0) {
      raycaster.ray.origin.addScaledVector(axis.setFromMatrixColumn(camera.matrixWorld, 0), hand.x);
      raycaster.ray.origin.addScaledVector(axis.setFromMatrixColumn(camera.matrixWorld, 1), hand.y);
    }
    const intersection = raycaster.intersectObjects(meshes as Mesh[], false)[0];
    const surface: PaintSurface | undefined = intersection?.object.userData.surface;
    if (!surface || !intersection.uv) return null;
    const { point, distance, uv } = intersection;
    return { mesh: intersection.object as Mesh, surface, point, distance, u: uv.x, v: uv.y, intersection };
  }

  /** Normal of the hit triangle in the world, turned towards the player. */
  trueNormal({ mesh, intersection }: SurfaceHit): Vector3 | null {
    if (!intersection.face) return null;
    normal
      .copy(intersection.face.normal)
      .applyMatrix3(normalMatrix.getNormalMatrix(mesh.matrixWorld))
      .normalize();
    if (normal.dot(this.raycaster.ray.direction) > 0) normal.negate();
    return Number.isFinite(normal.x + normal.y + normal.z) ? normal : null;
  }

  /** Direction of the ray against a surface, 127 + 127 × component along u and v; 127, 127 is a right angle. */
  tiltOn(surfaceId: number): readonly [number, number] {
    if (this.tiltOf === surfaceId) return this.tilt;
    this.tiltOf = surfaceId;
    const wall = SURFACES.get(surfaceId);
    const { x, y, z } = this.raycaster.ray.direction;
    this.tilt[0] = wall ? tiltStep(x * wall.tx + z * wall.tz) : 127;
    this.tilt[1] = wall ? tiltStep(y * wall.vSign) : 127;
    return this.tilt;
  }
}

/** Surface coordinates 0 to 1 of a world position on a wall. */
export function placeOnWall(wall: WallRecord, { x, y, z }: Vector3): { u: number; v: number } {
  const u = ((x - wall.x) * wall.tx + (z - wall.z) * wall.tz) / wall.widthM + 0.5;
  const height = (y - wall.y0) / wall.heightM;
  return { u, v: wall.vSign < 0 ? 1 - height : height };
}

function tiltStep(component: number): number {
  return clamp(Math.round(component * 127) + 127, 0, 254);
}
