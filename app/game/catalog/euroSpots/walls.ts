import { M } from '../euroBuildings/materials';
import { entry } from '../kitFrame';
import { oBox } from '../primitives';
import type { CatalogEntry } from '../types';
import { CT } from './materials';

const spot = (k: string, name: string, cat: string, r: number, build: CatalogEntry['build']) =>
  entry(k, name, cat, r, build, { nomap: true });

export const WALL_SPOTS: readonly CatalogEntry[] = [
  spot('cty_betonmauer', 'Betonmauer 4 m (glatt, 2,5 m)', 'Stadt', 2, (g) => {
    oBox(g, 4, 2.5, 0.3, CT.conc, 0, 1.25, 0);
    oBox(g, 4.1, 0.1, 0.4, CT.concD, 0, 2.55, 0);
    oBox(g, 4.05, 0.2, 0.4, CT.concD, 0, 0.1, 0);
  }),
  spot('cty_betonmauer_nied', 'Betonmauer niedrig 4 m (1 m)', 'Stadt', 2, (g) => {
    oBox(g, 4, 1.0, 0.3, CT.conc, 0, 0.5, 0);
    oBox(g, 4.1, 0.08, 0.4, CT.concD, 0, 1.04, 0);
  }),
  spot('cty_ziegelmauer', 'Backsteinmauer 4 m', 'Stadt', 2, (g) => {
    oBox(g, 4, 2.2, 0.35, M.brick, 0, 1.1, 0);
    oBox(g, 4.1, 0.1, 0.45, M.concreteD, 0, 2.25, 0);
  }),
  spot('cty_hof_wand', 'Graffiti-Wand 8 m (Hall of Fame)', 'Stadt', 4, (g) => {
    oBox(g, 8, 3, 0.3, CT.concL, 0, 1.5, 0);
    oBox(g, 8.2, 0.12, 0.42, CT.concD, 0, 3.06, 0);
    oBox(g, 8.1, 0.15, 0.4, CT.concD, 0, 0.075, 0);
    for (const x of [-3.5, 0, 3.5]) oBox(g, 0.3, 1.5, 0.9, CT.concD, x, 0.75, -0.55);
  }),
  spot('cty_laermschutz', 'Lärmschutzwand 4 m', 'Stadt', 2, (g) => {
    oBox(g, 4, 3.5, 0.2, CT.sound, 0, 1.75, 0);
    for (const x of [-2, 2]) oBox(g, 0.2, 3.7, 0.32, M.steelD, x, 1.85, 0);
  }),
  spot('cty_unterf_wand', 'Unterführungswand 8 m (Beton)', 'Stadt', 4, (g) => {
    oBox(g, 8, 3.2, 0.4, CT.conc, 0, 1.6, 0);
    oBox(g, 8.1, 0.15, 0.5, CT.concD, 0, 3.275, 0);
    for (const x of [-3.9, -1.3, 1.3, 3.9]) {
      // Their back lies inside the wall, whose own back stays one clean face.
      oBox(g, 0.3, 3.2, 0.48, CT.concL, x, 1.6, 0.06);
    }
  }),
  spot('cty_brandmauer', 'Brandmauer 8 m (Hauswand, 12 m hoch)', 'Bauten', 4.5, (g) => {
    oBox(g, 8, 12, 0.4, CT.plaster, 0, 6, 0);
    oBox(g, 8.2, 0.14, 0.55, M.greyD, 0, 12.07, 0);
    oBox(g, 8.1, 0.3, 0.5, CT.concD, 0, 0.15, 0);
  }),
  spot('cty_jersey', 'Betonleitwand 4 m', 'Sperren', 2, (g) => {
    oBox(g, 4, 0.3, 0.6, CT.concL, 0, 0.15, 0);
    oBox(g, 4, 0.35, 0.4, CT.concL, 0, 0.475, 0);
    oBox(g, 4, 0.2, 0.26, CT.concL, 0, 0.75, 0);
  }),
  spot('cty_bauwand_holz', 'Bauwand Holz 4 m (2,4 m)', 'Sperren', 2, (g) => {
    oBox(g, 4, 2.4, 0.1, CT.ply, 0, 1.2, 0);
    for (const x of [-1.9, 0, 1.9]) oBox(g, 0.12, 2.4, 0.1, M.woodD, x, 1.2, -0.1);
    oBox(g, 4, 0.1, 0.14, M.woodD, 0, 2.45, 0);
  }),
  spot('cty_bauzaun_plane', 'Bauzaun mit Sichtschutz 3,5 m', 'Sperren', 1.8, (g) => {
    oBox(g, 3.4, 1.85, 0.03, CT.tarp, 0, 1.05, 0);
    for (const y of [2.0, 0.12]) oBox(g, 3.5, 0.05, 0.05, M.steel, 0, y, 0);
    for (const x of [-1.75, 1.75]) oBox(g, 0.05, 2.0, 0.05, M.steel, x, 1.0, 0);
    for (const x of [-1.5, 1.5]) oBox(g, 0.15, 0.25, 0.7, M.concreteD, x, 0.125, 0);
  }),
  spot('cty_pfeiler', 'Brückenpfeiler (Beton)', 'Stadt', 1.2, (g) => {
    oBox(g, 1.4, 0.4, 1.4, CT.concD, 0, 0.2, 0);
    oBox(g, 1.2, 6, 1.2, CT.conc, 0, 3.4, 0);
    oBox(g, 1.8, 0.5, 1.8, CT.concD, 0, 6.65, 0);
  }),
];
