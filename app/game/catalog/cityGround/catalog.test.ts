/*
 * Builds catalog entries into real groups and checks the resulting geometry: the length and
 * texture scale of a sidewalk strip, and that flat meshes of both street catalogs face upwards.
 */
import { Box3, BoxGeometry, type BufferGeometry, Group, Mesh, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { CATALOG_STRASSE } from '../mainRoads/catalog';
import type { CatalogEntry } from '../types';
import { CATALOG_STADT } from './catalog';

function build(entry: CatalogEntry | undefined, lq?: number): Group {
  const model = new Group();
  entry?.build(model, lq);
  // Both tests measure in world space, and `downwards` reads `matrixWorld` directly.
  model.updateMatrixWorld(true);
  return model;
}

test.each([
  [undefined, 4],
  [5 / 16, 1.25],
  [2, 8],
])('strips at length factor %s are %s m long, their paving at true size', (lq, metres) => {
  const strip = build(
    CATALOG_STADT.find(({ k }) => k === 'walk_slab'),
    lq,
  );
  expect(new Box3().setFromObject(strip).getSize(new Vector3()).x).toBeCloseTo(metres);
  const { uv } = (strip.children[0] as Mesh).geometry.attributes;
  const u = Array.from({ length: uv.count }, (_, i) => uv.getX(i));
  // The paving repeats every 2 m, so a strip of 8 m must span 4 in u.
  expect(Math.max(...u) - Math.min(...u)).toBeCloseTo(metres / 2);
});

/** Triangles that point down, in the world. */
function downwards(mesh: Mesh<BufferGeometry>): number {
  // Without an index, each three positions in a row are one triangle.
  const flat = mesh.geometry.index ? mesh.geometry.toNonIndexed() : mesh.geometry;
  const corner = (i: number) =>
    new Vector3().fromBufferAttribute(flat.attributes.position, i).applyMatrix4(mesh.matrixWorld);
  let found = 0;
  for (let i = 0; i < flat.attributes.position.count; i += 3) {
    const [a, b, c] = [corner(i), corner(i + 1), corner(i + 2)];
    // Counter-clockwise corners seen from above give a normal with positive y; a negative one is
    // culled from above.
    if (b.sub(a).cross(c.sub(a)).y < 0) found++;
  }
  return found;
}

test('whatever lies flat on the street can be seen from above', () => {
  const hidden: string[] = [];
  for (const entry of [...CATALOG_STADT, ...CATALOG_STRASSE]) {
    build(entry).traverse((node) => {
      // A box has an underside in any case, so its downward triangles prove nothing.
      if (!(node instanceof Mesh) || node.geometry instanceof BoxGeometry) return;
      const { min, max } = new Box3().setFromObject(node, true);
      if (max.y - min.y < 1e-6 && downwards(node) > 0) hidden.push(entry.k);
    });
  }
  expect(hidden).toEqual([]);
});
