import { entry } from '../kitFrame';
import type { CatalogEntry, MapLook } from '../types';

/** Colours under which the map draws the pieces. */
export const MAP = {
  paving: '#a3a7b0',
  asphalt: '#474b55',
  cobble: '#77716a',
  parking: '#5b5f69',
  verge: '#3d5f30',
  gravel: '#9a9588',
};

/** The whole tile as sidewalk. */
export const SQ: MapLook = { col: MAP.paving, b: [4.05, 4.05] };

/** The whole tile in a colour. */
export const sqMap = (col: string): MapLook => ({ col, b: [0, 0, 4.05, 4.05] });

/** A strip along z of half width `w`. */
export const stripMap = (col: string, w: number): MapLook => ({ col, b: [0, 0, w, 4.05] });

export function flatTile(
  k: string,
  name: string,
  cat: string,
  map: MapLook | undefined,
  build: CatalogEntry['build'],
): CatalogEntry {
  return entry(k, name, cat, 4, build, { grid: 8, ...(map && { map }) });
}

export function sidewalkTile(k: string, name: string, build: CatalogEntry['build']): CatalogEntry {
  return flatTile(k, name, 'Bürgersteig', SQ, build);
}
