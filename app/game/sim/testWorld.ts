import { BODY, MOVE } from '../../../devserver/gameRules';
import { createTerrain, type TerrainRow } from '../world/terrain';
import { colAdd } from './collision';
import type { BodyDefinition, MoveInput, MoveState, PlacedObject, SimWorld } from './types';
import { createSimWorld } from './world';

interface Furnishing {
  kinds?: Record<string, BodyDefinition[]>;
  /** Kind, x, z and whatever differs from the defaults. */
  objects?: [string, number, number, Partial<PlacedObject>?][];
  terrain?: TerrainRow[];
}

/** A world with the local server's values, for tests and measurements. */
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
