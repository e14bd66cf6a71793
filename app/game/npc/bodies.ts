import { Object3D } from 'three';
import { type Crowd, createCrowd } from '../actors/crowd';
import { litMaterial } from '../models/build';
import { type BoneName, type Coat, RIGS, type Species } from './rigs';

/** The body of one creature: joints that are turned by hand every frame. */
export interface Rig {
  readonly def: Species;
  readonly coat: Coat;
  /** Stands at the creature's place and turns with its heading. */
  readonly root: Object3D;
  /** Follows the slope, and rolls over in death. */
  readonly pose: Object3D;
  readonly bones: Readonly<Record<BoneName, Object3D>>;
}

export function buildRig(crowd: Crowd, def: Species, coat: Coat): Rig {
  const root = new Object3D();
  const pose = new Object3D();
  root.add(pose);
  const member = crowd.join(root);
  const palette = {
    fur: litMaterial(coat.fur),
    dark: litMaterial(coat.dark),
    light: litMaterial(coat.light),
  };
  const bones = {} as Record<BoneName, Object3D>;
  for (const { name, parent, at, parts } of def.bones) {
    const bone = new Object3D();
    bone.position.set(...at);
    (parent ? bones[parent] : pose).add(bone);
    member.layer(bone).fill(parts, palette);
    bones[name] = bone;
  }
  return { def, coat, root, pose, bones };
}

/** Bodies that wait for each coat. */
const MADE_AHEAD = 5;

/** The bodies of all creatures, drawn together. Whoever leaves gives his to the next of his kind. */
export interface Bodies {
  /** For a moment when time is cheap: afterwards even a big pack arrives without anything being built. */
  makeAhead(): void;
  /** Puts a body on stage, still hidden; null: no such species. Neighbouring variants differ in coat. */
  take(key: string, variant: number): Rig | null;
  giveBack(rig: Rig): void;
}

export function createBodies(scene: Object3D): Bodies {
  const crowd = createCrowd();
  scene.add(crowd.mesh);
  const waiting = new Map<Coat, Rig[]>();
  for (const { coats } of RIGS.values()) for (const coat of coats) waiting.set(coat, []);

  function giveBack(rig: Rig) {
    rig.root.visible = false;
    rig.root.removeFromParent();
    waiting.get(rig.coat)?.push(rig);
  }

  return {
    makeAhead() {
      for (const def of RIGS.values()) {
        for (const coat of def.coats) {
          for (let i = waiting.get(coat)!.length; i < MADE_AHEAD; i++) giveBack(buildRig(crowd, def, coat));
        }
      }
    },
    take(key, variant) {
      const def = RIGS.get(key);
      if (!def) return null;
      const { coats } = def;
      const coat = coats[((variant % coats.length) + coats.length) % coats.length];
      const rig = waiting.get(coat)?.pop() ?? buildRig(crowd, def, coat);
      rig.root.visible = false;
      scene.add(rig.root);
      return rig;
    },
    giveBack,
  };
}
