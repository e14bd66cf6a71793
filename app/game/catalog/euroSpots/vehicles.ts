import type { Group } from 'three';
import { M } from '../euroBuildings/materials';
import { entriesOf, entry, wheelAt } from '../kitFrame';
import { oBox, oIco } from '../primitives';
import type { CatalogEntry } from '../types';
import { CT } from './materials';

const building = entriesOf('Bauten');

export const CONTAINER_SPOTS: readonly CatalogEntry[] = [
  building('cty_container_stapel', 'Containerstapel (2 hoch, 6 m)', 3.4, (g) => {
    for (const [y, body] of [
      [1.3, CT.cBlue],
      [3.9, CT.cRed],
    ] as const) {
      oBox(g, 6, 2.6, 2.4, body, 0, y, 0);
      for (const z of [-0.3, 0.3]) oBox(g, 0.05, 2.3, 0.05, M.chrome, 3.03, y, z);
    }
  }),
  building('cty_container_gruen', 'Container einzeln (grün/orange)', 3.4, (g) => {
    oBox(g, 6, 2.6, 2.4, CT.cGreen, 0, 1.3, 0);
    oBox(g, 0.05, 2.6, 2.4, CT.cOrange, 3.025, 1.3, 0);
  }),
  building('cty_buerocontainer', 'Bürocontainer (Baustelle)', 3.4, (g) => {
    oBox(g, 6, 0.2, 2.4, M.steelD, 0, 0.1, 0);
    oBox(g, 6, 2.6, 2.4, CT.office, 0, 1.5, 0);
    for (const x of [-1.9, -0.2]) oBox(g, 1.2, 1.0, 0.04, M.glass, x, 1.8, 1.21);
    oBox(g, 0.9, 2.0, 0.05, M.greyL, 1.9, 1.2, 1.21);
    oBox(g, 1.2, 0.2, 0.7, M.steelD, 1.9, 0.1, 1.6);
  }),
  building('cty_mulde', 'Bau-Mulde (Schutt)', 3, (g) => {
    oBox(g, 5, 0.1, 1.9, CT.cRed, 0, 0.35, 0);
    for (const z of [-0.95, 0.95]) oBox(g, 5, 1.1, 0.08, CT.cBlue, 0, 0.9, z);
    for (const x of [-2.5, 2.5]) oBox(g, 0.08, 1.1, 1.9, CT.cBlue, x, 0.9, 0);
    for (const z of [-0.8, 0.8]) oBox(g, 5, 0.12, 0.15, M.steelD, 0, 0.1, z);
    for (const x of [-1.8, 1.8]) oBox(g, 0.15, 0.14, 1.75, M.steelD, x, 0.23, 0);
    oIco(g, 0.5, M.concreteD, 0.3, 0.85, 0, 1.6, 0.6, 1.2);
  }),
];

/** Tyre standing on the ground, its axle along x. */
function wheelX(g: Group, x: number, z: number, radius = 0.45, width = 0.3): void {
  wheelAt(g, radius, width, CT.tire, x, radius, z, 'x', 12);
}

/** Rail bogie with `n` wheels on each side. */
function bogie(g: Group, z: number, n = 2): void {
  oBox(g, 2.2, 0.3, 2.0, M.greyD, 0, 0.55, z);
  for (const x of [-1, 1]) {
    for (let i = 0; i < n; i++) wheelX(g, x, z - 0.8 + (n > 1 ? (1.6 * i) / (n - 1) : 0), 0.45, 0.15);
  }
}

function headlamps(g: Group, w: number, x: number, y: number, z: number): void {
  for (const s of [-1, 1]) oBox(g, w, 0.2, 0.05, M.lampW, x * s, y, z);
}

const vehicle = entriesOf('Verkehr');

/** Long axis along z, front towards +z. */
export const VEHICLE_SPOTS: readonly CatalogEntry[] = [
  vehicle('cty_gueterwagen', 'Güterwagen (geschlossen, 12 m)', 7, (g) => {
    oBox(g, 2.6, 0.3, 12.4, M.black, 0, 0.85, 0);
    oBox(g, 2.8, 2.7, 12, CT.freight, 0, 2.35, 0);
    oBox(g, 2.9, 0.1, 12.2, M.greyD, 0, 3.75, 0);
    for (const z of [-4.2, 4.2]) bogie(g, z);
    for (const s of [-1, 1]) {
      oBox(g, 0.06, 2.3, 3.0, CT.freightD, 1.43 * s, 2.3, 0);
      oBox(g, 0.08, 0.06, 5, M.steel, 1.45 * s, 3.55, 0.5);
    }
    for (const x of [-0.9, 0.9]) for (const z of [-6.3, 6.3]) oBox(g, 0.4, 0.25, 0.35, M.steel, x, 0.95, z);
  }),
  vehicle('cty_sbahn', 'S-Bahn-Wagen (14 m)', 8, (g) => {
    oBox(g, 2.6, 0.3, 13.6, M.black, 0, 0.85, 0);
    oBox(g, 3, 3.1, 14, CT.sbG, 0, 2.5, 0);
    oBox(g, 3.02, 0.8, 14.02, CT.sbR, 0, 1.2, 0);
    oBox(g, 2.8, 0.2, 14, M.greyL, 0, 4.15, 0);
    for (const z of [-3, 3]) oBox(g, 1.6, 0.3, 2.0, M.greyD, 0, 4.4, z);
    for (const x of [-1.51, 1.51]) {
      for (const z of [-5.2, -1.7, 1.7, 5.2]) oBox(g, 0.06, 0.9, 2.0, M.glassD, x, 3.0, z);
    }
    oBox(g, 2.2, 1.0, 0.05, M.glassD, 0, 3.0, 7.02);
    headlamps(g, 0.4, 0.9, 1.8, 7.02);
    for (const z of [-5, 5]) bogie(g, z);
  }),
  vehicle('cty_bus', 'Linienbus (12 m, gelb)', 7, (g) => {
    oBox(g, 2.55, 2.7, 12, CT.bus, 0, 1.85, 0);
    oBox(g, 2.58, 0.9, 10.5, M.glassD, 0, 2.6, 0);
    oBox(g, 2.3, 0.12, 11.5, M.greyL, 0, 3.26, 0);
    oBox(g, 2.3, 1.5, 0.05, M.glassD, 0, 2.3, 6.01);
    oBox(g, 1.8, 0.25, 0.03, M.black, 0, 3.05, 6.03);
    oBox(g, 1.2, 0.08, 0.03, M.lampA, 0, 3.05, 6.04);
    for (const x of [-1.2, 1.2]) for (const z of [-4.2, 3.8]) wheelX(g, x, z, 0.5, 0.35);
    headlamps(g, 0.3, 0.9, 0.9, 6.01);
  }),
  vehicle('cty_transporter', 'Lieferwagen (Kastenwagen, weiß)', 3.5, (g) => {
    oBox(g, 2.0, 0.8, 5.6, CT.van, 0, 0.8, 0);
    oBox(g, 2.0, 1.4, 3.8, CT.van, 0, 1.9, -0.9);
    oBox(g, 2.0, 0.9, 1.6, CT.van, 0, 1.45, 2.0);
    // Closes the slot between cargo box and cab.
    oBox(g, 2.0, 0.7, 0.2, CT.van, 0, 1.55, 1.1);
    oBox(g, 1.8, 0.8, 0.05, M.glassD, 0, 1.46, 2.82);
    for (const x of [-0.95, 0.95]) for (const z of [1.7, -1.6]) wheelX(g, x, z, 0.38, 0.25);
    headlamps(g, 0.3, 0.7, 0.9, 2.82);
  }),
  vehicle('cty_lkw_koffer', 'LKW mit Kofferaufbau (weiß)', 5.5, (g) => {
    oBox(g, 2.2, 0.4, 8.5, M.black, 0, 0.8, 0);
    oBox(g, 2.55, 2.7, 6.2, CT.lkw, 0, 2.35, -1.2);
    oBox(g, 2.4, 2.2, 1.9, CT.cab, 0, 2.1, 3.3);
    oBox(g, 2.1, 0.9, 0.05, M.glassD, 0, 2.5, 4.27);
    for (const x of [-1.05, 1.05]) for (const z of [3.2, -0.8, -2.4]) wheelX(g, x, z, 0.5, 0.35);
    headlamps(g, 0.3, 0.8, 1.2, 4.27);
  }),
  entry(
    'cty_fussgaengerbr',
    'Fußgängerbrücke Überbau (12 m, 5 m hoch)',
    'Bauten',
    6,
    (g) => {
      oBox(g, 12, 0.25, 2.0, CT.concD, 0, 5.0, 0);
      for (const z of [-1, 1]) {
        oBox(g, 12, 1.1, 0.08, CT.concL, 0, 5.7, z);
        oBox(g, 12, 0.06, 0.1, M.chrome, 0, 6.28, z);
      }
      for (const x of [-4.5, 4.5]) oBox(g, 0.6, 5, 0.6, CT.conc, x, 2.5, 0);
    },
    { nomap: true },
  ),
];
