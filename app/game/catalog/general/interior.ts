import { entriesOf } from '../kitFrame';
import { gm, OM } from '../primitives';
import type { CatalogEntry } from '../types';
import { bx, cy, intWall, pl, Z } from './frame';

/** The colour of `Z.rugA` on a layer above `Z.rugB`, which would hide it from afar. */
const RUG_FIELD = gm(0x8a3a3a, 7);

const piece = entriesOf('Innenraum');

/** Inner walls and plain furniture. */
export const CATALOG_INTERIOR: readonly CatalogEntry[] = [
  piece('wall_int', 'Innenwand 4 m', 2.0, intWall(false)),
  piece('wall_int_door', 'Innenwand mit Tür', 2.0, intWall(true)),
  piece('table', 'Tisch', 1.0, (g) => {
    bx(g, 1.6, 0.08, 0.9, OM.plank, 0, 0.76, 0);
    for (const x of [-0.7, 0.7]) for (const z of [-0.35, 0.35]) bx(g, 0.07, 0.72, 0.07, OM.wood, x, 0.36, z);
  }),
  piece('chair', 'Stuhl', 0.4, (g) => {
    bx(g, 0.45, 0.06, 0.45, OM.plank, 0, 0.45, 0);
    bx(g, 0.45, 0.5, 0.05, OM.plank, 0, 0.75, -0.2);
    for (const x of [-0.19, 0.19]) {
      for (const z of [-0.19, 0.19]) bx(g, 0.05, 0.43, 0.05, OM.wood, x, 0.21, z);
    }
  }),
  piece('desk', 'Schreibtisch', 1.0, (g) => {
    bx(g, 1.8, 0.06, 0.8, Z.woodD, 0, 0.78, 0);
    bx(g, 0.5, 0.7, 0.7, Z.wood, 0.6, 0.38, 0);
    bx(g, 0.06, 0.74, 0.7, Z.wood, -0.85, 0.38, 0);
    bx(g, 0.5, 0.35, 0.05, Z.black, -0.3, 1.05, -0.2);
    bx(g, 0.2, 0.02, 0.15, Z.card, 0.1, 0.82, 0.1);
  }),
  piece('counter', 'Theke 3 m', 1.7, (g) => {
    bx(g, 3, 1.0, 0.7, Z.woodD, 0, 0.5, 0);
    bx(g, 3.1, 0.1, 0.9, OM.plank, 0, 1.05, 0);
    bx(g, 2.8, 0.7, 0.04, Z.wood, 0, 0.5, 0.37);
  }),
  piece('bed', 'Bett', 1.3, (g) => {
    bx(g, 2, 0.3, 1.0, OM.wood, 0, 0.25, 0);
    bx(g, 1.9, 0.2, 0.9, Z.fab1, 0.05, 0.5, 0);
    bx(g, 0.4, 0.12, 0.7, Z.white, -0.7, 0.66, 0);
    bx(g, 0.08, 0.7, 1.0, OM.wood, -1.0, 0.5, 0);
  }),
  piece('sofa', 'Sofa', 1.3, (g) => {
    bx(g, 2.0, 0.4, 0.9, Z.fab2, 0, 0.3, 0);
    bx(g, 2.0, 0.5, 0.2, Z.fab2, 0, 0.65, -0.35);
    for (const x of [-0.95, 0.95]) bx(g, 0.18, 0.3, 0.9, Z.fab2, x, 0.55, 0);
  }),
  piece('lockers', 'Spinde', 1.1, (g) => {
    for (let i = 0; i < 3; i++) {
      bx(g, 0.58, 1.9, 0.5, Z.cGreyD, -0.6 + 0.6 * i, 0.95, 0);
      bx(g, 0.5, 0.04, 0.02, Z.black, -0.6 + 0.6 * i, 1.5, 0.26);
      bx(g, 0.04, 0.2, 0.03, Z.chrome, -0.45 + 0.6 * i, 1.1, 0.27);
    }
  }),
  piece('fridge', 'Kühlschrank', 0.6, (g) => {
    bx(g, 0.75, 1.8, 0.7, Z.white, 0, 0.9, 0);
    bx(g, 0.7, 0.03, 0.02, Z.cGreyD, 0, 1.15, 0.36);
    for (const y of [1.4, 0.7]) bx(g, 0.04, 0.5, 0.04, Z.chrome, 0.28, y, 0.38);
  }),
  piece('bookshelf', 'Bücherregal', 1.0, (g) => {
    const books = [Z.red, Z.fab1, Z.cGreen, Z.yellow, Z.brown];
    // Its back stands 5 mm proud of the boards: flush, the two would flicker.
    bx(g, 1.2, 2.0, 0.04, OM.wood, 0, 1.0, -0.185);
    for (const x of [-0.6, 0.6]) bx(g, 0.04, 2.0, 0.4, OM.wood, x, 1.0, 0);
    for (let i = 0; i < 5; i++) {
      bx(g, 1.2, 0.04, 0.4, OM.plank, 0, 0.1 + 0.45 * i, 0);
      for (let j = 0; j < 5; j++) {
        bx(g, 0.15, 0.3, 0.25, books[(i + j) % 5], -0.45 + 0.22 * j, 0.3 + 0.45 * i, 0);
      }
    }
  }),
  piece('wardrobe', 'Kleiderschrank', 0.9, (g) => {
    bx(g, 1.2, 2.0, 0.6, OM.wood, 0, 1.0, 0);
    bx(g, 0.03, 1.8, 0.04, Z.woodD, 0, 1.0, 0.31);
    for (const x of [-0.1, 0.1]) bx(g, 0.04, 0.2, 0.04, Z.chrome, x, 1.0, 0.33);
  }),
  piece(
    'rug',
    'Teppich 3x2',
    1.7,
    (g) => {
      pl(g, 3, 2, Z.rugA, 0, 0.05, 0);
      pl(g, 2.5, 1.5, Z.rugB, 0, 0.06, 0);
      pl(g, 1.8, 0.9, RUG_FIELD, 0, 0.07, 0);
    },
    { nomap: true },
  ),
  piece('stove', 'Herd', 0.6, (g) => {
    bx(g, 0.7, 0.9, 0.65, Z.cGrey, 0, 0.45, 0);
    for (const x of [-0.17, 0.17]) {
      for (const z of [-0.15, 0.15]) cy(g, 0.1, 0.1, 0.02, Z.black, x, 0.92, z);
    }
    bx(g, 0.5, 0.35, 0.02, Z.black, 0, 0.45, 0.33);
  }),
];
