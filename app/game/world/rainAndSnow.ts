import {
  BufferAttribute,
  BufferGeometry,
  CanvasTexture,
  DynamicDrawUsage,
  LineBasicMaterial,
  LineSegments,
  Points,
  PointsMaterial,
  type Scene,
} from 'three';
import { drawingSurface } from '../models/surface';
import { lerp } from '../sim/math';
import type { Point } from '../sim/types';
import { type Roof, roofHeight, underFoot } from './roofs';
import type { WeatherFrame } from './weather';

const WX_RAIN_N = 1500;
const WX_SNOW_N = 1000;
/** Where flakes are put that are not to be seen, m. */
const BURIED = -1000;
/** As far as one sees within a building, m. */
const ROOM = 24;
/** Share of the particles for each quality setting. */
const WX_Q: ReadonlyMap<string, number> = new Map([
  ['low', 0.25],
  ['mid', 0.5],
  ['high', 1],
]);

export interface RainAndSnowEnv {
  scene: Scene;
  settings: Readonly<{ wxQual: string }>;
  /** Smoothed ground height under the player, m. */
  groundY(): number;
  /** Share of the particles the device can bear, 0 .. 1. */
  heat(): number;
  roofs: { readonly roofList: readonly Roof[] };
}

/** Rain and snow in a box around the player. */
export function createRainAndSnow(env: RainAndSnowEnv): (frame: Readonly<WeatherFrame>) => void {
  const { scene, settings } = env;
  const rain = createParticles(WX_RAIN_N, 2);
  const snow = createParticles(WX_SNOW_N, 1);
  const rainMaterial = new LineBasicMaterial({
    color: 0xaec4dd,
    transparent: true,
    opacity: 0.4,
    depthWrite: false,
  });
  const snowMaterial = new PointsMaterial({
    size: 0.3,
    map: flakeTexture(),
    transparent: true,
    opacity: 0.95,
    depthWrite: false,
  });
  const streaks = new LineSegments(rain.geometry, rainMaterial);
  const flakes = new Points(snow.geometry, snowMaterial);
  for (const drawn of [streaks, flakes]) {
    drawn.frustumCulled = false;
    drawn.visible = false;
    scene.add(drawn);
  }

  const over: Roof[] = [];
  /** The roofs over the player and around him: that of a long building has several parts. */
  function chooseRoofs({ x, z }: Readonly<Point>): void {
    over.length = 0;
    const { roofList } = env.roofs;
    let isInside = false;
    for (const roof of roofList) isInside ||= roof.hidden;
    if (!isInside) return;
    for (const roof of roofList) {
      const { position } = roof.node;
      if ((position.x - x) ** 2 + (position.z - z) ** 2 < ROOM * ROOM) over.push(roof);
    }
  }

  /** Nothing falls into the room the player is in. */
  function sheltered(x: number, y: number, z: number): boolean {
    for (const roof of over) if (y < roofHeight(roof) && underFoot(roof, x, z)) return true;
    return false;
  }

  return ({ weather, now, dt, p, cd, day }) => {
    chooseRoofs(p);
    const edge = 20 * cd + 10;
    const height = 16 * cd + 4;
    const floor = env.groundY();
    const share = (WX_Q.get(settings.wxQual) ?? 1) * env.heat();
    const windX = 9 * weather.wind;
    const rainCount = Math.floor(WX_RAIN_N * weather.rain * share);
    const snowCount = Math.floor(WX_SNOW_N * weather.snow * share);

    streaks.visible = rainCount > 3;
    if (streaks.visible) {
      rain.seed(p.x, floor, p.z, edge, height);
      const { at, drawn } = rain;
      for (let i = 0; i < rainCount; i++) {
        const o = i * 4;
        const speed = 22 * at[o + 3];
        const x = wrap(at[o] + windX * dt, p.x - edge, 2 * edge);
        const y = wrap(at[o + 1] - speed * dt, floor, height);
        const z = wrap(at[o + 2] + 0.25 * windX * dt, p.z - edge, 2 * edge);
        at[o] = x;
        at[o + 1] = y;
        at[o + 2] = z;
        const to = i * 6;
        const length = sheltered(x, y, z) ? 0 : 0.04;
        drawn[to] = x;
        drawn[to + 1] = y;
        drawn[to + 2] = z;
        drawn[to + 3] = x - length * windX;
        drawn[to + 4] = y + length * speed;
        drawn[to + 5] = z - 0.25 * length * windX;
      }
      rain.show(rainCount);
      // Dark by night, or the drops would glow.
      rainMaterial.color.setRGB(0.68, 0.77, 0.87).multiplyScalar(lerp(0.3, 1, day));
      rainMaterial.opacity = 0.2 + 0.3 * weather.rain;
    }

    flakes.visible = snowCount > 3;
    if (flakes.visible) {
      snow.seed(p.x, floor, p.z, edge, height);
      const { at, drawn } = snow;
      for (let i = 0; i < snowCount; i++) {
        const o = i * 4;
        const driftX = 0.7 * windX + 0.8 * Math.sin(0.0012 * now + i);
        const driftZ = 0.6 * Math.cos(0.001 * now + 1.7 * i);
        const to = i * 3;
        const x = wrap(at[o] + driftX * dt, p.x - edge, 2 * edge);
        const y = wrap(at[o + 1] - 1.7 * at[o + 3] * dt, floor, height);
        const z = wrap(at[o + 2] + driftZ * dt, p.z - edge, 2 * edge);
        at[o] = x;
        at[o + 1] = y;
        at[o + 2] = z;
        drawn[to] = x;
        drawn[to + 1] = sheltered(x, y, z) ? BURIED : y;
        drawn[to + 2] = z;
      }
      snow.show(snowCount);
      snowMaterial.color.setScalar(lerp(0.35, 1, day));
    }
  };
}

/** A value brought back into `size` from `start` on. */
function wrap(value: number, start: number, size: number): number {
  const over = (value - start) % size;
  return start + (over < 0 ? over + size : over);
}

function createParticles(most: number, corners: 1 | 2) {
  /** x, y, z and speed factor of each. */
  const at = new Float32Array(most * 4);
  const drawn = new Float32Array(most * corners * 3);
  const position = new BufferAttribute(drawn, 3).setUsage(DynamicDrawUsage);
  const geometry = new BufferGeometry().setAttribute('position', position);
  let seeded = false;
  return {
    at,
    drawn,
    geometry,
    seed(x: number, y: number, z: number, edge: number, height: number) {
      if (seeded) return;
      seeded = true;
      for (let i = 0; i < at.length; i += 4) {
        at[i] = x + edge * (2 * Math.random() - 1);
        at[i + 1] = y + height * Math.random();
        at[i + 2] = z + edge * (2 * Math.random() - 1);
        at[i + 3] = 0.8 + 0.4 * Math.random();
      }
    },
    show(count: number) {
      geometry.setDrawRange(0, count * corners);
      position.clearUpdateRanges();
      position.addUpdateRange(0, count * corners * 3);
      position.needsUpdate = true;
    },
  };
}

function flakeTexture(): CanvasTexture {
  const { canvas, context: ctx } = drawingSurface(32, 32)!;
  const soft = ctx.createRadialGradient(16, 16, 0, 16, 16, 16);
  soft.addColorStop(0, 'rgba(255,255,255,1)');
  soft.addColorStop(0.55, 'rgba(255,255,255,0.9)');
  soft.addColorStop(1, 'rgba(255,255,255,0)');
  ctx.fillStyle = soft;
  ctx.fillRect(0, 0, 32, 32);
  return new CanvasTexture(canvas);
}
