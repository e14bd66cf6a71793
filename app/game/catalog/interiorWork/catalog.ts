/*
 * Joins the bedroom, office, garage and table decoration lists into one, in that order.
 */
import type { CatalogEntry } from '../types';
import { BEDROOM } from './bedroom';
import { GARAGE } from './garage';
import { OFFICE } from './office';
import { TABLE_DECO } from './tableDeco';

export const CATALOG_INTERIOR_WORK: readonly CatalogEntry[] = [
  ...BEDROOM,
  ...OFFICE,
  ...GARAGE,
  ...TABLE_DECO,
];
