import {
  paintAsphaltOld,
  paintBricks,
  paintChecker,
  paintGranite,
  paintMarble,
  paintSetts,
  paintSlabs,
  pickKlinker,
  pickPaver,
} from './floorPainters';
import { type FloorOptions, type FloorPainter, floorMat, floorPicture } from './groundTextures';
import { entry } from './kitFrame';
import { ftile, OX, oArc, oDisc, oPlane, tile } from './primitives';
import { pathCurve, roadCurve, roadStraight } from './sharedBuilds';
import type { CatalogEntry } from './types';
import { paintParquet, paintPlanks } from './woodPainters';

const { asphalt, lineW, lineY } = OX;

const GROUND: readonly CatalogEntry[] = [
  tile('Gras', 'ground_grass', OX.grass, 0.01),
  tile('Waldboden', 'ground_forest', OX.forest, 0.01),
  tile('Erde', 'ground_dirt', OX.dirt, 0.01),
  tile('Sand', 'ground_sand', OX.sandG, 0.01),
  tile('Schotter', 'ground_gravel', OX.gravel, 0.01),
  tile('Beton', 'ground_concrete', OX.concG, 0.015, (g) => {
    oPlane(g, 0.08, 8.06, OX.jointG, 0, 0.02, 0);
    oPlane(g, 8.06, 0.08, OX.jointG, 0, 0.02, 0);
  }),
  tile('Asphalt / Parkplatz', 'ground_asphalt', asphalt, 0.03, (g) => {
    for (const x of [-3, -1, 1, 3]) oPlane(g, 0.1, 3, lineW, x, 0.04, -2.4);
  }),
  tile('Asphalt (glatt, ohne Markierung)', 'ground_asphalt_plain', asphalt, 0.03),
];

/** A floor whose picture is painted when the kind is first built, or before, while there is time. */
function floor(k: string, name: string, key: string, paint: FloorPainter, y = 0.02, o?: FloorOptions) {
  floorPicture(key, paint);
  return ftile(name, k, () => floorMat(key, paint, o), y);
}

const FLOOR_TILES: readonly CatalogEntry[] = [
  floor('ground_wood', 'Holzboden (Dielen)', 'wood', paintPlanks([142, 100, 58], 20)),
  floor('ground_planks_dark', 'Dielen dunkel', 'planks_dark', paintPlanks([84, 56, 36], 14)),
  floor('ground_parquet', 'Parkett (Würfel)', 'parquet', paintParquet),
  floor('ground_marble', 'Marmor', 'marble', paintMarble, 0.02, { rough: 0.35 }),
  floor('ground_checker', 'Schachbrett-Fliesen', 'checker', paintChecker, 0.02, { rough: 0.5 }),
  floor('ground_klinker', 'Klinkerpflaster rot', 'klinker', paintBricks(pickKlinker)),
  floor('ground_paver_grey', 'Verbundstein grau', 'paver_grey', paintBricks(pickPaver)),
  floor('ground_granite', 'Granitplatten', 'granite', paintGranite, 0.02, { rough: 0.7 }),
  floor('ground_setts', 'Kopfsteinpflaster (alt)', 'setts', paintSetts),
  floor('ground_asphalt_old', 'Asphalt alt / rissig', 'asphalt_old', paintAsphaltOld, 0.03, {
    layer: 3,
    snowK: 0.4,
  }),
  floor('ground_slabs', 'Betonplatten 1 m', 'slabs', paintSlabs, 0.015),
];

const street = (k: string, name: string, build: CatalogEntry['build']) =>
  entry(k, name, 'Straße', 4, build, { grid: 8 });

const STREETS: readonly CatalogEntry[] = [
  street('road', 'Straße gerade', roadStraight),
  street('road_curve', 'Straße Kurve', roadCurve),
  street('road_cross', 'Kreuzung', (g) => {
    oPlane(g, 6, 8.06, asphalt, 0, 0.03, 0);
    for (const x of [-3.5, 3.5]) oPlane(g, 1, 6, asphalt, x, 0.03, 0);
    for (const sx of [-1, 1]) {
      for (const sz of [-1, 1]) {
        oPlane(g, 0.12, 1, lineW, 2.8 * sx, 0.04, 3.5 * sz);
        oPlane(g, 1, 0.12, lineW, 3.5 * sx, 0.04, 2.8 * sz);
      }
    }
  }),
  street('road_t', 'Einmündung (offen nach O)', (g) => {
    oPlane(g, 6, 8.06, asphalt, 0, 0.03, 0);
    oPlane(g, 1, 6, asphalt, 3.5, 0.03, 0);
    oPlane(g, 0.12, 8.06, lineW, -2.8, 0.04, 0);
    for (const z of [-3.5, 3.5]) {
      oPlane(g, 0.12, 1, lineW, 2.8, 0.04, z);
      oPlane(g, 0.14, 0.8, lineY, 0, 0.04, z);
    }
  }),
  street('road_zebra', 'Zebrastreifen', (g) => {
    roadStraight(g);
    for (const x of [-2.2, -1.1, 0, 1.1, 2.2]) oPlane(g, 0.7, 2.2, lineW, x, 0.045, 0);
  }),
  street('path', 'Feldweg gerade', (g) => {
    oPlane(g, 3, 8.06, OX.path, 0, 0.02, 0);
    for (const x of [-0.8, 0.8]) oPlane(g, 0.4, 8.06, OX.track, x, 0.03, 0);
  }),
  street('path_curve', 'Feldweg Kurve', pathCurve),
];

const lake = (k: string, name: string, material: typeof OX.waterS) =>
  entry(k, name, 'Wasser', 4, (g) => void oPlane(g, 8, 8, material, 0, 0.025, 0), { grid: 8 });

const WATER: readonly CatalogEntry[] = [
  lake('water_s', 'Wasser flach (begehbar)', OX.waterS),
  lake('water_d', 'Wasser tief (gesperrt)', OX.waterD),
  entry('pond', 'Teich rund (gesperrt)', 'Wasser', 5, (g) => {
    oDisc(g, 5, OX.waterD, 0, 0.025, 0, 1, 1, 24);
    oArc(g, 4.6, 5, 0, 2 * Math.PI, OX.foam, 0, 0.03, 0, 24);
  }),
];

/** Ground, floors, streets and water on the 8 m grid. */
export const EXTRA_TILES: readonly CatalogEntry[] = [...GROUND, ...FLOOR_TILES, ...STREETS, ...WATER];
