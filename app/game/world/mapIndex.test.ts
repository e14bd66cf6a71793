import { expect, test } from 'vitest';
import type { CatalogEntry } from '../catalog/types';
import { createMapIndex, type MapEntry } from './mapIndex';

function kind(k: string, cat: string, more: Partial<CatalogEntry> = {}): [string, CatalogEntry] {
  return [k, { k, cat, name: k, r: 1, build() {}, ...more }];
}
const foot = [0, 0, 2, 2] as const;
const catalog = new Map([
  kind('crate', 'Deckung'),
  kind('ind_highbay', 'Industrie', { nomap: true }),
  kind('ind_tube', 'Industrie', { nomap: true }),
  kind('cty_wall_lamp', 'Stadt', { nomap: true }),
  kind('bed', 'Hideout', { nomap: true }),
  kind('spawn_pt', 'Marker', { marker: true }),
  kind('roof_gable', 'Bauteile', { nomap: true, foot }),
  kind('roof_edge', 'Bauteile', { nomap: true }),
  kind('pizzeria', 'Marker', { marker: true }),
  kind('ev_halloween_fackel', 'Deko'),
]);

function entriesAt(index: ReturnType<typeof createMapIndex>, x: number, z: number): MapEntry[] {
  const found: MapEntry[] = [];
  index.eachIn(x, z, x, z, (entry) => found.push(entry));
  return found;
}

test.each([
  ['crate', 'map'],
  ['a kind nobody knows', 'map'],
  ['ind_highbay', 'map'],
  ['roof_gable', 'map'],
  ['pizzeria', 'station'],
  ['ind_tube', 'nowhere'],
  ['cty_wall_lamp', 'nowhere'],
  ['bed', 'nowhere'],
  ['spawn_pt', 'nowhere'],
  ['roof_edge', 'nowhere'],
  ['ev_halloween_fackel', 'nowhere'],
])('%s is filed: %s', (k, place) => {
  const index = createMapIndex(catalog);
  index.mapAdd({ id: 7, k, x: 1, z: 2 });
  const found = index.mapObjs.has(7) ? 'map' : index.miniNpcs.has(7) ? 'station' : 'nowhere';
  expect(found).toBe(place);
  index.mapDel(7);
  expect([index.mapObjs.size, index.miniNpcs.size]).toEqual([0, 0]);
});

test('an object placed again moves to its new cell; what is missing or 0 takes its default', () => {
  const index = createMapIndex(catalog);
  index.mapAdd({ id: 1, k: 'crate', x: 5, z: 5, s: 3 });
  index.mapAdd({ id: 1, k: 'crate', x: -70, z: 5, s: 0 });
  expect(entriesAt(index, 5, 5)).toEqual([]);
  expect(entriesAt(index, -65, 5)).toEqual([{ id: 1, k: 'crate', x: -70, z: 5, r: 0, s: 1, ln: 1, y: 0 }]);
});

test('the first packet starts the list anew, later ones add to it', () => {
  const index = createMapIndex(catalog);
  const ids = () => [...index.mapObjs.keys()];
  const row = (id: number) => [id, 'crate', 0, 0, 0.5, 2, 1.5, 3];
  index.mapAdd({ id: 1, k: 'crate', x: 0, z: 0 });
  index.onMapObjs({ from: 0, list: [row(2)] });
  index.onMapObjs({ from: '0', list: [row(3), null] });
  index.onMapObjs({ from: 2 });
  // Of absurd size, as no other road lets it in either.
  index.onMapObjs({ from: 2, list: [[4, 'crate', 0, 0, 0, 100, 100, 0]] });
  expect(ids()).toEqual([2, 3]);
  expect(index.mapObjs.get(3)).toEqual({ id: 3, k: 'crate', x: 0, z: 0, r: 0.5, s: 2, ln: 1.5, y: 3 });
});

test('those who join hear of every object, also of those no map shows', () => {
  const index = createMapIndex(catalog);
  const lamps = new Set<number>();
  index.join({
    add: ({ id }) => lamps.add(id),
    remove: (id) => lamps.delete(id),
    clear: () => lamps.clear(),
  });
  index.onMapObjs({
    from: 0,
    list: [
      [1, 'ind_tube'],
      [2, 'ev_halloween_fackel'],
      [3, 'pizzeria'],
    ],
  });
  index.mapDel(2);
  expect([...lamps]).toEqual([1, 3]);
  index.mapClear();
  expect(lamps.size).toBe(0);
});
