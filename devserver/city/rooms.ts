import type { Site } from './site';

// Plans of rooms 3.7 m wide and deep: the window in front, a wall behind, a door in the middle of one side.

const LIVING = `
  rug              0,0.1        s 0.8
  in_sofa_big      0,-1.25
  in_coffee_table  0,0
  in_mugs          0.2,0        y 0.45
  in_tvboard       0,1.5        turn 2
  in_tv_on         0,1.5        turn 2 y 0.47
  in_picture       0,-1.85
  int_floor_lamp   -1.5,-1.5
  in_plant         1.5,1.4
`;
const BEDROOM = `
  in_bed_double    -0.7,-0.95   y -0.1
  in_nightstand    -1.5,1.5     turn 2
  in_table_lamp    -1.5,1.5     y 0.55
  loot_wardrobe    1.1,-1.45    l 1
  in_dresser       0.6,1.5      turn 2
  in_alarm_clock   0.4,1.5      turn 2 y 0.9
  in_curtain       0,1.84       turn 2
`;
const KITCHEN = `
  stove            -1.4,-1.45
  in_hood          -1.4,-1.62
  in_kitchen_cab   -0.5,-1.45
  in_microwave     -0.5,-1.5    y 0.88
  in_sink          0.75,-1.45
  in_kitchen_wall  -0.4,-1.69 0.65,-1.69
  in_dining_table  0,0.6
  chair            -0.5,0 0.5,0
  chair            -0.5,1.25 0.5,1.25  turn 2
  in_meal          -0.5,0.4     y 0.79
  in_meal          0.5,0.8      turn 2 y 0.79
  in_fruitbowl     0,0.6        y 0.79
  loot_fridge      1.45,0.9     turn 3 l 2
`;
const STUDY = `
  in_office_desk   0,1.35       turn 2
  in_office_chair  0,0.6
  in_pc            0,1.4        turn 2 y 0.76
  in_papers        0.55,1.3     turn 2 y 0.76
  bookshelf        -1.1,-1.6 0.15,-1.6
  in_filing        1.2,-1.45
  in_trash_office  -1.1,1.4
`;
const BATH = `
  in_bathtub       -0.7,1.4     turn 2
  in_bathmat       -0.7,0.75
  in_toilet        -1.2,-1.45
  in_towel_rack    -0.5,-1.86
  in_vanity        0.8,-1.5
  in_mirror_cab    0.8,-1.8
  in_washer        1.3,1.45     turn 2
`;
const CHILDREN = `
  in_bunk          -0.7,-1.3
  in_map_wall      1,-1.85
  in_sidetable     1.3,-1.4
  in_books         1.3,-1.4     y 0.55
  rug              0,0.2        s 0.6
  in_boardgame     0.2,0.3
  in_dresser       -0.9,1.5     turn 2
  in_aquarium      0.7,1.55     turn 2
`;
const ROOMS = [LIVING, BEDROOM, STUDY, BATH, CHILDREN, LIVING, BEDROOM];

/** Under the roof, where the door is in the wall behind. */
const ATTIC = `
  in_mattress      -0.8,1.3
  in_suitcase      1.3,1.4
  in_books         -0.2,0.5
`;

/**
 * A 12 m wide floor: two rooms with doors to the hall between them, behind them the landing. On the third
 * floor the stairs come up through the hall, and the left room opens to the landing.
 */
export function wideFloor(floor: Site, storey: number): void {
  const any = () => ROOMS[Math.floor(floor.chance() * ROOMS.length)];
  floor.at(-4, 1.95).lay(storey === 2 ? ATTIC : any());
  floor.at(4, 1.95).lay(storey === 0 ? KITCHEN : any());
  floor.lay(`
    ${storey === 2 ? 'wall_int' : 'wall_int_door'}  -2,2  turn 1
    ${storey === 2 ? 'wall_int_door' : 'wall_int'}  -4,0
    wall_int_door     2.1,2          turn 1
    wall_int          4,0
    int_ceiling_lamp  -4,2 4,2
    int_hang_bulb     0.8,-1
    in_shoerack       -5.6,-1.2      turn 1
    in_coatrack       -5.5,-3.4
    in_sideboard      5.5,-1.2       turn 3
    in_vase           5.5,-1.2       y 0.86
    in_clock          4,-0.1         turn 2
  `);
}

/** Rooms of an 8 m wide floor: a hall from door to door, and two rooms beside it. */
export function narrowFloor(floor: Site): void {
  floor.at(2, 1.95).lay(KITCHEN);
  floor.at(2, -1.95, 2).lay(floor.chance() < 0.5 ? BEDROOM : LIVING);
  floor.lay(`
    wall_int_door     0,2 0,-2       turn 1
    wall_int          2,0
    int_ceiling_lamp  2,2 2,-2
    int_hang_bulb     -2,0
    in_shoerack       -3.6,1.2       turn 1
    in_coatrack       -3.5,0.4
    in_mirror         -3.83,-1       turn 1
  `);
}

/** What stands in the left half of a shop; the door and the counter are on the right. */
const GOODS = [
  `
    shelf_cans       -5.5,1.6        turn 1
    gs_shelf_store   -3.4,1.4        turn 1
    gs_fridge        -5.3,-0.9       turn 1
    in_freezer       -1.6,2.9        turn 2
  `,
  `
    in_shelf_garage  -5.4,2.6 -5.4,0.8 -5.4,-1  turn 1
    in_paint_cans    -3.2,2.6
    in_toolcart      -3.2,0.6        turn 1
    in_toolbox       -1.6,2.8        turn 2
  `,
  `
    table            -4.4,2 -4.4,-0.4 -1.9,2
    chair            -5.5,2 -5.5,-0.4 -3,2     turn 1
    in_coffee_machine 3.6,0.5        turn 3 y 1.1
    in_mugs          -4.4,2 -1.9,2   y 0.8
    in_vase          -4.4,-0.4       y 0.8
    in_barstool      2.5,0.4 2.5,-0.6
  `,
  `
    in_sideboard     -5.4,2.4 -5.4,0.6  turn 1
    in_tv_on         -5.4,2.4        turn 1 y 0.86
    in_tv_crt        -5.4,0.6        turn 1 y 0.86
    in_office_desk   -3,2
    in_laptop        -3.4,2 -2.8,2   y 0.76
    in_radio         -2.4,2          y 0.76
    in_server_rack   -5.4,-1.2       turn 1
  `,
];

/** A shop over the whole ground floor; its door opens 1 m right of the middle. */
export function shopFloor(floor: Site): void {
  floor.lay(`
    counter        3.6,-0.4          turn 3
    loot_register  3.6,-1.2          turn 3 y 1.1 l 3
    shelf          5.6,-0.4          turn 3
    int_tube_ok    -3,1.5 3,1.5 -3,-1.5  y 0.18
  `);
  floor.lay(GOODS[Math.floor(floor.chance() * GOODS.length)]);
}
