import type { Group, Material } from 'three';
import { entriesOf, entry, rot, wheelAt } from '../kitFrame';
import { oBox, oIco } from '../primitives';
import { BUILDING_PARTS, type CatalogEntry } from '../types';
import { M } from './materials';

/** Coping and plinth: they continue a row of the general plaster walls. */
function capW(g: Group): void {
  oBox(g, 4.1, 0.12, 0.4, M.trim, 0, 3.06, 0);
  oBox(g, 4.06, 0.2, 0.36, M.plasterD, 0, 0.1, 0);
}

/** Reveal around an opening. */
function frameW(g: Group, x0: number, x1: number, y0: number, y1: number): void {
  for (const x of [x0, x1]) oBox(g, 0.06, y1 - y0, 0.38, M.trim, x, (y0 + y1) / 2, 0);
  for (const y of [y0, y1]) oBox(g, x1 - x0 + 0.06, 0.06, 0.38, M.trim, (x0 + x1) / 2, y, 0);
}

/** Wall with an opening 3 m wide. */
function shopFront(g: Group): void {
  for (const x of [-1.75, 1.75]) oBox(g, 0.5, 3, 0.3, M.plaster, x, 1.5, 0);
  oBox(g, 3, 0.55, 0.3, M.plaster, 0, 0.275, 0);
  oBox(g, 3, 0.45, 0.3, M.plaster, 0, 2.775, 0);
  frameW(g, -1.5, 1.5, 0.55, 2.55);
}

const wall = (k: string, name: string, build: CatalogEntry['build']) =>
  entry(k, name, BUILDING_PARTS, 2, build);

export const WALLS: readonly CatalogEntry[] = [
  wall('wall_plaster_shop', 'Putzwand mit Schaufenster', (g) => {
    shopFront(g);
    oBox(g, 2.94, 1.94, 0.04, M.glass, 0, 1.55, 0);
    for (const x of [-0.5, 0.5]) oBox(g, 0.05, 1.94, 0.08, M.steelD, x, 1.55, 0);
    oBox(g, 3.2, 0.06, 0.45, M.trim, 0, 0.58, 0.1);
    capW(g);
  }),
  wall('wall_plaster_rollo', 'Putzwand mit Rollo (zu)', (g) => {
    shopFront(g);
    oBox(g, 2.94, 1.94, 0.06, M.grey, 0, 1.55, 0);
    for (let i = 0; i < 10; i++) oBox(g, 2.94, 0.035, 0.09, M.greyD, 0, 0.7 + 0.19 * i, 0);
    oBox(g, 3.1, 0.34, 0.43, M.greyL, 0, 2.68, 0.075);
    for (const x of [-1.49, 1.49]) oBox(g, 0.1, 2.0, 0.16, M.steelD, x, 1.55, 0);
    oBox(g, 2.94, 0.1, 0.13, M.steelD, 0, 0.62, 0);
    wheelAt(g, 0.03, 0.08, M.black, 0.9, 0.62, 0.09, 'z', 6);
    capW(g);
  }),
  wall('wall_plaster_shopdoor', 'Putzwand mit Ladentür + Schaufenster', (g) => {
    for (const x of [-1.85, 0.45]) oBox(g, 0.3, 3, 0.3, M.plaster, x, 1.5, 0);
    oBox(g, 0.4, 3, 0.3, M.plaster, 1.8, 1.5, 0);
    oBox(g, 2.0, 0.55, 0.3, M.plaster, -0.7, 0.275, 0);
    oBox(g, 2.0, 0.45, 0.3, M.plaster, -0.7, 2.775, 0);
    frameW(g, -1.7, 0.3, 0.55, 2.55);
    oBox(g, 1.94, 1.94, 0.04, M.glass, -0.7, 1.55, 0);
    oBox(g, 0.05, 1.94, 0.08, M.steelD, -0.7, 1.55, 0);
    oBox(g, 2.2, 0.06, 0.45, M.trim, -0.7, 0.58, 0.1);
    frameW(g, 0.6, 1.6, 0, 2.2);
    oBox(g, 1.0, 0.8, 0.3, M.plaster, 1.1, 2.6, 0);
    oBox(g, 1.0, 0.03, 0.5, M.concreteD, 1.1, 0.02, 0.1);
    oBox(g, 0.8, 0.02, 0.4, M.black, 1.1, 0.045, 0.1);
    capW(g);
  }),
];

/** Fence panel 2.5 m long: double wires and thin rods between two posts. */
const stab = (h: number, m: Material) => (g: Group) => {
  for (const x of [-1.25, 1.25]) {
    oBox(g, 0.06, h + 0.04, 0.04, m, x, (h + 0.04) / 2, 0);
    oBox(g, 0.08, 0.03, 0.06, m, x, h + 0.055, 0);
  }
  for (const y of h > 1.4 ? [0.2, h / 2, h - 0.2] : [0.2, h - 0.2]) {
    for (const s of [-0.022, 0.022]) oBox(g, 2.44, 0.012, 0.012, m, 0, y + s, 0);
  }
  for (let i = 0; i < 12; i++) oBox(g, 0.008, h - 0.06, 0.008, m, -1.1 + 0.2 * i, h / 2, 0);
};

const barrier = entriesOf('Sperren');

export const FENCES: readonly CatalogEntry[] = [
  barrier('eu_zaun_stab', 'Stabgitterzaun anthrazit 2,5 m (1,6 m hoch)', 1.4, stab(1.63, M.anthr)),
  barrier('eu_zaun_stab_gr', 'Stabgitterzaun grün 2,5 m (1,2 m hoch)', 1.4, stab(1.23, M.green)),
  barrier('eu_tor_stab', 'Stabgitter-Doppeltor 4 m (zu)', 2.2, (g) => {
    for (const x of [-2, 2]) {
      oBox(g, 0.12, 1.85, 0.12, M.anthr, x, 0.925, 0);
      oBox(g, 0.16, 0.05, 0.16, M.anthr, x, 1.88, 0);
    }
    for (const s of [-1, 1]) {
      for (const y of [0.15, 1.6]) oBox(g, 1.84, 0.06, 0.05, M.anthr, 0.95 * s, y, 0);
      for (let i = 0; i < 9; i++) oBox(g, 0.012, 1.45, 0.012, M.anthr, s * (0.1 + 0.2 * i), 0.88, 0);
      rot(oBox(g, 2.1, 0.03, 0.03, M.anthr, 0.95 * s, 0.88, 0), 0, 0, 0.55 * s);
    }
    oBox(g, 0.04, 0.3, 0.06, M.chrome, 0.08, 0.9, 0.04);
  }),
  barrier('eu_hecke', 'Hecke 4 m', 2.1, (g) => {
    oBox(g, 4, 1.2, 0.7, M.hedge, 0, 0.6, 0);
    for (let i = 0; i < 6; i++) {
      oIco(g, 0.45, M.greenL, -1.7 + 0.68 * i, 1.25, i % 2 ? 0.075 : -0.075, 1.2, 0.5, 0.9);
    }
  }),
];
