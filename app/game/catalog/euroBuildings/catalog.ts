import type { CatalogEntry } from '../types';
import { GARAGES, UNIVERSITY } from './buildings';
import { SHOPS } from './shops';
import { FENCES, WALLS } from './walls';

/** Walls, fences and buildings of the European city. */
export const CATALOG_EURO_BUILDINGS: readonly CatalogEntry[] = [
  ...WALLS,
  ...FENCES,
  ...GARAGES,
  ...SHOPS,
  UNIVERSITY,
];
