import { sides } from './boxSets';
import { entriesOf, palette, QUARTER, rot } from './kitFrame';
import { OM, OX, oBox, oCyl, oIco, om } from './primitives';
import type { CatalogEntry } from './types';

/** Materials of the containers. `vend` and `cooler` look alike but stay two: merged meshes number the faces. */
const OL = palette(om, {
  gold: 0xd9b83a,
  olive: 0x4b5a36,
  oliveD: 0x39452a,
  cream: 0xdedfd6,
  crossR: 0xc23b32,
  safe: 0x3a3f4b,
  safeD: 0x2a2e38,
  bag: 0x5a6340,
  bagD: 0x434b30,
  cas: 0x2b2f38,
  locker: 0x6a7283,
  toolR: 0xb3322a,
  cab: 0xd7d9d2,
  leather: 0x7a4a3a,
  duffel: 0x3a4a6a,
  vend: 0x2f6fb5,
  cooler: 0x2f6fb5,
  card: 0xb08a5a,
  card2: 0xa07a4c,
});

const container = entriesOf('Loot', { nomap: true });

/**
 * Everything players can search; doors, locks and drawers face +z. The labels are the titles of the
 * loot window, and a dropped bag looks like `loot_bag`.
 */
export const CATALOG_LOOT: readonly CatalogEntry[] = [
  container('loot_crate', 'Loot Crate', 0.8, (g) => {
    oBox(g, 1.1, 0.8, 0.75, OM.wood, 0, 0.4, 0);
    for (const y of [0.15, 0.65]) oBox(g, 1.14, 0.1, 0.79, OM.plank, 0, y, 0);
    oBox(g, 0.16, 0.14, 0.04, OL.gold, 0, 0.6, 0.39);
  }),
  container('loot_mil', 'Military Crate', 0.8, (g) => {
    oBox(g, 1.2, 0.5, 0.6, OL.olive, 0, 0.25, 0);
    oBox(g, 1.24, 0.1, 0.64, OL.oliveD, 0, 0.55, 0);
    sides(g, 0.12, 0.05, 0.04, OM.metal, 0.35, 0.4, 0.31);
  }),
  container('loot_ammo', 'Ammo Crate', 0.6, (g) => {
    oBox(g, 0.8, 0.44, 0.5, OL.olive, 0, 0.22, 0);
    oBox(g, 0.84, 0.06, 0.54, OL.oliveD, 0, 0.47, 0);
    oBox(g, 0.82, 0.08, 0.52, OX.yellow, 0, 0.28, 0);
  }),
  container('loot_weapon', 'Weapon Case', 1.0, (g) => {
    oBox(g, 1.7, 0.5, 0.55, OL.cas, 0, 0.25, 0);
    oBox(g, 1.74, 0.06, 0.59, OM.metal, 0, 0.52, 0);
    sides(g, 0.14, 0.12, 0.04, OL.gold, 0.5, 0.4, 0.29);
    oBox(g, 0.4, 0.05, 0.08, OM.metal, 0, 0.58, 0);
  }),
  container('loot_medic', 'Medical Crate', 0.7, (g) => {
    oBox(g, 0.9, 0.5, 0.6, OL.cream, 0, 0.25, 0);
    oBox(g, 0.34, 0.04, 0.1, OL.crossR, 0, 0.52, 0);
    oBox(g, 0.1, 0.04, 0.34, OL.crossR, 0, 0.52, 0);
  }),
  container('loot_chest', 'Chest', 0.8, (g) => {
    oBox(g, 1.0, 0.45, 0.6, OX.woodD, 0, 0.225, 0);
    rot(oCyl(g, 0.3, 0.3, 1.0, OM.wood, 0, 0.45, 0, 10), 0, 0, QUARTER);
    sides(g, 0.08, 0.5, 0.64, OM.metal, 0.35, 0.4);
    oBox(g, 0.12, 0.16, 0.04, OL.gold, 0, 0.5, 0.31);
  }),
  container('loot_locker', 'Locker', 0.6, (g) => {
    oBox(g, 0.6, 1.9, 0.6, OL.locker, 0, 0.95, 0);
    oBox(g, 0.03, 1.7, 0.03, OM.dark, 0, 0.95, 0.31);
    for (const y of [1.55, 1.65, 1.75]) oBox(g, 0.3, 0.04, 0.02, OM.dark, 0, y, 0.31);
    oBox(g, 0.04, 0.2, 0.04, OL.gold, 0.15, 1.0, 0.32);
  }),
  container('loot_safe', 'Safe', 0.8, (g) => {
    oBox(g, 0.9, 1.1, 0.8, OL.safe, 0, 0.55, 0);
    oBox(g, 0.7, 0.9, 0.04, OL.safeD, 0, 0.55, 0.41);
    rot(oCyl(g, 0.12, 0.12, 0.05, OL.gold, 0, 0.65, 0.45, 12), QUARTER);
    oBox(g, 0.18, 0.04, 0.04, OL.gold, 0.2, 0.4, 0.45);
  }),
  container('loot_bag', 'Bag (on ground)', 0.7, (g) => {
    oIco(g, 0.45, OL.bag, 0, 0.25, 0, 1.2, 0.6, 0.9);
    oIco(g, 0.25, OL.bagD, 0.4, 0.18, 0.25, 1, 0.7, 1);
    oBox(g, 0.5, 0.04, 0.06, OM.dark, -0.1, 0.5, 0.05);
  }),
  container('loot_crate_small', 'Small Crate', 0.6, (g) => {
    oBox(g, 0.6, 0.5, 0.45, OM.wood, 0, 0.25, 0);
    for (const y of [0.07, 0.43]) oBox(g, 0.64, 0.07, 0.49, OM.plank, 0, y, 0);
    oBox(g, 0.1, 0.1, 0.04, OL.gold, 0, 0.4, 0.24);
  }),
  container('loot_crate_big', 'Large Crate', 1.0, (g) => {
    oBox(g, 1.4, 1.1, 1.0, OM.wood, 0, 0.55, 0);
    for (const y of [0.12, 0.98]) oBox(g, 1.44, 0.12, 1.04, OM.plank, 0, y, 0);
    // Taller than the crate by 1 cm: flush, the two would flicker.
    sides(g, 0.14, 1.11, 1.04, OM.plank, 0.62, 0.555);
    oBox(g, 0.18, 0.16, 0.04, OL.gold, 0, 0.85, 0.51);
  }),
  container('loot_barrel', 'Barrel', 0.7, (g) => {
    oCyl(g, 0.4, 0.4, 1.0, OM.barrel, 0, 0.5, 0, 10);
    for (const y of [0.25, 0.75]) oCyl(g, 0.42, 0.42, 0.06, OM.band, 0, y, 0, 10);
    oCyl(g, 0.36, 0.36, 0.04, OM.metal, 0, 1.01, 0, 10);
  }),
  container('loot_barrel_blue', 'Chemical Barrel', 0.7, (g) => {
    oCyl(g, 0.4, 0.4, 1.0, OM.blue, 0, 0.5, 0, 10);
    for (const y of [0.2, 0.8]) oCyl(g, 0.42, 0.42, 0.06, OM.blueD, 0, y, 0, 10);
    oCyl(g, 0.41, 0.41, 0.12, OX.yellow, 0, 0.5, 0, 10);
    oCyl(g, 0.36, 0.36, 0.04, OM.blueD, 0, 1.01, 0, 10);
  }),
  container('loot_toolbox', 'Toolbox', 0.6, (g) => {
    oBox(g, 0.7, 0.38, 0.3, OL.toolR, 0, 0.19, 0);
    oBox(g, 0.72, 0.05, 0.32, OM.dark, 0, 0.41, 0);
    oBox(g, 0.3, 0.04, 0.04, OM.metal, 0, 0.47, 0);
  }),
  container('loot_suitcase', 'Suitcase', 0.5, (g) => {
    oBox(g, 0.5, 0.7, 0.26, OL.leather, 0, 0.35, 0);
    for (const y of [0.1, 0.6]) oBox(g, 0.52, 0.05, 0.28, OM.dark, 0, y, 0);
    oBox(g, 0.2, 0.05, 0.04, OM.metal, 0, 0.74, 0);
    sides(g, 0.06, 0.06, 0.03, OL.gold, 0.12, 0.5, 0.14);
  }),
  container('loot_duffel', 'Duffel Bag (on ground)', 0.7, (g) => {
    rot(oCyl(g, 0.22, 0.22, 0.9, OL.duffel, 0, 0.24, 0, 10), 0, 0, QUARTER);
    oBox(g, 0.6, 0.05, 0.08, OM.dark, 0, 0.47, 0);
    sides(g, 0.04, 0.05, 0.3, OM.dark, 0.2, 0.46);
  }),
  container('loot_backpack', 'Backpack (on ground)', 0.6, (g) => {
    oBox(g, 0.5, 0.6, 0.3, OL.bag, 0, 0.3, 0);
    oBox(g, 0.4, 0.3, 0.12, OL.bagD, 0, 0.25, 0.2);
    oBox(g, 0.45, 0.08, 0.28, OL.bagD, 0, 0.62, 0);
    sides(g, 0.06, 0.4, 0.04, OM.dark, 0.15, 0.35, -0.16);
  }),
  container('loot_dumpster', 'Dumpster', 1.3, (g) => {
    oBox(g, 2.0, 1.0, 1.2, OX.green, 0, 0.65, 0);
    oBox(g, 2.08, 0.1, 1.24, OM.dark, 0, 1.2, 0);
    for (const x of [-0.85, 0.85]) {
      for (const z of [-0.5, 0.5]) oBox(g, 0.12, 0.15, 0.12, OM.dark, x, 0.08, z);
    }
  }),
  container('loot_trashbin', 'Trash Bin', 0.5, (g) => {
    oCyl(g, 0.3, 0.25, 0.85, OX.steel, 0, 0.425, 0, 10);
    oCyl(g, 0.32, 0.32, 0.06, OM.dark, 0, 0.88, 0, 10);
  }),
  container('loot_vending', 'Vending Machine', 0.9, (g) => {
    oBox(g, 0.9, 1.8, 0.8, OL.vend, 0, 0.9, 0);
    oBox(g, 0.6, 1.0, 0.04, OX.glass, -0.08, 1.1, 0.41);
    oBox(g, 0.2, 1.0, 0.04, OM.dark, 0.32, 1.1, 0.41);
    oBox(g, 0.5, 0.18, 0.04, OM.dark, -0.08, 0.3, 0.41);
    oBox(g, 0.8, 0.08, 0.04, OM.lamp, 0, 1.72, 0.41);
  }),
  container('loot_fridge', 'Fridge', 0.7, (g) => {
    oBox(g, 0.75, 1.8, 0.7, OX.white, 0, 0.9, 0);
    oBox(g, 0.77, 0.03, 0.04, OM.dark, 0, 1.25, 0.36);
    oBox(g, 0.04, 0.3, 0.04, OX.steel, 0.28, 1.5, 0.37);
    oBox(g, 0.04, 0.5, 0.04, OX.steel, 0.28, 0.95, 0.37);
  }),
  container('loot_wardrobe', 'Wardrobe', 1.0, (g) => {
    oBox(g, 1.2, 2.0, 0.6, OX.woodD, 0, 1.0, 0);
    for (const s of [-1, 1]) {
      oBox(g, 0.56, 1.8, 0.04, OM.wood, 0.29 * s, 1.0, 0.31);
      oBox(g, 0.04, 0.2, 0.04, OL.gold, 0.06 * s, 1.0, 0.34);
    }
  }),
  container('loot_dresser', 'Dresser', 0.8, (g) => {
    oBox(g, 1.0, 0.9, 0.5, OM.wood, 0, 0.45, 0);
    oBox(g, 1.04, 0.05, 0.54, OX.woodD, 0, 0.92, 0);
    for (const y of [0.2, 0.45, 0.7]) {
      oBox(g, 0.9, 0.2, 0.04, OM.plank, 0, y, 0.26);
      oBox(g, 0.1, 0.04, 0.04, OL.gold, 0, y, 0.29);
    }
  }),
  container('loot_nightstand', 'Nightstand', 0.5, (g) => {
    oBox(g, 0.5, 0.5, 0.45, OM.wood, 0, 0.25, 0);
    oBox(g, 0.54, 0.05, 0.49, OM.plank, 0, 0.52, 0);
    oBox(g, 0.4, 0.18, 0.04, OM.plank, 0, 0.35, 0.23);
    oBox(g, 0.08, 0.04, 0.04, OL.gold, 0, 0.35, 0.26);
  }),
  container('loot_medcabinet', 'Medicine Cabinet', 0.7, (g) => {
    oBox(g, 0.8, 1.7, 0.4, OL.cab, 0, 0.85, 0);
    oBox(g, 0.02, 1.6, 0.04, OM.metal, 0, 0.85, 0.21);
    // Thicker than the door gap beneath: flush, the two would flicker.
    oBox(g, 0.3, 0.08, 0.05, OL.crossR, 0, 1.3, 0.21);
    oBox(g, 0.08, 0.3, 0.05, OL.crossR, 0, 1.3, 0.21);
  }),
  container('loot_toolcabinet', 'Werkzeugschrank', 0.8, (g) => {
    oBox(g, 1.0, 1.7, 0.5, OL.toolR, 0, 0.85, 0);
    oBox(g, 1.04, 0.05, 0.54, OM.dark, 0, 1.72, 0);
    for (const y of [0.3, 0.6, 0.9, 1.2]) {
      oBox(g, 0.9, 0.22, 0.04, OM.redD, 0, y, 0.26);
      oBox(g, 0.5, 0.03, 0.04, OX.steel, 0, y + 0.07, 0.29);
    }
  }),
  container('loot_toolcart', 'Werkzeugwagen', 0.8, (g) => {
    oBox(g, 0.9, 0.7, 0.5, OL.toolR, 0, 0.55, 0);
    oBox(g, 0.94, 0.05, 0.54, OM.dark, 0, 0.92, 0);
    for (const y of [0.4, 0.62]) oBox(g, 0.8, 0.18, 0.04, OM.redD, 0, y, 0.26);
    for (const x of [-0.38, 0.38]) {
      for (const z of [-0.2, 0.2]) rot(oCyl(g, 0.1, 0.1, 0.06, OX.tire, x, 0.1, z), 0, 0, QUARTER);
    }
  }),
  container('loot_gunsafe', 'Waffenschrank', 0.8, (g) => {
    oBox(g, 1.0, 1.9, 0.4, OL.safe, 0, 0.95, 0);
    for (const s of [-1, 1]) {
      oBox(g, 0.46, 1.8, 0.04, OL.safeD, 0.25 * s, 0.95, 0.21);
      oBox(g, 0.04, 0.3, 0.04, OL.gold, 0.06 * s, 0.95, 0.24);
    }
  }),
  container('loot_register', 'Kasse', 0.9, (g) => {
    oBox(g, 1.2, 1.0, 0.5, OM.wood, 0, 0.5, 0);
    oBox(g, 1.24, 0.06, 0.54, OM.plank, 0, 1.03, 0);
    oBox(g, 0.4, 0.22, 0.3, OM.dark, 0.2, 1.17, 0);
    oBox(g, 0.3, 0.16, 0.04, OX.glass, 0.2, 1.35, -0.05);
  }),
  container('loot_cooler', 'Kühlbox', 0.7, (g) => {
    oBox(g, 0.8, 0.45, 0.5, OL.cooler, 0, 0.225, 0);
    oBox(g, 0.82, 0.08, 0.52, OX.white, 0, 0.49, 0);
    oBox(g, 0.3, 0.04, 0.04, OM.dark, 0, 0.55, 0.28);
  }),
  container('loot_airdrop', 'Versorgungsabwurf', 1.1, (g) => {
    oBox(g, 1.2, 1.0, 1.2, OX.orange, 0, 0.5, 0);
    oBox(g, 1.24, 0.12, 1.24, OX.white, 0, 0.5, 0);
    for (const x of [-0.6, 0.6]) for (const z of [-0.6, 0.6]) oBox(g, 0.1, 1.04, 0.1, OM.dark, x, 0.5, z);
  }),
  container('loot_pallet_goods', 'Palette mit Waren', 1.0, (g) => {
    oBox(g, 1.2, 0.12, 1.0, OM.plank, 0, 0.06, 0);
    oBox(g, 1.1, 0.5, 0.9, OL.card, 0, 0.4, 0);
    oBox(g, 0.9, 0.45, 0.8, OL.card2, 0, 0.88, 0);
    oBox(g, 1.12, 0.04, 0.12, OX.white, 0, 0.5, 0);
  }),
  container('loot_chest_iron', 'Eisentruhe', 0.8, (g) => {
    oBox(g, 1.0, 0.5, 0.6, OX.steelD, 0, 0.25, 0);
    rot(oCyl(g, 0.3, 0.3, 1.0, OX.steel, 0, 0.5, 0, 10), 0, 0, QUARTER);
    sides(g, 0.08, 0.55, 0.64, OM.dark, 0.3, 0.4);
    oBox(g, 0.14, 0.18, 0.04, OL.gold, 0, 0.5, 0.31);
  }),
  container('loot_chest_gold', 'Schatztruhe', 0.8, (g) => {
    oBox(g, 1.0, 0.45, 0.6, OX.woodD, 0, 0.225, 0);
    rot(oCyl(g, 0.3, 0.3, 1.0, OM.wood, 0, 0.45, 0, 10), 0, 0, QUARTER);
    for (const x of [-0.4, 0, 0.4]) oBox(g, 0.08, 0.5, 0.64, OL.gold, x, 0.4, 0);
    oBox(g, 1.04, 0.06, 0.64, OL.gold, 0, 0.05, 0);
    oBox(g, 0.14, 0.18, 0.04, OL.gold, 0, 0.5, 0.31);
  }),
  container('loot_electrical', 'Schaltschrank', 0.7, (g) => {
    oBox(g, 0.8, 1.8, 0.4, OX.grey, 0, 0.9, 0);
    oBox(g, 0.02, 1.7, 0.04, OM.dark, 0, 0.9, 0.21);
    // Thicker than the door gap beneath: flush, the two would flicker.
    oBox(g, 0.2, 0.2, 0.05, OX.yellow, 0, 1.4, 0.21);
    oBox(g, 0.04, 0.2, 0.04, OM.dark, 0.1, 0.9, 0.23);
  }),
];
