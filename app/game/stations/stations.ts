import type { Belongings } from '../items/belongings';
import { type ActionKeys, REACH_KEY } from '../ui/keys';
import { createBankerUi } from './banker';
import { createCraftStation } from './craftStation';
import { createNpcWindow } from './npcWindow';
import { createStationRouter, type StationRouter, type StationRouterEnv } from './router';
import type { Station } from './station';

export interface StationsEnv extends Omit<StationRouterEnv, 'invWindows'> {
  keys: ActionKeys;
  belongings: Belongings;
}

export interface Stations extends StationRouter {}

/** Everything that opens at a counter. A new station is one row of the table. */
export function createStations(env: StationsEnv): Stations {
  const { toast, keys } = env;
  const { inventory, invWindows } = env.belongings;
  const table: readonly Station[] = [
    { roles: ['bank'], holds: 'all', make: createBankerUi },
    {
      roles: ['craft'],
      holds: 'walking',
      near: true,
      make: (link) => createCraftStation(inventory, invWindows, link),
    },
  ];
  const closeKey = () => keys.codeLabel(REACH_KEY);
  return createStationRouter({ ...env, invWindows }, table, (link) =>
    createNpcWindow({ toast, closeKey }, link),
  );
}
