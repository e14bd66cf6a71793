import type { CatalogEntry } from '../types';
import { FURNITURE, POWER } from './benchesAndLamps';
import { TRAM, ZEBRA } from './tram';
import { WASTE } from './waste';

/** Street furniture, tram and zebra crossing of the European city. */
export const CATALOG_EURO_STREET: readonly CatalogEntry[] = [
  ...POWER,
  ...WASTE,
  ...FURNITURE,
  ...TRAM,
  ZEBRA,
];
