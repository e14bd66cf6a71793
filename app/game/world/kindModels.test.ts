import {
  BoxGeometry,
  type BufferGeometry,
  type Group,
  Mesh,
  MeshStandardMaterial,
  PlaneGeometry,
} from 'three';
import { describe, expect, test, vi } from 'vitest';
import { makeFakeGlass } from '../catalog/dayMaterials';
import type { CatalogEntry } from '../catalog/types';
import { createKindModels, lengthStep } from './kindModels';

const red = new MeshStandardMaterial();
const blue = new MeshStandardMaterial();
const clear = new MeshStandardMaterial({ transparent: true });
const glass = makeFakeGlass();

/** A cube; `more` sets fields of its mesh. */
function piece(material: MeshStandardMaterial, more: Partial<Mesh> = {}): Mesh {
  return Object.assign(new Mesh<BufferGeometry, MeshStandardMaterial>(new BoxGeometry(), material), more);
}

function at(mesh: Mesh, x: number, y: number): Mesh {
  mesh.position.set(x, y, 0);
  return mesh;
}

function modelOf(pieces: () => Mesh[], more: Partial<CatalogEntry> = {}): Group {
  const entry: CatalogEntry = {
    k: 'k',
    name: '',
    cat: '',
    r: 1,
    build: (g) => void g.add(...pieces()),
    ...more,
  };
  return createKindModels({ catalog: new Map([['k', entry]]) }).model('k').root;
}

const vertices = (root: Group) =>
  root.children.map((mesh) => (mesh as Mesh).geometry.attributes.position.count);

describe('merging', () => {
  test('meshes of one material become one behind those that stay, in the order their materials appear', () => {
    const root = modelOf(() => [
      piece(blue),
      piece(red),
      piece(clear),
      piece(red),
      piece(blue),
      piece(glass),
    ]);
    expect(root.children.map((mesh) => (mesh as Mesh).material)).toEqual([clear, blue, red, glass]);
    expect(vertices(root)).toEqual([24, 48, 48, 24]);
  });

  test.each<[string, Partial<Mesh>]>([
    ['named', { name: 'pole' }],
    ['marked', { userData: { mp: true } }],
    ['hidden', { visible: false }],
    ['drawn in an order of its own', { renderOrder: 2 }],
    ['a plane', { geometry: new PlaneGeometry() }],
  ])('a mesh that is %s stays by itself', (_, more) => {
    expect(modelOf(() => [piece(red), piece(red, more), piece(red)]).children).toHaveLength(2);
  });

  test('a mirrored mesh and one with a piece on it stay by themselves', () => {
    const mirrored = piece(red);
    mirrored.scale.x = -1;
    const carrier = piece(red).add(piece(blue));
    expect(modelOf(() => [piece(red), mirrored, carrier, piece(red)]).children).toHaveLength(3);
  });

  test('places, turns and both kinds of index are baked in', () => {
    const plain = at(piece(red, { geometry: new BoxGeometry().toNonIndexed() }), 10, 0);
    const [{ geometry }] = modelOf(() => [piece(red).rotateY(Math.PI / 4), plain]).children as Mesh[];
    geometry.computeBoundingBox();
    expect(geometry.boundingBox!.min.x).toBeCloseTo(-Math.SQRT1_2);
    expect(geometry.boundingBox!.max.x).toBeCloseTo(10.5);
    expect(geometry.index!.count).toBe(72);
  });

  test('more vertices than 16 bits can number', () => {
    const fine = new BoxGeometry(1, 1, 1, 80, 80, 1);
    const root = modelOf(() => Array.from({ length: 6 }, () => piece(red, { geometry: fine })));
    const { index, attributes } = (root.children[0] as Mesh).geometry;
    expect(attributes.position.count).toBeGreaterThan(65535);
    expect(index!.array).toBeInstanceOf(Uint32Array);
  });

  test('roof parts stay apart', () => {
    const pieces = () => [piece(red), piece(red), at(piece(red), 0, 3), at(piece(red), 1, 3)];
    expect(vertices(modelOf(pieces, { foot: [0, 0, 1, 1], roofMin: 2.5 }))).toEqual([24, 24, 48]);
  });
});

test.each([
  [1.03, 1],
  [1.05, 17 / 16],
  [0.01, 1 / 16],
  ['2', 2],
  [undefined, 1],
  [0, 1],
])('length factor %s is built as %s', (ln, step) => {
  expect(lengthStep({ lenBuild: true } as CatalogEntry, ln)).toBe(step);
  expect(lengthStep(undefined, ln)).toBe(1);
});

test('a kind that is unknown or cannot be built stands as a cube, and others do not suffer', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const build = () => {
    throw new Error('no picture');
  };
  const catalog = new Map([['broken', { k: 'broken', name: '', cat: '', r: 1, build }]]);
  const models = createKindModels({ catalog });
  for (const kind of ['broken', 'new']) expect(models.model(kind).root.children).toHaveLength(1);
  models.model('broken');
  expect(error).toHaveBeenCalledOnce();
  expect(models.makeModel('new')).not.toBe(models.model('new').root);
});
