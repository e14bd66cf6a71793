import {
  BackSide,
  CanvasTexture,
  Color,
  LessEqualDepth,
  Mesh,
  type Object3D,
  type PerspectiveCamera,
  type Scene,
  ShaderMaterial,
  SphereGeometry,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  Vector3,
} from 'three';
import { drawingSurface } from '../models/surface';
import { clamp, lerp, smooth } from '../sim/math';
import { colours, type DayColours, type DayNight, mix3, sunColour } from './daylight';
import { SKY_COLOUR, SKY_FRAGMENT, SKY_VERTEX, setSky, skyLook } from './skyShader';
import { FLASH, FLASH_SHARE, type Weather } from './weather';

/** Cloud cover of clear and of the worst weather, 0 .. 1. */
const SKY_COVER = 0.46;
const SKY_OVERCAST = 0.97;
/** For so long the clouds drift one way, then as long back, s. */
const DRIFT_TIME = 3 * 3600;
/** Sizes of the discs as a share of their distance. */
const SUN_SIZE = 0.26;
const MOON_SIZE = 0.15;

const SKY_ZEN = colours(0x02040a, 0x26356b, 0x2f72d0);
const CLOUD_LIT = colours(0x1a2038, 0xffb48a, 0xffffff);
const CLOUD_SHADE = colours(0x0a0e1c, 0x8a5a7a, 0x8fa3c4);
const WHITE = new Color(0xffffff);

const SUN_STOPS = [
  [0, 1],
  [0.12, 1],
  [0.2, 0.55],
  [0.5, 0.12],
  [1, 0],
] as const;
const MOON_STOPS = [
  [0, 1],
  [0.34, 1],
  [0.38, 0.9],
  [0.5, 0.1],
  [1, 0],
] as const;

export interface SkyEnv {
  scene: Scene;
  camera: PerspectiveCamera;
  day: DayNight;
  weather: Pick<Weather, 'wxCur' | 'flash'>;
  /** Detail of the clouds. */
  octaves: number;
}

/** From where the player is seen: what stands far away fades into the sky, into a room's dusk, or into the ground. */
export type SkyView = 'street' | 'room' | 'above';

export interface Sky {
  /** Dome, sun and moon stand around the main camera; another camera has to shift them. */
  readonly bodies: readonly Object3D[];
  /** Once per frame after day, weather and camera; `hidden` in views that show no sky. */
  updateSkyBodies(now: number, view: SkyView, hidden?: boolean): void;
}

export function createSky({ scene, camera, day, weather, octaves }: SkyEnv): Sky {
  const zenith = new Color();
  const sunDirection = new Vector3();
  const sunlight = new Color();
  const cloud = new Color();
  const fog = new Vector3();
  const skyMat = new ShaderMaterial({
    uniforms: { skyLook: { value: skyLook } },
    vertexShader: SKY_VERTEX,
    fragmentShader: SKY_COLOUR(octaves) + SKY_FRAGMENT,
    precision: 'highp',
    side: BackSide,
    depthFunc: LessEqualDepth,
    depthWrite: false,
    fog: false,
    dithering: true,
  });
  const skyDome = new Mesh(new SphereGeometry(1, 32, 16), skyMat);
  // After everything solid: what is covered costs no sky.
  skyDome.renderOrder = 1000;
  const sunDisc = disc(SUN_STOPS, 0xffffff);
  const moonDisc = disc(MOON_STOPS, 0xdfe6ff);
  const bodies = [skyDome, sunDisc, moonDisc];
  for (const body of bodies) {
    body.frustumCulled = false;
    body.visible = false;
    scene.add(body);
  }

  function tintCloud([night, dusk, light]: DayColours, daylight: number, dusk0: number, dim: number) {
    return cloud
      .lerpColors(night, light, daylight)
      .lerp(dusk, 0.8 * dusk0)
      .multiplyScalar(dim);
  }

  function placeDisc(body: Sprite, direction: Vector3, distance: number, size: number, opacity: number) {
    body.position.copy(camera.position).addScaledVector(direction, distance);
    body.scale.setScalar(Math.abs(distance) * size);
    body.material.opacity = opacity;
  }

  return {
    bodies,
    updateSkyBodies(now, view, hidden = false) {
      const shown = day.dayCfg !== null && !hidden;
      setSky('skyFog', fog.set(Number(view !== 'above'), Number(shown && view === 'street'), 0), 0);
      for (const body of bodies) body.visible = shown;
      if (!shown) return;
      const a = day.daySunA;
      const e = day.dayElev;
      sunDirection.set(22 * Math.cos(a), 25 * Math.sin(a), 8).normalize();
      const distance = Math.min(150, 0.75 * camera.far);
      const clear = clearness(weather.wxCur);

      skyDome.position.copy(camera.position);
      skyDome.scale.setScalar(0.9 * camera.far);
      mix3(zenith, SKY_ZEN, e).lerp(day.horizon, 0.9 * (1 - clear));
      sunColour(sunlight, e);
      const dusk0 = smooth(-0.4, 0, e) * (1 - smooth(0, 0.5, e));
      const dark = 1 - smooth(-0.25, 0.05, e);
      const daylight = smooth(-0.08, 0.25, e);
      setSky('skyHorizon', day.horizon, smooth(-0.15, 0.05, e) * lerp(0.35, 1, clear));
      setSky('skyZenith', zenith, dusk0 * lerp(0.3, 1, clear));
      setSky('skySun', sunDirection, dark * lerp(0.3, 1, clear));
      setSky('skySunlight', sunlight, 0.1 * (1 - dark) * (1 - dusk0));
      // Lightning keeps the clouds their shapes: it lights one side more than the other.
      const flash = FLASH_SHARE * weather.flash;
      const lit = tintCloud(CLOUD_LIT, daylight, dusk0, lerp(0.6, 1, clear)).lerp(FLASH, flash);
      setSky('skyClouds', lit, lerp(SKY_OVERCAST, SKY_COVER, clear));
      const shade = tintCloud(CLOUD_SHADE, daylight, dusk0, lerp(0.55, 1, clear)).lerp(FLASH, 0.4 * flash);
      setSky('skyCloudShade', shade, cloudTime(now / 1000));

      const shine = lerp(0.05, 1, clear);
      sunDisc.visible = e > -0.12;
      placeDisc(sunDisc, sunDirection, distance, SUN_SIZE, smooth(-0.12, 0.03, e) * shine);
      sunDisc.material.color.copy(sunlight).lerp(WHITE, 0.4 * smooth(0.1, 0.5, e));
      moonDisc.visible = e < 0.12;
      placeDisc(moonDisc, sunDirection, -distance, MOON_SIZE, smooth(-0.12, 0.05, -e) * shine);
    },
  };
}

/** Shaders count too coarsely for a time that grows for days, and where it began again the clouds would jump. */
export function cloudTime(seconds: number): number {
  return DRIFT_TIME - Math.abs(DRIFT_TIME - (seconds % (2 * DRIFT_TIME)));
}

/** 1 under a clear sky, 0 in rain or dense fog. */
function clearness({ light, fog }: Readonly<{ light: number; fog: number }>): number {
  return clamp((light - 0.45) / 0.55, 0, 1) * clamp((fog - 0.6) / 0.4, 0, 1);
}

function disc(stops: readonly (readonly [number, number])[], color: number): Sprite {
  const material = new SpriteMaterial({
    map: skyDiscTexture(stops),
    color,
    depthWrite: false,
    fog: false,
  });
  const sprite = new Sprite(material);
  sprite.renderOrder = -5;
  return sprite;
}

/** A soft white disc; each stop is a share of the radius and the opacity there. */
function skyDiscTexture(stops: readonly (readonly [number, number])[]): CanvasTexture {
  const { canvas, context: ctx } = drawingSurface(128, 128)!;
  const light = ctx.createRadialGradient(64, 64, 0, 64, 64, 64);
  for (const [radius, opacity] of stops) light.addColorStop(radius, `rgba(255,255,255,${opacity})`);
  ctx.fillStyle = light;
  ctx.fillRect(0, 0, 128, 128);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}
