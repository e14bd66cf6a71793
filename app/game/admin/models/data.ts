import { type CustomModels, readModelSet } from '../../actors/modelRegistry';
import type { ItemLook } from '../../models/types';
import { listOf, numberFrom, type Read, recordOf, textUpTo } from '../../reading';
import type { Message } from '../../wire';

/** Everything that can be opened. Skins are edited at the thing they belong to. */
export type EditKind = 'tool' | 'backpack' | 'armor' | 'helmet' | 'character' | 'item' | 'vehicle' | 'prop';

/** Rows as the server stores them; the names of their fields are its columns. */
export interface Row {
  code: string;
  name?: string;
}

export interface PackRow extends Row {
  color?: string;
  /** kg */
  carry?: number;
  /** Cells. */
  slots?: number;
}

export interface ArmorRow extends Row {
  /** kg */
  weight?: number;
}

export interface HelmetRow extends ArmorRow {
  /** Protection as a share. */
  armor?: number;
  color?: string;
}

export interface WeaponRow extends Row {
  color?: string;
  bullet_color?: string;
}

export interface SkinRow extends Row {
  /** What it can be put on: codes, separated by commas. */
  weapon?: string;
}

export interface ItemRow extends Row {
  category?: string;
  glyph?: string;
  color?: string;
  w?: number;
  h?: number;
  weight?: number;
  stack_max?: number;
  buy_price?: number;
  sell_price?: number;
  bound?: boolean;
  rarity?: string;
  ammo_damage?: number;
  hp_bonus?: number;
  tracer?: boolean;
  ammo_type?: string;
  manufacturer?: string;
  maker?: string;
  slot?: string;
  vehicle?: string;
  spray?: string;
  roller?: string;
  /** The tool that is held with it. */
  tool?: string;
  weapon_code?: string;
  /** mm */
  capSize?: number;
  /** cm */
  rollerWidth?: number;
}

export interface EditorData {
  models: CustomModels;
  tools: readonly Row[];
  weapons: readonly WeaponRow[];
  packs: readonly PackRow[];
  armors: readonly ArmorRow[];
  helmets: readonly HelmetRow[];
  ammoTypes: readonly Row[];
  items: readonly ItemRow[];
  /** Codes that cannot be deleted, by kind. */
  builtin: ReadonlyMap<string, readonly string[]>;
  skins: readonly SkinRow[];
}

const MOST_ROWS = 20_000;
const text = textUpTo(2000);
const amount = numberFrom(-1e9, 1e9);
/** Databases tell a flag as a number. */
const flag: Read<boolean> = (value) =>
  value === undefined || value === null ? undefined : value === true || Number(value) === 1;

const row = { code: text, name: text };
const readItem = recordOf<ItemRow & { cap_size?: number; roller_width?: number }>({
  ...row,
  ...{ category: text, glyph: text, color: text, rarity: text, ammo_type: text, manufacturer: text },
  ...{ maker: text, slot: text, vehicle: text, spray: text, roller: text, tool: text, weapon_code: text },
  ...{ w: amount, h: amount, weight: amount, stack_max: amount, buy_price: amount, sell_price: amount },
  ...{ ammo_damage: amount, hp_bonus: amount, capSize: amount, cap_size: amount },
  ...{ rollerWidth: amount, roller_width: amount, bound: flag, tracer: flag },
});

function rows<T extends Row>(read: Read<Partial<T>>, value: unknown): T[] {
  return (listOf(read, MOST_ROWS)(value) ?? []).filter((row): row is T => Boolean(row.code));
}

/** The server's data; what it lacks counts as empty. */
export function readData(message: Message): EditorData {
  const builtin = Object.entries(Object(message.builtin)).map(([kind, codes]): [string, string[]] => [
    kind,
    listOf(text, MOST_ROWS)(codes) ?? [],
  ]);
  return {
    models: readModelSet(message.models),
    tools: rows(recordOf<Row>(row), message.tools),
    weapons: rows(recordOf<WeaponRow>({ ...row, color: text, bullet_color: text }), message.weapons),
    packs: rows(recordOf<PackRow>({ ...row, color: text, carry: amount, slots: amount }), message.packs),
    armors: rows(recordOf<ArmorRow>({ ...row, weight: amount }), message.armors),
    helmets: rows(
      recordOf<HelmetRow>({ ...row, armor: amount, weight: amount, color: text }),
      message.helmets,
    ),
    ammoTypes: rows(recordOf<Row>(row), message.ammoTypes),
    items: rows(readItem, message.items).map(({ cap_size, roller_width, ...item }) => ({
      ...item,
      capSize: item.capSize ?? cap_size,
      rollerWidth: item.rollerWidth ?? roller_width,
    })),
    builtin: new Map(builtin),
    skins: rows(recordOf<SkinRow>({ ...row, weapon: text }), message.skins),
  };
}

/** An item row in the words of the item pictures. */
export function lookOf(item: ItemRow): ItemLook {
  const { code, name, category: cat, color, slot, vehicle, spray, roller, capSize, rollerWidth } = item;
  const maker = item.maker || item.manufacturer;
  return { code, name, cat, color, slot, vehicle, spray, roller, capSize, rollerWidth, maker };
}
