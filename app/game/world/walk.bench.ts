import { type BenchCity, openBenchCity } from './benchCity';
import { skipDrawing } from './skipDrawing';

export const page = true;

type Report = (name: string, value: number, unit: string) => void;

/** Metres between two frames: a fast sprint, as the way alone matters. */
const STRIDE = 1;
const WAY = 300;

/** What the city keeps after somebody has walked through it and back: nothing. */
export default async function (report: Report): Promise<void> {
  const bench = openBenchCity(64, 36);
  const { city, renderer } = bench;
  skipDrawing(renderer);
  await bench.settle(0, -WAY / 2);
  const count = () => ({ ...renderer.info.memory, ...city.stats() });
  // Once through, so that everything that stays was made.
  walk(bench, 1);
  walk(bench, -1);
  const before = count();
  walk(bench, 1);
  walk(bench, -1);
  const after = count();
  for (const kind of ['objects', 'geometries', 'textures'] as const) {
    report(`walk: ${kind} gained there and back`, after[kind] - before[kind], '');
  }
}

function walk(bench: BenchCity, heading: 1 | -1): void {
  const { camera, scene, renderer, step } = bench;
  for (let way = -WAY / 2; way <= WAY / 2; way += STRIDE) {
    camera.position.set(0, 1.7, way * heading);
    step(0, way * heading);
    renderer.render(scene, camera);
    bench.ahead += 1000 / 30;
  }
}
