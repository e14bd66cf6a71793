import { r4, rounded } from '../../models/partMath';
import { MAX_PARTS, type Part, type PartGroup, type Shape } from '../../models/types';
import { clamp } from '../../sim/math';
import type { EditKind } from './data';
import { only, type Selection, several } from './selection';

/** Changes of part lists: each gives a new list, and what is chosen in it. */

export const NICE: Readonly<Record<Shape, string>> = {
  box: 'Box',
  cyl: 'Zylinder',
  sph: 'Kugel',
  dome: 'Halbkugel',
  wedge: 'Keil',
  tube: 'Rohr',
  torus: 'Ring',
};

export const TOO_MANY = `Zu viele Teile (höchstens ${MAX_PARTS} pro Modell).`;

export interface Arranged {
  parts: readonly Part[];
  selection: Selection;
}

export const shapeName = (part: Part) => NICE[part.s ?? 'box'] ?? '';
export const partName = (part: Part | undefined) => (part ? part.n || shapeName(part) : '') || 'Teil';

/** Items and tools lie in a hand. */
export const isSmall = (kind: EditKind) => kind === 'item' || kind === 'tool';

interface Start {
  edge: number;
  y: number;
  /** Length of a cylinder, and of a tube or ring. */
  long: number;
  flat: number;
  /** How far above the chosen part. */
  above: number;
}

const STARTS: Partial<Record<EditKind, Start>> = {
  item: { edge: 0.05, y: 0, long: 0.12, flat: 0.025, above: 0.03 },
  tool: { edge: 0.03, y: 0, long: 0.08, flat: 0.015, above: 0.03 },
  prop: { edge: 1, y: 0.5, long: 1, flat: 0.5, above: 0.5 },
};
const USUAL_START: Start = { edge: 0.2, y: 1, long: 0.2, flat: 0.1, above: 0.1 };

/** A part as it starts, above the chosen one. */
export function newPart(kind: EditKind, s: Shape, chosen?: Part): Part {
  const { edge, y, long, flat, above } = STARTS[kind] ?? USUAL_START;
  const sz = s === 'cyl' ? long : s === 'tube' || s === 'torus' ? flat : edge;
  const at = chosen
    ? { x: chosen.x ?? 0, y: r4((chosen.y ?? 0) + above), z: chosen.z ?? 0 }
    : { x: 0, y, z: 0 };
  return { n: NICE[s], s, c: '#8b93a6', ...at, sx: edge, sy: edge, sz, rx: 0, ry: 0, rz: 0 };
}

/** New parts at the end, all of them chosen; nothing: there is no room for all. */
export function appended(parts: readonly Part[], more: readonly Part[]): Arranged | undefined {
  const count = parts.length + more.length;
  if (count > MAX_PARTS) return undefined;
  const added = more.map((_, index) => parts.length + index);
  return { parts: [...parts, ...more], selection: several(added, count - 1) };
}

export function withoutPart(parts: readonly Part[], index: number, { active }: Selection): Arranged {
  const left = parts.filter((_, place) => place !== index);
  return { parts: left, selection: only(Math.min(active, left.length - 1)) };
}

/** Afterwards the part that has moved up into the first gap is chosen. */
export function withoutChosen(parts: readonly Part[], chosen: readonly number[]): Arranged {
  const left = parts.filter((_, place) => !chosen.includes(place));
  return { parts: left, selection: only(Math.min(chosen[0], left.length - 1)) };
}

export function copyOf(part: Part): Part {
  return { ...structuredClone(part), n: `${partName(part)} Kopie`, x: r4((part.x ?? 0) + 0.03) };
}

/** Its reflection in the plane x = 0. */
export function mirrored(part: Part): Part {
  const { x = 0, ry = 0, rz = 0 } = part;
  return { ...structuredClone(part), n: `${partName(part)} gespiegelt`, x: 0 - x, ry: 0 - ry, rz: 0 - rz };
}

/** Fields of the chosen parts changed; the others stay the same records. */
export function changedParts(
  parts: readonly Part[],
  chosen: readonly number[],
  change: (part: Part) => Part,
): Part[] {
  const isChosen = new Set(chosen);
  return parts.map((part, index) => (isChosen.has(index) ? change(part) : part));
}

/** A part with a field set, or taken off where it says nothing. */
export function withField<K extends keyof Part>(part: Part, field: K, value: Part[K] | undefined): Part {
  const { [field]: _, ...rest } = part;
  return value === undefined ? rest : { ...part, [field]: value };
}

export interface WheelPlan {
  /** cm */
  diameter: number;
  width: number;
  /** Each makes two spokes. */
  spokes: number;
  group?: PartGroup;
}

/** A wheel that stands on the ground; its axle is the X axis. */
export function wheelParts({ diameter, width, spokes, group }: WheelPlan): Part[] {
  const d = clamp(diameter || 60, 2, 300) / 100;
  const w = clamp(width || 12, 1, 100) / 100;
  const wall = 0.22;
  const shared: Part = { x: 0, y: d / 2, z: 0, rx: 0, ry: 0, rz: 0, ...(group && { g: group }) };
  const metal = '#9aa0ad';
  return [
    { n: 'Reifen', s: 'tube' as const, c: '#17181c', sx: d, sy: d, sz: w, th: wall, ...shared, ry: 90 },
    {
      n: 'Nabe',
      s: 'cyl' as const,
      c: metal,
      sx: 0.16 * d,
      sy: 0.16 * d,
      sz: 1.2 * w,
      sg: 8,
      ...shared,
      ry: 90,
    },
    ...Array.from({ length: Math.round(clamp(spokes || 0, 0, 8)) }, (_, index) => ({
      ...{ n: `Speiche ${index + 1}`, s: 'box' as const, c: metal, ...shared },
      ...{ sx: Math.max(0.005, 0.25 * w), sy: Math.max(0.005, 0.04 * d), sz: d * (1 - wall) + 0.01 },
      rx: (index * 180) / Math.round(clamp(spokes, 0, 8)),
    })),
  ].map((part) => rounded<Part>(part));
}
