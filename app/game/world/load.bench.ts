import { createLoading, prewarmGpu } from '../core/loading';
import { type BenchCity, openBenchCity } from './benchCity';

export const page = true;

type Report = (name: string, value: number, unit: string) => void;

/** Metres a sprinting player covers in a frame at 60 Hz. */
const STRIDE = 6.8 / 60;
const WAY = 300;
/** The longest frame nobody feels, ms. */
const SMOOTH = 50;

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

  const { geometries, textures } = renderer.info.memory;
  const frames = [...walk(bench, from, from + WAY), ...walk(bench, from + WAY, from)].sort((a, b) => b - a);
  report('load: sprint, longest frame', frames[0], 'ms');
  report('load: sprint, 1 of 100 frames is longer than', frames[Math.floor(frames.length / 100)], 'ms');
  report(`load: sprint, frames over ${SMOOTH} ms`, frames.filter((ms) => ms > SMOOTH).length, '');
  for (const _ of walk(bench, from, from + WAY / 2));
  for (const _ of walk(bench, from + WAY / 2, from));
  report('load: geometries gained on the way', renderer.info.memory.geometries - geometries, '');
  report('load: textures gained on the way', renderer.info.memory.textures - textures, '');
}

/** Main-thread milliseconds of every frame on the way. */
function* walk(bench: BenchCity, from: number, to: number) {
  const { camera, scene, renderer } = bench;
  const count = Math.abs(to - from) / STRIDE;
  for (let i = 0; i < count; i++) {
    const z = from + ((to - from) * i) / count;
    const start = performance.now();
    camera.position.z = z;
    bench.step(0, z);
    renderer.render(scene, camera);
    yield performance.now() - start;
    renderer.getContext().finish();
    bench.ahead += 1000 / 60;
  }
}
