/*
 * Drives the camera rig with simulated movement and checks the height it gives the camera. A stub
 * environment holds the same state object that the tests change, so a fall or leaving a vehicle
 * needs no further call to the rig.
 */
import { PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { stepCommand } from '../sim/move';
import { command, standing, testWorld, VEHICLES } from '../sim/testWorld';
import type { MoveState, SimWorld } from '../sim/types';
import { type CameraEnv, createCameraRig } from './camera';

function rigFor(sim: SimWorld, state: MoveState) {
  const camera = new PerspectiveCamera();
  const look = { isEgo: () => !state.vh, eyeHeight: () => 1.6, followVehicle() {}, yaw: 0, pitch: 0 };
  const env = {
    ...{ camera, sim, look, predictor: { state }, zoom: () => 1 },
    ...{ session: { viewMin: 1, viewMax: 1 }, settings: { camDist: 1, fov: 75 } },
  };
  return { camera, rig: createCameraRig(env as unknown as CameraEnv) };
}

test('running off a cliff, the view goes only down', () => {
  const sim = testWorld({ terrain: [[1, 'ter_cliff', 0, 0, 0, 1, 3]] });
  const state = standing({ z: 4 });
  const { camera, rig } = rigFor(sim, state);
  const eyes: number[] = [];
  for (let i = 0; i < 180; i++) {
    // The step changes the state in place, so the old position is kept first; the two drawn frames
    // lie 0.2 and 0.7 of the way to the new one.
    const { x, z, y } = state;
    stepCommand(sim, state, command({ dz: i > 60 ? -1 : 0, sprint: true }));
    for (const share of [0.2, 0.7]) {
      const drawn = { x: x + (state.x - x) * share, z: z + (state.z - z) * share };
      rig.place({ ...drawn, y: y + (state.y - y) * share, yaw: 0 }, 1 / 120);
      if (i > 60) eyes.push(camera.position.y);
    }
  }
  // The greatest rise above the lowest eye height so far: 4, 3, 3.2 gives 0.2, although the view
  // went down overall.
  const highest = Math.max(...eyes.map((eye, i) => eye - Math.min(...eyes.slice(0, i + 1))));
  expect(eyes[0] - eyes[eyes.length - 1]).toBeGreaterThan(2.5);
  expect(highest).toBeLessThan(0.05);
});

test('who gets off a helicopter on a roof looks from his own eyes at once', () => {
  const sim = testWorld({ kinds: { house: [{ b: [0, 0, 4, 4], h: 6.5 }] }, objects: [['house', 0, 0]] });
  sim.VEH = VEHICLES;
  const state = standing({ y: 6.5, vh: { kind: 'heli', v: 0, yaw: 0 } });
  const { camera, rig } = rigFor(sim, state);
  // Two seconds of frames in the helicopter come first; then a single frame must bring the eyes to
  // 8.1 m, without gliding there.
  for (let i = 0; i < 120; i++) rig.place({ x: 0, z: 0, y: 6.5, yaw: 0 }, 1 / 60);
  state.vh = null;
  rig.place({ x: 1.4, z: 0, y: 6.5, yaw: 0 }, 1 / 60);
  expect(camera.position.y).toBeCloseTo(6.5 + 1.6);
});
