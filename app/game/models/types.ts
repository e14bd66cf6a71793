/**
 * The part list: every low-poly model of the game is one flat list of simple solids.
 * Lengths in metres, part turns in degrees in the order YXZ, +Y up, +Z the front, "R" at +X.
 */

import type { BodyDefinition } from '../sim/types';

export type Shape = 'box' | 'cyl' | 'sph' | 'dome' | 'wedge' | 'tube' | 'torus';

/** Role on the figure: hidden while worn gear covers it. */
export type PartRole = 'helmet' | 'vest';

/** Rear and front wheel, fork, main and tail rotor, position and blink light. */
export type PartGroup = 'rw' | 'fw' | 'fk' | 'mr' | 'tr' | 'nl' | 'bl';

export type CamoPattern = 'blob' | 'digital' | 'splinter' | 'tiger' | 'dots' | 'checker' | 'stripes';

/** Replaced as a whole, never changed in place: the texture cache knows a record by identity. */
export interface Camo {
  p?: CamoPattern;
  /** "#rrggbb", the first is the ground; fewer than two: no camouflage. */
  c?: readonly string[];
  /** Spot or cell size (m). */
  z?: number;
  /** Density factor. */
  d?: number;
  /** Seed of the pattern's random numbers. */
  s?: number;
}

export interface Part {
  /** Name; some names carry meaning for the logo, the held tool and vehicle lamps. */
  n?: string;
  s?: Shape;
  /** "#rrggbb" or a palette name. */
  c?: string;
  x?: number;
  y?: number;
  z?: number;
  sx?: number;
  sy?: number;
  sz?: number;
  rx?: number;
  ry?: number;
  rz?: number;
  /** Box: rounding, 0 sharp to 1 as round as the smallest half side allows. */
  bv?: number;
  /** Box: rounding steps per edge, 1 to 3. */
  bq?: number;
  /** Cylinder: radius at +Z as a fraction of the radius at −Z. */
  tp?: number;
  /** Corners around: cylinder 3 to 16, tube and torus 3 to 24. */
  sg?: number;
  /** Tube wall or torus ring thickness, as a fraction of the outer radius. */
  th?: number;
  /** Arc of tube and torus in degrees, centred on +Y. */
  an?: number;
  /** Metal level 0 to 1, for six-digit colours only. */
  mt?: number;
  /** Glow of an ordinary part; taper (m per m) of a curved logo. */
  lt?: number;
  cm?: Camo;
  /** Maker logo: a maker's name, or "*" for the maker of the item shown. */
  lg?: string;
  /** Curvature radius of a logo (m). */
  lr?: number;
  k?: PartRole;
  g?: PartGroup;
}

export type Point = [x: number, y: number, z: number];

/** Where a held thing hangs on the upper body: metres and radians. */
export interface HoldPose {
  x: number;
  y: number;
  z: number;
  pitch: number;
  yaw: number;
  roll: number;
}

/** How a rider sits: hip offset sideways, up and forward (m), lean, thigh and knee (degrees). */
export interface RidePose {
  sx: number;
  sy: number;
  sz: number;
  tilt: number;
  thigh: number;
  knee: number;
}

/** Hand points; no left one: the tool is held with one hand. */
export interface Grip {
  r: Point;
  l: Point | null;
}

/** How a model is turned in its picture: degrees, applied yaw, pitch, roll. */
export interface IconView {
  yaw: number;
  pitch: number;
  roll: number;
  zoom: number;
  /** Shift to the right and up, as fractions of half the picture. */
  x: number;
  y: number;
}

export interface PartModel {
  parts: Part[];
}

export interface WeaponModel extends PartModel {
  grip?: Grip;
  muzzle?: Point;
  carry?: Partial<HoldPose>;
}

export interface ToolModel extends PartModel {
  name?: string;
  grip?: Partial<Grip>;
  /** Where the paint leaves. */
  muzzle?: Point;
  carry?: Partial<HoldPose>;
  /** The same while painting. */
  aim?: Partial<HoldPose>;
}

export interface ArmorModel extends PartModel {
  hide?: { helmet?: boolean; vest?: boolean };
}

export interface HelmetModel extends PartModel {
  /** A helmet model without this record hides the built-in helmet. */
  hide?: { helmet?: boolean };
}

export type CharacterColor = 'uniform' | 'pants' | 'boot' | 'skin' | 'visor' | 'glove' | 'gear';

export interface CharacterModel extends PartModel {
  name?: string;
  colors?: Partial<Record<CharacterColor, string>>;
}

export interface ItemModel extends PartModel {
  view?: Partial<IconView>;
}

export interface VehicleModel extends PartModel {
  /** The right hand's point; the left hand mirrors it at −x. */
  grip?: Point;
  pose?: Partial<RidePose>;
  /** The helicopter's second seat. */
  grip2?: Point;
  pose2?: Partial<RidePose>;
}

export interface PropBody extends BodyDefinition {
  b?: [x: number, z: number, halfWidth: number, halfDepth: number];
  c?: [x: number, z: number, radius: number];
}

export interface PropModel extends PartModel {
  name?: string;
  cat?: string;
  col?: PropBody[];
}

export interface ModelKinds {
  weapon: WeaponModel;
  tool: ToolModel;
  backpack: PartModel;
  armor: ArmorModel;
  helmet: HelmetModel;
  character: CharacterModel;
  item: ItemModel;
  vehicle: VehicleModel;
  prop: PropModel;
  skin: PartModel;
}

export type ModelKind = keyof ModelKinds;

/** Field `models` of the messages `welcome` and `models`. */
export type ModelMap = { [K in ModelKind]?: Record<string, ModelKinds[K]> };

/** Reads the registry of saved models. */
export type ModelLookup = <K extends ModelKind>(kind: K, code: string) => ModelKinds[K] | undefined;

/** What an item picture shows. */
export interface IconSpec {
  parts: readonly Part[];
  /** Accent colour "#rrggbb" for parts coloured "acc". */
  acc?: string;
  view?: Partial<IconView>;
}

/** The fields of an item type that decide its picture. */
export interface ItemLook {
  code: string;
  name?: string;
  cat?: string;
  color?: string;
  glyph?: string;
  w?: number;
  h?: number;
  slot?: string;
  spray?: string;
  roller?: string;
  vehicle?: string;
  skin?: string;
  ammoType?: string;
  capSize?: number;
  rollerWidth?: number;
  toolCode?: string;
  maker?: string;
}

/** Limits that the server's part check shares. */
export const MIN_SIZE = 0.0005;
export const MAX_PARTS = 600;
export const TH_DEF = { tube: 0.3, torus: 0.4 } as const;
