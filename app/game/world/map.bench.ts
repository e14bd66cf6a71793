import { createCity as planCity } from '../../../devserver/city';
import { MAP } from '../../../devserver/gameRules';
import { CATALOG_BY_KIND } from '../catalog/registry';
import { entryOf } from '../sim/world';
import { createMapIndex } from './mapIndex';
import { createMapPainter } from './mapPaint';
import { createMapStyles } from './mapStyle';
import { createMiniGround } from './miniGround';
import { createRelief } from './relief';
import { createTerrain, loadTerrain } from './terrain';

export const page = true;

type Report = (name: string, value: number, unit: string) => void;

/** Metres a second, and map drawings a second. */
const SPEED = 13;
const RATE = 30;
const SECONDS = 20;

/** Through the dense quarter on a motorbike with the minimap on. */
export default async function (report: Report): Promise<void> {
  const plan = planCity();
  const terrain = createTerrain();
  loadTerrain(terrain, { list: plan.terrain });
  const index = createMapIndex(CATALOG_BY_KIND);
  for (const o of plan.objects) index.mapAdd(o);
  const styles = createMapStyles({
    catalog: CATALOG_BY_KIND,
    bodiesOf: (kind) => entryOf(plan.colliders, kind),
    terrainKinds: terrain.DEFS,
  });
  const ground = createMiniGround({
    index,
    paintInPieces: createMapPainter(styles).paintInPieces,
    relief: createRelief(terrain),
    isTerrain: terrain.isKind,
    worldHalf: () => MAP,
  });
  const canvas = document.createElement('canvas');
  canvas.width = 200;
  canvas.height = 104;
  document.body.append(canvas);
  const g = canvas.getContext('2d', { willReadFrequently: true })!;

  for (const [name, half] of [
    ['wide', 100],
    ['middle', 60],
    ['near', 30],
  ] as const) {
    const quietest = new Float64Array(SECONDS * RATE).fill(Number.POSITIVE_INFINITY);
    // The same way several times: on a busy machine one ride tells more about the machine.
    for (let ride = 0; ride < 6; ride++) {
      await new Promise(requestAnimationFrame);
      for (let frame = 0; frame < quietest.length; frame++) {
        const x = -130 + (frame * SPEED) / RATE;
        const start = performance.now();
        ground.draw(g, x, 34, half, 200, 104, 1);
        // Asks for a pixel, so that nothing of the painting is put off.
        g.getImageData(0, 0, 1, 1);
        quietest[frame] = Math.min(quietest[frame], performance.now() - start);
      }
    }
    const total = quietest.reduce((sum, took) => sum + took, 0);
    report(`map: ${SECONDS} s on a motorbike, ${name}`, total, 'ms');
    report(`map: drawing after a jump, ${name}`, quietest[0], 'ms');
    report(`map: longest drawing on the way, ${name}`, Math.max(...quietest.subarray(1)), 'ms');
  }
}
