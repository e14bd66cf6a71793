import { Raycaster, Vector2 } from 'three';
import { measureColliders } from '../../../../devserver/colliders';
import { BODY } from '../../../../devserver/gameRules';
import { BUILD_CATALOG, CATALOG_BY_KIND } from '../../catalog/registry';
import { openBenchCity } from '../../world/benchCity';
import { median } from '../../world/benchStage';
import { createHover } from './hover';
import { createPhantom } from './phantom';
import { createPlacing } from './placing';
import { createRays } from './rays';
import { type BuilderTool, newState } from './state';

export const page = true;

type Report = (name: string, value: number, unit: string) => void;

/** What the open builder adds to a frame in the dense quarter while the pointer moves over the whole picture. */
export default async function (report: Report): Promise<void> {
  const { city, sim, terrain, camera, scene, settle } = openBenchCity();
  sim.COL = { ...BODY, kinds: measureColliders(BUILD_CATALOG) };
  const [x, z] = [0, 30];
  await settle(x, z);
  camera.position.set(x, 24, z + 18);
  camera.lookAt(x, 0, z);
  camera.updateMatrixWorld();
  const caster = new Raycaster();
  const state = newState();
  const rules = { catalog: CATALOG_BY_KIND, isTerrain: terrain.isKind };
  const rays = createRays({ sim, ray: caster.ray, groundY: () => 0, bFloor: () => 0 });
  const placing = createPlacing({ state, rules, rays, sim, city, bFloor: () => 0, isEgo: () => false });
  const hover = createHover({ rules, rays, city, widestRadius: () => 30 });
  const phantom = createPhantom({ scene, state, rules, city, ground: terrain.height });

  function sweep(tool: BuilderTool, kind: string): number[] {
    Object.assign(state, { bTool: tool, bKind: kind });
    return Array.from({ length: 240 }, (_, i) => {
      const start = performance.now();
      caster.setFromCamera(new Vector2(((i * 7) % 40) / 20 - 1, ((i * 3) % 40) / 20 - 1), camera);
      placing.aimPoint(false);
      if (tool === 'delete') hover.choose(placing.bPos, () => true);
      else phantom.show(placing.bPos);
      return performance.now() - start;
    });
  }
  for (const [name, tool, kind] of [
    ['deleting', 'delete', ''],
    ['a container in hand', 'place', 'container'],
    ['a road tile in hand', 'place', 'road'],
  ] as const) {
    const runs = [0, 1, 2, 3].map(() => sweep(tool, kind));
    // The quietest time of each point: a busy machine says nothing about the builder.
    const times = runs[0].map((_, i) => Math.min(...runs.map((run) => run[i])));
    report(`builder: ${name}`, median(times), 'ms');
    report(`builder: ${name}, dearest point`, Math.max(...times), 'ms');
  }
  report('builder: objects loaded', city.loaded, '');
}
