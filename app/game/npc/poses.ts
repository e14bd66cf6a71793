import type { Object3D } from 'three';
import { lerp } from '../sim/math';
import type { Rig } from './bodies';
import type { Species } from './rigs';
import { ANIM } from './rows';

type Legs = [frontLeft: number, frontRight: number, backLeft: number, backRight: number];

interface Gait {
  /** Length of a stride, m. */
  stride: number;
  /** Swing of the legs, rad, and how far each is behind the first. */
  amp: number;
  ph: Readonly<Legs>;
}

const { PI } = Math;
const GAITS: ReadonlyMap<number, Gait> = new Map([
  [ANIM.WALK, { stride: 1, amp: 0.5, ph: [0, PI, 1.5 * PI, 0.5 * PI] }],
  [ANIM.TROT, { stride: 1.8, amp: 0.65, ph: [0, PI, PI, 0] }],
  [ANIM.RUN, { stride: 3, amp: 0.9, ph: [0, 0.35, 0.9 * PI, 0.9 * PI + 0.35] }],
]);

/** The posture, in m and rad: positive angles turn a nose down and a foot back. */
interface Posture {
  /** Lift and pitch of the body, pitch and yaw of the head, jaw, pitch and yaw of the tail. */
  by: number;
  bp: number;
  hp: number;
  hy: number;
  jaw: number;
  tp: number;
  ty: number;
  legs: Legs;
  /** How much the front and the back legs go with the body, 0 to 1; else their paws stay on the ground. */
  fore: number;
  hind: number;
}

/** What the animation of a creature remembers from frame to frame. */
export interface CreatureMotion extends Posture {
  readonly id: number;
  /** A code of `ANIM`, and for how long already, s. */
  anim: number;
  animT: number;
  /** Smoothed speed over ground, m/s. */
  spd: number;
  /** Where in its stride it is, rad. */
  phase: number;
  /** Its own clock, s. */
  t: number;
  /** How dead it lies, 0 to 1. */
  k: number;
  /** Swing of the legs (rad) and pitch of the ground (rad). */
  amp: number;
  slope: number;
}

export function newMotion(id: number): CreatureMotion {
  return {
    ...{ id, anim: ANIM.IDLE, animT: 0, spd: 0, phase: Math.random() * 2 * PI, t: Math.random() * 100 },
    ...{ by: 0, bp: 0, hp: 0, hy: 0, jaw: 0, tp: -0.5, ty: 0, legs: [0, 0, 0, 0], fore: 0, hind: 0 },
    ...{ k: 0, amp: 0, slope: 0 },
  };
}

/** The posture that is moved toward, and how fast, per second. One record serves all creatures. */
const aim: Posture & { rate: number } = {
  ...{ by: 0, bp: 0, hp: 0, hy: 0, jaw: 0, tp: 0, ty: 0, legs: [0, 0, 0, 0], fore: 0, hind: 0, rate: 0 },
};

function aimBody(by: number, bp: number, hp: number, hy: number, jaw: number, tp: number, rate = 10) {
  aim.by = by;
  aim.bp = bp;
  aim.hp = hp;
  aim.hy = hy;
  aim.jaw = jaw;
  aim.tp = tp;
  aim.rate = rate;
}

function aimLegs(frontLeft: number, frontRight: number, backLeft: number, backRight: number) {
  const { legs } = aim;
  legs[0] = frontLeft;
  legs[1] = frontRight;
  legs[2] = backLeft;
  legs[3] = backRight;
}

function takeAim({ id, anim, animT, phase, t }: CreatureMotion, swipe: boolean): void {
  aimLegs(0, 0, 0, 0);
  aim.fore = aim.hind = 0;
  aim.ty = 0.12 * Math.sin(1.3 * t + id);
  switch (anim) {
    case ANIM.WALK:
    case ANIM.TROT:
    case ANIM.RUN: {
      const runs = anim === ANIM.RUN;
      const pitch = (runs ? 0.07 : 0.025) * Math.sin(phase + 0.6);
      const lift = (runs ? 0.05 : 0.02) * Math.abs(Math.sin(phase));
      aimBody(lift, pitch, -0.8 * pitch + (runs ? -0.12 : 0.05), 0, 0, runs ? 0.05 : -0.25);
      aim.ty = 0.15 * Math.sin(phase / 2);
      break;
    }
    case ANIM.IDLE:
      aimBody(
        0.006 * Math.sin(1.6 * t),
        0,
        0.12 * Math.sin(0.35 * t + 2 * id),
        0.45 * Math.sin(0.5 * t + id),
        0,
        -0.5,
      );
      break;
    case ANIM.SNIFF:
      aimBody(0, 0.05, 0.75 + 0.07 * Math.sin(8 * t), 0.35 * Math.sin(1.2 * t), 0, -0.4);
      break;
    case ANIM.SIT:
      aimBody(-0.17, -0.55, -0.2, 0, 0, -0.9);
      aimLegs(0.1, 0.1, -1.35, -1.35);
      aim.hind = 1;
      break;
    case ANIM.HOWL:
      aimBody(0, -0.15, -0.95, 0, 0.25 + 0.08 * Math.sin(5 * t), -0.7, 6);
      break;
    case ANIM.ATTACK:
      if (swipe) aimSwipe(animT);
      else aimBite(animT);
      break;
    case ANIM.DEAD:
      aimBody(0, 0, 0.15, 0, 0, -0.6, 6);
      aimLegs(0.5, -0.4, -0.3, 0.45);
      break;
    default:
      aimBody(0, 0, 0, 0, 0, -0.5);
  }
}

/** Crouches, then leaps. */
function aimBite(time: number): void {
  if (time < 0.3) {
    aimBody(-0.09, 0.17, 0.12, 0, 0, 0.2, 22);
    aimLegs(0.25, 0.25, -0.2, -0.2);
  } else {
    aimBody(0, -0.2, -0.1, 0, time < 0.75 ? 0.65 : 0.1, 0.45, 22);
    aimLegs(-0.95, -0.95, 0.85, 0.85);
  }
}

/** Rears up, then strikes. */
function aimSwipe(time: number): void {
  if (time < 0.5) {
    aimBody(0.1, -0.55, 0.2, 0, 0.35, 0, 22);
    aimLegs(-1.5, -1.5, 0.3, 0.3);
    aim.fore = 1;
  } else {
    aimBody(-0.04, 0.08, 0.05, 0, time < 0.8 ? 0.5 : 0.1, 0, 22);
    aimLegs(0.55, 0.55, 0, 0);
  }
}

/** Moves on by `dt` seconds and turns the joints; `slope` is the pitch of the ground under it. */
export function animate(motion: CreatureMotion, { def, pose, bones }: Rig, slope: number, dt: number): void {
  const share = (rate: number) => Math.min(1, dt * rate);
  const gait = GAITS.get(motion.anim);
  if (gait) {
    motion.phase += (motion.spd / (gait.stride * def.stride)) * 2 * PI * dt;
    // Whole turns of the tail, which wags at half the pace.
    motion.phase %= 2000 * PI;
  }
  motion.amp += ((gait ? gait.amp * def.amp : 0) - motion.amp) * share(10);
  takeAim(motion, def.swipe);

  const quick = share(aim.rate);
  motion.by += (aim.by * def.size - motion.by) * quick;
  motion.bp += (aim.bp - motion.bp) * quick;
  motion.hp += (aim.hp - motion.hp) * quick;
  motion.hy += (aim.hy - motion.hy) * quick;
  motion.jaw += (aim.jaw - motion.jaw) * quick;
  motion.tp += (aim.tp - motion.tp) * quick;
  motion.ty += (aim.ty - motion.ty) * quick;
  motion.fore += (aim.fore - motion.fore) * quick;
  motion.hind += (aim.hind - motion.hind) * quick;
  motion.k += ((motion.anim === ANIM.DEAD ? 1 : 0) - motion.k) * share(7);
  motion.slope += (slope - motion.slope) * share(8);
  const { legs, k } = motion;
  for (let leg = 0; leg < 4; leg++) {
    if (gait) legs[leg] = Math.sin(motion.phase + gait.ph[leg]) * motion.amp;
    else legs[leg] += (aim.legs[leg] - legs[leg]) * quick;
  }

  const { body, head, jaw, tail, legFL, legFR, legBL, legBR } = bones;
  body.position.y = def.bodyY + motion.by;
  body.rotation.x = motion.bp;
  // Breathing.
  body.scale.y = gait ? 1 : 1 + 0.012 * Math.sin(1.6 * motion.t);
  head.rotation.set(motion.hp, motion.hy, 0);
  jaw.rotation.x = motion.jaw;
  tail.rotation.set(motion.tp, motion.ty, 0);
  const { front, back } = def.legs;
  placeLeg(legFL, def, motion, front, motion.fore, legs[0]);
  placeLeg(legFR, def, motion, front, motion.fore, legs[1]);
  placeLeg(legBL, def, motion, back, motion.hind, legs[2]);
  placeLeg(legBR, def, motion, back, motion.hind, legs[3]);
  pose.rotation.set(-motion.slope * (1 - k), 0, (PI / 2) * k);
  pose.position.set(def.dead[0] * k, def.dead[1] * k, 0);
}

function placeLeg(
  leg: Object3D,
  { legs, bodyY }: Species,
  { by, bp }: CreatureMotion,
  z: number,
  carried: number,
  angle: number,
): void {
  const below = legs.y - bodyY;
  const carriedY = bodyY + by + below * Math.cos(bp) - z * Math.sin(bp);
  const carriedZ = below * Math.sin(bp) + z * Math.cos(bp);
  leg.position.y = lerp(legs.y, carriedY, carried);
  leg.position.z = lerp(z, carriedZ, carried);
  leg.rotation.x = angle;
}
