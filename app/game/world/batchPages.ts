import { BatchedMesh, type BufferGeometry, type Material, type Matrix4, type Object3D } from 'three';
import { clamp } from '../sim/math';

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
  /** Nothing was ever drawn in this style. */
  readonly isEmpty: boolean;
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
/** What is opaque is drawn in bands of this depth (m), the nearest first: hidden parts then cost little. */
const BAND = 4;

export interface BatchPagesEnv {
  parent: Object3D;
  material: Material;
  renderOrder: number;
  /** A new batch has its first geometry. */
  onPage?: (page: BatchedMesh) => void;
}

export function createBatchPages({ parent, material, renderOrder, onPage }: BatchPagesEnv): BatchPages {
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
    if (!material.transparent) page.setCustomSort(nearestFirst);
    pages.push(page);
    parent.add(page);
    return page;
  }

  /** Puts a geometry into a batch with room for it. */
  function insert(geometry: BufferGeometry, vertices: number, indices: number) {
    const mesh = pageFor(vertices, indices);
    const isNew = !mesh.geometry.attributes.position;
    // Or the first frame that shows it would.
    geometry.computeBoundingSphere();
    const geometryId = mesh.addGeometry(geometry, vertices, indices);
    if (isNew) onPage?.(mesh);
    return { mesh, geometryId };
  }

  return {
    get isEmpty() {
      return pages.length === 0;
    },
    add(geometry) {
      return { ...insert(geometry, geometry.attributes.position.count, geometry.index!.count), size: 0 };
    },
    lend(geometry) {
      const need = Math.max(geometry.attributes.position.count, geometry.index!.count / 6);
      const size = 2 ** Math.ceil(Math.log2(Math.max(16, need)));
      const free = spare.get(size)?.pop();
      if (free) {
        geometry.computeBoundingSphere();
        free.mesh.setGeometryAt(free.geometryId, geometry);
        return free;
      }
      return { ...insert(geometry, size, size * 6), size };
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

interface Drawn {
  start: number;
  count: number;
  /** Depth in front of the camera, m. */
  z: number;
}

const bandEnds = new Uint32Array(64);
const sorted: Drawn[] = [];

/** Sorts by bands of depth. Nothing is allocated, which comparing functions do for each pair. */
function nearestFirst(list: Drawn[]): void {
  bandEnds.fill(0);
  for (let i = 0; i < list.length; i++) bandEnds[bandOf(list[i])]++;
  for (let band = 1; band < bandEnds.length; band++) bandEnds[band] += bandEnds[band - 1];
  for (let i = list.length - 1; i >= 0; i--) sorted[--bandEnds[bandOf(list[i])]] = list[i];
  for (let i = 0; i < list.length; i++) list[i] = sorted[i];
}

function bandOf({ z }: Drawn): number {
  return clamp(Math.floor(z / BAND), 0, bandEnds.length - 1);
}
