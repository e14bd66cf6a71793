import { type Camera, Plane, Raycaster, Vector2, Vector3 } from 'three';
import { cellAt, shapeHas } from '../sim/collision';
import { clamp } from '../sim/math';
import type { ColShape, SimWorld } from '../sim/types';

/** Where the own player aims; read by the commands, the painting update and the first-person tool. */
export interface Aim {
  /** rad; 0 points to +z. */
  angle: number;
  /** Horizontal distance to the aim point, m. */
  dist: number;
  /** Pitch of the line from the hand to the aim point, rad. */
  pitch: number;
}

/** Height above the feet from which an aimed line starts, m. */
const HAND = 0.9;
const RAY_STEP = 0.5;
const RAY_DEPTH = 20;

/** Height of the ground or of a walkable body at a point, as an aimed ray meets it. */
export function aimSurfH(sim: SimWorld, x: number, z: number): number {
  let height = sim.terrain.height(x, z);
  for (const shape of aimable(sim, x, z)) {
    if (shapeHas(shape, x, z)) height = Math.max(height, topOf(sim, shape));
  }
  return height;
}

/** Walkable bodies at an aimed point or just behind it along (ux, uz). */
function aimTopShapes(sim: SimWorld, tx: number, tz: number, ux: number, uz: number): ColShape[] {
  return aimable(sim, tx, tz).filter((shape) =>
    [0, 0.25, 0.5].some((ahead) => shapeHas(shape, tx + ahead * ux, tz + ahead * uz)),
  );
}

/**
 * Rise per metre of an aimed line that clears humps and edges on its way to a target at distance D.
 * `floor` is the height of the surface stood on. The server computes the same.
 */
export function aimSlope(
  sim: SimWorld,
  px: number,
  pz: number,
  angle: number,
  D: number,
  range: number,
  floor = 0,
): number {
  const y0 = sim.terrain.height(px, pz) + floor + HAND;
  const ux = Math.sin(angle);
  const uz = Math.cos(angle);
  const tops = aimTopShapes(sim, px + D * ux, pz + D * uz, ux, uz);
  const surface = (s: number) => {
    const x = px + s * ux;
    const z = pz + s * uz;
    let height = sim.terrain.height(x, z);
    for (const shape of tops) if (shapeHas(shape, x, z)) height = Math.max(height, topOf(sim, shape));
    return height;
  };

  const onTop = tops.length > 0;
  const target = onTop ? Math.max(surface(D), surface(D + 0.25), surface(D + 0.5)) : surface(D);
  const direct = clamp((target - y0) / Math.max(D - 0.8, 0.3), -6, 6);
  if (direct <= 0) return direct;

  const step = onTop ? 0.25 : 0.75;
  const margin = onTop ? 0.3 : 0.12;
  let slope = direct;
  for (let s = 1.5; s < Math.min(D, range); s += step) {
    const clearance = Math.min(margin, margin * (D - s));
    slope = Math.max(slope, (surface(s) + clearance - y0) / (s - 0.8));
  }
  // Steeper than 45 degrees only when the target itself needs it.
  return Math.min(slope, Math.max(direct, 1));
}

/** Aims at the ground under the pointer, as seen from above. */
export function createPointerAim(sim: SimWorld) {
  const ray = new Raycaster();
  const ground = new Plane(new Vector3(0, 1, 0), 0);
  const pointer = new Vector2();
  const hit = new Vector3();

  /** The first surface the ray meets, down to some metres below the player. */
  function marchDown(groundY: number): boolean {
    const { origin, direction } = ray.ray;
    if (direction.y >= -0.001) return false;
    let before = 0;
    for (let t = 0; origin.y + t * direction.y > groundY - RAY_DEPTH; t += RAY_STEP) {
      ray.ray.at(t, hit);
      const above = hit.y - aimSurfH(sim, hit.x, hit.z);
      if (above <= 0 && before > 0) {
        ray.ray.at(t - RAY_STEP + (RAY_STEP * before) / (before - above), hit);
        return true;
      }
      before = above;
    }
    return false;
  }

  return function aimAtPointer(
    aim: Aim,
    camera: Camera,
    screen: Readonly<{ x: number; y: number }>,
    player: Readonly<{ x: number; z: number }>,
    groundY: number,
    floor: number,
    steady: boolean,
  ): void {
    ray.setFromCamera(pointer.set(screen.x, screen.y), camera);
    ground.constant = -groundY;
    if (!(steady && marchDown(groundY)) && !ray.ray.intersectPlane(ground, hit)) return;
    aim.angle = Math.atan2(hit.x - player.x, hit.z - player.z);
    aim.dist = Math.hypot(hit.x - player.x, hit.z - player.z);
    aim.pitch = steady
      ? Math.atan(aimSlope(sim, player.x, player.z, aim.angle, aim.dist, aim.dist, floor))
      : 0;
  };
}

function aimable(sim: SimWorld, x: number, z: number): ColShape[] {
  const shapes: ColShape[] = [];
  for (const entry of cellAt(sim, x, z) ?? []) {
    for (const shape of entry.shapes) if (shape.top && !shape.ns) shapes.push(shape);
  }
  return shapes;
}

function topOf(sim: SimWorld, shape: ColShape): number {
  return sim.terrain.height(shape.x, shape.z) + shape.h;
}
