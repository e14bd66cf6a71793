import type { CatalogEntry } from '../../catalog/types';
import { clamp, toNumber } from '../../sim/math';

export type BuilderMode = 'world' | 'loot';
export type BuilderTool =
  | 'place'
  | 'delete'
  | 'delterr'
  | 'wipe'
  | 'wipeobj'
  | 'road'
  | 'pfcap'
  /** Gives containers a loot list; in loot mode only. */
  | 'lassign';

/** What the builder has in hand and how it places it. Kept while it is closed. */
export interface BuilderState {
  bMode: BuilderMode;
  bTool: BuilderTool;
  /** Kind key of the object in hand; empty: none. */
  bKind: string;
  /** rad, 0 to below 2π. */
  bRot: number;
  bScale: number;
  /** Along the object's own x axis. */
  bLen: number;
  /** Height of the next terrain piece, m. */
  bHgt: number;
  /** Height above what the object stands on, m. */
  bLift: number;
  bSnap: boolean;
  /** m; 0: the tile's own edge. */
  bSnapStep: number;
  bStack: boolean;
  bAdj: boolean;
  /** The pointer is over a panel, or an editor covers the city. */
  bOverPanel: boolean;
  /** Loot list of new containers; 0: none. */
  lbSel: number;
}

export const SCALES = [0.5, 3] as const;
export const LENGTHS = [0.1, 6] as const;
export const LIFTS = [0, 40] as const;
export const TURN = 2 * Math.PI;
const FINE_TURN = Math.PI / 12;
const WHEEL_STEP = 0.05;

export function newState(): BuilderState {
  return {
    ...{ bMode: 'world', bTool: 'place', bKind: '', bRot: 0, bScale: 1, bLen: 1, bHgt: 2.5, bLift: 0 },
    ...{ bSnap: true, bSnapStep: 1, bStack: true, bAdj: true, bOverPanel: false, lbSel: 0 },
  };
}

export const inHundredths = (value: number) => Math.round(value * 100) / 100;
export const degreesOf = (rot: number) => Math.round((rot * 180) / Math.PI) % 360;

/** What decides how a kind can be placed. */
export interface KindRules {
  catalog: ReadonlyMap<string, CatalogEntry>;
  isTerrain(kind: string): boolean;
}

/** Tiles and terrain have the length that they have. */
export function bLenOk({ catalog, isTerrain }: KindRules, kind: string): boolean {
  const entry = catalog.get(kind);
  return !entry?.grid && !entry?.pf && !isTerrain(kind);
}

export const bLenFor = (rules: KindRules, { bLen }: Pick<BuilderState, 'bLen'>, kind: string) =>
  bLenOk(rules, kind) ? bLen : 1;

/** A notch of the wheel with its keys; `way` 1 or −1. */
export function turnWheel(
  state: BuilderState,
  { catalog }: KindRules,
  way: 1 | -1,
  { shiftKey, altKey }: Pick<WheelEvent, 'shiftKey' | 'altKey'>,
): void {
  if (shiftKey) state.bScale = clamp(inHundredths(state.bScale + WHEEL_STEP * way), ...SCALES);
  else if (altKey) state.bLen = clamp(inHundredths(state.bLen + WHEEL_STEP * way), ...LENGTHS);
  else {
    const entry = catalog.get(state.bKind);
    const step = entry?.grid || entry?.pf ? TURN / 4 : FINE_TURN;
    state.bRot = ((Math.round(state.bRot / step) + way) * step + TURN) % TURN;
  }
}

/** How objects of one kind were placed last time: degrees, factors, metres. */
export interface Preset {
  r?: unknown;
  s?: unknown;
  l?: unknown;
  y?: unknown;
  /** Of terrain kinds only. */
  h?: unknown;
}

export const B_DEFAULT: Preset = { r: 0, s: 1, l: 1, y: 0 };

export function bApplyVals(state: BuilderState, { r, s, l, y, h }: Preset, isTerrain: boolean): void {
  state.bRot = ((((toNumber(r) % 360) + 360) % 360) * Math.PI) / 180;
  state.bScale = clamp(toNumber(s, 1), ...SCALES);
  state.bLen = clamp(toNumber(l, 1), ...LENGTHS);
  state.bLift = inHundredths(clamp(toNumber(y), ...LIFTS));
  if (h !== undefined && isTerrain) state.bHgt = toNumber(h, state.bHgt);
}

export function presetOf(state: BuilderState, isTerrain: boolean): Preset {
  const { bRot, bScale, bLen, bLift, bHgt } = state;
  const [s, l, y] = [bScale, bLen, bLift].map(inHundredths);
  return { r: degreesOf(bRot), s, l, y, ...(isTerrain && { h: bHgt }) };
}
