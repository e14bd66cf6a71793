import { narrowFloor, shopFloor, wideFloor } from './rooms';
import type { Site } from './site';

/** Length of a wall piece, m. */
const PIECE = 4;
/** From floor to floor: the walls' height with their coping. */
const STOREY = 3.12;
/** Underside of a ceiling slab; its top is the floor above. */
const CEILING = 2.8;
/** From house to house in a row, m: their walls touch, and nobody falls between them. */
export const IN_ROW = 12.3;

interface House {
  /** 12 m wide houses have stairs when they have storeys; the depth is 8 m. */
  width: 8 | 12;
  storeys: number;
  wall: 'brick' | 'plaster';
  /** Ground floor facing the street. */
  front?: 'home' | 'shop';
  roof?: 'tiles' | 'sheet' | 'flat';
  /** Stands in a row: no windows to its neighbours. */
  inRow?: boolean;
}

/** A house to walk into: rooms, storeys and stairs; its front faces the street. */
export function house(site: Site, look: House): void {
  const { width, storeys, wall } = look;
  const columns = middles(width);
  const door = columns.length === 3 ? 1 : 0;
  for (let storey = 0; storey < storeys; storey++) {
    const floor = site.at(0, 0, 0, storey * STOREY);
    for (const [i, x] of columns.entries()) {
      floor.put(frontPiece(look, storey, i === door), x, 4);
      floor.put(storey === 0 && i === 0 ? `wall_${wall}_door` : `wall_${wall}_win`, x, -4, 2);
    }
    for (const z of middles(8)) {
      const piece = z < 0 || look.inRow ? `wall_${wall}` : `wall_${wall}_win`;
      floor.put(piece, -width / 2, z, 3);
      floor.put(piece, width / 2, z, 1);
    }
    const isTop = storey === storeys - 1;
    // Right under the eaves a corner as large as the others would flicker with them.
    const corner = isTop && look.roof !== 'flat' ? 's 0.99' : '';
    for (const x of [-width / 2, width / 2]) floor.lay(`wall_corner ${x},-4 ${x},4 ${corner}`);
    // Over the top floor, too: lamps hang from it.
    if (isTop) floor.lay(`etage_slab 0,2 0,-2 ln ${width / PIECE} y ${CEILING}`);
    else ceiling(floor, width, storey);
    if (look.front === 'shop' && storey === 0) shopFloor(floor);
    else if (width === 12) wideFloor(floor, storey);
    else narrowFloor(floor);
  }
  const ground = look.front === 'shop' ? 'ground_checker' : 'ground_wood';
  // A little higher than any ground the house may stand on.
  site.lay(width === 8 ? `${ground} 0,0 y 0.015` : `${ground} -3,0 3,0 ln 0.75 y 0.015`);
  roof(site.at(0, 0, 0, storeys * STOREY), width, look.roof ?? 'tiles');
}

function frontPiece({ wall, front }: House, storey: number, door: boolean): string {
  if (storey > 0) return `wall_${wall}_win`;
  if (front === 'shop') return door ? 'wall_plaster_shopdoor' : 'wall_plaster_shop';
  return door ? `wall_${wall}_door` : `wall_${wall}_win`;
}

function middles(length: number): number[] {
  return Array.from({ length: length / PIECE }, (_, i) => (i + 0.5) * PIECE - length / 2);
}

/**
 * Slabs over a storey. 12 m wide houses keep a place free for the stairs: behind the hall over the ground
 * floor, in the hall over the next. Right above each other, one flight would be in the way of the other.
 */
function ceiling(floor: Site, width: number, storey: number): void {
  const free = width !== 12 ? undefined : storey === 0 ? -2 : 2;
  for (const x of middles(width)) {
    for (const z of [2, -2]) if (x !== 0 || z !== free) floor.put('etage_slab', x, z, 0, { y: CEILING });
  }
  if (!free) return;
  const ln = STOREY / 2.6;
  if (storey === 0) {
    floor.lay(`
      etage_slab_half  0,-1       turn 1 y ${CEILING}
      stairs_narrow    0.2,-3.1   ln ${ln}
      railing          0,-2       y ${STOREY}
      railing          -2,-2.95   turn 1 y ${STOREY} ln 0.45
    `);
  } else {
    floor.lay(`
      etage_slab_half  1,2        y ${CEILING}
      stairs_narrow    -0.55,2    turn 3 ln ${ln}
      railing          0,1.3      turn 1 y ${STOREY} ln 0.6
      railing          -1,0       y ${STOREY} ln 0.5
    `);
  }
}

function roof(top: Site, width: number, look: 'tiles' | 'sheet' | 'flat'): void {
  if (look === 'flat') top.put(width === 12 ? 'roof_flat_12x8' : 'roof_flat', 0, 0);
  else top.put(`roof_gc_${width}x8${look === 'sheet' ? '_s' : ''}`, 0, 0);
}

/**
 * A house of concrete panels: 20 m of windows to the street, balconies to the yard. Its roof has three parts, and a lamp
 * shines for those who stand under the same one.
 */
export function slabHouse(site: Site, storeys: 3 | 5): void {
  for (const x of middles(20)) {
    site.put(x === 0 ? `pb_seg${storeys}_door` : `pb_seg${storeys}_win`, x, 6);
    site.put(`pb_seg${storeys}_balc`, x, -6, 2);
  }
  for (const z of middles(12)) {
    site.put(`pb_gable${storeys}`, 10, z, 1);
    site.put(`pb_gable${storeys}`, -10, z, 3);
  }
  const top = storeys * 2.8;
  site.lay(`
    pb_corner${storeys}  -10,-6 10,-6 -10,6 10,6
    pb_roof_4x12     0,0                 y ${top} ln 3
    pb_roof_end      8,0                 y ${top}
    pb_roof_end      -8,0                turn 2 y ${top}
    ground_concrete  -6.64,2 0,2 6.64,2 -6.64,-2 0,-2 6.64,-2  ln 0.83
    etage_slab       0,-4 0,0 0,4        ln 4.9 y ${CEILING}
    int_tube_ok      -8,2 -3,2 3,2 8,2 -8,-3 -3,-3 3,-3 8,-3  y 0.18
    wall_int         -8,0 -4,0 4,0 8,0
    in_noticeboard   -4,0.1
    in_radiator      4,0.14
    in_plant         2.4,0.6 -2.4,0.6
    in_shelf_garage  9.6,-2              turn 3
    in_suitcase      -9,-1.2
    mailbox          -1.9,5.2 1.9,5.2
    in_bicycle       4,3.5               turn 1
    in_washer        -6,-4.9
    in_dryer         -5,-4.9
    loot_locker      8.8,-4              turn 3 l 1
  `);
}
