import { TUBE_FL_MAT, TUBE_MAT } from '../dayMaterials';
import { entriesOf, QUARTER } from '../kitFrame';
import { OM, OX } from '../primitives';
import type { CatalogEntry } from '../types';
import { indHighbay, indTube2 } from './ceilingLamps';
import { bx, co, cy, gable, ic, pl, rot, Z } from './frame';

const building = entriesOf('Bauten');

const ceilingLamp = entriesOf('Industrie', { nomap: true });

/** Whole buildings, and the ceiling lamps for their halls. Those with a `foot` can be entered. */
export const CATALOG_BUILDINGS: readonly CatalogEntry[] = [
  building(
    'garage',
    'Garage (offen)',
    3.6,
    (g) => {
      pl(g, 5.6, 4.7, OM.concrete, 0, 0.02, 0);
      bx(g, 6, 2.8, 0.3, Z.plaster, 0, 1.4, -2.4);
      for (const x of [-2.85, 2.85]) bx(g, 0.3, 2.8, 5, Z.plaster, x, 1.4, 0);
      bx(g, 6.3, 0.2, 5.3, OM.roof, 0, 2.9, 0);
    },
    { foot: [0, 0, 2.85, 2.4], roofMin: 2.75 },
  ),
  building(
    'warehouse',
    'Lagerhalle',
    8,
    (g) => {
      pl(g, 11.6, 7.6, OM.concrete, 0, 0.02, 0);
      bx(g, 12, 4.5, 0.3, Z.cGrey, 0, 2.25, -4);
      for (const x of [-6, 6]) bx(g, 0.3, 4.5, 8, Z.cGrey, x, 2.25, 0);
      for (const x of [-4, 4]) bx(g, 4, 4.5, 0.3, Z.cGrey, x, 2.25, 4);
      bx(g, 4, 0.5, 0.3, Z.cGreyD, 0, 4.25, 4);
      for (const x of [-4.8, -2.4, 0, 2.4, 4.8]) bx(g, 0.1, 4.55, 0.34, Z.cGreyD, x, 2.25, -4);
      bx(g, 12.4, 0.3, 8.4, Z.steelD, 0, 4.65, 0);
    },
    { foot: [0, 0, 5.85, 3.85], roofMin: 4.45 },
  ),
  ceilingLamp('ind_tube2', 'Industrie-Leuchtstoffröhre 2x (Decke)', 0.9, indTube2(TUBE_MAT)),
  ceilingLamp('ind_tube2_fl', 'Industrie-Leuchtstoffröhre 2x (defekt flackernd)', 0.9, indTube2(TUBE_FL_MAT)),
  ceilingLamp('ind_highbay', 'Industrie-Hallenstrahler (LED, Decke)', 0.6, indHighbay),
  building(
    'barn',
    'Scheune',
    6.5,
    (g) => {
      pl(g, 9.6, 6.6, OM.plank, 0, 0.02, 0);
      bx(g, 10, 3.6, 0.3, Z.rustD, 0, 1.8, -3.5);
      for (const x of [-4.85, 4.85]) bx(g, 0.3, 3.6, 7, Z.rustD, x, 1.8, 0);
      for (const x of [-3.5, 3.5]) bx(g, 3, 3.6, 0.3, Z.rustD, x, 1.8, 3.5);
      bx(g, 4, 1.2, 0.3, Z.rustD, 0, 3.0, 3.5);
      gable(g, 10, 7.6, OM.roof, 2.4).position.y = 3.6;
      for (const x of [-1.9, 1.9]) bx(g, 0.2, 2.5, 0.35, Z.woodD, x, 1.25, 3.5);
    },
    { foot: [0, 0, 4.85, 3.4], roofMin: 3.4 },
  ),
  building('bunker', 'Betonbunker', 3.6, (g) => {
    bx(g, 6, 2.4, 4, OM.concrete, 0, 1.2, 0);
    bx(g, 6.3, 0.3, 4.3, OM.rock2, 0, 2.55, 0);
    bx(g, 3, 0.3, 0.1, OM.dark, 0, 1.7, 2.02);
    bx(g, 1.2, 1.8, 0.1, OM.dark, 2.0, 0.9, 2.02);
  }),
  building('ruin_house', 'Hausruine', 5.2, (g) => {
    pl(g, 7.7, 5.7, OX.floorW, 0, 0.02, 0);
    bx(g, 8, 3.2, 0.3, Z.brick, 0, 1.6, -2.85);
    bx(g, 0.3, 2.2, 6, Z.brick, -3.85, 1.1, 0);
    bx(g, 0.3, 1.2, 3, Z.brickD, 3.85, 0.6, 1.5);
    bx(g, 0.3, 3.0, 3, Z.brick, 3.85, 1.5, -1.5);
    bx(g, 2.5, 1.3, 0.3, Z.brickD, -2.7, 0.65, 2.85);
    bx(g, 2.0, 2.4, 0.3, Z.brick, 2.9, 1.2, 2.85);
    for (let i = 0; i < 6; i++) {
      ic(g, 0.2 + 0.1 * (i % 3), Z.brickD, -1.5 + 0.7 * i, 0.12, 0.4 + 0.8 * (i % 2), 1, 0.6, 1);
    }
  }),
  building('guard_booth', 'Wachhäuschen', 1.8, (g) => {
    bx(g, 2.2, 2.6, 2.2, Z.cGrey, 0, 1.3, 0);
    bx(g, 2.5, 0.15, 2.5, Z.steelD, 0, 2.68, 0);
    bx(g, 1.6, 0.9, 0.05, Z.glass, 0, 1.7, 1.12);
    bx(g, 0.8, 1.8, 0.05, OM.dark, 0.5, 0.9, -1.12);
  }),
  building('toilet_cabin', 'Toilettenhäuschen', 1.0, (g) => {
    bx(g, 1.2, 2.3, 1.2, Z.cGreen, 0, 1.15, 0);
    bx(g, 1.28, 0.12, 1.28, Z.white, 0, 2.36, 0);
    bx(g, 0.8, 1.9, 0.04, Z.cGreenD, 0, 1.05, 0.62);
    bx(g, 0.1, 0.1, 0.05, Z.red, 0.25, 1.1, 0.66);
  }),
  building(
    'cabin',
    'Blockhütte',
    4.2,
    (g) => {
      pl(g, 5.6, 4.6, OM.plank, 0, 0.02, 0);
      for (let i = 0; i < 8; i++) {
        const y = 0.15 + 0.3 * i;
        bx(g, 6, 0.28, 0.3, OM.trunk, 0, y, -2.35);
        for (const x of [-2.85, 2.85]) bx(g, 0.3, 0.28, 5, OM.trunk, x, y, 0);
        for (const x of [-2.1, 2.1]) bx(g, 1.8, 0.28, 0.3, OM.trunk, x, y, 2.35);
        if (i >= 6) bx(g, 2.4, 0.28, 0.3, OM.trunk, 0, y, 2.35);
      }
      gable(g, 6.3, 5.5, OM.roof, 1.3).position.y = 2.4;
      bx(g, 0.1, 0.6, 0.04, Z.glass, 2.0, 1.4, 2.5);
    },
    { foot: [0, 0, 2.8, 2.3], roofMin: 2.15 },
  ),
  building('water_tower', 'Wasserturm', 3.0, (g) => {
    for (const x of [-1.4, 1.4]) for (const z of [-1.4, 1.4]) bx(g, 0.25, 11, 0.25, Z.steelD, x, 5.5, z);
    for (const y of [3, 6, 9]) {
      for (const z of [-1.4, 1.4]) bx(g, 3, 0.1, 0.1, Z.steel, 0, y, z);
      for (const x of [-1.4, 1.4]) bx(g, 0.1, 0.1, 3, Z.steel, x, y, 0);
    }
    cy(g, 2.3, 2.3, 3.2, Z.cGrey, 0, 12.6, 0, 12);
    co(g, 2.4, 1.2, Z.steelD, 0, 14.8, 0, 12);
  }),
  building('radio_mast', 'Funkmast', 1.2, (g) => {
    cy(g, 0.2, 0.3, 18, Z.steel, 0, 9, 0, 6);
    for (const y of [4, 8, 12, 16]) bx(g, 2.0 - 0.08 * y, 0.08, 0.08, Z.steelD, 0, y, 0);
    ic(g, 0.2, Z.redL, 0, 18.2, 0);
    rot(cy(g, 0.5, 0.5, 0.3, Z.steelD, 0.6, 10, 0), 0, 0, QUARTER);
    bx(g, 0.3, 0.05, 0.05, Z.steelD, 0.35, 10, 0);
  }),
  building('lighthouse', 'Leuchtturm', 2.4, (g) => {
    // The tower narrows from 1.7 to 1.2 m; its bands stand 3 cm proud of it.
    const band = (y: number) => 1.73 - (0.5 * y) / 12;
    cy(g, 1.2, 1.7, 12, Z.white, 0, 6, 0, 12);
    for (const y of [2.5, 6.5, 10.5]) cy(g, band(y + 1.2), band(y), 1.2, Z.red, 0, y + 0.6, 0, 12);
    cy(g, 1.6, 1.6, 0.25, Z.steelD, 0, 12.1, 0, 12);
    cy(g, 0.9, 0.9, 1.4, Z.lamp, 0, 12.9, 0, 10);
    co(g, 1.3, 1.1, Z.red, 0, 14.15, 0, 10);
  }),
];
