import { expect, test } from 'vitest';
import type { CatalogEntry } from '../../catalog/types';
import { catalogGroups, wbFilter } from './catalogue';
import { bApplyVals, newState, presetOf, turnWheel } from './state';

const catalog = new Map<string, CatalogEntry>([
  ['tile', { k: 'tile', name: 'Bürgersteig', cat: 'Boden', r: 4, grid: 8, build() {} }],
  ['road', { k: 'road', name: 'Straße gerade', cat: 'Boden', r: 4, build() {} }],
  ['bench', { k: 'bench', name: 'Bank', cat: 'Deko', r: 1, build() {} }],
]);
const rules = { catalog, isTerrain: (kind: string) => kind.startsWith('ter_') };

test.each([
  [7, 1, 15],
  [8, 1, 30],
  [0, -1, 345],
] as const)('from %s° a notch of %s goes to %s°', (from, way, to) => {
  const state = { ...newState(), bKind: 'bench', bRot: (from * Math.PI) / 180 };
  turnWheel(state, rules, way, { shiftKey: false, altKey: false });
  expect((state.bRot * 180) / Math.PI).toBeCloseTo(to);
});

test('tiles turn in quarters, sizes stop at their limits', () => {
  const state = { ...newState(), bKind: 'tile', bLen: 6, bScale: 0.5 };
  turnWheel(state, rules, 1, { shiftKey: false, altKey: false });
  turnWheel(state, rules, 1, { shiftKey: false, altKey: true });
  turnWheel(state, rules, -1, { shiftKey: true, altKey: false });
  expect(state).toMatchObject({ bRot: Math.PI / 2, bLen: 6, bScale: 0.5 });
});

test('a stored preset is brought within the limits, whatever it says', () => {
  const state = newState();
  bApplyVals(state, { r: 400, s: 5, l: 0, y: 50, h: 9 }, false);
  expect(presetOf(state, true)).toEqual({ r: 40, s: 3, l: 0.1, y: 40, h: 2.5 });
  bApplyVals(state, { r: -30, s: 'x', y: 1.234, h: 9 }, true);
  expect(presetOf(state, true)).toEqual({ r: 330, s: 1, l: 1, y: 1.23, h: 9 });
  expect(presetOf({ ...state, bRot: (359.6 * Math.PI) / 180 }, false).r).toBe(0);
});

test('the search finds every word, with or without its marks', () => {
  const found = (search: string) =>
    wbFilter(catalogGroups([...catalog.values()]), search).flatMap(({ buttons }) =>
      buttons.map(({ kind }) => kind),
    );
  expect([found('burger'), found('strasse'), found('gerade BODEN'), found(' ')]).toEqual([
    ...[['tile'], [], ['road'], ['tile', 'road', 'bench']],
  ]);
});
