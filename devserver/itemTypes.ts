/*
 * Builds the built-in items from literal entries and compact tables, and keeps the live catalogue
 * that can be changed while the server runs. The catalogue exists twice: a map for finding an item
 * by its code and the array ITEM_TYPES for everything that needs the order. setItemType changes
 * the map and then refills the array from it, so changes must go through it or the two drift
 * apart. Loading the module ends with a reset that fills both.
 */
import type { ItemType } from '../app/game/items/itemTypes';
import type { Discounts } from '../app/game/stations/shop/prices';
import { PAINT_ITEMS } from './paintItems';

export const DISCOUNTS: Discounts = [
  [5, 2],
  [10, 4],
  [25, 7],
  [50, 10],
];

/**
 * The sticker and the sheet carry neither buy nor sell; itemRow shows such missing prices as 0.
 */
const STICKERS: readonly ItemType[] = [
  {
    ...{ code: 'sticker', name: 'Sticker', rarity: 'uncommon', color: '#ffb020', slot: 'stickers' },
    ...{ desc: 'Your own design, cut and ready to stick.', cat: 'Stickers', weight: 0.001, max: 50 },
  },
  {
    ...{ code: 'sticker_paper', name: 'Sticker Paper', rarity: 'common', color: '#3dd6ff' },
    ...{ desc: 'Goes into the sticker printer.', cat: 'Stickers', w: 2, h: 1, weight: 0.02, buy: 5, sell: 1 },
  },
  {
    ...{ code: 'sticker_sheet', name: 'Sticker Sheet', rarity: 'common', color: '#c6ff3d' },
    ...{ desc: 'Stickers that still have to be cut.', cat: 'Stickers', w: 2, h: 1, weight: 0.02, max: 1 },
  },
];

/** Worn on the body; the size is that of the slot. */
const WORN: readonly ItemType[] = [
  ...gear('Backpacks', { slot: 'backpack', w: 2, h: 3 }, [
    ['pack_day', 'Daypack', 'common', '#3f6ea8', 60, 'Room for a night out.', { slots: 32, carry: 5 }],
    [
      'pack_courier',
      'Courier Bag',
      'uncommon',
      '#2f3a44',
      120,
      'Nobody stops a courier.',
      { slots: 48, carry: 9 },
    ],
    ['pack_tour', 'Tour Backpack', 'epic', '#b0572e', 260, 'A whole wall fits in.', { slots: 64, carry: 15 }],
    [
      'pack_crew',
      'Crew Hauler',
      'legendary',
      '#c6ff3d',
      640,
      'Carries for everybody.',
      { slots: 72, carry: 28 },
    ],
  ]),
  ...gear('Clothes', { slot: 'helmet', w: 2, h: 2, icon: 'hat' }, [
    ['helmet_cap', 'Street Cap', 'uncommon', '#4c6b3c', 25, 'Keeps the fog off your face.', { hpBonus: 5 }],
    [
      'helmet_beanie',
      'Night Shift Beanie',
      'common',
      '#23262d',
      15,
      'Warm ears, clear head.',
      { hpBonus: 3 },
    ],
    ['helmet_bucket', 'Bucket Hat', 'rare', '#f050a0', 48, 'Nineties, unwashed.', { hpBonus: 10 }],
  ]),
  ...gear('Clothes', { slot: 'armor', w: 3, h: 3, icon: 'hoodie' }, [
    ['vest_1', 'Black Hoodie', 'common', '#5a6350', 55, 'Nobody saw you.', { armor: 0.05 }],
    [
      'vest_work',
      'Hi-Vis Jacket',
      'uncommon',
      '#f58214',
      85,
      'Everybody saw you, nobody asked.',
      { armor: 0.1 },
    ],
    ['vest_down', 'Rooftop Parka', 'epic', '#2850dc', 310, 'For walls above the wind.', { armor: 0.2 }],
  ]),
  ...gear('Devices', { slot: 'device' }, [
    ['phone_1', 'Phone', 'common', '#23262d', 180, 'Arrow Up: photos, money, Tagfeed.', { w: 1, h: 2 }],
    ['nvg_1', 'Night Vision', 'epic', '#4a5240', 900, 'The yard at three in the morning.', { w: 2, h: 2 }],
  ]),
  ...gear('Climbing', { w: 2, h: 2 }, [
    [
      'climb_harness',
      'Harness',
      'rare',
      '#f58214',
      140,
      'With a rope it takes you down any wall.',
      { slot: 'harness' },
    ],
    ['climb_rope', 'Rope', 'common', '#d9c48a', 20, 'Stays at the wall when you let go below.', { max: 5 }],
  ]),
];

/**
 * Code, name, rarity and colour are all strings, so the compiler does not notice when two of them
 * are swapped. Whatever makes a row differ from its group goes into the last column.
 */
type GearRow = readonly [
  code: string,
  name: string,
  rarity: string,
  color: string,
  buy: number,
  desc: string,
  more: Partial<ItemType>,
];

/**
 * Later spreads win: the defaults come first, then what the group shares, then the row's own
 * fields. The rope thus gets max 5 over the default 1, and the phone its own size of 1 by 2. Being
 * a function declaration, it can be called by WORN further up while the module loads.
 */
function gear(cat: string, shared: Partial<ItemType>, rows: readonly GearRow[]): ItemType[] {
  // A third of the price, rounded down: the Street Cap costs 25 and sells for 8, the Crew Hauler
  // costs 640 and sells for 213.
  return rows.map(([code, name, rarity, color, buy, desc, more]) => ({
    ...{ code, name, rarity, color, buy, desc, cat, sell: Math.floor(buy / 3), weight: 0.6, max: 1 },
    ...shared,
    ...more,
  }));
}

/**
 * Single items are written out; vehicles and junk come from tables whose common fields are added
 * in the map call. The as const keeps each row a tuple, so that every column has its own type when
 * it is taken apart. Vehicles are all 3 high and differ in width, 4 for the scooter and 6 for the
 * motorbike. They have no selling price, and junk has no buying price.
 */
const OTHER: readonly ItemType[] = [
  {
    ...{ code: 'box_black', name: 'Box of Night Black', icon: 'box', color: '#c99a5b', rarity: 'uncommon' },
    ...{ desc: 'Six full cans.', cat: 'Spray cans', boxOf: 'can_black', boxQty: 6, w: 2, h: 2, max: 1 },
    ...{ weight: 3, buy: 60, sell: 20 },
  },
  {
    ...{ code: 'cutter', name: 'Cutter', icon: 'cutter', rarity: 'common', glyph: '🔪', weight: 0.05 },
    ...{ desc: 'For stencils.', cat: 'Tools', max: 5, buy: 7, sell: 2 },
  },
  {
    ...{ code: 'palette', name: 'Colour Fan', icon: 'tool', rarity: 'common', glyph: '🎨', weight: 0.1 },
    ...{ desc: 'Every colour there is.', cat: 'Tools', max: 1, buy: 10, sell: 3 },
  },
  {
    ...{ code: 'energy_drink', name: 'Energy Drink', icon: 'drink', color: '#3dd6ff', rarity: 'common' },
    ...{ desc: 'Tastes of gummy bears.', cat: 'Food', heal: 15, weight: 0.25, max: 6, buy: 3, sell: 1 },
  },
  {
    ...{ code: 'snack', name: 'Corner Shop Crisps', icon: 'snack', color: '#ffb020', rarity: 'common' },
    ...{ desc: 'Dinner.', cat: 'Food', heal: 25, weight: 0.15, max: 6, buy: 2, sell: 1 },
  },
  {
    ...{ code: 'first_aid', name: 'First Aid Kit', icon: 'box', color: '#e5484d', rarity: 'uncommon' },
    ...{ desc: 'For when the fence was higher than it looked.', cat: 'Medicine', heal: 60, glyph: '✚' },
    ...{ weight: 0.4, max: 3, buy: 24, sell: 7 },
  },
  {
    ...{ code: 'repair_kit', name: 'Repair Kit', icon: 'tool', rarity: 'uncommon', repair: 0.5, weight: 1.2 },
    ...{ desc: 'Brings a scooter back to life.', cat: 'Vehicles', w: 2, h: 1, max: 2, buy: 80, sell: 25 },
  },
  {
    ...{
      code: 'fuel_can',
      name: 'Fuel Canister',
      icon: 'bucket',
      color: '#dc2626',
      rarity: 'common',
      tank: 5,
    },
    ...{ desc: 'Five litres.', cat: 'Vehicles', w: 1, h: 2, max: 1, weight: 0.8, buy: 18, sell: 5 },
  },
  ...(
    [
      ['scooter_1', 'Scooter', 'scooter', '#2ec4b6', 4, 12, 650, 'Folds up. Almost.'],
      ['bike_1', 'Motorbike', 'bike', '#c23b32', 6, 26, 2400, 'Weighs on you until it stands on its wheels.'],
    ] as const
  ).map(([code, name, vehicle, color, w, weight, buy, desc]) => ({
    ...{ code, name, vehicle, color, w, weight, buy, desc, rarity: 'rare', cat: 'Vehicles', h: 3, max: 1 },
    usable: true,
  })),
  ...(
    [
      ['junk_can', 'Empty Spray Can', '#5c6b7a', 1, 2, 2],
      ['junk_bottle', 'Empty Bottle', '#3f7d4e', 1, 2, 1],
      ['junk_paper', 'Old Newspaper', '#dcd9cc', 2, 1, 1],
      ['junk_cardboard', 'Wet Cardboard', '#a98a5f', 2, 2, 1],
      ['junk_battery', 'Used Battery', '#c98a2b', 1, 1, 3],
      ['junk_wire', 'Copper Wire', '#b87333', 2, 1, 6],
      ['junk_phone', 'Cracked Phone', '#3a4356', 1, 1, 14],
      ['junk_watch', 'Wristwatch', '#c9a24a', 1, 1, 25],
    ] as const
  ).map(([code, name, color, w, h, sell]) => ({
    ...{
      code,
      name,
      color,
      w,
      h,
      sell,
      desc: 'The trading station takes it.',
      cat: 'Junk',
      rarity: 'common',
    },
    ...{ weight: 0.1, max: 10 },
  })),
];

/**
 * Paint items come first, so a new sticker, garment or piece of junk does not shift the position
 * of any of them. Reordering the groups would.
 */
const BUILT_IN: readonly ItemType[] = [...PAINT_ITEMS, ...STICKERS, ...WORN, ...OTHER];
/**
 * A Map keeps the order of insertion, and that order becomes the order of ITEM_TYPES. Setting a
 * code that is already there keeps its place; deleting it and setting it again moves it to the
 * end.
 */
const catalogue = new Map<string, ItemType>();

/** The item catalogue; its order numbers colours and caps in strokes. Administrators change it while the server runs. */
export const ITEM_TYPES: readonly ItemType[] = [];

/**
 * Reads the live catalogue, so a deleted item gives undefined, even when isBuiltInItem still says
 * true for its code.
 */
export const itemTypeOf = (code: string): ItemType | undefined => catalogue.get(code);

/** Whether an item was there from the start. */
export const isBuiltInItem = (code: string) => BUILT_IN.some((type) => type.code === code);

/** Changes an item or adds one at the end; without a type it goes. */
export function setItemType(code: string, type?: ItemType): void {
  // The map key is the code passed in, not type.code. Callers have to keep the two equal, or the
  // item is found under one code and listed under another.
  if (type) catalogue.set(code, type);
  else catalogue.delete(code);
  // The contents are replaced within the same array, because importers hold a reference to it; a
  // new array would leave them with the old list. The cast lifts the readonly that keeps others
  // from writing to it.
  (ITEM_TYPES as ItemType[]).splice(0, ITEM_TYPES.length, ...catalogue.values());
}

/** What a new server starts with. */
export function resetItemTypes(): void {
  // Drops added items as well as changed ones, and with them any changed order.
  catalogue.clear();
  // The map receives the BUILT_IN objects themselves. A change therefore has to arrive as a new
  // object through setItemType; a field altered in place would still be altered after a reset.
  for (const type of BUILT_IN) catalogue.set(type.code, type);
  // Setting the first item again changes nothing in the map, but it copies the full map into
  // ITEM_TYPES. The array is so refilled once and not once per item.
  setItemType(BUILT_IN[0].code, BUILT_IN[0]);
}
// Has to stand after BUILT_IN, catalogue and ITEM_TYPES, since it uses all three while the module
// loads.
resetItemTypes();
