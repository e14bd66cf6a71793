import type { FamilyMaker } from '../family';
import { createUpdates } from '../updates';
import { bankFamily } from './bank';
import { boardFamily } from './board';
import { builderFamily } from './builder';
import { cctvFamily } from './cctv';
import { cityFamily } from './city';
import { countersFamily } from './counters';
import { creaturesFamily } from './creatures';
import { dayFamily } from './day';
import { eventsFamily } from './events';
import { fuelFamily } from './fuel';
import { garageFamily } from './garage';
import { hideoutFamily } from './hideout';
import { inventoryFamily } from './inventory';
import { lootFamily } from './loot';
import { lootListsFamily } from './lootLists';
import { medicineFamily } from './medicine';
import { modelsFamily } from './models';
import { moderationFamily } from './moderation';
import { modPanelFamily } from './modPanel';
import { moneyFamily } from './money';
import { movementFamily } from './movement';
import { npcsFamily } from './npcs';
import { paintFamily } from './paint';
import { passersByFamily } from './passersBy';
import { peopleFamily } from './people';
import { pizzaFamily } from './pizza';
import { reportsFamily } from './reports';
import { ropeFamily } from './rope';
import { shotsFamily } from './shots';
import { soundsFamily } from './sounds';
import { squadsFamily } from './squads';
import { stickersFamily } from './stickers';
import { streetLifeFamily } from './streetLife';
import { tagfeedFamily } from './tagfeed';
import { tradeFamily } from './trade';
import { valuesFamily } from './values';
import { vaultFamily } from './vault';
import { vehicleItemsFamily } from './vehicleItems';
import { vehiclesFamily } from './vehicles';
import { wallToolFamily } from './wallTool';
import { weatherFamily } from './weather';
import { zoneFamily } from './zone';

/** Every family of the server. Snapshots and welcomes are filled in this order. */
export const FAMILIES: readonly FamilyMaker[] = [
  peopleFamily,
  valuesFamily,
  vehiclesFamily,
  movementFamily,
  modelsFamily,
  soundsFamily,
  passersByFamily,
  shotsFamily,
  creaturesFamily,
  squadsFamily,
  streetLifeFamily,
  npcsFamily,
  dayFamily,
  weatherFamily,
  eventsFamily,
  cityFamily,
  zoneFamily,
  boardFamily,
  paintFamily,
  moneyFamily,
  inventoryFamily,
  lootFamily,
  lootListsFamily,
  countersFamily,
  stickersFamily,
  bankFamily,
  garageFamily,
  hideoutFamily,
  pizzaFamily,
  tradeFamily,
  vaultFamily,
  fuelFamily,
  vehicleItemsFamily,
  medicineFamily,
  ropeFamily,
  reportsFamily,
  moderationFamily,
  tagfeedFamily,
  builderFamily,
  wallToolFamily,
  modPanelFamily,
  cctvFamily,
  () => ({ onRequest: createUpdates() }),
];
