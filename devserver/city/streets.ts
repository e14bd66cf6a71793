import type { Site } from './site';

/** Edge of a ground tile, m. */
export const TILE = 8;
/** Distance between two streets, east to west and north to south, m. */
export const WIDE = 96;
export const DEEP = 80;

/** Ground tiles by tile number; the later of two kinds at one place stays. */
export interface Ground {
  /** Covers the tiles from one corner to the other, both in metres. */
  fill(kind: string, x0: number, z0: number, x1: number, z1: number): void;
  /** A road along the x or z axis from one point to another, with sidewalks where nothing lies yet. */
  road(x0: number, z0: number, x1: number, z1: number): void;
  /** Roads lead on to this place, where tiles of another size lie. */
  join(x: number, z: number): void;
  lay(site: Site): void;
}

const ROAD = 'road';
const SIDEWALK = 'sidewalk';

/** Which sides of a tile are open at turn 0, as north, east, south, west. */
const ROADS: readonly [string, string][] = [
  ['1010', 'road'],
  ['0011', 'road_curve'],
  ['1110', 'road_t'],
  ['1111', 'road_cross'],
  ['0010', 'road_end'],
];
/** The same for the sides where a sidewalk meets a road. */
const SIDEWALKS: readonly [string, string][] = [
  ['0001', 'sw_street'],
  ['1001', 'sw_corner'],
  ['0101', 'sw_median'],
  ['0000', 'sw_plain'],
];

const CARS = ['car_blue', 'car_grey', 'car_red', 'car_grey'];

/** Along a street sidewalks take turns with trees and parked cars. */
function curbside(i: number, j: number): string {
  const place = (i * 5 + j * 3) % 7;
  if (place === 0) return 'park_long';
  return place % 3 === 0 ? 'sw_tree' : 'sw_street';
}

export function createGround(): Ground {
  const tiles = new Map<string, string>();
  const key = (i: number, j: number) => `${i},${j}`;
  const joins = new Set<string>();
  const at = (i: number, j: number) => (joins.has(key(i, j)) ? ROAD : tiles.get(key(i, j)));

  function each(x0: number, z0: number, x1: number, z1: number, use: (i: number, j: number) => void): void {
    for (let j = Math.round(z0 / TILE); j <= Math.round(z1 / TILE); j++)
      for (let i = Math.round(x0 / TILE); i <= Math.round(x1 / TILE); i++) use(i, j);
  }

  /** North, east, south, west: 1 where the neighbour is a road. */
  function roadsAround(i: number, j: number): string {
    const sides = [at(i, j - 1), at(i + 1, j), at(i, j + 1), at(i - 1, j)];
    return sides.map((kind) => (kind === ROAD ? '1' : '0')).join('');
  }

  /** One tile before a crossing people cross the street. */
  function crossesHere(i: number, j: number): boolean {
    const ends = [
      [i, j - 1],
      [i + 1, j],
      [i, j + 1],
      [i - 1, j],
    ] as const;
    return ends.some(([a, b]) => at(a, b) === ROAD && roadsAround(a, b) === '1111');
  }

  return {
    fill(kind, x0, z0, x1, z1) {
      each(x0, z0, x1, z1, (i, j) => tiles.set(key(i, j), kind));
    },
    road(x0, z0, x1, z1) {
      const wide = x0 === x1 ? [TILE, 0] : [0, TILE];
      each(x0 - wide[0], z0 - wide[1], x1 + wide[0], z1 + wide[1], (i, j) => {
        if (at(i, j) !== ROAD) tiles.set(key(i, j), SIDEWALK);
      });
      each(x0, z0, x1, z1, (i, j) => tiles.set(key(i, j), ROAD));
    },
    join(x, z) {
      const place = key(Math.round(x / TILE), Math.round(z / TILE));
      joins.add(place);
      tiles.set(place, 'ground_grass');
    },
    lay(site) {
      for (const [place, kind] of tiles) {
        const [i, j] = place.split(',').map(Number);
        const sides = kind === ROAD || kind === SIDEWALK ? roadsAround(i, j) : '';
        let [name, turn] = [kind, 0];
        if (kind === ROAD) [name, turn] = match(ROADS, sides);
        if (kind === SIDEWALK) [name, turn] = match(SIDEWALKS, sides);
        if (name === 'road' && crossesHere(i, j)) name = 'road_zebra';
        if (name === 'sw_street') name = curbside(i, j);
        site.put(name, i * TILE, j * TILE, turn);
        if (name === 'park_long') site.at(i * TILE, j * TILE, turn).put(CARS[(i + j) & 3], -3.9, 0, 1);
      }
    },
  };
}

/** The kind whose open sides can be turned onto the wanted ones. A quarter turn takes south to east. */
function match(kinds: readonly [string, string][], wanted: string): [string, number] {
  for (const [open, kind] of kinds) {
    let sides = open;
    for (let turn = 0; turn < 4; turn++) {
      if (sides === wanted) return [kind, turn];
      const [north, east, south, west] = sides;
      sides = east + south + west + north;
    }
  }
  return [kinds[0][1], 0];
}
