import { type Quaternion, Vector3 } from 'three';
import type { AimHit } from '../paint/hand/sprayAim';
import { clamp, smooth } from '../sim/math';
import { easeShare } from './motion';

/**
 * How a tool is held against a wall. Everything is in camera space: metres from the eye, x right, y up,
 * −z ahead.
 */
export interface ToolAim {
  /** What the tool points at, if anything. */
  hit: Readonly<AimHit> | null;
  /** Turns directions of the world into camera space. */
  toView: Quaternion;
  /** s */
  dt: number;
  /** At a surface in the frame before. */
  wasOn: boolean;
  /** The answer: at a surface now, the tip's place and the tool's axis from grip to tip. */
  on: boolean;
  target: Vector3;
  wanted: Vector3;
  /** The direction into the wall. */
  into: Vector3;
  /** A roller's drum lies along this line on the wall. */
  drum: Vector3;
  /** Where a can's spray hole faces; eased from frame to frame. */
  spray: Vector3;
}

export const VMT_DIR_ROLLER = new Vector3(-0.25, 0.62, -0.75).normalize();
export const VMT_DIR_MARKER = new Vector3(-0.12, 0.14, -0.98).normalize();
export const VMT_DIR_CAN = new Vector3(-0.2, 0.86, -0.46).normalize();

/** Between a roller's handle and the way into the wall, rad. */
const VMT_ROLLER_TILT = 0.7;
/** How far a can stays off the aim point, m. */
const VMT_CAN_STAND = 0.07;
/** Between a can's axis and the wall, rad: its cap toward the wall, or away from it when aiming steeply up. */
const VMT_CAN_ANGLE = 0.25;
const VMT_CAN_UP = 0.4;
const VMT_CAN_RAISE = 0.015;
/** At a far wall the can stays an arm's length away, m. */
const VMT_CAN_ARM = 0.55;
const VMT_CAN_FAROFF = new Vector3(0.012, -0.02, 0);
const VMT_CAN_FAR = 0.7;
const VMT_CAN_FAR_SPAN = 0.5;
/** Least cosine between a can's axis and the line of sight. */
const VMT_CAN_NEAR = 0.3;
const VMT_CAN_LEAN = 0.2;
/** Nothing comes nearer to the eye than this, m. */
const EYE_GAP = 0.06;

const AHEAD = new Vector3(0, 0, -1);
const EASE = 14;

/** Along the surface normal, whatever the view. */
export function aimMarker(aim: ToolAim): void {
  const { hit, into, wanted, toView } = aim;
  aim.on = false;
  wanted.copy(VMT_DIR_MARKER);
  if (hit?.nx === undefined || hit.nz === undefined) return;
  into.set(-hit.nx, -(hit.ny ?? 0), -hit.nz).applyQuaternion(toView);
  if (into.lengthSq() <= 1e-6) return;
  wanted.copy(into.normalize());
  aim.on = true;
}

const side = new Vector3();

/** The drum on the wall, the handle below it or, held upright, to its right. */
export function aimRoller(aim: ToolAim, vertical: boolean): void {
  const { hit, into, drum, wanted, toView } = aim;
  aim.on = false;
  wanted.copy(VMT_DIR_ROLLER);
  if (hit?.nx === undefined || hit.nz === undefined) return;
  const { nx, nz } = hit;
  into.set(-nx, 0, -nz).applyQuaternion(toView);
  drum.set(-nz, 0, nx);
  side.set(0, 1, 0);
  if (vertical) {
    drum.set(0, 1, 0);
    side.set(-nz, 0, nx);
  }
  drum.applyQuaternion(toView);
  side.applyQuaternion(toView);
  if (vertical && side.x > 0) side.negate();
  if (into.lengthSq() <= 1e-6 || drum.lengthSq() <= 1e-6 || side.lengthSq() <= 1e-6) return;
  into.normalize();
  drum.normalize();
  wanted
    .copy(into)
    .multiplyScalar(Math.cos(VMT_ROLLER_TILT))
    .addScaledVector(side.normalize(), Math.sin(VMT_ROLLER_TILT))
    .normalize();
  aim.on = true;
}

const point = new Vector3();
const sight = new Vector3();
const up = new Vector3();
const wallUp = new Vector3();
const wallRight = new Vector3();
const nozzle = new Vector3();

/** Nearly along the wall, its spray hole turned to the wall; `target` comes in as the aim point. */
export function aimCan(aim: ToolAim): void {
  const { hit, into, spray, target, toView, wanted, dt } = aim;
  aim.on = hit !== null;
  if (!hit) {
    wanted.copy(VMT_DIR_CAN);
    spray.lerp(AHEAD, easeShare(EASE, dt));
    return;
  }
  point.copy(target);
  sight.copy(point).normalize();
  if (hit.nx === undefined || hit.nz === undefined) into.copy(AHEAD);
  else into.set(-hit.nx, 0, -hit.nz).applyQuaternion(toView);
  if (into.lengthSq() < 1e-6) into.copy(AHEAD);
  into.normalize();

  up.set(0, 1, 0).applyQuaternion(toView);
  const rise = sight.dot(up);
  const rising = clamp(rise / 0.6, 0, 1);
  const falling = clamp(-rise / 0.5, 0, 1);
  const angle = VMT_CAN_ANGLE - (VMT_CAN_ANGLE + VMT_CAN_UP) * rising;
  wallUp.copy(up).projectOnPlane(into);
  if (wallUp.lengthSq() < 0.0001) wallUp.set(0, 1, 0);
  wallUp.normalize();
  wallRight.crossVectors(into, wallUp).normalize();
  wanted
    .copy(wallUp)
    .multiplyScalar(Math.cos(angle))
    .addScaledVector(into, Math.sin(angle))
    .addScaledVector(wallRight, -VMT_CAN_LEAN)
    .normalize();
  // The bottom stays nearer to the eye than the nozzle.
  const least = VMT_CAN_NEAR * (1 - rising) * (1 - falling);
  for (let turn = 0; turn < 4 && wanted.dot(sight) < least; turn++) {
    wanted.addScaledVector(sight, least - wanted.dot(sight) + 0.05).normalize();
  }

  nozzle.copy(into).projectOnPlane(wanted).normalize();
  spray.lerp(nozzle, aim.wasOn ? 1 : easeShare(EASE, dt));

  const distance = hit.distance || 1;
  let stand = Math.min(VMT_CAN_STAND, 0.4 * distance);
  if (nozzle.z < -0.001) stand = Math.min(stand, (-EYE_GAP - target.z) / -nozzle.z);
  target.addScaledVector(nozzle, -Math.max(0, stand));
  const far = smooth(VMT_CAN_FAR, VMT_CAN_FAR + VMT_CAN_FAR_SPAN, distance);
  target.addScaledVector(wallUp, VMT_CAN_RAISE * (1 - far));
  if (far > 0) target.lerp(point.copy(sight).multiplyScalar(VMT_CAN_ARM).add(VMT_CAN_FAROFF), far);
}

/** Turns the tool's axis toward where it is wanted: at once while it stays on a surface. */
export function followAim(aim: ToolAim, desired: Vector3): void {
  desired.lerp(aim.wanted, aim.on && aim.wasOn ? 1 : easeShare(EASE, aim.dt)).normalize();
  aim.wasOn = aim.on;
}
