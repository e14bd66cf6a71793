/*
 * Builds vehicles from saved models and skins and checks what can be measured on the result:
 * axles, lamp position, number of children and freed materials. The real registry and rider poses
 * are used, so a model passes through the same lookups as in `createVehicleMeshes`. Only the
 * ground is made up, as flat.
 */
import { Vector3 } from 'three';
import { expect, test } from 'vitest';
import type { Part } from '../models/types';
import { createModelRegistry } from './modelRegistry';
import { createRiderPoses } from './riderPose';
import { createVehicleMeshes, freeVehicleMesh, type Helicopter, type TwoWheeler } from './vehicleMeshes';

/**
 * Raised by half its diameter, so that the wheel stands on the ground.
 */
const wheel = (g: Part['g'], z: number, d: number): Part => ({ g, y: d / 2, z, sx: 0.1, sy: d, sz: d });

function garage(models: unknown = {}) {
  const registry = createModelRegistry();
  registry.applyModels(models);
  const { modelOf } = registry;
  return createVehicleMeshes({ modelOf, riderPoses: createRiderPoses({ modelOf, ground: () => 0 }) });
}

test('each motorbike keeps the wheels of its own skin; what a skin lacks is the built-in size', () => {
  const make = garage({
    skin: {
      big: { parts: [wheel('rw', -0.8, 0.9), wheel('fw', 0.9, 0.8)] },
      front: { parts: [wheel('fw', 1, 0.5), { n: 'Frontscheinwerfer', y: 1, z: 1.2, sz: 0.2 }] },
    },
  });
  // 'big' has a rear wheel 0.9 high, hence radius 0.45. 'front' brings only a front wheel, so r
  // and R come from `axlesOf`.
  const bikes = ['big', 'front', ''].map((skin) => make('bike', skin) as TwoWheeler);
  expect(bikes.map(({ wb }) => [wb.f, wb.r, wb.R].map((length) => length.toFixed(3)))).toEqual([
    ['0.900', '-0.800', '0.450'],
    ['1.000', '-0.700', '0.340'],
    ['0.720', '-0.700', '0.340'],
  ]);
  expect(bikes[1].rear.children).toHaveLength(0);
});

test.each([
  ['on the fork', 'fk', true],
  ['on the body', undefined, false],
  ['missing', null, true],
] as const)('a headlight %s', (_, g, steers) => {
  // The plain first part keeps the list from being empty; an empty model would be passed over for
  // the built-in motorbike, which has parts of its own.
  const parts: Part[] = [{ sx: 1 }, ...(g === null ? [] : [{ n: 'headlight', g, y: 0.9, z: 0.7, sz: 0.2 }])];
  const bike = garage({ vehicle: { bike: { parts } } })('bike') as TwoWheeler;
  const from = bike.lampPt.getWorldPosition(new Vector3());
  // The beam starts 0.1 m ahead of the lamp's front: 0.7 + 0.2 / 2 + 0.1 = 0.9. Without a lamp it
  // is 0.72 + 0.1.
  expect(from.z).toBeCloseTo(g === null ? 0.82 : 0.9);
  expect(bike.lamp.visible).toBe(g !== null);
  // A point on the fork swings around the steering axis; one on the body stays put.
  bike.fork.rotation.y = 0.5;
  expect(bike.lampPt.getWorldPosition(new Vector3()).distanceTo(from) > 0.01).toBe(steers);
});

test('skins dress motorbikes and helicopters only, and a kind nobody knows is a motorbike', () => {
  const make = garage({ skin: { cube: { parts: [{ sx: 9 }] } } });
  // The skin is a single block, so a vehicle that wears it has fewer children than the usual one.
  const hasSkin = (kind: string) =>
    make(kind, 'cube').group.children.length < make(kind).group.children.length;
  expect(['bike', 'heli', 'scooter', 'pizza_scooter'].map(hasSkin)).toEqual([true, true, false, false]);
  expect(make('hovercraft')).toMatchObject({ heli: false, quiet: false });
});

test('lamp and navigation lights go with their vehicle', () => {
  const make = garage();
  const heli = make('heli') as Helicopter;
  const own = [heli.lamp.material, ...heli.nav.flatMap(({ mat, glow }) => [mat, glow.material])];
  const freed = new Set<unknown>();
  for (const material of own) material.addEventListener('dispose', () => freed.add(material));
  freeVehicleMesh(heli);
  // One lamp material and two for each of five navigation lights.
  expect(freed.size).toBe(11);
});
