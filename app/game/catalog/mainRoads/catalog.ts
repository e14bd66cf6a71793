import type { Group } from 'three';
import { entry, grp } from '../kitFrame';
import { OM, oArc, oBox, oCyl, oDisc, oIco } from '../primitives';
import type { CatalogEntry, MapLook } from '../types';
import { E1, jn, N1, S0, W1 } from './junctions';
import {
  approachHalf,
  arcDash,
  arcLine,
  arcWall,
  dash,
  dashZ,
  dbl,
  edgeLines,
  hBase,
  hMarks,
  Ln,
  lineZ,
  P,
  poly,
  R,
  Rc,
  ring,
  zebraBars,
} from './shapes';
import { pedSignal, signal } from './signals';
import { bedKerbs, GX, TX, tramStop, trBase, trRails } from './tram';

/** The carriageway, and the whole tile, as the map draws them; the expressway has a colour of its own. */
const STRIP: MapLook = { col: '#474b55', b: [0, 0, 7.05, 8.05] };
const FULL: MapLook = { col: '#474b55', b: [0, 0, 8.05, 8.05] };
const SNS: MapLook = { col: '#3f434c', b: [0, 0, 7.05, 8.05] };
const SNF: MapLook = { col: '#3f434c', b: [0, 0, 8.05, 8.05] };

const tilesOf = (cat: string) => (k: string, name: string, map: MapLook, build: CatalogEntry['build']) =>
  entry(k, name, cat, 8, build, { grid: 16, map });

const mainRoad = tilesOf('Hauptstraße');
const crossing = tilesOf('Kreuzungen');
const tramStreet = tilesOf('Straßenbahn');
const expressway = tilesOf('Schnellstraße');

const T_ARMS = [S0, N1, E1];
const X_ARMS = [S0, N1, E1, W1];

function bush(g: Group, z: number): void {
  oIco(g, 0.5, R.leaf, 0, 0.5, z, 1, 0.9, 1);
}

const MAIN_ROADS: readonly CatalogEntry[] = [
  mainRoad('hs_straight', 'Hauptstraße 4-spurig (2+2)', STRIP, (g) => {
    hBase(g);
    hMarks(g);
  }),
  mainRoad('hs_median', 'Hauptstraße mit Grünstreifen (2+2, Mittelinsel 2 m)', STRIP, (g) => {
    hBase(g);
    edgeLines(g);
    for (const x of [-1.25, 1.25]) lineZ(g, x, 0.12);
    for (const x of [-4, 4]) dashZ(g, x);
    oBox(g, 2, 0.14, 16, R.kerb, 0, 0.07, 0);
    P(g, 1.6, 15.8, R.grassB, 0, 0, 0.145);
    for (const z of [-4, 4]) bush(g, z);
  }),
  mainRoad('hs_median_end', 'Hauptstraße: Mittelinsel endet (Insel nach N)', STRIP, (g) => {
    hBase(g);
    edgeLines(g);
    for (const x of [-1.25, 1.25]) lineZ(g, x, 0.12, -8, 0.6);
    for (const x of [-4, 4]) dash(g, x, -4);
    for (const x of [-3.5, 3.5]) dash(g, x, 5);
    dbl(g, 2.8, 8);
    oBox(g, 2, 0.14, 9.5, R.kerb, 0, 0.07, -3.25);
    oCyl(g, 1, 1, 0.14, R.kerb, 0, 0.07, 1.5, 16);
    P(g, 1.6, 9.3, R.grassB, 0, -3.25, 0.145);
    oDisc(g, 0.8, R.grassB, 0, 0.145, 1.5);
    bush(g, -4);
  }),
  mainRoad('hs_curve', 'Hauptstraße Kurve', FULL, (g) => {
    ring(g, 1, 15, R.asph);
    for (const r of [1.3, 14.7]) arcLine(g, r, 0.12, R.wS);
    for (const r of [7.87, 8.13]) arcLine(g, r, 0.1, R.yS);
    for (const r of [4.5, 11.5]) arcDash(g, r, 0.12);
  }),
  mainRoad('hs_taper', 'Übergang Hauptstraße → Straße 6 m (schmale Seite nach S)', STRIP, (g) => {
    const outline = [
      [-7, -8.03],
      [7, -8.03],
      [7, -2],
      [3, 6],
      [3, 8.03],
      [-3, 8.03],
      [-3, 6],
      [-7, -2],
    ] as const;
    poly(g, outline, R.asph);
    edgeLines(g, -8, -2);
    for (const s of [-1, 1]) Ln(g, 6.7 * s, -2, 2.8 * s, 6, 0.12, R.wS);
    for (const x of [-2.8, 2.8]) lineZ(g, x, 0.12, 6, 8);
    dbl(g);
    for (const x of [-3.5, 3.5]) dash(g, x, -4);
  }),
];

/** Island of a roundabout's arm, between its two directions. */
function splitter(g: Group, ang: number): void {
  const arm = grp(g, ang);
  oBox(arm, 1, 0.12, 2, R.kerb, 0, 0.06, 6.2);
  P(arm, 0.7, 1.7, R.plat, 0, 6.2, 0.125);
}

const CROSSINGS: readonly CatalogEntry[] = [
  crossing('hs_t', 'Einmündung Hauptstraße (offen nach O)', FULL, (g) => jn(g, T_ARMS)),
  crossing('hs_x', 'Kreuzung Hauptstraße', FULL, (g) => jn(g, X_ARMS)),
  crossing('hs_t_signal', 'Einmündung mit Ampeln (offen nach O)', FULL, (g) => jn(g, T_ARMS, true)),
  crossing('hs_x_signal', 'Kreuzung mit Ampeln', FULL, (g) => jn(g, X_ARMS, true)),
  crossing('hs_round', 'Kreisverkehr (Mittelinsel mit Baum)', FULL, (g) => {
    jn(g, X_ARMS);
    oCyl(g, 4.5, 4.5, 0.12, R.kerb, 0, 0.06, 0, 32);
    oDisc(g, 4.2, R.grassB, 0, 0.125, 0);
    oCyl(g, 0.16, 0.22, 3, OM.trunk, 0, 1.6, 0, 6);
    oIco(g, 1.6, R.leaf, 0, 3.8, 0, 1, 1.1, 1);
    for (const ang of X_ARMS) splitter(g, ang);
  }),
  crossing('hs_approach', 'Zufahrt mit Abbiegespuren + Zebra (Kreuzung im S)', STRIP, (g) => {
    hBase(g);
    edgeLines(g);
    dbl(g);
    dashZ(g, 3.5);
    approachHalf(g, false);
    zebraBars(g, 5.2, 7.6);
  }),
  crossing('hs_approach_2', 'Zufahrt beidseitig mit Abbiegespuren (Kreuzungen N+S)', STRIP, (g) => {
    hBase(g);
    edgeLines(g);
    dbl(g);
    approachHalf(g, false);
    approachHalf(g, true);
    zebraBars(g, 5.2, 7.6);
    zebraBars(g, -7.6, -5.2);
  }),
  crossing('hs_zebra', 'Fußgängerüberweg Hauptstraße', STRIP, (g) => {
    hBase(g);
    hMarks(g);
    zebraBars(g, -1.3, 1.3);
  }),
  crossing('hs_zebra_island', 'Fußgängerüberweg mit Mittelinsel', STRIP, (g) => {
    hBase(g);
    edgeLines(g);
    for (const x of [-3.5, 3.5]) dashZ(g, x);
    dbl(g, -8, -3.5);
    dbl(g, 3.5, 8);
    oBox(g, 1.8, 0.14, 6.4, R.kerb, 0, 0.07, 0);
    P(g, 1.4, 6, R.plat, 0, 0, 0.145);
    for (const z of [-3.2, 3.2]) {
      oCyl(g, 0.9, 0.9, 0.14, R.kerb, 0, 0.07, z, 14);
      oDisc(g, 0.7, R.plat, 0, 0.145, z);
      oCyl(g, 0.05, 0.05, 2.4, R.steelD, 0, 1.2, z * 0.94, 6);
      oIco(g, 0.18, R.orange, 0, 2.55, z * 0.94);
    }
    zebraBars(g, -1.3, 1.3, 1);
  }),
  crossing('hs_zebra_signal', 'Fußgängerüberweg mit Ampel', STRIP, (g) => {
    hBase(g);
    hMarks(g);
    zebraBars(g, -1.3, 1.3);
    pedSignal(g, 7.5, 1.7, W1, 'r');
    pedSignal(g, -7.5, -1.7, E1, 'g');
  }),
];

const TRAM_STREETS: readonly CatalogEntry[] = [
  tramStreet('tr_straight', 'Straßenbahnstraße (Gleise in der Mitte)', STRIP, (g) => {
    trBase(g);
    P(g, 1.8, 16, R.grass, 0, 0, 0.06);
    trRails(g);
  }),
  tramStreet('tr_curve', 'Straßenbahnstraße Kurve', FULL, (g) => {
    ring(g, 1, 15, R.asph);
    for (const r of [1.3, 14.7]) arcLine(g, r, 0.12, R.wS);
    ring(g, 4.25, 11.75, R.bed, 0.05);
    for (const r of [4.25, 11.75]) arcLine(g, r, 0.2, R.kerbF, 0.06);
    ring(g, 7.1, 8.9, R.grass, 0.06, 24);
    for (const track of [8 - TX, 8 + TX]) {
      for (const r of [track - GX, track + GX]) arcLine(g, r, 0.1, R.railF, 0.07);
    }
  }),
  tramStreet('tr_stop', 'Straßenbahn-Haltestelle in der Mitte (Zebra im S)', STRIP, (g) => {
    tramStop(g, false);
  }),
  tramStreet('tr_stop_2', 'Straßenbahn-Haltestelle in der Mitte (Zebra beidseitig)', STRIP, (g) => {
    tramStop(g, true);
  }),
  tramStreet('tr_t', 'Einmündung Straßenbahnstraße (offen nach O)', FULL, (g) => {
    jn(g, T_ARMS, false, true);
  }),
  tramStreet('tr_x', 'Kreuzung Straßenbahn × Hauptstraße', FULL, (g) => jn(g, X_ARMS, false, true)),
  tramStreet('tr_x_signal', 'Kreuzung Straßenbahn × Hauptstraße mit Ampeln', FULL, (g) => {
    jn(g, X_ARMS, true, true);
  }),
  tramStreet('tr_end', 'Straßenbahn endet → Hauptstraße (Gleise im N)', STRIP, (g) => {
    hBase(g);
    edgeLines(g);
    Rc(g, -3.75, 3.75, -8, 0, R.bed, 0.05);
    Rc(g, -0.9, 0.9, -8, 0, R.grass, 0.06);
    bedKerbs(g, 8, -4);
    trRails(g, -8, -0.8);
    for (const x of [-TX, TX]) oBox(g, 1.2, 0.5, 0.25, R.yellowB, x, 0.3, -0.5);
    oBox(g, 7.7, 0.1, 0.2, R.kerb, 0, 0.05, 0.1);
    dbl(g, 0.3, 8);
    for (const x of [-3.5, 3.5]) dash(g, x, 4.8);
  }),
];

/** Concrete barrier along z, 0.9 m high. */
function jersey(g: Group, x: number, z: number, len: number): void {
  oBox(g, 0.6, 0.35, len, R.conc, x, 0.175, z);
  oBox(g, 0.34, 0.55, len, R.conc, x, 0.625, z);
}

function guard(g: Group, x: number, z0: number, z1: number): void {
  oBox(g, 0.06, 0.3, z1 - z0, R.steel, x, 0.6, (z0 + z1) / 2);
  for (const z of [-6, -2, 2, 6]) if (z > z0 && z < z1) oBox(g, 0.08, 0.7, 0.08, R.steelD, x, 0.35, z);
}

/** Markings of a straight expressway; `east` is where its eastern edge line runs. */
function snMarks(g: Group, east: readonly (readonly [number, number])[] = [[-8, 8]]): void {
  lineZ(g, -6.65, 0.14);
  for (const [z0, z1] of east) lineZ(g, 6.65, 0.14, z0, z1);
  for (const x of [-0.7, 0.7]) lineZ(g, x, 0.12);
  for (const x of [-3.4, 3.4]) dashZ(g, x);
}

const EXPRESSWAYS: readonly CatalogEntry[] = [
  expressway('sn_straight', 'Schnellstraße 4-spurig (Leitwand)', SNS, (g) => {
    hBase(g);
    snMarks(g);
    jersey(g, 0, 0, 16);
    for (const x of [-7.4, 7.4]) guard(g, x, -8, 8);
  }),
  expressway('sn_curve', 'Schnellstraße Kurve', SNF, (g) => {
    ring(g, 1, 15, R.asph);
    for (const r of [1.35, 14.65]) arcLine(g, r, 0.14, R.wS);
    for (const r of [7.3, 8.7]) arcLine(g, r, 0.12, R.wS);
    for (const r of [4.6, 11.4]) arcDash(g, r, 0.12);
    arcWall(g, 8, 0.6, 0.9, R.conc, 0.45, 12);
    arcWall(g, 15.35, 0.06, 0.3, R.steel, 0.6, 14);
    arcWall(g, 0.65, 0.06, 0.3, R.steel, 0.6, 4);
  }),
  expressway('sn_ramp', 'Schnellstraße Anschluss (Rampe 4 m nach O, Auf-/Ausfahrt)', SNF, (g) => {
    hBase(g);
    // Open where the ramp leaves.
    snMarks(g, [
      [-8, -5.8],
      [-1.25, 8],
    ]);
    jersey(g, 0, 0, 16);
    guard(g, -7.4, -8, 8);
    guard(g, 7.4, -8, -6.6);
    guard(g, 7.4, -1, 8);
    oArc(g, 0.75, 4.75, E1, N1, R.asphT, 8, 0.035, -1.25, 20);
    oArc(g, 4.58, 4.72, E1, N1, R.wT, 8, 0.04, -1.25, 20);
  }),
  expressway('sn_end', 'Schnellstraße endet → Hauptstraße (Schnellstraße im S)', SNS, (g) => {
    hBase(g);
    for (const x of [-6.65, 6.65]) lineZ(g, x, 0.14);
    for (const x of [-0.7, 0.7]) lineZ(g, x, 0.12, 0.5, 8);
    for (const x of [-3.4, 3.4]) dash(g, x, 4);
    for (const x of [-3.5, 3.5]) dash(g, x, -4);
    dbl(g, -8, 0);
    jersey(g, 0, 4.25, 7.5);
    oBox(g, 0.8, 0.6, 0.5, R.yellowB, 0, 0.3, 0.25);
    for (const x of [-7.4, 7.4]) guard(g, x, 0.5, 8);
  }),
];

/** Single lights for any road. */
const LIGHTS: readonly CatalogEntry[] = [
  entry('str_ampel', 'Ampel (Auto)', 'Verkehr', 0.8, (g) => signal(g, 0, 0, 0, 'g'), { nomap: true }),
  entry('str_ampel_fg', 'Ampel (Fußgänger)', 'Verkehr', 0.8, (g) => pedSignal(g, 0, 0, 0, 'r'), {
    nomap: true,
  }),
];

/** The 16 m road network: main roads, junctions, tram streets, expressway. */
export const CATALOG_STRASSE: readonly CatalogEntry[] = [
  ...MAIN_ROADS,
  ...CROSSINGS,
  ...TRAM_STREETS,
  ...EXPRESSWAYS,
  ...LIGHTS,
];
