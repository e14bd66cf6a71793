import {
  type BarData,
  type CanData,
  DEFAULT_ITEMS,
  type InkItem,
  type LoadData,
  normalizeItems,
  type PaintItem,
  type RefillData,
  type Rgb,
  STOCK_CAP_DEF,
} from './itemDefs';

export interface PaletteEntry {
  key: string;
  name: string;
  rgb: Rgb;
  can: CanData;
}

export interface CapEntry {
  key: string;
  name: string;
  /** Nozzle radius in mm. */
  size: number;
  flowMult: number;
  /** Cap index written into strokes. */
  index: number;
}

export interface GearEntry<Data> {
  key: string;
  name: string;
  data: Data;
}

/** The painting gear of the current catalogue. The tables are refilled in place: readers may keep them. */
export const PALETTE: PaletteEntry[] = [];
export const CAPS: CapEntry[] = [];
export const ROLLERS: GearEntry<LoadData>[] = [];
export const MARKERS: GearEntry<LoadData>[] = [];
export const INKS: GearEntry<InkItem['data']>[] = [];
export const BARS: GearEntry<BarData>[] = [];
export const BUCKETS: GearEntry<RefillData>[] = [];
export const ITEMS: PaintItem[] = [];
export const STOCK: Readonly<CapEntry> = STOCK_CAP_DEF;

/** Takes over an item list; false and no change when it holds no can. */
export function applyItems(list: unknown): boolean {
  const tables = normalizeItems(list);
  if (tables.cans.length === 0) return false;
  refill(
    PALETTE,
    tables.cans.map(({ key, name, data }) => ({ key, name: data.label || name, rgb: data.rgb, can: data })),
  );
  refill(
    CAPS,
    tables.caps.map(({ key, name, data, index }) => ({ key, name, ...data, index })),
  );
  refill(ROLLERS, tables.rollers.map(gearEntry));
  refill(MARKERS, tables.markers.map(gearEntry));
  refill(INKS, tables.inks.map(gearEntry));
  refill(BARS, tables.bars.map(gearEntry));
  refill(BUCKETS, tables.buckets.map(gearEntry));
  refill(ITEMS, tables.items);
  return true;
}

function gearEntry<Data>({ key, name, data }: GearEntry<Data>): GearEntry<Data> {
  return { key, name, data };
}

function refill<Entry>(table: Entry[], entries: readonly Entry[]): void {
  table.length = 0;
  for (const entry of entries) table.push(entry);
}

applyItems(DEFAULT_ITEMS);
