import { SphereGeometry } from 'three';
import { sides } from '../boxSets';
import { ds, entriesOf, QUARTER } from '../kitFrame';
import { OM, OX, put } from '../primitives';
import type { CatalogEntry } from '../types';
import { bx, co, cy, ic, rot, Z } from './frame';

const { cos, PI, sin } = Math;

/** Sheet metal of the satellite dish, seen from both sides. */
const DISH = ds(0xe6e6e6);

const deco = entriesOf('Deko');

/** What stands about in streets, parks, yards and camps, fires included. */
export const CATALOG_DECO: readonly CatalogEntry[] = [
  deco('bench', 'Parkbank', 1.1, (g) => {
    for (const z of [-0.15, 0, 0.15]) bx(g, 1.6, 0.05, 0.12, OM.plank, 0, 0.45, z);
    for (const y of [0.7, 0.82, 0.94]) bx(g, 1.6, 0.1, 0.04, OM.plank, 0, y, -0.28);
    // A little deeper than the slats reach: flush, the two would flicker.
    sides(g, 0.06, 0.9, 0.51, Z.steelD, 0.7, 0.45, -0.05);
  }),
  deco('picnic', 'Picknicktisch', 1.4, (g) => {
    bx(g, 1.8, 0.06, 0.8, OM.plank, 0, 0.78, 0);
    for (const z of [-0.65, 0.65]) bx(g, 1.8, 0.06, 0.28, OM.plank, 0, 0.45, z);
    for (const x of [-0.7, 0.7]) {
      rot(bx(g, 0.07, 0.8, 0.07, OM.wood, x, 0.38, 0.28), -0.4);
      rot(bx(g, 0.07, 0.8, 0.07, OM.wood, x, 0.38, -0.28), 0.4);
    }
    // They carry the benches.
    for (const x of [-0.7, 0.7]) rot(cy(g, 0.02, 0.02, 1.5, OM.wood, x, 0.4, 0, 6), QUARTER);
  }),
  deco('trashcan', 'Mülleimer', 0.5, (g) => {
    cy(g, 0.28, 0.22, 0.8, Z.cGreenD, 0, 0.4, 0);
    cy(g, 0.3, 0.3, 0.06, Z.steelD, 0, 0.82, 0);
  }),
  deco('mailbox', 'Briefkasten', 0.5, (g) => {
    cy(g, 0.04, 0.04, 1.1, Z.steelD, 0, 0.55, 0, 5);
    bx(g, 0.5, 0.35, 0.3, Z.yellow, 0, 1.2, 0);
    bx(g, 0.3, 0.04, 0.02, Z.black, 0, 1.28, 0.16);
  }),
  deco('phone_booth', 'Telefonzelle', 0.9, (g) => {
    for (const x of [-0.45, 0.45]) for (const z of [-0.45, 0.45]) bx(g, 0.06, 2.3, 0.06, Z.red, x, 1.15, z);
    bx(g, 1.0, 0.1, 1.0, Z.red, 0, 2.35, 0);
    bx(g, 0.9, 0.2, 0.9, Z.red, 0, 0.1, 0);
    for (const z of [-0.45, 0.45]) bx(g, 0.84, 1.8, 0.03, Z.glass, 0, 1.2, z);
    sides(g, 0.03, 1.8, 0.84, Z.glass, 0.45, 1.2);
  }),
  deco('bus_stop', 'Bushaltestelle', 2.0, (g) => {
    sides(g, 0.08, 2.4, 0.08, Z.steelD, 1.5, 1.2, -0.5);
    bx(g, 3.4, 0.1, 1.4, Z.steelD, 0, 2.45, 0);
    bx(g, 3, 1.6, 0.04, Z.glass, 0, 1.4, -0.5);
    bx(g, 2.2, 0.08, 0.5, OM.plank, 0, 0.5, -0.3);
    bx(g, 0.6, 0.9, 0.04, Z.yellow, 1.3, 1.5, 0.8);
    cy(g, 0.03, 0.03, 2, Z.steelD, 1.3, 1.0, 0.75, 5);
  }),
  deco('billboard', 'Plakatwand', 2.4, (g) => {
    sides(g, 0.2, 4.2, 0.2, Z.steelD, 1.8, 2.1, -0.2);
    // Each layer is thicker than the one below it, so that both faces show it.
    bx(g, 5, 2.6, 0.15, Z.white, 0, 4.0, 0);
    bx(g, 4.6, 2.2, 0.17, Z.fab1, 0, 4.0, 0);
    bx(g, 3.0, 0.5, 0.19, Z.yellow, 0, 4.4, 0);
    bx(g, 2.0, 0.3, 0.19, Z.red, 0, 3.6, 0);
    bx(g, 5.2, 0.12, 0.3, Z.steelD, 0, 5.4, 0);
  }),
  deco('fire_barrel', 'Feuertonne', 0.7, (g) => {
    cy(g, 0.4, 0.4, 1, Z.rustD, 0, 0.5, 0, 10);
    cy(g, 0.42, 0.42, 0.08, OM.band, 0, 0.3, 0, 10);
    co(g, 0.3, 0.8, Z.fire, 0, 1.3, 0, 6);
    co(g, 0.17, 0.5, Z.fire2, 0, 1.2, 0, 6);
  }),
  deco('brazier', 'Feuerschale', 0.9, (g) => {
    for (const a of [0, 2.1, 4.2]) {
      const leg = bx(g, 0.06, 0.9, 0.06, Z.steelD, 0.35 * cos(a), 0.4, 0.35 * sin(a));
      rot(leg, 0.25 * sin(a), 0, -0.25 * cos(a));
    }
    cy(g, 0.6, 0.35, 0.3, Z.steelD, 0, 0.9, 0, 10);
    co(g, 0.3, 0.7, Z.fire, 0, 1.3, 0, 6);
    co(g, 0.17, 0.45, Z.fire2, 0, 1.2, 0, 6);
  }),
  deco('floodlight', 'Flutlichtmast', 0.8, (g) => {
    cy(g, 0.12, 0.2, 8, Z.steelD, 0, 4, 0, 6);
    bx(g, 1.4, 0.7, 0.2, Z.steelD, 0, 8.2, 0.2);
    for (const x of [-0.45, 0, 0.45]) bx(g, 0.35, 0.5, 0.05, Z.lamp, x, 8.2, 0.33);
  }),
  deco('torch_post', 'Fackel', 0.5, (g) => {
    cy(g, 0.05, 0.07, 2.0, OM.wood, 0, 1.0, 0, 5);
    cy(g, 0.13, 0.08, 0.3, Z.steelD, 0, 2.05, 0, 6);
    co(g, 0.14, 0.5, Z.fire, 0, 2.4, 0, 5);
    co(g, 0.08, 0.3, Z.fire2, 0, 2.35, 0, 5);
  }),
  deco('log_pile', 'Holzstapel', 1.4, (g) => {
    for (let n = 0; n < 4; n++) {
      for (let i = 0; i < (n < 3 ? 4 : 2); i++) {
        const x = -0.5 + 0.36 * i + 0.18 * (n % 2);
        rot(cy(g, 0.17, 0.17, 2.2, OX.log, x, 0.17 + 0.31 * n, 0, 6), QUARTER);
      }
    }
  }),
  deco('scarecrow', 'Vogelscheuche', 0.8, (g) => {
    cy(g, 0.05, 0.05, 2.2, OM.wood, 0, 1.1, 0, 5);
    bx(g, 1.5, 0.08, 0.08, OM.wood, 0, 1.6, 0);
    bx(g, 0.5, 0.7, 0.25, Z.fab2, 0, 1.4, 0);
    ic(g, 0.22, Z.straw, 0, 2.0, 0);
    co(g, 0.3, 0.3, Z.brown, 0, 2.3, 0, 6);
    // A little deeper than the bar: flush, the two would flicker.
    sides(g, 0.08, 0.5, 0.09, Z.straw, 0.7, 1.35);
  }),
  deco('wheelbarrow', 'Schubkarre', 0.9, (g) => {
    bx(g, 0.9, 0.35, 0.7, Z.steel, 0.1, 0.55, 0);
    for (const z of [-0.3, 0.3]) rot(bx(g, 1.2, 0.05, 0.05, OM.wood, -0.7, 0.6, z), 0, 0, 0.1);
    rot(cy(g, 0.25, 0.25, 0.1, Z.black, 0.7, 0.25, 0), QUARTER);
    for (const z of [-0.3, 0.3]) bx(g, 0.05, 0.62, 0.05, OM.wood, -0.5, 0.31, z);
  }),
  deco('tombstone', 'Grabstein', 0.6, (g) => {
    bx(g, 0.7, 1.0, 0.18, Z.stone, 0, 0.5, 0);
    rot(cy(g, 0.35, 0.35, 0.18, Z.stone, 0, 1.0, 0, 10), QUARTER);
    bx(g, 0.9, 0.12, 0.5, OM.rock2, 0, 0.06, 0.1);
  }),
  deco('satellite_dish', 'Satellitenschüssel', 1.0, (g) => {
    cy(g, 0.06, 0.08, 1.2, Z.steelD, 0, 0.6, 0, 6);
    rot(put(g, new SphereGeometry(0.9, 12, 6, 0, 2 * PI, 0, 0.7), DISH, 0, 1.9, 0.4), -0.62 * PI);
    bx(g, 0.05, 0.05, 0.9, Z.steelD, 0, 1.9, 0);
  }),
  deco('solar_panel', 'Solarpanel', 1.3, (g) => {
    rot(bx(g, 2.2, 0.06, 1.2, Z.solar, 0, 0.9, 0), 0.5);
    for (const x of [-0.7, 0, 0.7]) rot(bx(g, 0.03, 0.07, 1.2, Z.chrome, x, 0.9, 0), 0.5);
    sides(g, 0.05, 0.97, 0.05, Z.steelD, 0.9, 0.485, -0.15);
  }),
  deco('haystack', 'Heuhaufen', 1.9, (g) => {
    cy(g, 1.5, 1.6, 1.4, Z.straw, 0, 0.7, 0, 10);
    co(g, 1.5, 1.4, Z.straw, 0, 2.1, 0, 10);
  }),
  deco('hydrant', 'Hydrant', 0.4, (g) => {
    cy(g, 0.14, 0.17, 0.7, Z.red, 0, 0.35, 0);
    cy(g, 0.17, 0.17, 0.06, Z.red, 0, 0.75, 0);
    for (const x of [-0.2, 0.2]) rot(cy(g, 0.06, 0.06, 0.2, Z.chrome, x, 0.5, 0, 6), 0, 0, QUARTER);
  }),
  deco('signpost', 'Wegweiser', 0.6, (g) => {
    cy(g, 0.05, 0.06, 2.6, OM.wood, 0, 1.3, 0, 5);
    for (let i = 0; i < 3; i++) {
      const s = i % 2 ? -1 : 1;
      const y = 2.3 - 0.35 * i;
      bx(g, 1.0, 0.22, 0.04, OM.plank, 0.4 * s, y, 0.06);
      rot(co(g, 0.14, 0.2, OM.plank, 0.92 * s, y, 0.06, 3), 0, 0, -s * QUARTER);
    }
  }),
  deco(
    'sleeping_bag',
    'Schlafsack',
    1.0,
    (g) => {
      bx(g, 0.8, 0.14, 1.9, Z.sleepbag, 0, 0.08, 0);
      bx(g, 0.5, 0.1, 0.4, Z.white, 0, 0.17, -0.7);
    },
    { nomap: true },
  ),
  deco('camp_seats', 'Sitzstämme (Lager)', 1.6, (g) => {
    for (let i = 0; i < 4; i++) {
      const a = i * QUARTER + 0.4;
      // Lies along the circle: its axis points to (-sin a, 0, cos a).
      rot(cy(g, 0.2, 0.22, 1.3, OX.log, 1.4 * cos(a), 0.22, 1.4 * sin(a), 6), QUARTER, 0, a);
    }
  }),
];
