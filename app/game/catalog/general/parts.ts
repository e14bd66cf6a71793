import type { Group } from 'three';
import { entriesOf, QUARTER } from '../kitFrame';
import { OM, OX } from '../primitives';
import { BUILDING_PARTS, type CatalogEntry } from '../types';
import { bx, CW, CWD, cellarWall, cy, gable, ic, roofSlab, rot, wall, Z } from './frame';

const part = entriesOf(BUILDING_PARTS);

/** Guide rails and roller box of the steel gate; the opening is 4 × 4 m in a wall of 0.3 m. */
function gateFrame(g: Group): void {
  for (const x of [-1.93, 1.93]) bx(g, 0.14, 4.0, 0.34, OX.steelD, x, 2.0, 0);
  bx(g, 3.9, 0.16, 0.34, OX.steelD, 0, 3.92, 0);
}

/** Walls, roofs, stairs and floors on a module of 4 m, to build houses from. */
export const CATALOG_PARTS: readonly CatalogEntry[] = [
  part('wall_brick', 'Ziegelwand', 2.0, wall(Z.brick, Z.brickD, 'solid')),
  part('wall_brick_door', 'Ziegelwand mit Tür', 2.0, wall(Z.brick, Z.brickD, 'door')),
  part('wall_brick_win', 'Ziegelwand mit Fenster', 2.0, wall(Z.brick, Z.brickD, 'win')),
  part('wall_plaster', 'Putzwand', 2.0, wall(Z.plaster, Z.plasterD, 'solid')),
  part('wall_plaster_door', 'Putzwand mit Tür', 2.0, wall(Z.plaster, Z.plasterD, 'door')),
  part('wall_plaster_win', 'Putzwand mit Fenster', 2.0, wall(Z.plaster, Z.plasterD, 'win')),
  part('wall_corner', 'Eckpfeiler', 0.6, (g) => {
    bx(g, 0.6, 3.1, 0.6, Z.trim, 0, 1.55, 0);
    bx(g, 0.7, 0.12, 0.7, OM.metal, 0, 3.16, 0);
  }),
  part('wall_ruin', 'Ruinenwand 4 m', 2.0, (g) => {
    for (const [i, h] of [2.6, 1.8, 2.2, 1.0].entries()) {
      bx(g, 1, h, 0.35, i % 2 ? Z.brickD : Z.brick, -1.5 + i, h / 2, 0);
    }
    ic(g, 0.3, Z.brickD, 0.2, 0.15, 0.7, 1, 0.6, 1);
    ic(g, 0.25, Z.brick, -1.2, 0.12, -0.6, 1, 0.6, 1);
  }),
  part('cellar_wall', 'Kellerwand', 2.0, cellarWall('solid')),
  part('cellar_wall_win', 'Kellerwand mit Kellerfenster', 2.0, cellarWall('win')),
  part('cellar_wall_door', 'Kellerwand mit Kellertür (zu)', 2.0, cellarWall('door')),
  part(
    'cellar_ceiling',
    'Kellerdecke 4 x 4 m',
    2.8,
    (g) => {
      bx(g, 4, 0.3, 4, CW, 0, 2.75, 0);
      bx(g, 4.06, 0.1, 4.06, CWD, 0, 2.65, 0);
      for (const z of [-1, 1]) bx(g, 4, 0.12, 0.3, CWD, 0, 2.54, z);
    },
    { nomap: true },
  ),
  part('roof_flat', 'Flachdach 8x8 (Deko)', 4, roofSlab(8, 8, OM.concrete), {
    nomap: true,
    foot: [0, 0, 4, 4],
    roofMin: -1,
  }),
  part('roof_gable', 'Satteldach 8x6 (Deko)', 4, (g) => void gable(g, 8, 6, OM.roof, 1.8), {
    nomap: true,
    foot: [0, 0, 4, 3],
    roofMin: -1,
  }),
  part('stairs', 'Treppe (2 m hoch)', 2.6, (g) => {
    for (let i = 0; i < 8; i++) {
      const h = 0.25 * (i + 1);
      bx(g, 0.5, h, 2.4, i % 2 ? OM.concrete : Z.stone, -1.75 + 0.5 * i, h / 2, 0);
    }
  }),
  part(
    'stairs_narrow',
    'Treppe schmal (Höhe mit Länge-Regler, 2,6 m bei ×1)',
    2.2,
    (g) => {
      for (let i = 0; i < 10; i++) {
        const h = 0.26 * (i + 1);
        bx(g, 0.3, h, 1.0, i % 2 ? OM.concrete : Z.stone, -1.35 + 0.3 * i, h / 2, 0);
      }
      for (const z of [-0.53, 0.53]) {
        rot(bx(g, 4.0, 0.05, 0.05, OX.steel, 0, 2.33, z), 0, 0, Math.atan(0.26 / 0.3));
      }
      for (const z of [-0.53, 0.53]) {
        for (const x of [-1.35, 0.15, 1.35]) {
          bx(g, 0.05, 0.9, 0.05, OX.steel, x, 0.26 * ((x + 1.35) / 0.3 + 1) + 0.45, z);
        }
      }
    },
    { hl: true },
  ),
  part('etage_slab', 'Geschossdecke 4x4 (Etage, Höhe über Grund ca. 2.6)', 2.9, (g) => {
    bx(g, 4, 0.3, 4, OM.concrete, 0, 0.15, 0);
    bx(g, 4.05, 0.04, 4.05, OM.metal, 0, 0.32, 0);
  }),
  part('etage_slab_half', 'Geschossdecke 2x4 (Etage, für Treppenloch)', 2.3, (g) => {
    bx(g, 2, 0.3, 4, OM.concrete, 0, 0.15, 0);
    bx(g, 2.05, 0.04, 4.05, OM.metal, 0, 0.32, 0);
  }),
  part(
    'railing',
    'Geländer 4 m (Absturzsicherung, auf Etage: Höhe über Grund = Deckenoberkante)',
    2.1,
    (g) => {
      for (const x of [-1.95, -0.65, 0.65, 1.95]) bx(g, 0.06, 1.05, 0.06, OX.steel, x, 0.525, 0);
      for (const y of [0.55, 1.05]) bx(g, 4.0, 0.05, 0.05, OX.steel, 0, y, 0);
      bx(g, 4.0, 0.12, 0.02, OX.steelD, 0, 0.06, 0);
    },
  ),
  part('platform', 'Podest 4x4 (1 m)', 2.8, (g) => {
    bx(g, 4, 0.9, 4, OM.concrete, 0, 0.45, 0);
    bx(g, 4.1, 0.1, 4.1, OM.metal, 0, 0.95, 0);
  }),
  part('platform_high', 'Podest 4x4 (2 m)', 2.8, (g) => {
    bx(g, 4, 1.9, 4, OM.concrete, 0, 0.95, 0);
    bx(g, 4.1, 0.1, 4.1, OM.metal, 0, 1.95, 0);
    for (const y of [0.5, 1.0, 1.5]) bx(g, 4.02, 0.06, 4.02, OM.rock2, 0, y, 0);
  }),
  part('arch', 'Torbogen', 2.6, (g) => {
    for (const x of [-1.7, 1.7]) bx(g, 0.6, 3.6, 0.6, Z.stone, x, 1.8, 0);
    bx(g, 4.2, 0.6, 0.6, Z.stone, 0, 3.9, 0);
    for (const x of [-0.9, 0.9]) bx(g, 0.8, 0.4, 0.6, Z.stone, x, 3.45, 0);
  }),
  part(
    'awning',
    'Vordach (Deko)',
    2.0,
    (g) => {
      rot(bx(g, 4, 0.1, 2.2, Z.red, 0, 2.7, 0), 0.22);
      // They end under the canopy; the rest stands in the ground.
      for (const x of [-1.9, 1.9]) bx(g, 0.08, 2.7, 0.08, OX.steel, x, 1.09, 1.0);
    },
    { nomap: true },
  ),
  part(
    'rolltor',
    'Stahlrolltor 4 m (geschlossen)',
    2.2,
    (g) => {
      gateFrame(g);
      bx(g, 3.72, 0.1, 0.12, OX.steelD, 0, 0.05, 0);
      for (let i = 0; i < 15; i++) {
        bx(g, 3.72, 0.22, 0.07, i % 2 ? OX.steel : OX.grey, 0, 0.225 + 0.25 * i, 0);
      }
      bx(g, 0.4, 0.07, 0.05, OX.white, 1.2, 0.9, 0.06);
    },
    { nomap: true },
  ),
  part(
    'rolltor_open',
    'Stahlrolltor 4 m (offen)',
    2.2,
    (g) => {
      gateFrame(g);
      rot(cy(g, 0.19, 0.19, 3.7, OX.grey, 0, 3.77, 0, 12), 0, 0, QUARTER);
      bx(g, 3.72, 0.1, 0.12, OX.steelD, 0, 3.52, 0);
    },
    { nomap: true },
  ),
];
