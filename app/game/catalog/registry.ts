import { CATALOG_BANK } from './bank/catalog';
import { CATALOG_BASE } from './base';
import { CATALOG_CAMP } from './camp/catalog';
import { CATALOG_STADT } from './cityGround/catalog';
import { CATALOG_EURO_BUILDINGS } from './euroBuildings/catalog';
import { CATALOG_EURO_SPOTS } from './euroSpots/catalog';
import { CATALOG_EURO_STREET } from './euroStreet/catalog';
import { EVENTS, evCat } from './events';
import { CATALOG_CHRISTMAS } from './eventsChristmas';
import { CATALOG_HALLOWEEN } from './eventsHalloween';
import { CATALOG_TANKSTELLE } from './gasStation/catalog';
import { CATALOG_BARRIERS } from './general/barriers';
import { CATALOG_BUILDING_KIT } from './general/buildingKit/catalog';
import { CATALOG_BUILDINGS } from './general/buildings';
import { CATALOG_DECO } from './general/deco';
import { CATALOG_GROUND } from './general/ground';
import { CATALOG_INDUSTRY } from './general/industry';
import { CATALOG_INTERIOR } from './general/interior';
import { CATALOG_LIGHTS } from './general/lights';
import { CATALOG_MILITARY } from './general/military';
import { CATALOG_NATURE } from './general/nature';
import { CATALOG_PARTS } from './general/parts';
import { CATALOG_PIZZERIA } from './general/pizzeria';
import { CATALOG_WRECKS } from './general/wrecks';
import { CATALOG_INNEN } from './interiorHome/catalog';
import { CATALOG_LOOT } from './loot';
import { CATALOG_STRASSE } from './mainRoads/catalog';
import { CATALOG_MARKER } from './markers';
import { CATALOG_NPC } from './npcStations';
import { CATALOG_EXTRA } from './outdoorProps';
import { CATALOG_TERRAIN } from './terrainPreview';
import type { CatalogEntry } from './types';

/** The kits, in the order in which they are joined. A new kit is one import and one line here. */
const KITS: readonly (readonly CatalogEntry[])[] = [
  CATALOG_BASE,
  CATALOG_EXTRA,
  CATALOG_GROUND,
  CATALOG_NATURE,
  CATALOG_BARRIERS,
  CATALOG_PARTS,
  CATALOG_BUILDINGS,
  CATALOG_INTERIOR,
  CATALOG_MILITARY,
  CATALOG_INDUSTRY,
  CATALOG_WRECKS,
  CATALOG_DECO,
  CATALOG_LIGHTS,
  CATALOG_PIZZERIA,
  CATALOG_BUILDING_KIT,
  CATALOG_STADT,
  CATALOG_STRASSE,
  CATALOG_EURO_BUILDINGS,
  CATALOG_EURO_STREET,
  CATALOG_EURO_SPOTS,
  CATALOG_TANKSTELLE,
  CATALOG_BANK,
  CATALOG_CAMP,
  CATALOG_INNEN,
  CATALOG_TERRAIN,
  CATALOG_MARKER,
  CATALOG_NPC,
  CATALOG_LOOT,
  CATALOG_HALLOWEEN,
  CATALOG_CHRISTMAS,
];

/** Categories of the builder, in its order. */
export const CAT_ORDER: readonly string[] = [
  ...'Boden Straße Hauptstraße Kreuzungen Straßenbahn Schnellstraße Bürgersteig Parken Grünstreifen'.split(
    ' ',
  ),
  ...'Wege Wasser Gelände Natur Deckung Sperren Bauten Bauteile Stadt Verkehr Innenraum Wohnen'.split(' '),
  ...'Küche Bad Schlafen Büro Garage Tischdeko Militär Industrie Tankstelle Bank Camp Wracks'.split(' '),
  ...['Deko', 'Pizzeria'],
  ...EVENTS.map((event) => evCat(event.code)),
  ...['Loot', 'NPC', 'Marker'],
];

/** Every kind, category by category; within a category in the kits' order. */
export const BUILD_CATALOG: CatalogEntry[] = KITS.flat()
  .map((entry) => ({ entry, place: CAT_ORDER.indexOf(entry.cat) }))
  .sort((a, b) => a.place - b.place)
  .map(({ entry }) => entry);

/** The one lookup by kind key. Of two entries with the same key the later one counts. */
export const CATALOG_BY_KIND = new Map(BUILD_CATALOG.map((entry) => [entry.k, entry]));

/**
 * Replaces all props of the model editor (`mp`) or all prefab tiles (`pf`) at the end of the catalog,
 * unsorted. Models built from the old entries are the caller's to drop.
 */
export function setRunTimeEntries(family: 'mp' | 'pf', entries: readonly CatalogEntry[]): void {
  for (let i = BUILD_CATALOG.length - 1; i >= 0; i--) {
    const entry = BUILD_CATALOG[i];
    if (!entry[family]) continue;
    BUILD_CATALOG.splice(i, 1);
    if (CATALOG_BY_KIND.get(entry.k) === entry) CATALOG_BY_KIND.delete(entry.k);
  }
  for (const entry of entries) {
    BUILD_CATALOG.push(entry);
    CATALOG_BY_KIND.set(entry.k, entry);
  }
}

/** Kinds without spray surfaces; the server refuses strokes on them as well. */
export const NO_PAINT_KINDS: ReadonlySet<string> = new Set([
  ...['curb', 'tree', 'pine', 'tree_dead', 'birch', 'oak', 'palm', 'snow_pine'],
  ...['ev_weihnachten_baum', 'ev_weihnachten_baum_s', 'ev_weihnachten_baum_xl', 'ev_weihnachten_tanne'],
  ...['ev_halloween_spukbaum', 'cellar_wall', 'cellar_wall_win', 'cellar_wall_door'],
  ...['hideout_door', 'hideout_exit'],
]);

/** Categories of flat city tiles without spray surfaces. */
export const NO_PAINT_CATS: ReadonlySet<string> = new Set([
  ...['Bürgersteig', 'Parken', 'Grünstreifen', 'Wege'],
  ...['Hauptstraße', 'Kreuzungen', 'Straßenbahn', 'Schnellstraße'],
]);
