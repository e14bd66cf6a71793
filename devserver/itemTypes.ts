import type { ItemType } from '../app/game/items/itemTypes';

type Colour = readonly [word: string, name: string, color: string];

const COLOURS: readonly Colour[] = [
  ['black', 'Night Black', '#15161a'],
  ['white', 'Chalk White', '#f2f2ec'],
  ['chrome', 'Chrome', '#b9c0c9'],
  ['red', 'Signal Red', '#dc2626'],
  ['orange', 'Tram Orange', '#f58214'],
  ['yellow', 'Taxi Yellow', '#fad61e'],
  ['lime', 'Toxic Lime', '#a3e635'],
  ['green', 'Park Green', '#28aa46'],
  ['teal', 'Harbour Teal', '#14b8a6'],
  ['cyan', 'Pool Cyan', '#1ebedc'],
  ['blue', 'Line 8 Blue', '#2850dc'],
  ['violet', 'Ultra Violet', '#8c3cc8'],
  ['pink', 'Bubble Pink', '#f050a0'],
  ['skin', 'Sand', '#e2b48c'],
  ['brown', 'Rust Brown', '#7c4a2a'],
];

/** An ordinary can of every colour. */
const CANS = COLOURS.map(
  ([word, name, color], i): ItemType => ({
    code: `can_${word}`,
    name: `RUZEV ${name}`,
    desc: 'All-round can with even pressure. Covers in two passes.',
    cat: 'Spray cans',
    rarity: 'common',
    color,
    ...{ spray: 'can', canMl: 400, canBar: 7, canDensity: 1, canFlow: 0.8 },
    ...{ w: 1, h: 2, weight: 0.08, max: 3, buy: 12, sell: 4, maker: 'RUZEV' },
    ...{ shopRow: 1 + Math.floor(i / 8), shopCol: 1 + (i % 8) },
  }),
);

/** Denser paint under more pressure. */
const GOLD_CANS = COLOURS.filter(([word]) => ['black', 'red', 'cyan', 'pink'].includes(word)).map(
  ([word, name, color]): ItemType => ({
    code: `gold_${word}`,
    name: `ZORAR Gold ${name}`,
    desc: 'High pressure, thick paint: covers in one pass and drips when you linger.',
    cat: 'Spray cans',
    rarity: 'rare',
    color,
    ...{ spray: 'can', canMl: 600, canBar: 11, canDensity: 1.7, canFlow: 1.3 },
    ...{ w: 1, h: 2, weight: 0.12, buy: 34, sell: 12, maker: 'ZORAR' },
  }),
);

/** In the order in which strokes number them. */
const CAPS: readonly ItemType[] = (
  [
    ['cap_skinny', 'Skinny Cap', 'Fine lines and details. Saves paint.', 3, 0.5, 'uncommon', '#e0e0e0'],
    ['cap_medium', 'Medium Cap', 'For lines and areas alike.', 8, 1, 'common', '#ffb020'],
    ['cap_fat', 'Fat Cap', 'A wide jet for large areas. Thirsty.', 20, 2.2, 'uncommon', '#ff4da6'],
    [
      'cap_calligraphy',
      'Calligraphy Cap',
      'A flat jet: thick and thin lines in one stroke.',
      8,
      1.4,
      'epic',
      '#3dd6ff',
    ],
  ] as const
).map(([code, name, desc, capSize, capFlow, rarity, color]) => ({
  ...{ code, name, desc, capSize, capFlow, rarity, color },
  ...{ cat: 'Caps', spray: 'cap', weight: 0.005, max: 10, buy: 6, sell: 2 },
}));

const ROLLER_GEAR: readonly ItemType[] = [
  {
    ...{ code: 'roller_18', name: 'Paint Roller', rarity: 'common', color: '#3dd6ff', maker: 'ZORAR' },
    desc: 'Fills a wall fast. Load it from a bucket.',
    ...{ roller: 'roller', rollerMl: 250, rollerSec: 120, rollerWidth: 18, slot: 'weapon1' },
    ...{ cat: 'Rollers', w: 2, h: 3, weight: 0.4, buy: 25, sell: 8 },
  },
  {
    ...{ code: 'roller_30', name: 'Wide Roller', rarity: 'rare', color: '#c6ff3d' },
    desc: 'For blockbusters that are read from the motorway.',
    ...{ roller: 'roller', rollerMl: 420, rollerSec: 150, rollerWidth: 30, slot: 'weapon1' },
    ...{ cat: 'Rollers', w: 3, h: 3, weight: 0.7, buy: 60, sell: 20 },
  },
  {
    ...{ code: 'bar_2', name: 'Telescope Bar', rarity: 'uncommon', color: '#3dd6ff' },
    desc: 'Lengthens the reach of a roller.',
    ...{ roller: 'bar', barLen: 2, cat: 'Rollers', w: 1, h: 4, weight: 0.9, buy: 45, sell: 15 },
  },
  ...(
    [
      ['bucket_white', 'Facade White', '#eceae2'],
      ['bucket_orange', 'Paint Bucket Orange', '#f58214'],
    ] as const
  ).map(([code, name, color]) => ({
    ...{ code, name, color, rarity: 'common', maker: 'RUZEV', desc: 'Two litres of wall paint.' },
    ...{ roller: 'bucket', canMl: 2000, canDensity: 1.2, cat: 'Rollers', w: 2, h: 2, weight: 2.4 },
    ...{ buy: 30, sell: 9 },
  })),
];

const MARKER_GEAR: readonly ItemType[] = [
  ...(
    [
      ['marker_8', 'Marker 8 mm', 0.8, 'common', 12],
      ['marker_15', 'Marker 15 mm', 1.5, 'uncommon', 20],
      ['marker_25', 'Mop 25 mm', 2.5, 'rare', 35],
    ] as const
  ).map(([code, name, rollerWidth, rarity, rollerMl]) => ({
    ...{ code, name, rollerWidth, rarity, rollerMl, maker: 'Zirir & Ovover', color: '#e8ecee' },
    desc: 'Writes on everything. Fill it with ink.',
    ...{ roller: 'marker', rollerSec: 180, slot: 'grenade', cat: 'Markers', w: 1, h: 2, weight: 0.05 },
    ...{ buy: 14, sell: 5 },
  })),
  ...(
    [
      ['ink_pink', 'Ink Magenta', '#d41c5c'],
      ['ink_black', 'Ink Black', '#1a1a2e'],
    ] as const
  ).map(([code, name, color]) => ({
    ...{ code, name, color, rarity: 'uncommon', maker: 'Zirir & Ovover' },
    desc: 'Opaque alcohol ink for markers.',
    ...{ roller: 'ink', canMl: 60, canDensity: 1.4, cat: 'Markers', weight: 0.07, buy: 9, sell: 3 },
  })),
];

const STICKERS: readonly ItemType[] = [
  {
    ...{ code: 'sticker', name: 'Sticker', rarity: 'uncommon', color: '#ffb020', slot: 'stickers' },
    ...{ desc: 'Your own design, cut and ready to stick.', cat: 'Stickers', weight: 0.001, max: 50 },
  },
  {
    ...{ code: 'sticker_paper', name: 'Sticker Paper', rarity: 'common', color: '#3dd6ff' },
    ...{ desc: 'Goes into the sticker printer.', cat: 'Stickers', w: 2, h: 2, weight: 0.02, buy: 5, sell: 1 },
  },
  {
    ...{ code: 'sticker_sheet', name: 'Printed Sheet', rarity: 'common', color: '#c6ff3d' },
    ...{ desc: 'Stickers that still have to be cut.', cat: 'Stickers', w: 2, h: 2, weight: 0.02, max: 1 },
  },
];

const WORN: readonly ItemType[] = [
  {
    ...{ code: 'phone_1', name: 'Phone', slot: 'device', rarity: 'common', color: '#23262d' },
    ...{ desc: 'Calls, maps, photos.', cat: 'Gear', w: 1, h: 2, weight: 0.2, max: 1, buy: 180, sell: 60 },
  },
  {
    ...{ code: 'nvg_1', name: 'Night Vision', slot: 'device', rarity: 'epic', color: '#4a5240' },
    ...{ desc: 'The yard at three in the morning.', cat: 'Gear', w: 2, h: 2, weight: 0.6, max: 1 },
    ...{ buy: 900, sell: 300 },
  },
  {
    ...{ code: 'pack_day', name: 'Daypack', slot: 'backpack', rarity: 'common', color: '#3f6ea8' },
    ...{ desc: 'Room for a night out.', cat: 'Gear', w: 2, h: 3, weight: 0.6, max: 1, slots: 32, carry: 5 },
    ...{ buy: 60, sell: 20 },
  },
  {
    ...{ code: 'pack_tour', name: 'Tour Backpack', slot: 'backpack', rarity: 'epic', color: '#b0572e' },
    ...{ desc: 'A whole wall fits in.', cat: 'Gear', w: 2, h: 3, weight: 1.4, max: 1, slots: 64, carry: 15 },
    ...{ buy: 260, sell: 90 },
  },
  {
    ...{ code: 'helmet_cap', name: 'Street Cap', slot: 'helmet', rarity: 'uncommon', color: '#4c6b3c' },
    ...{ desc: 'Keeps the fog off your face.', cat: 'Gear', w: 2, h: 2, weight: 0.1, max: 1, hpBonus: 5 },
    ...{ buy: 25, sell: 8 },
  },
  {
    ...{
      code: 'vest_1',
      name: 'Black Hoodie',
      slot: 'armor',
      rarity: 'common',
      color: '#5a6350',
      icon: 'hoodie',
    },
    ...{
      desc: 'Nobody saw you.',
      cat: 'Gear',
      w: 3,
      h: 3,
      weight: 0.7,
      max: 1,
      armor: 0.05,
      buy: 55,
      sell: 18,
    },
  },
  {
    ...{ code: 'climb_harness', name: 'Harness', slot: 'harness', rarity: 'rare', color: '#f58214' },
    ...{ desc: 'With a rope it takes you down any wall.', cat: 'Klettern', w: 2, h: 2, weight: 0.8, max: 1 },
    ...{ buy: 140, sell: 45 },
  },
  {
    ...{ code: 'climb_rope', name: 'Rope', rarity: 'common', color: '#d9c48a', buy: 20, sell: 6 },
    ...{ desc: 'Stays at the wall when you let go below.', cat: 'Klettern', w: 2, h: 2, weight: 0.5, max: 5 },
  },
];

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
    ...{ desc: 'Five litres.', cat: 'Vehicles', w: 2, h: 2, max: 1, weight: 0.8, buy: 18, sell: 5 },
  },
  {
    ...{ code: 'scooter_1', name: 'Scooter', vehicle: 'scooter', color: '#2ec4b6', rarity: 'rare' },
    ...{ desc: 'Folds up. Almost.', cat: 'Vehicles', w: 4, h: 3, max: 1, weight: 12, tank: 1, buy: 650 },
  },
  ...(
    [
      ['junk_can', 'Empty Spray Can', '#5c6b7a', 1, 2],
      ['junk_bottle', 'Empty Bottle', '#3f7d4e', 1, 2],
      ['junk_paper', 'Old Newspaper', '#dcd9cc', 2, 1],
      ['junk_battery', 'Used Battery', '#c98a2b', 1, 1],
      ['junk_wire', 'Copper Wire', '#b87333', 1, 1],
      ['junk_watch', 'Wristwatch', '#c9a24a', 1, 1],
    ] as const
  ).map(([code, name, color, w, h]) => ({
    ...{ code, name, color, w, h, desc: 'The trader takes it.', cat: 'Junk', rarity: 'common' },
    ...{ weight: 0.1, max: 10, sell: 3 },
  })),
];

/** The item catalogue; its order numbers colours and caps in strokes. */
export const ITEM_TYPES: readonly ItemType[] = [
  ...CANS,
  ...GOLD_CANS,
  ...CAPS,
  ...ROLLER_GEAR,
  ...MARKER_GEAR,
  ...STICKERS,
  ...WORN,
  ...OTHER,
];
