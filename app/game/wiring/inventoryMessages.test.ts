import { expect, test } from 'vitest';
import type { Game } from './game';
import { takeItemTypes } from './inventoryMessages';

test('null in the catalogue is 0 for the paint, as on the server, and missing for everybody else', () => {
  const heard: unknown[] = [];
  const hear = (list: unknown) => heard.push((list as { canMl: unknown }[])[0].canMl);
  const game = {
    graffiti: { setCatalog: hear },
    lootTypes: { setLootTypes: hear },
    icons: { refreshIcons() {} },
    belongings: { inventory: { setTypes: hear } },
    stations: { itemWindows: [] },
  } as unknown as Game;
  takeItemTypes(game, { t: 'itemtypes', list: [{ code: 'can', spray: 'can', canMl: null }] });
  expect(heard).toEqual([null, undefined, undefined]);
});
