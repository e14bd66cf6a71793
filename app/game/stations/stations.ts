import type { Belongings } from '../items/belongings';
import { createStickerCutter } from '../stickers/machines/stickerCutter';
import { createStickerPrinter } from '../stickers/machines/stickerPrinter';
import { createStickerEditor } from '../stickers/studio/stickerEditor';
import { type ActionKeys, REACH_KEY } from '../ui/keys';
import { createBankerUi } from './banker';
import { createCraftStation } from './craftStation';
import { createDeliveryJob, type DeliveryJob } from './deliveryJob';
import { createDeliveryMap, type DeliveryMapEnv } from './deliveryMap';
import { createNpcWindow } from './npcWindow';
import { createPizzeriaUi, type Pizzeria } from './pizzeria';
import { createStationRouter, type StationRouter, type StationRouterEnv } from './router';
import { createShop } from './shop/shop';
import { createStashAccess, type StashAccess } from './stash/stashAccess';
import type { ItemWindow, Station } from './station';
import { createTradeStation } from './trading/tradeStation';

export interface StationsEnv extends Omit<StationRouterEnv, 'invWindows'> {
  keys: ActionKeys;
  belongings: Belongings;
  map: DeliveryMapEnv;
  /** The own name. */
  player(): string;
}

export interface Stations extends StationRouter {
  delivery: DeliveryJob;
  stash: StashAccess;
  /** The windows that want the news about items. */
  readonly itemWindows: readonly ItemWindow[];
}

/** Everything that opens at a counter. A new station is one row of the table. */
export function createStations(env: StationsEnv): Stations {
  const { toast, keys } = env;
  const { inventory, invWindows, pictures } = env.belongings;
  let pizzeria: Pizzeria | undefined;
  const delivery = createDeliveryJob({
    toast,
    began: () => pizzeria?.close(),
    ended: () => pizzeria?.askAgain(),
  });
  const drawPizzaMap = createDeliveryMap(env.map);
  const itemWindows: ItemWindow[] = [];
  function withItems<Window extends ItemWindow>(window: Window): Window {
    itemWindows.push(window);
    return window;
  }
  const getIcon = (code: string) => pictures.getIcon(code);
  const table: readonly Station[] = [
    {
      roles: ['shop'],
      holds: 'walking',
      near: true,
      covers: true,
      make: (link) => withItems(createShop(link, getIcon)),
    },
    {
      roles: ['trade'],
      holds: 'walking',
      near: true,
      covers: true,
      make: (link) => withItems(createTradeStation(link, getIcon)),
    },
    { roles: ['bank'], holds: 'all', make: createBankerUi },
    { roles: ['pizza'], holds: 'all', make: (link) => (pizzeria = createPizzeriaUi(link, drawPizzaMap)) },
    {
      roles: ['craft'],
      holds: 'walking',
      near: true,
      make: (link) => createCraftStation(inventory, invWindows, link),
    },
    {
      roles: ['sticker_pc'],
      holds: 'walking',
      covers: true,
      make: (link) => createStickerEditor(link, env.player),
    },
    { roles: ['sticker_printer'], holds: 'walking', covers: true, make: createStickerPrinter },
    { roles: ['sticker_cutter'], holds: 'walking', covers: true, make: createStickerCutter },
  ];
  const closeKey = () => keys.codeLabel(REACH_KEY);
  const router = createStationRouter({ ...env, invWindows }, table, (link) =>
    createNpcWindow({ toast, closeKey }, link),
  );
  const stash = createStashAccess({ ...env, invWindows, pictures });
  withItems(stash.window);
  return Object.assign(router, { delivery, stash, itemWindows });
}
