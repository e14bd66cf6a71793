import { setRopeFromInv } from '../../app/game/sim/rope';
import type { Family, Game, Player } from '../family';
import { START_ITEMS } from '../startItems';
import { MAX_HP } from '../values';

/** An owned stack; cells of the backpack count from 1. */
export interface Stack {
  id: number;
  code: string;
  qty: number;
  col: number;
  row: number;
  slot: string | null;
}

export interface InventoryFamily extends Family {
  items(player: Player): Stack[];
  /** Takes pieces out of the backpack; false: there are not that many. */
  take(player: Player, code: string, count: number): boolean;
  /** Sends the whole inventory, as after every change. */
  tell(player: Player): void;
}

const COLUMNS = 8;

/** What the players own. */
export function inventoryFamily(_game: Game): InventoryFamily {
  const owned = new Map<string, Stack[]>();
  let lastId = 0;

  function items({ name }: Player): Stack[] {
    const known = owned.get(name);
    if (known) return known;
    let cell = 0;
    const stacks = START_ITEMS.map(({ code, qty, slot = null }) => {
      const place = slot ? 0 : cell++;
      return {
        id: ++lastId,
        code,
        qty,
        slot,
        col: (place % COLUMNS) + 1,
        row: Math.floor(place / COLUMNS) + 1,
      };
    });
    owned.set(name, stacks);
    return stacks;
  }

  function tell(player: Player): void {
    const list = items(player);
    setRopeFromInv(player.world, list);
    player.look.hn = list.find(({ slot }) => slot === 'harness')?.code;
    player.send({
      t: 'inv',
      items: list,
      weight: { cur: 0, max: 15 },
      maxHp: MAX_HP,
      rows: 6,
      money: 0,
      skins: {},
    });
  }

  return {
    items,
    tell,
    take(player, code, count) {
      const stacks = items(player).filter((stack) => stack.code === code && !stack.slot);
      if (stacks.reduce((sum, { qty }) => sum + qty, 0) < count) return false;
      let left = count;
      for (const stack of stacks) {
        const taken = Math.min(left, stack.qty);
        stack.qty -= taken;
        left -= taken;
      }
      owned.set(
        player.name,
        items(player).filter(({ qty }) => qty > 0),
      );
      tell(player);
      return true;
    },
    onWelcome: tell,
  };
}
