import { toNumber } from '../sim/math';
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
  usable?: boolean | null;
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
  const key = String(row.code);
  const kind = kindOf(row);
  const slot = textOf(row.slot);
  const boxOf = row.boxOf ? String(row.boxOf) : null;
  const boxQty = Math.trunc(toNumber(row.boxQty));
  const [w, h] = sizeOf(row, kind);
  return {
    key,
    kind,
    name: textOf(row.name) || key,
    desc: textOf(row.desc),
    rarity: isRarity(row.rarity) ? row.rarity : 'common',
    w,
    h,
    weight: Number.isFinite(row.weight) ? (row.weight as number) : null,
    stack: Math.max(1, Math.trunc(toNumber(row.max)) || (kind === 'misc' ? 20 : 1)),
    boxOf,
    boxQty,
    slot,
    icon: glyphOf(row) ?? 'box',
    color: textOf(row.color) || (kind === 'can' || kind === 'bucket' ? NO_COLOR : ''),
    usable: isUsable(row, key, kind, boxOf !== null && boxQty > 0),
    data: {
      rgb: rgbOf(row.color),
      volumeMl: toNumber(row.canMl) || 400,
      pressureBar: toNumber(row.canBar) || 7,
      density: toNumber(row.canDensity) || 1,
      flowMlPerS: toNumber(row.canFlow) || 0.8,
      size: toNumber(row.capSize) || 8,
      flowMult: toNumber(row.capFlow) || 1,
      capacityMl: toNumber(row.rollerMl),
      seconds: toNumber(row.rollerSec),
      widthCm: toNumber(row.rollerWidth),
      lengthM: toNumber(row.barLen),
      tank: toNumber(row.tank),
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
  setLootTypes(list: unknown): void;
}

export function createLootTypes(): LootTypes {
  let lootTypesAll: ReadonlyMap<string, ItemType> = new Map();
  return {
    get lootTypesAll() {
      return lootTypesAll;
    },
    setLootTypes(list) {
      lootTypesAll = new Map(rowsOf(list).map((row) => [String(row.code), row]));
    },
  };
}

/** The rows of a catalogue that name a code. */
export function rowsOf(list: unknown): ItemType[] {
  if (!Array.isArray(list)) return [];
  return list.filter((row) => typeof row === 'object' && row !== null && row.code);
}

/** Key of the built-in drawing that fits an item; none: nothing tells what it looks like. */
export function glyphOf(row: ItemType): string | undefined {
  const slot = textOf(row.slot).split(',')[0].trim();
  return (
    textOf(row.icon) || (KIND_ICONS.get(kindOf(row)) ?? SLOT_ICONS.get(slot) ?? CODE_ICONS.get(row.code))
  );
}

function kindOf({ spray, roller }: ItemType): ItemKind {
  if (spray === 'can' || spray === 'cap') return spray;
  return ROLLER_KINDS.includes(roller) ? (roller as ItemKind) : 'misc';
}

function sizeOf(row: ItemType, kind: ItemKind): [number, number] {
  if (!toNumber(row.w) && !toNumber(row.h)) return kind === 'can' ? [1, 2] : [1, 1];
  return [Math.max(1, Math.trunc(toNumber(row.w))), Math.max(1, Math.trunc(toNumber(row.h)))];
}

function isUsable(row: ItemType, code: string, kind: ItemKind, isBox: boolean): boolean {
  if (row.usable !== undefined && row.usable !== null) return Boolean(row.usable);
  const refuels = toNumber(row.tank) > 0 && !row.vehicle;
  const helps = toNumber(row.repair) > 0 || toNumber(row.heal) > 0;
  return kind === 'bucket' || kind === 'ink' || isStickerKey(code) || helps || refuels || isBox;
}

function rgbOf(color: unknown): [number, number, number] | null {
  if (typeof color !== 'string' || !/^#[0-9a-f]{6}$/i.test(color)) return null;
  const value = Number.parseInt(color.slice(1), 16);
  return [value >> 16, (value >> 8) & 255, value & 255];
}

function textOf(value: unknown): string {
  return value === undefined || value === null ? '' : String(value);
}
