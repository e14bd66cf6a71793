import { Group, type Mesh } from 'three';
import { BUILD_CATALOG, CATALOG_BY_KIND } from '../../catalog/registry';
import { partsFromBuild } from '../../models/convert';
import type { ColliderTable } from '../../sim/types';
import type { BuiltInParts, Catalog } from './desk';

const NO_CATEGORY = 'Sonstige';

/** The builder's own objects, to be taken apart into parts. */
export function createBuiltIns(colliders: () => ColliderTable | null): Catalog {
  return {
    list: () =>
      BUILD_CATALOG.filter(({ mp, pf }) => !mp && !pf).map(({ k, name, cat }) => ({
        ...{ k, name },
        cat: cat || NO_CATEGORY,
      })),
    build(kind) {
      const entry = CATALOG_BY_KIND.get(kind);
      if (!entry) return undefined;
      const group = new Group();
      try {
        entry.build(group);
        const { parts, approx, cut } = partsFromBuild(group);
        return { parts, approx, cut, col: bodiesOf(colliders(), kind) };
      } catch (error) {
        console.warn(`${kind} cannot be taken apart:`, error);
        return undefined;
      } finally {
        group.traverse((node) => (node as Mesh).geometry?.dispose?.());
      }
    },
  };
}

/** Where a built-in object grows in height with its length, an own one made of it does not. */
function bodiesOf(table: ColliderTable | null, kind: string): BuiltInParts['col'] {
  const bodies = table && Object.hasOwn(table.kinds, kind) ? table.kinds[kind] : [];
  return structuredClone(bodies).map(({ hl, ...body }) => body);
}
