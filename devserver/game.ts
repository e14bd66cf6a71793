/*
 * Builds the running game out of feature families and hands the network side a small set of entry
 * points for joining, messages, frames, HTTP requests and ticks. The families share one world, one
 * clock and one player table, and their message handlers are gathered into lookup tables once,
 * after all the makers have run. Nearly every call into a family goes through `guard`, so that one
 * failing hook is logged while the others still run.
 */
import { createSimWorld } from '../app/game/sim/world';
import type { Message } from '../app/game/wire';
import { createTerrain, loadTerrain } from '../app/game/world/terrain';
import type { Account } from './accounts';
import { Nonsense } from './checks';
import type { City } from './city/types';
import type { Family, FamilyMaker, Game, Player, StateMessage } from './family';
import { BODY, CMD_RATE, MAP, MAX_HP, MOVE, RANKS, VIEW } from './gameRules';
import { answerIn, type Manner } from './manner';

/** What the game needs of a player's connection. */
export interface Connection {
  /**
   * `join` copies `send` and `sendBytes` onto the player as bare functions, so they must not rely
   * on `this` being the connection.
   */
  send(message: Message): void;
  sendBytes(frame: Uint8Array): void;
  close(): void;
}

export interface GameOptions {
  city: City;
  makers: readonly FamilyMaker[];
  /** Names of administrators; none given: the first account is one. */
  admins?: readonly string[];
  burst: number;
  pause?: number;
  manner?: Manner;
}

export function createGame({ city, makers, admins, burst, pause = 0, manner }: GameOptions) {
  const players = new Map<number, Player>();
  // Keyed by the maker function itself. The insertion order is also the order in which hooks run.
  const families = new Map<FamilyMaker, Family>();
  const terrain = createTerrain();
  loadTerrain(terrain, { list: city.terrain });
  const world = createSimWorld(terrain, () => 1);
  // Length of one input step: 1 / 60 s, about 16.7 ms.
  world.CMD_DT = 1 / CMD_RATE;
  world.MAP_HALF = MAP;
  world.MV = { ...MOVE, climbDeny: city.climbDeny };
  world.CLIMB_DENY = new Set(city.climbDeny);
  world.COL = { ...BODY, kinds: city.colliders };
  let lastId = 0;

  const game: Game = {
    players,
    world,
    terrain,
    city,
    burst,
    pause,
    // Counts from the start of the process and never jumps back, so it suits intervals but means
    // nothing after a restart.
    now: () => performance.now(),
    broadcast(message) {
      for (const player of players.values()) player.send(message);
    },
    families: () => families.values(),
    use<F extends Family>(maker: FamilyMaker<F>): F {
      const known = families.get(maker);
      if (known) return known as F;
      const family = maker(game);
      // Stored only once the maker has returned: a family that it uses on the way comes earlier in
      // the map, and its hooks run first. Two makers that use each other while being made would
      // recurse without end.
      families.set(maker, family);
      return family;
    },
  };
  for (const maker of makers) game.use(maker);

  const handlers = new Map<string, (player: Player, message: Message) => void>();
  const frameHandlers = new Map<number, (player: Player, frame: Uint8Array) => void>();
  for (const { messages, frames } of families.values()) {
    // One handler per type: if two families name the same one, the later replaces the earlier.
    for (const [type, handler] of Object.entries(messages ?? {})) handlers.set(type, handler);
    // Object keys are strings, while the first byte of a frame is a number, hence the conversion.
    for (const [kind, handler] of Object.entries(frames ?? {})) frameHandlers.set(Number(kind), handler);
  }

  /** A fault in one feature must not end the game for everybody; nonsense ends it for its sender. */
  function guard(player: Player | null, what: string, action: () => void): void {
    try {
      action();
    } catch (error) {
      // Without a player there is nobody to kick, so even `Nonsense` is only logged.
      if (error instanceof Nonsense && player) player.kick(`Not understood: ${error.message}`);
      else console.error(`${what} failed:`, error);
    }
  }

  return {
    game,

    refusal(account: Account): string | undefined {
      for (const family of families.values()) {
        const text = family.refusal?.(account);
        if (text) return text;
      }
      return undefined;
    },

    join(account: Account, connection: Connection): Player {
      // The older session leaves completely, `onLeave` included, before the new one joins, so what
      // families keep by name at leaving is there for `onJoin`.
      for (const other of players.values()) {
        if (other.name === account.name) other.kick('You logged in somewhere else.');
      }
      // A given list decides alone, even an empty one; the first account counts only when there is
      // no list.
      const isAdmin = admins ? admins.includes(account.name) : account.first;
      const player: Player = {
        id: ++lastId,
        uid: account.id,
        name: account.name,
        rank: isAdmin ? RANKS.admin : RANKS.user,
        // Worked out at each read, so a change of rank takes effect at once. It compares the
        // object itself: a copy of the admin rank would not count.
        get admin() {
          return player.rank === RANKS.admin;
        },
        isNew: account.isNew,
        // Reads through to the shared world; what is the player's own lies on top.
        world: Object.assign(Object.create(world), { ropeHave: false, ropeCount: 0 }),
        move: { x: 0, z: 0, y: 0, vy: 0, st: MOVE.staminaMax, tired: false, cr: false, mq: null, vh: null },
        aim: 0,
        ad: 0,
        seq: 0,
        hp: MAX_HP,
        maxHp: MAX_HP,
        view: VIEW.max,
        look: {},
        send: connection.send,
        sendBytes: connection.sendBytes,
        kick(text) {
          // The text has to go out before the connection closes. Leaving right here makes a later
          // `leave` for the same player do nothing.
          connection.send({ t: 'error', msg: text });
          connection.close();
          leave(player);
        },
      };
      // Cleared only after the player has copied it, so this session still counts as new and the
      // next one does not.
      account.isNew = false;
      players.set(player.id, player);
      for (const family of families.values()) guard(null, 'Join', () => family.onJoin?.(player));
      const welcome: Message = { t: 'welcome', id: player.id };
      for (const family of families.values()) {
        // Fields of the same name overwrite each other, the later family winning. A family that
        // throws here adds nothing, but the welcome still goes out.
        guard(null, 'Welcome', () => Object.assign(welcome, family.welcome?.(player)));
      }
      player.send(welcome);
      for (const family of families.values()) guard(null, 'Welcome', () => family.onWelcome?.(player));
      return player;
    },

    leave,

    message(player: Player, message: Message): void {
      const handler = handlers.get(message.t);
      // Drops unknown types, and messages that still arrive after a kick.
      if (!handler || !players.has(player.id)) return;
      const handle = (given: Message) => handler(player, given);
      guard(player, message.t, () => (manner ? answerIn(manner, player, message, handle) : handle(message)));
    },

    frame(player: Player, frame: Uint8Array): void {
      // An empty frame has no first byte, finds no handler and is ignored.
      const handler = frameHandlers.get(frame[0]);
      if (handler && players.has(player.id)) guard(player, `Frame ${frame[0]}`, () => handler(player, frame));
    },

    request(...[request, response]: Parameters<NonNullable<Family['onRequest']>>): boolean {
      // The first family that answers true ends the search.
      for (const family of families.values()) if (family.onRequest?.(request, response)) return true;
      return false;
    },

    /** One round of snapshots; dt in s. */
    tick(dt: number): void {
      // All families finish their tick before the first snapshot is built, so each player is shown
      // the same round.
      for (const family of families.values()) guard(null, 'Tick', () => family.onTick?.(dt));
      for (const player of players.values()) {
        const state: StateMessage = { t: 'state', ts: game.now(), players: [], bullets: [], veh: [] };
        for (const family of families.values()) guard(null, 'State', () => family.onState?.(player, state));
        player.send(state);
      }
    },
  };

  function leave(player: Player): void {
    // Makes leaving happen once, however often it is called. The player is already out of the
    // table when the hooks run, so a broadcast from them no longer reaches him.
    if (!players.delete(player.id)) return;
    for (const family of families.values()) guard(null, 'Leave', () => family.onLeave?.(player));
  }
}
