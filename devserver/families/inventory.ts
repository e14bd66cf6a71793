import { motifOf } from '../../app/game/graffiti/gearItems';
import { COLS, type Place, ROWS } from '../../app/game/items/backpackGrid';
import { type ItemType, isStickerKey } from '../../app/game/items/itemTypes';
import { type Overload, overloadOf } from '../../app/game/items/overload';
import { setRopeFromInv } from '../../app/game/sim/rope';
import type { MoveTable } from '../../app/game/sim/types';
import type { Message } from '../../app/game/wire';
import { type Belongings, createBelongings, type OwnedStack } from '../belongings';
import { Nonsense, textOf, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { DISCOUNTS, ITEM_TYPES, itemTypeOf } from '../itemTypes';
import { START_ITEMS, START_MOTIF_M, START_MOTIFS, type StartItem } from '../startItems';
import { moneyFamily } from './money';
import { paintFamily } from './paint';
import { valuesFamily } from './values';

export interface InventoryFamily extends Family {
  of(player: Player): Belongings;
  /** Takes pieces out of the backpack; false: there are not that many. */
  take(player: Player, code: string, count: number): boolean;
  /** Sends the whole inventory, as after every change. */
  tell(player: Player): void;
  /** Adds what somebody starts with. */
  fill(belongings: Belongings, list: readonly StartItem[]): void;
  /** A stack of the player's own shelf; he asks for its motif by the negative id. */
  onShelf: (player: Player, id: number) => OwnedStack | undefined;
  /** Hands over the use of items that do more than fill others or go away. */
  onUse(fits: (type: ItemType) => boolean, use: UseItem): void;
  /** Called after every change of what a player owns. */
  onChange(listener: (player: Player) => void): void;
  /** Sends the item catalogue, and what everybody owns by it. */
  tellTypes(): void;
  /** Whether any player owns an item. */
  isOwned(code: string): boolean;
  /** Where a dropped stack goes; it has left the backpack already. */
  onDrop: (player: Player, stack: OwnedStack) => void;
}

export type UseItem = (player: Player, stack: OwnedStack, type: ItemType) => void;

/** Paint in use is told when it has rested this long, s. */
const REST = 2;
/** Fields of a player's row by the slot whose item they show. */
const SHOWN = { he: 'helmet', ar: 'armor', nd: 'device', bp: 'backpack', hn: 'harness' };
/** Fields for the skins on them. */
const SKINNED = { hs: 'helmet', as: 'armor', bs: 'backpack' };

/** What the players own. Every wish is answered with the whole inventory, a refused one with the old. */
export function inventoryFamily(game: Game): InventoryFamily {
  const paint = game.use(paintFamily);
  const money = game.use(moneyFamily);
  const values = game.use(valuesFamily);
  const owned = new Map<string, Belongings>();
  const used = new Map<Player, number>();
  const motifs = new Map(
    [...START_MOTIFS].map(([name, data]) => [name, paint.addMotif({ name, data, srcM: START_MOTIF_M })]),
  );
  /** By player: what a skin is on, and the skin. */
  const skins = new Map<string, Record<string, string>>();
  const listeners: ((player: Player) => void)[] = [];
  const uses: { fits(type: ItemType): boolean; use: UseItem }[] = [];
  let lastId = 0;

  function of({ name }: Player): Belongings {
    const known = owned.get(name);
    if (known) return known;
    const belongings = createBelongings(() => ++lastId);
    fill(belongings, START_ITEMS);
    owned.set(name, belongings);
    return belongings;
  }

  function fill(belongings: Belongings, list: readonly StartItem[]): void {
    for (const { code, qty = 1, slot = null, ml, paint, motif } of list) {
      const design = motif ? { paint: `stk:${motifs.get(motif)}`, label: motif } : { paint: paint ?? null };
      belongings.add(code, qty, { slot, ...design, ...(ml === undefined ? {} : { ml }) });
    }
  }

  function tell(player: Player): void {
    used.delete(player);
    const belongings = of(player);
    const told = belongings.told();
    setRopeFromInv(player.world, told.items);
    for (const [field, slot] of Object.entries(SHOWN)) player.look[field] = belongings.worn(slot)?.key;
    const worn = skins.get(player.name) ?? {};
    for (const [field, slot] of Object.entries(SKINNED))
      player.look[field] = worn[belongings.worn(slot)?.key ?? ''];
    // The same slot holds the phone, which nobody wears on the head.
    if (!String(player.look.nd ?? '').startsWith('nvg')) player.look.nd = undefined;
    values.apply(player, burdened(values.movesOf(player), overloadOf(told.weight)));
    player.send({ t: 'inv', ...told, maxHp: player.maxHp, money: money.of(player.name).cash, skins: worn });
    for (const listener of listeners) listener(player);
  }

  /** Whoever carries too much is slower, and out of breath sooner. */
  function burdened(moves: MoveTable, overload: Overload | undefined): MoveTable {
    if (!overload) return moves;
    const { slow, drain } = overload;
    return { ...moves, speed: moves.speed * (1 - slow), sprintDrain: moves.sprintDrain * (1 + drain) };
  }

  paint.gear = {
    level: (player, item) => of(player).level(item),
    setLevel(player, item, level) {
      of(player).setLevel(item, level);
      used.set(player, 0);
    },
    sticker(player, item) {
      const stack = item < 0 ? family.onShelf(player, -item) : of(player).get(item);
      return stack && isStickerKey(stack.key) ? motifOf(stack) : 0;
    },
    takeSticker(player, item) {
      const stack = of(player).get(item);
      if (stack) of(player).remove(stack, 1);
      tell(player);
    },
    hold(player, item) {
      const tool = of(player).tool(item);
      player.look.tl = tool?.code;
      player.look.tc = tool?.color;
    },
  };

  /** Each answers whether it was granted. */
  const wishes: Record<string, (own: Belongings, message: Message, player: Player) => boolean> = {
    move: (own, message) => own.move(message.id, placeOf(message), message.swapWith),
    split: (own, message) => own.split(message.id, wholeIn(message, 'qty', 1, 1e6), placeOf(message)),
    equip: (own, message) => own.equip(message.id, textOf(message, 'slot', 32)),
    unequip: (own, message) => own.unequip(message.id, placeOf(message)),
    use(own, message, player) {
      const stack = own.get(message.id);
      const type = ITEM_TYPES.find(({ code }) => code === stack?.key);
      const other = type && uses.find(({ fits }) => fits(type));
      if (!stack || !type || !other) return own.use(message.id, message.target);
      other.use(player, stack, type);
      return true;
    },
    drop(own, message, player) {
      const stack = own.discard(message.id);
      if (stack) family.onDrop(player, stack);
      return stack !== undefined;
    },
    delete: (own, message) => own.discard(message.id) !== undefined,
  };

  const types = () => ({ t: 'itemtypes', list: ITEM_TYPES, disc: DISCOUNTS });

  /** A skin goes onto what it was made for; used again it comes off. */
  function wearSkin(player: Player, { code, skin = '' }: ItemType): void {
    const { [skin]: before, ...rest } = skins.get(player.name) ?? {};
    skins.set(player.name, before === code ? rest : { ...rest, [skin]: code });
  }
  uses.push({ fits: ({ skin }) => Boolean(skin), use: (player, _, type) => wearSkin(player, type) });

  const family: InventoryFamily = {
    of,
    tell,
    fill,
    onUse: (fits, use) => void uses.push({ fits, use }),
    onChange: (listener) => void listeners.push(listener),
    onDrop() {},
    onShelf: () => undefined,
    tellTypes() {
      game.broadcast(types());
      for (const player of game.players.values()) tell(player);
    },
    isOwned: (code) => [...owned.values()].some((own) => own.list().some(({ key }) => key === code)),
    take(player, code, count) {
      const taken = of(player).take(code, count);
      if (taken) tell(player);
      return taken;
    },
    messages: {
      inv(player, message) {
        const wish = Object.hasOwn(wishes, String(message.a)) && wishes[String(message.a)];
        if (!wish) throw new Nonsense('inv.a');
        const own = of(player);
        const stack = own.get(message.id);
        const isGranted = wish(own, message, player);
        tell(player);
        if (stack && !isGranted) player.send({ t: 'city', msg: refusalOf(stack, message.a === 'use') });
      },
    },
    onWelcome(player) {
      player.send(types());
      tell(player);
    },
    onTick(dt) {
      for (const [player, rested] of used) {
        if (rested + dt >= REST) tell(player);
        else used.set(player, rested + dt);
      }
    },
    onLeave: (player) => void used.delete(player),
  };
  return family;
}

/** Why nothing came of a wish. */
function refusalOf({ key, slot }: OwnedStack, isUse: boolean): string {
  const { roller } = itemTypeOf(key) ?? {};
  if (isUse && roller === 'ink') return 'Equip a marker first';
  if (isUse && roller === 'bucket') return 'Equip a paint roller first';
  return slot === 'backpack' ? 'Your things have no room without it' : 'There is no room for that';
}

/** Places on the wire count from 1. */
function placeOf(message: Message): Place {
  return { col: wholeIn(message, 'col', 1, COLS) - 1, row: wholeIn(message, 'row', 1, ROWS) - 1 };
}
