import type { SoundEntries, SoundEntry } from './catalog';

export interface ServerSoundsEnv {
  applyOverrides(stored: SoundEntries): void;
  /** The sound panel draws itself again. */
  onSoundsChanged(): void;
}

/** The sound entries that the server stores. It sends all of them at login and after every change. */
export interface ServerSounds {
  getServerSounds(): SoundEntries;
  /** Takes over the server's map; what is missing or no entry counts as not stored. */
  applySounds(sounds: unknown): void;
}

export function createServerSounds({ applyOverrides, onSoundsChanged }: ServerSoundsEnv): ServerSounds {
  let sndServer: SoundEntries = new Map();
  return {
    getServerSounds: () => sndServer,

    applySounds(sounds) {
      const entries = Object.entries(sounds ?? {}) as [string, SoundEntry | null][];
      sndServer = new Map(
        entries.filter(
          (entry): entry is [string, SoundEntry] => typeof entry[1] === 'object' && entry[1] !== null,
        ),
      );
      applyOverrides(sndServer);
      onSoundsChanged();
    },
  };
}
