import { NPC_KINDS } from '../../app/game/catalog/npcStations';
import { npcReach } from '../../app/game/items/reachRules';
import type { PlacedObject } from '../../app/game/sim/types';
import type { Message } from '../../app/game/wire';
import { Nonsense, textOf, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { REACH_GRACE } from '../gameRules';
import { moneyFamily } from './money';

/** Its text is the answer in the open window. */
export class Refusal extends Error {}

/** What a player can do at the stations of one role. */
export interface Counter {
  /** Fields of the dialog that opens the window, beside `id`, `role` and `name`; nothing: no window opens. */
  dialog?(player: Player, station: PlacedObject): Record<string, unknown> | undefined;
  /** Wishes by sub-action. What they refuse they throw as `Refusal`. */
  wishes?: Readonly<Record<string, (player: Player, message: Message, station: PlacedObject) => void>>;
}

export interface CountersFamily extends Family {
  /** The family that owns a role says what happens there. */
  serve(role: string, counter: Counter): void;
  /** Sends the dialog of a station, on opening and whenever its figures have changed. */
  tell(player: Player, station: PlacedObject): void;
  /** Answers in the open window. */
  ok(player: Player, msg: string): void;
  err(player: Player, msg: string): void;
}

/** Everybody one can talk to: who is in reach, and who answers. */
export function countersFamily(game: Game): CountersFamily {
  const money = game.use(moneyFamily);
  const counters = new Map<string, Counter>();
  /** Whoever has nothing of his own to offer talks all the same. */
  const small: Counter = { dialog: (player) => ({ money: money.of(player.name).cash }) };

  function tell(player: Player, station: PlacedObject): void {
    const kind = NPC_KINDS.get(station.k)!;
    const fields = (counters.get(kind.role) ?? small).dialog?.(player, station);
    if (fields)
      player.send({ t: 'npc', a: 'dialog', id: station.id, role: kind.role, name: kind.name, ...fields });
  }

  const answer = (a: string) => (player: Player, msg: string) => player.send({ t: 'npc', a, msg });
  const err = answer('err');

  return {
    serve: (role, counter) => void counters.set(role, counter),
    tell,
    ok: answer('ok'),
    err,
    messages: {
      npc(player, message) {
        const id = wholeIn(message, 'id', 1, Number.MAX_SAFE_INTEGER);
        const a = textOf(message, 'a', 16);
        const station = game.city.objects.find((object) => object.id === id);
        const kind = NPC_KINDS.get(station?.k ?? '');
        if (!station || !kind) return;
        if (!npcReach(station, player.move, REACH_GRACE)) return err(player, 'Too far away');
        if (a === 'open') return tell(player, station);
        const wishes = counters.get(kind.role)?.wishes ?? {};
        if (!Object.hasOwn(wishes, a)) throw new Nonsense(`npc.a ${a}`);
        try {
          wishes[a](player, message, station);
        } catch (error) {
          if (!(error instanceof Refusal)) throw error;
          err(player, error.message);
        }
      },
    },
  };
}
