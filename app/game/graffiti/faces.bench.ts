import { type Mesh, Object3D, Ray, Vector3 } from 'three';
import { BUILD_CATALOG, CATALOG_BY_KIND } from '../catalog/registry';
import { createKindModels } from '../world/kindModels';
import type { ObjectNode } from '../world/types';
import { createSurfaces } from './surfaces';

const OBJECTS = 160;
/** Edge of a chunk, m. */
const CHUNK = 32;

/** A dense chunk loads, then the player walks through all of it. */
export default async function (report: (name: string, value: number, unit: string) => void) {
  const models = createKindModels({ catalog: CATALOG_BY_KIND });
  const kinds = BUILD_CATALOG.filter(({ marker, cat }) => !marker && cat !== 'Boden');
  const nodes = Array.from({ length: OBJECTS }, (_, i) => {
    const node = new Object3D();
    node.position.set((i * 7.13) % CHUNK, 0, (i * 3.37) % CHUNK);
    node.rotation.y = i;
    node.updateMatrixWorld();
    const model = models.model(kinds[i % kinds.length].k);
    return Object.assign(node, { model, reshaped: new Map(), shown: true }) as unknown as ObjectNode;
  });
  const nothing = () => {};
  for (const run of ['first', 'later']) {
    const surfaces = createSurfaces({
      endStroke: nothing,
      isAwaited: () => false,
      added: nothing,
      removed: nothing,
    });
    let start = performance.now();
    for (const [i, node] of nodes.entries()) surfaces.registerNode(node, i + 1, { relief: false });
    const registering = performance.now() - start;

    let worst = 0;
    const targets: Mesh[] = [];
    start = performance.now();
    for (let z = 0; z < CHUNK; z += 4) {
      for (let step = 0; step < CHUNK; step += 0.5) {
        const x = z % 8 === 0 ? step : CHUNK - step;
        const frame = performance.now();
        targets.length = 0;
        const ray = new Ray(new Vector3(x, 1.6, z), new Vector3(1, 0, 0));
        surfaces.near([x - 3.5, z - 3.5, x + 3.5, z + 3.5], targets, ray);
        worst = Math.max(worst, performance.now() - frame);
      }
    }
    const walking = performance.now() - start;
    let faces = 0;
    for (let i = 1; i <= OBJECTS; i++) faces += [...surfaces.ofObject(i)].length;
    report(`faces registered while a chunk loads, ${run} visit`, faces / registering, 'faces/ms');
    report(`faces made while walking through, ${run} visit`, faces / walking, 'faces/ms');
    report(`slowest frame of that walk, ${run} visit`, worst, 'ms');
  }
}
