/*
 * Fills whole city blocks with houses, props and plants, each function writing into the site it is
 * handed. Coordinates count from the block's middle, and a builder can pass on a moved or turned
 * site, so a house and what belongs to it keep their places relative to each other. Single pieces
 * go through put and groups through row, which gives one turn and one set of options to the whole
 * group. Buildings come from house and slabHouse; old town, park and forest also draw on
 * site.chance() for variety.
 */
import { house, slabHouse } from './houses';
import type { Site } from './site';

/** Blocks between the streets: 72 m wide and 56 m deep, seen from their middle. */

/** Street after street of old houses, with a yard behind whose walls invite to paint. */
export function oldTown(site: Site): void {
  const walls = ['plaster', 'brick'] as const;
  // Tiles stand in the list twice, so two of the four equally wide draws lead to them.
  const roofs = ['tiles', 'tiles', 'sheet', 'flat'] as const;
  const row = (x: number, z: number, turn: number, n: number) => {
    for (let i = 0; i < n; i++) {
      // Centres the row on its origin: five houses stand at -24.8, -12.4, 0, 12.4 and 24.8, two at
      // -6.2 and 6.2. With houses 12 m wide, 0.4 m stays free between neighbours.
      const offset = (i - (n - 1) / 2) * 12.4;
      // Gives shops at i 1 and 4: two in a row of five, one in a row of two.
      const shop = i % 3 === 1;
      // The first at turns the whole row, the second moves along the turned row. Joined into one
      // call, the offset would run along the block's x axis and the side rows would not line up
      // along the street.
      house(site.at(x, z, turn).at(offset, 0), {
        width: 12,
        storeys: 2 + Math.floor(site.chance() * 2),
        wall: shop ? 'plaster' : walls[(i + turn) % 2],
        front: shop ? 'shop' : 'home',
        roof: roofs[Math.floor(site.chance() * 4)],
      });
    }
  };
  // The long rows fill z 20 to 28 on either side, while the side rows end about 12.2 m from the
  // middle. That leaves some 7.8 m open at each corner as a way into the yard.
  row(0, 24, 0, 5);
  row(0, -24, 2, 5);
  row(32, 0, 1, 2);
  row(-32, 0, 3, 2);
  yard(site);
}

/** The yard between the houses. */
function yard(site: Site): void {
  site.row(
    'cty_hof_wand',
    [
      [-8, 8],
      [0, 8],
      [8, 8],
    ],
    2,
  );
  site.row('cty_hof_wand', [
    [-8, -8],
    [0, -8],
    [8, -8],
  ]);
  site.row(
    'container',
    [
      [-18, 0],
      [-18, 2.6],
    ],
    1,
  );
  // Stacked on the two containers before it: y 2.6 lifts it, and z 1.2 lies close to the middle
  // between their 0 and 2.6, so it rests across both.
  site.put('container_b', -18, 1.2, 1, { y: 2.6 });
  site.row('eu_container_1100', [
    [17, -9],
    [18.6, -9],
  ]);
  site.row('eu_tonnen', [[17, 9]], 2);
  site.row('tree', [
    [-22, 9],
    [20, 2],
    [-22, -10],
  ]);
  site.put('eu_bank', 19, -2, 3);
  site.put('fire_barrel', 4, 0);
  site.row('pallets', [
    [6, 1.2],
    [2, 1.5],
  ]);
  site.put('sofa', 4, -2.4);
  site.put('scaffold', -13, -7);
  site.put('loot_toolbox', 12, 6.5, 0, { l: 4 });
  site.put('loot_dumpster', 21, -9, 0, { l: 4 });
  site.row('streetlight', [
    [-12, 0],
    [12, 0],
  ]);
}

/** Shops around a square: the bank, the pizzeria, a market, benches under trees. */
export function marketSquare(site: Site): void {
  site.put('bk_building', -24, -18, 0);
  site.put('eu_laden_baeckerei', -6, -22);
  site.put('eu_laden_apotheke', 4, -22);
  site.put('eu_laden_doener', 14, -22);
  site.put('eu_laden_spaeti', 23, -22);
  house(site.at(29, 2, 3), { width: 12, storeys: 3, wall: 'brick', front: 'shop' });
  pizzeria(site.at(-29, 10, 1));
  site.put('cty_denkmal', 0, 0);
  site.put('fountain', 0, 13);
  for (const [x, z] of [
    [-10, -8],
    [10, -8],
    [-10, 8],
    [10, 8],
  ]) {
    site.put('oak', x, z);
    // The bench stands 2.2 m from its oak on the side of the square's middle: z -8 gives -5.8, z 8
    // gives 5.8. The turn changes with the side, so the two pairs look in opposite directions.
    site.put('eu_bank', x, z + (z < 0 ? 2.2 : -2.2), z < 0 ? 0 : 2);
  }
  site.row('lamp_park', [
    [-16, 0],
    [16, 0],
    [0, -14],
    [-5, 20],
    [5, 20],
  ]);
  site.row('eu_litfass', [
    [-14, 21],
    [16, 21],
  ]);
  site.put('cty_kiosk', 18, 12, 3);
  site.put('cty_telefon', 14, -12);
  site.row('eu_fahrrad', [[-14, -13]]);
  site.row('eu_papierkorb', [
    [-8, -5],
    [8, -5],
    [8, 5],
  ]);
  site.put('npc_banker', -24, -16);
  site.put('npc_trader', 20, -14.5);
  site.put('bk_atm', -15.5, -15.5);
  site.put('trade_station', 22, 20, 2);
  site.put('spawn_pt', 0, 6, 0, { s: 2 });
  site.put('spawn_new', 4, 18, 0, { s: 1.5 });
  site.row(
    'vspawn_scooter',
    [
      [-8, 22],
      [-6, 22],
      [-4, 22],
    ],
    2,
  );
}

/**
 * Dresses an ordinary shop house as a pizzeria, in the house's own coordinates. The front wall is
 * at z 4: the awning at 4.2 and the sign at 4.25 hang just before it, the oven at -1.2 stands
 * inside, tables and scooters are out in front. Moving or turning the site takes all of it along.
 */
function pizzeria(site: Site): void {
  house(site, { width: 12, storeys: 2, wall: 'plaster', front: 'shop' });
  site.row('pizza_awning', [
    [-4, 4.2],
    [4, 4.2],
  ]);
  site.put('pizza_neon_text', 0, 4.25, 0, { y: 1.6 });
  site.put('pizza_board', 3, 6);
  site.put('pizza_oven', 0, -1.2);
  site.put('pizzeria', 3, 1.5);
  site.row('pizza_table', [
    [-4, 7],
    [4.5, 7.4],
  ]);
  site.row('vspawn_pizza_scooter', [
    [-1, 8.5],
    [1, 8.5],
  ]);
}

/** Houses of concrete panels around a green with a place to play. */
export function estate(site: Site): void {
  // Slab houses measure 20 × 12 m, so the first two cover x -32 to -12 and -6 to 14, with a 6 m
  // passage between them.
  slabHouse(site.at(-22, -18), 5);
  slabHouse(site.at(4, -18), 5);
  slabHouse(site.at(26, 4, 3), 3);
  // The half turn points the street side with its door at the green, as the houses at z -18 do
  // without a turn.
  slabHouse(site.at(-22, 18, 2), 5);
  site.put('cty_basketball', 6, 4);
  site.put('cty_tischtennis', -12, 0);
  site.row(
    'cty_betonmauer',
    [
      [-2, 10],
      [2, 10],
      [6, 10],
      [10, 10],
    ],
    2,
  );
  site.row('cty_betonmauer_nied', [
    [-24, -4],
    [-20, -4],
    [-16, -4],
  ]);
  site.row('eu_muellplatz', [[14, -6]], 2);
  site.row('birch', [
    [-30, 2],
    [-4, 2],
    [14, 16],
    [0, 20],
    [16, 22],
    [-6, -4],
  ]);
  site.row('bush', [
    [-28, 4],
    [12, 18],
    [4, 22],
    [-8, 6],
  ]);
  site.row('eu_garage_reihe', [[8, 23]], 2);
  site.row(
    'eu_bank',
    [
      [-6, 6],
      [-16, 3],
    ],
    2,
  );
  site.row('lamp_park', [
    [-8, 4],
    [14, 0],
    [-24, 4],
  ]);
  site.row('car_grey', [[20, 22]], 1);
  // Lies 1.5 m before the door of the first slab house, whose front is at z -12 and whose door is
  // in the middle, at x -22. It has to move with that house.
  site.put('pizza_drop', -22, -10.5);
}

/** Grass, paths, water and old trees. */
export function park(site: Site): void {
  site.put('pond', -14, 6);
  site.put('pier', -8.6, 6);
  site.put('boat', -15, 8, 0, { s: 0.8 });
  const trees = ['oak', 'birch', 'tree', 'oak', 'pine'];
  for (let i = 0; i < 34; i++) {
    const x = -34 + site.chance() * 68;
    const z = -26 + site.chance() * 52;
    // Same centre as the pond put at -14,6 above, with a radius of √60, about 7.7 m. Pier and boat
    // lie within this circle, so trees keep away from them as well.
    const onWater = (x + 14) ** 2 + (z - 6) ** 2 < 60;
    const onPath = Math.abs(x) < 2.5 || Math.abs(z) < 2.5;
    if (!onWater && !onPath) site.put(trees[i % 5], x, z, 0, { s: 0.85 + site.chance() * 0.4 });
  }
  site.row('bush', [
    [-20, 12],
    [12, -10],
    [22, 8],
    [-24, -16],
    [8, 20],
  ]);
  site.row('flowers', [
    [4, 4],
    [-4, -4],
    [5, -5],
    [-5, 13],
    [18, 6],
    [24, -12],
  ]);
  site.row(
    'eu_bank',
    [
      [3.2, 9],
      [3.2, -9],
    ],
    3,
  );
  site.row(
    'eu_bank',
    [
      [-3.2, -14],
      [-3.2, 18],
    ],
    1,
  );
  site.row('lamp_park', [
    [2.6, 4],
    [-2.6, -8],
    [2.6, -18],
    [-2.6, 22],
    [14, 2.6],
    [28, -2.6],
    [-26, 2.6],
  ]);
  site.row('picnic', [
    [14, 14],
    [20, 16],
  ]);
  site.put('campfire', 17, 19);
  site.row('cty_hof_wand', [
    [22, -20],
    [30, -20],
  ]);
}

/** Halls, containers and wagons: the walls nobody minds being painted. */
export function worksYard(site: Site): void {
  site.put('hall_20x12', -22, -16);
  site.put('warehouse', 4, -20);
  site.put('rolltor_open', 4, -16);
  site.put('silo', 18, -22);
  site.put('tank_cyl', 26, -20);
  site.row('cty_container_stapel', [
    [-26, 4],
    [-18, 4],
  ]);
  site.row('container', [
    [-26, 8],
    [-18, 8],
  ]);
  site.row('container_green', [[-22, 12]]);
  site.row('container_yellow', [[-14, 12]]);
  site.row('cty_gueterwagen', [
    [24, -2],
    [24, 11],
  ]);
  site.put('cty_sbahn', 16, 4);
  site.row(
    'cty_unterf_wand',
    [
      [-4, 22],
      [4, 22],
      [12, 22],
      [20, 22],
      [28, 22],
    ],
    2,
  );
  // Six pieces at steps of 4 m, turned by a quarter so that they run along z and close the yard's
  // side at x -34.
  site.row(
    'fence_high',
    [
      [-34, -10],
      [-34, -6],
      [-34, -2],
      [-34, 2],
      [-34, 6],
      [-34, 10],
    ],
    1,
  );
  site.row('floodlight', [
    [-8, 0],
    [10, 12],
  ]);
  site.row('pallets', [
    [-2, -8],
    [0, -7.5],
    [8, -9],
  ]);
  site.row('barrel', [
    [12, -12],
    [13, -12],
    [12.4, -13],
  ]);
  site.put('forklift', 2, -6, 1);
  site.put('cty_lkw_koffer', -6, 8, 1);
  site.put('npc_mechanic', -12, -12);
  site.put('garage_zone', -8, -10);
  // The 0 is the normal turn, written out because the options come after it in the argument list.
  site.row(
    'loot_crate_big',
    [
      [-4, -20],
      [8, -21],
    ],
    0,
    { l: 4 },
  );
  site.put('loot_toolcabinet', -28, -20, 0, { l: 4 });
  site.put('work_light', -14, -4);
}

/** Fuel, a bus stop and ramps to ride. */
export function fuelStation(site: Site): void {
  site.put('gs_canopy', -18, 2);
  site.row('gs_island', [
    [-20, 2],
    [-15, 2],
  ]);
  // Two pumps to an island, 1 m before and behind its middle at z 2. Islands, pumps and canopy are
  // placed separately, so they have to be moved together.
  site.row(
    'gas_pump',
    [
      [-20, 1],
      [-20, 3],
      [-15, 1],
      [-15, 3],
    ],
    1,
  );
  site.put('gs_shop', -18, -14);
  site.put('gs_sign', -30, 20);
  site.put('gs_carwash', 2, -16, 1);
  site.put('gs_airpump', -28, -6);
  // Halfway between the islands at x -20 and -15, so that one zone serves both.
  site.put('fuel_zone', -17.5, 2);
  site.put('cty_bushalt', -4, 24);
  site.put('cty_bus', 2, 16, 1);
  site.row('cty_skate_rampe', [
    [18, -18],
    [21.2, -18],
    [24.4, -18],
  ]);
  // Turned by half against the ramps at z -18, so the two groups face each other across the boxes
  // between them.
  site.row(
    'cty_skate_rampe',
    [
      [18, 10],
      [21.2, 10],
    ],
    2,
  );
  site.row('cty_skate_box', [
    [20, -5],
    [26, 0],
  ]);
  site.row(
    'cty_hof_wand',
    [
      [32, -14],
      [32, -6],
      [32, 2],
      [32, 10],
    ],
    3,
  );
  site.row('cty_pfeiler', [
    [10, -4],
    [10, 4],
  ]);
  site.row('floodlight', [
    [14, -22],
    [28, 18],
  ]);
  site.put('heli_light', 20, 20);
}

/** The quiet corner: small houses, gardens, a barn, the forest behind. */
export function village(site: Site): void {
  // With a depth of 8 m the houses cover z 14 to 22. The lamps at z 24 therefore stand 2 m before
  // their fronts, and the hedge at z 26 lies beyond those.
  house(site.at(-20, 18), { width: 8, storeys: 1, wall: 'plaster' });
  house(site.at(2, 18), { width: 12, storeys: 2, wall: 'brick' });
  house(site.at(24, 18), { width: 8, storeys: 1, wall: 'brick', roof: 'sheet' });
  site.put('cabin', -24, -12, 1);
  site.put('barn', 18, -16);
  site.put('well', -4, -2);
  site.put('carport_gable', 13, 19);
  site.row('eu_hecke', [
    [-30, 26],
    [-26, 26],
    [-14, 26],
    [-10, 26],
    [10, 26],
    [16, 26],
    [32, 26],
  ]);
  site.row(
    'fence',
    [
      [-10, 12],
      [-10, 8],
      [12, 12],
      [12, 8],
    ],
    1,
  );
  site.row('hay', [
    [24, -6],
    [25.6, -6.4],
    [24.6, -4.6],
  ]);
  site.put('haystack', 28, -10);
  site.put('tractor', 10, -8, 1);
  site.row('flowers', [
    [-22, 8],
    [-18, 9],
    [2, 9],
    [5, 8],
    [22, 9],
  ]);
  site.row('tree', [
    [-32, 4],
    [-14, -20],
    [0, -22],
    [32, 2],
    [-8, 14],
  ]);
  site.row('birch', [
    [-30, -22],
    [8, 2],
    [30, 10],
  ]);
  site.row('lamp_garden', [
    [-18, 24],
    [4, 24],
    [22, 24],
  ]);
  site.put('log_pile', -20, -17);
  site.put('firestation', -14, -8);
  site.put('npc_crafter', -12, -10);
  // Stands 1.1 m behind the back wall of the middle house, which is at z 14. That house has its
  // back door at x -2, so the two do not block each other.
  site.put('hideout_door', 2, 12.9, 2);
}

/** Trees on hills; somebody camps here. */
export function forest(site: Site): void {
  const trees = ['pine', 'pine', 'tree', 'birch', 'oak', 'pine'];
  for (let i = 0; i < 70; i++) {
    const x = -36 + site.chance() * 72;
    const z = -28 + site.chance() * 56;
    // Keeps trees about 9.5 m away from the campfire at 0,0. A try inside that circle is dropped
    // without another, so there are at most 70 trees.
    if (x * x + z * z > 90) site.put(trees[i % 6], x, z, 0, { s: 0.8 + site.chance() * 0.7 });
  }
  for (let i = 0; i < 24; i++) {
    const kinds = ['fern', 'bush', 'rock', 'stump', 'grass_tall', 'bush_dead'];
    // Undergrowth is not held to the clearing. 24 rounds over six kinds give exactly four of each,
    // spread over an area 2 m smaller on every side than that of the trees.
    site.put(kinds[i % 6], -34 + site.chance() * 68, -26 + site.chance() * 52);
  }
  site.put('campfire', 0, 0);
  site.put('camp_seats', 0, 2.6);
  site.put('tent', -4, -2);
  site.put('log', 3, -1.5, 1);
  site.put('loot_backpack', -2.5, 0.8, 0, { l: 1 });
}
