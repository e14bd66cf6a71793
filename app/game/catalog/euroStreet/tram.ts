import type { Group } from 'three';
import { M } from '../euroBuildings/materials';
import { disc, entry, rot, wheelAt } from '../kitFrame';
import { flush, gm, oBox, oCyl, om, oPlane } from '../primitives';
import type { CatalogEntry } from '../types';

/** Tram car 13.6 m long with a cab at both ends; its wheels stand on the rails of a track tile. */
function tram(main: number, accent: number): CatalogEntry['build'] {
  const [body, band] = [om(main), om(accent)];
  flush(band);
  return (g) => {
    oBox(g, 2.36, 0.5, 13.4, M.steelD, 0, 0.62, 0);
    oBox(g, 2.4, 2.75, 13.6, body, 0, 1.95, 0);
    oBox(g, 2.42, 0.75, 13.62, band, 0, 0.95, 0);
    oBox(g, 2.2, 0.16, 13.4, M.greyL, 0, 3.4, 0);
    oBox(g, 1.6, 0.3, 2.2, M.greyL, 0, 3.65, 2.5);
    oBox(g, 1.4, 0.25, 1.4, M.greyL, 0, 3.62, -0.5);
    for (const s of [-1, 1]) {
      oBox(g, 0.04, 1.15, 12.4, M.glassD, 1.205 * s, 2.45, 0);
      for (let i = 0; i < 9; i++) oBox(g, 0.06, 1.17, 0.16, body, 1.205 * s, 2.45, -6.2 + 1.55 * i);
      for (const z of [-4.6, 0, 4.6]) {
        oBox(g, 0.06, 2.1, 1.3, M.glassD, 1.22 * s, 1.55, z);
        oBox(g, 0.07, 2.12, 0.06, band, 1.22 * s, 1.55, z);
      }
    }
    for (const s of [-1, 1]) cab(g, s);
    for (const z of [-4.6, 0, 4.6]) {
      oBox(g, 1.7, 0.3, 1.6, M.black, 0, 0.35, z);
      for (const x of [-0.72, 0.72]) {
        for (const dz of [-0.5, 0.5]) wheelAt(g, 0.3, 0.1, M.greyD, x, 0.3, z + dz, 'x');
      }
    }
    oBox(g, 0.7, 0.1, 1.4, M.black, 0, 3.52, -3.5);
    rot(oBox(g, 0.05, 1.1, 0.05, M.steelD, 0, 3.95, -3.9), 0.5);
    rot(oBox(g, 0.05, 1.1, 0.05, M.steelD, 0, 4.4, -3.2), -0.5);
    oBox(g, 1.6, 0.05, 0.2, M.steel, 0, 4.9, -3.55);
  };
}

/** End of a tram car; `s` is 1 for the front and -1 for the back. */
function cab(g: Group, s: number): void {
  oBox(g, 2.3, 0.5, 0.35, M.black, 0, 0.7, 6.9 * s);
  rot(oBox(g, 2.2, 1.35, 0.07, M.glassD, 0, 2.5, 6.84 * s), -0.18 * s);
  oBox(g, 1.7, 0.26, 0.06, M.black, 0, 3.15, 6.82 * s);
  oBox(g, 0.9, 0.1, 0.07, M.lampA, 0, 3.15, 6.82 * s);
  for (const x of [-0.9, 0.9]) oBox(g, 0.22, 0.14, 0.06, M.lampW, x, 1.0, 6.88 * s);
  oBox(g, 0.5, 0.06, 0.02, M.black, 0, 0.9, 7.08 * s);
}

export const TRAM: readonly CatalogEntry[] = [
  entry('eu_tram', 'Straßenbahn (gelb)', 'Verkehr', 7.5, tram(0xe8c21a, 0x6a6e74)),
  entry('eu_tram_rot', 'Straßenbahn (rot/weiß)', 'Verkehr', 7.5, tram(0xeeeeee, 0xc23b32)),
  entry(
    'eu_tram_halt',
    'Haltestelle mit Wartehalle',
    'Verkehr',
    2.4,
    (g) => {
      oBox(g, 3.9, 0.12, 1.7, M.steelD, 0, 2.6, 0);
      for (const x of [-1.75, 1.75]) {
        for (const z of [-0.7, 0.7]) oCyl(g, 0.04, 0.04, 2.55, M.steelD, x, 1.275, z, 6);
      }
      oBox(g, 3.5, 2.2, 0.04, M.glass, 0, 1.45, -0.7);
      for (const x of [-1.75, 1.75]) oBox(g, 0.04, 2.2, 1.3, M.glass, x, 1.45, 0);
      oBox(g, 2.2, 0.06, 0.4, M.wood, 0, 0.5, -0.45);
      for (const x of [-0.9, 0.9]) oBox(g, 0.05, 0.5, 0.35, M.steelD, x, 0.25, -0.45);
      oBox(g, 1.1, 1.8, 0.14, M.black, 2.5, 1.0, -0.6);
      oBox(g, 0.95, 1.6, 0.03, M.white, 2.5, 1.0, -0.52);
      oCyl(g, 0.04, 0.04, 3.4, M.steelD, -2.6, 1.7, 0.6);
      disc(g, 0.3, M.yellow, -2.6, 3.2, 0.64);
      for (const x of [-2.7, -2.5]) oBox(g, 0.06, 0.34, 0.04, M.green, x, 3.2, 0.68);
      oBox(g, 0.2, 0.06, 0.04, M.green, -2.6, 3.2, 0.68);
    },
    { nomap: true },
  ),
  entry(
    'eu_oberleitung',
    'Fahrleitungsmast + Fahrdraht (8 m)',
    'Verkehr',
    2,
    (g) => {
      oCyl(g, 0.12, 0.17, 7.2, M.steel, 0, 3.6, 0);
      oBox(g, 3.0, 0.1, 0.1, M.steel, 1.5, 6.0, 0);
      rot(oBox(g, 1.8, 0.07, 0.07, M.steel, 0.9, 5.4, 0), 0, 0, 0.55);
      oBox(g, 0.2, 0.2, 0.2, M.greyD, 2.905, 5.945, 0);
      oBox(g, 0.03, 0.03, 8, M.black, 2.9, 5.55, 0);
      oBox(g, 0.02, 0.02, 8, M.greyD, 2.9, 5.85, 0);
    },
    { nomap: true },
  ),
];

const STRIPES = gm(0xe6e6e0, 6);

export const ZEBRA: CatalogEntry = entry(
  'eu_zebra',
  'Zebrastreifen (Fahrbahn 6 m)',
  'Straße',
  3.2,
  (g) => {
    for (let i = 0; i < 6; i++) oPlane(g, 0.55, 3.0, STRIPES, -2.5 + i, 0.05, 0);
  },
  { nomap: true },
);
