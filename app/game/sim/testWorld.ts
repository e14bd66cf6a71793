import { createTerrain, type TerrainRow } from '../world/terrain';
import { colAdd } from './collision';
import type {
  BodyDefinition,
  MoveInput,
  MoveState,
  MoveTable,
  PlacedObject,
  SimWorld,
  VehicleTable,
} from './types';
import { createSimWorld } from './world';

/** Values of their own: a server may tune its game without a word from the tests of the steps. */
const MOVE: MoveTable = {
  ...{ speed: 4, sprintMult: 1.7, crouchMult: 0.5, backMult: 0.7 },
  ...{ staminaMax: 100, staminaRegen: 12, sprintDrain: 15, sprintResume: 20 },
  ...{ jumpVel: 4.6, jumpCost: 10, gravity: 14, maxSlope: 0.9, standTol: 0.1 },
  ...{ climbCost: 15, climbMaxH: 2.1, climbReach: 0.5, climbDepth: 1.6 },
  ...{ standMinChord: 0.5, standMinW: 0.4, vaultMaxH: 1.1 },
};
const BODY = { pr: 0.35, hmin: 0.25, et: 2, ph: 1.8 };

export const VEHICLES: Readonly<VehicleTable> = {
  bike: {
    ...{ vmax: 26, vrev: 4, acc: 12, brake: 24, drag: 4, turn: 2.2, rear: 0.7 },
    ...{ hbrake: 14, grip: 11, gripHb: 1.8, hbTurn: 1.3, hp: 100, slowAt: 0.2, slowMin: 0.45, burn: 2.5 },
  },
  heli: {
    ...{ air: true, vmax: 32, vrev: 12, acc: 8, brake: 2.2, drag: 1.6, coast: 3 },
    ...{ turn: 1.4, yacc: 3.5, yrel: 5, yrev: 7, vacc: 7, climb: 5.5, ceil: 80, clear: 15.5 },
    ...{ hp: 200, slowAt: 0.25, slowMin: 0.5, burn: 12, hover: 8 },
  },
};

interface Furnishing {
  kinds?: Record<string, BodyDefinition[]>;
  /** Kind, x, z and whatever differs from the defaults. */
  objects?: [string, number, number, Partial<PlacedObject>?][];
  terrain?: TerrainRow[];
}

/** An open field with these things on it, for tests and measurements. */
export function testWorld({ kinds = {}, objects = [], terrain = [] }: Furnishing = {}): SimWorld {
  const ground = createTerrain();
  for (const [id, kind, x, z, rot, scale, hgt] of terrain) ground.add({ id, kind, x, z, rot, scale, hgt });
  const world = createSimWorld(ground, () => 1);
  world.MAP_HALF = 300;
  world.MV = { ...MOVE };
  world.COL = { ...BODY, kinds };
  objects.forEach(([k, x, z, more], index) => {
    colAdd(world, { id: index + 1, k, x, z, ...more });
  });
  return world;
}

export function standing(change: Partial<MoveState> = {}): MoveState {
  return { x: 0, z: 0, y: 0, vy: 0, st: 100, tired: false, cr: false, mq: null, vh: null, ...change };
}

/** A command; aim 0 looks along +z. */
export function command(change: Partial<MoveInput> = {}): MoveInput {
  const keys = { sprint: false, jump: false, crouch: false, rope: false };
  return { dx: 0, dz: 0, sx: 0, aim: 0, rel: true, rd: 0, ...keys, ...change };
}
