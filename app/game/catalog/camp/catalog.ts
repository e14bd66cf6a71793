/*
 * Lists the camp's props and the fittings for rooms, tying keys and German labels to build
 * functions from the neighbouring modules. Most rows pass the function itself, but tent is called
 * with its materials and a flag, and its result is the build function. Both tents thus share one
 * model. The test beside this list finds entries by key and takes the first match, so keys need to
 * stay unique and renaming one affects it.
 */
import { entriesOf, entry } from '../kitFrame';
import type { CatalogEntry } from '../types';
import {
  beerBenches,
  cot,
  mapTable,
  noticeBoard,
  stove,
  washingLine,
  weaponStand,
  woodpile,
} from './campFurniture';
import { C } from './frame';
import {
  bareBulb,
  ceilingTube,
  deskLamp,
  emergencyLight,
  floorLamp,
  hangingTube,
  pendantLamp,
  wallLamp,
} from './lamps';
import { ammoShelf, gearShelf, gunWall, tinShelf, wallShelf, weaponShelf } from './shelves';
import {
  drinksMachine,
  dumpster,
  generator,
  handcart,
  radioStation,
  sandbagPost,
  supplyPile,
  waterTank,
} from './supplies';
import { tent } from './tents';

/**
 * One object for the rows that pass it, not to be changed at run time. Rows without it include the
 * tents, the sandbag position and the four large shelves.
 */
const nomap = { nomap: true };

/**
 * Fixes the category once, so the rows below give only key, label, number and build function. The
 * handcart at the end of the list belongs here too, despite following the lamps.
 */
const camp = entriesOf('Camp');
/**
 * Used for shelves and lamps alike. The ceiling tube is the exception: it calls entry directly,
 * because its category is 'Garage'.
 */
const inside = entriesOf('Innenraum');

/** Tents and what stands around them, shelves for stores, and lamps for rooms. */
export const CATALOG_CAMP: readonly CatalogEntry[] = [
  camp('camp_tent_mil', 'Militärzelt (A-Dach)', 2.6, tent(C.canvas, C.canvasD, false)),
  camp('camp_tent_medic', 'Sanitätszelt (A-Dach)', 2.6, tent(C.white, C.white, true)),
  camp('camp_cot', 'Feldbett', 1.1, cot, nomap),
  camp('camp_table', 'Klapptisch (Karte & Lampe)', 1.1, mapTable, nomap),
  camp('camp_bench', 'Bierbank-Garnitur', 1.4, beerBenches, nomap),
  camp('camp_stove', 'Kochstelle (Gaskocher & Topf)', 0.8, stove, nomap),
  camp('camp_laundry', 'Wäscheleine', 1.9, washingLine, nomap),
  camp('camp_water', 'Wassertank (IBC)', 1.0, waterTank),
  camp('camp_generator', 'Stromaggregat', 1.0, generator),
  camp('camp_radio', 'Funkstation (Tisch & Mast)', 1.3, radioStation),
  camp('camp_supplies', 'Vorratslager (Paletten & Plane)', 1.5, supplyPile),
  camp('camp_sandpost', 'Sandsack-Stellung (offen nach vorn)', 1.9, sandbagPost),
  camp('camp_rack', 'Waffenständer', 1.1, weaponStand),
  camp('camp_board', 'Anschlagtafel (Aushänge)', 1.2, noticeBoard, nomap),
  camp('camp_vending', 'Getränkeautomat', 0.8, drinksMachine),
  camp('camp_dumpster', 'Müllcontainer', 1.2, dumpster, nomap),
  camp('camp_firewood', 'Holzstapel mit Hackklotz', 1.1, woodpile, nomap),
  inside('shelf_weapons', 'Waffenregal', 1.4, weaponShelf),
  inside('shelf_ammo', 'Munitionsregal', 1.4, ammoShelf),
  inside('shelf_gear', 'Ausrüstungsregal', 1.4, gearShelf),
  inside('shelf_cans', 'Konservenregal', 1.4, tinShelf),
  inside('shelf_wall', 'Wandregal (Holz, klein)', 1.0, wallShelf, nomap),
  inside('shelf_gunwall', 'Waffenwand (Lochwand)', 1.4, gunWall, nomap),
  inside('int_wall_lamp', 'Wandlampe innen (Käfig)', 0.4, wallLamp, nomap),
  inside('int_ceiling_lamp', 'Deckenlampe (Schirm)', 0.5, pendantLamp, nomap),
  inside('int_tube_light', 'Neonröhre (defekt flackernd)', 0.8, hangingTube, nomap),
  entry('int_tube_ok', 'Leuchtstoffröhre (normal, Decke)', 'Garage', 0.9, ceilingTube, nomap),
  inside('int_hang_bulb', 'Glühbirne am Kabel', 0.4, bareBulb, nomap),
  inside('int_floor_lamp', 'Stehlampe', 0.5, floorLamp, nomap),
  inside('int_desk_lamp', 'Schreibtischlampe (stapelbar)', 0.3, deskLamp, nomap),
  inside('int_emergency', 'Notlicht (rot blinkend)', 0.4, emergencyLight, nomap),
  camp('camp_cart', 'Handkarre mit Säcken', 1.0, handcart, nomap),
];
