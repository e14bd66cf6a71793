import { ALL_ROWS, listOf, numberFrom, type Read, readFlag, recordOf } from '../reading';
import { isRarity, type Rarity } from '../ui/rarity';

/** A row of the server's item catalogue. Everything but the code may be missing. */
export interface ItemType {
  code: string;
  name?: string;
  desc?: string;
  /** Free text, German or English. */
  cat?: string;
  rarity?: string;
  /** "#rrggbb" */
  color?: string;
  glyph?: string;
  /** Key of a built-in drawing. */
  icon?: string;
  /** Cells. */
  w?: number;
  h?: number;
  /** kg per piece. */
  weight?: number;
  /** Most pieces in one stack. */
  max?: number;
  /** Loadout slots or kinds of slots, separated by commas. */
  slot?: string;
  spray?: string;
  roller?: string;
  /** What paint is in a can, bucket or ink bottle: ml, bar, factor, ml/s. */
  canMl?: number;
  canBar?: number;
  canDensity?: number;
  canFlow?: number;
  /** Nozzle radius in mm, and its factor on the use of paint. */
  capSize?: number;
  capFlow?: number;
  /** Load of a roller or marker in ml, the seconds it lasts, and the width in cm. */
  rollerMl?: number;
  rollerSec?: number;
  rollerWidth?: number;
  /** m */
  barLen?: number;
  /** Model in the hand; empty: none to see. */
  toolCode?: string;
  /** Dollars; the shop offers only what has a price. */
  buy?: number;
  sell?: number;
  shopRow?: number;
  shopCol?: number;
  maker?: string;
  /** HP */
  heal?: number;
  /** Share of the damage, 0 to 1. */
  armor?: number;
  hpBonus?: number;
  ammoDmg?: number;
  /** kg a backpack adds to what can be carried. */
  carry?: number;
  /** Cells a backpack adds. */
  slots?: number;
  /** Litres. */
  tank?: number;
  /** Share of a vehicle's condition, 0 to 1. */
  repair?: number;
  usable?: boolean;
  /** A box holds `boxQty` full cans of this type. */
  boxOf?: string;
  boxQty?: number;
  vehicle?: string;
  weapon?: string;
  skin?: string;
  ammoType?: string;
}

export type ItemKind = 'can' | 'cap' | 'roller' | 'bucket' | 'marker' | 'ink' | 'bar' | 'misc';

/** An item type as the inventory draws and plans with it: every value is there. */
export interface TypeForm {
  key: string;
  kind: ItemKind;
  name: string;
  desc: string;
  rarity: Rarity;
  w: number;
  h: number;
  weight: number | null;
  stack: number;
  boxOf: string | null;
  boxQty: number;
  slot: string;
  icon: string;
  /** Any text; empty: none. */
  color: string;
  usable: boolean;
  data: {
    rgb: [number, number, number] | null;
    volumeMl: number;
    pressureBar: number;
    density: number;
    flowMlPerS: number;
    /** mm */
    size: number;
    flowMult: number;
    capacityMl: number;
    seconds: number;
    widthCm: number;
    lengthM: number;
    /** What a canister holds, l. */
    tank: number;
  };
}

const ROLLER_KINDS: readonly unknown[] = ['roller', 'bucket', 'marker', 'ink', 'bar'];
const KIND_ICONS = new Map<ItemKind, string>([
  ['can', 'can'],
  ['cap', 'nozzle'],
  ['bucket', 'bucket'],
  ['ink', 'ink'],
]);
const SLOT_ICONS = new Map([
  ['harness', 'harness'],
  ['helmet', 'hat'],
  ['armor', 'hoodie'],
  ['device', 'phone'],
  ['backpack', 'backpack'],
  ['grenade', 'marker'],
  ['marker2', 'marker'],
  ['marker3', 'marker'],
  ['stickers', 'sticker'],
  ['sticker', 'sticker'],
  ['weapon1', 'roller'],
  ['weapon', 'tool'],
]);
const CODE_ICONS = new Map([
  ['climb_harness', 'harness'],
  ['climb_rope', 'rope'],
]);
const NO_COLOR = '#8a96a8';

/** One sticker that can be stuck, not paper or a printed sheet. The server decides by the same rule. */
export function isStickerKey(code: string): boolean {
  return /sticker/i.test(code) && !/paper|sheet/i.test(code);
}

export function normType(row: ItemType): TypeForm {
  const { code: key, slot = '' } = row;
  const kind = kindOf(row);
  const boxOf = row.boxOf || null;
  const boxQty = Math.trunc(row.boxQty ?? 0);
  const [w, h] = sizeOf(row, kind);
  return {
    key,
    kind,
    name: row.name || key,
    desc: row.desc ?? '',
    rarity: isRarity(row.rarity) ? row.rarity : 'common',
    w,
    h,
    weight: row.weight ?? null,
    stack: Math.max(1, Math.trunc(row.max ?? 0) || (kind === 'misc' ? 20 : 1)),
    boxOf,
    boxQty,
    slot,
    icon: glyphOf(row) ?? 'box',
    color: row.color || (kind === 'can' || kind === 'bucket' ? NO_COLOR : ''),
    usable: isUsable(row, kind, boxOf !== null && boxQty > 0),
    data: {
      rgb: rgbOf(row.color),
      volumeMl: row.canMl || 400,
      pressureBar: row.canBar || 7,
      density: row.canDensity || 1,
      flowMlPerS: row.canFlow || 0.8,
      size: row.capSize || 8,
      flowMult: row.capFlow || 1,
      capacityMl: row.rollerMl ?? 0,
      seconds: row.rollerSec ?? 0,
      widthCm: row.rollerWidth ?? 0,
      lengthM: row.barLen ?? 0,
      tank: row.tank ?? 0,
    },
  };
}

/** Stands in for every code that the catalogue lacks. */
export const FALLBACK: Readonly<TypeForm> = {
  ...normType({ code: '?', name: 'Unknown item', desc: 'This item is not in the catalog.', icon: 'box' }),
};

/** The catalogue as the server sent it last, for every window that shows items. */
export interface LootTypes {
  /** Another map after each new catalogue. */
  readonly lootTypesAll: ReadonlyMap<string, ItemType>;
  setLootTypes(rows: readonly ItemType[]): void;
}

export function createLootTypes(): LootTypes {
  let lootTypesAll: ReadonlyMap<string, ItemType> = new Map();
  return {
    get lootTypesAll() {
      return lootTypesAll;
    },
    setLootTypes(rows) {
      lootTypesAll = new Map(rows.map((row) => [row.code, row]));
    },
  };
}

/** Servers write 0, false and an empty text for none as well. */
const text: Read<string> = (value) => (value ? String(value) : undefined);
const number = numberFrom(Number.NEGATIVE_INFINITY, Number.POSITIVE_INFINITY);
const readItemType = recordOf<ItemType>({
  ...{ code: text, name: text, desc: text, cat: text, rarity: text, color: text, glyph: text, icon: text },
  ...{ w: number, h: number, weight: number, max: number, slot: text, spray: text, roller: text },
  ...{ canMl: number, canBar: number, canDensity: number, canFlow: number, capSize: number, capFlow: number },
  ...{ rollerMl: number, rollerSec: number, rollerWidth: number, barLen: number, toolCode: text },
  ...{ buy: number, sell: number, shopRow: number, shopCol: number, maker: text },
  ...{ heal: number, armor: number, hpBonus: number, ammoDmg: number, carry: number, slots: number },
  ...{ tank: number, repair: number, usable: readFlag, boxOf: text, boxQty: number },
  ...{ vehicle: text, weapon: text, skin: text, ammoType: text },
});

/** The catalogue as the server sends it; what names no code is left out. */
export function readItemTypes(list: unknown): ItemType[] {
  return (listOf(readItemType, ALL_ROWS)(list) ?? []).filter((row): row is ItemType => Boolean(row.code));
}

/** Key of the built-in drawing that fits an item; none: nothing tells what it looks like. */
export function glyphOf(row: ItemType): string | undefined {
  const slot = (row.slot ?? '').split(',')[0].trim();
  return row.icon || (KIND_ICONS.get(kindOf(row)) ?? SLOT_ICONS.get(slot) ?? CODE_ICONS.get(row.code));
}

function kindOf({ spray, roller }: ItemType): ItemKind {
  if (spray === 'can' || spray === 'cap') return spray;
  return ROLLER_KINDS.includes(roller) ? (roller as ItemKind) : 'misc';
}

function sizeOf({ w = 0, h = 0 }: ItemType, kind: ItemKind): [number, number] {
  if (!w && !h) return kind === 'can' ? [1, 2] : [1, 1];
  return [Math.max(1, Math.trunc(w)), Math.max(1, Math.trunc(h))];
}

function isUsable(row: ItemType, kind: ItemKind, isBox: boolean): boolean {
  const { code, tank = 0, repair = 0, heal = 0 } = row;
  if (row.usable !== undefined) return row.usable;
  const refuels = tank > 0 && !row.vehicle;
  const helps = repair > 0 || heal > 0;
  return kind === 'bucket' || kind === 'ink' || isStickerKey(code) || helps || refuels || isBox;
}

function rgbOf(color = ''): [number, number, number] | null {
  if (!/^#[0-9a-f]{6}$/i.test(color)) return null;
  const value = Number.parseInt(color.slice(1), 16);
  return [value >> 16, (value >> 8) & 255, value & 255];
}
