import type { CatalogEntry } from '../../app/game/catalog/types';
import type { BodyDefinition } from '../../app/game/sim/types';

/** Ground, and small things that lie on tables. */
const SOFT_CATS = new Set(['Boden', 'Tischdeko']);

/** Plants one walks through, decoration on walls and ceilings. */
const SOFT = new Set([
  ...['bush', 'bush_dead', 'fern', 'flowers', 'grass_tall', 'pebbles', 'reeds', 'snow_pile', 'puddle'],
  ...['manhole', 'road_arrow', 'stream', 'railtrack', 'eu_zebra'],
  ...['in_picture', 'in_map_wall', 'in_clock', 'int_hang_bulb', 'int_desk_lamp'],
]);

/** Sidewalks, parking bays, verges and paths: only their trees stand in the way. */
export const TREES_ONLY: ReadonlySet<string> = new Set(['Bürgersteig', 'Parken', 'Grünstreifen', 'Wege']);
/** Lowest trunk of such a tree, m. */
export const TRUNK = 1.6;

/** Kinds whose boxes are steps that rise towards +x. */
export const STAIRS = new Set(['stairs', 'stairs_narrow']);

/** Landings of outside steps are higher than one step, m. */
export const LANDINGS: ReadonlyMap<string, number> = new Map([['eu_uni', 0.55]]);

/** Bodies that no measuring of the model finds. */
export const OWN_BODIES: Readonly<Record<string, BodyDefinition[]>> = {
  // Deep water stops who would walk into it, but no bullet.
  water_d: [{ b: [0, 0, 4, 4], h: 3, shoot: 0 }],
  pond: [{ c: [0, 0, 4.8], h: 3, shoot: 0 }],
  // The ledge under the window is as low as a step, and a rope would find no wall behind it.
  wall_plaster_shop: [{ b: [0, 0, 2, 0.15], h: 3.12 }],
  // Shut all round, and solid to the roof: nobody may come down inside.
  eu_garage_zu: [{ b: [0, 0, 1.6, 2.85], h: 2.6 }],
  eu_garage_reihe: [{ b: [0, 0, 6.1, 2.85], h: 2.6 }],
  // The leaves give way.
  in_plant_big: [{ c: [0, 0, 0.25], h: 1.2 }],
  ev_weihnachten_iglu: [
    { c: [0, 0, 2.2], h: 2 },
    { b: [0, 2.9, 1, 0.7], h: 1.3 },
  ],
  // The ramp rises to the back, each step on the lower ones; walls keep people from walking in under its high half.
  cty_skate_rampe: [
    ...[0.3, 0.6, 0.9, 1.2].map((h, i) => ({ b: [0, -0.23 * i, 1.5, 0.92 - 0.23 * i], h, st: true })),
    ...[-1.46, 1.46].map((x) => ({ b: [x, -0.46, 0.04, 0.46], h: 1.2, fr: true })),
    { b: [0, -0.9, 1.5, 0.04], h: 1.2, fr: true },
  ],
};

/** What stands in rooms. */
const FURNITURE_CATS = new Set(['Innenraum', 'Wohnen', 'Schlafen', 'Büro', 'Küche', 'Bad', 'Garage']);
const FURNITURE = new Set([
  ...['shelf', 'mailbox', 'gs_shelf_store', 'gs_fridge', 'gs_shop', 'bk_plant'],
  ...['loot_register', 'loot_wardrobe', 'loot_fridge', 'loot_toolcabinet', ...STAIRS],
]);

/** Nobody climbs it: a jump from up there would meet the ceiling, which pushes people out through the walls. */
export function isFurniture({ k, cat }: CatalogEntry): boolean {
  return FURNITURE_CATS.has(cat) || FURNITURE.has(k);
}

/** Kinds without bodies: one walks through them. */
export function isSoft({ k, cat, marker }: CatalogEntry): boolean {
  return Boolean(marker) || SOFT.has(k) || SOFT_CATS.has(cat) || k.startsWith('ter_');
}
