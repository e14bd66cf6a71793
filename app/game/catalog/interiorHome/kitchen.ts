/*
 * Builds the kitchen furniture out of boxes, cylinders and rounded lumps and lists it as catalog
 * entries. Each entry carries a builder that draws into the group it receives, so listing an entry
 * draws nothing yet. Base units start from carcass or kcab and add their own parts in front of or
 * on top of it. Wall units have their mounting height built into their y values, with the floor at
 * 0.
 */
import type { Group } from 'three';
import { entriesOf, rot } from '../kitFrame';
import { oBox as bx, oCyl as cy, oIco as ic } from '../primitives';
import type { CatalogEntry } from '../types';
import { carcass, drawers, handle, kcab, N } from './frame';

function sink(g: Group): void {
  kcab(g, 1.4);
  // The basins are flat plates ending at 0.8875, 7.5 mm above the worktop's 0.88; the worktop
  // itself has no hole.
  bx(g, 0.45, 0.025, 0.38, N.steelD, -0.4, 0.875, 0);
  bx(g, 0.4, 0.025, 0.38, N.steelD, 0, 0.875, 0);
  // Draining ridges, whose tops stand 7 mm above the worktop.
  for (let i = 0; i < 4; i++) bx(g, 0.28, 0.006, 0.012, N.steel, 0.5, 0.884, -0.12 + 0.08 * i);
  cy(g, 0.025, 0.03, 0.22, N.chrome, -0.2, 0.97, -0.24, 6);
  bx(g, 0.025, 0.025, 0.2, N.chrome, -0.2, 1.08, -0.15);
  bx(g, 0.07, 0.025, 0.025, N.chrome, -0.2, 1.0, -0.24);
}

/** The open door hinges at the right front corner. */
function oldFridge(g: Group): void {
  bx(g, 0.75, 1.8, 0.6, N.cream, 0, 0.9, -0.05);
  bx(g, 0.67, 1.72, 0.02, N.black, 0, 0.9, 0.255);
  for (const y of [0.45, 0.85, 1.25, 1.6]) bx(g, 0.65, 0.02, 0.5, N.chrome, 0, y, 0.01);
  // The door turns about its own middle, so that middle is worked out from the hinge: half the
  // width, 0.375, turned by 1.2 puts the right edge at about x 0.375, z 0.255. Another angle needs
  // a new x and z.
  rot(bx(g, 0.75, 1.8, 0.06, N.cream, 0.239, 0.9, 0.604), 0, 1.2, 0);
  bx(g, 0.04, 0.5, 0.04, N.chrome, 0.1, 1.3, 0.78);
}

/**
 * The pieces stand on y = 0, spaced so that their round bodies do not run into each other.
 */
function pots(g: Group): void {
  cy(g, 0.13, 0.13, 0.16, N.steel, -0.17, 0.08, -0.08, 10);
  cy(g, 0.14, 0.14, 0.02, N.chrome, -0.17, 0.17, -0.08, 10);
  bx(g, 0.08, 0.02, 0.02, N.black, -0.33, 0.14, -0.08);
  cy(g, 0.1, 0.1, 0.12, N.steelD, 0.12, 0.06, -0.12, 10);
  cy(g, 0.14, 0.13, 0.04, N.black, 0.1, 0.02, 0.14, 12);
  bx(g, 0.2, 0.02, 0.03, N.black, 0.3, 0.04, 0.14);
}

/**
 * Both makers put entries under the same category; they differ only in the nomap option.
 */
const kitchen = entriesOf('Küche');
const kitchenProp = entriesOf('Küche', { nomap: true });

export const KITCHEN: readonly CatalogEntry[] = [
  kitchen('in_sink', 'Spüle (Doppelbecken)', 0.8, sink),
  kitchen('in_kitchen_cab', 'Küchenschrank unten (1 m)', 0.6, (g) => kcab(g, 1.0)),
  kitchen('in_kitchen_cab_drawer', 'Küchenschrank mit Schubladen', 0.6, (g) => {
    carcass(g, 0.8);
    // The fronts take up 0.1 to 0.8, which keeps them below the worktop's underside at 0.84.
    drawers(g, 3, 0.74, 0.1, 0.7, N.cabD, 0.29);
  }),
  kitchenProp('in_kitchen_wall', 'Hängeschrank (Wand)', 0.6, (g) => {
    bx(g, 1.0, 0.7, 0.35, N.cab, 0, 1.65, 0);
    bx(g, 0.015, 0.62, 0.01, N.cabD, 0, 1.65, 0.178);
    // The handles sit low, either side of the seam, because the cabinet hangs from 1.3 to 2.0.
    for (const x of [-0.08, 0.08]) handle(g, x, 1.42, 0.19);
  }),
  kitchenProp('in_hood', 'Dunstabzugshaube', 0.5, (g) => {
    bx(g, 0.9, 0.15, 0.5, N.steel, 0, 1.6, 0);
    bx(g, 0.3, 0.9, 0.25, N.steelD, 0, 2.12, -0.12);
    // The lamp reaches 1 cm below the hood's underside at 1.525; flush with it, it would be
    // hidden.
    bx(g, 0.5, 0.01, 0.2, N.warm, 0, 1.52, 0.02);
  }),
  kitchenProp('in_microwave', 'Mikrowelle', 0.3, (g) => {
    bx(g, 0.5, 0.3, 0.4, N.white2, 0, 0.15, 0);
    bx(g, 0.33, 0.23, 0.01, N.scrOff, -0.06, 0.16, 0.205);
    bx(g, 0.1, 0.23, 0.01, N.greyD, 0.17, 0.16, 0.205);
    bx(g, 0.05, 0.03, 0.012, N.led, 0.17, 0.24, 0.212);
  }),
  kitchen('in_dishwasher', 'Geschirrspüler', 0.4, (g) => {
    bx(g, 0.6, 0.84, 0.6, N.white2, 0, 0.44, 0);
    // Same height and depth as the worktop in carcass, so a row of units lines up at 0.88.
    bx(g, 0.62, 0.04, 0.62, N.top, 0, 0.86, 0.01);
    bx(g, 0.56, 0.1, 0.01, N.greyD, 0, 0.78, 0.305);
    handle(g, 0, 0.7, 0.31, true);
    bx(g, 0.05, 0.03, 0.012, N.ledB, 0.2, 0.78, 0.312);
  }),
  kitchen('in_kitchen_island', 'Kücheninsel', 1.2, (g) => {
    bx(g, 2.0, 0.85, 0.9, N.cab, 0, 0.44, 0);
    bx(g, 2.1, 0.05, 1.0, N.woodL, 0, 0.9, 0);
    bx(g, 1.9, 0.06, 0.8, N.black, 0, 0.03, 0);
    // Three seams split the 2 m front into four; they stand 7 mm out from the face at 0.45.
    for (const x of [-0.5, 0, 0.5]) bx(g, 0.015, 0.7, 0.01, N.cabD, x, 0.44, 0.452);
    for (const x of [-0.42, 0.58]) handle(g, x, 0.7, 0.465);
  }),
  kitchen('in_freezer', 'Gefriertruhe', 0.7, (g) => {
    bx(g, 1.1, 0.85, 0.7, N.white, 0, 0.43, 0);
    bx(g, 1.12, 0.04, 0.72, N.white2, 0, 0.87, 0);
    bx(g, 0.3, 0.04, 0.04, N.greyD, 0, 0.9, 0.36);
    bx(g, 0.05, 0.03, 0.012, N.ledR, 0.45, 0.6, 0.355);
  }),
  kitchen('in_fridge_old', 'Kühlschrank (alt, Tür offen)', 0.8, oldFridge),
  kitchenProp('in_trashcan', 'Mülleimer (Küche)', 0.25, (g) => {
    cy(g, 0.2, 0.17, 0.65, N.greyD, 0, 0.33, 0);
    cy(g, 0.21, 0.21, 0.04, N.grey, 0, 0.67, 0);
  }),
  kitchenProp('in_pots', 'Töpfe & Pfanne', 0.3, pots),
  kitchenProp('in_toaster', 'Toaster & Wasserkocher', 0.3, (g) => {
    bx(g, 0.28, 0.17, 0.17, N.chrome, -0.1, 0.085, 0);
    bx(g, 0.2, 0.01, 0.02, N.black, -0.1, 0.172, 0);
    bx(g, 0.03, 0.04, 0.03, N.black, 0, 0.1, 0.1);
    cy(g, 0.08, 0.1, 0.2, N.white2, 0.22, 0.1, 0);
    bx(g, 0.03, 0.14, 0.03, N.black, 0.3, 0.12, 0);
  }),
  kitchenProp('in_coffee_machine', 'Kaffeemaschine', 0.3, (g) => {
    bx(g, 0.24, 0.3, 0.24, N.black, 0, 0.15, -0.04);
    bx(g, 0.24, 0.04, 0.2, N.black, 0, 0.32, 0);
    // The jug's bottom, 0.1 - 0.07, meets the top of the tray at 0.03.
    cy(g, 0.07, 0.07, 0.14, N.glass, 0, 0.1, 0.1);
    bx(g, 0.2, 0.03, 0.2, N.greyD, 0, 0.015, 0.06);
    bx(g, 0.04, 0.02, 0.012, N.led, 0.07, 0.25, 0.08);
  }),
  kitchenProp('in_dishes', 'Geschirrstapel', 0.25, (g) => {
    // A step of 0.027 for plates 0.025 thick leaves 2 mm, so no two plates share a plane.
    for (let i = 0; i < 5; i++) cy(g, 0.13, 0.1, 0.025, N.white, -0.12, 0.015 + 0.027 * i, 0, 10);
    for (const [i, m] of [N.red, N.blue, N.red].entries())
      cy(g, 0.07, 0.05, 0.08, m, 0.15, 0.04, -0.1 + 0.1 * i);
  }),
  kitchenProp('in_cutlery_board', 'Schneidebrett mit Messer', 0.25, (g) => {
    bx(g, 0.4, 0.025, 0.25, N.woodL, 0, 0.0125, 0);
    // The blade's underside is at 0.026, 1 mm above the board, so the two faces do not coincide.
    bx(g, 0.2, 0.012, 0.03, N.chrome, 0, 0.032, 0.04);
    bx(g, 0.1, 0.02, 0.035, N.black, -0.15, 0.037, 0.04);
    ic(g, 0.045, N.red, 0.12, 0.06, -0.04);
    ic(g, 0.04, N.leaf2, 0.05, 0.06, -0.06);
  }),
];
