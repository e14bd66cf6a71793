import { Group, type Object3D, PointLight, type Scene } from 'three';
import { evOfKind } from '../catalog/events';
import { clamp, smooth } from '../sim/math';
import type { PlacedObject } from '../sim/types';
import type { DayFrame, PlayerSpot } from './daylight';
import { LIGHT_KINDS, type LightKind, lightIndoor } from './lightKinds';
import { type Roof, roofHeight, underFoot } from './roofs';
import { tubeFlick } from './windowGlass';

const LIGHT_POOL = 14;
/** Outdoor lamps are listed brighter and wider than they may shine. */
const LIGHT_GAIN_OUT = 0.4;
const LIGHT_RANGE_OUT = 0.45;
/** What is left of a dimmed outdoor light inside a building. */
const LIGHT_OUT_DIM = 0.2;
const REACH = 70;
const SCAN_MS = 500;
/** Buildings farther from a lamp do not cover it, m. */
const ROOF_NEAR = 20;

export interface LightPoolEnv {
  scene: Scene;
  terrain: { height(x: number, z: number): number };
  roofs: {
    readonly roofList: readonly Roof[];
    readonly playerUnderRoof: boolean;
    readonly etageCeil: number;
  };
  activeEvents(): ReadonlySet<string>;
}

/** All lamps of the world, of which the nearest shine. */
export interface LightPool {
  /** How far the player is inside a building, 0 .. 1. */
  readonly lightInK: number;
  /** Once per frame, before the window glass. */
  followIndoors(frame: Readonly<DayFrame>): void;
  /** Once per frame, after the window glass. */
  updateLights(frame: Readonly<DayFrame>): void;
  /** Chooses the lamps again in the next frame. */
  rescan(): void;

  /** Files an object of the world, loaded or not; what casts no light is ignored. */
  add(o: Readonly<PlacedObject>): void;
  remove(id: number): void;
  clear(): void;

  /**
   * Adds lights that are switched with all others: their number in the scene changes with the whole set
   * only, or every shader would be built anew. `wanted` tells whether one of them shines.
   */
  join(lights: readonly Object3D[], wanted: () => boolean): void;
  /** Once per frame, after everything that shines: takes the whole set in or out. */
  syncLightVis(): void;
  /** Runs `compile` with the lights in and out, so that dusk finds its shaders ready. */
  prewarmLightStates(compile: () => void): void;
}

/** A lamp as the world lists it. */
interface Lamp {
  id: number;
  kind: LightKind;
  indoor: boolean;
  ev: string | undefined;
  x: number;
  z: number;
  r: number;
  s: number;
  /** Stack height, m. */
  y: number;
  /** Smoothed gate of the roof over it, 0 .. 1; none before it was needed. */
  gate: number | undefined;
}

/** A lamp the pool has chosen; `d2` is its squared distance, `g` the gate its roof asks for. */
interface Chosen {
  lamp: Lamp | null;
  off: number;
  d2: number;
  g: number;
}

export function createLightPool({ scene, terrain, roofs, activeEvents }: LightPoolEnv): LightPool {
  const lamps = new Map<number, Lamp>();
  const near: Chosen[] = Array.from({ length: LIGHT_POOL }, () => ({ lamp: null, off: 0, d2: 0, g: 1 }));
  let count = 0;
  const dynamic = new Group();
  const pool = near.map(() => new PointLight(0xffe2a0, 0, 30, 2));
  dynamic.add(...pool);
  scene.add(dynamic);
  let poolWant = true;
  const wishes = [() => poolWant];

  let lightInK = 0;
  let indoorsAt = 0;
  let scanAt = Number.NEGATIVE_INFINITY;
  let scanY = 0;
  let gatesAt = 0;
  const spot = { x: 0, y: 0, z: 0 };

  function rescan() {
    scanAt = Number.NEGATIVE_INFINITY;
  }

  /** Where a lamp's light stands in the world. */
  function locate({ kind, x, z, r, s, y }: Lamp, off: number) {
    const [ox, oy, oz] = kind.offs[off];
    const cos = Math.cos(r);
    const sin = Math.sin(r);
    spot.x = x + (ox * cos + oz * sin) * s;
    spot.y = terrain.height(x, z) + y + oy * s;
    spot.z = z + (oz * cos - ox * sin) * s;
  }

  /** Indoor lamps below the feet or above the ceiling are dark. */
  function lightFloorK(lamp: Lamp, off: number, feet: number): number {
    if (!lamp.indoor) return 1;
    const bulb = lamp.y + lamp.kind.offs[off][1] * lamp.s - feet;
    const { etageCeil } = roofs;
    const up = Number.isFinite(etageCeil) ? 1 - smooth(etageCeil - 0.1, etageCeil + 0.2, bulb) : 1;
    return smooth(-0.3, 0, bulb) * up;
  }

  /** 0 for a lamp under the roof of a building the player is not in. */
  function lightRoofGate(lamp: Lamp, off: number): number {
    locate(lamp, off);
    let covered = false;
    for (const roof of roofs.roofList) {
      if (roof.cat.open) continue;
      const { x, z } = roof.node.position;
      if ((spot.x - x) ** 2 + (spot.z - z) ** 2 > ROOF_NEAR * ROOF_NEAR) continue;
      if (spot.y >= roofHeight(roof) || !underFoot(roof, spot.x, spot.z)) continue;
      if (roof.hidden) return 1;
      covered = true;
    }
    return covered ? 0 : 1;
  }

  function lightRoomK({ indoor, kind }: Lamp): number {
    if (indoor) return lightInK;
    return kind.dimmed ? 1 - (1 - LIGHT_OUT_DIM) * lightInK : 1;
  }

  /** Keeps the nearest lights in order; of equally near ones those that came first. */
  function choose(lamp: Lamp, off: number, d2: number, g: number) {
    if (count === LIGHT_POOL && d2 >= near[count - 1].d2) return;
    if (count < LIGHT_POOL) count++;
    const slot = near[count - 1];
    let at = count - 1;
    for (; at > 0 && near[at - 1].d2 > d2; at--) near[at] = near[at - 1];
    near[at] = slot;
    slot.lamp = lamp;
    slot.off = off;
    slot.d2 = d2;
    slot.g = g;
  }

  function scan(p: Readonly<PlayerSpot>) {
    count = 0;
    const events = activeEvents();
    for (const lamp of lamps.values()) {
      if (lamp.indoor && lightInK <= 0) continue;
      const d2 = (lamp.x - p.x) ** 2 + (lamp.z - p.z) ** 2;
      if (d2 > REACH * REACH || (lamp.ev !== undefined && !events.has(lamp.ev))) continue;
      for (let off = 0; off < lamp.kind.offs.length; off++) {
        if (lightInK > 0.5 && lightFloorK(lamp, off, p.y) < 0.001) continue;
        let g = 1;
        if (lamp.indoor) {
          g = lightRoofGate(lamp, off);
          lamp.gate ??= g;
          if (g === 0 && lamp.gate < 0.02) continue;
        }
        choose(lamp, off, d2, g);
      }
    }
  }

  function shine(light: PointLight, { lamp, off, g }: Chosen, night: number, now: number, gateStep: number) {
    const { kind, indoor } = lamp!;
    if (g !== 1 || lamp!.gate !== undefined) {
      lamp!.gate ??= g;
      lamp!.gate += (g - lamp!.gate) * gateStep;
    }
    locate(lamp!, off);
    light.position.set(spot.x, spot.y, spot.z);
    light.color.setHex(kind.col);
    light.distance = indoor ? kind.dist : kind.dist * LIGHT_RANGE_OUT;
    light.intensity =
      kind.I * (indoor ? 1 : LIGHT_GAIN_OUT) * night * beatOf(kind, lamp!.id, now) * (lamp!.gate ?? 1);
  }

  function updateLights({ now, night, p }: Readonly<DayFrame>) {
    poolWant = night > 0.001;
    if (!poolWant) {
      for (const light of pool) light.intensity = 0;
      return;
    }
    if (Math.abs(p.y - scanY) > 1) rescan();
    if (now - scanAt > SCAN_MS) {
      scanAt = now;
      scanY = p.y;
      scan(p);
    }
    const gateStep = Math.min(1, 8 * clamp((now - gatesAt) / 1000, 0, 0.1));
    gatesAt = now;
    for (let i = 0; i < LIGHT_POOL; i++) {
      const light = pool[i];
      const chosen = near[i];
      if (i >= count) {
        light.intensity = 0;
        continue;
      }
      shine(light, chosen, night, now, gateStep);
      const floor = lightFloorK(chosen.lamp!, chosen.off, p.y);
      light.intensity *= lightRoomK(chosen.lamp!) * (1 - lightInK * (1 - floor));
    }
  }

  function add(o: Readonly<PlacedObject>) {
    const { id, k, x, z, y = 0, r = 0 } = o;
    const kind = LIGHT_KINDS.get(k);
    if (!kind) return;
    const indoor = lightIndoor(k);
    lamps.set(id, { id, kind, indoor, ev: evOfKind(k), gate: undefined, x, z, y, r, s: o.s || 1 });
  }

  return {
    get lightInK() {
      return lightInK;
    },
    followIndoors({ now }) {
      const dt = clamp((now - indoorsAt) / 1000, 0, 0.1);
      indoorsAt = now;
      const target = roofs.playerUnderRoof ? 1 : 0;
      const outside = lightInK <= 0;
      lightInK += (target - lightInK) * Math.min(1, 5 * dt);
      if (Math.abs(target - lightInK) < 0.01) lightInK = target;
      if (lightInK <= 0 !== outside) rescan();
    },
    updateLights,
    rescan,

    add,
    remove(id) {
      lamps.delete(id);
    },
    clear: () => lamps.clear(),

    join(lights, wanted) {
      dynamic.add(...lights);
      wishes.push(wanted);
    },
    syncLightVis() {
      const want = wishes.some((wanted) => wanted());
      if (want !== dynamic.visible) dynamic.visible = want;
    },
    prewarmLightStates(compile) {
      const before = dynamic.visible;
      try {
        for (const visible of [!before, before]) {
          dynamic.visible = visible;
          compile();
        }
      } catch (error) {
        console.warn('Light prewarm failed', error);
      } finally {
        dynamic.visible = before;
      }
    },
  };
}

/** Brightness of a lamp's beat at a time in ms; lamps of one kind differ by their id. */
function beatOf({ beat, rate = 0.006, sync }: LightKind, id: number, now: number): number {
  switch (beat) {
    case 'tube':
      return tubeFlick(now);
    case 'pulse':
      return Math.sin(now * rate + (sync ? 0 : id)) > 0.2 ? 1 : 0.08;
    case 'fault':
      return Math.sin(0.0013 * now + 5 * id) + Math.sin(0.0037 * now + id) > 1.35
        ? 0.06
        : 0.7 + 0.25 * Math.sin(0.05 * now + id);
    case 'flicker':
      return 1 + 0.18 * Math.sin(0.017 * now + id) + 0.1 * Math.sin(0.043 * now + 2 * id);
    default:
      return 1;
  }
}
