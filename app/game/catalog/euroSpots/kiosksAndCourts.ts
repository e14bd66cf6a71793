import type { Group } from 'three';
import { M } from '../euroBuildings/materials';
import { disc, entriesOf, entry, QUARTER, rot, torus } from '../kitFrame';
import { oArc, oBox, oCyl, oIco, oPlane } from '../primitives';
import type { CatalogEntry } from '../types';
import { CT } from './materials';

const spot = entriesOf('Stadt', { nomap: true });

function phoneBox(g: Group): void {
  for (const x of [-0.45, 0.45]) {
    for (const z of [-0.45, 0.45]) oBox(g, 0.06, 2.4, 0.06, CT.magenta, x, 1.2, z);
  }
  oBox(g, 1.0, 0.15, 1.0, CT.magenta, 0, 2.35, 0);
  oBox(g, 0.35, 0.3, 0.03, M.white, 0, 2.35, 0.51);
  oBox(g, 0.84, 0.7, 0.03, CT.magenta, 0, 0.4, -0.45);
  for (const x of [-0.45, 0.45]) oBox(g, 0.03, 0.7, 0.84, CT.magenta, x, 0.4, 0);
  oBox(g, 0.84, 1.7, 0.02, M.glass, 0, 1.5, -0.45);
  for (const x of [-0.45, 0.45]) oBox(g, 0.02, 1.7, 0.84, M.glass, x, 1.5, 0);
  oBox(g, 0.3, 0.4, 0.15, M.greyD, 0, 1.4, -0.35);
}

function basketballCourt(g: Group): void {
  oPlane(g, 10, 6, CT.court, 0, 0.03, 0);
  for (const z of [-3, 3]) oPlane(g, 10, 0.08, CT.line, 0, 0.04, z);
  for (const x of [-5, 5, 0]) oPlane(g, 0.08, 6, CT.line, x, 0.04, 0);
  oArc(g, 1.7, 1.78, 0, 2 * Math.PI, CT.line, 0, 0.04, 0, 28);
  for (const s of [-1, 1]) {
    oCyl(g, 0.06, 0.06, 3.4, M.steel, 4.9 * s, 1.7, 0);
    oBox(g, 0.05, 1.0, 1.4, M.white, 4.55 * s, 3.35, 0);
    torus(g, 0.23, 0.02, M.orange, 4.3 * s, 3.05, 0, 14, QUARTER);
    // Arm between pole and backboard.
    oBox(g, 0.34, 0.06, 0.06, M.steel, 4.74 * s, 3.3, 0);
  }
}

/** Advertising, street furniture, small buildings and places for sport. */
export const FURNITURE_SPOTS: readonly CatalogEntry[] = [
  spot('cty_plakatwand', 'Plakatwand 3,6 x 2,6 m', 2, (g) => {
    for (const x of [-1.5, 1.5]) oBox(g, 0.2, 4, 0.2, M.steelD, x, 2, -0.25);
    oBox(g, 3.6, 2.6, 0.12, M.white, 0, 3.0, 0);
    for (const y of [4.35, 1.65]) oBox(g, 3.8, 0.1, 0.2, M.steelD, 0, y, 0);
    for (const x of [-1.9, 1.9]) oBox(g, 0.1, 2.8, 0.2, M.steelD, x, 3.0, 0);
    oBox(g, 3.8, 0.05, 0.5, M.steel, 0, 1.55, 0.3);
    for (const x of [-1.2, 1.2]) {
      oBox(g, 0.06, 0.06, 0.5, M.steelD, x, 4.45, 0.3);
      oBox(g, 0.3, 0.06, 0.12, M.lampW, x, 4.42, 0.55);
    }
  }),
  spot('cty_citylight', 'CityLight-Vitrine', 0.9, (g) => {
    oBox(g, 1.3, 0.2, 0.4, M.steelD, 0, 0.1, 0);
    oBox(g, 1.3, 2.0, 0.2, M.black, 0, 1.2, 0);
    for (const s of [1, -1]) {
      oBox(g, 1.1, 1.7, 0.03, M.white, 0, 1.2, 0.11 * s);
      oBox(g, 1.14, 1.74, 0.02, M.glass, 0, 1.2, 0.13 * s);
    }
  }),
  spot('cty_telefon', 'Telefonzelle', 0.8, phoneBox),
  entry('cty_kiosk', 'Zeitungskiosk', 'Bauten', 2.2, (g) => {
    oBox(g, 3.2, 2.5, 2.4, CT.kiosk, 0, 1.25, 0);
    oBox(g, 3.8, 0.15, 3.0, M.roofD, 0, 2.58, 0);
    oBox(g, 2.2, 1.0, 0.04, M.glass, 0, 1.5, 1.21);
    oBox(g, 2.6, 0.06, 0.7, M.red, 0, 2.2, 1.55);
    oBox(g, 2.4, 0.08, 0.4, M.steel, 0, 1.0, 1.4);
    oBox(g, 2.4, 0.4, 0.06, M.white, 0, 2.4, 1.23);
  }),
  spot('cty_bushalt', 'Bushaltestelle mit Werbevitrine', 2.2, (g) => {
    oBox(g, 3.6, 0.1, 1.4, M.steelD, 0, 2.5, 0);
    for (const x of [-1.75, 1.75]) oBox(g, 0.07, 2.5, 0.07, M.steelD, x, 1.25, -0.6);
    oBox(g, 1.5, 2.0, 0.08, M.white, 0.9, 1.3, -0.6);
    oBox(g, 1.7, 2.2, 0.04, M.glass, -0.85, 1.3, -0.6);
    for (const x of [-1.75, 1.75]) oBox(g, 0.04, 2.2, 1.2, M.glass, x, 1.3, 0);
    oBox(g, 1.9, 0.06, 0.4, M.wood, -0.5, 0.5, -0.4);
    oCyl(g, 0.04, 0.04, 3.2, M.steelD, 2.4, 1.6, 0.5, 6);
    disc(g, 0.3, M.yellow, 2.4, 3.2, 0.54);
  }),
  spot('cty_automat', 'Verkaufsautomat (rot)', 0.6, (g) => {
    oBox(g, 0.9, 1.9, 0.55, CT.vend, 0, 0.95, 0);
    oBox(g, 0.6, 1.1, 0.03, M.glassD, -0.08, 1.25, 0.29);
    oBox(g, 0.16, 0.6, 0.03, M.greyD, 0.32, 1.1, 0.29);
  }),
  spot('cty_verteiler', 'Stromverteiler groß (grau)', 1.2, (g) => {
    oBox(g, 1.9, 0.25, 0.6, M.concreteD, 0, 0.125, 0);
    oBox(g, 1.8, 1.5, 0.5, M.greyL, 0, 1.0, 0);
    oBox(g, 1.9, 0.08, 0.6, M.steel, 0, 1.79, 0);
    oBox(g, 0.02, 1.4, 0.02, M.greyD, 0, 1.0, 0.26);
    for (const x of [-0.12, 0.12]) oBox(g, 0.05, 0.2, 0.04, M.chrome, x, 1.0, 0.27);
  }),
  spot('cty_ampelkasten', 'Ampel-Steuerkasten', 0.5, (g) => {
    oBox(g, 0.55, 0.15, 0.35, M.concreteD, 0, 0.075, 0);
    oBox(g, 0.5, 1.4, 0.3, CT.cabinet, 0, 0.85, 0);
    oBox(g, 0.56, 0.06, 0.36, M.steel, 0, 1.58, 0);
    oBox(g, 0.05, 0.2, 0.03, M.chrome, 0.15, 0.9, 0.16);
  }),
  spot('cty_stadtplan', 'Stadtplan-Tafel', 0.9, (g) => {
    for (const x of [-0.6, 0.6]) oBox(g, 0.1, 2.4, 0.1, M.steelD, x, 1.2, 0);
    oBox(g, 1.6, 1.1, 0.08, CT.cBlue, 0, 1.7, 0);
    oBox(g, 1.4, 0.9, 0.02, M.white, 0, 1.7, 0.05);
    oBox(g, 1.7, 0.06, 0.3, M.steelD, 0, 2.35, 0.05);
  }),
  entry(
    'cty_toilette',
    'Toilettenhäuschen',
    'Bauten',
    1.3,
    (g) => {
      oBox(g, 1.8, 2.6, 1.8, CT.toilet, 0, 1.3, 0);
      oBox(g, 2.0, 0.1, 2.0, M.roofD, 0, 2.65, 0);
      oBox(g, 0.9, 2.0, 0.05, M.greyL, -0.2, 1.0, 0.92);
      oBox(g, 0.3, 0.3, 0.03, M.white, 0.6, 2.2, 0.92);
    },
    { nomap: true },
  ),
  spot('cty_denkmal', 'Denkmal mit Sockel', 1.8, (g) => {
    oBox(g, 3.2, 0.3, 3.2, CT.concD, 0, 0.15, 0);
    oBox(g, 2.2, 0.3, 2.2, CT.conc, 0, 0.45, 0);
    oBox(g, 1.4, 2.0, 1.4, CT.stone, 0, 1.6, 0);
    oBox(g, 1.6, 0.2, 1.6, CT.concD, 0, 2.7, 0);
    oCyl(g, 0.25, 0.32, 1.3, CT.patina, 0, 3.45, 0);
    oIco(g, 0.26, CT.patina, 0, 4.3, 0);
  }),
  spot('cty_basketball', 'Basketballplatz (Streetball)', 6, basketballCourt),
  spot('cty_tischtennis', 'Tischtennisplatte (Beton)', 1.6, (g) => {
    oBox(g, 2.7, 0.12, 1.5, CT.tt, 0, 0.76, 0);
    oBox(g, 0.04, 0.2, 1.55, M.steel, 0, 0.92, 0);
    for (const x of [-1, 1]) oBox(g, 0.12, 0.7, 1.2, CT.concD, x, 0.35, 0);
  }),
  spot('cty_skate_rampe', 'Skate-Rampe (Quarterpipe)', 2, (g) => {
    rot(oBox(g, 3, 0.08, 2.163, CT.ply, 0, 0.6, 0), 0.588);
    oBox(g, 3, 1.2, 0.1, CT.conc, 0, 0.6, -0.9);
    oBox(g, 3, 0.06, 0.08, M.chrome, 0, 1.2, -0.85);
    for (const x of [-1.5, 1.5]) oBox(g, 0.08, 1.2, 0.11, CT.concD, x, 0.6, -0.9);
  }),
  spot('cty_skate_box', 'Skate-Funbox', 1.4, (g) => {
    oBox(g, 2.4, 0.5, 1.4, CT.conc, 0, 0.25, 0);
    for (const z of [-0.7, 0.7]) oBox(g, 2.4, 0.05, 0.05, M.chrome, 0, 0.52, z);
  }),
];
