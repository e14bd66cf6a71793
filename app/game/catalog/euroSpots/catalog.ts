import type { CatalogEntry } from '../types';
import { FURNITURE_SPOTS } from './kiosksAndCourts';
import { CONTAINER_SPOTS, VEHICLE_SPOTS } from './vehicles';
import { WALL_SPOTS } from './walls';

/** Where the city is sprayed: walls, boards, boxes, containers, rail cars and vehicles. */
export const CATALOG_EURO_SPOTS: readonly CatalogEntry[] = [
  ...WALL_SPOTS,
  ...FURNITURE_SPOTS,
  ...CONTAINER_SPOTS,
  ...VEHICLE_SPOTS,
];
