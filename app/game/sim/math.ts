export function clamp(value: number, min: number, max: number): number {
  return Math.max(min, Math.min(max, value));
}

export function lerp(from: number, to: number, share: number): number {
  return from + (to - from) * share;
}

/** A soft ramp from 0 at or below `from` to 1 at or above `to`. */
export function smooth(from: number, to: number, value: number): number {
  const share = clamp((value - from) / (to - from), 0, 1);
  return share * share * (3 - 2 * share);
}

/** The short way round from one angle to another, −π to π. */
export function angleDiff(from: number, to: number): number {
  return Math.atan2(Math.sin(to - from), Math.cos(to - from));
}

/** A number from outside: what is not a finite number becomes the fallback. */
export function toNumber(value: unknown, fallback = 0): number {
  const number = typeof value === 'string' && value.trim() === '' ? Number.NaN : Number(value ?? Number.NaN);
  return Number.isFinite(number) ? number : fallback;
}

/** Pieces in a stack as the server tells them; it leaves out a single one. */
export const piecesOf = (qty: unknown): number => Math.trunc(toNumber(qty)) || 1;
