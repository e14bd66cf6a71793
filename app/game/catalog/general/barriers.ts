import { PlaneGeometry } from 'three';
import { entriesOf, QUARTER, torus } from '../kitFrame';
import { OM, OX, put } from '../primitives';
import type { CatalogEntry } from '../types';
import { bx, cy, ic, rot, sb, Z } from './frame';

const cover = entriesOf('Deckung');

const barrier = entriesOf('Sperren');

/**
 * What one takes cover behind, and what closes a way. Where two colours would lie in one plane and flicker,
 * one of them stands 5 mm proud.
 */
export const CATALOG_BARRIERS: readonly CatalogEntry[] = [
  cover('sandbag_corner', 'Sandsack-Ecke', 1.6, (g) => {
    sb(g, 0, 0);
    for (const z of [0.85, 1.85]) sb(g, -0.55, z, QUARTER);
  }),
  cover('sandbag_bunker', 'Sandsack-Stellung', 2.2, (g) => {
    sb(g, 0, -1.2, 0, 4);
    for (const z of [0, 1.1]) for (const x of [-1.2, 1.2]) sb(g, x, z, QUARTER, 4);
  }),
  cover('jersey', 'Jersey-Barriere 3 m', 1.6, (g) => {
    bx(g, 3, 0.35, 0.6, Z.curb, 0, 0.175, 0);
    bx(g, 3, 0.5, 0.36, Z.curb, 0, 0.6, 0);
    bx(g, 3.02, 0.1, 0.38, Z.orange, 0, 0.805, 0);
  }),
  cover('barricade_wood', 'Holzbarrikade', 1.7, (g) => {
    for (const x of [-1, 1]) {
      for (const s of [1, -1]) rot(bx(g, 0.14, 1.5, 0.14, OM.wood, x, 0.65, 0.3 * s), 0.3 * s);
    }
    for (const y of [0.55, 0.95, 1.25]) bx(g, 3, 0.2, 0.08, OM.plank, 0, y, 0);
  }),
  cover('pallets', 'Paletten', 1.0, (g) => {
    for (let i = 0; i < 5; i++) {
      bx(g, 1.2, 0.04, 1.2, OM.plank, 0, 0.1 + 0.16 * i, 0);
      for (const z of [-0.5, 0, 0.5]) bx(g, 1.2, 0.1, 0.12, OM.wood, 0, 0.03 + 0.16 * i, z);
    }
  }),
  cover('cinder_wall', 'Hohlblockmauer 3 m', 1.6, (g) => {
    for (let r = 0; r < 4; r++) {
      for (let i = 0; i < 6; i++) {
        const block = (i + r) % 3 ? OM.concrete : OM.rock2;
        bx(g, 0.48, 0.28, 0.38, block, -1.25 + 0.5 * i + 0.25 * (r % 2), 0.15 + 0.3 * r, 0);
      }
    }
  }),
  cover('crate_big', 'Frachtkiste 2 m', 1.5, (g) => {
    bx(g, 1.99, 1.99, 1.99, OM.wood, 0, 1, 0);
    for (const y of [0.1, 1.9]) bx(g, 2.08, 0.2, 2.08, OM.plank, 0, y, 0);
    for (const x of [-0.9, 0.9]) for (const z of [-0.9, 0.9]) bx(g, 0.2, 2.1, 0.2, OM.plank, x, 1, z);
  }),
  cover('crate_mil', 'Munitionskiste', 0.7, (g) => {
    bx(g, 1, 0.55, 0.6, Z.olive, 0, 0.275, 0);
    bx(g, 1.04, 0.06, 0.64, Z.olive2, 0, 0.4, 0);
    bx(g, 0.3, 0.04, 0.2, Z.yellow, 0, 0.56, 0);
  }),
  cover('shield_wall', 'Schutzwand 3 m', 1.6, (g) => {
    bx(g, 3, 2, 0.12, Z.steel, 0, 1.0, 0);
    for (const x of [-1.5, 0, 1.5]) bx(g, 0.14, 2.1, 0.14, Z.steelD, x, 1.05, 0);
    for (const x of [-1.5, 1.5]) rot(bx(g, 0.1, 0.9, 0.1, Z.steelD, x, 0.4, 0.4), -0.7);
  }),
  cover('dirt_mound', 'Erdwall 4 m', 2.2, (g) => {
    for (let i = 0; i < 5; i++) ic(g, 0.9, Z.dirt, -1.7 + 0.85 * i, 0.5, 0.1 * (i % 2), 1.1, 0.75, 0.95);
  }),
  cover('concrete_pipe', 'Betonrohr', 1.2, (g) => {
    rot(cy(g, 0.6, 0.6, 2.0, OM.concrete, 0, 0.6, 0, 12), 0, 0, QUARTER);
    rot(cy(g, 0.45, 0.45, 2.02, OM.dark, 0, 0.6, 0, 12), 0, 0, QUARTER);
  }),

  barrier('razor_wire', 'NATO-Draht 4 m', 2.0, (g) => {
    for (const x of [-2, 0, 2]) bx(g, 0.06, 1.3, 0.06, OX.steelD, x, 0.65, 0);
    for (let i = 0; i < 6; i++) torus(g, 0.3, 0.025, OX.wire, -1.75 + 0.7 * i, 0.55, 0, 12, 0, QUARTER);
    for (const y of [0.3, 1.2]) bx(g, 4, 0.02, 0.02, OX.wire, 0, y, 0);
  }),
  barrier('fence_panel', 'Bauzaun 3,5 m', 1.9, (g) => {
    for (const x of [-1.75, 1.75]) bx(g, 0.08, 2, 0.08, OX.steel, x, 1.0, 0);
    for (const y of [0.1, 1.95]) bx(g, 3.5, 0.05, 0.05, OX.steel, 0, y, 0);
    put(g, new PlaneGeometry(3.5, 1.9), OX.mesh, 0, 1.0, 0);
    for (const x of [-1.75, 1.75]) bx(g, 0.5, 0.2, 0.9, OM.concrete, x, 0.1, 0);
  }),
  barrier('gate_sliding', 'Schiebetor 6 m', 3.2, (g) => {
    for (const x of [-3, 3]) bx(g, 0.26, 2.4, 0.25, OX.steelD, x, 1.2, 0);
    for (const y of [0.2, 2.2]) bx(g, 6, 0.1, 0.1, OX.steelD, 0, y, 0);
    for (let i = 0; i < 24; i++) bx(g, 0.05, 2.0, 0.05, OX.steel, -2.9 + 0.25 * i, 1.2, 0);
    bx(g, 5.8, 0.06, 0.06, OX.steel, 0, 1.2, 0);
  }),
  barrier('wall_low', 'Mauer niedrig 4 m', 2.0, (g) => {
    bx(g, 4, 1.0, 0.4, OM.wall, 0, 0.5, 0);
    bx(g, 4.1, 0.1, 0.5, OM.concrete, 0, 1.05, 0);
  }),
  barrier('wall_high', 'Mauer hoch 4 m', 2.0, (g) => {
    bx(g, 4, 4.2, 0.5, OM.concrete, 0, 2.1, 0);
    bx(g, 4.1, 0.2, 0.62, OM.metal, 0, 4.3, 0);
    for (const x of [-2, 0, 2]) bx(g, 0.1, 4.2, 0.54, OM.rock2, x, 2.1, 0);
  }),
  barrier('pillar', 'Pfeiler', 0.6, (g) => {
    bx(g, 0.7, 3.0, 0.7, OM.concrete, 0, 1.5, 0);
    bx(g, 0.9, 0.15, 0.9, OM.metal, 0, 3.07, 0);
    bx(g, 0.85, 0.2, 0.85, OM.rock2, 0, 0.1, 0);
  }),
  barrier('crowd_barrier', 'Absperrgitter 2 m', 1.1, (g) => {
    for (const x of [-1, 1]) {
      bx(g, 0.06, 1.1, 0.06, OX.steel, x, 0.55, 0);
      bx(g, 0.06, 0.06, 0.8, OX.steel, x, 0.04, 0);
    }
    for (const y of [1.05, 0.15]) bx(g, 2, 0.05, 0.05, OX.steel, 0, y, 0);
    for (let i = 0; i < 9; i++) bx(g, 0.03, 0.9, 0.03, OX.steel, -0.9 + 0.225 * i, 0.6, 0);
  }),
];
