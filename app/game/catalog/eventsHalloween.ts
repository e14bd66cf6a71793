import { corners, sides } from './boxSets';
import { EV, evLimb, evPump, evRot, type Point, QUARTER } from './eventFrame';
import { evCat } from './events';
import { entriesOf } from './kitFrame';
import { OM, oBox, oCone, oCyl, oDisc, oIco, oTor } from './primitives';
import type { CatalogEntry } from './types';

const CAT = evCat('halloween');

/** A small piece, left out of the map. */
const prop = entriesOf(CAT, { nomap: true });

const landmark = entriesOf(CAT);

/** Pumpkins, graves and ghosts; shown and solid only while Halloween runs. */
export const CATALOG_HALLOWEEN: readonly CatalogEntry[] = [
  prop('ev_halloween_kuerbis', 'Kürbis', 0.5, (g) => evPump(g, 0, 0, 1, true)),
  prop('ev_halloween_grabstein', 'Grabstein', 0.6, (g) => {
    oBox(g, 0.8, 1.0, 0.18, EV.stone, 0, 0.5, 0);
    evRot(oCyl(g, 0.4, 0.4, 0.18, EV.stone, 0, 1.0, 0), QUARTER);
    oBox(g, 0.1, 0.4, 0.04, EV.stoneD, 0, 0.7, 0.1);
    oBox(g, 0.3, 0.1, 0.04, EV.stoneD, 0, 0.8, 0.1);
    oBox(g, 1.0, 0.1, 0.5, EV.stoneD, 0, 0.05, 0.1);
  }),
  prop('ev_halloween_kuerbis_big', 'Riesenkürbis', 0.9, (g) => evPump(g, 0, 0, 2.2, true)),
  prop('ev_halloween_kuerbis_3er', 'Kürbisgruppe', 1.1, (g) => {
    evPump(g, 0, 0, 1.2, true);
    evPump(g, 0.75, 0.45, 0.8, false);
    evPump(g, -0.55, 0.6, 0.7, true);
  }),
  prop('ev_halloween_kreuz', 'Grabkreuz', 0.6, (g) => {
    oBox(g, 0.9, 0.15, 0.5, EV.stoneD, 0, 0.075, 0);
    oBox(g, 0.18, 1.3, 0.14, EV.stone, 0, 0.8, 0);
    oBox(g, 0.62, 0.18, 0.14, EV.stone, 0, 1.1, 0);
    oBox(g, 0.2, 0.25, 0.16, EV.moss, 0.06, 0.3, 0);
  }),
  prop('ev_halloween_grabmal', 'Großes Grabmal', 1.0, (g) => {
    oBox(g, 1.6, 0.2, 0.7, EV.stoneD, 0, 0.1, 0);
    oBox(g, 1.4, 1.5, 0.3, EV.stone, 0, 0.95, 0);
    evRot(oCyl(g, 0.7, 0.7, 0.3, EV.stone, 0, 1.7, 0, 10), QUARTER);
    oBox(g, 0.7, 0.08, 0.04, EV.stoneD, 0, 1.3, 0.17);
    oBox(g, 0.5, 0.08, 0.04, EV.stoneD, 0, 1.1, 0.17);
    oIco(g, 0.14, EV.bone, 0, 1.7, 0.17, 1, 1, 0.5);
    oBox(g, 0.3, 0.3, 0.2, EV.moss, -0.5, 0.35, 0.1);
  }),
  prop('ev_halloween_grab', 'Grabhügel', 1.8, (g) => {
    oIco(g, 1, EV.earth, 0, 0.12, 0.2, 0.8, 0.25, 1.7);
    oBox(g, 0.8, 1.0, 0.14, EV.stone, 0, 0.5, -1.55);
    evRot(oCyl(g, 0.4, 0.4, 0.14, EV.stone, 0, 1.0, -1.55), QUARTER);
    oBox(g, 0.4, 0.08, 0.04, EV.stoneD, 0, 0.75, -1.47);
    oIco(g, 0.12, EV.moss, 0.3, 0.3, 0.6, 1.5, 0.4, 1);
  }),
  prop('ev_halloween_sarg', 'Sarg (liegend)', 1.1, (g) => {
    oBox(g, 0.8, 0.45, 1.9, EV.dkwood, 0, 0.225, 0);
    oBox(g, 0.86, 0.08, 1.96, EV.woodL, 0, 0.49, 0);
    oBox(g, 0.08, 0.02, 0.5, EV.gold, 0, 0.54, 0.1);
    oBox(g, 0.3, 0.02, 0.08, EV.gold, 0, 0.54, 0.3);
    corners(g, 0.05, 0.08, 0.2, EV.gold, 0.42, 0.3, 0.5);
  }),
  prop('ev_halloween_sarg_steh', 'Sarg (stehend)', 0.6, (g) => {
    oBox(g, 0.62, 1.2, 0.42, EV.dkwood, 0, 0.6, 0);
    oBox(g, 0.9, 0.9, 0.42, EV.dkwood, 0, 1.55, 0);
    oBox(g, 0.5, 0.4, 0.42, EV.dkwood, 0, 2.2, 0);
    oBox(g, 0.08, 0.5, 0.03, EV.gold, 0, 1.5, 0.22);
    oBox(g, 0.3, 0.08, 0.03, EV.gold, 0, 1.62, 0.22);
    oBox(g, 0.92, 0.04, 0.44, EV.woodL, 0, 1.1, 0);
  }),
  landmark('ev_halloween_gruft', 'Gruft', 3.5, (g) => {
    oBox(g, 5.2, 0.3, 4.8, EV.stoneD, 0, 0.15, 0);
    oBox(g, 4.8, 3.0, 0.4, EV.stone, 0, 1.8, -2.0);
    sides(g, 0.4, 3.0, 4.4, EV.stone, 2.2, 1.8);
    sides(g, 1.8, 3.0, 0.4, EV.stone, 1.5, 1.8, 2.0);
    oBox(g, 1.2, 0.8, 0.4, EV.stone, 0, 2.9, 2.0);
    oBox(g, 5.2, 0.25, 4.8, EV.stoneD, 0, 3.425, 0);
    oCone(g, 3.4, 1.5, EV.stone, 0, 4.3, 0, 4, Math.PI / 4).scale.z = 0.9;
    for (const x of [-1.0, 1.0]) {
      oCyl(g, 0.22, 0.25, 3.0, EV.stone, x, 1.8, 2.4);
      oBox(g, 0.6, 0.15, 0.6, EV.stoneD, x, 3.35, 2.4);
    }
    oBox(g, 1.4, 0.7, 0.7, EV.stoneD, 0, 0.65, -1.2);
    oBox(g, 1.5, 0.1, 0.8, EV.stone, 0, 1.05, -1.2);
    oBox(g, 0.25, 0.25, 0.25, EV.glowG, -1.6, 1.0, -1.6);
    oIco(g, 0.2, EV.bone, 0, 3.0, 2.25, 1, 1, 0.6);
  }),
  prop('ev_halloween_zaun', 'Friedhofszaun 4 m', 2, (g) => {
    for (const y of [0.35, 1.15]) oBox(g, 4, 0.06, 0.06, EV.iron, 0, y, 0);
    for (let i = 0; i <= 16; i++) {
      const x = -2 + 0.25 * i;
      oBox(g, 0.04, 1.3, 0.04, EV.iron, x, 0.65, 0);
      oCone(g, 0.05, 0.14, EV.iron, x, 1.37, 0, 4);
    }
    for (const x of [-2, 2]) {
      oBox(g, 0.14, 1.7, 0.14, EV.stoneD, x, 0.85, 0);
      oIco(g, 0.1, EV.stoneD, x, 1.8, 0);
    }
  }),
  prop('ev_halloween_tor', 'Friedhofstor', 2.4, (g) => {
    for (const x of [-2.05, 2.05]) {
      oBox(g, 0.45, 2.6, 0.45, EV.stoneD, x, 1.3, 0);
      oBox(g, 0.55, 0.15, 0.55, EV.stone, x, 2.65, 0);
      oIco(g, 0.2, EV.bone, x, 2.9, 0);
    }
    for (const y of [0.35, 1.9]) oBox(g, 3.7, 0.06, 0.06, EV.iron, 0, y, 0);
    for (let i = 0; i <= 14; i++) {
      const x = -1.75 + 0.25 * i;
      oBox(g, 0.04, 1.9, 0.04, EV.iron, x, 1.15, 0);
      oCone(g, 0.05, 0.16, EV.iron, x, 2.17, 0, 4);
    }
    oBox(g, 0.9, 0.5, 0.05, EV.iron, 0, 2.25, 0);
    oBox(g, 0.12, 0.12, 0.06, EV.gold, 0, 2.25, 0);
  }),
  landmark('ev_halloween_spukbaum', 'Spukbaum', 2.0, (g) => {
    const wood = EV.dkwood;
    oCyl(g, 0.22, 0.5, 3.6, wood, 0, 1.8, 0, 6);
    const right = evLimb(g, wood, 0.14, 0.07, [0, 2.4, 0], [1.3, 3.6, 0.2]);
    const left = evLimb(g, wood, 0.14, 0.07, [0, 2.9, 0], [-1.2, 4.2, -0.3]);
    const front = evLimb(g, wood, 0.12, 0.06, [0, 3.3, 0], [0.3, 4.6, 1.0]);
    evLimb(g, wood, 0.07, 0.03, right, [2.2, 3.9, 0.4]);
    evLimb(g, wood, 0.07, 0.03, right, [1.8, 4.7, 0]);
    evLimb(g, wood, 0.07, 0.03, left, [-2.1, 4.9, -0.5]);
    evLimb(g, wood, 0.07, 0.03, front, [0.4, 5.5, 1.4]);
    evLimb(g, wood, 0.4, 0.15, [0.3, 0.2, 0.2], [1.1, 0, 0.9]);
    evLimb(g, wood, 0.4, 0.15, [-0.3, 0.2, -0.1], [-1.0, 0, -0.7]);
    oIco(g, 0.12, EV.black, 1.3, 3.72, 0.2, 1, 0.8, 1.5);
    oIco(g, 0.12, EV.black, -1.2, 4.32, -0.3, 1, 0.8, 1.5);
    sides(g, 0.09, 0.06, 0.04, EV.eye, 0.12, 2.0, 0.33);
    oBox(g, 0.26, 0.05, 0.04, EV.eye, 0, 1.75, 0.36);
  }),
  prop('ev_halloween_kessel', 'Hexenkessel', 0.8, (g) => {
    oCyl(g, 0.6, 0.5, 0.75, EV.iron, 0, 0.7, 0);
    oTor(g, 0.6, 0.07, EV.iron, 0, 1.075, 0);
    oDisc(g, 0.55, EV.glowG, 0, 1.09, 0);
    for (let i = 0; i < 3; i++) {
      const a = (2 * Math.PI * i) / 3;
      oCyl(g, 0.06, 0.08, 0.3, EV.iron, 0.4 * Math.cos(a), 0.15, 0.4 * Math.sin(a), 5);
    }
    evRot(oCyl(g, 0.07, 0.07, 0.8, EV.dkwood, 0, 0.08, 0.1, 5), 0, 0, QUARTER);
    evRot(oCyl(g, 0.07, 0.07, 0.8, EV.dkwood, 0, 0.12, -0.1, 5), 0, 0.9, QUARTER);
    oCone(g, 0.18, 0.4, OM.fire, 0.15, 0.25, 0, 5);
    oCone(g, 0.12, 0.3, OM.fire2, -0.12, 0.22, 0.08, 5);
    oIco(g, 0.08, EV.glowG, 0.2, 1.2, 0.1);
    oIco(g, 0.06, EV.glowG, -0.15, 1.18, -0.2);
  }),
  prop('ev_halloween_skelett', 'Skelett', 0.6, (g) => {
    oBox(g, 0.3, 0.12, 0.15, EV.bone, 0, 0.95, 0);
    for (const x of [-0.1, 0.1]) {
      oBox(g, 0.08, 0.9, 0.08, EV.bone, x, 0.45, 0);
      oBox(g, 0.12, 0.06, 0.24, EV.bone, x, 0.03, 0.06);
    }
    oBox(g, 0.06, 0.55, 0.06, EV.bone, 0, 1.3, 0);
    for (let i = 0; i < 3; i++) oBox(g, 0.34 - 0.04 * i, 0.04, 0.2, EV.bone, 0, 1.15 + 0.13 * i, 0);
    oIco(g, 0.14, EV.bone, 0, 1.78, 0);
    oBox(g, 0.12, 0.05, 0.12, EV.bone, 0, 1.64, 0.03);
    sides(g, 0.04, 0.05, 0.02, EV.black, 0.05, 1.8, 0.12);
    for (const s of [-1, 1]) {
      const elbow = evLimb(g, EV.bone, 0.035, 0.03, [0.18 * s, 1.55, 0], [0.3 * s, 1.0, 0.1]);
      evLimb(g, EV.bone, 0.03, 0.03, elbow, [0.28 * s, 0.55, 0.3]);
    }
  }),
  prop('ev_halloween_scheuche', 'Vogelscheuche', 0.8, (g) => {
    oBox(g, 0.1, 2.0, 0.1, EV.dkwood, 0, 1.0, 0);
    oBox(g, 1.4, 0.1, 0.1, EV.dkwood, 0, 1.55, 0);
    oBox(g, 0.5, 0.6, 0.25, EV.cloth, 0, 1.45, 0);
    oIco(g, 0.22, EV.straw, 0, 1.95, 0);
    oCyl(g, 0.35, 0.35, 0.04, EV.black, 0, 2.1, 0);
    oCyl(g, 0.18, 0.22, 0.3, EV.black, 0, 2.27, 0);
    for (const x of [-0.75, 0.75]) oIco(g, 0.1, EV.straw, x, 1.55, 0, 1.4, 0.8, 1);
    oIco(g, 0.12, EV.straw, 0, 1.12, 0, 1.4, 0.8, 1);
    sides(g, 0.05, 0.05, 0.03, EV.black, 0.08, 1.97, 0.2);
  }),
  landmark('ev_halloween_spukhaus', 'Spukhaus', 3.5, (g) => {
    oBox(g, 5, 3, 4, EV.dkwall, 0, 1.5, 0);
    oCone(g, 3.55, 2.4, EV.purple, 0, 4.2, 0, 4, Math.PI / 4).scale.z = 0.82;
    oBox(g, 0.5, 1.6, 0.5, EV.stoneD, 1.5, 4.4, -0.8);
    oBox(g, 1.0, 2.0, 0.06, EV.black, 0, 1.0, 2.03);
    oBox(g, 1.6, 0.2, 0.6, EV.stoneD, 0, 0.1, 2.3);
    for (const x of [-1.6, 1.6]) {
      oBox(g, 0.6, 0.7, 0.06, EV.eye, x, 1.8, 2.03);
      oBox(g, 0.05, 0.75, 0.08, EV.black, x, 1.8, 2.04);
      oBox(g, 0.65, 0.05, 0.08, EV.black, x, 1.8, 2.04);
    }
    for (const s of [-1, 1]) {
      oBox(g, 0.06, 0.7, 0.6, EV.eye, 2.53 * s, 1.8, 0);
      oBox(g, 0.08, 0.05, 0.65, EV.black, 2.54 * s, 1.8, 0);
    }
    oBox(g, 5.2, 0.12, 0.2, EV.stoneD, 0, 3.0, 2.0);
  }),
  prop('ev_halloween_kerzen', 'Kerzen & Totenkopf', 0.6, (g) => {
    oIco(g, 0.15, EV.bone, 0, 0.14, 0, 1, 0.9, 1);
    for (const [x, z, h] of [
      [0.3, 0.1, 0.35],
      [-0.3, 0.15, 0.25],
      [0.15, -0.3, 0.45],
      [-0.15, -0.25, 0.2],
    ]) {
      oCyl(g, 0.05, 0.05, h, EV.candle, x, h / 2, z, 6);
      oCone(g, 0.03, 0.09, EV.flame, x, h + 0.045, z, 4);
    }
  }),
  landmark('ev_halloween_suessstand', 'Süßigkeiten-Stand', 1.8, (g) => {
    oBox(g, 2.6, 0.9, 0.8, EV.dkwood, 0, 0.45, 0.5);
    oBox(g, 2.8, 0.08, 0.95, EV.woodL, 0, 0.94, 0.5);
    oBox(g, 2.6, 2.0, 0.06, EV.dkwood, 0, 1.0, -0.4);
    sides(g, 0.1, 2.4, 0.1, EV.dkwood, 1.3, 1.2, -0.4);
    for (let i = 0; i < 6; i++) {
      evRot(oBox(g, 0.46, 0.06, 1.9, i % 2 ? EV.black : EV.pumpkin, -1.15 + 0.46 * i, 2.5, 0.3), 0.2);
    }
    sides(g, 0.07, 0.3, 0.14, EV.dkwood, 1.3, 2.5, -0.4);
    for (const x of [-1.25, 1.25]) oCyl(g, 0.03, 0.03, 1.4, EV.dkwood, x, 1.67, 0.9, 6);
    evPump(g, -0.9, 0.5, 0.4, true, 0.98);
    evPump(g, 0.95, 0.55, 0.35, false, 0.98);
    oCyl(g, 0.12, 0.12, 0.25, EV.purple, -0.2, 1.08, 0.45);
    oCyl(g, 0.12, 0.12, 0.25, EV.glowG, 0.15, 1.08, 0.5);
    oCyl(g, 0.12, 0.12, 0.25, EV.pumpkin, 0.5, 1.08, 0.45);
  }),
  prop('ev_halloween_spinne', 'Riesenspinne', 2.4, (g) => {
    oIco(g, 0.6, EV.black, 0, 1.0, -0.2, 0.85, 0.85, 1.3);
    oIco(g, 0.35, EV.black, 0, 1.05, 0.65);
    for (const x of [-0.12, 0.12]) {
      oBox(g, 0.09, 0.09, 0.04, EV.glowR, x, 1.15, 0.97);
      oBox(g, 0.07, 0.07, 0.04, EV.glowR, 1.8 * x, 1.05, 0.93);
    }
    for (const x of [-0.1, 0.1]) oCone(g, 0.04, 0.16, EV.bone, x, 0.8, 0.95, 4);
    for (const s of [-1, 1]) {
      for (let i = 0; i < 4; i++) {
        const z0 = -0.3 + 0.3 * i;
        const knee: Point = [1.3 * s, 1.9, 2 * z0];
        evLimb(g, EV.black, 0.05, 0.04, [0.4 * s, 1.0, 0.8 * z0 + 0.1], knee);
        evLimb(g, EV.black, 0.04, 0.025, knee, [2.0 * s, 0, 2.6 * z0]);
      }
    }
  }),
  prop('ev_halloween_fackel', 'Fackel', 0.4, (g) => {
    oCyl(g, 0.05, 0.07, 2.2, EV.dkwood, 0, 1.1, 0, 5);
    oCyl(g, 0.16, 0.09, 0.2, EV.iron, 0, 2.3, 0, 6);
    oCone(g, 0.12, 0.4, OM.fire, 0, 2.6, 0, 5);
    oCone(g, 0.07, 0.3, OM.fire2, 0, 2.6, 0, 5);
  }),
  prop('ev_halloween_geist', 'Geist', 0.6, (g) => {
    oCone(g, 0.5, 1.6, EV.phantom, 0, 1.1, 0);
    oIco(g, 0.3, EV.phantom, 0, 2.05, 0);
    sides(g, 0.08, 0.14, 0.04, EV.black, 0.1, 2.08, 0.27);
    oBox(g, 0.1, 0.12, 0.04, EV.black, 0, 1.88, 0.28);
    for (const s of [-1, 1]) evLimb(g, EV.phantom, 0.08, 0.05, [0.3 * s, 1.5, 0], [0.7 * s, 1.7, 0.3]);
  }),
  prop('ev_halloween_wagen', 'Kürbiswagen', 2.2, (g) => {
    oBox(g, 1.4, 0.1, 2.2, OM.wood, 0, 0.55, 0);
    sides(g, 0.08, 0.5, 2.2, OM.plank, 0.7, 0.85);
    for (const z of [-1.1, 1.1]) oBox(g, 1.4, 0.5, 0.08, OM.plank, 0, 0.85, z);
    for (const x of [-0.78, 0.78]) {
      evRot(oCyl(g, 0.45, 0.45, 0.1, EV.dkwood, x, 0.45, 0.3, 10), 0, 0, QUARTER);
    }
    oBox(g, 0.1, 0.1, 1.6, OM.wood, 0, 0.4, 2.0);
    oBox(g, 0.07, 0.07, 0.5, OM.wood, 0, 0.47, 1.1);
    evPump(g, -0.25, -0.3, 0.9, false, 0.6);
    evPump(g, 0.3, 0.2, 0.8, true, 0.6);
    evPump(g, -0.2, 0.6, 0.7, false, 0.6);
    evPump(g, 0.25, -0.65, 0.65, true, 0.6);
  }),
];
