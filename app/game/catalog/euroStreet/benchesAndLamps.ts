import type { Group } from 'three';
import { M } from '../euroBuildings/materials';
import { disc, entriesOf, entry, QUARTER, rot, wheelAt } from '../kitFrame';
import { oBox, oCone, oCyl, oIco, om } from '../primitives';
import type { CatalogEntry } from '../types';

/** Six slats of a vent, `w` wide, turned about the vertical by `turn`. */
function louver(g: Group, x: number, y: number, z: number, w: number, h: number, turn = 0): void {
  for (let i = 0; i < 6; i++) {
    rot(oBox(g, w, 0.03, 0.06, M.steelD, x, y - h / 2 + 0.05 + (i * h) / 6, z), 0, turn);
  }
}

const TRAFO_WALL = om(0xaeb2a4);
const TRAFO_DOOR = om(0x4d6b5c);

function transformerHouse(g: Group): void {
  oBox(g, 3.3, 0.25, 2.7, M.concreteD, 0, 0.125, 0);
  oBox(g, 3.2, 2.7, 2.6, TRAFO_WALL, 0, 1.6, 0);
  oBox(g, 3.5, 0.16, 2.9, M.roofD, 0, 3.03, 0);
  oBox(g, 3.1, 0.06, 2.5, M.concreteD, 0, 3.14, 0);
  for (const x of [-0.42, 0.42]) {
    oBox(g, 0.8, 2.0, 0.06, TRAFO_DOOR, x, 1.35, 1.32);
    for (let i = 0; i < 6; i++) oBox(g, 0.6, 0.04, 0.08, M.greyD, x, 0.7 + 0.22 * i, 1.32);
  }
  oBox(g, 0.04, 2.0, 0.08, M.greyD, 0, 1.35, 1.32);
  oBox(g, 0.05, 0.2, 0.06, M.chrome, 0.12, 1.3, 1.38);
  for (const s of [-1, 1]) {
    oBox(g, 0.04, 0.8, 1.2, M.greyD, 1.61 * s, 1.7, 0);
    louver(g, 1.63 * s, 1.7, 0, 1.1, 0.8, QUARTER);
  }
  rot(oBox(g, 0.3, 0.3, 0.02, M.yellow, 1.2, 2.2, 1.32), 0, 0, QUARTER / 2);
  for (const s of [-1, 1]) {
    rot(oBox(g, 0.03, 0.12, 0.02, M.black, 1.2 + 0.015 * s, 2.2 + 0.045 * s, 1.33), 0, 0, -0.4);
  }
  oBox(g, 0.26, 0.2, 0.02, M.white, -1.2, 2.2, 1.32);
  oBox(g, 0.2, 0.05, 0.02, M.red, -1.2, 2.2, 1.33);
  oBox(g, 3.5, 0.05, 0.05, M.black, 0, 0.27, 1.4);
}

const street = entriesOf('Stadt', { nomap: true });

export const POWER: readonly CatalogEntry[] = [
  entry('eu_trafohaus', 'Stromhaus / Trafostation', 'Stadt', 2.4, transformerHouse),
  street('eu_stromkasten', 'Kabelverteilerschrank', 0.8, (g) => {
    oBox(g, 1.25, 0.2, 0.45, M.concreteD, 0, 0.1, 0);
    oBox(g, 1.2, 1.1, 0.4, M.greyL, 0, 0.75, 0);
    oBox(g, 1.26, 0.06, 0.46, M.steel, 0, 1.33, 0);
    oBox(g, 0.02, 1.0, 0.02, M.greyD, 0, 0.75, 0.2);
    for (let i = 0; i < 4; i++) oBox(g, 0.4, 0.03, 0.02, M.greyD, -0.3, 1.1 - 0.05 * i, 0.2);
    oBox(g, 0.05, 0.12, 0.03, M.chrome, 0.1, 0.8, 0.22);
  }),
];

const COLUMN = om(0xcfc8b8);
const COLUMN_ROOF = om(0x2f3b30);
const POSTERS = [0xd04a6a, 0x2f6fb0, 0xe0c040, 0x4a9a5a, 0xeeeeee, 0xe8832a].map(om);
const SOIL = om(0x4a3a2c);
const METER_ROOF = om(0x14233f);

function signPole(g: Group): void {
  oCyl(g, 0.03, 0.03, 2.6, M.steel, 0, 1.3, 0, 6);
}

function undergroundEntrance(g: Group): void {
  oBox(g, 2.4, 0.04, 3.4, M.black, 0, 0.02, 0);
  for (let i = 0; i < 6; i++) oBox(g, 2.0, 0.02, 0.1, M.greyD, 0, 0.05, -1.4 + 0.5 * i);
  for (const x of [-1.25, 1.25]) oBox(g, 0.15, 1.0, 3.4, M.concreteD, x, 0.5, 0);
  oBox(g, 2.65, 1.0, 0.15, M.concreteD, 0, 0.5, -1.7);
  for (const x of [-1.0, 1.0]) {
    oBox(g, 0.05, 0.05, 3.4, M.chrome, x, 0.95, 0);
    for (const z of [-1.5, 0, 1.5]) oBox(g, 0.04, 0.9, 0.04, M.chrome, x, 0.45, z);
  }
  oCyl(g, 0.05, 0.05, 3.2, M.greyD, -1.25, 1.6, 1.7);
  oBox(g, 0.75, 0.75, 0.08, M.blueU, -1.25, 3.0, 1.7);
  for (const x of [-1.45, -1.05]) oBox(g, 0.1, 0.45, 0.04, M.white, x, 3.05, 1.75);
  oBox(g, 0.5, 0.1, 0.04, M.white, -1.25, 2.85, 1.75);
}

export const FURNITURE: readonly CatalogEntry[] = [
  street('eu_laterne', 'Straßenlaterne (Peitschenmast)', 1.2, (g) => {
    oCyl(g, 0.1, 0.14, 0.4, M.steelD, 0, 0.2, 0);
    oCyl(g, 0.05, 0.08, 5.6, M.steel, 0, 3.0, 0);
    rot(oBox(g, 0.07, 0.07, 1.5, M.steel, 0, 5.9, 0.6), -0.1);
    oBox(g, 0.28, 0.1, 0.7, M.steelD, 0, 5.86, 1.3);
    oBox(g, 0.22, 0.03, 0.55, M.lampW, 0, 5.8, 1.3);
  }),
  street('eu_ampel', 'Ampel (Auto + Fußgänger)', 0.8, (g) => {
    oCyl(g, 0.06, 0.06, 3.4, M.greyD, 0, 1.7, 0);
    oBox(g, 0.3, 0.95, 0.24, M.black, 0, 3.0, 0.1);
    disc(g, 0.09, M.lampR, 0, 3.3, 0.23, 10);
    for (const y of [3.0, 2.7]) disc(g, 0.09, M.lampOff, 0, y, 0.23, 10);
    oBox(g, 0.26, 0.52, 0.2, M.black, 0, 2.0, 0.1);
    disc(g, 0.07, M.lampR, 0, 2.13, 0.2, 10);
    disc(g, 0.07, M.lampOff, 0, 1.88, 0.2, 10);
    oBox(g, 0.1, 0.18, 0.1, M.post, 0.1, 1.2, 0.08);
  }),
  street('eu_poller', 'Poller', 0.4, (g) => {
    oCyl(g, 0.07, 0.08, 1.0, M.greyD, 0, 0.5, 0);
    oCyl(g, 0.075, 0.075, 0.12, M.white, 0, 0.8, 0);
    oCyl(g, 0.075, 0.075, 0.12, M.red, 0, 0.66, 0);
  }),
  street('eu_litfass', 'Litfaßsäule', 1.2, (g) => {
    oCyl(g, 0.78, 0.85, 0.3, M.greyD, 0, 0.15, 0, 12);
    oCyl(g, 0.7, 0.7, 2.2, COLUMN, 0, 1.4, 0, 12);
    for (const [i, poster] of POSTERS.entries()) {
      const a = (i * Math.PI) / 3;
      rot(oBox(g, 0.66, 1.5, 0.03, poster, 0.71 * Math.sin(a), 1.4, 0.71 * Math.cos(a)), 0, a);
    }
    oCyl(g, 0.8, 0.72, 0.18, M.greyD, 0, 2.6, 0, 12);
    oCone(g, 0.78, 0.55, COLUMN_ROOF, 0, 2.97, 0, 12);
    oIco(g, 0.1, M.greyD, 0, 3.3, 0);
  }),
  street('eu_bank', 'Parkbank', 1, (g) => {
    for (const z of [-0.17, -0.01, 0.15]) oBox(g, 1.8, 0.05, 0.12, M.plank, 0, 0.45, z);
    for (const y of [0.68, 0.81, 0.94]) rot(oBox(g, 1.8, 0.1, 0.03, M.plank, 0, y, -0.27), -0.15);
    for (const x of [-0.8, 0.8]) {
      oBox(g, 0.05, 0.45, 0.45, M.steelD, x, 0.22, 0);
      rot(oBox(g, 0.05, 0.6, 0.05, M.steelD, x, 0.7, -0.26), -0.15);
      oBox(g, 0.05, 0.05, 0.5, M.steelD, x, 0.52, -0.05);
    }
  }),
  street('eu_papierkorb', 'Papierkorb (Straße)', 0.4, (g) => {
    oCyl(g, 0.04, 0.04, 0.5, M.greyD, 0, 0.25, 0, 6);
    oCyl(g, 0.27, 0.23, 0.6, M.orange, 0, 0.8, 0, 10);
    for (const y of [1.12, 0.55]) oCyl(g, 0.28, 0.28, 0.05, M.chrome, 0, y, 0, 10);
  }),
  street('eu_briefkasten', 'Briefkasten (gelb)', 0.4, (g) => {
    oBox(g, 0.1, 1.0, 0.1, M.greyD, 0, 0.5, 0);
    oBox(g, 0.4, 0.7, 0.3, M.post, 0, 1.3, 0);
    wheelAt(g, 0.15, 0.4, M.post, 0, 1.65, 0, 'x');
    oBox(g, 0.22, 0.04, 0.02, M.black, 0, 1.45, 0.16);
    disc(g, 0.07, M.black, 0, 1.2, 0.16, 8);
  }),
  street('eu_parkschein', 'Parkscheinautomat', 0.4, (g) => {
    oBox(g, 0.1, 0.5, 0.1, M.greyD, 0, 0.25, 0);
    oBox(g, 0.4, 0.95, 0.3, M.blueU, 0, 1.0, 0);
    oBox(g, 0.28, 0.2, 0.02, M.glassD, 0, 1.25, 0.16);
    oBox(g, 0.3, 0.05, 0.02, M.black, 0, 0.9, 0.16);
    rot(oBox(g, 0.42, 0.02, 0.34, METER_ROOF, 0, 1.5, 0), -0.3);
  }),
  street('eu_fahrrad', 'Fahrradständer (Anlehnbügel ×4)', 1.6, (g) => {
    for (const x of [-1.35, -0.45, 0.45, 1.35]) {
      for (const z of [-0.4, 0.4]) oCyl(g, 0.025, 0.025, 0.8, M.steel, x, 0.4, z, 6);
      oBox(g, 0.05, 0.05, 0.85, M.steel, x, 0.8, 0);
    }
  }),
  entry('eu_ubahn', 'U-Bahn-Eingang (Treppenabgang)', 'Stadt', 2.2, undergroundEntrance),
  street('eu_pflanzkuebel', 'Pflanzkübel (Beton)', 0.8, (g) => {
    oBox(g, 1.0, 0.7, 1.0, M.concreteD, 0, 0.35, 0);
    oBox(g, 0.86, 0.04, 0.86, SOIL, 0, 0.69, 0);
    oIco(g, 0.5, M.hedge, 0, 1.0, 0, 1, 0.9, 1);
    oIco(g, 0.3, M.greenL, 0.25, 1.3, 0.1);
  }),
  street('eu_schild_30', 'Verkehrszeichen Tempo 30', 0.4, (g) => {
    signPole(g);
    disc(g, 0.33, M.red, 0, 2.3, 0.04);
    disc(g, 0.26, M.white, 0, 2.3, 0.06);
    oBox(g, 0.06, 0.22, 0.05, M.black, -0.07, 2.3, 0.1);
    oBox(g, 0.14, 0.22, 0.05, M.black, 0.07, 2.3, 0.1);
  }),
  street('eu_schild_stop', 'Verkehrszeichen Stop', 0.4, (g) => {
    signPole(g);
    // Turned about its own axis, so that an edge lies on top.
    rot(disc(g, 0.33, M.red, 0, 2.3, 0.04, 8), QUARTER, Math.PI / 8);
    oBox(g, 0.4, 0.07, 0.03, M.white, 0, 2.3, 0.08);
  }),
];
