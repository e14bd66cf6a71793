import type { InvWindow, InvWindows } from '../items/invWindows';
import type { StationLink, StationWindow } from './station';

/** Crafting master and fire place: the own inventory, which closes when the player walks away from them. */
export function createCraftStation(
  inventory: InvWindow,
  invWindows: Pick<InvWindows, 'setInv'>,
  link: StationLink,
): StationWindow {
  return {
    get isOpen() {
      return link.isOpen() && inventory.isOpen;
    },
    open: () => invWindows.setInv(true),
    close: inventory.close,
    notice: inventory.notice,
  };
}
