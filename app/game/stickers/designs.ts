import { rowsOf } from '../reading';
import { toNumber } from '../sim/math';

/** A saved design as the server lists it. */
export interface DesignEntry {
  id: number;
  name: string;
  strokes: number;
  /** Edge that it is drawn on, m; missing in some old ones. */
  sizeM?: number;
}

export function readDesigns(list: readonly unknown[]): DesignEntry[] {
  return rowsOf(list, ({ id, name, strokes, sizeM }) => ({
    id: toNumber(id),
    name: String(name ?? ''),
    strokes: toNumber(strokes),
    sizeM: toNumber(sizeM) || undefined,
  }));
}
