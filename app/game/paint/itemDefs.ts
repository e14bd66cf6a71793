import { isRecord } from '../reading';
import { clamp } from '../sim/math';
import { capWire, DENSITY_MAX, MAX_CAPS, STOCK_CAP } from './StrokeCodec';

export { MAX_CAPS };

/** Metres. */
export const ROLLER_REACH = 1.5;
export const MARKER_REACH = 1.4;
/** A telescope bar moves in steps of this length, in metres. */
export const BAR_STEP = 0.25;
/** At or above this pressure the flow is full. */
export const REF_BAR = 7;
/** Seconds of spraying until a brand cap clogs. */
export const CAP_LIFE_S = 1800;
/** At or below this share of its life a cap sprays like the stock cap. */
export const CAP_WORN = 0.2;

export type Rgb = [number, number, number];

export interface CanData {
  rgb: Rgb;
  volumeMl: number;
  pressureBar: number;
  density: number;
  flowMlPerS: number;
  label?: string;
  toolCode?: string;
}

export interface CapData {
  /** Nozzle radius in mm. */
  size: number;
  flowMult: number;
}

/** Rollers and markers. */
export interface LoadData {
  capacityMl: number;
  /** Time for which one load lasts. */
  seconds: number;
  /** Roller width or tip diameter. */
  widthCm: number;
  label?: string;
  toolCode?: string;
}

/** Buckets and inks. */
export interface RefillData {
  rgb: Rgb;
  volumeMl: number;
  density: number;
  label?: string;
}

export interface BarData {
  lengthM: number;
  label?: string;
}

export interface Item<Kind extends string, Data> {
  key: string;
  kind: Kind;
  sort: number;
  name: string;
  desc: string;
  stack: number;
  data: Data;
  /** Position among the items of its kind; of a cap: its index in strokes. */
  index: number;
}

export type CanItem = Item<'can', CanData>;
export type CapItem = Item<'cap', CapData> & { slot: number };
export type RollerItem = Item<'roller', LoadData>;
export type BucketItem = Item<'bucket', RefillData>;
export type MarkerItem = Item<'marker', LoadData>;
export type InkItem = Item<'ink', RefillData>;
export type BarItem = Item<'bar', BarData>;
export type MiscItem = Item<'misc', Record<string, unknown>>;
export type PaintItem =
  CanItem | CapItem | RollerItem | BucketItem | MarkerItem | InkItem | BarItem | MiscItem;

/** An item as it comes in: nothing about it is certain. */
export interface ItemInput {
  key?: unknown;
  kind?: unknown;
  sort?: unknown;
  name?: unknown;
  desc?: unknown;
  stack?: unknown;
  data?: unknown;
}

export interface ItemTables {
  items: PaintItem[];
  cans: CanItem[];
  caps: CapItem[];
  rollers: RollerItem[];
  buckets: BucketItem[];
  markers: MarkerItem[];
  inks: InkItem[];
  bars: BarItem[];
  /** 256 entries by the cap index of a stroke. */
  capByIndex: (CapItem | null)[];
}

/** The cap on every can: never an inventory item, never worn. */
export const STOCK_CAP_DEF = {
  key: 'stock',
  name: 'Stock Cap',
  size: 6,
  flowMult: 1.3,
  index: STOCK_CAP,
} as const;

type Data = Record<string, unknown>;

/** [field, least, most, default, decimals kept] */
type Range = readonly [field: string, min: number, max: number, fallback: number, decimals?: number];

interface KindRule {
  accepts: (data: Data) => boolean;
  ranges: readonly Range[];
}

const hasColor = ({ rgb }: Data) =>
  Array.isArray(rgb) && rgb.length === 3 && rgb.every((part) => isWhole(part, 0, 255));
const hasLoad = ({ capacityMl, seconds }: Data) => numberOf(capacityMl) > 0 && numberOf(seconds) > 0;

const KINDS = new Map<unknown, KindRule>([
  [
    'can',
    {
      accepts: hasColor,
      ranges: [
        ['volumeMl', 10, 5000, 400, 0],
        ['pressureBar', 0.5, 30, 7],
        ['density', 0.1, 2, 1],
        ['flowMlPerS', 0.01, 50, 0.8],
      ],
    },
  ],
  ['cap', { accepts: ({ size }) => isWhole(size, 1, 255), ranges: [['flowMult', 0.05, 20, 1]] }],
  [
    'roller',
    {
      accepts: hasLoad,
      ranges: [
        ['capacityMl', 10, 2000, 250, 0],
        ['seconds', 5, 3600, 120],
        ['widthCm', 4, 50, 18],
      ],
    },
  ],
  [
    'bucket',
    {
      accepts: hasColor,
      ranges: [
        ['volumeMl', 50, 20000, 2000, 0],
        ['density', 0.1, 2, 1.2],
      ],
    },
  ],
  [
    'marker',
    {
      accepts: hasLoad,
      ranges: [
        ['capacityMl', 1, 500, 15, 1],
        ['seconds', 5, 3600, 150],
        ['widthCm', 0.1, 3, 0.6],
      ],
    },
  ],
  [
    'ink',
    {
      accepts: hasColor,
      ranges: [
        ['volumeMl', 5, 2000, 60, 0],
        ['density', 0.1, 2, 1.4],
      ],
    },
  ],
  ['bar', { accepts: ({ lengthM }) => numberOf(lengthM) > 0, ranges: [['lengthM', 0.25, 20, 2, 2]] }],
  ['misc', { accepts: () => true, ranges: [] }],
]);

/** Checks and orders an item list. The order decides the indices that strokes carry, so all sides use this. */
export function normalizeItems(list: unknown): ItemTables {
  const kept: PaintItem[] = [];
  const keys = new Set<string>();
  for (const entry of Array.isArray(list) ? list : []) {
    const item = normalizeItem(entry);
    if (!item || keys.has(item.key)) continue;
    keys.add(item.key);
    kept.push(item);
  }
  kept.sort((a, b) => a.sort - b.sort);

  const ofKind = <Kind extends PaintItem['kind']>(kind: Kind) =>
    kept.filter((item): item is Extract<PaintItem, { kind: Kind }> => item.kind === kind);
  const numbered = <Kind extends PaintItem['kind']>(kind: Kind) => {
    const items = ofKind(kind);
    items.forEach((item, index) => {
      item.index = index;
    });
    return items;
  };
  const caps = ofKind('cap').slice(0, MAX_CAPS);
  const capByIndex: (CapItem | null)[] = new Array(256).fill(null);
  caps.forEach((cap, slot) => {
    cap.slot = slot;
    cap.index = capWire(slot);
    capByIndex[cap.index] = cap;
  });
  const cans = numbered('can');
  const rollers = numbered('roller');
  const buckets = numbered('bucket');
  const markers = numbered('marker');
  const inks = numbered('ink');
  const bars = numbered('bar');
  const items = [...cans, ...caps, ...rollers, ...buckets, ...markers, ...inks, ...bars, ...numbered('misc')];
  return { items, cans, caps, rollers, buckets, markers, inks, bars, capByIndex };
}

function normalizeItem(entry: unknown): PaintItem | null {
  if (typeof entry !== 'object' || entry === null) return null;
  const { key, kind, sort, name, desc, stack, data } = entry as ItemInput;
  if (typeof key !== 'string' || key === '' || key.length > 32) return null;
  const rule = KINDS.get(kind);
  const given = typeof data === 'object' && data !== null ? (data as Data) : {};
  if (!rule?.accepts(given)) return null;
  const filled: Data = { ...given };
  for (const [field, min, max, fallback, decimals] of rule.ranges) {
    const value = numberOf(given[field]);
    const inRange = Number.isFinite(value) ? clamp(value, min, max) : fallback;
    filled[field] = decimals === undefined ? inRange : roundTo(inRange, decimals);
  }
  return {
    key,
    kind,
    sort: numberOf(sort) || 0,
    name: textOf(name).slice(0, 40) || key,
    desc: textOf(desc).slice(0, 200),
    stack: clamp(numberOf(stack) || 1, 1, 99),
    data: filled,
    index: 0,
  } as unknown as PaintItem;
}

/** The painting gear among the rows that the server sent, in their order; `normalizeItems` reads the values. */
export function itemsFromTypes(list: unknown): ItemInput[] {
  const items: ItemInput[] = [];
  for (const [sort, row] of (Array.isArray(list) ? list : []).entries()) {
    const gear = isRecord(row) && gearOf(row);
    if (gear) items.push({ key: row.code, sort, name: row.name, desc: '', stack: 1, ...gear });
  }
  return items;
}

function gearOf(row: Data): { kind: PaintItem['kind']; data: Data } | null {
  const { name: label, spray, roller } = row;
  const paint = () => ({ label, rgb: colorOf(row.color), volumeMl: row.canMl, density: row.canDensity });
  const load = () => ({
    label,
    capacityMl: row.rollerMl,
    seconds: row.rollerSec,
    widthCm: row.rollerWidth,
    toolCode: row.toolCode ?? roller,
  });
  if (spray === 'can') {
    const can = { pressureBar: row.canBar, flowMlPerS: row.canFlow, toolCode: row.toolCode ?? 'can' };
    return { kind: 'can', data: { ...paint(), ...can } };
  }
  if (spray === 'cap') return { kind: 'cap', data: { size: row.capSize, flowMult: row.capFlow } };
  if (roller === 'roller' || roller === 'marker') return { kind: roller, data: load() };
  if (roller === 'bar') return { kind: 'bar', data: { label, lengthM: row.barLen } };
  if (roller === 'ink' || roller === 'bucket') return { kind: roller, data: paint() };
  return null;
}

function colorOf(text: unknown): Rgb {
  return typeof text === 'string' && /^#[0-9a-f]{6}$/i.test(text) ? hexColor(text.slice(1)) : [128, 128, 128];
}

/** Bar: the pressure holds until the can is empty. */
export function canPressure(can: Pick<CanData, 'pressureBar'>, ml: number): number {
  return ml > 0 ? can.pressureBar : 0;
}

/** Flow byte of a can's stroke. */
export function flowByte(can: Pick<CanData, 'density'>, pressure: number): number {
  return toFlow(can.density * Math.min(1, pressure / REF_BAR));
}

/** Share of the full spray reach. */
export function reachFactor(pressure: number): number {
  return 0.6 + 0.4 * Math.min(1, pressure / REF_BAR);
}

/** Millilitres per second while the button is held. */
export function drainPerSec(can: Pick<CanData, 'flowMlPerS'>, capMult: number, pressure: number): number {
  return can.flowMlPerS * capMult * (pressure / REF_BAR);
}

/** Millilitres per second of wall contact. */
export function rollerDrainPerSec({ capacityMl, seconds }: Pick<LoadData, 'capacityMl' | 'seconds'>): number {
  return capacityMl / Math.max(1, seconds);
}

export const markerDrainPerSec = rollerDrainPerSec;

/** A roller lays thinner paint once less than a quarter of its load is left. */
export function rollerFlowByte(density: number, left: number): number {
  return toFlow(density * (0.45 + 0.55 * Math.min(1, Math.max(0, left) / 0.25)));
}

export function markerFlowByte(density: number, left: number): number {
  return toFlow(density * (0.6 + 0.4 * Math.min(1, Math.max(0, left) / 0.15)));
}

function toFlow(density: number): number {
  return Math.round(255 * Math.min(1, density / DENSITY_MAX));
}

/** Trader price of a cap; `fuel` is what is left of its life in seconds, none when it is new. */
export function capSellPrice(sell: number, fuel?: number | null): number {
  if (fuel === undefined || fuel === null) return sell;
  const left = clamp(fuel / CAP_LIFE_S, 0, 1);
  return Math.max(1, Math.round(sell * (left <= 0 ? 0.1 : 0.25 + 0.75 * left)));
}

/** What a roller or marker is loaded with, as text: colour and density. */
export function packPaint(rgb: readonly number[], density: number): string {
  const color = rgb.map((part) => part.toString(16).padStart(2, '0')).join('');
  return `${color}:${roundTo(density, 2)}`;
}

export function parsePaint(text: unknown): { rgb: Rgb; density: number } | null {
  const match = typeof text === 'string' && /^([0-9a-f]{6}):([0-9.]+)$/i.exec(text);
  if (!match) return null;
  return { rgb: hexColor(match[1]), density: clamp(Number(match[2]) || 1, 0.1, 2) };
}

function hexColor(hex: string): Rgb {
  const value = Number.parseInt(hex, 16);
  return [value >> 16, (value >> 8) & 255, value & 255];
}

/** Null counts as 0 here, as the server reads it, so an absent volume becomes the least one. */
function numberOf(value: unknown): number {
  return typeof value === 'object' && value !== null ? Number.NaN : Number(value);
}

function textOf(value: unknown): string {
  return value === undefined || value === null ? '' : String(value);
}

function isWhole(value: unknown, min: number, max: number): boolean {
  return Number.isInteger(value) && (value as number) >= min && (value as number) <= max;
}

function roundTo(value: number, decimals: number): number {
  const scale = 10 ** decimals;
  return Math.round(value * scale) / scale;
}

/** The default cans. */
export const CAN_COLORS: readonly [word: string, label: string, rgb: Rgb][] = [
  ['black', 'Black', [18, 18, 20]],
  ['white', 'White', [245, 245, 240]],
  ['red', 'Red', [220, 38, 38]],
  ['orange', 'Orange', [245, 130, 20]],
  ['yellow', 'Yellow', [250, 214, 30]],
  ['green', 'Green', [40, 170, 70]],
  ['cyan', 'Cyan', [30, 190, 220]],
  ['blue', 'Blue', [40, 80, 220]],
  ['purple', 'Purple', [140, 60, 200]],
  ['pink', 'Pink', [240, 80, 160]],
];

const SHOP_CAPS: [word: string, name: string, size: number, flowMult: number, desc: string][] = [
  ['skinny', 'Skinny Cap', 3, 0.5, 'Feine Linien und Details. Sparsam im Verbrauch.'],
  ['medium', 'Medium Cap', 8, 1, 'Der Allrounder für Flächen und Linien.'],
  ['fat', 'Fat Cap', 20, 2.2, 'Breiter Strahl für große Flächen. Verbraucht viel Farbe.'],
  [
    'zorar_calli',
    'ZORAR Calligraphy Cap',
    8,
    1.4,
    'Flache Feder für Kalligraphie: dicke und dünne Linien (Old English, Gothic).',
  ],
];

/** The gear while no catalogue has arrived. */
export const DEFAULT_ITEMS: readonly ItemInput[] = [
  ...CAN_COLORS.map(([word, label, rgb], sort) => ({
    key: `can:${word}`,
    kind: 'can',
    sort,
    name: `${label} Spray Can`,
    desc: 'Standard-Spraydose. Wählt diese Farbe für deinen Strich.',
    stack: 1,
    data: { label, rgb, volumeMl: 400, pressureBar: 7, density: 1, flowMlPerS: 0.8 },
  })),
  ...SHOP_CAPS.map(([word, name, size, flowMult, desc], slot) => ({
    key: `cap:${word}`,
    kind: 'cap',
    sort: 100 + slot,
    name,
    desc,
    stack: 1,
    data: { size, flowMult },
  })),
];
