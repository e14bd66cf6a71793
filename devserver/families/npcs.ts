/*
 * Turns "mob" messages into administrators' commands over animals, human squads, and the crowds
 * and pedestrians of the streets. The state lives in the creature, loot, sense, squad and street
 * families; the code here checks the fields of a message, calls or edits those families, and words
 * the answer. The handler looks a command up by the text in "a", checks the right, runs it and
 * sends its result back under the same "a". Helpers below the family throw Refusal, which the
 * handler turns into an error answer, so commands need no error paths of their own.
 */
import { itemName } from '../../app/game/admin/npcs/gear';
import { RIGS } from '../../app/game/npc/rigs';
import { isRecord } from '../../app/game/reading';
import type { Point } from '../../app/game/sim/types';
import type { Message } from '../../app/game/wire';
import { listOf, Nonsense, numberIn, textOf, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { ITEM_TYPES } from '../itemTypes';
import { far } from '../walk';
import { Refusal } from './counters';
import { creaturesFamily, type Region } from './creatures';
import { lootFamily } from './loot';
import { sensesFamily } from './senses';
import { type Place, type Squad, squadsFamily } from './squads';
import { type Haunt, streetLifeFamily } from './streetLife';

const TIERS = ['rookie', 'soldier', 'elite'] as const;
const FACTIONS = ['hostile', 'friendly'] as const;
const BEHAVIORS = ['patrol', 'guard', 'sentry', 'ambush'] as const;
const MODES = ['loop', 'pingpong'] as const;
const GROUPS = ['friendly', 'hostile', 'cop'] as const;
/** Most points of a route. */
const MOST = { squad: 12, ped: 30 };
const MAX_SKINS = 100;
const MAX_TEXT = 40;

const SQUAD_WORDS = {
  set: 'Punkt gesetzt',
  moved: 'Punkt verschoben',
  removed: 'Punkt entfernt',
  cleared: 'Alle Punkte entfernt',
  missing: 'Diesen Punkt gibt es nicht mehr',
  full: 'Mehr Punkte gehen nicht',
};
/**
 * Ties both sets of words to the same keys, so a text added for squads must be added for
 * pedestrians too before this compiles.
 */
type RouteWords = typeof SQUAD_WORDS;
const PED_WORDS: RouteWords = {
  set: 'Waypoint added',
  moved: 'Waypoint moved',
  removed: 'Waypoint removed',
  cleared: 'All waypoints removed',
  missing: 'This waypoint is gone',
  full: 'No more waypoints than',
};

/** Answer to a command: what is shown, and the lists that changed with it. */
type Answer = Record<string, unknown>;
/**
 * A plain string is short for an answer with nothing but "msg"; the handler wraps it. Return an
 * object when lists or flags go along.
 */
type Command = (player: Player, message: Message) => Answer | string;

/** Commands of administrators to the inhabitants of the city. What they refuse they say in words. */
export function npcsFamily(game: Game): Family {
  const creatures = game.use(creaturesFamily);
  const senses = game.use(sensesFamily);
  const squads = game.use(squadsFamily);
  const street = game.use(streetLifeFamily);

  // Built anew from the live maps on each call, so call it after a change, not before. The loot
  // lists travel with their number of entries, not the entries themselves.
  const lists = () => ({
    lists: [...game.use(lootFamily).lists.values()].map(({ id, name, entries }) => ({
      ...{ id, name, n: entries.length },
    })),
    speciesLoot: Object.fromEntries(creatures.speciesLoot),
  });

  // Takes a whole map entry, so it can be handed straight to map() over the regions. "count" is
  // what the region was set up with, "alive" how many of its animals have hp left now.
  function regionRow([id, region]: [number, Region]) {
    const { species, x, z, r, count } = region.pack.region;
    const alive = region.pack.animals.filter(({ hp }) => hp > 0).length;
    return { id, species, x, z, r, count, alive, loot: region.loot, active: creatures.isAwake(region) };
  }

  const squadOf = (message: Message) =>
    known(squads.squads.get(idOf(message)), 'Diesen Trupp gibt es nicht mehr');
  const pedRows = () => ({ peds: [...street.peds.values()].map(street.pedRow), hour: street.hour() });

  /** Commands for the points of a route; `squad_wp` and `city_ped_wp` have them in common. */
  function routeCommands(
    name: string,
    most: number,
    words: RouteWords,
    of: (message: Message) => { pts: Point[] },
  ) {
    // Two limits apply: the index must fit the longest route, and it must exist in this one. With
    // 3 points and a limit of 12, index 3 passes the first check and is refused by the second as a
    // point that is gone.
    const pointOf = ({ pts }: { pts: Point[] }, message: Message) => {
      const i = wholeIn(message, 'i', 0, most);
      if (i >= pts.length) throw new Refusal(words.missing);
      return i;
    };
    // The names are computed from the prefix: "squad_wp" yields squad_wp, squad_wp_move,
    // squad_wp_del and squad_wp_clear.
    const commands: Record<string, Command> = {
      [name](player, message) {
        const route = of(message);
        // Checked before adding, so a route holds at most "most" points: with 12 of 12 the next
        // one is refused, and the text ends in 12.
        if (route.pts.length >= most) throw new Refusal(`${words.full}: ${most}`);
        route.pts = [...route.pts, placeIn(player, message)];
        // The length after adding is also the new point's number, counted from 1. Messages count
        // points from 0, hence the i + 1 in the other answers.
        return `${words.set}: ${route.pts.length}`;
      },
      [`${name}_move`](player, message) {
        const route = of(message);
        const i = pointOf(route, message);
        route.pts = route.pts.with(i, placeIn(player, message));
        return `${words.moved}: ${i + 1}`;
      },
      [`${name}_del`](_, message) {
        const route = of(message);
        const i = pointOf(route, message);
        // Later points move down by one index. Whoever stores indexes into the route must follow,
        // as the squad version of this command does.
        route.pts = route.pts.toSpliced(i, 1);
        return `${words.removed}: ${i + 1}`;
      },
      [`${name}_clear`](_, message) {
        of(message).pts = [];
        return words.cleared;
      },
    };
    return commands;
  }

  const animals: Record<string, Command> = {
    spawn(player, message) {
      creatures.addSingle(speciesIn(message), ahead(player));
      return 'Tier erschienen';
    },
    clear: () => `${creatures.clearSingles()} Einzel-Tiere entfernt`,
    info() {
      const regions = [...creatures.regions].map(regionRow);
      const alive = regions.reduce((sum, region) => sum + region.alive, 0);
      return `${regions.length} Regionen (${regions.filter(({ active }) => active).length} wach), ${alive} Tiere`;
    },
    species_loot(_, message) {
      creatures.speciesLoot.set(speciesIn(message), lootIn(message, 'list'));
      return { ...lists(), msg: 'Beute der Art geändert' };
    },
    region_add(player, message) {
      const region = {
        species: speciesIn(message),
        count: wholeIn(message, 'count', 1, 20),
        r: wholeIn(message, 'r', 10, 200),
        respawn: respawnIn(message, 10, 3600),
        ...here(player),
      };
      const loot = message.loot === undefined ? 0 : lootIn(message, 'loot');
      return `Region #${creatures.addRegion(region, loot)} angelegt`;
    },
    region_loot(_, message) {
      // The region is looked up before the new value is read, so a region that is gone is reported
      // first. The assignment comes last; a value that lootIn rejects leaves the old loot in
      // place.
      known(creatures.regions.get(idOf(message)), 'Diese Region gibt es nicht mehr').loot = lootIn(
        message,
        'list',
      );
      return 'Beute der Region geändert';
    },
    region_del(_, message) {
      // known() refuses undefined and nothing else, so a false result has to be turned into
      // undefined here. Without that, deleting a missing region would be answered as a success.
      known(creatures.removeRegion(idOf(message)) || undefined, 'Diese Region gibt es nicht mehr');
      return 'Region gelöscht';
    },
    region_list: () => ({ ...lists(), regions: [...creatures.regions].map(regionRow) }),
  };

  const squadRoute = routeCommands('squad_wp', MOST.squad, SQUAD_WORDS, squadOf);
  const humans: Record<string, Command> = {
    human_spawn(player, message) {
      const faction = optionIn(message, 'faction', FACTIONS, 'hostile');
      const tier = optionIn(message, 'tier', TIERS, 'soldier');
      // Half a turn added to the player's aim points the opposite way, so the newcomer looks back
      // at him.
      squads.addSingle(faction, tier, ahead(player), player.aim + Math.PI);
      return 'Mensch erschienen';
    },
    human_inv(player) {
      // Places without a soldier contribute an empty array and so drop out. The result is a new
      // array, which is why sorting it below leaves the order of the singles alone.
      const soldiers = squads.singles.flatMap(({ places }) => places.flatMap(({ soldier }) => soldier ?? []));
      const [nearest] = soldiers.sort((a, b) => far(a, player.move) - far(b, player.move));
      if (!nearest) throw new Refusal('Kein Einzel-Mensch da');
      const gear = [...nearest.gear.values()].map((code) => {
        const type = ITEM_TYPES.find((item) => item.code === code);
        // A code without an item type is shown as it is, so gear that the table does not know
        // still appears in the list.
        return type ? itemName(type) : code;
      });
      return { msg: `${nearest.name}, ${nearest.hp} % Leben`, items: gear.length > 0 ? gear : ['Nichts'] };
    },
    human_clear: () => `${squads.clearSingles()} Einzel-Menschen entfernt`,
    human_info() {
      const rows = [...squads.squads.values()].map(squads.rowOf);
      // The sum starts with the lone humans, one each; a row without "alive" adds 0. Two lone ones
      // and squads of 4 and 3 make 9.
      const alive = rows.reduce((sum, row) => sum + (row.alive ?? 0), squads.singles.length);
      return `${rows.length} Trupps (${rows.filter(({ active }) => active).length} wach), ${alive} Menschen`;
    },
    human_ignore(player, { on }) {
      // Without "on" this is a question: it changes nothing and answers quietly with the present
      // state. With it, just the boolean true switches ignoring on; other values switch it off.
      if (on === undefined) return { ignore: senses.ignores(player), quiet: true };
      senses.ignore(player, on === true);
      const msg = on === true ? 'NPCs ignorieren dich jetzt' : 'NPCs bemerken dich wieder';
      return { ignore: on === true, msg };
    },
    squad_add(player, message) {
      const count = wholeIn(message, 'count', 1, 8);
      const members = message.members === undefined ? [] : listOf(message, 'members', 8);
      const squad = squads.add({
        ...here(player),
        yaw: player.aim,
        faction: optionIn(message, 'faction', FACTIONS, 'hostile'),
        tier: optionIn(message, 'tier', TIERS, 'soldier'),
        behavior: optionIn(message, 'behavior', BEHAVIORS, 'patrol'),
        r: wholeIn(message, 'r', 10, 150),
        respawn: respawnIn(message, 30, 7200),
        members: Array.from({ length: count }, (_, i) => BEHAVIORS.find((beh) => beh === members[i]) ?? ''),
      });
      return `Trupp #${squad.id} angelegt`;
    },
    squad_list: () => ({ squads: [...squads.squads.values()].map(squads.rowOf) }),
    squad_del(_, message) {
      known(squads.remove(idOf(message)) || undefined, 'Diesen Trupp gibt es nicht mehr');
      return 'Trupp gelöscht';
    },
    squad_set(_, message) {
      const squad = squadOf(message);
      // The old values are kept for the comparison below: the squad is renewed when faction or
      // tier has really changed, not for a new behaviour or radius. Fields left out of the message
      // fall back to the present value.
      const { faction, tier } = squad;
      squad.behavior = optionIn(message, 'behavior', BEHAVIORS, squad.behavior);
      squad.faction = optionIn(message, 'faction', FACTIONS, faction);
      squad.tier = optionIn(message, 'tier', TIERS, tier);
      if (message.r !== undefined) squad.r = wholeIn(message, 'r', 10, 150);
      if (squad.faction !== faction || squad.tier !== tier) squads.renew(squad);
      return `Trupp #${squad.id} geändert`;
    },
    squad_move(player, message) {
      const squad = squadOf(message);
      Object.assign(squad, here(player), { yaw: player.aim });
      return `Trupp #${squad.id} steht jetzt hier`;
    },
    squad_member(player, message) {
      const squad = squadOf(message);
      // Index 0 to 7 matches the 8 members a squad can be created with; a smaller squad has no
      // place at the higher ones, and known() refuses those.
      const place = known(squad.places[wholeIn(message, 'i', 0, 7)], 'Diesen Platz gibt es nicht mehr');
      changePlace(player, squad, place, message);
      squads.renew(squad, place);
      return 'Mitglied geändert';
    },
    ...squadRoute,
    // This and the next command must stay below the spread of squadRoute, because the later key
    // wins. Members hold indexes into the squad's route, which would point at nothing once it is
    // empty.
    squad_wp_clear(player, message) {
      for (const place of squadOf(message).places) place.wp = [];
      return squadRoute.squad_wp_clear(player, message);
    },
    squad_wp_del(player, message) {
      // The shared command runs first because it checks the squad and the index; if it throws, the
      // members' indexes stay untouched.
      const answer = squadRoute.squad_wp_del(player, message);
      const gone = Number(message.i);
      for (const place of squadOf(message).places)
        place.wp = place.wp.filter((at) => at !== gone).map((at) => (at > gone ? at - 1 : at));
      return answer;
    },
  };

  // Fields that the message leaves out keep their value. The caller renews the member afterwards.
  function changePlace(player: Player, squad: Squad, place: Place, message: Message): void {
    const { behavior, wp, post, gear, skins, name } = message;
    if (behavior !== undefined) place.beh = BEHAVIORS.find((known) => known === behavior) ?? '';
    if (wp !== undefined) {
      const points = listOf(message, 'wp', MOST.squad).map(Number);
      // Keeps the order of first mention, without repeats and without indexes the route does not
      // have; NaN and fractions drop out too. On a route of 3 points, [2, 2, 7, 0] becomes [2, 0].
      place.wp = [...new Set(points)].filter((at) => at in squad.pts);
    }
    if (post === 'set') place.post = { ...here(player), yaw: player.aim };
    if (post === 'clear') place.post = null;
    if (gear !== undefined) place.gear = patched(place.gear, gear);
    if (skins !== undefined) place.skins = patched(place.skins, skins);
    if (name !== undefined) place.name = textOf(message, 'name', 24).trim();
  }

  const areaOf = (message: Message) => known(street.areas.get(idOf(message)), 'This crowd area is gone');
  const pedOf = (message: Message) => known(street.peds.get(idOf(message)), 'This pedestrian is gone');

  // Both times are set or neither: from 8 to 24 stores null twice, since 24 is no hour here.
  // Numbers sent as text do not count either. The order is not checked, so 22 to 4 is kept as
  // given.
  function setHours(haunt: Haunt, { from, to }: Message): string {
    const isHour = (value: unknown) => typeof value === 'number' && value >= 0 && value < 24;
    const [first, last] = isHour(from) && isHour(to) ? [Number(from), Number(to)] : [null, null];
    Object.assign(haunt, { from: first, to: last });
    return 'Opening hours changed';
  }

  const city: Record<string, Command> = {
    city_area_add(player, message) {
      const faction = message.faction === undefined ? '' : optionIn(message, 'faction', FACTIONS, 'friendly');
      const share = numberIn(message, 'hostile', 0, 1);
      const area = street.addArea({
        ...here(player),
        r: wholeIn(message, 'r', 10, 200),
        count: wholeIn(message, 'count', 1, 30),
        hostile: faction ? Number(faction === 'hostile') : share,
      });
      setHours(area, message);
      return `Crowd area #${area.id} placed`;
    },
    city_area_del(_, message) {
      known(street.removeArea(idOf(message)) || undefined, 'This crowd area is gone');
      return 'Crowd area deleted';
    },
    city_area_hours: (_, message) => setHours(areaOf(message), message),
    city_area_skins(_, message) {
      areaOf(message).skins = skinsIn(message);
      return 'Skins of the area changed';
    },
    city_area_list: () => ({ areas: [...street.areas.values()].map(street.areaRow), hour: street.hour() }),
    city_ped_add(player, message) {
      const side = optionIn(message, 'faction', FACTIONS, 'friendly');
      const { id } = street.addPed(here(player), side, optionIn(message, 'mode', MODES, 'loop'));
      // The rows are read after the pedestrian was added, so the list in the answer already
      // contains him.
      return { ...pedRows(), msg: `Pedestrian #${id} placed` };
    },
    city_ped_del(_, message) {
      known(street.removePed(idOf(message)) || undefined, 'This pedestrian is gone');
      return { ...pedRows(), msg: 'Pedestrian deleted' };
    },
    city_ped_set(_, message) {
      const ped = pedOf(message);
      // The pedestrian stores a number, the message carries a word. Translating the stored value
      // into a word lets it serve as the default when no faction is sent.
      const side = ped.hostile ? 'hostile' : 'friendly';
      ped.hostile = Number(optionIn(message, 'faction', FACTIONS, side) === 'hostile');
      ped.mode = optionIn(message, 'mode', MODES, ped.mode);
      // An empty text leaves an empty list, which takes the skin away; leaving the field out keeps
      // the present skins.
      if (message.skin !== undefined) ped.skins = [textOf(message, 'skin', MAX_TEXT)].filter(Boolean);
      street.renew(ped);
      return { ...pedRows(), msg: 'Pedestrian changed' };
    },
    ...routeCommands('city_ped_wp', MOST.ped, PED_WORDS, pedOf),
    city_ped_wp_undo(_, message) {
      const ped = pedOf(message);
      // On an empty route this yields an empty route again, so undoing too often does no harm.
      ped.pts = ped.pts.slice(0, -1);
      return { ...pedRows(), msg: 'Last waypoint removed' };
    },
    city_ped_hours: (_, message) => setHours(pedOf(message), message),
    city_ped_list: () => ({ ...pedRows(), list: true }),
    city_skins_get: () => ({ skinCfg: street.looks, list: true }),
    city_skins_set(_, message) {
      const group = optionIn(message, 'grp', GROUPS, 'friendly');
      street.looks[group] = skinsIn(message);
      return { skinCfg: street.looks, msg: 'Skins changed' };
    },
    city_police(player) {
      street.callPolice(player);
      return 'Two officers are on their way';
    },
    city_clear: () => `${street.clear()} city NPCs removed`,
    city_info() {
      const out = [...street.areas.values(), ...street.peds.values()].flatMap(({ people }) => people);
      return `${street.areas.size} crowd areas, ${street.peds.size} single pedestrians, ${out.length} people out`;
    },
  };

  // Names share one space, and on a clash the later group would win. A Map also finds nothing for
  // inherited object names such as "constructor", which a plain object would.
  const commands = new Map(Object.entries({ ...animals, ...humans, ...city }));

  return {
    messages: {
      mob(player, message) {
        const command = commands.get(textOf(message, 'a', MAX_TEXT));
        // Thrown outside the try, so an unknown command goes to the caller of this handler instead
        // of being answered here.
        if (!command) throw new Nonsense('mob.a');
        try {
          // Stands inside the try so that a missing right is answered like any other refusal, and
          // before the call so that nothing has changed by then.
          if (!player.admin) throw new Refusal('Dafür fehlt dir das Recht');
          const answer = command(player, message);
          player.send({ t: 'mob', a: message.a, ...(typeof answer === 'string' ? { msg: answer } : answer) });
        } catch (error) {
          // Commands are also typed by hand, into the console.
          if (!(error instanceof Refusal || error instanceof Nonsense)) throw error;
          const msg = error instanceof Refusal ? error.message : `Ungültig: ${error.message}`;
          player.send({ t: 'mob', a: message.a, err: true, msg });
        }
      },
    },
  };
}

/**
 * Refuses undefined alone; null, false, 0 and an empty text pass through as found.
 */
function known<T>(found: T | undefined, missing: string): T {
  if (found === undefined) throw new Refusal(missing);
  return found;
}

const idOf = (message: Message) => wholeIn(message, 'id', 1, Number.MAX_SAFE_INTEGER);
/** To 10 cm, as the lists show it. */
const tenth = (value: number) => Math.round(value * 10) / 10;
const here = ({ move }: Player): Point => ({ x: tenth(move.x), z: tenth(move.z) });

/** 4 m in front of a player. */
function ahead({ move, aim }: Player): Point {
  // An aim of 0 looks along +z, a quarter turn along +x.
  return { x: move.x + Math.sin(aim) * 4, z: move.z + Math.cos(aim) * 4 };
}

/** The named point, or where the player stands. */
function placeIn(player: Player, message: Message): Point {
  if (message.x === undefined && message.z === undefined) return here(player);
  const [x, z] = [message.x, message.z].map(Number);
  // Written as a negated "within" so that NaN is refused too. That covers a message with just one
  // coordinate, whose other one becomes NaN.
  if (!(Math.abs(x) <= 1000 && Math.abs(z) <= 1000)) throw new Refusal('Das liegt außerhalb der Stadt');
  return { x: Math.round(x * 100) / 100, z: Math.round(z * 100) / 100 };
}

function optionIn<T extends string>(message: Message, field: string, options: readonly T[], usual: T): T {
  const value = message[field];
  if (value === undefined) return usual;
  // Compares exactly, so case matters and null is refused; undefined alone yields the usual value.
  const option = options.find((known) => known === value);
  if (!option) throw new Refusal(`${String(value)} gibt es nicht`);
  return option;
}

function speciesIn(message: Message): string {
  const species = textOf(message, 'species', MAX_TEXT);
  if (!RIGS.has(species)) throw new Refusal(`Die Art ${species} gibt es nicht`);
  return species;
}

const lootIn = (message: Message, field: string) => wholeIn(message, field, -1, Number.MAX_SAFE_INTEGER);

/** The two times in their order, however they were typed, s. */
function respawnIn(message: Message, min: number, max: number): [number, number] {
  const [a, b] = ['respMin', 'respMax'].map((field) => wholeIn(message, field, min, max));
  return [Math.min(a, b), Math.max(a, b)];
}

const skinsIn = (message: Message) => listOf(message, 'skins', MAX_SKINS).map((code) => String(code));

/** By slot; an empty text takes an entry away. */
function patched(before: Record<string, string>, patch: unknown): Record<string, string> {
  const entries = Object.entries({ ...before, ...(isRecord(patch) ? patch : {}) });
  // Falsy values go, the rest become text. Slots a and b holding x and y, patched with an empty b
  // and a c of 5, give a: x and c: "5". A patch that is no record changes nothing.
  return Object.fromEntries(entries.filter(([, code]) => code).map(([slot, code]) => [slot, String(code)]));
}
