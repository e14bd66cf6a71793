/*
 * Defines the catalog entries for parking bays, grass verges and paths, each a build function
 * paired with its look on the map. Small helpers lay the ground that several entries share, and
 * the entries add trees, hedges or walks. Tiles are 8 m along z; those with a road in the west
 * reach to x -5, one metre past the tile, to meet its asphalt. Flat layers are kept apart by
 * height: paths at 0.02, asphalt at 0.03, painted lines at 0.04.
 */
import type { Group } from 'three';
import { paveMat } from '../groundTextures';
import { entry, QUARTER } from '../kitFrame';
import { OM, OX, oArc, oBox, oDisc, oPlane } from '../primitives';
import type { CatalogEntry, MapLook } from '../types';
import { curbX, curbZ, END, hedgeBox, lawn, parkTree, slab, X } from './shapes';
import { flatTile, MAP, sqMap, stripMap } from './tiles';

/** Lines across a row of `n` parking bays. */
function bayLines(g: Group, x0: number, x1: number, n = 3): void {
  // `n` bays need n + 1 lines. Three bays give z -4, -1.33, 1.33 and 4, so the outer lines lie on
  // the tile's edges, where the next tile draws its own.
  for (let k = 0; k <= n; k++) {
    oPlane(g, x1 - x0, 0.1, OX.lineW, (x0 + x1) / 2, 0.04, -4 + (8 * k) / n);
  }
}

/** Bays up to the asphalt of the road in the west, closed by a curb. */
function bays(g: Group): void {
  oPlane(g, 5, 8, X.pk, -2.5, 0.03, 0);
  bayLines(g, -4.9, -0.3);
}

function baysOnGrass(g: Group): void {
  bays(g);
  curbX(g, 0.1, -END, END);
  // Covers x 0.2 to 4, from the back of the curb to the edge of the tile.
  lawn(g, 3.8, 8, 2.1);
}

function doubleBays(g: Group): void {
  // Each half covers 0.6 to 5 m from the middle; the grass strip fills the 1.2 m between them and
  // the curbs stand along both seams.
  for (const x of [-2.8, 2.8]) oPlane(g, 4.4, 8, X.pk, x, 0.03, 0);
  bayLines(g, -4.9, -0.8);
  bayLines(g, 0.8, 4.9);
  lawn(g, 1.2, 8, 0);
  for (const x of [-0.5, 0.5]) curbX(g, x, -END, END);
}

/**
 * `b` holds the centre in x and z, then half the extent in each. Here x runs from -5.05 to 4.05,
 * which takes in the extra metre in the west.
 */
const BAYS: MapLook = { col: MAP.parking, b: [-0.5, 0, 4.55, 4.05] };
const DOUBLE_BAYS: MapLook = { col: MAP.parking, b: [0, 0, 5.05, 4.05] };

const parking = (k: string, name: string, map: MapLook, build: CatalogEntry['build']) =>
  flatTile(k, name, 'Parken', map, build);

/** Parking bays, three to a tile. */
export const PARKING: readonly CatalogEntry[] = [
  parking('park_perp', 'Senkrechtparken, Gehweg dahinter (offen nach W)', BAYS, (g) => {
    bays(g);
    slab(g, 0, 4, -END, END);
    curbX(g, 0.1, -END, END);
  }),
  parking('park_perp_grass', 'Senkrechtparken, Rasen + Baum (offen nach W)', BAYS, (g) => {
    baysOnGrass(g);
    parkTree(g, 2.2, 0);
  }),
  parking('park_perp_hedge', 'Senkrechtparken, Rasen + Hecke (offen nach W)', BAYS, (g) => {
    baysOnGrass(g);
    hedgeBox(g, 2.9, -4, 4);
  }),
  parking('park_dbl', 'Parkplatz Doppelreihe, Rasenstreifen (Straße W + O)', DOUBLE_BAYS, doubleBays),
  parking('park_dbl_tree', 'Parkplatz Doppelreihe mit Baum (Straße W + O)', DOUBLE_BAYS, (g) => {
    doubleBays(g);
    parkTree(g, 0, 0, 0.9);
  }),
  parking('park_long', 'Längsparken + Gehweg + Rasen (offen nach W)', BAYS, (g) => {
    // The strips join without overlap: asphalt from -5 to -2.8, curb to -2.6, slabs to -0.2, then
    // grass to 4.
    oPlane(g, 2.2, 8, X.pk, -3.9, 0.03, 0);
    // Cars park along the road here, so the whole 8 m is one bay with a line at each end.
    for (const z of [-4, 4]) oPlane(g, 2.2, 0.1, OX.lineW, -3.9, 0.04, z);
    curbX(g, -2.7, -END, END);
    slab(g, -2.6, -0.2, -END, END);
    lawn(g, 4.2, 8, 1.9);
  }),
];

function vergeStraight(g: Group): void {
  // Spans x -5.02 to 4.02, slightly more than the ground it has to cover, so no slit shows at the
  // neighbours.
  lawn(g, 9.04, 8, -0.5);
  curbX(g, -4.9, -END, END);
}

const VERGE: MapLook = { col: MAP.verge, b: [-0.5, 0, 4.55, 4.05] };

const verge = (k: string, name: string, map: MapLook, build: CatalogEntry['build']) =>
  flatTile(k, name, 'Grünstreifen', map, build);

/** Points of the trodden trail, x and z. */
const TRAIL = [
  [-0.5, -4],
  [0.1, -1.3],
  [0.3, 1.4],
  [-0.3, 4],
];

export const VERGES: readonly CatalogEntry[] = [
  verge('verge', 'Grünstreifen mit Bordstein (offen nach W)', VERGE, vergeStraight),
  verge(
    'verge_corner',
    'Grünstreifen Ecke (Bordstein W+N)',
    { col: MAP.verge, b: [-0.5, -0.5, 4.55, 4.55] },
    (g) => {
      lawn(g, 9.04, 9.04, -0.5, -0.5);
      curbX(g, -4.9, -5, END);
      // Starts at -4.8, the inner side of the west curb, so that the two do not overlap in the
      // corner.
      curbZ(g, -4.9, -4.8, END);
    },
  ),
  verge('verge_walk', 'Grünstreifen mit Plattenweg (offen nach W)', VERGE, (g) => {
    vergeStraight(g);
    oPlane(g, 2.4, 8, paveMat(2.4, 8), -1, 0.02, 0);
  }),
  verge('verge_hedge', 'Grünstreifen mit Hecke (offen nach W)', VERGE, (g) => {
    vergeStraight(g);
    hedgeBox(g, -3.2, -4, 4, 1.0);
  }),
  verge('verge_trees', 'Grünstreifen mit Bäumen (Allee, offen nach W)', VERGE, (g) => {
    vergeStraight(g);
    for (const z of [-2, 2]) parkTree(g, -2.8, z, 0.9);
  }),
  entry(
    'hedge_8',
    'Hecke 8 m',
    'Grünstreifen',
    4,
    (g) => {
      oBox(g, 8, 1.3, 0.9, OX.grassB, 0, 0.65, 0);
      // Starts at 1.275, a little below the top of the lower box at 1.3, so no gap opens between
      // them.
      oBox(g, 7.8, 0.25, 0.7, OM.leaf2, 0, 1.4, 0);
    },
    { nomap: true },
  ),
  verge('grass_trail', 'Wiese mit Trampelpfad', sqMap(MAP.verge), (g) => {
    lawn(g, 8, 8, 0);
    for (let i = 1; i < TRAIL.length; i++) {
      const [[x0, z0], [x1, z1]] = [TRAIL[i - 1], TRAIL[i]];
      const [dx, dz] = [x1 - x0, z1 - z0];
      // The extra 4 cm makes neighbouring pieces overlap at the bends.
      const long = Math.hypot(dx, dz) + 0.04;
      // The long side lies along z, so the angle is taken from z: the first piece, 0.6 by 2.7,
      // turns by about 0.22 rad.
      oPlane(g, 0.8, long, X.trail, (x0 + x1) / 2, 0.02, (z0 + z1) / 2, Math.atan2(dx, dz));
    }
    // Discs of half the trail's width round off the bends. The two end points get none, as a disc
    // there would reach past the tile.
    for (const [x, z] of TRAIL.slice(1, -1)) oDisc(g, 0.4, X.trail, x, 0.02, z);
  }),
];

function slabPath(g: Group): void {
  oPlane(g, 2.4, 8, paveMat(2.4, 8), 0, 0.02, 0);
}

const path = (k: string, name: string, map: MapLook, build: CatalogEntry['build']) =>
  flatTile(k, name, 'Wege', map, build);

/** Flat paths, laid on grass. */
export const PATHS: readonly CatalogEntry[] = [
  path('pw_straight', 'Plattenweg gerade (2,4 m)', stripMap(MAP.paving, 1.2), slabPath),
  path('pw_curve', 'Plattenweg Kurve', sqMap(MAP.paving), (g) => {
    // The texture of a ring spans twice its outer radius.
    oArc(g, 2.8, 5.2, 0, QUARTER, paveMat(10.4, 10.4), -4, 0.02, 4, 24);
  }),
  path('pw_t', 'Plattenweg Einmündung (offen nach O)', sqMap(MAP.paving), (g) => {
    slabPath(g);
    // Runs from x 1.2, the edge of the straight path, to 4. Both lie at the same height and would
    // flicker if they overlapped.
    oPlane(g, 2.8, 2.4, paveMat(2.8, 2.4), 2.6, 0.02, 0);
  }),
  path('pw_x', 'Plattenweg Kreuzung', sqMap(MAP.paving), (g) => {
    slabPath(g);
    for (const x of [2.6, -2.6]) oPlane(g, 2.8, 2.4, paveMat(2.8, 2.4), x, 0.02, 0);
  }),
  path('gravel_path', 'Kiesweg gerade (2 m)', stripMap(MAP.gravel, 1), (g) => {
    oPlane(g, 2, 8, X.gravelP, 0, 0.02, 0);
    // The edging covers the outer 14 cm of the 2 m path, from 0.86 to 1.
    for (const x of [-0.93, 0.93]) oPlane(g, 0.14, 8, X.gravelE, x, 0.03, 0);
  }),
  path('gravel_curve', 'Kiesweg Kurve', sqMap(MAP.gravel), (g) => {
    // The ring is centred on the tile's corner with a middle radius of 4, so it meets the edges at
    // their midpoints, where the straight path ends. The two narrow rings continue its 14 cm
    // edging.
    oArc(g, 3, 5, 0, QUARTER, X.gravelP, -4, 0.02, 4, 24);
    oArc(g, 3, 3.14, 0, QUARTER, X.gravelE, -4, 0.03, 4, 24);
    oArc(g, 4.86, 5, 0, QUARTER, X.gravelE, -4, 0.03, 4, 24);
  }),
];
