import { clamp, toNumber } from './sim/math';

/** Reads a value from outside; undefined: unusable, it counts as missing. */
export type Read<T> = (value: unknown) => T | undefined;

/** An object, as opposed to a list or a plain value. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** What a server sends as null is missing. */
export function forgetNulls(record: Record<string, unknown>): void {
  for (const name in record) if (record[name] === null) record[name] = undefined;
}

export function isNumber(value: unknown): value is number {
  return typeof value === 'number' && Number.isFinite(value);
}

/** A finite number, also as text, brought between the limits. */
export function numberFrom(min: number, max: number): Read<number> {
  return (value) => {
    const number = typeof value === 'string' ? toNumber(value, Number.NaN) : value;
    return isNumber(number) ? clamp(number, min, max) : undefined;
  };
}

/** Whatever is true sets a flag: servers write 1 as well. */
export const readFlag: Read<boolean> = (value) =>
  value === undefined || value === null ? undefined : Boolean(value);

export function textUpTo(length: number): Read<string> {
  return (value) => (typeof value === 'string' ? value.slice(0, length) : undefined);
}

export function oneOf<T extends string>(choices: readonly T[]): Read<T> {
  return (value) => choices.find((choice) => choice === value);
}

/** What is unusable in a list is left out. */
export function listOf<T>(read: Read<T>, most: number): Read<T[]> {
  return (value) =>
    Array.isArray(value)
      ? value
          .slice(0, most)
          .map(read)
          .filter((entry) => entry !== undefined)
      : undefined;
}

/** More rows than most lists ever have, and few enough to be shown without a standstill. */
const MAX_ROWS = 2000;
/** For lists that grow with the players and the years: what is cut off would count as gone. */
export const ALL_ROWS = Number.POSITIVE_INFINITY;

/** What a list from outside holds, row by row; what is no record is left out. */
export function rowsOf<T>(list: unknown, read: (row: Record<string, unknown>) => T, most = MAX_ROWS): T[] {
  return listOf((row) => (isRecord(row) ? read(row) : undefined), most)(list) ?? [];
}

/** A record with the named fields as far as they are there and usable; others are not taken over. */
export function recordOf<T extends object>(
  fields: { readonly [K in keyof T]-?: Read<NonNullable<T[K]>> },
): Read<Partial<T>> {
  const names = Object.keys(fields) as (keyof T & string)[];
  return (value) => {
    if (!isRecord(value)) return undefined;
    const read: Partial<T> = {};
    for (const name of names) {
      const field = Object.hasOwn(value, name) ? fields[name](value[name]) : undefined;
      if (field !== undefined) read[name] = field;
    }
    return read;
  };
}
