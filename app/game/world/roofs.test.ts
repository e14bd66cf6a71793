/*
 * Checks when the player counts as under a roof, an upper storey or the hideout's ceiling, and
 * what then happens to the lights and the picture. The shared set-up gives each object to the
 * roofs listener and to the collision world, because a roof is judged by its node and catalogue
 * entry, while a storey's ceiling is found through its collision shape. Each look advances the
 * same clock and builds on the state left by the one before. The last test connects a real city
 * and its paint instead of spies.
 */
import { Object3D, Scene } from 'three';
import { expect, test, vi } from 'vitest';
import { CATALOG_BY_KIND } from '../catalog/registry';
import { createSurfaces } from '../graffiti/surfaces';
import { colAdd } from '../sim/collision';
import type { PlacedObject } from '../sim/types';
import { createSimWorld } from '../sim/world';
import { createCity } from './city';
import { createRoofs } from './roofs';
import { createTerrain } from './terrain';
import type { ObjectEntry } from './types';

/**
 * The footprint reaches 4 m from its centre along x and 3 m along z; the roof begins 3 m up.
 */
const house = { k: 'house', name: '', cat: '', r: 5, build() {}, foot: [0, 0, 4, 3], roofMin: 3 } as const;

function setUp() {
  const terrain = createTerrain();
  const sim = createSimWorld(terrain, () => 1);
  sim.COL = { pr: 0.35, kinds: { slab: [{ b: [0, 0, 2, 2], h: 0.3 }] } };
  const rescanLights = vi.fn();
  const cutAway = vi.fn();
  const roofs = createRoofs({ sim, terrain, rescanLights, cutAway });
  let now = 0;
  const add = (o: Partial<PlacedObject>, cat: object = house, scale = [1, 1, 1]) => {
    const node = new Object3D();
    node.position.set(o.x ?? 0, o.y ?? 0, o.z ?? 0);
    node.rotation.y = o.r ?? 0;
    node.scale.fromArray(scale);
    const placed = { id: 1, k: 'slab', x: 0, z: 0, ...o };
    // The list of roofs needs an element: a building whose list is empty is not taken up as a
    // roof.
    const entry = { o: placed, node: Object.assign(node, { model: { entry: cat, roofs: [{}] } }) };
    roofs.listener.built!(entry as unknown as ObjectEntry);
    colAdd(sim, placed);
    return entry as unknown as ObjectEntry;
  };
  const stand = (x: number, z: number, y = 0, fromAbove = false) => {
    // Longer than the 80 ms between two looks; otherwise updateRoofs would return early and the
    // previous answer would stand.
    now += 100;
    roofs.updateRoofs(now, { x, z }, y, fromAbove);
    return roofs.playerUnderRoof;
  };
  return { roofs, rescanLights, cutAway, add, stand };
}

// Positions are x, z and the height of the feet. Feet at 3 are no longer below a roof that begins
// at 3. A scale of 2 along x moves the edge from 4 to 8, so 7.9 is inside, while depth and height
// stay as they were.
test.each([
  ['inside', {}, house, [1, 1, 1], [3.9, 2.9, 0], true],
  ['outside the footprint', {}, house, [1, 1, 1], [4.1, 0, 0], false],
  ['on the roof', {}, house, [1, 1, 1], [0, 0, 3], false],
  ['turned by a quarter', { r: Math.PI / 2 }, house, [1, 1, 1], [2.9, 3.9, 0], true],
  ['stretched along x only', {}, house, [2, 1, 1], [7.9, 2.9, 0], true],
  ['stretched: not deeper', {}, house, [2, 1, 1], [0, 3.1, 0], false],
  ['stretched: not higher', {}, house, [2, 1, 1], [0, 0, 3.1], false],
  ['under an open canopy', {}, { ...house, open: true }, [1, 1, 1], [0, 0, 0], false],
])('%s', (_, o, cat, scale, [x, z, y], under) => {
  const { add, stand } = setUp();
  add(o, cat, scale);
  expect(stand(x, z, y)).toBe(under);
});

test('lights are chosen again at the door, not from room to room', () => {
  const { add, stand, rescanLights } = setUp();
  add({});
  stand(10, 0);
  expect(rescanLights).not.toHaveBeenCalled();
  stand(1, 0);
  // Still under the same roof, so the signature does not change and no lights are chosen.
  stand(-2, 1);
  expect(rescanLights).toHaveBeenCalledOnce();
  stand(10, 0);
  expect(rescanLights).toHaveBeenCalledTimes(2);
});

test('the storey above: its ceiling, and everything that belongs to it', () => {
  const { add, stand, roofs } = setUp();
  const storey = { k: 'slab', name: '', cat: '', r: 2, build() {} };
  const slab = add({ id: 1, y: 2.5 }, storey);
  // The centres are 4 m apart, within the reach of 2 + 2 + 1 m, so this slab belongs to the same
  // building although the player is not below it.
  add({ id: 2, y: 2.5, x: 4 }, storey);
  expect(stand(0, 0)).toBe(true);
  expect(roofs.etageUnder).toBe(true);
  expect([1, 2, 3].map(roofs.isOverhead)).toEqual([true, true, false]);
  expect(roofs.etageCeil).toBe(2.5);
  // Feet at 2.8 are already above the underside at 2.5, so the slab is no ceiling for them.
  expect(stand(0, 0, 2.8)).toBe(false);
  roofs.listener.removed!(slab);
  stand(20, 0);
  expect(roofs.etageCeil).toBe(Number.POSITIVE_INFINITY);
});

test('who is seen from above has no roof and no storey drawn over him, until he leaves', () => {
  const { add, stand, cutAway } = setUp();
  const building = add({ id: 1 });
  const slab = add({ id: 2, y: 2.5 }, { k: 'slab', name: '', cat: '', r: 2, build() {} });
  stand(0, 0);
  expect(cutAway).not.toHaveBeenCalled();
  stand(0, 0, 0, true);
  // A second look under the same cover adds no call, because cutAway is told of changes only.
  stand(1, 0, 0, true);
  expect(cutAway.mock.calls).toEqual([
    [building, 'roof', true],
    [slab, 'object', true],
  ]);
  cutAway.mockClear();
  // He still stands under both; the change of view alone brings them back.
  stand(0, 0);
  expect(cutAway.mock.calls).toEqual([
    [building, 'roof', false],
    [slab, 'object', false],
  ]);
});

test('in the hideout the ceiling is left out, and only there', () => {
  const { add, stand, cutAway, roofs } = setUp();
  const cat = { k: 'cellar_ceiling', name: '', cat: '', r: 2.8, build() {} };
  const ceiling = add({ id: 1, k: cat.k, x: 526, z: 14 }, cat);
  add({ id: 2, k: 'cellar_wall', x: 512, z: 14 }, { ...cat, k: 'cellar_wall' });
  // The same kind outside the hideout is not kept as a room ceiling.
  add({ id: 3, k: cat.k }, cat);
  stand(520, 10);
  stand(0, 0, 0, true);
  expect(cutAway).not.toHaveBeenCalled();
  stand(520, 10, 0, true);
  expect(cutAway.mock.calls).toEqual([[ceiling, 'object', true]]);
  // The room's ceiling is kept apart from the storeys: it is overhead, yet there is no storey.
  expect([[1, 2, 3].map(roofs.isOverhead), roofs.etageUnder]).toEqual([[true, false, false], false]);
  stand(520, 10);
  expect(cutAway).toHaveBeenLastCalledWith(ceiling, 'object', false);
});

test('a roof that is cut away takes its paint along, and nobody can point at it', () => {
  const terrain = createTerrain();
  const sim = createSimWorld(terrain, () => 1);
  const nothing = () => {};
  const paint = createSurfaces({
    endStroke: nothing,
    isAwaited: () => false,
    added: nothing,
    removed: nothing,
  });
  const city = createCity({
    ...{ scene: new Scene(), terrain, sim, paint, catalog: CATALOG_BY_KIND, loadTouch: nothing },
    ...{ clock: () => 0, send: () => true, loading: () => true, builderOpen: () => false },
  });
  const roofs = createRoofs({ sim, terrain, rescanLights: nothing, cutAway: city.cutAway });
  city.addListener(roofs.listener);
  city.buildWorld(320);
  city.updateWorld(16, 16, 1);
  city.onObjAdd({ id: 1, k: 'garage', x: 16, z: 16 });
  /** Whether paint that lands on a face now is seen; only then can it be pointed at. */
  const shows = (mi: number) => {
    const entry = paint.get(2048 + mi)!;
    entry.surface.onUse?.();
    let node: Object3D | null = entry.layer!;
    // Reaches null only if the layer and all its parents are visible; one hidden parent hides the
    // paint.
    while (node?.visible) node = node.parent;
    const targets = paint.near([10, 10, 22, 22], []);
    // Pointing has to agree with seeing in both directions: hidden paint is no target, and visible
    // paint is one.
    expect(targets.some(({ userData }) => userData.entry === entry)).toBe(node === null);
    return node === null;
  };
  const [roofTop, roofEdge, wallTop] = [2, 4, 1026];
  expect(shows(roofTop)).toBe(true);
  roofs.updateRoofs(100, { x: 16, z: 16 }, 0, true);
  expect([roofTop, roofEdge, wallTop].map(shows)).toEqual([false, false, true]);
  // Outside the garage its roof returns, though he is still seen from above.
  roofs.updateRoofs(200, { x: 16, z: 30 }, 0, true);
  expect([roofTop, roofEdge].map(shows)).toEqual([true, true]);
});
