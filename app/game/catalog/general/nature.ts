import { entriesOf } from '../kitFrame';
import { OM, OX } from '../primitives';
import type { CatalogEntry } from '../types';
import { bx, co, cy, ic, rot, Z } from './frame';

const { cos, sin } = Math;

const plant = entriesOf('Natur');

/** Trees, small plants, rocks and snow. */
export const CATALOG_NATURE: readonly CatalogEntry[] = [
  plant('birch', 'Birke', 1.0, (g) => {
    cy(g, 0.12, 0.18, 4.2, Z.birch, 0, 2.1, 0, 6);
    for (let i = 0; i < 6; i++) bx(g, 0.06, 0.12, 0.2, Z.black, 0.1, 0.8 + 0.6 * i, 0.1);
    ic(g, 1.3, Z.birchLeaf, 0, 5, 0, 1, 1.1, 1);
    ic(g, 0.9, Z.birchLeaf, 0.7, 4.3, 0.3);
  }),
  plant('oak', 'Eiche groß', 2.0, (g) => {
    cy(g, 0.35, 0.55, 3.8, OM.trunk, 0, 1.9, 0, 7);
    ic(g, 2.3, Z.oakLeaf, 0, 5.2, 0, 1.15, 0.9, 1.15);
    ic(g, 1.6, Z.oakLeaf2, 1.5, 4.5, 0.6);
    ic(g, 1.5, Z.oakLeaf2, -1.4, 4.6, -0.5);
  }),
  plant('palm', 'Palme', 1.2, (g) => {
    rot(cy(g, 0.14, 0.24, 6.2, OM.trunk, 0.3, 3.1, 0, 6), 0, 0, -0.08);
    for (let i = 0; i < 7; i++) {
      const a = (2 * Math.PI * i) / 7;
      rot(bx(g, 2.2, 0.05, 0.5, Z.palmLeaf, 0.6 + cos(a), 6.1, sin(a)), 0, -a, -0.35);
    }
    ic(g, 0.22, Z.brown, 0.5, 5.9, 0.15);
    ic(g, 0.22, Z.brown, 0.45, 5.9, -0.15);
  }),
  plant('cactus', 'Kaktus', 0.7, (g) => {
    cy(g, 0.28, 0.3, 2.0, Z.cactus, 0, 1.0, 0, 7);
    cy(g, 0.15, 0.15, 0.8, Z.cactus, 0.55, 1.2, 0, 6);
    bx(g, 0.5, 0.22, 0.22, Z.cactus, 0.3, 0.85, 0);
    cy(g, 0.14, 0.14, 0.6, Z.cactus, -0.5, 1.4, 0, 6);
    bx(g, 0.5, 0.2, 0.2, Z.cactus, -0.28, 1.1, 0);
  }),
  plant('bush_dead', 'Dornbusch (trocken)', 0.8, (g) => {
    for (let i = 0; i < 9; i++) {
      const a = 0.7 * i;
      const twig = bx(g, 0.05, 1.0 + 0.2 * (i % 3), 0.05, OX.dead, 0.2 * cos(a), 0.5, 0.2 * sin(a));
      rot(twig, 0.6 * sin(a), 0, 0.6 * cos(a));
    }
  }),
  plant('rock_flat', 'Felsplatte', 2.0, (g) => {
    ic(g, 1.7, OM.rock2, 0, 0.3, 0, 1.0, 0.4, 0.75);
    ic(g, 0.8, OM.rock, 1.0, 0.25, 0.4, 1, 0.5, 1);
  }),
  plant('rock_spire', 'Felsnadel', 1.2, (g) => {
    ic(g, 1.2, OM.rock, 0, 2.2, 0, 0.7, 2.0, 0.7);
    ic(g, 0.8, OM.rock2, 0.8, 1.0, 0.3, 0.8, 1.3, 0.8);
    ic(g, 0.7, OM.rock2, -0.6, 0.7, -0.4);
  }),
  plant('flowers', 'Blumenwiese', 1.0, (g) => {
    const blossoms = [Z.fl1, Z.fl2, Z.fl3];
    for (let i = 0; i < 12; i++) {
      const a = 2.3 * i;
      const out = 0.2 + 0.2 * (i % 5);
      cy(g, 0.01, 0.01, 0.4, Z.fern, out * cos(a), 0.2, out * sin(a), 3);
      ic(g, 0.07, blossoms[i % 3], out * cos(a), 0.42, out * sin(a));
    }
  }),
  plant('fern', 'Farn', 0.8, (g) => {
    for (let i = 0; i < 7; i++) {
      const a = (2 * Math.PI * i) / 7;
      rot(bx(g, 0.9, 0.03, 0.2, Z.fern, 0.4 * cos(a), 0.3, 0.4 * sin(a)), 0, -a, -0.5);
    }
  }),
  plant('snow_pine', 'Tanne verschneit', 1.0, (g) => {
    cy(g, 0.18, 0.26, 1.4, OM.trunk, 0, 0.7, 0, 6);
    co(g, 1.6, 2.0, OM.pine, 0, 2.3, 0, 7);
    co(g, 1.25, 1.8, OM.pine, 0, 3.5, 0, 7);
    co(g, 0.85, 1.6, OM.pine, 0, 4.6, 0, 7);
    co(g, 1.15, 0.5, Z.snowW, 0, 2.95, 0, 7);
    co(g, 0.85, 0.5, Z.snowW, 0, 4.1, 0, 7);
    co(g, 0.55, 0.5, Z.snowW, 0, 5.2, 0, 7);
  }),
  plant('snow_pile', 'Schneehaufen', 1.4, (g) => {
    ic(g, 1.2, Z.snowW, 0, 0.3, 0, 1.1, 0.6, 1);
    ic(g, 0.7, Z.snowW, 0.9, 0.2, 0.4, 1, 0.6, 1);
  }),
];
