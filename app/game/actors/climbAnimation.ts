/*
 * Blends climbing moves over a pose that other code has begun. `climb` runs once a frame and eases
 * the weight `mb` up while a climb lasts and down afterwards; the remembered `mqLast` keeps the
 * move going during the fade. It hands over to `hang` on a rope and to `mantle` on an edge, and
 * both mix their angles in by that weight.
 */
import { clamp, smooth } from '../sim/math';
import type { ClimbState } from '../sim/types';
import { HIP_Y, type PlayerMesh } from './figure';
import { easeShare } from './motion';
import { mix, type Pose, reach, stow } from './pose';

/** Adds climbing, vaulting and the rope to a pose; fades out when the climb has ended. */
export function climb(figure: PlayerMesh, pose: Pose): void {
  const { mq } = figure;
  const quick = easeShare(14, pose.dt);
  if (mq) figure.mqLast = mq;
  figure.rpTy = 0;
  figure.mb = mix(figure.mb, mq ? 1 : 0, quick);
  const last = figure.mqLast;
  let ahead = 0;
  if (last && figure.mb > 0.002) {
    // With no climb left to show, the height is forgotten, so the next rope starts at speed 0
    // instead of a jump from the old height.
    if (last.rp) ahead = hang(figure, pose);
    else mantle(figure, pose, last);
  } else figure.rpY = Number.NaN;
  figure.rpTz = mix(figure.rpTz, ahead, quick);
  pose.z = figure.rpTz;
}

/** On the rope, leaning back from the wall; answers how far the torso moves to keep the hip in place, m. */
function hang(figure: PlayerMesh, pose: Pose): number {
  const { mb } = figure;
  const { dt, time } = pose;
  const { y } = figure.group.position;
  const speed = Number.isNaN(figure.rpY) ? 0 : (y - figure.rpY) / dt;
  figure.rpY = y;
  figure.rpV = mix(figure.rpV, speed, easeShare(8, dt));
  const activity = clamp(Math.abs(figure.rpV) / 2.4, 0, 1);
  // The phase grows with the height climbed, not with time: the legs stop when the figure stops
  // and step backwards on the way down.
  figure.rpPh += figure.rpV * dt * 4.5;
  const sway = 0.025 * Math.sin(1.1 * time);
  const step = 0.2 * Math.sin(figure.rpPh) * activity + 0.03 * Math.sin(0.9 * time);

  pose.pitch = mix(pose.pitch, -0.5 + sway, mb);
  pose.roll = mix(pose.roll, 0.8 * sway, mb);
  bendLegs(pose, mb, -1.3 + step, -1.3 - step, 1.3 - 1.2 * step, 1.3 + 1.2 * step);
  reach(pose, -1, -0.03, 1.08, 0.25, mb);
  // Must follow the mixing of the pitch. Tilting by −0.5 would carry the hip back by 0.48 and down
  // by 0.12 of its height; the two offsets undo that.
  figure.rpTy = HIP_Y * (1 - Math.cos(pose.pitch));
  return -HIP_Y * Math.sin(pose.pitch);
}

/** Up to the edge, over it, and down or upright again. */
function mantle(figure: PlayerMesh, pose: Pose, climbed: ClimbState): void {
  const { mb, group, gy } = figure;
  const { t, dur, a, q0, h, v, hx, hz, dx, dz } = climbed;
  const share = clamp(t / (dur || 1), 0, 1);
  const pulling = share < a;
  const pulled = clamp(share / a, 0, 1);
  const over = clamp((share - a) / (1 - a || 1), 0, 1);
  const down = !pulling && over > q0 ? smooth(q0, 1, over) : 0;

  pose.hold.roll += 0.3 * mb;
  stow(pose, mb);

  let lean = 0.35 * pulled;
  // The lean has no jump between phases: it reaches 0.35 at the end of the pull, 0.85 at `q0`,
  // then falls to 0 as `down` reaches 1. Halfway to `q0` it is 0.6, or 0.36 with `v` set.
  if (!pulling) lean = over < q0 ? 0.35 + (0.5 * over) / q0 : 0.85 * (1 - down);
  pose.pitch = mix(pose.pitch, v ? 0.6 * lean : lean, mb);
  pose.roll = mix(pose.roll, 0, mb);

  if (pulling) {
    const kick = 0.4 * Math.sin(18 * pose.time + pose.n);
    bendLegs(pose, mb, -0.8 + kick, -0.8 - kick, 1 + 0.3 * kick, 1 - 0.3 * kick);
  } else if (over < q0) bendLegs(pose, mb, -1, 0.25, 1.1, 0.5);
  else bendLegs(pose, mb, -0.35, -0.2, 0.5, 0.3);

  // Both hands on the edge; beyond it they push down beside the body.
  const ahead = (hx - group.position.x) * dx + (hz - group.position.z) * dz;
  const up = Math.min(h - (group.position.y - gy) + 0.02, 2.4);
  // The hands hold on while the edge is 0.4 or more ahead and have let go once it is 0.1 behind;
  // getting down releases them in any case.
  const released = Math.max(smooth(0, 1, (0.4 - ahead) / 0.5), down);
  for (const side of SIDES) {
    const x = side * (0.22 + 0.12 * released);
    reach(pose, side, x, mix(up, 0.55, released), mix(ahead, 0.15, released), mb);
  }
}

const SIDES = [1, -1] as const;

function bendLegs(
  pose: Pose,
  share: number,
  thighL: number,
  thighR: number,
  kneeL: number,
  kneeR: number,
): void {
  pose.thighL = mix(pose.thighL, thighL, share);
  pose.thighR = mix(pose.thighR, thighR, share);
  pose.kneeL = mix(pose.kneeL, kneeL, share);
  pose.kneeR = mix(pose.kneeR, kneeR, share);
}
