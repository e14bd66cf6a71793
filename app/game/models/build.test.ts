/*
 * Checks how parts become meshes, one by one through `partMesh` and `buildParts` or combined
 * through `buildMerged`. Many assertions compare object identity, because geometries and materials
 * come from shared caches. Those caches live as long as the module, so entries made by one test
 * are still there in the next.
 */
import { Group, type Mesh, MeshBasicMaterial, MeshStandardMaterial } from 'three';
import { expect, test, vi } from 'vitest';
import { buildParts, partMesh } from './build';
import { buildMerged } from './merge';
import type { Part } from './types';

const materialOf = (part: Part, palette = {}) => partMesh(part, { palette }).material as MeshStandardMaterial;

test('mesh i is part i, also where a logo has no maker yet', () => {
  const group = new Group();
  expect(buildParts(group, undefined).children).toHaveLength(0);
  const parts: Part[] = [{ k: 'vest' }, { lg: '*', g: 'fk' }, { s: 'cyl', g: 'rw' }];
  const meshes = buildParts(group, parts).children;
  // The logo without a maker still fills slot 1 as an invisible mesh; leaving it out would shift
  // the cylinder from index 2 to 1.
  expect(meshes.map(({ visible, userData }) => [visible, userData.k, userData.g])).toEqual([
    [true, 'vest', undefined],
    [false, '', 'fk'],
    [true, '', 'rw'],
  ]);
});

test('colours, metal, glow and palette', () => {
  const acc = new MeshStandardMaterial();
  expect(materialOf({ c: 'acc', mt: 1, lt: 1 }, { acc })).toBe(acc);
  expect(materialOf({ c: '#fff' }, { '#fff': acc })).toBe(acc);
  expect(materialOf({ c: '#FFAA00' }).color.getHexString()).toBe('ffaa00');
  // '#fff' counts only as a palette key, not as a hex colour, and 'constructor' must not be found
  // on the palette's prototype.
  for (const c of ['#fff', 'acc', 'constructor', undefined]) {
    expect(materialOf({ c }).color.getHexString()).toBe('555c6e');
  }
  // `mt` is clamped to 1, hence 0.65 * 1; the text '0.5' below is read as a number and gives 1 -
  // 0.72 * 0.5 = 0.64.
  expect(materialOf({ c: 'acc', mt: 2 }).metalness).toBe(0.65);
  expect(materialOf({ c: '#ffaa00', mt: '0.5' as unknown as number }).roughness).toBeCloseTo(0.64);
  expect(materialOf({ c: '#ffaa00', lt: 1 })).toBeInstanceOf(MeshBasicMaterial);
});

test('plain solids share a geometry and are scaled, rounded boxes are built in their real size', () => {
  // The widths differ by 0.00001, which the cache key rounds away: 2.00002 and 2.00003 both become
  // 2.0000, so `twin` finds the geometry of `round`.
  const [sharp, barely, round, twin] = [0, 0.005, 0.006, 0.006].map((bv, i) =>
    partMesh({ sx: 2 + i * 0.00001, sy: 0, bv }),
  );
  expect(barely.geometry).toBe(sharp.geometry);
  expect(sharp.scale.toArray()).toEqual([2, 0.1, 0.1]);
  expect(round.geometry).not.toBe(sharp.geometry);
  expect(round.scale.toArray()).toEqual([1, 1, 1]);
  expect(twin.geometry).toBe(round.geometry);
});

test('turns about Z, then X, then Y', () => {
  const mesh = partMesh({ rx: 90, ry: 90 });
  mesh.updateMatrix();
  const forward = mesh.position.clone().set(0, 0, 1).applyMatrix4(mesh.matrix).toArray();
  // The default size of 0.1 shrinks the vector, so times 10 restores length 1; `+ 0` turns -0 into
  // 0, which `toEqual` tells apart. Turning about Y first would give [1, 0, 0].
  expect(forward.map((value) => Math.round(value * 10) + 0)).toEqual([0, -1, 0]);
});

test('of too many sizes only the older half is let go', () => {
  const freed = vi.fn();
  // Steps of 0.1 degrees are the finest the key keeps, so each `i` is an entry of its own.
  const build = (i: number) => partMesh({ s: 'tube', sg: 3, an: 20 + i / 10 }).geometry;
  const built = Array.from({ length: 1510 }, (_, i) => {
    const geometry = build(i);
    geometry.addEventListener('dispose', freed);
    return geometry;
  });
  expect(freed.mock.calls.length).toBeGreaterThan(740);
  expect(freed.mock.calls.length).toBeLessThanOrEqual(751);
  expect(build(800)).toBe(built[800]);
  expect(build(0)).not.toBe(built[0]);
});

test('a merged model looks the same in few meshes', () => {
  const palette = { acc: new MeshStandardMaterial({ color: '#ff0000', flatShading: true }) };
  const parts: Part[] = [
    { c: 'acc', x: 1, rx: 30 },
    { c: '#00ff00', s: 'cyl', x: -1 },
    { c: '#0000ff', k: 'vest' },
    { c: '#0000ff', lt: 1 },
    { c: '#d4af37', mt: 1 },
    { lg: '*' },
  ];
  const merged = buildMerged(new Group(), parts, { palette }).children as Mesh[];
  // A box has 12 separate triangles, so 36 corners; a ten-sided cylinder has 40, so 120. Role,
  // glow and metal each keep a part out of the first mesh, and the logo without a maker adds none.
  expect(merged.map((mesh) => [mesh.userData.k, mesh.geometry.attributes.position.count])).toEqual([
    ['', 36 + 120],
    ['vest', 36],
    ['', 36],
    ['', 36],
  ]);
  const { color } = merged[0].geometry.attributes;
  expect([color.getX(0), color.getY(0), color.getX(36), color.getY(36)]).toEqual([1, 0, 0, 1]);

  const again = buildMerged(new Group(), structuredClone(parts), { palette }).children as Mesh[];
  expect(again[0].geometry).toBe(merged[0].geometry);
  // Changed in place: the colours baked into the vertices must follow the palette's present
  // colour, not the material's identity.
  palette.acc.color.set('#ffffff');
  const white = buildMerged(new Group(), parts, { palette }).children as Mesh[];
  expect(white[0].geometry.attributes.color.getY(0)).toBe(1);
});
