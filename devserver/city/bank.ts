import type { Site } from './site';

/**
 * A bank with its hall and, behind it, the open vault. The site is the middle of the building. Whoever lands on the roof
 * stands on slabs inside it: a building that one walks into has no body over its rooms.
 */
export function bank(site: Site): void {
  site.lay(`
    bk_building          0,0
    ground_marble        -2.85,0 2.85,0         ln 0.71 y 0.01
    npc_banker           3.4,0.3
    bk_counter           -3.6,1.6
    bk_chair_office      -4.6,0.6 -2.7,0.6
    bk_secgate           0,0.3
    bk_stanchion         3.5,1.9
    bk_ticket            1.9,3.9                turn 2
    bk_waitbench         5.3,2.9                turn 3
    bk_plant             5.1,-0.6 -5.1,3.6 5.1,3.8
    bk_clock             -5.45,2.7              turn 1
    int_tube_ok          -3.5,2 3.5,2 -3,-3 3,-3  y 1.58
    bk_vault_door_open   0,-1.5
    bk_deposit_wall      -4.2,-1.5 4.2,-1.5
    wall_int             -4.2,-1.6 4.2,-1.6     ln 0.75 y 1.02
    bk_deposit_wall      -4,-3.95 4,-3.95
    bk_gold_pallet       -2,-3.3 2.1,-3.4
    bk_cash_pallet       0,-3.5
    bk_safe              -5.2,-2.6              turn 1
    bk_money_cart        4.9,-3.4
    bk_money_bags        3.4,-2.7
    bk_cash_case         -3.4,-2.8
    loot_safe            -4.2,-3                l 4
    etage_slab           0,-3 0,0.4 0,3.8       s 0.85 ln 3.4 y 4.206
  `);
}

/** The small branch of a shopping street: a room with a desk, cash machines outside. */
export function bankBranch(site: Site): void {
  site.lay(`
    bk_building_s        0,0
    ground_granite       0,0                    s 0.74 ln 1.33 y 0.015
    bk_desk              -2.3,-1.2
    bk_chair_office      -2.3,-2.1
    bk_waitbench         3.5,0.6                turn 3
    bk_stockboard        1.9,-2.7
    bk_logo_coin         -2,-2.84
    bk_plant             3.3,-2.2 -3.3,2.1
    bk_ticket            1.9,2.2                turn 2
    int_tube_ok          -2,0 2,0               y 1
    bk_atm_booth         6.8,1.6
    bk_pylon             -6.2,4.6
    bk_bollard           -1.6,5.4 1.6,5.4
    bk_truck             6.6,-4                 turn 1
    etage_slab           0,-1.7 0,0 0,1.7       s 0.72 ln 2.8 y 3.602
  `);
}
