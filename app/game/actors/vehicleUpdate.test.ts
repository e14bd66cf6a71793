import { Group, Scene, SpotLight } from 'three';
import { expect, test } from 'vitest';
import type { VehicleRow, VehicleState } from '../sim/types';
import type { PlayerMesh } from './figure';
import { createHeadlights } from './headlights';
import { createModelRegistry } from './modelRegistry';
import { createRiderPoses } from './riderPose';
import { createVehicleMeshes, type Helicopter, type TwoWheeler } from './vehicleMeshes';
import { createSmoke } from './vehicleSmoke';
import { createVehicleSounds } from './vehicleSounds';
import { createVehicleUpdate } from './vehicleUpdate';

const DT = 1 / 60;

function street(...rows: Partial<VehicleRow>[]) {
  const scene = new Scene();
  const { modelOf } = createModelRegistry();
  const riderPoses = createRiderPoses({ modelOf, ground: () => 2 });
  const figures = new Map<number, PlayerMesh>();
  const sim = { vehData: [] as VehicleRow[], VEH: null, terrain: { height: () => 2, count: () => 0 } };
  const park = (...next: Partial<VehicleRow>[]) => {
    sim.vehData = next.map((row, i) => ({ id: i + 1, k: 'bike', x: 0, z: 0, yaw: 0, ...row }));
  };
  const silence = { ctx: undefined, getDef: () => undefined, ready: () => false };
  const sounds = createVehicleSounds({ ...silence, play: never, playAfter: never });
  const makeVehicleMesh = createVehicleMeshes({ modelOf, riderPoses });
  const stage = createVehicleUpdate({
    scene,
    sim,
    figures,
    riderPoses,
    makeVehicleMesh,
    sounds,
    night: () => 0,
  });
  park(...rows);
  return { ...stage, scene, sim, figures, park };
}

function never(): never {
  throw new Error('nothing can be heard here');
}

function rider(rv: VehicleState | null, x: number): PlayerMesh {
  const group = new Group();
  group.position.set(x, 3, 0);
  group.rotation.y = 0.4;
  return { group, rv, steer: 0.1, lean: 0.2, pitch: 0.3 } as unknown as PlayerMesh;
}

test('a motorbike waits for its rider to be seen on it, then goes where he goes', () => {
  const { vehMeshes, updateVehicles, figures } = street({ x: 5, yaw: 1, d: 9 });
  figures.set(9, rider(null, 7));
  updateVehicles(0, DT);
  const bike = vehMeshes.get(1) as TwoWheeler;
  expect([bike.group.position.x, bike.group.position.y, bike.group.rotation.y]).toEqual([5, 2, 1]);

  figures.set(9, rider({ kind: 'bike', v: 34, yaw: 0.4 }, 7));
  updateVehicles(0, 0.01);
  expect(bike.group.position.toArray()).toEqual([7, 3, 0]);
  expect(bike.group.rotation.toArray()).toEqual([0.3, 0.4, 0.2, 'YXZ']);
  expect([bike.fork.rotation.y, bike.front.rotation.x]).toEqual([0.1, expect.closeTo(1)]);
});

test('vehicles come and go with the snapshots, and a new skin is a new model', () => {
  const { vehMeshes, updateVehicles, scene, park } = street({}, { k: 'scooter' });
  updateVehicles(0, DT);
  const [bike, scooter] = [...vehMeshes.values()];
  park({ sk: 'gold' }, { k: 'scooter' }, { k: 'heli' });
  updateVehicles(0, DT);
  expect(vehMeshes.get(1)).not.toBe(bike);
  expect(vehMeshes.get(2)).toBe(scooter);
  expect(scene.children).toHaveLength(3);
  park();
  updateVehicles(0, DT);
  expect(scene.children).toEqual([]);
});

test('a helicopter that comes into view in flight has its rotor at speed; without a pilot it runs down', () => {
  const { vehMeshes, updateVehicles, park } = street({ k: 'heli', d: 9 }, { k: 'heli' });
  updateVehicles(0, DT);
  const [flying, parked] = [...vehMeshes.values()] as Helicopter[];
  expect([flying.rs, parked.rs]).toEqual([36, 0]);
  park({ k: 'heli' }, { k: 'heli' });
  for (let t = 0; t < 2; t += DT) updateVehicles(0, DT);
  expect(flying.rs).toBeCloseTo(36 * Math.exp(-1), 0);
});

test('the three nearest headlights cast light', () => {
  const { vehMeshes, updateVehicles, sim } = street(...[30, 5, 20, 10, 1].map((x, i) => ({ x, l: i < 4 })));
  updateVehicles(0, DT);
  const joined: unknown[] = [];
  let wanted = () => false;
  const { bikeSpots, updateHeadlights } = createHeadlights({
    join(lights, wish) {
      joined.push(...lights);
      wanted = wish;
    },
  });
  updateHeadlights(sim.vehData, vehMeshes, { x: 0, z: 0 }, 1);
  expect(bikeSpots.map(({ position }) => position.x)).toEqual([5, 10, 20]);
  expect([bikeSpots[0].intensity, wanted()]).toEqual([56, true]);
  updateHeadlights([], vehMeshes, { x: 0, z: 0 }, 1);
  expect([bikeSpots[0].intensity, wanted()]).toEqual([0, false]);
  expect(joined.filter((light) => light instanceof SpotLight)).toHaveLength(3);
});

test.each([
  ['sound', { h: 21 }, 0],
  ['without hit points', { h: null }, 0],
  ['badly damaged', { h: 20 }, 5],
  ['nearly destroyed', { h: 0 }, 13],
  ['too far away', { h: 0, x: 71 }, 0],
])('puffs in 0.9 s: %s', (_, row, puffs) => {
  const { vehMeshes, updateVehicles, sim, scene } = street(row);
  updateVehicles(0, DT);
  const { updateSmoke } = createSmoke({ scene, touch: () => false, random: () => 0.5 });
  const batch = scene.children.at(-1) as unknown as { instanceCount: number };
  // Puffs live longer than this, so none is used twice.
  for (let t = 0; t < 0.9; t += 0.01) updateSmoke(sim.vehData, null, vehMeshes, { x: 0, z: 0 }, 1, 0.01);
  expect(batch.instanceCount).toBe(puffs);
});
