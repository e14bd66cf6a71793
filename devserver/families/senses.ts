import type { Family, Game, Player } from '../family';
import { moveTo, startPoint } from '../places';
import { zoneFamily } from './zone';

export interface SensesFamily extends Family {
  /** Players whom animals and humans can see, hear and attack. */
  noticed(): readonly Player[];
  ignores(player: Player): boolean;
  ignore(player: Player, on: boolean): void;
  /** Somebody was hit; whoever dies starts again and is told `last`. */
  hurt(player: Player, damage: number, last: string): void;
}

/** Whom the inhabitants of the city notice, and what their attacks do. */
export function sensesFamily(game: Game): SensesFamily {
  const zones = game.use(zoneFamily);
  const ignored = new WeakSet<Player>();

  return {
    noticed: () =>
      [...game.players.values()].filter(
        (player) => !player.move.vh && !ignored.has(player) && !zones.isSafe(player.move),
      ),
    ignores: (player) => ignored.has(player),
    ignore(player, on) {
      if (on) ignored.add(player);
      else ignored.delete(player);
    },
    hurt(player, damage, last) {
      player.hp -= damage;
      if (player.hp > 0) return;
      player.hp = player.maxHp;
      moveTo(player, startPoint(game, false));
      player.send({ t: 'city', msg: last });
    },
  };
}
