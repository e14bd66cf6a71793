/*
 * Blends a figure between standing and riding. Each frame it updates the blend `vb` and the turn
 * rate, then the vehicle's motion, and last the body and hands. The pose must already hold the
 * figure's stance, since the seat is mixed over it.
 */
import { angleDiff, clamp } from '../sim/math';
import { HIP_Y, type PlayerMesh } from './figure';
import { easeShare } from './motion';
import { mix, type Pose, reach, stow } from './pose';
import { axlesOf, GRIP_AHEAD, type RiderPoses } from './riderPose';

const SIDES = [1, -1] as const;
/** Whatever else is ridden is ridden like a motorbike. */
const OWN_SEATS = new Set(['heli', 'scooter', 'pizza_scooter']);

/** Adds the rider's pose and works out how he moves the vehicle: `steer`, `lean`, `pitch`, `yawRate`. */
export function createRideAnimation({ bikeRide, bikePitch }: RiderPoses) {
  return function ride(figure: PlayerMesh, pose: Pose, f: number): void {
    const { rv, group } = figure;
    const { dt } = pose;
    // Kind and seat are kept after getting off, so that the pose fades out from the same seat.
    if (rv) {
      figure.rvKind = OWN_SEATS.has(rv.kind) ? rv.kind : 'bike';
      figure.rvSeat = rv.pass ? 2 : 1;
    }
    figure.vb = mix(figure.vb, rv ? 1 : 0, easeShare(12, dt));
    followHeading(figure, dt, f);
    const { vb } = figure;
    // The easing never quite reaches zero; below this the figure is put upright and the work ends.
    if (vb <= 0.002) {
      if (group.rotation.x !== 0) group.rotation.x = 0;
      if (group.rotation.z !== 0) group.rotation.z = 0;
      return;
    }

    if (figure.rvKind === 'heli') {
      figure.steer = 0;
      figure.lean = 0;
      figure.pitch = 0;
      // While flying, the helicopter tilts its crew.
      if (!rv) {
        const rest = Math.exp(-12 * dt);
        group.rotation.x *= rest;
        group.rotation.z *= rest;
      }
    } else {
      steer(figure, dt);
      // Heading turns first, so pitch and lean act about the vehicle's own axes.
      group.rotation.order = 'YXZ';
      group.rotation.x = figure.pitch * vb;
      group.rotation.z = figure.lean * vb;
    }

    const seat = bikeRide(figure.rvKind, figure.rvSeat);
    pose.thighL = mix(pose.thighL, seat.thigh, vb);
    pose.thighR = mix(pose.thighR, seat.thigh, vb);
    pose.kneeL = mix(pose.kneeL, seat.knee, vb);
    pose.kneeR = mix(pose.kneeR, seat.knee, vb);
    pose.seatX = seat.sx * vb;
    pose.seatY = seat.sy * vb;
    pose.seatZ = seat.sz * vb;
    // Must precede the torso's `z` and the hands, which both use the blended pitch.
    pose.pitch = mix(pose.pitch, seat.tilt, vb);
    pose.roll = mix(pose.roll, 0, vb);
    pose.x = seat.sx * vb;
    pose.y = mix(pose.y, seat.sy, vb);
    // The torso leans about the ground point; the hip stays on the seat.
    pose.z = (seat.sz - HIP_Y * Math.sin(Math.max(0, pose.pitch))) * vb;
    stow(pose, vb);
    pose.hold.roll = mix(pose.hold.roll, 0.3, vb);

    // The grips turn with the bar: a positive angle draws the right one back and pushes the left
    // one ahead.
    const c = Math.cos(figure.steer);
    const s = Math.sin(figure.steer);
    // `reach` needs the finished torso and resets the elbow directions, so the cabin's correction
    // has to follow this loop.
    for (const side of SIDES) {
      const x = side * seat.gripX * c + GRIP_AHEAD * s + seat.sx;
      reach(pose, side, x, seat.gripY, seat.headZ + GRIP_AHEAD * c - side * seat.gripX * s, vb);
    }
    // The cabin has no room for elbows that point outward.
    if (figure.rvKind === 'heli') pose.poleR.x = pose.poleL.x = 0;
  };

  function steer(figure: PlayerMesh, dt: number): void {
    const { rv, yawRate, rvKind, group } = figure;
    const v = rv?.v ?? 0;
    // In reverse the same turn of heading needs the bar the other way. At 1 rad/s forward it turns
    // 0.16 rad.
    const turn = rv ? clamp(0.16 * yawRate * (v < 0 ? -1 : 1), -0.5, 0.5) : 0;
    // Lean grows with speed too: 0.5 rad/s at 10 m/s gives −0.225 rad.
    const lean = rv ? clamp(-0.045 * yawRate * v, -0.45, 0.45) : 0;
    const { x, z } = group.position;
    const pitch = rv ? bikePitch(x, z, group.rotation.y, figure.wb ?? axlesOf(rvKind)) : 0;
    figure.steer = mix(figure.steer, turn, easeShare(10, dt));
    figure.lean = mix(figure.lean, lean, easeShare(6, dt));
    figure.pitch = mix(figure.pitch, pitch, easeShare(12, dt));
  }
}

function followHeading(figure: PlayerMesh, dt: number, f: number): void {
  const heading = figure.group.rotation.y;
  if (!figure.rv) {
    // Forgets the heading, so that turns made on foot do not count as steering at the next mount.
    figure.ryaw = Number.NaN;
    return;
  }
  if (Number.isNaN(figure.ryaw)) {
    figure.ryaw = heading;
    figure.yawRate = 0;
  }
  // A turn of 0.02 rad in 1/60 s is 1.2 rad/s; `f` is the share of it taken over in this frame.
  figure.yawRate = mix(figure.yawRate, angleDiff(figure.ryaw, heading) / dt, f);
  figure.ryaw = heading;
}
