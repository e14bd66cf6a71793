import { type Euler, Vector3 } from 'three';
import type { HoldPose, Point } from '../models/types';
import { clamp } from '../sim/math';
import { poseArm, SHOULDER_L, SHOULDER_R } from './arms';
import { climb } from './climbAnimation';
import { HIP_X, HIP_Y, type PlayerMesh } from './figure';
import { easeShare } from './motion';
import { applyPose, mix, newPose, POLE_L, POLE_R, type Pose, takeStance } from './pose';
import { createRideAnimation } from './rideAnimation';
import type { RiderPoses } from './riderPose';

/** Bare hands. */
export const CARRY: Readonly<HoldPose> = { x: 0.14, y: 1.12, z: 0.2, pitch: 0.7, yaw: -0.3, roll: 0 };
export const AIM: Readonly<HoldPose> = { x: 0.16, y: 1.3, z: 0.42, pitch: 0, yaw: 0, roll: 0 };
/** Fully crouched, the torso sinks (m) and leans (rad); what is held rises in it (m) and tips up (rad). */
export const CROUCH = { sink: 0.4 * HIP_Y, lean: 0.2, rise: 0.04, tip: 0.25 };
const GRIP_DEFAULT: { r: Point; l: Point } = { r: [0, -0.1, 0.05], l: [0, -0.05, 0.45] };
/** Elbows of hanging arms: backward. */
const POLE_HANGING = new Vector3(0, -0.25, -1);

/** Faster than this nobody moves: a teleport, m/s. */
const SPEED_MAX = 16;
/** Whoever is higher above the terrain is in the air, m. */
const GROUND_TOLERANCE = 0.05;
/** How long a tool stays raised after painting, s. */
const AIM_HOLD = 0.35;

export interface FigureAnimationEnv {
  meshes: ReadonlyMap<number, PlayerMesh>;
  riderPoses: RiderPoses;
  /** Page clock, ms. */
  clock(): number;
}

/**
 * Poses every figure from what can be seen of it: its drawn motion, height and facing, and its inputs.
 * Call it when all of them stand in place; dt in s.
 */
export function createFigureAnimation({ meshes, riderPoses, clock }: FigureAnimationEnv) {
  const pose = newPose();
  const ride = createRideAnimation(riderPoses);

  return function animateWalk(dt: number): void {
    if (!(dt > 0)) return;
    pose.dt = dt;
    pose.time = clock() / 1000;
    const f = easeShare(18, dt);
    for (const figure of meshes.values()) {
      pose.n = figure.id;
      const sprint = followMotion(figure, pose, f);
      swingLegs(figure, pose, f, sprint);
      leanTorso(figure, pose, f, sprint);
      holdTool(figure, pose, f, sprint);
      takeStance(pose, figure.stance);
      aimHands(figure, pose, f, sprint);
      climb(figure, pose);
      ride(figure, pose, f);
      applyPose(pose, figure, HIP_X);
      poseArm(figure.armR, SHOULDER_R, pose.handR, pose.poleR);
      poseArm(figure.armL, SHOULDER_L, pose.handL, pose.poleL);
      figure.group.visible = true;
    }
  };
}

/** Works out the gait; answers how much of a sprint it is. */
function followMotion(figure: PlayerMesh, pose: Pose, f: number): number {
  const { position, rotation } = figure.group;
  if (Number.isNaN(figure.px)) {
    figure.px = position.x;
    figure.pz = position.z;
    figure.arm = figure.tool ? 1 : 0;
    figure.lh = figure.tool?.grip.l ? 1 : 0;
    Object.assign(figure.stance.hold, figure.tool?.carry);
  }
  const vx = (position.x - figure.px) / pose.dt;
  const vz = (position.z - figure.pz) / pose.dt;
  figure.px = position.x;
  figure.pz = position.z;
  let speed = Math.hypot(vx, vz);
  if (!(speed <= SPEED_MAX)) speed = 0;

  if (speed > 0.5) {
    const forward = (vx * Math.sin(rotation.y) + vz * Math.cos(rotation.y)) / speed;
    figure.fw = mix(figure.fw, forward, f);
    if (figure.fw < -0.35) figure.dir = -1;
    else if (figure.fw > -0.15) figure.dir = 1;
  }
  figure.back = mix(figure.back, figure.dir < 0 ? 1 : 0, f);
  figure.k = mix(figure.k, clamp(speed / 6, 0, 1), f);
  figure.c = mix(figure.c, figure.cr ? 1 : 0, f);
  figure.phase += pose.dt * speed * 1.5 * figure.dir;
  pose.airborne = position.y - figure.gy > GROUND_TOLERANCE;
  return clamp((speed - 7.5) / 3.5, 0, 1);
}

function swingLegs(figure: PlayerMesh, pose: Pose, f: number, sprint: number): void {
  const { phase, k, c, back, stance } = figure;
  const swing = Math.sin(phase) * (0.6 + 0.4 * sprint) * (1 - 0.25 * back) * k;
  if (!pose.airborne) figure.lead = Math.sin(phase) >= 0 ? 1 : -1;
  const stagger = k * figure.lead;
  const flex = (0.7 + 0.3 * sprint) * (1 - 0.3 * back) * k * (1 - c);
  const base = 0.08 * k * (1 - c);
  const turned = Math.cos(phase);

  const { airborne } = pose;
  pose.swing = swing;
  stance.thighL = mix(stance.thighL, airborne ? -0.4 + 0.3 * stagger : swing, f);
  stance.thighR = mix(stance.thighR, airborne ? -0.4 - 0.3 * stagger : -swing, f);
  stance.kneeL = mix(stance.kneeL, airborne ? 0.65 + 0.2 * stagger : base + Math.max(0, -turned) * flex, f);
  stance.kneeR = mix(stance.kneeR, airborne ? 0.65 - 0.2 * stagger : base + Math.max(0, turned) * flex, f);
  pose.legScale = 1 - 0.4 * c;
}

function leanTorso(
  { phase, k, c, back, rpTy, stance }: PlayerMesh,
  pose: Pose,
  f: number,
  sprint: number,
): void {
  const bob = pose.airborne ? 0 : Math.abs(Math.sin(phase)) * 0.06 * k;
  const lean = ((0.05 + 0.1 * sprint) * (1 - back) - 0.03 * back) * k;
  stance.y = mix(stance.y, bob * (1 - c) - CROUCH.sink * c + rpTy, f);
  stance.pitch = mix(stance.pitch, lean + CROUCH.lean * c, f);
  pose.roll = Math.sin(phase) * 0.04 * k;
}

function holdTool(figure: PlayerMesh, { dt, time, n }: Pose, f: number, sprint: number): void {
  const { hold } = figure.stance;
  if (figure.sh) figure.aimHold = AIM_HOLD;
  else if (figure.aimHold > 0) figure.aimHold -= dt;
  figure.aimT = mix(figure.aimT, figure.aimHold > 0 ? 1 : 0, easeShare(14, dt));
  const t = figure.aimT ** 2 * (3 - 2 * figure.aimT);
  const lift = sprint * (1 - t) * 0.25;
  const breath = Math.sin(2 * time + n) * 0.006 * (1 - figure.k);

  // Arms that let go still move from where the tool was, and on to the next one from there.
  if (figure.tool) figure.lastTool = figure.tool;
  const { carry, aim } = figure.lastTool ?? BARE;
  hold.x = mix(hold.x, mix(carry.x, aim.x, t), f);
  hold.y = mix(hold.y, mix(carry.y, aim.y, t) - 0.05 * lift + breath + CROUCH.rise * figure.c, f);
  hold.z = mix(hold.z, mix(carry.z, aim.z, t), f);
  hold.pitch = mix(hold.pitch, mix(carry.pitch + 0.18 * lift, aim.pitch, t) - CROUCH.tip * figure.c, f);
  hold.yaw = mix(hold.yaw, mix(carry.yaw, aim.yaw, t), f);
  hold.roll = mix(hold.roll, mix(carry.roll, aim.roll, t), f);
}

const BARE = { grip: GRIP_DEFAULT, carry: CARRY, aim: AIM };
const hanging = new Vector3();

function aimHands(figure: PlayerMesh, pose: Pose, f: number, sprint: number): void {
  const { handR, handL, poleR, poleL, dt, airborne, swing } = pose;
  const { grip } = figure.lastTool ?? BARE;
  onTool(figure, pose, handR, grip.r);
  onTool(figure, pose, handL, grip.l ?? grip.r);
  poleR.copy(POLE_R);
  poleL.copy(POLE_L);

  const quick = easeShare(12, dt);
  figure.arm = mix(figure.arm, figure.tool ? 1 : 0, quick);
  figure.lh = mix(figure.lh, figure.tool?.grip.l ? 1 : 0, quick);
  if (figure.arm >= 0.995 && figure.lh >= 0.995) return;

  // Each free arm swings against the leg of its side, rises when running and spreads in the air.
  figure.airB = mix(figure.airB, airborne ? 1 : 0, f);
  const air = figure.airB;
  const free = 1 - figure.arm;
  const freeL = 1 - figure.lh;
  const sw = swing * (1 - air);
  const run = figure.k * (0.1 + 0.3 * sprint) * (1 - air);
  const y = 0.5 + 0.6 * run + 0.3 * air;
  hanging.set(0.33 + 0.2 * air, y + 0.35 * Math.max(0, -sw), 0.12 - 0.55 * sw + 0.08 * air);
  handR.lerp(hanging, free);
  hanging.set(-0.33 - 0.2 * air, y + 0.35 * Math.max(0, sw), 0.12 + 0.55 * sw + 0.08 * air);
  handL.lerp(hanging, freeL);
  poleR.lerp(POLE_HANGING, free);
  poleL.lerp(POLE_HANGING, freeL);
}

/** A point of the held tool in the torso's frame; the tool's growing into the hand does not move it. */
function onTool({ hold }: PlayerMesh, pose: Pose, hand: Vector3, [x, y, z]: Point): void {
  const { pitch, yaw, roll } = pose.hold;
  const turn: Euler = hold.rotation;
  turn.set(pitch, yaw, roll);
  hand.set(x, y, z).applyQuaternion(hold.quaternion);
  hand.x += pose.hold.x;
  hand.y += pose.hold.y;
  hand.z += pose.hold.z;
}
