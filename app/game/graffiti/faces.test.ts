import {
  BoxGeometry,
  BufferAttribute,
  BufferGeometry,
  Group,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  Quaternion,
  Vector3,
} from 'three';
import { expect, test } from 'vitest';
import { fingerprintFaces, numberFaces, placeFace } from './faces';

const material = new MeshBasicMaterial();

function model(...geometries: BufferGeometry[]): Group {
  const group = new Group();
  for (const geometry of geometries) group.add(new Mesh(geometry, material));
  return group;
}

function numbers(root: Group): number[] {
  root.updateWorldMatrix(true, true);
  return numberFaces(root, new Matrix4()).faces.map(({ mi }) => mi);
}

/** Two plates of 1 × 2 m at a right angle in one geometry group. */
function corner(height = 2): BufferGeometry {
  const positions = [
    [0, 0, 0, 1, 0, 0, 1, height, 0, 0, 0, 0, 1, height, 0, 0, height, 0],
    [0, 0, 1, 0, 0, 0, 0, height, 0, 0, 0, 1, 0, height, 0, 0, height, 1],
  ].flat();
  return new BufferGeometry().setAttribute('position', new BufferAttribute(new Float32Array(positions), 3));
}

const ground = (width = 4, height = 4) => new PlaneGeometry(width, height, 4, 4).rotateX(-Math.PI / 2);

test.each<[string, () => Group, number[]]>([
  ['a box numbers its six sides in group order', () => model(new BoxGeometry(1, 2, 3)), [0, 1, 2, 3, 4, 5]],
  [
    'a corner piece takes no number of a whole face',
    () => model(corner(), new PlaneGeometry(1, 1)),
    [1024, 1025, 0],
  ],
  ['ground does not shift the wall behind it', () => model(ground(), new PlaneGeometry(1, 1)), [0]],
  [
    'a narrow strip takes no paint',
    () => model(new PlaneGeometry(0.015, 1), new PlaneGeometry(0.02001, 1)),
    [0],
  ],
  ['small pieces take no paint', () => model(corner(0.09)), []],
  [
    'whole faces end at 1023, pieces go on',
    () => model(...Array.from({ length: 1026 }, () => new PlaneGeometry(1, 1)), corner()),
    [...Array.from({ length: 1024 }, (_, i) => i), 1024, 1025],
  ],
])('%s', (_, build, expected) => {
  expect(numbers(build())).toEqual(expected);
});

test('a plane turned flat by its mesh is a face like any other', () => {
  const root = model(new PlaneGeometry(1, 1));
  root.children[0].rotation.x = -Math.PI / 2;
  expect(numbers(root)).toEqual([0]);
});

test('a face knows its size and axes in the world', () => {
  const root = model(new BoxGeometry(1, 2, 3));
  root.updateWorldMatrix(true, true);
  const turned = new Quaternion().setFromAxisAngle(new Vector3(0, 1, 0), Math.PI / 2);
  const placement = new Matrix4().compose(new Vector3(10, 0, 0), turned, new Vector3(2, 1, 1));
  const front = numberFaces(root, placement).faces[4];
  const face = placeFace(front.shape, front.part.matrix);
  expect(face.widthM).toBeCloseTo(2);
  expect(face.heightM).toBeCloseTo(2);
  const rounded = (vector: Vector3) => [...vector].map((value) => Math.round(value * 100) / 100 + 0);
  expect(rounded(face.worldCenter)).toEqual([11.5, 0, 0]);
  expect(rounded(face.worldNormal)).toEqual([1, 0, 0]);
  expect(rounded(face.worldU)).toEqual([0, 0, -1]);
  expect(rounded(face.worldV)).toEqual([0, 1, 0]);
});

test('the scale of an object decides which pieces are large enough', () => {
  const root = model(corner(0.09));
  root.updateWorldMatrix(true, true);
  expect(numberFaces(root, new Matrix4().makeScale(2, 2, 2)).faces.map(({ mi }) => mi)).toEqual([1024, 1025]);
});

test('a fingerprint tells when faces change places', () => {
  const [low, high] = [new PlaneGeometry(1, 1), new PlaneGeometry(1, 1).translate(0, 1, 0)];
  const fingerprint = fingerprintFaces(model(low, high));
  expect(fingerprint).toMatch(/^2\+0 [0-9a-f]{8}$/);
  expect(fingerprintFaces(model(low.clone(), high.clone()))).toBe(fingerprint);
  expect(fingerprintFaces(model(high, low))).not.toBe(fingerprint);
});
