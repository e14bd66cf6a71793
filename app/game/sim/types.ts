/**
 * Records shared by the prediction and the server. Short field names are those of the wire.
 * Lengths in m, times in s, angles in rad; heading a points along (sin a, cos a).
 */

export interface Point {
  x: number;
  z: number;
}

/** What the steps read and change: the own prediction, a replay's scratch copy, a player on the server. */
export interface MoveState extends Point {
  /** Height of the feet above the terrain under (x, z). */
  y: number;
  vy: number;
  /** Stamina. */
  st: number;
  /** Stamina ran out: no sprinting until it reaches `sprintResume`. */
  tired: boolean;
  cr: boolean;
  mq: ClimbState | null;
  vh: VehicleState | null;
}

/** One command of the fixed step, without the fields that only the wire needs. */
export interface MoveInput {
  dx: number;
  dz: number;
  sx: number;
  aim: number;
  rel: boolean;
  sprint: boolean;
  jump: boolean;
  crouch: boolean;
  rope: boolean;
  rd: number;
}

export type ClimbState = Mantle | RopeHang;

interface Grip {
  t: number;
  dur: number;
  /** Share of the duration spent pulling up to the edge. */
  a: number;
  /** Share of the second phase after which the descent behind the obstacle begins. */
  q0: number;
  h: number;
  /** Height the motion started from; absent: 0. */
  y0?: number;
  /** 1: vault, 0: climb. */
  v: number;
  /** Where the hands hold. */
  hx: number;
  hz: number;
  dx: number;
  dz: number;
}

/** A climb or vault: a timed curve from start over the edge to the end. */
export interface Mantle extends Grip {
  rp?: undefined;
  /** 1: ends standing on the top. */
  top?: number;
  sx: number;
  sz: number;
  nx: number;
  nz: number;
  ex: number;
  ez: number;
}

/** A hang on the rope, facing the wall along (dx, dz). */
export interface RopeHang extends Grip {
  rp: 1;
  /** Top of the rope. */
  H: number;
  /** Distance from the player's centre to the wall. */
  so: number;
  y0: number;
}

export interface VehicleState {
  kind: string;
  /** Speed along the heading, negative in reverse, m/s. */
  v: number;
  /** Side speed, positive to the left, m/s. */
  sl?: number;
  yaw: number;
  /** Yaw rate (helicopter), rad/s. */
  yr?: number;
  /** Climb speed (helicopter), m/s. */
  cv?: number;
  /** Litres; absent: no tank, never runs dry. */
  fuel?: number | null;
  hp?: number | null;
  /** A passenger's record: never stepped. */
  pass?: boolean;
  /** For a passenger: the pilot's id. */
  dr?: number;
}

/** A vehicle as a snapshot lists it. */
export interface VehicleRow extends Point {
  id: number;
  k: string;
  yaw: number;
  /** Rider's id. */
  d?: number | null;
  /** Passenger's id. */
  ps?: number | null;
  h?: number | null;
  /** Skin code. */
  sk?: string | null;
  /** Lamp on. */
  l?: boolean;
  /** Owner's id. */
  o?: number | null;
  /** The owner lets others ride. */
  ok?: boolean;
}

/** Constants of the movement step, the server's `move`. */
export interface MoveTable {
  speed: number;
  sprintMult: number;
  crouchMult?: number | null;
  backMult?: number | null;
  staminaMax: number;
  staminaRegen: number;
  sprintDrain: number;
  sprintResume: number;
  jumpVel: number;
  jumpCost: number;
  gravity: number;
  /** Steepest terrain rise per metre of horizontal move. */
  maxSlope?: number | null;
  /** Height tolerance for standing on a top. */
  standTol: number;
  climbCost: number;
  climbMaxH: number;
  climbReach: number;
  climbDepth: number;
  standMinChord: number;
  standMinW: number;
  vaultMaxH: number;
  climbDeny?: string[];
}

/** Constants of one vehicle kind. */
export interface VehicleEntry {
  name?: string;
  /** A helicopter. */
  air?: boolean | number;
  vmax: number;
  vrev: number;
  acc: number;
  brake?: number;
  drag: number;
  turn: number;
  rear?: number;
  hbrake?: number;
  grip?: number;
  gripHb?: number;
  hbTurn?: number;
  hp?: number;
  slowAt?: number;
  slowMin?: number | null;
  /** Litres per km. */
  burn?: number;
  /** Litres. */
  tank?: number;
  mountR?: number;
  coast?: number;
  hover?: number | null;
  yacc?: number;
  yrel?: number;
  yrev?: number;
  vacc?: number;
  climb?: number;
  ceil?: number | null;
  clear?: number;
}

export type VehicleTable = Record<string, VehicleEntry>;

/** One simple body of an object kind, in the object's local frame. */
export interface BodyDefinition {
  /** Circle: x offset, z offset, radius. */
  c?: number[];
  /** Box: x offset, z offset, half width along local x, half depth along local z. */
  b?: number[];
  h: number;
  /** The height grows with the length factor (stairs). */
  hl?: boolean | number;
  /** Stair step. */
  st?: boolean | number;
  /** 0: bullets pass. */
  shoot?: number;
  /** 0: NPCs pass. */
  npc?: number;
  /** Stair back wall. */
  fr?: boolean | number;
}

export interface ColliderTable {
  kinds: Record<string, BodyDefinition[]>;
  /** Lower bodies are walkable and left out. */
  hmin?: number;
  /** Player radius. */
  pr: number;
  /** Storey height; absent: 2. */
  et?: number;
  /** Player height; absent: 1.8. */
  ph?: number;
}

/** One body in the world: a circle has `r`, a box has `hw`, `hd`, `c` and `s`. */
export interface ColShape extends Point {
  id: number;
  ns: boolean;
  nn: boolean;
  h: number;
  /** Underside of a floating storey body, else 0. */
  lo: number;
  st: boolean;
  /** Climbable. */
  cl: boolean;
  /** Carries a player. */
  top: boolean;
  fr: boolean;
  /** Absent on boxes. */
  r?: number;
  /** Half width and half depth; a circle's radius. */
  hw: number;
  hd: number;
  /** Cosine and sine of the object's rotation. */
  c: number;
  s: number;
}

export interface ColEntry {
  shapes: ColShape[];
  keys: number[];
}

/** The entries filed in one grid cell, in filing order. */
export type ColCell = ColEntry[];

/** An object an administrator placed. Numbers may arrive as text: read them with `toNumber`. */
export interface PlacedObject {
  id: number;
  /** Kind key of the catalog. */
  k: string;
  x: number;
  z: number;
  r?: number;
  s?: number;
  /** Length factor along local x. */
  ln?: number;
  /** Stack height above the ground. */
  y?: number;
  /** Height of a terrain piece. */
  h?: number;
  /** Loot list of a container. */
  l?: number | string;
  /** Present on a part of a prefab tile. */
  p?: unknown;
}

export interface Ground {
  height(x: number, z: number): number;
  /** Number of terrain pieces. */
  count(): number;
}

/** All that a step reads besides its record and the command. Each table's owner replaces it whole. */
export interface SimWorld {
  /** Length of a command step, s. */
  CMD_DT: number;
  /** Half size of the square map, m. */
  MAP_HALF: number;
  MV: MoveTable;
  VEH: VehicleTable | null;
  COL: ColliderTable | null;
  CLIMB_DENY: ReadonlySet<string>;
  colCells: Map<number, ColCell>;
  colOf: Map<number, ColEntry>;
  terrain: Ground;
  /** Vehicles of the newest snapshot: parked ones block. */
  vehData: readonly VehicleRow[];
  ropeHave: boolean;
  ropeCount: number;
  /** Grip of the ground in the present weather, 1: dry. */
  wxGripNow(): number;
}
