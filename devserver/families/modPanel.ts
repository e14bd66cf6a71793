import type { Message } from '../../app/game/wire';
import type { Belongings } from '../belongings';
import { Nonsense, numberIn, textOf, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { ITEM_TYPES } from '../itemTypes';
import { moveTo } from '../places';
import { dayFamily } from './day';
import { eventsFamily } from './events';
import { inventoryFamily } from './inventory';
import { valuesFamily } from './values';
import { vehiclesFamily } from './vehicles';
import { weatherFamily } from './weather';
import { readList } from './weatherLists';

const MAX = Number.MAX_SAFE_INTEGER;
/** Of numbers that administrators type: a slip gets an answer. */
const ANY = Number.MAX_VALUE;
/** How often the place of the chosen player is told, s. */
const PLACE_EVERY = 1;

/** Its text is the answer in the panel. */
class Refusal extends Error {}

/** The administrators' panel: players, their things, and the world's day, weather and events. */
export function modPanelFamily(game: Game): Family {
  const values = game.use(valuesFamily);
  const inventory = game.use(inventoryFamily);
  const vehicles = game.use(vehiclesFamily);
  const day = game.use(dayFamily);
  const weather = game.use(weatherFamily);
  const events = game.use(eventsFamily);
  /** Whom each administrator looks at. */
  const watched = new Map<Player, Player>();
  let sinceTold = 0;

  const answer = (player: Player, a: string, fields: object) => player.send({ t: 'pp', a, ...fields });
  const ok = (player: Player, msg: string) => answer(player, 'ok', { msg });

  function playerOf(message: Message, field = 'id'): Player {
    const player = game.players.get(wholeIn(message, field, 1, MAX));
    if (!player) throw new Refusal('Dieser Spieler ist nicht mehr da');
    return player;
  }

  function tellStats(player: Player, subject: Player): void {
    answer(player, 'stats', { id: subject.id, spec: values.spec, stats: values.of(subject) });
  }

  function tellPlace(player: Player, { id, move }: Player): void {
    answer(player, 'pos', { id, x: Math.round(move.x * 10) / 10, z: Math.round(move.z * 10) / 10 });
  }

  function tellItems(player: Player, subject: Player): void {
    const { id, name } = subject;
    answer(player, 'inv', { id, name, ...inventory.of(subject).told() });
  }

  function tellWeather(player: Player, sel?: number): void {
    const { lists, auto, active, effects: fx } = weather;
    const over = weather.override();
    const evOver = over && { list: over.list.name, event: over.event };
    const wx = { w: weather.current(), left: weather.left(), auto, active, lists, fx, evOver };
    answer(player, 'weather', { wx, types: weather.types, sel });
  }

  function tellEvents(player: Player, text?: string): void {
    const list = events.list().map((event) => ({ ...event, active: events.active.has(event.code) }));
    answer(player, 'events', { list, lists: weather.lists.map(({ id, name }) => ({ id, name })), ok: text });
  }

  function eventOf(message: Message) {
    const event = events.list().find(({ code }) => code === message.code);
    if (!event) throw new Refusal('Dieses Event gibt es nicht');
    return event;
  }

  /** New values hold at once, and the own client learns of them. */
  function changeStats(player: Player, subject: Player, change: () => string | undefined): void {
    const refusal = change();
    if (refusal) throw new Refusal(refusal);
    inventory.tell(subject);
    tellStats(player, subject);
    ok(player, 'Gespeichert');
  }

  function changeItems(player: Player, subject: Player, text: string): void {
    inventory.tell(subject);
    tellItems(player, subject);
    ok(player, text);
  }

  function isTooHeavy(own: Belongings, kg: number): boolean {
    const { cur, max, over } = own.told().weight as { cur: number; max: number; over: number };
    return cur + kg > max + over;
  }

  const wishes: Record<string, (player: Player, message: Message) => void> = {
    list(player) {
      const list = [...game.players.values()].map(({ id, name }) => ({ id, name }));
      answer(player, 'list', { list });
    },
    get(player, message) {
      const subject = playerOf(message);
      watched.set(player, subject);
      tellStats(player, subject);
      tellPlace(player, subject);
    },
    set(player, message) {
      const subject = playerOf(message);
      if (typeof message.stats !== 'object' || !message.stats) throw new Nonsense('pp.stats');
      const stats = message.stats as Record<string, unknown>;
      changeStats(player, subject, () => values.set(subject, stats));
    },
    reset(player, message) {
      const subject = playerOf(message);
      changeStats(player, subject, () => void values.reset(subject));
    },
    tp(player, message) {
      const subject = playerOf(message);
      const half = game.world.MAP_HALF;
      if (message.to === undefined) {
        const [x, z] = [numberIn(message, 'x', -ANY, ANY), numberIn(message, 'z', -ANY, ANY)];
        if (Math.abs(x) > half || Math.abs(z) > half) throw new Refusal('Das liegt außerhalb der Karte');
        vehicles.letOff(subject);
        moveTo(subject, { x, z });
      } else {
        const to = playerOf(message, 'to');
        vehicles.letOff(subject);
        moveTo(subject, to.move);
      }
      tellPlace(player, subject);
      ok(player, `${subject.name} wurde teleportiert`);
    },

    inv_get: (player, message) => tellItems(player, playerOf(message)),
    give(player, message) {
      const subject = playerOf(message);
      const type = ITEM_TYPES.find(({ code }) => code === message.code);
      const qty = wholeIn(message, 'qty', 1, ANY);
      if (!type) throw new Refusal('Dieses Item gibt es nicht');
      const own = inventory.of(subject);
      if (message.force !== true && isTooHeavy(own, (type.weight ?? 0) * qty))
        throw new Refusal('Das ist zu schwer');
      if (qty > 10_000 || !own.add(type.code, qty)) throw new Refusal('Dafür ist kein Platz im Inventar');
      changeItems(player, subject, `${qty} × ${type.name} gegeben`);
    },
    inv_remove(player, message) {
      const subject = playerOf(message);
      const own = inventory.of(subject);
      const stack = own.get(wholeIn(message, 'item', 1, MAX));
      if (!stack) throw new Refusal('Dieses Item ist nicht mehr da');
      const qty = message.qty === undefined ? stack.qty : numberIn(message, 'qty', -ANY, ANY);
      if (!(Number.isInteger(qty) && qty > 0)) throw new Refusal('Bitte eine Menge ab 1 angeben');
      if (qty < stack.qty) own.remove(stack, qty);
      else if (!own.discard(stack.id)) throw new Refusal('Der Rucksack muss vorher leer sein');
      changeItems(player, subject, 'Entfernt');
    },
    inv_clear(player, message) {
      const subject = playerOf(message);
      const own = inventory.of(subject);
      for (const stack of [...own.list()]) own.remove(stack);
      changeItems(player, subject, 'Inventar geleert');
    },

    day_set(player, message) {
      if (message.time !== undefined) {
        const hours = numberIn(message, 'time', 0, ANY);
        if (hours >= 24) throw new Refusal('Diese Uhrzeit gibt es nicht');
        day.set({ ph: hours / 24 });
      } else if (message.paused !== undefined) day.set({ paused: message.paused === true });
      else if (message.lenMin !== undefined) {
        const minutes = Number(message.lenMin);
        if (!(minutes >= 1 && minutes <= 1440)) throw new Refusal('Ein Tag dauert 1 bis 1440 Minuten');
        day.set({ len: minutes * 60 });
      } else {
        const [hemi, moon, fog] = [message.hemi, message.moon, message.fog].map(Number);
        const isGood = hemi >= 0 && hemi <= 1 && moon >= 0 && moon <= 2 && fog >= 0.2 && fog <= 1;
        if (!isGood) throw new Refusal('Diese Nachtwerte sind nicht erlaubt');
        day.set({ hemi, moon, fog });
      }
      answer(player, 'day', { day: day.state() });
      ok(player, 'Gilt jetzt für alle');
    },

    weather_get: (player) => tellWeather(player),
    weather_set(player, message) {
      if (!weather.change(textOf(message, 'w', 32))) throw new Refusal('Dieses Wetter gibt es nicht');
      tellWeather(player);
    },
    weather_next(player) {
      weather.next();
      tellWeather(player);
    },
    weather_auto(player, message) {
      weather.auto = message.auto === true;
      tellWeather(player);
    },
    weather_fx(player, message) {
      weather.setEffects({ sight: message.sight === true, grip: message.grip === true });
      tellWeather(player);
    },
    weather_list_save(player, message) {
      const list = readList(message.list, weather.types);
      if (!list) throw new Refusal('Diese Liste ist nicht vollständig');
      tellWeather(player, weather.save(list));
      ok(player, `„${list.name}“ gespeichert`);
    },
    weather_list_use(player, message) {
      const list = weather.lists.find(({ id }) => id === message.id);
      if (!list) throw new Refusal('Diese Liste gibt es nicht mehr');
      weather.active = list.id;
      tellWeather(player);
      ok(player, `„${list.name}“ gilt jetzt`);
    },
    weather_list_delete(player, message) {
      const list = weather.lists.find(({ id }) => id === message.id);
      if (!list) throw new Refusal('Diese Liste gibt es nicht mehr');
      if (!weather.remove(list.id)) throw new Refusal('Eine Liste muss bleiben');
      tellWeather(player, weather.active);
      ok(player, `„${list.name}“ gelöscht`);
    },

    events_get: (player) => tellEvents(player),
    events_set(player, message) {
      const event = eventOf(message);
      const on = message.active === true;
      const before = weather.override()?.list;
      events.run(event.code, on);
      if (weather.auto && weather.override()?.list !== before) weather.next();
      tellEvents(player, `${event.name} ${on ? 'läuft' : 'ist beendet'}`);
    },
    events_wx(player, message) {
      eventOf(message).wxList = wholeIn(message, 'list', 0, MAX);
      tellEvents(player, 'Wetter gespeichert');
    },
    events_sched(player, message) {
      const event = eventOf(message);
      const [start, end] = [wholeIn(message, 'start', -MAX, MAX), wholeIn(message, 'end', -MAX, MAX)];
      if (start < 0 || end < 0) throw new Refusal('Dieses Datum ist zu lange her');
      if (start > 0 && end > 0 && end <= start) throw new Refusal('Das Ende muss nach dem Start liegen');
      Object.assign(event, { startAt: start, endAt: end });
      tellEvents(player, 'Zeitplan gespeichert');
    },
  };

  return {
    messages: {
      pp(player, message) {
        const a = textOf(message, 'a', 32);
        if (!Object.hasOwn(wishes, a)) throw new Nonsense(`pp.a ${a}`);
        try {
          if (!player.admin) throw new Refusal('Keine Berechtigung');
          wishes[a](player, message);
        } catch (error) {
          if (!(error instanceof Refusal)) throw error;
          answer(player, 'err', { msg: error.message });
        }
      },
    },
    onTick(dt) {
      sinceTold += dt;
      if (sinceTold < PLACE_EVERY) return;
      sinceTold = 0;
      for (const [player, subject] of watched) if (player.admin) tellPlace(player, subject);
    },
    onLeave(player) {
      for (const [watcher, subject] of watched)
        if (watcher === player || subject === player) watched.delete(watcher);
    },
  };
}
