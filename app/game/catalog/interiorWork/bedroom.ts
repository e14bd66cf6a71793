/*
 * Builds the beds and bedroom storage and lists them as catalog entries under one category. It
 * shares the materials and the drawer helper with the home furnishing, so a change to drawers
 * alters the nightstand and the dresser too. Heights are stacked by hand from the floor up.
 */
import type { Group } from 'three';
import { corners, sides } from '../boxSets';
import { drawers, N } from '../interiorHome/frame';
import { entriesOf } from '../kitFrame';
import { oBox as bx } from '../primitives';
import type { CatalogEntry } from '../types';

// Beds lie along x, the head at -x.

function doubleBed(g: Group): void {
  bx(g, 2.05, 0.28, 1.65, N.woodD, 0, 0.24, 0);
  bx(g, 1.95, 0.22, 1.55, N.pillow, 0.02, 0.49, 0);
  // The blanket sinks 1 cm into the mattress and hangs 1.5 cm over each side. It starts at x -0.5,
  // clear of the pillows, which end at -0.605.
  bx(g, 1.5, 0.06, 1.58, N.fab1, 0.25, 0.62, 0);
  for (const z of [-0.4, 0.4]) bx(g, 0.35, 0.12, 0.6, N.pillow, -0.78, 0.66, z);
  bx(g, 0.08, 0.9, 1.7, N.wood, -1.03, 0.55, 0);
  bx(g, 0.08, 0.5, 1.7, N.wood, 1.03, 0.35, 0);
}

function bunkBed(g: Group): void {
  corners(g, 0.06, 1.75, 0.06, N.steelD, 1.0, 0.875, 0.45);
  for (const y of [0.35, 1.2]) {
    bx(g, 2.0, 0.05, 0.9, N.steel, 0, y, 0);
    // Half a base, 0.025, plus half a mattress, 0.06, makes 0.085, so the mattress rests on the
    // base.
    bx(g, 1.9, 0.12, 0.85, N.fabG, 0, y + 0.085, 0);
    bx(g, 0.4, 0.1, 0.5, N.pillow, -0.7, y + 0.2, 0);
  }
  // Only the upper bunk has a guard rail, from 1.3 to 1.5, and only on the +z side.
  bx(g, 2.0, 0.2, 0.04, N.steelD, 0, 1.4, 0.45);
  // The ladder is at the foot end, away from the pillows, with rungs from 0.3 to 1.14.
  for (let i = 0; i < 4; i++) bx(g, 0.04, 0.03, 0.4, N.steel, 1.05, 0.3 + 0.28 * i, 0.2);
  bx(g, 0.04, 0.9, 0.04, N.steel, 1.05, 0.8, 0);
}

function crib(g: Group): void {
  corners(g, 0.05, 1.0, 0.05, N.woodL, 0.6, 0.5, 0.35);
  bx(g, 1.2, 0.04, 0.7, N.woodL, 0, 0.3, 0);
  bx(g, 1.1, 0.1, 0.62, N.pillow, 0, 0.37, 0);
  for (const z of [-0.35, 0.35]) {
    // Nine bars at 0.125 run from -0.5 to 0.5; their tops end inside the rail.
    for (let i = 0; i < 9; i++) bx(g, 0.02, 0.45, 0.02, N.woodL, -0.5 + 0.125 * i, 0.75, z);
    bx(g, 1.2, 0.04, 0.04, N.woodL, 0, 0.98, z);
  }
  sides(g, 0.04, 0.5, 0.7, N.woodL, 0.6, 0.75);
}

const bedroom = entriesOf('Schlafen');
const bedroomProp = entriesOf('Schlafen', { nomap: true });

export const BEDROOM: readonly CatalogEntry[] = [
  bedroom('in_bed_double', 'Doppelbett', 1.4, doubleBed),
  bedroom('in_bunk', 'Etagenbett', 1.3, bunkBed),
  bedroomProp('in_nightstand', 'Nachttisch', 0.3, (g) => {
    bx(g, 0.45, 0.5, 0.4, N.wood, 0, 0.27, 0);
    bx(g, 0.48, 0.03, 0.43, N.woodD, 0, 0.535, 0);
    corners(g, 0.04, 0.03, 0.04, N.woodD, 0.19, 0.015, 0.15);
    // Two fronts between 0.1 and 0.48, with middles at 0.195 and 0.385.
    drawers(g, 2, 0.4, 0.1, 0.38, N.woodD, 0.205);
  }),
  bedroom('in_dresser', 'Kommode', 0.7, (g) => {
    bx(g, 1.1, 0.85, 0.5, N.wood, 0, 0.45, 0);
    bx(g, 1.14, 0.04, 0.54, N.woodD, 0, 0.88, 0);
    corners(g, 0.05, 0.05, 0.05, N.woodD, 0.5, 0.025, 0.2);
    drawers(g, 3, 1.0, 0.08, 0.76, N.woodD, 0.255);
  }),
  bedroomProp('in_mattress', 'Matratze am Boden (dreckig)', 1.1, (g) => {
    bx(g, 1.9, 0.14, 0.95, N.cream, 0, 0.07, 0);
    bx(g, 1.2, 0.04, 0.9, N.fabG, 0.3, 0.16, 0);
    bx(g, 0.45, 0.1, 0.5, N.pillow, -0.65, 0.19, 0);
    bx(g, 0.3, 0.005, 0.3, N.soil, 0.1, 0.145, 0.2);
  }),
  bedroom('in_crib', 'Kinderbett', 0.8, crib),
  bedroomProp('in_suitcase', 'Koffer (Stapel)', 0.5, (g) => {
    bx(g, 0.7, 0.22, 0.45, N.brown, 0, 0.11, 0);
    // The last argument moves both fittings to the front face, at z 0.225.
    sides(g, 0.04, 0.2, 0.02, N.brass, 0.2, 0.11, 0.235);
    bx(g, 0.2, 0.03, 0.04, N.black, 0, 0.235, 0);
    bx(g, 0.55, 0.2, 0.35, N.fabB, 0.02, 0.32, 0);
    bx(g, 0.2, 0.03, 0.04, N.black, 0.02, 0.44, 0);
  }),
];
