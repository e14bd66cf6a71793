import { createCity } from '../../../devserver/city';
import { openBenchCity } from './benchCity';
import { createRoofs } from './roofs';
import { skipDrawing } from './skipDrawing';

export const page = true;

type Report = (name: string, value: number, unit: string) => void;

/** The dense quarter, m around its middle, and the distance between two looks. */
const AROUND = 60;
const STRIDE = 2;

/** What is over the player: in every street, house and storey of the dense quarter. */
export default async function (report: Report): Promise<void> {
  const { city, sim, terrain, renderer, settle } = openBenchCity(64, 36);
  skipDrawing(renderer);
  sim.COL = { ...sim.COL!, kinds: createCity().colliders };
  const roofs = createRoofs({ sim, terrain, rescanLights() {}, cutAway: city.cutAway });
  city.addListener(roofs.listener);
  await settle(0, 30);

  const took: number[] = [];
  let covered = 0;
  for (let x = -AROUND; x <= AROUND; x += STRIDE) {
    for (let z = 30 - AROUND; z <= 30 + AROUND; z += STRIDE) {
      const start = performance.now();
      roofs.updateRoofs(100 * took.length, { x, z }, 0, false);
      took.push(performance.now() - start);
      if (roofs.etageUnder) covered++;
    }
  }
  took.sort((a, b) => b - a);
  report('roofs: places under a storey', covered, `of ${took.length}`);
  report(
    'roofs: all looks',
    took.reduce((sum, ms) => sum + ms),
    'ms',
  );
  report('roofs: 1 of 100 looks is longer than', took[Math.floor(took.length / 100)], 'ms');
}
