import { Object3D } from 'three';
import { BUILD_CATALOG, CATALOG_BY_KIND } from '../catalog/registry';
import { createKindModels } from '../world/kindModels';
import type { ObjectNode } from '../world/types';
import { createSurfaces } from './surfaces';

const OBJECTS = 160;
/** Edge of a chunk, m. */
const CHUNK = 32;
const RUNS = 8;

/** A dense chunk loads, then the player comes near each of its objects; the best of several runs. */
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
  const best = { registered: 0, found: 0, costliest: Number.POSITIVE_INFINITY };
  for (let run = 0; run < RUNS; run++) {
    const surfaces = createSurfaces({
      endStroke: nothing,
      isAwaited: () => false,
      added: nothing,
      removed: nothing,
    });
    const start = performance.now();
    for (const [i, node] of nodes.entries()) surfaces.registerNode(node, i + 1, { relief: false });
    const registering = performance.now() - start;
    let faces = 0;
    let finding = 0;
    let costliest = 0;
    for (let oid = 1; oid <= OBJECTS; oid++) {
      const before = performance.now();
      faces += [...surfaces.ofObject(oid)].length;
      const spent = performance.now() - before;
      finding += spent;
      costliest = Math.max(costliest, spent);
    }
    best.registered = Math.max(best.registered, faces / registering);
    best.found = Math.max(best.found, faces / finding);
    best.costliest = Math.min(best.costliest, costliest);
  }
  report('faces registered while a chunk loads', best.registered, 'faces/ms');
  report('faces found when the player comes near', best.found, 'faces/ms');
  report('the costliest object', best.costliest, 'ms');
}
