/*
 * Builds lamps from a few simple shapes added straight to the group that is passed in. Heights are
 * metres above the floor, and the wall-mounted ones start at z 0 and grow towards +z. Each
 * function works alone and shares nothing but the materials in `C`.
 */
import type { Group } from 'three';
import { sides } from '../boxSets';
import { QUARTER, rot } from '../kitFrame';
import { oBox as bx, oCyl as cy, oIco as ic } from '../primitives';
import { C } from './frame';

export function wallLamp(g: Group): void {
  bx(g, 0.14, 0.3, 0.04, C.steelD, 0, 2.0, 0.02);
  bx(g, 0.04, 0.04, 0.2, C.steelD, 0, 2.05, 0.14);
  cy(g, 0.05, 0.13, 0.16, C.steelD, 0, 2.08, 0.25, 6);
  ic(g, 0.07, C.warm, 0, 1.97, 0.25);
}

export function pendantLamp(g: Group): void {
  cy(g, 0.012, 0.012, 0.6, C.black, 0, 2.5, 0, 4);
  cy(g, 0.08, 0.28, 0.2, C.steelD, 0, 2.13, 0);
  ic(g, 0.08, C.warm, 0, 1.98, 0);
}

export function hangingTube(g: Group): void {
  bx(g, 1.2, 0.05, 0.14, C.steelD, 0, 2.5, 0);
  bx(g, 1.1, 0.04, 0.08, C.cold, 0, 2.46, 0);
  sides(g, 0.02, 0.4, 0.02, C.black, 0.5, 2.7);
}

export function ceilingTube(g: Group): void {
  bx(g, 1.3, 0.05, 0.18, C.steelD, 0, 2.575, 0);
  for (const z of [-0.09, 0.09]) bx(g, 1.3, 0.05, 0.015, C.steelD, 0, 2.54, z);
  // A cylinder stands upright, so a quarter turn about z lays it along x. Its underside, 2.535 -
  // 0.022 = 2.513, is level with the lips, which end at 2.515.
  rot(cy(g, 0.022, 0.022, 1.2, C.cold, 0, 2.535, 0), 0, 0, QUARTER);
  sides(g, 0.04, 0.06, 0.2, C.black, 0.62, 2.55);
}

export function bareBulb(g: Group): void {
  cy(g, 0.01, 0.01, 0.9, C.black, 0, 2.35, 0, 4);
  cy(g, 0.03, 0.03, 0.08, C.steelD, 0, 1.86, 0, 6);
  ic(g, 0.1, C.warm, 0, 1.76, 0);
}

export function floorLamp(g: Group): void {
  cy(g, 0.15, 0.17, 0.04, C.steelD, 0, 0.02, 0);
  cy(g, 0.02, 0.02, 1.5, C.steelD, 0, 0.78, 0, 5);
  cy(g, 0.12, 0.2, 0.28, C.cloth[2], 0, 1.62, 0);
  ic(g, 0.07, C.warm, 0, 1.5, 0);
}

export function deskLamp(g: Group): void {
  cy(g, 0.1, 0.12, 0.03, C.steelD, 0, 0.015, 0);
  rot(bx(g, 0.03, 0.4, 0.03, C.steelD, 0, 0.22, 0), 0, 0, -0.2);
  // The tilt swings the open lower rim towards +z, so the bulb sits 5 cm further forward than the
  // shade.
  rot(cy(g, 0.04, 0.1, 0.14, C.steelD, 0.07, 0.45, 0.04, 6), -0.5);
  ic(g, 0.04, C.warm, 0.07, 0.4, 0.09);
}

export function emergencyLight(g: Group): void {
  bx(g, 0.3, 0.16, 0.05, C.steelD, 0, 2.3, 0.025);
  cy(g, 0.06, 0.06, 0.1, C.ledR, 0, 2.3, 0.1);
}
