/*
 * Builds the large structures of the station, intact or ruined, by adding boxes, cylinders and
 * planes to the group it is given. Sizes are in width, height, depth and positions name the centre
 * of a part, so one standing on the ground has a y of half its height. Parts that lie against each
 * other differ slightly in size or depth, because faces of different colours in one plane would
 * flicker.
 */
import type { Group } from 'three';
import { corners, sides } from '../boxSets';
import { QUARTER, rot } from '../kitFrame';
import { oBox as bx, oCyl as cy, oPlane } from '../primitives';
import { T } from './frame';

/** Forecourt roof on four pillars, one panel of its cladding torn loose. */
export function canopy(g: Group): void {
  corners(g, 0.4, 4.4, 0.4, T.white, 4.6, 2.2, 2.6);
  corners(g, 0.5, 0.5, 0.5, T.conc, 4.6, 0.25, 2.6);
  bx(g, 10.4, 0.35, 6.4, T.concD, 0, 4.55, 0);
  bx(g, 10.7, 0.7, 6.7, T.red, 0, 4.95, 0);
  // The band is 0.04 larger than the red cladding, so it stands out by 0.02 on each side.
  bx(g, 10.74, 0.16, 6.74, T.white, 0, 4.95, 0);
  sides(g, 1.4, 0.1, 0.3, T.lampOff, 2.5, 4.33);
  rot(bx(g, 2.2, 0.1, 1.6, T.red, 4.6, 3.8, 3.0), 0.4, 0, 0.25);
}

/** The canopy come down on its +x side. */
export function canopyRuin(g: Group): void {
  for (const z of [-2.6, 2.6]) bx(g, 0.4, 4.2, 0.4, T.white, -4.6, 2.1, z);
  bx(g, 0.4, 1.2, 0.4, T.white, 4.6, 0.6, -2.6);
  rot(bx(g, 0.4, 2.4, 0.4, T.white, 4.8, 0.42, 2.9), 0, 0.5, 1.38);
  // Slab and cladding share the tilt of -0.38 and the same x, so they stay together. The low end
  // of the slab comes to 2.1 - 5.2 * sin(0.38), about 0.17 above the ground.
  rot(bx(g, 10.4, 0.35, 6.4, T.concD, 0.6, 2.1, 0), 0, 0, -0.38);
  rot(bx(g, 10.7, 0.7, 6.7, T.red, 0.6, 2.5, 0), 0, 0, -0.38);
  rot(bx(g, 1.5, 0.14, 0.9, T.conc, 6.4, 0.1, -1.6), 0, 0.4, 0.06);
  rot(bx(g, 0.9, 0.12, 0.7, T.conc, 6.9, 0.07, 0.3), 0, -0.5, 0);
  rot(bx(g, 1.2, 0.16, 0.8, T.conc, 6.2, 0.12, 1.9), 0.05, 1.1, -0.05);
  rot(bx(g, 1.0, 0.12, 0.6, T.conc, 7.1, 0.07, -0.9), 0, 0.9, 0);
}

/** A shop without a roof: walls, a window on each side of the door, counter and shelf. */
export function shop(g: Group): void {
  oPlane(g, 7.7, 5.7, T.floor, 0, 0.02, 0);
  bx(g, 8, 3.2, 0.3, T.wall, 0, 1.6, -2.85);
  sides(g, 0.3, 3.2, 6, T.wall, 3.85, 1.6);

  // The posts are 0.02 deeper than the wall and show 0.01 on either face.
  sides(g, 0.12, 2.5, 0.32, T.steel, 1.0, 1.25, 2.85);
  bx(g, 2.2, 0.7, 0.3, T.wall, 0, 2.85, 2.85);
  for (const x of [-2.5, 2.5]) {
    bx(g, 3, 1.0, 0.3, T.wall, x, 0.5, 2.85);
    bx(g, 2.9, 1.7, 0.08, T.glassB, x, 1.85, 2.85);
    bx(g, 3.1, 0.6, 0.3, T.wall, x, 2.9, 2.85);
  }
  // The door stands open: the turn leaves one edge at the left post, near x -0.94 and z 3.0, and
  // swings the other out to about z 3.72.
  rot(bx(g, 0.95, 2.2, 0.06, T.steel, -0.63, 1.12, 3.36), 0, -0.87, 0);

  bx(g, 8.2, 0.5, 0.4, T.red, 0, 3.45, 2.85);
  // The sign is layered towards the front: fascia to 3.05, board to 3.09, letters to 3.12.
  bx(g, 2.6, 0.3, 0.04, T.white, 0, 3.45, 3.07);
  for (const x of [-0.9, -0.3, 0.3, 0.9]) bx(g, 0.3, 0.2, 0.04, T.redD, x, 3.45, 3.1);
  bx(g, 8.2, 0.12, 0.45, T.roofD, 0, 3.26, -2.85);

  bx(g, 2.4, 1.0, 0.7, T.plank, 2.2, 0.5, 0.4);
  bx(g, 2.5, 0.08, 0.8, T.black, 2.2, 1.04, 0.4);
  bx(g, 0.5, 0.3, 0.4, T.black, 2.7, 1.23, 0.4);
  bx(g, 0.5, 1.7, 3, T.steelD, -3.4, 0.85, -0.5);
}

/** Drive-through bay, open at both ends and on top. */
export function carWash(g: Group): void {
  sides(g, 0.3, 3.4, 8, T.conc, 2.1, 1.7);
  oPlane(g, 4, 8, T.wet, 0, 0.02, 0);
  sides(g, 0.1, 0.12, 7.8, T.steel, 1.6, 0.06);
  for (const z of [-3.6, -1.2, 1.2, 3.6]) bx(g, 4.5, 0.3, 0.4, T.conc, 0, 3.55, z);
  // The upright brushes reach in to x 1.0 on both sides, which leaves a lane 2 m wide.
  for (const z of [-1.5, 1.5]) for (const x of [-1.35, 1.35]) cy(g, 0.35, 0.35, 2.6, T.blueBr, x, 1.5, z);
  rot(cy(g, 0.3, 0.3, 2.6, T.blueBr, 0, 2.7, 0), 0, 0, QUARTER);
  bx(g, 3.4, 0.5, 0.12, T.red, 0, 3.0, 3.7);
  bx(g, 2.4, 0.3, 0.04, T.white, 0, 3.0, 3.78);
  // These hangers bridge the gap between the top of the sign at 3.25 and the front beam, which
  // begins at 3.4.
  sides(g, 0.06, 0.2, 0.06, T.steel, 1.4, 3.32, 3.7);
}

/** Two-post lift with its runways a metre up. */
export function lift(g: Group): void {
  sides(g, 0.25, 2.6, 0.4, T.yellow, 1.3, 1.3);
  sides(g, 0.5, 0.06, 0.7, T.black, 1.3, 0.03);
  bx(g, 2.9, 0.16, 0.3, T.yellow, 0, 2.6, 0);
  sides(g, 0.4, 0.15, 3.4, T.steel, 0.8, 1.0);
  for (const z of [-1.5, 1.5]) bx(g, 1.2, 0.08, 0.3, T.steel, 0, 1.0, z);
  // The brackets span x 0.95 to 1.25 and so join the runways, which end at 1.0, to the posts,
  // which begin at 1.175.
  sides(g, 0.3, 0.12, 0.3, T.steelD, 1.1, 1.0);
}

/** Diesel tank lying on two saddles. */
export function yardTank(g: Group): void {
  rot(cy(g, 0.8, 0.8, 3, T.rust, 0, 1.4, 0, 12), 0, 0, QUARTER);
  sides(g, 0.3, 0.6, 1.5, T.steel, 0.9, 0.3);
  // The bands have the same 12 segments as the tank, so their flat facets run parallel to its own
  // and stand out evenly.
  for (const x of [-0.8, 0.8]) rot(cy(g, 0.84, 0.84, 0.1, T.steel, x, 1.4, 0, 12), 0, 0, QUARTER);
  rot(bx(g, 0.4, 0.4, 0.04, T.yellow, 0, 1.4, 0.82), 0, 0, Math.PI / 4);
  bx(g, 0.05, 2.2, 0.05, T.steelD, 1.56, 1.1, 0);
  for (const y of [0.5, 1.1, 1.7]) bx(g, 0.05, 0.05, 0.4, T.steelD, 1.57, y, 0);
}
