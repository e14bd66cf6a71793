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
  for (let storey = 0; storey < storeys; storey++) {
    const floor = site.at(0, 0, 0, storey * STOREY);
    const door = columns.length === 3 ? 1 : 0;
    for (const [i, x] of columns.entries()) {
      floor.put(frontPiece(look, storey, i === door), x, 4);
      floor.put(storey === 0 && i === 0 ? `wall_${wall}_door` : `wall_${wall}_win`, x, -4, 2);
    }
    for (const z of middles(8)) {
      const blind = z < 0;
      floor.put(blind ? `wall_${wall}` : `wall_${wall}_win`, -width / 2, z, 3);
      floor.put(blind ? `wall_${wall}` : `wall_${wall}_win`, width / 2, z, 1);
    }
    floor.row('wall_corner', corners(width / 2, 4));
    if (storey + 1 < storeys) ceiling(floor, width);
    if (look.front === 'shop' && storey === 0) shop(floor, width);
    else rooms(floor, width, storey);
  }
  ground(site, width, look.front === 'shop' ? 'ground_checker' : 'ground_wood');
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

function corners(x: number, z: number): [number, number][] {
  return [
    [-x, -z],
    [x, -z],
    [-x, z],
    [x, z],
  ];
}

function ground(site: Site, width: number, kind: string): void {
  if (width === 8) site.put(kind, 0, 0);
  else
    site.row(
      kind,
      [
        [-3, 0],
        [3, 0],
      ],
      0,
      { ln: 0.75 },
    );
}

/** Slabs over a storey; a 12 m house keeps the back middle free for the stairs that lead through. */
function ceiling(floor: Site, width: number): void {
  for (const x of middles(width)) {
    floor.put('etage_slab', x, 2, 0, { y: CEILING });
    if (x !== 0) floor.put('etage_slab', x, -2, 0, { y: CEILING });
  }
  if (width !== 12) return;
  floor.put('etage_slab_half', 0, -1, 1, { y: CEILING });
  floor.put('stairs_narrow', 0.2, -3.1, 0, { ln: STOREY / 2.6 });
  floor.put('railing', 0, -2, 0, { y: STOREY });
  floor.put('railing', -2, -2.95, 1, { y: STOREY, ln: 0.45 });
}

function roof(top: Site, width: number, look: 'tiles' | 'sheet' | 'flat'): void {
  if (look === 'flat') top.put(width === 12 ? 'roof_flat_12x8' : 'roof_flat', 0, 0);
  else top.put(`roof_gc_${width}x8${look === 'sheet' ? '_s' : ''}`, 0, 0);
}

/** Living quarters: who moves in where is a matter of chance, but the same every time. */
function rooms(floor: Site, width: number, storey: number): void {
  const side = width / 2;
  if (width === 12) {
    floor.put('wall_int_door', -2, 2, 1);
    floor.put('wall_int_door', 2.1, 2, 1);
  }
  const left = floor.at(-side + 2, 1.9);
  const right = floor.at(side - 2, 1.9);
  const homes = [livingRoom, bedroom, kitchen, study];
  homes[Math.floor(floor.chance() * 4)](left);
  homes[storey === 0 ? 2 : Math.floor(floor.chance() * 4)](right);
  floor.put('int_ceiling_lamp', -side + 2, 2);
  floor.put('int_ceiling_lamp', side - 2, 2);
  if (floor.chance() < 0.5) floor.put('loot_wardrobe', side - 0.8, -3.45, 0, { l: 1 });
  if (floor.chance() < 0.5) floor.put('in_plant_big', side - 0.8, -0.6);
}

/** Rooms are about 3.7 m wide and deep; the window lies in front. */
function livingRoom(room: Site): void {
  room.put('rug', 0, 0.1, 0, { s: 0.8 });
  room.put('sofa', 0, -1.2);
  room.put('in_coffee_table', 0, 0);
  room.put('in_tvboard', 0, 1.4, 2);
  room.put('in_tv_on', 0, 1.4, 2, { y: 0.5 });
}

function bedroom(room: Site): void {
  room.put('in_bed_double', 0, -0.5);
  room.put('in_nightstand', -1.25, -1.3);
  room.put('in_dresser', 0, 1.45, 2);
}

function kitchen(room: Site): void {
  room.put('in_dining_table', 0, 0.4);
  room.row(
    'chair',
    [
      [-0.5, -0.45],
      [0.5, -0.45],
    ],
    2,
  );
  room.put('stove', -1.3, -1.4);
  room.put('in_kitchen_cab', -0.4, -1.4);
  room.put('in_sink', 0.7, -1.4);
  room.put('loot_fridge', 1.5, 0.9, 3, { l: 2 });
}

function study(room: Site): void {
  room.put('in_office_desk', 0, 1.2, 2);
  room.put('in_office_chair', 0, 0.4);
  room.put('in_pc', 0, 1.25, 2, { y: 0.76 });
  room.row('bookshelf', [
    [-1.2, -1.5],
    [0.1, -1.5],
  ]);
}

function shop(floor: Site, width: number): void {
  const side = width / 2;
  floor.put('counter', side - 2.4, -0.4, 3);
  floor.put('loot_register', side - 2.4, -1.2, 3, { y: 1.1, l: 3 });
  floor.row(
    'shelf',
    [
      [-side + 1.4, 0],
      [-side + 1.4, 1.6],
    ],
    1,
  );
  floor.put('loot_cooler', -side + 1.2, -1.9, 1, { l: 2 });
  floor.row('int_tube_ok', [
    [-side + 2.5, 1.5],
    [side - 2.5, 1.5],
  ]);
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
  site.row(`pb_corner${storeys}`, corners(10, 6));
  const top = { y: storeys * 2.8 };
  site.row(
    'pb_roof_4x12',
    [
      [-4, 0],
      [0, 0],
      [4, 0],
    ],
    0,
    top,
  );
  site.put('pb_roof_end', 8, 0, 0, top);
  site.put('pb_roof_end', -8, 0, 2, top);
  site.row(
    'ground_concrete',
    [
      [-6, 0],
      [0, 0],
      [6, 0],
    ],
    0,
    { ln: 0.75 },
  );
  site.row('int_tube_ok', [
    [-5, 2],
    [0, 2],
    [5, 2],
  ]);
  site.row('mailbox', [
    [-1.9, 5.2],
    [1.9, 5.2],
  ]);
  site.put('in_bicycle', 4, 3.5, 1);
  site.put('in_washer', -6, -4.9);
  site.put('in_dryer', -5, -4.9);
}
