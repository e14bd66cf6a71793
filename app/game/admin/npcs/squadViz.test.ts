import { Group, type Object3D } from 'three';
import { beforeAll, expect, test, vi } from 'vitest';
import { createSquadViz, labelOf, ringPoints, routePoints } from './squadViz';

const flat = () => 0;
const pts = [
  { x: 0, z: 0 },
  { x: 10, z: 0 },
  { x: 10, z: 3 },
];

beforeAll(() => {
  const brush = new Proxy({}, { get: () => () => {}, set: () => true });
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => brush }) });
  return () => vi.unstubAllGlobals();
});

test('a route follows the ground in short steps, and closes unless one walks back', () => {
  const xz = (isOpen: boolean) => routePoints(pts, isOpen, flat).map(({ x, z }) => [x, z]);
  expect(xz(true)).toEqual([
    [0, 0],
    [2.5, 0],
    [5, 0],
    [7.5, 0],
    [10, 0],
    [10, 3],
  ]);
  expect(xz(false).at(-1)).toEqual([0, 0]);
  expect(ringPoints({ x: 0, z: 0 }, 100, flat)).toHaveLength(252 + 1);
});

test.each([
  [{ faction: 'friendly', behavior: 'guard' }, '#7 Freund Wache'],
  [{ behavior: 'patrol' }, '#7'],
  [{ label: 'Nora', faction: 'friendly' }, 'Nora'],
])('%j is called %s', (mark, text) => expect(labelOf({ id: 7, x: 0, z: 0, r: 10, ...mark })).toBe(text));

test('only what changed is built anew, and only what is wanted is there', () => {
  const scene = new Group();
  const viz = createSquadViz({ scene, terrainH: flat });
  const root = scene.children[0];
  const marks = [1, 2, 3].map((id) => ({ id, x: id, z: 0, r: 10, pts }));
  viz.set(marks, 0, 'all');
  const before: Object3D[] = [...root.children];
  viz.set(structuredClone(marks), 2, 'all');
  expect(root.children.filter((group) => before.includes(group))).toEqual([before[0], before[2]]);
  viz.set(marks, 2, 'sel');
  expect(root.children).toHaveLength(1);
  viz.set(marks, 0, 'sel');
  expect(root.children).toHaveLength(0);
  viz.set(marks, 2, 'off');
  expect([root.visible, root.children.length]).toEqual([false, 0]);
});
