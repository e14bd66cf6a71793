import { angleDiff, clamp } from '../app/game/sim/math';
import type { Point } from '../app/game/sim/types';

/** Somebody who walks by himself. */
export interface Body extends Point {
  yaw: number;
  /** On which side he goes around what is in his way: 1 or −1. */
  side: number;
}

/** rad/s */
const TURN = 5;
/** How far ahead the way must be free, m. */
const AHEAD = 0.7;

export function far(a: Point, b: Point): number {
  return Math.hypot(a.x - b.x, a.z - b.z);
}

export function headingTo(from: Point, to: Point): number {
  return Math.atan2(to.x - from.x, to.z - from.z);
}

export function face(body: Body, yaw: number, dt: number): void {
  body.yaw += clamp(angleDiff(body.yaw, yaw), -TURN * dt, TURN * dt);
}

/** One step toward a point, around what stands in the way; `speed` in m/s. */
export function stepToward(
  body: Body,
  to: Point,
  speed: number,
  dt: number,
  isBlocked: (x: number, z: number) => boolean,
): void {
  const straight = headingTo(body, to);
  for (const aside of [0, 0.5, 1.1, 1.9, -0.5, -1.1, -1.9]) {
    const yaw = straight + aside * body.side;
    const [dx, dz] = [Math.sin(yaw), Math.cos(yaw)];
    if (isBlocked(body.x + dx * AHEAD, body.z + dz * AHEAD)) continue;
    body.x += dx * speed * dt;
    body.z += dz * speed * dt;
    face(body, yaw, dt);
    if (aside < 0) body.side = -body.side;
    return;
  }
}

/** A free place around a point, `reach` m away at most. */
export function placeNear(middle: Point, reach: number, isBlocked: (x: number, z: number) => boolean): Point {
  for (let attempt = 0; attempt < 20; attempt++) {
    const angle = Math.random() * 2 * Math.PI;
    const distance = Math.sqrt(Math.random()) * reach;
    const x = middle.x + Math.sin(angle) * distance;
    const z = middle.z + Math.cos(angle) * distance;
    if (!isBlocked(x, z)) return { x, z };
  }
  return { x: middle.x, z: middle.z };
}
