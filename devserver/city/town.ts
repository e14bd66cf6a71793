/*
 * Furnishes city blocks of several kinds, each on a Site whose zero is the block's middle.
 * Buildings go up first, through child sites whose turn decides where their fronts look; a text
 * plan then adds what stands around them, in the block's own frame. Child sites share the block's
 * id counter and random sequence, so call order matters: a piece put in between gives new ids to
 * all that follows in the same area.
 */
import { bank } from './bank';
import { house, IN_ROW, slabHouse } from './houses';
import { seasonsOnSquare } from './seasons';
import type { Site } from './site';

// Blocks between the streets are 72 m wide and 56 m deep, planned from their middle.

/** Old houses along every street, with a yard behind whose walls invite to paint. */
export function oldTown(site: Site): void {
  const walls = ['plaster', 'brick'] as const;
  const roofs = ['tiles', 'tiles', 'sheet', 'flat'] as const;
  // Centres `count` houses on x,z. The first at() turns the frame, so the second steps along the
  // street whatever the direction: five houses stand at -2 to 2 times IN_ROW, two at half an
  // IN_ROW to either side.
  const row = (x: number, z: number, turn: number, count: number) => {
    for (let i = 0; i < count; i++) {
      // A row of five has shops at i = 1 and 4, a row of two at i = 1. Shops are always plaster;
      // for the others i + turn decides, which at turn 0 leaves brick to i = 3 alone.
      const shop = i % 3 === 1;
      house(site.at(x, z, turn).at((i - (count - 1) / 2) * IN_ROW, 0), {
        width: 12,
        storeys: 2 + Math.floor(site.chance() * 2),
        wall: shop ? 'plaster' : walls[(i + turn) % 2],
        front: shop ? 'shop' : 'home',
        roof: roofs[Math.floor(site.chance() * 4)],
        inRow: true,
      });
    }
  };
  row(0, 24, 0, 5);
  row(0, -24, 2, 5);
  row(32, 0, 1, 2);
  row(-32, 0, 3, 2);
  site.lay(`
    cty_hof_wand        -8,8 0,8 8,8            turn 2
    cty_hof_wand        -8,-8 0,-8 8,-8
    container           -21,0                   turn 1
    container_b         -21,1.2                 turn 1 y 2.6
    ground_grass        -16,-12 -8,-12 0,-12 8,-12
    tree                -13,-12 12,-13 23,4
    birch               -4,-13 4,-11.4
    eu_hecke            -8,-15.6 0,-15.6 8,-15.6
    eu_container_1100   19,-12 20.6,-12
    eu_tonnen           20,12                   turn 2
    eu_bank             20,-2                   turn 3
    eu_garage_zu        14,14                   turn 2
    eu_fahrrad          -20,13
    fire_barrel         4,0
    pallets             6,1.2 2,1.5
    sofa                4,-2.4
    scaffold            -14,-6.6
    cty_tischtennis     -10,1.5
    loot_toolbox        12,6.5                  l 4
    loot_dumpster       23,-12                  l 4
    streetlight         -14,0 14,0
  `);
}

/** The square: bank, pizzeria, shops, benches under trees. People start here. */
export function marketSquare(site: Site): void {
  house(site.at(29, -4, 3), { width: 12, storeys: 3, wall: 'brick', front: 'shop' });
  house(site.at(29, IN_ROW - 4, 3), { width: 12, storeys: 2, wall: 'plaster', roof: 'flat' });
  house(site.at(-29, -4, 1), { width: 12, storeys: 3, wall: 'brick', roof: 'sheet' });
  pizzeria(site.at(-29, 10, 1));
  bank(site.at(-22, -20));
  // The zone walls close a rectangle from x -34 to 34 and z -26 to 26. Their length factors keep
  // its proportions, 17 to 13 as 68 to 52, so moving one pair calls for a new `ln` on the other.
  site.lay(`
    bk_atm              -13.8,-16.4
    bk_flagpole         -14,-13.5 -30,-13
    eu_laden_baeckerei  -7,-22
    eu_laden_apotheke   2,-22
    eu_laden_doener     10.5,-22
    eu_laden_spaeti     18,-22
    cty_denkmal         0,0
    fountain            0,13
    oak                 -10,-8 10,-8 -10,8 10,8
    eu_bank             -10,-5.8 10,-5.8
    eu_bank             -10,5.8 10,5.8 -3.4,13 3.4,13  turn 2
    eu_pflanzkuebel     -4,-4 4,-4 -4,4 4,4 -14,0 14,0
    lamp_park           -16,4 16,4 -6,-14 6,-14 -5,20 5,20
    eu_litfass          -14,21 16,22
    cty_kiosk           17,13                   turn 3
    cty_telefon         13,-13.5
    cty_citylight       -12,17
    cty_stadtplan       9,21
    eu_fahrrad          -8,-14.5 21,-14
    eu_papierkorb       -8,-5 8,-5 8,5.4 -6,17
    eu_ubahn            16,2                    turn 3
    npc_trader          19.5,-15.5
    trade_station       23,21                   turn 2
    spawn_pt            0,6.5                   s 2
    spawn_new           5,18                    s 1.5
    vspawn_scooter      -10,23 -8,23 -6,23      turn 2
    zone_wall           0,-26 0,26              ln 17
    zone_wall           -34,0 34,0              turn 1 ln 13
  `);
  // Comes last so that the square's own pieces take their ids first, and a change to the seasonal
  // plan leaves those as they are.
  seasonsOnSquare(site);
}

/**
 * Everything here is in the pizzeria's frame and moves with it. On the square it has turn 1 at
 * -29,10, so the scooter place -1,8.5 ends up at -20.5,11.
 */
function pizzeria(site: Site): void {
  house(site, { width: 12, storeys: 2, wall: 'plaster', front: 'shop' });
  site.lay(`
    pizza_awning         -4,4.2 4,4.2
    pizza_neon_text      0,4.25                  y 1.6
    pizza_board          3,6
    pizza_oven           0,-1.2
    pizzeria             3,1.5
    pizza_table          -4,7 4.5,7.4
    vspawn_pizza_scooter -1,8.5 1,8.5
  `);
}

/** Houses of concrete panels around a green with a place to play. */
export function estate(site: Site): void {
  // The turns make all four houses face the green: front, front, left and back.
  slabHouse(site.at(-22, -18), 5);
  slabHouse(site.at(4, -18), 5);
  slabHouse(site.at(26, 4, 3), 3);
  slabHouse(site.at(-22, 18, 2), 5);
  site.lay(`
    cty_basketball        6,4
    cty_tischtennis       -12,0
    cty_betonmauer        -2,10 2,10 6,10 10,10    turn 2
    cty_betonmauer_nied   -24,-4 -20,-4 -16,-4
    eu_muellplatz         14,-6                    turn 2
    birch                 -30,2 -4,2 14,16 0,20 16,22 -6,-4
    bush                  -28,4 12,18 4,22 -8,6
    flowers               -26,1 -14,4 12,13
    eu_garage_reihe       8,23                     turn 2
    eu_bank               -6,6 -16,3               turn 2
    lamp_park             -8,4 14,0 -24,4
    car_grey              20,22                    turn 1
    camp_laundry          -26,5
    eu_stromkasten        15,-11
  `);
}

/** The university and its lawns. */
export function campus(site: Site): void {
  slabHouse(site.at(24, -8, 3), 3);
  // The police are never far.
  house(site.at(28, 20), { width: 8, storeys: 1, wall: 'plaster', roof: 'flat' });
  // The jail spawn belongs to the small house at 28,20, two metres left of and behind its middle,
  // but is written in the campus frame: move both together. The benches face each other across the
  // slabs at x -8, 4.6 m to either side.
  site.lay(`
    jail_spawn       26,18
    beacon_blue      23,24.6
    vspawn_scooter   -2,24 -4,24                      turn 2
    eu_uni           -8,-12
    ground_slabs     -16,4 -8,4 0,4 -8,12 -8,20
    eu_fahrrad       -18,3 -14,3 4,3
    eu_bank          -12.6,12 -12.6,18                turn 1
    eu_bank          -3.4,12 -3.4,18                  turn 3
    oak              -20,14 4,14 -26,-2 8,22
    birch            -28,20 -18,22 12,4 14,-22
    lamp_park        -12.6,8 -3.4,8 -12.6,22 -3.4,22
    eu_litfass       2,9
    cty_hof_wand     -32,6 -32,14                     turn 1
    cty_skate_box    -24,9
    cty_stadtplan    -13.4,5
    bush             8,8 16,14 -22,6
    flowers          6,18 -16,16 0,20
  `);
}
