/*
 * Builds the bank's street props, each function adding boxes, cylinders and discs to the group it
 * is given and returning nothing. Positions are centres in metres, with y up from the ground and
 * the front towards +z. Lettering comes from txt and txtSide, so signs are made of boxes too.
 * Parts laid on a face stand a little proud of it, which keeps two surfaces from sharing a plane
 * and flickering.
 */
import type { Group } from 'three';
import { sides } from '../boxSets';
import { disc, QUARTER, rot, wheelAt } from '../kitFrame';
import { oBox as bx, oCyl as cy, oIco } from '../primitives';
import { B, wheelY } from './frame';
import { txt, txtSide } from './lettering';

export function pylon(g: Group): void {
  // Height 4.6 centred on 2.5 runs from 0.2 to 4.8, exactly from the plinth's top to the cap's
  // underside; a new height needs both moved.
  bx(g, 1.2, 4.6, 0.4, B.navy, 0, 2.5, 0);
  bx(g, 1.3, 0.2, 0.5, B.concreteD, 0, 0.1, 0);
  bx(g, 1.3, 0.12, 0.5, B.gold, 0, 4.86, 0);
  bx(g, 1.0, 0.9, 0.04, B.navyD, 0, 3.9, 0.22);
  txt(g, 'BANK', 0, 3.72, 0.26, 0.052, B.signL, 0.03);
  bx(g, 0.9, 0.45, 0.04, B.black, 0, 2.9, 0.22);
  for (let i = 0; i < 6; i++) bx(g, 0.1, 0.22, 0.02, B.ledA, -0.35 + 0.14 * i, 2.9, 0.245);
  disc(g, 0.28, B.gold, 0, 1.8, 0.22, 14, 0.05);
}

/** Blade sign on a wall at z 0. */
export function bladeSign(g: Group): void {
  bx(g, 0.08, 0.08, 1.3, B.black, 0, 2.75, 0.65);
  bx(g, 0.05, 0.2, 0.05, B.black, 0, 2.62, 0.7);
  bx(g, 0.14, 0.75, 0.95, B.navyD, 0, 2.15, 0.7);
  // The sign is read from both sides, so lettering and coin are built once for each face, with dir
  // setting both the side and the reading direction.
  for (const dir of [1, -1] as const) {
    txtSide(g, 'BANK', 0.7, 1.99, 0.08 * dir, 0.05, B.signL, dir);
    wheelAt(g, 0.12, 0.04, B.gold, 0.08 * dir, 2.38, 0.7, 'x', 12);
  }
}

export function flagpole(g: Group): void {
  cy(g, 0.04, 0.06, 7, B.steelL, 0, 3.7, 0);
  cy(g, 0.22, 0.25, 0.2, B.concreteD, 0, 0.1, 0);
  oIco(g, 0.09, B.goldL, 0, 7.25, 0);
  // The turn is about each box's own centre, so the patch 0.44 nearer the pole needs z raised by
  // 0.44 * sin 0.08 = 0.035, from -0.055 to -0.02, to stay in the flag's plane. Thicknesses 0.03,
  // 0.036 and 0.042 let stripe and patch show on both sides.
  rot(bx(g, 1.3, 0.85, 0.03, B.navy, 0.69, 6.7, -0.055), 0, 0.08, 0);
  rot(bx(g, 1.3, 0.14, 0.036, B.gold, 0.69, 6.7, -0.055), 0, 0.08, 0);
  rot(bx(g, 0.25, 0.25, 0.042, B.gold, 0.25, 6.7, -0.02), 0, 0.08, 0);
}

export function bollard(g: Group): void {
  cy(g, 0.12, 0.13, 1.0, B.steel, 0, 0.5, 0);
  cy(g, 0.13, 0.13, 0.14, B.yellow, 0, 0.78, 0);
  cy(g, 0.11, 0.125, 0.04, B.steelD, 0, 1.0, 0);
}

/** Camera on a wall at z 0. */
export function camera(g: Group): void {
  bx(g, 0.16, 0.16, 0.03, B.steelD, 0, 2.6, 0.015);
  bx(g, 0.05, 0.05, 0.3, B.steelD, 0, 2.6, 0.15);
  rot(bx(g, 0.16, 0.14, 0.4, B.concrete, 0, 2.6, 0.4), 0.18);
  // The lens follows the housing's tilt: 0.2 in front of its centre the axis has dropped 0.2 * sin
  // 0.18, about 0.036, hence y 2.563.
  rot(cy(g, 0.045, 0.045, 0.04, B.black, 0, 2.563, 0.6), QUARTER + 0.18);
  bx(g, 0.02, 0.02, 0.02, B.ledR, 0.055, 2.61, 0.6);
}

export function cashTruck(g: Group): void {
  bx(g, 2.0, 0.4, 5.6, B.steelD, 0, 0.7, 0.1);
  bx(g, 2.2, 2.1, 3.4, B.white, 0, 1.95, -0.9);
  bx(g, 2.22, 0.3, 3.42, B.navy, 0, 1.45, -0.9);
  bx(g, 2.1, 1.6, 1.4, B.white, 0, 1.7, 1.5);
  bx(g, 2.0, 0.8, 0.8, B.white, 0, 1.3, 2.5);
  // So thick that the leaning pane stays in front of the cab up to its upper edge.
  rot(bx(g, 1.9, 0.7, 0.28, B.glassD, 0, 2.05, 2.22), -0.35);
  sides(g, 0.04, 0.45, 0.8, B.glassD, 1.06, 2.05, 1.5);
  for (const dir of [1, -1] as const) {
    bx(g, 0.04, 0.08, 0.5, B.black, 1.1 * dir, 2.55, -0.9);
    txtSide(g, 'BANK', -0.9, 1.78, 1.12 * dir, 0.1, B.navy, dir);
  }
  bx(g, 1.9, 0.9, 0.04, B.steelD, 0, 1.9, -2.62);
  bx(g, 0.04, 0.88, 0.02, B.black, 0, 1.9, -2.64);
  for (const z of [2.95, -2.65]) bx(g, 2.2, 0.3, 0.2, B.steelD, 0, 0.6, z);
  sides(g, 0.35, 0.2, 0.04, B.lampW, 0.7, 1.3, 2.91);
  bx(g, 0.5, 0.12, 0.3, B.ledR, 0, 2.56, 1.5);
  for (const z of [-1.8, -0.9, 1.7]) for (const x of [-1.0, 1.0]) wheelY(g, x, 0.5, z, 0.5, 0.4);
}
