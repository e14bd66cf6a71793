import type { Site } from './site';

/** Halls, containers and wagons: the walls nobody minds being painted. */
export function worksYard(site: Site): void {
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
    cty_gueterwagen       24,-4 24,9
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
    npc_mechanic          -12,-12
    garage_zone           -8,-10
    in_workbench          -28,-20.6
    in_toolcart           -24,-19
    loot_toolcabinet      -26,-20.8               l 4
    loot_crate_big        1,-22 8,-21             l 4
    work_light            -14,-4
  `);
}

/** The hall of fame: legal walls, ramps, and somebody is always there. */
export function hallOfFame(site: Site): void {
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
  `);
}

/** Fuel, a car wash, a bus stop. */
export function fuelStation(site: Site): void {
  site.lay(`
    gs_canopy       -18,2
    gs_island       -20,2 -15,2
    gas_pump        -20,1 -20,3 -15,1 -15,3    turn 1
    fuel_zone       -17.5,2
    gs_shop         -18,-16
    gs_sign         -30,20
    gs_carwash      2,-16                      turn 1
    gs_airpump      -28,-6
    gs_tank_lids    -8,8
    gs_parking      -30,-14 -30,-6
    car_blue        -30,-15                    turn 1
    cty_transporter 4,2
    cty_bushalt     -4,24
    cty_bus         14,14                      turn 1
    helipad         24,-14
    fuel_zone_heli  24,-14
    heli_lights_4   24,-14
    fence_high      33,-22 33,-18 33,-14 33,-10 33,-6  turn 1
    cty_plakatwand  30,22                      turn 2
    verge_trees     32,8 32,16                 turn 2
    floodlight      14,-6
    loot_vending    -12.5,-12                  l 2
    eu_papierkorb   -12,-10
  `);
}
