import type { Point } from '../sim/types';

/** How far ahead in time the city is built, s. */
const LOOK_S = 4;
const LOOK_MIN = 3;
const LOOK_MAX = 96;
/** A longer way between two frames is a teleport, m. */
const JUMP = 30;

/** Where the player will be soon, as an offset from where he is; (0, 0) when he is slow or has just jumped. */
export function createLookAhead(): (px: number, pz: number, now: number) => Readonly<Point> {
  const offset = { x: 0, z: 0 };
  let lastX = Number.NaN;
  let lastZ = Number.NaN;
  let lastTime = 0;
  let vx = 0;
  let vz = 0;

  return (px, pz, now) => {
    const dt = (now - lastTime) / 1000;
    const way = Math.hypot(px - lastX, pz - lastZ);
    if (dt > 0.001 && dt < 0.5 && way < JUMP) {
      const k = Math.min(1, 3 * dt);
      vx += ((px - lastX) / dt - vx) * k;
      vz += ((pz - lastZ) / dt - vz) * k;
    } else {
      vx = 0;
      vz = 0;
    }
    lastX = px;
    lastZ = pz;
    lastTime = now;
    const length = Math.hypot(vx, vz) * LOOK_S;
    const share = length < LOOK_MIN ? 0 : Math.min(1, LOOK_MAX / length) * LOOK_S;
    offset.x = vx * share;
    offset.z = vz * share;
    return offset;
  };
}
