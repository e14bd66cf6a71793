/*
 * Registers two uses of backpack items with the inventory: one sets up a vehicle in front of the
 * player, the other mends a damaged vehicle nearby. Each handler first checks whether the use is
 * possible and takes one item from the stack only after the work is done, so a refused use costs
 * nothing.
 */
import { toNumber } from '../../app/game/sim/math';
import { entryOf } from '../../app/game/sim/world';
import type { Family, Game } from '../family';
import { freeSpot } from '../places';
import { inventoryFamily } from './inventory';
import { vehiclesFamily } from './vehicles';

/** How far a repair kit reaches, m. */
const REACH = 3;

/** Vehicles that are carried in the backpack, and the kits that mend them on the way. */
export function vehicleItemsFamily(game: Game): Family {
  const vehicles = game.use(vehiclesFamily);
  const inventory = game.use(inventoryFamily);

  inventory.onUse(
    ({ vehicle }) => vehicle !== undefined,
    (player, stack, { vehicle: kind = '' }) => {
      if (player.move.vh || player.move.y > 0) {
        player.send({ t: 'city', msg: 'You need level ground for that' });
        return;
      }
      const spot = freeSpot(game, player.move, { from: 1.5, heading: player.aim, radius: 1 });
      const vehicle = vehicles.add(kind, { ...spot, yaw: player.aim }, player.name);
      // Has to follow add, which fills the tank: the stack's own content replaces that, and
      // without one the full tank stays.
      if (stack.ml !== undefined) vehicle.fuel = stack.ml;
      inventory.of(player).remove(stack, 1);
    },
  );

  inventory.onUse(
    ({ repair = 0 }) => repair > 0,
    (player, stack, { repair = 0 }) => {
      const full = (kind: string) => entryOf(game.world.VEH, kind)?.hp ?? 0;
      // near sorts by distance, so the first one left is the closest damaged vehicle. A kind
      // without an entry has a full value of 0 and is not picked.
      const [near] = vehicles.near(player.move, REACH).filter(({ row }) => toNumber(row.h) < full(row.k));
      if (!near) {
        player.send({ t: 'city', msg: 'Nothing here needs a repair' });
        return;
      }
      // The kit's value is a share of full condition: 0.5 on a vehicle at 150 of 200 would add
      // 100, capped at 200.
      vehicles.repair(near, repair);
      inventory.of(player).remove(stack, 1);
    },
  );
  return {};
}
