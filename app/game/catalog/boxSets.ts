import type { Group } from 'three';
import { oBox, type Surface } from './primitives';

// Symmetric sets of equal boxes. Their order is part of the models that use them.

/** Two equal boxes at -x and x. */
export function sides(
  g: Group,
  w: number,
  h: number,
  d: number,
  m: Surface,
  x: number,
  y: number,
  z = 0,
): void {
  for (const side of [-x, x]) oBox(g, w, h, d, m, side, y, z);
}

/** Four equal boxes at ±x, ±z: legs, feet, posts. */
export function corners(
  g: Group,
  w: number,
  h: number,
  d: number,
  m: Surface,
  x: number,
  y: number,
  z: number,
): void {
  for (const end of [-z, z]) sides(g, w, h, d, m, x, y, end);
}
