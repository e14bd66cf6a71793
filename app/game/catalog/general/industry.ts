import { entriesOf, QUARTER, tr } from '../kitFrame';
import { OM, OX } from '../primitives';
import type { CatalogEntry } from '../types';
import { bx, co, cont, cy, rot, wheelR, Z } from './frame';

const works = entriesOf('Industrie');

/** Containers, tanks, machines and the tools of yards and halls. */
export const CATALOG_INDUSTRY: readonly CatalogEntry[] = [
  works('container_green', 'Container grün', 3.2, cont(Z.cGreen, Z.cGreenD)),
  works('container_yellow', 'Container gelb', 3.2, cont(Z.cYellow, Z.cYellowD)),
  works('container_grey', 'Container grau', 3.2, cont(Z.cGrey, Z.cGreyD)),
  works('pipe_stack', 'Rohrstapel', 1.9, (g) => {
    for (let n = 0; n < 3; n++) {
      for (let i = 0; i <= 2 - n; i++) {
        rot(cy(g, 0.26, 0.26, 3, Z.steel, -0.55 + 0.55 * i + 0.275 * n, 0.26 + 0.47 * n, 0, 10), QUARTER);
      }
    }
  }),
  works('tank_cyl', 'Öltank rund', 2.8, (g) => {
    cy(g, 2.5, 2.5, 5, Z.tank, 0, 2.5, 0, 14);
    co(g, 2.55, 0.7, Z.steelD, 0, 5.35, 0, 14);
    bx(g, 0.5, 5, 0.1, Z.steelD, 0, 2.5, 2.52);
    for (const y of [1, 2, 3, 4]) cy(g, 2.53, 2.53, 0.06, Z.steelD, 0, y, 0, 14);
  }),
  works('tank_horiz', 'Tank liegend', 3.3, (g) => {
    rot(cy(g, 1.2, 1.2, 5.6, Z.tank, 0, 1.6, 0, 12), 0, 0, QUARTER);
    for (const x of [-1.8, 1.8]) bx(g, 0.3, 0.7, 2.0, Z.steelD, x, 0.35, 0);
  }),
  works('smokestack', 'Schornstein', 1.6, (g) => {
    // The chimney narrows from 1.4 to 1.0 m; its bands stand 3 cm proud of it.
    const band = (y: number) => 1.43 - (0.4 * y) / 14;
    cy(g, 1.0, 1.4, 14, Z.brick, 0, 7, 0, 10);
    for (const y of [4, 8, 12]) cy(g, band(y + 0.1), band(y - 0.1), 0.2, Z.steelD, 0, y, 0, 10);
    cy(g, 1.1, 1.0, 0.3, Z.black, 0, 14.1, 0, 10);
  }),
  works('pallet_rack', 'Palettenregal', 2.2, (g) => {
    // A little thicker than the beams: flush, the two would flicker.
    for (const x of [-2, 2]) for (const z of [-0.45, 0.45]) bx(g, 0.11, 4, 0.11, Z.orange, x, 2, z);
    for (const y of [0.4, 1.9, 3.4]) {
      for (const z of [-0.45, 0.45]) bx(g, 4.1, 0.1, 0.1, Z.steelD, 0, y, z);
      for (const x of [-1, 1]) {
        const load = x + y > 1.5 ? Z.card : x + y > 0 ? OM.wood : Z.cGreen;
        bx(g, 1.4, 0.1, 0.9, OM.plank, x, y + 0.1, 0);
        bx(g, 1.2, 0.8, 0.8, load, x, y + 0.6, 0);
      }
    }
  }),
  works('forklift', 'Gabelstapler', 1.6, (g) => {
    bx(g, 1.8, 0.9, 1.2, Z.yellow, -0.2, 0.7, 0);
    bx(g, 0.9, 0.08, 1.0, Z.black, -0.3, 2.0, 0);
    for (const x of [-0.7, 0.2]) for (const z of [-0.5, 0.5]) bx(g, 0.08, 1.4, 0.08, Z.steelD, x, 1.4, z);
    bx(g, 0.1, 1.6, 1.1, Z.steelD, 1.0, 0.9, 0);
    for (const z of [-0.35, 0.35]) bx(g, 1.3, 0.06, 0.12, Z.steel, 1.6, 0.15, z);
    for (const x of [-0.7, 0.5]) for (const z of [-0.6, 0.6]) wheelR(g, x, z, 0.28, 0.2);
    for (const y of [0.35, 1.0]) for (const z of [-0.3, 0.3]) bx(g, 0.3, 0.08, 0.08, Z.steelD, 0.82, y, z);
  }),
  works('gas_cylinders', 'Gasflaschen', 1.1, (g) => {
    for (let i = 0; i < 5; i++) {
      const x = -0.6 + 0.6 * (i % 3);
      const z = i < 3 ? -0.3 : 0.35;
      cy(g, 0.18, 0.18, 1.4, i % 2 ? Z.cGreen : Z.red, x, 0.7, z);
      co(g, 0.18, 0.2, Z.chrome, x, 1.5, z);
    }
  }),
  works('generator', 'Generator', 1.2, (g) => {
    bx(g, 1.8, 1.0, 1.0, Z.orange, 0, 0.6, 0);
    bx(g, 1.9, 0.1, 1.1, Z.steelD, 0, 1.15, 0);
    bx(g, 0.3, 0.3, 0.1, Z.black, -0.5, 1.4, 0.2);
    cy(g, 0.06, 0.06, 0.5, Z.chrome, 0.6, 1.4, -0.2, 6);
    bx(g, 0.5, 0.4, 0.04, Z.black, 0.5, 0.6, 0.52);
  }),
  works('transformer', 'Trafostation', 1.6, (g) => {
    bx(g, 1.6, 2.2, 1.6, Z.cGrey, 0, 1.1, 0);
    bx(g, 1.8, 0.15, 1.8, Z.steelD, 0, 2.28, 0);
    for (const x of [-0.5, 0, 0.5]) cy(g, 0.08, 0.1, 0.5, Z.cGreyD, x, 2.6, 0, 6);
    bx(g, 0.9, 1.7, 0.05, Z.cGreyD, 0, 1.0, 0.83);
    bx(g, 0.3, 0.3, 0.03, Z.yellow, 0, 1.9, 0.86);
  }),
  works('cable_drum', 'Kabeltrommel', 0.9, (g) => {
    for (const z of [-0.2, 0.2]) rot(cy(g, 0.6, 0.6, 0.06, OM.plank, 0, 0.6, z, 12), QUARTER);
    rot(cy(g, 0.46, 0.46, 0.34, Z.black, 0, 0.6, 0, 12), QUARTER);
  }),
  works('conveyor', 'Förderband 6 m', 3.2, (g) => {
    bx(g, 6, 0.16, 0.9, Z.black, 0, 0.9, 0);
    for (const z of [-0.5, 0.5]) bx(g, 6, 0.2, 0.08, Z.steel, 0, 0.98, z);
    for (const x of [-2.7, -0.9, 0.9, 2.7]) {
      for (const z of [-0.4, 0.4]) bx(g, 0.1, 0.9, 0.1, Z.steelD, x, 0.45, z);
    }
    for (let i = 0; i < 12; i++) rot(cy(g, 0.05, 0.05, 0.8, Z.chrome, -2.75 + 0.5 * i, 0.98, 0, 6), QUARTER);
  }),
  works('workbench', 'Werkbank', 1.4, (g) => {
    bx(g, 2.0, 0.08, 0.8, OM.plank, 0, 0.95, 0);
    for (const x of [-0.9, 0.9]) for (const z of [-0.3, 0.3]) bx(g, 0.08, 0.92, 0.08, OX.steelD, x, 0.46, z);
    bx(g, 1.9, 0.05, 0.7, OX.steel, 0, 0.35, 0);
    bx(g, 0.3, 0.25, 0.3, Z.red, -0.6, 1.1, 0);
    bx(g, 0.5, 0.05, 0.1, Z.steel, 0.3, 1.0, 0.1);
  }),
  works('scaffold', 'Baugerüst', 2.4, (g) => {
    for (const x of [-2, 2]) for (const z of [-0.8, 0.8]) bx(g, 0.07, 4, 0.07, OX.steel, x, 2, z);
    for (const y of [1, 2, 3, 4]) for (const z of [-0.8, 0.8]) bx(g, 4.1, 0.05, 0.05, OX.steel, 0, y, z);
    for (const y of [2, 4]) bx(g, 4, 0.06, 1.6, OM.plank, 0, y, 0);
    for (const y of [1.5, 3.5]) rot(bx(g, 0.04, 2.2, 0.04, OX.steel, 0, y, 0.8), 0, 0, 1.1);
  }),
  works('ibc_tank', 'IBC-Tank', 0.9, (g) => {
    bx(g, 1.1, 1.2, 1.0, tr(0xdfe8ee, 0.8), 0, 0.8, 0);
    for (const y of [0.3, 0.65, 1.0, 1.35]) bx(g, 1.14, 0.04, 1.04, Z.steel, 0, y, 0);
    bx(g, 1.2, 0.2, 1.2, Z.steelD, 0, 0.1, 0);
  }),
];
