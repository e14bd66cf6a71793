import {
  BLADE,
  FRAME,
  HELI_LIGHTS,
  LAMP,
  METAL,
  RUBBER,
  STRUT,
  TAIL_LIGHT,
  TYRE,
} from '../models/defaultVehicles';
import { PART_NAMES } from '../models/partNames';
import type { Part, PartGroup, Point } from '../models/types';
import { BIKE_WB, SCO_WB } from './riderPose';

/** A vehicle model with the line its headlight shines along, from the lamp to a point on the ground ahead. */
export interface BuiltInVehicle {
  parts: readonly Part[];
  beam: { from: Point; to: Point };
}

/** A box of a width, height and depth with its middle at a point of the vehicle's frame. */
const box = (c: string, [sx, sy, sz]: Point, [x, y, z]: Point, more: Partial<Part> = {}): Part => ({
  ...{ c, sx, sy, sz, x, y, z },
  ...more,
});
/** The same on both sides. */
const pair = (c: string, size: Point, [x, y, z]: Point, more?: Partial<Part>): Part[] => [
  box(c, size, [-x, y, z], more),
  box(c, size, [x, y, z], more),
];

/** A tyre with two crossed struts, so that its turning shows. */
function wheel(g: PartGroup, R: number, z: number, width: number, [thick, thin, long]: Point): Part[] {
  const at: Point = [0, R, z];
  return [
    box(TYRE, [2 * R, 2 * R, width], at, { s: 'cyl', sg: 12, ry: 90, g }),
    box(METAL, [thick, thin, long], at, { g }),
    box(METAL, [thick, long, thin], at, { g }),
  ];
}

const LEG_LEAN = (Math.atan2(BIKE_WB.f - 0.5, 0.95 - BIKE_WB.R) * 180) / Math.PI;

export const MOTORBIKE: BuiltInVehicle = {
  beam: { from: [0, 0.95, 0.8], to: [0, 0, 6.5] },
  parts: [
    ...wheel('rw', BIKE_WB.R, BIKE_WB.r, 0.13, [0.15, 0.06, 0.46]),
    ...wheel('fw', BIKE_WB.R, BIKE_WB.f, 0.13, [0.15, 0.06, 0.46]),
    ...pair(METAL, [0.05, 0.66, 0.06], [0.09, 0.65, 0.61], { rx: -LEG_LEAN, g: 'fk' }),
    ...pair(RUBBER, [0.1, 0.05, 0.05], [0.33, 1.03, 0.58], { g: 'fk' }),
    box(FRAME, [0.76, 0.04, 0.04], [0, 1.03, 0.58], { g: 'fk' }),
    box(LAMP, [0.16, 0.16, 0.12], [0, 0.95, 0.72], { n: PART_NAMES.headlight, g: 'fk' }),
    box(FRAME, [0.16, 0.24, 0.42], [0, 0.42, 0.08]),
    box(FRAME, [0.12, 0.1, 0.9], [0, 0.55, 0.05]),
    box('acc', [0.2, 0.18, 0.44], [0, 0.78, 0.36]),
    box(RUBBER, [0.2, 0.08, 0.62], [0, 0.68, -0.17]),
    box('acc', [0.18, 0.06, 0.4], [0, 0.66, -0.62]),
    box(TAIL_LIGHT, [0.12, 0.04, 0.03], [0, 0.66, -0.84], { lt: 1 }),
    box(METAL, [0.07, 0.07, 0.8], [0.17, 0.34, -0.38]),
    box(FRAME, [0.46, 0.03, 0.08], [0, 0.28, 0.2]),
    box('acc', [0.14, 0.05, 0.4], [0, 0.7, -0.76]),
  ],
};

const SCOOTER_STRUT: Point = [0.09, 0.03, 1.5 * SCO_WB.R];

export const E_SCOOTER: BuiltInVehicle = {
  beam: { from: [0, 0.91, 0.62], to: [0, 0.05, 5.42] },
  parts: [
    ...wheel('rw', SCO_WB.R, SCO_WB.r, 0.07, SCOOTER_STRUT),
    ...wheel('fw', SCO_WB.R, SCO_WB.f, 0.07, SCOOTER_STRUT),
    box(LAMP, [0.11, 0.07, 0.05], [0, 0.91, 0.52], { n: PART_NAMES.headlight, g: 'fk' }),
    box(METAL, [0.05, 1, 0.05], [0, 0.55, 0.42], { g: 'fk' }),
    box(METAL, [0.46, 0.035, 0.035], [0, 1.1, 0.5], { g: 'fk' }),
    ...pair(RUBBER, [0.1, 0.04, 0.04], [0.25, 1.1, 0.5], { g: 'fk' }),
    box('acc', [0.1, 0.07, 0.06], [0, 1.02, 0.48], { g: 'fk' }),
    box('acc', [0.1, 0.03, 0.26], [0, SCO_WB.R + 0.17, 0.5], { g: 'fk' }),
    box('acc', [0.26, 0.1, 0.95], [0, 0.1, 0]),
    box('#23262d', [0.21, 0.012, 0.8], [0, 0.156, 0]),
    box('acc', [0.14, 0.03, 0.3], [0, 0.23, -0.5]),
    box(TAIL_LIGHT, [0.1, 0.03, 0.03], [0, 0.2, -0.66], { lt: 1 }),
  ],
};

/** The searchlight, also that of helicopter models without a lamp. */
export const SEARCHLIGHT = box(LAMP, [0.2, 0.14, 0.1], [0, 0.75, 2.2], { n: PART_NAMES.headlight });

export const HELICOPTER: BuiltInVehicle = {
  beam: { from: [0, 0.75, 2.3], to: [0, -4.5, 16] },
  parts: [
    ...pair(STRUT, [0.08, 0.08, 3.2], [0.8, 0.06, 0.2]),
    ...pair(STRUT, [0.07, 0.55, 0.07], [0.8, 0.33, -0.6]),
    ...pair(STRUT, [0.07, 0.55, 0.07], [0.8, 0.33, 0.9]),
    // The cabin, open where the windows are: its crew can be seen. It is higher in front, for their helmets.
    box('acc', [1.5, 1.2, 1.2], [0, 1.2, -0.5]),
    box('acc', [1.5, 0.3, 1.4], [0, 0.75, 0.8]),
    box('acc', [1.14, 0.14, 0.6], [0, 0.54, 0.95]),
    ...pair('acc', [0.1, 0.3, 1.4], [0.7, 1.05, 0.8]),
    ...pair('acc', [0.1, 0.75, 0.14], [0.7, 1.575, 1.43]),
    box('acc', [1.5, 0.25, 0.1], [0, 1.825, 0.15]),
    box('acc', [1.5, 0.1, 1.4], [0, 2, 0.8]),
    box('glass', [1.3, 1, 0.9], [0, 1.4, 1.75]),
    box('glass', [1.54, 0.75, 1.26], [0, 1.575, 0.73]),
    box(STRUT, [1, 0.4, 1], [0, 1.95, -0.4]),
    box('acc', [0.3, 0.34, 3.4], [0, 1.55, -2.6]),
    box('acc', [0.08, 0.85, 0.55], [0, 1.95, -4.15]),
    box(STRUT, [0.14, 0.4, 0.14], [0, 2.3, -0.2]),
    box(BLADE, [6.2, 0.04, 0.26], [0, 2.5, -0.2], { g: 'mr' }),
    box(BLADE, [0.26, 0.04, 6.2], [0, 2.5, -0.2], { g: 'mr' }),
    box(BLADE, [0.03, 1, 0.1], [0.16, 2, -4.2], { g: 'tr' }),
    SEARCHLIGHT,
    ...HELI_LIGHTS,
  ],
};
