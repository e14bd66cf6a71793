import type { Group } from 'three';
import { HELI_BLINK_MAT } from '../dayMaterials';
import { entriesOf, QUARTER } from '../kitFrame';
import { OM } from '../primitives';
import type { CatalogEntry } from '../types';
import { bx, cy, gable, ic, pl, rot, sb, Z } from './frame';

const post = entriesOf('Militär');

/** A light on the ground beside a helipad. */
function padLight(g: Group, x: number, z: number): void {
  cy(g, 0.3, 0.34, 0.1, Z.steelD, x, 0.05, z, 10);
  ic(g, 0.2, HELI_BLINK_MAT, x, 0.14, z, 1, 0.55, 1);
}

/** Posts, tents and stores of the army, and the helipad with its lights. */
export const CATALOG_MILITARY: readonly CatalogEntry[] = [
  post('mg_nest', 'MG-Nest', 2.4, (g) => {
    sb(g, 0, -1.3);
    for (const x of [-1.45, 1.45]) sb(g, x, -0.1, QUARTER);
    bx(g, 0.1, 0.9, 0.1, Z.steelD, 0, 0.5, -0.3);
    bx(g, 0.1, 0.1, 1.0, Z.steelD, 0, 1.0, 0.1);
    bx(g, 0.3, 0.2, 0.4, Z.black, 0, 0.95, -0.4);
  }),
  post('watchpost', 'Beobachtungsposten', 1.6, (g) => {
    for (const x of [-0.9, 0.9]) for (const z of [-0.9, 0.9]) bx(g, 0.15, 3.0, 0.15, OM.wood, x, 1.5, z);
    bx(g, 2.2, 0.15, 2.2, OM.plank, 0, 3.0, 0);
    for (const z of [-1, 1]) bx(g, 2.1, 0.8, 0.06, Z.olive, 0, 3.55, z);
    for (const x of [-1, 1]) bx(g, 0.06, 0.8, 2.1, Z.olive, x, 3.55, 0);
    bx(g, 2.6, 0.12, 2.6, Z.olive2, 0, 4.4, 0);
    for (const x of [-1, 1]) for (const z of [-1, 1]) bx(g, 0.08, 0.9, 0.08, OM.wood, x, 3.95, z);
  }),
  post(
    'tent_big',
    'Armeezelt',
    3.6,
    (g) => {
      bx(g, 5.6, 1.6, 3.4, Z.olive, 0, 0.8, 0);
      gable(g, 6.0, 3.7, Z.olive2, 1.0).position.y = 1.6;
      bx(g, 1.4, 1.3, 0.06, OM.dark, 0, 0.7, 1.72);
    },
    { foot: [0, 0, 2.7, 1.65], roofMin: 1.4 },
  ),
  post(
    'barracks',
    'Baracke',
    6.5,
    (g) => {
      pl(g, 9.7, 3.7, OM.wood, 0, 0.02, 0);
      bx(g, 10, 2.6, 0.3, Z.khaki, 0, 1.3, -2);
      for (const x of [-4.85, 4.85]) bx(g, 0.3, 2.6, 4, Z.khaki, x, 1.3, 0);
      for (const x of [-3.2, 3.2]) bx(g, 3.6, 2.6, 0.3, Z.khaki, x, 1.3, 2);
      bx(g, 2.8, 0.6, 0.3, Z.khaki, 0, 2.3, 2);
      bx(g, 10.4, 0.14, 4.6, Z.olive2, 0, 2.65, 0);
      for (const x of [-3.2, 3.2]) bx(g, 1.4, 0.8, 0.05, Z.glass, x, 1.5, 2.17);
    },
    { foot: [0, 0, 4.8, 1.95], roofMin: 2.5 },
  ),
  post('ammo_stack', 'Munitionsstapel', 1.3, (g) => {
    for (const x of [-0.5, 0.5]) {
      bx(g, 0.9, 0.55, 0.6, Z.olive, x, 0.28, 0);
      bx(g, 0.9, 0.55, 0.6, Z.olive2, x, 0.85, 0);
    }
    bx(g, 0.9, 0.55, 0.6, Z.olive, 0, 1.4, 0);
  }),
  post(
    'camo_net',
    'Tarnnetz (Deko)',
    3.0,
    (g) => {
      for (const x of [-2.8, 2.8]) for (const z of [-2.8, 2.8]) bx(g, 0.1, 2.5, 0.1, OM.wood, x, 1.25, z);
      pl(g, 6, 6, Z.net, 0, 2.5, 0);
      for (const z of [-1.5, 1.5]) for (const x of [-2, 0, 2]) ic(g, 0.5, Z.olive2, x, 2.55, z, 1, 0.1, 1);
    },
    { foot: [0, 0, 3, 3], roofMin: 2.4 },
  ),
  post(
    'helipad',
    'Hubschrauberlandeplatz',
    5,
    (g) => {
      pl(g, 10, 10, Z.helipad, 0, 0.03, 0);
      for (const x of [-0.9, 0.9]) pl(g, 0.5, 3.2, Z.helipadH, x, 0.04, 0);
      pl(g, 1.4, 0.5, Z.helipadH, 0, 0.04, 0);
    },
    { map: { col: '#555a64', b: [5, 5] } },
  ),
  post('radar', 'Radaranlage', 1.4, (g) => {
    cy(g, 0.25, 0.4, 3.0, Z.steelD, 0, 1.5, 0);
    rot(bx(g, 3.2, 1.6, 0.15, Z.cGrey, 0, 3.8, 0), -0.3);
    bx(g, 0.3, 0.3, 1.0, Z.steel, 0, 3.8, 0.5);
  }),
  post('flag_pole', 'Fahnenmast', 0.6, (g) => {
    cy(g, 0.05, 0.08, 7, Z.chrome, 0, 3.5, 0, 6);
    bx(g, 1.4, 0.9, 0.03, Z.flag, 0.75, 6.4, 0);
    ic(g, 0.1, Z.yellow, 0, 7.05, 0);
  }),
  post('fuel_drums', 'Treibstofffässer', 1.3, (g) => {
    for (const [x, z] of [
      [-0.5, -0.3],
      [0.5, -0.3],
      [0, 0.55],
    ]) {
      cy(g, 0.4, 0.4, 1, Z.olive, x, 0.5, z, 10);
      for (const y of [0.3, 0.7]) cy(g, 0.42, 0.42, 0.06, Z.olive2, x, y, z, 10);
    }
  }),
  post('heli_light', 'Helipad-Bodenlicht (rot blinkend)', 0.5, (g) => padLight(g, 0, 0), { nomap: true }),
  post(
    'heli_lights_4',
    'Helipad-Befeuerung (4 Ecken, 10x10)',
    7.5,
    (g) => {
      for (const x of [-5.2, 5.2]) for (const z of [-5.2, 5.2]) padLight(g, x, z);
    },
    { nomap: true },
  ),
];
