/*
 * Describes the built-in vehicles as lists of parts, together with where a rider holds on and
 * sits, and finds one by its code. Each box gives a centre and then a size, with the ground at y 0
 * and the front towards +Z. Helpers put wheels and steered parts into named groups. The lists are
 * built while the module loads, so the scooter must stand before the pizza scooter that copies it,
 * and the lights before the helicopter.
 */
import { PART_NAMES } from './partNames';
import { type Box, block } from './shorthand';
import type { Part, PartGroup, Point, RidePose, VehicleModel } from './types';

/** Vehicles in their pictures, and the models they are edited from. All are shared: copy before changing one. */

export type Vehicle = Required<Pick<VehicleModel, 'parts' | 'grip'>> & { pose: RidePose };

/**
 * Fixed colours. Parts coloured 'acc' take the item's own colour instead.
 */
export const TYRE = '#17181c';
export const METAL = '#9aa0ad';
export const FRAME = '#2a2d33';
export const RUBBER = '#15171c';
export const LAMP = '#fff1b0';
export const TAIL_LIGHT = '#ff3b30';
export const STRUT = '#23262c';
export const BLADE = '#15171b';

/** A wheel on the ground and its two spokes, all turning together. */
function wheel(end: 'hinten' | 'vorn', g: PartGroup, z: number, d: number, width: number): Part[] {
  // Tells the two wheel sizes in use apart: 0.68 gets spokes 0.46 long, 0.24 gets spokes of 0.18,
  // so both stay inside their tyre.
  const bike = d > 0.5;
  const [thin, long, thick] = bike ? [0.06, 0.46, 0.15] : [0.03, 0.18, 0.09];
  // Lifts the wheel until it just touches the ground: a diameter of 0.68 puts the centre at 0.34.
  // The tyre is a cylinder along Z, so its turn of 90 degrees lays it along the axle.
  const y = d / 2;
  return [
    block(`Reifen ${end}`, TYRE, [0, y, z, d, d, width], { s: 'cyl', ry: 90, sg: 12, g }),
    block(`Speiche ${end} 1`, METAL, [0, y, z, thick, thin, long], { g }),
    block(`Speiche ${end} 2`, METAL, [0, y, z, thick, long, thin], { g }),
  ];
}

/**
 * The group comes after the spread, so a group passed in `more` cannot replace it. The front wheel
 * is not made here: it has the group 'fw'.
 */
const steers = (n: string, c: string, at: Box, more: Partial<Part> = {}) =>
  block(n, c, at, { ...more, g: 'fk' });

/**
 * The grip lies inside the right handle, which spans x 0.28 to 0.38 at the same height and depth.
 * Move it along when the handlebar moves.
 */
export const DEFAULT_BIKE: Vehicle = {
  grip: [0.36, 1.03, 0.58],
  pose: { sx: 0, sy: 0, sz: 0, tilt: 17.2, thigh: -65.9, knee: 83 },
  parts: [
    block('Motor', FRAME, [0, 0.42, 0.06, 0.3, 0.34, 0.42]),
    block('Rahmen', FRAME, [0, 0.56, -0.04, 0.14, 0.1, 1.06]),
    block('Tank', 'acc', [0, 0.76, 0.22, 0.32, 0.24, 0.46]),
    block('Sitz', RUBBER, [0, 0.76, -0.22, 0.28, 0.1, 0.5]),
    block('Heck', 'acc', [0, 0.8, -0.58, 0.24, 0.14, 0.34]),
    block('Rücklicht', TAIL_LIGHT, [0, 0.8, -0.76, 0.16, 0.07, 0.04]),
    block('Auspuff', METAL, [0.2, 0.36, -0.42, 0.11, 0.11, 0.74], { s: 'cyl' }),
    block('Fußrasten', FRAME, [0, 0.34, -0.06, 0.62, 0.04, 0.07]),
    block('Schutzblech', 'acc', [0, 0.71, -0.72, 0.17, 0.03, 0.48]),
    ...wheel('hinten', 'rw', -0.7, 0.68, 0.13),
    ...wheel('vorn', 'fw', 0.72, 0.68, 0.13),
    steers('Gabel L', METAL, [-0.09, 0.65, 0.61, 0.05, 0.66, 0.06], { rx: -19.8 }),
    steers('Gabel R', METAL, [0.09, 0.65, 0.61, 0.05, 0.66, 0.06], { rx: -19.8 }),
    steers('Lenker', FRAME, [0, 1.03, 0.58, 0.76, 0.04, 0.04]),
    steers('Griff L', RUBBER, [-0.33, 1.03, 0.58, 0.1, 0.05, 0.05]),
    steers('Griff R', RUBBER, [0.33, 1.03, 0.58, 0.1, 0.05, 0.05]),
    steers(PART_NAMES.lamp, LAMP, [0, 0.95, 0.72, 0.16, 0.16, 0.12]),
  ],
};

/**
 * A function, so that each scooter gets a grip and pose of its own and a change to one cannot
 * reach the other.
 */
const SCOOTER_SEAT = (): Pick<Vehicle, 'grip' | 'pose'> => ({
  grip: [0.2, 1.08, 0.5],
  pose: { sx: 0, sy: 0.15, sz: -0.12, tilt: 6.9, thigh: -5.7, knee: 9.2 },
});

/**
 * The deck's top lies at 0.1 + 0.1 / 2 = 0.15, the same value as sy in the pose. The grip tape is
 * centred at 0.153 and 0.008 thick, so it sinks in by 0.001 and stands out by 0.007.
 */
export const DEFAULT_SCOOTER: Vehicle = {
  ...SCOOTER_SEAT(),
  parts: [
    block('Trittbrett', 'acc', [0, 0.1, 0, 0.26, 0.1, 0.95]),
    block('Griffband', '#23262d', [0, 0.153, -0.01, 0.21, 0.008, 0.8]),
    block('Schutzblech hinten', 'acc', [0, 0.26, -0.5, 0.1, 0.03, 0.26]),
    block('Rücklicht', TAIL_LIGHT, [0, 0.255, -0.64, 0.08, 0.04, 0.03]),
    ...wheel('hinten', 'rw', -0.5, 0.24, 0.07),
    ...wheel('vorn', 'fw', 0.5, 0.24, 0.07),
    steers('Schutzblech vorn', 'acc', [0, 0.29, 0.5, 0.1, 0.03, 0.26]),
    steers('Lenkstange', METAL, [0, 0.55, 0.42, 0.05, 1.0, 0.05]),
    steers('Lenker', METAL, [0, 1.1, 0.5, 0.46, 0.035, 0.035]),
    steers('Griff L', RUBBER, [-0.25, 1.1, 0.5, 0.1, 0.04, 0.04]),
    steers('Griff R', RUBBER, [0.25, 1.1, 0.5, 0.1, 0.04, 0.04]),
    steers('Display', 'acc', [0, 1.02, 0.48, 0.1, 0.07, 0.06]),
    steers(PART_NAMES.lamp, LAMP, [0, 0.91, 0.52, 0.11, 0.07, 0.05]),
  ],
};

const CHEESE = '#f6cf5c';
const CREAM = '#f7efe0';
const SALAMI = '#c8321f';

/**
 * The scooter's parts are copied one by one, so edits here leave the plain scooter alone. Its lamp
 * is left out because it would stick through the lid of the warming box; a new one sits on the
 * lid, further forward. The logo is centred at z 0.783, just beyond the box front at 0.62 + 0.16 =
 * 0.78. The pizza is a row of strips that narrow from 0.26 at the crust to 0.045 at the tip.
 */
export const DEFAULT_PIZZA_SCOOTER: Vehicle = {
  ...SCOOTER_SEAT(),
  parts: [
    ...DEFAULT_SCOOTER.parts.filter((part) => part.n !== PART_NAMES.lamp).map((part) => ({ ...part })),
    steers('Wärmebox', 'acc', [0, 0.78, 0.62, 0.36, 0.22, 0.32]),
    steers('Wärmebox Deckel', CREAM, [0, 0.9, 0.62, 0.38, 0.03, 0.34]),
    steers('Wärmebox Streifen', CREAM, [0, 0.72, 0.62, 0.365, 0.03, 0.325]),
    steers('Wärmebox Logo', CHEESE, [0, 0.81, 0.783, 0.12, 0.12, 0.01], { s: 'cyl', sg: 12 }),
    steers(PART_NAMES.lamp, LAMP, [0, 0.945, 0.74, 0.11, 0.05, 0.05]),
    block('Pizza Kruste', '#c2802c', [0, 0.29, -0.61, 0.26, 0.045, 0.05]),
    block('Pizza Käse 1', CHEESE, [0, 0.287, -0.555, 0.22, 0.03, 0.07]),
    block('Pizza Käse 2', CHEESE, [0, 0.287, -0.49, 0.16, 0.03, 0.07]),
    block('Pizza Käse 3', CHEESE, [0, 0.287, -0.425, 0.1, 0.03, 0.07]),
    block('Pizza Spitze', CHEESE, [0, 0.287, -0.37, 0.045, 0.03, 0.05]),
    block('Salami 1', SALAMI, [-0.045, 0.305, -0.54, 0.055, 0.012, 0.055], { ry: 20 }),
    block('Salami 2', SALAMI, [0.03, 0.305, -0.46, 0.055, 0.012, 0.055], { ry: -15 }),
  ],
};

/**
 * The side lights are centred at 0.79 and 0.1 wide, so they reach 0.01 into the cabin wall at
 * 0.75. Steady and blinking lights carry different groups.
 */
export const HELI_LIGHTS: Part[] = [
  block('Positionslicht L rot', '#ff2a2a', [-0.79, 1.0, 0.5, 0.1, 0.1, 0.1], { g: 'nl' }),
  block('Positionslicht R grün', '#22e05a', [0.79, 1.0, 0.5, 0.1, 0.1, 0.1], { g: 'nl' }),
  block('Hecklicht weiß', '#f4f8ff', [0, 2.3, -4.45, 0.1, 0.1, 0.1], { g: 'nl' }),
  block('Blinklicht oben rot', '#ff2a2a', [0, 2.22, -0.7, 0.16, 0.16, 0.16], { g: 'bl' }),
  block('Blinklicht unten weiß', '#ffffff', [0, 0.55, -0.6, 0.14, 0.14, 0.14], { g: 'bl' }),
];

const GLASS = '#9cc6dc';
/**
 * The two seats differ only in `sx`, the sideways place. Every call makes new objects.
 */
const heliSeat = (side: number): { grip: Point; pose: RidePose } => ({
  grip: [0.2, 1.0, 1.05],
  pose: { sx: side, sy: 0.2, sz: 0.55, tilt: 3, thigh: -83, knee: 86 },
});
const pilot = heliSeat(0.3);
const passenger = heliSeat(-0.3);

/**
 * The pilot fills the ordinary grip and pose, so code that knows only Vehicle still seats one
 * person correctly. The side windows are a single block, 1.54 wide against the cabin's 1.5, which
 * shows 0.02 on either side. The rotor lies at 2.5, exactly the top of its mast.
 */
export const DEFAULT_HELI: Vehicle & { grip2: Point; pose2: RidePose } = {
  ...pilot,
  grip2: passenger.grip,
  pose2: passenger.pose,
  parts: [
    block('Kufe L', STRUT, [-0.8, 0.05, 0.1, 0.1, 0.1, 3.2]),
    block('Kufe R', STRUT, [0.8, 0.05, 0.1, 0.1, 0.1, 3.2]),
    block('Strebe L vorn', STRUT, [-0.75, 0.35, 1.0, 0.08, 0.56, 0.08]),
    block('Strebe L hinten', STRUT, [-0.75, 0.35, -0.7, 0.08, 0.56, 0.08]),
    block('Strebe R vorn', STRUT, [0.75, 0.35, 1.0, 0.08, 0.56, 0.08]),
    block('Strebe R hinten', STRUT, [0.75, 0.35, -0.7, 0.08, 0.56, 0.08]),
    block('Kabine', 'acc', [0, 1.2, 0.2, 1.5, 1.2, 2.6]),
    block('Frontscheibe', GLASS, [0, 1.24, 1.8, 1.3, 0.88, 0.76]),
    block('Seitenscheiben', GLASS, [0, 1.42, 0.62, 1.54, 0.56, 1.1]),
    // Reaches forward over the helmets of the crew.
    block('Triebwerk', STRUT, [0, 1.95, -0.15, 1.06, 0.36, 2.0]),
    block('Heckausleger', 'acc', [0, 1.55, -2.7, 0.36, 0.4, 3.3]),
    block('Seitenleitwerk', 'acc', [0, 1.9, -4.25, 0.1, 0.9, 0.55]),
    block('Rotormast', STRUT, [0, 2.3, -0.2, 0.14, 0.4, 0.14]),
    block('Rotorblatt 1', BLADE, [0, 2.5, -0.2, 6.2, 0.04, 0.26], { g: 'mr' }),
    block('Rotorblatt 2', BLADE, [0, 2.5, -0.2, 0.26, 0.04, 6.2], { g: 'mr' }),
    block('Heckrotor', BLADE, [0.16, 2.0, -4.2, 0.03, 1.0, 0.1], { g: 'tr' }),
    block(PART_NAMES.lamp, LAMP, [0, 0.75, 2.2, 0.2, 0.14, 0.1]),
    ...HELI_LIGHTS.map((part) => ({ ...part })),
  ],
};

/**
 * A Map answers only to the codes entered here; a plain object would also find inherited names
 * such as 'constructor'.
 */
const VEHICLES = new Map<string, typeof DEFAULT_HELI | Vehicle>([
  ['heli', DEFAULT_HELI],
  ['scooter', DEFAULT_SCOOTER],
  ['pizza_scooter', DEFAULT_PIZZA_SCOOTER],
]);

/** The built-in model of a vehicle code; every other code is a motorbike. */
export function vehDef(code: string): Vehicle & Partial<typeof DEFAULT_HELI> {
  // Hands out the shared object itself, not a copy. Only 'heli' brings a second grip and pose, so
  // callers must expect them to be absent.
  return VEHICLES.get(code) ?? DEFAULT_BIKE;
}
