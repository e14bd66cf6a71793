import { MathUtils } from 'three';
import { r4 } from '../models/partMath';
import type { Part, Point } from '../models/types';

/**
 * The built-in firearms, as the model editor starts from them; nobody carries one. In metres: +Z is where it
 * shoots, +Y up, the origin lies in the right hand. "acc" is the weapon's own colour.
 */

const DARK = '#23262d';
const MID = '#555c6e';
const LIGHT = '#8b93a6';
const WOOD = '#7a4b2a';
const ACC = 'acc';

/** Width, height and length, then the middle; `tilt` about X in rad. */
function box(c: string, sx: number, sy: number, sz: number, [x, y, z]: Point, tilt = 0): Part {
  return { s: 'box', c, x, y, z, sx, sy, sz, rx: r4(MathUtils.radToDeg(tilt)), ry: 0, rz: 0 };
}

/** Lies along Z. */
function cylinder(c: string, radius: number, length: number, [x, y, z]: Point): Part {
  const across = r4(2 * radius);
  return { s: 'cyl', c, x, y, z, sx: across, sy: across, sz: length, rx: 0, ry: 0, rz: 0 };
}

const RIFLE: readonly Part[] = [
  box(DARK, 0.11, 0.1, 0.46, [0, 0.03, 0.11]), // receiver
  box(DARK, 0.105, 0.085, 0.34, [0, -0.058, 0.05]),
  box(DARK, 0.1, 0.07, 0.16, [0, -0.105, 0.15]), // magazine well
  box(MID, 0.12, 0.045, 0.09, [0, 0.035, 0.075]), // ejection port
  box(DARK, 0.05, 0.025, 0.06, [0, 0.07, -0.15]), // charging handle
  box(DARK, 0.045, 0.03, 0.3, [0, 0.17, 0.1]), // carrying handle and its feet
  box(DARK, 0.04, 0.08, 0.05, [0, 0.12, -0.025]),
  box(DARK, 0.04, 0.08, 0.05, [0, 0.12, 0.225]),
  box(DARK, 0.05, 0.035, 0.04, [0, 0.15, -0.055]), // rear sight
  box(DARK, 0.012, 0.012, 0.09, [0, -0.112, 0.03]), // trigger guard and trigger
  box(MID, 0.012, 0.04, 0.014, [0, -0.088, 0.045]),
  box(DARK, 0.07, 0.15, 0.085, [0, -0.165, -0.01], 0.3), // grip
  box(DARK, 0.075, 0.12, 0.1, [0, -0.205, 0.15], -0.03), // bent magazine
  box(DARK, 0.075, 0.12, 0.1, [0, -0.315, 0.165], -0.2),
  box(MID, 0.07, 0.11, 0.14, [0, -0.01, -0.19]), // stock
  box(MID, 0.075, 0.15, 0.14, [0, -0.03, -0.33]),
  box(MID, 0.08, 0.19, 0.11, [0, -0.05, -0.455]),
  box(DARK, 0.084, 0.2, 0.02, [0, -0.055, -0.52]),
  box(MID, 0.085, 0.08, 0.42, [0, 0.01, 0.55]), // handguard with rail and rings
  box(DARK, 0.04, 0.035, 0.42, [0, 0.0625, 0.55]),
  box(DARK, 0.1, 0.1, 0.025, [0, 0.01, 0.355]),
  box(ACC, 0.09, 0.09, 0.02, [0, 0.01, 0.745]),
  cylinder(DARK, 0.021, 0.22, [0, 0.01, 0.87]), // barrel
  box(DARK, 0.045, 0.055, 0.05, [0, 0.012, 0.8]), // gas block
  box(DARK, 0.03, 0.075, 0.035, [0, 0.08, 0.8]), // front sight
  box(DARK, 0.012, 0.035, 0.012, [0, 0.135, 0.8]),
  cylinder(DARK, 0.027, 0.1, [0, 0.01, 0.98]), // flash hider
  cylinder(DARK, 0.032, 0.012, [0, 0.01, 0.945]),
  cylinder(DARK, 0.032, 0.012, [0, 0.01, 1.024]),
];

const PISTOL: readonly Part[] = [
  box(LIGHT, 0.075, 0.085, 0.44, [0, 0.05, 0.24]), // slide
  box(LIGHT, 0.058, 0.02, 0.43, [0, 0.1, 0.24]),
  ...[0.04, 0.06, 0.08, 0.1].map((z) => box(DARK, 0.082, 0.07, 0.008, [0, 0.05, z])), // serrations
  box(DARK, 0.008, 0.035, 0.12, [0.0375, 0.062, 0.21]), // ejection port
  box(ACC, 0.08, 0.09, 0.012, [0, 0.05, 0.37]),
  box(DARK, 0.015, 0.018, 0.026, [-0.017, 0.119, 0.05]), // sights
  box(DARK, 0.015, 0.018, 0.026, [0.017, 0.119, 0.05]),
  box(DARK, 0.012, 0.02, 0.022, [0, 0.12, 0.44]),
  cylinder(DARK, 0.022, 0.05, [0, 0.04, 0.465]), // barrel
  box(MID, 0.068, 0.055, 0.4, [0, -0.02, 0.24]), // frame with rail
  box(MID, 0.07, 0.014, 0.15, [0, -0.054, 0.365]),
  ...[0.32, 0.355, 0.39].map((z) => box(DARK, 0.078, 0.008, 0.012, [0, -0.063, z])),
  box(MID, 0.062, 0.04, 0.07, [0, -0.03, 0.025]),
  box(DARK, 0.016, 0.034, 0.03, [0, 0.028, 0.008]), // hammer and levers
  box(DARK, 0.012, 0.018, 0.045, [-0.037, -0.012, 0.105]),
  box(DARK, 0.012, 0.012, 0.055, [-0.037, -0.006, 0.17]),
  box(MID, 0.016, 0.012, 0.1, [0, -0.095, 0.155]), // trigger guard and trigger
  box(MID, 0.016, 0.05, 0.012, [0, -0.07, 0.205]),
  box(DARK, 0.012, 0.04, 0.014, [0, -0.07, 0.15]),
  box(MID, 0.07, 0.2, 0.11, [0, -0.145, 0.075], 0.26), // grip with panels and magazine
  box(DARK, 0.01, 0.15, 0.09, [0.04, -0.15, 0.072], 0.26),
  box(DARK, 0.01, 0.15, 0.09, [-0.04, -0.15, 0.072], 0.26),
  box(DARK, 0.082, 0.02, 0.118, [0, -0.249, 0.049], 0.26),
];

const SMG: readonly Part[] = [
  box(DARK, 0.12, 0.14, 0.45, [0, 0, 0.2]), // receiver
  cylinder(MID, 0.05, 0.32, [0, 0.01, 0.58]), // suppressor
  box(DARK, 0.07, 0.34, 0.09, [0, -0.22, 0.25]), // magazine
  box(DARK, 0.07, 0.15, 0.09, [0, -0.12, 0.02], -0.25), // grip
  box(MID, 0.05, 0.05, 0.28, [0, 0.02, -0.2]), // folding stock
  box(ACC, 0.125, 0.03, 0.2, [0, 0.075, 0.2]),
];

const SHOTGUN: readonly Part[] = [
  cylinder(DARK, 0.05, 0.9, [0, 0.03, 0.5]), // barrel
  cylinder(MID, 0.04, 0.7, [0, -0.07, 0.4]), // magazine
  box(WOOD, 0.11, 0.1, 0.24, [0, -0.07, 0.5]), // pump
  box(MID, 0.11, 0.15, 0.3, [0, 0, 0.05]), // receiver
  box(WOOD, 0.1, 0.2, 0.35, [0, -0.05, -0.28], 0.1), // stock
  box(WOOD, 0.07, 0.13, 0.09, [0, -0.12, -0.05], -0.3), // grip
  box(ACC, 0.035, 0.04, 0.04, [0, 0.085, 0.93]), // front sight
];

const SNIPER: readonly Part[] = [
  cylinder(DARK, 0.03, 0.85, [0, 0.03, 0.65]), // barrel and muzzle brake
  cylinder(MID, 0.045, 0.1, [0, 0.03, 1.1]),
  box(MID, 0.1, 0.14, 0.6, [0, 0, 0.1]), // receiver
  box(DARK, 0.1, 0.22, 0.3, [0, -0.04, -0.35], 0.08), // stock
  cylinder(DARK, 0.05, 0.4, [0, 0.17, 0.15]), // scope, lens and mounts
  cylinder(ACC, 0.04, 0.02, [0, 0.17, 0.36]),
  box(DARK, 0.04, 0.07, 0.04, [0, 0.11, 0.03]),
  box(DARK, 0.04, 0.07, 0.04, [0, 0.11, 0.27]),
  box(DARK, 0.07, 0.12, 0.1, [0, -0.12, 0.15]), // magazine
];

const ANY_PARTS: readonly Part[] = [
  box(DARK, 0.15, 0.15, 0.8, [0, 0, 0.4]),
  box(ACC, 0.16, 0.04, 0.4, [0, 0.09, 0.4]),
];

interface Weapon {
  parts: readonly Part[];
  /** The end of the barrel. */
  muzzle: Point;
}

const ANY: Weapon = { parts: ANY_PARTS, muzzle: [0, 0, 0.8] };
const WEAPONS: ReadonlyMap<string, Weapon> = new Map([
  ['rifle', { parts: RIFLE, muzzle: [0, 0.01, 1.03] }],
  ['pistol', { parts: PISTOL, muzzle: [0, 0.04, 0.49] }],
  ['smg', { parts: SMG, muzzle: [0, 0.01, 0.74] }],
  ['shotgun', { parts: SHOTGUN, muzzle: [0, 0.03, 0.95] }],
  ['sniper', { parts: SNIPER, muzzle: [0, 0.03, 1.15] }],
]);

/** The built-in model of a weapon code; a plain one for a code without its own, and without a code. */
export function weaponModel(code = ''): Readonly<Weapon> {
  return WEAPONS.get(code) ?? ANY;
}
