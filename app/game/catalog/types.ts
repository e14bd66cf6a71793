import type { Group } from 'three';

/** Category of the pieces that houses are put together from. */
export const BUILDING_PARTS = 'Bauteile';

/**
 * How a kit is written: a file or a folder with one exported array, and one line in `registry.ts`.
 *
 *   const M = { wood: om(0x7a4b2a), glow: bas(0xffd890) }; // made once; never one per build call
 *
 *   const camp = entriesOf('Camp');
 *
 *   export const CATALOG_CAMP: readonly CatalogEntry[] = [
 *     camp('camp_bench', 'Bank', 0.9, (g) => {
 *       oBox(g, 1.6, 0.06, 0.4, M.wood, 0, 0.45, 0); // width, height, depth, material, centre
 *       for (const x of [-0.7, 0.7]) oBox(g, 0.06, 0.42, 0.36, M.wood, x, 0.21, 0);
 *       rot(oCyl(g, 0.03, 0.03, 1.6, M.wood, 0, 0.3, 0), 0, 0, QUARTER); // lies along x
 *     }),
 *   ];
 *
 * Metres, origin on the ground in the middle, front towards +z. The order of the steps and which
 * pieces share one material object number the painted faces: never reorder, never merge materials.
 * `npx tsx tools/faces.ts` notes the faces of a new kind; the light it sheds by night stands in
 * `world/lightKinds.ts`.
 */
export interface CatalogEntry {
  /** Kind key, stored with every placed object: a to z, digits and underscores, at most 24, never changed. */
  k: string;
  /** Label of the builder; the title of the loot window for containers. */
  name: string;
  /** Builder category, see `CAT_ORDER`. */
  cat: string;
  /** Pick radius in metres at size 1. */
  r: number;
  /**
   * Adds the model to an empty group. Every call makes new geometry and shares materials.
   * `lq` is the length step of `lenBuild` kinds and missing otherwise, which means 1.
   */
  build: (g: Group, lq?: number) => void;
  /** Left out of the world map. */
  nomap?: boolean;
  map?: MapLook;
  /** Edge of a tile kind in metres; the builder snaps to it. */
  grid?: number;
  /** Drawn only while the builder is open. */
  marker?: boolean;
  /** Roofed rectangle [centre x, centre z, half width, half depth]; always together with `roofMin`. */
  foot?: readonly [number, number, number, number];
  /** Height from which a mesh counts as roof; -1 makes every mesh a roof. */
  roofMin?: number;
  /** A roof without walls: standing under it is not being indoors. */
  open?: boolean;
  /** Built at its true length instead of being stretched. */
  lenBuild?: boolean;
  /** Length in metres at length factor 1. */
  lenBase?: number;
  /** The length factor scales the height too (stairs). */
  hl?: boolean;
  /** A prop made in the model editor; added while the game runs. */
  mp?: boolean;
  /** A prefab tile; added while the game runs. */
  pf?: boolean;
}

/** What the map draws instead of the kind's default shape. */
export interface MapLook {
  /** "#rrggbb"; some colours stand for the map's own styles (road, sidewalk, alley). */
  col: string;
  /** [half width, half depth] or [centre x, centre z, half width, half depth] in metres. */
  b: readonly [number, number] | readonly [number, number, number, number];
}
