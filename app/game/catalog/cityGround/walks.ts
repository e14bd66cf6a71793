/*
 * Builds two kinds of narrow path: raised footpaths from slabs and curbs, and flat alleys from
 * stacked planes. Junctions start from the straight piece and then open it: footpaths leave out
 * curbs where a branch joins, alleys cover the unwanted lines with higher cobble. In alleys the
 * base lies at 0.02 and the lines at 0.03, so a cover must lie above that.
 */
import type { Group } from 'three';
import { QUARTER } from '../kitFrame';
import { oArc, oPlane } from '../primitives';
import type { CatalogEntry, MapLook } from '../types';
import { curbX, curbZ, curvedWalk, S, slab } from './shapes';
import { flatTile, MAP, SQ, sidewalkTile } from './tiles';

/** Width of an alley in metres. */
const AW = 3.6;

/** Raised footpath 2.4 m wide along z. */
function walkStraight(g: Group, zA = -4, zB = 4, edgeL = true, edgeR = true): void {
  // Slab and curbs run 1 cm past both ends, so that no seam shows between tiles.
  slab(g, -1.2, 1.2, zA - 0.01, zB + 0.01);
  if (edgeL) curbX(g, -1.1, zA - 0.01, zB + 0.01);
  if (edgeR) curbX(g, 1.1, zA - 0.01, zB + 0.01);
}

/** Cobbled alley along z with a gutter in the middle. */
function alleyStraight(g: Group, zA = -4, zB = 4): void {
  const [long, middle] = [zB - zA, (zA + zB) / 2];
  oPlane(g, AW, long, S.cobble, 0, 0.02, middle);
  oPlane(g, 0.3, long, S.gutter, 0, 0.03, middle);
  for (const x of [-1.73, 1.73]) oPlane(g, 0.14, long, S.edgeF, x, 0.03, middle);
  // Joints start half a metre in and keep a 1 m pitch, here -3.5 to 3.5, so the rhythm carries on
  // into the next tile. Their 3.32 m fit exactly between the edge strips.
  for (let z = zA + 0.5; z < zB - 0.2; z++) oPlane(g, 3.32, 0.04, S.cobbleJ, 0, 0.03, z);
}

const alley = (k: string, name: string, b: MapLook['b'], build: CatalogEntry['build']) =>
  flatTile(k, name, 'Bürgersteig', { col: MAP.cobble, b }, build);

/** Footpaths with curbs, and cobbled alleys. */
export const WALKS: readonly CatalogEntry[] = [
  flatTile(
    'walk_straight',
    'Gehweg gerade (2,4 m)',
    'Bürgersteig',
    { col: MAP.paving, b: [1.2, 4.05] },
    (g) => walkStraight(g),
  ),
  flatTile('walk_curve', 'Gehweg Kurve', 'Bürgersteig', SQ, curvedWalk),
  sidewalkTile('walk_t', 'Gehweg Einmündung (offen nach O)', (g) => {
    walkStraight(g, -4, 4, true, false);
    curbX(g, 1.1, -4, -1.2);
    curbX(g, 1.1, 1.2, 4);
    // Starts 1 cm inside the main slab to close the seam; the curbs above leave z -1.2 to 1.2 open
    // for it.
    slab(g, 1.19, 4.01, -1.2, 1.2);
    for (const z of [-1.1, 1.1]) curbZ(g, z, 1.2, 4);
  }),
  sidewalkTile('walk_cross', 'Gehweg Kreuzung', (g) => {
    walkStraight(g, -4, 4, false, false);
    slab(g, -4.01, 4.01, -1.2, 1.2);
    // `side` serves as x for one pair of curbs and as z for the other, which gives eight pieces
    // around the open middle.
    for (const side of [-1.1, 1.1]) {
      curbX(g, side, -4, -1.2);
      curbX(g, side, 1.2, 4);
      curbZ(g, side, -4, -1.2);
      curbZ(g, side, 1.2, 4);
    }
  }),
  alley('alley', 'Gasse gerade (3,6 m)', [1.8, 4.05], (g) => alleyStraight(g)),
  alley('alley_curve', 'Gasse Kurve', [4.05, 4.05], (g) => {
    // The radii are 4 ± 1.8 around (-4, 4), so the curve meets the straight alley's edges.
    oArc(g, 2.2, 5.8, 0, QUARTER, S.cobble, -4, 0.02, 4, 24);
    oArc(g, 3.85, 4.15, 0, QUARTER, S.gutter, -4, 0.03, 4, 24);
    oArc(g, 2.2, 2.34, 0, QUARTER, S.edgeF, -4, 0.03, 4, 24);
    oArc(g, 5.66, 5.8, 0, QUARTER, S.edgeF, -4, 0.03, 4, 24);
  }),
  alley('alley_t', 'Gasse Einmündung (offen nach O)', [4.05, 4.05], (g) => {
    alleyStraight(g);
    oPlane(g, 2.22, AW, S.cobble, 2.9, 0.025, 0);
    // Hides the edge strip, x 1.66 to 1.8, across the branch; the branch itself at 0.025 lies too
    // low for that.
    oPlane(g, 0.2, AW, S.cobble, 1.7, 0.036, 0);
  }),
  alley('alley_cross', 'Gasse Kreuzung', [4.05, 4.05], (g) => {
    alleyStraight(g);
    oPlane(g, 8, AW, S.cobble, 0, 0.025, 0);
    // Covers gutter, edges and joints of the first alley where the two cross.
    oPlane(g, AW, AW, S.cobble, 0, 0.036, 0);
  }),
  alley('alley_mouth', 'Gasse mündet in Straße (offen nach W)', [4.05, 1.8], (g) => {
    oPlane(g, 9, AW, S.cobble, -0.5, 0.02, 0);
    oPlane(g, 9, 0.3, S.gutter, -0.5, 0.03, 0);
    for (const z of [-1.73, 1.73]) oPlane(g, 9, 0.14, S.edgeF, -0.5, 0.03, z);
    for (let x = -4.5; x < 4; x++) oPlane(g, 0.04, 3.32, S.cobbleJ, x, 0.03, 0);
  }),
];
