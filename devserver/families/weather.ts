import type { WeatherLook } from '../../app/game/world/weather';
import type { Family, Game } from '../family';

export interface WeatherType extends WeatherLook {
  name: string;
  tint: string;
  /** Vehicle grip, 1: dry. Read by the server alone. */
  grip: number;
}

/** Changes of the weather blend over this time, s. */
const BLEND = 30;
/** A weather lasts this long, s. */
const LASTS = { min: 600, max: 1200 };

const dry = { light: 1, fog: 1, rain: 0, snow: 0, wind: 0.15, bolt: 0, tint: '#9fb2c4', tintAmt: 0, grip: 1 };
const TYPES: Record<string, WeatherType> = {
  clear: { ...dry, name: 'Clear' },
  cloudy: { ...dry, name: 'Cloudy', light: 0.8, fog: 0.92, wind: 0.35, tint: '#8c97a3', tintAmt: 0.45 },
  rain: {
    ...dry,
    name: 'Rain',
    light: 0.62,
    fog: 0.78,
    rain: 0.7,
    wind: 0.45,
    tint: '#6f7a86',
    tintAmt: 0.7,
    grip: 0.72,
  },
  storm: {
    ...dry,
    name: 'Thunderstorm',
    light: 0.45,
    fog: 0.65,
    rain: 1,
    wind: 1,
    bolt: 0.8,
    tint: '#4d5763',
    tintAmt: 0.8,
    grip: 0.6,
  },
  fog: { ...dry, name: 'Fog', light: 0.75, fog: 0.4, wind: 0.05, tint: '#a8b0b6', tintAmt: 0.75, grip: 0.9 },
  snow: {
    ...dry,
    name: 'Snow',
    light: 0.8,
    fog: 0.7,
    snow: 0.8,
    wind: 0.3,
    tint: '#b9c2cc',
    tintAmt: 0.6,
    grip: 0.5,
  },
};

export interface WeatherFamily extends Family {
  readonly types: Readonly<Record<string, WeatherType>>;
  current(): string;
  /** Seconds until the next change. */
  left(): number;
  /** Starts a weather for everybody; false: there is no such type. */
  change(code: string, seconds?: number): boolean;
}

export function weatherFamily(game: Game): WeatherFamily {
  let code = 'clear';
  let until = game.now() + LASTS.min * 1000;
  let grip = { from: 1, to: 1, start: 0, ms: 0 };

  function wxGripNow(): number {
    if (!(grip.ms > 0)) return grip.to;
    return grip.from + (grip.to - grip.from) * Math.min(1, (game.now() - grip.start) / grip.ms);
  }
  game.world.wxGripNow = wxGripNow;

  const left = () => Math.max(0, (until - game.now()) / 1000);

  function state(trans: number) {
    const blending = Math.max(0, (grip.start + grip.ms - game.now()) / 1000);
    return { w: code, left: left(), trans, types: TYPES, grip: [wxGripNow(), grip.to, blending] };
  }

  function change(next: string, seconds = LASTS.min + Math.random() * (LASTS.max - LASTS.min)): boolean {
    if (!Object.hasOwn(TYPES, next)) return false;
    grip = { from: wxGripNow(), to: TYPES[next].grip, start: game.now(), ms: BLEND * 1000 };
    code = next;
    until = game.now() + seconds * 1000;
    game.broadcast({ t: 'weather', wx: state(BLEND) });
    return true;
  }

  return {
    types: TYPES,
    current: () => code,
    left,
    change,
    welcome: () => ({ wx: state(0) }),
    onTick() {
      if (left() > 0) return;
      const others = Object.keys(TYPES).filter((other) => other !== code && other !== 'snow');
      change(others[Math.floor(Math.random() * others.length)]);
    },
  };
}
