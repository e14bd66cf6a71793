import { evOfKind } from '../../app/game/catalog/events';
import { colAdd, colRemove } from '../../app/game/sim/collision';
import type { Family, Game } from '../family';

export interface CityEvent {
  readonly code: string;
  readonly name: string;
  /** When it starts and ends by itself, ms since the epoch; 0: never. */
  startAt: number;
  endAt: number;
  /** Weather list that holds while it runs; 0: the usual one. */
  wxList: number;
  /** Objects in the city. */
  count: number;
}

export interface EventsFamily extends Family {
  readonly active: ReadonlySet<string>;
  /** Every event that has objects in the city. */
  list(): readonly CityEvent[];
  /** Starts or ends one event. */
  run(code: string, on: boolean): void;
  /** Replaces the running events for everybody. */
  set(codes: readonly string[]): void;
}

/** Seasonal events. */
export function eventsFamily(game: Game): EventsFamily {
  const active = new Set<string>();
  const events = new Map<string, CityEvent>();
  let countedOf: unknown;

  function list(): readonly CityEvent[] {
    if (countedOf === game.city.objects) return [...events.values()];
    countedOf = game.city.objects;
    for (const event of events.values()) event.count = 0;
    for (const { k } of game.city.objects) {
      const code = evOfKind(k);
      if (!code) continue;
      const name = code[0].toUpperCase() + code.slice(1);
      const event = events.get(code) ?? { code, name, startAt: 0, endAt: 0, wxList: 0, count: 0 };
      events.set(code, event);
      event.count++;
    }
    return [...events.values()];
  }

  const family: EventsFamily = {
    active,
    list,
    run: (code, on) => family.set([...[...active].filter((other) => other !== code), ...(on ? [code] : [])]),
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
    onTick() {
      const now = Date.now();
      for (const event of list()) {
        if (event.startAt > 0 && event.startAt <= now) {
          event.startAt = 0;
          family.run(event.code, true);
        }
        if (event.endAt > 0 && event.endAt <= now) {
          event.endAt = 0;
          family.run(event.code, false);
        }
      }
    },
  };
  return family;
}
