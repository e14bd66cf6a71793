/*
 * Builds a world of measured bodies and walks a player through it, for tests that need no server.
 * `solidWorld` fills in map, movement rules and bodies before it adds the objects, and `walk` then
 * steps a fresh player through that world.
 */
import { CATALOG_BY_KIND } from '../../app/game/catalog/registry';
import { colAdd } from '../../app/game/sim/collision';
import { stepCommand } from '../../app/game/sim/move';
import type { MoveState, PlacedObject, SimWorld } from '../../app/game/sim/types';
import { createSimWorld } from '../../app/game/sim/world';
import { createTerrain } from '../../app/game/world/terrain';
import { BODY, MAP, MOVE } from '../gameRules';
import { bodiesOf } from '.';
import { isFurniture } from './rules';

const still = {
  ...{ dx: 0, dz: 0, sx: 0, aim: 0, rd: 0 },
  ...{ rel: false, sprint: false, jump: false, crouch: false, rope: false },
};

/** Flat ground with these objects and their measured bodies. */
export function solidWorld(objects: readonly PlacedObject[]): SimWorld {
  const world = createSimWorld(createTerrain(), () => 1);
  const kinds = Object.fromEntries(
    [...new Set(objects.map(({ k }) => k))].map((k) => {
      // A kind is measured once however many objects share it; one that the catalog lacks gets no
      // bodies.
      const entry = CATALOG_BY_KIND.get(k);
      return [k, entry ? bodiesOf(entry) : []];
    }),
  );
  const denied = [...CATALOG_BY_KIND.values()].filter(isFurniture).map(({ k }) => k);
  Object.assign(world, { MAP_HALF: MAP, MV: MOVE, COL: { ...BODY, kinds }, CLIMB_DENY: new Set(denied) });
  for (const o of objects) colAdd(world, o);
  return world;
}

/** Walks from point to point, beginning at a height in m; stops where something is in the way. */
export function walk(world: SimWorld, ...way: [x: number, z: number, y?: number][]): MoveState {
  // Only the first point's height counts; further on the ground and the bodies decide it.
  const [[x, z, y = 0], ...rest] = way;
  const player: MoveState = { x, z, y, vy: 0, st: 100, tired: false, cr: false, mq: null, vh: null };
  for (const [tx, tz] of rest) {
    // The limit ends the walk of somebody who is blocked. He then heads for the next point from
    // where he stands.
    for (let i = 0; i < 400; i++) {
      const [dx, dz] = [tx - player.x, tz - player.z];
      const distance = Math.hypot(dx, dz);
      if (distance < 0.1) break;
      stepCommand(world, player, { ...still, dx: dx / distance, dz: dz / distance });
    }
  }
  return player;
}
