import { ROPE } from '../../app/game/sim/rope';
import type { RopeHang } from '../../app/game/sim/types';
import type { Family, Game, Player } from '../family';
import { inventoryFamily } from './inventory';

/** A rope stays at the wall when its user detaches at the bottom; from the roof he takes it along. */
export function ropeFamily(game: Game): Family {
  const inventory = game.use(inventoryFamily);
  const hangs = new WeakMap<Player, RopeHang>();
  return {
    onCommand(player) {
      const { mq, y } = player.move;
      const hang = hangs.get(player);
      if (mq?.rp) {
        hangs.set(player, mq);
      } else if (hang) {
        hangs.delete(player);
        if (y < hang.H - 0.1) inventory.take(player, ROPE.item, 1);
      }
    },
  };
}
