import { CylinderGeometry, type Group } from 'three';
import { sides } from '../boxSets';
import { disc, QUARTER, rot } from '../kitFrame';
import { oBox as bx, oCyl as cy, oPlane, put } from '../primitives';
import { atmUnit, B } from './frame';
import { txt } from './lettering';

// Every wall is a box of its own and the entrance a gap between them, so that players can walk in.

/** Bank hall with a columned porch. */
export function columnHall(g: Group): void {
  oPlane(g, 11.4, 8.4, B.floor, 0, 0.02, 0);
  oPlane(g, 3.1, 8.4, B.carpetG, 0, 0.025, 0);
  oPlane(g, 2.8, 8.4, B.carpet, 0, 0.03, 0);
  bx(g, 12, 4.2, 0.3, B.stone, 0, 2.1, -4.35);
  sides(g, 0.3, 4.2, 9, B.stone, 5.85, 2.1);

  for (const s of [-1, 1]) {
    bx(g, 0.7, 4.2, 0.3, B.stone, 5.65 * s, 2.1, 4.35);
    bx(g, 3.4, 0.9, 0.3, B.stoneD, 3.6 * s, 0.45, 4.35);
    bx(g, 3.3, 2.1, 0.06, B.glass, 3.6 * s, 1.95, 4.35);
    bx(g, 0.08, 2.1, 0.1, B.steelD, 3.6 * s, 1.95, 4.35);
    bx(g, 3.4, 1.2, 0.3, B.stone, 3.6 * s, 3.6, 4.35);
    bx(g, 0.5, 4.2, 0.3, B.stone, 1.65 * s, 2.1, 4.35);
  }
  bx(g, 2.8, 1.2, 0.3, B.stone, 0, 3.6, 4.35);
  bx(g, 2.8, 0.08, 0.34, B.gold, 0, 3.035, 4.35);
  sides(g, 0.08, 3.0, 0.34, B.gold, 1.4, 1.5, 4.35);
  sides(g, 0.05, 2.9, 1.3, B.glassD, 1.33, 1.5, 3.7);
  sides(g, 0.07, 0.08, 1.31, B.gold, 1.33, 2.92, 3.7);
  txt(g, 'BANK', 0, 3.25, 4.53, 0.16, B.goldL, 0.08);

  bx(g, 11.8, 0.12, 2.4, B.stoneD, 0, 0.06, 5.55);
  bx(g, 12.4, 0.06, 0.5, B.stoneD, 0, 0.03, 6.9);
  for (const x of [-4.6, -2.0, 2.0, 4.6]) {
    bx(g, 0.8, 0.25, 0.8, B.stoneD, x, 0.125, 5.9);
    cy(g, 0.3, 0.34, 3.65, B.stone, x, 2.075, 5.9);
    bx(g, 0.8, 0.3, 0.8, B.stoneD, x, 4.05, 5.9);
  }

  bx(g, 12.4, 0.3, 9.6, B.stoneD, 0, 4.35, 0);
  // A centimetre lower than the main roof, which it overlaps.
  bx(g, 11.8, 0.3, 2.3, B.stone, 0, 4.34, 5.5);
  sides(g, 0.2, 0.35, 9.6, B.stoneD, 6.1, 4.675);
  bx(g, 12.4, 0.35, 0.2, B.stoneD, 0, 4.675, -4.7);
  const pediment = rot(put(g, new CylinderGeometry(6.81, 6.81, 0.4, 3), B.stone, 0, 4.9, 6.45), -QUARTER);
  pediment.scale.z = 0.1175;
  disc(g, 0.35, B.gold, 0, 4.95, 6.7, 12, 0.05);
}

/** Modern branch with a glass front and a canopy over the entrance. */
export function branch(g: Group): void {
  oPlane(g, 7.5, 5.5, B.tileM, 0, 0.02, 0);
  bx(g, 8, 3.6, 0.25, B.concrete, 0, 1.8, -2.875);
  sides(g, 0.25, 3.6, 6, B.concrete, 3.875, 1.8);

  for (const s of [-1, 1]) {
    bx(g, 2.75, 0.3, 0.25, B.concreteD, 2.375 * s, 0.15, 2.875);
    bx(g, 2.75, 2.5, 0.06, B.glass, 2.375 * s, 1.55, 2.875);
    for (const x of [1.7, 2.4, 3.1]) bx(g, 0.06, 2.5, 0.12, B.steelD, x * s, 1.55, 2.875);
    bx(g, 0.08, 2.8, 0.14, B.steelL, 1.0 * s, 1.4, 2.875);
  }
  bx(g, 8.2, 0.8, 0.3, B.navy, 0, 3.2, 2.875);
  bx(g, 8.22, 0.05, 0.34, B.gold, 0, 2.82, 2.885);
  txt(g, 'BANK', 0, 2.95, 3.08, 0.12, B.signL, 0.05);

  bx(g, 8.4, 0.25, 6.4, B.concreteD, 0, 3.725, 0);
  // A centimetre lower and wider than the roof, which it overlaps.
  bx(g, 8.42, 0.2, 1.6, B.navyD, 0, 3.69, 3.7);
  sides(g, 0.08, 3.6, 0.08, B.steelD, 4.1, 1.8, 4.4);
}

export function atmBooth(g: Group): void {
  oPlane(g, 2.9, 2.4, B.tileM, 0, 0.02, 0);
  bx(g, 3.0, 2.8, 0.15, B.concrete, 0, 1.4, -1.1);
  sides(g, 0.06, 2.5, 2.3, B.glass, 1.468, 1.25, 0.05);
  for (const z of [1.2, -1.1]) sides(g, 0.1, 2.8, 0.1, B.steelD, 1.5, 1.4, z);
  atmUnit(g, -0.7, -0.65);
  atmUnit(g, 0.7, -0.65);
  bx(g, 3.2, 0.2, 2.6, B.navyD, 0, 2.9, 0);
  bx(g, 3.0, 0.1, 0.08, B.lampW, 0, 2.77, 0.9);
  txt(g, 'ATM', 0, 2.55, 1.22, 0.05, B.signL, 0.03);
}
