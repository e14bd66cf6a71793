import { Color, DirectionalLight, type Fog, HemisphereLight, type Scene } from 'three';
import { isNumber } from '../reading';
import { inHide } from '../sim/bounds';
import { clamp, lerp, smooth } from '../sim/math';
import type { Point } from '../sim/types';

/** The day clock as the server last set it. */
export interface DayConfig {
  /** Length of a game day, s. */
  len: number;
  /** Phase at `at`; 0: midnight, 0.25: sunrise, 0.5: noon. */
  ph: number;
  /** Monotonic time at which `ph` held, ms. */
  at: number;
  paused: boolean;
  /** Night levels: hemisphere light, moonlight, and the view distance as a share of the day's. */
  hemi: number;
  moon: number;
  fog: number;
}

/** What lamps, windows and signs need to know of a frame. One record, filled anew in every frame. */
export interface DayFrame {
  /** Monotonic clock, ms. */
  now: number;
  phase: number;
  /** Darkness for artificial lights, 0 .. 1. */
  night: number;
  /** The own player: ground position and height above the ground, m. */
  p: Readonly<PlayerSpot>;
}

export interface PlayerSpot extends Point {
  y: number;
}

export interface DayNightEnv {
  scene: Scene;
  /** How much snow lies, 0 .. 1. */
  snow(): number;
  /** How far the player is inside a building, 0 .. 1. */
  indoors(): number;
  /** Called in this order at the end of every update: whatever lights up by night. */
  followers: readonly ((frame: Readonly<DayFrame>) => void)[];
}

export interface DayNight {
  /** None until the server has sent a valid day. */
  readonly dayCfg: Readonly<DayConfig> | null;
  /** Elevation of the sun, −1 (midnight) .. 1 (noon). */
  readonly dayElev: number;
  /** Place of the sun in its circle, rad; 0: sunrise. */
  readonly daySunA: number;
  /** Darkness for artificial lights, 0 (day) .. 1 (night). */
  readonly navNight: number;
  /** Lights of sky, sun and moon, for whoever changes them later in the frame. */
  readonly hemi: HemisphereLight;
  readonly sun: DirectionalLight;
  readonly moon: DirectionalLight;
  /** Sunlight that the ground throws back at undersides. */
  readonly bounce: DirectionalLight;
  /** Background and fog colour of the frame. */
  readonly horizon: Color;
  readonly sceneFog: Fog;
  setDay(day: unknown, now: number): void;
  /** Sets the clock to the phase of a `pong`. */
  syncPhase(ph: unknown, now: number): void;
  /** 0 .. 1; none without a day. */
  dayPhaseNow(now: number): number | null;
  /** Once per frame, after the camera; returns the phase. Needs `dayCfg`. */
  updateDayNight(now: number, p: Readonly<PlayerSpot>, camDist: number): number;
  /** Lights the hideout room instead of the weather. */
  hideoutLight(): void;
}

/** A colour by night, at dusk and by day. */
export type DayColours = readonly [night: Color, dusk: Color, day: Color];

export const NIGHT_HEMI = 0.22;
export const NIGHT_MOON = 0.4;
export const NIGHT_FOG = 0.8;
const SUN_POWER = 1.9;
/** Share of the sunlight that the ground throws back up outdoors. */
const GROUND_BOUNCE = 0.4;
/** Share of the sky's light that a room's floor throws back to its ceiling. */
const ROOM_BOUNCE = 0.4;
/** How much darker and foggier a night with snow is. */
const XMAS_NIGHT = { light: 0.4, fog: 0.35, sky: 0.3 };

const SKY = colours(0x080b16, 0x2c2a30, 0x87a5be);
const HEMI_SKY = colours(0x3a4a80, 0xe0a080, 0xbfd4ff);
const HEMI_GND = colours(0x0a0c14, 0x2a2226, 0x20242c);
const SUN_DUSK = new Color(0xff9a5a);
const SUN_DAY = new Color(0xfff0d6);

const HIDEOUT = {
  background: new Color(0x1c1a22),
  sky: new Color(0xf3f4f7),
  ground: new Color(0x3a3a3e),
  light: 1.25,
  near: 40,
  far: 120,
};

/** The fog of a clear day. It begins beyond the player, who is seen from above. */
export function clearFog(fog: Fog, camDist: number, sight = 1): void {
  fog.near = 20 * camDist + 10;
  fog.far = fog.near + 40 * sight;
}

export function createDayNight({ scene, snow, indoors, followers }: DayNightEnv): DayNight {
  const horizon = scene.background as Color;
  const sceneFog = scene.fog as Fog;
  const hemi = new HemisphereLight(0xbfd4ff, 0x20242c, 1);
  const sun = new DirectionalLight(0xffffff, 1.5);
  const moon = new DirectionalLight(0x7088c8, 0);
  const bounce = new DirectionalLight(0xffffff, 0);
  sun.position.set(10, 25, 8);
  bounce.position.set(0, -1, 0);
  scene.add(hemi, sun, moon, bounce);

  const state = { dayElev: 1, daySunA: 0, navNight: 0 };
  const frame: DayFrame = { now: 0, phase: 0, night: 0, p: { x: 0, z: 0, y: 0 } };
  let dayCfg: DayConfig | null = null;

  function updateDayNight(now: number, p: Readonly<PlayerSpot>, camDist: number): number {
    const cfg = dayCfg!;
    const phase = phaseAt(cfg, now);
    const a = (phase - 0.25) * 2 * Math.PI;
    const e = Math.sin(a);
    state.daySunA = a;
    state.dayElev = e;
    const day = smooth(-0.08, 0.25, e);
    const snowNight = snow() * (1 - day);

    mix3(horizon, SKY, e).multiplyScalar(1 - XMAS_NIGHT.sky * snowNight);
    sceneFog.color.copy(horizon);
    mix3(hemi.color, HEMI_SKY, e);
    mix3(hemi.groundColor, HEMI_GND, e).lerp(hemi.color, ROOM_BOUNCE * indoors());
    const dim = 1 - XMAS_NIGHT.light * snowNight;
    hemi.intensity = lerp(cfg.hemi, 1, smooth(-0.3, 0.35, e)) * dim;
    sun.position.set(22 * Math.cos(a), 25 * Math.max(e, 0.12), 8);
    sunColour(sun.color, e);
    sun.intensity = SUN_POWER * day;
    bounce.color.copy(sun.color);
    bounce.intensity = GROUND_BOUNCE * sun.intensity * (1 - indoors());
    moon.position.set(-22 * Math.cos(a), 25 * Math.max(-e, 0.2), -8);
    moon.intensity = cfg.moon * (1 - day * day) * dim;

    // The near edge stays: a band of fog would sweep over the picture at dusk.
    const sight = lerp(cfg.fog, 1, smooth(-0.5, 0.4, e)) * (1 - XMAS_NIGHT.fog * snowNight);
    clearFog(sceneFog, camDist, sight);

    state.navNight = 1 - smooth(-0.05, 0.2, e);
    frame.now = now;
    frame.phase = phase;
    // No daylight gets into the hideout: its lamps always shine.
    frame.night = inHide(p.x, p.z) ? 1 : state.navNight;
    frame.p = p;
    for (const follow of followers) follow(frame);
    return phase;
  }

  return {
    get dayCfg() {
      return dayCfg;
    },
    get dayElev() {
      return state.dayElev;
    },
    get daySunA() {
      return state.daySunA;
    },
    get navNight() {
      return state.navNight;
    },
    hemi,
    sun,
    moon,
    bounce,
    horizon,
    sceneFog,
    setDay(day, now) {
      dayCfg = readDay(day, now) ?? dayCfg;
    },
    syncPhase(ph, now) {
      if (!dayCfg || !isNumber(ph)) return;
      dayCfg.ph = ph;
      dayCfg.at = now;
    },
    dayPhaseNow: (now) => dayCfg && phaseAt(dayCfg, now),
    updateDayNight,
    hideoutLight() {
      horizon.copy(HIDEOUT.background);
      sceneFog.color.copy(HIDEOUT.background);
      sceneFog.near = HIDEOUT.near;
      sceneFog.far = HIDEOUT.far;
      hemi.color.copy(HIDEOUT.sky);
      hemi.groundColor.copy(HIDEOUT.ground).lerp(HIDEOUT.sky, ROOM_BOUNCE);
      hemi.intensity = HIDEOUT.light;
      sun.intensity = 0;
      moon.intensity = 0;
      bounce.intensity = 0;
    },
  };
}

/** A day configuration from outside; none when it can't run a clock. */
function readDay(day: unknown, now: number): DayConfig | null {
  if (typeof day !== 'object' || day === null) return null;
  const { len, ph, paused, hemi, moon, fog } = day as Record<string, unknown>;
  if (!isNumber(len) || len <= 0 || !isNumber(ph)) return null;
  return {
    ...{ len, ph, at: now, paused: paused === true },
    hemi: levelOf(hemi, NIGHT_HEMI),
    moon: levelOf(moon, NIGHT_MOON),
    fog: levelOf(fog, NIGHT_FOG),
  };
}

/** A share of the day's light or sight; a huge one would end as no number, and the picture with it. */
function levelOf(level: unknown, usual: number): number {
  return isNumber(level) ? clamp(level, 0, 10) : usual;
}

/** 0 ≤ phase < 1. */
function phaseAt({ len, ph, at, paused }: Readonly<DayConfig>, now: number): number {
  const sum = paused ? ph : ph + (now - at) / 1000 / len;
  return ((sum % 1) + 1) % 1;
}

/** Blends a colour set for an elevation of the sun; exactly dusk at the horizon. */
export function mix3(out: Color, [night, dusk, day]: DayColours, e: number): Color {
  return e < 0
    ? out.lerpColors(night, dusk, smooth(-0.3, 0, e))
    : out.lerpColors(dusk, day, smooth(0, 0.35, e));
}

export function sunColour(out: Color, e: number): Color {
  return out.lerpColors(SUN_DUSK, SUN_DAY, smooth(0, 0.4, e));
}

export function colours(night: number, dusk: number, day: number): DayColours {
  return [new Color(night), new Color(dusk), new Color(day)];
}
