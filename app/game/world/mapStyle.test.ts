import { expect, test } from 'vitest';
import type { CatalogEntry } from '../catalog/types';
import type { BodyDefinition } from '../sim/types';
import { createMapStyles } from './mapStyle';
import { TERR_DEFS } from './terrain';

const entries: Partial<CatalogEntry>[] = [
  { k: 'sw_corner', cat: 'Bürgersteig', map: { col: '#a3a7b0', b: [4, 2] } },
  { k: 'road_main', cat: 'Hauptstraße', map: { col: '#123456', b: [1, 0, 4, 4] } },
  { k: 'lot', cat: 'Parken', map: { col: '#474b55', b: [4, 4] } },
  { k: 'roof_gable_s', cat: 'Bauteile', foot: [0, 1, 6, 4] },
  { k: 'roof_flat', cat: 'Bauteile', foot: [0, 0, 2, 2] },
  { k: 'warehouse', cat: 'Bauten' },
  { k: 'bush', cat: 'Natur', r: 1 },
  { k: 'cty_laterne', cat: 'Stadt', r: 0.3, nomap: true },
  { k: 'roadblock', cat: 'Sperren', r: 2 },
];
const bodies = new Map<string, BodyDefinition[]>([
  [
    'warehouse',
    [
      { b: [0, -4, 6, 0.2], h: 4 },
      { c: [3, 4, 1], h: 4 },
    ],
  ],
]);
const createStyles = () =>
  createMapStyles({
    catalog: new Map(entries.map((entry) => [entry.k!, entry as CatalogEntry])),
    bodiesOf: (kind) => bodies.get(kind),
    terrainKinds: TERR_DEFS,
  });

test.each([
  ['sw_corner', { layer: 2, col: '#b7b2a6', sh: [{ b: [0, 0, 4, 2] }] }],
  ['road_main', { layer: 3, col: '#2a2e39', sh: [{ b: [1, 0, 4, 4] }], dash: false }],
  ['lot', { layer: 3, col: '#2a2e39' }],
  ['roof_gable_s', { layer: 5, col: '#8d9bb0', sh: [{ b: [0, 1, 6, 4] }], bld: true, roof: true }],
  ['roof_flat', { layer: 5, col: '#a9adb9', bld: true, roof: false }],
  ['ground_grass', { layer: 0, col: '#3d5f30', sh: [{ b: [0, 0, 4.05, 4.05] }] }],
  ['ter_cliff', { layer: 1, col: '#b09a6eaa', sh: [{ b: [0, 0, 8, 5] }] }],
  ['ter_hill', { layer: 1, col: '#8a7a58aa', sh: [{ c: [0, 0, 10] }] }],
  ['road', { layer: 3, sh: [{ b: [0, 0, 3, 4.05] }], dash: true }],
  ['road_curve', { layer: 3, sh: [{ b: [0, 0, 4.05, 4.05] }], dash: false }],
  ['warehouse', { layer: 4, col: '#d8d2c4', sh: [{ b: [0, -4, 6, 0.2] }, { c: [3, 4, 1] }], bld: true }],
  ['bush', { layer: 4, col: '#4f9a55', sh: [{ c: [0, 0, 0.7] }], bld: false, ext: 0.7 }],
  ['cty_laterne', { layer: 4, col: '#ffd36a', sh: [{ c: [0, 0, 0.8] }] }],
  ['roadblock', { layer: 4, col: '#d4a24a' }],
  ['nobody knows it', { layer: 4, col: '#ff00ff', sh: [{ c: [0, 0, 0.8 * 0.7] }] }],
])('symbol of %s', (kind, style) => {
  expect(createStyles().mapStyle(kind)).toMatchObject(style);
});

test('a kind keeps its symbol until all are forgotten', () => {
  const styles = createStyles();
  const before = styles.mapStyle('bush');
  bodies.set('bush', [{ c: [0, 0, 3], h: 1 }]);
  expect(styles.mapStyle('bush')).toBe(before);
  styles.clear();
  expect(styles.mapStyle('bush').sh).toEqual([{ c: [0, 0, 3] }]);
});
