import type { Group } from 'three';
import { OM, OX } from '../../primitives';
import { bx, pl, rot, Z } from '../frame';
import { K, T } from './materials';
import { gableRoof } from './roofs';
import { bake } from './shapes';

/** Trapezoid sheet from x0 to x1 and y0 to y1, with ribs on both faces. */
function sheet(g: Group, x0: number, x1: number, y0: number, y1: number): void {
  const y = (y0 + y1) / 2;
  bx(g, x1 - x0, y1 - y0, T, K.trapez, (x0 + x1) / 2, y, 0);
  for (let x = x0 + 0.25; x < x1 - 0.1; x += 0.5) {
    for (const s of [-1, 1]) bx(g, 0.12, y1 - y0, 0.05, K.trapezD, x, y, s * (T / 2 + 0.02));
  }
}

function plinth(g: Group, x0: number, x1: number): void {
  bx(g, x1 - x0, 0.7, T + 0.06, K.sockel, (x0 + x1) / 2, 0.35, 0);
}

/** A hall wall 4 m wide and 5 m high; the gate is an opening of 4 × 4 m for a roll gate. */
export function hallWall(kind: 'solid' | 'door' | 'gate' | 'win') {
  return (g: Group): void => {
    if (kind === 'solid') {
      plinth(g, -2, 2);
      sheet(g, -2, 2, 0.7, 5);
    }
    if (kind === 'door') {
      plinth(g, -2, -1);
      plinth(g, 1, 2);
      sheet(g, -2, -1, 0.7, 5);
      sheet(g, 1, 2, 0.7, 5);
      sheet(g, -1, 1, 2.4, 5);
      for (const x of [-1, 1]) bx(g, 0.1, 2.4, T + 0.08, Z.steelD, x, 1.2, 0);
      bx(g, 2.1, 0.1, T + 0.08, Z.steelD, 0, 2.4, 0);
    }
    if (kind === 'gate') sheet(g, -2, 2, 4.0, 5);
    if (kind === 'win') {
      plinth(g, -2, 2);
      sheet(g, -2, 2, 0.7, 3.0);
      sheet(g, -2, 2, 4.4, 5);
      bx(g, 3.9, 1.4, 0.06, Z.glass, 0, 3.7, 0);
      for (const x of [-1.95, -1.0, 0, 1.0, 1.95]) bx(g, 0.06, 1.4, T + 0.04, Z.steelD, x, 3.7, 0);
      for (const y of [3.0, 4.4]) bx(g, 3.96, 0.06, T + 0.04, Z.steelD, 0, y, 0);
    }
    bx(g, 4.04, 0.14, T + 0.08, K.trapezD, 0, 5.07, 0);
  };
}

export function hallCorner(g: Group): void {
  bx(g, 0.6, 5.1, 0.6, K.sockel, 0, 2.55, 0);
  bx(g, 0.7, 0.12, 0.7, K.trapezD, 0, 5.16, 0);
}

/** A steel column of H section for the inside of a hall. */
export function hallPillar(g: Group): void {
  for (const z of [-0.13, 0.13]) bx(g, 0.3, 5.0, 0.04, Z.steel, 0, 2.5, z);
  bx(g, 0.04, 5.0, 0.22, Z.steel, 0, 2.5, 0);
  bx(g, 0.5, 0.05, 0.5, Z.steelD, 0, 0.025, 0);
  bx(g, 0.45, 0.05, 0.45, Z.steelD, 0, 5.02, 0);
}

/** A whole hall of 20 × 12 m: door in front, gate on the +x side. */
export function hallFull(g: Group): void {
  const columns = [-8, -4, 0, 4, 8];
  pl(g, 19.4, 11.4, OX.concG, 0, 0.02, 0);
  for (const [i, kind] of (['win', 'solid', 'door', 'solid', 'win'] as const).entries()) {
    bake(g, hallWall(kind), columns[i], 6);
  }
  for (const [i, kind] of (['win', 'solid', 'win', 'solid', 'win'] as const).entries()) {
    bake(g, hallWall(kind), columns[i], -6, Math.PI);
  }
  for (const z of [-4, 4]) bake(g, hallWall('solid'), 10, z, Math.PI / 2);
  bake(g, hallWall('gate'), 10, 0, Math.PI / 2);
  for (const z of [-4, 0, 4]) bake(g, hallWall('solid'), -10, z, -Math.PI / 2);
  for (const x of [-10, 10]) for (const z of [-6, 6]) bake(g, hallCorner, x, z);
  gableRoof(g, 20, 12, 2.2, K.blechG, K.trapez, 5);
}

/** A steel carport of half size hx × hz with posts at `xs`; its roof falls a little towards +z. */
export function carportFlat(hx: number, hz: number, xs: readonly number[]) {
  const roof = (z: number) => 2.58 - 0.04 * z;
  const rows = [-hz + 0.12, hz - 0.12];
  return (g: Group): void => {
    pl(g, 2 * hx, 2 * hz, OX.concG, 0, 0.02, 0);
    for (const x of xs) for (const z of rows) bx(g, 0.16, roof(z), 0.16, Z.steelD, x, roof(z) / 2, z);
    for (const z of rows) bx(g, 2 * hx - 0.1, 0.16, 0.12, Z.steelD, 0, roof(z) - 0.1, z);
    rot(bx(g, 2 * hx + 0.4, 0.1, 2 * hz + 0.5, K.blechG, 0, 2.58, 0), 0.04);
  };
}

/** A wooden carport for two cars under a closed gable roof. */
export function carportGable(g: Group): void {
  pl(g, 6.4, 5.8, OX.concG, 0, 0.02, 0);
  for (const x of [-3.05, 0, 3.05]) {
    for (const z of [-2.75, 2.75]) bx(g, 0.2, 2.55, 0.2, K.holz, x, 1.275, z);
    bx(g, 0.2, 0.2, 5.8, K.holzD, x, 2.45, 0);
  }
  for (const z of [-2.75, 2.75]) bx(g, 6.4, 0.16, 0.16, K.holzD, 0, 2.47, z);
  gableRoof(g, 6.4, 5.8, 1.2, OM.roof, K.holz, 2.55);
}
