import { Box3, Matrix4, type Object3D, Ray, Vector3 } from 'three';
import { cellAt, shapeHas } from '../../sim/collision';
import type { ColShape, SimWorld } from '../../sim/types';

export interface Spot {
  x: number;
  y: number;
  z: number;
}

/** What the pointer meets at eye height, and its side. */
export interface WorldHit extends Spot {
  /** How far from the eye, m. */
  away: number;
  on: 'floor' | 'wall' | 'ceiling';
  /** None: the ground. */
  body: ColShape | undefined;
}

/** A body that the pointer meets, and where. */
export interface BodyHit {
  body: ColShape;
  x: number;
  z: number;
  /** Of its top, above sea level, m. */
  top: number;
}

/** Added to a footprint, so that a pointer on the joint of two plates still finds one, m. */
const B_SEAM = 0.08;
const GROUND_PASSES = 5;
const NEAR_GROUND = 0.02;
/** Bodies are looked for up to this height over the ground, in steps of so much; m. */
const BODY_BAND = 16;
const BODY_STEP = 0.2;
/** A flat ray is searched no farther, m: nothing is drawn there. */
const FARTHEST_BODY = 240;
/** At eye height: from here to there, in steps of so much, then halved so often; m. */
const WORLD_FROM = 0.3;
export const WORLD_TO = 30;
const WORLD_STEP = 0.1;
const HALVINGS = 5;
/** The bodies of flat things on walls stand out from them by less than this, m at size 1. */
const BODY_MARGIN = 0.1;

export interface RaysEnv {
  sim: SimWorld;
  /** From the camera through the pointer. */
  ray: Ray;
  /** Smoothed ground height under the player, m. */
  groundY(): number;
  /** An object of the storeys above the player, in the building that he stands in: the pointer goes through. */
  isOverhead(id: number): boolean;
}

export type Rays = ReturnType<typeof createRays>;

/** What the pointer points at, by the solid bodies of the city: the builder stands things on them. */
export function createRays({ sim, ray, groundY, isOverhead }: RaysEnv) {
  const { origin, direction } = ray;
  const inverse = new Matrix4();
  const local = new Ray();
  const met = new Vector3();
  const around = new Box3();

  /** The ground under the pointer, raised by a storey. */
  function rayGround(lift = 0): Spot | undefined {
    let level = groundY() + lift;
    let spot: Spot | undefined;
    for (let pass = 0; pass < GROUND_PASSES; pass++) {
      const t = (level - origin.y) / direction.y;
      if (!(t >= 0 && Number.isFinite(t))) return undefined;
      spot = { x: origin.x + t * direction.x, y: level, z: origin.z + t * direction.z };
      const next = sim.terrain.height(spot.x, spot.z) + lift;
      if (Math.abs(next - level) < NEAR_GROUND) break;
      level = next;
    }
    return spot;
  }

  const topOf = (body: ColShape) => sim.terrain.height(body.x, body.z) + body.h;

  /**
   * The first body on the way to a point of the ground; `standing`: one to stand on; `below`: the pointer comes from
   * eye height and passes under storeys.
   */
  function rayBody(gx: number, gz: number, standing: boolean, below = false): BodyHit | undefined {
    if (direction.y >= -0.0001) return undefined;
    const ground = sim.terrain.height(gx, gz);
    const start = Math.max(0, (ground + BODY_BAND - origin.y) / direction.y);
    const end = Math.min((ground - origin.y) / direction.y, start + FARTHEST_BODY);
    for (let t = start; t < end; t += BODY_STEP) {
      const [x, y, z] = [origin.x + t * direction.x, origin.y + t * direction.y, origin.z + t * direction.z];
      const cell = cellAt(sim, x, z);
      if (!cell) continue;
      let best: BodyHit | undefined;
      for (const { shapes } of cell) {
        for (const body of shapes) {
          if (standing && !body.top) continue;
          if (!shapeHas(body, x, z, B_SEAM) || (!below && isOverhead(body.id))) continue;
          const top = topOf(body);
          if (below && y < top - body.h + body.lo) continue;
          if (y <= top + 0.02 && (!best || top > best.top)) best = { body, x, z, top };
        }
      }
      if (best) return best;
    }
    return undefined;
  }

  const rwSolid = (x: number, y: number, z: number) =>
    y <= sim.terrain.height(x, z) || bodyAt(x, y, z) !== undefined;

  function bodyAt(x: number, y: number, z: number): ColShape | undefined {
    for (const { shapes } of cellAt(sim, x, z) ?? []) {
      for (const body of shapes) {
        if (!shapeHas(body, x, z)) continue;
        const ground = sim.terrain.height(body.x, body.z);
        if (y >= ground + body.lo && y <= ground + body.h) return body;
      }
    }
    return undefined;
  }

  /** The point just before the first wall, floor or ceiling that the pointer meets. */
  function rayWorld(): WorldHit | undefined {
    const at = (t: number): Spot => ({
      x: origin.x + t * direction.x,
      y: origin.y + t * direction.y,
      z: origin.z + t * direction.z,
    });
    const isSolid = ({ x, y, z }: Spot) => rwSolid(x, y, z);
    for (let t = WORLD_FROM; t <= WORLD_TO; t += WORLD_STEP) {
      if (!isSolid(at(t))) continue;
      let [free, solid] = [Math.max(0, t - WORLD_STEP), t];
      for (let i = 0; i < HALVINGS; i++) {
        const middle = (free + solid) / 2;
        if (isSolid(at(middle))) solid = middle;
        else free = middle;
      }
      const { x, y, z } = at(solid);
      return { ...at(free), away: free, on: sideOf(at(free), at(solid)), body: bodyAt(x, y, z) };
    }
    return undefined;
  }

  /** What lies between two points close to each other, of which only the second one is solid. */
  function sideOf({ x, z }: Spot, solid: Spot): WorldHit['on'] {
    if (solid.y <= sim.terrain.height(solid.x, solid.z)) return 'floor';
    if (!rwSolid(x, solid.y, z)) return 'wall';
    return direction.y > 0 ? 'ceiling' : 'floor';
  }

  /** How far away the pointer meets the box of an object's model, m; infinite: it goes past, or begins inside. */
  function rayBox(box: Box3, { matrixWorld }: Object3D): number {
    local.copy(ray).applyMatrix4(inverse.copy(matrixWorld).invert());
    // Its body must not hide it.
    around.copy(box).expandByScalar(BODY_MARGIN);
    if (!local.intersectsBox(box) || around.containsPoint(local.origin)) return Number.POSITIVE_INFINITY;
    return local.intersectBox(around, met)!.applyMatrix4(matrixWorld).distanceTo(origin);
  }

  /** Height above the ground of the highest top at a point that isn't higher than `highest`, m. */
  function stackBase(x: number, z: number, highest: number): number {
    let best = Number.NEGATIVE_INFINITY;
    for (const { shapes } of cellAt(sim, x, z) ?? []) {
      for (const body of shapes) {
        if (!body.top || !shapeHas(body, x, z, B_SEAM) || isOverhead(body.id)) continue;
        const top = topOf(body);
        if (top <= highest + 0.01) best = Math.max(best, top);
      }
    }
    return Math.max(0, best - sim.terrain.height(x, z));
  }

  return {
    eye: origin as Readonly<Vector3>,
    rayGround,
    rayBody,
    rayWorld,
    rayBox,
    stackBase,
    hasBody: (id: number) => sim.colOf.has(id),
  };
}
