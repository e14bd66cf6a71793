import { type Object3D, Quaternion, Vector3 } from 'three';
import { clamp } from '../sim/math';
import type { Arm } from './figure';

/** Length of the upper arm and of the forearm, m. */
export const ARM_LEN = 0.42;
export const SHOULDER_R = new Vector3(0.36, 1.2, 0.04);
export const SHOULDER_L = new Vector3(-0.36, 1.2, 0.04);
const NEAREST = 0.12;

const UP = new Vector3(0, 1, 0);
const along = new Vector3();
const bend = new Vector3();
const hand = new Vector3();
const elbow = new Vector3();
const middle = new Vector3();
const size = new Vector3(1, 1, 1);
const turn = new Quaternion();

/** Places an arm so that its hand lies on a point in the torso's frame, or as near as it reaches. */
export function poseArm(arm: Arm, shoulder: Vector3, target: Vector3, pole: Vector3): void {
  along.subVectors(target, shoulder);
  const length = clamp(along.length(), NEAREST, 2 * ARM_LEN - 0.01);
  along.normalize();
  hand.copy(shoulder).addScaledVector(along, length);
  const half = length / 2;
  bend.copy(pole).addScaledVector(along, -pole.dot(along)).normalize();
  elbow
    .copy(shoulder)
    .addScaledVector(along, half)
    .addScaledVector(bend, Math.sqrt(Math.max(0, ARM_LEN ** 2 - half ** 2)));
  setLimb(arm.up, shoulder, elbow);
  setLimb(arm.lo, elbow, hand);
  arm.hand.matrix.makeTranslation(hand);
  arm.hand.matrixWorldNeedsUpdate = true;
}

/** Spans a solid of 1 m height between two points. */
export function setLimb(limb: Object3D, from: Vector3, to: Vector3): void {
  middle.subVectors(to, from);
  size.y = middle.length() || 0.001;
  turn.setFromUnitVectors(UP, middle.normalize());
  middle.addVectors(from, to).multiplyScalar(0.5);
  limb.matrix.compose(middle, turn, size);
  limb.matrixWorldNeedsUpdate = true;
}
