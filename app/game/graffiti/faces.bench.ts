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
    return Object.assign(node, { model, reshaped: new Map(), shows: () => true }) as unknown as ObjectNode;
  });
  const nothing = () => {};
  const costs = new Array<number>(OBJECTS).fill(Number.POSITIVE_INFINITY);
  let registered = 0;
  let faces = 0;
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
    faces = 0;
    for (let i = 0; i < OBJECTS; i++) {
      const before = performance.now();
      faces += [...surfaces.ofObject(i + 1)].length;
      costs[i] = Math.min(costs[i], performance.now() - before);
    }
    registered = Math.max(registered, faces / registering);
  }
  const finding = costs.reduce((sum, cost) => sum + cost, 0);
  report('faces registered while a chunk loads', registered, 'faces/ms');
  report('faces found when the player comes near', faces / finding, 'faces/ms');
  report('the costliest object', Math.max(...costs), 'ms');
}
