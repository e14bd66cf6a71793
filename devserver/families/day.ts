import { Nonsense } from '../checks';
import type { Family, Game } from '../family';

export interface DayState {
  /** Length of a game day, s. */
  len: number;
  /** 0: midnight, 0.5: noon. */
  ph: number;
  paused: boolean;
  /** Night levels; absent: the client's. */
  hemi?: number;
  moon?: number;
  fog?: number;
}

export interface DayFamily extends Family {
  state(): DayState;
  /** Changes the clock for everybody. */
  set(change: Partial<DayState>): void;
}

/** The day clock, which every pong brings up to date. */
export function dayFamily(game: Game): DayFamily {
  let config: DayState = { len: 2400, ph: 0.4, paused: false, ...game.city.day };
  let since = game.now();

  function state(): DayState {
    const days = config.paused ? 0 : (game.now() - since) / 1000 / config.len;
    return { ...config, ph: (config.ph + days) % 1 };
  }

  return {
    state,
    set(change) {
      config = { ...state(), ...change };
      since = game.now();
      game.broadcast({ t: 'day', day: state() });
    },
    messages: {
      ping(player, { ts }) {
        if (typeof ts !== 'number') throw new Nonsense('ping.ts');
        player.send({ t: 'pong', ts, ph: state().ph });
      },
    },
    welcome: () => ({ day: state() }),
  };
}
