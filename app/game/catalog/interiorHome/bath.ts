import type { Group, Material } from 'three';
import { corners, sides } from '../boxSets';
import { entriesOf, QUARTER, rot } from '../kitFrame';
import { oBox as bx, oCyl as cy, oIco as ic, oPlane as pl } from '../primitives';
import type { CatalogEntry } from '../types';
import { handle, N, tor } from './frame';

function toilet(g: Group): void {
  bx(g, 0.4, 0.4, 0.55, N.white, 0, 0.2, 0);
  cy(g, 0.2, 0.15, 0.1, N.white, 0, 0.45, 0.08, 10);
  bx(g, 0.34, 0.3, 0.16, N.white, 0, 0.55, -0.22);
  cy(g, 0.17, 0.17, 0.02, N.white2, 0, 0.51, 0.08, 10);
  bx(g, 0.36, 0.03, 0.2, N.white2, 0, 0.72, -0.22);
  bx(g, 0.05, 0.03, 0.03, N.chrome, 0.12, 0.74, -0.22);
}

/** The front right of the door stays open. */
function stall(g: Group): void {
  sides(g, 0.04, 1.9, 1.5, N.tileB, 0.5, 1.05);
  bx(g, 1.0, 1.9, 0.04, N.tileB, 0, 1.05, -0.73);
  bx(g, 0.32, 0.32, 0.5, N.white, 0, 0.16, -0.45);
  cy(g, 0.17, 0.13, 0.1, N.white, 0, 0.37, -0.35, 10);
  bx(g, 0.3, 0.24, 0.14, N.white, 0, 0.5, -0.65);
  bx(g, 0.02, 1.7, 0.04, N.greyD, -0.38, 1.05, 0.73);
  bx(g, 0.4, 1.5, 0.03, N.tileB, -0.2, 1.1, 0.73);
  bx(g, 0.03, 0.12, 0.03, N.red, 0.1, 1.0, 0.75);
}

function vanity(g: Group): void {
  bx(g, 1.4, 0.75, 0.5, N.cab, 0, 0.4, 0);
  bx(g, 1.44, 0.04, 0.52, N.white, 0, 0.79, 0);
  for (const x of [-0.35, 0.35]) {
    bx(g, 0.4, 0.03, 0.3, N.white2, x, 0.81, 0.04);
    cy(g, 0.02, 0.02, 0.14, N.chrome, x, 0.88, -0.17, 6);
    bx(g, 0.02, 0.02, 0.1, N.chrome, x, 0.95, -0.12);
  }
  bx(g, 0.015, 0.65, 0.01, N.cabD, 0, 0.4, 0.255);
  for (const x of [-0.1, 0.1]) handle(g, x, 0.55, 0.27);
}

function bathtub(g: Group): void {
  bx(g, 1.75, 0.55, 0.8, N.white, 0, 0.35, 0);
  corners(g, 0.07, 0.1, 0.07, N.chrome, 0.8, 0.05, 0.3);
  bx(g, 1.6, 0.04, 0.65, N.tileB, 0, 0.63, 0);
  cy(g, 0.02, 0.02, 0.16, N.chrome, -0.8, 0.7, -0.3, 6);
  bx(g, 0.02, 0.02, 0.14, N.chrome, -0.8, 0.78, -0.22);
  bx(g, 0.1, 0.02, 0.02, N.chrome, -0.8, 0.72, -0.33);
}

/** Corner piece: glass towards +x and +z. */
function shower(g: Group): void {
  bx(g, 1.0, 0.08, 1.0, N.white, 0, 0.04, 0);
  bx(g, 1.0, 2.0, 0.025, N.glass, 0, 1.08, 0.49);
  bx(g, 0.025, 2.0, 1.0, N.glass, 0.49, 1.08, 0);
  bx(g, 1.0, 0.03, 0.04, N.chrome, 0, 2.08, 0.49);
  bx(g, 0.04, 0.03, 1.0, N.chrome, 0.49, 2.08, 0);
  cy(g, 0.015, 0.015, 1.6, N.chrome, -0.45, 1.2, -0.45, 6);
  bx(g, 0.02, 0.02, 0.25, N.chrome, -0.45, 2.0, -0.33);
  cy(g, 0.09, 0.07, 0.03, N.chrome, -0.45, 1.97, -0.2);
  bx(g, 0.1, 0.03, 0.03, N.chrome, -0.45, 1.2, -0.42);
  bx(g, 0.02, 0.2, 0.025, N.chrome, 0.42, 1.0, 0.5);
}

/** Washer and dryer differ in their colours only. */
function frontLoader(body: Material, strip: Material, ring: Material, light: Material) {
  return (g: Group): void => {
    bx(g, 0.6, 0.85, 0.6, body, 0, 0.43, 0);
    bx(g, 0.58, 0.1, 0.02, strip, 0, 0.8, 0.305);
    tor(g, 0.17, 0.025, ring, 0, 0.4, 0.31, 0);
    rot(cy(g, 0.15, 0.15, 0.02, N.glass, 0, 0.4, 0.31, 12), QUARTER);
    bx(g, 0.06, 0.03, 0.02, light, 0.2, 0.8, 0.32);
  };
}

function boiler(g: Group): void {
  cy(g, 0.35, 0.35, 1.5, N.white2, 0, 0.9, 0, 12);
  for (const y of [0.18, 1.64]) cy(g, 0.36, 0.36, 0.05, N.greyD, 0, y, 0, 12);
  bx(g, 0.18, 0.18, 0.04, N.greyD, 0, 1.0, 0.35);
  cy(g, 0.03, 0.03, 0.2, N.copper, -0.12, 1.75, 0, 6);
  cy(g, 0.03, 0.03, 0.2, N.blue, 0.12, 1.75, 0, 6);
}

const bath = entriesOf('Bad');
const bathProp = entriesOf('Bad', { nomap: true });

export const BATH: readonly CatalogEntry[] = [
  bath('in_toilet', 'Toilette', 0.45, toilet),
  bathProp('in_urinal', 'Urinal (Wand)', 0.3, (g) => {
    bx(g, 0.34, 0.6, 0.3, N.white, 0, 0.9, 0);
    cy(g, 0.12, 0.12, 0.2, N.white2, 0, 0.8, 0.12);
    bx(g, 0.05, 0.1, 0.05, N.chrome, 0, 1.28, -0.05);
    bx(g, 0.06, 0.2, 0.04, N.chrome, 0, 0.5, -0.05);
  }),
  bath('in_wc_stall', 'WC-Kabine (mit Toilette)', 1.0, stall),
  bath('in_washbasin', 'Waschbecken (Standfuß)', 0.4, (g) => {
    cy(g, 0.08, 0.1, 0.7, N.white, 0, 0.35, -0.05);
    bx(g, 0.55, 0.14, 0.42, N.white, 0, 0.8, 0);
    bx(g, 0.4, 0.04, 0.3, N.white2, 0, 0.88, 0.02);
    cy(g, 0.02, 0.02, 0.12, N.chrome, 0, 0.94, -0.14, 6);
    bx(g, 0.02, 0.02, 0.1, N.chrome, 0, 1.0, -0.09);
  }),
  bath('in_vanity', 'Waschtisch mit Unterschrank (2 Becken)', 0.9, vanity),
  bathProp('in_mirror_cab', 'Spiegelschrank (Wand)', 0.4, (g) => {
    bx(g, 0.7, 0.8, 0.14, N.white, 0, 1.6, 0);
    bx(g, 0.64, 0.74, 0.01, N.mirror, 0, 1.6, 0.075);
    bx(g, 0.5, 0.04, 0.1, N.warm, 0, 2.03, 0.02);
  }),
  bath('in_bathtub', 'Badewanne', 1.0, bathtub),
  bath('in_shower', 'Duschkabine', 0.7, shower),
  bath('in_washer', 'Waschmaschine', 0.4, frontLoader(N.white, N.white2, N.chrome, N.ledB)),
  bath('in_dryer', 'Wäschetrockner', 0.4, frontLoader(N.white2, N.greyD, N.greyL, N.ledR)),
  bathProp('in_towel_rack', 'Handtuchhalter mit Handtüchern', 0.4, (g) => {
    bx(g, 0.7, 0.025, 0.025, N.chrome, 0, 1.2, 0.06);
    sides(g, 0.03, 0.03, 0.08, N.chrome, 0.33, 1.2, 0.03);
    bx(g, 0.28, 0.5, 0.03, N.blue, -0.15, 0.95, 0.09);
    bx(g, 0.28, 0.45, 0.03, N.red, 0.17, 0.97, 0.09);
  }),
  bathProp('in_laundry_basket', 'Wäschekorb', 0.3, (g) => {
    cy(g, 0.26, 0.2, 0.5, N.sand, 0, 0.25, 0, 10);
    cy(g, 0.25, 0.25, 0.02, N.fab1, 0, 0.5, 0, 10);
    ic(g, 0.14, N.fab2, 0.05, 0.55, 0.03, 1.2, 0.8, 1);
    ic(g, 0.1, N.white, -0.08, 0.57, -0.05);
  }),
  bathProp('in_bathmat', 'Badematte', 0.5, (g) => {
    pl(g, 0.9, 0.55, N.blue, 0, 0.04, 0);
    pl(g, 0.8, 0.45, N.blueD, 0, 0.045, 0);
  }),
  bath('in_boiler', 'Warmwasserspeicher', 0.4, boiler),
  bathProp('in_firstaid', 'Verbandkasten (Wand)', 0.3, (g) => {
    bx(g, 0.4, 0.3, 0.12, N.white, 0, 1.5, 0);
    bx(g, 0.2, 0.06, 0.01, N.red, 0, 1.5, 0.066);
    bx(g, 0.06, 0.2, 0.01, N.red, 0, 1.5, 0.066);
  }),
  bathProp('in_soap_set', 'Seifenspender & Zahnputzbecher', 0.2, (g) => {
    cy(g, 0.04, 0.04, 0.16, N.tileB, -0.08, 0.08, 0);
    cy(g, 0.01, 0.01, 0.06, N.chrome, -0.08, 0.19, 0, 4);
    bx(g, 0.05, 0.015, 0.015, N.chrome, -0.06, 0.22, 0);
    cy(g, 0.04, 0.035, 0.1, N.glass, 0.08, 0.05, 0);
    cy(g, 0.006, 0.006, 0.18, N.red, 0.075, 0.1, 0, 4);
    cy(g, 0.006, 0.006, 0.18, N.blue, 0.095, 0.1, 0, 4);
  }),
];
