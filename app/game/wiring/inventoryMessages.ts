import type { Rank } from '../core/session';
import { readItemTypes } from '../items/itemTypes';
import { setRopeFromInv } from '../sim/rope';
import type { Message } from '../wire';
import type { Game } from './game';

/** The item catalogue, for everybody who shows or uses items. */
export function takeItemTypes(game: Game, { list, disc }: Message): void {
  // Client and server reckon paint by the same rules, from the rows as they are sent: there null is 0.
  game.graffiti.setCatalog(list);
  const rows = readItemTypes(list);
  game.lootTypes.setLootTypes(rows);
  game.icons.refreshIcons();
  game.belongings.inventory.setTypes(rows);
  for (const window of game.stations.itemWindows) {
    window.setTypes(rows);
    window.setDiscounts?.(disc);
  }
}

/** The own items, for everybody whose work depends on them. */
export function takeInventory(game: Game, message: Message): void {
  const { belongings, figures, graffiti, icons, sim } = game;
  const { inventory, stick } = belongings;
  if (takeSkins(game.skins, message.skins)) {
    icons.refreshIcons();
    figures.tools.forget();
  }
  inventory.setInventory(message);
  for (const window of game.stations.itemWindows) window.setInventory(message);
  if (!inventory.items.some(({ id }) => String(id) === String(stick.stickHold))) stick.stopStick();
  const items = Array.isArray(message.items) ? message.items : [];
  graffiti.setInventory(items, inventory.getRack());
  game.signs.setOverload(message.weight);
  setRopeFromInv(sim, items);
  icons.drawAhead();
}

/** A plain player's rank is not shown. */
export function shownRank(rank: Rank | null): Rank | null {
  return rank?.code === 'user' ? null : rank;
}

/** Answers whether anything has changed. */
function takeSkins(own: Map<string, string>, sent: unknown): boolean {
  const entries = Object.entries(typeof sent === 'object' && sent !== null ? sent : {});
  const skins = entries.flatMap(([target, code]) => (code ? [[target, String(code)] as const] : []));
  if (JSON.stringify(skins) === JSON.stringify([...own])) return false;
  own.clear();
  for (const [target, code] of skins) own.set(target, code);
  return true;
}
