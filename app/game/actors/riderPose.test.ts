/*
 * Checks riding poses and ground pitch, with a fresh model registry and a ground function made up
 * for each test.
 */
import { expect, test } from 'vitest';
import { createModelRegistry } from './modelRegistry';
import { BIKE_POSE, BIKE_WB, createRiderPoses } from './riderPose';

test('a saved vehicle seats its riders; what it leaves out stays as built in', () => {
  const registry = createModelRegistry();
  const { bikeRide } = createRiderPoses({ modelOf: registry.modelOf, ground: () => 0 });
  expect(bikeRide('heli', 2)).toMatchObject({ sx: -0.3, thigh: -1.45 });
  expect(bikeRide('bike', 2)).toBe(BIKE_POSE);
  // Also a member name that plain objects inherit must count as an unknown kind.
  expect(bikeRide('constructor')).toBe(BIKE_POSE);

  registry.applyModels({
    vehicle: {
      bike: { pose: { thigh: 'low', knee: 90, sy: 0.1 }, grip: [-0.3, 1.1, 0.6] },
      heli: { parts: [], pose: { sx: 1 }, pose2: { sx: -1 }, grip2: [0.5, 1, 1] },
    },
  });
  const bike = bikeRide();
  // 'low' is no number, so the thigh keeps its default; 90 degrees become π/2, and the grip's x
  // loses its sign.
  expect(bike).toMatchObject({ thigh: -1.15, knee: Math.PI / 2, sy: 0.1, gripX: 0.3, gripY: 1.1 });
  // The grip's z less `GRIP_AHEAD`: 0.6 − 0.08.
  expect(bike.headZ).toBeCloseTo(0.52);
  // The same object again: a pose is read once per saved model.
  expect(bikeRide()).toBe(bike);
  expect(bikeRide('heli')).toMatchObject({ sx: 1, gripX: 0.2 });
  expect(bikeRide('heli', 2)).toMatchObject({ sx: -1, gripX: 0.5 });
  registry.applyModels({});
  expect(bikeRide()).toBe(BIKE_POSE);
});

test('a two-wheeler follows the ground under its axles', () => {
  // Facing +x from x = 10, the axles stand at 10.72 and 9.3, either side of the step.
  const { bikePitch } = createRiderPoses({ modelOf: () => undefined, ground: (x) => (x > 10 ? 0.1 : 0) });
  expect(bikePitch(0, 0, 1)).toBeCloseTo(0);
  // Heading along +x, the front wheel alone stands higher.
  expect(bikePitch(10, 0, Math.PI / 2)).toBeCloseTo(-Math.atan(0.1 / (BIKE_WB.f - BIKE_WB.r)));
});
