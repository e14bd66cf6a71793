/*
 * Gives damaged vehicles a trail of smoke from a small pool of puffs that share one batch. On each
 * update a vehicle's health sets how soon its next puff comes and how dark it is; then all visible
 * puffs age, rise, grow and fade. Puffs are never removed, only hidden and used again. Vehicles
 * are handled before puffs, because a new puff gets its matrix and colour only when it first
 * drifts.
 */
import {
  BatchedMesh,
  Color,
  IcosahedronGeometry,
  Matrix4,
  MeshBasicMaterial,
  type Object3D,
  Quaternion,
  SRGBColorSpace,
  Vector3,
  Vector4,
} from 'three';
import { clamp, smooth } from '../sim/math';
import type { Point, VehicleRow, VehicleTable } from '../sim/types';
import { entryOf } from '../sim/world';
import type { VehicleMesh } from './vehicleMeshes';

const PUFFS = 40;
const PUFFS_TOUCH = 18;
/** Touch devices let off a puff this much less often. */
const TOUCH_PAUSE = 1.6;
/** Farther off nothing smokes, m. */
const REACH = 70;

interface Puff {
  /** Its place in the batch. */
  id: number;
  /**
   * While false, the puff is free for the next `emit`.
   */
  shown: boolean;
  age: number;
  life: number;
  /** Scale at its start. */
  s0: number;
  /**
   * In three's working colour space, as the batch takes it without conversion.
   */
  grey: Color;
  at: Vector3;
  /** m/s */
  v: Vector3;
}

export interface SmokeEnv {
  scene: Object3D;
  touch(): boolean;
  random?: () => number;
}

/** Badly damaged vehicles smoke, the worse the thicker and darker. All puffs are drawn in one call. */
export function createSmoke({ scene, touch, random = Math.random }: SmokeEnv) {
  const geometry = new IcosahedronGeometry(0.14, 0);
  const material = new MeshBasicMaterial({ transparent: true, depthWrite: false });
  // Room for 40 instances of one shape; no indices, since the icosahedron has none.
  const batch = new BatchedMesh(PUFFS, geometry.attributes.position.count, 0, material);
  const shape = batch.addGeometry(geometry);
  // The puffs keep moving, and bounds computed once for the whole batch would no longer fit them.
  batch.frustumCulled = false;
  batch.visible = false;
  scene.add(batch);
  const puffs: Puff[] = [];
  /** Seconds until a vehicle's next puff, by its id. */
  const pauses = new Map<number, number>();
  const matrix = new Matrix4();
  const upright = new Quaternion();
  const scale = new Vector3();
  const color = new Vector4();

  function freePuff(): Puff | undefined {
    const hidden = puffs.find((puff) => !puff.shown);
    // The limit only stops the pool from growing; hidden puffs are reused first. At the limit with
    // none hidden, the result is undefined and the puff is dropped.
    if (hidden || puffs.length >= (touch() ? PUFFS_TOUCH : PUFFS)) return hidden;
    const id = batch.addInstance(shape);
    const puff = {
      id,
      shown: false,
      age: 0,
      life: 1,
      s0: 1,
      grey: new Color(),
      at: new Vector3(),
      v: new Vector3(),
    };
    puffs.push(puff);
    return puff;
  }

  function emit({ position, rotation }: Object3D, grey: number) {
    const puff = freePuff();
    if (!puff) return;
    const off = () => random() - 0.5;
    // 0.3 m ahead of the origin along the heading and 0.6 m up, scattered by up to 0.1 m.
    puff.at.set(0.3 * Math.sin(rotation.y) + 0.2 * off(), 0.6, 0.3 * Math.cos(rotation.y) + 0.2 * off());
    puff.at.add(position);
    puff.age = 0;
    puff.life = 0.9 + 0.6 * random();
    puff.s0 = 0.8 + 0.5 * random();
    puff.v.set(0.5 * off(), 1 + 0.7 * random(), 0.5 * off());
    puff.grey.setRGB(grey, grey, grey, SRGBColorSpace);
    puff.shown = true;
    batch.setVisibleAt(puff.id, true);
  }

  function drift(puff: Puff, dt: number) {
    puff.age += dt;
    if (puff.age >= puff.life) {
      puff.shown = false;
      batch.setVisibleAt(puff.id, false);
      return;
    }
    const share = puff.age / puff.life;
    puff.at.addScaledVector(puff.v, dt);
    // Halfway through its life a puff has 2.3 times its first size and half its first opacity,
    // 0.275.
    batch.setMatrixAt(
      puff.id,
      matrix.compose(puff.at, upright, scale.setScalar(puff.s0 * (1 + 2.6 * share))),
    );
    const { r, g, b } = puff.grey;
    batch.setColorAt(puff.id, color.set(r, g, b, 0.55 * (1 - share)));
  }

  return {
    /** Seconds until the next puff of each smoking vehicle. */
    pauses: pauses as ReadonlyMap<number, number>,
    /** `me`: where the player is; `sun`: its elevation, −1 to 1. */
    updateSmoke(
      rows: readonly VehicleRow[],
      kinds: VehicleTable | null,
      meshes: ReadonlyMap<number, VehicleMesh>,
      me: Readonly<Point> | undefined,
      sun: number,
      dt: number,
    ): void {
      // The basic material ignores lights, so the sun has to act on the grey itself.
      const light = 0.35 + 0.65 * smooth(-0.1, 0.35, sun);
      for (const row of rows) {
        const { id, h } = row;
        const mesh = meshes.get(id);
        const kind = entryOf(kinds, row.k);
        const from = kind?.slowAt ?? 0.2;
        // No health value counts as undamaged.
        const health = h == null ? 1 : clamp(h / (kind?.hp ?? 100), 0, 1);
        if (!mesh || health > from || (me && Math.hypot(row.x - me.x, row.z - me.z) > REACH)) {
          // Forgetting the pause lets the vehicle smoke at once when it qualifies again.
          pauses.delete(id);
          continue;
        }
        const pause = (pauses.get(id) ?? 0) - dt;
        if (pause > 0) {
          pauses.set(id, pause);
          continue;
        }
        // 0 at a wreck, 1 at the threshold. With h 10 of 100 and `from` 0.2 it is 0.5: a puff
        // every 0.135 s (0.216 s on touch) with grey 0.295 before light. A threshold of 0 would
        // divide 0 by 0.
        const share = from > 0 ? health / from : 0;
        pauses.set(id, (0.07 + 0.13 * share) * (touch() ? TOUCH_PAUSE : 1));
        emit(mesh.group, (0.42 - 0.25 * (1 - share)) * light);
      }
      let any = false;
      for (const puff of puffs) {
        if (puff.shown) drift(puff, dt);
        // Asked after drifting, which may just have hidden the last puff.
        any ||= puff.shown;
      }
      batch.visible = any;
    },
  };
}
