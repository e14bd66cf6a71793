import type { WeatherLook } from '../../app/game/world/weather';
import type { Family, Game } from '../family';
import { eventsFamily } from './events';
import { drawNext, START_LIST, type WeatherList } from './weatherLists';

export interface WeatherType extends WeatherLook {
  name: string;
  tint: string;
  /** Vehicle grip, 1: dry. Read by the server alone. */
  grip: number;
}

/** Changes of the weather blend over this time, s. */
const BLEND = 30;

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
  /** Starts the next weather of the list that holds. */
  next(): void;
  /** Weather changes by itself. */
  auto: boolean;
  /** Id of the list it follows. */
  active: number;
  readonly lists: readonly WeatherList[];
  /** Keeps a list, a new one under an id of its own; answers the id. */
  save(list: WeatherList): number;
  /** False: the last one stays. */
  remove(id: number): boolean;
  /** What weather does to the game: shorter sight of others, and less grip for vehicles. */
  readonly effects: Readonly<{ sight: boolean; grip: boolean }>;
  setEffects(effects: { sight: boolean; grip: boolean }): void;
  /** Share of the clear view at which players see each other. */
  sight(): number;
  /** The list of a running event, which goes before the active one. */
  override(): { list: WeatherList; event: string } | undefined;
}

export function weatherFamily(game: Game): WeatherFamily {
  const events = game.use(eventsFamily);
  let code = 'clear';
  let until = game.now() + START_LIST.entries[0].min * 60_000;
  let grip = { from: 1, to: 1, start: 0, ms: 0 };
  let lists: readonly WeatherList[] = [START_LIST];
  let effects = { sight: true, grip: true };
  let lastList = START_LIST.id;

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

  function override() {
    for (const { code: event, name, wxList } of events.list()) {
      const list = events.active.has(event) && lists.find(({ id }) => id === wxList);
      if (list) return { list, event: name };
    }
    return undefined;
  }

  function next(): void {
    const list = override()?.list ?? lists.find(({ id }) => id === family.active) ?? lists[0];
    const { w, min, max } = drawNext(list, code);
    change(w, 60 * (min + Math.random() * (max - min)));
  }

  function change(to: string, seconds = 600): boolean {
    if (!Object.hasOwn(TYPES, to)) return false;
    grip = { from: wxGripNow(), to: effects.grip ? TYPES[to].grip : 1, start: game.now(), ms: BLEND * 1000 };
    code = to;
    until = game.now() + seconds * 1000;
    game.broadcast({ t: 'weather', wx: state(BLEND) });
    return true;
  }

  const family: WeatherFamily = {
    types: TYPES,
    current: () => code,
    left,
    change,
    next,
    auto: true,
    active: START_LIST.id,
    get lists() {
      return lists;
    },
    save(list) {
      const id = lists.some((other) => other.id === list.id) ? list.id : ++lastList;
      const kept = { ...list, id };
      lists = id === list.id ? lists.map((other) => (other.id === id ? kept : other)) : [...lists, kept];
      return id;
    },
    remove(id) {
      if (lists.length < 2) return false;
      lists = lists.filter((list) => list.id !== id);
      if (family.active === id) family.active = lists[0].id;
      return true;
    },
    get effects() {
      return effects;
    },
    setEffects(to) {
      effects = to;
      change(code, left());
    },
    sight: () => (effects.sight ? TYPES[code].fog : 1),
    override,
    welcome: () => ({ wx: state(0) }),
    onTick() {
      if (family.auto && left() <= 0) next();
    },
  };
  return family;
}
