import { sides } from './boxSets';
import { EV, evCane, evLimb, evRot, type Point, QUARTER } from './eventFrame';
import { evCat } from './events';
import { entriesOf } from './kitFrame';
import { OM, oBox, oCone, oCyl, oDisc, oIco } from './primitives';
import type { CatalogEntry } from './types';

const { cos, PI, sin } = Math;

const CAT = evCat('weihnachten');

/** Colours of light chains, in turn; the stall and the arch have them in another order. */
const LIGHTS = [EV.lR, EV.lB, EV.lY, EV.lG];
const LIGHTS_WARM = [EV.lR, EV.lY, EV.lG, EV.lB];

/** A small piece, left out of the map. */
const prop = entriesOf(CAT, { nomap: true });

const landmark = entriesOf(CAT);

/** Trees, presents and snow; shown and solid only while the Christmas event runs. */
export const CATALOG_CHRISTMAS: readonly CatalogEntry[] = [
  landmark('ev_weihnachten_baum', 'Weihnachtsbaum', 1.0, (g) => {
    oCyl(g, 0.15, 0.2, 0.5, OM.trunk, 0, 0.25, 0, 6);
    oCone(g, 1.3, 1.8, EV.tree, 0, 1.4, 0);
    oCone(g, 1.0, 1.5, EV.tree, 0, 2.4, 0);
    oCone(g, 0.65, 1.3, EV.tree, 0, 3.3, 0);
    oCone(g, 0.18, 0.4, EV.star, 0, 4.1, 0, 5);
  }),
  prop('ev_weihnachten_geschenk', 'Geschenk', 0.4, (g) => {
    oBox(g, 0.5, 0.4, 0.5, EV.gift, 0, 0.2, 0);
    oBox(g, 0.08, 0.41, 0.52, EV.snow, 0, 0.2, 0);
    oBox(g, 0.52, 0.41, 0.08, EV.snow, 0, 0.2, 0);
    oBox(g, 0.3, 0.3, 0.3, EV.giftB, 0.45, 0.15, 0.1);
    oBox(g, 0.06, 0.31, 0.32, EV.snow, 0.45, 0.15, 0.1);
  }),
  prop('ev_weihnachten_baum_s', 'Kleiner Tannenbaum', 0.8, (g) => {
    oCyl(g, 0.1, 0.14, 0.3, OM.trunk, 0, 0.15, 0, 6);
    oCone(g, 0.8, 1.2, EV.tree, 0, 1.0, 0);
    oCone(g, 0.6, 1.0, EV.tree, 0, 1.7, 0);
    oCone(g, 0.38, 0.8, EV.tree, 0, 2.3, 0);
    oCone(g, 0.1, 0.25, EV.star, 0, 2.85, 0, 5);
    oIco(g, 0.07, EV.lR, 0.4, 0.9, 0.5);
    oIco(g, 0.07, EV.lB, -0.35, 1.5, 0.3);
    oIco(g, 0.06, EV.lY, 0.2, 2.1, 0.3);
  }),
  landmark('ev_weihnachten_baum_xl', 'Riesen-Weihnachtsbaum', 2.4, (g) => {
    oCyl(g, 0.25, 0.35, 0.9, OM.trunk, 0, 0.45, 0);
    for (let i = 0; i < 5; i++) {
      const rad = 2.2 - 0.4 * i;
      const y = 1.5 + 1.15 * i;
      oCone(g, rad, 1.7, EV.tree, 0, y, 0, 10);
      oCone(g, 0.45 * rad, 0.45, EV.snow, 0, y + 0.55, 0, 10);
      for (let j = 0; j < 6; j++) {
        const a = (j * PI) / 3 + 0.5 * i;
        const rr = 0.55 * rad;
        oIco(g, 0.09, LIGHTS[(i + j) % 4], rr * cos(a), y - 0.2, rr * sin(a));
      }
    }
    oCone(g, 0.28, 0.7, EV.star, 0, 7.2, 0, 5);
  }),
  landmark('ev_weihnachten_tanne', 'Verschneite Tanne', 1.4, (g) => {
    oCyl(g, 0.12, 0.17, 0.6, OM.trunk, 0, 0.3, 0, 6);
    const h = 1.5;
    for (let i = 0; i < 4; i++) {
      const rad = 1.4 - 0.28 * i;
      const y = 1.0 + i;
      oCone(g, rad, h, EV.tree, 0, y, 0);
      oCone(g, 0.72 * rad, 0.55 * h, EV.snow, 0, y + 0.22 * h, 0);
    }
  }),
  prop('ev_weihnachten_geschenke', 'Geschenkestapel', 1.2, (g) => {
    oBox(g, 0.9, 0.7, 0.9, EV.gift, 0, 0.35, 0);
    oBox(g, 0.1, 0.71, 0.92, EV.icing, 0, 0.35, 0);
    oBox(g, 0.92, 0.71, 0.1, EV.icing, 0, 0.35, 0);
    evRot(oBox(g, 0.7, 0.55, 0.7, EV.giftB, 0.1, 0.975, 0.05), 0, 0.5);
    evRot(oBox(g, 0.1, 0.56, 0.72, EV.gold, 0.1, 0.975, 0.05), 0, 0.5);
    oBox(g, 0.6, 0.6, 0.6, EV.giftG, -0.8, 0.3, 0.5);
    oBox(g, 0.08, 0.61, 0.62, EV.gold, -0.8, 0.3, 0.5);
    oBox(g, 0.5, 0.45, 0.5, EV.gold, 0.8, 0.225, 0.6);
    oBox(g, 0.52, 0.08, 0.08, EV.red, 0.8, 0.3, 0.6);
  }),
  prop('ev_weihnachten_snowman', 'Schneemann', 0.7, (g) => {
    oIco(g, 0.62, EV.snow, 0, 0.55, 0, 1, 0.9, 1);
    oIco(g, 0.46, EV.snow, 0, 1.3, 0);
    oIco(g, 0.32, EV.snow, 0, 1.85, 0);
    sides(g, 0.06, 0.06, 0.04, EV.black, 0.12, 1.92, 0.28);
    evRot(oCone(g, 0.05, 0.3, EV.carrot, 0, 1.85, 0.4, 5), QUARTER);
    oIco(g, 0.05, EV.black, 0, 1.15, 0.44);
    oIco(g, 0.05, EV.black, 0, 1.35, 0.44);
    oIco(g, 0.05, EV.black, 0, 0.9, 0.58);
    evLimb(g, EV.dkwood, 0.03, 0.015, [0.35, 1.35, 0], [0.95, 1.75, 0]);
    evLimb(g, EV.dkwood, 0.03, 0.015, [-0.35, 1.35, 0], [-0.95, 1.7, 0]);
    oCyl(g, 0.34, 0.34, 0.1, EV.red, 0, 1.58, 0);
    oBox(g, 0.12, 0.35, 0.05, EV.red, 0.2, 1.4, 0.3);
    oCyl(g, 0.34, 0.34, 0.04, EV.black, 0, 2.12, 0);
    oCyl(g, 0.2, 0.2, 0.3, EV.black, 0, 2.3, 0);
  }),
  prop('ev_weihnachten_snowwall', 'Schneewall 3,6 m', 1.9, (g) => {
    oBox(g, 3.6, 1.0, 0.7, EV.snow, 0, 0.5, 0);
    for (let i = 0; i < 6; i++) {
      const x = -1.5 + 0.6 * i;
      oIco(g, 0.45, EV.snow, x, 1.05, 0, 1.2, 0.6, 1);
      oIco(g, 0.4, EV.snow, x + 0.2, 0.3, 0.38, 1.2, 0.8, 0.8);
      oIco(g, 0.4, EV.snow, x - 0.1, 0.3, -0.38, 1.2, 0.8, 0.8);
    }
  }),
  prop('ev_weihnachten_snowhill', 'Schneehaufen', 1.4, (g) => {
    oIco(g, 1.2, EV.snow, 0, 0.4, 0, 1, 0.8, 1);
    oIco(g, 0.8, EV.snow, 0.9, 0.25, 0.5, 1, 0.7, 1);
    oIco(g, 0.7, EV.snow, -0.8, 0.2, 0.4, 1, 0.7, 1);
  }),
  landmark('ev_weihnachten_iglu', 'Iglu', 3.0, (g) => {
    oDisc(g, 2.0, EV.floorI, 0, 0.03, 0);
    for (let l = 0; l < 5; l++) {
      const y = 0.2 + 0.4 * l;
      const r = Math.sqrt(2.2 ** 2 - y ** 2);
      for (let j = 0; j < 12; j++) {
        // The entrance.
        if (j === 3 && l < 3) continue;
        const a = (j * PI) / 6;
        const w = (1.05 * 2 * PI * r) / 12;
        const block = (j + l) % 2 ? EV.snow : EV.floorI;
        evRot(oBox(g, w, 0.4, 0.45, block, r * cos(a), y, r * sin(a)), 0, -a - QUARTER);
      }
    }
    oCyl(g, 0.7, 0.7, 0.4, EV.snow, 0, 2.1, 0);
    sides(g, 0.35, 1.0, 1.4, EV.snow, 0.85, 0.5, 2.9);
    oBox(g, 2.0, 0.3, 1.4, EV.snow, 0, 1.15, 2.9);
  }),
  landmark('ev_weihnachten_lebkuchen', 'Lebkuchenhaus', 2.6, (g) => {
    oBox(g, 3.2, 1.8, 2.6, EV.ginger, 0, 0.9, 0);
    oBox(g, 2.8, 0.4, 2.4, EV.ginger, 0, 1.95, 0);
    oBox(g, 2.0, 0.4, 2.4, EV.ginger, 0, 2.35, 0);
    oBox(g, 1.2, 0.4, 2.4, EV.ginger, 0, 2.75, 0);
    // High enough for the steps of the gables.
    evRot(oBox(g, 2.1, 0.2, 2.9, EV.icing, -0.8, 2.68, 0), 0, 0, 0.7);
    evRot(oBox(g, 2.1, 0.2, 2.9, EV.icing, 0.8, 2.68, 0), 0, 0, -0.7);
    oBox(g, 0.7, 1.2, 0.06, EV.choc, 0, 0.6, 1.33);
    oBox(g, 0.8, 0.1, 0.08, EV.icing, 0, 1.25, 1.33);
    for (const x of [-1.0, 1.0]) {
      oBox(g, 0.5, 0.5, 0.06, EV.warm, x, 1.0, 1.31);
      oBox(g, 0.6, 0.06, 0.08, EV.icing, x, 1.28, 1.31);
      oBox(g, 0.06, 0.6, 0.08, EV.icing, x, 1.0, 1.31);
    }
    oBox(g, 0.5, 0.9, 0.5, EV.brick, 0.9, 3.0, -0.6);
    oBox(g, 0.56, 0.1, 0.56, EV.icing, 0.9, 3.5, -0.6);
    evCane(g, -1.6, 1.3);
    evCane(g, 1.6, 1.3);
    for (let i = 0; i < 8; i++) {
      const x = -1.4 + 0.4 * i;
      oIco(g, 0.1, LIGHTS[i % 4], x, 3.35 - 0.84 * Math.abs(x), 1.48);
    }
    oBox(g, 3.3, 0.12, 0.12, EV.icing, 0, 1.78, 1.32);
  }),
  landmark('ev_weihnachten_markt', 'Weihnachtsmarkt-Stand', 1.8, (g) => {
    oBox(g, 2.8, 0.9, 0.8, EV.dkwood, 0, 0.45, 0.5);
    oBox(g, 3.0, 0.08, 0.95, EV.woodL, 0, 0.94, 0.5);
    oBox(g, 2.8, 2.0, 0.06, EV.dkwood, 0, 1.0, -0.4);
    for (const x of [-1.4, 1.4]) for (const z of [-0.4, 0.95]) oBox(g, 0.1, 2.4, 0.1, EV.dkwood, x, 1.2, z);
    for (let i = 0; i < 6; i++) {
      evRot(oBox(g, 0.5, 0.06, 2.0, i % 2 ? EV.icing : EV.red, -1.25 + 0.5 * i, 2.5, 0.3), 0.15);
    }
    evRot(oBox(g, 3.1, 0.12, 2.1, EV.snow, 0, 2.62, 0.3), 0.15);
    for (let i = 0; i < 12; i++) oIco(g, 0.05, LIGHTS_WARM[i % 4], -1.4 + 0.255 * i, 2.38, 1.3);
    for (const x of [-0.7, 0]) oCyl(g, 0.22, 0.2, 0.3, EV.iron, x, 1.13, 0.5);
    oBox(g, 0.4, 0.3, 0.4, EV.gift, 0.8, 1.13, 0.5);
    oBox(g, 0.35, 0.25, 0.35, EV.giftG, 1.15, 1.1, 0.6);
    oCone(g, 0.2, 0.5, EV.tree, 1.1, 1.3, -0.1, 6);
  }),
  prop('ev_weihnachten_stange', 'Zuckerstange', 0.5, (g) => evCane(g, 0, 0)),
  prop('ev_weihnachten_zaun', 'Zuckerstangen-Zaun 4 m', 2, (g) => {
    for (let i = 0; i < 5; i++) {
      const x = -2 + i;
      for (let k = 0; k < 4; k++) {
        oCyl(g, 0.06, 0.06, 0.28, k % 2 ? EV.red : EV.icing, x, 0.14 + 0.28 * k, 0, 6);
      }
      oIco(g, 0.08, EV.gold, x, 1.2, 0);
    }
    for (const y of [0.35, 0.85]) oBox(g, 4, 0.1, 0.08, EV.icing, 0, y, 0);
    oBox(g, 4, 0.14, 0.2, EV.tree, 0, 1.0, 0);
    for (const x of [-1.5, -0.5, 0.5, 1.5]) oBox(g, 0.16, 0.16, 0.06, EV.red, x, 1.02, 0.12);
  }),
  prop('ev_weihnachten_laterne', 'Weihnachtslaterne', 0.5, (g) => {
    oCyl(g, 0.06, 0.09, 3.2, EV.iron, 0, 1.6, 0, 6);
    oBox(g, 0.3, 0.4, 0.3, EV.warm, 0, 3.4, 0);
    oCone(g, 0.28, 0.25, EV.iron, 0, 3.72, 0, 4, PI / 4);
    oCone(g, 0.2, 0.15, EV.snow, 0, 3.78, 0, 4, PI / 4);
    oBox(g, 0.4, 0.05, 0.4, EV.iron, 0, 3.17, 0);
    oBox(g, 0.14, 0.14, 0.05, EV.red, 0, 2.8, 0.1);
    oBox(g, 0.5, 0.1, 0.5, EV.snow, 0, 0.05, 0);
  }),
  prop('ev_weihnachten_bogen', 'Lichterbogen', 2.2, (g) => {
    for (const x of [-1.7, 1.7]) {
      for (let k = 0; k < 10; k++) {
        oCyl(g, 0.1, 0.1, 0.3, k % 2 ? EV.red : EV.icing, x, 0.15 + 0.3 * k, 0, 6);
      }
    }
    let p: Point = [-1.7, 3.0, 0];
    for (let i = 1; i <= 10; i++) {
      const t = PI - (i * PI) / 10;
      const q: Point = [1.7 * cos(t), 3.0 + 1.7 * sin(t), 0];
      p = evLimb(g, EV.tree, 0.07, 0.07, p, q);
      oIco(g, 0.08, LIGHTS_WARM[i % 4], q[0], q[1], 0.08);
    }
    oIco(g, 0.1, EV.star, 0, 4.8, 0);
  }),
  prop('ev_weihnachten_rentier', 'Rentier', 1.2, (g) => {
    oBox(g, 0.5, 0.55, 1.1, EV.fur, 0, 1.1, 0);
    oBox(g, 0.22, 0.6, 0.22, EV.fur, 0, 1.55, 0.6);
    oBox(g, 0.26, 0.3, 0.4, EV.fur, 0, 1.95, 0.8);
    oIco(g, 0.07, EV.nose, 0, 1.92, 1.02);
    sides(g, 0.05, 0.05, 0.03, EV.black, 0.1, 2.02, 1.0);
    oBox(g, 0.12, 0.12, 0.08, EV.icing, 0, 1.1, -0.58);
    for (const x of [-0.17, 0.17]) {
      for (const z of [-0.4, 0.4]) {
        oBox(g, 0.12, 0.7, 0.12, EV.fur, x, 0.45, z);
        oBox(g, 0.13, 0.1, 0.13, EV.black, x, 0.05, z);
      }
    }
    for (const s of [-1, 1]) {
      const beam = evLimb(g, EV.furD, 0.03, 0.02, [0.1 * s, 2.1, 0.75], [0.3 * s, 2.6, 0.7]);
      evLimb(g, EV.furD, 0.02, 0.012, beam, [0.5 * s, 2.9, 0.6]);
      evLimb(g, EV.furD, 0.02, 0.012, [0.2 * s, 2.35, 0.72], [0.1 * s, 2.8, 0.9]);
    }
    oBox(g, 0.54, 0.58, 0.1, EV.red, 0, 1.1, 0.2);
    oIco(g, 0.06, EV.gold, 0, 1.45, 0.65);
  }),
  prop('ev_weihnachten_schlitten', 'Schlitten mit Geschenken', 1.5, (g) => {
    for (const x of [-0.5, 0.5]) {
      oBox(g, 0.08, 0.1, 2.0, EV.gold, x, 0.1, 0);
      evRot(oBox(g, 0.08, 0.1, 0.5, EV.gold, x, 0.25, 1.15), -0.6);
      // Narrower than the runner: flush, the two would flicker.
      for (const z of [0.5, -0.6]) oBox(g, 0.07, 0.3, 0.08, EV.dkwood, x, 0.25, z);
    }
    oBox(g, 1.1, 0.35, 1.6, EV.red, 0, 0.45, -0.1);
    oBox(g, 1.1, 0.6, 0.15, EV.red, 0, 0.85, -0.85);
    evRot(oBox(g, 1.1, 0.3, 0.1, EV.red, 0, 0.6, 0.78), -0.4);
    oIco(g, 0.55, EV.sack, 0, 0.95, 0, 1, 1.1, 1);
    oBox(g, 0.35, 0.3, 0.35, EV.gift, 0.3, 1.5, 0.2);
    oBox(g, 0.3, 0.3, 0.3, EV.giftB, -0.3, 1.45, -0.1);
    oBox(g, 0.4, 0.25, 0.4, EV.giftG, 0.1, 0.75, 0.6);
  }),
  prop('ev_weihnachten_nussknack', 'Nussknacker', 0.8, (g) => {
    oBox(g, 1.0, 0.1, 0.8, OM.wood, 0, 0.05, 0);
    sides(g, 0.28, 1.0, 0.3, EV.lB, 0.16, 0.6);
    oBox(g, 0.7, 1.2, 0.5, EV.red, 0, 1.7, 0);
    oBox(g, 0.74, 0.12, 0.54, EV.gold, 0, 1.2, 0);
    for (const y of [1.5, 1.8, 2.1]) oIco(g, 0.05, EV.gold, 0, y, 0.26);
    for (const s of [-1, 1]) {
      oBox(g, 0.16, 0.9, 0.16, EV.red, 0.45 * s, 1.65, 0);
      oBox(g, 0.2, 0.08, 0.2, EV.gold, 0.45 * s, 2.15, 0);
      oBox(g, 0.18, 0.18, 0.18, EV.icing, 0.45 * s, 1.15, 0);
    }
    oBox(g, 0.5, 0.5, 0.45, EV.fur, 0, 2.55, 0);
    oBox(g, 0.4, 0.14, 0.1, EV.dkwood, 0, 2.38, 0.24);
    for (const x of [-0.12, -0.04, 0.04, 0.12]) oBox(g, 0.06, 0.06, 0.04, EV.icing, x, 2.4, 0.29);
    oBox(g, 0.5, 0.1, 0.1, EV.icing, 0, 2.5, 0.26);
    sides(g, 0.06, 0.06, 0.04, EV.black, 0.12, 2.68, 0.23);
    oCyl(g, 0.28, 0.28, 0.7, EV.black, 0, 3.1, 0);
    oCyl(g, 0.29, 0.29, 0.1, EV.gold, 0, 2.9, 0);
    oIco(g, 0.08, EV.gold, 0, 3.5, 0);
  }),
  landmark('ev_weihnachten_kamin', 'Kamin', 1.6, (g) => {
    oBox(g, 2.0, 1.5, 0.5, EV.brick, 0, 0.75, 0);
    oBox(g, 2.3, 0.15, 0.7, OM.wood, 0, 1.58, 0.05);
    oBox(g, 1.0, 1.4, 0.5, EV.brick, 0, 2.35, 0);
    oBox(g, 1.1, 0.1, 0.6, EV.stoneD, 0, 3.1, 0);
    oBox(g, 0.9, 0.8, 0.06, EV.black, 0, 0.55, 0.26);
    oCone(g, 0.2, 0.4, OM.fire, 0.1, 0.4, 0.22, 5);
    oCone(g, 0.12, 0.3, OM.fire2, -0.12, 0.35, 0.24, 5);
    oBox(g, 2.0, 0.1, 0.2, EV.tree, 0, 1.72, 0.3);
    for (const x of [-0.7, 0, 0.7]) {
      oBox(g, 0.16, 0.4, 0.08, EV.red, x, 1.35, 0.36);
      oBox(g, 0.18, 0.08, 0.09, EV.icing, x, 1.52, 0.36);
    }
    oBox(g, 0.3, 0.3, 0.3, EV.gift, -0.9, 1.82, 0.1);
    oBox(g, 0.25, 0.25, 0.25, EV.giftB, 0.85, 1.8, 0.1);
    oBox(g, 0.1, 0.1, 0.06, EV.lG, 0, 1.78, 0.4);
    oIco(g, 0.05, EV.lY, 0.5, 1.78, 0.42);
  }),
  prop('ev_weihnachten_eisblock', 'Eiskristalle', 1.2, (g) => {
    oIco(g, 0.9, EV.snow, 0, 0.1, 0, 1, 0.3, 1);
    oCone(g, 0.45, 1.6, EV.ice, 0, 0.8, 0, 5);
    evRot(oCone(g, 0.35, 1.2, EV.ice, 0.6, 0.5, 0.2, 5), 0, 0, -0.3);
    evRot(oCone(g, 0.3, 1.0, EV.ice, -0.5, 0.4, 0.3, 5), 0.2, 0, 0.3);
  }),
  prop('ev_weihnachten_santa', 'Weihnachtsmann', 0.9, (g) => {
    for (const x of [-0.14, 0.14]) {
      oBox(g, 0.18, 0.3, 0.28, EV.black, x, 0.15, 0.03);
      oBox(g, 0.18, 0.5, 0.2, EV.red, x, 0.55, 0);
    }
    oBox(g, 0.55, 0.65, 0.38, EV.red, 0, 1.1, 0);
    oIco(g, 0.36, EV.red, 0, 1.0, 0.08);
    // 1 cm behind the coat: flush, the two would flicker.
    oBox(g, 0.62, 0.1, 0.45, EV.black, 0, 0.93, 0.025);
    oBox(g, 0.14, 0.12, 0.04, EV.gold, 0, 0.93, 0.25);
    oBox(g, 0.6, 0.08, 0.42, EV.icing, 0, 0.62, 0);
    oIco(g, 0.2, EV.fur, 0, 1.75, 0);
    oIco(g, 0.2, EV.icing, 0, 1.58, 0.1, 1, 1.1, 0.8);
    oCone(g, 0.22, 0.45, EV.red, 0, 2.1, 0, 6);
    oCyl(g, 0.22, 0.22, 0.1, EV.icing, 0, 1.93, 0);
    oIco(g, 0.07, EV.icing, 0.12, 2.3, 0);
    sides(g, 0.05, 0.05, 0.03, EV.black, 0.07, 1.78, 0.19);
    for (const s of [-1, 1]) {
      evLimb(g, EV.red, 0.09, 0.08, [0.3 * s, 1.35, 0], [0.45 * s, 1.0, 0.2]);
      oIco(g, 0.07, EV.black, 0.46 * s, 0.95, 0.22);
    }
    oIco(g, 0.35, EV.sack, -0.6, 0.4, -0.1, 1, 1.1, 1);
    oBox(g, 0.16, 0.16, 0.16, EV.gift, -0.6, 0.9, -0.1);
  }),
  prop('ev_weihnachten_tonne', 'Feuertonne', 0.6, (g) => {
    oCyl(g, 0.35, 0.3, 0.9, OM.barrel, 0, 0.45, 0);
    for (const y of [0.7, 0.15]) oCyl(g, 0.36, 0.36, 0.06, EV.iron, 0, y, 0);
    oCone(g, 0.22, 0.5, OM.fire, 0, 1.15, 0, 5);
    oCone(g, 0.12, 0.4, OM.fire2, 0.05, 1.12, 0, 5);
    oCyl(g, 0.38, 0.38, 0.06, EV.snow, 0, 0.93, 0);
  }),
  prop('ev_weihnachten_bank', 'Parkbank', 1.1, (g) => {
    oBox(g, 1.8, 0.06, 0.45, OM.wood, 0, 0.45, 0);
    oBox(g, 1.8, 0.4, 0.05, OM.wood, 0, 0.75, -0.22);
    sides(g, 0.08, 0.45, 0.4, EV.iron, 0.8, 0.22);
    oBox(g, 1.7, 0.08, 0.4, EV.snow, 0, 0.52, 0.02);
    oBox(g, 1.7, 0.06, 0.06, EV.snow, 0, 0.97, -0.22);
  }),
];
