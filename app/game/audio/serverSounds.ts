import { isRecord, listOf, numberFrom, type Read, readFlag, recordOf, textUpTo } from '../reading';
import { newLayer, type SoundEntries, type SoundEntry, type SoundLayer } from './catalog';

/** Layers that one sound may have. */
const MAX_LAYERS = 32;
const MAX_FILES = 64;

const path = textUpTo(256);
const share = numberFrom(0, 1);
const metres = numberFrom(0, 10_000);
/** Also in milliseconds. */
const time = numberFrom(0, 1e7);

const file: Read<string | string[]> = (value) => path(value) ?? listOf(path, MAX_FILES)(value);

const layerFields = recordOf<SoundLayer>({
  file: path,
  offset: time,
  start: time,
  dur: time,
  volume: share,
  fadeIn: time,
  fadeOut: time,
  mute: readFlag,
});
const layer: Read<SoundLayer> = (value) => {
  const fields = layerFields(value);
  return fields && { ...newLayer(), ...fields };
};

/** Administrators may have saved anything: behind this nobody doubts an entry. */
const readEntry = recordOf<SoundEntry>({
  file,
  group: textUpTo(32),
  volume: share,
  loop: readFlag,
  pitchVar: share,
  volVar: share,
  maxVoices: numberFrom(0, 64),
  cooldown: time,
  spatial: readFlag,
  refDist: metres,
  maxDist: metres,
  panNear: metres,
  start: time,
  dur: time,
  fadeIn: time,
  fadeOut: time,
  layers: listOf(layer, MAX_LAYERS),
  joinOffset: numberFrom(-1e4, 1e4),
  joinFade: time,
  loopFade: time,
});

/** The stored entries of a message, by id. */
export function readSounds(sounds: unknown): SoundEntries {
  const stored = Object.entries(isRecord(sounds) ? sounds : {}).map(([id, entry]) => [id, readEntry(entry)]);
  return new Map(stored.filter((entry): entry is [string, SoundEntry] => entry[1] !== undefined));
}

export interface ServerSoundsEnv {
  applyOverrides(stored: SoundEntries): void;
}

/** The sound entries that the server stores. It sends all of them at login and after every change. */
export interface ServerSounds {
  getServerSounds(): SoundEntries;
  /** Takes over the server's map; what is missing or no entry counts as not stored. */
  applySounds(sounds: unknown): void;
  /** Told after the new entries were applied. */
  onSoundsChanged(listener: () => void): void;
}

export function createServerSounds({ applyOverrides }: ServerSoundsEnv): ServerSounds {
  const listeners: (() => void)[] = [];
  let sndServer: SoundEntries = new Map();
  return {
    getServerSounds: () => sndServer,

    applySounds(sounds) {
      sndServer = readSounds(sounds);
      applyOverrides(sndServer);
      for (const listener of listeners) listener();
    },

    onSoundsChanged: (listener) => void listeners.push(listener),
  };
}
