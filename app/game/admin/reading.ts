import { toNumber } from '../sim/math';

export const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : '';

/** A number, or nothing where none was sent. */
export const maybeNumber = (value: unknown): number | undefined =>
  value == null ? undefined : toNumber(value);
