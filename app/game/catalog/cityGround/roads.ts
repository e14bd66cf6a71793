/*
 * Builds flat road tiles from thin planes, discs and arcs and wraps each one as a catalog entry
 * through `road`. Height decides what shows: asphalt lies at 0.03, markings at 0.04 or 0.045, and
 * the lane mouth at 0.05. Tiles join because roads meet a tile edge from -3 to 3 and lanes from -2
 * to 2.
 */
import type { Group } from 'three';
import { QUARTER } from '../kitFrame';
import { OX, oArc, oDisc, oPlane } from '../primitives';
import type { CatalogEntry, MapLook } from '../types';
import { roundFill, X } from './shapes';
import { flatTile, MAP, sqMap, stripMap } from './tiles';

/** Width of a lane in metres. */
const LW = 4;

function asphalt(g: Group, w: number, d: number, x = 0, z = 0): void {
  oPlane(g, w, d, OX.asphalt, x, 0.03, z);
}

/**
 * The lines cover 2.74 to 2.86 m from the middle, which leaves 14 cm of asphalt outside them.
 */
function edges(g: Group): void {
  asphalt(g, 6, 8);
  for (const x of [-2.8, 2.8]) oPlane(g, 0.12, 8, OX.lineW, x, 0.04, 0);
}

function laneStraight(g: Group): void {
  asphalt(g, LW, 8);
}

const road = (k: string, name: string, map: MapLook | undefined, build: CatalogEntry['build']) =>
  flatTile(k, name, 'Straße', map, build);

const ROAD = stripMap(MAP.asphalt, 3);

/** Roads without markings that fit the marked ones, and narrow lanes. */
export const ROADS: readonly CatalogEntry[] = [
  road('road_plain', 'Straße ohne Markierung', ROAD, (g) => asphalt(g, 6, 8)),
  road('road_plain_curve', 'Straße ohne Markierung Kurve', undefined, (g) => {
    // Radii 1 and 7 around the corner (-4, 4) meet the south edge at x -3 to 3 and the west edge
    // at z -3 to 3, like a straight road.
    oArc(g, 1, 7, 0, QUARTER, OX.asphalt, -4, 0.03, 4, 28);
  }),
  road('road_plain_t', 'Einmündung ohne Markierung (offen nach O)', undefined, (g) => {
    asphalt(g, 6, 8);
    asphalt(g, 1, 6, 3.5);
  }),
  road('road_plain_x', 'Kreuzung ohne Markierung', undefined, (g) => {
    asphalt(g, 6, 8);
    for (const x of [-3.5, 3.5]) asphalt(g, 1, 6, x);
  }),
  road('road_hammer', 'Wendehammer (Straße endet, offen nach S)', undefined, (g) => {
    // The disc reaches z -0.1 - 3.9 = -4, the closed north edge; the stem runs from its centre to
    // z 4.
    oDisc(g, 3.9, OX.asphalt, 0, 0.03, -0.1);
    asphalt(g, 6, 4.1, 0, 1.95);
  }),
  road('road_plain_zebra', 'Zebrastreifen ohne Randlinien', ROAD, (g) => {
    asphalt(g, 6, 8);
    for (const x of [-2.2, -1.1, 0, 1.1, 2.2]) oPlane(g, 0.7, 2.2, OX.lineW, x, 0.045, 0);
  }),
  road('road_edges', 'Straße nur Randlinien', ROAD, edges),
  road('road_solid', 'Straße durchgezogene Mittellinie', ROAD, (g) => {
    edges(g);
    oPlane(g, 0.14, 8, OX.lineY, 0, 0.04, 0);
  }),
  road('lane', 'Anliegerstraße 4 m', stripMap(MAP.asphalt, 2), laneStraight),
  road('lane_curve', 'Anliegerstraße Kurve', sqMap(MAP.asphalt), (g) => {
    oArc(g, 2, 6, 0, QUARTER, OX.asphalt, -4, 0.03, 4, 28);
  }),
  road('lane_t', 'Anliegerstraße Einmündung (offen nach O)', sqMap(MAP.asphalt), (g) => {
    laneStraight(g);
    asphalt(g, 2, LW, 3);
  }),
  road('lane_x', 'Anliegerstraße Kreuzung', sqMap(MAP.asphalt), (g) => {
    laneStraight(g);
    asphalt(g, 8, LW);
  }),
  road('lane_hammer', 'Anliegerstraße Wendeplatz (offen nach S)', sqMap(MAP.asphalt), (g) => {
    oDisc(g, 3.4, OX.asphalt, 0, 0.03, -0.6);
    asphalt(g, LW, 4.6, 0, 1.7);
  }),
  road(
    'lane_mouth',
    'Anliegerstraße mündet in Straße (offen nach W)',
    { col: MAP.asphalt, b: [4.05, 2] },
    (g) => {
      // Laid on top: it covers the edge line of the road at x -5.2.
      oPlane(g, 9.4, LW, X.asphT, -0.7, 0.05, 0);
      // Widens the mouth with a 2 m radius on both sides, from the lane's edge at z ±2 out to ±4.
      for (const side of [1, -1]) roundFill(g, -5, 2 * side, 2, 1, side, X.asphT, 0.05);
    },
  ),
];
