/*
 * Keeps one mesh per part in a group and builds a new mesh only where the part object has been
 * replaced. Each mesh remembers its shared palette material; while it is seen through or belongs
 * to a lamp it wears a copy from `copies` instead. Switching phantom, lights or colours throws
 * those copies away and dresses the existing meshes again, so geometry is left alone.
 */
import { Group, type Material, type Mesh, MeshStandardMaterial } from 'three';
import { type BuildContext, partMesh } from '../../../models/build';
import type { Part } from '../../../models/types';

const PHANTOM = 0.22;
const GLOW = 1.6;

export interface PartMeshes {
  /** Child i is part i. */
  readonly group: Group;
  /** Makes the meshes of changed parts anew; true: something changed. */
  show(parts: readonly Part[], maker: string): boolean;
  setPhantom(on: boolean): void;
  /** Lets the lights of a helicopter glow or not; true: something changed. */
  light(position: boolean, blink: boolean): boolean;
  /** The palette has other colours. */
  recolour(): void;
}

export function createPartMeshes(palette: BuildContext['palette']): PartMeshes {
  const group = new Group();
  let meshes: Mesh[] = [];
  let shown: readonly Part[] = [];
  let shownMaker = '';
  let phantom = false;
  const glows = { nl: false, bl: false };
  /** Own copies of shared materials, for parts that glow or are seen through. */
  const copies = new Map<Material, Map<string, Material>>();

  function show(parts: readonly Part[], maker: string): boolean {
    if (parts === shown && maker === shownMaker) return false;
    // Parts are compared by identity and place: a part changed in place keeps its old mesh, and
    // removing part 0 makes the shifted ones anew. A new maker concerns just the parts whose `lg`
    // is '*'.
    meshes = parts.map((part, index) =>
      part === shown[index] && (maker === shownMaker || part.lg !== '*')
        ? meshes[index]
        : dressed(partMesh(part, { palette, maker })),
    );
    shown = parts;
    shownMaker = maker;
    group.clear();
    if (meshes.length > 0) group.add(...meshes);
    return true;
  }

  function dressed(mesh: Mesh): Mesh {
    // Set once, at the first dressing. Later mesh.material may be a copy that dressAll has already
    // disposed of.
    mesh.userData.plain ??= mesh.material;
    const lamp = lampOf(mesh);
    const plain = mesh.userData.plain as Material;
    mesh.material = phantom || lamp ? copyOf(plain, lamp) : plain;
    return mesh;
  }

  function copyOf(plain: Material, lamp: keyof typeof glows | undefined): Material {
    const own = copies.get(plain) ?? new Map<string, Material>();
    copies.set(plain, own);
    // One copy per state, such as "true nl" or "false bl", is shared by the meshes of the same
    // plain material.
    const key = `${phantom} ${lamp}`;
    let copy = own.get(key);
    if (!copy) {
      copy = plain.clone();
      if (phantom)
        Object.assign(copy, { transparent: true, opacity: PHANTOM * plain.opacity, depthWrite: false });
      if (lamp && copy instanceof MeshStandardMaterial) {
        copy.emissive.copy(copy.color);
        copy.emissiveIntensity = glows[lamp] ? GLOW : 0;
      }
      own.set(key, copy);
    }
    return copy;
  }

  function dressAll() {
    // Only the copies are disposed of; the plain materials belong to the palette and are worn
    // again.
    for (const own of copies.values()) for (const copy of own.values()) copy.dispose();
    copies.clear();
    meshes.forEach(dressed);
  }

  return {
    group,
    show,
    setPhantom(on) {
      if (on === phantom) return;
      phantom = on;
      dressAll();
    },
    light(position, blink) {
      const lamps = new Set(meshes.map(lampOf));
      const changed = (lamps.has('nl') && glows.nl !== position) || (lamps.has('bl') && glows.bl !== blink);
      // Stored before dressAll, since copyOf reads it, and stored even without a lamp, so that one
      // added later starts out right.
      Object.assign(glows, { nl: position, bl: blink });
      if (changed) dressAll();
      return changed;
    },
    recolour: dressAll,
  };
}

function lampOf({ userData: { g } }: Mesh): 'nl' | 'bl' | undefined {
  return g === 'nl' || g === 'bl' ? g : undefined;
}
