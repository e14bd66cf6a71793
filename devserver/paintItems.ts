/*
 * Builds the list of painting items by crossing a table of colours with the values of each product
 * line. Cans, buckets and inks get one item for each colour they come in, while caps, rollers,
 * bars and markers are written out or mapped from short rows. All of it is computed once, when the
 * module loads, and joined at the end into one list of 149 items. The tables are constants that
 * later ones read while loading, so the colours and the helpers have to stay above them.
 */
import type { ItemType } from '../app/game/items/itemTypes';

/** Word in item codes, name, colour. */
type Colour = readonly [word: string, name: string, color: string];

/**
 * The word becomes part of item codes, so changing one renames every item made from it, and a word
 * used twice would give two items the same code. It must not contain a space, because lists of
 * words are split there. A new row adds four cans, one in each line that takes the whole table;
 * Ultra cans, buckets and inks get it only when their own list names the word.
 */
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
  ['grey', 'Concrete Grey', '#7d8590'],
  ['cream', 'Facade Cream', '#efe3c2'],
  ['wine', 'Cellar Wine', '#7f1d3a'],
  ['coral', 'Neon Coral', '#ff6f5e'],
  ['gold', 'Brass', '#c79a3b'],
  ['mint', 'Hospital Mint', '#9fe8c6'],
  ['pine', 'Border Pine', '#14532d'],
  ['sky', 'Sky Blue', '#7cc4ff'],
  ['navy', 'Last Train Navy', '#172554'],
  ['lilac', 'Sunday Lilac', '#c4b5fd'],
  ['magenta', 'Riot Magenta', '#d41c5c'],
];

/**
 * Picks rows by whole words, so asking for 'pink' does not bring 'pine'. The result keeps the
 * table's order, not that of the words: the buckets ask for white first, yet bucket_black leads. A
 * word that is not in the table is passed over silently, and the list just comes out shorter.
 */
const colours = (words: string) => COLOURS.filter(([word]) => words.split(' ').includes(word));

/**
 * What a line adds to the values shared by all cans. The lead must be a word among the colours
 * given to the line; with any other, none of its cans would get a place on the shelf. It serves
 * only for this choice and does not end up in the items.
 */
interface CanLine extends Partial<ItemType> {
  /** The colour in the shop's window, and the place of the line on its first shelf. */
  lead: string;
  /**
   * Only the lead colour receives it, together with row 1; the other colours carry neither. The
   * lines below use 1 to 5 and the mirror can 6, so a new line needs a number of its own.
   */
  shopCol: number;
}

/** The same can in many colours. `*` in the code and the name stands for the colour. */
function cans(
  code: string,
  name: string,
  of: readonly Colour[],
  { lead, shopCol, ...values }: CanLine,
): ItemType[] {
  // Later spreads win, so a line can override the defaults: the pocket can turns the size of 1 by
  // 2 into 1 by 1, and the gold one lowers the maximum from 3 to 1. For 'zorar_*_ultra' in pink
  // this gives zorar_pink_ultra, named 'ZORAR Ultra Bubble Pink 750', in row 1 and column 5. Only
  // the first star in a text is replaced.
  return of.map(([word, colour, color]) => ({
    code: code.replace('*', word),
    name: name.replace('*', colour),
    ...{ color, cat: 'Spray cans', spray: 'can', w: 1, h: 2, max: 3 },
    ...(word === lead && { shopRow: 1, shopCol }),
    ...values,
  }));
}

/**
 * Four lines in all 26 colours, one in nine and a single can make 114 items. The last one does not
 * pass through the helper, so it has to state its category, kind, size, maximum and shelf place
 * itself. The small objects spread within an entry are merged into one flat item; they only group
 * the values.
 */
const CANS: readonly ItemType[] = [
  ...cans('can_*', 'RUZEV * 400', COLOURS, {
    ...{ desc: 'All-round can with even pressure. Covers in two passes.', rarity: 'common', maker: 'RUZEV' },
    ...{ canMl: 400, canBar: 7, canDensity: 1, canFlow: 0.8, weight: 0.08, buy: 12, sell: 4 },
    ...{ lead: 'red', shopCol: 1 },
  }),
  ...cans('pocket_*', 'RUZEV Pocket * 150', COLOURS, {
    ...{ desc: 'Fits in every sleeve and is empty before the train has left.', rarity: 'common' },
    ...{ maker: 'RUZEV', canMl: 150, canBar: 6, canDensity: 1, canFlow: 0.7, weight: 0.05, w: 1, h: 1 },
    ...{ buy: 6, sell: 2, lead: 'yellow', shopCol: 4 },
  }),
  ...cans('matt_*', 'BM Matt * 400', COLOURS, {
    ...{
      desc: 'Low pressure and a dry finish: for outlines that stay where they are put.',
      rarity: 'uncommon',
    },
    ...{ maker: 'Zirir & Ovover', canMl: 400, canBar: 4, canDensity: 1.3, canFlow: 0.6, weight: 0.08 },
    ...{ buy: 16, sell: 5, lead: 'cyan', shopCol: 2 },
  }),
  ...cans('gold_*', 'ZORAR Gold * 600', COLOURS, {
    ...{ desc: 'High pressure, thick paint: covers in one pass and drips when you linger.', rarity: 'rare' },
    ...{ maker: 'ZORAR', canMl: 600, canBar: 11, canDensity: 1.7, canFlow: 1.3, weight: 0.12, max: 1 },
    ...{ buy: 34, sell: 12, lead: 'gold', shopCol: 3 },
  }),
  ...cans(
    'zorar_*_ultra',
    'ZORAR Ultra * 750',
    colours('black white chrome red orange yellow lime blue pink'),
    {
      ...{ desc: 'What the fire brigade would paint with. Nothing covers faster.', rarity: 'epic', max: 1 },
      ...{
        maker: 'ZORAR',
        canMl: 750,
        canBar: 14,
        canDensity: 2,
        canFlow: 2.1,
        weight: 0.16,
        buy: 72,
        sell: 25,
      },
      ...{ lead: 'pink', shopCol: 5 },
    },
  ),
  {
    ...{ code: 'can_mirror', name: 'Mirror Chrome', rarity: 'legendary', color: '#e6edf5', maker: 'ZORAR' },
    ...{ desc: 'Twelve were ever filled. Shines like the window it is about to cover.', cat: 'Spray cans' },
    ...{ spray: 'can', canMl: 500, canBar: 12, canDensity: 2, canFlow: 1, w: 1, h: 2, weight: 0.1, max: 1 },
    ...{ buy: 240, sell: 90, shopRow: 1, shopCol: 6 },
  },
];

/** In the order in which strokes number them: new ones go to the end. */
const CAPS: readonly ItemType[] = (
  [
    ['skinny', 'Skinny Cap', 'Fine lines and details. Saves paint.', 3, 0.5, 'uncommon', '#e0e0e0', 6],
    ['medium', 'Medium Cap', 'For lines and areas alike.', 8, 1, 'common', '#ffb020', 4],
    ['fat', 'Fat Cap', 'A wide jet for large areas. Thirsty.', 20, 2.2, 'uncommon', '#ff4da6', 7],
    [
      'calligraphy',
      'Calligraphy Cap',
      'A flat jet: thick and thin lines in one stroke.',
      8,
      1.4,
      'epic',
      '#3dd6ff',
      28,
    ],
    [
      'needle',
      'Needle Cap',
      'Writes like a pen, as long as the hand is steady.',
      2,
      0.35,
      'rare',
      '#c6ff3d',
      15,
    ],
    ['astro', 'Astro Fat Cap', 'As wide as a forearm. Buy more paint.', 32, 3.4, 'rare', '#8c3cc8', 18],
  ] as const
).map(([word, name, desc, capSize, capFlow, rarity, color, buy]) => ({
  ...{ code: `cap_${word}`, name, desc, capSize, capFlow, rarity, color },
  ...{ cat: 'Caps', spray: 'cap', weight: 0.005, max: 10, buy, sell: Math.ceil(buy / 3) },
}));

/**
 * The `roller` value tells the three kinds apart, and each carries its own fields: rollers a
 * capacity, a time and a width, bars a length, buckets an amount of paint and its density. Only
 * the rollers name a slot. By the numbers, a bucket of 2,000 ml holds eight loads of the 250 ml
 * roller.
 */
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
  {
    ...{ code: 'bar_4', name: 'Long Telescope Bar', rarity: 'epic', color: '#f58214', maker: 'ZORAR' },
    desc: 'The second floor is yours.',
    ...{ roller: 'bar', barLen: 4, cat: 'Rollers', w: 1, h: 5, weight: 1.6, buy: 140, sell: 45 },
  },
  ...colours('white cream grey black orange yellow red green teal blue sky pink').map(
    ([word, name, color]): ItemType => ({
      ...{
        code: `bucket_${word}`,
        name: `RUZEV Wall Paint ${name}`,
        color,
        rarity: 'common',
        maker: 'RUZEV',
      },
      ...{
        desc: 'Two litres for the roller.',
        roller: 'bucket',
        canMl: 2000,
        canDensity: 1.2,
        cat: 'Rollers',
      },
      ...{ w: 2, h: 2, weight: 2.4, buy: 30, sell: 9 },
    }),
  ),
];

/**
 * Markers share the rollers' fields, with the width in centimetres: 8 mm is 0.8. They sell for a
 * third of the price rounded down, so 14 gives 4 and 32 gives 10, whereas caps round up and turn 7
 * into 3. The inks set neither size nor maximum and leave both to whatever reads the items.
 */
const MARKER_GEAR: readonly ItemType[] = [
  ...(
    [
      ['marker_8', 'Marker 8 mm', 0.8, 'common', 12, 14],
      ['marker_15', 'Marker 15 mm', 1.5, 'uncommon', 20, 19],
      ['marker_25', 'Mop 25 mm', 2.5, 'rare', 35, 32],
    ] as const
  ).map(([code, name, rollerWidth, rarity, rollerMl, buy]) => ({
    ...{ code, name, rollerWidth, rarity, rollerMl, maker: 'Zirir & Ovover', color: '#e8ecee' },
    desc: 'Writes on everything. Fill it with ink.',
    ...{ roller: 'marker', rollerSec: 180, slot: 'grenade', cat: 'Markers', w: 1, h: 2, weight: 0.05 },
    ...{ buy, sell: Math.floor(buy / 3) },
  })),
  ...colours('magenta black white chrome red yellow green blue violet gold').map(
    ([word, name, color]): ItemType => ({
      ...{ code: `ink_${word}`, name: `BM Ink ${name}`, color, rarity: 'uncommon', maker: 'Zirir & Ovover' },
      ...{ desc: 'Opaque alcohol ink for markers.', roller: 'ink', canMl: 60, canDensity: 1.4 },
      ...{ cat: 'Markers', weight: 0.07, buy: 9, sell: 3 },
    }),
  ),
];

/** Everything that paints, and what belongs to it. */
export const PAINT_ITEMS: readonly ItemType[] = [...CANS, ...CAPS, ...ROLLER_GEAR, ...MARKER_GEAR];
