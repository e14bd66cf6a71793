/*
 * Builds a closed square cellar around the middle of the HIDE bounds: floor, walls and ceiling
 * first, then the furniture. Its position follows HIDE, but its size is fixed by the numbers here.
 */
import { HIDE } from '../../app/game/sim/bounds';
import type { Site } from './site';

/** The hideout: a cellar of 32 × 32 m outside the map with all one needs to make stickers. */
export function hideout(world: Site): void {
  const site = world.at((HIDE.x0 + HIDE.x1) / 2, (HIDE.z0 + HIDE.z1) / 2);
  for (const x of [-12, -4, 4, 12]) site.lay(`ground_cellar ${x},-12 ${x},-4 ${x},4 ${x},12`);
  // Eight steps of 4 m fill a side of 32 m. Each step adds one piece to all four walls and a strip
  // of eight ceiling pieces, 64 in the end.
  for (let along = -14; along <= 14; along += 4) {
    site.put('cellar_wall', along, -15.85);
    site.put('cellar_wall', along, 15.85, 2);
    site.put('cellar_wall', -15.85, along, 1);
    site.put('cellar_wall', 15.85, along, 3);
    for (let x = -14; x <= 14; x += 4) site.put('cellar_ceiling', x, along);
  }
  site.lay(`
    hideout_exit     0,-14.8
    sticker_pc       -8,-13.8
    sticker_printer  -4.5,-13.8
    sticker_cutter   5,-13.8
    bank_vault       12,-14.6
    bed              -13.6,-8                  turn 1
    sofa             -8,4                      turn 2
    rug              -8,1.5
    in_coffee_table  -8,1.6
    in_tvboard       -8,-1.4
    in_tv_crt        -8,-1.4                   y 0.5
    lockers          13.5,-4                   turn 3
    workbench        13.4,2                    turn 3
    cty_hof_wand     4,10                      turn 2
    int_tube_ok      -8,-8 0,-8 8,-8 -8,4 0,4 8,4 0,13
  `);
}
