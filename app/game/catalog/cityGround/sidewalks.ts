/*
 * Assembles raised sidewalk tiles, strips of variable length and loose curbs from the slabs and
 * curbs of the shapes module. A full tile reaches west to x -5, where the neighbouring asphalt
 * begins, and its curb is centred at -4.9 so that the outer face comes out at about -5. `street`,
 * `median` and `dropped` are shared by several entries.
 */
import type { Group } from 'three';
import { entry } from '../kitFrame';
import type { CatalogEntry } from '../types';
import { curbX, curbZ, END, ramp, roundCorner, slab, tree } from './shapes';
import { MAP, sidewalkTile } from './tiles';

function street(g: Group): void {
  slab(g, -5, 4, -END, END);
  curbX(g, -4.9, -END, END);
}

function median(g: Group): void {
  slab(g, -5, 5, -END, END);
  for (const x of [-4.9, 4.9]) curbX(g, x, -END, END);
}

/** Curb lowered over `w` metres around z 0. */
const dropped = (w: number) => (g: Group) => {
  // The slab behind x -3.6 runs through, while the front strip and its curb are split. For `w` 2.8
  // the gap is z -1.4 to 1.4, and the ramp fills it, rising from the ground at -5 to the slab's
  // top at -3.6.
  slab(g, -3.6, 4, -END, END);
  slab(g, -5, -3.6, -END, -w / 2);
  slab(g, -5, -3.6, w / 2, END);
  curbX(g, -4.9, -END, -w / 2);
  curbX(g, -4.9, w / 2, END);
  ramp(g, w);
};

/** A strip of any length along x, 4 m at length factor 1; its paving is never stretched. */
const strip = (k: string, name: string, halfWidth: number, curbs: readonly number[]) =>
  entry(
    k,
    name,
    'Bürgersteig',
    2,
    (g, lq = 1) => {
      // Length factor 1 gives x -2 to 2, factor 2 gives -4 to 4; slab and curbs are built at the
      // new length.
      const half = 2 * lq;
      slab(g, -half, half, -halfWidth, halfWidth);
      for (const z of curbs) curbZ(g, z, -half, half);
    },
    { lenBuild: true, lenBase: 4, map: { col: MAP.paving, b: [2, halfWidth] } },
  );

/** Sidewalks along the street, free strips and curbs. */
export const SIDEWALKS: readonly CatalogEntry[] = [
  sidewalkTile('sw_street', 'Bürgersteig (Bordstein W)', street),
  sidewalkTile('sw_corner', 'Bürgersteig Ecke (Bordstein W+N)', (g) => {
    slab(g, -5, 4, -5, 4);
    curbX(g, -4.9, -5, 4);
    // Starts at -4.8, the inner face of the west curb, because that one already fills the corner.
    curbZ(g, -4.9, -4.8, 4);
  }),
  sidewalkTile('sw_plain', 'Gehwegplatte (ohne Bordstein)', (g) => {
    slab(g, -END, END, -END, END);
  }),
  sidewalkTile('sw_median', 'Mittelinsel (Bordstein W+O)', median),
  sidewalkTile('sw_dropped', 'Bürgersteig abgesenkt (Zebra/Übergang)', dropped(2.8)),
  sidewalkTile('sw_tree', 'Bürgersteig mit Baum (Allee)', (g) => {
    street(g);
    tree(g, -3.4, 0);
  }),
  sidewalkTile('sw_median_tree', 'Mittelinsel mit Baum (Allee)', (g) => {
    median(g);
    // The factor 1.1 thickens trunk and crown only; the pit and the heights stay the same.
    tree(g, 0, 0, 1.1);
  }),
  strip('walk_strip', 'Gehweg Streifen (Länge)', 1.2, [-1.1, 1.1]),
  strip('sw_strip', 'Bürgersteig Streifen (Länge)', 1.5, [-1.4]),
  strip('walk_slab', 'Gehwegplatten Streifen', 1.5, []),
  entry('sw_curb', 'Bordstein Bürgersteig 4 m', 'Bürgersteig', 2, (g) => curbZ(g, 0, -2, 2), { nomap: true }),
  entry(
    'sw_curb_corner',
    'Bordstein Bürgersteig Ecke',
    'Bürgersteig',
    2,
    (g) => {
      // This curb takes the corner square, so the other one starts at its face, z 0.1.
      curbZ(g, 0, -0.1, 2);
      curbX(g, 0, 0.1, 2);
    },
    { nomap: true },
  ),
];

/** Corners with a radius, and the driveway. */
export const ROUNDED_SIDEWALKS: readonly CatalogEntry[] = [
  sidewalkTile('sw_corner_r2', 'Bürgersteig Ecke gerundet R2 (Bordstein W+N)', (g) => roundCorner(g, 2)),
  sidewalkTile('sw_corner_r4', 'Bürgersteig Ecke gerundet R4 (Bordstein W+N)', (g) => roundCorner(g, 4)),
  sidewalkTile('sw_driveway', 'Bürgersteig mit Einfahrt (abgesenkt)', dropped(4.4)),
];
