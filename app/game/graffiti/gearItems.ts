import { CAP_LIFE_S, type LoadData, parsePaint } from '../paint/itemDefs';
import { BARS, CAPS, type GearEntry, MARKERS, PALETTE, ROLLERS } from '../paint/paintGear';
import { clamp, piecesOf, toNumber } from '../sim/math';

/** What the gear reads of an item of the own inventory. */
export interface GearItem {
  id: number;
  code: string;
  qty?: unknown;
  slot?: string | null;
  /** Content in ml, or seconds of life of a cap; null: as new (rollers and markers: empty). */
  fuel?: unknown;
  paint?: unknown;
  label?: unknown;
  lock?: unknown;
}

export interface CanSlot {
  /** Item id; none while the default gear is in use. */
  id: number | undefined;
  /** Index of the colour in `PALETTE`. */
  pi: number;
  /** Rack place: 0 belongs to key 1, 9 to key 0. */
  key: number;
  ml: number;
  /** Level last agreed with the server. */
  sent: number;
  qty: number;
  /** The backpack has no room to take one can off the stack. */
  lock: boolean;
}

export interface CapEntry {
  id: number | undefined;
  /** Index in `CAPS`. */
  ci: number;
  /** Seconds of spraying left; caps of the default gear never wear. */
  ml: number | undefined;
  sent: number | undefined;
  max: number;
}

interface LoadEntry {
  id: number;
  /** Model of the tool in hand; empty: none to see. */
  toolCode: string;
  ml: number;
  sent: number;
  capacity: number;
  /** Time that a full load lasts. */
  seconds: number;
  /** Roller width, or diameter of the tip. */
  widthCm: number;
  rgb: readonly number[];
  density: number;
}

export interface RollerEntry extends LoadEntry {
  /** Index in `ROLLERS`. */
  ri: number;
}

export interface MarkerEntry extends LoadEntry {
  /** Index in `MARKERS`. */
  mi: number;
}

export interface StickerEntry {
  id: number;
  code: string;
  qty: number;
  label: string;
  /** Motif id; 0 when the item does not name it. */
  mid: number;
}

const MARKER_SLOTS = ['grenade', 'marker2', 'marker3'];

/** All cans of the inventory, by colour and then by item id. */
export function readCans(items: readonly GearItem[], current: readonly CanSlot[]): CanSlot[] {
  const cans = items.flatMap((item) => {
    const pi = PALETTE.findIndex(({ key }) => key === item.code);
    if (pi < 0) return [];
    const full = PALETTE[pi].can.volumeMl;
    const level = hasFuel(item) ? clamp(toNumber(item.fuel), 0, full) : full;
    const ml = mergeLevel(level, byId(current, item.id));
    return [{ id: item.id, pi, key: 0, ml, sent: level, qty: piecesOf(item.qty), lock: Boolean(item.lock) }];
  });
  return cans.sort((a, b) => a.pi - b.pi || a.id - b.id);
}

/** One cap of each kind: one that works before a clogged one, and the most worn of those first. */
export function readCaps(items: readonly GearItem[], current: readonly CapEntry[]): CapEntry[] {
  const kinds = new Map<number, CapEntry & { ml: number }>();
  for (const item of items) {
    const ci = CAPS.findIndex(({ key }) => key === item.code);
    if (ci < 0) continue;
    const life = hasFuel(item) ? clamp(toNumber(item.fuel), 0, CAP_LIFE_S) : CAP_LIFE_S;
    const cap = {
      id: item.id,
      ci,
      ml: mergeLevel(life, byId(current, item.id)),
      sent: life,
      max: CAP_LIFE_S,
    };
    const listed = kinds.get(ci);
    const works = cap.ml > 0;
    if (!listed || (works === listed.ml > 0 ? cap.ml < listed.ml : works)) kinds.set(ci, cap);
  }
  return [...kinds.values()].sort((a, b) => a.ci - b.ci);
}

export function readRoller(
  items: readonly GearItem[],
  current: RollerEntry | undefined,
): RollerEntry | undefined {
  for (const item of items) {
    const ri = ROLLERS.findIndex(({ key }) => key === item.code);
    if (ri < 0 || !item.slot) continue;
    return { ri, ...readLoad(item, ROLLERS[ri], current ? [current] : [], 'roller', [187, 187, 187], 1) };
  }
  return undefined;
}

/** Up to three markers, in the order of their slots. */
export function readMarkers(items: readonly GearItem[], current: readonly MarkerEntry[]): MarkerEntry[] {
  return MARKER_SLOTS.flatMap((slot) =>
    items.flatMap((item) => {
      const mi = MARKERS.findIndex(({ key }) => key === item.code);
      if (mi < 0 || item.slot !== slot) return [];
      return [{ mi, ...readLoad(item, MARKERS[mi], current, 'marker', [238, 241, 243], 1.4) }];
    }),
  );
}

/** Length of the longest telescope bar, m. */
export function readBar(items: readonly GearItem[]): number {
  return Math.max(0, ...items.map(({ code }) => BARS.find(({ key }) => key === code)?.data.lengthM ?? 0));
}

export function readStickers(items: readonly GearItem[]): StickerEntry[] {
  return items
    .filter(({ code, slot }) => slot === 'stickers' && /sticker/i.test(code) && !/paper|sheet/i.test(code))
    .map((item) => ({
      id: item.id,
      code: item.code,
      qty: piecesOf(item.qty),
      label: typeof item.label === 'string' ? item.label : '',
      mid: motifOf(item),
    }))
    .sort((a, b) => (String(a.id) < String(b.id) ? -1 : 1));
}

/** The motif of a finished sticker; 0 when the item does not name it. */
export function motifOf({ paint }: { paint?: unknown }): number {
  return Number(/^stk:(\d+)$/.exec(String(paint ?? ''))?.[1] ?? 0);
}

function readLoad(
  item: GearItem,
  { data }: GearEntry<LoadData>,
  current: readonly LoadEntry[],
  tool: string,
  rgb: readonly number[],
  density: number,
): LoadEntry {
  const level = clamp(toNumber(item.fuel), 0, data.capacityMl);
  const paint = parsePaint(item.paint);
  return {
    id: item.id,
    toolCode: data.toolCode ?? tool,
    ml: mergeLevel(level, byId(current, item.id)),
    sent: level,
    capacity: data.capacityMl,
    seconds: data.seconds,
    widthCm: data.widthCm,
    rgb: paint?.rgb ?? rgb,
    density: paint?.density ?? density,
  };
}

/** Paint that was used but not reported yet is not given back by an older level from the server. */
function mergeLevel(level: number, current: { ml?: number; sent?: number } | undefined): number {
  return current?.ml !== undefined && current.ml !== current.sent ? Math.min(current.ml, level) : level;
}

function byId<Entry extends { id: number | undefined }>(
  entries: readonly Entry[],
  id: number,
): Entry | undefined {
  return entries.find((entry) => entry.id === id);
}

const hasFuel = ({ fuel }: GearItem) => fuel !== null && fuel !== undefined;
