/*
 * Furnishes four kinds of green block by writing objects into the site it is handed, with
 * coordinates counted from the block's middle at 0,0. Fixed pieces come from lay texts, where a
 * kind is followed by its x,z places and then by options for that whole line; scattered trees take
 * their places from site.chance(). Forest and camp share one random planting with a clearing of
 * their own size, then set their fixed pieces inside the wood. Village places houses instead and
 * ends by handing its site to seasonsInVillage.
 */
import { house } from './houses';
import { seasonsInVillage } from './seasons';
import type { Site } from './site';

/** Grass, paths, water and old trees. */
export function park(site: Site): void {
  const trees = ['oak', 'birch', 'tree', 'oak', 'pine'];
  // A try that fails a test below is dropped, not repeated, so 40 is the upper limit and the real
  // number of trees varies with the draws.
  for (let i = 0; i < 40; i++) {
    const x = -34 + site.chance() * 68;
    const z = -26 + site.chance() * 52;
    // The circle is centred on the pond laid at -16,12 below, with a radius of √70, about 8.4 m. A
    // tree drawn at -10,12 gives 36 and is dropped; one at -7,12 gives 81 and passes. If the pond
    // moves, this centre has to move with it.
    const onWater = (x + 16) ** 2 + (z - 12) ** 2 < 70;
    const onPath = Math.abs(x) < 3.5 || Math.abs(z) < 3.5;
    // Branches would hang through the walls that are there to be painted.
    const atWall = x > 15 && Math.abs(z + 22) < 3;
    if (!onWater && !onPath && !atWall) site.put(trees[i % 5], x, z, 0, { s: 0.85 + site.chance() * 0.4 });
  }
  site.lay(`
    gravel_path    0,-24 0,-16 0,-8 0,8 0,16 0,24
    gravel_path    -32,0 -24,0 -16,0 -8,0 8,0 16,0 24,0 32,0    turn 1
    ground_gravel  0,0                         y 0.01
    pond           -16,12
    pier           -10.6,12
    boat           -17,14                      s 0.8
    reeds          -20.4,9 -12,16.6 -19,16.4
    fountain       0,0                         s 0.8
    bush           -24,20 12,-10 22,8 -24,-16 8,20
    flowers        4,4 -4,-4 5,-5 -5,13 18,6 24,-12
    eu_bank        2.2,9 2.2,-9                turn 3
    eu_bank        -2.2,-14 -2.2,18            turn 1
    lamp_park      1.8,4 -1.8,-8 1.8,-18 -1.8,22 14,1.8 28,-1.8 -26,1.8
    picnic         14,14 20,16
    campfire       17,19
    cty_hof_wand   22,-22 30,-22
    eu_papierkorb  2.2,7.4 -2.2,-12.4
  `);
}

/** The quiet corner: small houses, gardens, a barn, the forest behind. */
export function village(site: Site): void {
  // Houses are 8 m deep, so these three reach from z 12 to 20. The middle one begins at x -4,
  // which puts hideout_door at -4.4,11.2 just past its corner, away from the back door at x -2.
  house(site.at(-20, 16), { width: 8, storeys: 1, wall: 'plaster' });
  house(site.at(2, 16), { width: 12, storeys: 2, wall: 'brick' });
  house(site.at(24, 16), { width: 8, storeys: 1, wall: 'brick', roof: 'sheet' });
  site.lay(`
    path           0,-20 0,-12 0,-4
    cabin          -24,-12                     turn 1
    barn           18,-16
    well           -6,-2
    carport_gable  13,17
    car_red        13,17                       turn 1
    eu_hecke       -30,26 -26,26 -14,26 -10,26 10,26 16,26 32,26
    fence          -10,12 -10,8 12,8 12,4      turn 1
    hay            24,-6 25.6,-6.4 24.6,-4.6
    haystack       28,-10
    tractor        10,-8                       turn 1
    flowers        -22,8 -18,9 2,8 5,7 22,8 -26,22 26,22
    tree           -32,4 -14,-20 8,-24 32,2 -8,14
    birch          -30,-22 8,2 30,10
    lamp_garden    -18,22 4,22 22,22
    scarecrow      -14,4
    log_pile       -20,-17
    firestation    -14,-8
    npc_crafter    -12,-10
    wheelbarrow    -17,7
    hideout_door   -4.4,11.2                   turn 2
  `);
  seasonsInVillage(site);
}

/** Trees around a clearing of this radius in metres. */
function woods(site: Site, clearing: number): void {
  const trees = ['pine', 'pine', 'tree', 'birch', 'oak', 'pine'];
  const below = ['fern', 'bush', 'rock', 'stump', 'grass_tall', 'bush_dead'];
  for (let i = 0; i < 90; i++) {
    const x = -36 + site.chance() * 72;
    const z = -28 + site.chance() * 56;
    // Dropped tries are not made up for, so a larger clearing also means fewer plants: 19 m takes
    // about 28 % of the 72 × 56 m drawn from, 9.5 m about 7 %.
    if (x * x + z * z < clearing * clearing) continue;
    // The first 66 tries are for trees, the last 24 for undergrowth, which keeps its normal size.
    if (i < 66) site.put(trees[i % 6], x, z, 0, { s: 0.8 + site.chance() * 0.7 });
    else site.put(below[i % 6], x, z);
  }
}

/** Trees on hills; somebody sleeps here. */
export function forest(site: Site): void {
  // The radius has to hold the whole layout below: its farthest piece, the tent at 5.6,-4.6, is
  // about 7.2 m from the fire.
  woods(site, 9.5);
  site.lay(`
    campfire       0,0
    camp_seats     0,2.6
    tent           -4,-2
    tent           5.6,-4.6                    turn 1
    camp_table     4,2
    log            2.4,-0.4                    turn 1
    loot_backpack  -2.5,0.8                    l 1
    camp_firewood  -5,3
  `);
}

/** A camp of many tents in a clearing. */
export function camp(site: Site): void {
  woods(site, 19);
  site.lay(`
    camp_tent_mil     -12,-7 -12,-2 -12,3
    camp_tent_mil     12,-7 12,-2                turn 2
    camp_tent_medic   12,3                       turn 2
    bonfire           0,0
    camp_bench        -4,-4 4,-4 -4,5 4,5
    camp_stove        -5,-10
    camp_table        -2.6,-10
    camp_water        -7,-10.4
    camp_supplies     0.6,-11
    camp_rack         3.8,-11
    camp_radio        7,-10.6
    camp_generator    9.6,-11
    camp_board        -5,11                      turn 2
    camp_laundry      -13,8
    camp_firewood     -8.6,8.6
    camp_cart         -7,6.6                     turn 1
    camp_cot          8.6,7 10,7 11.4,7
    camo_net          9.4,8.4
    camp_sandpost     -3.6,15 3.6,15             turn 2
    camp_dumpster     14.6,-11                   turn 3
    camp_vending      7,-7.6                     turn 3
    flag_pole         0,13
    watchpost         -12,13
    truck_mil         14.6,14.4                  turn 1
    work_light        -8,-7 8,9
    string_lights     -3,-7.6 3,-7.6
    loot_medic        9.4,4.6                    l 3
    loot_mil          2,-9.6                     l 3
    loot_crate        -9,-9                    l 1
  `);
}
