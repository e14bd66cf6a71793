import { inHide } from '../../app/game/sim/bounds';
import type { Family, Game, Player } from '../family';
import { inOutline, type Outlines, safeZones } from '../zones';

/** Tells players when they enter or leave a safe zone or the hideout. */
export function zoneFamily(game: Game): Family {
  const told = new WeakMap<Player, string>();
  let zones: Outlines = { closed: [], open: 0 };
  let zonesOf: unknown;

  function tell(player: Player): void {
    const { move } = player;
    const hide = inHide(move.x, move.z);
    const inside = hide || zones.closed.some((outline) => inOutline(outline, move));
    const zone = `${inside} ${hide}`;
    if (told.get(player) === zone) return;
    told.set(player, zone);
    player.send({ t: 'zone', in: inside, hide });
  }

  return {
    onTick() {
      if (zonesOf !== game.city.objects) {
        zonesOf = game.city.objects;
        zones = safeZones(game.city.objects);
      }
      for (const player of game.players.values()) tell(player);
    },
  };
}
