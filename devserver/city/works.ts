/*
 * Fills three blocks, each from a single text plan in metres from the block's middle. No random
 * numbers are drawn, so a block comes out the same each time. A plan has no groups: what stands
 * in, on or under something else is tied to it by its coordinates alone and must be moved along by
 * hand. Ids follow the order of lines and places, so a new line changes the ids of what comes
 * after it in the area.
 */
import type { Site } from './site';

/** Halls, containers and wagons: the walls nobody minds being painted. */
export function worksYard(site: Site): void {
  // Two tracks run from back to front in steps of 8 m, at x 24 and x 16; the wagons share those x
  // values and leave the rails if only one side is changed. The three slabs at y 4.506 lie 2.4 m
  // apart around the warehouse's middle at 4,-20 and make one upper floor there.
  site.lay(`
    hall_20x12            -22,-16
    warehouse             4,-20
    rolltor_open          4,-16
    silo                  18,-22
    tank_cyl              26,-20
    water_tower           32,-12
    cty_container_stapel  -26,4 -18,4
    container             -26,8 -18,8
    container_green       -22,12
    container_yellow      -14,12
    railtrack             24,-12 24,-4 24,4 24,12 24,20 16,-4 16,4 16,12
    cty_gueterwagen       24,-4 24,10
    cty_sbahn             16,4
    cty_unterf_wand       -28,22 -20,22 -4,22 4,22 12,22  turn 2
    fence_high            -34,-10 -34,-6 -34,-2 -34,2 -34,6 -34,10  turn 1
    floodlight            -8,0 10,12
    pallets               -2,-8 0,-7.5 8,-9
    barrel                12,-12 13,-12 12.4,-13
    ibc_tank              10.5,-12
    forklift              2,-6                    turn 1
    cable_drum            -6,-2 -5,0
    cty_lkw_koffer        -6,8                    turn 1
    cty_mulde             4,14
    npc_mechanic          -10.6,-12
    garage_zone           -8,-10
    in_workbench          -28,-20.6
    in_toolcart           -24,-19
    loot_toolcabinet      -26,-20.8               l 4
    loot_crate_big        1,-22 8,-21             l 4
    work_light            -14,-4
    etage_slab            4,-22.4 4,-20 4,-17.6   s 0.85 ln 3.5 y 4.506
  `);
}

/** The hall of fame: legal walls, ramps, and somebody is always there. */
export function hallOfFame(site: Site): void {
  // The walls along the edges face inwards: turn 0 at the back, 2 at the front, 1 on the left, 3
  // on the right. The front row leaves out x -4 and 4, and the scooters stand in that opening. The
  // ramps at z -14 and z -2 face each other across the boxes at z -8, and the footbridge at x 10
  // runs midway between the pillars at 6 and 14.
  site.lay(`
    cty_hof_wand       -28,-22 -20,-22 -12,-22 -4,-22 4,-22 12,-22 20,-22 28,-22
    cty_hof_wand       -28,21 -20,21 -12,21 12,21 20,21 28,21      turn 2
    cty_unterf_wand    -34,-14 -34,-6 -34,2 -34,10                 turn 1
    cty_brandmauer     33,-10 33,-2                                turn 3
    cty_gueterwagen    0,12                                        turn 1
    cty_container_stapel -20,6
    cty_container_gruen  -20,10
    cty_skate_rampe    -22,-14 -18.8,-14 -15.6,-14
    cty_skate_rampe    -22,-2 -18.8,-2                             turn 2
    cty_skate_box      -20,-8 -12,-8
    cty_pfeiler        6,-12 14,-12 6,-2 14,-2
    cty_fussgaengerbr  10,-12 10,-2
    floodlight         -26,0 26,8
    eu_bank            -4,-8 -4,-4                                 turn 1
    sofa               24,4                                        turn 3
    fire_barrel        22,5
    tires              -8,-15 -7.2,-15 -25,-15
    dumpster           26,15                                       turn 2
    loot_vending       -8,17                                       turn 2 l 2
    tree               30,14 -30,16
    vspawn_scooter     -2,22 0,22                                  turn 2
    floodlight         0,-17 18,16                                 turn 2
  `);
}

/** Fuel, a shop, a car wash, a workshop, a place to land. */
export function fuelStation(site: Site): void {
  // Each canopy is the middle of a group: islands 3 m to its left and right, pumps 1 m behind and
  // in front of each island's line, and a fuel zone on the same spot. For the canopy at -12,8 that
  // gives islands at x -15 and -9 and pumps at z 7 and 9, raised by 0.2. The shop at -8,-10 is put
  // together likewise, with its floor at y 0.06 and its roof at y 3.21.
  site.lay(`
    gs_canopy       -12,8 -1,8
    gs_island       -15,8 -9,8 -4,8 2,8
    gas_pump        -15,7 -15,9 -9,7 -9,9 -4,7 -4,9 2,7 2,9  turn 1 y 0.2
    fuel_zone       -12,8 -1,8
    gs_shop         -8,-10
    ground_tiles    -8,-10                     s 0.7 ln 1.38 y 0.06
    roof_flat       -8,-10.09                  s 0.78 ln 1.27 y 3.21
    gs_shelf_store  -8.6,-9.6                  turn 1
    gs_fridge       -7.6,-12.2
    loot_register   -4.9,-10.8                 turn 2 l 3
    int_tube_ok     -9.5,-10 -6.5,-10          y 0.6
    neon_open       -13.6,-7
    gs_trolley      -12.6,-5.6 -13.3,-5.6
    gs_jerrycans    -3.2,-6.2                  l 5
    loot_vending    -3.2,-8.6                  turn 1 l 2
    cty_automat     -3.2,-10                   turn 1
    eu_papierkorb   -11,-6 -6.6,3.6
    gs_airpump      6,3
    gs_tank_lids    9,12
    gs_sign         -24,22
    gs_carwash      -24,-8
    gs_parking      -22,4                      turn 1
    car_blue        -22,2.6
    gs_parking      4,-20 -4,-20 -12,-20
    car_grey        -4.9,-20 -13,-20           turn 1
    cty_transporter 5.2,8
    gs_tanker       10,16
    garage          8,-10
    gs_lift         14,-8.6
    neon_repair     8,-7.31                    y 0.9
    in_workbench    8,-12
    in_toolcart     6,-11.4                    turn 1
    in_tire_stack   10.2,-11.8 10.2,-10.9
    loot_toolcabinet 5.6,-10                   turn 1 l 4
    gs_tank_small   15,-20
    gs_oil          14,-5 -12.4,10
    cty_bushalt     -4,24
    cty_bus         16,5                       turn 1
    helipad         26,-14                     y 0.02
    fuel_zone_heli  26,-14
    heli_lights_4   26,-14
    fence_high      33,-22 33,-18 33,-14 33,-10 33,-6  turn 1
    eu_hecke        -30,-26 -26,-26 -22,-26 -18,-26 -14,-26 -10,-26 -6,-26 -2,-26 2,-26 6,-26 10,-26
    cty_plakatwand  30,22                      turn 2
    tree            31,12 28,17 -32,-18
    floodlight      14,-6 -30,12
    gas_pump        20,-14                     turn 1
    etage_slab      8,-11.45 8,-10 8,-8.55     s 0.58 ln 2.6 y 2.802
  `);
}
