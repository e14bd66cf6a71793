import { Vector3 } from 'three';
import { HIP_Y, type PlayerMesh } from './figure';
import { newStance, type Stance } from './motion';

/** A figure's pose while it is worked out, shared by the steps that add to it; one record serves all figures. */
export interface Pose extends Stance {
  /** Frame time and page clock, s. */
  dt: number;
  time: number;
  /** A whole number of this figure's own, so that not all breathe in step. */
  n: number;
  airborne: boolean;
  swing: number;
  /** Legs shorten when crouching. */
  legScale: number;
  /** How far the seat of a vehicle moves the hips, m. */
  seatX: number;
  seatY: number;
  seatZ: number;
  /** The torso about the ground point under the figure. */
  x: number;
  z: number;
  roll: number;
  /** Where the hands reach, in the torso's frame, and where the elbows point. */
  handR: Vector3;
  handL: Vector3;
  poleR: Vector3;
  poleL: Vector3;
}

/** Elbows of busy arms: outward and down. */
export const POLE_R = new Vector3(0.6, -1, -0.3);
export const POLE_L = new Vector3(-0.6, -1, -0.3);

export function newPose(): Pose {
  return {
    ...newStance(),
    ...{ dt: 0, time: 0, n: 0, airborne: false, swing: 0, legScale: 1 },
    ...{ seatX: 0, seatY: 0, seatZ: 0, x: 0, z: 0, roll: 0 },
    handR: new Vector3(),
    handL: new Vector3(),
    poleR: new Vector3(),
    poleL: new Vector3(),
  };
}

/** Starts from how the figure stands on its own feet. */
export function takeStance(pose: Pose, stance: Stance): void {
  pose.thighL = stance.thighL;
  pose.thighR = stance.thighR;
  pose.kneeL = stance.kneeL;
  pose.kneeR = stance.kneeR;
  pose.y = stance.y;
  pose.pitch = stance.pitch;
  Object.assign(pose.hold, stance.hold);
  pose.seatX = 0;
  pose.seatY = 0;
  pose.seatZ = 0;
  pose.x = 0;
}

export function applyPose(pose: Pose, { legL, legR, torso, hold }: PlayerMesh, hipX: number): void {
  const { thighL, thighR, kneeL, kneeR, legScale, seatX, seatY, seatZ } = pose;
  const hipY = HIP_Y * legScale + seatY;
  legL.position.set(seatX - hipX, hipY, seatZ);
  legR.position.set(seatX + hipX, hipY, seatZ);
  legL.scale.y = legScale;
  legR.scale.y = legScale;
  legL.rotation.x = thighL;
  legR.rotation.x = thighR;
  legL.knee.rotation.x = kneeL;
  legR.knee.rotation.x = kneeR;
  torso.position.set(pose.x, pose.y, pose.z);
  torso.rotation.set(pose.pitch, 0, pose.roll);
  hold.position.set(pose.hold.x, pose.hold.y, pose.hold.z);
  hold.rotation.set(pose.hold.pitch, pose.hold.yaw, pose.hold.roll);
}

export function mix(from: number, to: number, share: number): number {
  return from + (to - from) * share;
}

/** Puts the tool onto the back. */
export function stow({ hold }: Pose, share: number): void {
  hold.x = mix(hold.x, 0, share);
  hold.y = mix(hold.y, 0.95, share);
  hold.z = mix(hold.z, -0.42, share);
  hold.pitch = mix(hold.pitch, -1.2, share);
  hold.yaw = mix(hold.yaw, 0, share);
}

const target = new Vector3();

/** Moves a hand toward a point given in the figure's frame; side 1: right, −1: left. */
export function reach(pose: Pose, side: 1 | -1, x: number, y: number, z: number, share: number): void {
  const { pitch, roll } = pose;
  const dx = x - pose.x;
  const dy = y - pose.y;
  const dz = z - pose.z;
  // Back through the torso's turn: first the pitch, then the roll.
  const up = dy * Math.cos(pitch) + dz * Math.sin(pitch);
  const ahead = dz * Math.cos(pitch) - dy * Math.sin(pitch);
  target.set(dx * Math.cos(roll) + up * Math.sin(roll), up * Math.cos(roll) - dx * Math.sin(roll), ahead);
  (side > 0 ? pose.handR : pose.handL).lerp(target, share);
  if (side > 0) pose.poleR.copy(POLE_R);
  else pose.poleL.copy(POLE_L);
}
