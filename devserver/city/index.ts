/*
 * Assembles the city as one flat list of placed objects and bundles it with terrain, colliders and
 * animals. The areas made by createArea share one array, and the builders of streets, blocks and
 * outskirts fill it one after another. Ground is planned separately and reaches that array in a
 * single step. Addresses come last because they work from what already stands, and unknown kinds
 * are dropped at the very end.
 */
import { BUILD_CATALOG, CATALOG_BY_KIND } from '../../app/game/catalog/registry';
import type { PlacedObject } from '../../app/game/sim/types';
import { measureColliders } from '../colliders';
import { isFurniture } from '../colliders/rules';
import { addresses } from './addresses';
import { boulevard, SIDE_STREETS } from './boulevard';
import { camp, forest, park, village } from './green';
import { hideout } from './hideout';
import { createArea, type Site } from './site';
import { createGround, DEEP, WIDE } from './streets';
import { hills, outskirts } from './terrain';
import { campus, estate, marketSquare, oldTown } from './town';
import type { City } from './types';
import { fuelStation, hallOfFame, worksYard } from './works';

/** What stands between the streets: the block's middle in blocks, its ground, and how it is turned. */
const BLOCKS: readonly [(site: Site) => void, number, number, string, number?][] = [
  [forest, -1.5, -1.5, 'ground_forest'],
  [park, -0.5, -1.5, 'ground_grass'],
  [campus, 0.5, -1.5, 'ground_grass'],
  [estate, 1.5, -1.5, 'ground_grass'],
  [village, -1.5, -0.5, 'ground_grass'],
  [oldTown, -0.5, -0.5, 'ground_slabs'],
  [marketSquare, 0.5, -0.5, 'ground_setts'],
  [estate, 1.5, -0.5, 'ground_grass', 2],
  [camp, -1.5, 0.5, 'ground_forest', 2],
  [oldTown, -0.5, 0.5, 'ground_paver_grey', 2],
  [oldTown, 0.5, 0.5, 'ground_slabs'],
  [fuelStation, 1.5, 0.5, 'ground_asphalt_plain'],
  [village, -1.5, 1.5, 'ground_grass', 2],
  [worksYard, -0.5, 1.5, 'ground_concrete'],
  [hallOfFame, 0.5, 1.5, 'ground_asphalt_old'],
  [park, 1.5, 1.5, 'ground_grass', 2],
];

/** A pack in the park at the northern edge, a bear in the forest beside it. */
const ANIMALS = [
  { species: 'wolf', count: 5, x: -54, z: -128, r: 60 },
  { species: 'bear', count: 1, x: -150, z: -140, r: 30 },
];

export function createCity(): City {
  // Objects are built anew on each call, but animals is the module's own array: a caller that
  // changes it changes it for the next city, too.
  return {
    objects: cityObjects(),
    terrain: hills(),
    colliders: measureColliders(BUILD_CATALOG),
    climbDeny: BUILD_CATALOG.filter(isFurniture).map(({ k }) => k),
    animals: ANIMALS,
  };
}

export function cityObjects(): PlacedObject[] {
  const objects: PlacedObject[] = [];
  const ground = createGround();
  ground.fill('ground_grass', -280, -232, 280, 216);
  // Block middles lie at half steps, from -1.5 to 1.5, so they fall between the roads drawn at
  // whole steps from -2 to 2. Each gets a ground of 64 × 48 m.
  for (const [, x, z, kind] of BLOCKS) {
    ground.fill(kind, x * WIDE - 32, z * DEEP - 24, x * WIDE + 32, z * DEEP + 24);
  }
  for (let i = -2; i <= 2; i++) {
    ground.road(i * WIDE, -2 * DEEP, i * WIDE, 2 * DEEP);
    ground.road(-2 * WIDE, i * DEEP, 2 * WIDE, i * DEEP);
  }
  for (const x of SIDE_STREETS) {
    ground.road(x, 2 * DEEP, x, 184);
    ground.join(x, 192);
  }
  // Fills, roads and joins have to come before this line, since the ground gets access to the
  // object list only here.
  ground.lay(createArea(objects, 10_000));
  streetFurniture(createArea(objects, 20_000));
  outskirts(createArea(objects, 25_000));
  hideout(createArea(objects, 29_000));
  boulevard(createArea(objects, 70_000));
  for (const [i, [build, x, z, , turn]] of BLOCKS.entries()) {
    // The sixteen blocks take 30,000 to 60,000 as their area numbers. A twenty-first would get
    // 70,000, the number the boulevard already has. Inserting a block in the middle of BLOCKS
    // shifts the numbers of those after it.
    build(createArea(objects, 30_000 + i * 2_000).at(x * WIDE, z * DEEP, turn));
  }
  // The copy keeps the list that is read apart from the one being added to. It still holds kinds
  // that the filter below removes.
  addresses(createArea(objects, 65_000), [...objects]);
  // Kinds that the catalog does not know would stand in the city as bare cubes.
  return objects.filter(({ k }) => CATALOG_BY_KIND.has(k));
}

/** Lamps along every street, and what else stands at the curb. */
function streetFurniture(site: Site): void {
  for (let i = -2; i <= 2; i++) {
    for (let along = -148; along <= 148; along += 24) {
      const side = (along / 24) % 2 === 0 ? 1 : -1;
      if (Math.abs(along % DEEP) > 8) site.put('streetlight', i * WIDE + side * 4.4, along, side > 0 ? 2 : 0);
    }
    for (let along = -180; along <= 180; along += 24) {
      if (Math.abs(along % WIDE) > 8) site.put('streetlight', along, i * DEEP - 4.4, 3);
    }
  }
  // These are city coordinates, not a block's: x 5 and -5 are the two sides of the street at x 0.
  // They are plain numbers and do not follow WIDE or DEEP.
  site.lay(`
    eu_papierkorb    5,9 -5,-9 5,69 -5,-69 101,9 -91,-9
    eu_briefkasten   5.2,12 -5.2,72
    hydrant          -5,27 101,-30 -101,44
    eu_schild_30     4.6,18 -4.6,-18
    cty_citylight    5.4,24 -5.4,-28 101.4,24   turn 1
    cty_bushalt      -6.4,52                    turn 1
    cty_ampelkasten  5.4,5.4 -90.6,5.4
  `);
}
