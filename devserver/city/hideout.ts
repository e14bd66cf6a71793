import { HIDE } from '../../app/game/sim/bounds';
import type { Site } from './site';

/** The hideout: a cellar of 32 × 32 m outside the map with all one needs to make stickers. */
export function hideout(world: Site): void {
  const site = world.at((HIDE.x0 + HIDE.x1) / 2, (HIDE.z0 + HIDE.z1) / 2);
  const tiles = [-12, -4, 4, 12];
  for (const x of tiles)
    site.row(
      'ground_cellar',
      tiles.map((z) => [x, z] as const),
    );
  for (let along = -14; along <= 14; along += 4) {
    site.put('cellar_wall', along, -15.85);
    site.put('cellar_wall', along, 15.85, 2);
    site.put('cellar_wall', -15.85, along, 1);
    site.put('cellar_wall', 15.85, along, 3);
    for (let x = -14; x <= 14; x += 4) site.put('cellar_ceiling', x, along);
  }
  site.put('hideout_exit', 0, -14.8);
  site.put('sticker_pc', -8, -13.8);
  site.put('sticker_printer', -4.5, -13.8);
  site.put('sticker_cutter', 5, -13.8);
  site.put('bank_vault', 9, -14.6);
  site.put('bed', -13.6, -8, 1);
  site.put('sofa', -8, 4, 2);
  site.put('rug', -8, 1.5);
  site.put('in_coffee_table', -8, 1.6);
  site.put('in_tv_crt', -8, -1.4, 0, { y: 0.5 });
  site.put('lockers', 13.5, -4, 3);
  site.put('workbench', 13.4, 2, 3);
  site.row('int_tube_ok', [
    [-8, -8],
    [0, -8],
    [8, -8],
    [-8, 4],
    [0, 4],
    [8, 4],
  ]);
  site.row('cty_hof_wand', [[4, 10]], 2);
}
