import { Object3D } from 'three';
import { expect, test } from 'vitest';
import { createDroppedBags } from './droppedBags';

test.each<[string, number, number, boolean, boolean]>([
  ['under the ceiling of the storey where it lies', 6, 0, true, false],
  ['outside the building', 6, 0, false, true],
  ['2 m above it', 6, 8, false, false],
  ['beside it', 6, 5, true, true],
])('whether a bag is seen from %s', (_, y, feet, etageUnder, seen) => {
  const scene = new Object3D();
  const bags = createDroppedBags({ scene, makeModel: () => new Object3D(), height: () => 2 });
  bags.onDrops({ t: 'drops', a: 'add', d: { id: 'd1', x: 3, z: 4, y } });
  bags.dropVis(feet, etageUnder);
  expect(scene.children[0]).toMatchObject({ visible: seen, position: { x: 3, y: y + 2, z: 4 } });
});

test('a new list replaces all bags', () => {
  const scene = new Object3D();
  const bags = createDroppedBags({ scene, makeModel: () => new Object3D(), height: () => 0 });
  const list = (...ids: string[]) =>
    bags.onDrops({ t: 'drops', a: 'list', list: ids.map((id) => ({ id, x: 0, z: 0, y: 0 })) });
  list('d1', 'd2');
  list('d2', 'd3', 'd3');
  bags.onDrops({ t: 'drops', a: 'del', id: 'd1' });
  expect([...bags.dropData.keys()]).toEqual(['d2', 'd3']);
  expect(scene.children).toHaveLength(2);
});
