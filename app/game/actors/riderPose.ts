import type { ModelLookup, VehicleModel } from '../models/types';
import { toNumber } from '../sim/math';

/** How a rider sits and holds on, in the vehicle's frame: m and rad. */
export interface RiderPose {
  thigh: number;
  knee: number;
  tilt: number;
  /** Seat offset sideways, up and forward. */
  sx: number;
  sy: number;
  sz: number;
  /** Half the distance between the grips, and their height. */
  gripX: number;
  gripY: number;
  /** z of the steering axis. */
  headZ: number;
}

/** z of the front and rear axle and radius of the wheels, m. */
export interface Axles {
  f: number;
  r: number;
  R: number;
}

/** Built-in axles. What is measured on a saved model or a skin belongs to that vehicle alone. */
export const BIKE_WB: Readonly<Axles> = { f: 0.72, r: -0.7, R: 0.34 };
export const SCO_WB: Readonly<Axles> = { f: 0.5, r: -0.5, R: 0.12 };
export const PSCO_WB: Readonly<Axles> = { ...SCO_WB };

const WHEELS = new Map([
  ['scooter', SCO_WB],
  ['pizza_scooter', PSCO_WB],
]);

export function axlesOf(kind: string): Readonly<Axles> {
  return WHEELS.get(kind) ?? BIKE_WB;
}

export const BIKE_POSE: Readonly<RiderPose> = {
  ...{ thigh: -1.15, knee: 1.45, tilt: 0.3, sx: 0, sy: 0, sz: 0 },
  ...{ gripX: 0.36, gripY: 1.03, headZ: 0.5 },
};
const PILOT: Readonly<RiderPose> = {
  ...{ thigh: -1.45, knee: 1.5, tilt: 0.05, sx: 0.3, sy: 0.2, sz: 0.55 },
  ...{ gripX: 0.2, gripY: 1, headZ: 0.97 },
};
/** Stands on the board. */
const SCOOTER: Readonly<RiderPose> = {
  ...{ thigh: -0.1, knee: 0.16, tilt: 0.12, sx: 0, sy: 0.15, sz: -0.12 },
  ...{ gripX: 0.2, gripY: 1.08, headZ: 0.42 },
};

const RIDE_DEF = new Map<string, Readonly<RiderPose>>([
  ['bike', BIKE_POSE],
  ['heli', PILOT],
  ['heli2', { ...PILOT, sx: -0.3 }],
  ['scooter', SCOOTER],
  ['pizza_scooter', SCOOTER],
]);

/** The grips lie this far in front of the steering axis, m. */
export const GRIP_AHEAD = 0.08;
const DEGREE = Math.PI / 180;

export interface RiderPoses {
  /** Seat 2 is the helicopter's second one. */
  bikeRide(kind?: string, seat?: number): Readonly<RiderPose>;
  /** Pitch of a two-wheeler on the terrain, rad; negative with the front up. */
  bikePitch(x: number, z: number, yaw: number, wb?: Readonly<Axles>): number;
}

export interface RiderPoseEnv {
  modelOf: ModelLookup;
  /** Terrain height, m. */
  ground(x: number, z: number): number;
}

export function createRiderPoses({ modelOf, ground }: RiderPoseEnv): RiderPoses {
  const first = new WeakMap<VehicleModel, RiderPose>();
  const second = new WeakMap<VehicleModel, RiderPose>();

  return {
    bikeRide(kind = 'bike', seat = 1) {
      const isSecond = seat === 2 && kind === 'heli';
      const usual = RIDE_DEF.get(isSecond ? 'heli2' : kind) ?? BIKE_POSE;
      const model = modelOf('vehicle', kind);
      if (!model) return usual;
      const known = isSecond ? second : first;
      let pose = known.get(model);
      if (!pose) {
        pose = isSecond ? readPose(model.pose2, model.grip2, usual) : readPose(model.pose, model.grip, usual);
        known.set(model, pose);
      }
      return pose;
    },
    bikePitch(x, z, yaw, { f, r } = BIKE_WB) {
      const s = Math.sin(yaw);
      const c = Math.cos(yaw);
      return -Math.atan2(ground(x + s * f, z + c * f) - ground(x + s * r, z + c * r), f - r);
    },
  };
}

function readPose(
  pose: VehicleModel['pose'],
  grip: VehicleModel['grip'],
  usual: Readonly<RiderPose>,
): RiderPose {
  const angle = (value: unknown, fallback: number) => {
    const degrees = toNumber(value, Number.NaN);
    return Number.isNaN(degrees) ? fallback : degrees * DEGREE;
  };
  const [x, y, z] = Array.isArray(grip) ? grip : [];
  return {
    thigh: angle(pose?.thigh, usual.thigh),
    knee: angle(pose?.knee, usual.knee),
    tilt: angle(pose?.tilt, usual.tilt),
    sx: toNumber(pose?.sx, usual.sx),
    sy: toNumber(pose?.sy, usual.sy),
    sz: toNumber(pose?.sz, usual.sz),
    gripX: Math.abs(toNumber(x, usual.gripX)),
    gripY: toNumber(y, usual.gripY),
    headZ: toNumber(z, usual.headZ + GRIP_AHEAD) - GRIP_AHEAD,
  };
}
