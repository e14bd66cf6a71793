import type { CatalogEntry } from '../types';
import { PARKING, PATHS, VERGES } from './green';
import { ROADS } from './roads';
import { ROUNDED_SIDEWALKS, SIDEWALKS } from './sidewalks';
import { WALKS } from './walks';

/** City ground beside and between the 8 m roads: sidewalks, alleys, lanes, parking, verges and paths. */
export const CATALOG_STADT: readonly CatalogEntry[] = [
  ...SIDEWALKS,
  ...WALKS,
  ...ROADS,
  ...ROUNDED_SIDEWALKS,
  ...PARKING,
  ...VERGES,
  ...PATHS,
];
