import { type Group, PlaneGeometry } from 'three';
import { EXTRA_TILES } from './groundTiles';
import { entry, QUARTER, rot } from './kitFrame';
import { OM, OX, oBox, oCone, oCyl, oIco, oPlane, oTor, put } from './primitives';
import { carBuild, wheel } from './sharedBuilds';
import type { CatalogEntry } from './types';

const { steel, steelD, tire, white, wire } = OX;

/** Post and rest of the barrier at a road; the boom itself turns about (-2.4, 1.0). */
const boomPost = (g: Group) => oBox(g, 0.5, 1.1, 0.5, steelD, -2.4, 0.55, 0);
const boomRest = (g: Group) => oBox(g, 0.4, 0.4, 0.4, steel, 2.6, 0.2, 0);

/** Wooden pier, plants, cover, barriers, buildings, wrecks and street furniture. */
const PROPS: readonly CatalogEntry[] = [
  entry('pier', 'Steg', 'Wasser', 2.0, (g) => {
    for (let i = 0; i < 7; i++) oBox(g, 0.5, 0.08, 2, OM.plank, -1.65 + 0.55 * i, 0.22, 0);
    for (const x of [-1.9, 0, 1.9])
      for (const z of [-0.9, 0.9]) oCyl(g, 0.08, 0.08, 0.5, OM.wood, x, 0.1, z, 5);
  }),
  entry('tree_dead', 'Toter Baum', 'Natur', 1.0, (g) => {
    oCyl(g, 0.12, 0.28, 3.8, OX.dead, 0, 1.9, 0, 5);
    rot(oBox(g, 0.1, 1.4, 0.1, OX.dead, 0.55, 3.0, 0), 0, 0, -0.9);
    rot(oBox(g, 0.1, 1.2, 0.1, OX.dead, -0.5, 2.5, 0.1), 0, 0, 0.9);
  }),
  entry('log', 'Baumstamm', 'Natur', 1.6, (g) => {
    rot(oCyl(g, 0.3, 0.32, 3.2, OX.log, 0, 0.32, 0, 7), 0, 0, QUARTER);
  }),
  entry('stump', 'Baumstumpf', 'Natur', 0.6, (g) => {
    oCyl(g, 0.4, 0.5, 0.6, OX.log, 0, 0.3, 0, 7);
  }),
  entry('cliff', 'Felswand', 'Natur', 3.2, (g) => {
    oIco(g, 2.2, OM.rock2, 0, 1.4, 0, 1.4, 1.1, 0.7);
    oIco(g, 1.5, OM.rock, 1.9, 1, 0.1, 1, 0.9, 0.8);
    oIco(g, 1.4, OM.rock, -1.9, 0.9, -0.1, 1, 0.8, 0.8);
  }),
  entry('grass_tall', 'Hohes Gras', 'Natur', 0.7, (g) => {
    for (let i = 0; i < 7; i++) {
      const a = 0.9 * i;
      oCone(g, 0.07, 0.8 + 0.2 * (i % 3), OX.grassB, 0.35 * Math.cos(a), 0.45, 0.35 * Math.sin(a), 4);
    }
  }),
  entry('pebbles', 'Steine (Deko)', 'Natur', 0.8, (g) => {
    for (let i = 0; i < 5; i++) {
      const a = 1.3 * i;
      oIco(g, i % 2 ? 0.2 : 0.14, OM.rock2, 0.5 * Math.cos(a), 0.07, 0.5 * Math.sin(a), 1, 0.6, 1);
    }
  }),
  entry('hedge', 'Hecke 4 m', 'Deckung', 2.0, (g) => {
    oBox(g, 4, 1.4, 0.9, OX.grassB, 0, 0.7, 0);
    oBox(g, 3.6, 0.3, 0.7, OM.leaf2, 0, 1.5, 0);
  }),
  entry('ruin_wall', 'Mauerreste', 'Deckung', 2.0, (g) => {
    for (const [w, h, x] of [
      [1.6, 1.5, -1.2],
      [1.1, 0.9, 0.4],
      [1.0, 1.9, 1.5],
    ]) {
      oBox(g, w, h, 0.4, OM.wall, x, h / 2, 0);
    }
  }),
  entry('hay', 'Heuballen', 'Deckung', 0.9, (g) => {
    rot(oCyl(g, 0.65, 0.65, 1.3, OX.hay, 0, 0.65, 0, 10), 0, 0, QUARTER);
  }),
  entry('tires', 'Reifenstapel', 'Deckung', 0.6, (g) => {
    for (const y of [0.14, 0.42, 0.7]) oTor(g, 0.32, 0.14, tire, 0, y, 0);
  }),
  entry('fence_high', 'Maschendrahtzaun 3 m', 'Sperren', 2.0, (g) => {
    for (const x of [-2, 0, 2]) oBox(g, 0.1, 3.1, 0.1, steel, x, 1.55, 0);
    oBox(g, 4, 0.06, 0.06, steel, 0, 3.05, 0);
    oBox(g, 4, 0.05, 0.05, steel, 0, 0.1, 0);
    put(g, new PlaneGeometry(4, 3), OX.mesh, 0, 1.55, 0);
    for (const y of [0.8, 1.7, 2.6]) oBox(g, 4, 0.02, 0.02, wire, 0, y, 0);
  }),
  entry('palisade', 'Holzpalisade 4 m', 'Sperren', 2.0, (g) => {
    for (let i = 0; i < 8; i++) {
      const x = -1.75 + 0.5 * i;
      const h = 3 + 0.25 * (i % 3);
      oCyl(g, 0.24, 0.26, h, OX.log, x, h / 2, 0, 6);
      oCone(g, 0.24, 0.5, OX.log, x, h + 0.25, 0, 6);
    }
    for (const y of [1.0, 2.0]) oBox(g, 4, 0.12, 0.14, OX.woodD, 0, y, 0.26);
  }),
  entry('barbed', 'Stacheldraht 4 m', 'Sperren', 2.0, (g) => {
    for (const x of [-2, 0, 2]) oBox(g, 0.08, 1.4, 0.08, OM.wood, x, 0.7, 0);
    for (const y of [0.4, 0.75, 1.1]) oBox(g, 4, 0.02, 0.02, wire, 0, y, 0);
  }),
  entry('gate', 'Tor 4 m', 'Sperren', 2.0, (g) => {
    for (const x of [-2.05, 2.05]) oBox(g, 0.22, 2.8, 0.22, steelD, x, 1.4, 0);
    for (const leaf of [-1, 1]) {
      for (const y of [0.3, 2.4]) oBox(g, 1.9, 0.08, 0.06, steel, leaf, y, 0);
      for (const x of [-0.9, 0.9]) oBox(g, 0.08, 2.15, 0.06, steel, leaf + x, 1.35, 0);
      for (let i = 0; i < 5; i++) oBox(g, 0.05, 2.1, 0.05, steel, leaf - 0.7 + 0.35 * i, 1.35, 0);
    }
  }),
  entry('boom', 'Schranke', 'Sperren', 2.6, (g) => {
    boomPost(g);
    for (let i = 0; i < 8; i++) oBox(g, 0.6, 0.12, 0.12, i % 2 ? white : OX.red2, -1.9 + 0.6 * i, 1.0, 0);
    boomRest(g);
  }),
  entry('boom_open', 'Schranke (offen)', 'Sperren', 2.6, (g) => {
    const raised = 1.25;
    boomPost(g);
    rot(oCyl(g, 0.12, 0.12, 0.2, steel, -2.4, 1.0, 0.28), QUARTER);
    for (let i = 0; i < 8; i++) {
      const along = 0.5 + 0.6 * i;
      const x = -2.4 + along * Math.cos(raised);
      const y = 1.0 + along * Math.sin(raised);
      rot(oBox(g, 0.6, 0.12, 0.12, i % 2 ? white : OX.red2, x, y, 0), 0, 0, raised);
    }
    boomRest(g);
  }),
  entry('roadblock', 'Absperrbock', 'Sperren', 1.3, (g) => {
    for (const x of [-1, 1]) oBox(g, 0.1, 0.95, 0.5, steel, x, 0.48, 0);
    for (let i = 0; i < 4; i++) {
      const x = -0.9 + 0.6 * i;
      oBox(g, 0.6, 0.18, 0.06, i % 2 ? white : OX.red2, x, 0.85, 0);
      oBox(g, 0.6, 0.18, 0.06, i % 2 ? OX.red2 : white, x, 0.55, 0);
    }
  }),
  entry('cone', 'Leitkegel', 'Sperren', 0.5, (g) => {
    oCone(g, 0.26, 0.7, OX.orange, 0, 0.4, 0);
    oBox(g, 0.55, 0.05, 0.55, OX.orange, 0, 0.03, 0);
    oCyl(g, 0.13, 0.17, 0.12, white, 0, 0.4, 0);
  }),
  entry('bollard', 'Poller', 'Sperren', 0.5, (g) => {
    oCyl(g, 0.14, 0.14, 1.0, steel, 0, 0.5, 0);
    oCyl(g, 0.15, 0.15, 0.1, OX.yellow, 0, 0.85, 0);
  }),
  entry('tank_trap', 'Panzersperre', 'Sperren', 1.1, (g) => {
    const beam = () => oBox(g, 0.18, 1.7, 0.18, steelD, 0, 0.85, 0);
    rot(beam(), 0, 0, Math.PI / 4);
    rot(beam(), Math.PI / 4);
    rot(beam(), Math.PI / 4, Math.PI / 2, Math.PI / 4);
  }),
  entry('wire_roll', 'Stacheldrahtrolle', 'Sperren', 0.8, (g) => {
    for (let i = 0; i < 4; i++) oTor(g, 0.4 + 0.03 * i, 0.04, wire, 0, 0.12 * (i + 1), 0);
  }),
  entry('house_open', 'Haus (offen, mit Tür)', 'Bauten', 4.5, (g) => {
    oPlane(g, 7.7, 5.7, OX.floorW, 0, 0.02, 0);
    oBox(g, 8, 2.6, 0.3, OM.wall, 0, 1.3, -2.85);
    for (const x of [-3.85, 3.85]) oBox(g, 0.3, 2.6, 6, OM.wall, x, 1.3, 0);
    for (const x of [-2.5, 2.5]) oBox(g, 3, 1.1, 0.3, OM.wall, x, 0.55, 2.85);
    oBox(g, 8.2, 0.12, 0.45, OM.roof, 0, 2.66, -2.85);
  }),
  entry('shed', 'Schuppen', 'Bauten', 2.0, (g) => {
    oBox(g, 3, 2.2, 3, OM.plank, 0, 1.1, 0);
    oBox(g, 3.4, 0.15, 3.4, OM.roof, 0, 2.28, 0);
    oBox(g, 0.9, 1.7, 0.06, OM.dark, 0, 0.85, 1.52);
  }),
  entry('silo', 'Silo', 'Bauten', 2.2, (g) => {
    oCyl(g, 2, 2, 7, OX.grey, 0, 3.5, 0, 12);
    oCone(g, 2.1, 1.4, steelD, 0, 7.7, 0, 12);
    oBox(g, 0.4, 7, 0.1, steelD, 0, 3.5, 2.05);
  }),
  entry('car_red', 'Autowrack rot', 'Wracks', 2.3, carBuild(0x8f342c)),
  entry('car_blue', 'Autowrack blau', 'Wracks', 2.3, carBuild(0x2f5578)),
  entry('car_grey', 'Autowrack grau', 'Wracks', 2.3, carBuild(0x6b6f78)),
  entry('truck', 'Lkw-Wrack', 'Wracks', 3.8, (g) => {
    oBox(g, 2.2, 2.2, 2.4, OX.red2, -2.4, 1.5, 0);
    oBox(g, 0.1, 1, 2.0, OX.glass, -3.5, 2.0, 0);
    oBox(g, 4.8, 2.8, 2.5, OX.grey, 1.1, 2.0, 0);
    oBox(g, 7, 0.4, 2.2, steelD, 0, 0.5, 0);
    for (const x of [-2.5, 1.2, 2.6]) for (const z of [-1.1, 1.1]) wheel(g, x, z);
  }),
  entry('bus', 'Buswrack', 'Wracks', 4.7, (g) => {
    oBox(g, 9, 2.6, 2.5, OX.yellow, 0, 1.7, 0);
    oBox(g, 8.6, 0.7, 2.54, OX.glass, 0, 2.1, 0);
    oBox(g, 9, 0.3, 2.6, steelD, 0, 0.35, 0);
    for (const x of [-3, 3]) for (const z of [-1.2, 1.2]) wheel(g, x, z);
  }),
  entry('dumpster', 'Müllcontainer', 'Deko', 1.3, (g) => {
    oBox(g, 2, 1.2, 1.2, OX.green, 0, 0.7, 0);
    oBox(g, 2.1, 0.12, 1.3, steelD, 0, 1.35, 0);
    for (const x of [-0.8, 0.8]) oBox(g, 0.15, 0.2, 0.15, tire, x, 0.1, 0.5);
  }),
  entry('shelf', 'Regal', 'Deko', 1.2, (g) => {
    for (const x of [-0.95, 0.95]) for (const z of [-0.2, 0.2]) oBox(g, 0.08, 2, 0.08, steel, x, 1, z);
    for (const y of [0.25, 0.8, 1.35, 1.9]) oBox(g, 2, 0.06, 0.5, OM.plank, 0, y, 0);
  }),
  entry('gas_pump', 'Zapfsäule', 'Deko', 0.7, (g) => {
    oBox(g, 0.6, 1.5, 0.5, OX.red2, 0, 0.75, 0);
    oBox(g, 0.5, 0.35, 0.02, OX.glass, 0, 1.15, 0.26);
    oBox(g, 0.7, 0.1, 0.6, white, 0, 1.55, 0);
  }),
  entry('sign', 'Verkehrsschild', 'Deko', 0.5, (g) => {
    oCyl(g, 0.04, 0.04, 2.4, steel, 0, 1.2, 0, 5);
    rot(oCyl(g, 0.4, 0.4, 0.04, OX.red2, 0, 2.4, 0.05), QUARTER);
    oBox(g, 0.5, 0.1, 0.03, white, 0, 2.4, 0.08);
  }),
  entry('streetlight', 'Straßenlaterne', 'Deko', 0.6, (g) => {
    oCyl(g, 0.08, 0.12, 6.2, steelD, 0, 3.1, 0, 6);
    oBox(g, 1.6, 0.08, 0.1, steelD, 0.7, 6.2, 0);
    oBox(g, 0.5, 0.1, 0.25, OM.lamp, 1.35, 6.1, 0);
  }),
  entry('powerpole', 'Strommast', 'Deko', 0.6, (g) => {
    oCyl(g, 0.14, 0.2, 9, OX.woodD, 0, 4.5, 0, 6);
    oBox(g, 3, 0.12, 0.12, OX.woodD, 0, 8.4, 0);
    oBox(g, 2.2, 0.1, 0.1, OX.woodD, 0, 7.6, 0);
  }),
];

export const CATALOG_EXTRA: readonly CatalogEntry[] = [...EXTRA_TILES, ...PROPS];
