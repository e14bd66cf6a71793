import { Box3, BoxGeometry, Group, type Material, Mesh, MeshBasicMaterial } from 'three';
import type { CatalogEntry } from '../catalog/types';
import { toNumber } from '../sim/math';
import { isFloor, mergeProto } from './mergeModel';
import type { KindModel } from './types';

export interface KindModelsEnv {
  catalog: ReadonlyMap<string, CatalogEntry>;
  /** Called once for every material of a model, after merging (snow cover). */
  prepareMaterial?: (material: Material) => void;
}

export interface KindModels {
  model(kind: string, ln?: unknown): KindModel;
  /** A copy to be drawn on its own: new nodes, the model's geometry and materials. */
  makeModel(kind: string, ln?: unknown): Group;
  /** Forgets every model of a kind whose catalog entry was replaced; returns the forgotten ones. */
  drop(kind: string): KindModel[];
}

const UNKNOWN = new MeshBasicMaterial({ color: 0xff00ff });

export function createKindModels({ catalog, prepareMaterial }: KindModelsEnv): KindModels {
  const models = new Map<string, KindModel>();
  const prepared = new WeakSet<Material>();

  function model(kind: string, ln: unknown = 1): KindModel {
    const entry = catalog.get(kind);
    const step = lengthStep(entry, ln);
    const key = step === 1 ? kind : `${kind}@${step}`;
    const known = models.get(key);
    if (known) return known;
    const built = buildModel(key, entry, step);
    built.root.traverse((node) => {
      if (!(node instanceof Mesh) || !prepareMaterial) return;
      for (const material of [node.material].flat() as Material[]) {
        if (!material || prepared.has(material)) continue;
        prepared.add(material);
        prepareMaterial(material);
      }
    });
    models.set(key, built);
    return built;
  }

  return {
    model,
    makeModel: (kind, ln) => model(kind, ln).root.clone(),
    drop(kind) {
      const dropped = [...models.values()].filter(({ key }) => key === kind || key.startsWith(`${kind}@`));
      for (const { key } of dropped) models.delete(key);
      return dropped;
    },
  };
}

/** Kinds built at their true length get one model for each sixteenth of their base length. */
export function lengthStep(entry: CatalogEntry | undefined, ln: unknown): number {
  if (!entry?.lenBuild) return 1;
  return Math.max(1, Math.round((toNumber(ln, 1) || 1) * 16)) / 16;
}

function buildModel(key: string, entry: CatalogEntry | undefined, step: number): KindModel {
  const root = new Group();
  if (entry) {
    try {
      // Without `lenBuild` a build takes its own default.
      if (entry.lenBuild) entry.build(root, step);
      else entry.build(root);
    } catch (error) {
      console.error(`Object kind ${key} cannot be built`, error);
      root.clear();
      addUnknown(root);
    }
  } else {
    addUnknown(root);
  }
  root.updateMatrixWorld(true);
  const roofs = new Set<Mesh>();
  if (entry?.foot) {
    const box = new Box3();
    root.traverse((node) => {
      if (!(node instanceof Mesh)) return;
      node.geometry.computeBoundingBox();
      box.copy(node.geometry.boundingBox).applyMatrix4(node.matrixWorld);
      if (box.min.y >= (entry.roofMin ?? 0)) roofs.add(node);
    });
  }
  mergeProto(root, roofs);
  root.updateMatrixWorld(true);
  const floors: Mesh[] = [];
  root.traverse((node) => {
    if (isFloor(node)) floors.push(node);
  });
  const { min, max } = new Box3().setFromObject(root);
  const reach = Math.hypot(Math.max(-min.x, max.x), Math.max(-min.z, max.z));
  return { key, entry, root, floors, roofs: [...roofs], reach };
}

function addUnknown(root: Group): void {
  const cube = new Mesh(new BoxGeometry(0.8, 0.8, 0.8), UNKNOWN);
  cube.position.y = 0.4;
  root.add(cube);
}
