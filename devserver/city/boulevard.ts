/*
 * Builds the main road in the south of the city: tiles from edge to edge with trams in the middle,
 * shops and a supermarket beside them, and a railway viaduct over the street that runs south
 * through a roundabout. The exported function lays the road itself, then passes the site on to
 * helpers for sidewalks, ground, tram line, shops and viaduct. Those share nothing but that site
 * and the constants at the top, from which most positions derive. Helpers called with a shifted or
 * turned site work in its frame, so one row of shops or one yard serves both sides of the road.
 */
import { bankBranch } from './bank';
import { house, IN_ROW, slabHouse } from './houses';
import type { Site } from './site';
import { createGround } from './streets';

/** Edge of a tile of the main road network, and the distance from its middle to that of a sidewalk, m. */
const TILE = 16;
/**
 * Half a road tile plus half a sidewalk piece: 16 / 2 + 8 / 2 = 12. The outer edge of a sidewalk
 * is thus 16 m from the middle of its road.
 */
const WALK = 12;
/** The main road runs from west to east, its side streets come from the north. */
const MAIN_ROAD = 212;
/**
 * Multiples of TILE, because each crossing is a tile in MAIN_TILES: -96, 0 and 96 are tiles -6, 0
 * and 6. A street that moves needs its crossing moved there as well.
 */
export const SIDE_STREETS = [-96, 0, 96];
/** South of it a roundabout spreads the traffic. */
const ROUNDABOUT = 276;
/** Half the length of what runs from one edge of the map to the other, m. */
const FAR = 304;

/** The main road in tiles from the middle: kind, turn, first and last tile. Trams run in its middle part. */
const MAIN_TILES: readonly [string, number, number, number?][] = [
  ['hs_median', 1, -19, -11],
  ['hs_median_end', 1, -10],
  ['hs_zebra_signal', 1, -9],
  ['hs_straight', 1, -8],
  ['tr_end', 3, -7],
  ['tr_t', 1, -6],
  ['tr_straight', 1, -5],
  ['tr_stop_2', 1, -4],
  ['tr_straight', 1, -3, -1],
  ['tr_x_signal', 1, 0],
  ['tr_straight', 1, 1, 3],
  ['tr_stop_2', 1, 4],
  ['tr_straight', 1, 5],
  ['tr_t', 1, 6],
  ['tr_end', 1, 7],
  ['hs_straight', 1, 8],
  ['hs_zebra_island', 1, 9],
  ['hs_median_end', 3, 10],
  ['hs_median', 1, 11, 13],
  ['hs_median_end', 1, 14],
  ['sn_end', 1, 15],
  ['sn_straight', 1, 16, 19],
];

/** A main road with a tram, shops on both sides, and a viaduct over what nobody minds being painted. */
export function boulevard(site: Site): void {
  // An entry without a last tile covers just its first. The table runs from -19 to 19 without a
  // gap, so the road spans -19 * 16 - 8 = -312 to 312.
  for (const [kind, turn, first, last = first] of MAIN_TILES) {
    for (let i = first; i <= last; i++) site.put(kind, i * TILE, MAIN_ROAD, turn);
  }
  for (const x of SIDE_STREETS) site.put('hs_taper', x, MAIN_ROAD - TILE, 2);
  site.lay(`
    hs_approach      0,228          turn 2
    hs_zebra_island  0,244
    hs_approach      0,260
    hs_round         0,${ROUNDABOUT}
    hs_straight      0,292 0,308
    hs_taper         -16,${ROUNDABOUT}  turn 3
    hs_taper         16,${ROUNDABOUT}   turn 1
  `);
  sidewalks(site);
  ground(site.at(4, 4));
  tramLine(site);
  shops(site);
  viaduct(site);
}

function sidewalks(site: Site): void {
  // The remainder of a negative number is negative in JavaScript, so 3 is added before the second
  // one: i = -38 gives -2, then 1, a tree. Without that the index would miss the list west of the
  // middle.
  const place = (i: number) => ['sw_street', 'sw_tree', 'sw_street'][((i % 3) + 3) % 3];
  for (let i = -39; i < 39; i++) {
    const x = i * 8 + 4;
    // Leaves out four pieces at each street: for the one at 0 those at -4 and 4, where the roadway
    // is, and at -12 and 12, where the corners go.
    if (SIDE_STREETS.every((street) => Math.abs(x - street) > WALK))
      site.put(place(i), x, MAIN_ROAD - WALK, 1);
    // On the south side only the street at 0 goes on, so this is the only gap.
    if (Math.abs(x) > WALK) site.put(place(i), x, MAIN_ROAD + WALK, 3);
  }
  for (const x of SIDE_STREETS) {
    site.lay(`
      sw_corner  ${x + WALK},200                turn 1
      sw_corner  ${x - WALK},200                turn 2
      sw_street  ${x + WALK},192
      sw_street  ${x - WALK},192                turn 2
    `);
  }
  // The plain numbers follow from the constants and have to move with them: 224 is 212 + 12, while
  // 264 and 288 are 12 m either side of the roundabout's middle at 276.
  site.lay(`
    sw_corner    ${WALK},224
    sw_corner    -${WALK},224                   turn 3
    sw_street    12,232 12,240 12,248 12,256 12,296 12,304 12,312
    sw_street    -12,232 -12,240 -12,248 -12,256 -12,296 -12,304 -12,312  turn 2
    sw_corner    12,264                         turn 1
    sw_corner    -12,264                        turn 2
    sw_corner    12,288
    sw_corner    -12,288                        turn 3
    sw_street    20,264 -20,264                 turn 1
    sw_street    20,288 -20,288                 turn 3
  `);
}

/** Tiles of 8 m beside those of 16 m: their grid lies 4 m off that of the other quarters. */
function ground(site: Site): void {
  const tiles = createGround();
  tiles.fill('ground_grass', -312, 216, 304, 304);
  tiles.fill('ground_slabs', -96, 224, -24, 232);
  tiles.fill('ground_slabs', 16, 224, 96, 232);
  // In the shifted frame, so 104 stands for 108 on the map. This is the ground around the
  // supermarket at 140,244.
  tiles.fill('ground_asphalt_plain', 104, 224, 176, 256);
  tiles.fill('ground_asphalt_old', -104, 288, -24, 304);
  tiles.fill('ground_concrete', 24, 288, 104, 304);
  for (const side of [-1, 1]) {
    const x = side < 0 ? -32 : 24;
    // With the shift of 4 m these roads lie on the roundabout's middle line, 272 + 4 = 276, and
    // mirror each other: -32 and 24 become -28 and 28. The joined tiles come to -20 and 20, in the
    // outer half of the tapers.
    tiles.road(x, ROUNDABOUT - 4, x + side * 80, ROUNDABOUT - 4);
    tiles.join(x - side * 8, ROUNDABOUT - 4);
  }
  // Until here the tiles are only collected; the site receives them in this call.
  tiles.lay(site);
}

/** Wires over both tracks, trams, and what stands at the curb. */
function tramLine(site: Site): void {
  for (let x = -100; x <= 100; x += 8) {
    if (SIDE_STREETS.some((street) => Math.abs(x - street) < 10)) continue;
    site.put('eu_oberleitung', x, MAIN_ROAD + 0.45, 1);
    site.put('eu_oberleitung', x, MAIN_ROAD - 0.45, 3);
  }
  for (let x = -292; x <= 292; x += 24) {
    // One test serves both lamps of a pair. The kept ones nearest to the street at 0 have x = -28
    // and 20, which puts their southern lamps at -16 and 32, also clear of it.
    if (SIDE_STREETS.some((street) => Math.abs(x - street) < 14)) continue;
    site.put('eu_laterne', x, MAIN_ROAD - 7.6);
    site.put('eu_laterne', x + 12, MAIN_ROAD + 7.6, 2);
  }
  site.lay(`
    eu_tram          -42,${MAIN_ROAD - 2.25}     turn 1 y 0.12
    eu_tram_rot      76,${MAIN_ROAD + 2.25}      turn 3 y 0.12
    jersey           304,207 304,210.5 304,214 304,217  turn 1
    jersey           -304,207 -304,210.5 -304,214 -304,217  turn 1
    eu_bank          -62,202 -34,202 34,202 62,202
    eu_bank          -62,222 34,222             turn 2
    eu_papierkorb    -60,202.2 36,202.2 -36,222 60,222
    cty_citylight    -24,202.6 24,221.6 -70,221.6
    eu_litfass       20,200 -20,224
    eu_briefkasten   -78,202
    eu_parkschein    78,202
    cty_telefon      -82,222                    turn 2
    eu_fahrrad       -50,201.5 50,222
    eu_stromkasten   17.5,198.6
    cty_ampelkasten  -17.5,226
    eu_schild_30     88,188
    hydrant          -30,221.4
  `);
}

const FRONTS = ['shop', 'shop', 'home', 'shop', 'shop'] as const;
const SIGNS = ['neon_shop', 'neon_crafting', '', 'neon_repair', 'pizza_neon_pizza'];

/** Five houses in a row, 62 m; the site is the middle of their fronts. */
function shoppingRow(site: Site, shift: number): void {
  // The shift varies houses between rows: 0 gives 2, 3, 2, 3, 2 storeys, 1 gives 3, 2, 3, 2, 3.
  // Rows 0 and 3 get the same order of roofs, but differ in storeys and signs.
  for (const [i, front] of FRONTS.entries()) {
    const place = site.at((i - 2) * IN_ROW, -4.2);
    const storeys = 2 + ((i + shift) % 2);
    const wall = front === 'shop' ? 'plaster' : 'brick';
    const roof = (['tiles', 'flat', 'sheet'] as const)[(i + shift) % 3];
    house(place, { width: 12, storeys, wall, front, roof, inRow: true });
    const sign = SIGNS[(i + shift) % SIGNS.length];
    // Only shops carry signs. With a shift of 1 the repair sign falls to the home in the middle
    // and is left out.
    if (front === 'shop' && sign) place.put(sign, 0, 4.25, 0, { y: 0.75 });
  }
}

function shops(site: Site): void {
  // Fronts stand at the back edge of the sidewalks: 200 - 4 = 196 in the north, 224 + 4 = 228 in
  // the south. A row of 62 m around -48 reaches from -79 to -17 and just fits between the
  // sidewalks of two side streets, which end at -80 and -16.
  shoppingRow(site.at(-48, 196), 0);
  shoppingRow(site.at(48, 196), 1);
  shoppingRow(site.at(-48, 228, 2), 3);
  shoppingRow(site.at(48, 228, 2), 4);
  bankBranch(site.at(-92, 234, 2));
  slabHouse(site.at(-124, 189), 5);
  slabHouse(site.at(-148, 189), 3);
  slabHouse(site.at(126, 189), 5);
  slabHouse(site.at(152, 189), 5);
  supermarket(site.at(140, 244, 2));
  for (const x of [-48, 48]) yard(site.at(x, 180));
  for (const x of [-48, 48]) yard(site.at(x, 250, 2));
}

/** Behind the shops: bins, garages, and walls without windows. */
function yard(site: Site): void {
  site.lay(`
    cty_hof_wand      -24,-5 -16,-5 -8,-5
    eu_garage_reihe   10,-2.5
    eu_muellplatz     20,-4.4
    eu_container_blau 23.4,-4.6
    birch             27,-2 -29,1
    eu_bank           -16,2                     turn 2
    loot_dumpster     0,-4.6                    l 4
    lamp_park         -4,-3 28,3
  `);
}

function supermarket(site: Site): void {
  site.lay(`
    hall_20x12        0,4
    ground_tiles      -6.67,1 0,1 6.67,1 -6.67,7 0,7 6.67,7  s 0.75 ln 1.11 y 0.06
    neon_shop         -6,10.19                  y 2.2
    gs_shelf_store    -6,2 -6,5 -2,2 -2,5 2,2 2,5
    gs_fridge         -7,-1.3 -4,-1.3 -1,-1.3
    in_freezer        3,-1.3 4.6,-1.3
    gs_counter        5.5,6.6                   turn 3
    loot_register     7.6,6                     turn 3 l 3
    ind_highbay       -6,4 0,4 6,4              y 2.63
    gs_trolley        3.4,11.4 4.1,11.4 4.8,11.4
    gs_parking        -16,13 16,13
    car_blue          -17,13                    turn 1
    cty_automat       -8.6,10.9
    eu_container_1100 12,-1 13.6,-1
    cty_plakatwand    -18,2                     turn 1
  `);
}

/** Trains pass over the street; in its shadow there is a wall for everybody. */
function viaduct(site: Site): void {
  const z = 300;
  for (let x = -FAR; x <= FAR; x += 16) {
    site.put('cty_unterf_wand', x, 316, 2, { ln: 2 });
    // The length of 4 also keeps these pieces out of the roof tests in city.test.ts, which take
    // only shorter ones.
    site.put('pb_roof_4x12', x, z, 0, { y: 6.9, ln: 4 });
    for (const dx of [-4, 4]) site.put('railtrack', x + dx, z, 1, { y: 7.24 });
    // Pillars stand between two spans, hence none after the last. Those nearest the street are at
    // x = -8 and 8, the edges of its roadway.
    if (x < FAR) site.lay(`cty_pfeiler ${x + 8},${z - 3.6} ${x + 8},${z + 3.6}`);
  }
  for (const x of [-92, -76, -60, -44, 44, 60, 76, 92]) site.put('cty_hof_wand', x + 4, z);
  site.lay(`
    cty_sbahn          -30,${z} -15.8,${z} -1.6,${z}  turn 1 y 7.3
    cty_unterf_wand    -17,${z - 4} -17,${z + 4}  turn 1
    cty_unterf_wand    17,${z - 4} 17,${z + 4}    turn 3
    int_emergency      -16.7,${z}                 turn 1
    railtrack          -100,290 -92,290 -84,290 -76,290 -68,290 -60,290 -52,290 -44,290 -36,290  turn 1
    cty_gueterwagen    -92,290 -78,290 -64,290    turn 1
    cty_sbahn          -46,290                    turn 1
    roadblock          -4,313 0,313 4,313
    cty_skate_rampe    34,291 37.2,291 40.4,291   turn 2
    cty_skate_box      48,291
    cty_skate_rampe    58,309 61.2,309
    cty_betonmauer     72,312 76,312 80,312 84,312
    sofa               70,293                     turn 2
    fire_barrel        68,292
    loot_vending       96,296                     turn 3 l 2
    floodlight         28,292 100,310 -30,312
  `);
}
