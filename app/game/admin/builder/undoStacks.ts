import type { PlacedPiece } from './pieces';

const MOST_STEPS = 200;

/** A piece that a stroke replaced, with the number it had. */
export type ReplacedPiece = PlacedPiece & { id?: number };

export type UndoEntry =
  /** The object stands; undoing deletes it. */
  | { a: 'add'; id: number; data: PlacedPiece }
  /** The object is gone; undoing places it again. */
  | { a: 'del'; id: number; data: PlacedPiece }
  /** A stroke: the pieces that stand, those they replaced, and all that stood in their cells then. Undoing swaps them. */
  | { a: 'road'; add: number[]; data: ReplacedPiece[]; beside: number[] };

/** What one administrator has done and taken back, and can take back and do again. */
export function createUndoStacks() {
  const bHist: UndoEntry[] = [];
  const bRedo: UndoEntry[] = [];

  /**
   * An answer may come after what it is about has gone again: then its step belongs before that one, since steps stand
   * as they were made, and can't be done again. True: it is the last.
   */
  function bPush(stack: UndoEntry[], entry: UndoEntry): boolean {
    const made = entry.a === 'road' ? entry.add : entry.a === 'add' ? [entry.id] : [];
    const after = bHist.findIndex((other) =>
      other.a === 'road'
        ? other.data.some(({ id = 0 }) => made.includes(id))
        : other.a === 'del' && made.includes(other.id),
    );
    if (after < 0) stack.push(entry);
    else if (stack === bHist) stack.splice(after, 0, entry);
    if (stack.length > MOST_STEPS) stack.shift();
    return after < 0;
  }

  function keep(isKept: (entry: UndoEntry) => boolean): void {
    for (const stack of [bHist, bRedo]) stack.splice(0, stack.length, ...stack.filter(isKept));
  }

  return {
    bHist,
    bRedo,
    bPush,
    /** Something new was done: what was taken back before it is lost. */
    begin(entry: UndoEntry): void {
      if (bPush(bHist, entry)) bRedo.length = 0;
    },
    /** What is placed again has a new number. */
    bRemap(old: number | undefined, id: number): void {
      if (old === undefined) return;
      for (const entry of [...bHist, ...bRedo]) {
        if (entry.a !== 'road') {
          if (entry.id === old) entry.id = id;
          continue;
        }
        const renew = (own: number) => (own === old ? id : own);
        entry.add = entry.add.map(renew);
        entry.beside = entry.beside.map(renew);
        for (const piece of entry.data) if (piece.id === old) piece.id = id;
      }
    },
    forget(forgotten: UndoEntry): void {
      keep((entry) => entry !== forgotten);
    },
    /** Somebody else has taken an object away: steps that were about it alone are done with. */
    strike(id: number): void {
      const entries = [...bHist, ...bRedo];
      // What an own stroke took away may come back with it.
      if (entries.some((entry) => entry.a === 'road' && entry.data.some((piece) => piece.id === id))) return;
      keep((entry) => {
        if (entry.a !== 'road') return entry.a === 'del' || entry.id !== id;
        if (!entry.add.includes(id)) return true;
        entry.add = entry.add.filter((own) => own !== id);
        return entry.add.length + entry.data.length > 0;
      });
    },
  };
}
