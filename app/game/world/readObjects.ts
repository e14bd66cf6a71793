import { isRecord } from '../reading';
import { toNumber } from '../sim/math';
import type { PlacedObject } from '../sim/types';
import { isWithinLimits } from './objectLimits';

const MAY_BE_MISSING = ['r', 's', 'ln', 'y', 'h'] as const;

/** Placed objects as the server sends them. Numbers may arrive as text, and null stands for what is missing. */
export function readObjects(list: readonly unknown[]): PlacedObject[] {
  return list.filter(isRecord).map(readObject).filter(isWithinLimits);
}

function readObject({ id, k, x, z, l, p, ...more }: Record<string, unknown>): PlacedObject {
  const read: PlacedObject = { id: toNumber(id), k: String(k), x: toNumber(x), z: toNumber(z) };
  for (const field of MAY_BE_MISSING) if (isThere(more[field])) read[field] = toNumber(more[field]);
  if (isThere(l)) read.l = l as PlacedObject['l'];
  if (isThere(p)) read.p = p;
  return read;
}

const isThere = (value: unknown) => value !== undefined && value !== null;
