/*
 * Checks the way back from a three.js object to a list of parts. Shapes are converted with
 * `partsFromBuild`, built again with `partMesh` and compared by how far they extend in the world,
 * as the two may have different vertices. Further cases pin down what is dropped and how it is
 * counted.
 */
import {
  BoxGeometry,
  BufferGeometry,
  CircleGeometry,
  ConeGeometry,
  CylinderGeometry,
  Group,
  InstancedMesh,
  Mesh,
  MeshStandardMaterial,
  PlaneGeometry,
  Texture,
  Vector3,
} from 'three';
import { expect, test } from 'vitest';
import { partMesh } from './build';
import { partsFromBuild } from './convert';
import { r4 } from './partMath';

const material = new MeshStandardMaterial({ color: '#aa5500' });
const mesh = (geometry: BufferGeometry, own = material) => new Mesh(geometry, own);
const grouped = (...meshes: Mesh[]) => new Group().add(...meshes);

test('halves are rounded up', () => {
  // Up means towards plus infinity, so the negative half becomes 0, and not -0, which `toEqual`
  // would reject.
  expect([0.00005, -0.00005].map(r4)).toEqual([0.0001, 0]);
});

test.each([
  ['cylinder', new CylinderGeometry(0.5, 0.5, 3, 16)],
  ['cylinder, wide at the top', new CylinderGeometry(1, 0.4, 3, 16)],
  ['cone', new ConeGeometry(1, 2, 12)],
  ['disc', new CircleGeometry(1, 16)],
])('a %s stands in the world as before', (_, geometry) => {
  const source = mesh(geometry);
  // Turned about all three axes and stretched unevenly, so that a mixed-up axis or rotation order
  // shows.
  source.rotation.set(0.4, 1.1, -2);
  source.scale.set(2, 0.5, 1);
  const parent = grouped(source);
  parent.position.set(3, 1, -2);
  // Must come before `reach(source, …)`: the test itself refreshes only the world matrix of the
  // new part.
  const { parts } = partsFromBuild(parent);
  const part = partMesh(parts[0]);
  part.updateMatrixWorld();
  // The farthest any vertex gets along a direction, in world space.
  const reach = (one: Mesh, way: Vector3) => {
    const { position } = one.geometry.attributes;
    const corners = Array.from({ length: position.count }, (_, i) =>
      new Vector3().fromBufferAttribute(position, i),
    );
    return Math.max(...corners.map((corner) => corner.applyMatrix4(one.matrixWorld).dot(way)));
  };
  // Both reach equally far every way, within their facets.
  for (const way of [
    [1, 0, 0],
    [-1, 0, 0],
    [0, 1, 0],
    [0, -1, 0],
    [0, 0, 1],
    [0, 0, -1],
  ]) {
    const direction = new Vector3(...way);
    expect(Math.abs(reach(part, direction) - reach(source, direction))).toBeLessThan(0.08);
  }
});

test('a catalog object: what is approximated, skipped and cut', () => {
  const hidden = mesh(new BoxGeometry());
  hidden.visible = false;
  const ghost = mesh(new BoxGeometry(), new MeshStandardMaterial({ transparent: true, opacity: 0.01 }));
  const textured = mesh(new PlaneGeometry(2, 1), new MeshStandardMaterial({ map: new Texture() }));
  const crowd = new InstancedMesh(new BoxGeometry(), material, 2);
  // Five meshes go in and one part comes out. Only three count as skipped, so one of the four
  // dropped is not reported.
  const result = partsFromBuild(grouped(hidden, ghost, textured, crowd, mesh(new BufferGeometry())));
  expect(result).toMatchObject({ approx: 1, skipped: 3, cut: 0 });
  // The flat plane gets a thickness of 0.02, and its textured material gives a grey instead of its
  // own white.
  expect(result.parts).toMatchObject([{ n: 'Teil', c: '#a0a4ae', sx: 2, sy: 1, sz: 0.02 }]);

  const boxes = (count: number) => Array.from({ length: count }, () => mesh(new BoxGeometry()));
  const many = partsFromBuild(grouped(...boxes(700)));
  expect([many.parts.length, many.cut]).toEqual([600, 100]);
  // 600 meshes would fit the limit exactly, so the thin box is missing because of its 0.0004
  // height, and isn't counted as cut.
  const thin = partsFromBuild(grouped(...boxes(599), mesh(new BoxGeometry(1, 0.0004, 1))));
  expect([thin.parts.length, thin.cut]).toEqual([599, 0]);
});
