/*
 * Turns a catalogue item into a flat row with the editor's column names, and an edited row back
 * into item fields. The way back is narrower: itemValues picks out texts, sizes, prices and
 * bonuses, so slot, vehicle, spray, roller and tool stand in the row but are not read from it
 * again.
 */
import { type ItemType, normType } from '../app/game/items/itemTypes';
import { TOOL_NAMES } from '../app/game/models/toolModels';
import type { Message } from '../app/game/wire';
import { Nonsense, numberIn, textOf } from './checks';

/** The item catalogue in the columns that the model editor reads and writes. */

const TEXT = 200;
const PRICE = 10_000_000;

export function itemRow(type: ItemType): Record<string, unknown> {
  const { code, name, glyph = '', rarity, slot, vehicle, spray, roller, capSize, rollerWidth } = type;
  const { w, h, weight, stack, color } = normType(type);
  // Object.hasOwn keeps inherited names such as toString from passing as a tool. The spray is
  // tried before the roller, and a toolCode on the type wins over both.
  const usual = [spray, roller].find((kind) => kind && Object.hasOwn(TOOL_NAMES, kind));
  return {
    ...{ code, name, glyph, color, w, h, weight: weight ?? 0, rarity, slot, vehicle, spray, roller },
    ...{ capSize, rollerWidth, category: type.cat, manufacturer: type.maker, weapon_code: type.weapon },
    ...{ stack_max: stack, buy_price: type.buy ?? 0, sell_price: type.sell ?? 0 },
    ...{ ammo_damage: type.ammoDmg, hp_bonus: type.hpBonus, ammo_type: type.ammoType },
    tool: type.toolCode ?? usual,
  };
}

/** The fields of an item that an administrator has written. */
export function itemValues(value: unknown): Partial<ItemType> {
  if (typeof value !== 'object' || value === null) throw new Nonsense('md.item');
  const vals: Message = { ...value, t: 'md.item' };
  // A falsy text becomes undefined. The name goes to textOf directly instead, so it does not get
  // this way out.
  const text = (field: string) => (vals[field] ? textOf(vals, field, TEXT) : undefined);
  // The bounds passed in are whole numbers, so rounding a number that lies within them cannot
  // leave them: a width of 7.6 becomes 8.
  const whole = (field: string, min: number, max: number) => Math.round(numberIn(vals, field, min, max));
  return {
    ...{ name: textOf(vals, 'name', TEXT).trim(), cat: text('category'), glyph: text('glyph') },
    ...{ color: text('color'), rarity: text('rarity'), maker: text('manufacturer') },
    ...{ w: whole('w', 1, 8), h: whole('h', 1, 12), weight: numberIn(vals, 'weight', 0, 500) },
    ...{ max: whole('stack_max', 1, 9999), buy: whole('buy_price', 0, PRICE) },
    ...{ sell: whole('sell_price', 0, PRICE), hpBonus: whole('hp_bonus', 0, 1000) },
    ...{ ammoDmg: whole('ammo_damage', -100, 1000), ammoType: text('ammo_type') },
  };
}
