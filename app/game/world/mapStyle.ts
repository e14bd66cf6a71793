import { BUILDING_PARTS, type CatalogEntry } from '../catalog/types';
import type { BodyDefinition } from '../sim/types';
import { isRoof } from './mapIndex';
import type { TerrainKindDef } from './terrain';

/** In the object's own frame at scale 1, m: [centre x, centre z, …] with a radius or two half sides. */
export type MapShape =
  | { c: readonly [x: number, z: number, radius: number]; b?: undefined }
  | { b: readonly [x: number, z: number, halfWidth: number, halfDepth: number]; c?: undefined };

/** The flat symbol of a kind, seen from above. */
export interface MapStyle {
  /** 0 ground tiles, 1 water, terrain and paths, 2 sidewalks, 3 roads, 4 objects, 5 roofs. */
  layer: 0 | 1 | 2 | 3 | 4 | 5;
  col: string;
  sh: readonly MapShape[];
  /** Radius of the circle around the origin that holds all shapes, m. */
  ext: number;
  /** Building: drawn with shadow and outline. */
  bld: boolean;
  /** Piece of a building kit: houses put together from them are outlined as a whole. */
  piece: boolean;
  /** Gable roof: one half darker, with a ridge. */
  roof: boolean;
  /** Road with a dashed centre line. */
  dash: boolean;
}

export interface MapStylesEnv {
  catalog: ReadonlyMap<string, CatalogEntry>;
  /** The kind's bodies: a wall is as long on the map as the one the player bumps into. */
  bodiesOf(kind: string): readonly BodyDefinition[] | undefined;
  terrainKinds: ReadonlyMap<string, TerrainKindDef>;
}

export interface MapStyles {
  mapStyle(kind: string): MapStyle;
  /** Forgets all styles; the catalog or the bodies may be others now. */
  clear(): void;
}

const MM = {
  asphalt: '#2a2e39',
  walkway: '#b7b2a6',
  alley: '#6f6a64',
  wall: '#d8d2c4',
  brickRoof: '#b5533f',
  sheetRoof: '#8d9bb0',
  flatRoof: '#a9adb9',
};
export const TREE_GREEN = '#2f7a45';
const UNKNOWN_KIND = '#ff00ff';

const MAP_GROUND = new Map([
  ['ground_grass', '#3d5f30'],
  ['ground_forest', '#2b3f25'],
  ['ground_dirt', '#6d543a'],
  ['ground_sand', '#c2ad7c'],
  ['ground_gravel', '#7b7b80'],
  ['ground_concrete', '#8b93a6'],
  ['ground_asphalt', '#474b55'],
  ['ground_asphalt_plain', '#474b55'],
  ['ground_wood', '#8a6238'],
  ['ground_planks_dark', '#4e3422'],
  ['ground_parquet', '#96683c'],
  ['ground_marble', '#dcdad6'],
  ['ground_checker', '#8a8a8c'],
  ['ground_klinker', '#9a4a38'],
  ['ground_paver_grey', '#8f8f8d'],
  ['ground_granite', '#808085'],
  ['ground_setts', '#76706a'],
  ['ground_asphalt_old', '#40434a'],
  ['ground_slabs', '#979a9e'],
  ['ground_snow', '#e8eef4'],
  ['ground_mud', '#4d3b2a'],
  ['ground_cobble', '#77716a'],
  ['ground_tiles', '#c3c8cf'],
  ['ground_metal', '#4a505c'],
  ['ground_carpet', '#7a2f35'],
  ['ground_rubble', '#6a655d'],
  ['ground_steppe', '#8c8a4c'],
  ['ground_cellar', '#8d8e90'],
]);

const FURNITURE = '#b59a74';
const MAP_CAT = new Map([
  ['Bauten', MM.wall],
  ['Deckung', '#a89060'],
  ['Sperren', '#d4a24a'],
  ['Wracks', '#c26b5a'],
  ['Deko', '#7d8bb0'],
  ['Stadt', '#8d97b3'],
  ['Natur', '#4f9a55'],
  [BUILDING_PARTS, '#d2c9b4'],
  ['Innenraum', FURNITURE],
  ['Wohnen', FURNITURE],
  ['Küche', FURNITURE],
  ['Bad', FURNITURE],
  ['Schlafen', FURNITURE],
  ['Büro', FURNITURE],
  ['Tischdeko', FURNITURE],
  ['Garage', '#8a909a'],
  ['Industrie', '#8a909a'],
  ['Militär', '#6f7352'],
]);
const OTHER_CAT = '#c3c9d6';
const BLD_CAT = new Set(['Bauten', BUILDING_PARTS, 'Tankstelle', 'Bank', 'Militär', 'Industrie', 'Garage']);

const ROAD_LINE = new Set(['road', 'road_zebra', 'road_plain', 'road_solid', 'road_end']);
const LEAFY = new Set(['tree', 'pine', 'birch', 'oak', 'palm', 'snow_pine']);
const ROCKS = new Set(['rock', 'rock_big', 'cliff']);
/** Terrain areas are translucent: "#rrggbbaa". */
const TERRAIN_COLOURS = new Map([
  ['ter_pit', '#14161c99'],
  ['ter_mountain', '#9aa0b0aa'],
  ['ter_cliff', '#b09a6eaa'],
  ['ter_ramp', '#c9b27caa'],
]);
const HILL = '#8a7a58aa';

/** An 8 m tile, a little larger so that no gap shows between neighbours. */
const TILE = box(0, 0, 4.05, 4.05);

type Symbol = Pick<MapStyle, 'layer' | 'col' | 'sh'> & Partial<MapStyle>;

export function createMapStyles({ catalog, bodiesOf, terrainKinds }: MapStylesEnv): MapStyles {
  const mapStyles = new Map<string, MapStyle>();

  function symbolOf(kind: string): Symbol {
    const entry = catalog.get(kind);
    return (
      ownLook(kind, entry) ??
      roofSymbol(kind, entry) ??
      groundSymbol(kind) ??
      terrainSymbol(kind, terrainKinds.get(kind)) ??
      waySymbol(kind) ??
      treeSymbol(kind) ??
      objectSymbol(kind, entry, bodiesOf(kind))
    );
  }

  return {
    mapStyle(kind) {
      const known = mapStyles.get(kind);
      if (known) return known;
      const symbol = symbolOf(kind);
      const dash = symbol.layer === 3 && ROAD_LINE.has(kind);
      const style = { bld: false, piece: false, roof: false, ...symbol, dash, ext: extentOf(symbol.sh) };
      mapStyles.set(kind, style);
      return style;
    },
    clear: () => mapStyles.clear(),
  };
}

/** What the catalog itself wants drawn; some of its colours stand for the map's own. */
function ownLook(kind: string, entry: CatalogEntry | undefined): Symbol | undefined {
  if (!entry?.map) return undefined;
  const { col, b } = entry.map;
  const sh = [b.length === 2 ? box(0, 0, b[0], b[1]) : { b }];
  if (isRoad(kind) || col === '#474b55') return { layer: 3, col: MM.asphalt, sh };
  const own = col === '#a3a7b0' ? MM.walkway : col === '#77716a' ? MM.alley : col;
  return { layer: entry.cat === 'Bürgersteig' || kind === 'sidewalk' ? 2 : 1, col: own, sh };
}

function roofSymbol(kind: string, entry: CatalogEntry | undefined): Symbol | undefined {
  if (!isRoof(kind) || !entry?.foot) return undefined;
  const [x, z, halfWidth, halfDepth] = entry.foot;
  const isFlat = kind.startsWith('roof_flat') || kind.startsWith('pb_roof');
  const isShed = kind.startsWith('roof_shed');
  return {
    layer: 5,
    col: isFlat ? MM.flatRoof : isShed || kind.endsWith('_s') ? MM.sheetRoof : MM.brickRoof,
    sh: [box(x, z, halfWidth, halfDepth)],
    bld: true,
    roof: isShed || kind.startsWith('roof_g'),
  };
}

function groundSymbol(kind: string): Symbol | undefined {
  const ground = MAP_GROUND.get(kind);
  if (ground) return { layer: 0, col: ground, sh: [TILE] };
  if (kind === 'water_s') return { layer: 1, col: '#4b93b5', sh: [TILE] };
  if (kind === 'water_d') return { layer: 1, col: '#1f5a86', sh: [TILE] };
  if (kind === 'pond') return { layer: 1, col: '#1f5a86', sh: [circle(0, 0, 4.9)] };
  return undefined;
}

function terrainSymbol(kind: string, def: TerrainKindDef | undefined): Symbol | undefined {
  if (!def) return undefined;
  const { R = 0, hw = 0, hd = 0 } = def;
  const isRectangular = kind === 'ter_cliff' || kind === 'ter_ramp';
  const sh = [isRectangular ? box(0, 0, hw, hd) : circle(0, 0, R)];
  return { layer: 1, col: TERRAIN_COLOURS.get(kind) ?? HILL, sh };
}

function waySymbol(kind: string): Symbol | undefined {
  if (kind === 'road' || kind === 'road_zebra')
    return { layer: 3, col: MM.asphalt, sh: [box(0, 0, 3, 4.05)] };
  if (isRoad(kind)) return { layer: 3, col: MM.asphalt, sh: [TILE] };
  if (kind === 'path') return { layer: 1, col: '#7a6243', sh: [box(0, 0, 1.5, 4.05)] };
  if (kind === 'path_curve') return { layer: 1, col: '#7a6243', sh: [TILE] };
  if (kind.startsWith('sw_')) return { layer: 2, col: MM.walkway, sh: [TILE] };
  return undefined;
}

function treeSymbol(kind: string): Symbol | undefined {
  if (LEAFY.has(kind)) return { layer: 4, col: TREE_GREEN, sh: [circle(0, 0, 1.8)] };
  if (kind === 'tree_dead') return { layer: 4, col: '#6b5a44', sh: [circle(0, 0, 1)] };
  return undefined;
}

function objectSymbol(
  kind: string,
  entry: CatalogEntry | undefined,
  bodies: readonly BodyDefinition[] | undefined,
): Symbol {
  const sh: MapShape[] = [];
  for (const { c, b } of bodies ?? []) {
    if (c) sh.push(circle(c[0], c[1], c[2]));
    else if (b) sh.push(box(b[0], b[1], b[2], b[3]));
  }
  if (sh.length === 0) sh.push(circle(0, 0, Math.max(entry?.nomap ? 0.8 : 0.5, 0.7 * (entry?.r ?? 0.8))));
  const bld = BLD_CAT.has(entry?.cat ?? '') && sh.some(({ b }) => b);
  return { layer: 4, col: objectColour(kind, entry), sh, bld, piece: bld && entry?.cat === BUILDING_PARTS };
}

function objectColour(kind: string, entry: CatalogEntry | undefined): string {
  if (ROCKS.has(kind)) return '#8a90a0';
  if (/laterne|lamp|ampel/.test(kind)) return '#ffd36a';
  return entry ? (MAP_CAT.get(entry.cat) ?? OTHER_CAT) : UNKNOWN_KIND;
}

function isRoad(kind: string): boolean {
  return kind.startsWith('road') && !kind.startsWith('roadblock') && !kind.startsWith('road_arrow');
}

function extentOf(shapes: readonly MapShape[]): number {
  const reaches = shapes.map(({ b, c }) =>
    b ? Math.hypot(b[0], b[1]) + Math.hypot(b[2], b[3]) : Math.hypot(c[0], c[1]) + c[2],
  );
  return Math.max(0.3, ...reaches);
}

function box(x: number, z: number, halfWidth: number, halfDepth: number): MapShape {
  return { b: [x, z, halfWidth, halfDepth] };
}

function circle(x: number, z: number, radius: number): MapShape {
  return { c: [x, z, radius] };
}
