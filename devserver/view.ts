import type { Point } from '../app/game/sim/types';
import { isAircraft } from '../app/game/sim/vehicle';
import type { Player } from './family';
import { VIEW } from './gameRules';

/** Whether a point lies in the area whose contents a player is told; `sight` is the share of it he sees. */
export function sees({ move, view, world }: Player, point: Point, sight = 1): boolean {
  // From a helicopter the view widens with its height.
  const height = isAircraft(world, move.vh) ? Math.min(3, 1 + move.y / (16 * view)) : 1;
  const factor = view * height * sight;
  const dz = point.z - move.z;
  return (
    Math.abs(point.x - move.x) <= VIEW.side * factor && dz >= -VIEW.fwd * factor && dz <= VIEW.back * factor
  );
}
