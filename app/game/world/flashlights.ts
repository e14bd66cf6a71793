import { Object3D, type PerspectiveCamera, SpotLight } from 'three';
import { FPS_EYE, FPS_EYE_CROUCH, type Look } from '../core/look';
import type { Figure, FigureStage } from '../core/remote';
import { cellAt, shapeHas } from '../sim/collision';
import { lerp, smooth } from '../sim/math';
import type { SimWorld } from '../sim/types';
import type { Send } from '../wire';
import type { DayNight } from './daylight';
import type { LightPool } from './lightPool';

const FLASH = {
  /** Brightness of the lit surface, the same up to `ref` metres. */
  E: 1.8,
  ref: 3.5,
  dist: 12,
  /** Half opening, rad. */
  angle: 0.34,
  pen: 0.8,
};
const FLASH_REMOTE = 3;
/** Lamps of players farther away are not seen, m. */
const SEEN = 45;
/** Others hold their lamp a little downwards, rad. */
const HOLD = -0.08;

export interface FlashlightsEnv {
  camera: PerspectiveCamera;
  sim: SimWorld;
  look: Look;
  figures: Pick<FigureStage, 'meshes'>;
  day: DayNight;
  lights: Pick<LightPool, 'join'>;
  ownId(): number | null;
  playing(): boolean;
  /** The phone's light. */
  phoneLight(): boolean;
  send: Send;
}

export interface Flashlights {
  /** Once per frame; `fps`: the own player is there and sees in first person. */
  updateFlashlights(dt: number, fps: boolean): void;
}

interface Lamp {
  light: SpotLight;
  /** Smoothed distance to what it hits, m. */
  d: number;
  fade: number;
}

export function createFlashlights(env: FlashlightsEnv): Flashlights {
  const { camera, sim, look, figures, day } = env;
  const own = createLamp();
  const remote = Array.from({ length: FLASH_REMOTE }, createLamp);
  const all = [own, ...remote];
  env.lights.join(
    all.flatMap(({ light }) => [light, light.target]),
    () => all.some(({ fade }) => fade > 0),
  );
  /** One more than shine: the last is whoever was pushed out. */
  const near = new Array<Figure | null>(FLASH_REMOTE + 1).fill(null);
  const distances = new Array<number>(FLASH_REMOTE + 1).fill(0);
  const at = new Object3D().position;
  const u = at.clone();
  let told: boolean | null = null;

  /** Below the ground or inside a body. */
  function solid(x: number, y: number, z: number): boolean {
    const ground = sim.terrain.height(x, z);
    if (y <= ground) return true;
    for (const { shapes } of cellAt(sim, x, z) ?? []) {
      for (const shape of shapes) {
        if (!shapeHas(shape, x, z)) continue;
        const base = sim.terrain.height(shape.x, shape.z);
        if (y >= base + shape.lo && y <= base + shape.h) return true;
      }
    }
    return false;
  }

  /** Shines from `at` along `u`. */
  function flashPlace(lamp: Lamp, dt: number, dark: number) {
    const { light } = lamp;
    let hit = FLASH.dist;
    for (let t = 0.3; t <= FLASH.dist; t += 0.25) {
      if (!solid(at.x + t * u.x, at.y + t * u.y, at.z + t * u.z)) continue;
      hit = t;
      break;
    }
    lamp.d += (hit - lamp.d) * Math.min(1, 12 * dt);
    const reach = Math.min(Math.max(lamp.d, 0.6), FLASH.ref);
    light.position.copy(at);
    light.target.position.copy(at).addScaledVector(u, FLASH.dist);
    light.intensity = FLASH.E * reach * reach * lamp.fade * lerp(0.35, 1, dark);
  }

  function aim(yaw: number, pitch: number) {
    const flat = Math.cos(pitch);
    u.set(Math.sin(yaw) * flat, Math.sin(pitch), Math.cos(yaw) * flat);
  }

  function report(on: boolean) {
    if (env.playing() && on !== told && env.send({ t: 'fl', on })) told = on;
  }

  function updateOwn(on: boolean, dt: number, dark: number) {
    own.fade = faded(own.fade, on, 14 * dt);
    if (own.fade === 0) {
      own.light.intensity = 0;
      return;
    }
    aim(look.yaw, look.pitch);
    at.copy(camera.position).addScaledVector(u, 0.25);
    // Held just right of and below the eyes.
    at.x -= 0.18 * u.z;
    at.y -= 0.14;
    at.z += 0.18 * u.x;
    flashPlace(own, dt, dark);
  }

  /** The nearest players with their lamp on, nearest first. */
  function chooseRemote() {
    near.fill(null);
    const ownId = env.ownId();
    for (const [id, figure] of figures.meshes) {
      if (id === ownId || !figure.fl || figure.rv || !figure.group.visible) continue;
      const { x, z } = figure.group.position;
      const distance = Math.hypot(x - camera.position.x, z - camera.position.z);
      if (distance > SEEN) continue;
      let place = FLASH_REMOTE;
      for (; place > 0 && (!near[place - 1] || distance < distances[place - 1]); place--) {
        near[place] = near[place - 1];
        distances[place] = distances[place - 1];
      }
      near[place] = figure;
      distances[place] = distance;
    }
  }

  function updateRemote(lamp: Lamp, figure: Figure | null, dt: number, dark: number) {
    lamp.fade = faded(lamp.fade, figure !== null, 10 * dt);
    if (!figure || lamp.fade === 0) {
      lamp.light.intensity = 0;
      return;
    }
    const { position, rotation } = figure.group;
    const sin = Math.sin(rotation.y);
    const cos = Math.cos(rotation.y);
    const eye = figure.cr ? FPS_EYE_CROUCH : FPS_EYE;
    at.set(position.x + 0.3 * sin - 0.18 * cos, position.y + eye - 0.14, position.z + 0.3 * cos + 0.18 * sin);
    aim(rotation.y, HOLD);
    flashPlace(lamp, dt, dark);
  }

  return {
    updateFlashlights(dt, fps) {
      const on = env.phoneLight();
      report(on);
      const dark = 1 - smooth(-0.1, 0.35, day.dayElev);
      updateOwn(on && fps && env.playing(), dt, dark);
      chooseRemote();
      for (let i = 0; i < remote.length; i++) updateRemote(remote[i], near[i], dt, dark);
    },
  };
}

function createLamp(): Lamp {
  const light = new SpotLight(0xfff4d6, 0, FLASH.dist, FLASH.angle, FLASH.pen, 2);
  return { light, d: FLASH.ref, fade: 0 };
}

function faded(fade: number, wanted: boolean, step: number): number {
  const next = fade + ((wanted ? 1 : 0) - fade) * Math.min(1, step);
  return !wanted && next < 0.01 ? 0 : next;
}
