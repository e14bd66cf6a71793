import type { Object3D } from 'three';
import { isRecord } from '../reading';
import { toNumber } from '../sim/math';
import type { Message } from '../wire';
import type { Bag } from './reachScan';

/** A bag on another storey than this far from the feet may be hidden, m. */
const STOREY = 1.5;

export interface DroppedBagsEnv {
  scene: Pick<Object3D, 'add' | 'remove'>;
  makeModel(kind: string): Object3D;
  /** Of the terrain, m. */
  height(x: number, z: number): number;
}

export interface DroppedBags {
  readonly dropData: ReadonlyMap<string, Bag>;
  /** A `drops` message. */
  onDrops(message: Message): void;
  /**
   * Hides the bags of storeys that the player does not see; `feet` is his height over the terrain, `etageUnder` says
   * that he stands under the ceiling of an upper storey.
   */
  dropVis(feet: number, etageUnder: boolean): void;
}

/** The bags that players have left in the city. */
export function createDroppedBags({ scene, makeModel, height }: DroppedBagsEnv): DroppedBags {
  const dropData = new Map<string, Bag>();
  const dropMeshes = new Map<string, Object3D>();

  function dropAdd(d: unknown) {
    if (!isRecord(d) || typeof d.id !== 'string' || dropData.has(d.id)) return;
    const bag: Bag = { id: d.id, x: toNumber(d.x), z: toNumber(d.z), y: toNumber(d.y) };
    const mesh = makeModel('loot_bag');
    mesh.position.set(bag.x, 0, bag.z);
    scene.add(mesh);
    dropData.set(bag.id, bag);
    dropMeshes.set(bag.id, mesh);
  }

  function dropDel(id: string) {
    const mesh = dropMeshes.get(id);
    if (!mesh) return;
    scene.remove(mesh);
    dropMeshes.delete(id);
    dropData.delete(id);
  }

  return {
    dropData,
    onDrops({ a, list, d, id }) {
      if (a === 'list') {
        for (const known of [...dropData.keys()]) dropDel(known);
        if (Array.isArray(list)) list.forEach(dropAdd);
      } else if (a === 'add') dropAdd(d);
      else if (a === 'del') dropDel(String(id));
    },
    dropVis(feet, etageUnder) {
      for (const [id, mesh] of dropMeshes) {
        const { x, z, y = 0 } = dropData.get(id)!;
        mesh.visible = Math.abs(y - feet) <= STOREY || (y > feet && !etageUnder);
        // The terrain may come after the bags, and change under them.
        mesh.position.y = height(x, z) + y;
      }
    },
  };
}
