import { inHide } from '../../app/game/sim/bounds';
import type { Point } from '../../app/game/sim/types';
import type { Family, Game, Player } from '../family';
import { inOutline, type Outlines, safeZones } from '../zones';

export interface ZoneFamily extends Family {
  /** Inside a safe zone or the hideout. */
  isSafe(point: Point): boolean;
  /** A step there would lead somebody from outside into a safe zone. */
  isBarred(from: Point, x: number, z: number): boolean;
}

/** Tells players when they enter or leave a safe zone or the hideout. */
export function zoneFamily(game: Game): ZoneFamily {
  const told = new WeakMap<Player, string>();
  let zones: Outlines = { closed: [], open: 0 };
  let zonesOf: unknown;

  const isSafe = (point: Point) =>
    inHide(point.x, point.z) || zones.closed.some((outline) => inOutline(outline, point));

  function tell(player: Player): void {
    const { move } = player;
    const hide = inHide(move.x, move.z);
    const inside = isSafe(move);
    const zone = `${inside} ${hide}`;
    if (told.get(player) === zone) return;
    told.set(player, zone);
    player.send({ t: 'zone', in: inside, hide });
  }

  return {
    isSafe,
    isBarred: (from, x, z) => isSafe({ x, z }) && !isSafe(from),
    onTick() {
      if (zonesOf !== game.city.objects) {
        zonesOf = game.city.objects;
        zones = safeZones(game.city.objects);
      }
      for (const player of game.players.values()) tell(player);
    },
  };
}
