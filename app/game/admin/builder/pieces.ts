/** What the server needs to place an object, and to place it again. */
export interface PlacedPiece {
  kind: string;
  /** m */
  x: number;
  z: number;
  /** rad */
  rot: number;
  scale: number;
  /** Length factor; absent: 1. */
  len?: number;
  /** Height of a terrain piece, m. */
  hgt?: number;
  /** Height above the ground, m. */
  y?: number;
  /** Loot list of a container; 0: none. */
  loot?: number;
  /** The placed tile that it is a part of. */
  tile?: number;
}

/** Two places closer than this are one: the server may round, m. */
const SAME_PLACE = 0.02;

export function isSamePlace(a: PlacedPiece, b: PlacedPiece): boolean {
  return a.kind === b.kind && Math.abs(a.x - b.x) < SAME_PLACE && Math.abs(a.z - b.z) < SAME_PLACE;
}
