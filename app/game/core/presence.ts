import { PRESENCE_LINE } from '../../bridges';

/** What the player's friends read beside the game's name. */
const PRESENCE = {
  login: 'Connecting...',
  explore: 'Scouting Spots',
  paint: 'In Action',
  build: 'World Builder',
  hideout: 'Hideout',
} as const;

export type PresenceKey = keyof typeof PRESENCE;

/** Who sprays in bursts stays "In Action" for this long, ms. */
const PAINT_PAUSE_MS = 20_000;

export interface PresenceEnv {
  playing(): boolean;
  builderOpen(): boolean;
}

export interface Presence {
  setPresence(key: PresenceKey): void;
  /** Once per frame: whether the player sprays. */
  zqPresenceSpray(spraying: boolean): void;
  /** Once per frame while playing: whether the player is in the hideout's room. */
  followRoom(inHideout: boolean): void;
}

export function createPresence({ playing, builderOpen }: PresenceEnv): Presence {
  let presKey: PresenceKey | null = null;
  let lastSprayT = 0;

  function setPresence(key: PresenceKey) {
    if (key === presKey) return;
    presKey = key;
    // The shell reads the page's console lines and passes this one on.
    console.log(`${PRESENCE_LINE} ${JSON.stringify({ state: PRESENCE[key] })}`);
  }

  return {
    setPresence,
    zqPresenceSpray(spraying) {
      if (!playing() || builderOpen() || presKey === 'hideout') return;
      const now = performance.now();
      if (spraying) {
        lastSprayT = now;
        setPresence('paint');
      } else if (presKey === 'paint' && now - lastSprayT > PAINT_PAUSE_MS) setPresence('explore');
    },
    followRoom(inHideout) {
      if (inHideout && (presKey === 'explore' || presKey === 'paint')) setPresence('hideout');
      else if (!inHideout && presKey === 'hideout') setPresence('explore');
    },
  };
}
