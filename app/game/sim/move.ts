import { inHide, limX, limZ } from './bounds';
import { mantleFind, mantleStep } from './climb';
import { floorAt } from './collision';
import { pushOut, stepDown, stepUp } from './contact';
import { fall, maxSlope, slopeStep } from './ground';
import { clamp } from './math';
import { ropeAllowed, ropeFind, ropeStep } from './rope';
import type { MoveInput, MoveState, SimWorld } from './types';
import { driveStep } from './vehicle';

/** Applies one command to a record, as the prediction, the replay and the server all do. */
export function stepCommand(world: SimWorld, p: MoveState, command: MoveInput): void {
  const { dx, dz, aim, rel, sprint, jump, crouch, sx, rope, rd } = command;
  stepMove(world, p, dx, dz, aim, rel, sprint, jump, crouch, sx, rope, rd);
}

/**
 * Advances a record by one command step. `ix` is right minus left, `iz` back minus forward, both
 * relative to `aim` when `rel` is set, else along the world's axes.
 */
export function stepMove(
  world: SimWorld,
  p: MoveState,
  ix: number,
  iz: number,
  aim: number,
  rel: boolean,
  wantSprint: boolean,
  wantJump: boolean,
  wantCrouch: boolean,
  wantStrafe: number,
  wantRope: boolean,
  ropeDist: number,
): void {
  const { MV, CMD_DT: dt } = world;
  if (p.vh) {
    if (!p.vh.pass) driveStep(world, p, ix, iz, wantJump, wantCrouch, wantStrafe);
    return;
  }
  if (p.mq?.rp) {
    ropeStep(world, p, ix, iz, wantJump);
    return;
  }

  const s = Math.sin(aim);
  const c = Math.cos(aim);
  const dx = rel ? -s * iz - c * ix : ix;
  const dz = rel ? -c * iz + s * ix : iz;
  const len = Math.sqrt(dx * dx + dz * dz);
  const mag = Math.min(1, len);
  const back = len === 0 ? 0 : Math.max(0, -(dx * s + dz * c) / len);

  const fl = floorAt(world, p);
  const grounded = p.y === fl && p.vy === 0;
  if (grounded) p.cr = wantCrouch;

  // Tiredness goes by the stamina before this step, jumping and climbing by the stamina after it.
  if (p.st <= 0) p.tired = true;
  else if (p.st >= MV.sprintResume) p.tired = false;
  const sprinting = wantSprint && len > 0 && !p.tired && !p.cr && back < 0.3;
  p.st = clamp(p.st + (sprinting ? -MV.sprintDrain : MV.staminaRegen) * dt, 0, MV.staminaMax);

  const free = grounded && !p.mq && !p.cr;
  if (wantRope && free && ropeAllowed(world)) {
    const hang = ropeFind(world, p, s, c, fl, ropeDist);
    if (hang) {
      p.mq = hang;
      ropeStep(world, p, 0, 0, false);
      return;
    }
  }
  if (wantJump && free && len > 0 && p.st >= MV.climbCost) {
    const climb = mantleFind(world, p, dx / len, dz / len);
    if (climb) {
      p.mq = climb;
      p.st -= MV.climbCost;
    }
  }
  if (p.mq) {
    mantleStep(world, p);
    return;
  }

  if (wantJump && grounded && !p.cr && p.st >= MV.jumpCost && !inHide(p.x, p.z)) {
    p.vy = MV.jumpVel;
    p.st -= MV.jumpCost;
  }
  fall(world, p, fl);

  if (len === 0) return;
  const pace = sprinting ? MV.sprintMult : p.cr ? (MV.crouchMult ?? 1) : 1;
  const v = MV.speed * pace * (1 - (1 - (MV.backMult ?? 1)) * back) * mag * dt;
  const x0 = p.x;
  const z0 = p.z;
  p.x = limX(world, p, p.x + (dx / len) * v);
  p.z = limZ(world, p, p.z + (dz / len) * v);
  stepUp(world, p);
  pushOut(world, p);
  if (grounded) stepDown(world, p);
  slopeStep(world, p, x0, z0, maxSlope(world));
}
