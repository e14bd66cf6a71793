import { colAdd, colRemove } from '../../app/game/sim/collision';
import type { Family, Game } from '../family';

export interface EventsFamily extends Family {
  readonly active: ReadonlySet<string>;
  /** Replaces the running events for everybody. */
  set(codes: readonly string[]): void;
}

/** The event a kind belongs to; its objects are there only while that event runs. */
export function evOfKind(kind: string): string | undefined {
  return /^ev_([a-z0-9]+)_/.exec(kind)?.[1];
}

/** Seasonal events. */
export function eventsFamily(game: Game): EventsFamily {
  const active = new Set<string>();
  return {
    active,
    set(codes) {
      active.clear();
      for (const code of codes) active.add(code);
      for (const object of game.city.objects) {
        const event = evOfKind(object.k);
        if (!event) continue;
        colRemove(game.world, object.id);
        if (active.has(event)) colAdd(game.world, object);
      }
      game.broadcast({ t: 'events', active: [...active] });
    },
    welcome: () => ({ ev: [...active] }),
  };
}
