import type { Site } from './site';

/** Length of a wall piece, m. */
const PIECE = 4;
/** From floor to floor: the walls' height with their coping. */
const STOREY = 3.12;
/** Underside of a ceiling slab; its top is the floor above. */
const CEILING = 2.8;

export interface House {
  /** 12 m wide houses have stairs when they have storeys; the depth is 8 m. */
  width: 8 | 12;
  storeys: number;
  wall: 'brick' | 'plaster';
  /** Ground floor facing the street. */
  front?: 'home' | 'shop';
  roof?: 'tiles' | 'sheet' | 'flat';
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
      const piece = z < 0 ? `wall_${wall}` : `wall_${wall}_win`;
      floor.put(piece, -width / 2, z, 3);
      floor.put(piece, width / 2, z, 1);
    }
    for (const x of [-width / 2, width / 2]) floor.lay(`wall_corner ${x},-4 ${x},4`);
    if (storey + 1 < storeys) ceiling(floor, width);
    if (look.front === 'shop' && storey === 0) shop(floor, width);
    else rooms(floor, width, storey);
  }
  const ground = look.front === 'shop' ? 'ground_checker' : 'ground_wood';
  site.lay(width === 8 ? `${ground} 0,0` : `${ground} -3,0 3,0 ln 0.75`);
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

/** Slabs over a storey; a 12 m house keeps the back middle free for the stairs that lead through. */
function ceiling(floor: Site, width: number): void {
  for (const x of middles(width)) {
    floor.put('etage_slab', x, 2, 0, { y: CEILING });
    if (x !== 0) floor.put('etage_slab', x, -2, 0, { y: CEILING });
  }
  if (width !== 12) return;
  floor.lay(`
    etage_slab_half  0,-1       turn 1 y ${CEILING}
    stairs_narrow    0.2,-3.1   ln ${STOREY / 2.6}
    railing          0,-2       y ${STOREY}
    railing          -2,-2.95   turn 1 y ${STOREY} ln 0.45
  `);
}

function roof(top: Site, width: number, look: 'tiles' | 'sheet' | 'flat'): void {
  if (look === 'flat') top.put(width === 12 ? 'roof_flat_12x8' : 'roof_flat', 0, 0);
  else top.put(`roof_gc_${width}x8${look === 'sheet' ? '_s' : ''}`, 0, 0);
}

/** Rooms about 3.7 m wide and deep, the window in front. */
const ROOMS = {
  living: `
    rug              0,0.1       s 0.8
    sofa             0,-1.2
    in_coffee_table  0,0
    in_tvboard       0,1.4       turn 2
    in_tv_on         0,1.4       turn 2 y 0.5
  `,
  bedroom: `
    in_bed_double    0,-0.5
    in_nightstand    -1.25,-1.3
    in_dresser       0,1.45      turn 2
  `,
  kitchen: `
    in_dining_table  0,0.4
    chair            -0.5,-0.45 0.5,-0.45  turn 2
    stove            -1.3,-1.4
    in_kitchen_cab   -0.4,-1.4
    in_sink          0.7,-1.4
    loot_fridge      1.5,0.9     turn 3 l 2
  `,
  study: `
    in_office_desk   0,1.2       turn 2
    in_office_chair  0,0.4
    in_pc            0,1.25      turn 2 y 0.76
    bookshelf        -1.2,-1.5 0.1,-1.5
  `,
};

/** Who moves in where is a matter of chance, but the same every time. */
function rooms(floor: Site, width: number, storey: number): void {
  const side = width / 2;
  if (width === 12) floor.lay('wall_int_door -2,2 2.1,2 turn 1');
  const plans = Object.values(ROOMS);
  const any = () => plans[Math.floor(floor.chance() * plans.length)];
  floor.at(-side + 2, 1.9).lay(any());
  floor.at(side - 2, 1.9).lay(storey === 0 ? ROOMS.kitchen : any());
  floor.lay(`int_ceiling_lamp ${2 - side},2 ${side - 2},2`);
  if (floor.chance() < 0.5) floor.put('loot_wardrobe', side - 0.8, -3.45, 0, { l: 1 });
  if (floor.chance() < 0.5) floor.put('in_plant_big', side - 0.8, -0.6);
}

function shop(floor: Site, width: number): void {
  floor.at(width / 2, 0).lay(`
    counter        -2.4,-0.4            turn 3
    loot_register  -2.4,-1.2            turn 3 y 1.1 l 3
    int_tube_ok    -2.5,1.5
  `);
  floor.at(-width / 2, 0).lay(`
    shelf          1.4,0 1.4,1.6        turn 1
    loot_cooler    1.2,-1.9             turn 1 l 2
    int_tube_ok    2.5,1.5
  `);
}

/** A house of concrete panels: 20 m of windows to the street, balconies to the yard. */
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
    pb_roof_4x12     -4,0 0,0 4,0        y ${top}
    pb_roof_end      8,0                 y ${top}
    pb_roof_end      -8,0                turn 2 y ${top}
    ground_concrete  -6,2 0,2 6,2 -6,-2 0,-2 6,-2  ln 0.75
    int_tube_ok      -5,2 0,2 5,2
    mailbox          -1.9,5.2 1.9,5.2
    in_bicycle       4,3.5               turn 1
    in_washer        -6,-4.9
    in_dryer         -5,-4.9
    loot_locker      8.8,-4              turn 3 l 1
  `);
}
