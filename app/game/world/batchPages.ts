import { BatchedMesh, type BufferGeometry, type Material, type Matrix4, type Object3D } from 'three';

/** A geometry in a batch. */
export interface Slot {
  readonly mesh: BatchedMesh;
  readonly geometryId: number;
  /** Size class of a slot that is used again, else 0. */
  readonly size: number;
}

/** One drawn copy of a geometry. */
export interface Instance {
  readonly mesh: BatchedMesh;
  readonly id: number;
}

/** All geometry and instances of one style: a few batches, each bigger than the one before. */
export interface BatchPages {
  add(geometry: BufferGeometry): Slot;
  /** For geometry that comes and goes with its object: the room of a freed slot is used again. */
  lend(geometry: BufferGeometry): Slot;
  free(slot: Slot): void;
  place(slot: Slot, matrix: Matrix4, visible: boolean): Instance;
  remove(instance: Instance): void;
  /** Leaves empty batches out of the frame; `all` draws them too, which sends what they need to the card. */
  showUsed(all: boolean): void;
}

const FIRST_VERTICES = 2048;
/** As many as 16 bits can number; a bigger batch also takes long to make. */
const MOST_VERTICES = 65_535;
const INDICES_PER_VERTEX = 3;
const FIRST_INSTANCES = 64;

export function createBatchPages(parent: Object3D, material: Material, renderOrder: number): BatchPages {
  const pages: BatchedMesh[] = [];
  const spare = new Map<number, Slot[]>();

  function pageFor(vertices: number, indices: number): BatchedMesh {
    const last = pages.at(-1);
    if (last && last.unusedVertexCount >= vertices && last.unusedIndexCount >= indices) return last;
    const usual = Math.min(MOST_VERTICES, FIRST_VERTICES * 4 ** pages.length);
    const room = Math.max(usual, vertices, Math.ceil(indices / INDICES_PER_VERTEX));
    const page = new BatchedMesh(FIRST_INSTANCES, room, room * INDICES_PER_VERTEX, material);
    // The batch spans the whole city; its instances are culled one by one.
    page.frustumCulled = false;
    page.matrixAutoUpdate = false;
    page.renderOrder = renderOrder;
    page.sortObjects = true;
    pages.push(page);
    parent.add(page);
    return page;
  }

  return {
    add(geometry) {
      const mesh = pageFor(geometry.attributes.position.count, geometry.index!.count);
      return { mesh, geometryId: mesh.addGeometry(geometry), size: 0 };
    },
    lend(geometry) {
      const need = Math.max(geometry.attributes.position.count, geometry.index!.count / 6);
      const size = 2 ** Math.ceil(Math.log2(Math.max(16, need)));
      const free = spare.get(size)?.pop();
      if (free) {
        free.mesh.setGeometryAt(free.geometryId, geometry);
        return free;
      }
      const mesh = pageFor(size, size * 6);
      return { mesh, geometryId: mesh.addGeometry(geometry, size, size * 6), size };
    },
    free(slot) {
      const list = spare.get(slot.size);
      if (list) list.push(slot);
      else spare.set(slot.size, [slot]);
    },
    place({ mesh, geometryId }, matrix, visible) {
      if (mesh.instanceCount >= mesh.maxInstanceCount) mesh.setInstanceCount(mesh.maxInstanceCount * 2);
      const id = mesh.addInstance(geometryId);
      mesh.setMatrixAt(id, matrix);
      mesh.setVisibleAt(id, visible);
      return { mesh, id };
    },
    remove({ mesh, id }) {
      mesh.deleteInstance(id);
    },
    showUsed(all) {
      for (const page of pages) page.visible = all || page.instanceCount > 0;
    },
  };
}
