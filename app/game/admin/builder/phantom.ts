import {
  Group,
  type Material,
  Mesh,
  type MeshBasicMaterial,
  MeshStandardMaterial,
  type Object3D,
  type Scene,
} from 'three';
import type { City } from '../../world/city';
import { drawnKind, joinPieces } from '../../world/drawnKind';
import { lengthStep } from '../../world/kindModels';
import type { BuilderPoint } from './placing';
import { type BuilderState, bLenFor, type KindRules } from './state';

const OPACITY = 0.55;
/** Floors of the preview lie in one plane with the ground, and are seen. */
const BEFORE_GROUND = { polygonOffset: true, polygonOffsetFactor: -2, polygonOffsetUnits: -8 };

export interface PhantomEnv {
  scene: Scene;
  state: Readonly<BuilderState>;
  rules: KindRules;
  city: Pick<City, 'kindModel' | 'makeModel'>;
  ground(x: number, z: number): number;
}

/** The object in hand as it will stand, seen through. */
export function createPhantom({ scene, state, rules, city, ground }: PhantomEnv) {
  let bPhantom: Object3D | undefined;
  let made = '';
  /** What was made for this phantom alone. */
  let own: { dispose(): void }[] = [];

  function drop(): void {
    bPhantom?.removeFromParent();
    bPhantom = undefined;
    made = '';
    for (const thing of own) thing.dispose();
    own = [];
  }

  function keep<T extends { dispose(): void }>(thing: T): T {
    own.push(thing);
    return thing;
  }

  function ghost(material: Material): Material {
    const copy = keep(material.clone());
    return Object.assign(copy, { transparent: true, opacity: OPACITY, depthWrite: false, ...BEFORE_GROUND });
  }

  /** One mesh for each way to draw, however many parts the object has. */
  function joined(kind: string): Group {
    const group = new Group();
    const { parts, loose } = drawnKind(city.kindModel(kind, state.bLen));
    for (const { style, pieces } of parts) {
      const { color, map } = pieces[0].material as MeshBasicMaterial;
      // Glass and its like have shaders for their place in the city.
      const material = style.tinted ? style.material() : new MeshStandardMaterial({ color, map });
      const mesh = new Mesh(keep(joinPieces(pieces, style).geometry), ghost(material));
      material.dispose();
      mesh.renderOrder = style.renderOrder;
      group.add(mesh);
    }
    for (const part of loose) {
      const copy = part.clone(false);
      copy.applyMatrix4(part.parent!.matrixWorld);
      group.add(copy);
    }
    return group;
  }

  /** Only a preview: the pole in it shows the height of the terrain. */
  function terrainPreview(kind: string): Group {
    const group = city.makeModel(kind);
    group.traverse((node) => {
      if (!(node instanceof Mesh)) return;
      const { material } = node;
      node.material = Array.isArray(material) ? material.map(ghost) : ghost(material);
    });
    return group;
  }

  function ensurePhantom(): Object3D {
    const { bKind } = state;
    const key = `${bKind} ${lengthStep(rules.catalog.get(bKind), state.bLen)}`;
    if (bPhantom && key === made) return bPhantom;
    drop();
    bPhantom = rules.isTerrain(bKind) ? terrainPreview(bKind) : joined(bKind);
    made = key;
    scene.add(bPhantom);
    return bPhantom;
  }

  return {
    /** Stands it at the point, or hides it without one. */
    show(p: Readonly<BuilderPoint> | undefined): void {
      if (!p) {
        if (bPhantom) bPhantom.visible = false;
        return;
      }
      const phantom = ensurePhantom();
      const { bKind, bScale, bHgt } = state;
      phantom.visible = true;
      phantom.position.set(p.x, ground(p.x, p.z) + p.y, p.z);
      phantom.rotation.y = p.rot ?? state.bRot;
      if (rules.isTerrain(bKind)) {
        phantom.scale.set(bScale, 1, bScale);
        const pole = phantom.getObjectByName('pole');
        pole?.scale.setY(bHgt);
        pole?.position.setY(((bKind === 'ter_pit' ? -1 : 1) * bHgt) / 2);
        return;
      }
      const entry = rules.catalog.get(bKind);
      const length = bScale * bLenFor(rules, state, bKind);
      phantom.scale.set(entry?.lenBuild ? bScale : length, entry?.hl ? length : bScale, bScale);
    },
    /** The kind in hand looks different now. */
    drop,
  };
}
