import { Color } from 'three';
import { isNumber, isRecord } from '../reading';
import { clamp, lerp, smooth, toNumber } from '../sim/math';
import type { DayNight, PlayerSpot } from './daylight';

/** Numbers of a weather that blend into the next one. */
export interface WeatherLook {
  /** Share of the full light. */
  light: number;
  /** Share of the clear view distance. */
  fog: number;
  rain: number;
  snow: number;
  wind: number;
  /** How often lightning strikes. */
  bolt: number;
  /** How far sky and fog take the weather's colour. */
  tintAmt: number;
}

/** The weather as it is shown. */
export interface ShownWeather extends WeatherLook {
  tint: Color;
}

export interface WeatherType extends ShownWeather {
  name: string;
}

/** What falls, sounds and sways in a frame. One record, filled anew in every frame. */
export interface WeatherFrame {
  weather: Readonly<ShownWeather>;
  /** Monotonic clock, ms. */
  now: number;
  /** s */
  dt: number;
  p: Readonly<PlayerSpot>;
  /** Camera distance factor. */
  cd: number;
  /** Daylight, 0 .. 1. */
  day: number;
}

export interface WeatherEnv {
  day: DayNight;
  clock: () => number;
  random?: () => number;
  /** Called in this order at the end of every update. */
  effects: readonly ((frame: Readonly<WeatherFrame>) => void)[];
  thunder(): void;
}

export interface Weather {
  readonly wxCur: Readonly<ShownWeather>;
  /** Strength of the lightning that is seen in this frame, 0 .. 1. */
  readonly flash: number;
  /** The server's table; null until it came. */
  readonly wxTypes: ReadonlyMap<string, WeatherType> | null;
  /** The weather of now, and when the next one is planned (monotonic ms). */
  readonly wxState: { readonly w: string; readonly until?: number } | null;
  setWeather(wx: unknown, now: number): void;
  /** Once per frame, right after the day: changes the light it has set. */
  updateWeather(now: number, dt: number, p: Readonly<PlayerSpot>, cd: number): void;
  /** Grip of vehicles, the same as the server's at every moment. */
  wxGripNow(): number;
}

/** Until the server has told the weather. */
const CLEAR: Readonly<WeatherLook> = { light: 1, fog: 1, rain: 0, snow: 0, wind: 0, bolt: 0, tintAmt: 0 };
const WX_KEYS = Object.keys(CLEAR) as readonly (keyof WeatherLook)[];
/** No light, view or lightning is so many times the usual. A blend from a huge number would never reach the next one. */
const MAX_FACTOR = 10;
/** Light of a lightning, and how far it takes over the colour of the sky. */
export const FLASH = new Color(0xeaf0ff);
export const FLASH_SHARE = 0.35;

export function createWeather(env: WeatherEnv): Weather {
  const { day, clock, random = Math.random, effects } = env;
  const wxCur: ShownWeather = { ...CLEAR, tint: new Color(0xffffff) };
  const from: ShownWeather = { ...wxCur, tint: new Color() };
  const blend = { on: false, start: 0, ms: 0 };
  const grip = { g0: 1, g1: 1, t0: 0, dur: 0 };
  const lightning = { level: 0, again: 0, next: 0 };
  const frame: WeatherFrame = { weather: wxCur, now: 0, dt: 0, p: { x: 0, z: 0, y: 0 }, cd: 1, day: 1 };
  const shade = new Color();
  let flash = 0;
  let wxTypes: Map<string, WeatherType> | null = null;
  let wxState: { w: string; until?: number } | null = null;
  let target: WeatherType | null = null;

  function copy(to: ShownWeather, source: Readonly<ShownWeather>) {
    for (const key of WX_KEYS) to[key] = source[key];
    to.tint.copy(source.tint);
  }

  function setWeather(wx: unknown, now: number) {
    if (!isRecord(wx)) return;
    if (isRecord(wx.types)) {
      wxTypes = new Map(Object.entries(wx.types).map(([code, type]) => [code, readType(type)]));
    }
    if (Array.isArray(wx.grip) && wx.grip.length >= 3 && wx.grip.every(isNumber)) {
      const [g0, g1, seconds] = wx.grip as number[];
      Object.assign(grip, { g0, g1, t0: now, dur: Math.max(0, seconds) * 1000 });
    }
    const w = String(wx.w);
    const type = wxTypes?.get(w);
    if (!type) return;
    wxState = { w, until: isNumber(wx.left) ? now + wx.left * 1000 : undefined };
    target = type;
    blend.on = isNumber(wx.trans) && wx.trans > 0;
    if (blend.on) {
      copy(from, wxCur);
      blend.start = now;
      blend.ms = (wx.trans as number) * 1000;
    } else copy(wxCur, type);
  }

  function blendOn(now: number, to: WeatherType) {
    const share = smooth(0, 1, (now - blend.start) / blend.ms);
    for (const key of WX_KEYS) wxCur[key] = lerp(from[key], to[key], share);
    wxCur.tint.lerpColors(from.tint, to.tint, share);
    blend.on = share < 1;
  }

  function strike(now: number, dt: number) {
    flash = 0;
    if (wxCur.bolt > 0.02) {
      lightning.next ||= now + 2000 + 6000 * random();
      if (now >= lightning.next) {
        lightning.level = 1;
        lightning.again = now + 120 + 100 * random();
        lightning.next = now + (5000 + 16_000 * random()) / wxCur.bolt;
        env.thunder();
      }
    } else lightning.next = 0;
    if (lightning.again && now >= lightning.again) {
      lightning.level = Math.max(lightning.level, 0.8);
      lightning.again = 0;
    }
    if (lightning.level > 0.01) {
      day.hemi.intensity += 1.6 * lightning.level;
      day.horizon.lerp(FLASH, FLASH_SHARE * lightning.level);
      flash = lightning.level;
      lightning.level *= 0.004 ** dt;
    } else lightning.level = 0;
  }

  function updateWeather(now: number, dt: number, p: Readonly<PlayerSpot>, cd: number) {
    if (!target) return;
    if (blend.on) blendOn(now, target);
    const { hemi, sun, moon, bounce, horizon, sceneFog } = day;
    const daylight = smooth(-0.3, 0.35, day.dayElev);
    hemi.intensity *= lerp(0.35, 1, wxCur.light);
    sun.intensity *= wxCur.light;
    bounce.intensity *= wxCur.light;
    moon.intensity *= lerp(0.4, 1, wxCur.light);
    if (wxCur.tintAmt > 0.001) {
      shade.copy(wxCur.tint).multiplyScalar(lerp(0.12, 1, daylight));
      horizon.lerp(shade, wxCur.tintAmt);
      hemi.color.lerp(shade, 0.5 * wxCur.tintAmt);
    }
    strike(now, dt);
    sceneFog.color.copy(horizon);
    const span = sceneFog.far - sceneFog.near;
    sceneFog.near -= 8 * (1 - wxCur.fog);
    sceneFog.far = sceneFog.near + Math.max(10, span * wxCur.fog);

    frame.now = now;
    frame.dt = dt;
    frame.p = p;
    frame.cd = cd;
    frame.day = daylight;
    for (const effect of effects) effect(frame);
  }

  return {
    wxCur,
    get flash() {
      return flash;
    },
    get wxTypes() {
      return wxTypes;
    },
    get wxState() {
      return wxState;
    },
    setWeather,
    updateWeather,
    wxGripNow() {
      if (!(grip.dur > 0)) return grip.g1;
      return grip.g0 + (grip.g1 - grip.g0) * Math.min(1, (clock() - grip.t0) / grip.dur);
    },
  };
}

function readType(type: unknown): WeatherType {
  const row = isRecord(type) ? type : {};
  const share = (value: unknown) => clamp(toNumber(value), 0, 1);
  const factor = (value: unknown, usual: number) => clamp(toNumber(value, usual), 0, MAX_FACTOR);
  return {
    name: String(row.name ?? ''),
    light: factor(row.light, 1),
    fog: factor(row.fog, 1),
    rain: share(row.rain),
    snow: share(row.snow),
    wind: share(row.wind),
    bolt: factor(row.bolt, 0),
    tintAmt: share(row.tintAmt),
    tint: new Color(readTint(row.tint)),
  };
}

/** A 24-bit number or "#rrggbb"; anything else is white. */
function readTint(tint: unknown): number {
  if (typeof tint === 'string' && /^#[0-9a-f]{6}$/i.test(tint)) return Number.parseInt(tint.slice(1), 16);
  return isNumber(tint) && tint >= 0 && tint <= 0xffffff ? Math.floor(tint) : 0xffffff;
}
