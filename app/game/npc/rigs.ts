import type { Part, Point } from '../models/types';

/**
 * What every species is built of and how it moves. In metres: the origin is the ground point under the creature,
 * +Y up, front +Z, "R" at +X.
 */

export type BoneName = 'body' | 'head' | 'jaw' | 'tail' | 'legFL' | 'legFR' | 'legBL' | 'legBR';

export interface Bone {
  name: BoneName;
  /** Absent: it stands on the ground, as body and legs do. */
  parent?: BoneName;
  /** The joint in the parent's frame; parts lie around it. */
  at: Point;
  parts: readonly Part[];
}

/** Where the joints of the legs are: to both sides, up, and ahead. */
interface LegJoints {
  x: number;
  y: number;
  front: number;
  back: number;
}

export interface Coat {
  fur: string;
  dark: string;
  light: string;
}

export interface Species {
  /** Parents first. Parts are coloured `fur`, `dark` and `light` by the coat. */
  bones: readonly Bone[];
  legs: LegJoints;
  coats: readonly Coat[];
  /** Heights of the life bar and of the resting body. */
  barY: number;
  bodyY: number;
  /** Factors on the body's bobbing, the length of a stride and the swing of the legs. */
  size: number;
  stride: number;
  amp: number;
  /** How far it moves sideways and up to lie on its flank when dead. */
  dead: readonly [aside: number, up: number];
  /** Attacks with a paw, reared up, instead of leaping and biting. */
  swipe: boolean;
  /** Sounds by event name; an event without one is silent. */
  soundIds: ReadonlyMap<string, string>;
}

type Row = [name: string, color: string, at: Point, size: Point];

function boxes(...rows: Row[]): Part[] {
  return rows.map(([n, c, [x, y, z], [sx, sy, sz]]) => ({ n, c, x, y, z, sx, sy, sz }));
}

function legBones({ x, y, front, back }: LegJoints, parts: Part[]): Bone[] {
  return [
    { name: 'legFL', at: [-x, y, front], parts },
    { name: 'legFR', at: [x, y, front], parts },
    { name: 'legBL', at: [-x, y, back], parts },
    { name: 'legBR', at: [x, y, back], parts },
  ];
}

const COATS: readonly Coat[] = [
  { fur: '#6d7075', dark: '#44464a', light: '#9a9b97' },
  { fur: '#4b4d52', dark: '#2c2d30', light: '#74767a' },
  { fur: '#7d6a52', dark: '#4d4032', light: '#b09a78' },
  { fur: '#a9a79f', dark: '#6e6c66', light: '#d8d6cd' },
];
const BEAR_COATS: readonly Coat[] = [
  { fur: '#5a3d2b', dark: '#36261b', light: '#8a6a4c' },
  { fur: '#2b2a2a', dark: '#171616', light: '#4a4846' },
  { fur: '#8a6a45', dark: '#5a4630', light: '#b59468' },
  { fur: '#6e5a47', dark: '#46382c', light: '#a89580' },
];

const BELLY = '#c9c7bd';
const NOSE = '#141414';
const EYE = '#e3b93c';
const PAW = '#26272a';
const EYE_B = '#15110d';
const PAW_B = '#1e1d1c';
const CLAW = '#d8d3c0';
const TEETH = '#e9e4d2';

const WOLF_LEGS = { x: 0.12, y: 0.5, front: 0.24, back: -0.27 };
const BEAR_LEGS = { x: 0.23, y: 0.8, front: 0.42, back: -0.45 };

const WOLF: Species = {
  bones: [
    {
      name: 'body',
      at: [0, 0.62, 0],
      parts: boxes(
        ['Rumpf', 'fur', [0, 0, -0.04], [0.34, 0.32, 0.5]],
        ['Brust', 'fur', [0, 0.02, 0.22], [0.37, 0.38, 0.3]],
        ['Keulen', 'fur', [0, -0.01, -0.3], [0.33, 0.32, 0.28]],
        ['Mähne', 'dark', [0, 0.185, 0.24], [0.27, 0.1, 0.32]],
        ['Rückenstreifen', 'dark', [0, 0.15, -0.16], [0.14, 0.05, 0.52]],
        ['Bauch', BELLY, [0, -0.155, 0], [0.24, 0.05, 0.46]],
      ),
    },
    {
      name: 'head',
      parent: 'body',
      at: [0, 0.1, 0.4],
      parts: boxes(
        ['Schädel', 'fur', [0, 0, 0.08], [0.22, 0.2, 0.24]],
        ['Schnauze', 'light', [0, -0.04, 0.27], [0.11, 0.1, 0.2]],
        ['Nase', NOSE, [0, -0.005, 0.37], [0.055, 0.045, 0.03]],
        ['Ohr L', 'dark', [-0.072, 0.145, 0.03], [0.065, 0.11, 0.04]],
        ['Ohr R', 'dark', [0.072, 0.145, 0.03], [0.065, 0.11, 0.04]],
        ['Auge L', EYE, [-0.07, 0.035, 0.2], [0.036, 0.026, 0.014]],
        ['Auge R', EYE, [0.07, 0.035, 0.2], [0.036, 0.026, 0.014]],
        ['Wange L', 'light', [-0.1, -0.06, 0.09], [0.05, 0.1, 0.16]],
        ['Wange R', 'light', [0.1, -0.06, 0.09], [0.05, 0.1, 0.16]],
      ),
    },
    {
      name: 'jaw',
      parent: 'head',
      at: [0, -0.07, 0.12],
      parts: boxes(['Unterkiefer', 'dark', [0, -0.015, 0.1], [0.085, 0.04, 0.17]]),
    },
    {
      name: 'tail',
      parent: 'body',
      at: [0, 0.09, -0.42],
      parts: boxes(
        ['Rute', 'fur', [0, 0, -0.2], [0.1, 0.1, 0.4]],
        ['Rutenspitze', 'dark', [0, 0, -0.43], [0.075, 0.075, 0.1]],
      ),
    },
    ...legBones(
      WOLF_LEGS,
      boxes(
        ['Oberschenkel', 'fur', [0, -0.12, 0], [0.09, 0.26, 0.13]],
        ['Unterbein', 'dark', [0, -0.33, 0.01], [0.07, 0.2, 0.08]],
        ['Pfote', PAW, [0, -0.455, 0.03], [0.085, 0.05, 0.12]],
      ),
    ),
  ],
  legs: WOLF_LEGS,
  coats: COATS,
  barY: 1.25,
  bodyY: 0.62,
  size: 1,
  stride: 1,
  amp: 1,
  dead: [0.62, 0.17],
  swipe: false,
  soundIds: new Map([
    ['growl', 'wolf_growl'],
    ['howl', 'wolf_howl'],
    ['bite', 'wolf_bite'],
    ['hurt', 'wolf_hurt'],
    ['die', 'wolf_die'],
  ]),
};

const BEAR: Species = {
  bones: [
    {
      name: 'body',
      at: [0, 0.98, 0],
      parts: boxes(
        ['Rumpf', 'fur', [0, 0, -0.05], [0.62, 0.58, 0.9]],
        ['Brust', 'fur', [0, 0.02, 0.38], [0.66, 0.62, 0.42]],
        ['Keulen', 'fur', [0, 0, -0.5], [0.6, 0.56, 0.4]],
        ['Schulterbuckel', 'dark', [0, 0.36, 0.3], [0.5, 0.26, 0.42]],
        ['Rückenstreifen', 'dark', [0, 0.29, -0.28], [0.38, 0.12, 0.8]],
        ['Bauch', 'light', [0, -0.285, -0.05], [0.44, 0.06, 0.8]],
      ),
    },
    {
      name: 'head',
      parent: 'body',
      at: [0, 0.14, 0.72],
      parts: boxes(
        ['Schädel', 'fur', [0, 0, 0.1], [0.36, 0.32, 0.36]],
        ['Schnauze', 'light', [0, -0.06, 0.37], [0.19, 0.16, 0.22]],
        ['Nase', NOSE, [0, -0.005, 0.48], [0.09, 0.06, 0.04]],
        ['Ohr L', 'dark', [-0.14, 0.185, 0.04], [0.11, 0.1, 0.06]],
        ['Ohr R', 'dark', [0.14, 0.185, 0.04], [0.11, 0.1, 0.06]],
        ['Auge L', EYE_B, [-0.11, 0.045, 0.28], [0.04, 0.04, 0.016]],
        ['Auge R', EYE_B, [0.11, 0.045, 0.28], [0.04, 0.04, 0.016]],
        ['Wange L', 'dark', [-0.17, -0.07, 0.08], [0.07, 0.16, 0.24]],
        ['Wange R', 'dark', [0.17, -0.07, 0.08], [0.07, 0.16, 0.24]],
      ),
    },
    {
      name: 'jaw',
      parent: 'head',
      at: [0, -0.13, 0.16],
      parts: boxes(
        ['Unterkiefer', 'dark', [0, -0.02, 0.12], [0.14, 0.06, 0.24]],
        ['Zähne', TEETH, [0, 0.015, 0.215], [0.1, 0.03, 0.03]],
      ),
    },
    {
      name: 'tail',
      parent: 'body',
      at: [0, 0.18, -0.68],
      parts: boxes(['Stummelschwanz', 'dark', [0, 0, -0.05], [0.13, 0.12, 0.14]]),
    },
    ...legBones(
      BEAR_LEGS,
      boxes(
        ['Oberschenkel', 'fur', [0, -0.2, 0], [0.21, 0.42, 0.25]],
        ['Unterbein', 'dark', [0, -0.55, 0.01], [0.17, 0.36, 0.2]],
        ['Pfote', PAW_B, [0, -0.77, 0.05], [0.2, 0.08, 0.3]],
        ['Krallen', CLAW, [0, -0.78, 0.2], [0.15, 0.04, 0.05]],
      ),
    ),
  ],
  legs: BEAR_LEGS,
  coats: BEAR_COATS,
  barY: 1.95,
  bodyY: 0.98,
  size: 1.7,
  stride: 1.5,
  amp: 0.7,
  dead: [0.98, 0.31],
  swipe: true,
  soundIds: new Map([
    ['growl', 'bear_growl'],
    ['bite', 'bear_swipe'],
    ['hurt', 'bear_hurt'],
    ['die', 'bear_die'],
  ]),
};

/** By the key that the server names a species with. */
export const RIGS: ReadonlyMap<string, Species> = new Map([
  ['wolf', WOLF],
  ['bear', BEAR],
]);
