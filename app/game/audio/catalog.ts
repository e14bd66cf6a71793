import { toNumber } from '../sim/math';

/** One sound of the game: game code knows its id only, everything that shapes it stands here. */
export interface SoundDef {
  /** Path relative to the game folder; a list holds variants, of which each play picks one. */
  file: string | string[];
  /** Volume group: `sfx`, `ui`, `ambient` or `music`; any other name plays straight into the master group. */
  group: string;
  /** Gain factor, 0 to 1. */
  volume: number;
  loop: boolean;
  /** Random deviation of the playback rate per play: 0.05 is up to 5 % slower or faster. */
  pitchVar: number;
  /** Random deviation of the volume per play. */
  volVar: number;
  /** How many voices of this id sound at once; a new start beyond it cuts the oldest. */
  maxVoices: number;
  /** Least time between two starts in milliseconds. */
  cooldown: number;
  /** A play with a position is placed in space. */
  spatial: boolean;
  /** Full volume up to this distance in metres. */
  refDist: number;
  /** Silent from this distance on, in metres. */
  maxDist: number;
  /** Horizontal distance in metres at which the sound is clearly to one side. */
  panNear: number;
  /** Section of the file in seconds; a length of 0 goes to the end. */
  start: number;
  dur: number;
  /** Fades in seconds; `fadeOut` is also the fade of a stop that names none. */
  fadeIn: number;
  fadeOut: number;
  /** All playable layers sound together; they replace `file`, the section and the fades. */
  layers: SoundLayer[] | null;
  /** Start of a follow-up sound relative to the end of its predecessor in seconds; negative overlaps. */
  joinOffset: number;
  /** Fade-in of a follow-up sound in seconds, in place of `fadeIn`. */
  joinFade: number;
  /** Time in seconds over which a loop's end is crossfaded into its beginning. */
  loopFade: number;
}

export interface SoundLayer {
  file: string;
  /** When the layer begins, in seconds from the start of the sound. */
  offset: number;
  start: number;
  dur: number;
  /** Multiplied with the volume of the entry. */
  volume: number;
  fadeIn: number;
  fadeOut: number;
  mute: boolean;
}

/** A layer as it is added. What a stored one lacks has these values, too. */
export function newLayer(file = ''): SoundLayer {
  return { file, offset: 0, start: 0, dur: 0, volume: 1, fadeIn: 0, fadeOut: 0, mute: false };
}

/** An entry as written or stored: what it lacks has the value of `DEFAULTS`. */
export type SoundEntry = Partial<SoundDef>;
export type SoundEntries = ReadonlyMap<string, SoundEntry>;

export const DEFAULTS: Readonly<SoundDef> = {
  file: '',
  group: 'sfx',
  volume: 1,
  loop: false,
  pitchVar: 0,
  volVar: 0,
  maxVoices: 8,
  cooldown: 0,
  spatial: false,
  refDist: 4,
  maxDist: 60,
  panNear: 6,
  start: 0,
  dur: 0,
  fadeIn: 0,
  fadeOut: 0,
  layers: null,
  joinOffset: 0,
  joinFade: 0,
  loopFade: 0,
};

// biome-ignore format: one row per sound
export const CATALOG: SoundEntries = new Map<string, SoundEntry>([
  ['shot_rifle', { file: 'sounds/m16_single_shot.ogg', spatial: true, volume: 0.8, pitchVar: 0.04, volVar: 0.08, maxVoices: 6, refDist: 8, maxDist: 150 }],
  ['shot_pistol', { file: 'sounds/shot_pistol.ogg', spatial: true, volume: 0.7, pitchVar: 0.05, volVar: 0.08, maxVoices: 6, refDist: 6, maxDist: 90 }],
  ['shot_shotgun', { file: 'sounds/shot_shotgun.ogg', spatial: true, volume: 0.9, pitchVar: 0.04, maxVoices: 4, refDist: 8, maxDist: 110 }],
  ['shot_sniper', { file: 'sounds/shot_sniper.ogg', spatial: true, volume: 1, maxVoices: 3, refDist: 12, maxDist: 200 }],
  ['reload', { file: 'sounds/reload.ogg', spatial: true, volume: 0.6, maxVoices: 4, refDist: 3, maxDist: 30 }],
  ['dry_fire', { file: 'sounds/dry_fire.ogg', spatial: true, volume: 0.5, cooldown: 150, refDist: 3, maxDist: 25 }],
  ['hit_flesh', { file: 'sounds/hit_flesh.ogg', spatial: true, volume: 0.7, pitchVar: 0.08, maxVoices: 6, cooldown: 40 }],
  ['step', { file: ['sounds/step1.ogg', 'sounds/step2.ogg', 'sounds/step3.ogg'], spatial: true, volume: 0.4, pitchVar: 0.08, volVar: 0.15, maxVoices: 8, refDist: 2, maxDist: 25 }],

  ['ui_click', { file: 'sounds/ui_click.ogg', group: 'ui', volume: 0.6, cooldown: 30 }],
  ['inv_open', { file: 'sounds/inv_open.ogg', group: 'ui', volume: 0.6 }],
  ['inv_close', { file: 'sounds/inv_close.ogg', group: 'ui', volume: 0.6 }],
  ['item_pickup', { file: 'sounds/item_pickup.ogg', group: 'ui', volume: 0.7, pitchVar: 0.05 }],

  ['engine', { file: 'sounds/engine_loop.ogg', loop: true, spatial: true, volume: 0.6, maxVoices: 12, refDist: 6, maxDist: 70, fadeIn: 0.3, fadeOut: 0.3 }],
  ['rain', { file: 'sounds/rain.ogg', group: 'ambient', loop: true, volume: 0.5, maxVoices: 1, fadeIn: 2, fadeOut: 2 }],
  ['wind', { file: 'sounds/wind_loop.ogg', group: 'ambient', loop: true, volume: 0.4, maxVoices: 1, fadeIn: 2, fadeOut: 2 }],
  ['heli', { file: 'sounds/heli.ogg', loop: true, spatial: true, volume: 0.8, maxVoices: 6, refDist: 15, maxDist: 160, fadeIn: 1, fadeOut: 1.5 }],
  ['bike_start', { file: 'sounds/bike_start.ogg', spatial: true, volume: 0.7, maxVoices: 6, refDist: 6, maxDist: 70 }],
  ['bike_idle', { file: 'sounds/bike_idle.ogg', loop: true, spatial: true, volume: 0.7, maxVoices: 8, refDist: 6, maxDist: 70, fadeOut: 0.4 }],

  ['wolf_growl', { file: 'sounds/wolf_growl.ogg', spatial: true, volume: 0.8, pitchVar: 0.06, volVar: 0.1, maxVoices: 4, cooldown: 400, refDist: 5, maxDist: 60 }],
  ['wolf_howl', { file: 'sounds/wolf_howl.ogg', spatial: true, volume: 0.9, pitchVar: 0.04, maxVoices: 3, cooldown: 1500, refDist: 15, maxDist: 220 }],
  ['wolf_bite', { file: 'sounds/wolf_bite.ogg', spatial: true, volume: 0.8, pitchVar: 0.06, volVar: 0.1, maxVoices: 4, cooldown: 150, refDist: 4, maxDist: 45 }],
  ['wolf_hurt', { file: 'sounds/wolf_hurt.ogg', spatial: true, volume: 0.8, pitchVar: 0.08, volVar: 0.1, maxVoices: 4, cooldown: 250, refDist: 5, maxDist: 60 }],
  ['wolf_die', { file: 'sounds/wolf_die.ogg', spatial: true, volume: 0.9, pitchVar: 0.05, maxVoices: 3, cooldown: 300, refDist: 6, maxDist: 70 }],
]);

/** Fills in what an entry lacks. Stored entries come from outside: a damaged number counts as lacking. */
export function completeDef(entry: SoundEntry): SoundDef {
  const def: SoundDef = { ...DEFAULTS, ...entry };
  const fields = def as unknown as Record<string, unknown>;
  for (const [field, fallback] of Object.entries(DEFAULTS)) {
    if (typeof fallback === 'number') fields[field] = toNumber(fields[field], fallback);
    else fields[field] ??= fallback;
  }
  return def;
}

/** Every file an entry needs, those of muted layers too. */
export function soundFiles(def: SoundEntry): string[] {
  const files = def.layers?.length ? def.layers.map((layer) => layer?.file) : [def.file].flat();
  return files.filter((file): file is string => typeof file === 'string' && file !== '');
}
