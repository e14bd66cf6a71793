import { ExtrudeGeometry, type Group, type Material, Shape, SphereGeometry } from 'three';
import { entriesOf, entry, grp, QUARTER, torus } from '../kitFrame';
import { put } from '../primitives';
import type { CatalogEntry } from '../types';
import { bx, cy, letterColumns, neonText, pzLetters, rot, Z } from './frame';

type BuildModel = CatalogEntry['build'];

function extrude(g: Group, outline: Shape, depth: number, mat: Material, x: number, y: number, z: number) {
  return put(
    g,
    new ExtrudeGeometry(outline, { depth, bevelEnabled: false, curveSegments: 12 }),
    mat,
    x,
    y,
    z,
  );
}

/** A slice `s` metres high, tip down, standing out by `d` from its back at `z`. */
function pzSlice(g: Group, s: number, d: number, mat: Material, x: number, y: number, z: number) {
  const h = s / 2;
  const outline = new Shape()
    .moveTo(-h, h)
    .quadraticCurveTo(0, h + 0.16 * s, h, h)
    .lineTo(0, -h)
    .lineTo(-h, h);
  return extrude(g, outline, d, mat, x, y, z);
}

/** The crust along the top of a slice of the same height. */
function pzCrustBand(g: Group, s: number, d: number, mat: Material, x: number, y: number, z: number) {
  const h = s / 2;
  const t = 0.14 * s;
  const outline = new Shape()
    .moveTo(-h, h)
    .quadraticCurveTo(0, h + 0.16 * s, h, h)
    .lineTo(0.93 * h, h - t)
    .quadraticCurveTo(0, h + 0.16 * s - 1.1 * t, -0.93 * h, h - t)
    .lineTo(-h, h);
  return extrude(g, outline, d, mat, x, y, z);
}

/** The round logo plate, 2.2 m across at scale 1, its back at z = 0. */
function pzLogo(g: Group, x: number, y: number, sc: number): void {
  const plate = grp(g, 0, x, 0, y);
  plate.scale.setScalar(sc);
  rot(cy(plate, 1.1, 1.1, 0.1, Z.pzRedD, 0, 0, 0.05, 40), QUARTER);
  rot(cy(plate, 0.95, 0.95, 0.04, Z.pzCream, 0, 0, 0.11, 40), QUARTER);
  torus(plate, 1.02, 0.045, Z.pzGlow, 0, 0, 0.1, 56);
  const slice = rot(grp(plate, 0, 0, 0.13, 0.05), 0, 0, -0.6);
  pzSlice(slice, 1.55, 0.08, Z.pzCheese, 0, 0, 0);
  pzCrustBand(slice, 1.55, 0.13, Z.pzCrust, 0, 0, 0);
  for (const [px, py] of [
    [-0.2, 0.3],
    [0.22, 0.2],
    [0.02, -0.22],
  ]) {
    rot(cy(slice, 0.12, 0.12, 0.05, Z.pzRed, px, py, 0.1, 12), QUARTER);
  }
  bx(slice, 0.07, 0.04, 0.02, Z.pzBasil, 0.0, 0.05, 0.1);
  bx(slice, 0.07, 0.04, 0.02, Z.pzBasil, -0.12, -0.05, 0.1);
}

/** A board with raised letters in a neon frame. */
function pzBoardSign(word: string): BuildModel {
  const w = Math.max(0.1 * letterColumns(word) + 0.8, 2.4);
  return (g) => {
    bx(g, w, 1.3, 0.1, Z.pzRedD, 0, 2.6, 0.05);
    bx(g, w - 0.16, 1.14, 0.04, Z.pzCream, 0, 2.6, 0.11);
    for (const s of [-1, 1]) {
      bx(g, w - 0.3, 0.045, 0.04, Z.pzGlowY, 0, 2.6 + 0.5 * s, 0.14);
      bx(g, 0.045, 1.0, 0.04, Z.pzGlowY, s * (w / 2 - 0.15), 2.6, 0.14);
    }
    pzLetters(g, word, Z.pzRed, 0.1, 0, 2.6, 0.15);
  };
}

const dressing = entriesOf('Pizzeria', { nomap: true });

/** Signs, awning and furniture of a pizzeria. Wall pieces have their back at z = 0 and face +z. */
export const CATALOG_PIZZERIA: readonly CatalogEntry[] = [
  dressing('pizza_logo', 'Pizzeria-Logo (rund, Neonring)', 1.2, (g) => pzLogo(g, 0, 2.6, 1)),
  dressing('pizza_sign_board', 'Pizzeria-Schild PIZZERIA (Tafel)', 2.6, pzBoardSign('PIZZERIA')),
  dressing('pizza_sign_pizza', 'Pizzeria-Schild PIZZA (Tafel)', 1.6, pzBoardSign('PIZZA')),
  dressing(
    'pizza_neon_text',
    'Neon-Schriftzug PIZZERIA (orange)',
    2.6,
    neonText('PIZZERIA', 'pzGlow', false),
  ),
  dressing('pizza_neon_pizza', 'Neon-Schriftzug PIZZA (gelb)', 1.6, neonText('PIZZA', 'pzGlowY', false)),
  dressing('pizza_slice_neon', 'Neon-Pizzastück (Wand)', 1.3, (g) => {
    const slice = rot(grp(g, 0, 0, 0, 2.6), 0, 0, -0.45);
    pzSlice(slice, 2.1, 0.06, Z.black, 0, 0, 0);
    pzSlice(slice, 1.8, 0.05, Z.pzGlowY, 0, 0.02, 0.06);
    pzCrustBand(slice, 1.8, 0.09, Z.pzGlow, 0, 0.02, 0.06);
    for (const [x, y] of [
      [-0.24, 0.34],
      [0.26, 0.24],
      [0.02, -0.25],
    ]) {
      rot(cy(slice, 0.14, 0.14, 0.04, Z.redL, x, y, 0.12, 12), QUARTER);
    }
  }),
  dressing('pizza_blade_sign', 'Pizzeria-Ausleger (beidseitig, an der Wand)', 1.4, (g) => {
    bx(g, 0.08, 0.08, 1.6, Z.steelD, 0, 3.2, 0.8);
    rot(bx(g, 0.05, 0.05, 0.9, Z.steelD, 0, 2.95, 0.45), 0.55);
    for (const z of [0.8, 1.3]) bx(g, 0.03, 0.2, 0.03, Z.steelD, 0, 3.08, z);
    for (const ry of [QUARTER, -QUARTER]) pzLogo(rot(grp(g, 0, 0, 1.05, 2.45), 0, ry), 0, 0, 0.55);
  }),
  dressing('pizza_awning', 'Pizzeria-Markise (rot/weiß, 4 m)', 2.4, (g) => {
    for (let i = 0; i < 8; i++) {
      const x = (i - 3.5) * 0.5;
      const stripe = i % 2 ? Z.pzCream : Z.pzRed;
      rot(bx(g, 0.5, 0.05, 1.35, stripe, x, 2.9, 0.63), 0.3);
      bx(g, 0.5, 0.26, 0.04, stripe, x, 2.57, 1.28);
    }
    for (const x of [-1.9, 1.9]) {
      rot(bx(g, 0.05, 0.05, 1.45, Z.steelD, x, 2.88, 0.62), 0.3);
      bx(g, 0.07, 0.07, 0.07, Z.steelD, x, 3.1, 0.02);
    }
  }),
  entry('pizza_oven', 'Pizzaofen (Stein, mit Glut)', 'Pizzeria', 1.2, (g) => {
    bx(g, 1.7, 0.8, 1.5, Z.brick, 0, 0.4, 0);
    bx(g, 1.76, 0.08, 1.56, Z.stone, 0, 0.84, 0);
    const dome = new SphereGeometry(0.82, 18, 10, 0, 2 * Math.PI, 0, QUARTER);
    put(g, dome, Z.brickD, 0, 0.88, 0).scale.set(1, 0.95, 0.9);
    bx(g, 0.56, 0.4, 0.2, Z.black, 0, 1.13, 0.68);
    bx(g, 0.36, 0.1, 0.04, Z.fire, 0, 0.99, 0.78);
    bx(g, 0.2, 0.06, 0.04, Z.fire2, 0.04, 1.0, 0.8);
    cy(g, 0.14, 0.18, 0.9, Z.brickD, 0, 1.75, -0.25);
    for (let i = 0; i < 4; i++) {
      const log = cy(
        g,
        0.07,
        0.07,
        0.6,
        Z.wood,
        1.05 + 0.05 * (i % 2),
        0.1 + 0.14 * Math.floor(i / 2),
        0.3,
        6,
      );
      rot(log, 0, 0, QUARTER);
    }
    rot(bx(g, 0.04, 1.4, 0.02, Z.wood, -1.0, 0.75, 0.5), 0, 0, 0.1);
    rot(bx(g, 0.32, 0.02, 0.32, Z.plank, -1.1, 1.45, 0.5), 0, 0, 0.1);
  }),
  dressing('pizza_table', 'Pizzeria-Tisch (Karo, mit Pizza + Hocker)', 1.2, (g) => {
    cy(g, 0.05, 0.05, 0.74, Z.steelD, 0, 0.37, 0);
    cy(g, 0.3, 0.34, 0.04, Z.steelD, 0, 0.02, 0, 10);
    bx(g, 0.95, 0.04, 0.95, Z.pzCream, 0, 0.76, 0);
    for (const x of [-0.3, 0, 0.3]) bx(g, 0.15, 0.006, 0.95, Z.pzRed, x, 0.783, 0);
    for (const z of [-0.3, 0, 0.3]) bx(g, 0.95, 0.006, 0.15, Z.pzRed, 0, 0.789, z);
    cy(g, 0.25, 0.25, 0.02, Z.steel, -0.05, 0.805, 0.05, 18);
    cy(g, 0.23, 0.23, 0.02, Z.pzCrust, -0.05, 0.82, 0.05, 18);
    cy(g, 0.19, 0.19, 0.022, Z.pzCheese, -0.05, 0.826, 0.05, 18);
    for (const [x, z] of [
      [-0.12, 0.0],
      [0.03, 0.1],
      [-0.05, 0.14],
      [0.0, -0.02],
    ]) {
      cy(g, 0.04, 0.04, 0.012, Z.pzRed, x, 0.838, z);
    }
    cy(g, 0.035, 0.045, 0.2, Z.cGreenD, 0.32, 0.88, -0.3);
    cy(g, 0.012, 0.012, 0.05, Z.fire, 0.32, 1.0, -0.3, 5);
    for (const x of [-0.85, 0.85]) {
      cy(g, 0.17, 0.17, 0.05, Z.pzRed, x, 0.46, 0, 10);
      cy(g, 0.03, 0.03, 0.46, Z.steelD, x, 0.23, 0, 5);
    }
  }),
  dressing('pizza_board', 'Pizzeria-Aufsteller (Kreidetafel)', 0.7, (g) => {
    for (const f of [1, -1]) {
      const board = rot(grp(g, 0, 0, 0.2 * f, 0.52), -0.2 * f, f < 0 ? Math.PI : 0);
      bx(board, 0.84, 1.04, 0.05, Z.woodD, 0, 0, 0);
      bx(board, 0.7, 0.9, 0.03, Z.black, 0, 0, 0.02);
      pzSlice(board, 0.3, 0.015, Z.pzCream, 0, 0.2, 0.036);
      pzLetters(board, 'PIZZA', Z.pzCream, 0.022, 0, -0.12, 0.04);
    }
    bx(g, 0.5, 0.04, 0.12, Z.woodD, 0, 1.03, 0);
  }),
];
