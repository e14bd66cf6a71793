/*
 * Supplies the built-in model of each painting tool, with the hand point, the paint's exit and the
 * poses for carrying and aiming. toolDefaults joins the parts from toolParts with a copy of the
 * matching TOOL_POSE entry. Dripper entries and parts both derive from DRIPPERS, so their formulas
 * must stay in step. For pictures, toolPartsUpright turns a finished list so that +Z points up.
 */
import { DRIPPERS, type Dripper } from './paintTools';
import { anglesOf, r4, type Turn, turnOf } from './partMath';
import { PART_NAMES } from './partNames';
import { DARK, MILK, MILK_D, P, PT, type SolidPart, STEEL, sprayCapParts, VALVE } from './shorthand';
import type { Grip, HoldPose, Part, Point, ToolModel } from './types';

/** Tools as held: the paint leaves toward +Z. */

export const TOOL_NAMES: Readonly<Record<string, string>> = {
  can: 'Spraydose',
  marker: 'Marker',
  dripper_8: 'Dripper 8 mm',
  dripper_15: 'Dripper 15 mm',
  dripper_25: 'Dripper 25 mm',
  roller: 'Farbroller',
};

/**
 * Has every field that ToolModel leaves optional, so the defaults are complete without a fallback.
 */
export interface ToolPose {
  grip: Grip;
  muzzle: Point;
  carry: HoldPose;
  aim: HoldPose;
}

const pose = (x: number, y: number, z: number, pitch = 0, yaw = 0, roll = 0): HoldPose => ({
  x,
  y,
  z,
  pitch,
  yaw,
  roll,
});
/**
 * One object shared by all entries below; changing it in place would move the aim of every tool.
 */
const AIM = pose(0.2, 1.3, 0.5);
const oneHanded = (y: number, z: number): Grip => ({ r: [0, y, z], l: null });

/**
 * Each muzzle must follow its model. The roller's 0.165 is the drum's centre 0.13 plus its radius
 * 0.035. A dripper's is the front of its felt dome: at 8 mm the dome is 0.0024 thick and its front
 * half adds 0.0012. toFixed(6) drops floating-point residue.
 */
export const TOOL_POSE: Readonly<Record<string, ToolPose>> = {
  can: {
    grip: oneHanded(-0.005, 0),
    muzzle: [0, 0.0955, 0.034],
    carry: pose(0.32, 0.92, 0.24, 0, -0.1),
    aim: AIM,
  },
  marker: {
    grip: oneHanded(0, -0.02),
    muzzle: [0, 0, 0.115],
    carry: pose(0.3, 1.0, 0.28, 1.1, -0.1),
    aim: AIM,
  },
  roller: {
    grip: oneHanded(0, -0.07),
    muzzle: [0, 0, 0.165],
    carry: pose(0.3, 1.0, 0.3, 0.9),
    aim: AIM,
  },
  ...Object.fromEntries(
    DRIPPERS.map(({ tool, mm, L }) => [
      tool,
      {
        grip: oneHanded(0, -0.02),
        muzzle: [0, 0, Number((-0.02 + L / 2 + 0.036 + (0.15 * mm) / 1000).toFixed(6))],
        carry: pose(0.3, 1.0, 0.28, 1.1, -0.1),
        aim: AIM,
      },
    ]),
  ),
};

/** The built-in model of a tool code; a code without one gets the spray can. */
export function toolParts(code: string): SolidPart[] {
  const dripper = DRIPPERS.find((size) => size.tool === code);
  if (dripper) return dripperParts(dripper);
  if (code === 'marker') return markerParts();
  return code === 'roller' ? rollerToolParts() : sprayCanParts();
}

/** A fresh tool model that the caller may change; self-made tools start as a spray can. */
export function toolDefaults(code: string): ToolModel & ToolPose {
  // Only own keys count, so a code such as "constructor" gives the can instead of an inherited
  // object.
  const known = Object.hasOwn(TOOL_POSE, code) ? code : 'can';
  // The parts are built anew on each call, but the pose is a shared constant and must be cloned
  // before a caller may change it.
  return { parts: toolParts(known), ...structuredClone(TOOL_POSE[known]) };
}

function dripperParts({ mm, d, L }: Readonly<Dripper>): SolidPart[] {
  const centre = -0.02;
  const front = centre + L / 2;
  const tip = mm / 1000;
  const collar = tip + 0.004;
  // Centres the 0.002 thick plates 0.0002 inside the surface, so they stand out by 0.0008.
  const side = d / 2 - 0.0002;
  const rod = (n: string, c: string, z: number, diameter: number, length: number, tp?: number) =>
    PT(
      n,
      'cyl',
      c,
      0,
      0,
      z,
      diameter,
      diameter,
      length,
      0,
      0,
      0,
      tp === undefined ? { sg: 20 } : { sg: 20, tp },
    );
  // Measured from front, the shoulder ends at 0.012, the neck at 0.018 and the collar at 0.034.
  // The felt runs to 0.036, so 2 mm of it show, and the dome sits half sunk in its end.
  return [
    rod(PART_NAMES.body, MILK, centre, d, L),
    rod(PART_NAMES.base, MILK_D, centre - L / 2 + 0.003, 1.02 * d, 0.006),
    P('Fenster R', 'box', 'acc', side, 0, centre - 0.004, 0.002, 0.4 * d, 0.6 * L),
    P('Fenster L', 'box', 'acc', -side, 0, centre - 0.004, 0.002, 0.4 * d, 0.6 * L),
    P('Schrift oben', 'box', DARK, 0, side, centre - 0.004, 0.3 * d, 0.002, 0.66 * L),
    P('Schrift unten', 'box', DARK, 0, -side, centre - 0.004, 0.3 * d, 0.002, 0.66 * L),
    rod(PART_NAMES.shoulder, MILK, front + 0.006, d, 0.012, collar / d),
    rod('Hals', MILK, front + 0.015, collar, 0.006),
    rod('Kragen', VALVE, front + 0.026, collar, 0.016),
    rod('Filz', 'acc', front + 0.027, tip, 0.018),
    P('Filzkuppe', 'sph', 'acc', 0, 0, front + 0.036, tip, tip, 0.3 * tip),
  ];
}

function markerParts(): SolidPart[] {
  return [
    P(PART_NAMES.body, 'cyl', 'acc', 0, 0, -0.01, 0.03, 0.03, 0.14),
    P('Ende', 'cyl', DARK, 0, 0, -0.09, 0.032, 0.032, 0.03),
    PT('Spitzenhalter', 'cyl', '#3a3d38', 0, 0, 0.075, 0.026, 0.026, 0.03, 0, 0, 0, { tp: 0.6 }),
    P('Spitze', 'cyl', '#16171a', 0, 0, 0.1, 0.014, 0.014, 0.025),
    P('Clip', 'box', STEEL, 0, 0.018, -0.02, 0.006, 0.006, 0.07),
  ];
}

/**
 * The 90 degree turn about Y lays drum and core along X. The core's half length of 0.095 reaches
 * the arms at 0.092, while the drum ends at 0.08 and stays clear of them.
 */
function rollerToolParts(): SolidPart[] {
  return [
    PT('Walze', 'cyl', 'acc', 0, 0, 0.13, 0.07, 0.07, 0.16, 0, 90),
    PT('Kern', 'cyl', DARK, 0, 0, 0.13, 0.02, 0.02, 0.19, 0, 90),
    P('Arm L', 'box', STEEL, -0.092, 0, 0.095, 0.008, 0.008, 0.07),
    P('Arm R', 'box', STEEL, 0.092, 0, 0.095, 0.008, 0.008, 0.07),
    P('Querbügel', 'box', STEEL, 0, 0, 0.06, 0.192, 0.008, 0.008),
    P('Stiel', 'box', STEEL, 0, 0, 0, 0.008, 0.008, 0.12),
    P('Griff', 'cyl', DARK, 0, 0, -0.07, 0.03, 0.03, 0.13),
  ];
}

/** Stands upright and sprays toward +Z from its cap. */
function sprayCanParts(): SolidPart[] {
  // The shoulder turns by -90, not 90, so that its +Z end, the one that tp narrows, is on top. It
  // ends at 0.075 + 0.008 = 0.083, the height passed to the cap.
  return [
    PT('Dose', 'cyl', 'acc', 0, -0.005, 0, 0.066, 0.066, 0.15, 90),
    PT('Etikett', 'cyl', '#e9e9e9', 0, -0.01, 0, 0.0675, 0.0675, 0.05, 90),
    PT('Boden', 'cyl', STEEL, 0, -0.083, 0, 0.062, 0.062, 0.012, 90),
    PT('Schulter', 'cyl', STEEL, 0, 0.075, 0, 0.058, 0.058, 0.016, -90, 0, 0, { tp: 0.55 }),
    ...sprayCapParts(0.083),
  ];
}

/** A tool model turned as one body so that its working direction points up: for its picture. */
export function toolPartsUpright(parts: readonly Part[] | null | undefined): Part[] {
  return (parts ?? []).map((part) => {
    const [x, y, z] = [part.x || 0, part.y || 0, part.z || 0];
    const [rx, ry, rz] = uprightAngles(part.rx || 0, part.ry || 0, part.rz || 0);
    // Adding 0 turns the -0 that y = 0 would give into a plain 0.
    return { ...part, x, y: z, z: -y + 0, rx, ry, rz };
  });
}

/**
 * Puts a turn of -90 degrees about X in front of the part's own. Without a Y turn the two X turns
 * simply add up: the can's body with rx 90 comes out at 0.
 */
function uprightAngles(rx: number, ry: number, rz: number): Point {
  // Kept exact where possible: the decomposition would split the turn another way.
  if (ry === 0) return [r4(halfTurns(rx - 90)), 0, r4(halfTurns(rz))];
  const [a, b, c, d, e, f, g, h, i] = turnOf(rx, ry, rz);
  // −90° about X from the left: (x, y, z) becomes (x, z, −y).
  const stood: Turn = [a, b, c, g, h, i, -d, -e, -f];
  return anglesOf(stood).map(r4) as Point;
}

/** An angle between −180 and 180 degrees. */
function halfTurns(angle: number): number {
  // Exactly half a turn comes out as -180, for 180 as well; 270 gives -90.
  return angle - 360 * Math.round(angle / 360);
}
