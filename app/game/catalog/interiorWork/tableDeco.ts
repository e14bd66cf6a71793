import type { Group } from 'three';
import { bottle, N } from '../interiorHome/frame';
import { entriesOf, QUARTER, rot } from '../kitFrame';
import { oBox as bx, oCyl as cy, oIco as ic } from '../primitives';
import type { CatalogEntry } from '../types';

// Everything rests on y 0, so that the builder can set it on tables and shelves.

function books(g: Group): void {
  let y = 0;
  for (const [w, h, m, x] of [
    [0.26, 0.05, N.fab2, 0],
    [0.22, 0.04, N.fabG, 0.01],
    [0.24, 0.05, N.blue, -0.01],
    [0.2, 0.035, N.yellow, 0.015],
  ] as const) {
    bx(g, w, h, 0.18, m, x, y + h / 2, 0);
    y += h;
  }
  bx(g, 0.05, 0.2, 0.15, N.brown, 0.22, 0.1, 0);
  bx(g, 0.04, 0.19, 0.15, N.fabB, 0.28, 0.095, 0);
}

function chessboard(g: Group): void {
  const place = (i: number) => -0.175 + 0.05 * i;
  bx(g, 0.44, 0.03, 0.44, N.woodD, 0, 0.015, 0);
  for (let i = 0; i < 8; i++) {
    for (let j = 0; j < 8; j++) {
      bx(g, 0.05, 0.004, 0.05, (i + j) % 2 ? N.black : N.paper, place(i), 0.032, place(j));
    }
  }
  for (const [i, j, m, h] of [
    [0, 0, N.paper, 0.06],
    [3, 1, N.paper, 0.04],
    [5, 2, N.black, 0.05],
    [2, 5, N.black, 0.04],
    [6, 6, N.paper, 0.07],
    [4, 4, N.black, 0.08],
  ] as const) {
    cy(g, 0.016, 0.02, h, m, place(i), 0.034 + h / 2, place(j), 6);
  }
}

function flowers(g: Group): void {
  cy(g, 0.05, 0.07, 0.2, N.tileB, 0, 0.1, 0);
  for (const [i, m] of [N.red, N.yellow, N.orange, N.pillow].entries()) {
    const a = 1.57 * i;
    const [s, c] = [Math.sin(a), Math.cos(a)];
    rot(cy(g, 0.004, 0.004, 0.25, N.leaf, 0.03 * s, 0.3, 0.03 * c, 4), 0.3 * c, 0, -0.3 * s);
    ic(g, 0.035, m, 0.07 * s, 0.42, 0.07 * c);
  }
}

function alarmClock(g: Group): void {
  rot(cy(g, 0.06, 0.06, 0.05, N.red, 0, 0.07, 0, 12), QUARTER);
  rot(cy(g, 0.045, 0.045, 0.01, N.white, 0, 0.07, 0.027, 12), QUARTER);
  bx(g, 0.04, 0.012, 0.012, N.black, 0.015, 0.075, 0.034);
  bx(g, 0.012, 0.03, 0.012, N.black, 0, 0.1, 0.034);
  for (const x of [-0.04, 0.04]) cy(g, 0.016, 0.016, 0.02, N.chrome, x, 0.14, 0, 6);
}

const deco = entriesOf('Tischdeko', { nomap: true });

export const TABLE_DECO: readonly CatalogEntry[] = [
  deco('in_candles', 'Kerzen (3, brennend)', 0.2, (g) => {
    for (const [h, x, z] of [
      [0.14, -0.07, 0],
      [0.2, 0.06, 0.03],
      [0.1, 0, -0.07],
    ]) {
      cy(g, 0.025, 0.025, h, N.cream, x, h / 2, z, 6);
      cy(g, 0.012, 0, 0.05, N.flame, x, h + 0.025, z, 4);
    }
  }),
  deco('in_meal', 'Gedeck (Teller, Besteck, Glas)', 0.25, (g) => {
    cy(g, 0.12, 0.1, 0.02, N.white, 0, 0.01, 0, 12);
    cy(g, 0.07, 0.07, 0.025, N.sand, 0, 0.03, 0);
    bx(g, 0.015, 0.005, 0.18, N.chrome, -0.17, 0.0025, 0);
    bx(g, 0.02, 0.005, 0.18, N.chrome, 0.17, 0.0025, 0);
    cy(g, 0.03, 0.025, 0.12, N.glass, 0.12, 0.06, -0.14);
  }),
  deco('in_bottles', 'Flaschen (Wein, Bier, Whisky)', 0.25, (g) => {
    bottle(g, N.green, -0.1, 0, 0.32);
    bottle(g, N.woodD, 0, 0.05, 0.24);
    bottle(g, N.brass, 0.1, -0.02, 0.28);
    cy(g, 0.03, 0.025, 0.09, N.glass, 0, 0.045, 0.16);
  }),
  deco('in_fruitbowl', 'Obstschale', 0.25, (g) => {
    cy(g, 0.17, 0.09, 0.07, N.terra, 0, 0.04, 0, 10);
    ic(g, 0.06, N.red, -0.06, 0.1, 0);
    ic(g, 0.06, N.yellow, 0.06, 0.1, -0.03);
    ic(g, 0.055, N.leaf2, 0, 0.1, 0.07);
    ic(g, 0.05, N.orange, 0.03, 0.15, 0.02);
  }),
  deco('in_laptop', 'Laptop (aufgeklappt)', 0.25, (g) => {
    bx(g, 0.34, 0.02, 0.24, N.greyD, 0, 0.01, 0.05);
    bx(g, 0.28, 0.005, 0.1, N.black, 0, 0.022, 0.07);
    rot(bx(g, 0.34, 0.22, 0.015, N.greyD, 0, 0.13, -0.07), -0.2);
    rot(bx(g, 0.3, 0.19, 0.01, N.scrG, 0, 0.13, -0.062), -0.2);
  }),
  deco('in_pc', 'PC-Monitor mit Tastatur', 0.3, (g) => {
    bx(g, 0.5, 0.32, 0.04, N.black, 0, 0.3, -0.1);
    bx(g, 0.46, 0.28, 0.01, N.scrG, 0, 0.3, -0.075);
    bx(g, 0.05, 0.14, 0.05, N.greyD, 0, 0.07, -0.1);
    bx(g, 0.2, 0.02, 0.14, N.greyD, 0, 0.01, -0.1);
    bx(g, 0.4, 0.02, 0.14, N.greyL, 0, 0.01, 0.1);
    bx(g, 0.06, 0.02, 0.1, N.black, 0.3, 0.01, 0.1);
  }),
  deco('in_pc_tower', 'PC-Gehäuse', 0.25, (g) => {
    bx(g, 0.2, 0.45, 0.45, N.black, 0, 0.225, 0);
    bx(g, 0.02, 0.38, 0.4, N.glass, 0.11, 0.225, 0);
    bx(g, 0.03, 0.03, 0.012, N.ledB, -0.05, 0.4, 0.23);
    bx(g, 0.1, 0.02, 0.012, N.greyD, 0, 0.3, 0.23);
  }),
  deco('in_phone', 'Telefon (Festnetz)', 0.2, (g) => {
    bx(g, 0.2, 0.06, 0.22, N.black, 0, 0.03, 0);
    bx(g, 0.07, 0.04, 0.14, N.greyD, -0.1, 0.075, 0);
    bx(g, 0.2, 0.04, 0.05, N.black, 0, 0.09, 0);
    for (const z of [0.03, 0.07])
      for (const x of [-0.04, 0, 0.04]) bx(g, 0.02, 0.012, 0.02, N.chrome, x, 0.062, z);
  }),
  deco('in_papers', 'Papierstapel & Ordner', 0.25, (g) => {
    for (let i = 0; i < 6; i++) bx(g, 0.21, 0.008, 0.3, N.paper, -0.1 + 0.01 * (i % 2), 0.004 + 0.008 * i, 0);
    bx(g, 0.06, 0.28, 0.22, N.blue, 0.12, 0.14, -0.05);
    bx(g, 0.06, 0.26, 0.22, N.red, 0.18, 0.13, -0.05);
    bx(g, 0.04, 0.04, 0.02, N.paper, 0.12, 0.2, 0.07);
  }),
  deco('in_mugs', 'Tassen & Thermoskanne', 0.2, (g) => {
    for (const [m, x, z] of [
      [N.white, -0.12, 0.05],
      [N.red, 0, 0.08],
    ] as const) {
      cy(g, 0.04, 0.035, 0.09, m, x, 0.045, z);
      bx(g, 0.03, 0.05, 0.012, m, x + 0.055, 0.05, z);
    }
    cy(g, 0.055, 0.055, 0.28, N.steel, 0.12, 0.14, -0.04);
    cy(g, 0.05, 0.05, 0.04, N.blueD, 0.12, 0.3, -0.04);
  }),
  deco('in_books', 'Bücherstapel', 0.25, books),
  deco('in_pizza', 'Pizzakartons (2)', 0.3, (g) => {
    bx(g, 0.34, 0.04, 0.34, N.card, 0, 0.02, 0);
    bx(g, 0.34, 0.04, 0.34, N.cork, 0, 0.06, 0);
    rot(bx(g, 0.34, 0.01, 0.34, N.cork, 0.02, 0.1, 0), 0, 0.2, 0);
    bx(g, 0.12, 0.005, 0.12, N.red, 0.02, 0.105, 0);
  }),
  deco('in_boardgame', 'Schachbrett mit Figuren', 0.3, chessboard),
  deco('in_cards', 'Spielkarten & Chips', 0.2, (g) => {
    for (let i = 0; i < 4; i++) {
      const m = i % 2 ? N.red : N.white;
      rot(bx(g, 0.06, 0.003, 0.09, m, -0.06 + 0.03 * i, 0.003 + 0.001 * i, 0), 0, -0.3 + 0.25 * i, 0);
    }
    for (const [i, m] of [N.red, N.blue, N.green, N.black].entries()) {
      cy(g, 0.025, 0.025, 0.012, m, 0.1, 0.006 + 0.012 * i, -0.03);
    }
  }),
  deco('in_ashtray', 'Aschenbecher & Zigaretten', 0.15, (g) => {
    cy(g, 0.06, 0.05, 0.025, N.glass, 0, 0.0125, 0);
    rot(cy(g, 0.012, 0.012, 0.05, N.white2, 0.02, 0.03, 0, 4), 0, 0, 1.2);
    bx(g, 0.05, 0.08, 0.025, N.red, 0.12, 0.04, 0.02);
  }),
  deco('in_vase', 'Vase mit Blumen', 0.15, flowers),
  deco('in_radio', 'Radio (alt)', 0.25, (g) => {
    bx(g, 0.34, 0.2, 0.14, N.woodD, 0, 0.1, 0);
    bx(g, 0.14, 0.12, 0.01, N.black, -0.07, 0.1, 0.075);
    bx(g, 0.1, 0.03, 0.012, N.fire2, 0.08, 0.14, 0.076);
    for (const x of [0.04, 0.12]) rot(cy(g, 0.02, 0.02, 0.02, N.brass, x, 0.07, 0.08), QUARTER);
    rot(cy(g, 0.004, 0.004, 0.35, N.chrome, 0.14, 0.33, -0.05, 4), 0, 0, -0.5);
  }),
  deco('in_alarm_clock', 'Wecker', 0.1, alarmClock),
  deco('in_table_lamp', 'Tischlampe', 0.2, (g) => {
    cy(g, 0.08, 0.1, 0.03, N.brass, 0, 0.015, 0);
    cy(g, 0.02, 0.02, 0.28, N.brass, 0, 0.17, 0, 6);
    cy(g, 0.1, 0.17, 0.2, N.fabY, 0, 0.4, 0);
    bx(g, 0.04, 0.01, 0.04, N.warm, 0, 0.35, 0);
  }),
];
