import type { FamilyMaker } from '../family';
import { createUpdates } from '../updates';
import { boardFamily } from './board';
import { cityFamily } from './city';
import { dayFamily } from './day';
import { eventsFamily } from './events';
import { movementFamily } from './movement';
import { weatherFamily } from './weather';
import { zoneFamily } from './zone';

/** Every family of the server. Snapshots and welcomes are filled in this order. */
export const FAMILIES: readonly FamilyMaker[] = [
  movementFamily,
  dayFamily,
  weatherFamily,
  eventsFamily,
  cityFamily,
  zoneFamily,
  boardFamily,
  () => ({ onRequest: createUpdates() }),
];
