import { isRecord } from '../reading';
import { toNumber } from '../sim/math';
import type { Message } from '../wire';

/** Litres that a can may lack and still counts as full. */
const BRIM = 0.05;

export interface Can {
  id: number | string;
  code: string;
  /** Litres in it, and litres it takes. */
  f: number;
  cap: number;
}

/** What the pump shows, as the server sent it last. */
export interface FuelReading {
  /** Dollars per litre, and for all that has flowed. */
  ppl: number;
  c: number;
  /** Litres that have flowed. */
  l: number;
  /** The player is on foot: only cans are filled. */
  foot: boolean;
  cans: readonly Can[];
  /** The vehicle's tank, litres. */
  f: number;
  cap: number;
}

export const isFull = ({ f, cap }: Can): boolean => f >= cap - BRIM;

export function readFuel({ ppl, c, l, foot, cans, f, cap }: Message): FuelReading {
  const rows = Array.isArray(cans) ? cans.filter(isRecord) : [];
  return {
    ppl: toNumber(ppl),
    c: toNumber(c),
    l: toNumber(l),
    foot: Boolean(foot),
    cans: rows.map((row) => ({
      id: row.id as Can['id'],
      code: String(row.code),
      f: toNumber(row.f),
      cap: toNumber(row.cap),
    })),
    f: toNumber(f),
    cap: toNumber(cap),
  };
}
