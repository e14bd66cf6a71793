import { clampMap } from './bounds';
import { floorAt } from './collision';
import { pushOut } from './contact';
import { fall, maxSlope, slopeStep } from './ground';
import { clamp } from './math';
import type { MoveState, SimWorld, VehicleEntry, VehicleState } from './types';
import { entryOf } from './world';

/** A motorbike; drives where no table names the kind or a bike. */
export const MOTORBIKE: Readonly<VehicleEntry> = {
  vmax: 26,
  vrev: 5,
  acc: 12,
  brake: 24,
  drag: 4,
  turn: 2.2,
  rear: 0.7,
  hbrake: 14,
  grip: 11,
  gripHb: 1.8,
  hbTurn: 1.3,
  hp: 100,
  slowAt: 0.2,
  slowMin: 0.45,
};
/** Seats; a kind that is not named has one. */
export const VEH_SEATS: ReadonlyMap<string, number> = new Map([['heli', 2]]);
/** Longest move between two looks for bodies, m. */
const SUB_MOVE = 0.15;

/** Speed factor of a damaged vehicle, 0 to 1. */
export function vehSlow(h: VehicleState, k: VehicleEntry): number {
  if (h.hp == null || !k.hp) return 1;
  const share = h.hp / k.hp;
  const from = k.slowAt || 0.2;
  const least = k.slowMin ?? 0.45;
  return share >= from ? 1 : least + ((1 - least) * Math.max(0, share)) / from;
}

/** Whether the vehicle is one that flies; on foot: no. */
export function isAircraft(world: SimWorld, vehicle: VehicleState | null): boolean {
  return vehicle !== null && Boolean(entryOf(world.VEH, vehicle.kind)?.air);
}

/**
 * One command step on a vehicle. `ix` steers right, `iz` is back minus forward; on the ground `hb`
 * is the handbrake, in a helicopter `hb` climbs, `cr` sinks and `sx` strafes right.
 */
export function driveStep(
  world: SimWorld,
  p: MoveState,
  ix: number,
  iz: number,
  hb: boolean,
  cr: boolean,
  sx: number,
): void {
  const h = p.vh;
  if (!h) return;
  const k = entryOf(world.VEH, h.kind) ?? entryOf(world.VEH, 'bike') ?? MOTORBIKE;
  if (isAircraft(world, h)) {
    airStep(world, p, ix, iz, hb, cr, sx);
    return;
  }
  const dt = world.CMD_DT;
  const slow = vehSlow(h, k);
  const vmax = k.vmax * slow;
  const vrev = k.vrev * slow;
  restOnSeat(world, p);
  const dry = h.fuel != null && h.fuel <= 0;
  let thr = clamp(-iz, -1, 1);
  const steer = clamp(ix, -1, 1);
  if (dry) thr = h.v > 0 ? Math.min(0, thr) : 0;
  const gf = world.wxGripNow();
  const tr = 0.5 + 0.5 * gf;
  const brake = k.brake ?? 0;

  let v = h.v;
  if (thr > 0) v += (v < 0 ? brake * tr : k.acc * tr * (1 - share(v, vmax))) * thr * dt;
  else if (thr < 0) v -= (v > 0 ? brake * tr : k.acc * tr * 0.6 * (1 - share(-v, vrev))) * -thr * dt;
  else v = towardsZero(v, k.drag * dt);
  v = clamp(v, -vrev, vmax);
  if (h.fuel != null && k.burn) h.fuel = Math.max(0, h.fuel - (k.burn * Math.abs(v) * dt) / 1000);
  if (hb && v !== 0) v = towardsZero(v, (k.hbrake || 14) * tr * dt);

  const sl0 = h.sl ?? 0;
  const spt = Math.sqrt(v * v + sl0 * sl0);
  const sp = Math.abs(v);
  const yaw0 = h.yaw;
  // A wreck that cannot move has no top speed to turn by.
  const swing = vmax > 0 ? 1 - (0.55 * spt) / vmax : 0;
  const sense = v < 0 ? -1 : 1;
  const dyaw = -steer * k.turn * Math.min(1, spt / 3) * swing * (hb ? k.hbTurn || 1.3 : 1) * sense * dt;
  h.yaw = wrapOnce(yaw0 + dyaw);
  if (k.rear && h.yaw !== yaw0) {
    // The rear axle stays where it was and the front swings out.
    p.x += k.rear * (Math.sin(h.yaw) - Math.sin(yaw0));
    p.z += k.rear * (Math.cos(h.yaw) - Math.cos(yaw0));
  }
  let sl = sl0;
  if (dyaw !== 0) {
    // The velocity keeps its direction in the world, so turning drifts sideways.
    const cd = Math.cos(dyaw);
    const sd = Math.sin(dyaw);
    sl = sl0 * cd - v * sd;
    v = v * cd + sl0 * sd;
  }
  const grip = hb ? k.gripHb || 1.8 : (k.grip || 11) - 4 * Math.abs(steer) * Math.min(1, share(sp, vmax));
  sl *= Math.exp(-grip * gf * dt);
  if (Math.abs(sl) < 0.01) sl = 0;
  h.v = v;
  h.sl = sl;
  roll(world, p, h, true, true);
  fall(world, p, floorAt(world, p));
}

/** One command step of a helicopter, whose `y` is the flight height above the ground. */
export function airStep(
  world: SimWorld,
  p: MoveState,
  ix: number,
  iz: number,
  up: boolean,
  down: boolean,
  sx: number,
): void {
  const h = p.vh;
  const k = entryOf(world.VEH, h?.kind ?? '');
  if (!h || !k) return;
  const dt = world.CMD_DT;
  const slow = vehSlow(h, k);
  const vmax = k.vmax * slow;
  const vrev = k.vrev * slow;
  restOnSeat(world, p);
  const dry = h.fuel != null && h.fuel <= 0;
  const lift = dry ? -0.5 : (up ? 1 : 0) - (down ? 1 : 0);
  const onGround = p.y <= floorAt(world, p) + 0.05;
  const idle = dry || (onGround && lift <= 0);

  const thr = idle ? 0 : clamp(-iz, -1, 1);
  let v = h.v;
  if (thr !== 0) {
    const braking = v !== 0 && Math.sign(thr) !== Math.sign(v);
    const counter = 1.5 + ((k.brake || 2) - 1.5) * Math.min(1, Math.abs(v) / Math.max(1, 0.6 * vmax));
    v += k.acc * thr * (braking ? counter : 1) * dt;
  } else {
    v = towardsZero(v, k.drag * (onGround ? 4 : k.coast || 3) * dt);
  }
  h.v = clamp(v, -vrev, vmax);

  const strafe = idle ? 0 : clamp(sx || 0, -1, 1);
  const smax = 0.5 * k.vmax * slow;
  let sl = h.sl ?? 0;
  if (strafe !== 0) sl -= k.acc * strafe * dt;
  else sl = towardsZero(sl, k.drag * (onGround ? 8 : 4) * dt);
  h.sl = clamp(sl, -smax, smax);

  if (!onGround && h.fuel != null && k.burn) {
    const speed = Math.max(Math.sqrt(h.v * h.v + h.sl * h.sl), k.hover ?? 8);
    h.fuel = Math.max(0, h.fuel - (k.burn * speed * dt) / 1000);
  }

  const yt = -clamp(ix, -1, 1) * k.turn;
  const yr = h.yr ?? 0;
  const turning = yr !== 0 && Math.sign(yr) !== Math.sign(yt) ? k.yrev || 7 : k.yacc || 3.5;
  const ya = (yt === 0 ? k.yrel || 5 : turning) * dt;
  const rate = yr + clamp(yt - yr, -ya, ya);
  h.yr = Math.abs(rate) < 0.001 ? 0 : rate;
  h.yaw = wrapOnce(h.yaw + h.yr * dt);

  const dv = (k.vacc ?? 0) * dt;
  let cv = h.cv ?? 0;
  cv += clamp(lift * (k.climb ?? 0) - cv, -dv, dv);
  p.y += cv * dt;
  if (k.ceil != null && p.y > k.ceil) {
    p.y = k.ceil;
    cv = Math.min(0, cv);
  }

  roll(world, p, h, p.y < (k.clear ?? 0), false);
  const fl = floorAt(world, p);
  if (p.y <= fl) {
    p.y = fl;
    cv = Math.max(0, cv);
  }
  h.cv = cv;
  p.vy = 0;
}

/** Moves p by the vehicle's velocity in pieces short enough to meet every wall. */
function roll(world: SimWorld, p: MoveState, h: VehicleState, solid: boolean, slopes: boolean): void {
  const sl = h.sl ?? 0;
  if (h.v === 0 && sl === 0) return;
  const dt = world.CMD_DT;
  const s = Math.sin(h.yaw);
  const c = Math.cos(h.yaw);
  const wx = h.v * s + sl * c;
  const wz = h.v * c - sl * s;
  const speed = Math.sqrt(wx * wx + wz * wz);
  const n = Math.max(1, Math.ceil((speed * dt) / SUB_MOVE));
  const startX = p.x;
  const startZ = p.z;
  for (let i = 0; i < n; i++) {
    const x0 = p.x;
    const z0 = p.z;
    p.x = clampMap(world, x0 + (wx * dt) / n);
    p.z = clampMap(world, z0 + (wz * dt) / n);
    if (solid) pushOut(world, p);
    if (slopes) slopeStep(world, p, x0, z0, maxSlope(world));
  }
  if (!solid) return;
  const progress = ((p.x - startX) * wx + (p.z - startZ) * wz) / speed;
  if (progress < 0.5 * speed * dt) {
    h.v *= 0.6;
    h.sl = sl * 0.6;
  }
}

function restOnSeat(world: SimWorld, p: MoveState): void {
  const { staminaRegen, staminaMax } = world.MV;
  p.cr = false;
  p.st = clamp(p.st + staminaRegen * world.CMD_DT, 0, staminaMax);
}

/** Share of a top speed; all of it when the vehicle cannot move at all. */
function share(speed: number, max: number): number {
  return max > 0 ? speed / max : 1;
}

function towardsZero(v: number, by: number): number {
  return v - Math.sign(v) * Math.min(Math.abs(v), by);
}

function wrapOnce(yaw: number): number {
  if (yaw > Math.PI) return yaw - 2 * Math.PI;
  return yaw < -Math.PI ? yaw + 2 * Math.PI : yaw;
}
