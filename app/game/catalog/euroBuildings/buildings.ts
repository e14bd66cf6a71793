/*
 * Builds rows of closed garages and a university building from boxes and cylinders, as solid
 * models without rooms. `garages` makes the door materials once and returns a builder that sets up
 * the shell and then one front per door. `university` stacks plinth, body and roof first; windows
 * and entrance are then placed against the wall faces at z ±6 and x ±11.
 */
import type { Group, Material } from 'three';
import { entry } from '../kitFrame';
import { oBox, oCyl, om } from '../primitives';
import type { CatalogEntry } from '../types';
import { M } from './materials';

/** Front of one garage, 3 m wide around `x`, with its floor and closed door. */
function gUnit(g: Group, x: number, door: Material): void {
  oBox(g, 2.7, 0.04, 5.4, M.concreteD, x, 0.02, 0);
  oBox(g, 3.0, 0.4, 0.25, M.concrete, x, 2.2, 2.75);
  // The pillars end 1.25 m from the middle, which leaves exactly the 2.5 m of the door.
  for (const s of [-1.375, 1.375]) oBox(g, 0.25, 2.4, 0.25, M.concrete, x + s, 1.2, 2.75);
  oBox(g, 2.5, 2.0, 0.08, door, x, 1.0, 2.75);
  // Ribs at 0.4, 0.9, 1.4 and 1.9 m; being 2 cm deeper than the door, they stand out 1 cm on each
  // face.
  for (let i = 0; i < 4; i++) oBox(g, 2.5, 0.03, 0.1, M.greyD, x, 0.4 + 0.5 * i, 2.75);
  oBox(g, 0.4, 0.05, 0.05, M.chrome, x, 1.0, 2.82);
  oBox(g, 3.01, 0.15, 0.18, M.greyD, x, 0.08, 2.8);
}

/** Walls and roof of `n` garages. */
function gShell(g: Group, n: number): void {
  const W = 3 * n;
  oBox(g, W + 0.15, 2.4, 0.15, M.concrete, 0, 1.2, -2.75);
  // Neighbours share a wall, so `n` garages need `n` + 1: four garages have them at -6, -3, 0, 3
  // and 6.
  for (let i = 0; i <= n; i++) oBox(g, 0.15, 2.4, 5.5, M.concrete, -W / 2 + 3 * i, 1.2, 0);
  oBox(g, W + 0.5, 0.2, 6.0, M.roofD, 0, 2.5, 0);
  oBox(g, W + 0.5, 0.08, 0.1, M.concreteD, 0, 2.64, 3.0);
}

/** A row of garages, one for each door colour from left to right. */
function garages(colours: readonly number[]): CatalogEntry['build'] {
  const doors = colours.map(om);
  return (g) => {
    gShell(g, doors.length);
    // Centres the row on x 0: four doors stand at -4.5, -1.5, 1.5 and 4.5, a single one at 0.
    for (const [i, door] of doors.entries()) gUnit(g, 3 * (i - (doors.length - 1) / 2), door);
  };
}

export const GARAGES: readonly CatalogEntry[] = [
  entry('eu_garage_zu', 'Fertiggarage (Tor zu)', 'Bauten', 3.6, garages([0xd8d6cf])),
  entry(
    'eu_garage_reihe',
    'Garagenkomplex 4er-Reihe (Tore zu)',
    'Bauten',
    7,
    garages([0xd8d6cf, 0x9aa1a6, 0x4a6b4e, 0x8a3b2e]),
  ),
];

/**
 * The map entry of the university repeats this colour as a string, so change both together.
 */
const UNI_WALL = om(0xc9bfa6);
const UNI_BAND = om(0x8a8f98);

function upperStoreys(g: Group): void {
  for (const s of [1, -1]) {
    for (const y of [6.35, 9.65, 12.95]) {
      oBox(g, 20.8, 1.5, 0.06, M.glassD, 0, y, 6.03 * s);
      for (const dy of [-0.8, 0.8]) oBox(g, 21, 0.1, 0.12, UNI_BAND, 0, y + dy, 6.06 * s);
      // Ten posts from -10.35 to 10.35 divide the band into nine panes; the outer ones finish
      // flush with the glass.
      for (let i = 0; i < 10; i++) oBox(g, 0.1, 1.6, 0.12, UNI_BAND, -10.35 + 2.3 * i, y, 6.06 * s);
    }
  }
}

function entrance(g: Group): void {
  oBox(g, 8, 3.8, 0.08, M.glass, 0, 2.5, 6.04);
  for (const x of [-4, -2, 0, 2, 4]) oBox(g, 0.1, 3.9, 0.14, M.steelD, x, 2.5, 6.04);
  for (const x of [-1, 1]) oBox(g, 1.6, 2.4, 0.1, M.black, x, 1.4, 6.06);
  oBox(g, 9, 0.28, 3.2, M.concrete, 0, 4.7, 7.5);
  for (const x of [-4.2, 4.2]) oCyl(g, 0.15, 0.15, 4.6, M.steel, x, 2.3, 8.9);
  // Three steps of 17 cm, each 30 cm further back at the front and 20 cm narrower on either side.
  oBox(g, 9.5, 0.17, 1.6, M.concrete, 0, 0.08, 7.5);
  oBox(g, 9.1, 0.17, 1.4, M.concrete, 0, 0.25, 7.3);
  oBox(g, 8.7, 0.17, 1.2, M.concrete, 0, 0.42, 7.1);
  // Landing between the steps and the plinth.
  oBox(g, 8.7, 0.5, 0.4, M.concrete, 0, 0.255, 6.4);
}

function university(g: Group): void {
  oBox(g, 22.6, 0.5, 12.6, M.concreteD, 0, 0.25, 0);
  // Stands on the plinth: 7.55 ± 7.05 gives 0.5 to 14.6, where the trim begins.
  oBox(g, 22, 14.1, 12, UNI_WALL, 0, 7.55, 0);
  oBox(g, 22.4, 0.5, 12.4, M.trim, 0, 14.85, 0);
  oBox(g, 6, 1.6, 4, M.concreteD, 0, 15.9, 0);
  upperStoreys(g);
  for (const x of [-9, -4.5, 0, 4.5, 9]) oBox(g, 1.6, 1.8, 0.06, M.glassD, x, 2.6, -6.03);
  // The inner windows start at x ±5.8 and so leave room for the entrance, whose canopy ends at
  // ±4.5.
  for (const x of [-9.7, -7, 7, 9.7]) oBox(g, 2.4, 1.8, 0.06, M.glassD, x, 2.6, 6.03);
  for (const x of [-11.03, 11.03]) {
    for (const y of [2.6, 6.35, 9.65, 12.95]) oBox(g, 0.06, 1.5, 8, M.glassD, x, y, 0);
  }
  entrance(g);
  oBox(g, 5.4, 0.7, 0.1, M.blueU, 0, 5.4, 6.1);
  // Two uprights and the bar below form a U on the front face of the blue board.
  for (const x of [-0.35, 0.35]) oBox(g, 0.2, 0.5, 0.04, M.white, x, 5.41, 6.17);
  oBox(g, 0.9, 0.12, 0.04, M.white, 0, 5.22, 6.17);
  for (const [x, flag] of [
    [-7.5, M.blueU],
    [7.5, M.red],
  ] as const) {
    oCyl(g, 0.05, 0.05, 7, M.steel, x, 3.5, 7.6, 6);
    // The cloth is thin in x and runs from the pole at z 7.6 forward to 9.
    oBox(g, 0.02, 0.9, 1.4, flag, x, 6.4, 8.3);
  }
}

export const UNIVERSITY: CatalogEntry = entry(
  'eu_uni',
  'Universitätsgebäude (Hauptgebäude)',
  'Bauten',
  13,
  university,
  { map: { col: '#c9bfa6', b: [11.3, 6.3] } },
);
