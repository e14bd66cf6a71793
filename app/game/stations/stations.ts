import type { Belongings } from '../items/belongings';
import type { InvWindow } from '../items/invWindows';
import { type ActionKeys, REACH_KEY } from '../ui/keys';
import { createBankerUi } from './banker';
import { createCraftStation } from './craftStation';
import { createDeliveryJob, type DeliveryJob } from './deliveryJob';
import { createDeliveryMap, type DeliveryMapEnv } from './deliveryMap';
import { createNpcWindow } from './npcWindow';
import { createPizzeriaUi } from './pizzeria';
import { createStationRouter, type StationRouter, type StationRouterEnv } from './router';
import type { Station } from './station';

export interface StationsEnv extends Omit<StationRouterEnv, 'invWindows'> {
  keys: ActionKeys;
  belongings: Belongings;
  map: DeliveryMapEnv;
}

export interface Stations extends StationRouter {
  delivery: DeliveryJob;
}

/** Everything that opens at a counter. A new station is one row of the table. */
export function createStations(env: StationsEnv): Stations {
  const { toast, keys } = env;
  const { inventory, invWindows } = env.belongings;
  let pizzeria: InvWindow | undefined;
  const delivery = createDeliveryJob({ toast, began: () => pizzeria?.close() });
  const drawPizzaMap = createDeliveryMap(env.map);
  const table: readonly Station[] = [
    { roles: ['bank'], holds: 'all', make: createBankerUi },
    { roles: ['pizza'], holds: 'all', make: (link) => (pizzeria = createPizzeriaUi(link, drawPizzaMap)) },
    {
      roles: ['craft'],
      holds: 'walking',
      near: true,
      make: (link) => createCraftStation(inventory, invWindows, link),
    },
  ];
  const closeKey = () => keys.codeLabel(REACH_KEY);
  const router = createStationRouter({ ...env, invWindows }, table, (link) =>
    createNpcWindow({ toast, closeKey }, link),
  );
  return Object.assign(router, { delivery });
}
