import { Raycaster, Vector2 } from 'three';
import { measureColliders } from '../../../../devserver/colliders';
import { BODY } from '../../../../devserver/gameRules';
import { BUILD_CATALOG, CATALOG_BY_KIND } from '../../catalog/registry';
import { openBenchCity } from '../../world/benchCity';
import { median } from '../../world/benchStage';
import { skipDrawing } from '../../world/skipDrawing';
import { createHover } from './hover';
import { createPhantom } from './phantom';
import { createPlacing } from './placing';
import { createRays } from './rays';
import { newState } from './state';

export const page = true;

type Report = (name: string, value: number, unit: string) => void;

/** What the open builder adds to a frame in the dense quarter while the pointer moves over the whole picture. */
export default async function (report: Report): Promise<void> {
  const { city, sim, terrain, camera, scene, renderer, step, settle } = openBenchCity();
  sim.COL = { ...BODY, kinds: measureColliders(BUILD_CATALOG) };
  const [x, z] = [0, 30];
  await settle(x, z);
  camera.position.set(x, 24, z + 18);
  camera.lookAt(x, 0, z);
  camera.updateMatrixWorld();
  const caster = new Raycaster();
  const state = newState();
  const rules = { catalog: CATALOG_BY_KIND, isTerrain: terrain.isKind };
  const isOverhead = () => false;
  const rays = createRays({ sim, ray: caster.ray, groundY: () => 0, isOverhead });
  const placing = createPlacing({ state, rules, rays, sim, city, bFloor: () => 0, isEgo: () => false });
  const hover = createHover({ rules, rays, city, isOverhead, widestRadius: () => 30 });
  const phantom = createPhantom({ scene, state, rules, city, ground: terrain.height });

  function use(i: number): void {
    caster.setFromCamera(new Vector2(((i * 7) % 40) / 20 - 1, ((i * 3) % 40) / 20 - 1), camera);
    placing.aimPoint(false);
    if (state.bTool === 'delete') hover.choose(placing.bPos, () => true);
    else phantom.show(placing.bPos);
  }
  function frame(): void {
    step(x, z);
    renderer.render(scene, camera);
  }

  for (const [name, bTool, bKind] of [
    ['deleting', 'delete', ''],
    ['a container in hand', 'place', 'container'],
    ['a road tile in hand', 'place', 'road'],
  ] as const) {
    Object.assign(state, { bTool, bKind });
    const times = quietest(use);
    report(`builder: ${name}`, median(times), 'ms');
    report(`builder: ${name}, dearest point`, Math.max(...times), 'ms');
  }
  frame();
  skipDrawing(renderer);
  const closed = median(quietest(frame));
  const open = median(
    quietest((i) => {
      use(i);
      frame();
    }),
  );
  report('builder: frame against the closed builder', open / closed, '×');
  report('builder: objects loaded', city.loaded, '');
}

/** The quietest time of each point, ms: a busy machine says nothing about the builder. */
function quietest(work: (i: number) => void): number[] {
  const times = Array.from({ length: 240 }, () => Number.POSITIVE_INFINITY);
  for (let run = 0; run < 4; run++) {
    for (const i of times.keys()) {
      const start = performance.now();
      work(i);
      times[i] = Math.min(times[i], performance.now() - start);
    }
  }
  return times;
}
