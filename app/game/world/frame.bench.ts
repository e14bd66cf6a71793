import { openBenchCity } from './benchCity';
import { median } from './benchStage';
import { skipDrawing } from './skipDrawing';

export const page = true;

type Report = (name: string, value: number, unit: string) => void;

/**
 * One frame in the dense quarter with everything around it loaded: the main thread's work on the city and in the
 * render call, without the drawing.
 */
export default async function (report: Report): Promise<void> {
  const { city, camera, scene, renderer, step, settle } = openBenchCity();
  const [x, z] = [0, 30];
  await settle(x, z);
  renderer.render(scene, camera);
  skipDrawing(renderer);
  const steps: number[] = [];
  const renders: number[] = [];
  for (let i = 0; i < 90; i++) {
    const turn = (i / 90) * Math.PI * 2;
    camera.position.set(x, 1.7, z);
    camera.lookAt(x + Math.sin(turn), 1.7, z + Math.cos(turn));
    steps.push(step(x, z));
    const start = performance.now();
    renderer.render(scene, camera);
    renders.push(performance.now() - start);
    await new Promise(requestAnimationFrame);
  }
  const { render } = renderer.info;
  report('frame: city', median(steps), 'ms');
  report('frame: render call', median(renders), 'ms');
  report('frame: together, quietest', Math.min(...steps.map((ms, i) => ms + renders[i])), 'ms');
  report('frame: draw calls', render.calls, '');
  report('frame: triangles', render.triangles, '');
  report('frame: objects loaded', city.stats().objects, '');
}
