import {
  BatchedMesh,
  type BufferGeometry,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
} from 'three';
import { type Piece as Merged, mergeParts } from '../models/merge';
import type { Part } from '../models/types';

export type Palette = Readonly<Record<string, Material>>;

/** What a joint of a figure carries for one purpose: a limb, the body, a helmet, the tool in hand. */
export interface Layer {
  visible: boolean;
  /** Replaces what the layer shows; parts lie in the joint's frame. */
  fill(parts: readonly Part[] | null | undefined, palette?: Palette): void;
  /** Hides the parts of a role, or shows them again, until the next `fill`. */
  hideRole(role: string, hidden: boolean): void;
}

export interface CrowdMember {
  layer(joint: Object3D): Layer;
  /** Frees what the member alone owns. */
  remove(): void;
}

/**
 * Draws everybody in one call, wherever their joints stand when the scene is rendered.
 * Only pictures on gear (camouflage, logos) are meshes of their own.
 */
export interface Crowd {
  readonly mesh: Object3D;
  /** A member is hidden with its root. */
  join(root: Object3D): CrowdMember;
}

interface Piece {
  role: string;
  hidden: boolean;
  /** A mesh of its own, or none: an instance of the batch. */
  mesh: Mesh | null;
  geometry: BufferGeometry;
  instance: number;
  shown: boolean;
}

interface DrawnLayer {
  joint: Object3D;
  visible: boolean;
  pieces: Piece[];
}

const FIRST_VERTICES = 16_384;
const FIRST_INSTANCES = 256;

export function createCrowd(): Crowd {
  const material = new MeshStandardMaterial({ vertexColors: true, flatShading: true });
  const batch = new BatchedMesh(FIRST_INSTANCES, FIRST_VERTICES, 0, material);
  batch.frustumCulled = false;
  batch.perObjectFrustumCulled = false;
  batch.sortObjects = false;
  batch.matrixAutoUpdate = false;
  const members = new Set<{ root: Object3D; layers: DrawnLayer[] }>();
  const stored = new Map<BufferGeometry, { id: number; uses: number }>();
  let room = FIRST_VERTICES;

  const beforeRender = batch.onBeforeRender;
  batch.onBeforeRender = function (...view) {
    follow();
    beforeRender.apply(this, view);
  };

  function follow() {
    for (const { root, layers } of members) {
      for (const { joint, visible, pieces } of layers) {
        for (const piece of pieces) {
          if (piece.mesh) continue;
          const show = root.visible && visible && !piece.hidden;
          if (show !== piece.shown) {
            piece.shown = show;
            batch.setVisibleAt(piece.instance, show);
          }
          if (show) batch.setMatrixAt(piece.instance, joint.matrixWorld);
        }
      }
    }
  }

  function makeRoom(vertices: number) {
    if (batch.unusedVertexCount >= vertices) return;
    for (const [geometry, { id, uses }] of stored) {
      if (uses > 0) continue;
      batch.deleteGeometry(id);
      stored.delete(geometry);
    }
    batch.optimize();
    // Nearly full again is too full: moving everything up takes time.
    while (batch.unusedVertexCount < vertices + room / 4) {
      room *= 2;
      batch.setGeometrySize(room, 0);
    }
  }

  function addInstance(geometry: BufferGeometry): number {
    let entry = stored.get(geometry);
    if (!entry) {
      makeRoom(geometry.attributes.position.count);
      entry = { id: batch.addGeometry(geometry), uses: 0 };
      stored.set(geometry, entry);
    }
    entry.uses++;
    if (batch.instanceCount >= batch.maxInstanceCount) batch.setInstanceCount(batch.maxInstanceCount * 2);
    return batch.addInstance(entry.id);
  }

  function drop({ mesh, geometry, instance }: Piece) {
    if (mesh) {
      mesh.removeFromParent();
      return;
    }
    batch.deleteInstance(instance);
    stored.get(geometry)!.uses--;
  }

  function pieceOf({ k, material, geometry }: Merged, joint: Object3D): Piece {
    const mesh = isPlain(material) ? null : new Mesh(geometry, material);
    if (mesh) joint.add(mesh);
    const instance = mesh ? -1 : addInstance(geometry);
    return { role: k, hidden: false, mesh, geometry, instance, shown: true };
  }

  function createLayer(joint: Object3D): Layer & DrawnLayer {
    let visible = true;
    const showMeshes = () => {
      for (const { mesh, hidden } of layer.pieces) if (mesh) mesh.visible = visible && !hidden;
    };
    const layer: Layer & DrawnLayer = {
      joint,
      pieces: [],
      get visible() {
        return visible;
      },
      set visible(next) {
        if (next === visible) return;
        visible = next;
        showMeshes();
      },
      fill(parts, palette) {
        for (const piece of layer.pieces) drop(piece);
        layer.pieces = mergeParts(parts, { palette }).map((merged) => pieceOf(merged, joint));
        showMeshes();
      },
      hideRole(role, hidden) {
        for (const piece of layer.pieces) if (piece.role === role) piece.hidden = hidden;
        showMeshes();
      },
    };
    return layer;
  }

  return {
    mesh: batch,
    join(root) {
      const member = { root, layers: [] as DrawnLayer[] };
      members.add(member);
      return {
        layer(joint) {
          const layer = createLayer(joint);
          member.layers.push(layer);
          return layer;
        },
        remove() {
          members.delete(member);
          for (const { pieces } of member.layers) pieces.splice(0).forEach(drop);
        },
      };
    },
  };
}

/** True for the shared material whose colours lie in the geometry. */
function isPlain(material: Material): boolean {
  return material instanceof MeshStandardMaterial && material.vertexColors && !material.map;
}
