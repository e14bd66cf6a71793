import { CATALOG_INTERIOR_WORK } from '../interiorWork/catalog';
import type { CatalogEntry } from '../types';
import { BATH } from './bath';
import { KITCHEN } from './kitchen';
import { LIVING } from './living';

/** Furnishing of all rooms, room by room. */
export const CATALOG_INNEN: readonly CatalogEntry[] = [
  ...LIVING,
  ...KITCHEN,
  ...BATH,
  ...CATALOG_INTERIOR_WORK,
];
