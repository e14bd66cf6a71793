/*
 * Checks the batches through what they leave in the scene: their number, vertex colours, winding
 * and free room. Each test puts small models into createBatches and reads the children of its
 * group, without a renderer. Two boxes have 48 vertices and fit into a first batch of 2048, so a
 * second batch means a second style.
 */
import {
  type BatchedMesh,
  BoxGeometry,
  Group,
  type Material,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  PlaneGeometry,
} from 'three';
import { describe, expect, test } from 'vitest';
import { createBatches } from './batches';
import { laidFloor } from './floors';
import type { KindModel } from './types';

/**
 * Nothing renders here, so the world matrices are brought up to date by hand, after a test has set
 * its scale. Without an entry the model neither sways nor is passing: its shared geometry is added
 * for good and not lent.
 */
function modelOf(...meshes: Mesh[]): KindModel {
  const root = new Group();
  root.add(...meshes);
  root.updateMatrixWorld(true);
  const floors = meshes.filter(({ geometry }) => geometry instanceof PlaneGeometry);
  return { key: '', entry: undefined, root, floors, roofs: [], reach: 1 };
}

const box = (material: Material | Material[]) => new Mesh(new BoxGeometry(), material);
const batchesOf = ({ group }: { group: Group }) => group.children as BatchedMesh[];

/** Colour and strength of a vertex in whole percent. */
function colourAt(batch: BatchedMesh, vertex: number): number[] {
  const { color } = batch.geometry.attributes;
  return [0, 1, 2, 3].map((part) => Math.round(color.getComponent(vertex, part) * 100));
}

describe('who shares a batch', () => {
  const std = (o = {}) => new MeshStandardMaterial({ color: 0xff0000, ...o });
  // The last column is the number of batches. Colour and opacity are not in the style key;
  // flatShading, polygonOffset, the material's type and its glow are: a black emissive adds 0 to
  // the key, a white one 16777215*1.
  test.each([
    ['colours', std(), std({ color: 0x00ff00 }), 1],
    ['opacities', std({ transparent: true, opacity: 0.5 }), std({ transparent: true, opacity: 0.2 }), 1],
    ['flat shading', std(), std({ flatShading: true }), 2],
    ['ground layers', std({ polygonOffset: true, polygonOffsetFactor: -1 }), std(), 2],
    ['lit and unlit', std(), new MeshBasicMaterial(), 2],
    ['glow', std(), std({ emissive: 0xffffff }), 2],
  ])('%s', (_, one, other, count) => {
    const batches = createBatches();
    batches.add(modelOf(box(one), box(other)), new Matrix4(), true);
    expect(batchesOf(batches)).toHaveLength(count);
  });
});

test('vertices carry the colour, the snow strength of what is solid and the opacity of what is clear', () => {
  const road = new MeshStandardMaterial({ color: 0xff0000 });
  road.userData.snowK = 0.4;
  const water = new MeshStandardMaterial({ color: 0x0000ff, transparent: true, opacity: 0.85 });
  const batches = createBatches();
  batches.add(modelOf(box(road), box(water)), new Matrix4(), true);
  const [solid, clear] = batchesOf(batches);
  expect(colourAt(solid, 0)).toEqual([100, 0, 0, 40]);
  expect(colourAt(clear, 0)).toEqual([0, 0, 100, 85]);
});

test('a material that blinks changes on all objects at once', () => {
  const lamp = new MeshBasicMaterial({ color: 0xff0000 });
  const batches = createBatches();
  batches.add(modelOf(box(new MeshBasicMaterial({ color: 0xffffff })), box(lamp)), new Matrix4(), true);
  const [batch] = batchesOf(batches);
  lamp.color.set(0x000000);
  batches.followColours();
  expect(colourAt(batch, 0)).toEqual([100, 100, 100, 100]);
  // Both boxes share a batch: the white one has vertices 0 to 23, so the lamp starts at 24.
  expect(colourAt(batch, 24)).toEqual([0, 0, 0, 100]);
});

test('each side of a box with six materials is drawn with its own', () => {
  const sides = [0, 1, 2, 3, 4, 5].map((i) => new MeshStandardMaterial({ color: i === 2 ? 0xffffff : 0 }));
  const batches = createBatches();
  batches.add(modelOf(box(sides)), new Matrix4(), true);
  const [batch] = batchesOf(batches);
  const { position } = batch.geometry.attributes;
  // BoxGeometry gives each side four vertices in the order +x, -x, +y and so on: material 2 paints
  // vertices 8 to 11, the top at y = 0.5.
  for (let i = 0; i < 24; i++) expect(colourAt(batch, i)[0]).toBe(i >= 8 && i < 12 ? 100 : 0);
  expect([8, 9, 10, 11].every((i) => position.getY(i) === 0.5)).toBe(true);
});

test('a mirrored piece still faces outwards', () => {
  const mirrored = box(new MeshStandardMaterial());
  mirrored.scale.x = -1;
  const batches = createBatches();
  batches.add(modelOf(mirrored), new Matrix4(), true);
  const { index, attributes } = batchesOf(batches)[0].geometry;
  const corner = (i: number) => index!.getX(i);
  const [a, b, c] = [0, 1, 2].map((i) => {
    const at = corner(i);
    return [attributes.position.getY(at), attributes.position.getZ(at)];
  });
  // The x part of the triangle's cross product. Mirroring in x leaves y and z as they were, so
  // without swapped corners it would keep its sign while the normal turns to the other side.
  const turn = (b[0] - a[0]) * (c[1] - a[1]) - (b[1] - a[1]) * (c[0] - a[0]);
  expect(Math.sign(turn)).toBe(Math.sign(attributes.normal.getX(corner(0))));
});

test('floors that come and go leave no room taken', () => {
  const floor = new Mesh(new PlaneGeometry(8, 8).rotateX(-Math.PI / 2), new MeshStandardMaterial());
  const model = modelOf(floor, box(floor.material));
  const batches = createBatches();
  const visit = () => {
    const object = batches.add(model, new Matrix4(), true);
    object.reshape(new Map([[floor, laidFloor(floor, new Matrix4(), 1, () => 3)]]));
    const [{ instanceCount }] = batchesOf(batches).slice(-1);
    object.remove();
    return instanceCount;
  };
  // One instance for the shared box without its floor, one for the floor's own geometry.
  expect(visit()).toBe(2);
  // Measured after one visit, which has made the shared slots and the lent one; later visits must
  // find these again.
  const room = batchesOf(batches).map(({ unusedVertexCount }) => unusedVertexCount);
  for (let i = 0; i < 50; i++) visit();
  expect(batchesOf(batches).map(({ unusedVertexCount }) => unusedVertexCount)).toEqual(room);
  expect(batchesOf(batches).reduce((sum, { instanceCount }) => sum + instanceCount, 0)).toBe(0);
});
