import { createLoading, prewarmGpu } from '../core/loading';
import { type BenchCity, openBenchCity } from './benchCity';

export const page = true;

type Report = (name: string, value: number, unit: string) => void;

/** Metres a sprinting player covers in a frame at 30 Hz. */
const STRIDE = 6.8 / 30;
const WAY = 300;

/** How long the loading screen stays up, and whether the city keeps its pace while somebody sprints through. */
export default async function (report: Report): Promise<void> {
  const bench = openBenchCity();
  const { city, camera, scene, renderer, step } = bench;
  // The drawing belongs to the graphics card; a small picture keeps it out of the figures.
  renderer.setSize(64, 36);
  const start = performance.now();
  const loading = createLoading({
    clock: () => performance.now(),
    work: () => ({
      worldStarted: !city.world?.first,
      worldMissing: city.worldMissing,
      openRequests: city.loadOpen.size,
      queued: city.streamLength,
      paintActive: 0,
    }),
    prewarm: () => prewarmGpu(renderer, scene, camera),
  });
  const from = -WAY / 2;
  camera.position.set(0, 1.7, from);
  camera.lookAt(0, 1.7, 0);
  loading.loadingStart();
  while (loading.zqLoading) {
    bench.loading = true;
    step(0, from);
    renderer.render(scene, camera);
    await new Promise(requestAnimationFrame);
  }
  bench.loading = false;
  report('load: login to the end of the screen', performance.now() - start, 'ms');

  const frames = walk(bench, from, from + WAY);
  const all = frames.map(({ city, render }) => city + render).sort((a, b) => b - a);
  report('load: sprint, longest frame', all[0], 'ms');
  report('load: sprint, 1 of 100 frames is longer than', all[Math.floor(all.length / 100)], 'ms');
  report('load: sprint, frames over 50 ms', all.filter((ms) => ms > 50).length, '');
  report('load: sprint, longest work on the city', Math.max(...frames.map(({ city }) => city)), 'ms');

  walk(bench, from + WAY, from, 4);
  const before = { ...renderer.info.memory, ...city.stats() };
  walk(bench, from, from + WAY, 4);
  walk(bench, from + WAY, from, 4);
  const after = { ...renderer.info.memory, ...city.stats() };
  for (const kind of ['objects', 'geometries', 'textures'] as const) {
    report(`load: ${kind} gained by a walk there and back`, after[kind] - before[kind], '');
  }
}

/** Main-thread milliseconds of every frame on the way. */
function walk(bench: BenchCity, from: number, to: number, pace = 1) {
  const { camera, scene, renderer } = bench;
  const count = Math.round(Math.abs(to - from) / STRIDE / pace);
  return Array.from({ length: count }, (_, i) => {
    const z = from + ((to - from) * (i + 1)) / count;
    camera.position.z = z;
    const city = bench.step(0, z);
    const start = performance.now();
    renderer.render(scene, camera);
    const render = performance.now() - start;
    renderer.getContext().finish();
    bench.ahead += 1000 / 30;
    return { city, render };
  });
}
