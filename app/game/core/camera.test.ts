import { PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { stepCommand } from '../sim/move';
import { command, standing, testWorld } from '../sim/testWorld';
import { type CameraEnv, createCameraRig } from './camera';

test('running off a cliff, the view goes only down', () => {
  const sim = testWorld({ terrain: [[1, 'ter_cliff', 0, 0, 0, 1, 3]] });
  const state = standing({ z: 4 });
  const camera = new PerspectiveCamera();
  const look = { isEgo: () => true, eyeHeight: () => 1.6, followVehicle() {}, yaw: 0, pitch: 0 };
  const env = {
    ...{ camera, sim, look, predictor: { state }, zoom: () => 1 },
    ...{ session: { viewMin: 1, viewMax: 1 }, settings: { camDist: 1, fov: 75 } },
  };
  const rig = createCameraRig(env as unknown as CameraEnv);
  const eyes: number[] = [];
  for (let i = 0; i < 180; i++) {
    const { x, z, y } = state;
    stepCommand(sim, state, command({ dz: i > 60 ? -1 : 0, sprint: true }));
    for (const share of [0.2, 0.7]) {
      const drawn = { x: x + (state.x - x) * share, z: z + (state.z - z) * share };
      rig.place({ ...drawn, y: y + (state.y - y) * share, yaw: 0 }, 1 / 120);
      if (i > 60) eyes.push(camera.position.y);
    }
  }
  const highest = Math.max(...eyes.map((eye, i) => eye - Math.min(...eyes.slice(0, i + 1))));
  expect(eyes[0] - eyes[eyes.length - 1]).toBeGreaterThan(2.5);
  expect(highest).toBeLessThan(0.05);
});
