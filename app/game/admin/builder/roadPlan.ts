import type { PlacedObject } from '../../sim/types';
import type { PlacedPiece } from './pieces';

/** Edge of a cell, m. Cell (i, j) is the tile centred at x = 8i, z = 8j. */
export const RN_CELL = 8;
const QUARTER = Math.PI / 2;
/** How far a tile may stand off its cell's middle (m), and how much it may be scaled, to belong to the grid. */
const OFF_GRID = 0.06;
const SCALED = 0.01;
/** Rotations closer than this are the same, rad. */
const SAME_ROT = 0.02;

export type Cell = readonly [i: number, j: number];
export type RoadFamily = 'mark' | 'plain' | 'lane' | 'path';
type TileType = 'straight' | 'curve' | 't' | 'cross' | 'end';

/** Neighbours in cells: north, east, south, west. Bit d of a mask stands for direction d. */
const RN_DIR: readonly Cell[] = [
  [0, -1],
  [1, 0],
  [0, 1],
  [-1, 0],
];

/** Where each type of tile connects before it is turned; the first that fits is taken. */
const RN_BASE: readonly (readonly [TileType, number])[] = [
  ['straight', 5],
  ['curve', 12],
  ['t', 7],
  ['cross', 15],
  ['end', 4],
];

export interface RoadKit {
  label: string;
  kinds: Readonly<Partial<Record<TileType, string>>> & { straight: string };
  /** Wide enough for sidewalks with curbs. */
  curbed: boolean;
  /** Only roads of one net join. */
  net: 'road' | 'path';
}

const kit = (label: string, kinds: string, curbed: boolean, net: RoadKit['net'] = 'road'): RoadKit => {
  const [straight, curve, t, cross, end] = kinds.split(' ');
  return { label, kinds: { straight, curve, t, cross, end }, curbed, net };
};

export const RN_FAM: Readonly<Record<RoadFamily, RoadKit>> = {
  mark: kit('Straße mit Markierung (6 m)', 'road road_curve road_t road_cross road_end', true),
  plain: kit(
    'Straße ohne Markierung (6 m)',
    'road_plain road_plain_curve road_plain_t road_plain_x road_hammer',
    true,
  ),
  lane: kit('Anliegerstraße (4 m)', 'lane lane_curve lane_t lane_x lane_hammer', false),
  path: kit(
    'Gehweg-Pfad schmal (2,4 m, eigenes Netz)',
    'walk_straight walk_curve walk_t walk_cross',
    false,
    'path',
  ),
};

const RN_KIND: ReadonlyMap<string, RoadFamily> = new Map(
  (Object.keys(RN_FAM) as RoadFamily[]).flatMap((family) =>
    Object.values(RN_FAM[family].kinds).flatMap((kind) => (kind ? [[kind, family] as const] : [])),
  ),
);
const RN_WALK: ReadonlySet<string> = new Set([
  ...['sw_street', 'sw_corner', 'sw_corner_r2', 'sw_corner_r4'],
  ...['sw_median', 'sw_tree', 'sw_median_tree', 'sw_plain'],
]);

/** A tile that is wanted somewhere; `rot` in whole quarter turns, rad. */
export interface RoadTile {
  kind: string;
  rot: number;
}

export interface RoadOptions {
  /** Sidewalks come by themselves beside wide roads. */
  walk: boolean;
  /** Kind of the sidewalks' corners. */
  corner: string;
  trees: boolean;
}

type Roads = ReadonlyMap<string, RoadFamily>;

/** The tiles that stand on the grid. */
export interface RoadScan {
  roads: Map<string, RoadFamily>;
  /** Cells with a sidewalk and no road. */
  walks: Set<string>;
  have: Map<string, { id: number; kind: string; rot: number }[]>;
}

/** A placed object as the map of the whole world knows it. */
export type GridObject = Pick<PlacedObject, 'id' | 'k' | 'x' | 'z' | 'r' | 's' | 'ln'>;

export function rnKey(i: number, j: number): string {
  return `${i},${j}`;
}

const cellOf = (key: string) => key.split(',').map(Number) as [number, number];

/** A mask after k quarter turns: what was open to direction i is open to i − k. */
function rnRotMask(mask: number, k: number): number {
  return ((mask >> k) | (mask << (4 - k))) & 15;
}

/** The least number of quarter turns that bring one mask to another; −1: none does. */
function turnsTo(base: number, mask: number): number {
  return [0, 1, 2, 3].findIndex((k) => rnRotMask(base, k) === mask);
}

/** The road tile that connects to the neighbours of a mask. */
export function rnRoadTile(mask: number, { kinds }: RoadKit): RoadTile {
  for (const [type, base] of RN_BASE) {
    const turns = turnsTo(base, mask);
    if (turns < 0) continue;
    const kind = kinds[type];
    // A net without end tiles ends with a straight one.
    return kind ? { kind, rot: turns * QUARTER } : { kind: kinds.straight, rot: (turns % 2) * QUARTER };
  }
  return { kind: kinds.straight, rot: 0 };
}

/** The sidewalk tile with curbs towards the wide roads of a mask. */
export function rnWalkTile(mask: number, { trees, corner }: RoadOptions, i: number, j: number): RoadTile {
  const tile = (kind: string, base: number): RoadTile => ({ kind, rot: turnsTo(base, mask) * QUARTER });
  if (turnsTo(8, mask) >= 0) return tile(trees && (i + j) % 2 === 0 ? 'sw_tree' : 'sw_street', 8);
  if (turnsTo(9, mask) >= 0) return tile(corner || 'sw_corner_r2', 9);
  if (turnsTo(10, mask) >= 0) return tile(trees ? 'sw_median_tree' : 'sw_median', 10);
  return { kind: 'sw_plain', rot: 0 };
}

function maskOf(i: number, j: number, joins: (key: string) => boolean): number {
  return RN_DIR.reduce((mask, [di, dj], d) => mask | (Number(joins(rnKey(i + di, j + dj))) << d), 0);
}

/** The tiles of a drawn state; with `only`, of those cells. */
export function rnPlan(
  roads: Roads,
  walks: Iterable<string>,
  options: RoadOptions,
  only?: ReadonlySet<string>,
) {
  const road = new Map<string, RoadTile>();
  const walk = new Map<string, RoadTile>();
  const wanted = (key: string) => !only || only.has(key);
  const drawn = new Set(walks);
  const beside = new Set(drawn);
  const isCurbed = (key: string) => {
    const family = roads.get(key);
    return family !== undefined && RN_FAM[family].curbed;
  };
  for (const [key, family] of roads) {
    const { net, curbed } = RN_FAM[family];
    const [i, j] = cellOf(key);
    const joins = (other: string) => {
      const neighbour = roads.get(other);
      return neighbour !== undefined && RN_FAM[neighbour].net === net;
    };
    if (wanted(key)) road.set(key, rnRoadTile(maskOf(i, j, joins), RN_FAM[family]));
    if (curbed && options.walk) for (const [di, dj] of RN_DIR) beside.add(rnKey(i + di, j + dj));
  }
  for (const key of beside) {
    if (roads.has(key) || !wanted(key)) continue;
    const [i, j] = cellOf(key);
    const mask = maskOf(i, j, isCurbed);
    if (mask > 0) walk.set(key, rnWalkTile(mask, options, i, j));
    else if (drawn.has(key)) walk.set(key, { kind: 'sw_plain', rot: 0 });
  }
  return { road, walk };
}

/** The cell of an object that stands on the grid, unscaled. */
function rnOnGrid({ x, z, s, ln }: GridObject): Cell | undefined {
  const [i, j] = [Math.round(x / RN_CELL), Math.round(z / RN_CELL)];
  const isPlain = (factor = 1) => Math.abs((factor || 1) - 1) < SCALED;
  const fits = Math.abs(x - RN_CELL * i) < OFF_GRID && Math.abs(z - RN_CELL * j) < OFF_GRID;
  return fits && isPlain(s) && isPlain(ln) ? [i, j] : undefined;
}

/** Reads the roads and sidewalks among placed objects; what is off the grid is no business of the brush. */
export function rnScan(objects: Iterable<GridObject>): RoadScan {
  const scan: RoadScan = { roads: new Map(), walks: new Set(), have: new Map() };
  for (const object of objects) {
    const { id, k: kind, r: rot = 0 } = object;
    const family = RN_KIND.get(kind);
    if (!family && !RN_WALK.has(kind)) continue;
    const cell = rnOnGrid(object);
    if (!cell) continue;
    const key = rnKey(...cell);
    if (!family) scan.walks.add(key);
    else if (!scan.roads.has(key)) scan.roads.set(key, family);
    const tiles = scan.have.get(key);
    if (tiles) tiles.push({ id, kind, rot });
    else scan.have.set(key, [{ id, kind, rot }]);
  }
  for (const key of scan.roads.keys()) scan.walks.delete(key);
  return scan;
}

function rnSameRot(a: number, b: number): boolean {
  const turn = (((a - b) % (2 * Math.PI)) + 2 * Math.PI) % (2 * Math.PI);
  return turn < SAME_ROT || turn > 2 * Math.PI - SAME_ROT;
}

/** What has to go and to come where cells changed; the cells around them adapt. `limit` is the edge of the map, m. */
export function rnDiff(
  scan: RoadScan,
  roads: Roads,
  walks: ReadonlySet<string>,
  options: RoadOptions,
  changed: Iterable<string>,
  limit?: number,
): { del: number[]; add: PlacedPiece[] } {
  const region = new Set<string>();
  for (const key of changed) {
    const [i, j] = cellOf(key);
    for (let a = -1; a <= 1; a++) for (let b = -1; b <= 1; b++) region.add(rnKey(i + a, j + b));
  }
  const plan = rnPlan(roads, walks, options, region);
  const del: number[] = [];
  const add: PlacedPiece[] = [];
  for (const key of region) {
    const wanted = plan.road.get(key) ?? plan.walk.get(key);
    const have = scan.have.get(key) ?? [];
    const kept = wanted && have.find(({ kind, rot }) => kind === wanted.kind && rnSameRot(rot, wanted.rot));
    for (const tile of have) if (tile !== kept) del.push(tile.id);
    if (!wanted || kept) continue;
    const [x, z] = cellOf(key).map((cell) => cell * RN_CELL);
    if (limit !== undefined && (Math.abs(x) > limit || Math.abs(z) > limit)) continue;
    const rot = Math.round((wanted.rot % (2 * Math.PI)) * 1000) / 1000;
    add.push({ kind: wanted.kind, x, z, rot, scale: 1 });
  }
  return { del, add };
}

/** Looks up the tiles in the cell of a piece. */
export function rnStanding({ have }: RoadScan): (piece: PlacedPiece) => readonly number[] {
  return ({ x, z }) =>
    (have.get(rnKey(Math.round(x / RN_CELL), Math.round(z / RN_CELL))) ?? []).map(({ id }) => id);
}

/** The cells of a stroke: along its longer side, or with a corner first along x and then along z. */
export function rnPath([ai, aj]: Cell, [bi, bj]: Cell, corner: boolean): Cell[] {
  const path: Cell[] = [[ai, aj]];
  const go = (i: number, j: number) => {
    let [atI, atJ] = path[path.length - 1];
    while (atI !== i || atJ !== j) {
      atI += Math.sign(i - atI);
      atJ += Math.sign(j - atJ);
      path.push([atI, atJ]);
    }
  };
  if (corner || Math.abs(bi - ai) >= Math.abs(bj - aj)) go(bi, aj);
  else go(ai, bj);
  if (corner) go(bi, bj);
  return path;
}
