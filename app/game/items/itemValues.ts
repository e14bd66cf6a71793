import { CAP_LIFE_S, CAP_WORN } from '../paint/itemDefs';
import { clamp } from '../sim/math';
import type { Stack } from './backpackGrid';
import type { TypeForm } from './itemTypes';

/** Share of paint left in a can, bucket or ink bottle. */
export function canFill({ ml }: Pick<Stack, 'ml'>, { data }: TypeForm): number {
  return ml === undefined ? 1 : clamp(ml / data.volumeMl, 0, 1);
}

/** Share of its load that a roller or marker holds. */
export function rollerFill({ ml }: Pick<Stack, 'ml'>, { data }: TypeForm): number {
  return clamp((ml ?? 0) / (data.capacityMl || 1), 0, 1);
}

/** Share of its life that a cap has left. */
export function capLife({ ml }: Pick<Stack, 'ml'>): number {
  return ml === undefined ? 1 : clamp(ml / CAP_LIFE_S, 0, 1);
}

export function capColor(life: number): string {
  if (life <= 0) return '#e5484d';
  return life <= CAP_WORN ? '#f5a524' : '#6fcf97';
}

/** Reads the seconds themselves: a share times 100 may land just above a whole per cent. */
export function capText({ ml }: Pick<Stack, 'ml'>): string {
  const seconds = clamp(ml ?? CAP_LIFE_S, 0, CAP_LIFE_S);
  if (seconds <= 0) return 'Clogged';
  return `${capLife({ ml }) <= CAP_WORN ? 'Worn ' : ''}${Math.ceil((seconds * 100) / CAP_LIFE_S)}%`;
}

/** Colour that a roller or marker is loaded with. */
export function paintCss({ paint }: Pick<Stack, 'paint'>): string | null {
  return paint && /^[0-9a-f]{6}:/i.test(paint) ? `#${paint.slice(0, 6)}` : null;
}

/** Colour in which a filled marker is shown. */
export function inkOf(
  { ml = 0, paint }: Pick<Stack, 'ml' | 'paint'>,
  { kind }: TypeForm,
): string | undefined {
  return (kind === 'marker' && ml > 0.05 && paintCss({ paint })) || undefined;
}

/** kg */
export function weightOf({ ml, qty }: Pick<Stack, 'ml' | 'qty'>, { kind, weight, data }: TypeForm): number {
  if (kind === 'can') return ((weight ?? 0.05) + 0.001 * (ml ?? data.volumeMl)) * qty;
  return (weight ?? 0.1) * qty;
}

/** What tells a stack from others of its type: its design, how full or how worn it is. Empty: it is as new. */
export function conditionOf(stack: Pick<Stack, 'ml' | 'label'>, type: TypeForm): string {
  const { label, ml } = stack;
  const { kind, data } = type;
  if (label) return label;
  if (ml === undefined || kind === 'bar' || (kind === 'misc' && !(data.tank > 0))) return '';
  if (kind === 'roller' || kind === 'marker') return percent(rollerFill(stack, type));
  const share = kind === 'misc' ? clamp(ml / data.tank, 0, 1) : canFill(stack, type);
  const text = kind === 'cap' ? capText(stack) : percent(share);
  return text === '100%' ? '' : text;
}

export const percent = (share: number): string => `${Math.round(share * 100)}%`;
