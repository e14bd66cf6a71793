/*
 * Moves players by their input commands and tells each client which players it can see. An input
 * is read, checked against its sequence number and the player's credit, applied with stepCommand,
 * and then handed to the other families. Positions are kept by name when a player leaves, so that
 * joining again continues there.
 */
import { stepCommand } from '../../app/game/sim/move';
import type { MoveInput } from '../../app/game/sim/types';
import type { Message } from '../../app/game/wire';
import { Nonsense, numberIn, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { CMD_RATE, MAP, SEED, VIEW } from '../gameRules';
import { startPoint } from '../places';
import { sees } from '../view';
import { weatherFamily } from './weather';

/** Input commands and the players' own rows. */
export function movementFamily(game: Game): Family {
  const weather = game.use(weatherFamily);
  const places = new Map<string, { x: number; z: number; y: number }>();
  // Weak keys let the credit vanish together with its Player object, while places is keyed by name
  // and survives a leave.
  const credit = new WeakMap<Player, { left: number; at: number }>();

  /** Whoever sends commands faster than time passes does not move faster. */
  function inTime(player: Player): boolean {
    const now = game.now();
    const account = credit.get(player) ?? { left: game.burst, at: now };
    credit.set(player, account);
    // Credit grows with time and stops at game.burst. If CMD_RATE were 20, a pause of 500 ms would
    // add 10 commands. Fractions are kept, and a refused command costs nothing.
    account.left = Math.min(game.burst, account.left + ((now - account.at) / 1000) * CMD_RATE);
    account.at = now;
    if (account.left < 1) return false;
    account.left--;
    return true;
  }

  return {
    messages: {
      input(player, message) {
        const seq = wholeIn(message, 'seq', 1, Number.MAX_SAFE_INTEGER);
        const command = readInput(message);
        // After seq 7, a 7 or 5 is dropped and a 9 is accepted. The order of the tests matters: a
        // repeated command must not use up credit. A dropped command leaves player.seq as it was,
        // so the client can see that it did not count.
        if (seq <= player.seq || !inTime(player)) return;
        player.aim = command.aim;
        player.ad = numberIn(message, 'ad', 0, 1e6);
        stepCommand(player.world, player.move, command);
        player.seq = seq;
        // Comes after the step, so the families find the player at the new position.
        for (const family of game.families()) family.onCommand?.(player, message);
      },
      view(player, message) {
        if (typeof message.v !== 'number') throw new Nonsense('view.v');
        player.view = Math.max(VIEW.min, Math.min(VIEW.max, message.v));
      },
      fl(player, message) {
        player.look.fl = message.on === true;
      },
    },

    onJoin(player) {
      // Assigning into the existing move leaves its other fields in place.
      Object.assign(player.move, places.get(player.name) ?? startPoint(game, player.isNew));
    },

    onLeave({ name, move: { x, z, y } }) {
      places.set(name, { x, z, y });
    },

    welcome: (player) => ({
      maxHp: player.maxHp,
      rank: player.rank,
      weapon: 0,
      cmdRate: CMD_RATE,
      map: MAP,
      seed: SEED,
      move: player.world.MV,
      veh: game.world.VEH ?? undefined,
      col: game.world.COL,
      view: VIEW,
    }),

    onState(player, state) {
      for (const other of game.players.values()) {
        // The own row is sent whatever the weather, because the client needs it for its replay.
        if (other === player || sees(player, other.move, weather.sight())) state.players.push(rowOf(other));
      }
    },
  };
}

function readInput(message: Message): MoveInput {
  const rope = message.rope === true;
  return {
    dx: numberIn(message, 'dx', -1, 1),
    dz: numberIn(message, 'dz', -1, 1),
    sx: numberIn(message, 'sx', -1, 1),
    aim: numberIn(message, 'aim', -1e6, 1e6),
    rel: message.rel === true,
    sprint: message.sprint === true,
    jump: message.jump === true,
    crouch: message.crouch === true,
    rope,
    rd: rope ? numberIn(message, 'rd', 0, 100) : 0,
  };
}

/** The own row must not be rounded: the client replays its commands on it. */
function rowOf({ id, name, move, aim, seq, hp, look }: Player): Record<string, unknown> {
  const { x, z, y, vy, st, tired: ti, cr, mq, vh } = move;
  return { id, x, z, y, aim, vy, st, ti, cr, mq, vh, seq, hp, name, w: 0, ...look };
}
