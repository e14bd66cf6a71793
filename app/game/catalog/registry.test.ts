import { type BufferGeometry, Group, Mesh, Vector3 } from 'three';
import { expect, test } from 'vitest';
import {
  BUILD_CATALOG,
  CAT_ORDER,
  CATALOG_BY_KIND,
  NO_PAINT_CATS,
  NO_PAINT_KINDS,
  setRunTimeEntries,
} from './registry';
import type { CatalogEntry } from './types';

test('kind keys are legal and unique, save for the bed with its second button', () => {
  const keys = BUILD_CATALOG.map((entry) => entry.k);
  expect(keys.filter((k) => !/^[a-z0-9_]{1,24}$/.test(k))).toEqual([]);
  expect(keys.filter((k, i) => keys.indexOf(k) !== i && k !== 'bed')).toEqual([]);
});

test('categories form runs in the order of the builder, the hideout first', () => {
  const runs = BUILD_CATALOG.map((entry) => entry.cat).filter((cat, i, all) => cat !== all[i - 1]);
  expect(runs).toEqual(['Hideout', ...CAT_ORDER.filter((cat) => runs.includes(cat))]);
  expect(BUILD_CATALOG[0].k).toBe('sticker_pc');
});

test('what takes no paint exists', () => {
  expect([...NO_PAINT_KINDS].filter((k) => !CATALOG_BY_KIND.has(k))).toEqual([]);
  expect([...NO_PAINT_CATS].filter((cat) => !CAT_ORDER.includes(cat))).toEqual([]);
});

test('entries hold together', () => {
  const wrong = BUILD_CATALOG.filter(
    (entry) => !(entry.r > 0) || Boolean(entry.foot) !== (entry.roofMin !== undefined),
  );
  expect(wrong.map((entry) => entry.k)).toEqual([]);
});

/** What a build made, in order: kind of piece, corners, place of the first corner, materials. */
function pieces(entry: CatalogEntry) {
  const root = new Group();
  entry.build(root);
  root.updateMatrixWorld(true);
  const geometries = new Set<BufferGeometry>();
  const made: string[] = [];
  root.traverse((node) => {
    if (!(node instanceof Mesh)) return;
    const corners = node.geometry.attributes.position;
    const at = new Vector3().fromBufferAttribute(corners, 0).applyMatrix4(node.matrixWorld);
    const colours = [node.material].flat().map((material) => material?.color?.getHexString());
    geometries.add(node.geometry);
    made.push(`${corners.count} corners at ${at.toArray()} in ${colours}`);
  });
  return { made, geometries };
}

test('every kind builds the same model twice, with geometry of its own', () => {
  for (const entry of BUILD_CATALOG) {
    const first = pieces(entry);
    const second = pieces(entry);
    expect(first.made, entry.k).not.toEqual([]);
    expect(second.made, entry.k).toEqual(first.made);
    expect([...second.geometries].filter((one) => first.geometries.has(one)).length, entry.k).toBe(0);
    expect(first.made.join(), entry.k).not.toMatch(/NaN|undefined/);
  }
}, 60_000);

test('run-time entries replace their own family only', () => {
  const before = BUILD_CATALOG.length;
  const made = (k: string, family: 'mp' | 'pf'): CatalogEntry => ({
    ...{ k, name: k, cat: 'Eigene', r: 1, build: () => {} },
    [family]: true,
  });
  setRunTimeEntries('mp', [made('mp_a', 'mp'), made('mp_b', 'mp')]);
  setRunTimeEntries('pf', [made('pf_a', 'pf')]);
  setRunTimeEntries('mp', [made('mp_b', 'mp')]);
  expect(BUILD_CATALOG.slice(before).map((entry) => entry.k)).toEqual(['pf_a', 'mp_b']);
  expect(CATALOG_BY_KIND.has('mp_a')).toBe(false);
  setRunTimeEntries('mp', []);
  setRunTimeEntries('pf', []);
  expect(BUILD_CATALOG.length).toBe(before);
});
