import { clamp } from '../sim/math';

/** Angles in rad, speeds in m/s, accelerations in m/s². */
export const HELI_TILT = {
  /** Nose down at top speed. */
  pitch: 0.5,
  /** Bank per rad/s of turn rate, per m/s of side speed, and at most. */
  turn: 0.2,
  side: 0.05,
  bankMax: 0.45,
  /** Pitch per m/s² of acceleration, at most, and of everything together. */
  acc: 0.02,
  accMax: 0.3,
  pitchMax: 0.65,
  /** Pitch of a full braking flare. */
  flare: 0.42,
  /** From where braking counts while flying forward, and over which range it grows to full. */
  brakeA: 10,
  brakeRange: 4,
  /** The same for reverse thrust while not flying forward. */
  revA: 5,
  revRange: 3,
  /** How fast the flare and the drawn pitch follow, per second. */
  flareIn: 4.5,
  upRate: 6.5,
  downRate: 9,
};

export interface Tilt {
  /** Speed of the frame before; NaN before the first. */
  pv: number;
  /** Smoothed acceleration. */
  pa: number;
  /** Braking: −1 nose up, 1 nose down. */
  ba: number;
  /** Drawn pitch and bank. */
  pt: number;
  bk: number;
}

export const newTilt = (): Tilt => ({ pv: Number.NaN, pa: 0, ba: 0, pt: 0, bk: 0 });

/** Leans a helicopter into its flight: forward speed, side speed (left positive) and turn rate in, `pt` and `bk` out. */
export function tiltHeli(tilt: Tilt, v: number, sl: number, yawRate: number, vmax: number, dt: number): void {
  const T = HELI_TILT;
  if (Number.isNaN(tilt.pv)) tilt.pv = v;
  const acceleration = dt > 0 ? (v - tilt.pv) / dt : 0;
  tilt.pa += (acceleration - tilt.pa) * Math.min(1, 8 * dt);
  tilt.pv = v;

  const [from, range] = v > 0 ? [T.brakeA, T.brakeRange] : [T.revA, T.revRange];
  const back = clamp((-tilt.pa - from) / range, 0, 1);
  const forward = v < 0 ? clamp((tilt.pa - T.brakeA) / T.brakeRange, 0, 1) : 0;
  tilt.ba += (forward - back - tilt.ba) * Math.min(1, dt * T.flareIn);

  const share = clamp(v / vmax, -1, 1);
  const cruise =
    Math.sign(v) * Math.sqrt(Math.abs(share)) * T.pitch + clamp(tilt.pa * T.acc, -T.accMax, T.accMax);
  const flare = Math.sign(tilt.ba) * T.flare;
  const pitch = clamp(cruise + (flare - cruise) * Math.abs(tilt.ba), -T.pitchMax, T.pitchMax);
  tilt.pt += (pitch - tilt.pt) * Math.min(1, dt * (pitch < tilt.pt ? T.upRate : T.downRate));

  const bank = clamp(-yawRate * T.turn - sl * T.side, -T.bankMax, T.bankMax);
  tilt.bk += (bank - tilt.bk) * Math.min(1, dt * (Math.abs(bank) < Math.abs(tilt.bk) ? 10 : 4));
}
