import { createBankerUi } from './banker';
import { createStationRouter, type StationRouter, type StationRouterEnv } from './router';
import type { Station } from './station';

export interface StationsEnv extends StationRouterEnv {}

export interface Stations extends StationRouter {}

/** Everything that opens at a counter. A new station is one row of the table. */
export function createStations(env: StationsEnv): Stations {
  const table: readonly Station[] = [{ roles: ['bank'], holds: 'all', make: createBankerUi }];
  return createStationRouter(env, table);
}
