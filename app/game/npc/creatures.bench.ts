/*
 * Measures how long the creature client takes for 40 creatures: to prewarm, to let them arrive, to
 * pose them each frame, and how long their render call takes. Made-up snapshots drive 240 frames,
 * of which the first 80 don't count. Then five fresh herds replace one another, to time arrivals
 * and to see whether geometries and textures pile up.
 */
import { median, openBenchStage } from '../world/benchStage';
import { createTerrain, loadTerrain } from '../world/terrain';
import { createNpcClient } from './client';
import { ANIM } from './rows';

export const page = true;

type Report = (name: string, value: number, unit: string) => void;

const CREATURES = 40;
const FRAME = 1000 / 60;
/** Between two snapshots, ms. */
const STEP = 50;

/** Forty wolves and bears roam hills: the main thread's work, without the drawing. */
export default async function (report: Report): Promise<void> {
  const { scene, camera, renderer } = openBenchStage();
  const terrain = createTerrain();
  loadTerrain(terrain, { list: [[1, 'ter_hill', 0, 0, 0, 2, 4]] });

  const creatures = createNpcClient({ scene, ground: terrain.height, sound: { play: silent } });
  /** All of them at a time, every fifth one hit. */
  const rowsAt = (time: number, first = 0) =>
    Array.from({ length: CREATURES }, (_, i) => {
      // A quarter radian per second on circles of 3 to 10 m, so 0.75 to 2.5 m/s.
      const yaw = i + time / 4000;
      const x = Math.cos(yaw) * (3 + (i % 8));
      const z = -Math.sin(yaw) * (3 + (i % 8));
      const gait = ANIM.WALK + (i % 3);
      // Half a turn on from the angle on the circle is the way it walks.
      return [first + i, i & 4 ? 'bear' : 'wolf', x, z, yaw + Math.PI, gait, 60, i % 5 ? 0 : 1, 1, 1];
    });
  const draw = () => renderer.render(scene, camera);
  draw();
  const { memory, render } = renderer.info;

  const start = performance.now();
  creatures.prewarm();
  const ready = performance.now();
  creatures.onSnapshot(0, rowsAt(0));
  report('creatures: made ready behind the loading screen', ready - start, 'ms');
  report('creatures: the first 40 arrive at once', performance.now() - ready, 'ms');

  const updates: number[] = [];
  const renders: number[] = [];
  for (let frame = 1; frame <= 240; frame++) {
    const now = frame * FRAME;
    if (Math.floor(now / STEP) > Math.floor((now - FRAME) / STEP)) creatures.onSnapshot(now, rowsAt(now));
    const before = performance.now();
    // The client goes back 50 ms more; at 150 ms behind, there is a later snapshot to blend
    // toward.
    creatures.update(now - 100, FRAME / 1000);
    const posed = performance.now();
    draw();
    if (frame > 80) {
      updates.push(posed - before);
      renders.push(performance.now() - posed);
    }
    await new Promise(requestAnimationFrame);
  }
  report('creatures: 40 posed', median(updates), 'ms');
  report('creatures: 40 in the render call', median(renders), 'ms');
  // `render` is live and counts anew with each drawing, so this is the last frame.
  report('creatures: draw calls, 8 of them hit', render.calls, '');

  // Copies of the numbers; `memory` itself goes on counting.
  const { geometries, textures } = memory;
  const arrivals: number[] = [];
  for (let turn = 1; turn <= 200 / CREATURES; turn++) {
    const time = 10_000 * turn;
    const rows = rowsAt(time, turn * CREATURES);
    creatures.clear();
    const before = performance.now();
    creatures.onSnapshot(time, rows);
    arrivals.push(performance.now() - before);
    // The first update makes newcomers visible, so that the drawing includes them.
    creatures.update(time, FRAME / 1000);
    draw();
  }
  report('creatures: the next 40 arrive at once', median(arrivals), 'ms');
  report('creatures: geometries left by 200', memory.geometries - geometries, '');
  report('creatures: textures left by 200', memory.textures - textures, '');
}

/**
 * The first row is silent and the event number stays 1 after it, so no sound is due.
 */
function silent(): never {
  throw new Error('Nothing happens to them');
}
