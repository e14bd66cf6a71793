import { cellarMat, paveMat } from '../groundTextures';
import { entry, QUARTER } from '../kitFrame';
import { ftile, OM, OX, oDisc, tile } from '../primitives';
import type { CatalogEntry } from '../types';
import { bx, co, cy, ic, pl, rot, Z } from './frame';

const { cos, sin } = Math;

const GROUND: readonly CatalogEntry[] = [
  tile('Schnee', 'ground_snow', Z.snow, 0.01),
  tile('Matsch', 'ground_mud', Z.mud, 0.01, (g) => {
    for (let i = 0; i < 5; i++) {
      const a = 2.1 * i;
      oDisc(g, 0.7 + 0.4 * (i % 3), Z.puddle, 2.6 * cos(a), 0.02, 2.6 * sin(a), 1, 1, 10);
    }
  }),
  tile('Kopfsteinpflaster', 'ground_cobble', Z.cobble, 0.01, (g) => {
    for (let i = -3; i <= 3; i++) {
      pl(g, 0.06, 8, OX.jointG, i + 0.5, 0.02, 0);
      pl(g, 8, 0.06, OX.jointG, 0, 0.02, i + 0.5);
    }
  }),
  tile('Fliesen', 'ground_tiles', Z.tilesG, 0.015, (g) => {
    for (let i = -3; i <= 3; i++) {
      pl(g, 0.04, 8, OX.jointG, i, 0.02, 0);
      pl(g, 8, 0.04, OX.jointG, 0, 0.02, i);
    }
  }),
  ftile('Kellerboden', 'ground_cellar', () => cellarMat(2), 0.015),
  tile('Stahlplatte', 'ground_metal', Z.metalG, 0.02, (g) => {
    for (const i of [-2, 0, 2]) {
      pl(g, 0.08, 8, Z.metalLine, i, 0.03, 0);
      pl(g, 8, 0.08, Z.metalLine, 0, 0.03, i);
    }
    for (const x of [-3, 3]) for (const z of [-3, 3]) cy(g, 0.1, 0.1, 0.04, Z.steelD, x, 0.04, z, 6);
  }),
  tile('Teppich', 'ground_carpet', Z.carpetG, 0.02, (g) => {
    pl(g, 7.2, 7.2, Z.rugB, 0, 0.025, 0);
  }),
  tile('Schutt', 'ground_rubble', Z.rubbleG, 0.01, (g) => {
    for (let i = 0; i < 14; i++) {
      const a = 2.4 * i;
      const out = 1 + 0.65 * (i % 5);
      const stone = i % 2 ? OM.rock2 : OM.concrete;
      ic(g, 0.12 + 0.05 * (i % 4), stone, out * cos(a), 0.07, out * sin(a), 1, 0.6, 1);
    }
  }),
  tile('Steppe', 'ground_steppe', Z.steppe, 0.01, (g) => {
    for (let i = 0; i < 9; i++) {
      const a = 1.7 * i;
      const out = 0.8 + 0.8 * (i % 4);
      co(g, 0.07, 0.5, OX.hay, out * cos(a), 0.25, out * sin(a), 4);
    }
  }),
];

const STREET: readonly CatalogEntry[] = [
  entry(
    'sidewalk',
    'Bürgersteig',
    'Straße',
    4,
    (g) => {
      pl(g, 8, 8, paveMat(8, 8, 2), 0, 0.02, 0);
    },
    { grid: 8, map: { col: '#a3a7b0', b: [4.05, 4.05] } },
  ),
  entry(
    'curb',
    'Bordstein 4 m',
    'Straße',
    2,
    (g) => {
      bx(g, 4, 0.18, 0.22, Z.curb, 0, 0.09, 0);
    },
    { nomap: true },
  ),
  entry(
    'road_end',
    'Straße Ende',
    'Straße',
    4,
    (g) => {
      pl(g, 6, 8, OX.asphalt, 0, 0.03, 0);
      for (const x of [-2.8, 2.8]) pl(g, 0.12, 8, OX.lineW, x, 0.04, 0);
      pl(g, 6, 0.14, OX.lineW, 0, 0.04, -3.6);
      for (const x of [-2, 0, 2]) bx(g, 0.5, 0.9, 0.2, x ? OX.white : OX.red2, x, 0.45, -3.9);
    },
    { grid: 8, map: { col: '#474b55', b: [3, 4.05] } },
  ),
  entry(
    'railtrack',
    'Gleis 8 m',
    'Straße',
    4,
    (g) => {
      pl(g, 3, 8, Z.ballast, 0, 0.02, 0);
      for (let i = 0; i < 10; i++) bx(g, 2.3, 0.1, 0.25, Z.sleeper, 0, 0.1, -3.6 + 0.8 * i);
      for (const x of [-0.72, 0.72]) bx(g, 0.1, 0.12, 8, Z.rail, x, 0.2, 0);
    },
    { grid: 8, map: { col: '#5e5a55', b: [1.5, 4] } },
  ),
  entry(
    'boardwalk',
    'Holzweg 8 m',
    'Straße',
    4,
    (g) => {
      for (let i = 0; i < 16; i++) bx(g, 2, 0.06, 0.46, i % 2 ? OM.plank : OM.wood, 0, 0.1, -3.75 + 0.5 * i);
      for (const x of [-0.9, 0.9]) bx(g, 0.1, 0.1, 8, OX.woodD, x, 0.03, 0);
    },
    { grid: 8, map: { col: '#9a6a3a', b: [1, 4] } },
  ),
  entry(
    'manhole',
    'Gullydeckel',
    'Straße',
    0.6,
    (g) => {
      oDisc(g, 0.45, Z.manhole, 0, 0.05, 0, 1, 1, 14);
    },
    { nomap: true },
  ),
  entry(
    'road_arrow',
    'Fahrbahnpfeil',
    'Straße',
    1.2,
    (g) => {
      pl(g, 0.3, 1.6, Z.arrow, 0, 0.05, 0.3);
      // The head is a cone laid flat, its apex towards -z.
      rot(co(g, 0.5, 0.9, Z.arrow, 0, 0.05, -0.9, 3), -QUARTER).scale.z = 0.02;
    },
    { nomap: true },
  ),
];

const WATER: readonly CatalogEntry[] = [
  entry(
    'stream',
    'Bach (begehbar)',
    'Wasser',
    4,
    (g) => {
      pl(g, 4.4, 8, OX.gravel, 0, 0.012, 0);
      pl(g, 3, 8, Z.stream, 0, 0.03, 0);
      for (let i = 0; i < 4; i++) ic(g, 0.18, OM.rock2, i % 2 ? 2.0 : -2.0, 0.08, -3 + 2 * i, 1, 0.6, 1);
    },
    { grid: 8, map: { col: '#4b93b5', b: [1.5, 4.05] } },
  ),
  entry(
    'puddle',
    'Pfütze',
    'Wasser',
    1.2,
    (g) => {
      oDisc(g, 1.1, Z.puddle, 0, 0.04, 0, 1.3, 0.8, 14);
    },
    { nomap: true },
  ),
  entry('fountain', 'Brunnen (Zier)', 'Wasser', 2, (g) => {
    cy(g, 1.7, 1.7, 0.7, OM.concrete, 0, 0.35, 0, 14);
    cy(g, 1.45, 1.45, 0.05, OX.waterS, 0, 0.66, 0, 14);
    cy(g, 0.25, 0.3, 1.3, OM.concrete, 0, 1.0, 0);
    cy(g, 0.7, 0.5, 0.2, OM.concrete, 0, 1.6, 0, 10);
  }),
  entry('well', 'Ziehbrunnen', 'Wasser', 1.0, (g) => {
    cy(g, 0.8, 0.85, 1.0, Z.stone, 0, 0.5, 0, 10);
    cy(g, 0.6, 0.6, 0.04, OX.waterD, 0, 0.9, 0, 10);
    for (const x of [-0.8, 0.8]) bx(g, 0.1, 1.9, 0.1, OM.wood, x, 1.4, 0);
    bx(g, 1.8, 0.1, 0.1, OM.wood, 0, 2.3, 0);
    bx(g, 2, 0.06, 1.0, OM.roof, 0, 2.55, 0);
    for (const x of [-0.8, 0.8]) bx(g, 0.07, 0.2, 0.07, OM.wood, x, 2.43, 0);
  }),
  entry('reeds', 'Schilf', 'Wasser', 1.0, (g) => {
    for (let i = 0; i < 12; i++) {
      const a = 1.1 * i;
      const out = 0.2 + 0.18 * (i % 4);
      cy(g, 0.02, 0.03, 1.4 + 0.3 * (i % 3), Z.fern, out * cos(a), 0.75, out * sin(a), 4);
    }
    for (let i = 0; i < 4; i++) {
      const a = 1.6 * i;
      cy(g, 0.06, 0.06, 0.3, Z.brown, 0.3 * cos(a), 1.5, 0.3 * sin(a), 5);
    }
  }),
  entry('boat', 'Ruderboot', 'Wasser', 2.2, (g) => {
    bx(g, 3.4, 0.12, 1.3, Z.woodD, 0, 0.2, 0);
    for (const s of [-1, 1]) rot(bx(g, 3.6, 0.7, 0.1, OM.plank, 0, 0.5, 0.62 * s), 0.15 * s);
    for (const s of [-1, 1]) rot(bx(g, 0.1, 0.7, 1.2, OM.plank, 1.75 * s, 0.55, 0), 0, 0, -0.3 * s);
    for (const x of [-0.7, 0.7]) bx(g, 0.2, 0.08, 1.3, OM.wood, x, 0.7, 0);
  }),
];

/** Ground tiles, pieces of streets and ways, and water. */
export const CATALOG_GROUND: readonly CatalogEntry[] = [...GROUND, ...STREET, ...WATER];
