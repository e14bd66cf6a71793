import { toNumber } from '../sim/math';
import { isRecord } from '../wire';

/** What a list from the server holds, row by row; what is no row is left out. */
export function rowsOf<T>(list: unknown, read: (row: Record<string, unknown>) => T): T[] {
  return Array.isArray(list) ? list.filter(isRecord).map(read) : [];
}

export const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : '';

/** A number, or nothing where none was sent. */
export const maybeNumber = (value: unknown): number | undefined =>
  value == null ? undefined : toNumber(value);
