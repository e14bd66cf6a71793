import { Object3D, PerspectiveCamera, type SpotLight } from 'three';
import { expect, test } from 'vitest';
import type { Look } from '../core/look';
import type { Figure } from '../core/remote';
import { colAdd } from '../sim/collision';
import { createSimWorld } from '../sim/world';
import type { DayNight } from './daylight';
import { createFlashlights } from './flashlights';

function setUp() {
  const sim = createSimWorld({ height: () => 0 } as never, () => 1);
  sim.COL = { pr: 0.35, kinds: { wall: [{ b: [0, 0, 5, 0.1], h: 3 }] } };
  const camera = new PerspectiveCamera();
  camera.position.y = 1.8;
  const meshes = new Map<number, Figure>();
  const state = { on: false, open: true, dayElev: -1 };
  const sent: unknown[] = [];
  let spots: SpotLight[] = [];
  const flashlights = createFlashlights({
    camera,
    sim,
    look: { yaw: 0, pitch: 0 } as Look,
    figures: { meshes },
    day: state as unknown as DayNight,
    lights: {
      join(lights) {
        spots = lights.filter((light): light is SpotLight => 'isSpotLight' in light);
      },
    },
    ownId: () => 1,
    playing: () => true,
    phoneLight: () => state.on,
    send(message) {
      if (state.open) sent.push(message.on);
      return state.open;
    },
  });
  const run = (fps = true) => {
    for (let i = 0; i < 100; i++) flashlights.updateFlashlights(0.05, fps);
    return spots.map(({ intensity }) => +intensity.toFixed(1));
  };
  const stand = (id: number, z: number, more = {}) => {
    const group = new Object3D();
    group.position.z = z;
    meshes.set(id, { group, gy: 0, sh: false, rv: null, mq: null, cr: false, fl: true, ...more });
  };
  return { sim, state, sent, run, stand };
}

test('the own lamp lights a wall evenly and far things less, and only from the eyes', () => {
  const { sim, state, run } = setUp();
  state.on = true;
  const full = 1.8 * 3.5 ** 2;
  expect(run()[0]).toBeCloseTo(full, 0);
  state.dayElev = 1;
  expect(run()[0]).toBeCloseTo(full * 0.35, 0);
  state.dayElev = -1;
  colAdd(sim, { id: 1, k: 'wall', x: 0, z: 1.35 });
  expect(run()[0]).toBeCloseTo(1.8 * 1.05 ** 2, 1);
  expect(run(false)[0]).toBe(0);
});

test('of the others, the three nearest on foot are seen with their lamps', () => {
  const { run, stand } = setUp();
  stand(1, 1);
  stand(2, 44);
  stand(3, 46);
  stand(4, 2, { fl: false });
  stand(5, 3, { rv: {} });
  expect(run().map(Boolean)).toEqual([false, true, false, false]);
  for (const id of [6, 7, 8]) stand(id, id);
  expect(run().map(Boolean)).toEqual([false, true, true, true]);
});

test('the server hears of the lamp once, as soon as it can', () => {
  const { state, sent, run } = setUp();
  state.open = false;
  run();
  state.open = true;
  run();
  state.on = true;
  run();
  expect(sent).toEqual([false, true]);
});
