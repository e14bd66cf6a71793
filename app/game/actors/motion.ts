import type { HoldPose } from '../models/types';
import type { ClimbState } from '../sim/types';

/**
 * How a figure stands by its gait and its tool alone, each value on its way to where it should be. What climbing and
 * riding add is worked out anew in every frame: on an eased value it would grow with the number of frames.
 * Angles in rad: positive ones swing a foot back, bend a knee, lean the torso forward and tip a tool down.
 */
export interface Stance {
  thighL: number;
  thighR: number;
  kneeL: number;
  kneeR: number;
  /** Lift (m) and lean of the torso. */
  y: number;
  pitch: number;
  /** Place and turn of what is held, in the torso's frame. */
  hold: HoldPose;
}

/** What the animation of a figure remembers from frame to frame. Blends run from 0 to 1. */
export interface Motion {
  readonly stance: Stance;
  /** Drawn position of the frame before; NaN before the first. */
  px: number;
  pz: number;
  /** Angle of the walk cycle and how much of it shows. */
  phase: number;
  k: number;
  /** Crouched. */
  c: number;
  /** The leg that leads into a jump: 1 left, −1 right. */
  lead: number;
  /** Forward share of the motion, −1 to 1, and the gait that follows from it. */
  fw: number;
  dir: 1 | -1;
  back: number;
  aimT: number;
  /** How long the tool stays raised, s. */
  aimHold: number;
  /** A tool in the right hand; the left hand at it too. */
  arm: number;
  lh: number;
  airB: number;

  /** Climbing or on the rope, and the last record of it. */
  mb: number;
  mqLast: ClimbState | null;
  /** On the rope: lift of the torso and its way forward (m), height before (m), speed (m/s), phase of the steps. */
  rpTy: number;
  rpTz: number;
  rpY: number;
  rpV: number;
  rpPh: number;

  /** Riding, and what and where. */
  vb: number;
  rvKind: string;
  rvSeat: number;
  /** Heading of the frame before; NaN off the vehicle. */
  ryaw: number;
  /** Rider's part in moving the vehicle: rad/s and rad. */
  yawRate: number;
  steer: number;
  lean: number;
  pitch: number;
}

export function newStance(): Stance {
  const hold = { x: 0, y: 0, z: 0, pitch: 0, yaw: 0, roll: 0 };
  return { thighL: 0, thighR: 0, kneeL: 0, kneeR: 0, y: 0, pitch: 0, hold };
}

export function newMotion(): Motion {
  return {
    stance: newStance(),
    ...{ px: Number.NaN, pz: 0, phase: 0, k: 0, c: 0, lead: 1, fw: 1, dir: 1, back: 0 },
    ...{ aimT: 0, aimHold: 0, arm: 0, lh: 0, airB: 0 },
    ...{ mb: 0, mqLast: null, rpTy: 0, rpTz: 0, rpY: Number.NaN, rpV: 0, rpPh: 0 },
    ...{ vb: 0, rvKind: '', rvSeat: 1, ryaw: Number.NaN, yawRate: 0, steer: 0, lean: 0, pitch: 0 },
  };
}

/** Share of the way that a value moves toward its target in `dt` seconds at a rate per second. */
export function easeShare(rate: number, dt: number): number {
  return 1 - Math.exp(-rate * dt);
}
